/*
 * Decides whether a game has ended and records how. CheckEndOfGame judges from HP, placeable
 * cells, remaining cards and pieces without changing anything; UpdateBattleResult writes its
 * verdict into the Battle through the SetWin methods, which share SetBattleEnd. The remaining
 * methods move the record on between waves and tries, clearing the old result each time.
 */
#include "game/battle/board/battle.h"

#include <algorithm>
#include <stdexcept>

#include "game/battle/board/board.h"
#include "game/battle/setup/battle_deck.h"

namespace game {
namespace {

ResultAndReason Won(bool byPlayer, BattleEndReason reason) {
  return {byPlayer ? BattleResult::WIN : BattleResult::LOSE, reason};
}

// Nobody can go on: more HP wins, then more pieces, then who moved first.
ResultAndReason JudgeWinner(const GameBoardModel& gameBoard, const BattleDeck& player, const BattleDeck& opponent,
                            bool hasPlayerInitiative) {
  // Each later criterion counts only on a tie in the one before: with 300 HP each and 20 pieces
  // against 16, the player wins by PIECES_DIFF.
  if (player.CurrentHP != opponent.CurrentHP) {
    return Won(player.CurrentHP > opponent.CurrentHP, BattleEndReason::HP_DIFF);
  }
  const int playersPieces = gameBoard.CountPieces(player.Region);
  const int opponentsPieces = gameBoard.CountPieces(opponent.Region);
  if (playersPieces != opponentsPieces) return Won(playersPieces > opponentsPieces, BattleEndReason::PIECES_DIFF);
  return Won(hasPlayerInitiative, BattleEndReason::HAS_INITIATIVE);
}

}  // namespace

ResultAndReason CheckEndOfGame(const GameBoardModel& gameBoard, const BattleDeck& player, const BattleDeck& opponent,
                               bool hasPlayerInitiative) {
  // The order matters when both sides are below 1 HP: the player is asked first and loses.
  if (player.CurrentHP < 1) return Won(false, BattleEndReason::EMPTY_HP);
  if (opponent.CurrentHP < 1) return Won(true, BattleEndReason::EMPTY_HP);

  const bool canPlayerPut = gameBoard.HasPuttableCell(player.Region);
  const bool canOpponentPut = gameBoard.HasPuttableCell(opponent.Region);
  // While both can place, the game goes on, whatever cards are left.
  if (canPlayerPut && canOpponentPut) return {};
  if (!canPlayerPut && !canOpponentPut) {
    // Occupation means that the other side has no piece left. On a board without pieces this holds
    // for both, and the player, asked first, wins.
    if (gameBoard.CompleteOccupation(player.Region)) return Won(true, BattleEndReason::COMPLETE_OCCUPATION);
    if (gameBoard.CompleteOccupation(opponent.Region)) return Won(false, BattleEndReason::COMPLETE_OCCUPATION);
  } else if (!(canPlayerPut ? player : opponent).IsEmpty()) {
    return {};  // the one who can place still has cards
  }
  // Reached when neither side can place and both still have pieces, or when the only side that
  // could place has no cards.
  return JudgeWinner(gameBoard, player, opponent, hasPlayerInitiative);
}

void Battle::Start(std::string_view battleNo, bool isPvE) {
  // A non-empty BattleNO is what marks a battle as started, so Reset must clear it before another
  // Start.
  if (IsStarted()) throw std::logic_error("Battle's already started.");
  BattleNO = battleNo;
  IsPvE = isPvE;
}

void Battle::NextBattle() {
  ++WaveID;
  // A first try in a later wave makes ReqRecoverHP true; Retry raises the count to 2 or more,
  // which makes it false again.
  TryCount = 1;
  ResetResult();
}

void Battle::Retry() {
  ++TryCount;
  ResetResult();
}

void Battle::Reset() {
  BattleNO.clear();
  ResetResult();
}

void Battle::ResetResult() {
  Result = BattleResult::UNKNOWN;
  Reason = BattleEndReason::UNKNOWN;
  BattleEndHP_Player = BattleEndHP_Opponent = BattleEndTurn = 0;
}

void Battle::SetWinToPlayer(bool isLastWave, BattleEndReason reason, int hpPlayer, int hpOpponent, int turn) {
  // CLEAR needs both a battle against the computer and its last wave; otherwise a win stays WIN.
  Result = IsPvE && isLastWave ? BattleResult::CLEAR : BattleResult::WIN;
  SetBattleEnd(reason, hpPlayer, hpOpponent, turn);
}

void Battle::SetWinToOpponent(BattleEndReason reason, int hpPlayer, int hpOpponent, int turn) {
  Result = BattleResult::LOSE;
  SetBattleEnd(reason, hpPlayer, hpOpponent, turn);
}

void Battle::SetBattleEnd(BattleEndReason reason, int hpPlayer, int hpOpponent, int turn) {
  Reason = reason;
  // The last blow may take HP below zero; -150 is recorded as 0.
  BattleEndHP_Player = std::max(0, hpPlayer);
  BattleEndHP_Opponent = std::max(0, hpOpponent);
  BattleEndTurn = turn;
}

void Battle::SetGiveUp(int hpPlayer, int hpOpponent, int turn) {
  Result = BattleResult::GIVEUP;
  SetBattleEnd(BattleEndReason::GIVEUP, hpPlayer, hpOpponent, turn);
}

bool Battle::UpdateBattleResult(const GameBoardModel& gameBoard, const BattleDeck& player, const BattleDeck& opponent,
                                int turn, bool isLastWave, bool hasPlayerInitiative) {
  const ResultAndReason end = CheckEndOfGame(gameBoard, player, opponent, hasPlayerInitiative);
  if (!end.HasResult()) return false;
  // CheckEndOfGame yields only WIN or LOSE once there is a result, so the other branch is a loss.
  // CLEAR is chosen later, in SetWinToPlayer.
  if (end.Result == BattleResult::WIN) {
    SetWinToPlayer(isLastWave, end.Reason, player.CurrentHP, opponent.CurrentHP, turn);
  } else {
    SetWinToOpponent(end.Reason, player.CurrentHP, opponent.CurrentHP, turn);
  }
  return true;
}

void Battle::Describe(Members& m) {
  m("BattleNO", BattleNO)("WaveID", WaveID)("TryCount", TryCount)("Result", Result)("Reason", Reason);
  m("BattleEndHP_Player", BattleEndHP_Player)("BattleEndHP_Opponent", BattleEndHP_Opponent);
  m("BattleEndTurn", BattleEndTurn)("IsPvE", IsPvE);
}

}  // namespace game
