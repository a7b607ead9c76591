// What the ids and texts of skills say by their wording.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"
#include "game/definitions/app/common_definition.h"

namespace engine {
class JsonNode;
}

namespace game {

namespace SkillUtils {

// The effect class of a code, as "Burn" for "DMG", or several joined by '&'; "NONE" for an unknown code.
std::string_view ResolveEffect(std::string_view effectCode);

// The code that the ids of generated skills of this type begin with; empty for a type that has none.
std::string_view SkillTypeToGroupId(SkillType type);

std::string AliasNameToOriginalName(std::string_view text);  // value methods once had other names

}  // namespace SkillUtils

// The damage that a guarding skill reacts to.
NAMED_ENUM(AntiDamageInterest, None = 0, Atk = 1, Skill = 2, Poison = 4, Drain = 8, Curse = 16, Fire = 32,
           Thunderbolt = 64, Wave = 128, Both = Atk | Skill, SkillPoison = Skill | Poison, AtkDrain = Atk | Drain,
           SkillDrain = Skill | Drain, DragonScale = Poison | Drain | Curse, AtkFire = Atk | Fire,
           SkillFire = Skill | Fire, AtkThunderbolt = Atk | Thunderbolt, SkillThunderbolt = Skill | Thunderbolt,
           AtkWave = Atk | Wave, SkillWave = Skill | Wave, WithoutSkill = 253, Any = 255);

AntiDamageInterest ToAntiDamageInterest(std::string_view method);  // of a value-method text

// Whether a condition text may let a guarding skill work in both sides' turns.
bool IsAllowConvertChildCondition(std::string_view condition, const JsonNode& param);

}  // namespace game
