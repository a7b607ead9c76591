// The ground of a canvas page.
#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/canvas_element.h"

namespace gallery {

// 1024 units wide and so many high; a screen that is not as high shows it smaller. Things are placed on its object,
// with distances from its upper edge.
class CanvasSheet {
 public:
  explicit CanvasSheet(float height, uint32_t ground = 0x2E2823);
  engine::SceneObject& Object() const { return *object_; }
  engine::CanvasText& AddHeading(const std::string& text, float y) const;  // with a line below
  engine::CanvasText& AddNote(const std::string& text, float x, float y, float width = 400) const;

 private:
  engine::SceneObject* object_;
};

}  // namespace gallery
