/*
 * Builds one stage camera that outlives scene loads and stacks on it, from back to front, a
 * dimming sheet, a layer for alerts, and a layer for the busy sign, the long-wait text and the
 * footer. The sheet becomes visible together with the lock, while its alpha and the two signs are
 * worked out anew in every late update from how long the wait has lasted. CreateScreen has to run
 * before AlertLayer and ShowFooter, which need the screen; HideFooter also works without it.
 */
#include "game/ui/frame/lock_screen.h"

#include <utility>

#include "engine/display/stage.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/device/native_indicator.h"
#include "game/base/view/layout_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "game/ui/widgets/views/end_view.h"

namespace game::ApplicationLock {
namespace {

class LockScreen : public Component {
 public:
  std::shared_ptr<DisplayObjectContainer> alertLayer, upperLayer;
  std::shared_ptr<StageLockFooterView> footer;

 private:
  // Most waits, such as for another tab, are soon over; showing those would only flicker.
  static constexpr float SECONDS_UNTIL_SEEN = 0.4f, SECONDS_TO_FADE_IN = 0.15f, DIM = 0.5f;
  static constexpr float SECONDS_UNTIL_EXPLAINED = 10;

  void OnCreate() override {
    Stage& stage = *Object().GetComponent<StageCamera>()->stage;
    shield_ = stage.AddChild(std::make_shared<BackgroundView>(DIM));
    shield_->name = "ApplicationLock Bg";
    alertLayer = stage.AddChild(std::make_shared<DisplayObjectContainer>());
    upperLayer = stage.AddChild(std::make_shared<DisplayObjectContainer>());
    indicator_ = upperLayer->AddChild(std::make_shared<ActivityIndicator>());
    indicator_->StopAnimation();
    explanation_ = upperLayer->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "LongWaitText"));
    explanation_->mouseEnabled = explanation_->mouseChildrenEnabled = explanation_->visible = false;
    // The sheet is visible from the first moment of a lock and only its alpha waits. The callback
    // captures this, so the subscription is kept in a member.
    changes_ = OnChange([this] { shield_->visible = IsLocked(); });
    shield_->visible = IsLocked();
    shield_->alpha = 0;
  }

  void OnLateUpdate() override {
    const bool isBusy = NativeIndicatorUtils::IsAnimating();
    // Runs on when a lock turns into a busy wait and falls back to 0 once neither is left. With
    // waitedFor_ at 0.475, seen is (0.475 - 0.4) / 0.15 = 0.5; up to 0.4 the clamp holds it at 0,
    // from 0.55 on at 1.
    waitedFor_ = IsLocked() || isBusy ? waitedFor_ + GameTime().UnscaledDeltaTime() : 0;
    const float seen = std::clamp((waitedFor_ - SECONDS_UNTIL_SEEN) / SECONDS_TO_FADE_IN, 0.0f, 1.0f);
    shield_->alpha = IsBackgroundVisible() ? seen : 0;
    shield_->SetHeight(LayoutUtils::STAGE_H);
    ShowIndicator(isBusy && seen > 0);
    // Counts busy time alone, so a lock without the busy sign does not bring up the explanation,
    // however long it lasts.
    busyFor_ = isBusy ? busyFor_ + GameTime().UnscaledDeltaTime() : 0;
    Explain(busyFor_ > SECONDS_UNTIL_EXPLAINED);
  }

  void Explain(bool isShown) {
    if (isShown == explanation_->visible) return;
    constexpr float BELOW_THE_INDICATOR = 70;
    explanation_->visible = isShown;
    explanation_->x = LayoutUtils::STAGE_W / 2;
    explanation_->y = LayoutUtils::STAGE_H / 2 + BELOW_THE_INDICATOR;
  }

  void ShowIndicator(bool isShown) {
    if (isShown == indicator_->visible) return;
    if (!isShown) return indicator_->StopAnimation();
    // Measured in the indicator's own coordinates, so that subtracting bounds.x makes up for an
    // origin off its left edge: on a stage 640 wide, bounds with x -20 and width 40 give 300 + 20
    // = 320.
    const Rectangle bounds = indicator_->GetBounds(indicator_.get());
    indicator_->x = (LayoutUtils::STAGE_W - bounds.width) / 2 - bounds.x;
    indicator_->y = (LayoutUtils::STAGE_H - bounds.height) / 2 - bounds.y;
    indicator_->StartAnimation();
  }

  void OnPause(bool isPaused) override {
    if (isPaused) {
      // Has to be asked before the indicator is hidden, so that the return from the pause brings
      // back only what the pause took away.
      resumesIndicator_ = NativeIndicatorUtils::IsAnimating();
      HideIndicator();
    } else if (std::exchange(resumesIndicator_, false)) {
      // Qualified, because the member of the same name hides the function of the namespace.
      ApplicationLock::ShowIndicator();
    }
  }

  std::shared_ptr<BackgroundView> shield_;
  std::shared_ptr<ActivityIndicator> indicator_;
  Subscription changes_;
  std::shared_ptr<MovieClip> explanation_;
  float waitedFor_ = 0, busyFor_ = 0;
  bool resumesIndicator_ = false;
};

struct LockScreenState {
  Handle<LockScreen> screen;
};

}  // namespace

void CreateScreen() {
  Handle<LockScreen>& screen = LoopState<LockScreenState>().screen;
  if (screen) return;
  SceneObject& object = CameraHelper::AddStageCamera("ApplicationLock", CAMERA_DEPTH).Object();
  object.KeepAcrossLoads();
  screen = &object.AddComponent<LockScreen>();
}

DisplayObjectContainer& AlertLayer() {
  return *LoopState<LockScreenState>().screen->alertLayer;
}

void ShowFooter(std::uint64_t userId, std::function<void()> contactAction, std::function<void()> cacheAction) {
  HideFooter();
  LockScreen& screen = *LoopState<LockScreenState>().screen;
  screen.footer = screen.upperLayer->AddChild(
      std::make_shared<StageLockFooterView>(userId, std::move(contactAction), std::move(cacheAction)));
  // The callback holds a handle and not the shared pointer: it does not keep the footer alive, and
  // progress that arrives after its end is dropped.
  SetFooter([footer = Handle<StageLockFooterView>(screen.footer.get())](int progress) {
    if (footer) footer->SetProgress(progress);
  });
}

void HideFooter() {
  // Cuts off the progress reports before the view ends. ShowFooter comes through here too, and
  // sets its own callback afterwards.
  SetFooter(nullptr);
  const Handle<LockScreen>& screen = LoopState<LockScreenState>().screen;
  if (screen) EndView(screen->footer);
}

}  // namespace game::ApplicationLock
