// The screens of this folder.
#pragma once

#include "engine/run/task.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

ScreenPtr MakeQRCode(DisplayObjectContainer& container);
ScreenPtr MakeUserDelete(DisplayObjectContainer& container, const UserDeleteScreen& screen);

Task<> InputUserComment();  // asks for a new one; it ends when the player has read what has become of it

}  // namespace game
