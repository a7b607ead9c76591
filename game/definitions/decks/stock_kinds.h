// What the warehouse of decks holds, and the orders of its lists.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(StockType, DECK = 0, RECIPE = 1);
NAMED_ENUM(StockDeckSort, SAVE_DATE = 0, FAVORITE = 1, TRIBE = 2, LEADER = 3, SAVED_GROUP = 4, ALPHABET = 5);

}  // namespace game
