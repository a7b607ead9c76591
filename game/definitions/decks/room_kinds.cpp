/*
 * Derives from a room's type what its screen shows, which board it plays on and which decks it
 * takes. Most answers go through ToBattleCategory, where UNKNOWN means that the room has no battle
 * of its own. For colosseum, cup and custom rooms the battle area, which may be null, supplies the
 * title and icon. The area also has a say in the board of colosseum and cup rooms and in the use
 * of trial decks.
 */
#include "game/definitions/decks/room_kinds.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/definitions/battles/versus_boards.h"

namespace game {
namespace PvPReadyDefinitionExtentions {
namespace {

// Rooms that take their titles from the battle area.
bool IsNamedByArea(PvPReadyType type) {
  return type == PvPReadyType::CS || type == PvPReadyType::CP || type == PvPReadyType::CB;
}

BattleCategory CategoryOf(const BattleAreaFacts* area) {
  return area ? area->Category : BattleCategory::UNKNOWN;
}

}  // namespace

BattleCategory ToBattleCategory(PvPReadyType readyType) {
  switch (readyType) {
    case PvPReadyType::FD:
    case PvPReadyType::FL:
    case PvPReadyType::FN:
    case PvPReadyType::QU:
      return BattleCategory::PRACTICE;
    case PvPReadyType::CM:
      return BattleCategory::CLASS_MATCH;
    case PvPReadyType::CS:
      return BattleCategory::COLOSSEUM;
    case PvPReadyType::CP:
      return BattleCategory::CUP;
    case PvPReadyType::CB:
      return BattleCategory::CUSTOM_BATTLE;
    case PvPReadyType::L1:
    case PvPReadyType::L2:
    case PvPReadyType::L3:
      return BattleCategory::SKARVEL;
    case PvPReadyType::RB:
      return BattleCategory::ROYAL_BATTLE;
    case PvPReadyType::GM:
      return BattleCategory::GLORY_MODE;
    // UNKNOWN, SLEEPING and numbers without a room end here; the callers below treat that result
    // as a case of its own.
    default:
      return BattleCategory::UNKNOWN;
  }
}

NavigationBarStyle NavBarStyle(PvPReadyType readyType) {
  // Must come before the category, since a sleeping room has none and would get the UNKNOWN style.
  if (readyType == PvPReadyType::SLEEPING) return NavigationBarStyle::BROWN;
  const BattleCategory category = ToBattleCategory(readyType);
  return category == BattleCategory::UNKNOWN ? NavigationBarStyle::UNKNOWN
                                             : BattleDefinition::GetNavigationBarStyle(category);
}

NavigationBarTitleIcon NavBarTitleIcon(PvPReadyType readyType, const BattleAreaFacts* battleArea) {
  const BattleCategory category = IsNamedByArea(readyType) ? CategoryOf(battleArea) : ToBattleCategory(readyType);
  // A room named by its area asks BattleDefinition even when the category is UNKNOWN, as with a
  // null area; other rooms stop here.
  return category == BattleCategory::UNKNOWN && !IsNamedByArea(readyType)
             ? NavigationBarTitleIcon::UNKNOWN
             : BattleDefinition::GetNavigationBarTitleIcon(category);
}

std::string_view NavBarSubTitle(PvPReadyType readyType, const BattleAreaFacts* battleArea) {
  if (IsNamedByArea(readyType)) return BattleDefinition::GetName(CategoryOf(battleArea), true);
  const BattleCategory category = ToBattleCategory(readyType);
  return category == BattleCategory::UNKNOWN ? "" : BattleDefinition::GetName(category, true);
}

std::string BoaradId(const PvPReadyInfo& info, const BattleBoardJSON& boards, const PracticeBoards& practice,
                     double now) {
  const BattleAreaFacts* area = info.TargetBattleArea;
  switch (ToBattleCategory(info.Type)) {
    case BattleCategory::PRACTICE:
      return boards.GetPracticeBoardId(practice, now);
    case BattleCategory::CLASS_MATCH:
    case BattleCategory::GLORY_MODE:
      return info.BoardId;
    case BattleCategory::SKARVEL:
    case BattleCategory::ROYAL_BATTLE:
      return BattleBoardJSON::FLAT_BOARD_ID;
    case BattleCategory::CUSTOM_BATTLE:
      return boards.GetRandomBoardIdBy(info.BoardIdList);
    case BattleCategory::COLOSSEUM:
    case BattleCategory::CUP:
      // The area's battle type decides, not the room's: a CS room whose area is of type CUP gets
      // the flat board. Without an area, or with one of another type, the board is drawn as in the
      // default case.
      if (area && area->BattleType == BattleType::CUP) return BattleBoardJSON::FLAT_BOARD_ID;
      if (area && area->BattleType == BattleType::COLOSSEUM) return boards.GetRandomBoardId(area->MapList);
      [[fallthrough]];
    default:
      return boards.GetRandomBoardId();
  }
}

DeckKind StandardDeckKind(PvPReadyType readyType) {
  switch (readyType) {
    case PvPReadyType::CM:
      return DeckKind::CLASS_MATCH;
    case PvPReadyType::CP:
      return DeckKind::CUP;
    case PvPReadyType::RB:
      return DeckKind::ROYAL_BATTLE;
    case PvPReadyType::GM:
      return DeckKind::GLORY_MODE;
    // A CS room also ends here, as its type does not tell which of the three colosseum decks is
    // meant.
    default:
      return DeckKind::NORMAL;
  }
}

bool IsUsableTrialDeck(PvPReadyType readyType, DeckKind deckKind, const BattleAreaFacts* battleArea) {
  // An area's rule settles it whatever the deck kind. Without an area, an FD room allows trial
  // decks for NORMAL but not for CUP, and a CM room for neither.
  return battleArea ? battleArea->UsableTrialDeck : deckKind == DeckKind::NORMAL && IsUsableTrialDeck(readyType);
}

}  // namespace PvPReadyDefinitionExtentions
}  // namespace game
