/*
 * Looks up battle cards by uqid and writes their uqids as JSON.
 */
#include "game/battle/setup/card_list.h"

#include <algorithm>

#include "game/definitions/cards/card.h"

namespace game {

// Takes the first match in list order. The entries are dereferenced, so the list must not hold
// null.
int IndexOf(const BattleCardList& cards, std::string_view uqId) {
  const auto found = std::ranges::find(cards, uqId, &BattleCard::UqId);
  return found == cards.end() ? -1 : static_cast<int>(found - cards.begin());
}

// Returns the list's own pointer, so changes to the card show in the list.
BattleCardPtr Find(const BattleCardList& cards, std::string_view uqId) {
  const int index = IndexOf(cards, uqId);
  return index < 0 ? nullptr : cards[index];
}

JsonNode ToJSON_simple(const BattleCardList& cards) {
  JsonNode json = JsonNode::Array();
  for (const BattleCardPtr& card : cards) json.Add(JsonNode::Object({{"uid", card->UqId}}));
  return json;
}

}  // namespace game
