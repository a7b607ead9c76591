// What answers a damage: counters, heal traps, traps that spring, and counters bound to a piece.
#pragma once

#include <optional>

#include "game/base/waiting/routine2.h"
#include "game/battle/damage/undead_service.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/stage/shows/number_displays.h"

namespace game {

class PresentationVisitor;

struct CounterRoutines {
  Routine2Ptr Traps = Routine2::Empty();     // they show themselves; without those that went to a lane of the collector
  Routine2Ptr Counters = Routine2::Empty();  // the numbers, likewise
};

namespace CounterPresentation {
// For damage that has no counter step of its own: finds the skills that answered it.
CounterRoutines IndependentPresentation(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                                        AntiDamageInterest interest, DmgType triggeredDamage,
                                        std::optional<SpecifyDamageObject> specifyDamage = {});
CounterRoutines CounterTask(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                            const SkillList& invokedSkills, AntiDamageInterest sequenceInterest,
                            Region counterSkillRegion, DmgType triggeredDamage,
                            std::optional<SpecifyDamageObject> specifyDamage = {}, bool isIndependent = false,
                            bool isInvokingTwice = false);
void PieceCounterTask(PresentationVisitor& pVisitor, ModelVisitor& mVisitor,
                      const SkillPtr& skill);  // plays when a shot reaches it
Routine2Ptr TrapTask(PresentationVisitor& pVisitor, ModelVisitor& mVisitor, const SkillPtr& skill,
                     AntiDamageInterest interest);
Routine2Ptr InvokeTrap(const SkillPtr& trap, ModelVisitor& mVisitor);
}  // namespace CounterPresentation

// What becomes of a heal of one kind: undead and anti-heal turn it into damage, which may vanish or be countered.
struct TurnedHeal {
  static TurnedHeal Of(const ModelVisitor& mVisitor, DmgType heal);

  bool IsTurned() const { return IsPoison(Undead.Status) || IsSkillDamage(Undead.Status); }
  // All three are empty for a heal that stays one; the last also where it does not vanish.
  CounterRoutines Counters(RoutingVisitor& rVisitor, ModelVisitor& mVisitor, PresentationVisitor& pVisitor,
                           std::optional<SpecifyDamageObject> specifyDamage = {}) const;
  Routine2Ptr Turn(const SkillDisplayList& displays) const;
  Routine2Ptr Vanish(const SkillDisplayList& displays) const;

  UndeadInfo Undead;
  DmgType Kind{};  // after the turning
  bool Vanishes = false;
  SkillList VanishingSkills;
};

}  // namespace game
