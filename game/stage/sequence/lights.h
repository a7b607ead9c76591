// Dims the stage while a character acts. What lies on the layer of the marks keeps its light.
#pragma once

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"

namespace game::LightsManager {

void Initialize(SceneObject* lights, SceneObject* worldScene);
bool IsInitialize();
void Destroy();

float Intensity();  // 1: as the stage's settings say
void SetIntensity(float value);
// Stops the change before it when it is called, not when it is played: call these lazily.
Routine2Ptr ChangeLight(float dest, float time);
Routine2Ptr ToDark();
Routine2Ptr Revert();

}  // namespace game::LightsManager
