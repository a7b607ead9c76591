/*
 * Builds the card records used outside battle, from a master row or from JSON, and copies, renames
 * and compares them. FromMaster and ListFromMaster instead hand their nodes to a shared generator,
 * which Inject must have set before. Skills hang on a card by shared pointers and carry its UqId,
 * so copying and renaming have to reach into them as well. Questions about evolutions take the
 * current time from the caller.
 */
#include "game/definitions/cards/meta_card.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <tuple>

#include "engine/base/saturate.h"
#include "engine/run/loop_state.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/battles/corvane_utils.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/card_json.h"
#include "game/definitions/cards/card_master.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {
namespace {

struct Injected {
  std::shared_ptr<const CardGeneratorFacade> generator;
};

// The skills must follow the card's new id; a card may lack either of them.
void Rename(ICard& card, std::string uqId) {
  card.UqId = std::move(uqId);
  for (ISkillDef* skill : {card.Skill_Primary.get(), card.Skill_Secondary.get()}) {
    if (skill) skill->Override_UqId(card.UqId);
  }
}

// Compares the contents when both skills exist; otherwise they are the same only if both are null.
bool IsSameSkill(const std::shared_ptr<ISkillDef>& a, const std::shared_ptr<ISkillDef>& b) {
  return a && b ? *a == *b : a == b;
}

}  // namespace

// A master row without an evolution state arrives here as 0 and so becomes UNKNOWN, like any other
// number outside 1 to 3.
EvolutionType ParseEvolutionTypeByInt(int masterNumber) {
  switch (masterNumber) {
    case 1:
      return EvolutionType::NORMAL;
    case 2:
      return EvolutionType::COMBAT;
    case 3:
      return EvolutionType::HYPER;
    default:
      return EvolutionType::UNKNOWN;
  }
}

DeckLimitCardId::DeckLimitCardId(std::string_view value) : value_(value) {
  if (value.empty()) throw std::invalid_argument("valueはnullではいけません。");
}

// The maximum values are worked out here, not read: with a base of 100, a coefficient of 2.5, a
// MaxLevel of 11 and a plus of 10, MaxHP is 100 + 25 + 10 = 135. The sums saturate rather than
// overflow. Optional numbers that are absent become 0. Skills are not set here.
MetaCardModel::MetaCardModel(const CardDTO& row)
    : RootCardId(row.RootId),
      OriginalId(row.OriginalId),
      KanaName(row.Kana),
      Document(row.Document),
      VoiceActor(row.VoiceActor),
      NotificationTargetCardId(row.NotificationTargetCardId),
      IntroVoiceNum(row.CvIntroVoiceNum.value_or(0)),
      OriginalCost(row.Cost),
      DeckLimitCount(row.DeckLimitCount),
      ReleaseTime(static_cast<double>(row.ReleaseDt.value_or(0))),
      SpecialEXP(row.SpecialExp),
      BaseEXP(static_cast<float>(row.BaseExp)),
      CoefficientNeedPowerUpGold(row.CoefficientNeedPowerUpGold),
      SalePrice(row.SalePrice),
      SaleReverseCoin(row.SaleReverseCoin),
      MaxHP(SaturatedSum(row.MaxHpPlus, AmountAtLevel(row.BaseHp, row.CoefficientHp, row.MaxLevel))),
      MaxHPPlus(row.MaxHpPlus),
      MaxAttack(SaturatedSum(row.MaxAttackPlus, AmountAtLevel(row.BaseAttack, row.CoefficientAttack, row.MaxLevel))),
      MaxAttackPlus(row.MaxAttackPlus),
      EvolutionState(ParseEvolutionTypeByInt(row.EvolutionState.value_or(0))),
      IsEvolutionMaterial(row.IsEvolutionMaterial),
      GeneralEvolutionFromTime(row.GeneralEvolutionStartDt) {
  // Id belongs to the base class, and inherited members can't stand in the initializer list.
  Id = row.Id;
  AssetId = row.AssetId;
  Name_JP = row.Name;
  Tribe = static_cast<game::Tribe>(row.Element);
  Cost = row.Cost;
  Rarity = static_cast<game::Rarity>(row.Rarity);
  CardType = row.Type;
  ReferenceNo = row.No;
  MaxLevel = row.MaxLevel;
  CharacterVoice = row.CvType;
  HasRichVoice = row.CvRich;
  VoiceToTime = static_cast<double>(row.VoiceEndDt.value_or(0));
}

// Parse runs first, since the skills below are read with UqId and some fields, such as Cost, are
// then set anew.
MetaCardModel::MetaCardModel(const JsonNode& node) {
  Parse(node);
  if (node.Has("generative_card")) {  // outside a battle the cards that it brings into play are records too
    // The generated cards must be built before the skills, which receive them. Each is made by
    // this same constructor, so cards nested deeper are read in turn.
    SummonedCards cards{this, {}};
    for (const JsonNode& item : node["generative_card"].Items())
      cards.Cards.push_back(std::make_shared<MetaCardModel>(item));
    Skill_Primary = ReadSkill(node["skill1"], UqId, true, cards);
    Skill_Secondary = ReadSkill(node["skill2"], UqId, false, cards);
  }
  // The 64-bit zero is both the fallback and what makes these amounts be read as 64-bit numbers.
  const auto wide = [&](std::string_view key) { return AppModel::ParseJSONValue(node, key, std::int64_t{0}); };
  RootCardId = CardText(node["root_card_id"]);
  OriginalId = CardText(node["original_id"]);
  KanaName = CardText(node["card_kana"]);
  NotificationTargetCardId = CardText(node["notification_target_card_id"]);
  IntroVoiceNum = CardInteger(node["cv_introvoicenum"]);
  // Both start equal here, as they do for a master row.
  Cost = OriginalCost = CardInteger(node["cost"]);
  DeckLimitCount = CardInteger(node["deck_limit_count"]);
  ReleaseTime = JsonNodeUtils::ToValue(node["release_time"], 0.0);

  EXP = CardInteger(node["exp"]);
  EXPProgress = JsonNodeUtils::ToValue(node["exp_progress"], 0.0f);
  NextLevelEXP = wide("next_level_exp");
  CurrentLevelEXP = wide("curr_level_exp");
  SpecialEXP = wide("special_exp");
  BaseEXP = static_cast<float>(wide("base_exp"));
  CoefficientNeedPowerUpGold = AppModel::ParseJSONValue(node, "coefficient_need_power_up_gold", 1.0f);
  SalePrice = wide("sale_price");
  SaleReverseCoin = wide("sale_reverse_coin");

  HPPlus = CardInteger(node["hp_plus"]);
  AttackPlus = CardInteger(node["attack_plus"]);
  MaxHP = CardInteger(node["max_hp"]);
  MaxHPPlus = CardInteger(node["max_hp_plus"]);
  MaxAttack = CardInteger(node["max_attack"]);
  MaxAttackPlus = CardInteger(node["max_attack_plus"]);

  EvolutionState = AppModel::ParseEnum(node, "evolution_type", EvolutionType::UNKNOWN);
  for (const JsonNode& item : node["evolution_card"].Items()) {
    EvolutionCards.push_back({CardText(item["card_id"]),
                              AppModel::ParseEnum(item, "evolution_type", EvolutionType::UNKNOWN),
                              JsonNodeUtils::ToValue(item["release_time"], 0.0)});
  }
  IsEvolutionMaterial = CardFlag(node["is_evolution_material"]);

  GetTime = JsonNodeUtils::ToValue(node["get_time"], 0.0);
  IsNew = CardFlag(node["is_new"]);
  IsProtect = CardFlag(node["is_protect"]);
  IsFirstGet = CardFlag(node["is_first_get"]);
}

MetaCard MetaCardModel::FromMaster(const JsonNode& node) {
  return Generator().CreateMetaCard(node);
}

MetaCards MetaCardModel::ListFromMaster(const JsonNode& array) {
  MetaCards cards;
  cards.reserve(array.Count());
  for (const JsonNode& node : array.Items()) cards.push_back(FromMaster(node));
  return cards;
}

// Replaces the earlier generator; injecting null makes Generator throw again.
void MetaCardModel::Inject(std::shared_ptr<const CardGeneratorFacade> generator) {
  LoopState<Injected>().generator = std::move(generator);
}

// The reference does not keep the generator alive, so it should not be held across another Inject.
const CardGeneratorFacade& MetaCardModel::Generator() {
  const auto& generator = LoopState<Injected>().generator;
  if (!generator) throw std::logic_error("No generator of cards has been injected");
  return *generator;
}

// Built once and shared by all callers, so a change to it would show everywhere; Clone it first.
// Its reference number is the largest int, far above the 9999 up to which CardMasterRegistry
// counts a card as released.
const MetaCard& MetaCardModel::UnreleasedCard() {
  static const MetaCard card = std::make_shared<MetaCardModel>(JsonNode::Parse(R"({"card_reference_no":2147483647})"));
  return card;
}

// Copying the members alone would leave both cards pointing at the same skills, so those are
// cloned separately.
MetaCard MetaCardModel::Clone() const {
  auto copy = std::make_shared<MetaCardModel>(*this);
  if (Skill_Primary) copy->Skill_Primary = Skill_Primary->Clone();
  if (Skill_Secondary) copy->Skill_Secondary = Skill_Secondary->Clone();
  return copy;
}

// Only the copy is changed. A replacement skill is put in as it is, not cloned, so it stays shared
// with `adjust`.
MetaCard MetaCardModel::CloneWithSkillAdjust(const CardSkillAdjust* adjust) const {
  MetaCard copy = Clone();
  copy->Skill_Primary = ValidSkill(copy->Skill_Primary, adjust);
  copy->Skill_Secondary = ValidSkill(copy->Skill_Secondary, adjust);
  return copy;
}

// Keeps the given skill when there is no adjustment, no real skill, or no replacement for its
// slot. The slot is decided by the skill's own IsPrimary, not by the member that holds it.
std::shared_ptr<ISkillDef> MetaCardModel::ValidSkill(const std::shared_ptr<ISkillDef>& skill,
                                                     const CardSkillAdjust* adjust) {
  if (!adjust || !skill || skill->IsNull()) return skill;
  const std::shared_ptr<ISkillDef>& adjusted = skill->IsPrimary ? adjust->Primary : adjust->Secondary;
  return adjusted ? adjusted : skill;
}

// Only the primary skill can lead to a next form. The result is null if that skill is no
// metamorphosis root, if no generated card has the wanted id, or if the first one that has it is
// not a MetaCardModel.
MetaCard MetaCardModel::NextMetamorphosisCard() const {
  if (!Skill_Primary || !Skill_Primary->IsMetamorphosisRoot) return nullptr;
  for (const std::shared_ptr<ICard>& card : Skill_Primary->GenerativeCards) {
    if (card->Id == Skill_Primary->MetamorphosisId) return std::dynamic_pointer_cast<MetaCardModel>(card);
  }
  return nullptr;
}

// Levels start from 1, so only a higher one counts as growth, for the card as for its skills.
bool MetaCardModel::IsPowerUp() const {
  const auto hasGrown = [](const std::shared_ptr<ISkillDef>& skill) { return skill && skill->Level > 1; };
  return HPPlus > 0 || AttackPlus > 0 || Level > 1 || hasGrown(Skill_Primary) || hasGrown(Skill_Secondary);
}

// An evolution counts from the very moment of its release.
int MetaCardModel::GetEvolutionCardsCount(double now) const {
  return static_cast<int>(
      std::ranges::count_if(EvolutionCards, [now](const auto& card) { return card.ReleaseTime <= now; }));
}

bool MetaCardModel::ExistEvolutionCardByType(double now, EvolutionType type) const {
  return std::ranges::any_of(EvolutionCards,
                             [&](const auto& card) { return card.EvoType == type && card.ReleaseTime <= now; });
}

// Card c01 with number 3 becomes CardBank-c01-3, and its skills take the same id.
void MetaCardModel::SetCardBankUqId(int number) {
  Rename(*this, "CardBank-" + Id + "-" + NumberText(number));
}

void MetaCardModel::SetTempCardUqId(std::string_view type, int number) {
  Rename(*this, "Temp-" + std::string(type) + "-" + Id + "-" + NumberText(number));
}

// Fields outside this comparison, such as IsNew, IsProtect and EvolutionCards, may differ between
// equal cards; a new field takes part only when it is added here.
bool operator==(const MetaCardModel& a, const MetaCardModel& b) {
  const auto exact = [](const MetaCardModel& c) {
    return std::tie(c.Id, c.UqId, c.Name_JP, c.Tribe, c.Rarity, c.Cost, c.Level, c.ATK, c.HP, c.SpecialEXP, c.EXP,
                    c.CurrentLevelEXP, c.NextLevelEXP, c.SalePrice, c.SaleReverseCoin, c.MaxLevel, c.CardType,
                    c.ReferenceNo, c.IsFirstGet, c.EvolutionState, c.HPPlus, c.AttackPlus, c.MaxHP, c.MaxHPPlus,
                    c.MaxAttack, c.MaxAttackPlus, c.NotificationTargetCardId);
  };
  using namespace CorvaneUtils;
  // The floating-point fields stay out of the tuple, which would compare them bit for exact value.
  return exact(a) == exact(b) && IsEqualsDouble(a.GetTime, b.GetTime) && IsEqualsFloat(a.EXPProgress, b.EXPProgress) &&
         IsEqualsFloat(a.BaseEXP, b.BaseEXP) &&
         IsEqualsFloat(a.CoefficientNeedPowerUpGold, b.CoefficientNeedPowerUpGold) &&
         IsSameSkill(a.Skill_Primary, b.Skill_Primary) && IsSameSkill(a.Skill_Secondary, b.Skill_Secondary);
}

// Level 1 gives the base itself, and each further level adds the coefficient once: base 100 and
// coefficient 2.5 give 125 at level 11. The level is widened before 1 is taken off, so that the
// lowest int can't overflow.
int AmountAtLevel(int base, float coefficient, int level) {
  const float gained = coefficient * static_cast<float>(std::int64_t{level} - 1);
  const float amount = gained + static_cast<float>(base);
  constexpr float MOST = 2147483520.0f;  // the last one that an int holds
  // NaN is caught first, because clamp would let it through and its conversion to int is
  // undefined. Clamping comes before the conversion for the same reason: a float beyond the range
  // of int has no defined result.
  return std::isnan(amount) ? 0 : static_cast<int>(std::nearbyint(std::clamp(amount, -MOST, MOST)));
}

}  // namespace game
