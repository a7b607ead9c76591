/*
 * Turns failures into alerts and clears up doubts about possessions after them. ShowFailureOf
 * awaits the work and hands what it throws to ShowFailure, which picks the alert by the type of
 * the exception. Closing that alert starts SettleThen, which settles possessions first and calls
 * the caller's function last.
 */
#include "game/ui/frame/notices.h"

#include <utility>

#include "game/base/crash_report.h"
#include "game/definitions/app/feature_status.h"
#include "game/models/decks/deck_store.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alerts_factory.h"

namespace game {

Task<> Tell(std::optional<std::string> title, const std::string& message) {
  ApplicationLock::EndLock();
  co_await Alert::Create(title, message).WaitUntilSelected();
}

Task<> TellAPIError(const APIError& error, std::string buttonLabel) {
  ApplicationLock::EndLock();
  // Turns the alert's callback into something that can be awaited.
  const CompletionSource<bool> closed;
  AlertsFactory::CreateAPIError(
      error, [closed](auto&&...) { closed.SetResult(true); }, buttonLabel);
  co_await closed.GetTask();
}

Task<> SettlePossessions() {
  if (!UserManager::Instance().ArePossessionsInDoubt()) co_return;
  const InputLock lock;
  // Carries the error out of the handler, because co_await is not allowed inside a catch block.
  std::optional<APIError> error;
  try {
    co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
  } catch (const APIErrorException& refusal) {
    error = refusal.APIError;
  }
  if (!error) co_return;
  co_await TellAPIError(*error);
}

namespace {

Task<> SettleThen(std::function<void()> next) {
  co_await SettlePossessions();
  if (next) next();
}

}  // namespace

void ShowFailure(const std::exception_ptr& failure, std::function<void()> closed) {
  ApplicationLock::EndLock();
  // Takes whatever arguments an alert passes, so one function suits each kind below.
  const auto then = [closed = std::move(closed)](auto&&...) { Forget(SettleThen(closed)); };
  // The order of the handlers matters: std::exception comes last, or it would catch a
  // DownloadException too.
  try {
    std::rethrow_exception(failure);
  } catch (const APIErrorException& refusal) {
    AlertsFactory::CreateAPIError(refusal.APIError, then);
  } catch (const MaintenanceException& maintenance) {
    Alert::Create(maintenance.Title, maintenance.what(), then);
  } catch (const DownloadException& failed) {
    CrashReportHelper::Log(failed.what());
    Alert::Create("ダウンロードエラー", "通信エラーが発生しました。\nネットワーク環境を確認してお試しください。", then);
  } catch (const std::exception& fault) {
    CrashReportHelper::LogException(fault);
    Alert::Create("エラー", "想定外のエラーが発生しました。", then);
  }
}

Task<> ShowFailureOf(Task<> work, std::function<void()> closed) {
  try {
    co_await work;
  } catch (const Cancelled&) {
    // A cancelled task is no failure to tell of. This handler must stay before the general one.
    throw;
  } catch (...) {
    ShowFailure(std::current_exception(), std::move(closed));
  }
}

}  // namespace game
