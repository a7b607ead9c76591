/*
 * Shows a single card with an OK button on the modal layer and gives the caller a task that ends
 * when the card is closed. PresentCard creates the controller, whose Enter loads the bundle and
 * only then builds the panel from it. The button, the back key and a failed download all lead to
 * Close, so the waiting task also ends when the card could not be shown.
 */
#include "game/screens/home/navigator_panels.h"

#include "game/base/view/layout_utils.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/tutorial_flags.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/views/end_view.h"

namespace game::NavigatorPanels {
namespace {

struct NavigatorCard {
  // Views, not copies: the text behind them has to outlive the screen, as string literals do.
  std::string_view symbol, sound;
  std::optional<bool> isRewardOpen{};  // of the card that tells of one
};

class DovurNavPanelView : public AppDisplayObjectContainer {
 public:
  DovurNavPanelView(const NavigatorCard& card, std::function<void()> ok)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_DOVUR_NAV, card.symbol)) {
    // The star clip is looked up only if the card has a value, so other symbols need not contain
    // it.
    if (card.isRewardOpen) AsMovieClip(Asset(), "starPiece_mc")->visible = *card.isRewardOpen;
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "ok_btn"), std::move(ok)));
  }

  void Show() {
    constexpr float RISE = 60;
    Scale(*this, LayoutUtils::STAGE_W * 0.919f / Asset()->width());
    // A card that is too tall at full width is fitted by height instead. On a stage of 640 by 960,
    // a 600 by 1000 asset would become 980 high, so it is scaled to 768.
    if (height() > LayoutUtils::STAGE_H) Scale(*this, LayoutUtils::STAGE_H * 0.8f / Asset()->height());
    x = (LayoutUtils::STAGE_W - width()) / 2;
    // Starts 60 below its place and rises to it. Of 200 free, 90 stay above and 110 below.
    y = (LayoutUtils::STAGE_H - height()) * 0.45f + RISE;
    alpha = 0;
    FadeIn(nullptr, 0.1f);
    MoveTo(x, y - RISE, 0.3f);
  }
};

class DovurNavPanelViewController : public AppViewController {
 public:
  DovurNavPanelViewController(DisplayObjectContainer& container, NavigatorCard card)
      : AppViewController(container), card_(card) {}

  Task<> Closed() const { return closed_.GetTask(); }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    View().AddChild(std::make_shared<BackgroundView>(0.6f));
  }

  void Destroy() override {
    // Dropped first, so the back key cannot call Close while the screen is being taken down.
    backKey_ = nullptr;
    EndView(panel_);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    try {
      co_await LoadSwfBundles(LinkageSWF::COMMON_DOVUR_NAV);
    } catch (const DownloadException&) {
      ShowFailure(std::current_exception(), WhileAlive([this] { Close(); }));
      co_return;
    }
    co_await Delay(0.1f);
    panel_ = View().AddChild(std::make_shared<DovurNavPanelView>(card_, WhileAlive([this] { Close(); })));
    panel_->Show();
    AudioManager::PlayAudioEvent(std::string(card_.sound));
    backKey_ = HardKeyInputService::RegisterBackEvent([this] {
      // While an alert is up, the back key leaves the card alone.
      if (!MainSceneHelper::ExistedAlert()) Close();
    });
  }

  void Close() {
    // The copy shares the result and outlives this object, which Destroy may release. The result
    // is set last, so the caller goes on only after the card is gone.
    const CompletionSource<> closed = closed_;
    AudioManager::PlayAudioEvent(SE::TAP_CANCEL);
    Destroy();
    closed.SetResult();
  }

  NavigatorCard card_;
  CompletionSource<> closed_;
  std::shared_ptr<DovurNavPanelView> panel_;
  Subscription backKey_;
};

Task<> PresentCard(NavigatorCard card) {
  const auto screen = std::make_shared<DovurNavPanelViewController>(*CameraHelper::ModalLayer(), card);
  AppViewController::Present(screen);
  return screen->Closed();
}

}  // namespace

Task<> PresentWelcome() {
  return PresentCard({"WelcomePanelView", SE::DOVUR_WELCOME_PLATE});
}

Task<> PresentChangeDevice() {
  return PresentCard(
      {"ChangeDevicePanelView", SE::DOVUR_MISSION_PLATE, TutorialFlagList::MISC_CHANGE_DEVICE_INCENTIVE.IsRequired()});
}

}  // namespace game::NavigatorPanels
