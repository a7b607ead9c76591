/*
 * Sends calls to the platform's SDK and brings their answers back to the main thread. Send files
 * the callbacks under a new callback id, which the SDK returns in front of its answer. The
 * receiver set by Initialize stores a successful answer if a file waits for it, then posts it to
 * the main thread, where Fire matches it to its call and queues the callback. The Receiver
 * component runs one queued callback per update. All of this shares the registry in LoopState, so
 * Initialize has to succeed before an answer can arrive.
 */
#include "game/services/sdk/tembril.h"

#include <deque>
#include <map>

#include "engine/base/lenient_json.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/device/platform.h"
#include "engine/run/component.h"
#include "engine/run/loop_state.h"
#include "engine/run/workers.h"
#include "game/base/loggers.h"
#include "game/services/app/application.h"
#include "game/services/sdk/kept_answers.h"

namespace game {
namespace {

struct PendingCall {
  TembrilSystemCallback::OnSuccess onSuccess;
  TembrilSystemCallback::OnError onError;
  // The SDK's own number for the call, needed to cancel it; the map's key is the callback id that
  // Send hands out.
  int callId = 0;
};

struct TembrilCallbackRegistry {
  std::map<int, PendingCall> pending;  // by callback id
  int lastCallbackId = 0;
  std::deque<std::function<void()>> answered;
  bool isInitialized = false;
  SdkSettings settings;
  // Shared with the SDK's receiver, which uses it on its own thread without touching the rest of
  // the registry.
  std::shared_ptr<KeptAnswerFiles> kept = std::make_shared<KeptAnswerFiles>();
};

TembrilCallbackRegistry& Registry() {
  return LoopState<TembrilCallbackRegistry>();
}

ServerSdk& Sdk() {
  return *GamePlatform().serverSdk;
}

class Receiver : public Component {
  void OnUpdate() override {
    auto& answered = Registry().answered;
    if (answered.empty()) return;
    // Taken out of the queue before it runs, so it may queue or send more, and is not repeated if
    // it throws. Three waiting answers need three updates.
    const std::function<void()> callback = std::move(answered.front());
    answered.pop_front();
    callback();
  }
  void OnPause(bool isPaused) override { isPaused ? TembrilSystem::Pause() : TembrilSystem::Resume(); }
  void OnQuit() override { TembrilSystem::Finish(); }
};

TembrilError jsonToTembrilError(const std::string& json) {
  const JsonNode error = ParseOrMissing(json);
  const JsonNode &code = error["responseCode"], &body = error["responseBodyJSON"];
  const double number = TryReadNumber<double>(code.Value()).value_or(0);
  const bool isText = body.Kind() == JsonKind::String, isAbsent = body == nullptr || body.Kind() == JsonKind::Null;
  // The range is checked before the cast, since a number such as 1e12 does not fit an int. An
  // absent or null body is accepted and becomes empty text; everything else that is malformed
  // counts as a network failure, with the raw text in the message.
  if (code.Kind() != JsonKind::Number || number < -2e9 || number > 2e9 || !(isText || isAbsent)) {
    return {TembrilError::NETWORK_FAILURE, "NETWORK_ERROR: Can't parse response JSON:  " + json};
  }
  return {static_cast<int>(number), isText ? body.Value() : ""};
}

// The first answer, of either kind, ends a call.
void Fire(bool isSuccess, std::string_view message) {
  // "12:{...}" belongs to callback id 12; only the first colon separates, so those within the JSON
  // do no harm.
  const size_t colon = message.find(':');
  const std::optional<int> callbackId = TryReadNumber<int>(message.substr(0, colon));
  if (colon == message.npos || !callbackId) return LogWarning("An answer of the SDK has no callback id");
  // Extracting removes the entry, so a second answer, or one to a cancelled call, finds nothing
  // and is dropped.
  auto entry = Registry().pending.extract(*callbackId);
  if (!entry) return;
  PendingCall& call = entry.mapped();
  std::string json(message.substr(colon + 1));
  if (isSuccess && call.onSuccess) {
    Registry().answered.push_back([onSuccess = std::move(call.onSuccess), json] { onSuccess(json); });
  } else if (!isSuccess && call.onError) {
    Registry().answered.push_back([onError = std::move(call.onError), json] { onError(jsonToTembrilError(json)); });
  }
}

}  // namespace

void TembrilCallback::NotifyOnSuccess(std::string_view message) {
  Fire(true, message);
}

void TembrilCallback::NotifyOnError(std::string_view message) {
  Fire(false, message);
}

bool TembrilAPICallContext::CancelAPICall() const {
  return TembrilSystem::CancelAPICall(CallId);
}

TembrilCall& TembrilCall::With(std::string_view key, JsonNode value) {
  // Works on a clone, so a copy made of this call earlier keeps the parameters it had.
  parameters_ = parameters_ ? parameters_.Clone() : JsonNode::Object();
  parameters_.Set(key, std::move(value));
  return *this;
}

std::string TembrilCall::Parameters() const {
  return parameters_ ? parameters_.Write(JsonScalars::Typed) : "";
}

TembrilAPICallContext TembrilCall::Send(TembrilSystemCallback::OnSuccess onSuccess,
                                        TembrilSystemCallback::OnError onError, const std::string& keptIn) const {
  TembrilCallbackRegistry& registry = Registry();
  // The first id is 1, which leaves 0 for SendWithoutAnswer.
  const int callbackId = ++registry.lastCallbackId;
  PendingCall& call = registry.pending[callbackId] = {std::move(onSuccess), std::move(onError)};
  // Must come before the SDK is called: the receiver may run on another thread at once, and Keep
  // drops an answer whose id it does not know.
  if (!keptIn.empty()) registry.kept->Expect(callbackId, keptIn);
  // The reference is still good even if other calls were added meanwhile, because a std::map does
  // not move its entries.
  call.callId = Sdk().Call(entryPoint_, callbackId, Parameters());  // its answer waits for the next frame
  return {call.callId};
}

Task<std::string> TembrilCall::SendAsync() const {
  CompletionSource<std::string> source;
  Send([source](const std::string& json) { source.SetResult(json); },
       [source](const TembrilError& error) {
         source.SetError(std::make_exception_ptr(TembrilException(error)));
         source.GetTask().Operation()->Error();  // counts as seen, even when nobody waits any more
       });
  return source.GetTask();
}

void TembrilCall::SendWithoutAnswer() const {
  // No pending call has the id 0, so Fire ignores whatever comes back.
  Sdk().Call(entryPoint_, 0, Parameters());
}

namespace TembrilSystem {

bool Initialize(const SdkSettings& settings) {
  if (Registry().isInitialized) return true;
  if (!Sdk().Initialize({std::string(sdkType), std::string(sdkVersionNumber), static_cast<int>(settings.Mode),
                         settings.GameId, settings.CommonKey, static_cast<int>(settings.Payment)})) {
    // isInitialized stays false, so a later call tries again.
    return false;
  }
  // Captures all it needs, as it may run on a thread of the SDK. Keep comes before the post, so
  // the answer has been stored by the time the success callback runs.
  Sdk().SetReceiver([home = MainThread(), kept = Registry().kept](bool isSuccess, const std::string& message) {
    if (isSuccess) kept->Keep(message);
    home->Post([isSuccess, message] { Fire(isSuccess, message); });
  });
  Sdk().onLaunchUrl = [home = MainThread()](const std::string& url) {
    home->Post([url] { AdLogger::SetLaunchURL(url); });
  };
  // The object has to survive scene changes, since its updates are what delivers the answers.
  SceneObject& object = SceneObject::Create("TembrilCallback");
  object.KeepAcrossLoads();
  object.AddComponent<Receiver>();
  // Stored only after success; until then Settings() gives the defaults, with empty hosts and ids.
  Registry().settings = settings;
  return Registry().isInitialized = true;
}

KeptAnswerFiles& KeptAnswers() {
  return *Registry().kept;
}

void Finish() {
  Sdk().Finish();
}

void Pause() {
  Sdk().Pause();
}

void Resume() {
  Sdk().Resume();
}

void SetActiveGameId(const std::string& gameId) {
  Sdk().SetActiveGameId(gameId);
}

std::string GetConnectingGameId() {
  return Sdk().GetConnectingGameId();
}

bool CancelAPICall(int callId) {
  // 0 is what a PendingCall holds until the SDK has given it a number, so it must not match
  // anything here.
  if (callId < 1) return false;
  Sdk().CancelCall(callId);
  // Neither callback runs after this, unless the answer was queued already. The result is true
  // even when no such call was pending.
  std::erase_if(Registry().pending, [&](const auto& entry) { return entry.second.callId == callId; });
  return true;
}

}  // namespace TembrilSystem

// A second call does nothing. When the SDK refuses, the program quits, since the services that
// read Settings() would have nothing to go by.
void TembrilInitializer::InitializeOnStart(const SdkSettings& settings) {
  if (Registry().isInitialized) return;
  if (!TembrilSystem::Initialize(settings)) {
    LogError("Can't initialize Tembril or Pellan. May use debug build on production environment?");
    return Application::Quit();
  }
  LogDebug("Finished Tembril initialization.");
  TembrilSystem::Resume();
}

const SdkSettings& TembrilInitializer::Settings() {
  return Registry().settings;
}

}  // namespace game
