// The screens below the versus menu that only it opens.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class BattleCategoryInfoModel;
class VsPlayerModel;

ScreenPtr MakeVsPlayerBattleCategory(DisplayObjectContainer& container, std::shared_ptr<BattleCategoryInfoModel> info);
ScreenPtr MakePracticeBattleTop(DisplayObjectContainer& container, std::shared_ptr<const VsPlayerModel> vsPlayer);

}  // namespace game
