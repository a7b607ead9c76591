/*
 * Enters the purchase modal in the screen table and lets recovery, paid items and store
 * inventories register themselves, all in one call.
 */
#include "game/screens/purchase/purchase.h"

#include "game/screens/purchase/inventories.h"
#include "game/screens/purchase/paid_items.h"
#include "game/screens/purchase/purchase_screen.h"
#include "game/screens/purchase/recovery.h"
#include "game/ui/frame/screen_table.h"

namespace game {

void RegisterPurchaseScreens() {
  Screens::Register<PurchaseScreen>(MakePurchaseModal);
  RegisterPurchaseRecovery();
  RegisterPaidItems();
  RegisterStoreInventories();
}

}  // namespace game
