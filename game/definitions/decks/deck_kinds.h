// The kinds of decks that a player keeps, and the kinds of rooms in which online battles begin: how screens name them
// and which rules apply.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/definitions/battles/battle_category.h"

namespace game {

class BattleBoardJSON;
class SkillAdjustCollection;
struct PracticeBoards;

NAMED_ENUM(DeckKind, UNKNOWN = 0, NORMAL = 1, CUP = 2, TRIAL_DECK = 3, CLASS_MATCH = 4, TOWER = 5, COLOSSEUM_A = 7,
           COLOSSEUM_B = 8, COLOSSEUM_C = 9, ROYAL_BATTLE = 10, GLORY_MODE = 11);

// The tribes that a deck is made of.
NAMED_ENUM(DeckType, UNKNOWN = 0, COMBINATION = 1, CONTROL = 2, BEATDOWN = 3, DECK = 4);

NAMED_ENUM(DeckRecommendType, NORMAL = 0, BEGINNER = 1);

NAMED_ENUM(DeckLimitCardType, UNKNOWN = 0, SKARVEL = 1, GLORY_MODE = 2, ROYAL_BATTLE = 3);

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

// The kinds of rooms, as matching servers name them. Practice: FD with a player found by his id, FL with a friend, FN
// with somebody near, QU with anybody. CM class match, CS colosseum, CP cup, CB custom battle, L1 to L3 the rounds of
// the championship, RB royal battle, GM glory mode.
NAMED_ENUM(PvPReadyType, UNKNOWN = 0, SLEEPING = 1, FD = 2, FL = 3, FN = 4, CM = 5, QU = 6, CS = 7, CP = 8, CB = 10,
           L1 = 11, L2 = 12, L3 = 13, RB = 14, GM = 15);

NAMED_ENUM(BattleType, UNKNOWN = 0, QUEST = 1, CPU_EVENT = 2, COLOSSEUM = 3, CUP = 4, TOWER = 6, CUSTOM_BATTLE = 7);

// What a ready room asks about the battle area that it belongs to.
struct BattleAreaFacts {
  game::BattleType BattleType = game::BattleType::UNKNOWN;
  BattleCategory Category = BattleCategory::UNKNOWN;
  std::vector<JsonNode> MapList{};  // its own boards
  bool UsableTrialDeck = false;     // by its deck rule
};

struct PvPReadyInfo {
  PvPReadyType Type = PvPReadyType::UNKNOWN;
  const BattleAreaFacts* TargetBattleArea = nullptr;
  std::string BoardId;
  std::vector<std::string> BoardIdList;
};

namespace PvPReadyDefinitionExtentions {

BattleCategory ToBattleCategory(PvPReadyType readyType);
NavigationBarStyle NavBarStyle(PvPReadyType readyType);
NavigationBarTitleIcon NavBarTitleIcon(PvPReadyType readyType, const BattleAreaFacts* battleArea);
std::string_view NavBarSubTitle(PvPReadyType readyType, const BattleAreaFacts* battleArea);

// The board on which the room's battle is played.
std::string BoaradId(const PvPReadyInfo& info, const BattleBoardJSON& boards, const PracticeBoards& practice,
                     double now);

inline bool IsPracticeBattle(PvPReadyType type) {
  return ToBattleCategory(type) == BattleCategory::PRACTICE;
}
inline bool IsSkarvelRound(PvPReadyType type) {
  return ToBattleCategory(type) == BattleCategory::SKARVEL;
}
// The third round of the championship is played with the decks of the royal battle.
inline bool IsRoyalBattle(PvPReadyType type) {
  return type == PvPReadyType::L3 || type == PvPReadyType::RB;
}
inline bool IsAutoMatchingReadyType(PvPReadyType type) {
  return type >= PvPReadyType::CM && !EnumName(type).empty();
}
inline bool ReadyCompleteDisplayRequired(PvPReadyType type) {
  return IsAutoMatchingReadyType(type);
}
inline bool IsFirstSelectDeckPvPType(PvPReadyType type) {
  return IsAutoMatchingReadyType(type) && !IsRoyalBattle(type);
}
inline bool IgnoreSeasonMatchElementCorrection(PvPReadyType type) {
  return type != PvPReadyType::CM && type != PvPReadyType::GM;
}
inline bool IgnoreClassMatchIkusaDeckRule(PvPReadyType type) {
  return IgnoreSeasonMatchElementCorrection(type);
}

DeckKind StandardDeckKind(PvPReadyType readyType);
inline bool IsUsableTrialDeck(PvPReadyType readyType) {
  return IsPracticeBattle(readyType);
}
bool IsUsableTrialDeck(PvPReadyType readyType, DeckKind deckKind, const BattleAreaFacts* battleArea);

}  // namespace PvPReadyDefinitionExtentions
}  // namespace game
