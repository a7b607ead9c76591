// What the screens know of the player's last battle: the latest answer of the BattleTransition, asked for by polling.
#pragma once

#include <functional>

#include "engine/run/signal.h"
#include "engine/run/task.h"
#include "game/ui/frame/bridge/battle_transition.h"

namespace game {
namespace BattleStatusHelper {

TransitionStatus Status();  // UNKNOWN until the first poll has an answer
[[nodiscard]] Subscription RegisterEvent(std::function<void(TransitionStatus)> handler);  // at every answer

inline bool StatusNormal() {
  return Status() == TransitionStatus::NORMAL;
}
inline bool StatusToQuest() {
  return Status() == TransitionStatus::TO_QUEST;
}
inline bool StatusToPvP() {
  return Status() == TransitionStatus::TO_PVP;
}
inline bool IsRestrictionPvP() {
  return !StatusNormal();
}
bool IsPvPPenalty();  // the computer is finishing an online battle that he has left
inline double BattleEndTime() {
  return BattleTransition::BattleEndTimeEstimate();
}

// Asks until the answer is a status, not an error and not a check under way. Dropping the task stops the poll.
Task<TransitionStatus> PollUntilNewStatus(float intervalSeconds = 5);

// The home tells of a penalty and of its end once each: true when that is due, which it is no longer afterwards.
bool TakeHomePenaltyPvPAlert();
bool TakeHomePenaltyPvPCompleteAlert();

// When the settled battle is shown: both alerts are due again.
void OnResumePvPBattle();

}  // namespace BattleStatusHelper

namespace CanBattleValidator {
// Polls the status, then names the first reason why no battle may begin.
void Check(int requireStamina, std::function<void(BattleDisableReason)> callback);
BattleDisableReason CheckUserStatus(int requireStamina);
}  // namespace CanBattleValidator

}  // namespace game
