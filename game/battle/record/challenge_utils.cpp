/*
 * Condenses the turns of a game record into lists of numbers. Whose turn it was follows from
 * parity: the turn number modulo 2 is compared with a bool, so a player with the initiative owns
 * the odd turns. Flips and combos leave out passed turns and those of the opponent, while the HP
 * values have one entry for each turn, zeros included.
 */
#include "game/battle/record/challenge_utils.h"

#include <algorithm>

#include "game/battle/record/battle_records.h"

namespace game::ChallengeUtils {
namespace {

// What happens in the opponent's turns belongs to these names.
bool IsOfEnemyTurn(std::string_view type) {
  constexpr std::string_view Names[] = {"special_on_enemy_turn", "curse", "heal_on_enemmy_turn",
                                        "poison_on_enemy_turn"};
  return std::ranges::find(Names, type) != std::end(Names);
}

std::string_view NameInTurn(std::string_view type, bool isOwn) {
  if (isOwn) return type == "trap" ? "counter_on_self_turn" : type;
  return type == "heal"      ? "heal_on_enemmy_turn"
         : type == "special" ? "special_on_enemy_turn"
         : type == "poison"  ? "poison_on_enemy_turn"
                             : type;
}

std::vector<int> OfPlayersTurns(const BattleRecords& record, bool hasPlayerInitiative, auto value) {
  std::vector<int> values;
  for (const auto& turn : record.Battle) {
    if (turn->Turn % 2 == hasPlayerInitiative && !turn->Set.Passed) values.push_back(value(turn->Set));
  }
  return values;
}

}  // namespace

std::vector<int> GetAllFlips(const BattleRecords& record, bool hasPlayerInitiative) {
  return OfPlayersTurns(record, hasPlayerInitiative,
                        [](const BattleSetRecord& set) { return static_cast<int>(set.TurnOver.size()); });
}

std::vector<int> GetAllCombo(const BattleRecords& record, bool hasPlayerInitiative) {
  return OfPlayersTurns(record, hasPlayerInitiative,
                        [](const BattleSetRecord& set) { return static_cast<int>(set.Combo.size()); });
}

std::vector<int> GetAllHpModifiers(const BattleRecords& record, bool hasPlayerInitiative,
                                   std::string_view hpModifierType) {
  const bool isHeat = hpModifierType == "heat";
  // Heat is kept under a name for a side, not for a turn, which is why isHeat below lets the
  // result be read in turns of both parities.
  const std::string_view type = !isHeat ? hpModifierType : record.IsHost() ? "heat_guest" : "heat_host";
  const bool inEveryTurn = type == "trap" || type == "heal" || type == "poison" || type == "special";
  // Names of the enemy's turn swap the parity. With the initiative, "regular" is looked for in odd
  // turns and "curse" in even ones.
  const bool ownParity = hasPlayerInitiative != IsOfEnemyTurn(type);

  std::vector<int> values;
  for (const auto& turn : record.Battle) {
    const bool isOwn = turn->Turn % 2 == ownParity;
    // The same kind has another name in the other side's turns: "heal" is looked up there as
    // "heal_on_enemmy_turn".
    const std::string_view name = NameInTurn(type, isOwn);
    int value = 0;
    if (isOwn || inEveryTurn) value += turn->GetClockBombSum(name);
    if (isOwn) value += turn->GetDesireSum(name);
    if ((isOwn || inEveryTurn || isHeat) && turn->Result) value += turn->Result->GetHpModifierValue(name);
    // A negative sum counts as 0, and a turn without any value still gets its entry, so that
    // indices keep matching turns.
    values.push_back(std::max(value, 0));
  }
  return values;
}

}  // namespace game::ChallengeUtils
