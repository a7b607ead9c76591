// The kinds of rooms in which online battles begin: how screens name them, and which decks and boards they take.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/definitions/battles/battle_category.h"
#include "game/definitions/decks/deck_kinds.h"

namespace game {

class BattleBoardJSON;
struct PracticeBoards;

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
