// Which battle this is, and how it ended.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/match_results.h"

namespace game {

NAMED_ENUM(BattleEndReason, UNKNOWN = 0, EMPTY_HP = 1, COMPLETE_OCCUPATION = 2, HP_DIFF = 3, PIECES_DIFF = 4,
           HAS_INITIATIVE = 5, GIVEUP = 6);

struct ResultAndReason {
  BattleResult Result = BattleResult::UNKNOWN;
  BattleEndReason Reason = BattleEndReason::UNKNOWN;

  bool HasResult() const { return Result != BattleResult::UNKNOWN; }
  bool operator==(const ResultAndReason&) const = default;
};

// One stay in the battle scene: its waves are fought one after another, each perhaps tried several times.
struct Battle {
  std::string BattleNO;  // given by the server; empty until the battle starts
  int WaveID = 1;
  int TryCount = 1;
  BattleResult Result = BattleResult::UNKNOWN;  // UNKNOWN while it is fought
  BattleEndReason Reason = BattleEndReason::UNKNOWN;
  int BattleEndHP_Player = 0;
  int BattleEndHP_Opponent = 0;
  int BattleEndTurn = 0;
  bool IsPvE = false;  // against the computer

  bool IsStarted() const { return !BattleNO.empty(); }
  bool IsWinOrClear() const { return Result == BattleResult::WIN || Result == BattleResult::CLEAR; }
  bool HasResult() const { return Result != BattleResult::UNKNOWN; }
  bool ReqRecoverHP() const { return WaveID != 1 && TryCount == 1; }  // the HP of the wave before is carried over

  void Start(std::string_view battleNo, bool isPvE);  // throws when it has already started
  void NextBattle();                                  // the next wave, or an extra battle
  void Retry();
  void Reset();
  void ResetResult();

  void SetResult(BattleResult result) { Result = result; }
  void SetWinToPlayer(bool isLastWave, BattleEndReason reason, int hpPlayer, int hpOpponent, int turn);
  void SetWinToOpponent(BattleEndReason reason, int hpPlayer, int hpOpponent, int turn);
  void SetBattleEnd(BattleEndReason reason, int hpPlayer, int hpOpponent, int turn);
  void SetGiveUp(int hpPlayer, int hpOpponent, int turn);
  void RevertGiveUp() { Result = BattleResult::UNKNOWN; }

  // Writes the result when the game has ended; else changes nothing and returns false.
  bool UpdateBattleResult(const GameBoardModel& gameBoard, const BattleDeck& player, const BattleDeck& opponent,
                          int turn, bool isLastWave, bool hasPlayerInitiative);

  void Describe(Members& m);
};

// Whether the game has ended, and for whom: WIN is the player's.
ResultAndReason CheckEndOfGame(const GameBoardModel& gameBoard, const BattleDeck& player, const BattleDeck& opponent,
                               bool hasPlayerInitiative);

}  // namespace game
