// The lists of missions.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(MissionType, DAILY, EVENT, TOTAL, ALL);

}  // namespace game
