// The five tabs of the main scene.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// PVP_BATTLE is the home. From the tab bar, UNKNOWN means its back button.
NAMED_ENUM(TabContent, UNKNOWN = 0, CARD_BOX = 1, SHOP = 2, PVP_BATTLE = 3, GACHA = 4, MENU = 5);

}  // namespace game
