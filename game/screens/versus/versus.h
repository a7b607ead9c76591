// The way to an online battle. The modes open it with PvPReadyHelper (game/ui/frame/pvp_ready_helper.h).
#pragma once

namespace game {

void RegisterVersusScreens();  // in the table of screens

}  // namespace game
