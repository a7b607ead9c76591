#include "game/screens/selection/tower_views.h"

#include "game/base/view/layout_utils.h"
#include "game/models/selection/battle_area.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/rule_labels.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/texts/cell_texts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

TowerStageCell::TowerStageCell(PositiveCallback rewardSelected, PositiveCallback selected,
                               PositiveCallback friendsSelected)
    : AbstractCell(selected) {
  using ChromeParts::Place;
  const auto report = [this](PositiveCallback callback) {
    return [this, callback](auto&&...) {
      if (callback) callback(*this);
    };
  };
  AddAsset();
  cell_ = Asset()->AddChild(BattleClip("TowerCell", LinkageSWF::TOWER));
  body_ = AsMovieClip(cell_, "body_mc");
  floor_ = AsMovieClip(body_, "layer_mc");
  frameTop_ = AsMovieClip(body_, "focus_frame_top_mc");
  frameBottom_ = AsMovieClip(body_, "focus_frame_bottom_mc");
  you_ = AsMovieClip(cell_, "you_mc");
  // These keep their colours on a floor that is darkened.
  clearIcon_ = Place(*Asset(), BattleClip("Icon_Cleared", LinkageSWF::COMMON_ICON), 170, -10);
  skipped_ = Asset()->AddChild(AsMovieClip(cell_, "skipped_mc"));
  completed_ = Asset()->AddChild(AsMovieClip(cell_, "completed_mc"));
  for (const auto& mark : {frameTop_, frameBottom_, you_, clearIcon_, skipped_, completed_})
    mark->visible = mark->mouseEnabled = mark->mouseChildrenEnabled = false;
  width_ = body_->width();

  reward_ =
      Place(*cell_, AddDestroyableItem(std::make_shared<RewardThumbnailSwf>(true, true, false, report(rewardSelected))),
            690, 8);
  Scale(*reward_, 0.83f);
  name_ = Place(*body_,
                ChromeParts::Field(CorvaneText::FONT_MINCYO, CorvaneText::CLLOR_YELLOW_SATURATION_LIGHT, 42,
                                   TextFormat::LEFT, width_),
                210, 70);
  const auto friends = cell_->AddChild(AsMovieClip(body_, "friend_couter_mc"));
  const auto count = ChromeParts::Number(NumberStyle::MIDDLEGREEN100, 40, BitmapFontDisplay::Align::RIGHT);
  friendCount_ = Place(*friends, AddDestroyableItem(count), 75, 83);
  AddDestroyableItem(std::make_shared<UIButtonSwf>(*friends, report(friendsSelected)))->SetEnabledFrame(true);
  if (selected) AddDestroyableItem(std::make_shared<UIButtonSwf>(*body_, [this](UIButtonSwf&) { SelectPositive(); }));
  ruleLabels_ = Place(*cell_, AddDestroyableItem(std::make_shared<TowerRuleLabelView>()), 0, -24);
  notification_ = Place(*cell_, AddDestroyableItem(std::make_shared<NotificationIconView>()), -20, -25);
}

void TowerStageCell::Update(const BattleStageModel& stage) {
  you_->visible = stage.Flag == BattleFlag::YOU;
  skipped_->visible = stage.IsSkip();
  completed_->visible = clearIcon_->visible = stage.IsClear();
  cell_->colorTransform =
      stage.IsClear() || stage.IsSkip() ? UIButtonColor::DISABLED_COLOR : UIButtonColor::DEFAULT_COLOR;
  reward_->visible = stage.Reward.has_value();
  if (stage.Reward) {
    reward_->Update(*stage.Reward);
    reward_->SetButtonEnabled(stage.Reward->Type == RewardType::CARD || stage.Reward->Type == RewardType::TAG);
  }
  UpdateFloorNumber(stage);
  name_->SetText(stage.Name);
  friendCount_->SetNum(stage.ClearFriendsCount);
  ruleLabels_->Update(&stage.EntryRule, stage.DeckRule.get(), stage.SkipEnable, stage.IsRetryEnable);
  ruleLabels_->x = width_ - ruleLabels_->width() - 26;
  notification_->Update(stage.NotificationEnabled);
}

void TowerStageCell::UpdateFloorNumber(const BattleStageModel& stage) {
  const auto write = [&](std::shared_ptr<BitmapFontDisplay>& number, NumberStyle style) {
    EndView(number);
    number = ChromeParts::Place(
        *floor_, ChromeParts::Number(style, 80, BitmapFontDisplay::Align::CENTER, NumberText(stage.No, 2)), 90, 54);
  };
  floor_->gotoAndStop(stage.IsBoss ? 2 : 1);
  write(floorNumberShadow_, NumberStyle::BLACK100i);
  write(floorNumber_, stage.IsBoss ? NumberStyle::TOWER_GOLD164 : NumberStyle::CLASS_SILVER164);
}

void TowerStageCell::StartClearAnimation() {
  Scale(*completed_, 1.8f);
  AudioManager::PlayAudioEvent(SE::COLOSSEUM_ALREADYGOTTEN);
  ScaleTo(*completed_, 1, CLEAR_ANIMATION_TIME, 0, true, "easeOutBounce");
}

void TowerStageCell::StartFocusInAnimation(float time) {
  frameTop_->visible = frameBottom_->visible = true;
  if (time <= 0) return;
  AudioManager::PlayAudioEvent(SE::COLOSSEUM_BORDER);
  SlideInFrame("left", -1, time);
  SlideInFrame("right", 1, time);
  MoveTo(0, 0, 0.3f, cell_.get(), time, true, "easeOutBounce")->OnStart([this] { cell_->y = -10; });
}

// The two halves of that side come in from afar, and bounce where they meet the others.
void TowerStageCell::SlideInFrame(std::string_view side, float direction, float time) {
  constexpr float WAY = 614.4f, BOUNCE = 10;
  const std::string suffix = "_" + std::string(side) + "_mc";
  for (const auto& half : {AsMovieClip(frameTop_, "top" + suffix), AsMovieClip(frameBottom_, "bottom" + suffix)}) {
    const float rest = half->x;
    half->x += direction * WAY;
    MoveTo(rest, half->y, time, half.get(), 0, true, "easeInExpo")->OnComplete([half = half.get(), rest, direction] {
      half->x = rest + direction * BOUNCE;
      AddTween(*half, {.x = rest}, 0.2f, 0, "easeOutBounce");
    });
  }
}

void TowerStageCell::Destroy() {
  RemoveTweens(cell_.get());
  EndView(floorNumber_);
  EndView(floorNumberShadow_);
  AbstractCell::Destroy();
}

BattleAreaTowerHeaderView::BattleAreaTowerHeaderView(std::shared_ptr<const AbstractBattleAreaModel> area,
                                                     std::function<void()> friendSituation)
    : BattleAreaHeaderViewSwf(std::move(area)) {
  constexpr float TEXT_SHADOW_OFFSET_Y = 4;
  using ChromeParts::Place;
  statusBar_ = Place(*this, BattleClip("StatusBar", LinkageSWF::TOWER), 0, BattleAreaHeaderViewSwf::Bottom());
  Scale(*statusBar_, LayoutUtils::SCALE_X);
  caption_ = Place(*statusBar_, BattleClip("CharacterLayer", LinkageSWF::TOWER), 220, 22);
  const auto write = [this](NumberStyle style, float top) {
    return Place(*statusBar_, AddDestroyableItem(ChromeParts::Number(style, 36, BitmapFontDisplay::Align::LEFT)), 286,
                 top);
  };
  bestShadow_ = write(NumberStyle::BLACK100, 22 + TEXT_SHADOW_OFFSET_Y);
  best_ = write(NumberStyle::BEIGE100, 22);
  AddDestroyableItem(
      ChromeParts::ButtonOn(*AsMovieClip(statusBar_, "friend_situation_mc"), std::move(friendSituation)));
}

void BattleAreaTowerHeaderView::SetClearBestNo(int bestFloor) {
  best_->SetNum(bestFloor);
  bestShadow_->SetNum(bestFloor);
  caption_->x = best_->x + best_->width() + 2;
}

float BattleAreaTowerHeaderView::Bottom() const {
  return statusBar_->y + statusBar_->height() - ShadowOffset();
}

TowerStageHeaderView::TowerStageHeaderView(const BattleStageModel& stage, AbstractCell::PositiveCallback rewardSelected,
                                           AbstractCell::PositiveCallback friendsSelected)
    : BattleAreaHeaderViewSwf(nullptr) {
  constexpr float CUT = 80, BAR_OVERLAP = LayoutUtils::PSD_NAV_BAR_H - NAVIGATION_BAR_OFFSET_Y;
  frame_->y = -CUT;
  frame_->clipRect = {0, CUT + BAR_OVERLAP, frame_->width(), frame_->height()};
  const auto cell = std::make_shared<TowerStageCell>(std::move(rewardSelected), nullptr, std::move(friendsSelected));
  ChromeParts::Place(*Asset(), AddDestroyableItem(cell), CELL_X, 42)->Update(stage);
  cell->clipRect = {0, -50, 966, 217};
  frame_->clipEnabled = cell->clipEnabled = true;
}

SkipCheckView::SkipCheckView(std::function<void()> skip) : AppDisplayObjectContainer(nullptr) {
  const auto button = ChromeParts::Place(*Asset(), BattleClip("SkipTowerButton", LinkageSWF::TOWER), 58);
  AddDestroyableItem(ChromeParts::ButtonOn(*button, std::move(skip)));
}

}  // namespace game
