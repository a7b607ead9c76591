// Where the player chooses the character, or the group of characters, that a gacha favours.
#pragma once

#include <memory>
#include <string>

#include "game/models/gacha/pick_up.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

// The choice is written into the list. The characters of a group can only be looked at.
ScreenPtr MakePSCharaList(DisplayObjectContainer& container, std::string gachaId,
                          std::shared_ptr<PSCharaListModel> list);
ScreenPtr MakePSGroupList(DisplayObjectContainer& container, std::string gachaId,
                          std::shared_ptr<PSGroupListModel> list);

}  // namespace game
