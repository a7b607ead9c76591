// What the home opens, as entries of the table of screens. Those with the home's record change its badges in place.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/rectangle.h"
#include "game/base/names.h"
#include "game/definitions/app/screens.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class MutableTopInfoModel;
enum class BattleCategory;

template <Content>
struct ScreenOfHome {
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

using StoreInventoriesFlow = HomeFlow<struct StoreInventories>;
using PushNotificationsFlow = HomeFlow<struct PushNotifications>;

// The home asks whether these exist, for it notes that they were shown.

struct EventMovieFlow {
  std::string url;
  std::function<void(bool wasPlayed)> done;
};

// Darkens all but one button for a new player, until he taps it.
template <class Button>
struct FocusFlow {
  Rectangle button;  // in the coordinates of the vector screens
  std::function<void()> done;
};
using GuideButtonFocusFlow = FocusFlow<struct GuideButton>;
using GachaTabFocusFlow = FocusFlow<struct GachaTab>;

// Reads the operator's new messages, shows them unless that is skipped, and follows the link that the player chooses.
struct OperatorMessagesFlow {
  DisplayObjectContainer& container;
  bool skipMessageDisplay;
  std::function<void()> done;
};

struct UnlockContentsFlow {
  std::vector<BattleCategory> categories;
  std::function<void()> done;
};

}  // namespace game
