// The player ticks what is to reach its highest value, and the materials are chosen for him.
#pragma once

#include "engine/run/task.h"
#include "game/models/growth/auto_power_up.h"

namespace game::AutoPowerUpUsecase {

// Gives the new selection, or the old one when he has thought better of it.
Task<PowerUpMaterials> StartAutoSelect(std::shared_ptr<const PowerUpCheckModel> check,
                                       std::shared_ptr<DeckStore> deckStore, MetaCard target,
                                       PowerUpMaterials materials);

}  // namespace game::AutoPowerUpUsecase
