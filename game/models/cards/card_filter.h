// How lists of cards are narrowed. Every filter keeps the order; with nothing to look for, it keeps everything.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/meta_card.h"

namespace game {

NAMED_ENUM(CardStatusFilterType, NO_POWERUP, COMBAT_MATERIAL, SELECTED, UNSELECTED);
NAMED_ENUM(CardFilterType, UNKNOWN, ALL, SAME_SKILL, SAME_COMBO_SKILL, SAME_TRIBE_FAIRY, POWERUP_CARDTYPE);

// A typed text, made ready to be looked for in many names. White space in it does not count, nor do letter case, the
// type of kana and the width of characters.
class NameSearch {
 public:
  explicit NameSearch(std::string_view text);
  bool Matches(std::string_view name) const;
  bool MatchesAny(const std::vector<std::string>& names) const;

 private:
  std::string folded_;
};

// `now` is the server's time.
namespace FilterHelper {

MetaCards Where(const MetaCards& cards, const std::function<bool(const MetaCardModel&)>& keep);

MetaCards FilterByCardStatus(const MetaCards& cards, const MetaCards& selected,
                             const std::vector<CardStatusFilterType>& statuses);
MetaCards FilterByEvolutionType(const MetaCards& cards, const std::vector<EvolutionType>& types, double now);
MetaCards FilterEnableGeneralEvolution(const MetaCards& cards, double now);
MetaCards FilterByTribe(const MetaCards& cards, const std::vector<Tribe>& tribes);
MetaCards FilterRarity(const MetaCards& cards, RarityType rarity);
MetaCards FilterByCardType(const MetaCards& cards, const std::vector<int>& cardTypes);
MetaCards FilterByReinforce(const MetaCards& cards);  // those that exist to strengthen others
MetaCards FilterByExcludeReinforce(const MetaCards& cards);
MetaCards FilterByDeck(const MetaCards& cards, const std::vector<MetaCards>& decks);  // the cards of each deck

// Materials that can raise a skill of the target.
MetaCards FilterSameSkill(const MetaCardModel& target, const MetaCards& cards);
MetaCards FilterSameComboSkill(const MetaCardModel& target, const MetaCards& cards);
MetaCards FilterSameFairy(const MetaCardModel& target, const MetaCards& cards);

// Those whose skill's description holds one of the texts; without a text, none.
MetaCards FilterSkillType(const MetaCards& cards, const std::vector<std::string>& texts, bool isCombo);

MetaCards FilterName(const MetaCards& cards, std::string_view text);  // by name or reading
bool Includes(std::string_view text, const std::vector<std::string>& names);

// For goods, friends and whatever has names: `namesOf` gives an item's as a std::vector<std::string>.
template <class Item, class NamesOf>
std::vector<Item> FilterName(std::vector<Item> items, std::string_view text, NamesOf namesOf) {
  if (text.empty()) return items;
  const NameSearch search(text);
  std::erase_if(items, [&](const Item& item) { return !search.MatchesAny(namesOf(item)); });
  return items;
}

}  // namespace FilterHelper
}  // namespace game
