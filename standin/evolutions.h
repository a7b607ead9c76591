// What evolutions take, as content/world/evolutions.txt tells. The items are those of world/items.json.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "standin/player.h"

namespace standin {

// With how many he holds, and where more can be bought.
JsonNode EvolutionItemJson(const Catalog& catalog, const Player& player, const std::string& itemId);

struct EvolutionNeed {
  std::string id;  // of an item or a card
  bool isItem = false;
  int count = 1;
};

class EvolutionTable {
 public:
  explicit EvolutionTable(const Catalog& catalog);

  const JsonNode& ItemTypes() const { return types_; }
  // Of the card that comes out; null when that way is closed.
  const std::vector<EvolutionNeed>* Needs(const std::string& cardId, bool isGeneral) const;

 private:
  JsonNode types_;
  std::map<std::string, std::vector<EvolutionNeed>> needs_, generalNeeds_;
};

}  // namespace standin
