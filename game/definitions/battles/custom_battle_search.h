// How a player has found a tournament.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(CustomBattleSearchType, RECOMMEND, ID, SEARCH, FRIEND, RESERVATION);

}  // namespace game
