// Conditions that ask about the own deck alone, and so can be answered before any battle.
#pragma once

#include "game/definitions/decks/uninvokable_deck_condition.h"

namespace game {

class SkillCondition;

// It counts the own deck's tribes or skills, or asks about its leader.
bool IsDeckCondition(const SkillCondition& condition);

// Judges skills by those conditions; whatever else they ask counts as met. The first card leads.
DeckConditions DeckConditionsInBattle(const std::vector<std::shared_ptr<BattleCard>>& deck);

}  // namespace game
