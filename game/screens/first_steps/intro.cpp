// The opening, which a new player watches or skips. It ends once, in whatever way.
#include "engine/canvas/controls.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/templates.h"
#include "game/base/waiting/routine_host.h"
#include "game/screens/first_steps/makers.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/start_checks.h"
#include "game/services/server/request_values.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/canvas/animator_hook.h"

namespace game {
namespace {

// Plays the intro and follows the events of its animation. COMPLETE and the skip button both lead
// to Fade, and the event FADED then ends the wait in Play, which calls done_.
class IntroViewController : public AppViewController {
 public:
  explicit IntroViewController(const IntroFlow& flow) : AppViewController(flow.container), done_(flow.done) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    Run(Play(), OnFailure::STAY);
  }

  void Destroy() override {
    // Still empty if the controller is destroyed before Play has made the clone.
    if (film_) film_->Destroy();
    AppViewController::Destroy();
  }

 private:
  // The index of the button in the template's UIContainer, so it has to match the order there.
  enum Part { SKIP };

  Task<> Play() {
    film_ = &Templates::Get("FirstSteps/Intro").Clone(&MainScene::Instance()->Object());
    // Both subscriptions are locals of the coroutine, so they last while Play waits for the end
    // and are dropped when it is done.
    const Subscription events = film_->GetOrAddComponent<AnimatorHook>().AddAction(
        WhileAlive([this](const std::string& event) { OnEvent(event); }));
    const Subscription skip =
        film_->GetComponent<UIContainer>()->GetObject<Button>(SKIP)->used.Subscribe(WhileAlive([this] { Skip(); }));
    ShowCanvas(*film_, CameraHelper::Canvas_Camera_29());
    ApplicationLock::Unlock();

    co_await ended_.GetTask();
    done_();  // its curtain stays until the main scene has made way for the battle
  }

  void OnEvent(const std::string& event) {
    if (event == "FADED") return ended_.SetResult();
    if (event == "COMPLETE") return Fade();
    // FADED and COMPLETE are handled above this line, since Play would wait forever if a skip
    // silenced FADED. The cues below are dropped after a skip, so a late BGM cue cannot replace
    // the music that Skip started.
    if (isSkipped_) return;
    if (event == "BGM") AudioUtils::PlayBGM("mus011");
    if (event == "NA1") AudioManager::PlayAudioEvent("na1");
    if (event == "NA2") AudioManager::PlayAudioEvent("na2");
    if (event == "NA3") AudioManager::PlayAudioEvent("na3");
  }

  void Skip() {
    // Further taps do nothing, so the skip is logged once and the music is not started again.
    if (std::exchange(isSkipped_, true)) return;
    FirstPlayHelper::Log(FirstPlayLogId::OPENING_SKIP);
    EngineUtils::StartAsyncRoutine(AudioUtils::StopSE());
    AudioUtils::PlayBGM("mus012");
    Fade();
  }

  // May run twice, if COMPLETE still arrives after a skip; setting the same flag again changes
  // nothing.
  void Fade() { film_->GetOrAddComponent<Animator>().SetBool("Fade", true); }

  const std::function<void()> done_;
  ObjectRef film_;
  const CompletionSource<> ended_;
  bool isSkipped_ = false;
};

}  // namespace

void RegisterIntro() {
  Flows::Register<IntroFlow>(
      [](const IntroFlow& flow) { AppViewController::Present(std::make_shared<IntroViewController>(flow)); });
}

}  // namespace game
