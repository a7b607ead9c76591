/*
 * Plays a film, or shows a picture with or without a sound, and switches the buttons when it is
 * over. OpenFilm or SetPicture comes first and settles whether there is a film or a sound; Begin
 * then sets up the buttons, starts playing and fades the picture in. From then on OnUpdate keeps
 * texture and size current and notices the end of a sound, while a film reports its end through
 * its listener.
 */
#include "game/screens/events/event_view.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/controls.h"
#include "engine/media/audio_source.h"
#include "engine/run/time.h"
#include "game/services/app/device_setting.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {
namespace {

void SetActive(const SceneObject& view, std::string_view path, bool isActive) {
  NodeAt(view, path).SetActive(isActive);
}

}  // namespace

Task<bool> EventView::OpenFilm(VideoPlayer& player, std::string url) {
  constexpr float TIMEOUT = 20;
  film_ = &player;
  const CompletionSource<bool> opened;
  // Holds a handle and tests it, because the player may sit on another object and still report
  // when this view is gone. It is added before the media is opened, so an early error is not
  // missed.
  film_->AddListener([opened, self = Handle<EventView>(this)](VideoPlayer&, VideoEvent event, const std::string&) {
    if (event == VideoEvent::FinishedPlaying && self) self->End();
    if (event == VideoEvent::FirstFrameReady || event == VideoEvent::Error)
      opened.SetResult(event == VideoEvent::FirstFrameReady);
  });
  film_->OpenMedia(url, false);
  UpdateVolume();
  Task<bool> opening = opened.GetTask();
  Task<> tooLong = Delay(TIMEOUT);
  // The index of the task that ended first: 0 is the film's answer, 1 the time limit, which counts
  // as a failure.
  const std::size_t first = co_await WhenAny(opening, tooLong);
  if (first != 0) co_return false;
  co_return co_await opening;
}

void EventView::SetPicture(std::shared_ptr<Texture> picture, std::shared_ptr<AudioClip> sound) {
  NodeAt<CanvasRawImage>(Object(), "Picture").texture = std::move(picture);
  if (!sound) return;
  sound_ = &Object().GetOrAddComponent<AudioSource>();
  sound_->SetClip(std::move(sound));
  UpdateVolume();
}

Task<> EventView::Begin() {
  constexpr float FADE = 0.5f;
  // Until this is set OnUpdate does nothing, so an opened film is not drawn before the fade.
  picture_ = &NodeAt<CanvasRawImage>(Object(), "Picture");
  SetUpButtons();
  auto& light = NodeAt<CanvasGroup>(Object(), "Picture");
  light.alpha = 0;
  Play();
  // With frames of 0.125 the light goes 0, 0.25, 0.5, 0.75; the loop ends before 1, which is set
  // after it.
  for (float elapsed = 0; elapsed < FADE; elapsed += GameTime().DeltaTime()) {
    light.alpha = elapsed / FADE;
    co_await NextFrame();
  }
  light.alpha = 1;
}

void EventView::SetUpButtons() {
  const auto set = [this](const char* path, std::function<void()> action) {
    NodeAt<Button>(Object(), path).onClick = std::move(action);
  };
  isMuted_ = DeviceSetting::MovieSoundVolume() == 0;
  const auto leave = [this] {
    // Copied first, because the call may end this view and the function stored in it.
    const auto left = Leave;
    left();
  };
  set("Safe/MovieButtons/SkipButton", leave);
  set("Safe/MovieButtons/EndButton", leave);
  set("Safe/MovieButtons/ReplayButton", [this] { Play(); });
  set("Safe/MovieButtons/SwitchSoundButton", [this] {
    isMuted_ = !isMuted_;
    UpdateVolume();
  });
  UpdateVolume();
}

void EventView::Play() {
  hasEnded_ = false;
  if (film_) {
    film_->Rewind();
    film_->Play();
  }
  if (sound_) sound_->Play();
  ShowButtons(false);
}

void EventView::End() {
  hasEnded_ = true;
  ShowButtons(true);
}

// Whoever has no controls can still leave. A silent picture has nothing to see again.
void EventView::ShowButtons(bool isOver) {
  // A film with controls offers skip and sound while it runs, then replay, sound and end. Without
  // controls, or without any sound, the end button alone is there from the start.
  const bool hasSound = film_ || sound_;
  SetActive(Object(), "Safe/MovieButtons/SkipButton", ShowsControls && hasSound && !isOver);
  SetActive(Object(), "Safe/MovieButtons/SwitchSoundButton", ShowsControls && hasSound);
  SetActive(Object(), "Safe/MovieButtons/ReplayButton", ShowsControls && hasSound && isOver);
  SetActive(Object(), "Safe/MovieButtons/EndButton", !ShowsControls || !hasSound || isOver);
}

void EventView::UpdateVolume() const {
  const float volume = isMuted_ ? 0 : DeviceSetting::MovieSoundVolume();
  if (film_) film_->SetVolume(volume);
  if (sound_) sound_->SetVolume(volume);
  SetActive(Object(), "Safe/MovieButtons/SwitchSoundButton/ON", !isMuted_);
  SetActive(Object(), "Safe/MovieButtons/SwitchSoundButton/OFF", isMuted_);
}

// The picture is as large as the screen allows.
void EventView::OnUpdate() {
  if (!picture_) return;
  if (film_) picture_->texture = film_->Picture();
  // A sound has no listener here, so its end is found by asking. hasEnded_ keeps End from running
  // again in the next frames.
  if (!film_ && sound_ && !hasEnded_ && !sound_->IsPlaying()) End();
  if (picture_->texture) FitPicture(*picture_, RectOf(Object()).Size());
}

}  // namespace game
