// Cards that raise the skills of others when they are spent on them.
#pragma once

#include "game/base/names.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct ISkillDef;

NAMED_ENUM(ExtentionTarget, UNKNOWN = 0, SKILL = 1, COMBO = 2);

// What the skill of such a card raises.
struct ExtentionInfo {
  bool IsAvarable = false;
  game::Tribe Tribe = game::Tribe::UNKNOWN;  // of the cards whose skills it raises
  float Value = 0;                           // what it adds to the chance that a skill rises; 1 is certain
  ExtentionTarget Target = ExtentionTarget::UNKNOWN;
};

namespace SkillExtendUtils {
ExtentionInfo GetExtentionInfo(const ISkillDef& definition);
}

}  // namespace game
