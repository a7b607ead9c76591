// From a tap on a plate's button to the draw: what it costs, whether the player can pay and has room, and whether he
// wants it.
#pragma once

#include <optional>

#include "engine/run/task.h"
#include "game/screens/gacha/gacha.h"

namespace game {

// Nothing: he cannot, or does not want to. He has been told by then, or led to where he can help himself.
Task<std::optional<GachaDraw>> PrepareGachaDraw(std::shared_ptr<const GachaListModel> list, Gacha gacha, int button);

}  // namespace game
