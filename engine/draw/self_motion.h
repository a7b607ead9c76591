// Motions that need no animator: they begin whenever their object is switched on.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/easing.h"
#include "engine/run/component.h"

namespace engine {

// Of several motions of one property, the last that has begun holds; before that, the first one's beginning.
class SelfMotion : public Component {
 public:
  // Places and angles are added to those with which the object was described, sizes multiply its scale.
  enum class Property : uint8_t { X, Y, Z, SCALE, WIDTH, HEIGHT, TILT, TURN, ROLL, ALPHA };

  struct Motion {
    Property property = Property::ALPHA;
    float from = 0, to = 1;
    float seconds = 1, delay = 0;
    EaseType::Curve curve = EaseType::linear;
    bool returns = false;  // there and back within its time
    bool loops = false;    // by the game's clock, so that equal loops keep step; the delay shifts it
  };

  void Add(const Motion& motion);
  static bool Find(std::string_view name, Property& property);  // its name in lower case
  void Show(double seconds, double clock);                      // as it is that long after its beginning
  void CopyFrom(const SelfMotion& original, const Copies& copies);

 private:
  void OnEnable() override;
  void OnUpdate() override;

  std::vector<Motion> motions_;
  Vector3 position_, angles_, scale_;
  double began_ = 0;
};

}  // namespace engine
