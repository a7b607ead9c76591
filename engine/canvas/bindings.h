// Nodes whose look follows the parameters of the animator above them, and the lines that describe them.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/moves.h"
#include "engine/draw/renderers.h"

namespace engine {

class Animator;

// "isLock on", "isLock off", "Tribe = 2", "Tribe != 2", "HP < 0.25", "HP > 0"; "Hit set" asks only for a change.
struct ParameterTest {
  enum class Kind : uint8_t { EQUAL, UNEQUAL, LESS, GREATER, SET };
  std::string parameter;
  Kind kind = Kind::SET;
  float value = 0;

  static std::vector<ParameterTest> ReadAll(LineWords& words);  // joined by "and"
  static bool AllHold(const std::vector<ParameterTest>& tests, const Animator& animator);
};

// Served by the nearest animator above its object. That finds it whenever it is enabled.
class Binding : public Component {
 public:
  // Active exactly while these hold; without any, it is left alone.
  std::vector<ParameterTest> when;
  float fadeSeconds = 0;

  // The number of a parameter picks from a list; one outside it picks the first.
  struct Choice {
    std::string parameter;
    std::vector<Color> colors;
    std::vector<std::shared_ptr<const SpriteImage>> sprites;
    std::vector<std::string> texts;
  };
  std::vector<Choice> choices;

  bool Follow(const Animator& animator, float seconds);  // true while it fades
  void CopyFrom(const Binding& original, const Copies& copies);

 private:
  void Show(const Choice& choice, int number) const;
  float shown_ = 0;
};

// Takes a line of a template that tells how a node follows its animator or is lettered. False for other lines;
// errors raise std::invalid_argument.
bool ReadLookLine(SceneObject& node, std::span<const std::string> line,
                  const std::function<std::shared_ptr<const SpriteImage>(const std::string&)>& findSprite);

}  // namespace engine
