#include "game/screens/versus/ready_views.h"

#include "game/base/view/layout_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/sdk/device_bridges.h"
#include "game/ui/chrome/countdowns.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/ready_footers.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/texts/text_input.h"
#include "game/ui/widgets/views/backgrounds.h"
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

void PlaceInMiddle(DisplayObject& part, float shareOfHeight) {
  AppDisplayObjectContainer::Scale(part, ReadyContentScale());
  part.x = LayoutUtils::STAGE_W / 2;
  part.y = LayoutUtils::STAGE_H * shareOfHeight;
}

void AnnounceOpponent() {
  AudioManager::PlayAudioEvent("sfx_sys060_s");
  VibrateService::Start(1);
}

namespace {

void PlaceAsFooter(DisplayObject& footer) {
  LayoutUtils::FitToStageWidth(footer);
  LayoutUtils::BottomLeft(footer, 0, 0, true);
}

}  // namespace

// --- Waiting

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
  Task<> pause = Delay(0.5f);
  co_await pause;
  const auto tips = AssetBundleUtils::LoadTips();
  Task<> loading = WaitFor(tips);
  co_await loading;
  const auto text = tips->GetAsset<std::string>();

  hint_ = std::make_shared<HintPalletView>(HintType::PVP, FROM_BOTTOM);
  const float restingY = hint_->y - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT;
  hint_->alpha = 0;
  hint_->y = restingY + RISE;
  FadeIn(hint_.get(), SECONDS);
  MoveTo(hint_->x, restingY, SECONDS, hint_.get());
  hint_->ShowAt(text ? *text : "", *Asset());
}

void ConnectingView::Destroy() {
  loadingHint_ = {};
  EndView(hint_);
  AppDisplayObjectContainer::Destroy();
}

// --- The two ends

PvPReadyFailureView::PvPReadyFailureView(PvPReadyType readyType, PvPFailureReason reason, ReadyAction back)
    : AppDisplayObjectContainer(ReadySymbol("PvPReadyFailureView")) {
  const auto message = AsMovieClip(Asset(), "message_mc");
  message->gotoAndStop(static_cast<int>(reason));
  PlaceInMiddle(*message, 0.45f);
  AddChild(AddDestroyableItem(std::make_shared<PvPReadyCloseButtonFooter>(readyType, std::move(back))));
}

ReadyCompletedView::ReadyCompletedView(ReadyAction completed) {
  AddChild(AddDestroyableItem(std::make_shared<BackgroundView>(0.5f)));
  AddAsset(ReadySymbol("ReadyCompletedText"));
  playing_ = Play(std::move(completed));
}

Task<> ReadyCompletedView::Play(ReadyAction completed) {
  constexpr float DELAY = 0.2f, GROWS = 0.3f, HOLDS = 1.2f;
  DisplayObject& text = *Asset();
  PlaceInMiddle(text, 0.5f);
  const float fullScale = text.scaleX;
  Scale(text, fullScale / 2);
  text.alpha = 0;
  FadeIn(&text, 0.1f, DELAY);
  ScaleTo(text, fullScale, GROWS, DELAY, false, "easeOutBack");

  Task<> hidden = Delay(DELAY);
  co_await hidden;
  AnnounceOpponent();
  Task<> shown = Delay(GROWS + HOLDS);
  co_await shown;
  completed();
}

void ReadyCompletedView::Destroy() {
  playing_ = {};
  AppDisplayObjectContainer::Destroy();
}

// --- A player by his id

SearchFriendDirectView::SearchFriendDirectView(const std::string& ownDisplayId, const std::string& friendId,
                                               const Actions& actions)
    : AppDisplayObjectContainer(ReadySymbol("SearchFriendDirectView")), group_(AsMovieClip(Asset(), "input_mc")) {
  using namespace ChromeParts;
  input_ = group_->AddChild(AddDestroyableItem(std::make_shared<InputUserIdView>(AsMovieClip(group_, "field_mc"))));
  input_->SetId(friendId);
  const auto ownId = AsMovieClip(group_, "playerId_btn");
  Place(*ownId, Field(CorvaneText::FONT_GOTHIC, Color::FromHex(0xFBF3E2), 50, TextFormat::RIGHT, 540, ownDisplayId),
        336, 14);
  AddDestroyableItem(ButtonOn(*ownId, actions.showOwnId));

  const auto footer = AsMovieClip(Asset(), "footer_mc");
  const auto closingKeyboard = [this](ReadyAction action) {
    return [this, action] {
      input_->CloseKeyboard();
      action();
    };
  };
  const auto search = [this, search = actions.search] { search(input_->Id()); };
  confirm_ = AddDestroyableItem(ButtonOn(*AsMovieClip(footer, "confirm_btn"), closingKeyboard(search)));
  confirm_->SetEnabled(input_->Valid());
  AddDestroyableItem(ButtonOn(*AsMovieClip(footer, "back_btn"), closingKeyboard(actions.back)));
  PlaceAsFooter(*footer);

  const auto avoidKeyboard = [this](const InputTextFocusEventArg& focus) {
    Layout();
    if (focus.IsFocus) group_->y = ReadyContentRect().y;
  };
  typing_ = {input_->InputTextChangeEvent([this](const auto& typed) { confirm_->SetEnabled(typed.IsValidate); }),
             input_->InputTextFocusEvent(avoidKeyboard)};
  Layout();
}

void SearchFriendDirectView::Layout() {
  Scale(*group_, ReadyContentScale());
  LayoutUtils::SetCenterOfRect(*group_, ReadyContentRect());
}

}  // namespace game
