/*
 * Shows modal hint panels with a title and a picture, and reports when the player has closed them.
 * The public functions decide whether a hint is due and pass it to Open, which presents a
 * controller; the controller loads the SWF, builds the view and, on closing, may send tutorial
 * progress before it calls back. Functions that return Steps wait for the closing through
 * OpenAndWait, so hints can follow one another, while the others take a callback or return at
 * once.
 */
#include "game/ui/menus/hint_panels.h"

#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/texts/text_kit.h"
#include "game/ui/widgets/views/bundle_picture.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using HintPanelFactory::Callback;

class HintPanelView : public AppDisplayObjectContainer {
 public:
  HintPanelView(const std::string& title, const std::string& picture, Callback okCallback) {
    AddDestroyableItem(AddChild(std::make_shared<BackgroundView>(0.6f)));
    AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::TUTORIAL, "HintPanelView"));
    AddDestroyableItem(std::make_shared<UIShiftDownButtonSwf>(*PartOf(*Asset(), "button_mc"),
                                                              [ok = std::move(okCallback)](UIButtonSwf&) { ok(); }));
    AddTitle(title.empty() ? "-" : title);
    AddPicture(picture);
    // Layout comes before Show, which takes the panel's y as the place where its slide ends.
    Layout();
    Show();
  }

  void Layout() override {
    DisplayObject& panel = *Asset();
    LayoutUtils::FitWidthToValue(panel, 0.94f * LayoutUtils::STAGE_W);
    // A panel still too tall after the fit to the width is shrunk to 80% of the stage height. At
    // 1.25 stage heights its scale is multiplied by 0.8 / 1.25 = 0.64.
    if (panel.height() > LayoutUtils::STAGE_H)
      Scale(panel, panel.scaleY * 0.8f * LayoutUtils::STAGE_H / panel.height());
    // Centred only now, since both steps above change the size.
    panel.x = (LayoutUtils::STAGE_W - panel.width()) / 2;
    panel.y = (LayoutUtils::STAGE_H - panel.height()) / 2;
  }

  void Destroy() override {
    AudioManager::PlayAudioEvent(SE::TAP_CANCEL);
    // The text field was taken from this cache in AddTitle and goes back before the container is
    // torn down.
    TTFCache::Cache(title_);
    AppDisplayObjectContainer::Destroy();
  }

 private:
  static constexpr float PICTURE_WIDTH = 933, PICTURE_HEIGHT = 1024;

  void AddTitle(const std::string& title) {
    constexpr int CENTRED = 1;
    title_ = TTFCache::Get(TTFCacheKey::COMMON, CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO,
                                                                          CorvaneText::COLOR_BROWN_DARK, 53, CENTRED));
    title_->SetWidth(GetWidth());
    title_->SetHeight(120);
    title_->SetText(title);
    AddAt(*Asset(), title_, 0, 73);
  }

  void AddPicture(const std::string& name) {
    const auto frame = PartOf(*Asset(), "picture_mc");
    // The black backing goes in first, so the spinner and the picture lie over it; without a
    // picture name it stays there alone.
    frame->AddChild(LinkageSWF::CreateRect(PICTURE_WIDTH, PICTURE_HEIGHT, {0, 0, 0, 1}));
    if (name.empty()) return;
    const auto spinner =
        AddDestroyableItem(AddAt(*frame, std::make_shared<ActivityIndicator>(), PICTURE_WIDTH / 2, PICTURE_HEIGHT / 2));
    spinner->StartAnimation();
    const auto picture = AddDestroyableItem(frame->AddChild(std::make_shared<BundlePicture>()));
    picture->Failed = [spinner] { spinner->StopAnimation(); };
    // Two names are given, the one under tutorial/ first. The closure that stops the spinner
    // serves both as Failed and as the last argument here.
    picture->Load({"tutorial/" + name, name}, {PICTURE_WIDTH, PICTURE_HEIGHT}, picture->Failed);
  }

  void Show() {
    AudioManager::PlayAudioEvent(SE::DIALOG);
    DisplayObject& panel = *Asset();
    // Keeps the final y and moves the panel 40 away from it in one step: with y at 100 it starts
    // at 140 and slides back to 100, while the shorter fade is over long before.
    const float place = std::exchange(panel.y, panel.y + 40);
    panel.alpha = 0;
    MoveTo(panel.x, place, 0.3f, &panel);
    FadeIn(&panel, 0.1f);
  }

  std::shared_ptr<TextField> title_;
};

struct Hint {
  std::string title, picture;
  // Used only together with flagValue; a hint without a value leaves it at 0 and sends nothing.
  int flagId = 0;
  std::optional<int> flagValue{};  // to be set when it is closed
};

class HintPanelViewController : public AppViewController {
 public:
  HintPanelViewController(DisplayObjectContainer& container, Hint hint, Callback complete)
      : AppViewController(container), hint_(std::move(hint)), complete_(std::move(complete)) {}

  void Destroy() override {
    backKey_ = {};
    EndView(panel_);
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::TUTORIAL);
    if (!LinkageSWF::IsLoadedSwf(LinkageSWF::TUTORIAL)) co_return Finish();  // it would have no button to close it
    // The button and the back key share this one callback, so both ways of closing send the same
    // progress.
    const Callback ok = WhileAlive([this] { SelectOK(); });
    backKey_ = HardKeyInputService::RegisterOneShot(ok);
    panel_ = View().AddChild(std::make_shared<HintPanelView>(hint_.title, hint_.picture, ok));
  }

  // When the server fails, the hint stays due.
  void SelectOK() {
    // Dropped first, so that the back key cannot confirm a second time while the request is under
    // way.
    backKey_ = {};
    // Nothing to record, so the panel closes without asking the server.
    if (!hint_.flagValue) return Finish();
    ApplicationLock::Lock();
    // Either answer ends in Finish, a failure only after its error has been shown, so whoever
    // waits for the hint goes on in both cases.
    UserManager::Instance().ProgressTutorialStatus(
        hint_.flagId, *hint_.flagValue, WhileAlive([this](const ImmutableTutorialProgressModel&) {
          ApplicationLock::Unlock();
          Finish();
        }),
        WhileAlive([this](const APIError& error) { ShowAPIError(error, false, [this] { Finish(); }); }));
  }

  void Finish() {
    // Taken out of the member before Destroy, after which this object should no longer be touched.
    // The exchange also leaves the member empty, so the callback runs at most once, and last, when
    // the panel is gone and another may open.
    const Callback complete = std::exchange(complete_, nullptr);
    Disappear(false);
    Destroy();
    if (complete) complete();
  }

  Hint hint_;
  // Called from Finish alone; Destroy by itself does not run it. May be empty.
  Callback complete_;
  std::shared_ptr<HintPanelView> panel_;
  Subscription backKey_;
};

void Open(Hint hint, Callback complete) {
  DisplayObjectContainer* layer = CameraHelper::ModalLayer();
  // Raised before the controller exists, so the callback is not called in this case.
  if (!layer) throw std::logic_error("There is no layer for a hint panel");
  AppViewController::Present(std::make_shared<HintPanelViewController>(*layer, std::move(hint), std::move(complete)));
}

Steps OpenAndWait(Hint hint) {
  // Shared with the callback, which lives in the controller and may outlast this coroutine if the
  // routine is stopped early.
  const auto isOpen = std::make_shared<bool>(true);
  Open(std::move(hint), [isOpen] { *isOpen = false; });
  while (*isOpen) co_yield NEXT_FRAME;
}

// When the lesson is not due, the callback runs at once, before this returns. A lesson that is
// shown carries no flag value, so closing it does not send progress.
void PresentLesson(const AbstractTutorialFlag& flag, bool isDue, Callback complete) {
  if (isDue) return HintPanelFactory::Present(flag.PanelTitle, flag.TutorialId, std::move(complete));
  if (complete) complete();
}

void PresentLesson(const TutorialLessonFlag& flag, Callback complete) {
  PresentLesson(flag, !flag.IsDisplayCompleted(), std::move(complete));
}

}  // namespace

namespace HintPanelFactory {

void Present(std::string title, std::string picture, Callback completeCallback) {
  Open({std::move(title), std::move(picture)}, std::move(completeCallback));
}

// The flag is taken by value because the coroutine keeps it in its frame, whatever becomes of the
// caller's own. A forced hint is shown even when its flag is completed.
Steps PresentTutorialHint(TutorialFlag tutorialFlag, bool forceDisplay, std::optional<int> progressValue) {
  if (!forceDisplay && tutorialFlag.IsCompleted()) co_return;
  Hint hint{tutorialFlag.PanelTitle, tutorialFlag.TutorialId, tutorialFlag.Id};
  // For a flag that is not required, as may happen with a forced hint, the value is left out and
  // closing the panel sends nothing.
  if (tutorialFlag.IsRequired()) hint.flagValue = progressValue;
  co_yield OpenAndWait(hint);
}

Steps PresentTutorialHintIfRequired(TutorialFlag tutorialFlag) {
  // The flag is copied and not moved, since the same call also reads COMPLETE from it and the
  // order of arguments is not fixed.
  return PresentTutorialHintIfRequired(tutorialFlag, tutorialFlag.COMPLETE);
}

Steps PresentTutorialHintIfRequired(TutorialFlag tutorialFlag, std::optional<int> progressValue) {
  return PresentTutorialHint(std::move(tutorialFlag), false, progressValue);
}

void PresentTutorialHint(const TutorialFlag& tutorialFlag) {
  PresentTutorialHint(tutorialFlag, tutorialFlag.COMPLETE);
}

void PresentTutorialHint(const TutorialFlag& tutorialFlag, std::optional<int> progressValue) {
  // Runs as a routine of its own, so the caller does not wait for the panel to close.
  EngineUtils::StartAsyncRoutine(PresentTutorialHint(tutorialFlag, true, progressValue));
}

Steps PresentUnlockContentIfRequired(std::vector<BattleCategory> unlockContents) {
  for (const BattleCategory category : unlockContents) {
    if (category == BattleCategory::UNKNOWN) continue;  // newer than this program
    const Hint hint{"解放条件クリア！", "unlock_" + std::string(EnumName(category))};
    // Waits for each panel to close before the next opens, so several unlocked contents appear one
    // by one in the order given.
    co_yield OpenAndWait(hint);
  }
}

void PresentDeckIfRequired(Callback completeCallback) {
  // Unlike the lessons below, this one is due by whether its page 1 is required, not by whether
  // its display is completed.
  PresentLesson(TutorialFlagList::GUIDE_DECK, TutorialFlagList::GUIDE_DECK.IsPageRequired(1),
                std::move(completeCallback));
}
void PresentPowerUpIfRequired(Callback completeCallback) {
  PresentLesson(TutorialFlagList::GUIDE_POWERUP, std::move(completeCallback));
}
void PresentEvolutionIfRequired(Callback completeCallback) {
  PresentLesson(TutorialFlagList::GUIDE_EVOLUTION, std::move(completeCallback));
}
void PresentReverseCoinIfRequired(Callback completeCallback) {
  PresentLesson(TutorialFlagList::GUIDE_REVERSE_COIN_CARD, std::move(completeCallback));
}

Steps PresentPanelMissionIfRequired(bool isDefault, std::string panelId, std::string title, std::string image) {
  // The default panel is tracked by a tutorial flag, the others by their id in the local cache.
  if (isDefault) {
    co_yield PresentTutorialHintIfRequired(TutorialFlagList::PANEL_MISSION_ALERT(title, image));
  } else if (PanelMissionCache::IsFirstTimeTutorial(panelId)) {
    co_yield PresentPanelMission(title, image);
    // Saved only after the panel has closed, so if the routine stops earlier, the panel is shown
    // again next time.
    PanelMissionCache::SaveTutorialPanelId(panelId);
  }
}

Steps PresentPanelMission(std::string title, std::string image) {
  return OpenAndWait({std::move(title), std::move(image)});
}

}  // namespace HintPanelFactory
}  // namespace game
