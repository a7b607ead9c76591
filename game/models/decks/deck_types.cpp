/*
 * Derives the type of a deck from its cards, and the warnings for skills that cannot fire in it.
 * The type rests on a tally of cards by tribe, made anew for each question; the same tally tells
 * which tribes a collection lacks and whether a card change keeps a wanted type in reach. The
 * skill part turns a card list into flag words by place, and the warning functions read their bits
 * by the kind of skill and its step in the chain.
 */
#include "game/models/decks/deck_types.h"

#include <algorithm>
#include <array>

#include "game/base/crash_report.h"
#include "game/battle/skills/deck_conditions.h"
#include "game/models/decks/deck.h"

namespace game {

namespace DeckTypeSpecification {
namespace {

// A tribe, the type of its decks, and what the player lacks without its cards.
struct Family {
  Tribe tribe;
  DeckType type;
  DeckTypeDisableReason shortage;
};

constexpr std::array<Family, 3> FAMILIES = {{{Tribe::GOD, DeckType::COMBINATION, DeckTypeDisableReason::SHORT_GOD},
                                             {Tribe::DEMON, DeckType::CONTROL, DeckTypeDisableReason::SHORT_DEMON},
                                             {Tribe::DRAGON, DeckType::BEATDOWN, DeckTypeDisableReason::SHORT_DRAGON}}};

// Of() indexes without a check, so callers pass a family tribe or test HasFamily first; UNKNOWN
// goes only to MissingForVariety, which merely compares it.
class TribeCounts {
 public:
  explicit TribeCounts(const MetaCards& cards) {
    for (const MetaCard& card : cards) Add(card->Tribe, 1);
  }

  void Add(Tribe tribe, int count) {
    // Cards of no family count here too, since they take up a place in the deck.
    all_ += count;
    if (HasFamily(tribe)) counts_[static_cast<std::size_t>(tribe)] += count;
  }
  int Of(Tribe tribe) const { return counts_[static_cast<std::size_t>(tribe)]; }
  int All() const { return all_; }
  static bool HasFamily(Tribe tribe) { return tribe >= Tribe::GOD && tribe <= Tribe::DRAGON; }

  DeckType Type() const {
    for (const Family& family : FAMILIES) {
      // A tribe deck goes before a variety deck: 10 gods, 4 demons and 4 dragons give COMBINATION,
      // though each tribe has its 4.
      if (Of(family.tribe) >= TRIBE_DECK_MIN_COUNT) return family.type;
    }
    return MissingForVariety(Tribe::UNKNOWN) == 0 ? DeckType::DECK : DeckType::UNKNOWN;
  }
  int OfOtherFamilies(Tribe tribe) const { return Of(Tribe::GOD) + Of(Tribe::DEMON) + Of(Tribe::DRAGON) - Of(tribe); }
  int MissingForVariety(Tribe except) const {
    int missing = 0;
    for (const Family& family : FAMILIES) {
      // The floor of 0 keeps a surplus in one tribe from hiding a lack in another: with gods
      // excepted, 7 demons and 1 dragon leave 3 missing, not 0.
      if (family.tribe != except) missing += std::max(0, VARIETY_DECK_MIN_COUNT - Of(family.tribe));
    }
    return missing;
  }

 private:
  std::array<int, 4> counts_{};
  int all_ = 0;
};

}  // namespace

DeckType GetDeckType(const MetaCards& cards) {
  return TribeCounts(cards).Type();
}
DeckType GetDeckType(const CardDeckModel& deck) {
  return GetDeckType(deck.Cards());
}
bool IsOtherDeck(const MetaCards& cards) {
  return std::ssize(cards) == CardDeckModel::CAPACITY && GetDeckType(cards) == DeckType::UNKNOWN;
}
bool IsOtherDeck(const CardDeckModel& deck) {
  return IsOtherDeck(deck.Cards());
}

std::vector<DeckTypeDisableReason> GetDeckTypeDisableReasons(DeckType type, const MetaCards& ownedCards) {
  if (type < DeckType::COMBINATION || type > DeckType::DECK) return {DeckTypeDisableReason::UNKNOWN};
  const TribeCounts counts(ownedCards);
  std::vector<DeckTypeDisableReason> reasons;
  for (const Family& family : FAMILIES) {
    // Tribes that the type does not ask for need 0 cards and so are never short. An empty result
    // means that no tribe holds the type back.
    const int needed = type == DeckType::DECK ? VARIETY_DECK_MIN_COUNT : type == family.type ? TRIBE_DECK_MIN_COUNT : 0;
    if (counts.Of(family.tribe) < needed) reasons.push_back(family.shortage);
  }
  return reasons;
}

bool ValidateTribe(DeckType target, const CardDeckModel& deck, const MetaCardModel* before,
                   const MetaCardModel& after) {
  if (target == DeckType::UNKNOWN) return true;
  if (deck.CardCount() + (before ? 0 : 1) > CardDeckModel::CAPACITY) return false;

  TribeCounts counts(deck.Cards());
  const MetaCard leaving = before ? deck.CardByUqId(before->UqId) : nullptr;
  if (leaving) counts.Add(leaving->Tribe, -1);
  // If `before` is given but not found in the deck, or `after` is added though already there, the
  // counts stay as they are.
  if (leaving || (!before && !deck.Contains(after.UqId))) counts.Add(after.Tribe, 1);
  if (counts.Type() == target) return true;

  for (const Family& family : FAMILIES) {
    // The other two families may fill 6 places at most: a demon that makes 4 demons and 3 dragons
    // is refused for COMBINATION, while a god passes at once.
    if (family.type == target)
      return after.Tribe == family.tribe || counts.OfOtherFamilies(family.tribe) <= TRIBE_DECK_REST_COUNT;
  }
  if (target != DeckType::DECK || !TribeCounts::HasFamily(after.Tribe)) return true;
  // The free places must hold what the other two tribes lack: when a god makes 8 gods beside 2
  // demons, that is 2 + 4 = 6 places.
  return counts.Of(after.Tribe) <= VARIETY_DECK_MAX_COUNT &&
         CardDeckModel::CAPACITY - counts.All() >= counts.MissingForVariety(after.Tribe);
}

}  // namespace DeckTypeSpecification

namespace SkillUnInvokableDeckService {

using namespace UnInvokableFlag;
using namespace UnInvokableExtentions;

std::vector<unsigned> Flags(const MetaCards& cards) {
  std::vector<std::shared_ptr<ICard>> deck(cards.begin(), cards.end());
  // Null entries go before the check, so places in the result count the remaining cards only.
  std::erase(deck, nullptr);
  return ToUninvokableDeckCondition(deck, DeckConditionsInBattle);
}

bool UnInvokableExists(const MetaCards& cards) {
  return std::ranges::any_of(Flags(cards), AnyUnInvoke);
}

std::vector<bool> FlagMap(const MetaCards& cards) {
  const std::vector<unsigned> flags = Flags(cards);
  return {flags.begin(), flags.end()};
}

unsigned Flag(const MetaCards& cards, int index) {
  try {
    const std::vector<unsigned> flags = Flags(cards);
    return index >= 0 && index < std::ssize(flags) ? flags[static_cast<std::size_t>(index)] : None;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return None;
  }
}

bool IsParentUnInvokable(unsigned flags, const ISkillDef& skill, int step) {
  if (skill.Type == SkillType::SUMMON || skill.IsMetamorphosis) {
    // The skill answers for the combo skills of the cards that it brings, a combo skill for its own too.
    if (!skill.IsPrimary) return UnInvokableGenerativeCombo(flags, step);
    return AnySkillUnInvoke(flags) || UnInvokableGenerativeCombo(flags, step + 1);
  }
  if (skill.AsTwin()) return skill.IsPrimary ? AnySkillUnInvoke(flags) : AnyComboUnInvoke(flags);
  constexpr unsigned ofSkill[] = {Skill_1st, Skill_2nd, None}, ofCombo[] = {Combo_1st, Combo_2nd, Combo_3rd};
  // A primary skill has no bit of its own at step 2, where None makes the test false.
  return step >= 0 && step <= 2 && (flags & (skill.IsPrimary ? ofSkill : ofCombo)[step]);
}

Warnings SkillWarnings(unsigned flags, const ISkillDef& skill, int step) {
  const bool whole = IsParentUnInvokable(flags, skill, step);
  if (!skill.AsTwin() || skill.AsTwin()->IsAlterna()) return {whole};
  if (skill.IsPrimary) return {whole, IsSkillOrChild1UnInvoke(flags), IsGenerativeSkillOrChild2UnInvoke(flags)};
  return {whole, IsComboOrChild1UnInvoke(flags), IsGenerativeCardComboOrChild2UnInvoke(flags)};
}

bool UnInvokableGenerativeCombo(unsigned flags, int step) {
  // A step also answers for the later ones: step 1 tests Combo_2nd and Combo_3rd. Step 3, which a
  // primary summon at step 2 asks for, gives false.
  constexpr unsigned fromStep[] = {Combo_1st | Combo_2nd | Combo_3rd, Combo_2nd | Combo_3rd, Combo_3rd};
  return step >= 0 && step <= 2 && (flags & fromStep[step]);
}

}  // namespace SkillUnInvokableDeckService
}  // namespace game
