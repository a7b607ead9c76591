// Heals, chakras that heal by the damage taken, and reversals.
#pragma once

#include <optional>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/timers.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"
#include "game/stage/shows/counters.h"

namespace game {

enum class HealType { None = 0, Single = 1, LifetimeClock = 2, Aura = 3 };

namespace HealPresentation {
// One group of an action's heals. The first, of order 0, takes along an attack that was converted into a heal.
Routine2Ptr HealTask(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor, HealType type,
                     int order, const SkillList& heals);
Routine2Ptr ConvertHealOnly(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr SoulUserHeal(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                         SkillDisplayList displays);
// Between showing and flying: enhancements, counted cells, turning. Then the latch opens.
Routine2Ptr HealDisplayTask(const SkillDisplayList& displays, const TurnedHeal& turned, TimeKeeper timeKeeper = {});
}  // namespace HealPresentation

namespace ChakraPresentation {
Routine2Ptr AtkChakra(const SkillList& skills, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                      RoutingVisitor& rVisitor);
Routine2Ptr SkillDmgChakra(SkillTarget target, const SkillList& skills, ModelVisitor& mVisitor,
                           PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
Routine2Ptr ThunderboltChakra(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
Routine2Ptr FireWallChakra(SkillTarget target, const SkillList& skills, ModelVisitor& mVisitor,
                           PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
Routine2Ptr CurseChakra(ModelVisitor& mVisitor, PresentationVisitor& pVisitor, RoutingVisitor& rVisitor);
Routine2Ptr WaitAtkChakraTask(PresentationVisitor& pVisitor);
}  // namespace ChakraPresentation

namespace ReversalPresentation {
Routine2Ptr ShowExclamationMark(std::optional<Location> location);  // loads it, too
Routine2Ptr ShowReversalBoardEffectIfNeed(const TurnStateMachine& stm, const Skill& skill,
                                          std::optional<Location> location);
Routine2Ptr ShowReversalBoardEffect(const SkillPtr& skill, std::optional<Location> location);
Routine2Ptr ReversalEnergy(ModelVisitor& mVisitor, RoutingVisitor& rVisitor, PresentationVisitor& pVisitor);
}  // namespace ReversalPresentation

}  // namespace game
