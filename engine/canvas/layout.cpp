#include "engine/canvas/layout.h"

#include <algorithm>

#include "engine/canvas/canvas_element.h"

namespace engine {
namespace {

std::vector<SceneObject*> Members(const SceneObject& group) {
  std::vector<SceneObject*> members;
  for (SceneObject* child : group.Children()) {
    if (!child->ActiveSelf() || !child->GetComponent<CanvasRect>()) continue;
    const LayoutElement* element = child->GetComponent<LayoutElement>();
    if (!element || !element->ignoresLayout) members.push_back(child);
  }
  return members;
}

Vector2 SizeInGroup(const SceneObject& member) {
  Vector2 size = member.GetComponent<CanvasRect>()->Size();
  if (const LayoutElement* element = member.GetComponent<LayoutElement>()) {
    if (element->preferredWidth >= 0) size.x = element->preferredWidth;
    if (element->preferredHeight >= 0) size.y = element->preferredHeight;
  }
  return size;
}

void Fit(SceneObject& object) {
  const ContentSizeFitter* fitter = object.GetComponent<ContentSizeFitter>();
  CanvasRect* rect = object.GetComponent<CanvasRect>();
  if (!fitter || !fitter->IsEnabled() || !rect) return;
  Vector2 size = rect->Size(), preferred = size;
  if (const LayoutGroup* group = object.GetComponent<LayoutGroup>())
    preferred = group->PreferredSize();
  else if (const CanvasElement* element = object.GetComponent<CanvasElement>())
    preferred = element->PreferredSize(fitter->fitsWidth ? fitter->mostWidth : size.x);
  if (fitter->fitsWidth) size.x = preferred.x;
  if (fitter->fitsHeight) size.y = preferred.y;
  rect->SetSize(size);
}

}  // namespace

Vector2 LayoutGroup::PreferredSize() const {
  const bool isRow = direction == Direction::ROW;
  float along = 0, across = 0;
  const std::vector<SceneObject*> members = Members(Object());
  for (const SceneObject* member : members) {
    const Vector2 size = SizeInGroup(*member);
    along += isRow ? size.x : size.y;
    across = std::max(across, isRow ? size.y : size.x);
  }
  if (!members.empty()) along += spacing * static_cast<float>(members.size() - 1);
  const Vector2 content = isRow ? Vector2{along, across} : Vector2{across, along};
  return content + Vector2{padding.left + padding.right, padding.top + padding.bottom};
}

void LayoutGroup::Arrange() {
  const CanvasRect* rect = Object().GetComponent<CanvasRect>();
  if (!rect) return;
  const bool isRow = direction == Direction::ROW;
  const Vector2 own = rect->Size(), free = own - PreferredSize();
  const Vector2 inner = own - Vector2{padding.left + padding.right, padding.top + padding.bottom};
  float along = (isRow ? padding.left + free.x * alignmentAlong : padding.top + free.y * alignmentAlong);
  for (SceneObject* member : Members(Object())) {
    CanvasRect& child = *member->GetComponent<CanvasRect>();
    const Vector2 size = SizeInGroup(*member);
    const float across =
        isRow ? padding.top + (inner.y - size.y) * alignment : padding.left + (inner.x - size.x) * alignment;
    const Vector2 corner = isRow ? Vector2{along, across} : Vector2{across, along};  // from the upper left one, down
    child.SetAnchors({0, 1}, {0, 1});
    child.sizeDelta = size;
    const Vector3 place{corner.x + size.x * child.pivot.x, -corner.y - size.y * (1 - child.pivot.y),
                        child.AnchoredPosition().z};
    child.SetAnchoredPosition(place);
    along += (isRow ? size.x : size.y) + spacing;
  }
}

void LayoutGroup::CopyFrom(const LayoutGroup& original, const Copies&) {
  direction = original.direction;
  padding = original.padding;
  spacing = original.spacing;
  alignment = original.alignment;
  alignmentAlong = original.alignmentAlong;
}

void LayoutElement::CopyFrom(const LayoutElement& original, const Copies&) {
  preferredWidth = original.preferredWidth;
  preferredHeight = original.preferredHeight;
  ignoresLayout = original.ignoresLayout;
}

void ContentSizeFitter::CopyFrom(const ContentSizeFitter& original, const Copies&) {
  fitsWidth = original.fitsWidth;
  fitsHeight = original.fitsHeight;
  mostWidth = original.mostWidth;
}

// From the leaves up, as a group's size depends on what it holds.
void RebuildLayout(SceneObject& object) {
  for (SceneObject* child : object.Children())
    if (child->ActiveSelf()) RebuildLayout(*child);
  Fit(object);
  LayoutGroup* group = object.GetComponent<LayoutGroup>();
  if (group && group->IsEnabled()) group->Arrange();
}

}  // namespace engine
