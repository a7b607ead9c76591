/*
 * Holds at most one running series and moves it through its phases. PrepareBattle, StartBattle and
 * EndBattle throw before they change anything if the phase does not fit. EndBattle registers the
 * result first, so that PrepareBattle can then ask the series whether another half time follows.
 */
#include "game/services/online/royal_battle_state.h"

#include "engine/run/loop_state.h"

namespace game {
namespace {

std::optional<RoyalBattleState>& RunningSeries() {
  return LoopState<std::optional<RoyalBattleState>>();
}

void RequireOfSeries(bool isPossible, const std::string& operation) {
  if (!isPossible) throw std::logic_error("The series cannot " + operation + " now.");
}

}  // namespace

void RoyalBattleState::Initialize(RoyalBattleModel series) {
  RunningSeries().emplace(std::move(series));
}

void RoyalBattleState::Destroy() {
  RunningSeries().reset();
}

RoyalBattleState* RoyalBattleState::Instance() {
  return RunningSeries() ? &*RunningSeries() : nullptr;
}

void RoyalBattleState::PrepareBattle() {
  RequireOfSeries(!IsBattling() && !IsEndRoyalBattle(), "prepare a game");
  phase_ = IsFinishBattle() && !Series.HasNextRound() ? Phase::RoyalBattleEnd : Phase::HalfTime;
}

void RoyalBattleState::StartBattle() {
  RequireOfSeries(IsHalfTime(), "start a game");
  phase_ = Phase::Battling;
}

void RoyalBattleState::EndBattle(BattleResult result) {
  RequireOfSeries(!IsFinishBattle() && !IsEndRoyalBattle(), "end a game");
  // Any other result is dropped here without an error, and the half time goes on.
  if (IsHalfTime() && !IsRoyalBattleGiveUp(result) && !IsRoyalBattleBye(result)) return;
  Series.RegisterBattleResult(result);
  phase_ = Phase::BattleResult;
}

void RoyalBattleState::Interrupt(std::shared_ptr<const std::exception> error) {
  // No phase is required, and no result is registered: LastResult stays that of the game before.
  Series.RegisterError(std::move(error));
  phase_ = Phase::BattleResult;
}

}  // namespace game
