// Plain elements of a canvas, built in code: each stands in the middle of its parent, and its settings are its own
// members and those of its rectangle.
#pragma once

#include <string>

#include "engine/canvas/input_field.h"
#include "game/base/names.h"

namespace game::CanvasProvider {

Canvas& Initialize(std::string name = "Canvas");  // above everything else
void DestroyCanvasObject();                       // every canvas that is shown

CanvasImage& AddImage(SceneObject& parent, std::string name = "Image");
CanvasImage& AddPanel(SceneObject& parent, std::string name = "Panel");  // fills the parent, half transparent
CanvasText& AddText(SceneObject& parent, std::string name = "Text");
Button& AddButton(SceneObject& parent, std::string name = "Button");  // its label is the child "Text"
InputField& AddInputField(SceneObject& parent, std::string name = "InputField");

}  // namespace game::CanvasProvider
