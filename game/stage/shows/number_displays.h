// Makes the floating numbers of skills: from which value they start, where they stand and to which bar they fly.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/draw/rectangle.h"
#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/battle/steps/burning_cell.h"
#include "game/definitions/battles/sides.h"

namespace game {

class ATKDisplay;
class HPBarView;
class ISkillDisplay;
class SkillDisplay;
enum class AntiDamageInterest : int;
enum class ATKDisplayType;

using SkillDisplayPtr = std::shared_ptr<ISkillDisplay>;
using SkillDisplayList = std::vector<SkillDisplayPtr>;

enum class SkillDisplayType {
  DMG_COUNT_SELF,
  DMG_COUNT_ENEMY,
  DMG_COUNT_BOTH,
  DMG_FLIP,
  HEAL_COUNT_SELF,
  HEAL_COUNT_ENEMY,
  HEAL_COUNT_BOTH,
  HEAL_FLIP,
  PROTECTION_PIECE,
  DRAIN,
  NO_VALUE,
  SINGLE,
  BACKSTAGE,
  BACKSTAGE_DRAIN,
  BACKSTAGE_DAMAGEFIELD_COUNT,
  BACKSTAGE_NO_VALUE,
  COUNTER_ATK,
  COUNTER_SKILLDMG,
  COUNTER_HEAL,
  COUNTER_CURSE_TO_ENEMY,
  COUNTER_THUNDERBOLT,
  COUNTER_DRAIN,
  COUNTER_WAVE,
  COUNTER_FIREWALL_TO_SELF,
  COUNTER_FIREWALL_TO_ENEMY,
  COUNTER_POISON,
  SOULUSER,
  DAMAGEFIELD_COUNT,
  NO_SKILL,
  UNKNOWN,
};
SkillDisplayType ToSkillDisplayType(const Skill& skill);
SkillDisplayType ToSkillDisplayType(AntiDamageInterest interest, bool isTurnOwner);  // of a counter

// The damage that a counter answers, where that is only a part of what the registry holds.
struct SpecifyDamageObject {
  int Damage = 0;
  bool WithExtra = false;  // the fixed part of the counter is shown with this one
};

// All are made at the call, in the order of their skills. Without the HUDs none is made: null, or an empty list.
namespace SkillDisplayPresentation {
void Destroy();  // every display of a skill or an attack that this battle has made

SkillDisplayPtr CreateSkillDisplay(SkillDisplayType type, const Skill& skill, ModelVisitor& mVisitor,
                                   DmgType dmgType = {}, bool forceDisplayATK = false,
                                   std::optional<SpecifyDamageObject> specified = {});
SkillDisplayList CreateSkillDisplays(const SkillList& skills, ModelVisitor& mVisitor, bool forceDisplayATK = false);
SkillDisplayList CreateSkillDisplays(SkillDisplayType type, const SkillList& skills, ModelVisitor& mVisitor);
// At their pieces in the acting side's hand. One without a piece is left out, or else stays where it was made.
SkillDisplayList CreateAuraDisplays(SkillDisplayType type, const SkillList& auras, ModelVisitor& mVisitor,
                                    bool needsPiece);
SkillDisplayList CreateAuraAndSkillDisplays(const SkillList& skills, ModelVisitor& mVisitor);  // the auras last
SkillDisplayPtr CreateTrapDisplay(const Skill& trap, ModelVisitor& mVisitor);
std::shared_ptr<ATKDisplay> CreateATKDisplay(const Decimal& baseAtk, ATKDisplayType type, bool isPlayersTurn,
                                             std::optional<Rectangle> range = std::nullopt);
SkillDisplayList CreateFireWallDisplay(const std::vector<BurningCell>& cells, ModelVisitor& mVisitor);
SkillDisplayList CreateThunderboltDisplay(ModelVisitor& mVisitor);

SkillTarget GetDest(const Skill& skill, Region turnRegion);
HPBarView* ResolveDest(SkillTarget target, bool isPlayersTurn);

void LayoutThenAddToDisplayList(const std::shared_ptr<SkillDisplay>& display, SceneObject& handPiece, bool isPlayersUI);

// --- for all of a list at once
SkillDisplayList WithValue(SkillDisplayList displays);
Routine2Ptr ShowAll(const SkillDisplayList& displays);
Routine2Ptr EnhanceAll(const SkillDisplayList& displays);
Routine2Ptr CountOnBoard(const SkillDisplayList& displays);  // empty unless one of them counts cells
Routine2Ptr GoToHPBar(const SkillDisplayList& displays, int turnCount, bool yAxisOnly = false);
}  // namespace SkillDisplayPresentation

}  // namespace game
