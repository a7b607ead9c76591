// What the player has bought outside the game, in the web store, or was given by the platform: the server hands it out
// when the home is entered.
#include "game/screens/purchase/inventories.h"

#include "game/screens/purchase/recovery.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/sdk/tembril_error.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/result_messages_controller.h"

namespace game {
namespace {

// Paid and free star pieces are added up, and a missing field counts as 0: 300 paid and 50 free
// make 350.
struct TembrilDistInventoryModel {
  int VCCountTotal;
  ResultMessageListModel ResultMessageList;

  TembrilDistInventoryModel(const JsonNode& node, const RewardReader& reader)
      : VCCountTotal(AppModel::ParseJSONValue(node, "vc_count_paid", 0) +
                     AppModel::ParseJSONValue(node, "vc_count_free", 0)),
        ResultMessageList(node, reader) {}
};

Task<bool> PlatformRewardsExist() {
  try {
    const TembrilPlatformPaymentRecoverModel recovered = co_await PurchaseHelper::RecoverPlatformPayment();
    // If the platform fails, this counts as no rewards, and Check still goes on to the web
    // purchases. Other exceptions pass through to CheckIfDue.
    co_return recovered.RewardsExists;
  } catch (const TembrilException&) {  // they wait
  }
  co_return false;
}

Task<> Distribute() {
  Task<TembrilDistInventoryModel> asking = SendPaying(APIRequest("/tembril/distinventory"), [](const JsonNode& data) {
    return TembrilDistInventoryModel(data, CurrentRewardReader());
  });
  TembrilDistInventoryModel distributed = co_await asking;
  // The new total is passed on before the messages are awaited, so it does not depend on when the
  // player is through with them.
  UserManager::Instance().ChangeVC(distributed.VCCountTotal);
  co_await ResultMessagesController::Present(std::move(distributed.ResultMessageList));
}

Task<> Check() {
  // Both questions are asked, one after the other, even if the first already says yes. A single
  // distribution then serves both.
  const bool hasRewards = co_await PlatformRewardsExist();
  const bool hasPurchases = co_await PurchaseHelper::WebInventoriesExists();
  if (!hasRewards && !hasPurchases) co_return;
  co_await Distribute();
}

Task<> CheckIfDue(std::function<void()> done) {
  if (PurchaseHelper::IsInventoryCheckDue() && TutorialFlagList::GUIDE_FIRSTPLAY.IsAllCompleted()) {
    // Held until the end of this block, so it is released before done runs.
    const InputLock lock;
    // Noted before anything is awaited, and so also for a check that fails later.
    PurchaseHelper::NoteInventoryCheck();
    // A handler cannot contain co_await. The message is therefore started in the handler, kept
    // here and awaited after it.
    Task<> telling;
    try {
      co_await Check();
    } catch (const Cancelled&) {
      // A cancelled check leaves at once: nothing is told, and done is not called.
      throw;
    } catch (const std::exception&) {
      telling = TellPurchaseFailure(std::current_exception());
    }
    if (telling) {
      co_await telling;
      co_await SettlePossessions();  // they may have been handed out all the same
    }
  }
  // Also reached when no check was due, or when one failed and the player has been told, so that
  // whatever waits for this flow can go on.
  done();
}

}  // namespace

void RegisterStoreInventories() {
  Flows::Register<StoreInventoriesFlow>([](const StoreInventoriesFlow& flow) { Forget(CheckIfDue(flow.done)); });
}

}  // namespace game
