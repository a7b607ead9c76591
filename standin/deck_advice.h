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

// Some skills do nothing alone: one brings stars, elements or the like, and others use them.
bool LacksPartner(const CardDTO& card, const std::vector<const CardDTO*>& others);

// What a card adds to a deck: its cost, by how far it has grown. Strong skills come with small HP and ATK.
double WorthOf(const Catalog& catalog, const JsonNode& card);

struct CardAmounts {
  int hp, attack;
};
CardAmounts AmountsOf(const Catalog& catalog, const JsonNode& card);  // by its id, level and plus values
DeckType DeckTypeOfTribes(const std::vector<Tribe>& tribes);

}  // namespace standin
