/*
 * Keeps a list of all living colliders, which enter it in their constructor and leave it in their
 * destructor, and asks each of them where a ray meets it. CastRay leaves out what is inactive or
 * on an unwanted layer, gathers the distances and sorts them. Distances are counted in lengths of
 * the ray's direction.
 */
#include "engine/draw/hits.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Never destroyed: objects that live as long as the program still sign off here.
auto& colliders = *new std::vector<Collider*>;

bool IsHittable(const Component& component, uint32_t layerMask) {
  return component.IsActiveAndEnabled() && (layerMask >> (component.Object().layer & 31) & 1);
}

}  // namespace

Collider::Collider() {
  colliders.push_back(this);
}
Collider::~Collider() {
  std::erase(colliders, this);
}

void BoxCollider::CopyFrom(const BoxCollider& original, const Copies&) {
  center = original.center;
  size = original.size;
}

std::optional<float> BoxCollider::Meet(const Ray& ray) const {
  // In the box's own space distances along the ray stay what they are, since its direction is not made unit length.
  Vector3 origin = GetTransform().ToLocal(ray.origin),
          direction = GetTransform().ToLocal(ray.origin + ray.direction) - origin;
  // The ray is in the box from its last entry to its first exit over the three axes: 2 to 4 on x
  // and 3 to 5 on y give a hit at 3. Starting at 0 drops boxes behind; a ray that begins inside
  // hits at 0.
  float enters = 0, leaves = 1e30f;
  for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
    float low = center.*axis - size.*axis / 2, high = center.*axis + size.*axis / 2;
    // Parallel to these two sides: it is between them all the way or never, and dividing would
    // fail.
    if (std::abs(direction.*axis) < 1e-9f) {
      if (origin.*axis < low || origin.*axis > high) return std::nullopt;
      continue;
    }
    float a = (low - origin.*axis) / (direction.*axis), b = (high - origin.*axis) / (direction.*axis);
    enters = std::max(enters, std::min(a, b));
    leaves = std::min(leaves, std::max(a, b));
  }
  if (enters > leaves) return std::nullopt;
  return enters;
}

void QuadCollider::CopyFrom(const QuadCollider& original, const Copies&) {
  corners = original.corners;
}

std::optional<float> QuadCollider::Meet(const Ray& ray) const {
  Vector3 world[4];
  for (size_t i = 0; i < 4; ++i) world[i] = GetTransform().ToWorld(corners[i]);
  // The halves are the corners 0, 1, 2 and 0, 2, 3. u and v are the shares along two sides; the
  // point is inside while neither is negative and their sum is at most 1.
  for (int half : {1, 2}) {
    Vector3 a = world[half] - world[0], b = world[half + 1] - world[0];
    Vector3 across = Cross(ray.direction, b);
    float area = Dot(a, across);
    if (std::abs(area) < 1e-9f) continue;
    Vector3 from = ray.origin - world[0], turned = Cross(from, a);
    float u = Dot(from, across) / area, v = Dot(ray.direction, turned) / area, distance = Dot(b, turned) / area;
    if (u >= 0 && v >= 0 && u + v <= 1 && distance >= 0) return distance;
  }
  return std::nullopt;
}

std::vector<RayHit> CastRay(const Ray& ray, uint32_t layerMask, float furthest) {
  std::vector<RayHit> hits;
  for (Collider* collider : colliders) {
    if (!IsHittable(*collider, layerMask)) continue;
    auto distance = collider->Meet(ray);
    if (distance && *distance <= furthest)
      hits.push_back({&collider->Object(), collider, *distance, ray.origin + ray.direction * *distance});
  }
  // Stable, so that equally near hits keep the order of the list.
  std::stable_sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
  return hits;
}

}  // namespace engine
