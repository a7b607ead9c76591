// The player's missions, in a list for each kind. The server sends all lists when their screen opens; what the player
// then does is worked into them here. Times are the server's Unix milliseconds.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/models/missions/offer_wall.h"
#include "game/models/shared/mission.h"
#include "game/models/shared/shared_records.h"

namespace game {

using MissionPtr = std::shared_ptr<const ImmutableMissionModel>;

// What all players have done together.
struct AllMissionProgressModel {
  static constexpr std::int64_t MAX_TOTAL_VALUE = 99'999'999'990'000, MAX_OWN_VALUE = 999'999'999'999;

  std::int64_t TotalProgress = 0;
  std::optional<std::int64_t> OwnProgress;  // of this player, if he takes part
  std::string Digit;                        // the lowest group of digits that is told: "", "万", "億" or "兆"
  std::string Unit;
  double FromDateTime = 0;  // from when on the list is new

  explicit AllMissionProgressModel(const JsonNode& node);

  bool IsOverMaxTotalValue() const { return TotalProgress > MAX_TOTAL_VALUE; }
  bool IsOverMaxOwnValue() const { return OwnProgress > MAX_OWN_VALUE; }
  bool IsDisplayTotalProgress() const;
  std::vector<int> GetTotalProgressDigit() const;  // groups of four digits, the lowest first
  std::vector<int> GetOwnProgressDigit() const;
};

// What "/mission/receivereward" answers.
struct ReceiveMissionRewardModel {
  MissionPtr TargetMission;
  std::optional<OfferWallModel> OfferMission;
  MissionPtr NewMission;          // follows the one that was received; null: none does
  MissionPtr NewCompleteMission;  // the list's completion mission as it is now; null: unchanged

  ReceiveMissionRewardModel(MissionPtr target, const JsonNode& node, const RewardReader& reader);
};

// What "/mission/changemission" answers.
struct ChangeMissionResponse {
  MissionPtr NewMission, CompleteMission;  // the second as above

  ChangeMissionResponse(MissionType type, const JsonNode& node, const RewardReader& reader);
};

class MutableMissionTypeModel {
 public:
  MutableMissionTypeModel(MissionType type, const JsonNode& node, const RewardReader& reader);

  MissionType Type;
  std::optional<AllMissionProgressModel> AllMissionProgress;  // of ALL alone
  int Badge = 0;

  // Those of the last update's time: what can be received first, what is done last.
  const std::vector<MissionPtr>& AvailableDisplayMissions() const { return available_; }
  bool IsNew() const;
  bool IncludeAchieveMission() const;
  bool ChangeableAt(int id) const;  // one mission of a list can be exchanged until the server says so again

  void UpdateAvailableMissions(double now);
  void ReadMissions();  // none is new any more
  void ReceiveReward(const ImmutableMissionModel& mission, const ReceiveMissionRewardModel& answer);
  void ChangeMission(const ImmutableMissionModel& mission, const ChangeMissionResponse& answer);
  void UpdateMission(const MissionPtr& updated);  // nothing for null or one that the list does not have

 private:
  using Mission = std::shared_ptr<ImmutableMissionModel>;
  std::vector<Mission>::iterator Find(int id);
  bool Remove(int id);
  void Add(const ImmutableMissionModel& mission);
  void Refresh() { UpdateAvailableMissions(updateTime_); }

  bool isChangeable_ = false;
  std::vector<Mission> missions_;
  std::vector<MissionPtr> available_;
  double updateTime_ = 0;
};

class MutableMissionTypeListModel {
 public:
  MutableMissionTypeListModel(const JsonNode& node, const RewardReader& reader);

  double CurrentTime() const { return currentTime_; }  // of the last update
  MutableMissionTypeModel* GetMissionType(MissionType type);
  const MutableMissionTypeModel* GetMissionType(MissionType type) const;  // null for an ALL that does not run
  int GetTotalBadge() const;
  int GetBadgeExceptTotal() const;
  std::vector<BannerModel> GetBannersInSession(double now) const;  // the end is inside

  void UpdateAvailableMissions(double now);

 private:
  std::array<std::optional<MutableMissionTypeModel>, 4> lists_;
  std::vector<BannerModel> banners_;
  double currentTime_ = 0;
};

// What "/mission/receiveallreward" answers.
struct MissionReceiveAllRewardModel {
  MutableMissionTypeListModel DisplayMissions;
  std::vector<ImmutableRewardModel> DisplayRewards;
  std::vector<OfferWallModel> DisplayOfferWalls;

  MissionReceiveAllRewardModel(const JsonNode& node, const RewardReader& reader);
  std::string RewardsMessageText() const;
};

namespace MissionHelper {

MissionType GetMissionTypeByName(std::string_view name);  // DAILY for any other word
MissionType GetMissionTypeByIndex(int index);             // of a tab; the nearest that there is

// Whether the ALL list has come since that screen showed it last.
bool IsForceDisplayAllMission(const MutableMissionTypeListModel& lists, double lastDisplayAllMissionTime);
// Without a name it is the one that was shown last.
MissionType GetStartDisplayMissionType(std::string_view desiredTabName, const MutableMissionTypeListModel& lists,
                                       MissionType lastType, double lastDisplayAllMissionTime);

}  // namespace MissionHelper
}  // namespace game
