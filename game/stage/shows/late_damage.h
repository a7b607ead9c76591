// The damage that follows an attack: waves, thunderbolts, poison and fire. And the barrier that bursts into them.
#pragma once

#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

class PresentationVisitor;
class WedgeRegistry;
enum class BurstType;

namespace BarrierPresentation {
struct Burst {
  Routine2Ptr StandBy = Routine2::Empty(), StandByStop = Routine2::Empty(), Release = Routine2::Empty();
  bool IsRequired = false;
};
Routine2Ptr ShowBarrier(const ModelVisitor& mVisitor);
Burst BurstBarrier(const ModelVisitor& mVisitor, BurstType type);  // only clock bombs burst it
Routine2Ptr WaitBurst(const ModelVisitor& mVisitor, bool isClockBombTraverse);
Routine2Ptr RemoveSpentStatusIcons(const ModelVisitor& mVisitor);  // of each side whose bar shows no barrier any more
}  // namespace BarrierPresentation

namespace WavePresentation {
Routine2Ptr CreateWaveDamageTask(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);
}

namespace WedgePresentation {
// Takes what the registry has queued. Nothing after it waits for it.
Routine2Ptr Presentation(WedgeRegistry& wedgeRegistry, Region turnRegion, PresentationVisitor& pVisitor);
Routine2Ptr WaitPresentation(PresentationVisitor& pVisitor);
Routine2Ptr RemoveWedge(Location location);
Routine2Ptr RecoveryPresentation(const WedgeRegistry& wedgeRegistry);
void OnCameraZoom();
void OnCameraRevert();
void ClearWedgeDisplay();
Routine2Ptr ThunderboltPresentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
}  // namespace WedgePresentation

// Outside the walk of clock bombs all goes to the collector's poison lanes.
namespace PoisonPresentation {
Routine2Ptr RegisterPoisonTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor,
                               const SkillList& skills);
void RegisterPoisonAuraTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& auras);
void RegisterDeadlyPoisonTask(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, const SkillList& poison);
void RegisterPoisonCounterTask(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);
void DeadlyPoisonLvUpImmediately(const Skill& skill, int level);
void DeadlyPoisonLvUpImmediately(const Skill& skill,
                                 const ModelVisitor& mVisitor);  // one above the times it has struck
}  // namespace PoisonPresentation

// On the mark of a poison that grows, through five looks.
class DeadlyPoison : public Component {
 public:
  ObjectRef Location;  // its cell

  int Level() const { return level_; }
  Routine2Ptr LvUp();  // empty while one runs
  void LvUpImmediately(int newLevel);

 private:
  void OnCreate() override { ResetByLevel(); }
  void OnDisable() override { LvUpImmediately(1); }  // back in its pool
  void ResetByLevel();

  int level_ = 1;
  std::weak_ptr<Routine2> lvUp_;
};

namespace FireWallPresentation {
Routine2Ptr Presentation(const GameBoardModel& board, bool resume);  // the flames, as the board has them at the call
Routine2Ptr FireWall_ToEnemy(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);
Routine2Ptr FireWall_ToSelf(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);
void ClearAll();
}  // namespace FireWallPresentation

}  // namespace game
