// How screens name the kinds of decks, and which rules apply to each.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "game/definitions/decks/deck_kinds.h"

namespace game {

class SkillAdjustCollection;
enum class NavigationBarStyle;
enum class NavigationBarTitleIcon;

namespace DeckDefinition {

std::string_view Name(DeckKind kind);  // "UNKNOWN" for a number without a kind
std::string_view ShortName(DeckKind kind);
std::string_view IconName(DeckKind kind);  // empty when there is none, as is the sub-title
NavigationBarStyle NavigationStyle(DeckKind kind);
NavigationBarTitleIcon NavigationTitleIcon(DeckKind kind);
std::string_view NavigationSubTitle(DeckKind kind);
std::string ToLower(DeckKind kind);  // as servers name it: "class_match"

inline bool IsNormalDeck(DeckKind kind) {
  return kind == DeckKind::NORMAL;
}
inline bool IsCupDeck(DeckKind kind) {
  return kind == DeckKind::CUP;
}
inline bool IsTrialDeck(DeckKind kind) {
  return kind == DeckKind::TRIAL_DECK;
}
inline bool IsGloryModeDeck(DeckKind kind) {
  return kind == DeckKind::GLORY_MODE;
}
inline bool IsRoyalBattle(DeckKind kind) {
  return kind == DeckKind::ROYAL_BATTLE;
}
inline bool EditableDeck(DeckKind kind) {
  return !IsTrialDeck(kind);
}
inline bool IsSpecialDeck(DeckKind kind) {
  return kind > DeckKind::NORMAL && !IsTrialDeck(kind);
}
inline bool IsColosseumDeck(DeckKind kind) {
  return kind >= DeckKind::COLOSSEUM_A && kind <= DeckKind::COLOSSEUM_C;
}
inline bool HasGroup(DeckKind kind) {
  return IsRoyalBattle(kind);
}
inline bool IsTotalSameCardLimitDeck(DeckKind kind) {
  return IsRoyalBattle(kind);
}
inline bool IsSkarvelBanCardsEnabled(DeckKind kind) {
  return kind == DeckKind::CLASS_MATCH;
}
inline bool IsPrepareDeckRecommend(DeckKind) {
  return false;
}

inline bool IgnoreElementCorrectionWithPracticeBattle(DeckKind kind) {
  return kind == DeckKind::CLASS_MATCH || IsGloryModeDeck(kind);
}
inline bool IsSkillAdjustDeck(DeckKind kind) {
  return IgnoreElementCorrectionWithPracticeBattle(kind) || IsRoyalBattle(kind);
}
inline bool IsDeckLimitCardPair(DeckKind kind) {
  return IsSkillAdjustDeck(kind) || IsColosseumDeck(kind);
}
// `isSkarvelRule`: of the battle's deck rule; false without one.
inline bool UseSkillAdjust(DeckKind kind, bool isSkarvelRule) {
  return IsSkillAdjustDeck(kind) || isSkarvelRule;
}

// The adjustments of the three modes that have them.
struct SkillAdjusts {
  const game::SkillAdjustCollection& GloryMode;
  const game::SkillAdjustCollection& RoyalBattle;
  const game::SkillAdjustCollection& Skarvel;
};
const game::SkillAdjustCollection& SkillAdjustCollection(DeckKind kind, const SkillAdjusts& adjusts);
std::string_view SkillBadgeTitle(DeckKind kind);

inline constexpr std::array Colosseums = {DeckKind::COLOSSEUM_A, DeckKind::COLOSSEUM_B, DeckKind::COLOSSEUM_C};

// The number "use_deck" of old deck rules.
DeckKind FromUseDeck(int useDeck);
inline bool UsableTrialDeck(int useDeck) {
  return useDeck == 2;
}
DeckKind ToDeckKind(DeckLimitCardType limitCardType);

std::string_view Name(DeckType type);
std::string_view ShortName(DeckType type);
std::string_view Description(DeckType type);
inline bool IsBeginner(DeckRecommendType type) {
  return type == DeckRecommendType::BEGINNER;
}
std::string_view Title(DeckRecommendType type);

}  // namespace DeckDefinition

}  // namespace game
