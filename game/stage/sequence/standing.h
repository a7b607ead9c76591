// What stands on the stage between two actions: the icons beside the HUDs, the runes of auras in the hands, and the
// marks, counts and traps on the board.
//
// The turns show and hide it at moments of their own, step by step. But the battle alone says what has to stand at the
// end of an action, however it has come about: so a resumed battle looks as if it had never stopped.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/stage/hud/count_view.h"

namespace game {

struct StandingThings {
  struct Icon {
    std::string uqId;  // in its list
    bool isPlayers;
    SkillPtr skill;
  };
  struct Mark {
    std::string key, fxId;
    Location place;
    SkillPtr skill;
    bool isDue;  // false: it may stand, if an effect has left it there
  };

  std::vector<Icon> icons;
  std::map<std::string, SkillList> auras;  // by card
  std::vector<Mark> marks;
  std::map<int, CountView::Property> clocks;  // these three by cell
  std::map<int, int> ice;                     // turns
  std::set<int> traps;

  static StandingThings Of(const GameMaster& game);
};

// Where the stage shows something else, and what brings it into line, without a word.
struct StageFault {
  std::string what;
  Routine2Ptr mend;
};
std::vector<StageFault> FaultsOfStage(const GameMaster& game);
Routine2Ptr SettleStage(const GameMaster& game);  // mends them all

}  // namespace game
