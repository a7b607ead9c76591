// Numbers that become another kind, the smoke that covers the change, and an attack that goes through all guards.
#pragma once

#include <memory>

#include "engine/display/display_object.h"
#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {

class ATKDisplay;
class PresentationVisitor;
enum class HP_ModifierType : int;
enum class PoolId;

// Over the middle of a number, which it follows.
SceneObject& PutOnNumber(SceneObject& effect, DisplayObject& digits);
void ShowSmoke(PoolId pool, DisplayObject& digits);  // none when the pool has none

namespace ConvertPresentation {
Routine2Ptr Convert(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);  // of the action's attack display
Routine2Ptr WaitConvertTask(PresentationVisitor& pVisitor);
void ConvertSmokeEffect(DisplayObject& digits, HP_ModifierType type);
Routine2Ptr GetEnhanceExpressions(const ModelVisitor& mVisitor, const std::shared_ptr<ATKDisplay>& atkDisp);
}  // namespace ConvertPresentation

// Drifts aside from a heal that becomes poison, or poison that becomes a heal.
class UndeadExchangeSmoke : public Component {
 public:
  static Routine2Ptr Create(std::shared_ptr<DisplayObject> digits);  // does not wait for it to fade
  static void AntiHeal_Skill_Smoke(DisplayObject& digits);

  float Direction = 1;
  float Speed = 0.1f;  // the share of its way that it covers in a frame

 private:
  void OnUpdate() override;
};

// A haze lies over each side that a living skill keeps undead.
namespace UndeadEffect {
Routine2Ptr Refresh(const GameMaster& game);
}  // namespace UndeadEffect

// One at a time: a ripple around the attack's number, which becomes a shock wave.
namespace PenetrateEffect {
Routine2Ptr Create(std::shared_ptr<DisplayObject> digits, bool toEnemy);
Routine2Ptr ChangeToShockWave();
void Destroy();
}  // namespace PenetrateEffect

}  // namespace game
