/*
 * Puts together the waiting screen and offers the placing helpers it uses. The constructor starts
 * the blinking message and the countdown at once, whereas the tips come later through the ShowHint
 * task. Destroy therefore has to deal with a task that may still be waiting as well as a hint that
 * may already be there.
 */
#include "game/ui/chrome/connecting_view.h"

#include "game/base/view/layout_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/services/sdk/device_bridges.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

Rectangle ReadyContentRect() {
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::PVP_READY_FOOTER_H, true, true);
}

float ReadyContentScale() {
  return ReadyContentRect().width / LayoutUtils::PSD_W;
}

std::shared_ptr<MovieClip> ReadySymbol(std::string_view name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, name);
}

// A share of 0.26 on a stage 1000 high puts the origin at y = 260, whatever the content rectangle
// is.
void PlaceInMiddle(DisplayObject& part, float shareOfHeight) {
  AppDisplayObjectContainer::Scale(part, ReadyContentScale());
  part.x = LayoutUtils::STAGE_W / 2;
  part.y = LayoutUtils::STAGE_H * shareOfHeight;
}

void AnnounceOpponent() {
  AudioManager::PlayAudioEvent(SE::COMMON_1);
  VibrateService::Start(1);
}

void PlaceAsFooter(DisplayObject& footer) {
  LayoutUtils::FitToStageWidth(footer);
  LayoutUtils::BottomLeft(footer, 0, 0, true);
}

// --- The view

ConnectingView::ConnectingView(std::string_view symbol, int seconds, ReadyAction timeout, ReadyAction cancel)
    : AppDisplayObjectContainer(ReadySymbol(symbol)) {
  const auto message = AddDestroyableItem(std::make_shared<BlinkView>(AsMovieClip(Asset(), "message_mc")));
  PlaceInMiddle(*Asset()->AddChild(message), 0.26f);
  message->BlinkAlpha(6, 0, 1);

  countDown_ = std::make_shared<CountDownViewSwf>(CountDownType::YELLOW, std::move(timeout), [](int) {});
  PlaceInMiddle(*Asset()->AddChild(AddDestroyableItem(countDown_)), 0.41f);
  countDown_->StartCountDown(seconds);

  const auto footer = AsMovieClip(Asset(), "footer_mc");
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(footer, "cancel_btn"), std::move(cancel)));
  PlaceAsFooter(*footer);
  loadingHint_ = ShowHint();
}

int ConnectingView::Count() const {
  return countDown_->Count();
}

Task<> ConnectingView::ShowHint() {
  constexpr float FROM_BOTTOM = 604, RISE = 50, SECONDS = 0.1f;
  co_await Delay(0.5f);
  const auto tips = AssetBundleUtils::LoadTips();
  co_await tips;
  const auto text = tips->GetAsset<std::string>();

  hint_ = std::make_shared<HintPalletView>(HintType::PVP, FROM_BOTTOM);
  // The hint rests above the safe area at the bottom and starts 50 below that place. Made at y =
  // 800 with a safe area of 34, it rises from 816 to 766 while it fades in.
  const float restingY = hint_->y - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
  hint_->alpha = 0;
  hint_->y = restingY + RISE;
  FadeIn(hint_.get(), SECONDS);
  MoveTo(hint_->x, restingY, SECONDS, hint_.get());
  // Tips that could not be read as text leave the hint's text empty.
  hint_->ShowAt(text ? *text : "", *Asset());
}

void ConnectingView::Destroy() {
  // The task goes first, since a ShowHint that ran on would set hint_ again after it was ended.
  // The hint is not a destroyable item, so it needs its own EndView.
  loadingHint_ = {};
  EndView(hint_);
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game
