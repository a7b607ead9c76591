/*
 * Pulses marks in two ways. BlinkView, for vector screens, hangs ENTER_FRAME listeners that work
 * out alpha, scale or frame from the real time since startup, so nothing is stored between frames
 * except the next tick in BounceScale. RepeatingFade, for canvases, keeps a position in its cycle
 * that can be stopped, moved and resumed, so that TweenUtils can bring fades with one key
 * together. BadgeNumberView does not pulse: it fits its artwork to a count.
 */
#include "game/ui/widgets/icons/badges.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/canvas/canvas.h"
#include "engine/run/time.h"

namespace game {

// --- BlinkView

float BlinkView::GetBlinkValue(float speed, float min, float distance) {
  // The absolute cosine runs from 1 to 0 and back in pi / speed seconds, so the value stays
  // between min and min + distance. At speed 3 a pulse takes about 1.05 seconds.
  return static_cast<float>(std::abs(std::cos(GameTime().RealtimeSinceStartup() * speed))) * distance + min;
}

void BlinkView::BlinkAlpha(float speed, float min, float distance) {
  addEventListener(Event::ENTER_FRAME, [=, this] { alpha = GetBlinkValue(speed, min, distance); });
}

void BlinkView::StopBlinkAlpha() {
  removeAllEventListeners(Event::ENTER_FRAME);
  // The pulse can be cut off at any value, so alpha is put back; a scale stays as the last frame
  // left it.
  alpha = 1;
}

void BlinkView::BlinkScale(float speed, float min, float distance) {
  addEventListener(Event::ENTER_FRAME, [=, this] { Scale(*this, GetBlinkValue(speed, min, distance)); });
}

void BlinkView::BounceScale(std::function<void()> callback, float startTickSeconds, float tickSeconds, float from,
                            float to) {
  // The deadline lives in the listener itself, which is why the lambda is mutable.
  addEventListener(Event::ENTER_FRAME,
                   [=, this, next = GameTime().RealtimeSinceStartup() + startTickSeconds]() mutable {
                     if (GameTime().RealtimeSinceStartup() <= next) return;
                     // Counted from now and not from the old deadline, so a long frame delays
                     // later bounces instead of bunching them up. The callback runs after each
                     // bounce, not once.
                     next = GameTime().RealtimeSinceStartup() + tickSeconds;
                     Scale(*this, from);
                     FadeIn(this, 0.2f);
                     ScaleTo(*this, to, 0.45f, 0, false, "easeOutBounce")->OnComplete(callback);
                   });
}

void BlinkView::BlinkFrame(MovieClip& target) {
  if (target.totalFrames() == 1) return;
  target.addEventListener(Event::ENTER_FRAME, [&target] {
    // At speed 1 a swing down and up again takes about 3.14 seconds, however many frames the clip
    // has.
    target.gotoAndStop(static_cast<int>(std::lrint(GetBlinkValue(1, 0, static_cast<float>(target.totalFrames())))));
  });
}

void BlinkView::LoopFrame(MovieClip& target, float frameRate) {
  if (target.totalFrames() == 1) return;
  target.addEventListener(Event::ENTER_FRAME, [&target, frameRate] {
    // One loop lasts totalFrames / frameRate seconds: with 10 frames at rate 5, second 3 gives 15
    // mod 10, frame 5.
    target.gotoAndStop(
        static_cast<int>(std::lrint(std::fmod(GameTime().RealtimeSinceStartup() * frameRate, target.totalFrames()))));
  });
}

void BlinkView::Destroy() {
  // The listeners hold a bare this, so they go before the base class takes the view down.
  removeAllEventListeners(Event::ENTER_FRAME);
  AppDisplayObjectContainer::Destroy();
}

// --- NewIcon

NewIcon::NewIcon(NewIconType type, bool blinkEnabled) {
  auto clip = type == NewIconType::CARD ? LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceNewIcon")
                                        : LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_ASSETS, "NewIcon_L");
  AddAsset(clip);
  Asset()->mouseEnabled = Asset()->mouseChildrenEnabled = false;
  if (type == NewIconType::NORMAL) {
    Asset()->SetWidth(72);
    // Setting the width changes only scaleX; copying it keeps the proportions. CARD and CELL keep
    // the size of the artwork.
    Asset()->scaleY = Asset()->scaleX;
  } else if (type == NewIconType::LARGE) {
    scaleX = scaleY = 1.3f;
  }
  if (blinkEnabled) BlinkAlpha(DEFAULT_BLINK_ALPHA_SPEED, 0, 1);
}

// --- BadgeNumberView

BadgeNumberView::BadgeNumberView()
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "BadgeNumber_Boarder")) {
  Asset()->mouseEnabled = Asset()->mouseChildrenEnabled = false;
  const auto base = AsMovieClip(Asset(), "base_mc");
  left_ = AsMovieClip(base, "left_mc");
  right_ = AsMovieClip(base, "right_mc");
  body_ = AsMovieClip(base, "body_mc");
  // Update uses all three parts unchecked, so a missing one must stop construction here.
  if (!body_ || !left_ || !right_) throw std::logic_error("A badge needs the artwork of icons.");
  count_ = Asset()->AddChild(AddDestroyableItem(std::make_shared<BitmapFontDisplay>(
      LinkageSWF::EMBED_NUMBERS, NumberStyle::WHITE100, BitmapFontDisplay::Align::CENTER, 1.0f)));
  count_->SetSize(43);
  count_->y = -22;
  visible = false;
}

void BadgeNumberView::Update(int count) {
  // The number is set first because the badge is measured from it. A text 40 wide gives a body of
  // 46 with the ends at -21 and 21; a short one gives 30, with -13 and 13.
  count_->SetNum(count);
  const float width = std::max(count_->width() + 6, 30.0f);  // or the ends' borders would show between them
  body_->SetWidth(width);
  left_->x = 2 - width / 2;
  right_->x = width / 2 - 2;
  visible = count > 0;
}

// --- RepeatingFade

void RepeatingFade::Start(std::string_view syncKey) {
  // Rewinding also clears isPlaying_; otherwise Play would return early on a fade already running
  // and a restart would do nothing.
  Goto(0);
  if (syncKey.empty()) {
    Play();
  } else {
    TweenUtils::PlayWithSync(self_, syncKey);
  }
}

void RepeatingFade::End() {
  position_ = 0;
  isPlaying_ = false;
  // self_ does not own the component, it only gives TweenUtils a handle to know it by, so the same
  // pointer must be used to register and to unregister.
  TweenUtils::UnregisterForSync(self_);
  Show(1);
}

float RepeatingFade::Position() const {
  return isPlaying_ ? static_cast<float>(std::fmod(GameTime().Time() - begin_, Duration())) : position_;
}

void RepeatingFade::Goto(float position) {
  isPlaying_ = false;
  position_ = position;
}

void RepeatingFade::Play() {
  if (isPlaying_) return;
  // The start is dated back by the stored position, so Position carries on from there: after
  // Goto(0.5), Play at time 10 sets begin_ to 9.5.
  begin_ = GameTime().Time() - position_;
  isPlaying_ = true;
}

void RepeatingFade::OnUpdate() {
  if (!isPlaying_) return;
  // Runs from 0 to 2 over a cycle. The halves meet at alpha 0 when it is 1, and the end meets the
  // start at alpha 1: after 0.3 seconds alpha is 0.75, after 0.9 seconds 0.25.
  const float position = Position() / FADE_TIME;
  Show(position < 1 ? 1 - position * position : (position - 1) * (position - 1));
}

void RepeatingFade::Show(float alpha) {
  if (auto* group = Object().GetComponent<CanvasGroup>()) {
    group->alpha = alpha;
  } else if (auto* element = Object().GetComponentInChildren<CanvasElement>(true)) {
    element->color.a = alpha;
  }
}

}  // namespace game
