// The screens of the online modes that the versus menu opens, as entries of the table of screens. The class match, the
// royal battle and the viewing take no arguments: they are listed under their Content.
#pragma once

#include "game/definitions/app/screens.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/modes/skarvel.h"

namespace game {

struct ColosseumScreen {
  static constexpr Content CONTENT = Content::BATTLE_CATEGORY_COLOSSEUM;
  std::shared_ptr<ColosseumAreaModel> area;
};

// Of the cup's current term; its maker gives null for a term that has none.
struct CupTermScreen {
  static constexpr Content CONTENT = Content::PVP_CUP;
  std::shared_ptr<CupInfoModel> info;
};

struct CustomBattleTopScreen {
  static constexpr Content CONTENT = Content::CUSTOM_BATTLE_TOP;
  std::vector<BannerModel> banners;
};

struct SkarvelTermScreen {
  static constexpr Content CONTENT = Content::BATTLE_CATEGORY_SKARVEL;
  SkarvelSeasonContext context;
  ResultMessageListModel result;
};

}  // namespace game
