/*
 * Sizes and places the children of rows and columns. RebuildLayout goes through the active objects
 * from the leaves up; at each one, Fit first sets the size from the content, then Arrange divides
 * that size among the members. Both rest on Lines, which sorts the members into one line or, with
 * a lineSpacing, into several.
 */
#include "engine/canvas/layout.h"

#include <algorithm>

#include "engine/canvas/canvas_element.h"
#include "engine/run/find_component.h"

namespace engine {
namespace {

bool IsMember(const SceneObject& child) {
  if (!child.ActiveSelf() || !FindComponent<CanvasRect>(child)) return false;
  const LayoutElement* element = FindComponent<LayoutElement>(child);
  return !element || !element->ignoresLayout;
}

// Only for members, as the rectangle is used unchecked. A negative preferred size means none is
// set, while 0 is a real size.
Vector2 SizeInGroup(const SceneObject& member) {
  Vector2 size = FindComponent<CanvasRect>(member)->Size();
  if (const LayoutElement* element = FindComponent<LayoutElement>(member)) {
    if (element->preferredWidth >= 0) size.x = element->preferredWidth;
    if (element->preferredHeight >= 0) size.y = element->preferredHeight;
  }
  return size;
}

// In a row that is too long, texts that fit and know what to do in less room get less.
void GiveWay(const SceneObject& row, float excess) {
  for (SceneObject* child : row.Children()) {
    const CanvasText* text = IsMember(*child) ? FindComponent<CanvasText>(*child) : nullptr;
    if (excess <= 0 || !text || !(text->squeezes || text->shortens) || !FindComponent<ContentSizeFitter>(*child))
      continue;
    CanvasRect& rect = *FindComponent<CanvasRect>(*child);
    const Vector2 size = rect.Size();
    rect.SetSize({std::max(size.x - excess, 0.0f), size.y});
    excess -= size.x;
  }
}

bool Fit(SceneObject& object) {
  const ContentSizeFitter* fitter = FindComponent<ContentSizeFitter>(object);
  CanvasRect* rect = FindComponent<CanvasRect>(object);
  if (!fitter || !fitter->IsEnabled() || !rect) return false;
  Vector2 size = rect->Size(), preferred = size;
  if (const LayoutGroup* group = FindComponent<LayoutGroup>(object)) {
    preferred = group->PreferredSize();
    if (fitter->fitsWidth && preferred.x > fitter->mostWidth && group->direction == LayoutGroup::Direction::ROW) {
      GiveWay(object, preferred.x - fitter->mostWidth);
      // Measured again, as the texts are narrower now. Without texts that can give way, the row
      // stays wider than mostWidth.
      preferred = group->PreferredSize();
    }
  } else if (const CanvasElement* element = FindComponent<CanvasElement>(object)) {
    // The width offered decides where a text breaks, and so its height: the bound if the width may
    // change, otherwise the present width.
    preferred = element->PreferredSize(fitter->fitsWidth ? fitter->mostWidth : size.x);
  }
  if (fitter->fitsWidth) size.x = preferred.x;
  if (fitter->fitsHeight) size.y = preferred.y;
  rect->SetSize(size);
  return true;
}

}  // namespace

// Expects a rectangle on its own object; Fit and Arrange check for it before. The result holds at
// least one line, even without members.
std::vector<LayoutGroup::Line> LayoutGroup::Lines() const {
  const bool isRow = direction == Direction::ROW;
  const Vector2 own = FindComponent<CanvasRect>(Object())->Size();
  const float room = isRow ? own.x - padding.left - padding.right : own.y - padding.top - padding.bottom;
  std::vector<Line> lines(1);
  for (SceneObject* child : Object().Children()) {
    if (!IsMember(*child)) continue;
    const Vector2 size = SizeInGroup(*child);
    const float length = isRow ? size.x : size.y, depth = isRow ? size.y : size.x;
    // With room for 100 and a spacing of 10, three members of 40 make 90 for the first two; the
    // third would make 140 and starts a new line. A line without members takes whatever comes, so
    // a member that is too long does not leave an empty line behind.
    if (lineSpacing && !lines.back().members.empty() && lines.back().length + spacing + length > room)
      lines.emplace_back();
    Line& line = lines.back();
    line.length += (line.members.empty() ? 0 : spacing) + length;
    line.depth = std::max(line.depth, depth);
    line.members.emplace_back(child, size);
  }
  return lines;
}

Vector2 LayoutGroup::PreferredSize(const std::vector<Line>& lines) const {
  // Starts with the gaps between the lines. Two lines of depth 20 with a lineSpacing of 5 come to
  // 45 across, and the longest line gives the size along.
  float along = 0, across = lineSpacing.value_or(0) * static_cast<float>(lines.size() - 1);
  for (const Line& line : lines) {
    along = std::max(along, line.length);
    across += line.depth;
  }
  const Vector2 content = direction == Direction::ROW ? Vector2{along, across} : Vector2{across, along};
  return content + Vector2{padding.left + padding.right, padding.top + padding.bottom};
}

void LayoutGroup::Arrange() {
  const CanvasRect* rect = FindComponent<CanvasRect>(Object());
  if (!rect) return;
  const bool isRow = direction == Direction::ROW;
  const std::vector<Line> lines = Lines();
  // Negative where the content is larger than the group; an alignment of 0.5 then lets it stand
  // out equally on both sides.
  const Vector2 free = rect->Size() - PreferredSize(lines);
  float lineTop = isRow ? padding.top : padding.left;
  for (const Line& line : lines) {
    // What the group has left across its direction belongs to its lines, of which there is one unless it wraps.
    const float depth = line.depth + (lineSpacing ? 0 : isRow ? free.y : free.x);
    float along = isRow ? padding.left + free.x * alignmentAlong : padding.top + free.y * alignmentAlong;
    for (const auto& [member, size] : line.members) {
      CanvasRect& child = *FindComponent<CanvasRect>(*member);
      // In a row 100 high without padding, a single member 20 high has 80 left over; an alignment
      // of 0.5 puts it 40 from the top.
      const float across = lineTop + (depth - (isRow ? size.y : size.x)) * alignment;
      const Vector2 corner = isRow ? Vector2{along, across} : Vector2{across, along};  // from the upper left one, down
      // With both anchors on one point, sizeDelta is the size itself.
      child.SetAnchors({0, 1}, {0, 1});
      child.sizeDelta = size;
      // The place is that of the pivot, with y pointing up. A corner at 10, 20 and a size of 100
      // by 40 with the pivot in the middle give 60, -40.
      const Vector3 place{corner.x + size.x * child.pivot.x, -corner.y - size.y * (1 - child.pivot.y),
                          child.AnchoredPosition().z};
      child.SetAnchoredPosition(place);
      along += (isRow ? size.x : size.y) + spacing;
    }
    lineTop += line.depth + lineSpacing.value_or(0);
  }
}

void LayoutGroup::CopyFrom(const LayoutGroup& original, const Copies&) {
  direction = original.direction;
  padding = original.padding;
  spacing = original.spacing;
  lineSpacing = original.lineSpacing;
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
bool RebuildLayout(SceneObject& object) {
  bool isLaidOut = false;
  for (SceneObject* child : object.Children())
    if (child->ActiveSelf() && RebuildLayout(*child)) isLaidOut = true;
  // Has to follow the children, whose sizes it adds up, and precede Arrange, which shares out the
  // size set here.
  if (Fit(object)) isLaidOut = true;
  LayoutGroup* group = FindComponent<LayoutGroup>(object);
  if (!group || !group->IsEnabled()) return isLaidOut;
  group->Arrange();
  return true;
}

}  // namespace engine
