// The player's decks.
#include "standin/features/features.h"

namespace standin {
namespace {

// Empty decks are listed too: the client never adds one.
JsonNode DecksOfKind(const Player& player, std::string_view kind) {
  JsonNode list = JsonNode::Array();
  for (const OwnedDeck& deck : player.decks) {
    if (deck.kind == kind) list.Add(player.DeckJson(deck));
  }
  return JsonNode::Object({{"deck_cost", Player::MAX_COST}, {"list", list}});
}

JsonNode List(Call& call) {
  return JsonNode::Object({{"deck", DecksOfKind(call.Me(), "normal")}});
}

JsonNode BattleDeck(Call& call) {
  Player& me = call.Me();
  return me.DeckJson(me.Deck(call.Text("deck_kind"), call.Int("deck_no")));
}

}  // namespace

void AddDeckRoutes(Routes& routes) {
  routes["/deck/list"] = {List};
  routes["/battle/deck"] = {BattleDeck};
}

}  // namespace standin
