// The screens of the online modes that the versus menu opens, as entries of the table of screens. The class match, the
// royal battle and the viewing take no arguments: they are listed under their Content.
#pragma once

#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/modes/skarvel.h"

namespace game {

struct ColosseumScreen {
  std::shared_ptr<ColosseumAreaModel> area;
};

// Of the cup's current term; its maker gives null for a term that has none.
struct CupTermScreen {
  std::shared_ptr<CupInfoModel> info;
};

struct CustomBattleTopScreen {
  std::vector<BannerModel> banners;
};

struct SkarvelTermScreen {
  SkarvelSeasonContext context;
  ResultMessageListModel result;
};

}  // namespace game
