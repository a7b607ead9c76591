#include "engine/canvas/motions.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"

namespace engine {

bool Motions::Find(std::string_view name, Property& property) {
  constexpr std::string_view NAMES[] = {"alpha", "x", "y", "scale", "turn", "fill"};
  const auto found = std::ranges::find(NAMES, name);
  property = static_cast<Property>(found - std::begin(NAMES));
  return found != std::end(NAMES);
}

void Motions::Add(Motion motion) {
  const Vector3 home = motion.node->AnchoredPosition();
  moved_.push_back({std::move(motion), home});
}

void Motions::OnCreate() {
  for (std::size_t i = 0; i < moved_.size(); ++i) {
    const auto isSame = [&](const Moved& other) {
      return other.motion.node == moved_[i].motion.node && other.motion.property == moved_[i].motion.property;
    };
    if (std::find_if(moved_.begin(), moved_.end(), isSame) == moved_.begin() + static_cast<std::ptrdiff_t>(i))
      Apply(moved_[i], 0);
  }
}

void Motions::OnAnimatorValue(std::string_view name, float share) {
  for (const Moved& moved : moved_)
    if (moved.motion.value == name) Apply(moved, share);
}

void Motions::Apply(const Moved& moved, float share) {
  const Motion& motion = moved.motion;
  if (!motion.node) return;
  if (motion.returns) share = share < 0.5f ? share * 2 : 2 - share * 2;
  const float value = motion.curve(motion.from, motion.to, share);
  CanvasRect& node = *motion.node;
  Vector3 position = node.AnchoredPosition();
  switch (motion.property) {
    case Property::ALPHA:
      node.Object().GetOrAddComponent<CanvasGroup>().alpha = value;
      break;
    case Property::X:
      position.x = moved.home.x + value;
      node.SetAnchoredPosition(position);
      break;
    case Property::Y:
      position.y = moved.home.y + value;
      node.SetAnchoredPosition(position);
      break;
    case Property::SCALE:
      node.GetTransform().SetLocalScale(Vector3::One() * value);
      break;
    case Property::TURN:
      node.GetTransform().SetLocalEuler({0, 0, value});
      break;
    case Property::FILL:
      if (auto* image = node.Object().GetComponent<CanvasImage>()) image->fillAmount = value;
  }
}

void Motions::CopyFrom(const Motions& original, const Copies& copies) {
  moved_ = original.moved_;
  for (Moved& moved : moved_) moved.motion.node = copies(moved.motion.node);
}

}  // namespace engine
