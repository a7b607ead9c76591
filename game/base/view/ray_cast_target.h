// The invisible sheet over a canvas element that catches its touches.
#pragma once

#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

engine::CanvasImage& AttachRayCastTarget(engine::SceneObject& parent);
// Tells such a sheet from pictures that are part of the content.
bool IsRayCastTarget(const engine::CanvasElement& graphic);

}  // namespace game
