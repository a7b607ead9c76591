/*
 * Builds a mission from the server's JSON and tells whether a given moment lies in its period.
 */
#include "game/models/shared/mission.h"

#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {

ImmutableMissionModel::ImmutableMissionModel(const JsonNode& node, const RewardReader& reader, MissionType type)
    : Type(type),
      Reward(ReadRecordIfSent<ImmutableRewardModel>(node, "reward", reader)),
      IsCompleteMission(node["is_complete_mission"].Value() == "1"),
      IsNew(node["is_new"].Value() == "1") {
  // Whatever is missing or null keeps the header's default: without "status" the mission counts as
  // PROGRESS, without "to_time" its end is -1.
  const ReadFields read(node);
  read("id", Id)("link", Link)("desc", Description)("from_time", FromTime)("to_time", ToTime);
  read("clear_cnt", ClearCount)("cnt", Count)("status", Status)("term", Term)("notification", NotificationEnabled);
}

bool ImmutableMissionModel::IsInSession(double now) const {
  return DateTimeUtils::IsDuration(now, FromTime, ToTime);
}

}  // namespace game
