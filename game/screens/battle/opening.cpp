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
  Handle<VideoPlayer> film;
  Handle<AudioSource> sound;
  bool hasFailed = false;
  ~Screen() { Close(); }

  void Close() {
    if (const ObjectRef shown = std::exchange(canvas, nullptr)) shown->Destroy();
    if (film) RemoveDirectory();
    film = nullptr;
    sound = nullptr;
  }
};

Screen& TheScreen() {
  return StageState<Screen>();
}

// Between the words of the start screen and its bar.
constexpr Vector2 ROOM{1024, 940}, MIDDLE{0, -70};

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

CanvasRawImage& OpenScreen() {
  constexpr float ABOVE_THE_START_SCREEN = 94;
  Canvas& canvas = AddCanvas(ABOVE_THE_START_SCREEN, "Opening");
  TheScreen().canvas = &canvas.Object();
  CanvasRect& rect = AddRect(canvas.Object(), "Picture", ROOM);
  rect.SetAnchoredPosition({MIDDLE.x, MIDDLE.y, 0});
  return rect.Object().AddComponent<CanvasRawImage>();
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
  image.texture = picture;
  FitPicture(image, ROOM);
  if (!sound) co_return;
  TheScreen().sound = &image.Object().AddComponent<AudioSource>();
  TheScreen().sound->SetClip(sound);
}

// Also a film that must still be downloaded: an opponent waits.
Task<> PrepareInTime(Opening opening) {
  constexpr float PATIENCE = 8;
  Task<> preparing = Prepare(std::move(opening)), tooLong = Delay(PATIENCE);
  Task<std::size_t> waiting = WhenAny(preparing, tooLong);
  if (const std::size_t first = co_await waiting; first == 0) co_await preparing;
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
  bool mayReopen = StaticData::Instance().OpeningMovieReopenProcessList.Contains();
  while (TheScreen().film && !TheScreen().film->Picture()) {
    const double waited = GameTime().RealtimeSinceStartup() - began;
    if (TheScreen().hasFailed || waited > PATIENCE) co_return Terminate();
    if (mayReopen && waited > UNTIL_SECOND_TRY) {
      mayReopen = false;
      TheScreen().film->OpenMedia(std::string(TheScreen().film->MediaPath()), false);
    }
    co_yield NEXT_FRAME;
  }
  const Handle<VideoPlayer> film = TheScreen().film;
  if (!film) co_return;
  auto& image = *film->Object().GetComponent<CanvasRawImage>();
  image.texture = film->Picture();
  FitPicture(image, ROOM);
  film->SetVolume(volume);
  film->Play();
}

Steps HidePlayerTask() {
  constexpr float FADE = 1;
  const Handle<AudioSource> sound = TheScreen().sound;
  const float volume = sound ? sound->Volume() : 0;
  for (float rest = FADE; sound && volume > 0 && rest > 0; rest -= GameTime().DeltaTime()) {
    sound->SetVolume(volume * rest / FADE);
    co_yield NEXT_FRAME;
  }
  Terminate();
}

void Terminate() {
  TheScreen().Close();
}

}  // namespace game::OpeningFacade
