#include "engine/device/server_sdk.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <set>

#include "engine/base/date_time.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

constexpr int STAR_PIECES = 100;         // their currency id where balances are asked for
constexpr int PRODUCTS_FOR_A_LABEL = 4;  // product ids are 100 times the label and a number

struct SdkError {
  int responseCode;
  std::string errorCode;
};

int Int(const JsonNode& node, int missing = 0) {
  return node ? atoi(std::string(node.Value()).c_str()) : missing;
}

struct Product {
  int label, number;

  explicit Product(int id) : label(id / 100), number(id % 100) {
    if (id < 0 || number < 1 || number > PRODUCTS_FOR_A_LABEL) throw SdkError{404, "PRODUCT_NOT_FOUND"};
  }
  int Id() const { return label * 100 + number; }
  int StarPieces() const { return number * number * 10; }
  std::string Key() const { return "desktop-" + std::to_string(Id()); }
  std::string Name() const { return "星のかけら" + std::to_string(StarPieces()) + "個"; }

  JsonNode Json() const {
    return JsonNode::Object({{"unique_key", Key()},
                             {"id", Id()},
                             {"name", Name()},
                             {"catchphrase", ""},
                             {"price", std::to_string(StarPieces() * 12)},
                             {"label", label}});
  }
};

}  // namespace

struct DesktopServerSdk::Platform {
  explicit Platform(std::string path) : file(std::move(path)) {
    if (FileExists(file)) Read();
    known = State();
  }

  void Read() {
    try {
      const JsonNode stored = JsonNode::Parse(ReadFile(file));
      player = Int(stored["player"]);
      paid = Int(stored["paid"]);
      birthYear = Int(stored["birth_year"]);
      birthMonth = Int(stored["birth_month"]);
      for (const JsonNode& id : stored["undelivered"].Items()) undelivered.push_back(Int(id));
    } catch (const JsonError& error) {
      LogWarning(file + " is damaged, the platform's stand-in starts anew: " + error.what());
    }
  }

  std::string State() const {
    JsonNode purchases = JsonNode::Array();
    for (int id : undelivered) purchases.Add(id);
    return JsonNode::Object({{"player", player},
                             {"paid", paid},
                             {"birth_year", birthYear},
                             {"birth_month", birthMonth},
                             {"undelivered", purchases}})
        .Write();
  }

  // A file that refuses, as on a full disk, keeps nobody from playing.
  void Save() {
    const std::string state = State();
    if (state == std::exchange(known, state)) return;
    try {
      WriteFile(file, state);
    } catch (const FileError& error) {
      LogWarning(std::string("The platform's stand-in forgets this with the program: ") + error.what());
    }
  }

  JsonNode Balance(const char* idName, int id) const {
    return JsonNode::Object({{idName, id},
                             {"name", "星のかけら"},
                             {"description", ""},
                             {"free", 0},
                             {"paid", paid},
                             {"total", paid},
                             {"inventory_ids", JsonNode::Array()}});
  }

  JsonNode LogIn(int newPlayer) {
    player = newPlayer;
    return JsonNode::Object({{"player_id", std::to_string(player)}});
  }
  JsonNode LogOut() {
    player = 0;
    return JsonNode::Object();
  }

  JsonNode Answer(std::string_view entryPoint, const JsonNode& parameters, int newPlayer);
  JsonNode Products(const JsonNode& parameters) const;
  JsonNode Purchase(int productId);
  JsonNode Recover();
  JsonNode AgeZone() const;
  bool Deliver(int callId, bool isSuccess, const std::string& message);

  std::recursive_mutex speaking;  // held while the receiver runs, which may call again
  // The lock is held for everything below, but never while the receiver runs.
  std::mutex lock;
  std::string file, known;  // what the file should hold
  Receiver receiver;
  bool isInitialized = false;
  std::string gameId;
  int lastCallId = 0;
  std::set<int> openCalls;
  std::map<std::string, SdkError, std::less<>> failures;
  bool interruptsPurchase = false;

  int player = 0, paid = 0, birthYear = 0, birthMonth = 0;
  std::vector<int> undelivered;  // products that were paid for
  JsonNode inventories = JsonNode::Array();
};

JsonNode DesktopServerSdk::Platform::Answer(std::string_view entryPoint, const JsonNode& parameters, int newPlayer) {
  using Operation = std::function<JsonNode()>;
  const std::map<std::string_view, Operation> operations = {
      {"TembrilUserTokenCreatePlayer", [&] { return LogIn(newPlayer); }},
      {"TembrilUserTokenGetPlayerStatus", [&] { return LogIn(player ? player : newPlayer); }},
      {"TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId",
       [&] { return LogIn(Int(parameters["originalPlayerId"])); }},
      {"TembrilUserTokenClearDeviceLoginData", [&] { return LogOut(); }},
      {"TembrilUserTokenClearDeviceLoginDataWithLog", [&] { return LogOut(); }},
      {"TembrilGameServerLinkageGetLinkagePlayerToken",
       [&] {
         return JsonNode::Object({{"tembril_player_game_linkage_token", "desktop-" + std::to_string(player)}});
       }},
      {"TembrilPaymentGetProducts", [&] { return Products(parameters); }},
      {"TembrilPaymentPurchase", [&] { return Purchase(Int(parameters["productId"])); }},
      {"TembrilPaymentGetRemainingForCurrencyIds",
       [&] {
         JsonNode balances = JsonNode::Array();
         for (const JsonNode& id : parameters["ids"].Items()) {
           balances.Add(Balance("client_virtual_currency_id", Int(id)));
         }
         return JsonNode::Object({{"balances", balances}});
       }},
      {"TembrilPaymentGetPurchasingStatus",
       [&] {
         JsonNode products = JsonNode::Array();
         for (int id : undelivered) products.Add(Product(id).Json());
         return JsonNode::Object(
             {{"aborted_transaction_exists", !undelivered.empty()}, {"recoverable_products", products}});
       }},
      {"TembrilPaymentRecover", [&] { return Recover(); }},
      {"TembrilPaymentGetTransactionState",
       [&] {
         JsonNode states = JsonNode::Array();
         for (const JsonNode& id : parameters["productIds"].Items()) {
           if (std::find(undelivered.begin(), undelivered.end(), Int(id)) == undelivered.end()) continue;
           states.Add(JsonNode::Object({{"product_id", Int(id)}, {"transaction_state", "CREATED"}}));
         }
         return JsonNode::Object({{"transactions", states}});
       }},
      {"TembrilPlatformPaymentRecover",
       [&] {
         JsonNode recovered = JsonNode::Array();
         if (inventories.Count()) recovered.Add(JsonNode::Object({{"inventories", inventories}}));
         for (const JsonNode& inventory : inventories.Items()) paid += Int(inventory["quantity"]);
         inventories = JsonNode::Array();
         return JsonNode::Object({{"balances", JsonNode::Array({Balance("client_virtual_currency_id", STAR_PIECES)})},
                                  {"recovered_inventories", recovered}});
       }},
      {"TembrilInventoryGetInventories",
       [&] {
         return JsonNode::Object({{"inventories", inventories.Clone()}});
       }},
      {"TembrilBirthdaySetBirthday",
       [&] {
         birthYear = Int(parameters["year"]);
         birthMonth = Int(parameters["month"]);
         return JsonNode::Object();
       }},
      {"TembrilBirthdayGetAgeZone", [&] { return AgeZone(); }},
      {"TembrilAdSendLaunchEventWithoutBrowserTracking", [] { return JsonNode::Object(); }},
      {"TembrilAdSendResumeEvent", [] { return JsonNode::Object(); }},
      {"TembrilAdSendAnalyticsEvent", [] { return JsonNode::Object(); }},
      {"TembrilAdSetLaunchURL", [] { return JsonNode::Object(); }},
  };
  const auto failure = failures.find(entryPoint);
  if (failure != failures.end()) {
    const SdkError error = failure->second;
    failures.erase(failure);
    throw error;
  }
  const auto operation = operations.find(entryPoint);
  if (operation == operations.end()) throw SdkError{604, "UNSUPPORTED_API_CALLED"};
  JsonNode answer = operation->second();
  Save();
  return answer;
}

JsonNode DesktopServerSdk::Platform::Products(const JsonNode& parameters) const {
  const int page = std::max(1, Int(parameters["page"], 1)), perPage = std::max(1, Int(parameters["ipp"], 20));
  const int label = Int(parameters["label"]);
  JsonNode products = JsonNode::Array();
  for (int i = (page - 1) * perPage; i < std::min(page * perPage, PRODUCTS_FOR_A_LABEL); ++i) {
    products.Add(Product(label * 100 + i + 1).Json());
  }
  return JsonNode::Object(
      {{"products", products}, {"next_page", page * perPage < PRODUCTS_FOR_A_LABEL ? page + 1 : 0}});
}

JsonNode DesktopServerSdk::Platform::Purchase(int productId) {
  paid += Product(productId).StarPieces();
  undelivered.push_back(productId);  // until the answer has arrived
  return JsonNode::Object(
      {{"TEMBRIL_CURRENT_DATE_TIME", SystemClock().UnixTime()}, {"balances", JsonNode::Array({Balance("id", 2)})}});
}

JsonNode DesktopServerSdk::Platform::Recover() {
  JsonNode recovered = JsonNode::Array();
  for (int id : undelivered) {
    const JsonNode response = JsonNode::Object(
        {{"product_unique_key", Product(id).Key()}, {"balances", JsonNode::Array({Balance("id", 2)})}});
    recovered.Add(JsonNode::Object({{"product_id", id}, {"response", response}}));
  }
  undelivered.clear();
  return JsonNode::Object({{"success", recovered}, {"error", JsonNode::Array()}});
}

JsonNode DesktopServerSdk::Platform::AgeZone() const {
  if (!birthYear) throw SdkError{404, "BIRTHDAY_NOT_REGISTERED"};
  const DateTime today = SystemClock().LocalTime();
  const int age = today.Year() - birthYear - (today.Month() < birthMonth);
  if (age < 16) return JsonNode::Object({{"age_ge", 0}, {"age_le", 15}});
  if (age < 18) return JsonNode::Object({{"age_ge", 16}, {"age_le", 17}});
  return JsonNode::Object({{"age_ge", 18}, {"age_le", 0}});
}

// False when nobody waits for it any more.
bool DesktopServerSdk::Platform::Deliver(int callId, bool isSuccess, const std::string& message) {
  std::lock_guard oneAtATime(speaking);
  Receiver current;
  {
    std::lock_guard guard(lock);
    if (!openCalls.erase(callId)) return false;
    current = receiver;
  }
  if (current) current(isSuccess, message);
  return current != nullptr;
}

DesktopServerSdk::DesktopServerSdk(std::string file) : platform_(std::make_shared<Platform>(std::move(file))) {}
DesktopServerSdk::~DesktopServerSdk() {
  Finish();
}

void DesktopServerSdk::FailNext(const std::string& entryPoint, int responseCode, const std::string& errorCode) {
  std::lock_guard guard(platform_->lock);
  platform_->failures[entryPoint] = {responseCode, errorCode};
}

void DesktopServerSdk::InterruptNextPurchase() {
  std::lock_guard guard(platform_->lock);
  platform_->interruptsPurchase = true;
}

void DesktopServerSdk::AddInventory(const std::string& message, int starPieces) {
  std::lock_guard guard(platform_->lock);
  platform_->inventories.Add(JsonNode::Object({{"extra", "vc"}, {"message", message}, {"quantity", starPieces}}));
}

bool DesktopServerSdk::Initialize(const ServerSdkSettings& settings) {
  std::lock_guard guard(platform_->lock);
  platform_->gameId = settings.gameId;
  return platform_->isInitialized = true;
}

void DesktopServerSdk::SetReceiver(Receiver receiver) {
  std::lock_guard guard(platform_->lock);
  platform_->receiver = std::move(receiver);
}

void DesktopServerSdk::Finish() {
  std::lock_guard silence(platform_->speaking);
  std::lock_guard guard(platform_->lock);
  platform_->isInitialized = false;
  platform_->openCalls.clear();
  platform_->receiver = nullptr;
}

void DesktopServerSdk::SetActiveGameId(const std::string& gameId) {
  std::lock_guard guard(platform_->lock);
  platform_->gameId = gameId;
}

std::string DesktopServerSdk::GetConnectingGameId() {
  std::lock_guard guard(platform_->lock);
  return platform_->gameId;
}

int DesktopServerSdk::Call(std::string_view entryPoint, int callbackId, const std::string& parameters) {
  std::unique_lock guard(platform_->lock);
  if (!platform_->isInitialized) return 0;
  const int callId = ++platform_->lastCallId;
  if (!callbackId) log.push_back(std::string(entryPoint) + " " + parameters);

  int purchased = 0;
  bool isSuccess = false;
  std::string answer;
  const auto fail = [&](const SdkError& error) {
    const std::string body = JsonNode::Object({{"error_code", error.errorCode}}).Write();
    answer =
        JsonNode::Object({{"responseCode", error.responseCode}, {"responseBodyJSON", body}}).Write(JsonScalars::Typed);
  };
  try {
    const JsonNode json = parameters.empty() ? JsonNode::Object() : JsonNode::Parse(parameters);
    answer = platform_->Answer(entryPoint, json, playerId).Write(JsonScalars::Typed);
    isSuccess = true;
    if (entryPoint == "TembrilPaymentPurchase") purchased = Int(json["productId"]);
  } catch (const SdkError& error) {
    fail(error);
  } catch (const JsonError&) {
    fail({602, "ILLEGAL_ARGUMENT"});
  }
  const bool isInterrupted = purchased && std::exchange(platform_->interruptsPurchase, false);
  if (!callbackId || isInterrupted) return callId;

  platform_->openCalls.insert(callId);
  guard.unlock();
  auto deliver = [platform = platform_, callId, isSuccess, purchased,
                  message = std::to_string(callbackId) + ":" + answer] {
    if (!platform->Deliver(callId, isSuccess, message) || !purchased) return;
    std::lock_guard again(platform->lock);
    auto& undelivered = platform->undelivered;
    const auto found = std::find(undelivered.begin(), undelivered.end(), purchased);
    if (found != undelivered.end()) undelivered.erase(found);
    platform->Save();
  };
  if (delaySeconds > 0) {
    GameWorkers().RunAfter(delaySeconds, std::move(deliver));
  } else {
    GameWorkers().Run(std::move(deliver));
  }
  return callId;
}

void DesktopServerSdk::CancelCall(int callId) {
  std::lock_guard guard(platform_->lock);
  platform_->openCalls.erase(callId);
}

}  // namespace engine
