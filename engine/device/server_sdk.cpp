/*
 * Stands in for the platform's library: it answers logins, player tokens and ads itself and asks a
 * server about the rest. Call decides under the lock what it can, then leaves the rest to a
 * worker, which may ask the server and passes the result to the receiver through Deliver. The
 * state sits in a shared Platform that queued work keeps alive, so the library object may be gone
 * before its calls end. `speaking` is taken before `lock` wherever both are needed.
 */
#include "engine/device/server_sdk.h"

#include <chrono>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/net/http.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

// Thrown to leave Answer and AskServers; Call and its worker catch it and turn it into a failed
// answer. The body is JSON text.
struct SdkError {
  int responseCode;
  std::string body;

  SdkError(int code, std::string body) : responseCode(code), body(std::move(body)) {}
  static SdkError Named(int code, const std::string& name) {
    return {code, JsonNode::Object({{"error_code", name}}).Write()};
  }
};

// A null node gives 0, and so does text that does not begin with a number.
int Int(const JsonNode& node) {
  return node ? atoi(std::string(node.Value()).c_str()) : 0;
}

}  // namespace

struct DesktopServerSdk::Platform {
  explicit Platform(std::string path) : file(std::move(path)) {
    if (FileExists(file)) Read();
  }

  void Read() {
    try {
      const JsonNode kept = JsonNode::Parse(ReadFile(file));
      // The player stays 0 here, so a login with another id counts as a change and is saved
      // together with the new secret.
      if (!kept.Has("secret")) return;  // of an older program: a login makes its player known again
      player = Int(kept["player"]);
      secret = kept["secret"].Value();
    } catch (const JsonError& error) {
      LogWarning(file + " is damaged, the platform's stand-in starts anew: " + error.what());
    }
  }

  // A file that refuses, as on a full disk, keeps nobody from playing.
  void Save() const {
    try {
      WriteFile(file, JsonNode::Object({{"player", player}, {"secret", secret}}).Write());
    } catch (const FileError& error) {
      LogWarning(std::string("The platform's stand-in forgets its player with the program: ") + error.what());
    }
  }

  JsonNode LogIn(int newPlayer) {
    LogOut(newPlayer);
    return JsonNode::Object({{"player_id", std::to_string(player)}});
  }
  // Sets whichever player comes next, for LogIn too, and writes the file on a change alone: 0 to
  // 1001 is saved, 1001 to 1001 is not.
  JsonNode LogOut(int next = 0) {
    if (std::exchange(player, next) != next) Save();
    return JsonNode::Object();
  }

  // Null when only the servers know the answer.
  JsonNode Answer(std::string_view entryPoint, const JsonNode& parameters, int newPlayer);
  JsonNode AskServers(const std::string& address, std::string_view entryPoint, int asker, const JsonNode& parameters);
  bool Deliver(int callId, bool isSuccess, const std::string& message);
  bool IsFinished() {
    std::lock_guard guard(lock);
    return !isInitialized;
  }

  std::recursive_mutex speaking;  // held while the receiver runs, which may call again
  // The lock is held for everything below, but never while the receiver runs.
  std::mutex lock;
  std::string file;
  Receiver receiver;
  bool isInitialized = false;
  std::string gameId;
  int lastCallId = 0;
  // Calls whose answer is still wanted. Deliver, CancelCall and Finish take ids out, and an answer
  // without its id here is dropped.
  std::set<int> openCalls;
  std::map<std::string, SdkError, std::less<>> failures;
  int player = 0;
  // With it this device proves to the servers that it speaks for its player. Nobody else is ever told.
  std::string secret = ToHex(RandomBytes(16));
};

// Call runs this with the lock held, so it must not wait for servers or take the lock again.
JsonNode DesktopServerSdk::Platform::Answer(std::string_view entryPoint, const JsonNode& parameters, int newPlayer) {
  // Taking the failure out of the map makes it strike once.
  if (const auto failure = failures.extract(std::string(entryPoint))) throw SdkError(failure.mapped());
  if (entryPoint == "TembrilUserTokenCreatePlayer") return LogIn(newPlayer);
  // Names the current player without changing anything, so no file is written.
  if (entryPoint == "TembrilUserTokenGetPlayerStatus") return LogIn(player);
  if (entryPoint == "TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId")
    return LogIn(Int(parameters["originalPlayerId"]));
  if (entryPoint.starts_with("TembrilUserTokenClearDeviceLoginData")) return LogOut();
  if (entryPoint == "TembrilGameServerLinkageGetLinkagePlayerToken")
    return JsonNode::Object(
        {{"tembril_player_game_linkage_token", "desktop-" + std::to_string(player) + "-" + secret}});
  if (entryPoint.starts_with("TembrilAd")) return JsonNode::Object();
  return {};
}

// False when nobody waits for it any more.
bool DesktopServerSdk::Platform::Deliver(int callId, bool isSuccess, const std::string& message) {
  std::lock_guard oneAtATime(speaking);
  Receiver current;
  {
    std::lock_guard guard(lock);
    // Erasing and asking are one step under the lock, so a call is answered once at most, and not
    // after it was cancelled.
    if (!openCalls.erase(callId)) return false;
    // A copy, since the receiver may replace itself or finish the library while it runs, which
    // would destroy the function being called.
    current = receiver;
  }
  if (current) current(isSuccess, message);
  return current != nullptr;
}

// Once the library is finished, silent servers hold up the program's end for a second at most. What they have charged
// by then, they tell its next run.
JsonNode DesktopServerSdk::Platform::AskServers(const std::string& address, std::string_view entryPoint, int asker,
                                                const JsonNode& parameters) {
  constexpr std::chrono::milliseconds STEP(2), PATIENCE(1000);
  if (address.empty()) throw SdkError::Named(603, "NETWORK_ERROR");
  // `asker` was noted when the call was made; `player` may have changed since, and reading it
  // would need the lock.
  const JsonNode question = JsonNode::Object({{"player", asker}, {"secret", secret}, {"parameters", parameters}});
  // A transport of its own, because this runs on a worker and polls by itself, apart from the
  // frame loop.
  const std::unique_ptr<HttpTransport> http = MakeHttpTransport();
  const std::shared_ptr<HttpCall> call = http->Send(
      {.method = "POST", .url = address + "/" + std::string(entryPoint), .body = question.Write(JsonScalars::Typed)});
  for (auto waited = STEP.zero(); !call->IsDone(); http->Poll()) {
    // Time counts from the moment the library is finished: after 500 sleeps of 2 ms the next turn
    // reaches 1002 and gives up. Before that this loop sets no limit.
    if (IsFinished() && (waited += STEP) > PATIENCE) throw SdkError::Named(603, "NETWORK_ERROR");
    std::this_thread::sleep_for(STEP);
  }
  if (call->HasError()) throw SdkError::Named(603, "NETWORK_ERROR");
  JsonNode answer;
  try {
    answer = JsonNode::Parse(call->Body());
  } catch (const JsonError&) {
    throw SdkError::Named(603, "NETWORK_ERROR");
  }
  // A server's refusal carries its own code and body, which go on to the game in place of
  // NETWORK_ERROR.
  if (answer.Has("error")) throw SdkError(Int(answer["error"]["code"]), answer["error"]["body"].Write());
  return answer;
}

DesktopServerSdk::DesktopServerSdk(std::string file) : platform_(std::make_shared<Platform>(std::move(file))) {}
DesktopServerSdk::~DesktopServerSdk() {
  Finish();
}

void DesktopServerSdk::FailNext(const std::string& entryPoint, int responseCode, const std::string& errorCode) {
  std::lock_guard guard(platform_->lock);
  platform_->failures.insert_or_assign(entryPoint, SdkError::Named(responseCode, errorCode));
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
  // Waits for a receiver that is running on another thread, so none runs once this returns. From
  // within the receiver it passes, as the mutex is recursive.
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
  // Counted up first, so ids begin at 1 and 0 is left to mean "not initialized". Finish does not
  // reset the count, so old ids do not return.
  const int callId = ++platform_->lastCallId;
  if (!callbackId) log.push_back(std::string(entryPoint) + " " + parameters);

  JsonNode question, answer;
  std::optional<SdkError> refusal;
  try {
    question = parameters.empty() ? JsonNode::Object() : JsonNode::Parse(parameters);
    answer = platform_->Answer(entryPoint, question, playerId);
  } catch (const SdkError& error) {
    // Kept for the worker instead of thrown, so the caller hears of a refusal in the same way as
    // of an answer.
    refusal = error;
  } catch (const JsonError&) {
    refusal = SdkError::Named(602, "ILLEGAL_ARGUMENT");
  }
  // A login has taken effect and a planned failure is used up by now, though nobody is told.
  // Questions for the servers are not sent.
  if (!callbackId) return callId;

  // Before the work is queued, or a quick worker would find its call closed and drop the answer.
  platform_->openCalls.insert(callId);
  const int player = platform_->player;
  guard.unlock();
  // Holds copies and not `this`, which may be gone by then; the entry point becomes a string
  // because the view may not outlive the call.
  auto work = [=, platform = platform_, servers = servers, entryPoint = std::string(entryPoint)] {
    std::string body;
    JsonNode toFinish;  // payments of which the platform lets go when the game has heard of them
    bool isSuccess = false;
    try {
      if (refusal) throw SdkError(*refusal);
      if (!answer) {
        const JsonNode reply = platform->AskServers(servers, entryPoint, player, question);
        toFinish = reply["transactions"];
        body = reply["answer"].Write(JsonScalars::Typed);
      } else {
        body = answer.Write(JsonScalars::Typed);
      }
      isSuccess = true;
    } catch (const SdkError& error) {
      // The error's body goes in as a string, so it is JSON text within JSON.
      body = JsonNode::Object({{"responseCode", error.responseCode}, {"responseBodyJSON", error.body}})
                 .Write(JsonScalars::Typed);
    }
    const bool isHeard = platform->Deliver(callId, isSuccess, std::to_string(callbackId) + ":" + body);
    // Payments nobody has heard of are not confirmed, so that the servers keep them. Deliver also
    // says false when no receiver is set.
    if (!isHeard || toFinish.Count() == 0) return;
    try {
      platform->AskServers(servers, "Finish", player, JsonNode::Object({{"transactions", toFinish}}));
    } catch (const SdkError&) {
      LogWarning("The platform has not heard that its payments have arrived, and will tell of them again.");
    }
  };
  if (delaySeconds > 0) {
    GameWorkers().RunAfter(delaySeconds, std::move(work));
  } else {
    GameWorkers().Run(std::move(work));
  }
  return callId;
}

// Stops the answer, not the work: a question to the servers still goes out.
void DesktopServerSdk::CancelCall(int callId) {
  std::lock_guard guard(platform_->lock);
  platform_->openCalls.erase(callId);
}

}  // namespace engine
