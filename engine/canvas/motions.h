// What an animator's values do to the nodes of its template: fade, move, grow, turn or fill them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/easing.h"
#include "engine/canvas/animator.h"
#include "engine/canvas/canvas_rect.h"

namespace engine {

// On the animator's object. The first motion of a node's property also gives the value with which it begins.
class Motions : public Component, public AnimatorReceiver {
 public:
  enum class Property : uint8_t { ALPHA, X, Y, SCALE, TURN, FILL };  // X and Y: from where the node stands

  struct Motion {
    std::string value;  // of the animator
    Handle<CanvasRect> node;
    Property property = Property::ALPHA;
    float from = 0, to = 1;
    EaseType::Curve curve = EaseType::linear;
    bool returns = false;  // there and back
  };

  void Add(Motion motion);
  static bool Find(std::string_view name, Property& property);  // "alpha", "x", "y", "scale", "turn", "fill"

  void OnAnimatorEvent(const std::string&) override {}
  void OnAnimatorValue(std::string_view name, float share) override;
  void CopyFrom(const Motions& original, const Copies& copies);

 private:
  struct Moved {
    Motion motion;
    Vector3 home;  // where the node stands by itself
  };
  void OnCreate() override;
  static void Apply(const Moved& moved, float share);
  std::vector<Moved> moved_;
};

}  // namespace engine
