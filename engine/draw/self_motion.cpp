/*
 * Moves, scales, turns and fades an object by a list of timed motions. Add collects them and
 * remembers the object's resting pose, OnEnable restarts the clock, and each update has Show
 * compute all values afresh from the time alone. Nothing accumulates from frame to frame, so Show
 * can jump to any moment.
 */
#include "engine/draw/self_motion.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/camera.h"
#include "engine/run/time.h"

namespace engine {

bool SelfMotion::Find(std::string_view name, Property& property) {
  // The order must match the Property enum, as the index is cast to it. For an unknown name,
  // property is left outside the enum, so use it only after true.
  constexpr std::string_view NAMES[] = {"x", "y", "z", "scale", "width", "height", "tilt", "turn", "roll", "alpha"};
  const auto found = std::ranges::find(NAMES, name);
  property = static_cast<Property>(found - std::begin(NAMES));
  return found != std::end(NAMES);
}

void SelfMotion::Add(const Motion& motion) {
  const Transform& home = GetTransform();
  // Only the first motion records the pose; later the object may already have been moved.
  if (motions_.empty()) position_ = home.LocalPosition(), angles_ = home.LocalEuler(), scale_ = home.LocalScale();
  if (motion.property == Property::ALPHA) Object().GetOrAddComponent<TintGroup>();
  motions_.push_back(motion);
}

void SelfMotion::OnEnable() {
  began_ = GameTime().Time();
  OnUpdate();
}

void SelfMotion::OnUpdate() {
  Show(GameTime().Time() - began_, GameTime().Time());
}

void SelfMotion::Show(double seconds, double clock) {
  float values[] = {0, 0, 0, 1, 1, 1, 0, 0, 0, 1};
  unsigned moved = 0;
  for (const Motion& motion : motions_) {
    const auto index = static_cast<unsigned>(motion.property);
    // The first motion of a property holds its start value even before its delay; later ones wait
    // their turn.
    if ((moved >> index & 1) && seconds < motion.delay) continue;
    moved |= 1 << index;
    const double rounds = ((motion.loops ? clock : seconds) - motion.delay) / std::max(motion.seconds, 0.001f);
    auto share = static_cast<float>(motion.loops ? rounds - std::floor(rounds) : std::clamp(rounds, 0.0, 1.0));
    // Shares 0.25, 0.5 and 0.75 become 0.5, 1 and 0.5.
    if (motion.returns) share = 1 - std::abs(share * 2 - 1);
    values[index] = motion.curve(motion.from, motion.to, share);
  }
  // Tests three neighbouring bits, so a group nobody moves is left untouched.
  const auto moves = [&](Property first) { return (moved >> static_cast<unsigned>(first) & 7) != 0; };
  const auto [x, y, z, scale, width, height, tilt, turn, roll, alpha] = values;
  Transform& place = GetTransform();
  if (moves(Property::X)) place.SetLocalPosition(position_ + Vector3{x, y, z});
  if (moves(Property::SCALE)) place.SetLocalScale(Scale(scale_, Vector3{width, height, width} * scale));
  if (moves(Property::TILT)) place.SetLocalEuler(angles_ + Vector3{tilt, turn, roll});
  if (auto* group = moves(Property::ALPHA) ? Object().GetComponent<TintGroup>() : nullptr) group->color.a = alpha;
}

void SelfMotion::CopyFrom(const SelfMotion& original, const Copies&) {
  motions_ = original.motions_;
  position_ = original.position_, angles_ = original.angles_, scale_ = original.scale_;
}

}  // namespace engine
