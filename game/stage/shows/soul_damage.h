// What souls and spiritual power deal. Their numbers are made early, and fly with those of their kind of damage.
#pragma once

#include "engine/display/display_object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/stage/shows/number_displays.h"

namespace game {

class PresentationVisitor;
enum class HP_ModifierType : int;

namespace SoulPresentation {
void PrepareSoulUserDamage(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr Presentation(ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr WaitSpiritualPowerToDamageShowing(PresentationVisitor& pVisitor);
Routine2Ptr WaitSoulTask(PresentationVisitor& pVisitor);

// For SKILL_DMG, THUNDERBOLT, POISON and HEAL: first build the routine that shows them, then take them over.
Routine2Ptr ShowSoulUserDamagePresentation(PresentationVisitor& pVisitor, DmgType damageType);
SkillDisplayList TakeSkillDisplays(PresentationVisitor& pVisitor, DmgType damageType);

void AddPowerTask(Routine2Ptr flight);  // of a mark to the counter; whoever registers it plays it
void SmokeEffect(DisplayObject& digits, HP_ModifierType type);
void ClearView();
}  // namespace SoulPresentation

}  // namespace game
