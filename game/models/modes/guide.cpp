/*
 * Reads the guides with their panels from the server's answers and derives from them where the
 * player stands. Progress is not stored apart: the current guide, the number of achieved panels
 * and whether the guides are still open are worked out from the statuses at each call. The two
 * Update methods replace known entries by newer ones and add none, so the order of the list, on
 * which the questions for the first, last and current guide rest, stays as it was read.
 */
#include "game/models/modes/guide.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/definitions/app/content_links.h"

namespace game {
namespace {

template <class Record>
std::vector<Record> ReadAll(const JsonNode& list, const RewardReader& reader) {
  std::vector<Record> records;
  for (const JsonNode& node : list.Items()) records.emplace_back(node, reader);
  return records;
}

template <class Record>
std::optional<Record> ReadOne(const JsonNode& node, std::string_view key, const RewardReader& reader) {
  // The record is built in place inside the optional, and only if the key is there.
  return node.Has(key) ? std::optional<Record>(std::in_place, node[key], reader) : std::nullopt;
}

}  // namespace

GuidePanelModel::GuidePanelModel(const JsonNode& node, const RewardReader& reader)
    : GuideNo(AppModel::ParseJSONValue(node, "guide_no", 0)),
      PanelNo(AppModel::ParseJSONValue(node, "panel_no", 0)),
      Link(node["link"].Value()),
      Description(node["desc"].Value()),
      DescriptionURL(node["desc_url"].Value()),
      Reward(ReadOne<ImmutableRewardModel>(node, "reward", reader)),
      ClearCount(AppModel::ParseJSONValue(node, "clear_cnt", 0)),
      Count(AppModel::ParseJSONValue(node, "cnt", 0)),
      Status(AppModel::ParseEnum(node, "status", MissionStatus::PROGRESS)) {}

GuideModel::GuideModel(const JsonNode& node, const RewardReader& reader)
    : GuideNo(AppModel::ParseJSONValue(node, "guide_no", 0)),
      Status(AppModel::ParseEnum(node, "status", GuideStatus::OPEN)),
      Panels(ReadAll<GuidePanelModel>(node["panel"], reader)),
      Complete(ReadOne<GuidePanelModel>(node, "complete", reader)) {}

GuideReceiveRewardModel::GuideReceiveRewardModel(const JsonNode& node, const RewardReader& reader)
    : Guide(ReadOne<GuideModel>(node, "guide", reader)),
      RecommendContents(game::RecommendContents(node["recommend_contents"])),
      IsStartDashTarget(AppModel::ParseJSONValue(node, "startdash_target", false)) {
  if (node.Has("tutorial_status")) TutorialStatus = node["tutorial_status"].Value();
}

GuideListModel::GuideListModel(const JsonNode& node, const RewardReader& reader)
    : Guides(ReadAll<GuideModel>(node["guide"], reader)) {}

// The guide before the first locked one: if the third of three is locked, the index is 1. With
// none locked it is the last guide. An empty list or a locked first guide gives -1, which callers
// must check before they use it as an index.
int GuideListModel::GetCurrentGuideIndex() const {
  const auto locked = std::ranges::find(Guides, GuideStatus::LOCK, &GuideModel::Status);
  return static_cast<int>(locked - Guides.begin()) - 1;
}

int GuideListModel::GetAchievePanelCount() const {
  std::ptrdiff_t count = 0;
  for (const GuideModel& guide : Guides)
    count += std::ranges::count(guide.Panels, MissionStatus::ACHIEVE, &GuidePanelModel::Status) + guide.IsAchieved();
  return static_cast<int>(count);
}

bool GuideListModel::IsOpen() const {
  // Only the last guide decides. An empty list, or a last guide without a Complete panel, counts
  // as open.
  return Guides.empty() || !Guides.back().Complete || Guides.back().Complete->Status != MissionStatus::COMPLETE;
}

bool GuideListModel::IsFirstGuidePanel(const GuidePanelModel& panel) const {
  return !Guides.empty() && !Guides.front().Panels.empty() && Guides.front().Panels.front().IsSame(panel);
}

// The last panel is the Complete one of the last guide, not the end of its Panels.
bool GuideListModel::IsLastGuidePanel(const GuidePanelModel& panel) const {
  return !Guides.empty() && Guides.back().Complete && Guides.back().Complete->IsSame(panel);
}

void GuideListModel::Update(const GuidePanelModel& panel) {
  for (GuideModel& guide : Guides) {
    for (GuidePanelModel& known : guide.Panels) {
      // The search goes on after a match and covers Panels only; a Complete panel changes when its
      // whole guide is replaced.
      if (known.IsSame(panel)) known = panel;
    }
  }
}

void GuideListModel::Update(const GuideModel& guide) {
  const auto known = std::ranges::find(Guides, guide.GuideNo, &GuideModel::GuideNo);
  // A guide whose number is not in the list is ignored.
  if (known != Guides.end()) *known = guide;
}

}  // namespace game
