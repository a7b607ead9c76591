/*
 * Builds the ground, plates and words of canvas pages and lays them out on a sheet that adapts to
 * the height of the screen. The constructor works out one scale and one gap. Each heading then
 * adds the gap to a running shift, and At applies that shift to whatever is placed next. A page
 * must therefore add its headings from top to bottom, each before the things that belong under it.
 */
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

CanvasImage& AddPlate(SceneObject& parent, Vector2 size, Vector2 position, const Color& color, float radius) {
  auto& plate = AddRect(parent, "Plate", size, position).Object().AddComponent<CanvasImage>();
  plate.color = color;
  plate.cornerRadius = radius;
  return plate;
}

CanvasText& AddText(SceneObject& parent, const std::string& text, float size, uint32_t color, Vector2 box,
                    Vector2 position) {
  CanvasRect& rect = AddRect(parent, "Text", box, position);
  // Only the width decides: a box of width 0 fills the parent, whatever its height.
  if (box.x == 0) rect.Fill();
  auto& shown = rect.Object().AddComponent<CanvasText>();
  shown.text = text;
  shown.fontSize = size;
  shown.color = Color::FromHex(color);
  // Words lie over buttons and plates, so they must let the pointer through to them.
  shown.takesPointer = false;
  shown.verticalAlign = CanvasText::Vertical::MIDDLE;
  return shown;
}

CanvasSheet::CanvasSheet(float height, int headings, SceneObject& canvas) {
  constexpr float FOOTER = 80;
  // The scale never exceeds 1. With 1200 free, a sheet of 1000 and 4 headings keeps scale 1 and
  // gets a gap of 50. With 500 free the scale is 0.5 and the gap 0. The count divides the gap, so
  // it must not be 0.
  const float free = RectOf(canvas).Size().y - FOOTER, scale = std::min(1.0f, free / height);
  gap_ = (free / scale - height) / static_cast<float>(headings);
  // Starting half a gap back puts half a gap above the first heading and half below the last
  // section: shifts of 25, 75, 125 and 175 out of 200 spare.
  moved_ = -gap_ / 2;

  // The height is divided by the scale so that the scaled sheet covers the free height exactly.
  // The pivot on the upper edge keeps that edge in place while it shrinks.
  CanvasRect& sheet = AddRect(canvas, "Sheet", {1024, free / scale});
  sheet.pivot = {0.5f, 1};
  object_ = &sheet.Object();
  SetAnchor(game::UIAnchor::CenterTop({0, 0}), *object_);
  object_->transform.SetLocalScale(Vector3::One() * scale);
}

CanvasText& CanvasSheet::AddHeading(const std::string& text, float y) {
  // Moves the shift first, so that the heading itself and what follows it share the same one.
  moved_ += gap_;
  CanvasText& heading = AddText(Object(), text, 32, 0xC5B593, {904, 48});
  SetAnchor(At(0, y), heading.Object());
  heading.font = "FOT-ModeMinA Std";
  SceneObject& line = AddRect(Object(), "Line", {904, 2}).Object();
  SetAnchor(At(0, y + 32), line);
  line.AddComponent<CanvasImage>().color = Color::FromHex(0xC5B593, 0.4f);
  return heading;
}

CanvasText& CanvasSheet::AddNote(const std::string& text, float x, float y, float width) const {
  CanvasText& note = AddText(Object(), text, 24, 0xD8CBB0, {width, 40});
  SetAnchor(At(x, y), note.Object());
  note.align = TextAlign::CENTER;
  return note;
}

}  // namespace gallery
