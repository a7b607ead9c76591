// The pictures of the companion's choice: one stage after another on one canvas.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/screens/first_steps/tribe_test_model.h"

namespace game {

class Portrait;  // of a companion

class TribeTestView : public Component {
 public:
  struct Taps {
    std::function<void()> detail, retry, ok;
  };
  void Initialize(Taps taps);

  Task<> ShowOpening();                              // until it has been read, or tapped away
  Task<bool> Ask(TribeTestModel& model);             // all questions; false: the player has skipped the rest
  Task<> ShowResult(const TribeTestResult& result);  // likewise
  void ShowChoice(int index, std::optional<int> recommended);

  int SelectedIndex() const;     // of the results; the page on which the choice rests
  void SetReady(bool isReady);   // whether it may be made
  void SetTouchable(bool isOn);  // while something lies above

 private:
  enum Stage { OPENING, QUIZ, ANSWER, CHOICE };
  void GoTo(Stage stage);
  Task<> TapOr(const char* path, float seconds);
  Task<> Reveal(const Portrait& portrait, int resultId);
  void MarkRecommended();
  void OnSelected(int index);

  std::optional<int> recommended_;
  int heard_ = -1;  // whose voice was heard last
};

}  // namespace game
