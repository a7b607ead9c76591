// The menus from which a battle is chosen: the two tops, the quests, the decisive battles and the tower.
#pragma once

#include <memory>

#include "game/ui/frame/app_view_controller.h"

namespace game {

class BattleCategoryInfoModel;
class MutableTopInfoModel;
class TowerAreaModel;

// The list of a category's battles, as an entry of the table of screens.
struct BattleCategoryScreen {
  std::shared_ptr<BattleCategoryInfoModel> info;
};

// The ranking of a mission of all players.
struct AllMissionRankingScreen {
  int groupId;
};
ScreenPtr MakeAllMissionRanking(DisplayObjectContainer& container, const AllMissionRankingScreen& screen);

void RegisterVersusMenus();
void RegisterSelectionScreens();

ScreenPtr MakeQuestList(DisplayObjectContainer& container);
ScreenPtr MakeTowerTop(DisplayObjectContainer& container, std::shared_ptr<TowerAreaModel> tower);
void RegisterDecisiveScreens();

}  // namespace game
