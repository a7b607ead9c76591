/*
 * Picks number styles for skill colours, letter forms and kinds of damage. Colours and letter
 * forms are matched by composing the name of an enum member, so renaming a NumberStyle changes the
 * outcome without a compile error. Kinds of damage go through a fixed table instead.
 */
#include "game/ui/widgets/icons/skill_style.h"

#include <string>

#include "engine/base/text.h"

namespace game {

NumberStyle SkillStyle::ToNumberStyle(SkillColor color) {
  // A flattened colour named Green, in whatever case, finds GREEN84; a colour without a match gets
  // yellow.
  const std::string wanted = std::string(EnumName(SkillColorExtention::Flatten(color))) + "84";
  for (const EnumTable::Member& member : EnumTableOf(NumberStyle{}).Members()) {
    if (EqualsIgnoreCase(member.name, wanted)) return static_cast<NumberStyle>(member.value);
  }
  return NumberStyle::YELLOW84;
}

NumberStyle SkillStyle::WithFontStyle(NumberStyle style, NumberFontStyle fontStyle) {
  if (fontStyle == NumberFontStyle::DEFAULT) return style;
  // YELLOW84 in bold looks for YELLOW84B. If there is no such member, the style comes back
  // unchanged.
  const std::string wanted = std::string(EnumName(style)) + (fontStyle == NumberFontStyle::BOLD ? "B" : "I");
  return EnumNamed<NumberStyle>(wanted).value_or(style);
}

NumberStyle SkillStyle::SkillIdToStyle(std::string_view skillId, NumberFontStyle fontStyle) {
  // An empty id gets yellow without asking the mapper.
  if (skillId.empty()) return WithFontStyle(NumberStyle::YELLOW84, fontStyle);
  return WithFontStyle(ToNumberStyle(SkillAssetMapper::GetSkillColor(skillId)), fontStyle);
}

NumberStyle SkillStyle::ToNumberStyle(HP_ModifierType type) {
  using enum HP_ModifierType;
  switch (type) {
    case STANDARD_ATK:
      return NumberStyle::ORANGE84;
    case DRAGONBLOOD_DMG:
    case SPECIAL_CELL_DMG:
    case HP_ModifierType::SACRIFICE:
    case COUNTER:
      return NumberStyle::STRIPE84;
    case POISON:
      return NumberStyle::RED_PURPLE84;
    case DAMAGE:
      return NumberStyle::PURPLE84;
    case HEAL:
      return NumberStyle::GREEN84;
    case DRAIN:
      return NumberStyle::STRIPE_PB_84;
    case CURSE:
      return NumberStyle::PINK84;
    case FIRE_WALL:
      return NumberStyle::RED_ORANGE84;
    case THUNDERBOLT:
      return NumberStyle::LIGHTYELLOW84;
    case WAVE:
      return NumberStyle::WAVE84;
    case SPIRITUAL_POWER:
      return NumberStyle::SOULBLUE84;
    default:
      // Kinds not listed above share yellow with colours that have no style.
      return NumberStyle::YELLOW84;
  }
}

NumberStyle SkillStyle::ToDamageStyle(NumberStyle style, std::string_view skillId) {
  const SkillType type = CommonDefinition::SkillIdToSkillType(skillId);
  switch (type) {
    case SkillType::COUNTER:
    case SkillType::PENETRATE_PREDATOR:
    case SkillType::PREDATOR:
    case SkillType::COUNTER_DRAIN:
    case SkillType::IMPACT:
      // The style from the table replaces the given one whole, so a bold or italic form passed in
      // is not carried over.
      return ToNumberStyle(ToModifierType(type));
    default:
      return style;
  }
}

}  // namespace game
