/*
 * Works out what feeding materials to a card costs and yields, keeps the chosen materials, and
 * tells which further cards may join them and what to warn about. PowerUpCheckModel holds the
 * rates and does the sums, and PowerUpForecast gathers its figures for one selection.
 * PowerUpMaterials is changed by making an altered copy. PowerUpMaterialValidator takes the rates
 * and the room left for one selection when it is built, then judges one more card against them, so
 * a changed selection needs a new validator. The free functions compare skills and tribes for both
 * the sums and the rules.
 */
#include "game/models/growth/power_up.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/text.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/skills/skill_extension.h"
#include "game/definitions/skills/skill_param.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/models/profile/login_user.h"

namespace game {

namespace {

using GrowthCard = const MetaCardModel&;
using GrowthSlot = std::shared_ptr<ISkillDef> ICard::*;
// Pointers to members let one piece of code serve both skills. FairyRate also compares its slot
// with SKILL_SLOT to know which target a material must name.
constexpr GrowthSlot SKILL_SLOT = &ICard::Skill_Primary, COMBO_SLOT = &ICard::Skill_Secondary;

// A missing skill comes in two forms, a null pointer and an object that says IsNull(); both are
// turned away here.
bool IsRealSkill(const ISkillDef* skill) {
  return skill && !skill->IsNull();
}

bool IsReinforceCard(GrowthCard card) {
  return CardTypeInfoList::Instance().IsReinforceCardType(card.CardType);
}

// The test is handed raw pointers that may be null, so it has to cope with null itself.
template <class Test>
bool EitherSkill(GrowthCard card, Test test) {
  return test(card.Skill_Primary.get()) || test(card.Skill_Secondary.get());
}

// The same slot is compared on both cards: a material whose secondary skill equals the base card's
// primary one does not count.
bool HasSameSkill(GrowthCard baseCard, GrowthCard material, GrowthSlot slot) {
  return PowerUpValidator::IsNotNullAndSameSkill((baseCard.*slot).get(), (material.*slot).get());
}

// What a material's skill extension adds to the chance, or 0 if it does not fit: when either card
// lacks a skill in this slot, or when the extension is for the other slot or another tribe.
// Tribe::ALL fits any base card.
float FairyRate(GrowthCard baseCard, GrowthCard material, GrowthSlot slot) {
  if (!IsRealSkill((baseCard.*slot).get()) || !IsRealSkill((material.*slot).get())) return 0;
  const ExtentionInfo info = SkillExtendUtils::GetExtentionInfo(*(material.*slot));
  const ExtentionTarget target = slot == SKILL_SLOT ? ExtentionTarget::SKILL : ExtentionTarget::COMBO;
  const bool fits = info.Target == target && (info.Tribe == Tribe::ALL || info.Tribe == baseCard.Tribe);
  return info.IsAvarable && fits ? info.Value : 0;
}

// The chance that a skill rises: -1 if it cannot, being absent or at its highest level, and 0 if
// it could but no material helps. IsNotMaxLevel relies on that difference. The sum is not capped,
// so 1 or more means certain.
double SkillLevelUpRate(GrowthCard baseCard, const MetaCards& materials, GrowthSlot slot,
                        const std::vector<double>& baseRates, const std::vector<double>& addRates) {
  const ISkillDef* skill = (baseCard.*slot).get();
  if (!IsRealSkill(skill) || skill->IsMaxLevel()) return -1;
  double sum = 0;
  for (const MetaCard& material : materials) {
    // The added rate goes by the level of the material's skill, counted from 1: with rates 0.15,
    // 0.1 and 0.05, a skill of level 2 adds 0.1. A level beyond the list makes at() throw.
    if (HasSameSkill(baseCard, *material, slot)) sum += addRates.at(((*material).*slot)->Level - 1);
    sum += FairyRate(baseCard, *material, slot);
  }
  // The base rate joins in when some material helps, and is not given for unrelated ones. It is
  // indexed by the level itself, without the minus 1 of the added rates.
  return sum == 0 ? 0 : sum + baseRates.at(skill->Level);
}

// The kind must be tested first, since it rejects a null skill before Type is read. A skill
// without the parameter gives 0.
int PlusBySkill(const ISkillDef* skill, GrowthCard baseCard, bool (*isOfKind)(const ISkillDef*)) {
  const bool gives =
      isOfKind(skill) && skill->Type == SkillType::STATUSUP && PowerUpValidator::ValidateTargetTribe(skill, baseCard);
  return gives ? SkillParamParser::Parse("absl", skill->Param, 0) : 0;
}

// Both skills of a card count, so one with two fitting skills gives both amounts. The sum is not
// cut to the room that the base card has.
int PlusOfMaterials(const MetaCards& materials, GrowthCard baseCard, int (*bySkill)(const ISkillDef*, GrowthCard)) {
  int sum = 0;
  for (const MetaCard& card : materials)
    sum += bySkill(card->Skill_Primary.get(), baseCard) + bySkill(card->Skill_Secondary.get(), baseCard);
  return sum;
}

// Without the base list neither list is read. A null rate becomes 0 instead of being skipped, as
// the later rates would otherwise move to a wrong index for SkillLevelUpRate.
void ReadSkillRates(const JsonNode& node, const std::string& skill, std::vector<double>& base,
                    std::vector<double>& added) {
  if (!node.Has(skill + "_level_up_base_rate")) return;
  const auto read = [&](const char* kind, std::vector<double>& rates) {
    for (const JsonNode& rate : node[skill + kind].Items())
      rates.push_back(rate.Kind() == JsonKind::Null ? 0 : ReadNumber<double>(rate.Value()));
  };
  read("_level_up_base_rate", base);
  read("_level_up_add_rate", added);
}

// The values whose conditions hold, in their order.
template <class Value>
std::vector<Value> ThoseThatHold(std::initializer_list<std::pair<Value, bool>> cases) {
  // All the conditions are worked out before the call, so one case cannot shield the next from a
  // null pointer.
  std::vector<Value> values;
  for (const auto& [value, holds] : cases) {
    if (holds) values.push_back(value);
  }
  return values;
}

}  // namespace

// --- The figures

PowerUpCheckModel::PowerUpCheckModel(std::string targetCardId, const JsonNode& node, const CardMasterRegistry& cards,
                                     const CardLevelMasterRegistry& levels)
    : TargetCardId(std::move(targetCardId)),
      EXPMultiplyRate(AppModel::ParseJSONValue(node, "exp_multiply_rate", 1.0)),
      EventEXPRate(AppModel::ParseJSONValue(node, "event_exp_rate", 1.0)),
      EXPMaxLevelRate(AppModel::ParseJSONValue(node, "exp_max_level_rate", 1.0)),
      EXPElementBonusRate(AppModel::ParseJSONValue(node, "exp_element_bonus_rate", 1.0)),
      EventGoldRate(AppModel::ParseJSONValue(node, "event_gold_rate", 1.0)),
      cards_(cards),
      levels_(levels) {
  ReadSkillRates(node, "skill1", PrimarySkillLevelUpBaseRate, PrimarySkillLevelUpAddRate);
  ReadSkillRates(node, "skill2", SecondarySkillLevelUpBaseRate, SecondarySkillLevelUpAddRate);
}

// The table is fetched at the first call and kept. It belongs to TargetCardId, so the level
// figures hold for a card that uses the same table.
const std::vector<std::int64_t>& PowerUpCheckModel::EXPTable() const {
  if (expTable_.empty()) expTable_ = levels_.GetExpTable(cards_.GetCardDTO(TargetCardId).ExpTableType);
  return expTable_;
}

// The price goes by the card's present level, not by the one it will reach. Three materials for a
// card of level 20, with coefficient and event rate 1, cost 100 * 3 * 20 = 6000. Starting with
// 100.0 keeps the whole product in floating point until it is rounded.
std::int64_t PowerUpCheckModel::CalculateNeedGold(Card card, int numOfMaterials) const {
  return std::llround(100.0 * numOfMaterials * card.Level * card.CoefficientNeedPowerUpGold * EventGoldRate);
}

// With a multiply rate of 0.05, a maximum level rate of 1.2 and an element bonus of 1.5, a
// material of the same tribe at its highest level with EXP 10000 and BaseEXP 500 gives (500 + 500)
// * 1.2 * 1.5 = 1800. Rounding comes once, after the event rate, so adding up materials one by one
// may give another total.
std::int64_t PowerUpCheckModel::CalculateObtainEXPAfter(Card card, Materials materials) const {
  double sum = 0;
  for (const MetaCard& material : materials) {
    const double element = material->Tribe == card.Tribe ? EXPElementBonusRate : 1;
    const double own = (EXPMultiplyRate * static_cast<double>(material->EXP) + material->BaseEXP) *
                       (material->IsMaxLevel() ? EXPMaxLevelRate : 1);
    // A SpecialEXP of 1 or more replaces the material's own sum, and with it the bonus for the
    // highest level; the element bonus still applies.
    sum += element * (material->SpecialEXP >= 1 ? static_cast<double>(material->SpecialEXP) : own);
  }
  return std::llround(sum * EventEXPRate);
}

// What the card can really take in: with 120 left to the maximum, materials worth 300 count as
// 120. The other figures here start from the uncut amount.
std::int64_t PowerUpCheckModel::CalculateActualObtainEXPAfter(Card card, Materials materials) const {
  return std::min(CalculateObtainEXPAfter(card, materials), MaxEXP() - card.EXP);
}

// The level is the number of table entries that the total has reached, which needs a table in
// ascending order. With 0, 100, 250 a total of 99 gives level 1, 100 gives level 2, and anything
// from 250 up gives 3, the size of the table.
int PowerUpCheckModel::CalculateAtainLevelAfter(Card card, Materials materials) const {
  const std::int64_t total = card.EXP + CalculateObtainEXPAfter(card, materials);
  return static_cast<int>(std::ranges::upper_bound(EXPTable(), total) - EXPTable().begin());
}

// Entry number `level`, counted from 0, is where the following level begins. With 0, 100, 250 and
// a total of 120 the level is 2, and 250 - 120 = 130 are missing. At the last level there is no
// such entry, so the answer is 0.
std::int64_t PowerUpCheckModel::CalculateNextLevelEXPAfter(Card card, Materials materials) const {
  const int level = CalculateAtainLevelAfter(card, materials);
  if (level >= std::ssize(EXPTable())) return 0;
  return EXPTable()[level] - CalculateObtainEXPAfter(card, materials) - card.EXP;
}

// The progress is that of the level the card is in now, and it stops at 100 once that level is
// filled. A card with 30 gained and 70 to go that obtains 20 stands at 50 / 100, so 50 percent.
// The two early returns also keep the divisor from being zero.
float PowerUpCheckModel::CalculateEXPProgressAfter(Card card, Materials materials) const {
  const std::int64_t obtained = CalculateObtainEXPAfter(card, materials);
  if (obtained < 1) return card.EXPProgress;
  if (obtained >= card.NextLevelEXP) return 100;
  return static_cast<float>(obtained + card.CurrentLevelEXP) /
         static_cast<float>(card.NextLevelEXP + card.CurrentLevelEXP) * 100;
}

// The amount is worked out anew from the master row at the level to be reached, then the plus that
// the card has and the part of the materials' plus that still fits are added.
int PowerUpCheckModel::CalculateHpAfter(Card card, Materials materials) const {
  const CardDTO& row = cards_.GetCardDTO(card.Id);
  return AmountAtLevel(row.BaseHp, row.CoefficientHp, CalculateAtainLevelAfter(card, materials)) + card.HPPlus +
         CalculateAvailableHPPlus(card, materials);
}

int PowerUpCheckModel::CalculateAtkAfter(Card card, Materials materials) const {
  const CardDTO& row = cards_.GetCardDTO(card.Id);
  return AmountAtLevel(row.BaseAttack, row.CoefficientAttack, CalculateAtainLevelAfter(card, materials)) +
         card.AttackPlus + CalculateAvailableATKPlus(card, materials);
}

double PowerUpCheckModel::CalculatePrimarySkillLevelUpRate(Card baseCard, Materials materials) const {
  return SkillLevelUpRate(baseCard, materials, SKILL_SLOT, PrimarySkillLevelUpBaseRate, PrimarySkillLevelUpAddRate);
}

double PowerUpCheckModel::CalculateSecondarySkillLevelUpRate(Card baseCard, Materials materials) const {
  return SkillLevelUpRate(baseCard, materials, COMBO_SLOT, SecondarySkillLevelUpBaseRate, SecondarySkillLevelUpAddRate);
}

int PowerUpCheckModel::GetHPPlusBySkill(const ISkillDef* skill, Card baseCard) {
  return PlusBySkill(skill, baseCard, PowerUpValidator::IsHPPlusSkill);
}

// A skill whose id has "HAUP_" passes the test for HP as well, so its one amount counts in full
// for both.
int PowerUpCheckModel::GetAttackPlusBySkill(const ISkillDef* skill, Card baseCard) {
  return PlusBySkill(skill, baseCard, PowerUpValidator::IsATKPlusSkill);
}

int PowerUpCheckModel::CalculateHPPlus(Materials materials, Card baseCard) {
  return PlusOfMaterials(materials, baseCard, GetHPPlusBySkill);
}

int PowerUpCheckModel::CalculateATKPlus(Materials materials, Card baseCard) {
  return PlusOfMaterials(materials, baseCard, GetAttackPlusBySkill);
}

// Cut to the room left: a card with 180 of 200 that is offered 50 gets 20. A negative sum counts
// as nothing.
int PowerUpCheckModel::CalculateAvailableHPPlus(Card baseCard, Materials materials) {
  const int given = CalculateHPPlus(materials, baseCard);
  return given < 0 ? 0 : std::min(given, baseCard.MaxHPPlus - baseCard.HPPlus);
}

int PowerUpCheckModel::CalculateAvailableATKPlus(Card baseCard, Materials materials) {
  const int given = CalculateATKPlus(materials, baseCard);
  return given < 0 ? 0 : std::min(given, baseCard.MaxAttackPlus - baseCard.AttackPlus);
}

// Whether room remains after these materials. A card that they fill exactly to the maximum has
// none, so the answer is then false.
bool PowerUpCheckModel::AddablePlusHP(Card baseCard, Materials materials) {
  return baseCard.HPPlus + CalculateAvailableHPPlus(baseCard, materials) < baseCard.MaxHPPlus;
}

bool PowerUpCheckModel::AddablePlusATK(Card baseCard, Materials materials) {
  return baseCard.AttackPlus + CalculateAvailableATKPlus(baseCard, materials) < baseCard.MaxAttackPlus;
}

// A skill for another tribe yields 0 in GetHPPlusBySkill, so asking for more than 0 checks the
// tribe too.
bool PowerUpCheckModel::HasHPlusSkillAndValid(Card card, Card baseCard) {
  return EitherSkill(card, [&](const ISkillDef* skill) { return GetHPPlusBySkill(skill, baseCard) > 0; });
}

bool PowerUpCheckModel::HasATKPlusSkillAndValid(Card card, Card baseCard) {
  return EitherSkill(card, [&](const ISkillDef* skill) { return GetAttackPlusBySkill(skill, baseCard) > 0; });
}

// This takes the uncut sums, as the cut ones could not show an excess. 180 of 200 and 50 offered
// gives 30; a negative figure is the room still left, and the flag is set if either figure is
// above 0.
PowerUpCheckModel::PlusExcess PowerUpCheckModel::OverflowPlus(Card card, Materials materials) {
  const int hp = card.HPPlus + CalculateHPPlus(materials, card) - card.MaxHPPlus;
  const int atk = card.AttackPlus + CalculateATKPlus(materials, card) - card.MaxAttackPlus;
  return {hp > 0 || atk > 0, hp, atk};
}

bool PowerUpCheckModel::ContainARankNormalCards(Materials materials) {
  return std::ranges::any_of(
      materials, [](const MetaCard& card) { return card->RarityType() >= RarityType::A && !IsReinforceCard(*card); });
}

// The price here is for exactly the materials given, whereas ShortGold reckons with one more.
PowerUpForecast::PowerUpForecast(const PowerUpCheckModel& check, const MetaCardModel& card, const MetaCards& materials)
    : NeedGold(check.CalculateNeedGold(card, static_cast<int>(materials.size()))),
      EXP(check.CalculateObtainEXPAfter(card, materials)),
      ActualEXP(check.CalculateActualObtainEXPAfter(card, materials)),
      Level(check.CalculateAtainLevelAfter(card, materials)),
      NextLevelEXP(check.CalculateNextLevelEXPAfter(card, materials)),
      EXPProgress(check.CalculateEXPProgressAfter(card, materials)),
      SkillLevelUpRate(check.CalculatePrimarySkillLevelUpRate(card, materials)),
      ComboSkillLevelUpRate(check.CalculateSecondarySkillLevelUpRate(card, materials)),
      HPPlus(check.CalculateAvailableHPPlus(card, materials)),
      ATKPlus(check.CalculateAvailableATKPlus(card, materials)),
      HP(check.CalculateHpAfter(card, materials)),
      ATK(check.CalculateAtkAfter(card, materials)) {}

// --- The selection

bool PowerUpMaterials::Contains(std::string_view cardUqId) const {
  return std::ranges::find(cards_, cardUqId, &ICard::UqId) != cards_.end();
}

// Another copy of a card already chosen is taken even when MaxSelected() holds, because the
// comparison goes by Id and not by UqId.
bool PowerUpMaterials::Accepts(const MetaCardModel& card) const {
  return std::ranges::find(cards_, card.Id, &ICard::Id) != cards_.end() || !MaxSelected();
}

// The selection itself stays as it was. Adding a card that is already in it gives an equal copy
// and does not throw, since its Id is found by Accepts.
PowerUpMaterials PowerUpMaterials::Add(const MetaCard& card) const {
  if (!Accepts(*card)) throw PowerUpMaterialMaxException();
  PowerUpMaterials added = *this;
  if (!Contains(card->UqId)) added.cards_.push_back(card);
  return added;
}

PowerUpMaterials PowerUpMaterials::Remove(const MetaCardModel& card) const {
  PowerUpMaterials left = *this;
  std::erase_if(left.cards_, [&](const MetaCard& chosen) { return chosen->UqId == card.UqId; });
  return left;
}

// Drops what has left the box or become protected since it was chosen. Cards from the bank are
// kept, as they are not looked for in the box.
PowerUpMaterials PowerUpMaterials::Filter(const CardBoxModel& cardBox) const {
  PowerUpMaterials left = *this;
  std::erase_if(left.cards_, [&](const MetaCard& chosen) {
    // Protection is read from the box's card, because the chosen one may have been picked before
    // the change.
    const MetaCard owned = cardBox.Item(chosen->UqId);
    return !chosen->HasCardBankUqId() && (!owned || owned->IsProtect);
  });
  return left;
}

// The counterpart of BankCards: between them the two cover the whole selection without overlap.
MetaCards PowerUpMaterials::PosessionCards() const {
  MetaCards owned = cards_;
  std::erase_if(owned, [](const MetaCard& card) { return card->HasCardBankUqId(); });
  return owned;
}

// One entry for each card id, with its number of copies: three of one card and one of another make
// two entries, counted 3 and 1.
std::vector<CardBankCardModel> PowerUpMaterials::BankCards() const {
  std::vector<CardBankCardModel> entries;
  for (const MetaCard& card : cards_) {
    if (!card->HasCardBankUqId()) continue;
    const auto known = std::ranges::find(entries, card->Id, &CardBankCardModel::CardId);
    // The reference is used up within this round, before a further emplace_back can move the
    // entries.
    CardBankCardModel& entry = known != entries.end() ? *known : entries.emplace_back(JsonNode());
    entry.CardId = card->Id;
    ++entry.Count;
  }
  return entries;
}

// Of several copies the one chosen first is kept, and the order of choosing stays.
MetaCards PowerUpMaterials::GroupedCards() const {
  MetaCards firsts;
  for (const MetaCard& card : cards_) {
    if (std::ranges::find(firsts, card->Id, &ICard::Id) == firsts.end()) firsts.push_back(card);
  }
  return firsts;
}

// --- The rules

PowerUpMaterialValidator::PowerUpMaterialValidator(const PowerUpCheckModel& check, const MetaCardModel& powerUpCard,
                                                   const PowerUpMaterials& materials)
    : check_(check),
      card_(powerUpCard),
      materials_(materials),
      skillRate_(check.CalculatePrimarySkillLevelUpRate(card_, materials.Cards())),
      comboSkillRate_(check.CalculateSecondarySkillLevelUpRate(card_, materials.Cards())),
      willBeMaxLevel_(card_.IsMaxLevel() || check.CalculateAtainLevelAfter(card_, materials.Cards()) >= card_.MaxLevel),
      addableHPPlus_(check.AddablePlusHP(card_, materials.Cards())),
      addableATKPlus_(check.AddablePlusATK(card_, materials.Cards())) {}

// True while anything is left to gain: the level, a skill or a plus. A rate of -1 is a skill that
// cannot rise, and 1 or more is already certain, so neither counts; 0 does, as a fitting material
// may still help.
bool PowerUpMaterialValidator::IsNotMaxLevel() const {
  const auto canRise = [](double rate) { return rate >= 0 && rate < 1; };
  return !willBeMaxLevel_ || canRise(skillRate_) || canRise(comboSkillRate_) || addableHPPlus_ || addableATKPlus_;
}

CardDisableReason PowerUpMaterialValidator::Validate(const IDeckStore& deckStore, const LoginUserModel& user,
                                                     const MetaCard& newMaterial) const {
  using enum CardDisableReason;
  // The first reason that holds is the answer, so the order of these checks decides what the
  // player is told when several apply.
  if (newMaterial->UqId == card_.UqId) return POWERUP_TARGET;
  if (!IsNotMaxLevel()) return MAX_LEVEL;
  if (newMaterial->IsProtect) return PROTECTED;
  // The decks are checked against the present materials and the new one together, since cards that
  // can be spared singly may not be spared at once.
  MetaCards spent = materials_.Cards();
  spent.push_back(newMaterial);
  if (!deckStore.IsCreatableNormalDeck(spent)) return DECK;
  if (deckStore.IsUsingLeaderCard(*newMaterial)) return LEADER;
  if (user.Favorite.IsExist(*newMaterial)) return FAVORITE;
  if (!materials_.Accepts(*newMaterial)) return MAX_SELECTED;
  if (PowerUpValidator::IsShortGold(check_, card_, materials_, user.Gold)) return SHORT_GOLD;
  return GetDisableUselessReasons(*newMaterial).empty() ? OK : USELESS;
}

std::vector<DisableUselessReason> PowerUpMaterialValidator::GetDisableUselessReasons(
    const MetaCardModel& newMaterial) const {
  using namespace PowerUpValidator;
  using enum DisableUselessReason;
  // An empty list means that the card is of use, and Validate turns it into OK.
  const bool forSkill = IsValidSkillLevelUpMaterial(card_, newMaterial);
  const bool forCombo = IsValidComboSkillLevelUpMaterial(card_, newMaterial);
  const bool skillIsMax = IsMaxLevelSkill(card_.Skill_Primary.get());
  const bool comboIsMax = IsMaxLevelSkill(card_.Skill_Secondary.get());
  const bool raisesSkill = forSkill && !skillIsMax && skillRate_ < 1;
  const bool raisesCombo = forCombo && !comboIsMax && comboSkillRate_ < 1;
  // While the level can still rise, or this card improves the chance of a skill, nothing further
  // needs looking at. Past this point just a plus can make the card worthwhile.
  if (!willBeMaxLevel_ || raisesSkill || raisesCombo) return {};

  const bool givesHP = check_.HasHPlusSkillAndValid(newMaterial, card_);
  const bool givesATK = check_.HasATKPlusSkillAndValid(newMaterial, card_);
  const bool noPlus = !givesHP && !givesATK;
  const bool raisesHP = givesHP && addableHPPlus_, raisesATK = givesATK && addableATKPlus_;
  // The kind is tested along with the tribe, so that a skill which gives no plus is not reported
  // as meant for others.
  const auto isForOtherTribe = [&](bool (*isOfKind)(const ISkillDef*)) {
    return EitherSkill(newMaterial,
                       [&](const ISkillDef* skill) { return isOfKind(skill) && !ValidateTargetTribe(skill, card_); });
  };
  // Reasons about level and skills are held back if the card gives a fitting plus, and a full plus
  // is not reported while the other can still rise: with HP full and attack open, a card that
  // gives both yields no reason and is accepted. A card whose HP plus is for another tribe gets
  // both LV_MAX and PLUS_HP_TRIBE_ERROR if HP has room and it raises nothing else.
  return ThoseThatHold<DisableUselessReason>({
      {LV_MAX, noPlus},
      {SKILL_LV_MAX, noPlus && forSkill && skillIsMax},
      {SKILL_RATE_MAX, noPlus && forSkill && skillRate_ >= 1},
      {COMBO_SKILL_LV_MAX, noPlus && forCombo && comboIsMax},
      {COMBO_SKILL_RATE_MAX, noPlus && forCombo && comboSkillRate_ >= 1},
      {PLUS_HP_MAX, givesHP && !addableHPPlus_ && !raisesATK},
      {PLUS_ATK_MAX, givesATK && !addableATKPlus_ && !raisesHP},
      {PLUS_ATK_TRIBE_ERROR, isForOtherTribe(IsATKPlusSkill) && addableATKPlus_ && !raisesHP},
      {PLUS_HP_TRIBE_ERROR, isForOtherTribe(IsHPPlusSkill) && addableHPPlus_ && !raisesATK},
  });
}

namespace PowerUpValidator {

// Not the opposite of IsRealSkill: a null pointer gives false in both.
bool IsNullSkill(const ISkillDef* skill) {
  return skill && skill->IsNull();
}

// An absent skill counts as being at its highest level, so that a card with one skill can be fully
// grown.
bool IsMaxLevelSkill(const ISkillDef* skill) {
  return !IsRealSkill(skill) || skill->IsMaxLevel();
}

// The levels may differ; the id alone decides.
bool IsNotNullAndSameSkill(const ISkillDef* skill1, const ISkillDef* skill2) {
  return IsRealSkill(skill1) && IsRealSkill(skill2) && skill1->Id == skill2->Id;
}

// "HAUP_" does not contain "HUP_", so it needs a test of its own.
bool IsHPPlusSkill(const ISkillDef* skill) {
  return skill && (Contains(skill->Id, "HUP_") || Contains(skill->Id, "HAUP_"));
}

bool IsATKPlusSkill(const ISkillDef* skill) {
  return skill && Contains(skill->Id, "AUP_");  // "HAUP_" gives both
}

// A skill that names no tribe is for all of them, while an absent skill fits no card.
bool ValidateTargetTribe(const ISkillDef* materialSkill, GrowthCard baseCard) {
  if (!IsRealSkill(materialSkill)) return false;
  const Tribe tribe = SkillParamParser::Parse("tribe", materialSkill->Param, Tribe::ALL);
  return tribe == Tribe::ALL || tribe == baseCard.Tribe;
}

// Looks at the kind alone. Whether the plus suits a given base card is left to
// ValidateTargetTribe.
bool ValidatePlusSkillCard(GrowthCard card) {
  return EitherSkill(card, IsHPPlusSkill) || EitherSkill(card, IsATKPlusSkill);
}

// True whatever the base card is; the fit is checked by ValidateSkillFairy and
// ValidateComboSkillFairy.
bool IsSkillFairyCard(GrowthCard card) {
  return EitherSkill(
      card, [](const ISkillDef* skill) { return skill && SkillExtendUtils::GetExtentionInfo(*skill).IsAvarable; });
}

float GetSkillFairyLevelUpRate(GrowthCard baseCard, GrowthCard material) {
  return FairyRate(baseCard, material, SKILL_SLOT);
}

float GetComboSkillFairyLevelUpRate(GrowthCard baseCard, GrowthCard material) {
  return FairyRate(baseCard, material, COMBO_SLOT);
}

bool ValidateSkillFairy(GrowthCard baseCard, GrowthCard material) {
  return GetSkillFairyLevelUpRate(baseCard, material) > 0;
}

bool ValidateComboSkillFairy(GrowthCard baseCard, GrowthCard material) {
  return GetComboSkillFairyLevelUpRate(baseCard, material) > 0;
}

// These are the two ways in which a material adds to the sum in SkillLevelUpRate. A base skill
// that is already at its highest level is not ruled out here, so callers check that themselves.
bool IsValidSkillLevelUpMaterial(GrowthCard baseCard, GrowthCard material) {
  return HasSameSkill(baseCard, material, SKILL_SLOT) || ValidateSkillFairy(baseCard, material);
}

bool IsValidComboSkillLevelUpMaterial(GrowthCard baseCard, GrowthCard material) {
  return HasSameSkill(baseCard, material, COMBO_SLOT) || ValidateComboSkillFairy(baseCard, material);
}

// Reinforce cards are refused as targets before their level is looked at. Others are refused when
// the level, both skills and both plus values are all at their maximum; one of them short is
// enough for OK.
CardDisableReason GetPowerUpDisableReason(GrowthCard card) {
  if (IsReinforceCard(card)) return CardDisableReason::REINFORCE_CARDTYPE;
  const bool isGrown = card.IsMaxLevel() && IsMaxLevelSkill(card.Skill_Primary.get()) &&
                       IsMaxLevelSkill(card.Skill_Secondary.get()) && card.IsMaxHPPlus() && card.IsMaxAttackPlus();
  return isGrown ? CardDisableReason::MAX_LEVEL : CardDisableReason::OK;
}

// Reckons with one material more than is chosen, the one about to be added. For a card of level 10
// with two chosen and both factors 1, the price is 100 * 3 * 10 = 3000, so 2500 gold gives 500.
// Zero or less means there is enough.
std::int64_t ShortGold(const PowerUpCheckModel& check, GrowthCard powerUpCard, const PowerUpMaterials& materials,
                       std::int64_t gold) {
  return check.CalculateNeedGold(powerUpCard, materials.Count() + 1) - gold;
}

bool IsShortGold(const PowerUpCheckModel& check, GrowthCard powerUpCard, const PowerUpMaterials& materials,
                 std::int64_t gold) {
  return ShortGold(check, powerUpCard, materials, gold) > 0;
}

std::vector<PowerUpMaterialStatus> GetPowerUpMaterialStatusWhenChecked(
    const IDeckStore& deckStore, const LoginUserModel& user, GrowthCard powerUpCard, GrowthCard material,
    ImmutableBeforeAfterModel<double> skillRate, ImmutableBeforeAfterModel<double> comboSkillRate) {
  using enum PowerUpMaterialStatus;
  const bool forSkill = IsValidSkillLevelUpMaterial(powerUpCard, material);
  const bool forCombo = IsValidComboSkillLevelUpMaterial(powerUpCard, material);
  const bool isFittingFairy =
      ValidateSkillFairy(powerUpCard, material) || ValidateComboSkillFairy(powerUpCard, material);
  // Warns when the chance was certain before this material and still grew, so that its share is
  // wasted: 1.05 to 1.2 does, 0.9 to 1.05 does not.
  const auto wasCertain = [](const auto& rate) { return rate.Before >= 1 && rate.Before < rate.After; };
  return ThoseThatHold<PowerUpMaterialStatus>({
      {USING_DECK, deckStore.ContainsCardInDeck(material.UqId)},
      {USING_HELPER, user.Helper && user.Helper->IsExist(material)},
      {ALERT_MISMATCH_TRIBE_SKILL_FAIRY, IsSkillFairyCard(material) && !isFittingFairy},
      {ALERT_MAX_SKILL, forSkill && IsMaxLevelSkill(powerUpCard.Skill_Primary.get())},
      {ALERT_MAX_COMBO_SKILL, forCombo && IsMaxLevelSkill(powerUpCard.Skill_Secondary.get())},
      {ALERT_MAX_SKILL_RATE, forSkill && wasCertain(skillRate)},
      {ALERT_MAX_COMBO_SKILL_RATE, forCombo && wasCertain(comboSkillRate)},
  });
}

std::vector<PowerUpMaterialStatus> GetPowerUpMaterialStatusWhenCheckedPlus(GrowthCard baseCard, GrowthCard material,
                                                                           int addHPPlus, int addATKPlus,
                                                                           int currentHPPlus, int currentATKPlus) {
  using enum PowerUpMaterialStatus;
  const bool fits = EitherSkill(material, [&](const ISkillDef* skill) { return ValidateTargetTribe(skill, baseCard); });
  // The room is that of the base card before any material. With 180 of 200 it is 20: a
  // currentHPPlus of 30 then gives OVERFLOW_HP_PLUS and one of 20 does not. Without room the
  // ALREADY case applies instead, so the two exclude each other for the same plus.
  const int hpRoom = baseCard.MaxHPPlus - baseCard.HPPlus, atkRoom = baseCard.MaxAttackPlus - baseCard.AttackPlus;
  return ThoseThatHold<PowerUpMaterialStatus>({
      {HAS_PLUS, material.HPPlus > 0 || material.AttackPlus > 0},
      {ALERT_MISMATCH_TRIBE_PLUS, ValidatePlusSkillCard(material) && !fits},
      {ALREADY_OVERFLOW_HP_PLUS, addHPPlus > 0 && hpRoom <= 0},
      {ALREADY_OVERFLOW_ATK_PLUS, addATKPlus > 0 && atkRoom <= 0},
      {OVERFLOW_HP_PLUS, addHPPlus > 0 && hpRoom > 0 && hpRoom < currentHPPlus},
      {OVERFLOW_ATK_PLUS, addATKPlus > 0 && atkRoom > 0 && atkRoom < currentATKPlus},
  });
}

}  // namespace PowerUpValidator

// --- Lists of materials

bool PowerUpMaterialSameSkillService::SameSkillCardExists(const MetaCard& powerUpCard, const MetaCards& cards,
                                                          const CardBankModel& cardBank) const {
  const CardBoxState state = SameSkillCardBoxState(powerUpCard);
  // The card itself is left out by its UqId, so a second copy of it does count.
  const auto isAnother = [&](const MetaCard& card) { return card->UqId != powerUpCard->UqId && state.Belongs(*card); };
  // One copy of each bank card is enough to answer whether any exists, so the counts are lowered
  // in this copy of the list.
  std::vector<CardBankCardModel> oneOfEach = cardBank.Cards();
  for (CardBankCardModel& entry : oneOfEach) entry.Count = 1;
  return std::ranges::any_of(cards, isAnother) || !converter_.ToMetaCards(oneOfEach, state.Belongs).empty();
}

PowerUpMaterialSameSkillService::Found PowerUpMaterialSameSkillService::SameSkillCards(
    const MetaCard& powerUpCard, const MetaCards& cards, const CardBankModel& cardBank) const {
  const CardBoxState state = SameSkillCardBoxState(powerUpCard);
  const auto ordered = [&](const MetaCards& all) {
    MetaCards found = state.Filter(CardSort::LEVEL, nullptr, all);
    // False sorts before true: cards of the same root come first, then those that are no fairies,
    // then the higher rarity. The sort must be stable to keep the order by level from Filter among
    // equals.
    std::ranges::stable_sort(found, {}, [&](const MetaCard& card) {
      return std::tuple(card->RootCardId != powerUpCard->RootCardId, PowerUpValidator::IsSkillFairyCard(*card),
                        -static_cast<int>(card->Rarity));
    });
    return found;
  };
  return {ordered(cards), ordered(converter_.ToMetaCards(cardBank.Cards(), state.Belongs))};
}

CardBoxState CardBoxReinforceState() {
  CardBoxState state;
  state.Belongs = IsReinforceCard;
  return state;
}

// The tribe is captured by value, because the predicate outlives this call.
CardBoxState HelperEditCardBoxReinforceState(Tribe tribe) {
  CardBoxState state;
  state.Belongs = [tribe](GrowthCard card) { return card.Tribe == tribe && IsReinforceCard(card); };
  return state;
}

// The predicate shares ownership of the target card, which therefore lives as long as the state
// does. A match in either skill slot is enough.
CardBoxState SameSkillCardBoxState(MetaCard targetCard) {
  CardBoxState state;
  state.Belongs = [target = std::move(targetCard)](GrowthCard card) {
    return PowerUpValidator::IsValidSkillLevelUpMaterial(*target, card) ||
           PowerUpValidator::IsValidComboSkillLevelUpMaterial(*target, card);
  };
  return state;
}

}  // namespace game
