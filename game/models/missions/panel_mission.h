// A board of missions that runs for a while: tabs of panels, each panel a mission with its reward, each tab with one
// more for clearing them all. Times are the server's Unix milliseconds.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/definitions/rewards/result_messages.h"

namespace game {

NAMED_ENUM(ClearStatus, NON, PROGRESS, ACHIEVE, COMPLETE);  // ACHIEVE: reached, and not yet paid

// What a panel shows: a mission, or what clearing a whole tab brings.
struct PanelMissionGoal {
  int Id = 0;  // 0: of the tab
  std::string Description;
  std::optional<ImmutableRewardModel> Reward;
  int MaxClearCount = 0, ClearCount = 0;
  ClearStatus Status = ClearStatus::NON;

  PanelMissionGoal(const JsonNode& node, std::string_view descriptionKey, const RewardReader& reader);

  void Clear();
  float Progress() const;  // from 0 to 1
};

struct MissionData : PanelMissionGoal {
  // The dialog that tells more about it.
  AlertImageSize BannerSize = AlertImageSize::UNKNOWN;
  std::string BannerUrl, DialogText, Link;

  MissionData(const JsonNode& node, const RewardReader& reader);
};

struct TabData {
  std::string TabId;
  int Number = 0;  // on the whole board, from 1: some tabs may open later
  double FromTime = 0;
  std::string NewsUrl, BannerUrl;
  int DesignType = 0;  // which of the five panels it uses
  bool IsNew;
  int Badge = 0;
  std::vector<MissionData> Missions;
  PanelMissionGoal CompleteMission;

  TabData(const JsonNode& node, const RewardReader& reader);
  const MissionData* FindMission(int id) const;  // null: there is none
  bool IsReceivable() const;                     // showing it pays something, or at least takes its new mark
};

// What "/panelmission/opentab" has paid.
struct OpenTabResponse {
  std::string TabId;
  std::vector<int> ClearMissions;
  bool IsComplete;  // and the tab's own reward

  OpenTabResponse(std::string tabId, const JsonNode& node);
  bool HasReward() const { return IsComplete || !ClearMissions.empty(); }
};

class PanelMissionModel {
 public:
  static constexpr std::string_view DEFAULT_TUTORIAL_IMAGE = "hint_panelmission";

  std::string PanelId, Name;
  double ToTime = 0;  // outside; a negative one never comes
  std::string TutorialPanelImage{DEFAULT_TUTORIAL_IMAGE}, TutorialPanelTitle = "パネルミッション";

  // It begins with the tab of `wantedTabId`, if that is open; else with the earliest that is not complete.
  PanelMissionModel(const JsonNode& node, std::string_view wantedTabId, double now, const RewardReader& reader);

  bool IsDefaultTutorial() const { return TutorialPanelImage == DEFAULT_TUTORIAL_IMAGE; }
  const std::vector<TabData>& Tabs() const { return tabs_; }  // those that were open at that time
  int CurrentTabIndex() const { return current_; }            // among them
  const TabData& CurrentTab() const { return tabs_.at(static_cast<std::size_t>(current_)); }
  void ChangeTab(int index) { current_ = index; }

  void OpenTab(std::string_view tabId);             // the player has seen it
  void ClearMissions(const OpenTabResponse& paid);  // they are complete
  std::string CreateRewardMessage(const OpenTabResponse& paid) const;
  std::pair<std::string, std::string> CreateCompleteMessage() const;  // title and text

  // Where the list of panels, three a row, scrolls for the player to see what was cleared: 1 is its top and 0 its
  // bottom. The seconds that it takes come second.
  std::pair<float, float> NormalizeScrollPosition(const OpenTabResponse& paid, float viewportHeight,
                                                  float contentHeight) const;

 private:
  TabData* FindTab(std::string_view tabId);

  std::vector<TabData> tabs_;
  int current_ = 0;
};

}  // namespace game
