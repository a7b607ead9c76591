/*
 * Registers the menu tab and the message history in the table of screens, and gives the tab a
 * controller that starts its music, shows the bar's right item only on screens about friends, and
 * unloads the character materials when it is destroyed.
 */
#include "game/screens/menu/menu.h"

#include <algorithm>

#include "game/definitions/app/screens/friends.h"
#include "game/definitions/app/screens/menu.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/tab_bar_controller.h"

namespace game {
namespace {

class MenuNavigationController : public TabNavigationController {
 public:
  explicit MenuNavigationController(MainTabBarController& tabs)
      : TabNavigationController(tabs, NavigationBarKind::MENU, MakeMenuTop),
        navigation_(tabs.NavigationEvents.Subscribe([this](const auto& event) { OnNavigationChanged(event); }, true)) {
    AudioUtils::PlayBGM("mus001");
  }

  // The subscription is dropped first, so that no navigation event reaches OnNavigationChanged,
  // which uses the bar, while the base class is torn down.
  void Destroy() override {
    navigation_ = nullptr;
    AssetBundleUtils::UnloadAllCharaMaterials();
    TabNavigationController::Destroy();
  }

 private:
  // The bar's one item is the number of friends.
  void OnNavigationChanged(const NavigationEventArgs& event) {
    static constexpr Content::Name aboutFriends[] = {Content::FRIEND_LIST, Content::FRIEND_REQUEST_LIST,
                                                     Content::FRIEND_SEARCH, Content::FRIEND_APPLY};
    // Any screen outside the list, MENU_TOP among them, hides the item.
    const bool isAboutFriends = std::ranges::find(aboutFriends, event.Content) != std::end(aboutFriends);
    NavigationBar()->SetHiddenRightItemContainer(!isAboutFriends);
  }

  Subscription navigation_;
};

}  // namespace

void RegisterMenuScreens() {
  Screens::RegisterTab(TabContent::MENU, [](auto& tabs) { return std::make_shared<MenuNavigationController>(tabs); });
  Screens::Register(Content::MESSAGE_HISTORY, MakeMessageHistory);
}

}  // namespace game
