// An event show covers whatever is on the screen, in the main scene as in a battle. However it ends, the player gets
// his screen, his touches and the music back, and its opener hears of it once.
#include "game/base/crash_report.h"
#include "game/screens/events/event_view.h"
#include "game/screens/events/events.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/optional_asset.h"
#include "game/services/data/static_data.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"

namespace game {
namespace {

// What to show and whom to tell. A film goes before a picture: if film is not empty, picture and
// sound are ignored. The function done must be set, because it is called without a check.
struct EventShow {
  std::string film{}, picture{}, sound{};  // an address; or names of a picture and perhaps its sound
  bool showsControls = true;
  std::function<void(bool wasShown)> done;
};

// The music stops, and only the show can be touched.
class Interruption {
 public:
  Interruption() : music_(AudioUtils::GetPlayingBGMName()), fading_(AudioUtils::StopBGM()) {
    CameraHelper::EnableAllTouch(false);
  }
  // A copy would give the touches back and start the music a second time when it ended.
  Interruption(const Interruption&) = delete;
  ~Interruption() {
    CameraHelper::EnableAllTouch(true);
    // An empty name means that no music was playing, so none is started.
    if (!music_.empty()) AudioUtils::PlayBGM(music_);
  }

 private:
  // Must stay declared before fading_: members are initialised in this order, and the name has to
  // be read before the music is stopped.
  std::string music_;
  Task<> fading_;
};

class EventShowViewController : public AppViewController {
 public:
  EventShowViewController(DisplayObjectContainer& container, EventShow show)
      : AppViewController(container), show_(std::move(show)) {}

  // Dropping interruption_ brings back touches and music. It also works after a show that failed
  // early, since a member that was not yet set is passed over.
  void Destroy() override {
    interruption_ = std::nullopt;
    backKey_ = nullptr;
    if (camera_) camera_->Destroy();
    AppViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    bool wasShown = false;
    Task<bool> showing = Show();
    try {
      wasShown = co_await showing;
    } catch (const std::exception& fault) {
      CrashReportHelper::LogException(fault);
    }
    // Taken out before Destroy, so that the rest needs nothing of the controller. The opener is
    // called when touches and music are already back.
    const auto done = std::exchange(show_.done, nullptr);
    const bool isFilm = !show_.film.empty();
    Disappear(false);
    Destroy();
    // A film that could not be shown is first explained to the player, and the opener hears of it
    // from the alert's callback. A missing picture is reported at once, without an alert.
    if (wasShown || !isFilm) {
      done(wasShown);
    } else {
      Alert::Create(std::nullopt, "動画を再生できませんでした。ネットワーク環境を確認してください。",
                    [done](auto&&...) { done(false); });
    }
  }

  Task<bool> Show() {
    // Before the first wait, so that nothing can be touched while the template and the film are
    // loading.
    interruption_.emplace();
    constexpr float ABOVE_ALL_SCREENS = 96;
    Camera& camera = CameraHelper::AddCanvasCamera("EventMovie", ABOVE_ALL_SCREENS);
    // Kept at once, so that Destroy can remove the camera even if the loading below fails.
    camera_ = &camera.Object();
    const ObjectRef view = co_await LoadTemplate("uiview/movie", "EventMovieView");
    auto& event = view->AddComponent<EventView>();
    event.ShowsControls = show_.showsControls;
    const CompletionSource<> left;
    event.Leave = [left] { left.SetResult(); };
    backKey_ = HardKeyInputService::RegisterClosing(event.Leave);
    Task<bool> opening =
        show_.film.empty() ? OpenPicture(event) : event.OpenFilm(camera_->AddComponent<VideoPlayer>(), show_.film);
    if (const bool isOpen = co_await opening; !isOpen) co_return false;
    ApplicationLock::Unlock();

    ShowCanvas(*view, camera);
    // Whoever leaves during the fade is not forgotten: left keeps its result, and the wait after
    // this ends at once.
    co_await event.Begin();
    co_await left.GetTask();
    co_return true;
  }

  // A sound that is missing is no fault.
  Task<bool> OpenPicture(EventView& view) {
    Task<std::shared_ptr<Texture>> loading = LoadOptionalAsset<Texture>({"battle/pictures", show_.picture});
    const std::shared_ptr<Texture> picture = co_await loading;
    Task<std::shared_ptr<AudioClip>> listening =
        LoadOptionalAsset<AudioClip>({"audioclip/special/" + show_.sound, show_.sound});
    view.SetPicture(picture, co_await listening);
    // The picture alone decides: without it the show is called off, even if its sound was found.
    co_return picture != nullptr;
  }

  EventShow show_;
  std::optional<Interruption> interruption_;
  ObjectRef camera_;
  Subscription backKey_;  // leaves the show, and not what lies below it
};

// On a denied device nothing is presented, and the opener gets false at once, without an alert.
void Start(EventShow show) {
  if (StaticData::Instance().EventMovie.IsDenyDevice) return show.done(false);
  AppViewController::Present(std::make_shared<EventShowViewController>(*CameraHelper::ModalLayer(), std::move(show)));
}

// Fits a callback that takes no result to EventShow. What it returns can be called even if done is
// empty.
std::function<void(bool)> WithoutResult(std::function<void()> done) {
  return [done = std::move(done)](bool) {
    if (done) done();
  };
}

}  // namespace

void RegisterEventShows() {
  Flows::Register<EventMovieFlow>([](const auto& flow) { Start({.film = flow.url, .done = flow.done}); });
  Flows::Register<EventEndingFlow>([](const auto& flow) {
    Start({.film = flow.movieUrl, .picture = flow.picture, .sound = flow.sound, .done = WithoutResult(flow.done)});
  });
  Flows::Register<MovieFlow>([](const auto& flow) {
    Start({.film = flow.url, .showsControls = flow.showsControls, .done = WithoutResult(flow.closed)});
  });
}

}  // namespace game
