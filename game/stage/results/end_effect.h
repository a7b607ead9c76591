// What the stage shows at the moment a battle is decided: the loser's pieces break up under a banner.
#pragma once

#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/battles/sides.h"

namespace game {

class IBattleUI;

struct BattleResultView {
  // WIN, CLEAR or LOSE. Without one of the HUDs the pieces stay as they are.
  static BattleResultView Create(BattleResult result, Region winnerRegion, IBattleUI* winner, IBattleUI* loser);
  static void Destroy();  // lifts the shade, as Show does at its end

  Routine2Ptr Show;
};

}  // namespace game
