// What star pieces buy at once. The player is asked, buys star pieces if he has too few, and is told what he got.
#include "game/screens/purchase/paid_items.h"

#include "game/definitions/app/screens/web.h"
#include "game/models/shop/vc_items.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

const LoginUserModel& User() {
  return UserManager::Instance().User();
}

// Why the stamina is wanted changes the words.
Alert& AskToUse(const ImmutableVCItemModel& item, StaminaRecoveryReason reason, const std::function<void()>& showLaw,
                const CanvasAlert::Callback& answered) {
  using namespace AlertsFactory;
  // An item that is neither the recovery nor the continuation is treated as more room in the card
  // box. The three flows registered below pass no other kinds.
  constexpr int SLOTS = ImmutableVCItemModel::ADD_MAX_BOX_SLOT;
  if (item.ItemId == VCItemId::RECOVERY)
    return CreateRecoveryStaminaConfirm(item.Price, reason == StaminaRecoveryReason::BATTLE, showLaw, answered);
  if (item.ItemId == VCItemId::CONTINUEGAME) return CreateContinueGameConfirm(item.Price, User().VC, showLaw, answered);
  return CreateAddCardBoxConfirm(item.Price, SLOTS, User().CurrentNormalCard, User().CurrentReinforceCard,
                                 User().MaxBoxSlot, showLaw, answered);
}

Alert& TellResult(VCItemId item) {
  using namespace AlertsFactory;
  if (item == VCItemId::RECOVERY) return CreateRecoveryStamina();
  // The number of slots is read when the alert is made. Use settles the possessions before that.
  return item == VCItemId::CONTINUEGAME ? CreateContinueGame() : CreateAddCardBox(User().MaxBoxSlot);
}

// The page of the law can be read in between.
Task<bool> Confirm(ImmutableVCItemModel item, StaminaRecoveryReason reason) {
  enum class Answer { YES, NO, LAW };
  // Each turn has its own source, since one can be completed only once. Reading the law is no
  // answer, so the same question comes up again afterwards.
  for (;;) {
    const CompletionSource<Answer> answered;
    AskToUse(
        item, reason, [answered] { answered.SetResult(Answer::LAW); },
        [answered](const CanvasAlert& alert, int) {
          answered.SetResult(alert.IsSelectPositive() ? Answer::YES : Answer::NO);
        });
    const Answer answer = co_await answered.GetTask();
    if (answer != Answer::LAW) co_return answer == Answer::YES;
    co_await ReadWebPage(Content::WEBVIEW, StaticData::Instance().LawURL);
  }
}

// True when he has as many by now.
Task<bool> CanPay(const ImmutableVCItemModel& item) {
  // The balance is read anew at each turn, as one purchase may not be enough. With a price of 50
  // and a balance of 20 the alert names 30 missing; after buying 10 the next one names 20.
  while (User().VC < item.Price) {
    if (const int answer = co_await AlertsFactory::CreateShortStarPiece(item.Price - User().VC).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return false;
    const CompletionSource<bool> closed;
    PurchaseScreen purchase{.closeOnPurchased = true,
                            .closed = [closed](bool purchased, Content::Name) { closed.SetResult(purchased); }};
    PresentModalPurchaseController(std::move(purchase));
    // Closing the shop without a purchase ends the attempt, just like declining the alert.
    if (const bool isBought = co_await closed.GetTask(); !isBought) co_return false;
  }
  co_return true;
}

Task<> Pay(VCItemId item) {
  const CompletionSource<> paid;
  // Turns the callback into a task: an error is thrown as an exception where the task is awaited,
  // and no error means that it has been paid.
  UserManager::Instance().UseVCItem(item, [paid](const ImmutableVCResultModel*, const APIError* error) {
    error ? paid.SetError(std::make_exception_ptr(APIErrorException(*error))) : paid.SetResult();
  });
  return paid.GetTask();
}

Task<bool> Use(VCItemId itemId, StaminaRecoveryReason reason, std::function<void()> used) {
  const std::shared_ptr<ImmutableVCItemListModel> list =
      co_await UnderLock(VCItemListAPICache().RetrieveAsync<ImmutableVCItemListModel>());
  // The list is held by this coroutine until it ends, so the item found in it stays usable across
  // the questions below.
  const ImmutableVCItemModel* item = list->GetItemById(itemId);
  if (!item || !item->Available) {
    co_await AlertsFactory::CreateUnavailableItem().WaitUntilSelected();
    co_return false;
  }
  // Who has said yes, and never heard what became of it, may have paid.
  if (!IsUnanswered(Endpoints::VCItemAPI(itemId))) {
    if (const bool isWanted = co_await Confirm(*item, reason); !isWanted) co_return false;
    if (const bool isAllowed = co_await CanPay(*item); !isAllowed) co_return false;
  }

  // If this throws, nothing below runs: neither used nor the message of success. The exception
  // goes on to UseItem.
  co_await UnderLock(Pay(itemId));
  // Called as soon as the payment is through, before the player has closed the message. Only the
  // continuation of a game passes a function here.
  if (used) used();
  co_await SettlePossessions();  // it may be the answer to an earlier attempt
  co_await TellResult(itemId).WaitUntilSelected();
  co_return true;
}

// Runs one purchase and reports its end through done: true when the item was used, false when the
// player declined, the item was unavailable or something failed.
Task<> UseItem(VCItemId itemId, StaminaRecoveryReason reason, std::function<void()> used,
               std::function<void(bool)> done) {
  std::exception_ptr failure;
  try {
    const bool isUsed = co_await Use(itemId, reason, std::move(used));
    co_return done(isUsed);
  } catch (const Cancelled&) {
    // Cancellation is passed on without a message and without a call of done.
    throw;
  } catch (...) {
    failure = std::current_exception();
  }
  // Here done is handed over along with the failure instead of being called at once.
  ShowFailure(failure, [done] { done(false); });
}

}  // namespace

void RegisterPaidItems() {
  Flows::Register<StaminaRecoveryFlow>([](const StaminaRecoveryFlow& flow) {
    // Only when there is room for more stamina does the purchase start. Otherwise the flow ends
    // right here with false, without waiting for the alert to be closed.
    if (!User().IsMaxStamina()) return Forget(UseItem(VCItemId::RECOVERY, flow.reason, nullptr, flow.done));
    AlertsFactory::CreateAlreadyMaxStamina();
    flow.done(false);
  });
  Flows::Register<AddMaxBoxSlotFlow>([](const AddMaxBoxSlotFlow& flow) {
    // The reason is read only by the question about recovery, so the other two flows pass UNKNOWN.
    Forget(UseItem(VCItemId::ADDCARDBOXSLOT, StaminaRecoveryReason::UNKNOWN, nullptr, flow.done));
  });
  Flows::Register<ContinueGameFlow>([](const ContinueGameFlow& flow) {
    Forget(UseItem(VCItemId::CONTINUEGAME, StaminaRecoveryReason::UNKNOWN, flow.used, flow.done));
  });
}

}  // namespace game
