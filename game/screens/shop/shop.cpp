/*
 * Registers the shop tab's navigation controller, which starts the home music when built and
 * unloads character materials when destroyed, then calls the registration of each group of shops.
 */
#include "game/screens/shop/shop.h"

#include "game/screens/shop/exchange.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/tab_bar_controller.h"

namespace game {
namespace {

class ShopNavigationController : public TabNavigationController {
 public:
  explicit ShopNavigationController(MainTabBarController& tabs)
      : TabNavigationController(tabs, NavigationBarKind::SHOP, MakeShopTop) {
    AudioUtils::PlayBGM(HomeBGM::Current());
  }

  void Destroy() override {
    AssetBundleUtils::UnloadAllCharaMaterials();
    TabNavigationController::Destroy();
  }
};

}  // namespace

void RegisterShopScreens() {
  // Only a factory is stored here, so the music starts when the tab is made, not at registration.
  Screens::RegisterTab(TabContent::SHOP, [](auto& tabs) { return std::make_shared<ShopNavigationController>(tabs); });
  RegisterExchange();
  RegisterCardShops();
  RegisterItemShops();
  RegisterCardTrade();
  RegisterSkinGoods();
}

}  // namespace game
