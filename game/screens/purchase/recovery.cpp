#include "game/screens/purchase/recovery.h"

#include "engine/base/files.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/auth_service.h"
#include "game/services/data/user_manager.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/sdk/tembril_error.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/purchase_alerts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"

namespace game {
namespace {

Task<bool> RetrieveSession() {
  const auto service = std::make_shared<AuthService>();
  const CompletionSource<std::optional<APIError>> ended;
  service->RetrieveSession(
      false, [ended] { ended.SetResult(std::nullopt); }, [ended](const APIError& error) { ended.SetResult(error); });
  Task<std::optional<APIError>> retrieving = ended.GetTask();
  const std::optional<APIError> error = co_await retrieving;
  if (!error) co_return true;
  Task<> telling = TellAPIError(*error);
  co_await telling;
  co_return false;
}

// Rewards that the platform hands out itself.
Task<bool> RecoverPlatformPayment() {
  ApplicationLock::Lock();
  Task<> telling;
  try {
    Task<TembrilPlatformPaymentRecoverModel> recovering = PurchaseHelper::RecoverPlatformPayment();
    const TembrilPlatformPaymentRecoverModel recovered = co_await recovering;
    ApplicationLock::Unlock();
    co_return recovered.IsRecover();
  } catch (const TembrilException&) {
    telling = TellPurchaseFailure(std::current_exception());
  }
  co_await telling;
  co_return false;
}

Task<> CheckPurchases(PurchaseRecoveryFlow flow) {
  const bool isKnown = UserManager::Instance().Session.HaveValidUUID();
  bool isRecovered = false;
  if (isKnown && flow.isAskedFor) {
    ApplicationLock::Lock();
    Task<bool> retrieving = RetrieveSession();
    if (const bool isLoggedIn = co_await retrieving; !isLoggedIn) co_return flow.done();
  }
  if (isKnown) {
    Task<bool> sending = SendPendingPurchases(flow.isAskedFor);
    isRecovered = co_await sending;
    Task<bool> recovering = RecoverPurchases(!flow.isAskedFor);
    const bool hasMore = co_await recovering;
    isRecovered |= hasMore;
  }
  if (isKnown && flow.isAskedFor) {
    Task<bool> recovering = RecoverPlatformPayment();
    const bool hasRewards = co_await recovering;
    if (hasRewards && !isRecovered) {
      Task<> telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
      co_await telling;
    }
    isRecovered |= hasRewards;
  }
  if (flow.isAskedFor && !isRecovered) {
    Task<> telling = AlertsFactory::CreatePurchaseRecoveryCheckCompleted().WaitUntilSelected();
    co_await telling;
  }
  flow.done();
}

}  // namespace

Task<> TellPurchaseFailure(std::exception_ptr failure) {
  ApplicationLock::Unlock();
  try {
    std::rethrow_exception(failure);
  } catch (const TembrilException& error) {
    return AlertsFactory::CreateTembrilError(error.TembrilError.value_or(TembrilError()), nullptr).WaitUntilSelected();
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
    return AlertsFactory::CreateShortStorage(nullptr).WaitUntilSelected();
  } catch (const APIErrorException& error) {
    // The standard alert would end the program for some of these, and so at every start.
    const APIError& refusal = error.APIError;
    return APIStatusHelper::IsPurchaseReceiptInvalid(refusal.Status) ? Tell(std::nullopt, refusal.Message)
                                                                     : TellAPIError(refusal);
  } catch (const std::exception&) {
    const CompletionSource<> closed;
    ShowFailure(failure, [closed] { closed.SetResult(); });
    return closed.GetTask();
  }
}

Task<bool> SendPendingPurchases(bool withRefused) {
  bool isRecovered = false;
  for (auto pending = PurchaseHelper::Pendings(withRefused); !pending.empty();
       pending = PurchaseHelper::Pendings(false)) {
    const std::size_t before = PurchaseHelper::Pendings(true).size();
    ApplicationLock::Unlock();
    Task<> announcing = AlertsFactory::CreateUncompletePurchaseSync().WaitUntilSelected();
    co_await announcing;
    ApplicationLock::Lock();
    Task<> telling;
    try {
      Task<> syncing = PurchaseHelper::SyncPendings(pending);
      co_await syncing;
      telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
    } catch (const APIErrorException&) {
      telling = TellPurchaseFailure(std::current_exception());
    }
    ApplicationLock::Unlock();
    isRecovered |= PurchaseHelper::Pendings(true).size() < before;
    co_await telling;
  }
  co_return isRecovered;
}

Task<bool> RecoverPurchases(bool asksStatusFirst) {
  ApplicationLock::Lock();
  if (asksStatusFirst) {
    Task<bool> asking = PurchaseHelper::CheckPurchassingStatus();
    const bool isInterrupted = co_await asking;
    ApplicationLock::Unlock();
    if (!isInterrupted) co_return false;
    Task<> announcing = AlertsFactory::CreateRecoveryPurchaseConfirm().WaitUntilSelected();
    co_await announcing;
    ApplicationLock::Lock();
  }
  bool isRecovered = false, isCharged = false;
  std::exception_ptr failure;
  try {
    Task<bool> recovering = PurchaseHelper::Recovery();
    isRecovered = co_await recovering;
  } catch (const Cancelled&) {
    throw;
  } catch (const APIErrorException&) {
    isCharged = true;  // and not credited
    failure = std::current_exception();
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  ApplicationLock::Unlock();
  Task<> telling;
  if (failure) telling = TellPurchaseFailure(failure);
  if (isRecovered) telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
  if (telling) co_await telling;
  if (isCharged) {
    Task<bool> sending = SendPendingPurchases(false);
    isRecovered = co_await sending;
  }
  co_return isRecovered;
}

void RegisterPurchaseRecovery() {
  Flows::Register<PurchaseRecoveryFlow>([](const PurchaseRecoveryFlow& flow) { Forget(CheckPurchases(flow)); });
}

}  // namespace game
