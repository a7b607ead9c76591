// Rows and columns of a canvas, and rectangles that fit their content. Everything is laid out again before each frame
// is drawn, so nothing has to be marked.
#pragma once

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/shapes.h"

namespace engine {

// Puts the active children one after the other. It moves them; sizes change only where a child names one.
class LayoutGroup : public Component {
 public:
  enum class Direction : uint8_t { ROW, COLUMN };
  Direction direction = Direction::COLUMN;
  Borders padding;
  float spacing = 0;
  std::optional<float> lineSpacing;  // set: children that find no room begin another line, at this distance
  float alignment = 0;       // of the children across the direction: 0 left or top, 0.5 the middle, 1 right or bottom
  float alignmentAlong = 0;  // where the children stand in a group that is longer than they are

  Vector2 PreferredSize() const { return PreferredSize(Lines()); }
  void Arrange();
  void CopyFrom(const LayoutGroup& original, const Copies& copies);

 private:
  struct Line {
    std::vector<std::pair<SceneObject*, Vector2>> members;  // with their sizes
    float length = 0, depth = 0;
  };
  std::vector<Line> Lines() const;
  Vector2 PreferredSize(const std::vector<Line>& lines) const;
};

// What its object wants in a group.
class LayoutElement : public Component {
 public:
  float preferredWidth = -1, preferredHeight = -1;  // negative: the object's own size
  bool ignoresLayout = false;
  void CopyFrom(const LayoutElement& original, const Copies& copies);
};

// Gives its object the size of its text, picture or group.
class ContentSizeFitter : public Component {
 public:
  bool fitsWidth = false, fitsHeight = true;
  float mostWidth = 1e6f;
  void CopyFrom(const ContentSizeFitter& original, const Copies& copies);
};

// Lays out everything on and below the object at once. False when there is nothing to lay out.
bool RebuildLayout(SceneObject& object);

}  // namespace engine
