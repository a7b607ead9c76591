/*
 * Turns schedule terms into the Japanese words shown to players and tells from an area's JSON what
 * kind of area it is. Three of the name functions read one column each of a table indexed by the
 * term's number; GetSkarvelTermName has its own wording, which also depends on the round.
 */
#include "game/definitions/battles/battle_selection.h"

namespace game {
namespace {

// One column for each kind of event. An empty text means that this kind has no name for the term.
struct TermNames {
  std::string_view championship;
  std::string_view royalBattle;
  std::string_view customBattle;
};

// By the term's number.
constexpr TermNames NAMES[] = {
    {"開催期間外", "", ""},
    {"開催期間", "", ""},
    {"準備中", "", ""},
    {"参加受付中", "", ""},
    {"開催期間", "開催期間", ""},
    {"準備中", "", ""},
    {"集計中", "集計中", "集計中"},
    {"表彰中", "結果掲載中", "結果発表期間"},
    {"予選期間", "", ""},
    {"開催期間", "", "開催期間"},
};

// Terms 0 to 9 have rows, which must stay in the order of the enum. Any other number, a negative
// one included after the unsigned cast, gets a general championship name and nothing for the other
// two kinds.
const TermNames& NamesOf(BattleScheduleTerm term) {
  static constexpr TermNames other = {"開催期間", "", ""};
  const auto index = static_cast<std::size_t>(term);
  return index < std::size(NAMES) ? NAMES[index] : other;
}

}  // namespace

std::string_view BattleDefinition::GetSkarvelScheduleTermName(BattleScheduleTerm term) {
  return NamesOf(term).championship;
}

// isRound matters only for preparation, truce and battle: BATTLE reads "本戦開催中" in the round and
// "開催期間中" otherwise. RESERVATION, ENTRY and EVENT give an empty text here, although the table
// names them.
std::string_view BattleDefinition::GetSkarvelTermName(BattleScheduleTerm term, bool isRound) {
  switch (term) {
    case BattleScheduleTerm::PREPARATION:
    case BattleScheduleTerm::TRUCE:
      return isRound ? "本戦準備中" : "準備中";
    case BattleScheduleTerm::BATTLE:
      return isRound ? "本戦開催中" : "開催期間中";
    case BattleScheduleTerm::TOTALIZATION:
      return "集計中•••";
    case BattleScheduleTerm::RESULT:
      return "表彰中";
    case BattleScheduleTerm::QUALIFYING:
      return "予選開催中";
    default:
      return "";
  }
}

std::string_view BattleDefinition::GetRoyalBattleTermName(BattleScheduleTerm term) {
  return NamesOf(term).royalBattle;
}

std::string_view BattleDefinition::GetCustomBattleEventScheduleTermName(BattleScheduleTerm term) {
  return NamesOf(term).customBattle;
}

// The first member found decides, so the order counts: an area with both world_id and area_id is a
// WORLD. With area_id, an event_type of "tower" makes it a TOWER and any other a CPU_EVENT.
BattleAreaKind BattleAreaKindOf(const JsonNode& area) {
  return area.Has("world_id") ? BattleAreaKind::WORLD
         : area.Has("area_id")
             ? area["event_type"].Value() == "tower" ? BattleAreaKind::TOWER : BattleAreaKind::CPU_EVENT
         : area.Has("cup_id")       ? BattleAreaKind::CUP
         : area.Has("colosseum_id") ? BattleAreaKind::COLOSSEUM
                                    : BattleAreaKind::NONE;
}

}  // namespace game
