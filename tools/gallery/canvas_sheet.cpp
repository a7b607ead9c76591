#include "tools/gallery/canvas_sheet.h"

#include <algorithm>

#include "engine/canvas/canvas.h"

namespace gallery {

using namespace engine;

namespace {

CanvasText& AddText(SceneObject& parent, const std::string& text, Vector2 size, Vector2 place, float fontSize,
                    uint32_t color) {
  CanvasRect& rect = AddRect(parent, "Text", size);
  rect.SetAnchors({0.5f, 1}, {0.5f, 1});
  rect.SetAnchoredPosition({place.x, -place.y, 0});
  auto& shown = rect.Object().AddComponent<CanvasText>();
  shown.text = text;
  shown.fontSize = fontSize;
  shown.color = Color::FromHex(color);
  shown.takesPointer = false;
  shown.verticalAlign = CanvasText::Vertical::MIDDLE;
  return shown;
}

}  // namespace

CanvasSheet::CanvasSheet(float height, uint32_t ground) {
  Canvas& canvas = AddCanvas(0, "Page");
  CanvasRect& back = AddRect(canvas.Object(), "Ground");
  back.Fill();
  back.Object().AddComponent<CanvasImage>().color = Color::FromHex(ground);
  CanvasRect& sheet = AddRect(canvas.Object(), "Sheet", {1024, height});
  const float scale = std::min(1.0f, RectOf(canvas.Object()).Size().y / (height + 80));  // leaves the footer free
  sheet.SetAnchors({0.5f, 1}, {0.5f, 1});
  sheet.pivot = {0.5f, 1};
  object_ = &sheet.Object();
  object_->transform.SetLocalScale(Vector3::One() * scale);
}

CanvasText& CanvasSheet::AddHeading(const std::string& text, float y) const {
  CanvasText& heading = AddText(Object(), text, {904, 48}, {0, y}, 32, 0xC5B593);
  heading.font = "FOT-ModeMinA Std";
  CanvasRect& line = AddRect(Object(), "Line", {904, 2});
  line.SetAnchors({0.5f, 1}, {0.5f, 1});
  line.SetAnchoredPosition({0, -y - 32, 0});
  line.Object().AddComponent<CanvasImage>().color = Color::FromHex(0xC5B593, 0.4f);
  return heading;
}

CanvasText& CanvasSheet::AddNote(const std::string& text, float x, float y, float width) const {
  CanvasText& note = AddText(Object(), text, {width, 40}, {x, y}, 24, 0xD8CBB0);
  note.align = TextAlign::CENTER;
  return note;
}

}  // namespace gallery
