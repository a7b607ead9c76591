#include "game/models/cards/card_possession.h"

namespace game {

CardBoxSummary::CardBoxSummary(const JsonNode& data) {
  for (const JsonNode& card : data["card"].Items()) {
    cardIds_.insert_or_assign(std::string(card["card_uqid"].Value()), card["card_id"].Value());
  }
}

std::vector<std::string> CardBoxSummary::PossessionCardIds() const {
  std::vector<std::string> ids;
  for (const auto& [uqId, cardId] : cardIds_) ids.push_back(cardId);
  return ids;
}

}  // namespace game
