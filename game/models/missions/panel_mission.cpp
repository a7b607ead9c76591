/*
 * Builds a board of panel missions from the server's answer and keeps it in step with what the
 * player opens and is paid. The constructor keeps only the tabs open at the given time and chooses
 * the current one. OpenTab and ClearMissions then change the tab named by its id, while the reward
 * messages and the scroll position are worked out from the current tab. They therefore fit an
 * answer only while the tab it paid for is current.
 */
#include "game/models/missions/panel_mission.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "game/base/time/date_time_utils.h"
#include "game/models/missions/reward_lines.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

constexpr int COLUMNS = 3;

int ReadDesignType(const JsonNode& node) {
  constexpr std::array<std::string_view, 5> DESIGNS = {"yellow", "green", "red", "blue", "purple"};
  const std::string name = AppModel::ParseJSONValue(node, "design_type", "yellow");
  const auto design = std::ranges::find(DESIGNS, name);
  // The position in DESIGNS is the stored type, from 0 for yellow to 4 for purple, so their order
  // matters. An unknown name throws and ends the reading of the whole board.
  if (design == DESIGNS.end()) throw std::out_of_range("A board's tab has no design " + name);
  return static_cast<int>(design - DESIGNS.begin());
}

// The tab that is shown first, unless another one is wanted.
int FirstToComplete(const std::vector<TabData>& tabs) {
  int first = -1;
  for (int i = 0; i < std::ssize(tabs); ++i) {
    const TabData& tab = tabs[static_cast<std::size_t>(i)];
    if (tab.CompleteMission.Status == ClearStatus::COMPLETE) continue;
    // Of tabs with the same start the first one stays. If all are complete the last tab is taken,
    // and without any tab the result is -1.
    if (first < 0 || tab.FromTime < tabs[static_cast<std::size_t>(first)].FromTime) first = i;
  }
  return first < 0 ? static_cast<int>(tabs.size()) - 1 : first;
}

}  // namespace

PanelMissionGoal::PanelMissionGoal(const JsonNode& node, std::string_view descriptionKey, const RewardReader& reader)
    : Reward(ReadRecordIfSent<ImmutableRewardModel>(node, "reward", reader)) {
  const ReadFields read(node);
  // The key of the description differs: "desc" for a mission, "reward_name" for a tab's
  // completion, whose Description is thus the name that CreateCompleteMessage prints.
  read("id", Id)(descriptionKey, Description)("clear_cnt", MaxClearCount)("cnt", ClearCount)("status", Status);
}

void PanelMissionGoal::Clear() {
  ClearCount = MaxClearCount;
  Status = ClearStatus::COMPLETE;
}

float PanelMissionGoal::Progress() const {
  // A goal of zero counts as reached, which also avoids dividing by it. Otherwise 3 of 4 gives
  // 0.75, and 5 of 4 is held at 1.
  if (MaxClearCount <= 0) return 1;
  return std::clamp(static_cast<float>(ClearCount) / static_cast<float>(MaxClearCount), 0.0f, 1.0f);
}

MissionData::MissionData(const JsonNode& node, const RewardReader& reader) : PanelMissionGoal(node, "desc", reader) {
  const ReadFields read(node);
  read("banner_size", BannerSize)("banner_url", BannerUrl)("dialog_text", DialogText)("link", Link);
}

TabData::TabData(const JsonNode& node, const RewardReader& reader)
    : DesignType(ReadDesignType(node)),
      IsNew(node["is_new"].Value() == "1"),
      Missions(ReadRecords<MissionData>(node["mission_list"], reader)),
      CompleteMission(node["complete_mission"], "reward_name", reader) {
  const ReadFields read(node);
  read("tab_id", TabId)("from_time", FromTime)("news_url", NewsUrl)("banner_url", BannerUrl)("badge", Badge);
}

const MissionData* TabData::FindMission(int id) const {
  const auto mission = std::ranges::find(Missions, id, &MissionData::Id);
  return mission == Missions.end() ? nullptr : &*mission;
}

bool TabData::IsReceivable() const {
  return IsNew || CompleteMission.Status == ClearStatus::ACHIEVE ||
         std::ranges::count(Missions, ClearStatus::ACHIEVE, &MissionData::Status) > 0;
}

OpenTabResponse::OpenTabResponse(std::string tabId, const JsonNode& node)
    : TabId(std::move(tabId)), IsComplete(node["clear_complete_mission"].Value() == "1") {
  for (const JsonNode& id : node["clear_mission_id_list"].Items()) ClearMissions.push_back(ReadNumber<int>(id.Value()));
}

// --- The board

PanelMissionModel::PanelMissionModel(const JsonNode& node, std::string_view wantedTabId, double now,
                                     const RewardReader& reader) {
  const ReadFields read(node);
  read("panel_id", PanelId)("name", Name)("to_time", ToTime);
  read("tutorialpanel_image", TutorialPanelImage)("tutorialpanel_title", TutorialPanelTitle);
  for (int number = 1; const JsonNode& item : node["tab_list"].Items()) {
    TabData tab(item, reader);
    // Numbered before the tabs that are not open are left out: if the first of three is closed,
    // the others keep 2 and 3. All tabs share the board's ToTime, which must have been read by
    // now.
    tab.Number = number++;
    if (DateTimeUtils::IsDuration(now, tab.FromTime, ToTime)) tabs_.push_back(std::move(tab));
  }
  const TabData* wanted = FindTab(wantedTabId);
  // Kept as an index into the open tabs, and worked out only once tabs_ is complete.
  current_ = wanted ? static_cast<int>(wanted - tabs_.data()) : FirstToComplete(tabs_);
}

TabData* PanelMissionModel::FindTab(std::string_view tabId) {
  const auto tab = std::ranges::find(tabs_, tabId, &TabData::TabId);
  return tab == tabs_.end() ? nullptr : &*tab;
}

void PanelMissionModel::OpenTab(std::string_view tabId) {
  TabData* tab = FindTab(tabId);
  if (!tab) return;
  tab->IsNew = false;
  tab->Badge = 0;
}

void PanelMissionModel::ClearMissions(const OpenTabResponse& paid) {
  TabData* tab = FindTab(paid.TabId);
  if (!tab) return;
  for (MissionData& mission : tab->Missions) {
    if (std::ranges::count(paid.ClearMissions, mission.Id) > 0) mission.Clear();
  }
  if (paid.IsComplete) tab->CompleteMission.Clear();
}

std::string PanelMissionModel::CreateRewardMessage(const OpenTabResponse& paid) const {
  constexpr std::size_t MOST_LINES = 13;
  std::vector<std::string> names;
  for (const int id : paid.ClearMissions) {
    const MissionData* mission = CurrentTab().FindMission(id);
    // Missions that the current tab does not have, or whose reward has no Item, are passed over.
    if (mission && mission->Reward && mission->Reward->Item) names.push_back(mission->Reward->Item->DetailName);
  }
  return RewardLines(names, MOST_LINES);
}

std::pair<std::string, std::string> PanelMissionModel::CreateCompleteMessage() const {
  return {"パネル" + NumberText(CurrentTab().Number) + "クリア！",
          "コンプリート報酬\n\n・" + CurrentTab().CompleteMission.Description + "\n\nを獲得しました。"};
}

std::pair<float, float> PanelMissionModel::NormalizeScrollPosition(const OpenTabResponse& paid, float viewportHeight,
                                                                   float contentHeight) const {
  constexpr std::pair TOP = {1.0f, 0.0f};
  const TabData& tab = CurrentTab();
  const MissionData* first = paid.ClearMissions.empty() ? nullptr : tab.FindMission(paid.ClearMissions.front());
  if (!first || contentHeight <= 0) return TOP;
  const MissionData* last = tab.FindMission(paid.ClearMissions.back());
  const auto rowOf = [&](const MissionData* mission) {
    // Whole division gives the row from 0: index 7 is in row 2. The pointer must come from
    // tab.Missions for the subtraction to hold.
    return mission ? static_cast<float>((mission - tab.Missions.data()) / COLUMNS) : 0.0f;
  };
  // All in rows of panels.
  const float header = tab.BannerUrl.empty() ? 0.35f : 0.78f;
  // Adding COLUMNS - 1 rounds up, so that 10 missions take 4 rows.
  const float total = header + static_cast<float>((tab.Missions.size() + COLUMNS - 1) / COLUMNS);
  const float visible = total * viewportHeight / contentHeight;
  // No scrolling if the last cleared row starts within the first view or everything fits. The
  // second test also keeps the divisor below above zero.
  if (header + rowOf(last) < visible || total <= visible) return TOP;
  // With 12 missions, no banner, a viewport of 400 and a content of 870, total is 4.35 and visible
  // 2. Clearing indexes 4 to 7 gives a way of 1.35 / 2.35, about 0.57: the list scrolls to 0.43 in
  // 0.47 seconds.
  const float way = std::clamp((header + rowOf(first)) / (total - visible), 0.0f, 1.0f);
  return {1 - way, 0.3f + 0.3f * way};
}

}  // namespace game
