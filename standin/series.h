// A series of online battles between two players, as the server judges it: each game, a surrender, and who stays away.
// The first word about anything holds; what comes too late is refused or changes nothing.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "game/definitions/battles/match_results.h"
#include "standin/player.h"

namespace standin {

constexpr double LONGEST_BATTLE = 30 * 60'000;  // online: after that nobody waits for one who has told nothing

struct Series {
  enum Side : int { OWNER, GUEST, NOBODY };
  enum class End { OPEN, GAMES, SURRENDER, DISCONNECT, DISCONNECT_BOTH };

  static constexpr double EMPTY_ROOM_LIFE = 60'000;  // then a series that both have left is void

  struct Player {
    std::int64_t id = 0;
    int groupNo = 0;                 // of his decks
    int rating = 0;                  // when they were matched
    std::vector<int> playedDecks{};  // by number: they are locked
    int knownGames = 0;              // whose result he has been told
    bool hasResult = false;          // of the series
    bool hasReported = false;        // that the other has gone: he says so again when he asks for the result
    std::string result{};            // as his client reads it: empty until the series has ended
    Gains gains{};                   // of which it tells him

    void Describe(Members& m);
  };

  std::string no, token, type, room;  // type: "RB" or "L3"
  int mostGames = 3;
  std::array<Player, 2> players;
  std::vector<Side> winners{};  // of the games so far
  std::string battleNo{};       // of the one that is being played
  End end = End::OPEN;
  Side winner = NOBODY;
  double lastVisit = 0, lastMeeting = 0;  // when somebody was in the room, and when both were
  double startTime = 0;

  bool IsOpen() const { return end == End::OPEN; }
  int Round() const { return static_cast<int>(winners.size()) + (IsOpen() ? 1 : 0); }
  Side SideOf(std::int64_t playerId) const;  // refuses a stranger
  std::string ProgressToken(int ago = 0) const { return no + "-" + std::to_string(std::ssize(winners) + 1 - ago); }
  game::RoyalBattleGameStatus StatusFor(Side asking) const;
  int ResultNoFor(Side asking) const;  // GameResultNo; 0 while it is open

  // Who is in the room, before everything that follows.
  void Visit(const std::array<bool, 2>& areThere, double now);
  void Begin(int round, const std::array<int, 2>& deckNos, std::string_view number);
  void Finish(std::string_view number, Side hasWon);  // nothing for another battle
  void Surrender(Side who);
  void ReportGone(Side reporter, std::string_view progressToken);
  void Abandon(Side who);  // he has deleted his account
  // What a client says of the end when it asks for the progress, as "opponent_disconnected", or nothing.
  void Hear(Side who, std::string_view how, std::string_view progressToken);

  void Describe(Members& m);

 private:
  void Close(End how, Side hasWon);
  void RequireOpen() const;

  std::array<bool, 2> areThere_{};
};

}  // namespace standin
