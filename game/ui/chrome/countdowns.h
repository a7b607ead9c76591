// Whole seconds that count down in a ring of six segments. A callback may destroy its countdown.
#pragma once

#include "engine/run/component.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapText;

enum class CountDownType { NORMAL = 1, YELLOW = 2 };

// Tells its first number too, and goes on showing 0.
class CountDownViewSwf : public AppDisplayObjectContainer {
 public:
  // Without a clip it takes that of LinkageSWF::PVP_READY.
  CountDownViewSwf(CountDownType type, std::function<void()> timeout, std::function<void(int)> counted,
                   std::shared_ptr<MovieClip> asset = nullptr);

  int Count() const { return count_; }
  void StartCountDown(int seconds, float tickSeconds = 1);
  void StopCountDown() { timer_.Stop(); }
  void RemoveCount();
  void Destroy() override;

 private:
  void SetCountDown(int count);

  std::function<void()> timeout_;
  std::function<void(int)> counted_;
  std::shared_ptr<BitmapText> number_;
  int count_ = 0;
  TimmingSync timer_;
};

// On a template with the text "Count" and the images "Progresses_0" to "Progresses_5". Tells each number after the
// first.
class CountDownView : public Component {
 public:
  void Initialize(std::function<void()> timeout, std::function<void(int)> counted);
  void StartCountDown(int seconds);
  void StopCountDown() { timer_.Stop(); }

 private:
  void Show(int count);
  void OnUpdate() override;

  std::function<void()> timeout_;
  std::function<void(int)> counted_;
  int count_ = 0;
  float shownFor_ = 0;
  TimmingSync timer_;  // also runs while another alert hides this one
};

}  // namespace game
