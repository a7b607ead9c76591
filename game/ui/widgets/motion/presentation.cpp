/*
 * Supplies timed motion: tween sequences for zooming and bouncing, a value that runs from 0 to 1,
 * a repeating timer and a blink engine. The tween sequences are handed to the caller as routines,
 * while the value and the timer each start a coroutine that their Stop ends. All blinking goes
 * through one component, created by StartBlink when there is none and removed once no targets are
 * left. Its targets and phases lie in the loop's state.
 */
#include "game/ui/widgets/motion/presentation.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <vector>

#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine_host.h"
#include "game/base/waiting/tween.h"

namespace game {

void FPSManager::ChangeFPS(FPS fps) {
  GameTime().SetTargetFrameRate(static_cast<int>(fps));
}

Routine2Ptr BasicAnimation::ZoomUp(std::function<void(float)> setScale, const Zoom& zoom) {
  return Routine2::Serial(
      Tween::Create(zoom.begin, zoom.zoom, zoom.time1, 0, Easing::easeInExpo)->OnUpdate(setScale)->ToRoutine(),
      Tween::Create(zoom.zoom, zoom.end, zoom.time2, 0, Easing::easeOutExpo)->OnUpdate(setScale)->ToRoutine());
}

Routine2Ptr BasicAnimation::ZoomUp(const std::shared_ptr<DisplayObject>& display, const Zoom& zoom) {
  if (!display) return Routine2::Empty();
  return ZoomUp([display](float scale) { display->scaleX = display->scaleY = scale; }, zoom);
}

Routine2Ptr BasicAnimation::Bound(const std::shared_ptr<DisplayObject>& display, float height, float time1, float time2,
                                  std::function<void()> callback) {
  if (!display) return Routine2::Empty();
  // Read when the routine is made, not when it runs. From 100 with a height of 30, y goes to 130
  // and back to 100.
  const float top = display->y;
  const std::function<void(float)> move = [display](float y) { display->y = y; };
  return Routine2::Serial(Tween::Create(top, top + height, time1, 0, Easing::easeInExpo)->OnUpdate(move)->ToRoutine(),
                          Tween::Create(top + height, top, time2, 0, Easing::easeOutExpo)->OnUpdate(move)->ToRoutine(),
                          Routine2::Func([callback = std::move(callback)] {
                            if (callback) callback();
                          }));
}

void Nomalization::Start() {
  Stop();
  running_ = Run();
  EngineUtils::StartAsyncRoutine(running_);
}

void Nomalization::Stop() {
  if (running_ && CurrentLoop()) EngineUtils::StopAsyncRoutine(running_);
  running_ = nullptr;
}

Steps Nomalization::Run() {
  for (;;) {
    // Start does not reset Value: 0.4 goes on from there, and 1 without Loop ends at once.
    if (Value >= 1) {
      if (!Loop) co_return;
      Value = 0;
    }
    // With a Duration of 2 and a frame of 0.5 seconds, Value grows by 0.25. A Duration of 0 goes
    // straight to 1 instead of dividing by it.
    Value = Duration > 0 ? std::clamp(Value + GameTime().DeltaTime() / Duration, 0.0f, 1.0f) : 1;
    co_yield END_OF_FRAME;
  }
}

void TimmingSync::Start(float interval, std::function<void()> callback) {
  // While the timer runs, a second Start is ignored, with its interval and callback.
  if (running_) return;
  Counter = 0;
  callback_ = std::move(callback);
  // The timer alone owns this token. Stop, a restart or the timer's end expires it, which tells
  // the old coroutine to quit.
  life_ = std::make_shared<char>();
  running_ = Run(interval, life_);
  EngineUtils::StartAsyncRoutine(running_);
}

void TimmingSync::Stop() {
  callback_ = nullptr;
  life_ = nullptr;
  if (const Steps running = std::exchange(running_, nullptr); running && CurrentLoop()) {
    EngineUtils::StopAsyncRoutine(running);
  }
}

// The callback may stop, restart or destroy the timer.
Steps TimmingSync::Run(float interval, std::weak_ptr<void> life) {
  for (;;) {
    co_yield WaitForSeconds(interval);
    if (!callback_) {
      running_ = nullptr;
      co_return;
    }
    // The copy keeps the function alive while it runs, even if it calls Stop, which clears
    // callback_.
    const auto callback = callback_;
    callback();
    // Has to come before Counter is touched, since the timer itself may be gone.
    if (life.expired()) co_return;
    ++Counter;
  }
}

// --- Blink

namespace {

struct BlinkInfo {
  Handle<DisplayObject> target;
  float step;  // of the phase in a frame; those with the same step share the phase
  float min, max;
  BlinkType type;
  Blink::Exec exec;
};

class BlinkDriver;

struct Blinking {
  Handle<BlinkDriver> driver;
  std::vector<BlinkInfo> targets;
  std::map<float, float> phases;  // by their steps
};

// There as long as something blinks.
class BlinkDriver : public Component {
  void OnUpdate() override {
    Blinking& state = LoopState<Blinking>();
    std::erase_if(state.targets, [](const BlinkInfo& info) { return !info.target; });
    if (state.targets.empty()) return Blink::DestroyEngine();
    // Moved once per frame for each step, so targets that share a step blink in unison.
    for (auto& [step, phase] : state.phases) phase += step;
    // Exec may start or stop blinking, which would change the list during the loop.
    const auto targets = state.targets;
    for (const BlinkInfo& info : targets) {
      if (state.driver.Get() != this) return;  // one of them has ended it all
      if (!info.target) continue;
      float phase = state.phases[info.step];
      // Cuts the wave at its low point: the value falls from max to min, then jumps back to max,
      // twice in a cycleTime.
      if (info.type == BlinkType::HARD) phase = std::fmod(phase, std::numbers::pi_v<float>);
      // Phase 0 gives max and π gives min; with 0.2 and 1, a phase of π/2 gives 0.6.
      info.exec(*info.target, info.min + (info.max - info.min) * (std::cos(phase) + 1) / 2);
    }
  }
};

void ShowAlpha(DisplayObject& target, float value) {
  target.alpha = value;
  target.visible = value != 0;
}

}  // namespace

void Blink::StartBlink(DisplayObject& target, float cycleTime, float min, float max, Exec exec, BlinkType type,
                       float startTime) {
  Blinking& state = LoopState<Blinking>();
  if (!state.driver) {
    SceneObject& object = SceneObject::Create("_blink_engine_");
    object.KeepAcrossLoads();
    state.driver = &object.AddComponent<BlinkDriver>();
  }
  for (const BlinkInfo& info : state.targets) {
    // A target that already blinks keeps its first settings; new ones need StopBlink before.
    if (info.target.Get() == &target) return;
  }
  const float frames = static_cast<float>(GameTime().TargetFrameRate()) * cycleTime;
  // At 60 frames a second and a cycleTime of 2, the step is 2π/120. The minimum of one frame
  // prevents a division by zero.
  const float step = 2 * std::numbers::pi_v<float> / std::max(frames, 1.0f);
  // startTime counts only for the first target with this step; later ones join the running phase.
  state.phases.try_emplace(step, startTime);
  state.targets.push_back({&target, step, min, max, type, exec ? std::move(exec) : Exec(ShowAlpha)});
}

void Blink::StopBlink(const DisplayObject& target) {
  // The engine is left alone here; its next update finds the list empty and ends it.
  std::erase_if(LoopState<Blinking>().targets, [&](const BlinkInfo& info) { return info.target.Get() == &target; });
}

// Who starts to blink before the frame ends gets a new one.
void Blink::DestroyEngine() {
  const Blinking ended = std::exchange(LoopState<Blinking>(), {});
  if (!ended.driver) return;
  ended.driver->SetEnabled(false);
  ended.driver->Object().Destroy();
}

}  // namespace game
