// For development without the SDK's library: its operations are functions of the developer's own, found by name.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/services/sdk/tembril.h"

namespace game {

namespace TembrilEditorCaller {

using Function = std::function<void(const JsonNode& arguments)>;

void Register(std::string_view typeName, std::string_view functionName, Function function);
// The fallback runs when there is no such function, more than one, or when it throws.
void CallTembrilEditor(std::string_view typeName, std::string_view functionName, const JsonNode& arguments,
                       const std::function<void()>& fallback = nullptr);
void RunAsync(std::function<void()> action);  // on a worker; what it throws is logged

}  // namespace TembrilEditorCaller

// Takes the answer of such a function, on any thread, to the callbacks of its call on the main thread.
class PlatformDelegate {
 public:
  PlatformDelegate(TembrilSystemCallback::OnSuccess onSuccess, TembrilSystemCallback::OnError onError, int callId);

  void OnSuccess(std::string body) const;
  void OnError(int responseCode, std::optional<std::string_view> errorCode, std::string_view body) const;
  int GetCallId() const { return callId_; }

  static std::string BuildJSON(std::optional<std::string_view> errorCode, std::optional<std::string_view> errorDetail,
                               std::string_view body);

 private:
  TembrilSystemCallback::OnSuccess onSuccessHandler_;
  TembrilSystemCallback::OnError onErrorHandler_;
  int callId_;
  std::function<void(std::function<void()>)> queueOnMainThread_;
};

}  // namespace game
