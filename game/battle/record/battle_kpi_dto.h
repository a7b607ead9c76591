// The play statistics as requests send them: after a wave, and when the result of a quest or an online game is
// registered.
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "game/battle/record/battle_kpi.h"

namespace game {

enum class BattleResult : int;

class BattleKPIDTO {
 public:
  BattleKPIDTO() = default;  // nothing is known, and the player moved first

  // `all` gets the battle's statistics when it has none: an online game is one battle.
  BattleKPIDTO(const GameMaster& gameMaster, AllBattleKPIs& all);

  // Lists for the server are joined by commas.
  std::string UniqueIDs;  // of the cards that the player can have held
  std::string LeaderCardID;
  std::string FinisherID;  // the card that was placed last
  std::string SkillTimes;
  std::string ComboTimes;
  bool HasPlayerInitiative = true;
  std::map<SkillType, int> AllMaxDamages;
  std::map<SkillType, int> AllSumDamages;
  int AverageThinkTime = 0;  // milliseconds
  int MaxComboCount = 0;
  int ComboTriggerCount = 0;
  int LastTurnCount = 0;
  int TurnOverCount = 0;
  int GotCornerCount = 0;
  int StampCount = 0;
  int PlayerTurnCount = 0;  // of all battles
  int CellPoint = 0;
  std::vector<std::pair<std::string, int>> PiecePlacedCellCounts;  // of all battles, by kind of cell

  void InjectData_For_BattleProgress(JsonNode& json) const;
  void InjectData_For_PvPRegist(BattleResult result, JsonNode& json, bool useAuto) const;
  static void InjectData_For_PvE(const AllBattleKPIs& all, JsonNode& json);
  void InjectSpecialCellPlacedCount(JsonNode& json) const;
};

}  // namespace game
