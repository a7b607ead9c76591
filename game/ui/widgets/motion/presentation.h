// Small helpers of presentations: frame rates, preset movements and timers.
#pragma once

#include <functional>
#include <memory>

#include "engine/display/display_object.h"
#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"

namespace game {

enum class FPS { LOW = 30, MEDIUM = 45, HIGH = 60 };

namespace FPSManager {
void ChangeFPS(FPS fps);
}

namespace BasicAnimation {

struct Zoom {
  float begin = 0, end = 1, zoom = 1.2f;  // it grows to `zoom`, then settles at `end`
  float time1 = 0.3f, time2 = 0.4f;
};
Routine2Ptr ZoomUp(const std::shared_ptr<DisplayObject>& display, const Zoom& zoom);
Routine2Ptr ZoomUp(std::function<void(float scale)> setScale, const Zoom& zoom);  // anything else with a scale
Routine2Ptr Bound(const std::shared_ptr<DisplayObject>& display, float height, float time1 = 0.3f, float time2 = 0.5f,
                  std::function<void()> callback = nullptr);

}  // namespace BasicAnimation

// Runs from 0 to 1 in that many seconds of game time, and again when it loops.
class Nomalization {
 public:
  Nomalization(float duration, bool loop) : Duration(duration), Loop(loop) {}
  Nomalization(const Nomalization&) = delete;
  ~Nomalization() { Stop(); }

  const float Duration;
  const bool Loop;
  float Value = 0;
  float Time() const { return Value * Duration; }

  void Start();
  void Stop();
  void Reset() { Value = 0; }

 private:
  Steps Run();
  Steps running_;
};

// Calls back again and again; it outlives the screen that started it unless that stops it.
class TimmingSync {
 public:
  static constexpr float BONUS_INTERVAL = 3;
  TimmingSync() = default;
  TimmingSync(const TimmingSync&) = delete;
  ~TimmingSync() { Stop(); }

  void Start(float interval, std::function<void()> callback);  // nothing while it runs
  void Stop();
  bool IsAnimating() const { return running_ != nullptr; }
  int Counter = 0;  // the calls there have been

 private:
  Steps Run(float interval, std::weak_ptr<void> life);
  std::function<void()> callback_;
  std::shared_ptr<void> life_;  // of one start
  Steps running_;
};

// Makes things pulse; those of one cycle time pulse together.
enum class BlinkType { UNKNOWN, SOFT, HARD };  // to and fro, or fading and jumping back

namespace Blink {
using Exec = std::function<void(DisplayObject&, float value)>;  // without one the value becomes the alpha
void StartBlink(DisplayObject& target, float cycleTime, float min, float max, Exec exec = nullptr,
                BlinkType type = BlinkType::SOFT, float startTime = 0);
void StopBlink(const DisplayObject& target);
void DestroyEngine();  // nothing blinks any more, and the phases are forgotten
}  // namespace Blink

}  // namespace game
