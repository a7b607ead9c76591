// Which looks of numbers go with the colours of skills and the kinds of damage.
#pragma once

#include <string_view>

#include "game/battle/skills/anti_damage_interest.h"
#include "game/services/assets/skill_assets.h"
#include "game/ui/widgets/numbers/number_style.h"

namespace game::SkillStyle {

enum class NumberFontStyle { DEFAULT, BOLD, ITALIC };

// Where a colour or a letter form has no style of its own, the nearest plain one.
NumberStyle ToNumberStyle(SkillColor color);
NumberStyle WithFontStyle(NumberStyle style, NumberFontStyle fontStyle);
NumberStyle SkillIdToStyle(std::string_view skillId, NumberFontStyle fontStyle = NumberFontStyle::DEFAULT);

NumberStyle ToNumberStyle(HP_ModifierType type);
// Some kinds of skills are shown by the damage that they deal; others keep the style.
NumberStyle ToDamageStyle(NumberStyle style, std::string_view skillId);

}  // namespace game::SkillStyle
