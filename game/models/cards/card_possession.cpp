/*
 * Keeps which copies are owned now and which cards were ever had. The summary has two maps, from
 * copy to card and from card to number of copies, and Put and Remove change them together.
 * CardBoxPossession adds to both records but removes only from the summary, so a card added and
 * then given up still counts as once had.
 */
#include "game/models/cards/card_possession.h"

#include <algorithm>
#include <stdexcept>

#include "game/definitions/cards/card.h"

namespace game {

CardBoxSummary::CardBoxSummary(const JsonNode& data) {
  for (const JsonNode& card : data["card"].Items()) {
    const std::string cardId(card["card_id"].Value()), uqId(card["card_uqid"].Value());
    if (cardId.empty()) throw std::invalid_argument("cardIdの値はnullや空以外である必要があります。");
    if (uqId.empty()) throw std::invalid_argument("cardUqIdの値はnullや空以外である必要があります。");
    Put(uqId, cardId);
  }
}

JsonNode CardBoxSummary::ToJSON() const {
  JsonNode cards = JsonNode::Array();
  for (const auto& [uqId, cardId] : cardIds_) cards.Add(JsonNode::Object({{"card_id", cardId}, {"card_uqid", uqId}}));
  return JsonNode::Object({{"card", cards}});
}

bool CardBoxSummary::ContainsCardUqId(const std::string& uqId) const {
  return cardIds_.contains(uqId);
}

bool CardBoxSummary::ContainsCardId(const std::string& cardId) const {
  return copies_.contains(cardId);
}

std::vector<std::string> CardBoxSummary::PossessionCardIds() const {
  std::vector<std::string> ids;
  for (const auto& [uqId, cardId] : cardIds_) ids.push_back(cardId);
  // The map has no order of its own; sorting makes the result the same for the same copies.
  std::ranges::sort(ids);
  return ids;
}

void CardBoxSummary::Add(const ICard& card) {
  if (!card.Id.empty() && !card.UqId.empty()) Put(card.UqId, card.Id);
}

void CardBoxSummary::Put(const std::string& uqId, const std::string& cardId) {
  // A copy already known may come back as another card. If p01 changes from c01 to c02, c01 must
  // lose one first, or emplace would keep the old id while c02 was counted.
  Remove(uqId);
  cardIds_.emplace(uqId, cardId);
  ++copies_[cardId];
}

void CardBoxSummary::Remove(const std::string& uqId) {
  const auto found = cardIds_.find(uqId);
  if (found == cardIds_.end()) return;
  // ContainsCardId asks only whether an entry exists, so one that reaches zero must go. The copy's
  // own entry is erased last, because its card id is still needed here.
  if (--copies_[found->second] == 0) copies_.erase(found->second);
  cardIds_.erase(found);
}

CardBoxReference::CardBoxReference(const JsonNode& data) {
  for (const JsonNode& cardId : data["reference_card_id"].Items()) cardIds_.emplace(cardId.Value());
}

bool CardBoxReference::Possessed(const std::string& cardId) const {
  return cardIds_.contains(cardId);
}

void CardBoxReference::Add(const std::string& cardId) {
  cardIds_.insert(cardId);
}

void CardBoxPossession::SetLoadedReference(CardBoxReference reference) {
  reference_ = std::move(reference);
  // An empty reference counts as not loaded. Whatever Add had put in the former one is replaced.
  isReferenceLoaded_ = !reference_.Empty();
}

void CardBoxPossession::Add(const ICard& card) {
  summary_.Add(card);
  // The reference takes the id even when the summary has turned the card down for want of a unique
  // id.
  reference_.Add(card.Id);
}

}  // namespace game
