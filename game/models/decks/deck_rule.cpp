/*
 * Reads the rules for a deck from JSON and answers whether cards or whole decks keep to them, and
 * what cost, attack and HP a card has under them. DeckRuleModel holds one small rule object for
 * each kind of limit, and most of those objects can be asked on their own. Several checks come in
 * two forms, one for a finished deck and one for a swap, where the card `before` leaves and
 * `after` comes in. Rules can later be changed in place or cloned with parts taken from another
 * rule, so order matters when these steps are combined.
 */
#include "game/models/decks/deck_rule.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/text.h"
#include "game/base/lists.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/card_master.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"
#include "game/models/decks/mode_rules.h"

namespace game {
namespace {

// Keeps the order of first appearance; a value that is already there is dropped.
template <class T>
void AddOnce(std::vector<T>& list, T value) {
  if (!Holds(list, value)) list.push_back(std::move(value));
}

// How many of the cards that stay in the deck pass the test.
template <class Test>
int CountStaying(const MetaCards& cards, const MetaCardModel* before, Test test) {
  // The leaving card is known by UqId, so another copy of the same card still counts. With no
  // `before`, the whole deck is counted.
  return static_cast<int>(std::ranges::count_if(
      cards, [&](const MetaCard& card) { return !(before && card->UqId == before->UqId) && test(*card); }));
}

// In single precision, rounded down.
int Corrected(int amount, float coefficient) {
  // Converting a float beyond the range of int is undefined, so the result is first held within
  // two thousand million either way, which an int can store. A NaN leaves the amount as it was.
  // For example, 105 with 1.5 gives 157.5 and thus 157.
  constexpr float limit = 2e9f;
  const float corrected = std::floor(static_cast<float>(amount) * coefficient);
  return std::isnan(corrected) ? amount : static_cast<int>(std::clamp(corrected, -limit, limit));
}

// A coefficient that isn't given counts as 1, which leaves the value unchanged.
ElementCorrectionModel::Coefficients ReadCoefficients(const JsonNode& node, const std::string& tribe) {
  return {AppModel::ParseJSONValue(node, tribe + "_hp_coefficient", 1.0f),
          AppModel::ParseJSONValue(node, tribe + "_attack_coefficient", 1.0f)};
}

// A card with two aura skills still counts once towards an aura limit.
bool HasAura(const MetaCardModel& card) {
  return (card.Skill_Primary && card.Skill_Primary->IsAura) || (card.Skill_Secondary && card.Skill_Secondary->IsAura);
}

}  // namespace

ElementCorrectionModel::ElementCorrectionModel(const JsonNode& node)
    : ElementCorrectionID(node["element_correction_id"].Value()),
      God(ReadCoefficients(node, "god")),
      Evil(ReadCoefficients(node, "evil")),
      Dragon(ReadCoefficients(node, "dragon")) {}

// The JSON's "evil" values serve Tribe::DEMON. A tribe other than these three gets default
// coefficients.
ElementCorrectionModel::Coefficients ElementCorrectionModel::Of(Tribe tribe) const {
  return tribe == Tribe::GOD ? God : tribe == Tribe::DEMON ? Evil : tribe == Tribe::DRAGON ? Dragon : Coefficients();
}

int ElementCorrectionModel::GetSpecialATK(const ICard& card) const {
  return Corrected(card.ATK, Of(card.Tribe).Attack);
}
int ElementCorrectionModel::GetSpecialHP(const ICard& card) const {
  return Corrected(card.HP, Of(card.Tribe).HP);
}

// A release time of -1 marks a bound that wasn't given; the checks below tell the two sorts of cut
// apart by that sign.
ImmutableDeckCostCutModel::ImmutableDeckCostCutModel(const JsonNode& node)
    : Type(AppModel::ParseJSONValue(node, "type", ALL_TYPE)),
      Rarity(AppModel::ParseEnum(node, "rarity", game::Rarity::UNKNOWN)),
      CostCut(AppModel::ParseJSONValue(node, "cost_cut", 0)),
      CardId(TextIfSent(node["card_id"])),
      Card(node["card"].Kind() == JsonKind::Object ? MetaCardModel::FromMaster(node["card"]) : nullptr),
      ReleaseFromTime(AppModel::ParseJSONValue(node, "release_from_time", -1.0)),
      ReleaseToTime(AppModel::ParseJSONValue(node, "release_to_time", -1.0)) {}

// One match is enough: a cut that names both a card id and a rarity applies to that card and also
// to the cards of that rarity.
bool ImmutableDeckCostCutModel::Validate(std::string_view cardId, int cardType, game::Rarity rarity,
                                         double releaseTime) const {
  return IsSameTypeAndRarity(cardType, rarity) || IsSameCardId(cardId) || ValidateReleaseTime(releaseTime, rarity);
}

// Applies only to cuts without release times, since otherwise a cut meant for one period would
// reach every card of the rarity. A cut with an unknown rarity matches nothing here.
bool ImmutableDeckCostCutModel::IsSameTypeAndRarity(int cardType, game::Rarity rarity) const {
  return ReleaseFromTime < 0 && ReleaseToTime < 0 && Rarity != game::Rarity::UNKNOWN && Rarity == rarity &&
         (Type == ALL_TYPE || Type == cardType);
}

// The start belongs to the period and the end doesn't: from 100 to 200, a card released at 100
// matches and one at 200 does not. The card type plays no part here.
bool ImmutableDeckCostCutModel::ValidateReleaseTime(double releaseTime, game::Rarity rarity) const {
  return ReleaseFromTime >= 0 && Rarity == rarity && ReleaseFromTime <= releaseTime && releaseTime < ReleaseToTime;
}

// --- Lists of cards

GloryModeBanCardRule::GloryModeBanCardRule(const JsonNode& node, const std::string& keyPrefix)
    : BanCardIds(TextsOfArray(node[keyPrefix + "ban_card_id"])) {
  if (const auto number = TextIfSent(node[keyPrefix + "ban_card_no_from"]))
    BanCardReferenceNoFrom = ReadNumber<int>(*number);
  // The optional stays empty if the key wasn't sent, and AllBanCardIds then bans nothing by time.
  // A time of 0 is a real bound.
  if (const auto time = TextIfSent(node[keyPrefix + "ban_card_releasedt_from"]))
    BanCardReleasedtFrom = ReadNumber<double>(*time);
}

std::vector<std::string> GloryModeBanCardRule::AllBanCardIds(const std::vector<const CardDTO*>& releasedCards) const {
  std::vector<std::string> ids;
  for (const CardDTO* row : releasedCards) {
    // A card released exactly at the bound is banned too. A row without a release date is never
    // banned by time, only by its id.
    if (BanCardReleasedtFrom && row->ReleaseDt && static_cast<double>(*row->ReleaseDt) >= *BanCardReleasedtFrom)
      ids.push_back(row->Id);
  }
  // An id can appear twice, once by time and once by name. That does no harm, as Ban adds each id
  // once and the other lookups only ask whether it is there.
  ids.insert(ids.end(), BanCardIds.begin(), BanCardIds.end());
  return ids;
}

// `gloryMode_` is filled from `gloryModeRule_`, so the latter must be declared first in the class.
DeckBanCardRule::DeckBanCardRule(const JsonNode& node)
    : gloryModeRule_(node, "glory_mode_"), gloryMode_(gloryModeRule_.BanCardIds) {
  for (const char* key : {"skarvel_ban_card_id", "skarvel_round2_ban_card_id"}) Ban(TextsOfArray(node[key]));
  // The copy is taken at this point on purpose of order: `all_` holds just the two skarvel lists
  // so far. Moved below the next loop, it would also take in the other modes' bans.
  skarvel_ = all_;
  for (const char* key : {"ikusa_ban_card_id", "royal_battle_ban_card_id", "ban_card_id"}) Ban(TextsOfArray(node[key]));
  Ban(gloryMode_);
}

void DeckBanCardRule::Ban(const std::vector<std::string>& cardIds) {
  for (const std::string& cardId : cardIds) AddOnce(all_, cardId);
}

bool DeckBanCardRule::IsBanCardId(std::string_view cardId) const {
  return Holds(all_, cardId);
}
bool DeckBanCardRule::IsSkarvelBanCard(std::string_view cardId) const {
  return Holds(skarvel_, cardId);
}
bool DeckBanCardRule::IsGloryModeBanCard(std::string_view cardId) const {
  return Holds(gloryMode_, cardId);
}

// Starts from the rule as it was read, so `gloryMode_` is rebuilt and not extended. `all_` only
// grows: ids banned before stay banned in the clone.
DeckBanCardRule DeckBanCardRule::CloneWithReleasdCards(const std::vector<const CardDTO*>& releasedCards) const {
  DeckBanCardRule rule = *this;
  rule.gloryMode_ = gloryModeRule_.AllBanCardIds(releasedCards);
  rule.Ban(rule.gloryMode_);
  return rule;
}

bool DeckLeaderOnlyRule::IsTarget(std::string_view cardId) const {
  return Holds(CardIds, cardId);
}

// Takes the ids of the followers without the leader, because a leader-only card breaks the rule
// just by being among them. An empty rule list is never broken.
bool DeckLeaderOnlyRule::IsViolate(const std::vector<std::string>& followerIds) const {
  return std::ranges::find_first_of(followerIds, CardIds) != followerIds.end();
}

JsonNode DeckLeaderOnlyRule::ToJSONArray() const {
  return ArrayOfTexts(CardIds);
}

bool DeckRequiredCardRule::IsRequiredCard(std::string_view cardId) const {
  return Holds(RequiredCardIds, cardId);
}

// One of the required cards is enough; the deck needn't hold them all.
bool DeckRequiredCardRule::CanJoin(const std::vector<std::string>& cardIds) const {
  return !HasRule() || std::ranges::find_first_of(cardIds, RequiredCardIds) != cardIds.end();
}

// --- Counts

bool DeckAuraLimitCountRule::IsViolate(const MetaCards& cards) const {
  // A finished deck may reach the limit but not pass it: with a limit of 2, two aura cards are
  // fine and three are not.
  return HasRule() && CountStaying(cards, nullptr, HasAura) > LimitCount;
}

// The new card isn't counted yet, hence "at least" and not "more than". With a limit of 2 and two
// aura cards in the deck, swapping one of them for an aura card leaves 1 and is fine, but swapping
// out another card leaves 2 and breaks the rule. A new card without an aura passes even if the
// deck is already over.
bool DeckAuraLimitCountRule::IsViolate(const MetaCardModel* before, const MetaCardModel& after,
                                       const MetaCards& cards) const {
  return HasRule() && HasAura(after) && CountStaying(cards, before, HasAura) >= LimitCount;
}

DeckRarityRule::DeckRarityRule(const JsonNode& node)
    : costMin_(AppModel::ParseJSONValue(node, "cost_min", 0)),
      costMax_(AppModel::ParseJSONValue(node, "cost_max", 0)),
      limit_(AppModel::ParseJSONValue(node, "deck_limit_count", 0)) {
  for (const JsonNode& name : node["rarity"].Items()) {
    const Rarity rarity = AppModel::ParseEnum(name.Value(), Rarity::UNKNOWN);
    // Names that can't be read are dropped. If none is left, the rule targets no card.
    if (rarity != Rarity::UNKNOWN) rarities_.push_back(rarity);
  }
}

std::string DeckRarityRule::Title() const {
  constexpr int anyCost = 999;
  std::vector<std::string> names;
  // Different rarities can share one type name, which should appear only once in the title.
  for (Rarity rarity : rarities_)
    AddOnce(names, std::string(CommonDefinition::GetRarityTypeName(CommonDefinition::GetRarityType(rarity))));
  const std::string limit = Format("{0}は{1}枚", {Join(names, ","), NumberText(limit_)});
  // With the highest cost at `anyCost` the whole cost part is left out, the minimum included.
  // Otherwise 10 and 20 give "10-20", and equal bounds give the one number.
  if (costMax_ == anyCost) return limit;
  return "コスト" + NumberText(costMin_) + (costMin_ == costMax_ ? "" : "-" + NumberText(costMax_)) + "の" + limit;
}

// Goes by OriginalCost and not by Cost, and both bounds are included.
bool DeckRarityRule::IsTarget(const MetaCardModel& card) const {
  return costMin_ <= card.OriginalCost && card.OriginalCost <= costMax_ && Holds(rarities_, card.Rarity);
}

// `cards` must no longer hold the card to be replaced, or its place would count as taken. With a
// limit of 2, a target card fits while at most one other is there.
bool DeckRarityRule::Usable(const MetaCardModel& newCard, const MetaCards& cards) const {
  return !IsTarget(newCard) ||
         CountStaying(cards, nullptr, [this](const MetaCardModel& card) { return IsTarget(card); }) < limit_;
}

MetaCards DeckRarityRule::InvalidCards(const MetaCards& cards) const {
  MetaCards targets = cards;
  std::erase_if(targets, [this](const MetaCard& card) { return !IsTarget(*card); });
  // Returns all the target cards and not just the surplus, since no single one is to blame: three
  // cards under a limit of 2 give all three. Empty means that the rule is kept.
  return std::ssize(targets) > limit_ ? targets : MetaCards();
}

JsonNode DeckRarityRule::ToJSON() const {
  JsonNode rarities = JsonNode::Array();
  for (Rarity rarity : rarities_) rarities.Add(static_cast<int>(rarity));
  return JsonNode::Object({{"rarities", rarities}, {"cost_min", costMin_}, {"cost_max", costMax_}, {"limit", limit_}});
}

DeckRarityRules::DeckRarityRules(const JsonNode& array) {
  for (const JsonNode& rule : array.Items()) Rules.emplace_back(rule);
}

std::vector<DeckRarityRule> DeckRarityRules::GetViolateRules(const MetaCards& cards) const {
  std::vector<DeckRarityRule> broken = Rules;
  std::erase_if(broken, [&](const DeckRarityRule& rule) { return rule.InvalidCards(cards).empty(); });
  return broken;
}

std::vector<DeckRarityRule> DeckRarityRules::GetViolateRules(const MetaCardModel* before, const MetaCardModel& after,
                                                             const MetaCards& cards) const {
  if (!HasRule()) return {};
  MetaCards staying = cards;
  // Removed by UqId before the rules are asked, because Usable counts whatever it is given.
  if (before) std::erase_if(staying, [&](const MetaCard& card) { return card->UqId == before->UqId; });
  std::vector<DeckRarityRule> broken;
  for (const DeckRarityRule& rule : Rules) {
    if (!rule.Usable(after, staying)) broken.push_back(rule);
  }
  return broken;
}

JsonNode DeckRarityRules::ToJSONArray() const {
  JsonNode array = JsonNode::Array();
  for (const DeckRarityRule& rule : Rules) array.Add(rule.ToJSON());
  return array;
}

bool IkusaDeckRarityRule::IsViolate(const MetaCards& cards) {
  const auto isHighest = [](const MetaCardModel& card) {
    return card.Rarity == Rarity::RATE_9 || card.Rarity == Rarity::RATE_9_1;
  };
  // The number must be met exactly, so too few of these cards break the rule just as too many do.
  return CountStaying(cards, nullptr, isHighest) != REQUEST_S_CARD_COUNT;
}

// The JSON says what is allowed while HasRule says what is forbidden, hence the negation. If the
// key is missing, a default of false switches the rule on, and true switches it off.
DeckUnusableOtherTypeRule DeckUnusableOtherTypeRule::Read(const JsonNode& node, bool isAllowedByDefault) {
  return {!AppModel::ParseJSONValue(node, "allow_deck_type_normal", isAllowedByDefault)};
}

bool DeckUnusableOtherTypeRule::Violate(const MetaCards& deck) const {
  return HasRule && DeckTypeSpecification::IsOtherDeck(deck);
}

bool DeckLimitCardPairRule::IsPairs(const MetaCardModel& card1, const MetaCardModel& card2) const {
  // Pairs are looked up by DeckLimitCardId, so cards that share that id are treated alike. A card
  // without an id pairs with nothing.
  if (!HasRule() || !card1.HasId() || !card2.HasId()) return false;
  return Holds(CardPairs.PairCardIds(card1.DeckLimitCardId()), card2.DeckLimitCardId());
}

bool DeckLimitCardPairRule::IsInvalidSameCardPair(const MetaCards& deck) const {
  return std::ranges::any_of(deck, [&](const MetaCard& card) { return IsSameCardPairAlready(deck, *card); });
}

bool DeckLimitCardPairRule::IsInvalidSameCardPair(const MetaCards& deck, const MetaCardModel* before,
                                                  const MetaCardModel& after) const {
  // `before` is compared by address, so it has to be the very object in the deck; a copy with the
  // same UqId would still be checked.
  return std::ranges::any_of(deck, [&](const MetaCard& card) { return card.get() != before && IsPairs(after, *card); });
}

bool DeckLimitCardPairRule::IsSameCardPairAlready(const MetaCards& deck, const MetaCardModel& card) const {
  // The card is passed as both the leaving and the new one, which keeps it from being checked
  // against itself.
  return IsInvalidSameCardPair(deck, &card, card);
}

DeckLimitCountModel::DeckLimitCountModel(const JsonNode& node) {
  using enum RarityType;
  const auto read = [&](std::string_view key, RarityType plain, RarityType plus) {
    // One key sets the limit for the plain and the plus rarity together. Without the key no entry
    // is made, so a sent 0 is a limit of 0 and not the same as no limit.
    if (node.Has(key)) limits_[plain] = limits_[plus] = AppModel::ParseJSONValue(node, key, 0);
  };
  read("s", S, S_plus);
  read("a", A, A_plus);
  read("b", B, B_plus);
  read("c", C, C_plus);
}

bool DeckLimitCountModel::HasRuleAt(RarityType rarity) const {
  return limits_.contains(rarity);
}

// The default applies only to a rarity that has no entry of its own.
int DeckLimitCountModel::GetDeckLimitCount(RarityType rarity, int defaultCount) const {
  const auto found = limits_.find(rarity);
  return found == limits_.end() ? defaultCount : found->second;
}

// --- Whole rules

ClassMatchIkusaDeckRule::ClassMatchIkusaDeckRule(const JsonNode& node)
    : IkusaRuleId(TextIfSent(node["ikusa_rule_id"]).value_or("")),
      DeckRegulation(TextIfSent(node["deck_regulation"]).value_or("")),
      DeckCost(AppModel::ParseJSONValue(node, "deck_cost", 0)),
      BanCardRule(node),
      LeaderOnlyRule{TextsOfArray(node["leader_only_card_id"])},
      AuraLimitCount{AppModel::ParseJSONValue(node, "aura_limit_count", 0)},
      RarityRules(node["card_rarity_rule"]),
      OtherTypeDeck(DeckUnusableOtherTypeRule::Read(node, false)) {
  // These three values are required. A missing cost was read as 0 and is therefore refused along
  // with negative ones.
  if (IkusaRuleId.empty()) throw std::invalid_argument("IkusaRuleIdはnullではいけません。");
  if (DeckRegulation.empty()) throw std::invalid_argument("DeckRegulationはnullではいけません。");
  if (DeckCost <= 0) throw std::invalid_argument("DeckCostは0以下ではいけません。");
}

DeckRuleModel::DeckRuleModel(const JsonNode& node, game::DeckKind deckKind)
    : DeckKind(deckKind),
      DeckRegulation(node["deck_regulation"].Value()),
      IsDeckCostOverRank(!node.Has("deck_cost") && node.Has("deck_cost_over_rank")),
      IsIkusaRule(AppModel::ParseJSONValue(node, "ikusa_rule", false)),
      IsSkarvelRule(AppModel::ParseJSONValue(node, "skarvel_rule", false)),
      ExistsCardDeckAdjust(AppModel::ParseJSONValue(node, "card_deck_adjust", false)),
      DeckLimitCount(node["deck_limit_count"]),
      BanCardRule(node),
      LeaderOnlyRule{TextsOfArray(node["leader_only_card_id"])},
      RequiredCardRule{TextsOfArray(node["required_card_id"])},
      AuraLimitCount{AppModel::ParseJSONValue(node, "aura_limit_count", 0)},
      RarityRules(node["card_rarity_rule"]),
      OtherTypeDeck(DeckUnusableOtherTypeRule::Read(node, true)) {
  // The ikusa rule fixes the cost whatever the JSON says. Otherwise "deck_cost" wins, and
  // "deck_cost_over_rank" is read only when the former is absent.
  DeckCost = IsIkusaRule ? IKUSA_RULE_MAX_COST
                         : AppModel::ParseJSONValue(node, IsDeckCostOverRank ? "deck_cost_over_rank" : "deck_cost", 0);

  for (DeckType type : {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN, DeckType::DECK}) {
    // The ikusa rule needs all four types; other rules need just those that are flagged.
    if (IsIkusaRule || AppModel::ParseJSONValue(node, "need_deck_type_" + ToLower(EnumName(type)), false))
      TargetDeckTypes.push_back(type);
  }
  const DeckType onlyType = AppModel::ParseEnum(node, "deck_type", DeckType::UNKNOWN);
  // A single type replaces the flagged ones and also turns the ikusa rule off. DeckCost was
  // settled above, so it keeps the ikusa maximum if that was chosen.
  if (onlyType != DeckType::UNKNOWN) SetTargetDecKType(onlyType);

  // The kind given by the caller comes first, then "deck_kind", and "use_deck" only when both
  // leave it unknown. UsableTrialDeck is read in that last case alone.
  if (DeckKind == game::DeckKind::UNKNOWN) DeckKind = AppModel::ParseEnum(node, "deck_kind", game::DeckKind::UNKNOWN);
  if (DeckKind == game::DeckKind::UNKNOWN) {
    const int useDeck = AppModel::ParseJSONValue(node, "use_deck", 0);
    DeckKind = DeckDefinition::FromUseDeck(useDeck);
    UsableTrialDeck = DeckDefinition::UsableTrialDeck(useDeck);
  }

  if (node["element_correction"].Kind() == JsonKind::Object) ElementCorrection.emplace(node["element_correction"]);
  for (const JsonNode& cut : node["deck_cost_cut"].Items()) DeckCostCuts.emplace_back(cut);
}

bool DeckRuleModel::HasRule() const {
  return DeckCost > 0 || !TargetDeckTypes.empty() || DeckKind != game::DeckKind::UNKNOWN || IsIkusaRule ||
         IsSkarvelRule || ElementCorrection || !DeckCostCuts.empty() || DeckLimitCount.HasRule() ||
         ExistsCardDeckAdjust || HasCardLimitation() || LeaderOnlyRule.HasRule() || AuraLimitCount.HasRule() ||
         RarityRules.HasRule() || LimitCardPairRule.HasRule();
}

// Bans and limits on auras, rarities or leaders aren't looked at, so a deck with those can still
// count as normal.
bool DeckRuleModel::IsNormalRule() const {
  return DeckKind == game::DeckKind::NORMAL && DeckCost == 0 && DeckCostCuts.empty() && !ElementCorrection &&
         !IsSkarvelRule && !IsIkusaRule && !ExistsCardDeckAdjust && !DeckLimitCount.HasRule();
}

bool DeckRuleModel::IsNeedDeckType(DeckType type) const {
  return Holds(TargetDeckTypes, type);
}

bool DeckRuleModel::IsNotExistsIkusaSeasonCard(const std::vector<std::string>& cardIds) const {
  // True when the ikusa rule holds and none of the cards satisfies the season's requirement;
  // without that rule it is false.
  return IsIkusaRule && !ModeRules::RequiredSeasonCards().RequiredSeasonCardExists(cardIds);
}

int DeckRuleModel::GetCostCut(const MetaCardModel& card) const {
  int sum = 0;
  for (const ImmutableDeckCostCutModel& cut : DeckCostCuts) {
    // Cuts add up: if cuts of 2 and 3 both match a card, it gets 5 off.
    if (cut.Validate(card.Id, card.CardType, card.Rarity, card.ReleaseTime)) sum += cut.CostCut;
  }
  return sum;
}

int DeckRuleModel::GetSpecialCost(const MetaCardModel& card) const {
  // The cost never drops below 0: a card of cost 4 with cuts of 5 costs 0.
  return std::max(0, card.Cost - GetCostCut(card));
}
int DeckRuleModel::GetSpecialATK(const ICard& card) const {
  return ElementCorrection ? ElementCorrection->GetSpecialATK(card) : card.ATK;
}
int DeckRuleModel::GetSpecialHP(const ICard& card) const {
  return ElementCorrection ? ElementCorrection->GetSpecialHP(card) : card.HP;
}

// Any call ends the ikusa rule, even one with UNKNOWN, which leaves no required type at all.
void DeckRuleModel::SetTargetDecKType(DeckType type) {
  TargetDeckTypes.clear();
  IsIkusaRule = false;
  if (type != DeckType::UNKNOWN) TargetDeckTypes.push_back(type);
}

// Release dates come from the card rows, so these bans can't be known when the rule is read from
// JSON. Decks of other kinds are left alone.
void DeckRuleModel::UpdateGloryModeBanCards(const std::vector<const CardDTO*>& releasedCards) {
  if (DeckDefinition::IsGloryModeDeck(DeckKind)) BanCardRule = BanCardRule.CloneWithReleasdCards(releasedCards);
}

// Takes over only these parts; needed deck types, cost cuts, copy limits and required cards stay.
// The ban rule is replaced as a whole, so bans that UpdateGloryModeBanCards added before are lost.
void DeckRuleModel::ReplaceIkusaDeckRule(const ClassMatchIkusaDeckRule& special) {
  DeckCost = special.DeckCost;
  DeckRegulation = special.DeckRegulation;
  OtherTypeDeck = special.OtherTypeDeck;
  AuraLimitCount = special.AuraLimitCount;
  LeaderOnlyRule = special.LeaderOnlyRule;
  RarityRules = special.RarityRules;
  BanCardRule = special.BanCardRule;
}

// Like the clones below, this returns a changed copy and leaves the original rule as it is.
DeckRuleModel DeckRuleModel::CloneWithDeckCost(int cost) const {
  DeckRuleModel rule = *this;
  rule.DeckCost = cost;
  return rule;
}

// Only the limits on auras, leaders and rarities come from the other rule; cost, bans and deck
// kind remain this one's.
DeckRuleModel DeckRuleModel::CloneWithMastersRule(const DeckRuleModel& classMatchRule) const {
  DeckRuleModel rule = *this;
  rule.AuraLimitCount = classMatchRule.AuraLimitCount;
  rule.LeaderOnlyRule = classMatchRule.LeaderOnlyRule;
  rule.RarityRules = classMatchRule.RarityRules;
  return rule;
}

DeckRuleModel DeckRuleModel::CloneWithLimitCardPairRule(DeckLimitCardPairRule pairs) const {
  DeckRuleModel rule = *this;
  rule.LimitCardPairRule = std::move(pairs);
  return rule;
}

}  // namespace game
