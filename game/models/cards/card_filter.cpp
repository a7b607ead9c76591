/*
 * Narrows lists of cards by one condition at a time. The filters hand a test to Where, which keeps
 * the order and shares the card pointers, so their results can be passed on to the next filter.
 * Name searches go through NameSearch, which folds the typed text once and each name as it is
 * compared. Membership in a selection or a deck is asked of a set of identities built before the
 * pass over the cards.
 */
#include "game/models/cards/card_filter.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/text.h"
#include "game/base/lists.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/models/growth/power_up.h"

namespace game {

// The white space goes first, so a text of blanks alone ends up empty and then matches every name.
NameSearch::NameSearch(std::string_view text) : folded_(SearchFold(RemoveWhiteSpace(text))) {}

bool NameSearch::Matches(std::string_view name) const {
  return folded_.empty() || Contains(SearchFold(name), folded_);
}

bool NameSearch::MatchesAny(const std::vector<std::string>& names) const {
  return std::ranges::any_of(names, [this](const std::string& name) { return Matches(name); });
}

namespace FilterHelper {
namespace {

using Card = const MetaCardModel&;
using Slot = std::shared_ptr<ISkillDef> ICard::*;

// A missing skill and the null skill object both become nullptr, which leaves callers one case to
// test. The card still owns what is returned.
const ISkillDef* SkillOf(Card card, Slot slot) {
  const ISkillDef* skill = (card.*slot).get();
  return skill && !skill->IsNull() ? skill : nullptr;
}

// A target without this skill gives an empty list, and two cards that both lack it do not match
// each other.
MetaCards WithSkillOf(Card target, const MetaCards& cards, Slot slot) {
  const ISkillDef* wanted = SkillOf(target, slot);
  return Where(cards, [&](Card card) {
    const ISkillDef* skill = SkillOf(card, slot);
    return wanted && skill && skill->Id == wanted->Id;
  });
}

// Owned cards are told apart by their unique ids, those of the catalogue and the bank by their card ids.
std::string_view IdentityOf(Card card) {
  return card.UqId.empty() ? card.Id : card.UqId;
}

// The views point into the cards' own strings, so the set must not outlive the lists. Empty
// places, as a deck may have, are skipped.
std::unordered_set<std::string_view> IdentitiesOf(std::span<const MetaCards> lists) {
  std::unordered_set<std::string_view> identities;
  for (const MetaCards& cards : lists) {
    for (const MetaCard& card : cards) {
      if (card) identities.insert(IdentityOf(*card));
    }
  }
  return identities;
}

}  // namespace

// Each entry is dereferenced, so the list may not hold null, unlike those given to IdentitiesOf.
MetaCards Where(const MetaCards& cards, const std::function<bool(Card)>& keep) {
  MetaCards kept;
  for (const MetaCard& card : cards) {
    if (keep(*card)) kept.push_back(card);
  }
  return kept;
}

MetaCards FilterByCardStatus(const MetaCards& cards, const MetaCards& selected,
                             const std::vector<CardStatusFilterType>& statuses) {
  using enum CardStatusFilterType;
  const bool plain = Holds(statuses, NO_POWERUP), material = Holds(statuses, COMBAT_MATERIAL);
  const bool picked = Holds(statuses, SELECTED), unpicked = Holds(statuses, UNSELECTED);
  const auto selection = IdentitiesOf({&selected, 1});
  return Where(cards, [&](Card card) {
    // These two conditions add up: with both checked, a card must be without power-up and also be
    // a material.
    if ((plain && card.IsPowerUp()) || (material && !card.IsEvolutionMaterial)) return false;
    // With neither or both of SELECTED and UNSELECTED checked, the selection does not matter. With
    // SELECTED alone `picked` is true and the card must be in the set; with UNSELECTED alone it is
    // false and the card must not be.
    return picked == unpicked || selection.contains(IdentityOf(card)) == picked;
  });
}

MetaCards FilterByEvolutionType(const MetaCards& cards, const std::vector<EvolutionType>& types, double now) {
  return Where(cards, [&](Card card) {
    // One fitting type is enough, and the server's time decides which evolutions exist.
    return types.empty() ||
           std::ranges::any_of(types, [&](EvolutionType type) { return card.ExistEvolutionCardByType(now, type); });
  });
}

MetaCards FilterEnableGeneralEvolution(const MetaCards& cards, double now) {
  return Where(cards, [now](Card card) { return card.GeneralEvolutionEnabled(now); });
}

MetaCards FilterByTribe(const MetaCards& cards, const std::vector<Tribe>& tribes) {
  return Where(cards, [&](Card card) { return tribes.empty() || Holds(tribes, card.Tribe); });
}

MetaCards FilterRarity(const MetaCards& cards, RarityType rarity) {
  return Where(cards, [rarity](Card card) { return card.RarityType() == rarity; });
}

MetaCards FilterByCardType(const MetaCards& cards, const std::vector<int>& cardTypes) {
  return Where(cards, [&](Card card) { return cardTypes.empty() || Holds(cardTypes, card.CardType); });
}

MetaCards FilterByReinforce(const MetaCards& cards) {
  return Where(cards, [](Card card) { return CardTypeInfoList::Instance().IsReinforceCardType(card.CardType); });
}

// This asks a test of its own instead of negating the one in FilterByReinforce, so a card type
// that neither test accepts drops out of both lists.
MetaCards FilterByExcludeReinforce(const MetaCards& cards) {
  return Where(cards, [](Card card) { return CardTypeInfoList::Instance().IsNormalCardType(card.CardType); });
}

MetaCards FilterByDeck(const MetaCards& cards, const std::vector<MetaCards>& decks) {
  const auto inDecks = IdentitiesOf(decks);
  // No decks at all keeps every card, but a single empty deck keeps none. A card with a unique id
  // matches only that very copy, not another of the same card.
  return Where(cards, [&](Card card) { return decks.empty() || inDecks.contains(IdentityOf(card)); });
}

MetaCards FilterSameSkill(Card target, const MetaCards& cards) {
  return WithSkillOf(target, cards, &ICard::Skill_Primary);
}

MetaCards FilterSameComboSkill(Card target, const MetaCards& cards) {
  return WithSkillOf(target, cards, &ICard::Skill_Secondary);
}

MetaCards FilterSameFairy(Card target, const MetaCards& cards) {
  return Where(cards, [&](Card card) {
    // Raising either of the two skills is enough. The target is the first argument and the
    // possible material the second.
    return PowerUpValidator::ValidateSkillFairy(target, card) ||
           PowerUpValidator::ValidateComboSkillFairy(target, card);
  });
}

MetaCards FilterSkillType(const MetaCards& cards, const std::vector<std::string>& texts, bool isCombo) {
  return Where(cards, [&](Card card) {
    const ISkillDef* skill = SkillOf(card, isCombo ? &ICard::Skill_Secondary : &ICard::Skill_Primary);
    // The texts are compared as they stand, without the folding of NameSearch, so they must be
    // spelled as in the descriptions.
    return skill && !skill->Description.empty() &&
           std::ranges::any_of(texts, [&](const std::string& text) { return Contains(skill->Description, text); });
  });
}

MetaCards FilterName(const MetaCards& cards, std::string_view text) {
  if (text.empty()) return cards;
  const NameSearch search(text);
  std::unordered_map<std::string_view, bool> answers;  // copies of a card share their names
  const auto matches = [&](std::string_view name) {
    // try_emplace tells in one lookup whether the name is new, and only then is it folded and
    // compared. Thirty copies with one name cost one comparison. The keys are views into the
    // cards' names, which `cards` keeps alive until the end.
    const auto [answer, isNew] = answers.try_emplace(name);
    if (isNew) answer->second = search.Matches(name);
    return answer->second;
  };
  return Where(cards, [&](Card card) { return matches(card.Name_JP) || matches(card.KanaName); });
}

bool Includes(std::string_view text, const std::vector<std::string>& names) {
  return NameSearch(text).MatchesAny(names);
}

}  // namespace FilterHelper
}  // namespace game
