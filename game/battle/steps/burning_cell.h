// A piece that burns at the end of a turn, because fire walls heat its cell.
#pragma once

#include "game/base/names.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct BurningCell {
  game::Location Location;
  int Damage = 0;                           // before enhancements
  SkillTarget Dest = SkillTarget::UNKNOWN;  // whose HP bar shows it: SELF is the local player's
};

}  // namespace game
