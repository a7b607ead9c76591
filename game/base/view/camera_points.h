// Between the world and the screen, whose y counts from the top edge here.
#pragma once

#include "engine/draw/camera.h"
#include "game/base/names.h"

namespace game::EngineUtils {

// Without a camera the main one's view; the zero point when there is none either.
Vector2 WorldToScreen(const Vector3& world, const Camera* camera = nullptr);
// As deep in front of the camera as that is away from the world's origin. Needs a camera, its own or the main one.
Vector3 ScreenToWorld(Vector2 screen, const Camera* camera = nullptr);

}  // namespace game::EngineUtils
