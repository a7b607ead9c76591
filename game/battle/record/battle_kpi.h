// The play statistics of one battle.
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/battle/fwd.h"

namespace game {

struct GenerativeInfo;

class BattleKPI {
 public:
  void AddSkillInvokeTimes(const Skill& skill);
  void AddGenerative(const GenerativeInfo& generative, int turn);

 private:
  std::map<std::pair<std::string, bool>, int> invokeTimes_;  // by a skill's uqid and slot
  std::vector<std::pair<std::string, int>> generated_;       // card id and turn
};

}  // namespace game
