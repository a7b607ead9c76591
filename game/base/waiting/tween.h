// Values that move from a start to an end over a time.
//
//   Tween::Create(0, 1, 0.4f, 0, Easing::easeOutQuad)->OnUpdate([=](float alpha) { SetAlpha(alpha); })->ToRoutine();
//
// Tweens follow game time and go on across scene changes. Once per frame, before the routines, all that play are
// stepped in the order in which they began; one that begins meanwhile waits for the next frame.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/easing.h"
#include "engine/run/vector.h"
#include "game/base/names.h"

namespace game {

class Routine2;
class Tween;
using TweenPtr = std::shared_ptr<Tween>;

class Tween : public std::enable_shared_from_this<Tween> {
 public:
  static TweenPtr Create(float from = 0, float to = 1, float time = 0.4f, float delay = 0,
                         Easing easing = Easing::linear);
  static TweenPtr Create(const Vector3& from, const Vector3& to, float time = 0.4f, float delay = 0,
                         Easing easing = Easing::linear);
  // A mark for Routine::SerialTween: what follows it begins that much earlier.
  static TweenPtr TimeSlide(float time);

  // Set the update callback, of the tween's form, before the tween is first stepped.
  TweenPtr OnUpdate(std::function<void(float)> callback);
  TweenPtr OnUpdate(std::function<void(const Vector3&)> callback);
  TweenPtr OnStart(std::function<void()> callback);
  TweenPtr OnComplete(std::function<void()> callback);

  void Play();  // goes on from where it stood; when complete, it completes once more
  void Stop();  // without a callback
  void Pause() { Stop(); }
  bool IsPlaying() const { return isPlaying_; }

  // Plays it at the first step and ends when it no longer plays; stopping the routine stops the tween.
  std::shared_ptr<Routine2> ToRoutine();

  static void GlobalPause();
  static void GlobalResume();

  float time = 0;   // seconds from the start to the end
  float delay = 0;  // seconds before the start
  bool IsTimeSlide() const { return isTimeSlide_; }

 private:
  class Engine;

  void Report(float progress);
  bool Step(float seconds);  // whether it is finished

  bool isPlaying_ = false;
  bool isTimeSlide_ = false;
  float played_ = 0;  // since the start
  float total_ = 0;   // with the delay
  EaseType::Curve curve_ = nullptr;
  Vector3 from_, change_;  // a plain value uses x
  std::function<void()> onStart_, onComplete_;
  std::function<void(float)> onUpdate_;
  std::function<void(const Vector3&)> onUpdateVector_;
};

}  // namespace game
