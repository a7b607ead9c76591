// The kinds of online battles.
#pragma once

#include "engine/base/enum_names.h"

namespace game {

NAMED_ENUM(PvPType, UNKNOWN = 0, VS_FRIEND = 1, CLASS_MATCH = 2, QUICK = 3, COLOSSEUM = 4, CUP = 5, BW = 6, CB = 7,
           RB = 8);

}  // namespace game
