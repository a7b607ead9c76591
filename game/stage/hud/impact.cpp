/*
 * Turns a blow's share of a bar into a damped swing of the world object and, for a heavy blow, a
 * short stop of game time. The swing is a component that StrikeStage adds or restarts and that
 * removes itself; the stop is a stage routine.
 */
#include "game/stage/hud/impact.h"

#include <algorithm>
#include <cmath>

#include "engine/run/component.h"
#include "engine/run/time.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/sequence/world_scene.h"

namespace game {
namespace {

constexpr float NOTICED = 0.1f, HEAVY = 0.25f;  // shares of a bar
constexpr int FRAMES_OF_STANDSTILL = 4;
constexpr float FARTHEST_JOLT = 0.9f, JOLT_TIME = 0.5f, SWINGS = 3;

class Jolt : public Component {
 public:
  void Begin(float way) {
    // A jolt under way yields only to one at least as strong as what is left of it.
    if (std::abs(way) < std::abs(way_ * Rest())) return;
    way_ = way;
    time_ = 0;
  }

 private:
  float Rest() const { return std::max(1 - time_ / JOLT_TIME, 0.0f); }

  void OnUpdate() override {
    constexpr float TURN = 6.2831855f;
    time_ += GameTime().DeltaTime();
    const float away = way_ * Rest() * Rest() * std::cos(TURN * SWINGS * time_ / JOLT_TIME);
    GetTransform().SetLocalPosition({away, 0, -away});
    if (Rest() == 0) RemoveFromObject();
  }

  // Starting at JOLT_TIME makes Rest() 0, so a new component accepts its first jolt.
  float way_ = 0, time_ = JOLT_TIME;
};

// However it ends, time goes on.
struct Standstill {
  Standstill() { GameTime().SetTimeScale(0); }
  ~Standstill() { GameTime().SetTimeScale(1); }
  Standstill(const Standstill&) = delete;
  Standstill& operator=(const Standstill&) = delete;
};

Steps StandStill() {
  const Standstill still;
  for (int frame = 0; frame < FRAMES_OF_STANDSTILL; ++frame) co_yield NEXT_FRAME;
}

}  // namespace

void StrikeStage(float share, bool isUpwards) {
  SceneObject* world = WorldScene::World();
  if (!world || share < NOTICED) return;
  // Full reach from a share of 0.6 on; 0.3 gives 0.9 * 0.3 / 0.6 = 0.45.
  const float way = FARTHEST_JOLT * std::min(share, 0.6f) / 0.6f;
  world->GetOrAddComponent<Jolt>().Begin(isUpwards ? way : -way);
  // While time stands, no second stop starts: the first to end would set the scale back to 1 under
  // the other.
  if (share > HEAVY && GameTime().TimeScale() != 0) StartStageRoutine(StandStill());
}

}  // namespace game
