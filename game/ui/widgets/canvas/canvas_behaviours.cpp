/*
 * Separate behaviours for canvas objects: cutting a text to its box, fading through children in
 * turn, sounding a click, and showing a film with its waiting and pause marks. They share no
 * state; the blinking runs as a routine, while the film display checks its player on each update.
 */
#include "game/ui/widgets/canvas/canvas_behaviours.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/canvas/canvas.h"
#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"

namespace game {

// --- texts

void UITextEllipsisOverflowService::Apply(CanvasText& text) {
  const Vector2 size = RectOf(text.Object()).Size();
  const std::string whole = text.text;
  if (whole.empty() || size.x <= 0 || size.y <= 0) return;
  // PreferredSize measures the component's current text, so each attempt is written into it and
  // the first that fits is already in place. Wrapped text is judged by height, other text by
  // width.
  const auto fits = [&](std::string shown) {
    text.text = std::move(shown);
    const Vector2 needed = text.PreferredSize(size.x);
    return text.wraps ? needed.y <= size.y : needed.x <= size.x;
  };
  if (fits(whole)) return;
  // "ABCD" is tried as "ABC", "AB" and "A", each with Ellipsis added. If none fits, the text is
  // left empty.
  for (size_t length = Utf16Length(whole) - 1; length > 0; --length) {
    if (fits(std::string(Utf16Cut(whole, 0, length)) + std::string(Ellipsis))) return;
  }
  text.text.clear();
}

// --- children in turn

void BlinkChildren::Setup() {
  group_ = &Object().GetOrAddComponent<CanvasGroup>();
  UpdateIndex(0);
  // Two routines at once would both write the group's alpha.
  StopRoutine(blinking_);
  blinking_ = StartRoutine(Blink());
}

void BlinkChildren::UpdateIndex(int index) {
  const auto children = Object().Children();
  const int count = static_cast<int>(children.size());
  // Wraps around: with three children, 3 becomes 0. Without children the remainder would divide by
  // zero.
  index_ = count > 0 ? index % count : index;
  for (int i = 0; i < count; ++i) children[static_cast<size_t>(i)]->SetActive(i == index_);
}

Steps BlinkChildren::Blink() {
  group_->alpha = 0;
  while (true) {
    co_yield WaitForSeconds(0.1f);
    co_yield Fade(0, 1);
    co_yield WaitForSeconds(1.5f);
    co_yield Fade(1, 0);
    co_yield WaitForSeconds(0.1f);
    // The child is changed while alpha is 0, so the switch is not seen. One round takes about 1.9
    // s.
    UpdateIndex(index_ + 1);
  }
}

Steps BlinkChildren::Fade(float from, float to) {
  constexpr float DURATION = 0.1f;
  for (float time = 0; time < DURATION; time += GameTime().DeltaTime()) {
    group_->alpha = from + (to - from) * time / DURATION;
    co_yield NEXT_FRAME;
  }
  // The loop ends without reaching the final value, so it is set here.
  group_->alpha = to;
}

// --- sounds

void ButtonSE::Setup() {
  Control* control = Object().GetComponent<Control>();
  // A second Setup must not subscribe again, or one click would sound twice.
  if (clicks_ || !control) return;
  clicks_ =
      control->used.Subscribe([this] { AudioManager::PlayAudioEvent(seClick.empty() ? SE::TAP_SELECT() : seClick); });
}

// --- films

void FitPicture(CanvasRawImage& image, Vector2 room) {
  const auto width = static_cast<float>(image.texture->Width()), height = static_cast<float>(image.texture->Height());
  // The smaller ratio keeps the whole picture inside: 1920 by 1080 in a room of 960 by 960 gives
  // 0.5, so 960 by 540.
  const float scale = std::min(room.x / width, room.y / height);
  RectOf(image.Object()).SetSize({width * scale, height * scale});
}

void MovieDisplay::OnEnable() {
  if (!player) player = Object().GetComponentInParent<VideoPlayer>();
  Show(false, false);
}

void MovieDisplay::OnUpdate() {
  if (videoPath.empty() || !player) return;
  // The player may still have another film open, so its path has to match before its picture is
  // used.
  const bool isReady = player->IsOpened() && player->MediaPath() == videoPath && player->Picture();
  if (isReady && display) {
    display->texture = player->Picture();
    FitPicture(*display, RectOf(Object()).Size());
  }
  // A film that has finished is not playing either, but it gets no pause icon.
  Show(isReady, isReady && !player->IsPlaying() && !player->IsFinished());
}

void MovieDisplay::Show(bool isReady, bool isPaused) {
  if (display) display->SetEnabled(isReady);
  if (indicator) indicator->SetActive(!isReady);
  if (pauseIcon) pauseIcon->SetActive(isPaused);
}

void MovieDisplay::CopyFrom(const MovieDisplay& original, const Copies& copies) {
  display = copies(original.display);
  player = copies(original.player);
  indicator = copies(original.indicator);
  pauseIcon = copies(original.pauseIcon);
  videoPath = original.videoPath;
}

}  // namespace game
