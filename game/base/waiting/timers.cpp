/*
 * Runs delayed callbacks that can be cancelled, and lets steps wait for a completion flag. Each
 * timeout is a routine on one lasting component, and its id in active_ decides whether it still
 * fires.
 */
#include "game/base/waiting/timers.h"

#include <set>
#include <utility>

#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/routine_host.h"

namespace game {
namespace {

class TimeoutBehavior : public Component {
 public:
  static Handle<TimeoutBehavior> instance;

  static TimeoutBehavior& Instance() {
    if (!instance) {
      SceneObject& object = SceneObject::Create("TimeoutBehavior");
      object.KeepAcrossLoads();
      instance = &object.AddComponent<TimeoutBehavior>();
    }
    return *instance;
  }

  int StartTimer(float milliseconds, std::function<void()> callback) {
    // Unsigned arithmetic and the mask keep ids from going negative: after 2147483647 comes 0.
    id_ = static_cast<int>((static_cast<unsigned>(id_) + 1) & 0x7fffffff);
    active_.insert(id_);
    StartRoutine(Run(id_, milliseconds, std::move(callback)));
    return id_;
  }
  void Clear(int id) { active_.erase(id); }

 private:
  Steps Run(int id, float milliseconds, std::function<void()> callback) {
    co_yield WaitForSeconds(milliseconds / 1000);
    // A cleared timer still waits its time out, but erase then finds no id and the callback is
    // skipped.
    if (active_.erase(id)) callback();
  }

  int id_ = 0;
  std::set<int> active_;  // still to fire
};

Handle<TimeoutBehavior> TimeoutBehavior::instance;

Steps Until(std::shared_ptr<bool> isComplete) {
  while (!*isComplete) co_yield NEXT_FRAME;
}

Steps CompleteLater(TimeKeeper keeper, float seconds) {
  co_yield NEXT_FRAME;
  std::function<void()> complete = [keeper]() mutable { keeper.Complete(); };
  // The delay runs on the shared host, so whoever waits for these steps is held for one frame, not
  // for the whole time.
  EngineUtils::StartAsyncRoutine(Routine2::Then(seconds, Routine2::Func(complete)));
}

}  // namespace

int Timer::SetTimeout(float milliseconds, std::function<void()> callback) {
  return TimeoutBehavior::Instance().StartTimer(milliseconds, std::move(callback));
}

void Timer::ClearTimeout(int id) {
  // Goes by the handle, not by Instance(), so that clearing does not create the component.
  if (TimeoutBehavior::instance) TimeoutBehavior::instance->Clear(id);
}

Steps TimeKeeper::Wait() const {
  return Until(isComplete_);
}

Steps TimeKeeper::ReserveCompletionAfterSeconds(float seconds) const {
  return CompleteLater(*this, seconds);
}

}  // namespace game
