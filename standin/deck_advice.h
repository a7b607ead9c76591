// The service that recommends decks, and what it knows of cards.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/decks/deck_kinds.h"
#include "standin/catalog.h"
#include "standin/web_server.h"

namespace standin {

WebAnswer AnswerDeckAdvice(const std::string& body, std::string_view key, const Catalog& catalog);

// {"deck": [{"card_uqid": ...}]}, the leader first. A question that has no answer raises a Refusal.
JsonNode RecommendDeck(const JsonNode& question, const Catalog& catalog);

struct CardAmounts {
  int hp, attack;
};
CardAmounts AmountsOf(const Catalog& catalog, const JsonNode& card);  // by its id, level and plus values
DeckType DeckTypeOfTribes(const std::vector<Tribe>& tribes);

}  // namespace standin
