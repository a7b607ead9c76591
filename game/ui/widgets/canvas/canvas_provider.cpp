/*
 * Builds plain canvas elements in layers: a rectangle below the parent, then an image, a text or a
 * control on the same object. Buttons and input fields share one base, a control with an image as
 * its face, and get their texts as children. The references returned let the caller change what is
 * preset here.
 */
#include "game/ui/widgets/canvas/canvas_provider.h"

#include <utility>

namespace game::CanvasProvider {
namespace {

constexpr Vector2 PLAIN_SIZE{160, 30};
constexpr float OVERLAY_DEPTH = 100;

template <class Kind>
Kind& AddPlainControl(SceneObject& parent, std::string name) {
  SceneObject& object = AddRect(parent, std::move(name), PLAIN_SIZE).Object();
  auto& face = object.AddComponent<CanvasImage>();
  auto& control = object.AddComponent<Kind>();
  control.face = &face;
  return control;
}

// Both texts of a field get the same inset, so what is typed appears where the placeholder stood.
CanvasText& AddFieldText(SceneObject& field, std::string name) {
  CanvasText& text = AddText(field, std::move(name));
  RectOf(text.Object()).Fill(10, 6, 10, 7);
  return text;
}

}  // namespace

Canvas& Initialize(std::string name) {
  return AddCanvas(OVERLAY_DEPTH, std::move(name));
}

// Canvases are found through the cameras that see them.
void DestroyCanvasObject() {
  for (const Camera* camera : Camera::All())
    for (Canvas* canvas : CanvasesSeenBy(*camera)) canvas->Object().Destroy();
}

CanvasImage& AddImage(SceneObject& parent, std::string name) {
  return AddRect(parent, std::move(name)).Object().AddComponent<CanvasImage>();
}

CanvasImage& AddPanel(SceneObject& parent, std::string name) {
  CanvasImage& panel = AddImage(parent, std::move(name));
  RectOf(panel.Object()).Fill();
  panel.color.a = 0.5f;
  return panel;
}

CanvasText& AddText(SceneObject& parent, std::string name) {
  auto& text = AddRect(parent, std::move(name), PLAIN_SIZE).Object().AddComponent<CanvasText>();
  text.color = {0, 0, 0, 1};
  text.fontSize = 14;
  return text;
}

Button& AddButton(SceneObject& parent, std::string name) {
  auto& button = AddPlainControl<Button>(parent, std::move(name));
  CanvasText& label = AddText(button.Object());
  // Replaces the plain size that AddText gave, so the label follows the button when that is
  // resized.
  RectOf(label.Object()).Fill();
  label.text = "Button";
  label.align = TextAlign::CENTER;
  label.verticalAlign = CanvasText::Vertical::MIDDLE;
  return button;
}

InputField& AddInputField(SceneObject& parent, std::string name) {
  auto& field = AddPlainControl<InputField>(parent, std::move(name));
  field.placeholder = &AddFieldText(field.Object(), "Placeholder");
  // AddText makes opaque black; half of that sets the hint apart from real input.
  field.placeholder->color.a = 0.5f;
  field.label = &AddFieldText(field.Object(), "Text");
  // Typed text is shown as it is, without reading markup in it.
  field.label->isRich = false;
  return field;
}

}  // namespace game::CanvasProvider
