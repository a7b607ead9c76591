/*
 * Settles charges that were not credited, either as a flow or in single steps called by the
 * purchase screen. The flow sends what the device has kept, then asks the platform for open
 * purchases and, if the player asked for the check, for rewards; it reports its end through done.
 * Failures are turned into alerts by TellPurchaseFailure. Alerts are picked inside a handler but
 * awaited after it, as C++ allows no co_await there.
 */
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

// Turns the two callbacks of the service into one awaited result, where no error means success.
// The copies of ended share one result, and service is held until it has come.
Task<bool> RetrieveSession() {
  const auto service = std::make_shared<AuthService>();
  const CompletionSource<std::optional<APIError>> ended;
  service->RetrieveSession(
      false, [ended] { ended.SetResult(std::nullopt); }, [ended](const APIError& error) { ended.SetResult(error); });
  const std::optional<APIError> error = co_await ended.GetTask();
  if (!error) co_return true;
  co_await TellAPIError(*error);
  co_return false;
}

// Rewards that the platform hands out itself.
Task<bool> RecoverPlatformPayment() {
  const InputLock lock;
  Task<> telling;
  try {
    const TembrilPlatformPaymentRecoverModel recovered = co_await PurchaseHelper::RecoverPlatformPayment();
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
    if (const bool isLoggedIn = co_await UnderLock(RetrieveSession()); !isLoggedIn) co_return;
  }
  if (isKnown) {
    // True means that the player was told something, even that sending failed; it then keeps back
    // the closing alert below.
    isRecovered = co_await SendPendingPurchases();
    // Awaited on its own line: joined by || to the first result, it would be skipped whenever
    // something had been pending.
    const bool hasMore = co_await RecoverPurchases(!flow.isAskedFor);
    isRecovered |= hasMore;
  }
  if (isKnown && flow.isAskedFor) {
    const bool hasRewards = co_await RecoverPlatformPayment();
    if (hasRewards && !isRecovered) {
      co_await AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
    }
    isRecovered |= hasRewards;
  }
  if (!flow.isAskedFor || isRecovered) co_return;
  co_await AlertsFactory::CreatePurchaseRecoveryCheckCompleted().WaitUntilSelected();
}

// The home waits for this: whatever goes wrong, it ends.
Task<> FinishPurchases(PurchaseRecoveryFlow flow) {
  std::exception_ptr failure;
  try {
    co_await CheckPurchases(flow);
  } catch (...) {
    failure = std::current_exception();
  }
  if (failure) {
    co_await TellPurchaseFailure(failure);
  }
  flow.done();
}

}  // namespace

// Throws the failure again to sort it by type. Handlers are tried in order, so the one for
// std::exception must stay last. The lock goes first, for the alert has to be answered.
Task<> TellPurchaseFailure(std::exception_ptr failure) {
  ApplicationLock::EndLock();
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
  // Without pending purchases it returns before the input lock and the alert, so an ordinary start
  // shows nothing.
  const std::vector<PurchaseSyncRequest> pending = PurchaseHelper::Pendings();
  if (pending.empty()) co_return false;
  const InputLock lock;
  co_await AlertsFactory::CreateUncompletePurchaseSync().WaitUntilSelected();
  Task<> telling;
  try {
    co_await PurchaseHelper::SyncPendings(pending);
    telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
  } catch (const APIErrorException&) {
    telling = TellPurchaseFailure(std::current_exception());
  }
  co_await telling;
  co_return true;
}

Task<bool> RecoverPurchases(bool asksStatusFirst) {
  const InputLock lock;
  if (asksStatusFirst) {
    const bool isInterrupted = co_await PurchaseHelper::CheckPurchassingStatus();
    if (!isInterrupted) co_return false;
    co_await AlertsFactory::CreateRecoveryPurchaseConfirm().WaitUntilSelected();
  }
  bool isRecovered = false;
  Task<> telling;
  try {
    isRecovered = co_await PurchaseHelper::Recovery();
    if (isRecovered) telling = AlertsFactory::CreateRecoveryPurchaseSuccess().WaitUntilSelected();
  } catch (const Cancelled&) {
    // Must come before the general handler, so that a cancelled task ends without an alert.
    throw;
  } catch (const std::exception&) {
    telling = TellPurchaseFailure(std::current_exception());
  }
  // Empty when there was nothing to recover; the caller then decides whether to say so.
  if (telling) co_await telling;
  co_return isRecovered;
}

void RegisterPurchaseRecovery() {
  // Nobody awaits this task; its end is known through flow.done.
  Flows::Register<PurchaseRecoveryFlow>([](const PurchaseRecoveryFlow& flow) { Forget(FinishPurchases(flow)); });
}

}  // namespace game
