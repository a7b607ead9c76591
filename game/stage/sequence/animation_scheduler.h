// How long the routine of each step holds back the next one. The times come from the table "Jsons/animation".
#pragma once

#include <string>

#include "game/battle/board/presentation.h"

namespace game::BattleAnimationScheduler {

// Reads the table, unless it has been read. Throws when there is none.
void Initialize(bool withRichEffect);
void Load(const JsonNode& table);  // another table; throws for a step with two rows
std::string Serialize();

bool& WithRichEffect();          // the long forms: close-up, full cut-in, combo camera
const std::string& CurrentAt();  // the code of the timed step that started last

// `noSkill`: the placed card's skill was not invoked.
Routine2Ptr AttachEndTime(Step at, Routine2Ptr routine, bool noSkill, const RoutingVisitor& routing);

bool IsSKillBuff(const Skill* skill);
bool HasCombo(const RoutingVisitor& routing);
bool IsComboBuff(const RoutingVisitor& routing);

}  // namespace game::BattleAnimationScheduler
