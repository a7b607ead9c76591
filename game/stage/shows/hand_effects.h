// What skills do to the cards in a hand and to their attack: buffs, breaks, charges and curses.
#pragma once

#include <string>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"

namespace game {

class BuffRegistry;
class ChargedValueRegistry;
class PresentationVisitor;
struct DamagePresentationVO;

namespace BuffPresentation {
Routine2Ptr GetBuffPresentation(const RoutingVisitor& visitor, ModelVisitor& mVisitor, bool includeClockBombBuff);
Routine2Ptr BackStageBuffEffect(const SkillList& buffSkills, Region playersRegion, PlayerType pType,
                                const BuffRegistry& buff, bool includeClockBombBuff);
Routine2Ptr ClockBombBuffEffect(const SkillPtr& skill, ModelVisitor& mVisitor);
}  // namespace BuffPresentation

namespace BrakePresentation {
void Initialize(const ModelVisitor& mVisitor);  // notes which protections are broken now
bool IsProtectionBraking(const DamagePresentationVO& dmgVo);
// Breaks whose ice melts in this action do not count before that has been seen.
void RegisterDeiced(const SkillList& brakes, const SkillLocationRegistry& locations);
void ClearDeiced();
bool HasDeIcedNow(const Skill& skill);
}  // namespace BrakePresentation

// A break that undoes what weakens the placed card: its attack counts up again.
namespace InspirationPresentation {
void RegisterBrake(const ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
bool HasPresentation(PresentationVisitor& pVisitor);
Routine2Ptr Presentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr WaitPresentation(PresentationVisitor& pVisitor);
}  // namespace InspirationPresentation

// In the player's hand only.
namespace ChargePresentation {
void Initialize(const ChargedValueRegistry& chargedValueRegistry);
void ClearChargeEffect();
bool HasChargeView();
Routine2Ptr AddChargeEffect(const BattleCardList& entry);
Routine2Ptr RemoveChargeEffect(const std::string& skillUqId);
Routine2Ptr FlashAll(int turnCount, bool isPlayersTurn);
void ShowValue(const std::string& skillUqId, bool isKeep);
void ClearValue();
}  // namespace ChargePresentation

namespace CursePresentation {
Routine2Ptr CurseEffect(const RoutingVisitor& visitor, ModelVisitor& mVisitor);
Routine2Ptr CurseDamage(const RoutingVisitor& visitor, ModelVisitor& mVisitor, Routine2Ptr curseCounterTask);
Routine2Ptr ShiftCurseEffect(ModelVisitor& mVisitor);
Routine2Ptr RemoveCurse(const ModelVisitor& mVisitor);  // of the placed card
}  // namespace CursePresentation

}  // namespace game
