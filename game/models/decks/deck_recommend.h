// Recommended decks: the game server's simple advice, and one exchange with the recommendation service.
#pragma once

#include <string>
#include <vector>

#include "game/models/decks/deck_list.h"

namespace game {

// The answer of "/deck/recommend".
struct DeckRecommendModel {
  game::DeckType DeckType;
  std::vector<std::vector<std::string>> CardIds;  // for each place, the cards that suit it; the best first

  explicit DeckRecommendModel(const JsonNode& node);
  MetaCards GetRecommendDeckCards(const MetaCards& ownedCards) const;  // the best copy for each place that has one
};

// What is asked of the service, what it answers, and the deck that is made of that.
struct AIDeckRecommendModel {
  std::string RequestId;
  DeckKind RequestDeckKind;
  int RequestDeckCost;
  DeckType RequestDeckType;
  std::vector<std::string> RequestCardUqIds, RequestCardIds;  // of the cards to keep
  DeckRuleModel RequestDeckRule;
  std::string BattleStageId;
  DeckLimitCardPairs DeckLimitCardIdPairs;

  std::vector<std::string> ResponseCardUqIds, ResponseCardIds;  // the second: of those that the player can use
  int ResponseTotalHP = 0, ResponseTotalAttack = 0;
  CardDeck CompletionCardDeck;

  // `kept` holds the cards to keep; `now` is the server's time.
  AIDeckRecommendModel(const CardDeckModel& kept, int deckCost, DeckType deckType, std::string battleStageId,
                       double now);

  JsonNode CreateRequest(const MetaCards& requestCards) const;
  void SetResponse(const JsonNode& response, const MetaCards& usableCards);
  void SetCompletionDeck(const CardDeckModel& kept, const MetaCards& usableCards);  // after SetResponse
};

namespace AIDeckPosessionCardsSpec {
// The cards among which the service may choose for that deck of the list.
MetaCards CreateRequestCards(const MetaCards& usableCards, const CardDeckListModel& list, const CardDeckModel& deck);
}  // namespace AIDeckPosessionCardsSpec

// Of `costs`, the highest first, the one that is offered at first: the highest that the rule allows, or the lowest that
// a deck of `deckCost` would fit into. Where there is no such, the lowest.
int FirstRecommendCost(const std::vector<int>& costs, int ruleMaxCost, std::optional<int> deckCost);

// By level, the skills' levels, the plus values and the time at which they came; the best first.
MetaCards BestCopiesFirst(MetaCards cards);

}  // namespace game
