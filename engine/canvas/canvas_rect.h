// Where an element of a canvas lies: a rectangle fastened to its parent's. y grows upwards, also on the screen.
#pragma once

#include <array>
#include <optional>

#include "engine/draw/rectangle.h"
#include "engine/run/component.h"

namespace engine {

class Camera;

class CanvasRect : public Component {
 public:
  // Shares of the parent's size, from its lower left corner. Where both are equal the size is `sizeDelta` alone; else
  // the rectangle grows with its parent.
  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
  Vector2 pivot{0.5f, 0.5f};  // the point of the rectangle that stands where the object is, and about which it turns
  Vector2 sizeDelta{100, 100};

  // From the anchors to the pivot. Whoever moves the object's transform instead changes this, too.
  Vector3 AnchoredPosition() const;
  void SetAnchoredPosition(const Vector3& position);
  void SetAnchors(Vector2 min, Vector2 max) { anchorMin = min, anchorMax = max; }
  // Fastened to all four sides of the parent, that far inside.
  void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);

  Vector2 Size() const;
  void SetSize(Vector2 size);  // with these anchors
  // In its own coordinates; x and y are the lower left corner.
  Rectangle Area() const;
  // Lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> WorldCorners();
  // Pixels from the screen's upper left corner.
  Rectangle ScreenArea(const Camera& camera);
  // A point of the screen, in pixels from its lower left corner, in the rectangle's own coordinates; nothing where the
  // camera does not see the rectangle's plane.
  std::optional<Vector2> ToLocal(const Camera& camera, Vector2 screen);
  bool Contains(const Camera& camera, Vector2 screen);

  // Moves the transform to where the anchors want it, its parents' first. Canvases do so for everything they draw.
  void Place();
  void PlaceAlone();

  void CopyFrom(const CanvasRect& original, const Copies& copies);

 private:
  CanvasRect* ParentRect() const;
  Vector3 AnchorPoint() const;  // in the parent's coordinates
  bool WasMoved() const;        // the transform was, by someone else
  void MoveTo(const Vector3& place);

  Vector3 position_;
  Vector3 placed_;         // where the transform was put last
  bool isPlaced_ = false;  // not yet: the transform's own place counts
};

// The rectangle of an object, which becomes an element of a canvas if it was none.
CanvasRect& RectOf(SceneObject& object);
// A new child with a rectangle.
CanvasRect& AddRect(SceneObject& parent, std::string name, Vector2 size = {100, 100}, Vector2 position = {});

}  // namespace engine
