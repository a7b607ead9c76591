// The screens of this folder, and what their lists have in common.
#pragma once

#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/friend_list_screen.h"

namespace game {

ScreenPtr MakeFriendList(DisplayObjectContainer& container);
ScreenPtr MakeFriendRequestList(DisplayObjectContainer& container);
ScreenPtr MakeFriendSearch(DisplayObjectContainer& container);

}  // namespace game
