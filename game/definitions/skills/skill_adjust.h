// Changes that a season makes to the skills of chosen cards, and the badges that show them.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

struct ICard;
struct ISkillDef;

NAMED_ENUM(SkillAdjustType, NONE = 0, PLUS = 1, MINUS = 2, ADJUST = 3);

// Builds another skill from the master for a card, in the place of one of its skills.
class SkillReplacer {
 public:
  virtual ~SkillReplacer() = default;
  virtual std::shared_ptr<ISkillDef> CreateAdjustedSkill(const ICard& card, std::string_view uqId,
                                                         std::string_view skillId, int level, int maxLevel,
                                                         bool isPrimary) const = 0;
};

// The adjusted skills of one card.
struct CardSkillAdjust {
  SkillAdjustType AdjustType = SkillAdjustType::NONE;  // the badge of the card
  SkillAdjustType PrimaryAdjustType = SkillAdjustType::NONE;
  SkillAdjustType SecondaryAdjustType = SkillAdjustType::NONE;
  SkillAdjustType Child1AdjustType = SkillAdjustType::NONE;  // of the halves of a twin
  SkillAdjustType Child2AdjustType = SkillAdjustType::NONE;
  std::shared_ptr<ISkillDef> Primary;  // null when not adjusted
  std::shared_ptr<ISkillDef> Secondary;
  bool IsAlternativePrimary = false;  // another skill took its place
  bool IsAlternativeSecondary = false;
  std::string GenerativeName;  // "c01@Name" of a card that an adjusted skill summons or turns into

  SkillAdjustType GetAdjustType(bool isPrimary) const;
};

// One card's row.
class SkillAdjust {
 public:
  explicit SkillAdjust(const JsonNode& row);

  std::string CardId;
  SkillAdjustType PrimaryAdjustType = SkillAdjustType::NONE;
  SkillAdjustType SecondaryAdjustType = SkillAdjustType::NONE;
  SkillAdjustType Child1AdjustType = SkillAdjustType::NONE;
  SkillAdjustType Child2AdjustType = SkillAdjustType::NONE;

  SkillAdjustType AdjustType() const;
  bool HasAlternativeSkillId() const { return !alternativeSkillId_.empty(); }
  bool HasAlternativeComboId() const { return !alternativeComboId_.empty(); }

  // The card's skill as this row changes it; null for another card. `generativeName` is written when the skill summons
  // a card or turns into one.
  std::shared_ptr<ISkillDef> CreateSkill(const ICard& card, bool isPrimary, const SkillReplacer& replacer,
                                         std::string& generativeName) const;

 private:
  JsonNode skillAdjustData_;
  JsonNode comboAdjustData_;
  std::string alternativeSkillId_;
  std::string alternativeComboId_;
};

class SkillAdjustCollection {
 public:
  SkillAdjustCollection() = default;
  static SkillAdjustCollection FromSkarvel(const JsonNode& node);
  static SkillAdjustCollection FromRoyalBattle(const JsonNode& node);  // also for the glory mode

  double FromTime = 0;
  double ToTime = 0;
  JsonNode RawData;

  std::vector<std::string> GetAllSkillAdjustCardIds() const;
  std::vector<std::string> GetCardIds(SkillAdjustType type) const;
  const SkillAdjust* FindSkillAdjust(std::string_view cardId) const;
  SkillAdjustType GetSkillAdjustType(std::string_view cardId) const;
  std::shared_ptr<CardSkillAdjust> CreateCardSkillAdjust(const ICard& card, const SkillReplacer& replacer) const;

 private:
  static SkillAdjustCollection From(const JsonNode& node, std::string_view rows);

  std::vector<SkillAdjust> rows_;  // in the order of the server, one for a card
};

}  // namespace game
