/*
 * Reads what each evolution costs from a table into two maps, one for each way of evolving, and
 * answers lookups from them. The constructor does all the parsing and throws on lines or ids it
 * doesn't know, so a finished table holds only needs that named an item or card.
 */
#include "standin/evolutions.h"

#include <stdexcept>

#include "engine/base/number_text.h"

namespace standin {

JsonNode EvolutionItemJson(const Catalog& catalog, const Player& player, const std::string& itemId) {
  return catalog.Json("items.json")["evoitem"][itemId]
      .Clone()
      .Set("evoitem_id", itemId)
      .Set("count", player.purse.Of("evoitem", itemId));
}

EvolutionTable::EvolutionTable(const Catalog& catalog) : types_(JsonNode::Array()) {
  const JsonNode& items = catalog.Json("items.json")["evoitem"];
  const auto read = [&](const std::string& word) {
    // "x*3" asks for three of x. Without a star, substr takes the whole word and the count stays
    // 1.
    const size_t star = word.find('*');
    EvolutionNeed need{.id = word.substr(0, star)};
    if (star != std::string::npos) need.count = ReadNumber<int>(word.substr(star + 1));
    need.isItem = items.Has(need.id);
    if (!need.isItem && !catalog.HasCard(need.id))
      throw std::invalid_argument("evolutions.txt: there is no item or card " + need.id);
    return need;
  };
  for (const std::vector<std::string>& row : catalog.Table("evolutions.txt")) {
    if (row[0] == "type") {
      types_.Add(JsonNode::Object({{"type", row.at(1)}, {"label", row.at(2)}}));
    } else if (row[0] == "need" || row[0] == "general") {
      // The entry is made even when the row names no needs, so Needs then returns an empty list,
      // not null. Further rows for the same card add to its list.
      auto& needs = (row[0] == "need" ? needs_ : generalNeeds_)[catalog.Card(row.at(1)).Id];
      for (size_t i = 2; i < row.size(); ++i) needs.push_back(read(row[i]));
    } else {
      throw std::invalid_argument("evolutions.txt: a line begins with " + row[0]);
    }
  }
}

// The pointer leads into the table's own map and is good only while the table lives.
const std::vector<EvolutionNeed>* EvolutionTable::Needs(const std::string& cardId, bool isGeneral) const {
  const auto& all = isGeneral ? generalNeeds_ : needs_;
  const auto found = all.find(cardId);
  return found == all.end() ? nullptr : &found->second;
}

}  // namespace standin
