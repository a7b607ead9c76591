#include "standin/deck_judge.h"

#include <algorithm>
#include <map>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/common_definition.h"
#include "game/models/decks/deck_rule.h"
#include "standin/features/decks.h"
#include "standin/refusal.h"

namespace standin {
namespace {

using enum APIStatus;

bool Names(const JsonNode& list, std::string_view cardId) {
  return std::ranges::any_of(list.Items(), [cardId](const JsonNode& each) { return each.Value() == cardId; });
}

bool IsTrue(const JsonNode& rule, const std::string& key) {
  return rule[key].Value() == "true";
}

void RefuseIf(bool isBroken, APIStatus status) {
  if (isBroken) throw Refusal{status};
}

int LimitOf(const JsonNode& rule, const CardDTO& card) {
  const char* letter = card.Rarity >= 90 ? "s" : card.Rarity >= 60 ? "a" : card.Rarity >= 40 ? "b" : "c";
  return TryReadNumber<int>(rule["deck_limit_count"][letter].Value()).value_or(card.DeckLimitCount);
}

bool HasAura(const CardDTO* card) {
  return Contains(card->SkillId, "_A") || Contains(card->ComboSkillId, "_A");
}

// A limit for all cards of some rarities whose cost lies in a range.
bool IsOverLimit(const JsonNode& limit, const std::vector<const CardDTO*>& cards) {
  const auto number = [&](const char* key) { return ReadNumber<int>(limit[key].Value()); };
  const auto isMeant = [&](const CardDTO* card) {
    const auto isOfRarity = [card](const JsonNode& name) {
      return EnumNamed<game::Rarity>(name.Value()) == static_cast<game::Rarity>(card->Rarity);
    };
    return number("cost_min") <= card->Cost && card->Cost <= number("cost_max") &&
           std::ranges::any_of(limit["rarity"].Items(), isOfRarity);
  };
  return std::ranges::count_if(cards, isMeant) > number("deck_limit_count");
}

// Two cards of a pair never fight side by side.
bool HasPair(const JsonNode& pairs, const std::vector<std::string>& cardIds) {
  return std::ranges::any_of(pairs.Items(), [&](const JsonNode& pair) {
    return std::ranges::all_of(pair.Items(),
                               [&](const JsonNode& id) { return std::ranges::count(cardIds, id.Value()); });
  });
}

void JudgeByOfficialRules(const Catalog& catalog, const std::vector<const CardDTO*>& cards) {
  const JsonNode& season = catalog.FixedAnswers().at("/common/getstaticdata")["doubles_season_cardid"];
  RefuseIf(std::ranges::count_if(cards, [](const CardDTO* card) { return card->Rarity / 10 == 9; }) != 2 ||
               std::ranges::none_of(cards, [&](const CardDTO* card) { return Names(season, card->Id); }),
           ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION);
}

}  // namespace

bool HasTooManyCopies(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule) {
  std::map<std::string, int> copies;
  return std::ranges::any_of(cardIds, [&](const std::string& id) {
    const CardDTO& card = catalog.Card(id);
    return ++copies[card.RootId] > LimitOf(rule, card);
  });
}

int CostUnder(const JsonNode& rule, const CardDTO& card) {
  int cost = card.Cost;
  for (JsonNode each : rule["deck_cost_cut"].Clone().Items()) {
    each.Remove("card");  // its picture is for the client
    const game::ImmutableDeckCostCutModel cut(each);
    if (cut.Validate(card.Id, card.Type, static_cast<game::Rarity>(card.Rarity),
                     static_cast<double>(card.ReleaseDt.value_or(0))))
      cost -= cut.CostCut;
  }
  return std::max(cost, 0);
}

JsonNode RuleOfKind(const Catalog& catalog, std::string_view deckKind) {
  const JsonNode& known = catalog.Json("deck_kinds.json")[deckKind];
  if (!known) throw Refusal{ERRORS_PVPBATTLE_INVALIDDECKKIND};
  // The pairs that a mode forbids are told with its period.
  const JsonNode& periods = catalog.Json("home.json")["settings"][deckKind];
  return known["rule"].Clone().Set("deck_limit_card", periods[std::size_t{0}]["deck_limit_card"]);
}

void JudgeDeck(const Catalog& catalog, const std::vector<std::string>& cardIds, const JsonNode& rule) {
  constexpr int OFFICIAL_COST = 180;
  RefuseIf(cardIds.size() != Decks::CAPACITY, ERRORS_PVPBATTLE_DECKINCOMPLETE);
  RefuseIf(HasTooManyCopies(catalog, cardIds, rule), ERRORS_PVPBATTLE_CARDSETLIMITOVER);
  std::vector<const CardDTO*> cards;
  int cost = 0;
  for (const std::string& id : cardIds) {
    const CardDTO& card = *cards.emplace_back(&catalog.Card(id));
    RefuseIf(Names(rule["ban_card_id"], id), ERRORS_PVPBATTLESTART_INCLUDEBANCARD);
    RefuseIf(cards.size() > 1 && Names(rule["leader_only_card_id"], id), ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION);
    cost += CostUnder(rule, card);
  }
  const bool isOfficial = IsTrue(rule, "ikusa_rule");
  RefuseIf(cost > (isOfficial ? OFFICIAL_COST : TryReadNumber<int>(rule["deck_cost"].Value()).value_or(cost)),
           ERRORS_PVPBATTLE_DECKCOSTOVER);
  const auto isThere = [&](const JsonNode& id) { return std::ranges::count(cardIds, id.Value()) > 0; };
  RefuseIf(rule["required_card_id"].Count() > 0 && std::ranges::none_of(rule["required_card_id"].Items(), isThere),
           ERRORS_PVPBATTLESTART_NOTINCLUDEREQUIREDCARD);
  RefuseIf(HasPair(rule["deck_limit_card"]["card_id_pair"], cardIds), ERRORS_PVPBATTLESTART_INCLUDEDECKLIMITCARD);

  const int auras = TryReadNumber<int>(rule["aura_limit_count"].Value()).value_or(0);
  RefuseIf(auras > 0 && std::ranges::count_if(cards, HasAura) > auras, ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION);
  RefuseIf(std::ranges::any_of(rule["card_rarity_rule"].Items(),
                               [&](const JsonNode& limit) { return IsOverLimit(limit, cards); }),
           ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION);

  const std::vector<std::string> types = {"combination", "control", "beatdown", "deck"};
  const std::string type = Decks::TypeOf(catalog, cardIds);
  const auto isWanted = [&](const std::string& each) { return isOfficial || IsTrue(rule, "need_deck_type_" + each); };
  RefuseIf(std::ranges::any_of(types, isWanted) && (std::ranges::count(types, type) == 0 || !isWanted(type)),
           ERRORS_PVPBATTLESTART_AGAINSTDECKTYPE);
  if (isOfficial) JudgeByOfficialRules(catalog, cards);
}

}  // namespace standin
