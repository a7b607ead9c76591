// What the home opens, as entries of the table of screens. Those with the home's record change its badges in place.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/base/names.h"
#include "game/definitions/app/screens.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class MutableTopInfoModel;
enum class BattleCategory;

template <Content WHICH>
struct ScreenOfHome {
  static constexpr Content CONTENT = WHICH;
  std::shared_ptr<MutableTopInfoModel> topInfo;
};

using VsCpuTopScreen = ScreenOfHome<Content::VS_CPU_TOP>;
using VsPlayerTopScreen = ScreenOfHome<Content::VS_PLAYER_TOP>;
using GiftBoxScreen = ScreenOfHome<Content::GIFTBOX>;
using MissionScreen = ScreenOfHome<Content::MISSION>;  // its first tab is the options' MissionTabName
using PanelMissionScreen = ScreenOfHome<Content::PANEL_MISSION>;
using GuideScreen = ScreenOfHome<Content::GUIDE>;
using ProfileTopScreen = ScreenOfHome<Content::PROFILE_TOP>;

// What later features put between the checks of the home. Each begins under the lock and calls `done` once.
template <class Step>
struct HomeFlow {
  std::function<void()> done;
};

using RegisterUsernameFlow = HomeFlow<struct RegisterUsername>;
using RemindChangeDeviceFlow = HomeFlow<struct RemindChangeDevice>;
using StoreInventoriesFlow = HomeFlow<struct StoreInventories>;
using PushNotificationsFlow = HomeFlow<struct PushNotifications>;
using EventMovieFlow = HomeFlow<struct EventMovie>;
using OfferWallsFlow = HomeFlow<struct OfferWalls>;
using FirstPlayFocusFlow = HomeFlow<struct FirstPlayFocus>;  // on the tab of the gacha, or the welcome and the guide

// Reads the operator's new messages, shows them unless that is skipped, and follows the link that the player chooses.
struct OperatorMessagesFlow {
  DisplayObjectContainer& container;
  bool skipMessageDisplay;
  std::function<void()> done;
};

// Shows what the record's ResultMessageList says, and follows the link that the player chooses.
struct ResultMessagesFlow {
  std::shared_ptr<MutableTopInfoModel> topInfo;
  std::function<void()> done;
};

struct UnlockContentsFlow {
  std::vector<BattleCategory> categories;
  std::function<void()> done;
};

}  // namespace game
