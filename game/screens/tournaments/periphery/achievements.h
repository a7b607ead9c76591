#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

ScreenPtr MakeCustomBattleMonthlyAchievement(DisplayObjectContainer& container);  // how everybody stands this month

}  // namespace game
