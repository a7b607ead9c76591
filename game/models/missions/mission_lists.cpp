/*
 * Keeps the player's missions for each kind and works the server's answers into them, so that
 * badges and order stay current between full answers. Each list owns writable missions in
 * missions_ and shows available_, a sorted selection for one moment that points at the same
 * objects. That selection is empty until UpdateAvailableMissions is called; the time given there
 * is kept and used for later rebuilds. Receiving or exchanging a mission edits missions_ and Badge
 * first and then rebuilds the selection. MissionHelper picks the tab to open from the lists that
 * exist.
 */
#include "game/models/missions/mission_lists.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/numbers/digits.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/models/missions/reward_lines.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// Each value doubles as an index into lists_, and its name in lower case is the key of its list in
// the answer.
constexpr std::array MISSION_TYPES = {MissionType::DAILY, MissionType::EVENT, MissionType::TOTAL, MissionType::ALL};

// One that has just come is new, but for the list's completion mission, which is only told as it is now.
MissionPtr ReadMission(MissionType type, const JsonNode& node, const RewardReader& reader) {
  auto mission = std::make_shared<ImmutableMissionModel>(node, reader, type);
  mission->IsNew = mission->IsNew || !mission->IsCompleteMission;
  return mission;
}

// Smaller numbers come first.
std::tuple<bool, bool, bool, int> DisplayOrder(const MissionPtr& mission) {
  // False sorts before true, so ACHIEVE comes first and COMPLETE last, with the rest between them.
  // Missions 3 (COMPLETE), 7 (PROGRESS) and 9 (ACHIEVE) are shown as 9, 7, 3. Within one such
  // group the completion mission follows the others, and the Id settles what is left.
  return {mission->Status != MissionStatus::ACHIEVE, mission->Status == MissionStatus::COMPLETE,
          mission->IsCompleteMission, mission->Id};
}

}  // namespace

// --- The progress of all players

AllMissionProgressModel::AllMissionProgressModel(const JsonNode& node) {
  const ReadFields read(node);
  read("total_progress", TotalProgress)("own_progress", OwnProgress);
  read("digit", Digit)("unit", Unit)("from_datetime", FromDateTime);
}

bool AllMissionProgressModel::IsDisplayTotalProgress() const {
  return Digit.empty() ? TotalProgress > 0 : NumberUtils::IsGreaterThanDigit(TotalProgress, Digit);
}

std::vector<int> AllMissionProgressModel::GetTotalProgressDigit() const {
  // The cap comes before the split: at most 99'999'999'990'000 is split, which in groups of four
  // is 0, 9999, 9999, 99 from the lowest up.
  return NumberUtils::TruncateDigits(NumberUtils::ExtractDigits(std::min(TotalProgress, MAX_TOTAL_VALUE)), Digit);
}

std::vector<int> AllMissionProgressModel::GetOwnProgressDigit() const {
  // A player who takes no part counts as 0. The cap of 999'999'999'999 fills exactly three groups
  // of four digits.
  return NumberUtils::ExtractDigits(std::min(OwnProgress.value_or(0), MAX_OWN_VALUE));
}

// --- Answers

ReceiveMissionRewardModel::ReceiveMissionRewardModel(MissionPtr target, const JsonNode& node,
                                                     const RewardReader& reader)
    : TargetMission(std::move(target)), OfferMission(ReadRecordIfSent<OfferWallModel>(node, "offer_mission")) {
  for (const JsonNode& item : node["mission"].Items()) {
    // The kind is taken from the member, since the parameter `target` has been moved from by now.
    // The target must not be null.
    const MissionPtr mission = ReadMission(TargetMission->Type, item, reader);
    (mission->IsCompleteMission ? NewCompleteMission : NewMission) = mission;
  }
}

ChangeMissionResponse::ChangeMissionResponse(MissionType type, const JsonNode& node, const RewardReader& reader)
    : NewMission(ReadMission(type, node["mission"], reader)) {
  // Left null when it is not sent, which UpdateMission takes as no change. NewMission is read in
  // any case, so ChangeMission can dereference it without a check.
  if (ReadFields::IsSent(node, "complete_mission"))
    CompleteMission = ReadMission(type, node["complete_mission"], reader);
}

MissionReceiveAllRewardModel::MissionReceiveAllRewardModel(const JsonNode& node, const RewardReader& reader)
    : DisplayMissions(node["mission_list"], reader),
      DisplayRewards(ReadRecords<ImmutableRewardModel>(node["reward_list"], reader)),
      DisplayOfferWalls(ReadRecords<OfferWallModel>(node["offer_mission_list"])) {}

std::string MissionReceiveAllRewardModel::RewardsMessageText() const {
  constexpr std::size_t MAX_DISPLAY_REWARD_NUM = 14;
  std::vector<std::string> names;
  // Rewards without an Item have no name to show and are dropped here, so they do not count
  // towards the limit.
  for (const ImmutableRewardModel& reward : DisplayRewards)
    if (reward.Item) names.push_back(reward.Item->DetailName);
  return RewardLines(names, MAX_DISPLAY_REWARD_NUM);
}

// --- One list

MutableMissionTypeModel::MutableMissionTypeModel(MissionType type, const JsonNode& node, const RewardReader& reader)
    : Type(type),
      AllMissionProgress(type == MissionType::ALL ? std::optional<AllMissionProgressModel>(node) : std::nullopt),
      isChangeable_(node["changeable"].Value() == "1") {
  ReadFields{node}("badge", Badge);
  for (const JsonNode& item : node["mission"].Items())
    missions_.push_back(std::make_shared<ImmutableMissionModel>(item, reader, type));
}

bool MutableMissionTypeModel::IsNew() const {
  return std::ranges::any_of(available_, [](const MissionPtr& mission) { return mission->IsNew; });
}

bool MutableMissionTypeModel::IncludeAchieveMission() const {
  return std::ranges::any_of(available_,
                             [](const MissionPtr& mission) { return mission->Status == MissionStatus::ACHIEVE; });
}

std::vector<MutableMissionTypeModel::Mission>::iterator MutableMissionTypeModel::Find(int id) {
  return std::ranges::find_if(missions_, [id](const Mission& mission) { return mission->Id == id; });
}

// Only a mission still in PROGRESS can be exchanged: one that is reached or paid stays, and so
// does the completion mission. An Id that the list does not have gives false.
bool MutableMissionTypeModel::ChangeableAt(int id) const {
  const auto mission = std::ranges::find_if(missions_, [id](const Mission& one) { return one->Id == id; });
  return isChangeable_ && mission != missions_.end() && !(*mission)->IsCompleteMission &&
         (*mission)->Status == MissionStatus::PROGRESS;
}

void MutableMissionTypeModel::UpdateAvailableMissions(double now) {
  updateTime_ = now;
  available_.clear();
  for (const Mission& mission : missions_)
    if (mission->IsInSession(now)) available_.push_back(mission);
  std::ranges::stable_sort(available_, {}, DisplayOrder);
}

void MutableMissionTypeModel::ReadMissions() {
  // Missions outside their session at the last update keep their mark, so they still appear as new
  // when their time comes. The shown ones are the same objects, so IsNew() turns false without a
  // rebuild.
  for (const Mission& mission : missions_)
    if (mission->IsInSession(updateTime_)) mission->IsNew = false;
}

bool MutableMissionTypeModel::Remove(int id) {
  const auto old = Find(id);
  if (old == missions_.end()) return false;
  missions_.erase(old);
  return true;
}

// The list takes a copy because it changes Status and IsNew later, while the answer's missions are
// const and may be held elsewhere.
void MutableMissionTypeModel::Add(const ImmutableMissionModel& mission) {
  missions_.push_back(std::make_shared<ImmutableMissionModel>(mission));
}

void MutableMissionTypeModel::ReceiveReward(const ImmutableMissionModel& mission,
                                            const ReceiveMissionRewardModel& answer) {
  // The status must change before UpdateMission runs. If the received mission is the completion
  // mission itself, UpdateMission then finds it COMPLETE and does not take it off Badge a second
  // time.
  if (const auto received = Find(mission.Id); received != missions_.end()) {
    (*received)->Status = MissionStatus::COMPLETE;
    --Badge;
  }
  UpdateMission(answer.NewCompleteMission);
  // A follower replaces the received mission; without one, the received mission stays in the list
  // as COMPLETE. With a Badge of 2, receiving makes it 1, and a follower that is already ACHIEVE
  // makes it 2 again, except in the EVENT list, where it stays 1.
  if (answer.NewMission) {
    Remove(mission.Id);
    Add(*answer.NewMission);
    if (answer.NewMission->Status == MissionStatus::ACHIEVE && Type != MissionType::EVENT) ++Badge;
  }
  // Needed even though UpdateMission refreshes too: that returns early when there is no completion
  // mission to update, and it runs before the follower is added.
  Refresh();
}

void MutableMissionTypeModel::ChangeMission(const ImmutableMissionModel& mission, const ChangeMissionResponse& answer) {
  // The permission is used up even if the mission is not found, and the new mission comes in only
  // when the old one was removed. A second call therefore exchanges nothing, but still works in
  // the completion mission.
  if (std::exchange(isChangeable_, false) && Remove(mission.Id)) Add(*answer.NewMission);
  UpdateMission(answer.CompleteMission);
  Refresh();
}

void MutableMissionTypeModel::UpdateMission(const MissionPtr& updated) {
  const auto old = updated ? Find(updated->Id) : missions_.end();
  if (old == missions_.end()) return;
  // Badge moves by the difference between old and new status, so the old one must be read before
  // it is erased. PROGRESS to ACHIEVE adds 1, ACHIEVE to COMPLETE takes 1 away, and ACHIEVE to
  // ACHIEVE leaves it as it was.
  if ((*old)->Status == MissionStatus::ACHIEVE) --Badge;
  if (updated->Status == MissionStatus::ACHIEVE) ++Badge;
  missions_.erase(old);
  Add(*updated);
  Refresh();
}

// --- All lists

MutableMissionTypeListModel::MutableMissionTypeListModel(const JsonNode& node, const RewardReader& reader)
    : banners_(BannerModel::ReadList(node["bannerlist"])) {
  for (const MissionType type : MISSION_TYPES) {
    const JsonNode& list = node[ToLower(EnumName(type))];
    // Only ALL may be missing. The other three lists are created even when nothing was sent for
    // them, and GetBadgeExceptTotal and the fallback to DAILY rely on that.
    if (list || type != MissionType::ALL) lists_.at(static_cast<std::size_t>(type)).emplace(type, list, reader);
  }
}

// The pointer leads into lists_ and must not outlive this model.
const MutableMissionTypeModel* MutableMissionTypeListModel::GetMissionType(MissionType type) const {
  const auto& list = lists_.at(static_cast<std::size_t>(type));
  return list ? &*list : nullptr;
}

MutableMissionTypeModel* MutableMissionTypeListModel::GetMissionType(MissionType type) {
  auto& list = lists_.at(static_cast<std::size_t>(type));
  return list ? &*list : nullptr;
}

int MutableMissionTypeListModel::GetTotalBadge() const {
  int badge = 0;
  for (const auto& list : lists_) badge += list ? list->Badge : 0;
  return badge;
}

int MutableMissionTypeListModel::GetBadgeExceptTotal() const {
  return GetTotalBadge() - GetMissionType(MissionType::TOTAL)->Badge;
}

std::vector<BannerModel> MutableMissionTypeListModel::GetBannersInSession(double now) const {
  std::vector<BannerModel> running;
  for (const BannerModel& banner : banners_)
    if (IsInSession(banner.FromTime, banner.ToTime, now)) running.push_back(banner);
  return running;
}

void MutableMissionTypeListModel::UpdateAvailableMissions(double now) {
  currentTime_ = now;
  for (auto& list : lists_)
    if (list) list->UpdateAvailableMissions(now);
}

// --- Which tab comes first

namespace MissionHelper {

MissionType GetMissionTypeByName(std::string_view name) {
  return EnumNamed<MissionType>(ToUpper(name)).value_or(MissionType::DAILY);
}

MissionType GetMissionTypeByIndex(int index) {
  // An index outside the tabs moves to the nearest end: -1 gives 0 and 9 gives 3.
  return static_cast<MissionType>(std::clamp(index, 0, 3));
}

bool IsForceDisplayAllMission(const MutableMissionTypeListModel& lists, double lastDisplayAllMissionTime) {
  const MutableMissionTypeModel* all = lists.GetMissionType(MissionType::ALL);
  // An ALL list has its progress set by the constructor, so it needs no check of its own. The
  // comparison is strict: with a start of 1000, a last display at 999 forces the tab and one at
  // 1000 does not.
  return all && lastDisplayAllMissionTime < all->AllMissionProgress->FromDateTime;
}

MissionType GetStartDisplayMissionType(std::string_view desiredTabName, const MutableMissionTypeListModel& lists,
                                       MissionType lastType, double lastDisplayAllMissionTime) {
  // A newly started ALL list wins even over a tab that was asked for by name. After that, a wanted
  // ALL that does not run falls back to DAILY.
  if (IsForceDisplayAllMission(lists, lastDisplayAllMissionTime)) return MissionType::ALL;
  const MissionType wanted =
      desiredTabName.empty() ? GetMissionTypeByIndex(static_cast<int>(lastType)) : GetMissionTypeByName(desiredTabName);
  return lists.GetMissionType(wanted) ? wanted : MissionType::DAILY;
}

}  // namespace MissionHelper
}  // namespace game
