/*
 * Reads from the BuiltParam of an EXTENTION skill whose skills it raises, by how much and in which
 * slot; another type gives the default result with IsAvarable false.
 */
#include "game/definitions/skills/skill_extension.h"

#include <cmath>

#include "engine/base/text.h"
#include "game/definitions/cards/card_json.h"
#include "game/definitions/skills/skill_def.h"

namespace game {

ExtentionInfo SkillExtendUtils::GetExtentionInfo(const ISkillDef& definition) {
  if (definition.Type != SkillType::EXTENTION) return {};
  const JsonNode &param = definition.BuiltParam["param"], &var = definition.BuiltParam["var"];
  // per is a percentage, rounded below to whole percents: 12.4 gives 0.12.
  const float share = JsonNodeUtils::ToValue(param["per"], 0.0f) * 0.01f;
  ExtentionInfo info{.IsAvarable = true};
  info.Value = static_cast<float>(std::nearbyint(static_cast<double>(share) * 100) / 100);
  // Without a target_tribe the skill serves ALL, but without var the tribe stays UNKNOWN.
  if (var != nullptr)
    info.Tribe = var.Has("target_tribe") ? JsonNodeUtils::ToValue(var["target_tribe"], Tribe::UNKNOWN) : Tribe::ALL;
  info.Target = Contains(definition.Id, "SLU_S") ? ExtentionTarget::SKILL : ExtentionTarget::COMBO;
  return info;
}

}  // namespace game
