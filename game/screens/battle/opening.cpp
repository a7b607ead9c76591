#include "game/screens/battle/opening.h"

#include "engine/base/files.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/media/audio_source.h"
#include "engine/media/video_player.h"
#include "engine/run/time.h"
#include "game/battle/setup/battle_context.h"
#include "game/services/app/application_settings.h"
#include "game/services/app/device_setting.h"
#include "game/services/assets/optional_asset.h"
#include "game/services/data/static_data.h"
#include "game/services/online/pvp.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"

namespace game::OpeningFacade {
namespace {

// Each may be missing but the name.
struct Opening {
  std::string film, picture, sound;
  bool IsThere() const { return !film.empty() || !picture.empty(); }
};

struct Screen {
  ObjectRef canvas;
  Handle<CanvasGroup> group;
  Handle<VideoPlayer> film;
  Handle<AudioSource> sound;
  bool hasFailed = false;
  ~Screen() { Close(); }

  // Its ground stays.
  void EndFilm() {
    if (const Handle<VideoPlayer> ended = std::exchange(film, nullptr)) {
      ended->Object().Destroy();
      RemoveDirectory();
    }
  }
  void Close() {
    EndFilm();
    if (const ObjectRef shown = std::exchange(canvas, nullptr)) shown->Destroy();
    sound = nullptr;
  }
};

Screen& TheScreen() {
  return StageState<Screen>();
}

// Names become paths.
bool IsPlain(std::string_view name) {
  return std::ranges::all_of(
      name, [](unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '-'; });
}

Opening OfThisBattle() {
  const BattleEnvironment& stage = BattleContext::Instance().BattleEnvironment;
  Opening opening;
  if (ApplicationSettings::GetGameMode() == GameMode::PVP)
    opening.film = PvP::Instance().PlayersStanding().DemoAssetId;
  else if (!stage.BeforePictureURL.empty())
    opening = {"", stage.BeforePictureURL, stage.BeforeSeURL};
  else
    opening.film = stage.BeforeMovieURL.empty() ? stage.DemoAssetId : stage.BeforeMovieURL;
  for (const std::string& name : {opening.film, opening.picture, opening.sound})
    if (!IsPlain(name)) return {};
  return opening;
}

// The ground of the start screen, whose words and bar stand on it.
CanvasRawImage& OpenScreen() {
  constexpr float BELOW_THE_START_SCREEN = 3.5f;  // and above the battle
  SceneObject& canvas = AddCanvas(BELOW_THE_START_SCREEN, "Opening").Object();
  TheScreen().canvas = &canvas;
  TheScreen().group = &canvas.AddComponent<CanvasGroup>();
  CanvasRect& ground = AddRect(canvas, "Ground");
  ground.Fill();
  ground.Object().AddComponent<CanvasImage>().color = {0, 0, 0, 1};
  return AddRect(canvas, "Picture").Object().AddComponent<CanvasRawImage>();
}

// Makes the picture as large as it can be.
void ShowOpening(CanvasRawImage& image, std::shared_ptr<Texture> picture) {
  image.texture = std::move(picture);
  FitPicture(image, RectOf(*TheScreen().canvas).Size());
}

// The film is played from a file of its own.
std::string WriteFilm(const std::string& name, const std::string& bytes) {
  const std::string path = MovieDirectory() + "/" + name + ".mp4";
  WriteFile(path, bytes);
  return path;
}

Task<> Prepare(Opening opening) {
  TheScreen().Close();
  if (!opening.film.empty()) {
    Task<std::shared_ptr<std::string>> loading =
        LoadOptionalAsset<std::string>({"battle/movies/" + opening.film, opening.film});
    const std::shared_ptr<std::string> bytes = co_await loading;
    if (!bytes) co_return;
    const std::string path = WriteFilm(opening.film, *bytes);
    CanvasRawImage& image = OpenScreen();
    Screen& screen = TheScreen();
    screen.film = &image.Object().AddComponent<VideoPlayer>();
    screen.film->AddListener([](VideoPlayer&, VideoEvent event, const std::string&) {
      if (event == VideoEvent::Error) TheScreen().hasFailed = true;
    });
    screen.hasFailed = false;
    screen.film->OpenMedia(path, false);
    co_return;
  }
  Task<std::shared_ptr<Texture>> loading = LoadOptionalAsset<Texture>({"battle/pictures", opening.picture});
  const std::shared_ptr<Texture> picture = co_await loading;
  Task<std::shared_ptr<AudioClip>> listening =
      LoadOptionalAsset<AudioClip>({"audioclip/special/" + opening.sound, opening.sound});
  const std::shared_ptr<AudioClip> sound = co_await listening;
  if (!picture) co_return;
  CanvasRawImage& image = OpenScreen();
  ShowOpening(image, picture);
  if (!sound) co_return;
  TheScreen().sound = &image.Object().AddComponent<AudioSource>();
  TheScreen().sound->SetClip(sound);
}

// Also a film that must still be downloaded: an opponent waits.
Task<> PrepareInTime(Opening opening) {
  constexpr float PATIENCE = 8;
  Task<> preparing = Prepare(std::move(opening)), tooLong = Delay(PATIENCE);
  if (const std::size_t first = co_await WhenAny(preparing, tooLong); first == 0) co_await preparing;
}

}  // namespace

Steps Initialize() {
  const Opening opening = OfThisBattle();
  if (!opening.IsThere() || !DeviceSetting::MovieEnabled()) co_return;
  if (StaticData::Instance().OpeningMovieBlackList.Contains()) co_return;
  const Task<> preparing = PrepareInTime(opening);
  co_yield preparing.Operation();
  try {
    preparing.Operation()->ThrowIfFailed();
  } catch (const std::exception& fault) {  // the battle begins without it
    CrashReportHelper::LogException(fault);
    Terminate();
  }
}

bool IsPlayable() {
  return TheScreen().canvas != nullptr;
}

// A film that does not show its first picture within that time is left out. Some devices need a second try.
Steps PlayOpening() {
  constexpr double PATIENCE = 5, UNTIL_SECOND_TRY = 1;
  Screen& screen = TheScreen();
  const float volume = DeviceSetting::MovieSoundVolume();
  if (screen.sound) {
    screen.sound->SetVolume(volume);
    screen.sound->Play();
  }
  if (!screen.film) co_return;
  const double began = GameTime().RealtimeSinceStartup();
  bool mayReopen = StaticData::Instance().OpeningMovieReopenProcessList.ContainsWithSystem();
  while (TheScreen().film && !TheScreen().film->Picture()) {
    const double waited = GameTime().RealtimeSinceStartup() - began;
    if (TheScreen().hasFailed || waited > PATIENCE) co_return TheScreen().EndFilm();
    if (mayReopen && waited > UNTIL_SECOND_TRY) {
      mayReopen = false;
      TheScreen().film->OpenMedia(std::string(TheScreen().film->MediaPath()), false);
    }
    co_yield NEXT_FRAME;
  }
  const Handle<VideoPlayer> film = TheScreen().film;
  if (!film) co_return;
  ShowOpening(*film->Object().GetComponent<CanvasRawImage>(), film->Picture());
  film->SetVolume(volume);
  film->Play();
}

Steps HidePlayerTask() {
  constexpr float FADE = 1;
  const float volume = DeviceSetting::MovieSoundVolume();
  for (float rest = 1; TheScreen().canvas && rest > 0; rest -= GameTime().DeltaTime() / FADE) {
    const Screen& screen = TheScreen();
    screen.group->alpha = rest;
    if (screen.sound) screen.sound->SetVolume(volume * rest);
    if (screen.film) screen.film->SetVolume(volume * rest);
    co_yield NEXT_FRAME;
  }
  Terminate();
}

void Terminate() {
  TheScreen().Close();
}

}  // namespace game::OpeningFacade
