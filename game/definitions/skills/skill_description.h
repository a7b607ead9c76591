// What players read about a skill: its description with the values filled in.
#pragma once

#include <string>
#include <string_view>

#include "game/definitions/skills/skill_badges.h"

namespace game {

struct SkillDescriptionInfo {
  std::string CardBadgeId;  // the card whose badge the skill carries; empty for none
  const ISkillDef* SkillDef = nullptr;
  bool IsTwinSecond = false;  // the second half of a twin

  static SkillDescriptionInfo Create(const ISkillDef& def, const SkillBadgeRegistry& badges, bool isTwinSecond = false);
};

// Values that a badge changed are coloured, and so are the names of a twin's halves, with tags that text fields render.
class SkillDescription {
 public:
  explicit SkillDescription(const SkillBadgeRegistry& badges) : badges_(badges) {}

  std::string GenerateCompText(const SkillDescriptionInfo& info) const;
  std::string GenerateMaxText(const SkillDescriptionInfo& info) const;  // at the skill's highest level

 private:
  struct Filling;

  std::string Fill(std::string_view description, const Filling& filling) const;
  std::string WishText(const SkillDescriptionInfo& info, bool isMax) const;

  const SkillBadgeRegistry& badges_;
};

}  // namespace game
