// Which icon, colour, caption and effect show a skill, as the running battle has it. Without a battle every skill has
// its plain look.
#pragma once

#include <string>
#include <string_view>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/services/assets/skill_assets.h"

namespace game {

class GameBoardCellView;

namespace SkillPresentation {
SkillColor ToSkillColor(const ISkillDef& skill);
std::string GetSkillStatusIconId(const ISkillDef& skill, std::string_view statusIconUqId);
std::string ToStatusIconAssetId(const ISkillDef& skill, std::string_view statusIconUqId);  // a skill id
std::string GetBoardEffectId(const Skill& skill);
std::string GetBoardEffectId(std::string_view skillId);

// These only start what they show.
Routine2Ptr AppearParticle(const ISkillDef& skill, GameBoardCellView& cell);
void EndAppearParticles();  // when the camera leaves the figure: they would stay behind
Routine2Ptr ShowTrapEffectText(SkillDefPtr skill);

Routine2Ptr ShowCellEffectDisplay(std::string_view captionId);
}  // namespace SkillPresentation

// Of ids and captions with variants, as "DAY#NIGHT". Where there are too few, the first.
std::string VariantOf(std::string_view variants, int index);

}  // namespace game
