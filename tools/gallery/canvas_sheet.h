// The ground of a canvas page, and what is drawn on it.
#pragma once

#include <cstdint>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "game/ui/widgets/canvas/canvas_layout.h"

namespace gallery {

// A canvas in one colour.
engine::SceneObject& AddGround(uint32_t color = 0x2E2823);

engine::CanvasImage& AddPlate(engine::SceneObject& parent, engine::Vector2 size, engine::Vector2 position,
                              const engine::Color& color, float radius);
// Without a box the words fill the parent.
engine::CanvasText& AddText(engine::SceneObject& parent, const std::string& text, float size, uint32_t color,
                            engine::Vector2 box = {}, engine::Vector2 position = {});

// 1024 units wide and so many high, with so many headings. A screen that is not as high shows it smaller; on a higher
// one its sections move apart.
class CanvasSheet {
 public:
  CanvasSheet(float height, int headings, engine::SceneObject& canvas = AddGround());
  engine::SceneObject& Object() const { return *object_; }

  // Where things stand on the object: from its middle, and from its upper edge as if nothing had moved. They move with
  // the last heading.
  game::UIAnchor At(float x, float y) const { return game::UIAnchor::CenterTop({x, -y - moved_}); }
  engine::CanvasText& AddHeading(const std::string& text, float y);  // with a line below
  engine::CanvasText& AddNote(const std::string& text, float x, float y, float width = 400) const;

 private:
  engine::SceneObject* object_;
  float gap_ = 0, moved_ = 0;
};

}  // namespace gallery
