// Which cards carry a badge because a season changed their skills, and what it changed.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_adjust.h"

namespace game {

struct SkillBadgeInfo {
  std::string CardId;
  std::vector<std::string> UqId;  // of the skills that were registered for the card
  bool IsPrimary = false;
  game::SkillAdjustType SkillAdjustType = game::SkillAdjustType::NONE;
  bool IsAlternative = false;                 // another skill took the place
  std::vector<std::string> Variables;         // names of the values that differ
  std::vector<std::string> Variables_Second;  // in a twin's second half, or in a wish
  std::string GenerativeName;
  game::SkillAdjustType OwnnerSkillAdjustType = game::SkillAdjustType::NONE;  // of the card
};

class SkillBadgeRegistry {
 public:
  // Makes the badge of a card; null when it has none.
  using Factory = std::function<std::shared_ptr<const CardSkillAdjust>(const ICard& card)>;

  // Gives a card in battle its changed skills.
  void ApplySkillBadge(const CardSkillAdjust* badge, BattleCard& card, const Factory& factory);

  // The skill as it now is; null when it was registered before.
  std::shared_ptr<ISkillDef> RegisterBadgeInfo(const ICard* card, const std::shared_ptr<ISkillDef>& before,
                                               const CardSkillAdjust* badge, bool isPlayingBattle,
                                               const Factory& factory);
  void Reset();

  const SkillBadgeInfo& GetSkillBadgeInfo(std::string_view cardBadgeId, bool isPrimary) const;  // empty when unknown
  SkillAdjustType GetSkillBadgeType(std::string_view cardBadgeId, bool isPrimary) const;
  bool IsAlternativeBadge(std::string_view cardBadgeId, bool isPrimary) const;
  bool HasBadge(std::string_view cardBadgeId, std::string_view variableName, bool isPrimary,
                bool isSecondVariables) const;
  bool HasAnyBadge(std::string_view cardId) const;

  // The cards whose skill and whose combo skill have this unique id; empty for none.
  std::pair<std::string, std::string> UqIdToCardId(std::string_view uqId) const;

  // Follows a battle that renamed its cards.
  void ConvertUqId(const std::function<std::string(const std::string& uqId)>& newUqId);

 private:
  using Table = std::vector<SkillBadgeInfo>;  // by card, in the order of registration

  Table tables_[2];  // of combo skills and of primary skills
};

}  // namespace game
