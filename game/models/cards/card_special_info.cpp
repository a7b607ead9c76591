/*
 * Keeps a card's marks as an ordered list and answers questions about it by searching that list.
 * The ready-made infos start blank and set one flag or the bank. The CreateWith methods copy an
 * existing info and change only the copy's marks, so the original can go on being shown elsewhere.
 */
#include "game/models/cards/card_special_info.h"

#include <algorithm>
#include <cmath>

#include "game/models/cards/card_bank.h"

namespace game {

using enum CardSpecialInfoType;

// A type that is not in this list, UNKNOWN included, counts as not positive.
bool CardDefinition::IsPositive(CardSpecialInfoType type) {
  constexpr CardSpecialInfoType positives[] = {COST_DOWN, ATK_UP, HP_UP, SKILL_PLUS, SKILL_ADJUST, POINT_UP, REQUIRED};
  return std::ranges::count(positives, type) > 0;
}

DeckCardBonusModel::DeckCardBonusModel(const JsonNode& node)
    : CardId(node["card_id"].Value()), BonusRate(AppModel::ParseJSONValue(node, "bonus_rate", 0.0f)) {}

CardSpecialInfo CardSpecialInfo::CreateTutorialPowerUpAfterCard() {
  CardSpecialInfo info;
  info.IsTutorialPowerUpAfterCard = true;
  return info;
}

CardSpecialInfo CardSpecialInfo::CreateTutorialEvolutionAfterCard() {
  CardSpecialInfo info;
  info.IsTutorialEvolutionAfterCard = true;
  return info;
}

// The bank is copied, so the info can outlive the one passed in.
CardSpecialInfo CardSpecialInfo::CreateCardBankInfo(const CardBankModel& bank) {
  CardSpecialInfo info;
  info.CardBank = std::make_shared<CardBankModel>(bank);
  return info;
}

bool CardSpecialInfo::Has(CardSpecialInfoType type) const {
  return std::ranges::count(Types, type) > 0;
}
bool CardSpecialInfo::HasATKElementCorrection() const {
  return Has(ATK_UP) || Has(ATK_DOWN);
}
bool CardSpecialInfo::HasHPElementCorrection() const {
  return Has(HP_UP) || Has(HP_DOWN);
}
bool CardSpecialInfo::HasSkillAdjust() const {
  return Has(SKILL_PLUS) || Has(SKILL_MINUS) || Has(SKILL_ADJUST);
}

std::optional<std::string> CardSpecialInfo::GetValue(CardSpecialInfoType type) const {
  if (type != POINT_UP || !PointBonus) return std::nullopt;
  return NumberText(std::round(PointBonus->Percentage() * 1e4) / 1e4);  // a rate of 0.3f is a little more
}

// The marks are compared in their order: {ATK_UP, HP_UP} differs from {HP_UP, ATK_UP}. A missing
// bonus also differs from a bonus of 0, and CostCut plays no part.
bool CardSpecialInfo::EqualsAllTypes(const CardSpecialInfo* other) const {
  const auto rate = [](const CardSpecialInfo& info) {
    return info.PointBonus ? std::optional(info.PointBonus->BonusRate) : std::nullopt;
  };
  return other && rate(*this) == rate(*other) && Types == other->Types;
}

CardSpecialInfo CardSpecialInfo::CreateWithSkillAdjust(SkillAdjustType type) const {
  CardSpecialInfo info = *this;
  // Earlier skill marks go first, so the copy ends with one at most; a type other than these three
  // leaves it with none.
  info.ResetSkillTypes();
  if (type == SkillAdjustType::PLUS) info.Types.push_back(SKILL_PLUS);
  if (type == SkillAdjustType::MINUS) info.Types.push_back(SKILL_MINUS);
  if (type == SkillAdjustType::ADJUST) info.Types.push_back(SKILL_ADJUST);
  return info;
}

CardSpecialInfo CardSpecialInfo::CreateWithRequiredCard() const {
  CardSpecialInfo info = *this;
  info.Types.push_back(REQUIRED);
  return info;
}

void CardSpecialInfo::ResetSkillTypes() {
  for (CardSpecialInfoType type : {SKILL_PLUS, SKILL_MINUS, SKILL_ADJUST}) std::erase(Types, type);
}

}  // namespace game
