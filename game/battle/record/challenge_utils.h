// What a game record says turn by turn: for the play statistics and the challenges of a battle.
#pragma once

#include <string_view>
#include <vector>

namespace game {

class BattleRecords;

namespace ChallengeUtils {

// One value for each turn of the player.
std::vector<int> GetAllFlips(const BattleRecords& record, bool hasPlayerInitiative);
std::vector<int> GetAllCombo(const BattleRecords& record, bool hasPlayerInitiative);

// One value for each turn: the HP that a kind of damage or heal ("regular", "heat", "heal" ...) changed for the player.
std::vector<int> GetAllHpModifiers(const BattleRecords& record, bool hasPlayerInitiative,
                                   std::string_view hpModifierType);

}  // namespace ChallengeUtils
}  // namespace game
