// A restored or replayed battle has definitions that were not built in this run of the program.
#pragma once

#include <memory>
#include <span>

#include "game/battle/fwd.h"

namespace game::SkillGroupIdRegistry {

// Registers the groups of all skills that the player's deck and the enemy's decks of all waves can bring into play.
void Recovery(GameMaster& battle, std::span<const std::shared_ptr<BattleDeck>> enemyDecks);

}  // namespace game::SkillGroupIdRegistry
