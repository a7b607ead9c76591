// The time bases of the program. All stand still while a frame runs.
#pragma once

#include <cstdint>

#include "engine/base/date_time.h"

namespace engine {

class FrameTime : public Clock {
 public:
  // Time of the game: follows the time scale and stands still while the program is paused.
  float DeltaTime() const { return Seconds(delta_); }
  double Time() const { return Seconds(time_); }
  // The same without the time scale.
  float UnscaledDeltaTime() const { return Seconds(unscaledDelta_); }
  double UnscaledTime() const { return Seconds(unscaledTime_); }
  // Goes on during a pause.
  double RealtimeSinceStartup() const { return Seconds(realTime_); }
  // The wall clock, in milliseconds since 1970.
  double UnixTime() const override { return static_cast<double>(utc_) / 1000.0; }
  void SetUnixTime(double milliseconds);
  int64_t FrameCount() const { return frameCount_; }

  float TimeScale() const { return timeScale_; }
  void SetTimeScale(float scale) { timeScale_ = scale; }
  int TargetFrameRate() const { return targetFrameRate_; }
  void SetTargetFrameRate(int framesPerSecond) { targetFrameRate_ = framesPerSecond; }

  // Time is counted in whole microseconds, so that ten frames of 0.1 s make one second exactly.
  using Microseconds = int64_t;
  static Microseconds ToMicroseconds(double seconds);
  Microseconds TimeInMicroseconds() const { return time_; }

 private:
  friend class FrameLoop;
  static double Seconds(Microseconds time) { return static_cast<double>(time) / 1000000.0; }

  Microseconds delta_ = 0, unscaledDelta_ = 0, time_ = 0, unscaledTime_ = 0, realTime_ = 0, utc_ = 0;
  int64_t frameCount_ = 0;
  float timeScale_ = 1;
  int targetFrameRate_ = 30;
};

// That of the running frame loop.
FrameTime& GameTime();

}  // namespace engine
