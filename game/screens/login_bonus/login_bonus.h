// What a player is given for coming back, shown before a tab opens.
#pragma once

namespace game {

void RegisterLoginBonus();

}  // namespace game
