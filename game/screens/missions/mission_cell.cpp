/*
 * Draws one mission on a clip from the mission bundle. The constructor builds the parts that a
 * cell needs in any case, and Update then fills them from a model, so one cell can serve many
 * missions in turn. Marks that few missions need are made on demand and afterwards only shown or
 * hidden. The state of the mission decides both the button's frame and whether it can be tapped.
 */
#include "game/screens/missions/mission_cell.h"

#include <algorithm>
#include <cmath>

#include "game/services/assets/linkage_swf.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {

using ChromeParts::Place;

std::shared_ptr<MovieClip> MissionClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::MISSION, symbol);
}

MissionCell::MissionCell(PositiveCallback select, std::function<void(MissionCell&)> reward,
                         std::function<void(MissionCell&)> change)
    : AbstractCell(std::move(select)) {
  const auto clip = MissionClip("MissionCell");
  clip->StopAll();
  AddAsset(clip);
  footer_ = AsMovieClip(clip, "footer_mc");
  bar_ = AsMovieClip(clip, "progressBar_mc");
  // Measured while the bar is still unscaled: UpdateProgress squeezes it through scaleX and needs
  // the full length to fit and center the text.
  barWidth_ = bar_->width();
  changeButton_ = AddDestroyableItem(
      ChromeParts::ButtonOn(*AsMovieClip(clip, "change_btn"), [this, change = std::move(change)] { change(*this); }));
  missionButton_ =
      AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(clip, "mission_btn"), [this] { SelectPositive(); }));
  // The disabled button is drawn in the default color, as its look is already chosen by the frame
  // set in Update.
  missionButton_->DisabledColor = UIButtonColor::DEFAULT_COLOR;

  reward_ = AddDestroyableItem(
      std::make_shared<RewardThumbnailSwf>(true, false, false, [this, reward = std::move(reward)] { reward(*this); }));
  Place(*clip, reward_, 48, 0);
  // A format is built only when the cache has no field left under this key; otherwise null is
  // passed along.
  const auto format = TTFCache::Empty(TTFCacheKey::MISSION_CELL)
                          ? CorvaneText::CreateFormat(FontFace::MODEMIN, CorvaneText::COLOR_BROWN_DARK, 30,
                                                      TextFormat::LEFT, true, 1.25f)
                          : nullptr;
  description_ = Place(*clip, TTFCache::Get(TTFCacheKey::MISSION_CELL, format), 265, 24);
  description_->SetWidth(461);
  description_->SetHeight(250);
  progress_ = AddDestroyableItem(ChromeParts::Number(NumberStyle::WHITE84B, 40, BitmapFontDisplay::Align::LEFT, {},
                                                     LinkageSWF::COMMON_SKILL_ICON));
  Place(*clip, progress_, 0, bar_->y - 2);
  notification_ = Place(*clip, AddDestroyableItem(std::make_shared<NotificationIconView>()), 10, -15);

  duration_ = CreateMessageText(CorvaneText::COLOR_BROWN_ULTRA_LIGHT);
  restTime_ = CreateRestTimeText();
  Place(*footer_, duration_, duration_->x, 4);
  Place(*footer_, restTime_, restTime_->x - 10, 4);
}

// Sets every part in both directions, on and off, because a reused cell still carries the state of
// the mission it showed before.
void MissionCell::Update(double now, bool isChangeable, const ImmutableMissionModel& mission) {
  const bool isActive = mission.IsActive();
  const bool isDone = mission.Status == MissionStatus::COMPLETE;
  const bool isReached = isDone || mission.Status == MissionStatus::ACHIEVE;

  description_->SetText(mission.Description);
  UpdateProgress(mission);
  reward_->visible = mission.Reward.has_value();
  if (mission.Reward) reward_->Update(*mission.Reward);
  changeButton_->SetVisible(isChangeable && mission.Term != MissionTerm::REWARD);
  UpdateTerm(now, mission);
  notification_->Update(mission.NotificationEnabled);

  // A mark is made when a cell first needs it.
  if (isReached && !cleared_) cleared_ = Place(*Asset(), MissionClip("MissionCell_StatusCleared"), 488, 95);
  // This mark sits on the cell and not on the clip, so the dimming of the clip further down does
  // not reach it. The icon for new missions is placed the same way.
  if (isDone && !complete_) complete_ = Place(*this, MissionClip("MissionCell_StatusComplete"), 782, 119);
  if (cleared_) cleared_->visible = isReached;
  if (complete_) complete_->visible = isDone;

  const Action action = ActionOf(mission);
  // The values of Action are frame numbers, so GO stops the clip at frame 2.
  AsMovieClip(Asset(), "mission_btn")->gotoAndStop(static_cast<int>(action));
  missionButton_->SetEnabled(action != Action::NONE);
  Asset()->colorTransform = isActive ? Color{1, 1, 1, 1} : Color{0.5f, 0.5f, 0.5f, 1};

  const bool isNew = isActive && mission.IsNew;
  if (isNew && !new_) {
    new_ = Place(*this, AddDestroyableItem(std::make_shared<NewIcon>(NewIconType::CELL)), 665, -5);
    Scale(*new_, 0.8f);
  }
  if (new_) new_->visible = isNew;
}

// A reward that is ready comes first, whatever the term or link. Otherwise the button leads on
// only for a mission in progress that has a link, is not of the REWARD term and is not flagged by
// IsCompleteMission.
MissionCell::Action MissionCell::ActionOf(const ImmutableMissionModel& mission) {
  if (mission.Status == MissionStatus::ACHIEVE) return Action::RECEIVE;
  const bool leadsSomewhere = mission.Status == MissionStatus::PROGRESS && mission.Term != MissionTerm::REWARD &&
                              !mission.Link.empty() && !mission.IsCompleteMission;
  return leadsSomewhere ? Action::GO : Action::NONE;
}

void MissionCell::UpdateProgress(const ImmutableMissionModel& mission) {
  constexpr double STEPS = 10'000'000;
  // A goal of zero or less counts as reached, which also avoids the division by zero.
  const double share =
      mission.ClearCount > 0 ? static_cast<double>(mission.Count) / static_cast<double>(mission.ClearCount) : 1;
  // Cutting down to seven decimals keeps an unfinished bar from being rounded up to full: 2 of 3
  // gives 0.6666666. A count beyond the goal, such as 5 of 3, is held at 1 and switches the bar to
  // frame 2.
  const double shown = std::clamp(std::floor(share * STEPS) / STEPS, 0.0, 1.0);
  bar_->gotoAndStop(shown >= 1 ? 2 : 1);
  bar_->scaleX = static_cast<float>(shown);
  bar_->visible = shown > 0;

  // The scale left by the last mission is undone before the new text is measured. A text wider
  // than the bar is then shrunk to fit, but a short one is never enlarged.
  progress_->scaleX = 1;
  progress_->SetString(NumberText(mission.Count) + "/" + NumberText(mission.ClearCount));
  progress_->scaleX = std::min(1.0f, progress_->GetFontScale(barWidth_));
  // Centers by the width after scaling: a text 100 wide on a bar of 300 starts 100 after the bar's
  // left end.
  progress_->x = bar_->x + (barWidth_ - progress_->width()) / 2;
}

void MissionCell::UpdateTerm(double now, const ImmutableMissionModel& mission) {
  // A ToTime of 0 means that there is no term. The footer is hidden, and its old texts may stay as
  // they are.
  footer_->visible = mission.ToTime > 0;
  if (!footer_->visible) return;
  restTime_->SetText(ChromeParts::RestText(now, mission.ToTime));
  duration_->SetText(
      ChromeParts::EndText(mission.ToTime, mission.Term == MissionTerm::REWARD ? "受取期間" : "開催期間"));
}

void MissionCell::Destroy() {
  // The text fields go to the cache for later use before the base class takes the cell apart.
  for (const auto& field : {description_, restTime_, duration_}) TTFCache::Cache(field);
  AbstractCell::Destroy();
}

}  // namespace game
