// Before each game of a series: the server opens it, both players choose a deck, and whoever stays away loses.
//
//   host                          guest
//   ROYALBATTLE_START      ->                        before the first game only
//                          <-     ACCEPT_ROYALBATTLE_START
//   /pvpgame/start, SEND_GAMENO ->
//   /pvpgame/progress             /pvpgame/progress
//                          <-     DECK_NO            when each has chosen
//   DECK_NO                ->
//                          <-     WHO                from the start of the game
//
// A command is said again until it has had its effect, for a line may break with it. Beside all this run the watchers:
// how the series stands at the server, whether the opponent stays away, and whether our own line needs mending. The
// first outcome ends them all. But for a game that begins it is always the server's, so both clients come to the same.
#pragma once

#include <optional>
#include <string>

#include "game/services/online/pvp.h"
#include "game/services/online/royal_battle_calls.h"
#include "game/services/online/royal_battle_state.h"

namespace game {

class CardDeckModel;

struct SeriesNotice {
  std::string Text;
  std::optional<std::string> Title{};
};

struct SeriesDeckChoice {
  std::optional<int> DeckNo;  // without one he surrenders
  int Seconds = 0;            // that it has taken him
};

class IHalfTimeScene : public ISeriesScene {
 public:
  virtual Task<> ShowOpponent() = 0;  // before the first game
  // `opened` is called when the player can choose. From then on he has as long as the Situation says.
  virtual Task<SeriesDeckChoice> ChooseDeck(std::function<void()> opened) = 0;
  virtual void EndChoice() = 0;                                                // no tap counts any more
  virtual void TakeDecks(CardDeckModel own, CardDeckModel opponents) = 0;      // of the next game
  virtual std::string FailureMessage(std::string_view contactCode) const = 0;  // of a series that cannot begin
};

class RoyalBattleHalfTime {
 public:
  RoyalBattleHalfTime(RoyalBattleState& state, PvP& session, IHalfTimeScene& scene);
  RoyalBattleHalfTime(const RoyalBattleHalfTime&) = delete;
  ~RoyalBattleHalfTime();

  Task<> Run();  // once; leaves the state battling or at its result

 private:
  struct Outcome {
    BattleResult Result = BattleResult::UNKNOWN;  // of the series; unknown: a game begins, unless there is an error
    std::vector<SeriesNotice> Notices{};          // that the player reads first
    std::shared_ptr<const std::exception> Error{};
  };
  Task<> End(Outcome outcome);  // never ends itself
  Task<> Fail(std::string_view contactCode);
  Task<> Guard(Task<> work);  // an error that it raises ends the series

  Task<> Prepare();
  Task<> OpenAsHost();
  Task<> OpenAsGuest();
  const char* CodeOfSilence() const;  // why nobody has answered
  Task<std::string> AskGameNo();
  Task<> ExchangeDeckNumbers(int own);
  bool HasOpponentChosen() const;
  void TakeDeckNo(const JsonNode& content);
  JsonNode DeckNoContent() const;
  void SendDeckNo();
  Task<> LoadDecks();
  Task<JsonNode> AskDeck(std::string userId, int groupNo, int deckNo);
  Task<> AwaitGuest();

  Task<> WatchSeries();
  Task<> WatchOpponent();
  Task<> WatchConnection();
  Task<> Conclude(RoyalBattleGameStatus standing);  // ends with the server's result, if it has one

  Task<> Say(CommandType command, JsonNode content, std::function<bool()> isHeard, double end);
  bool IsChoiceOver(double seconds) const { return expires_ && Now() >= *expires_ + seconds; }
  static double Now();

  RoyalBattleState& state_;
  RoyalBattleModel& series_;
  PvP& session_;
  IHalfTimeScene& scene_;
  const std::shared_ptr<PvPPlayConnection> play_;
  std::vector<Subscription> listening_;
  std::optional<Outcome> outcome_;
  std::optional<double> expires_;  // the choice of the deck
  std::optional<int> ownDeckNo_, opponentsDeckNo_;
  bool hasOpponentCalled_ = false;  // to open the series
  bool hasReported_ = false;        // that the opponent has gone
  double nextCheck_ = 0;
};

}  // namespace game
