// The machine out of which the cards of a draw come.
#pragma once

#include <memory>

#include "engine/run/task.h"
#include "game/models/gacha/gacha_result.h"

namespace game::GachaMachine {

// Plays in place of the main scene, which is back when the task ends, in whatever way. What cannot be loaded is an
// exception: the result is the player's all the same.
Task<> Play(std::shared_ptr<const ImmutableGachaResultModel> result);

}  // namespace game::GachaMachine
