/*
 * Carries a purchase through three steps: the platform charges, TakeCharges turns its kept answer
 * into requests stored on the device, and SyncProduct tells the server and deletes the request
 * once it is credited. Buy and Recover run these steps inside GoOn, so they finish even when the
 * caller drops its task. The shared PurchaseState makes IsRunning true during the platform and the
 * server step, and Purchase and Recovery then do nothing. Plain queries to the platform go through
 * Ask or AskForText, which give up after PATIENCE_SECONDS.
 */
#include "game/services/purchase/purchase_helper.h"

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/purchase/pending_purchases.h"
#include "game/services/sdk/kept_answers.h"
#include "game/services/sdk/tembril_calls.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/services/server/endpoints.h"

namespace game::PurchaseHelper {
namespace {

constexpr int IN_APP_CURRENCY = 2, PRODUCTS_PER_PAGE = 20;
constexpr std::size_t STATES_PER_CALL = 30;
constexpr float PATIENCE_SECONDS = 30;
constexpr const char *PLAYER = "user_id", *PRODUCT = "product";  // of the note beside a charge's answer

constexpr double INVENTORY_CHECK_INTERVAL = 600'000;

struct PurchaseState {
  bool isCharging = false;
  double latestCheckTime = 0;
  std::weak_ptr<AppAPI> telling;  // gone also when an event has ended the request in silence
};
PurchaseState& State() {
  return LoopState<PurchaseState>();
}

// Marks the platform step while it is in scope, also when an exception leaves it. The destructor
// clears the flag without counting, so two must not overlap; Purchase and Recovery ask IsRunning
// first for that reason.
struct Charging {
  Charging() { State().isCharging = true; }
  Charging(const Charging&) = delete;
  ~Charging() { State().isCharging = false; }
};

// What the player has not started himself may go without an answer.
Task<> AwaitAnswer(std::shared_ptr<TaskState> asking) {
  Task<> patience = Delay(PATIENCE_SECONDS);
  std::vector<std::shared_ptr<TaskState>> both{asking, patience.Operation()};
  co_await WhenAny(both);
  // WhenAny returns when the first of the two ends, so a request still open here has run out of
  // time. The caller must await its own task for the value or the error.
  if (!asking->IsDone()) throw TembrilException(TembrilError(TembrilError::NETWORK_FAILURE, ""));
}

Task<std::string> AskForText(TembrilCall call) {
  Task<std::string> asking = call.SendAsync();
  co_await AwaitAnswer(asking.Operation());
  std::string answer = co_await asking;
  co_return answer;
}
Task<JsonNode> Ask(TembrilCall call) {
  const std::string answer = co_await AskForText(std::move(call));
  co_return JsonNode::Parse(answer);
}

template <class T>
Task<> Finish(Task<T> work, CompletionSource<T> source) {
  try {
    T result = co_await work;
    source.SetResult(std::move(result));
  } catch (...) {
    source.SetError(std::current_exception());
  }
}

// The work, but going on when nobody waits for it any more.
template <class T>
Task<T> GoOn(Task<T> work) {
  // The detached Finish owns the work, so dropping the returned task leaves it running. Both share
  // the source's state, which is how the outcome still reaches a caller who waits.
  CompletionSource<T> source;
  Forget(Finish(std::move(work), source));
  return source.GetTask();
}

// --- What this device keeps

void Keep(std::uint64_t userId, const std::function<void(PurchaseSyncPendingRepository&)>& change) {
  // Reads the stored state anew for each change, so that an earlier one is not overwritten. A
  // failed write is thrown to the caller; TryToKeep logs it instead.
  PurchaseSyncPendingRepository repository(userId);
  change(repository);
}

// A full disk: what has been charged still lies where the platform's answer does.
void TryToKeep(std::uint64_t userId, const std::function<void(PurchaseSyncPendingRepository&)>& change) {
  try {
    Keep(userId, change);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
}

// A note without a product marks a recovery, and TakeCharges tells the two kinds apart by that.
// The amount is 0 until the platform's answer gives it.
JsonNode NoteFor(std::uint64_t userId, const ImmutablePurchaseProductModel* product) {
  JsonNode note = JsonNode::Object({{PLAYER, userId}});
  if (product)
    note.Set(PRODUCT, PurchaseSyncRequest(product->UniqueKey, product->Id, product->Name, product->Price, 0).ToJSON());
  return note;
}

// Takes over what the platform has answered, now or in an earlier run. Gives what this player has been charged; what is
// another's waits for him on the device.
std::vector<PurchaseSyncRequest> TakeCharges() {
  std::vector<PurchaseSyncRequest> charged;
  TakeKeptAnswers([&charged](const JsonNode& note, const JsonNode& answer) {
    const auto userId = AppModel::ParseJSONValue(note, PLAYER, std::uint64_t{0});
    const bool isOwn = userId == UserManager::Instance().Session.UserId;
    // A recovery can bring several requests at once. Add puts them before those that wait, and
    // none becomes the one being told.
    if (!note.Has(PRODUCT)) {
      const ImmutableTembrilRecoveryModel recovery(answer);
      if (isOwn) charged.insert(charged.end(), recovery.SyncRequests().begin(), recovery.SyncRequests().end());
      return Keep(userId, [&](auto& repository) { repository.Add(recovery.SyncRequests()); });
    }
    PurchaseSyncRequest request(note[PRODUCT]);
    const ImmutableTembrilPurchasedModel purchased(0, answer);
    if (const ImmutableTembrilBalanceModel* balance = purchased.LastBalance()) {
      request.ProductName = balance->Name;
      request.VCCount = balance->Paid;
    }
    if (isOwn) charged.push_back(request);
    // Keep and not TryToKeep: a charge that could not be stored must not pass as taken over, so
    // the error goes up to TakeKeptAnswers.
    Keep(userId, [&](auto& repository) { repository.SaveCharge(request); });
  });
  return charged;
}

// --- The server

Task<JsonNode> Tell(const PurchaseSyncRequest& request) {
  // Turns the two callbacks into one task. The weak pointer in State keeps nothing alive; it lets
  // IsRunning see whether the request still exists.
  CompletionSource<JsonNode> source;
  State().telling = Endpoints::PurchaseSyncAPI(request.ProductUniqueKey, request.ProductId.value_or(""),
                                               request.ProductName, request.ProductPrice, request.VCCount)
                        .Send([source](const JsonNode& data) { source.SetResult(data); },
                              APIRequest::FailureOf(source.GetTask().Operation()));
  return source.GetTask();
}

// An answer that cannot be read is none: when it is asked for again, the server says that it has credited this.
ImmutablePurchaseSyncModel ReadCredit(const JsonNode& data) {
  try {
    return {data, CurrentRewardReader()};
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    throw APIErrorException(APIError(WebExceptionStatus::ReceiveFailure));
  }
}

void Apply(const ImmutablePurchaseSyncModel& credit) {
  // By now the server has credited the purchase and its stored request is deleted, so an error
  // here must not make it look failed.
  try {
    UserManager::Instance().SyncPurchaseResult(credit);
  } catch (const std::exception& error) {  // of a screen that has heard of it
    CrashReportHelper::LogException(error);
  }
}

// The server has credited something, and its answer does not say what.
Task<> RefreshPlayer() {
  CompletionSource<> source;
  UserManager::Instance().DoubtPossessions();
  UserManager::Instance().RetrieveUserData([source](const std::optional<APIError>&) { source.SetResult(); });
  return source.GetTask();
}

// Stores the request before the server hears of it and deletes it after the answer has been read,
// so an interruption in between leaves it for a later attempt. The user id is taken once at the
// start, because another player may be logged in when the answer comes.
Task<ImmutablePurchaseSyncModel> SyncProduct(PurchaseSyncRequest request) {
  const std::uint64_t userId = UserManager::Instance().Session.UserId;
  TryToKeep(userId, [&](auto& repository) { repository.SaveUncompletion(request); });
  // Carried out of the handler because co_await is not allowed inside a catch block.
  std::optional<APIErrorException> refusal;
  try {
    const JsonNode data = co_await Tell(request);
    const ImmutablePurchaseSyncModel credit = ReadCredit(data);
    TryToKeep(userId, [](auto& repository) { repository.DeleteUncompletion(); });
    UserDataInitializeCache::ClearAll(userId);  // for a login to come
    Apply(credit);
    co_return credit;
  } catch (const APIErrorException& error) {
    refusal = error;
  }
  const APIStatus status = refusal->APIError.Status;
  // Such a request is dropped from the device, but the error is still thrown. Other errors leave
  // it stored as the one being told.
  if (APIStatusHelper::IsImpossiblePurchaseSync(status)) {
    TryToKeep(userId, [](auto& repository) { repository.DeleteUncompletion(); });
    UserDataInitializeCache::ClearAll(userId);
    co_await RefreshPlayer();
  }
  throw APIErrorException(*refusal);
}

// --- Money

Task<std::optional<ImmutablePurchaseSyncModel>> Buy(ImmutablePurchaseProductModel product) {
  {
    const Charging charging;
    co_await SendKept(TembrilPayment::Purchase(product.Id, 1, IN_APP_CURRENCY),
                      NoteFor(UserManager::Instance().Session.UserId, &product));
  }
  const std::vector<PurchaseSyncRequest> charged = TakeCharges();
  if (charged.empty()) co_return std::nullopt;  // another player has come meanwhile
  // Charges from an earlier run may be among these, and the newest is taken to be the last. With A
  // and then B charged, SaveCharge has moved A to the waiting ones, and B is told now.
  ImmutablePurchaseSyncModel credit = co_await SyncProduct(charged.back());
  co_return credit;
}

Task<bool> Recover() {
  {
    const Charging charging;
    Task<> asking = SendKept(TembrilPayment::Recover(), NoteFor(UserManager::Instance().Session.UserId, nullptr));
    co_await AwaitAnswer(asking.Operation());  // a later answer is kept for the next look
    co_await asking;
  }
  const std::vector<PurchaseSyncRequest> charged = TakeCharges();
  co_await SyncPendings(charged);
  co_return !charged.empty();
}

}  // namespace

// --- What costs nothing

Task<MutablePurchaseProductListModel> RetrievePurchaseProductList(int label) {
  const TembrilProductCriteria criteria{.CurrencyId = IN_APP_CURRENCY, .Label = label};
  JsonNode products = JsonNode::Array();
  // A next_page that is missing or not greater than the current one sets page to 0 and ends the
  // loop, so a repeated number cannot keep it running.
  for (int page = 1; page > 0;) {
    const JsonNode answer = co_await Ask(TembrilPayment::GetProducts(&criteria, page, PRODUCTS_PER_PAGE));
    for (const JsonNode& product : answer["products"].Items()) products.Add(product);
    const int next = AppModel::ParseJSONValue(answer, "next_page", 0);
    page = next > page ? next : 0;
  }
  const ImmutablePurchaseSaleListModel sales =
      co_await Endpoints::PurchaseSaleAPI().SendAsync<ImmutablePurchaseSaleListModel>();
  co_return MutablePurchaseProductListModel(products, &sales, APIClock::Now());
}

Task<PurchaseTransactionStates> CheckProductsTransactionStates(std::vector<int> productIds) {
  PurchaseTransactionStates states;
  // Asks in groups of at most 30: 65 ids make the positions 0 to 29, 30 to 59 and 60 to 64. An
  // empty list makes no call and gives an empty result.
  for (std::size_t start = 0; start < productIds.size(); start += STATES_PER_CALL) {
    const std::size_t end = std::min(start + STATES_PER_CALL, productIds.size());
    const std::vector<int> some(productIds.begin() + static_cast<std::ptrdiff_t>(start),
                                productIds.begin() + static_cast<std::ptrdiff_t>(end));
    const JsonNode answer = co_await Ask(TembrilPayment::GetTransactionState(some));
    for (const JsonNode& transaction : answer["transactions"].Items()) {
      const PurchaseProductTransactionStateModel state(transaction);
      states.insert_or_assign(state.ProductId, state);
    }
  }
  co_return states;
}

Task<TembrilPlatformProductBalanceModel> GetRemainingStarPieces() {
  const std::vector<int> ids{TembrilPlatformProductBalanceModel::VC_ID};
  const JsonNode answer = co_await Ask(TembrilPayment::GetRemainingForCurrencyIds(ids));
  // One currency was asked for, so the first balance is the answer. An empty list counts as a
  // failure and not as a balance of zero.
  if (answer["balances"].Count() == 0) throw TembrilException(TembrilError(500, "データの取得に失敗しました。"));
  co_return TembrilPlatformProductBalanceModel(answer["balances"][0]);
}

Task<> SetBirthdayToTembril(int year, int month) {
  co_await Ask(TembrilBirthday::SetBirthday(year, month));
}

Task<std::optional<ImmutableTembrilGetAgeZoneModel>> GetTembrilAgeZone() {
  try {
    const JsonNode answer = co_await Ask(TembrilBirthday::GetAgeZone());
    co_return ImmutableTembrilGetAgeZoneModel(answer);
  } catch (const TembrilException& error) {
    // Just this one code means that there is no birthday. An exception without details or with
    // another code goes on to the caller.
    if (!error.TembrilError || error.TembrilError->ErrorCode != "BIRTHDAY_NOT_REGISTERED") throw;
  }
  co_return std::nullopt;
}

Task<bool> CheckPurchassingStatus() {
  if (IsRunning()) co_return false;
  try {
    const JsonNode answer = co_await Ask(TembrilPayment::GetPurchasingStatus());
    co_return AppModel::ParseJSONValue(answer, "aborted_transaction_exists", false) &&
        answer["recoverable_products"].Count() > 0;
  } catch (const Cancelled&) {
    // A cancelled task must end as cancelled, while the failures below become false.
    throw;
  } catch (const TembrilException&) {  // the next start asks again
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  co_return false;
}

Task<bool> WebInventoriesExists() {
  const TembrilInventoryCriteria criteria{.OnlyUnreceived = true,
                                          .Types = std::vector{TembrilInventoryCriteria::TYPE_ALL}};
  const JsonNode answer = co_await Ask(TembrilInventory::GetInventories(1, 1, &criteria));
  co_return answer["inventories"].Count() > 0;
}

Task<TembrilPlatformPaymentRecoverModel> RecoverPlatformPayment() {
  const std::string answer = co_await AskForText(TembrilPlatformPayment::Recover());
  co_return TembrilPlatformPaymentRecoverModel(answer);
}

// --- What moves money

bool IsRunning() {
  return State().isCharging || !State().telling.expired();
}

Task<std::optional<ImmutablePurchaseSyncModel>> Purchase(ImmutablePurchaseProductModel product) {
  if (IsRunning()) co_return std::nullopt;
  std::optional<ImmutablePurchaseSyncModel> credit = co_await GoOn(Buy(std::move(product)));
  co_return credit;
}

Task<bool> Recovery() {
  if (IsRunning()) co_return false;
  const bool isRecovered = co_await GoOn(Recover());
  co_return isRecovered;
}

// --- Rewards from outside

bool IsInventoryCheckDue() {
  // Asking does not start the interval again; the caller does that with NoteInventoryCheck.
  return APIClock::Now() - APIClock::Happened(State().latestCheckTime) >= INVENTORY_CHECK_INTERVAL;
}

void NoteInventoryCheck() {
  State().latestCheckTime = APIClock::Now();
}

void ClearLatestCheckTime() {
  State().latestCheckTime = 0;
}

// --- What this device keeps

std::vector<PurchaseSyncRequest> Pendings() {
  // While a purchase runs, its kept answer must stay for Buy or Recover: were it taken here, they
  // would find no charge and tell the server nothing. The returned list can be dropped because
  // TakeCharges has already stored it.
  if (!IsRunning()) TakeCharges();
  return PurchaseSyncPendingRepository(UserManager::Instance().Session.UserId).FindAll();
}

Task<> SyncPendings(std::vector<PurchaseSyncRequest> requests) {
  std::optional<APIErrorException> failure;
  // A refusal does not stop the loop, but the first error is the one thrown at the end. If the
  // first of three is refused and the second ends in WEB_EXCEPTION, the third is not tried and the
  // first error is thrown.
  for (const PurchaseSyncRequest& request : requests) {
    Task<ImmutablePurchaseSyncModel> syncing = SyncProduct(request);
    try {
      co_await syncing;
    } catch (const APIErrorException& error) {
      if (!failure) failure = error;
      if (error.APIError.Status == APIStatus::WEB_EXCEPTION) break;  // nobody answers: the others would wait, too
    }
  }
  if (failure) throw APIErrorException(*failure);
}

void KeepForSync(const PurchaseSyncRequest& request) {
  // Stored as the one being told, so FindAll lists it first; a different one that held this place
  // moves to the end of those that wait.
  TryToKeep(UserManager::Instance().Session.UserId, [&](auto& repository) { repository.SaveUncompletion(request); });
}

}  // namespace game::PurchaseHelper
