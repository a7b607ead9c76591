// Which cards the player owns, and which he has ever had.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

struct ICard;

// Every copy in the card box, as the server lists them: {"card":[{"card_id":"c01","card_uqid":"p01"}]}
class CardBoxSummary {
 public:
  explicit CardBoxSummary(const JsonNode& data = {});  // an entry without one of its ids raises std::invalid_argument
  JsonNode ToJSON() const;

  bool Empty() const { return cardIds_.empty(); }
  bool ContainsCardUqId(const std::string& uqId) const;
  bool ContainsCardId(const std::string& cardId) const;
  std::vector<std::string> PossessionCardIds() const;  // one for each copy, sorted

  void Add(const ICard& card);  // nothing for a card without its two ids
  void Remove(const std::string& uqId);

 private:
  void Put(const std::string& uqId, const std::string& cardId);

  std::unordered_map<std::string, std::string> cardIds_;  // by the copy's own id
  std::unordered_map<std::string, int> copies_;           // by the card's id
};

// The catalogue's cards that the player has ever had.
class CardBoxReference {
 public:
  explicit CardBoxReference(const JsonNode& data = {});

  bool Empty() const { return cardIds_.empty(); }
  bool Possessed(const std::string& cardId) const;
  void Add(const std::string& cardId);

 private:
  std::unordered_set<std::string> cardIds_;
};

class CardBoxPossession {
 public:
  explicit CardBoxPossession(CardBoxSummary summary = CardBoxSummary()) : summary_(std::move(summary)) {}

  const CardBoxSummary& Summary() const { return summary_; }
  std::vector<std::string> CardIdsInPosession() const { return summary_.PossessionCardIds(); }
  bool InPossession(const std::string& cardId) const { return summary_.ContainsCardId(cardId); }
  // Now or ever. A "no" is only sure once the reference exists: see CardBoxPossessionService.
  bool Possessed(const std::string& cardId) const { return InPossession(cardId) || reference_.Possessed(cardId); }

  bool ReferenceExists() const { return isReferenceLoaded_; }
  void SetLoadedReference(CardBoxReference reference);

  void Add(const ICard& card);
  void RemoveWithUqId(const std::string& uqId) { summary_.Remove(uqId); }

 private:
  CardBoxSummary summary_;
  CardBoxReference reference_;
  bool isReferenceLoaded_ = false;
};

}  // namespace game
