/*
 * Picks cards for a deck in two ways: from lists of card ids for each place, or through a request
 * to a recommendation service and its answer. For the second, CreateRequestCards narrows the
 * player's cards, CreateRequest turns them and the deck's rules into JSON, SetResponse matches the
 * answer with the usable cards, and SetCompletionDeck builds a deck from the ids that SetResponse
 * stored. Requests and answers name single copies by UqId, while rules and the simple advice go by
 * card id.
 */
#include "game/models/decks/deck_recommend.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/decks/mode_rules.h"

namespace game {
namespace {

int SkillLevelOf(const std::shared_ptr<ISkillDef>& skill) {
  return skill ? skill->Level : 0;
}

// A card without a skill is sent with level 0 for it. The original_id is the card's
// DeckLimitCardId, which need not equal its Id.
JsonNode RecommendRequestCard(const MetaCardModel& card) {
  return JsonNode::Object({{"card_uqid", card.UqId},
                           {"card_id", card.Id},
                           {"level", card.Level},
                           {"skill1_level", SkillLevelOf(card.Skill_Primary)},
                           {"skill2_level", SkillLevelOf(card.Skill_Secondary)},
                           {"hp_plus", card.HPPlus},
                           {"attack_plus", card.AttackPlus},
                           {"cost", card.Cost},
                           {"deck_limit_count", card.DeckLimitCount},
                           {"rarity", static_cast<int>(card.Rarity)},
                           {"original_id", card.DeckLimitCardId().Value()}});
}

}  // namespace

MetaCards BestCopiesFirst(MetaCards cards) {
  // Tuples compare from the left, so level 50 with skill level 1 comes before level 49 with skill
  // level 10. The sort is stable, so equal copies keep the order they came in.
  std::ranges::stable_sort(cards, std::greater(), [](const MetaCard& card) {
    return std::tuple(card->Level, SkillLevelOf(card->Skill_Primary), SkillLevelOf(card->Skill_Secondary), card->HPPlus,
                      card->AttackPlus, card->GetTime);
  });
  return cards;
}

int FirstRecommendCost(const std::vector<int>& costs, int ruleMaxCost, std::optional<int> deckCost) {
  // `costs` must not be empty, since its last entry is the fallback. The search runs from the
  // lowest cost upwards: of 200, 150 and 100, a deck of 120 skips 100 and gets 150.
  if (deckCost && *deckCost < ruleMaxCost) {
    const auto fitting = std::find_if(costs.rbegin(), costs.rend(), [&](int cost) { return cost >= *deckCost; });
    return fitting == costs.rend() ? costs.back() : *fitting;
  }
  // Here the search runs from the highest down: of 200, 150 and 100, a rule of 160 gives 150.
  const auto allowed = std::ranges::find_if(costs, [&](int cost) { return cost <= ruleMaxCost; });
  return allowed == costs.end() ? costs.back() : *allowed;
}

// --- The game server's advice

DeckRecommendModel::DeckRecommendModel(const JsonNode& node)
    : DeckType(AppModel::ParseEnum(node, "recommend_deck_type", game::DeckType::UNKNOWN)) {
  for (const JsonNode& place : node["recommend_card"].Items()) CardIds.push_back(TextsOfArray(place));
}

MetaCards DeckRecommendModel::GetRecommendDeckCards(const MetaCards& ownedCards) const {
  const MetaCards best = BestCopiesFirst(ownedCards);
  MetaCards chosen;
  for (const std::vector<std::string>& place : CardIds) {
    // The order within the place decides which card is taken, even if the player has a stronger
    // copy of a later one. A place of which he owns nothing is skipped, so the cards after it move
    // up.
    const auto id = std::ranges::find_first_of(place, best, {}, {}, &MetaCardModel::Id);
    if (id != place.end() && std::ssize(chosen) < CardDeckModel::CAPACITY)
      chosen.push_back(*std::ranges::find(best, *id, &MetaCardModel::Id));
  }
  return chosen;
}

// --- The service's

AIDeckRecommendModel::AIDeckRecommendModel(const CardDeckModel& kept, int deckCost, DeckType deckType,
                                           std::string battleStageId, double now)
    : RequestId(NumberText(std::llrint(now * 0.001))),
      RequestDeckKind(kept.Kind()),
      RequestDeckCost(deckCost),
      RequestDeckType(deckType),
      RequestCardUqIds(UqIdsOf(kept.Cards())),
      RequestCardIds(kept.DeckCardIds()),
      RequestDeckRule(kept.KindInfo()->DeckRule),
      BattleStageId(std::move(battleStageId)),
      DeckLimitCardIdPairs(DeckLimitCardService::Default().CardPairs(*kept.KindInfo())) {}

JsonNode AIDeckRecommendModel::CreateRequest(const MetaCards& requestCards) const {
  JsonNode box = JsonNode::Array(), pairs = JsonNode::Array();
  for (const MetaCard& card : requestCards) box.Add(RecommendRequestCard(*card));
  for (const auto& [first, second] : DeckLimitCardIdPairs.CardIdPairs)
    pairs.Add(JsonNode::Array({first.Value(), second.Value()}));

  JsonNode request = JsonNode::Object({{"deck_archetype", ToLower(EnumName(RequestDeckType))},
                                       {"deck_cost", RequestDeckCost},
                                       {"fixed_card_uqid", ArrayOfTexts(RequestCardUqIds)},
                                       {"card_box", box}});
  const DeckRuleModel& rule = RequestDeckRule;
  // A key is set only while its rule is active, so an absent key means no such limit.
  if (rule.AuraLimitCount.HasRule()) request.Set("aura_num_limit", rule.AuraLimitCount.LimitCount);
  if (rule.LeaderOnlyRule.HasRule()) request.Set("leader_forced_card_ids", rule.LeaderOnlyRule.ToJSONArray());
  if (rule.RarityRules.HasRule()) request.Set("rarity_cost_limit_conditions", rule.RarityRules.ToJSONArray());
  if (DeckDefinition::IsDeckLimitCardPair(RequestDeckKind)) request.Set("combination_limit_conditions", pairs);
  // Writing and parsing again reaches nested values too: a level of 40 inside card_box becomes the
  // text "40".
  return JsonNode::Parse(request.Write(JsonScalars::Quoted));  // the service reads every scalar as a text
}

void AIDeckRecommendModel::SetResponse(const JsonNode& response, const MetaCards& usableCards) {
  // Everything is reset first, so a second answer replaces the earlier one and its totals don't
  // add up with it.
  ResponseCardUqIds = ResponseCardIds = {};
  ResponseTotalHP = ResponseTotalAttack = 0;
  for (const JsonNode& entry : response["deck"].Items()) {
    const std::string& uqId = ResponseCardUqIds.emplace_back(entry["card_uqid"].Value());
    const auto card = std::ranges::find(usableCards, uqId, &MetaCardModel::UqId);
    // An id that matches no usable card stays in ResponseCardUqIds but adds nothing to the other
    // results. The two id lists can therefore differ in length and must not be paired by index.
    if (card == usableCards.end()) continue;
    ResponseCardIds.push_back((*card)->Id);
    ResponseTotalHP += (*card)->HP;
    ResponseTotalAttack += (*card)->ATK;
  }
}

void AIDeckRecommendModel::SetCompletionDeck(const CardDeckModel& kept, const MetaCards& usableCards) {
  CompletionCardDeck = std::make_shared<CardDeckModel>(kept.Clone(false));
  CardDeckModel& deck = *CompletionCardDeck;
  // The clone is emptied, so a kept card is in the result only if the answer names it.
  deck.ClearAll();
  for (const std::string& uqId : ResponseCardUqIds) {
    const auto card = std::ranges::find(usableCards, uqId, &MetaCardModel::UqId);
    if (card != usableCards.end()) deck.AddCard(*card);
  }
  // The first card that got into the deck leads it, whoever led the kept one.
  if (!deck.IsEmpty()) deck.ChangeLeaderCard(deck[0]->UqId);
}

MetaCards AIDeckPosessionCardsSpec::CreateRequestCards(const MetaCards& usableCards, const CardDeckListModel& list,
                                                       const CardDeckModel& deck) {
  const bool countsOverGroup = DeckDefinition::IsTotalSameCardLimitDeck(deck.Kind());
  MetaCards cards;
  for (const MetaCard& card : usableCards) {
    const bool isKept = deck.Contains(card->UqId);
    // A ban outweighs keeping: a banned card is left out even if it is in the deck.
    if (deck.KindInfo()->DeckRule.IsBanCardId(card->Id)) continue;
    if (!isKept && !CardTypeInfoList::Instance().IsNormalCardType(card->CardType)) continue;
    if (!countsOverGroup) {
      cards.push_back(card);
      continue;
    }
    const int rest = TotalSameCardLimitDeckValidator::GetRestDeckLimit(list.AllDecks(), deck, *card);
    // Cards already in the deck stay even when no copy is left to use; others need a rest of at
    // least 1 and must not be busy.
    if (!isKept && (rest < 1 || TotalSameCardLimitDeckValidator::IsBusy(list.AllDecks(), deck, nullptr, *card)))
      continue;
    // The limit is changed on a copy, because the player's own card is shared through the pointer
    // and must keep its own count.
    cards.emplace_back(std::make_shared<MetaCardModel>(*card))->DeckLimitCount = rest;
  }
  return cards;
}

}  // namespace game
