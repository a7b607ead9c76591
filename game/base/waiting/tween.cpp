/*
 * Steps the playing tweens once per frame from a single component that outlives scene changes.
 * Play adds a tween to its list and Stop blanks the tween's place there; the component's OnUpdate
 * walks the list, and Step turns the frame's seconds into callbacks. ToRoutine wraps this for code
 * that waits. Methods here use shared_from_this, so a tween must be owned by a shared pointer, as
 * those from Create are.
 */
#include "game/base/waiting/tween.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine2.h"

namespace game {

class Tween::Engine : public Component {
 public:
  static Engine& Instance() {
    static Handle<Engine> instance;
    if (!instance) {
      SceneObject& object = SceneObject::Create("_twnEngine_");
      object.KeepAcrossLoads();
      instance = &object.AddComponent<Engine>();
    }
    return *instance;
  }

  void Add(TweenPtr tween) {
    if (std::ranges::find(tweens_, tween) == tweens_.end()) tweens_.push_back(std::move(tween));
  }
  // Its place stays empty until the walk over the list has ended.
  void Remove(const TweenPtr& tween) { std::ranges::replace(tweens_, tween, TweenPtr()); }

  bool isPaused = false;

 private:
  void OnUpdate() override {
    if (isPaused) return;
    std::erase(tweens_, nullptr);
    float seconds = GameTime().DeltaTime();
    // Callbacks may start or stop tweens during the walk. The count taken beforehand leaves new
    // ones for the next frame, and stopped ones only become null, so the indexes stay right.
    for (std::size_t i = 0, count = tweens_.size(); i < count; ++i) {
      // This copy keeps the tween alive if a callback stops it and drops the last other owner.
      TweenPtr tween = tweens_[i];
      if (!tween) continue;
      try {
        if (!tween->Step(seconds)) continue;
      } catch (...) {
        tween->Stop();  // else it would keep those behind it from moving for ever
        throw;
      }
      tween->isPlaying_ = false;
      tweens_[i] = nullptr;
    }
  }

  std::vector<TweenPtr> tweens_;
};

namespace {

class TweenRoutine2 : public Routine2 {
 public:
  // The base is built before tween_, so Play receives its copy before the move.
  explicit TweenRoutine2(TweenPtr tween) : Routine2(Play(tween)), tween_(std::move(tween)) {}
  void Stop() override {
    Routine2::Stop();
    tween_->Stop();
  }

 private:
  static Steps Play(TweenPtr tween) {
    tween->Play();
    while (tween->IsPlaying()) co_yield NEXT_FRAME;
  }

  TweenPtr tween_;
};

}  // namespace

TweenPtr Tween::Create(float from, float to, float time, float delay, Easing easing) {
  return Create({from, 0, 0}, {to, 0, 0}, time, delay, easing);
}

TweenPtr Tween::Create(const Vector3& from, const Vector3& to, float time, float delay, Easing easing) {
  auto tween = std::make_shared<Tween>();
  tween->time = time;
  tween->delay = delay;
  tween->curve_ = EaseType::GetEasing(easing);
  tween->from_ = from;
  tween->change_ = to - from;
  return tween;
}

TweenPtr Tween::TimeSlide(float time) {
  TweenPtr tween = Create(0, 1, time, 0, Easing::easeInOutExpo);
  tween->isTimeSlide_ = true;
  return tween;
}

TweenPtr Tween::OnUpdate(std::function<void(float)> callback) {
  onUpdate_ = std::move(callback);
  return shared_from_this();
}

TweenPtr Tween::OnUpdate(std::function<void(const Vector3&)> callback) {
  onUpdateVector_ = std::move(callback);
  return shared_from_this();
}

TweenPtr Tween::OnStart(std::function<void()> callback) {
  onStart_ = std::move(callback);
  return shared_from_this();
}

TweenPtr Tween::OnComplete(std::function<void()> callback) {
  onComplete_ = std::move(callback);
  return shared_from_this();
}

void Tween::Play() {
  Engine::Instance().Add(shared_from_this());
  isPlaying_ = true;
}

void Tween::Stop() {
  Engine::Instance().Remove(shared_from_this());
  isPlaying_ = false;
}

void Tween::GlobalPause() {
  Engine::Instance().isPaused = true;
}
void Tween::GlobalResume() {
  Engine::Instance().isPaused = false;
}

std::shared_ptr<Routine2> Tween::ToRoutine() {
  return std::make_shared<TweenRoutine2>(shared_from_this());
}

void Tween::Report(float progress) {
  // The curve eases the share of the way, which then scales the change: from 10 to 30, an eased
  // share of 0.25 gives 15.
  float eased = curve_(0, 1, progress);
  if (onUpdate_) onUpdate_(from_.x + eased * change_.x);
  if (onUpdateVector_) onUpdateVector_(from_ + change_ * eased);
}

// With frames of 0.25 s, a delay of 0.5 and a time of 0.5, two steps only wait, the third starts
// and reports 0 and 0.5, the fourth reports 1, and the fifth reports 1 again and completes.
bool Tween::Step(float seconds) {
  total_ += seconds;
  if (total_ <= delay) return false;
  if (played_ == 0) {
    if (onStart_) onStart_();
    Report(0);
  }
  played_ += seconds;
  // A frame of positive length passes a time of 0 at once, so nothing is divided by it.
  if (played_ <= time) {
    Report(played_ / time);
    return false;
  }
  Report(1);
  if (onComplete_) onComplete_();
  return true;
}

}  // namespace game
