/*
 * Fills the app's table of screens and flows for the card box: the tab with its navigation
 * controller, one flow that ends in an alert, and the lists that the register functions of cards.h
 * add. RegisterCardScreens hands over makers, so a tab controller comes to exist when its maker is
 * called, and its constructor then starts the home music.
 */
#include "game/screens/cards/cards.h"

#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/frame/tab_bar_controller.h"

namespace game {
namespace {

class CardBoxNavigationController : public TabNavigationController {
 public:
  explicit CardBoxNavigationController(MainTabBarController& tabs)
      : TabNavigationController(tabs, NavigationBarKind::CARD_BOX, MakeCardBoxTop) {
    AudioUtils::PlayBGM(HomeBGM::Current());
  }

  void Destroy() override {
    // The materials go before the base tears the tab down.
    AssetBundleUtils::UnloadAllCharaMaterials();
    TabNavigationController::Destroy();
  }
};

}  // namespace

void RegisterCardScreens() {
  Screens::RegisterTab(TabContent::CARD_BOX,
                       [](auto& tabs) { return std::make_shared<CardBoxNavigationController>(tabs); });
  Flows::Register<MaxBoxSlotFlow>([](const auto& flow) { MaxBoxSlotAlertController::Confirm(flow.done); });
  RegisterOwnedCardScreens();
  RegisterHelperCardScreens();
  RegisterCatalogueScreens();
  RegisterSaleScreens();
  RegisterBankScreens();
  RegisterBankSaleScreens();
}

}  // namespace game
