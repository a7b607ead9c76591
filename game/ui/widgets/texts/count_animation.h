// A label of fixed words and counting numbers. One blend takes all its numbers from their start to their end.
//
// In a template, below its text: "component RichTextCountAnimation HP {int*} / {int}". "{int}" and "{float}" are
// numbers, the star marks the default one, and a leading "~" leaves a segment out at first. The animator drives it with
// "value alpha".
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

class RichTextCountAnimation : public Component, public AnimatorReceiver {
 public:
  enum class DATATYPE { TEXT, INT, FLOAT };
  struct DATA {
    bool skip = false;
    DATATYPE type = DATATYPE::INT;
    std::string text;
    double valFrom = 0, valTo = 0;
  };

  std::vector<DATA> datas;
  float alpha = 0;
  int defaultIndex = 0;
  std::function<void()> OnFinish;  // the text was built with the blend at 1

  DATA& Segment(int index);  // one that the template lacks is added as a number
  CanvasText& Target() const { return Object().GetOrAddComponent<CanvasText>(); }

  double GetCurrent(int index);
  double Current() { return GetCurrent(defaultIndex); }
  double& ValFrom() { return Segment(defaultIndex).valFrom; }
  double& ValTo() { return Segment(defaultIndex).valTo; }

  // Only this one shows by itself; after the others, refresh or move the blend.
  void SetValue(double value);
  void SetBoth(int index, double value) { Segment(index).valFrom = Segment(index).valTo = value; }
  void SetFrom(int index, double value) { Segment(index).valFrom = value; }
  void SetTo(int index, double value) { Segment(index).valTo = value; }
  void AddTo(int index, double value) { Segment(index).valTo += value; }
  void SetSkip(int index, bool isSkip) { Segment(index).skip = isSkip; }
  void SetString(std::string_view value) { Target().text = value; }  // until the next rebuild

  void ResetAlpha() { alpha = 0; }
  void Refresh() { prevAlpha_ = -1; }  // rebuilds before the next picture
  void UpdateText();                   // now

  void Describe(const std::vector<std::string>& words);
  void OnAnimatorEvent(const std::string&) override {}
  void OnAnimatorValue(std::string_view name, float value) override;
  void CopyFrom(const RichTextCountAnimation& original, const Copies& copies);

 private:
  void OnLateUpdate() override;
  float prevAlpha_ = -1;
};

// Append to a text; once that has grown to its size, nothing is allocated.
namespace Extentions {
void ToCharsNonAlloc(long long value, std::string& output, int digits = -1, char space = '0');
void ToCharsNonAlloc(double value, std::string& output, int digits = 7);  // the fraction never rounds up to a whole
}  // namespace Extentions

}  // namespace game
