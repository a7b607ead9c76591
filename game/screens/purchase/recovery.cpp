#include "game/screens/purchase/recovery.h"

#include "engine/base/files.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/auth_service.h"
#include "game/services/purchase/purchase_helper.h"
#include "game/services/sdk/tembril_error.h"
#include "game/services/server/device_identity.h"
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
  const bool isKnown = DeviceIdentity::Current().HaveValidUUID();
  bool isRecovered = false;
  if (isKnown && flow.isAskedFor) {
    ApplicationLock::Lock();
    Task<bool> retrieving = RetrieveSession();
    if (const bool isLoggedIn = co_await retrieving; !isLoggedIn) co_return;
  }
  if (isKnown) {
    Task<bool> sending = SendPendingPurchases();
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
  if (!flow.isAskedFor || isRecovered) co_return;
  Task<> telling = AlertsFactory::CreatePurchaseRecoveryCheckCompleted().WaitUntilSelected();
  co_await telling;
}

// The home waits for this: whatever goes wrong, it ends.
Task<> FinishPurchases(PurchaseRecoveryFlow flow) {
  std::exception_ptr failure;
  try {
    Task<> checking = CheckPurchases(flow);
    co_await checking;
  } catch (...) {
    failure = std::current_exception();
  }
  if (failure) {
    Task<> telling = TellPurchaseFailure(failure);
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
    return Tell(std::nullopt, error.APIError.Message);  // the standard alert can end the program, and so at every start
  } catch (const std::exception&) {
    const CompletionSource<> closed;
    ShowFailure(failure, [closed] { closed.SetResult(); });
    return closed.GetTask();
  }
}

Task<bool> SendPendingPurchases() {
  const std::vector<PurchaseSyncRequest> pending = PurchaseHelper::Pendings();
  if (pending.empty()) co_return false;
  ApplicationLock::Unlock();
  Task<> announcing = AlertsFactory::CreateUncompletePurchaseSync().WaitUntilSelected();
  co_await announcing;
  ApplicationLock::Lock();
  Task<> telling;
  try {
    Task<> syncing = PurchaseHelper::SyncPendings(pending);
    co_await syncing;
    ApplicationLock::Unlock();
    telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
  } catch (const APIErrorException&) {
    telling = TellPurchaseFailure(std::current_exception());
  }
  co_await telling;
  co_return true;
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
  bool isRecovered = false;
  Task<> telling;
  try {
    Task<bool> recovering = PurchaseHelper::Recovery();
    isRecovered = co_await recovering;
    ApplicationLock::Unlock();
    if (isRecovered) telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    telling = TellPurchaseFailure(std::current_exception());
  }
  if (telling) co_await telling;
  co_return isRecovered;
}

void RegisterPurchaseRecovery() {
  Flows::Register<PurchaseRecoveryFlow>([](const PurchaseRecoveryFlow& flow) { Forget(FinishPurchases(flow)); });
}

}  // namespace game
