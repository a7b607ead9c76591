/*
 * Runs the tweens of all display objects from one list. A tween waits out its delay, runs, and
 * ends as complete or removed, after which the next cleanup in Step drops it. Each step first
 * passes the time on and starts what is due, then moves what runs, so a starting tween has taken
 * its values from older ones before either writes. Tweens hold plain pointers, so RemoveTweens
 * must be called before a target is destroyed.
 */
#include "engine/display/tweener.h"

#include <algorithm>
#include <vector>

#include "engine/base/crash_report.h"
#include "engine/base/easing.h"

namespace engine {

namespace {

using Value = std::optional<float> TweenValues::*;
// The two tables run in parallel: the same index must mean the same value in both, since Begin and
// Move read one and write the other. The colour has another type and is handled apart.
constexpr Value VALUES[] = {&TweenValues::x,      &TweenValues::y,        &TweenValues::scaleX,
                            &TweenValues::scaleY, &TweenValues::rotation, &TweenValues::alpha};
constexpr float DisplayObject::*FIELDS[] = {&DisplayObject::x,      &DisplayObject::y,        &DisplayObject::scaleX,
                                            &DisplayObject::scaleY, &DisplayObject::rotation, &DisplayObject::alpha};

void Call(const std::function<void()>& callback) {
  if (!callback) return;
  auto kept = callback;  // the callback may replace itself
  try {
    kept();
  } catch (...) {
    // A callback that throws is reported here, so the remaining tweens still get their step.
    ReportException(std::current_exception());
  }
}

}  // namespace

std::shared_ptr<DisplayTween> DisplayTween::OnStart(std::function<void()> callback) {
  onStart_ = std::move(callback);
  return shared_from_this();
}
std::shared_ptr<DisplayTween> DisplayTween::OnUpdate(std::function<void()> callback) {
  onUpdate_ = std::move(callback);
  return shared_from_this();
}
std::shared_ptr<DisplayTween> DisplayTween::OnComplete(std::function<void()> callback) {
  onComplete_ = std::move(callback);
  return shared_from_this();
}

class Tweener {
 public:
  // Never destroyed: pools keep display objects until the very end.
  static Tweener& The() {
    static auto& tweener = *new Tweener;
    return tweener;
  }

  TweenHandle Add(DisplayObject& target, const TweenValues& values, float time, float delay,
                  std::string_view transition) {
    auto tween = std::make_shared<DisplayTween>();
    tween->target_ = &target;
    tween->to_ = values;
    tween->time_ = time;
    tween->delay_ = delay;
    tween->curve_ = EaseType::FindEasing(transition);
    if (!tween->curve_) tween->curve_ = EaseType::easeOutExpo;
    target.hasTweens_ = true;
    // New tweens go to the back. Begin relies on that order to tell older from newer.
    tweens_.push_back(tween);
    return tween;
  }

  void Remove(const DisplayObject& target) {
    // Marked first: this may happen within a step, which cleans up behind itself.
    for (auto& tween : tweens_)
      if (tween->target_ == &target && tween->state_ != DisplayTween::State::COMPLETE) {
        tween->state_ = DisplayTween::State::REMOVED;
        // With the pointer gone, Has no longer counts this tween and the target may be destroyed,
        // even while the tween itself stays in the list until a step cleans up.
        tween->target_ = nullptr;
      }
  }

  bool Has(const DisplayObject& target) const {
    // Waiting tweens count too; finished and removed ones have no target any more.
    return std::any_of(tweens_.begin(), tweens_.end(), [&](const auto& t) { return t->target_ == &target; });
  }

  void Step(float seconds) {
    // The copied handles also keep each tween alive through the step. One that is added by a
    // callback gets its first time in the next step.
    std::vector<TweenHandle> all = tweens_;  // callbacks start and remove tweens
    // New ones take over before anything moves.
    for (auto& tween : all)
      if (tween->state_ < State::COMPLETE) Pass(*tween, seconds);
    for (auto& tween : all)
      if (tween->state_ == State::RUNNING) Move(*tween);
    // Relies on the order of the states: COMPLETE and REMOVED come last.
    std::erase_if(tweens_, [](const auto& t) { return t->state_ >= DisplayTween::State::COMPLETE; });
  }

 private:
  using State = DisplayTween::State;

  void Pass(DisplayTween& tween, float seconds) {
    tween.elapsed_ += seconds;
    // Without a delay the tween starts in its first step. With one, it starts once the elapsed
    // time is past it, not when it is just reached.
    if (tween.state_ != State::WAITING || (tween.elapsed_ <= tween.delay_ && tween.delay_ > 0)) return;
    // What is left over after the delay counts as running time: a delay of 0.5 with steps of 0.2
    // starts in the third step with 0.1. The cap keeps a negative delay from skipping ahead.
    tween.elapsed_ = std::min(tween.elapsed_ - tween.delay_, seconds);
    tween.state_ = State::RUNNING;
    Call(tween.onStart_);
    // OnStart may have removed the tween, and then there is no target to read from.
    if (tween.state_ == State::RUNNING) Begin(tween);
  }

  void Move(DisplayTween& tween) {
    // A time of 0 is over at once, so the division below never meets it. At the end the exact goal
    // is written, not what the curve makes of it.
    bool isOver = tween.elapsed_ >= tween.time_;
    float share = isOver ? 1 : tween.elapsed_ / tween.time_;
    DisplayObject& target = *tween.target_;
    for (size_t i = 0; i < std::size(VALUES); ++i)
      if (const auto& to = tween.to_.*VALUES[i]) {
        // Begin has filled a start value for each goal. A goal that a newer tween took over is
        // empty and is skipped.
        float from = *(tween.from_.*VALUES[i]);
        target.*FIELDS[i] = isOver ? *to : tween.curve_(from, *to, share);
      }
    if (const auto& to = tween.to_.colorTransform) {
      const Color& from = *tween.from_.colorTransform;
      // The curve runs from 0 to 1 once and all four channels share it: at 0.5 a channel going
      // from 0.2 to 1 stands at 0.6.
      float k = tween.curve_(0, 1, share);
      auto between = [&](float a, float b) { return a + (b - a) * k; };
      target.colorTransform = isOver ? *to
                                     : Color{between(from.r, to->r), between(from.g, to->g), between(from.b, to->b),
                                             between(from.a, to->a)};
    }
    Call(tween.onUpdate_);
    // OnUpdate may have removed the tween, and then OnComplete must not follow.
    if (!isOver || tween.state_ != State::RUNNING) return;
    tween.state_ = State::COMPLETE;
    // Let go before OnComplete, so that the callback may destroy the target or ask HasTweens
    // without finding this tween.
    tween.target_ = nullptr;
    Call(tween.onComplete_);
  }

  // Reads the start values and takes the values over from older tweens.
  void Begin(DisplayTween& tween) {
    const DisplayObject& target = *tween.target_;
    for (size_t i = 0; i < std::size(VALUES); ++i)
      if (tween.to_.*VALUES[i]) tween.from_.*VALUES[i] = target.*FIELDS[i];
    if (tween.to_.colorTransform) tween.from_.colorTransform = target.colorTransform;
    // Takes from each older running tween just the values that this one moves. If the older one
    // moves x and alpha and the new one x, the older goes on with alpha and keeps its callbacks
    // and its end.
    for (auto& other : tweens_) {
      if (other.get() == &tween) break;
      if (other->target_ != &target || other->state_ != State::RUNNING) continue;
      for (Value value : VALUES)
        if (tween.to_.*value) (other->to_.*value).reset();
      if (tween.to_.colorTransform) other->to_.colorTransform.reset();
    }
  }

  std::vector<TweenHandle> tweens_;
};

TweenHandle AddTween(DisplayObject& target, const TweenValues& values, float time, float delay,
                     std::string_view transition) {
  return Tweener::The().Add(target, values, time, delay, transition);
}

void RemoveTweens(const DisplayObject& target) {
  Tweener::The().Remove(target);
}
bool HasTweens(const DisplayObject& target) {
  return Tweener::The().Has(target);
}
void StepTweens(float seconds) {
  Tweener::The().Step(seconds);
}

}  // namespace engine
