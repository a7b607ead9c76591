/*
 * Wraps a menu clip in a button and adds icons, blinking labels, a footer bar and a campaign
 * balloon as the battle category's data asks. The additions that need room raise BaseHeight, which
 * PlaceInColumn uses to find where the next button goes, so a button must be complete before it is
 * placed. The blinking runs as a routine until Destroy stops it.
 */
#include "game/screens/selection/top_button.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/models/selection/battle_category_info.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/chrome/status_labels.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/cell_texts.h"

namespace game {
namespace {

// Each fades in, stays, and fades out.
Steps BlinkInTurns(TopButton::Labels labels) {
  // The list must not be empty, since the turn is taken modulo its size. All labels start
  // invisible, so just the one whose turn it is can be seen.
  for (const auto& label : labels) label->alpha = 0;
  for (std::size_t turn = 0;; turn = (turn + 1) % labels.size()) {
    for (int degrees = 10; degrees <= 180; degrees += 10) {
      // Half a sine wave in 18 steps: 10 degrees gives about 0.17, 90 gives 1, where it rests for
      // 1.2 seconds, and 180 gives about 0. Rounding can put that last value a hair below zero,
      // hence the max.
      labels[turn]->alpha = std::max(std::sin(static_cast<float>(degrees) * std::numbers::pi_v<float> / 180), 0.0f);
      if (degrees == 90) co_yield WaitForSeconds(1.2f);
      co_yield NEXT_FRAME;
    }
  }
}

}  // namespace

TopButton::TopButton(const std::shared_ptr<MovieClip>& clip, std::function<void()> selected) {
  AddAsset();
  container_ = Asset()->AddChild(std::make_shared<MovieClip>());
  container_->name = clip->name;
  clip_ = ChromeParts::Place(*container_, clip);
  button_ = AddDestroyableItem(ChromeParts::ButtonOn(*container_, std::move(selected)));
}

// Returns the width that the icon takes, or 0 without one, so that the caller can leave room for
// it.
float TopButton::AddNewIcon(const BattleCategoryMetaModel& meta, Vector2 at) {
  if (meta.Flag != BattleFlag::NEW) return 0;
  return AddToButton(std::make_shared<NewIcon>(NewIconType::CELL), at.x, at.y)->width();
}

void TopButton::AddNotificationIcon(const BattleCategoryMetaModel& meta) {
  if (meta.Notification) AddToButton(std::make_shared<NotificationIconView>(), -25, -12)->Update(true);
}

void TopButton::AddRotationMessages(const BattleCategoryMetaModel& meta, Warnings warnings) {
  Labels labels;
  // STATUS leaves out the recommended rule and RULE leaves out the status; with any other value
  // both can appear and take turns.
  if (warnings != Warnings::STATUS && meta.RecommendEntryRule.HasRule()) {
    const auto label = AddToButton(std::make_shared<RecommendLabelView>(), 20, -55);
    label->Update(meta.RecommendEntryRule, LabelSize::LARGE);
    labels.push_back(label);
  }
  if (warnings != Warnings::RULE && meta.BattleCategoryStatus != BattleCategoryStatus::NORMAL) {
    const auto label = AddToButton(std::make_shared<BattleCategoryStatusLabel>(LabelSize::LARGE), 160, 10);
    label->Update(meta.BattleCategoryStatus);
    labels.push_back(label);
  }
  // Leaves before the button is greyed, and spares the routine an empty list.
  if (labels.empty()) return;
  SetDisableColor();
  blinking_ = EngineUtils::StartAsyncRoutine(BlinkInTurns(std::move(labels)));
}

void TopButton::AddRotationBalloons(Labels items, bool newIconExists) {
  constexpr float NEW_ICON_WIDTH = 94;
  if (items.empty()) return;
  // With a base width of 600 the balloons are placed at 580, or at 486 when a new icon needs its
  // 94.
  const float right = BaseWidth - 20 - (newIconExists ? NEW_ICON_WIDTH : 0);
  AddToButton(std::make_shared<RotationLabelView>(1, 5), right, -10)->Update(std::move(items));
}

void TopButton::AddFooterMessage(const BattleCategoryMetaModel& meta, float toY, float addedHeight) {
  if (!meta.ToTimeExists() && !meta.BonusExists()) return;
  BaseHeight += addedHeight;
  const auto bar = AddToButton(RotationMessageDurationView::CreateFooterDurationBar(), 0, toY);
  if (!meta.ToTimePrefix.empty()) bar->ToTimePrefix = meta.ToTimePrefix;
  // The bar is given a pointer to the bonus list that belongs to meta, not a copy made here.
  bar->Update(ColorUtils::HexToColor(0xFFD740), meta.ToTime, &meta.BonusList);
  bar->StartAutoRotation();
}

void TopButton::AddCampaignBalloon(std::string_view symbol, std::vector<std::string> messages, float toX) {
  constexpr float BUTTON_TOP = 105, ADDED_HEIGHT = 110;
  if (messages.empty()) return;
  hasCampaignBalloon_ = true;
  BaseHeight += ADDED_HEIGHT;
  // The clip and its button go down together by 105. The balloon is added to the outer asset
  // instead of the container, so it stays above them.
  container_->y = BUTTON_TOP;
  button_->SetY(BUTTON_TOP);
  const auto balloon = RotationMessageListView::CreateBalloon(LinkageSWF::CreateMovieClip(LinkageSWF::VS_TOP, symbol));
  AddDestroyableItem(ChromeParts::Place(*Asset(), balloon, toX))->Update(std::move(messages));
  balloon->StartAutoRotation();
}

void TopButton::SetDisableColor() {
  ColorTo(*AsMovieClip(clip_, "base_mc"), UIButtonColor::DISABLED_COLOR, 0);
}

// Centres the button and returns the top for the next one: a top of 100 and a height of 200 give
// 305.
float TopButton::PlaceInColumn(float top) {
  x = (LayoutUtils::PSD_W - BaseWidth) / 2;
  y = top;
  return top + BaseHeight + 5;
}

void TopButton::CheckMenuHighlight() {
  // The callback is optional; without one the highlight is left as it is.
  if (IsHighlighted) button_->UpdateHighlight(IsHighlighted());
}

void TopButton::Destroy() {
  // The routine loops without end and changes the labels, so it is stopped before the base class
  // takes the view down.
  EngineUtils::StopAsyncRoutine(blinking_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
