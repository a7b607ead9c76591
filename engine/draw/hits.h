// Areas that pointers can hit, and the questions which of them lies under a ray or a point. Nothing here moves or
// collides. Inactive objects and disabled areas are never hit.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/draw/camera.h"

namespace engine {

class Collider : public Component {
 public:
  Collider();
  ~Collider() override;
  // The distance along the ray; none when it misses.
  virtual std::optional<float> Meet(const Ray& ray) const = 0;
};

class BoxCollider : public Collider {
 public:
  Vector3 center, size = Vector3::One();
  std::optional<float> Meet(const Ray& ray) const override;
  void CopyFrom(const BoxCollider& original, const Copies& copies);
};

// Four corners in one plane, in order around it, hit from both sides.
class QuadCollider : public Collider {
 public:
  std::array<Vector3, 4> corners{Vector3{-0.5f, -0.5f, 0}, {0.5f, -0.5f, 0}, {0.5f, 0.5f, 0}, {-0.5f, 0.5f, 0}};
  std::optional<float> Meet(const Ray& ray) const override;
  void CopyFrom(const QuadCollider& original, const Copies& copies);
};

struct RayHit {
  SceneObject* object = nullptr;
  Collider* collider = nullptr;
  float distance = 0;
  Vector3 point;
};

// Nearest first; equally near ones in the order in which they were made.
std::vector<RayHit> CastRay(const Ray& ray, uint32_t layerMask = 0xFFFFFFFF, float furthest = 1e9f);

}  // namespace engine
