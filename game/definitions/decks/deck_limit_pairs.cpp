/*
 * Reads pairs of card ids that exclude each other from JSON and finds a card's partners in them.
 */
#include "game/definitions/decks/deck_limit_pairs.h"

#include <stdexcept>

#include "game/definitions/app/app_model.h"

namespace game {

DeckLimitCardPairs::DeckLimitCardPairs(const JsonNode& array) {
  for (const JsonNode& item : array.Items()) {
    const std::string_view first = item[0].Value(), second = item[1].Value();
    // One bad pair ends the whole construction; these checks run before DeckLimitCardId's own, so
    // the message names the side.
    if (first.empty()) throw std::invalid_argument("cardId1はnullではいけません。");
    if (second.empty()) throw std::invalid_argument("cardId2はnullではいけません。");
    if (first == second) throw std::invalid_argument("cardId1とcardId2が同じ値です。");
    CardIdPairs.push_back({DeckLimitCardId(first), DeckLimitCardId(second)});
  }
}

std::vector<DeckLimitCardId> DeckLimitCardPairs::PairCardIds(const DeckLimitCardId& id) const {
  std::vector<DeckLimitCardId> partners;
  // A card may stand on either side: with (c01, c02) and (c03, c01), c01 gives c02 and c03. A
  // repeated pair repeats its partner.
  for (const auto& [first, second] : CardIdPairs) {
    if (first == id) partners.push_back(second);
    if (second == id) partners.push_back(first);
  }
  return partners;
}

MonthlyDeckLimitCardPairs::MonthlyDeckLimitCardPairs(const JsonNode& node)
    : FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      CardPairs(node["card_id_pair"]) {}

}  // namespace game
