// What the cards of a deck make of it as a whole: its type, and the skills that can never fire in it.
#pragma once

#include <vector>

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/deck_reasons.h"
#include "game/definitions/decks/uninvokable_deck_condition.h"

namespace game {

class CardDeckModel;

namespace DeckTypeSpecification {

inline constexpr int TRIBE_DECK_MIN_COUNT = 10, TRIBE_DECK_REST_COUNT = 6;
inline constexpr int VARIETY_DECK_MIN_COUNT = 4, VARIETY_DECK_MAX_COUNT = 8;

DeckType GetDeckType(const MetaCards& cards);
DeckType GetDeckType(const CardDeckModel& deck);
bool IsOtherDeck(const MetaCards& cards);  // full, and of no type
bool IsOtherDeck(const CardDeckModel& deck);
std::vector<DeckTypeDisableReason> GetDeckTypeDisableReasons(DeckType type, const MetaCards& ownedCards);
// Whether the deck can still become of that type with `after` in it, in the place of `before` unless that is null.
bool ValidateTribe(DeckType target, const CardDeckModel& deck, const MetaCardModel* before, const MetaCardModel& after);

}  // namespace DeckTypeSpecification

namespace UnInvokableExtentions {

inline bool IsSkillOrChild1UnInvoke(unsigned flags) {
  return flags & UnInvokableFlag::Skill_1st;
}
inline bool IsComboOrChild1UnInvoke(unsigned flags) {
  return flags & UnInvokableFlag::Combo_1st;
}
inline bool IsGenerativeSkillOrChild2UnInvoke(unsigned flags) {
  return flags & UnInvokableFlag::Skill_2nd;
}
inline bool IsGenerativeCardComboOrChild2UnInvoke(unsigned flags) {
  return flags & UnInvokableFlag::Combo_2nd;
}
inline bool Is2StepGenerativeCardComboUnInvoke(unsigned flags) {
  return flags & UnInvokableFlag::Combo_3rd;
}
inline bool AnySkillUnInvoke(unsigned flags) {
  return flags & (UnInvokableFlag::Skill_1st | UnInvokableFlag::Skill_2nd);
}
inline bool AnyComboUnInvoke(unsigned flags) {
  return flags & (UnInvokableFlag::Combo_1st | UnInvokableFlag::Combo_2nd | UnInvokableFlag::Combo_3rd);
}
inline bool AnyUnInvoke(unsigned flags) {
  return flags != UnInvokableFlag::None;
}

}  // namespace UnInvokableExtentions

// `cards` are a deck's, the leader first. `step` is 0 for one of them, 1 for a card that it brings into play, 2 for one
// that this brings, and -1 for a card outside such a chain.
namespace SkillUnInvokableDeckService {

std::vector<unsigned> Flags(const MetaCards& cards);  // of UnInvokableFlag, by place
bool UnInvokableExists(const MetaCards& cards);
std::vector<bool> FlagMap(const MetaCards& cards);  // by place
unsigned Flag(const MetaCards& cards, int index);   // none outside the list, and when the check fails

struct Warnings {
  bool Whole = false, First = false, Second = false;  // the last two: of a twin's halves

  bool operator==(const Warnings&) const = default;
};
bool IsParentUnInvokable(unsigned flags, const ISkillDef& skill, int step);
Warnings SkillWarnings(unsigned flags, const ISkillDef& skill, int step);
bool UnInvokableGenerativeCombo(unsigned flags, int step);

}  // namespace SkillUnInvokableDeckService
}  // namespace game
