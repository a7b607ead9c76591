#include "tools/gallery/canvas_sheet.h"

#include <algorithm>

#include "engine/canvas/canvas.h"

namespace gallery {

using namespace engine;
using game::UIUtils::SetAnchor;

SceneObject& AddGround(uint32_t color) {
  SceneObject& canvas = AddCanvas(0, "Page").Object();
  CanvasRect& ground = AddRect(canvas, "Ground");
  ground.Fill();
  ground.Object().AddComponent<CanvasImage>().color = Color::FromHex(color);
  return canvas;
}

CanvasSheet::CanvasSheet(float height, int headings, SceneObject& canvas) {
  constexpr float FOOTER = 80;
  const float free = RectOf(canvas).Size().y - FOOTER, scale = std::min(1.0f, free / height);
  gap_ = (free / scale - height) / static_cast<float>(headings);
  moved_ = -gap_ / 2;

  CanvasRect& sheet = AddRect(canvas, "Sheet", {1024, free / scale});
  sheet.pivot = {0.5f, 1};
  object_ = &sheet.Object();
  SetAnchor(game::UIAnchor::CenterTop({0, 0}), *object_);
  object_->transform.SetLocalScale(Vector3::One() * scale);
}

CanvasText& CanvasSheet::AddText(const std::string& text, Vector2 size, const game::UIAnchor& place, float fontSize,
                                 uint32_t color) const {
  SceneObject& object = AddRect(Object(), "Text", size).Object();
  SetAnchor(place, object);
  auto& shown = object.AddComponent<CanvasText>();
  shown.text = text;
  shown.fontSize = fontSize;
  shown.color = Color::FromHex(color);
  shown.takesPointer = false;
  shown.verticalAlign = CanvasText::Vertical::MIDDLE;
  return shown;
}

CanvasText& CanvasSheet::AddHeading(const std::string& text, float y) {
  moved_ += gap_;
  CanvasText& heading = AddText(text, {904, 48}, At(0, y), 32, 0xC5B593);
  heading.font = "FOT-ModeMinA Std";
  SceneObject& line = AddRect(Object(), "Line", {904, 2}).Object();
  SetAnchor(At(0, y + 32), line);
  line.AddComponent<CanvasImage>().color = Color::FromHex(0xC5B593, 0.4f);
  return heading;
}

CanvasText& CanvasSheet::AddNote(const std::string& text, float x, float y, float width) const {
  CanvasText& note = AddText(text, {width, 40}, At(x, y), 24, 0xD8CBB0);
  note.align = TextAlign::CENTER;
  return note;
}

}  // namespace gallery
