// What the profile top shows behind its tabs, and what opens out of it, as entries of the table of screens.
#pragma once

#include <memory>

#include "game/models/profile/profile_card_kinds.h"

namespace game {

class MutableTopInfoModel;

// A page of the profile top, which shows a tab for each that exists. Its views begin that far below the navigation bar.
template <int TAB>
struct ProfilePage {
  std::shared_ptr<MutableTopInfoModel> topInfo;
  float top;  // on the design sheet
};

using ProfileCardsPage = ProfilePage<0>;
using ProfileTagsPage = ProfilePage<1>;
using ProfileAchievementsPage = ProfilePage<2>;

struct SkinCoinShopScreen {
  double surplusLatestTime;  // when the player last got something that he can sell there; 0: never
};

// The goods of one category.
struct SkinGoodsScreen {
  ProfileCardItemCategory category;
};

}  // namespace game
