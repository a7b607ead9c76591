/*
 * Translates the codes of matches into names, marks and outcomes, and sorts results and statuses
 * into groups. Classes come from a table of rows, and game result numbers from two strings of
 * letters in which the number gives the position. Nothing here keeps state. A class without a row
 * gets a fallback text, while a result number, mode or title that cannot be translated raises an
 * exception, so callers must be ready for both.
 */
#include "game/definitions/battles/match_results.h"

#include <stdexcept>

#include "engine/base/number_text.h"

namespace game {
namespace {

struct MatchClass {
  ClassMatchId id;
  std::string_view key;
  std::string_view name;
};

// Find compares ids, so the order of the rows carries no meaning. UNKNOWN has no row.
constexpr MatchClass CLASSES[] = {
    {ClassMatchId::BR_3, "Br_3", "ブロンズC"},     {ClassMatchId::BR_2, "Br_2", "ブロンズB"},
    {ClassMatchId::BR_1, "Br_1", "ブロンズA"},     {ClassMatchId::BR_0, "Br_0", "ブロンズマスター"},
    {ClassMatchId::SI_3, "Si_3", "シルバーC"},     {ClassMatchId::SI_2, "Si_2", "シルバーB"},
    {ClassMatchId::SI_1, "Si_1", "シルバーA"},     {ClassMatchId::SI_0, "Si_0", "シルバーマスター"},
    {ClassMatchId::GO_3, "Go_3", "ゴールドC"},     {ClassMatchId::GO_2, "Go_2", "ゴールドB"},
    {ClassMatchId::GO_1, "Go_1", "ゴールドA"},     {ClassMatchId::GO_0, "Go_0", "ゴールドマスター"},
    {ClassMatchId::PL_3, "Pl_3", "プラチナC"},     {ClassMatchId::PL_2, "Pl_2", "プラチナB"},
    {ClassMatchId::PL_1, "Pl_1", "プラチナA"},     {ClassMatchId::PL_0, "Pl_0", "プラチナマスター"},
    {ClassMatchId::DI_3, "Di_3", "ダイヤモンドC"}, {ClassMatchId::DI_2, "Di_2", "ダイヤモンドB"},
    {ClassMatchId::DI_1, "Di_1", "ダイヤモンドA"}, {ClassMatchId::DI_0, "Di_0", "ダイヤモンドマスター"},
};

// Gives null for an id without a row, which both callers turn into their own fallback. The rows
// are constants, so the pointer stays valid.
const MatchClass* Find(ClassMatchId id) {
  for (const MatchClass& row : CLASSES) {
    if (row.id == id) return &row;
  }
  return nullptr;
}

// A member's name, or the number where no member has it.
template <class E>
std::string NameOrNumber(E value) {
  const std::string_view name = EnumName(value);
  return name.empty() ? NumberText(static_cast<int>(value)) : std::string(name);
}

// W: won, L: lost, N: no game; from number 1 on.
constexpr std::string_view RESULTS_OF_ONE = "WLWLWLWLNNNN";
// The literals join into one string with eight numbers to a row: No9 is the first letter of the
// second row, a win.
constexpr std::string_view RESULTS_OF_THREE =
    "WWLWLLWL"
    "WLWLWLWW"
    "LLWWLLWW"
    "LLWWLLWW"
    "LLWLWLWL"
    "WLWLNWLN"
    "NNWLNNNN"
    "NNNNNNNN";
// A letter lost or added would shift the meaning of every number after it, so a wrong length stops
// the build.
static_assert(RESULTS_OF_ONE.size() == 12 && RESULTS_OF_THREE.size() == 64);

BattleResult Look(std::string_view results, GameResultNo no, std::string_view mode) {
  // No1 becomes index 0. None is 0, and subtracting 1 wraps it to the largest unsigned value, so
  // the single check below rejects it together with numbers past the end, such as No13 in BO1
  // (index 12 of 12).
  const auto index = static_cast<std::size_t>(no) - 1;
  if (index >= results.size())
    throw std::invalid_argument(NameOrNumber(no) + " can't convert to BattleResult in " + std::string(mode));
  // Every letter but W and L counts as no game. In BO3, No5 has index 4, an L, and gives LOSE.
  return results[index] == 'W' ? BattleResult::WIN : results[index] == 'L' ? BattleResult::LOSE : BattleResult::NOGAME;
}

}  // namespace

std::string_view ClassMatchDefinition::GetString(ClassMatchId classMatchId) {
  const MatchClass* found = Find(classMatchId);
  return found ? found->key : "";
}

std::string_view ClassMatchDefinition::GetClassName(ClassMatchId classId) {
  const MatchClass* found = Find(classId);
  // The fallback is a readable text and not an empty one, so a caller cannot detect an unknown
  // class by testing for empty.
  return found ? found->name : "Invalid class name.";
}

int DisplayTitleDefinition::Length(DisplayTitle self) {
  switch (self) {
    case DisplayTitle::UNKNOWN:
      return 0;
    case DisplayTitle::ROYAL_BATTLE:
    case DisplayTitle::CUP:
      return 1;
    case DisplayTitle::SKARVEL:
    case DisplayTitle::CLASS_MATCH:
    case DisplayTitle::GLORY_MODE:
      return 2;
  }
  // The switch has no default, so a number outside the enum ends up here.
  throw std::out_of_range("self: there is no display title " + NameOrNumber(self));
}

bool DisplayTitleDefinition::IsDiamondMaster(ClassMatchId id) {
  return id == ClassMatchId::DI_0;
}

// NOGAME counts as a value; only UNKNOWN does not.
bool HasValue(BattleResult result) {
  return result != BattleResult::UNKNOWN;
}

// The plain GIVEUP, which names no side, is not included.
bool IsRoyalBattleGiveUp(BattleResult result) {
  return result == BattleResult::GIVEUP_PLAYER || result == BattleResult::GIVEUP_OPPONENT;
}

bool IsRoyalBattleBye(BattleResult result) {
  return result == BattleResult::BYE_PLAYER || result == BattleResult::BYE_OPPONENT;
}

std::string ToSymbol(BattleResult result) {
  switch (result) {
    case BattleResult::UNKNOWN:
      return "・";
    case BattleResult::WIN:
      return "◯";
    case BattleResult::LOSE:
      return "×";
    case BattleResult::GIVEUP_PLAYER:
    case BattleResult::GIVEUP_OPPONENT:
    case BattleResult::BYE_PLAYER:
    case BattleResult::BYE_OPPONENT:
    case BattleResult::NOGAME:
      return "△";
    default:
      // CLEAR and GIVEUP have no mark and end here, as does a number outside the enum.
      throw std::invalid_argument("unknown result: " + NameOrNumber(result));
  }
}

// Joins the marks in order without a separator: WIN, LOSE gives "◯×". An empty list gives an empty
// text, and one result without a mark makes the whole call throw.
std::string ToSymbol(std::span<const BattleResult> results) {
  std::string symbols;
  for (BattleResult result : results) symbols += ToSymbol(result);
  return symbols;
}

BattleResult ToBattleResult(GameResultNo no, RoyalBattleGameMode mode) {
  switch (mode) {
    case RoyalBattleGameMode::BO1:
      return ToBattleResultBo1(no);
    case RoyalBattleGameMode::BO3:
      return ToBattleResultBo3(no);
    default:
      // NONE is refused here, before the result number is looked at.
      throw std::invalid_argument("don't allow " + NameOrNumber(mode));
  }
}

BattleResult ToBattleResultBo1(GameResultNo no) {
  return Look(RESULTS_OF_ONE, no, "BO1");
}
BattleResult ToBattleResultBo3(GameResultNo no) {
  return Look(RESULTS_OF_THREE, no, "BO3");
}

bool IsNoGame(GameResultNo no, RoyalBattleGameMode mode) {
  return static_cast<int>(no) >= (mode == RoyalBattleGameMode::BO1 ? 9 : 45);
}

bool HasNoValue(RoyalBattleGameStatus status) {
  return status == RoyalBattleGameStatus::UNKNOWN;
}

bool IsPrepare(RoyalBattleGameStatus status) {
  using enum RoyalBattleGameStatus;
  // The statuses are compared one by one because their distance varies: the second and third
  // battles have a SURRENDER that the first lacks, so the three PREPARE values are 2, 7 and 13.
  return status == BATTLE1_PREPARE || status == BATTLE2_PREPARE || status == BATTLE3_PREPARE;
}

bool IsBattleEnd(RoyalBattleGameStatus status) {
  using enum RoyalBattleGameStatus;
  return status == BATTLE1_END || status == BATTLE2_END || status == BATTLE3_END;
}

// Does not include the DISCONNECT_BOTH statuses; a caller who cares about either kind must ask
// IsDisconnectBoth as well.
bool IsDisconnect(RoyalBattleGameStatus status) {
  using enum RoyalBattleGameStatus;
  return status == BATTLE1_DISCONNECT || status == BATTLE2_DISCONNECT || status == BATTLE3_DISCONNECT;
}

bool IsDisconnectBoth(RoyalBattleGameStatus status) {
  using enum RoyalBattleGameStatus;
  return status == BATTLE1_DISCONNECT_BOTH || status == BATTLE2_DISCONNECT_BOTH || status == BATTLE3_DISCONNECT_BOTH;
}

bool IsEnd(RoyalBattleGameStatus status) {
  return status == RoyalBattleGameStatus::GAME_END;
}

}  // namespace game
