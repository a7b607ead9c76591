// Powering a card up with others: what that would cost and give, and which cards may be spent on it.
//
// The server decides the outcome. These figures are for the screens, and are sent along with the request. Rates are
// fractions: 1 is certain.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "game/definitions/decks/deck_reasons.h"
#include "game/definitions/rewards/rewards.h"
#include "game/models/cards/card_box_state.h"

namespace game {

class CardBankCardConverter;
class CardBankModel;
class CardBoxModel;
class CardLevelMasterRegistry;
class CardMasterRegistry;
class IDeckStore;
struct LoginUserModel;

// The server's rates for one card.
class PowerUpCheckModel {
 public:
  using Card = const MetaCardModel&;
  using Materials = const MetaCards&;

  // The masters must outlive this.
  PowerUpCheckModel(std::string targetCardId, const JsonNode& node, const CardMasterRegistry& cards,
                    const CardLevelMasterRegistry& levels);

  std::string TargetCardId;
  double EXPMultiplyRate, EventEXPRate, EXPMaxLevelRate, EXPElementBonusRate, EventGoldRate;
  // Base rates stand at the level of the card's skill, added ones at that of the material's less one.
  std::vector<double> PrimarySkillLevelUpBaseRate, PrimarySkillLevelUpAddRate;
  std::vector<double> SecondarySkillLevelUpBaseRate, SecondarySkillLevelUpAddRate;

  const std::vector<std::int64_t>& EXPTable() const;  // where each level begins
  std::int64_t MaxEXP() const { return EXPTable().back(); }

  std::int64_t CalculateNeedGold(Card card, int numOfMaterials) const;
  std::int64_t CalculateObtainEXPAfter(Card card, Materials materials) const;
  std::int64_t CalculateActualObtainEXPAfter(Card card, Materials materials) const;  // what of it fits
  int CalculateAtainLevelAfter(Card card, Materials materials) const;
  std::int64_t CalculateNextLevelEXPAfter(Card card, Materials materials) const;
  float CalculateEXPProgressAfter(Card card, Materials materials) const;  // in percent of the present level
  int CalculateHpAfter(Card card, Materials materials) const;
  int CalculateAtkAfter(Card card, Materials materials) const;

  // -1: the skill cannot rise. A level for which the server sent no rate raises std::out_of_range.
  double CalculatePrimarySkillLevelUpRate(Card baseCard, Materials materials) const;
  double CalculateSecondarySkillLevelUpRate(Card baseCard, Materials materials) const;

  static int GetHPPlusBySkill(const ISkillDef* skill, Card baseCard);
  static int GetAttackPlusBySkill(const ISkillDef* skill, Card baseCard);
  static int CalculateHPPlus(Materials materials, Card baseCard);
  static int CalculateATKPlus(Materials materials, Card baseCard);
  static int CalculateAvailableHPPlus(Card baseCard, Materials materials);  // what of it fits
  static int CalculateAvailableATKPlus(Card baseCard, Materials materials);
  static bool AddablePlusHP(Card baseCard, Materials materials);  // there is room left after them
  static bool AddablePlusATK(Card baseCard, Materials materials);
  static bool HasHPlusSkillAndValid(Card card, Card baseCard);
  static bool HasATKPlusSkillAndValid(Card card, Card baseCard);

  struct PlusExcess {
    bool IsOverflow;
    int HP, ATK;
  };
  static PlusExcess OverflowPlus(Card card, Materials materials);
  static bool ContainARankNormalCards(Materials materials);

 private:
  const CardMasterRegistry& cards_;
  const CardLevelMasterRegistry& levels_;
  mutable std::vector<std::int64_t> expTable_;
};

// All that a power-up with these materials costs and promises: what the screens show, and what the request carries.
struct PowerUpForecast {
  std::int64_t NeedGold;
  std::int64_t EXP, ActualEXP;  // what the materials give, and what of it fits: only the screens show the latter
  int Level;
  std::int64_t NextLevelEXP;
  float EXPProgress;
  double SkillLevelUpRate, ComboSkillLevelUpRate;
  int HPPlus, ATKPlus;  // that are gained
  int HP, ATK;          // afterwards

  PowerUpForecast(const PowerUpCheckModel& check, const MetaCardModel& card, const MetaCards& materials);
};

struct PowerUpMaterialMaxException : std::logic_error {
  PowerUpMaterialMaxException() : std::logic_error("No further kind of material can be chosen") {}
};

// The cards to be spent, in the order of their choice. It is a value: a change gives a new one.
class PowerUpMaterials {
 public:
  static constexpr int MAX_COUNT = 8;  // of different cards; copies are not counted

  explicit PowerUpMaterials(MetaCards cards = {}) : cards_(std::move(cards)) {}

  const MetaCards& Cards() const { return cards_; }
  int Count() const { return static_cast<int>(cards_.size()); }
  bool Empty() const { return cards_.empty(); }
  bool MaxSelected() const { return std::ssize(GroupedCards()) >= MAX_COUNT; }
  bool Contains(std::string_view cardUqId) const;
  bool Accepts(const MetaCardModel& card) const;  // else Add raises a PowerUpMaterialMaxException

  [[nodiscard]] PowerUpMaterials Add(const MetaCard& card) const;
  [[nodiscard]] PowerUpMaterials Remove(const MetaCardModel& card) const;
  [[nodiscard]] PowerUpMaterials Filter(const CardBoxModel& cardBox) const;  // without what is gone or protected

  MetaCards PosessionCards() const;
  std::vector<CardBankCardModel> BankCards() const;
  MetaCards GroupedCards() const;  // the first of each kind

 private:
  MetaCards cards_;
};

// Why a material would add nothing.
NAMED_ENUM(DisableUselessReason, LV_MAX, SKILL_LV_MAX, SKILL_RATE_MAX, COMBO_SKILL_LV_MAX, COMBO_SKILL_RATE_MAX,
           PLUS_HP_MAX, PLUS_ATK_MAX, PLUS_HP_TRIBE_ERROR, PLUS_ATK_TRIBE_ERROR);

// What the player is warned of when he has chosen one.
NAMED_ENUM(PowerUpMaterialStatus, ALERT_MAX_SKILL_RATE, ALERT_MAX_COMBO_SKILL_RATE, ALERT_MAX_SKILL,
           ALERT_MAX_COMBO_SKILL, ALERT_MISMATCH_TRIBE_SKILL_FAIRY, ALERT_MISMATCH_TRIBE_PLUS, USING_DECK, USING_HELPER,
           HAS_PLUS, ALREADY_OVERFLOW_HP_PLUS, ALREADY_OVERFLOW_ATK_PLUS, OVERFLOW_HP_PLUS, OVERFLOW_ATK_PLUS);

// Judges candidates for a card on which some materials are being spent already. Make one for each selection; it works
// the selection's figures out once. What it is given must outlive it.
class PowerUpMaterialValidator {
 public:
  PowerUpMaterialValidator(const PowerUpCheckModel& check, const MetaCardModel& powerUpCard,
                           const PowerUpMaterials& materials);

  CardDisableReason Validate(const IDeckStore& deckStore, const LoginUserModel& user,
                             const MetaCard& newMaterial) const;
  std::vector<DisableUselessReason> GetDisableUselessReasons(const MetaCardModel& newMaterial) const;
  bool IsNotMaxLevel() const;  // the card can still gain something

 private:
  const PowerUpCheckModel& check_;
  const MetaCardModel& card_;
  const PowerUpMaterials& materials_;
  double skillRate_, comboSkillRate_;
  bool willBeMaxLevel_, addableHPPlus_, addableATKPlus_;
};

namespace PowerUpValidator {

// A null skill counts as one at its highest level that is like no other.
bool IsNullSkill(const ISkillDef* skill);
bool IsMaxLevelSkill(const ISkillDef* skill);
bool IsNotNullAndSameSkill(const ISkillDef* skill1, const ISkillDef* skill2);
bool IsHPPlusSkill(const ISkillDef* skill);
bool IsATKPlusSkill(const ISkillDef* skill);
bool ValidateTargetTribe(const ISkillDef* materialSkill, const MetaCardModel& baseCard);
bool ValidatePlusSkillCard(const MetaCardModel& card);

// Fairies raise the skills of other cards.
bool IsSkillFairyCard(const MetaCardModel& card);
float GetSkillFairyLevelUpRate(const MetaCardModel& baseCard, const MetaCardModel& material);
float GetComboSkillFairyLevelUpRate(const MetaCardModel& baseCard, const MetaCardModel& material);
bool ValidateSkillFairy(const MetaCardModel& baseCard, const MetaCardModel& material);
bool ValidateComboSkillFairy(const MetaCardModel& baseCard, const MetaCardModel& material);
bool IsValidSkillLevelUpMaterial(const MetaCardModel& baseCard, const MetaCardModel& material);
bool IsValidComboSkillLevelUpMaterial(const MetaCardModel& baseCard, const MetaCardModel& material);

CardDisableReason GetPowerUpDisableReason(const MetaCardModel& card);

// What the player would lack with one more material; nothing if it is 0 or less.
std::int64_t ShortGold(const PowerUpCheckModel& check, const MetaCardModel& powerUpCard,
                       const PowerUpMaterials& materials, std::int64_t gold);
bool IsShortGold(const PowerUpCheckModel& check, const MetaCardModel& powerUpCard, const PowerUpMaterials& materials,
                 std::int64_t gold);

// The rates are those without and with the material.
std::vector<PowerUpMaterialStatus> GetPowerUpMaterialStatusWhenChecked(
    const IDeckStore& deckStore, const LoginUserModel& user, const MetaCardModel& powerUpCard,
    const MetaCardModel& material, ImmutableBeforeAfterModel<double> skillRate,
    ImmutableBeforeAfterModel<double> comboSkillRate);
// "add" is what this material gives, "current" what the whole selection does.
std::vector<PowerUpMaterialStatus> GetPowerUpMaterialStatusWhenCheckedPlus(const MetaCardModel& baseCard,
                                                                           const MetaCardModel& material, int addHPPlus,
                                                                           int addATKPlus, int currentHPPlus,
                                                                           int currentATKPlus);

}  // namespace PowerUpValidator

// Finds the cards that can raise a skill of the given one.
class PowerUpMaterialSameSkillService {
 public:
  struct Found {
    MetaCards CardBox, CardBank;
  };

  explicit PowerUpMaterialSameSkillService(CardBankCardConverter& converter) : converter_(converter) {}

  bool SameSkillCardExists(const MetaCard& powerUpCard, const MetaCards& cards, const CardBankModel& cardBank) const;
  // Its own evolution line first, fairies last.
  Found SameSkillCards(const MetaCard& powerUpCard, const MetaCards& cards, const CardBankModel& cardBank) const;

 private:
  CardBankCardConverter& converter_;
};

CardBoxState CardBoxReinforceState();  // the cards that exist to be spent
CardBoxState HelperEditCardBoxReinforceState(Tribe tribe);
CardBoxState SameSkillCardBoxState(MetaCard targetCard);

}  // namespace game
