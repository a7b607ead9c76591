// Calls of Tembril, the platform that knows the players and takes their money. tembril_calls.h makes them.
//
//   Task<std::string> asking = TembrilUserToken::GetPlayerStatus().SendAsync();  // JSON text, or a TembrilException
//
// Answers arrive on the main thread, one in each frame.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/services/sdk/sdk_settings.h"
#include "game/services/sdk/tembril_error.h"

namespace game {

class KeptAnswerFiles;

namespace TembrilSystemCallback {

using OnSuccess = std::function<void(const std::string& json)>;
using OnError = std::function<void(const TembrilError& error)>;

}  // namespace TembrilSystemCallback

struct TembrilAPICallContext {
  int CallId = 0;

  bool IsCancellable() const { return CallId > 0; }
  bool CancelAPICall() const;  // afterwards neither callback runs
};

// An entry point of the SDK with its parameters.
class TembrilCall {
 public:
  explicit TembrilCall(std::string entryPoint) : entryPoint_(std::move(entryPoint)) {}

  // What is absent is left out, but for an array, which is null.
  TembrilCall& With(std::string_view key, JsonNode value);
  template <class T>
  TembrilCall& With(std::string_view key, const std::optional<T>& value) {
    return With(key, value ? JsonNode(*value) : nullptr);
  }
  template <class T>
  TembrilCall& With(std::string_view key, const std::optional<std::vector<T>>& items) {
    if (!items) return With(key, JsonNode::Null());
    JsonNode array = JsonNode::Array();
    for (const T& item : *items) array.Add(item);
    return With(key, array);
  }

  // With a file, a success lies there before the SDK lets go of it (kept_answers.h).
  TembrilAPICallContext Send(TembrilSystemCallback::OnSuccess onSuccess, TembrilSystemCallback::OnError onError,
                             const std::string& keptIn = "") const;
  Task<std::string> SendAsync() const;
  void SendWithoutAnswer() const;

  const std::string& EntryPoint() const { return entryPoint_; }
  std::string Parameters() const;  // empty for an operation that has none

 private:
  std::string entryPoint_;
  JsonNode parameters_;
};

namespace TembrilSystem {

inline constexpr std::string_view sdkType = "engine", sdkVersionNumber = "1.119.0";
inline constexpr std::string_view sdkBuildId = "5d1c0b7e93a4f6288c41e07ab35f92d6c8e1740a";

bool Initialize(const SdkSettings& settings);
void Finish();
void Pause();
void Resume();
void SetActiveGameId(const std::string& gameId);
std::string GetConnectingGameId();
bool CancelAPICall(int callId);
KeptAnswerFiles& KeptAnswers();

}  // namespace TembrilSystem

namespace TembrilInitializer {

// Starts the SDK and has it follow the program's pauses and its end. When the SDK refuses, the program quits. Only the
// first call counts.
void InitializeOnStart(const SdkSettings& settings);
const SdkSettings& Settings();  // empty ones before

}  // namespace TembrilInitializer

// Where the SDK delivers "12:{...}": a callback id, a colon and JSON text. On the main thread.
namespace TembrilCallback {

void NotifyOnSuccess(std::string_view message);
void NotifyOnError(std::string_view message);

}  // namespace TembrilCallback
}  // namespace game
