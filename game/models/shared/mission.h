// A task with a count to reach and a reward. Times are the server's Unix milliseconds.
#pragma once

#include "game/definitions/rewards/mission_type.h"
#include "game/definitions/rewards/rewards.h"

namespace game {

NAMED_ENUM(MissionStatus, UNKNOWN, PROGRESS, ACHIEVE, COMPLETE, LOCK);  // ACHIEVE: the reward waits
NAMED_ENUM(MissionTerm, UNKNOWN, VALID, REWARD);

struct ImmutableMissionModel {
  MissionType Type;  // its list
  int Id = 0;
  std::string Link, Description;
  double FromTime = 0, ToTime = -1;
  std::optional<ImmutableRewardModel> Reward;
  std::int64_t ClearCount = 0, Count = 0;
  MissionStatus Status = MissionStatus::PROGRESS;
  MissionTerm Term = MissionTerm::UNKNOWN;
  bool IsCompleteMission;  // it is cleared by clearing the others of its list
  bool IsNew, NotificationEnabled = false;

  ImmutableMissionModel(const JsonNode& node, const RewardReader& reader, MissionType type = MissionType::DAILY);

  bool IsInSession(double now) const;
  bool IsActive() const { return Status != MissionStatus::UNKNOWN && Status != MissionStatus::COMPLETE; }
};

}  // namespace game
