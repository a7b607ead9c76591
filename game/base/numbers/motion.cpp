/*
 * Measures turns as seen from above and finds points on a curve with one control point.
 */
#include "game/base/numbers/motion.h"

#include <cmath>

namespace game::MathUtils {

float AngleVec2(const Vector3& a, const Vector3& b) {
  auto flatDirection = [](const Vector3& v) {
    Vector2 flat{v.x, v.z};
    float length = Length(flat);
    return length > 0.00001f ? flat / length : Vector2();
  };
  Vector2 from = flatDirection(a), to = flatDirection(b);
  // atan2 keeps the sign and the full half turn: from x towards z gives 90, the other way -90.
  double angle = std::atan2(static_cast<double>(CrossProduct(from, to)), static_cast<double>(Dot(from, to)));
  return static_cast<float>(angle) * 57.29578f;
}

Vector2 Bezier2(float t, Vector2 anchor1, Vector2 control, Vector2 anchor2) {
  float rest = 1 - t;
  // At t = 0.5 the weights are 0.25, 0.5 and 0.25.
  return anchor1 * (rest * rest) + control * (2 * t * rest) + anchor2 * (t * t);
}

}  // namespace game::MathUtils
