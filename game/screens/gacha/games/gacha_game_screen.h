// The small game before a gacha: its result decides how often the player can draw.
#pragma once

#include "game/screens/gacha/gacha.h"

namespace game {

ScreenPtr MakeGachaGame(DisplayObjectContainer& container, Gacha gacha);  // of a gacha that has one

}  // namespace game
