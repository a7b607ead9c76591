// A piece that burns at the end of a turn, because fire walls heat its cell.
#pragma once

#include "game/base/sides.h"
#include "game/battle/board/cell.h"

namespace game {

constexpr int BurnDamage(HeatRate heat) {
  constexpr int damages[] = {0, 200, 400, 1000};
  return damages[static_cast<int>(heat)];
}

struct BurningCell {
  game::Location Location;
  int Damage = 0;                           // before enhancements
  SkillTarget Dest = SkillTarget::UNKNOWN;  // whose HP bar shows it: SELF is the local player's
};

}  // namespace game
