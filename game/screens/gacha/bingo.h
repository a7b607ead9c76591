// The bingo sheet of a gacha, above everything: as it is, or with the cell that a draw has just opened.
#pragma once

#include "engine/run/task.h"
#include "game/models/gacha/gacha_bingo.h"

namespace game {

Task<> PlayGachaBingo(ImmutableGachaBingoModel sheet);  // ends when the player has closed it

}  // namespace game
