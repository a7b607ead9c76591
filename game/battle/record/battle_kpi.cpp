#include "game/battle/record/battle_kpi.h"

#include "game/battle/skills/skill.h"
#include "game/battle/states/action_infos.h"
#include "game/definitions/card.h"

namespace game {

void BattleKPI::AddSkillInvokeTimes(const Skill& skill) {
  ++invokeTimes_[{skill.UqId(), skill.IsPrimary()}];
}

void BattleKPI::AddGenerative(const GenerativeInfo& generative, int turn) {
  if (generative.Generated) generated_.emplace_back(generative.Generated->Id, turn);
}

}  // namespace game
