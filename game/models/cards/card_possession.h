// Which cards the player owns.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Every copy in the card box, as the server lists them: {"card":[{"card_id":"c01","card_uqid":"p01"}]}
class CardBoxSummary {
 public:
  explicit CardBoxSummary(const JsonNode& data = {});
  std::vector<std::string> PossessionCardIds() const;  // one for each copy

 private:
  std::map<std::string, std::string> cardIds_;  // by the copy's own id
};

class CardBoxPossession {
 public:
  explicit CardBoxPossession(CardBoxSummary summary = CardBoxSummary()) : summary_(std::move(summary)) {}
  std::vector<std::string> CardIdsInPosession() const { return summary_.PossessionCardIds(); }

 private:
  CardBoxSummary summary_;
};

}  // namespace game
