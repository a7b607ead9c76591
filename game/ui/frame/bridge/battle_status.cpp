/*
 * Keeps the latest answer about the player's last battle, with two flags for alerts already told,
 * in one LoopState. PollUntilNewStatus asks the BattleTransition with TakeStatus as the callback;
 * TakeStatus stores the answer and then raises the signal that wakes the poll. The check before a
 * battle waits for such a poll, reads the stored status and looks at stamina and box slots last.
 */
#include "game/ui/frame/bridge/battle_status.h"

#include "engine/run/loop_state.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/user_manager.h"

namespace game {
namespace {

struct KnownBattleStatus {
  TransitionStatus status = TransitionStatus::UNKNOWN;
  bool isPenaltyTold = false, isCompletionTold = false;
  SignalOf<TransitionStatus> answered;
};

// Also called long after the question, when a penalty ends.
void TakeStatus(TransitionStatus status) {
  // The check under way still owes its answer, so the stored status stays and no poll wakes.
  if (status == TransitionStatus::PROCCESING) return;
  KnownBattleStatus& known = LoopState<KnownBattleStatus>();
  known.status = status;
  if (status == TransitionStatus::NORMAL) known.isPenaltyTold = known.isCompletionTold = false;
  known.answered.Raise(status);
}

Task<> CheckThenAnswer(int requireStamina, std::function<void(BattleDisableReason)> callback) {
  if (FirstPlayHelper::StatusCompleted()) {
    co_await BattleStatusHelper::PollUntilNewStatus();
  }
  if (BattleStatusHelper::StatusToQuest())
    callback(BattleDisableReason::EXIST_UNCOMPLETE_CPU_BATTLE);
  else if (BattleStatusHelper::StatusToPvP())
    callback(BattleDisableReason::PVP_PENALTY_RESULT);
  else if (BattleStatusHelper::IsPvPPenalty())
    callback(BattleDisableReason::PVP_PENALTY_NOW);
  else
    callback(CanBattleValidator::CheckUserStatus(requireStamina));
}

}  // namespace

namespace BattleStatusHelper {

TransitionStatus Status() {
  return LoopState<KnownBattleStatus>().status;
}

Subscription RegisterEvent(std::function<void(TransitionStatus)> handler) {
  return LoopState<KnownBattleStatus>().answered.Subscribe(std::move(handler));
}

bool IsPvPPenalty() {
  // Relies on the order of the enum: the restrictions are 5 to 9, and ERROR = 10 lies outside.
  return Status() >= TransitionStatus::RESTRICTION_FRIENDS && Status() <= TransitionStatus::RESTRICTION_ROYALBATTLE;
}

Task<TransitionStatus> PollUntilNewStatus(float intervalSeconds) {
  for (;;) {
    const CompletionSource<TransitionStatus> answered;
    // Listens before asking, since GetStatus may call back at once and that answer would be
    // missed.
    const Subscription listening = RegisterEvent([answered](TransitionStatus status) { answered.SetResult(status); });
    BattleTransition::GetStatus(TakeStatus);
    if (const TransitionStatus status = co_await answered.GetTask(); status != TransitionStatus::ERROR)
      co_return status;
    co_await Delay(intervalSeconds);
    // Without the reset GetStatus would repeat its last answer instead of checking anew.
    BattleTransition::ResetStatus();
  }
}

bool TakeHomePenaltyPvPAlert() {
  // The flag is used up only during a penalty, because && stops before the exchange otherwise.
  return IsPvPPenalty() && !std::exchange(LoopState<KnownBattleStatus>().isPenaltyTold, true);
}

bool TakeHomePenaltyPvPCompleteAlert() {
  return StatusToPvP() && !std::exchange(LoopState<KnownBattleStatus>().isCompletionTold, true);
}

void OnResumePvPBattle() {
  KnownBattleStatus& known = LoopState<KnownBattleStatus>();
  known.isPenaltyTold = known.isCompletionTold = false;
}

}  // namespace BattleStatusHelper

void CanBattleValidator::Check(int requireStamina, std::function<void(BattleDisableReason)> callback) {
  Forget(CheckThenAnswer(requireStamina, std::move(callback)));
}

BattleDisableReason CanBattleValidator::CheckUserStatus(int requireStamina) {
  using enum BattleDisableReason;
  const LoginUserModel& user = UserManager::Instance().User();
  const bool isShort = user.CurrentStamina < requireStamina;
  // With 30 required and 10 left, a maximum of 20 gives STAMINA_SHORT; a maximum of 50 gives
  // STAMINA_CONSUMED, unless the box slots are over their limit.
  if (isShort && user.MaxStamina < requireStamina) return STAMINA_SHORT;
  if (user.IsOverMaxNormalBoxSlot() || user.IsOverMaxReinforceBoxSlot()) return MAX_BOX_SLOT;
  return isShort ? STAMINA_CONSUMED : OK;
}

}  // namespace game
