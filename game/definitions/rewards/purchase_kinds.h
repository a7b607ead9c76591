// What the paid currency buys, and the ages up to which its purchase has a monthly limit.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(VCItemId, UNKNOWN, RECOVERY, CONTINUEGAME, ADDCARDBOXSLOT);
NAMED_ENUM(PurchaseAgeZone, UNKNOWN = -1, RANGE_1 = 0, RANGE_2 = 16, RANGE_3 = 18, NOT_REGISTERED = 999);

}  // namespace game
