// The kinds of things that a profile card is dressed with.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(ProfileCardSkinCategory, UNKNOWN = 0, BASE = 1, NAME = 2, PROFILE = 3, FRAME = 4);

// In the shop, where characters are sold too.
NAMED_ENUM(ProfileCardItemCategory, UNKNOWN = 0, BASE = 1, FRAME = 2, CHARA = 3, NAME = 4, PROFILE = 5);

}  // namespace game
