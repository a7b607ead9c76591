/*
 * Dims the stage's lights by a common factor and brings them back. Initialize collects the lights
 * with their own brightness; SetIntensity multiplies that base, and ChangeLight moves the factor
 * over time through it. The copies made for the marks stay out of the collected list, so dimming
 * passes them by. Everything is kept in one stage state, which Destroy resets.
 */
#include "game/stage/sequence/lights.h"

#include <cmath>

#include "engine/draw/camera.h"
#include "game/base/waiting/tween.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game::LightsManager {
namespace {

// Bits 0 to 6 are set, so the dimmed lights reach layers 0 to 6; the marks need a layer outside
// these to keep their light.
constexpr uint32_t DIMMED_LAYERS = 127;

struct Lights {
  struct Dimmed {
    Handle<Light> light;
    float baseIntensity;
  };
  std::vector<Dimmed> dimmed;
  ObjectRef infinityLights;
  float intensity = 1;
  Routine2Ptr change;
};

}  // namespace

void Initialize(SceneObject* lights, SceneObject* worldScene) {
  SetIntensity(1);  // a wave that ended in the dark must not become the measure of the next
  if (!lights) return;
  Lights& state = StageState<Lights>();
  state.dimmed.clear();
  for (SceneObject* child : lights->Children()) {
    Light* light = child->GetComponent<Light>();
    if (!light) continue;
    light->cullingMask = DIMMED_LAYERS;
    state.dimmed.push_back({light, light->Intensity()});
  }
  // The copies are made once; a later wave renews only the list above.
  if (IsInitialize()) return;
  state.infinityLights = &SceneObject::Create("InfinityLights", worldScene);
  for (const Lights::Dimmed& original : state.dimmed) {
    if (!original.light->Object().ActiveSelf()) continue;
    SceneObject& copy = original.light->Object().Clone(state.infinityLights.Get());
    copy.GetComponent<Light>()->cullingMask = 1u << StageLayer::MARKS;
  }
}

bool IsInitialize() {
  return bool(StageState<Lights>().infinityLights);
}

void Destroy() {
  Lights& state = StageState<Lights>();
  // A running change would go on writing into the state that is cleared below.
  if (state.change) state.change->Stop();
  if (state.infinityLights) state.infinityLights->Destroy();
  state = {};
}

float Intensity() {
  return StageState<Lights>().intensity;
}

void SetIntensity(float value) {
  Lights& state = StageState<Lights>();
  if (state.dimmed.empty()) return;
  state.intensity = value;
  for (const auto& [light, baseIntensity] : state.dimmed) {
    if (light) light->SetIntensity(baseIntensity * value);
  }
}

Routine2Ptr ChangeLight(float dest, float time) {
  Lights& state = StageState<Lights>();
  if (state.change) state.change->Stop();
  if (dest == state.intensity) return Routine2::Empty();
  // Ends on exactly `dest`, so asking for the same value again is caught by the comparison above.
  return state.change = Tween::Create(state.intensity, dest, time, 0, Easing::easeInOutExpo)
                            ->OnUpdate(SetIntensity)
                            ->OnComplete([dest] { SetIntensity(dest); })
                            ->ToRoutine();
}

Routine2Ptr ToDark() {
  return ChangeLight(0.1f, 0.5f);
}

Routine2Ptr Revert() {
  return ChangeLight(1, 0.3f);
}

}  // namespace game::LightsManager
