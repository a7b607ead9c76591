/*
 * Reads the decks a player has at each point of his progress, one for each row: name, level, mind,
 * stage prefixes parted by commas, and then the cards.
 */
#include "tools/battle/progress.h"

#include <stdexcept>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/common_definition.h"

namespace game {

std::vector<OwnedByThen> ReadProgress(const standin::Catalog& catalog) {
  std::vector<OwnedByThen> decks;
  for (const std::vector<std::string>& words : catalog.Table("progress.txt")) {
    OwnedByThen deck{
        words.at(0), ReadNumber<int>(words.at(1)), ReadNumber<int>(words.at(2)), Split(words.at(3), ","), {}};
    for (std::size_t i = 4; i < words.size(); ++i) {
      const std::vector<std::string> parts = Split(words[i], "*");
      // "x*3" puts in three copies of x, and a plain "x" one. The copies count towards the deck's
      // capacity below.
      deck.cards.insert(deck.cards.end(), parts.size() > 1 ? ReadNumber<std::size_t>(parts[1]) : 1, parts[0]);
    }
    if (deck.cards.size() != CommonDefinition::DECK_CAPACITY)
      throw std::invalid_argument("progress.txt: " + deck.name + " is no whole deck");
    decks.push_back(std::move(deck));
  }
  return decks;
}

}  // namespace game
