// The beginner's guide: numbered lists of tasks, which open one after another. Each task has a reward, and so has each
// list as a whole.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/models/shared/mission.h"

namespace game {

NAMED_ENUM(GuideStatus, OPEN, LOCK);

struct GuidePanelModel {
  int GuideNo, PanelNo;  // the reward for a whole guide has no panel number above 0
  std::string Link, Description, DescriptionURL;
  std::optional<ImmutableRewardModel> Reward;
  int ClearCount, Count;
  MissionStatus Status;

  GuidePanelModel(const JsonNode& node, const RewardReader& reader);
  bool IsCompletion() const { return PanelNo <= 0; }
  bool IsSame(const GuidePanelModel& other) const { return GuideNo == other.GuideNo && PanelNo == other.PanelNo; }
};

struct GuideModel {
  int GuideNo;
  GuideStatus Status;
  std::vector<GuidePanelModel> Panels;
  std::optional<GuidePanelModel> Complete;

  GuideModel(const JsonNode& node, const RewardReader& reader);
  bool IsAchieved() const { return Complete && Complete->Status == MissionStatus::ACHIEVE; }
};

// What receiving a reward brings.
struct GuideReceiveRewardModel {
  std::optional<GuideModel> Guide;  // as it is now; the next one, after the reward for a whole guide
  std::optional<std::string> TutorialStatus;
  std::vector<std::string> RecommendContents;
  bool IsStartDashTarget;  // the guide's messages are due

  GuideReceiveRewardModel(const JsonNode& node, const RewardReader& reader);
};

struct GuideListModel {
  std::vector<GuideModel> Guides;

  GuideListModel(const JsonNode& node, const RewardReader& reader);

  int GetCurrentGuideIndex() const;  // the last open one before the first locked one; -1: none
  int GetAchievePanelCount() const;  // rewards that wait
  bool IsOpen() const;               // there is something left to do
  bool IsFirstGuidePanel(const GuidePanelModel& panel) const;
  bool IsLastGuidePanel(const GuidePanelModel& panel) const;  // the completion of the last guide
  void Update(const GuidePanelModel& panel);                  // what the list does not hold changes nothing
  void Update(const GuideModel& guide);
};

}  // namespace game
