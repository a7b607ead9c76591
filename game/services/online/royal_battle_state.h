// Where the running series of the royal battle stands. It lasts from the matching until the battle scene is left.
//
//   Ready -> HalfTime -> Battling -> BattleResult -> RoyalBattleEnd
//               ^                         |
//               +------- next game -------+
#pragma once

#include "game/services/online/royal_battle_model.h"

namespace game {

// An operation that makes no sense where the series stands raises std::logic_error.
class RoyalBattleState {
 public:
  static void Initialize(RoyalBattleModel series);
  static void Destroy();
  static RoyalBattleState* Instance();  // null when no series runs
  static bool IsAvairable() { return Instance() != nullptr; }

  explicit RoyalBattleState(RoyalBattleModel series) : Series(std::move(series)) {}

  RoyalBattleModel Series;

  void PrepareBattle();
  void StartBattle();
  void EndBattle(BattleResult result);  // a half time is ended by a surrender, or because one stays away
  void Interrupt(std::shared_ptr<const std::exception> error);  // no game comes about

  bool IsHalfTime() const { return phase_ == Phase::HalfTime; }
  bool IsBattling() const { return phase_ == Phase::Battling; }
  bool IsFinishBattle() const { return phase_ == Phase::BattleResult; }
  bool IsEndRoyalBattle() const { return phase_ == Phase::RoyalBattleEnd; }

 private:
  enum class Phase { Ready, HalfTime, Battling, BattleResult, RoyalBattleEnd };
  Phase phase_ = Phase::Ready;
};

}  // namespace game
