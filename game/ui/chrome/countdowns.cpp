/*
 * Runs two countdowns with the same look, one on clips and one on a canvas. In both a timer lowers
 * and reports the count, and zero calls the timeout. The clip version starts ready-made animations
 * at each count, while the canvas version works out scale and alpha in every frame from the time
 * the number has been shown.
 */
#include "game/ui/chrome/countdowns.h"

#include "engine/base/easing.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/numbers/bitmap_text.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

namespace {

constexpr int PROGRESS_TOTAL = 6;
constexpr float POP_TIME = 0.45f, POP_GROWTH = 0.4f, FADE_TIME = 0.1f, SEGMENT_DELAY = 1 / 46.0f;

// More digits get a smaller number. For 12 this is 0.75, so its pop grows from 0.35 to 0.75;
// lengths other than two or three get 0.95.
float EndScale(int count) {
  const std::size_t digits = NumberText(count).size();
  return digits == 3 ? 0.6f : digits == 2 ? 0.75f : 0.95f;
}

}  // namespace

CountDownViewSwf::CountDownViewSwf(CountDownType type, std::function<void()> timeout, std::function<void(int)> counted,
                                   std::shared_ptr<MovieClip> asset)
    : AppDisplayObjectContainer(asset ? asset : LinkageSWF::CreateMovieClip(LinkageSWF::PVP_READY, "CountDown")),
      timeout_(std::move(timeout)),
      counted_(std::move(counted)) {
  number_ = ChromeParts::Place(
      *Asset(),
      std::make_shared<BitmapText>(BitmapTextType::COUNTER, BitmapText::Alignment::CENTER, TextBaseline::MIDDLE), 0,
      -3);
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(static_cast<int>(type));
}

void CountDownViewSwf::StartCountDown(int seconds, float tickSeconds) {
  timer_.Stop();
  // Started before the first count is shown, so that a callback run by SetCountDown can already
  // stop it.
  timer_.Start(tickSeconds, [this] { SetCountDown(count_ - 1); });
  SetCountDown(seconds);
}

void CountDownViewSwf::SetCountDown(int count) {
  // Holds the view through the callbacks, which may drop its last owner; number_ is tested after
  // them because Destroy ends it.
  const auto kept = weak_from_this().lock();
  count_ = std::max(count, 0);
  if (const auto counted = counted_) counted(count_);
  if (count_ == 0 && timeout_) {
    // Both callbacks are cleared before the timeout runs, so it runs once even if later ticks stay
    // at 0.
    counted_ = nullptr;
    std::exchange(timeout_, nullptr)();
  }
  if (!number_) return;
  number_->SetText(NumberText(count_));
  Scale(*number_, EndScale(count_) - POP_GROWTH);
  ScaleTo(*number_, EndScale(count_), POP_TIME, 0, true, "easeOutExpo");
  FadeIn(number_.get(), FADE_TIME);
  for (int k = 1; k <= PROGRESS_TOTAL; ++k) {
    const auto segment = AsMovieClip(AsMovieClip(Asset(), "progress_mc"), "part_" + NumberText(k) + "_mc");
    FadeIn(segment.get(), FADE_TIME, static_cast<float>(k) * SEGMENT_DELAY, true);
  }
}

void CountDownViewSwf::RemoveCount() {
  StopCountDown();
  EndView(number_);
}

void CountDownViewSwf::Destroy() {
  RemoveCount();
  timeout_ = nullptr;
  counted_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

void CountDownView::Initialize(std::function<void()> timeout, std::function<void(int)> counted) {
  timeout_ = std::move(timeout);
  counted_ = std::move(counted);
}

void CountDownView::StartCountDown(int seconds) {
  timer_.Stop();
  timer_.Start(1, [this] {
    // The callback may destroy the component or stop the timer, and then Show must not run. From
    // 3, the caller hears 2, 1 and 0; the starting 3 is not reported, unlike in the clip version.
    const Handle<CountDownView> self = this;
    if (const auto counted = counted_) counted(count_ - 1);
    if (self && timer_.IsAnimating()) Show(count_ - 1);
  });
  Show(seconds);
}

void CountDownView::Show(int count) {
  count_ = count;
  if (count < 1) {
    // Stopped before the timeout, so that the timeout can start a new countdown.
    StopCountDown();
    if (const auto timeout = timeout_) timeout();
    return;
  }
  shownFor_ = 0;
  Object().GetComponent<UIContainer>()->GetObject<CanvasText>("Count")->text = NumberText(count);
}

void CountDownView::OnUpdate() {
  if (!timer_.IsAnimating()) return;
  // Turns time into a share from 0 to 1: 0.05 seconds in, the number is half faded in, while the
  // first segment, which waits 1/46, has about 0.28.
  const auto share = [this](float time, float delay) { return std::clamp((shownFor_ - delay) / time, 0.0f, 1.0f); };
  UIContainer& parts = *Object().GetComponent<UIContainer>();
  CanvasText& number = *parts.GetObject<CanvasText>("Count");
  const float scale = EaseType::easeOutExpo(EndScale(count_) - POP_GROWTH, EndScale(count_), share(POP_TIME, 0));
  number.GetTransform().SetLocalScale({scale, scale, 1});
  number.color.a = share(FADE_TIME, 0);
  for (int k = 0; k < PROGRESS_TOTAL; ++k)
    parts.GetObject<CanvasImage>("Progresses_" + NumberText(k))->color.a =
        share(FADE_TIME, static_cast<float>(k + 1) * SEGMENT_DELAY);
  shownFor_ += GameTime().DeltaTime();
}

}  // namespace game
