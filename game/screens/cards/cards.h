// The tab of the card box: its hub, and the screens in which the player looks at, lends, banks and sells his cards.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

void RegisterCardScreens();

// Each file's own list.
ScreenPtr MakeCardBoxTop(DisplayObjectContainer& container);
void RegisterOwnedCardScreens();
void RegisterHelperCardScreens();
void RegisterCatalogueScreens();
void RegisterSaleScreens();
void RegisterBankScreens();
void RegisterBankSaleScreens();

}  // namespace game
