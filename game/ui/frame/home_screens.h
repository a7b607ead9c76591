// What the home opens, as entries of the table of screens. Those with the home's record change its badges in place.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/rectangle.h"
#include "game/base/names.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class MutableTopInfoModel;
enum class BattleCategory;

struct ScreenOfHome {
  std::shared_ptr<MutableTopInfoModel> topInfo;
};
struct VsCpuTopScreen : ScreenOfHome {};
struct VsPlayerTopScreen : ScreenOfHome {};
struct GiftBoxScreen : ScreenOfHome {};
struct MissionScreen : ScreenOfHome {};  // its first tab is the options' MissionTabName
struct PanelMissionScreen : ScreenOfHome {};
struct GuideScreen : ScreenOfHome {};
struct ProfileTopScreen : ScreenOfHome {};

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
