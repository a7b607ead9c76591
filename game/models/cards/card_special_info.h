// What a kind of deck or a battle makes of a card, as marks for its thumbnail and its detail. The kind's info works
// them out (game/models/decks/deck_kind_info.h).
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/skills/skill_adjust.h"
#include "game/models/cards/card_sort.h"

namespace game {

class CardBankModel;

NAMED_ENUM(CardSpecialInfoType, UNKNOWN, COST_DOWN, COST_UP, ATK_DOWN, ATK_UP, HP_DOWN, HP_UP, SKILL_PLUS, SKILL_MINUS,
           SKILL_ADJUST, POINT_UP, REQUIRED);

// From where a card's detail was opened.
NAMED_ENUM(CardDetailType, POSSESSION, REFERENCE, OTHERS, CARD_BANK);

namespace CardDefinition {

inline constexpr CardSort DECK_SORT_DEFAULT = CardSort::RARITY;
inline bool IsCardDetailMaxDisplay(CardDetailType type) {
  return type == CardDetailType::REFERENCE;
}
bool IsPositive(CardSpecialInfoType type);

}  // namespace CardDefinition

// More points in a colosseum for a deck that holds the card.
struct DeckCardBonusModel {
  std::string CardId;
  float BonusRate = 0;

  explicit DeckCardBonusModel(const JsonNode& node);
  float Percentage() const { return BonusRate * 100; }
};

struct CardSpecialInfo {
  game::DeckKind DeckKind = game::DeckKind::UNKNOWN;
  std::vector<CardSpecialInfoType> Types;
  int CostCut = 0;
  bool HasSpecialDeckCardLimit = false;
  std::optional<DeckCardBonusModel> PointBonus;
  bool IsTutorialPowerUpAfterCard = false, IsTutorialEvolutionAfterCard = false;
  std::shared_ptr<const CardBankModel> CardBank;  // of a card that is shown from the bank

  static CardSpecialInfo CreateTutorialPowerUpAfterCard();
  static CardSpecialInfo CreateTutorialEvolutionAfterCard();
  static CardSpecialInfo CreateCardBankInfo(const CardBankModel& bank);

  int TypeCount() const { return static_cast<int>(Types.size()); }
  bool HasSpecial() const { return !Types.empty(); }
  bool Has(CardSpecialInfoType type) const;
  bool HasATKElementCorrection() const;
  bool HasHPElementCorrection() const;
  bool HasSkillAdjust() const;
  std::optional<std::string> GetValue(CardSpecialInfoType type) const;  // the number beside a mark
  bool EqualsAllTypes(const CardSpecialInfo* other) const;              // it shows the same marks

  CardSpecialInfo CreateWithSkillAdjust(SkillAdjustType type) const;
  CardSpecialInfo CreateWithRequiredCard() const;
  void ResetSkillTypes();
};

}  // namespace game
