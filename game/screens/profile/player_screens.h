// The screens of this folder, as they make each other.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

void RegisterPlayerInfo();
void RegisterTagDetail();
void RegisterTagList();
void RegisterAchievements();
ScreenPtr MakeAchievementPlayers(DisplayObjectContainer& container, int achievementId);
ScreenPtr MakeTitleEditor(DisplayObjectContainer& container);

}  // namespace game
