// Small movements of the nodes of a canvas and of things in the world, as descriptions word them:
//
//   scale 0.5 1 of Face/Light during 0.1 0.4 easeOutBack returns
//
// What can move: alpha, x, y, z (from where the node stands), scale, width, height (scale along one axis), turn (about
// z), spin (about y), fill, and tint, which goes from one colour to another.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/easing.h"
#include "engine/draw/color.h"
#include "engine/run/component.h"

namespace engine {

// The words of one line, taken one by one. What is missing or wrong raises std::invalid_argument.
class LineWords {
 public:
  explicit LineWords(std::span<const std::string> words) : words_(words) {}
  bool IsEmpty() const { return words_.empty(); }
  const std::string& Word();
  float Number();
  Color ReadColor();
  bool Take(std::string_view word);  // if it is the next one
  void End() const;                  // nothing may be left

 private:
  std::span<const std::string> words_;
};

struct NodeMove {
  enum class Property : uint8_t { ALPHA, X, Y, Z, SCALE, WIDTH, HEIGHT, TURN, SPIN, FILL, TINT };

  Property property = Property::ALPHA;
  float from = 0, to = 1;
  Color fromColor, toColor;
  std::string path;          // from the object that moves it; empty: that itself
  float begin = 0, end = 0;  // seconds
  EaseType::Curve curve = EaseType::linear;
  bool returns = false;  // there and back

  static NodeMove ReadChange(LineWords& words);  // the property, from and to
  void ReadOptions(LineWords& words);            // the rest of the line

  void Show(SceneObject& node, float share) const;
  void ShowAt(SceneObject& mover, float seconds) const;  // nothing before its beginning
};

void SetOpacity(SceneObject& node, float alpha);      // with everything below it
void SetTint(SceneObject& node, const Color& color);  // of its own picture or text

}  // namespace engine
