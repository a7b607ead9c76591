/*
 * Keeps the state of one series and decides what each report may do to it. A game runs from Begin,
 * which locks both decks and sets battleNo, to Finish, which clears it and adds a winner; every
 * end of the series goes through Close. Visit comes before the others, as ReportGone and Hear
 * judge by the presence it notes. StatusFor and ResultNoFor only read, from the side of the player
 * who asks.
 */
#include "standin/series.h"

#include <algorithm>

#include "game/base/time/happened.h"

namespace standin {
namespace {

// Takes a real side: NOBODY would come out as OWNER.
Series::Side OtherThan(Series::Side side) {
  return side == Series::OWNER ? Series::GUEST : Series::OWNER;
}

}  // namespace

void Series::Player::Describe(Members& m) {
  m("id", id)("groupNo", groupNo)("rating", rating)("playedDecks", playedDecks)("knownGames", knownGames);
  m("hasResult", hasResult)("hasReported", hasReported)("result", result)("gains", gains);
}

// areThere_ is not named here, so a series filled from these members has both players away until
// Visit is called.
void Series::Describe(Members& m) {
  m("no", no)("token", token)("type", type)("mostGames", mostGames)("players", players)("winners", winners);
  m("battleNo", battleNo)("end", end)("winner", winner)("lastVisit", lastVisit);
  m("startTime", startTime)("room", room)("lastMeeting", lastMeeting);
}

Series::Side Series::SideOf(std::int64_t playerId) const {
  const auto found = std::ranges::find(players, playerId, &Player::id);
  if (found == players.end()) throw Refusal{APIStatus::ERRORS_GAMENO_NOTMATCHLASTPLAY};
  return static_cast<Side>(found - players.begin());
}

// --- How it stands

game::RoyalBattleGameStatus Series::StatusFor(Side asking) const {
  using enum game::RoyalBattleGameStatus;
  constexpr game::RoyalBattleGameStatus FIRST[] = {BATTLE1_PREPARE, BATTLE2_PREPARE, BATTLE3_PREPARE};
  constexpr game::RoyalBattleGameStatus BEGUN[] = {BATTLE1_BEGIN, BATTLE2_BEGIN, BATTLE3_BEGIN};
  constexpr game::RoyalBattleGameStatus ENDED[] = {BATTLE1_END, BATTLE2_END, BATTLE3_END};
  constexpr game::RoyalBattleGameStatus SURRENDERED[] = {UNKNOWN, BATTLE2_SURRENDER, BATTLE3_SURRENDER};
  constexpr game::RoyalBattleGameStatus LEFT[] = {BATTLE1_DISCONNECT, BATTLE2_DISCONNECT, BATTLE3_DISCONNECT};
  constexpr game::RoyalBattleGameStatus LEFT_BY_BOTH[] = {BATTLE1_DISCONNECT_BOTH, BATTLE2_DISCONNECT_BOTH,
                                                          BATTLE3_DISCONNECT_BOTH};
  const std::size_t played = winners.size();
  // After one game, an open series between battles tells BATTLE1_END to a player with knownGames 0
  // and BATTLE2_PREPARE to one with 1. The cap keeps the index inside the tables once three games
  // have been played.
  const std::size_t game = std::min<std::size_t>(played, 2);
  if (end == End::OPEN) {
    if (!battleNo.empty()) return BEGUN[game];
    const bool isNews = players[asking].knownGames < std::ssize(winners);
    return isNews ? ENDED[played - 1] : FIRST[game];
  }
  if (players[OWNER].hasResult && players[GUEST].hasResult) return GAME_END;
  if (end == End::GAMES) return ENDED[played - 1];
  return (end == End::SURRENDER ? SURRENDERED : end == End::DISCONNECT ? LEFT : LEFT_BY_BOTH)[game];
}

int Series::ResultNoFor(Side asking) const {
  if (IsOpen()) return 0;
  const bool isOne = mostGames == 1;
  if (winner == NOBODY) return isOne ? 9 : 45;
  return winner == asking ? 1 : isOne ? 2 : 3;
}

// --- What happens to it

void Series::Close(End how, Side hasWon) {
  end = how;
  winner = hasWon;
  // No later Finish can match a battle once this is empty.
  battleNo.clear();
}

void Series::RequireOpen() const {
  if (end == End::SURRENDER) throw Refusal{APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER};
  if (!IsOpen()) throw Refusal{APIStatus::ERRORS_PVPGAME_ALREADYDISCONNECT};
}

void Series::Visit(const std::array<bool, 2>& areThere, double now) {
  areThere_ = areThere;
  if (areThere[OWNER] || areThere[GUEST] || game::Happened(lastVisit, now) == 0) lastVisit = now;
  if ((areThere[OWNER] && areThere[GUEST]) || game::Happened(lastMeeting, now) == 0) lastMeeting = now;
  // More than a minute with nobody there, or more than half an hour without both, ends the series,
  // even during a game.
  const bool isOver = now - lastVisit > EMPTY_ROOM_LIFE || now - lastMeeting > LONGEST_BATTLE;
  if (IsOpen() && isOver) Close(End::DISCONNECT_BOTH, NOBODY);
}

// The answer may have been lost, and the host asks again.
void Series::Begin(int round, const std::array<int, 2>& deckNos, std::string_view number) {
  RequireOpen();
  if (round != Round()) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDBATTLEROUND};
  // Both decks are tested before either is locked, so a refusal here changes nothing.
  for (const Side side : {OWNER, GUEST}) {
    std::vector<int>& played = players[side].playedDecks;
    if (std::ranges::count(played, deckNos[side]) > 0) throw Refusal{APIStatus::ERRORS_DECK_NOSUCHDECK};
  }
  for (const Side side : {OWNER, GUEST}) players[side].playedDecks.push_back(deckNos[side]);
  battleNo = number;
}

void Series::Finish(std::string_view number, Side hasWon) {
  // Between games battleNo is empty, and an empty number would match it. A repeated report finds
  // it cleared, so no game counts twice.
  if (!IsOpen() || number.empty() || number != battleNo) return;
  battleNo.clear();
  winners.push_back(hasWon);
  const auto wins = [this](Side side) { return std::ranges::count(winners, side); };
  // Of three games two wins are enough, as 2 * 2 > 3. A game without a winner ends the series at
  // once, and the wins so far decide: 1 to 0 for the owner makes him the winner.
  const bool isOver = std::ssize(winners) == mostGames || 2 * wins(hasWon) > mostGames || hasWon == NOBODY;
  if (!isOver) return;
  Close(End::GAMES, wins(OWNER) == wins(GUEST) ? NOBODY : wins(OWNER) > wins(GUEST) ? OWNER : GUEST);
}

void Series::Surrender(Side who) {
  if (end == End::SURRENDER && winner == OtherThan(who)) return;  // he says it again
  RequireOpen();
  // Tested before the round, since an open series of one game is always in round 1 and would get
  // the other status.
  if (mostGames == 1) throw Refusal{APIStatus::ERRORS_PVPGAME_CANNOTSURRENDERBO1};
  if (Round() == 1) throw Refusal{APIStatus::ERRORS_PVPGAME_CANNOTSURRENDERBATTLE1};
  if (!battleNo.empty()) throw Refusal{APIStatus::ERRORS_PVPGAME_ALREADYBATTLESTART};
  Close(End::SURRENDER, OtherThan(who));
}

void Series::ReportGone(Side reporter, std::string_view progressToken) {
  if (end == End::DISCONNECT && winner == reporter) return;  // he says it again
  RequireOpen();
  // With one game played, a series whose no is "A7" has the token "A7-2"; a client that still says
  // "A7-1" has missed a result.
  if (progressToken != ProgressToken()) throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDPROGRESSTOKEN};
  if (!battleNo.empty()) throw Refusal{APIStatus::ERRORS_PVPGAME_ALREADYBATTLESTART};
  if (areThere_[OtherThan(reporter)]) throw Refusal{APIStatus::PARAMETER_INVALID};
  Close(End::DISCONNECT, reporter);
  players[reporter].hasReported = true;
}

void Series::Abandon(Side who) {
  players[who].result = "{}";  // somebody new may get his id
  if (IsOpen()) Close(End::DISCONNECT, OtherThan(who));
}

// Whoever has given his opponent up during a game has played it against the computer, and knows the token of before.
void Series::Hear(Side who, std::string_view how, std::string_view progressToken) {
  const bool hasGivenUpOther = how == "opponent_disconnected";
  if (hasGivenUpOther && progressToken != ProgressToken() && progressToken != ProgressToken(1))
    throw Refusal{APIStatus::ERRORS_PVPGAME_INVALIDPROGRESSTOKEN};
  const bool isKnown = how.empty() || hasGivenUpOther || how == "disconnected" || how.starts_with("no_game_");
  // After ReportGone he has to give a reason on each call until his result is there; silence is
  // refused.
  const bool isMissing = how.empty() && players[who].hasReported && !players[who].hasResult;
  if (!isKnown || isMissing || (!hasGivenUpOther && !progressToken.empty()))
    throw Refusal{APIStatus::PARAMETER_INVALID};
  // The refusals stand before this, so an unknown word is refused even after the end.
  if (!IsOpen() || how.empty()) return;

  const Side other = OtherThan(who);
  if (hasGivenUpOther) return Close(End::DISCONNECT, who);
  if (how == "disconnected") return Close(End::DISCONNECT, other);
  // Only the no_game_ words get this far. Presence decides: with both or neither in the room
  // nobody wins, otherwise the one who is there.
  if (areThere_[who] == areThere_[other]) return Close(End::DISCONNECT_BOTH, NOBODY);
  Close(End::DISCONNECT, areThere_[who] ? who : other);
}

}  // namespace standin
