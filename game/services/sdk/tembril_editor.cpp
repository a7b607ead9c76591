/*
 * Lets named functions stand in for the SDK's operations and carries their answers back to the
 * callbacks of a call. Register files a function under "type.function"; CallTembrilEditor looks it
 * up, runs it on the calling thread and turns to the fallback when that fails. A function may
 * answer later or from a worker through a PlatformDelegate, which posts to the main thread. The
 * table belongs to the loop state, so registration has to come before the call in the same loop.
 */
#include "game/services/sdk/tembril_editor.h"

#include <map>

#include "engine/base/lenient_json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "engine/run/workers.h"

namespace game {
namespace TembrilEditorCaller {
namespace {

// A multimap, so that a second registration under the same name is kept and can be reported; a
// plain map would hide it. Being a type of its own, it also gets its own slot in LoopState.
struct Functions : std::multimap<std::string, Function> {};

std::string FullName(std::string_view typeName, std::string_view functionName) {
  return Format("{0}.{1}", {typeName, functionName});
}

bool TryCall(std::string_view typeName, std::string_view functionName, const JsonNode& arguments) {
  const auto [first, end] = LoopState<Functions>().equal_range(FullName(typeName, functionName));
  if (first == end) return false;
  if (std::next(first) != end) {
    LogWarning(Format("<color=red>Ambigous Method: {0}</color>", {functionName}));
    return false;
  }
  try {
    first->second(arguments);
    // True means that the function returned, not that the operation succeeded: its answer comes
    // separately.
    return true;
  } catch (const std::exception& error) {
    LogWarning(Format("<color=red>Exception occurred</color>: {0}: {1}",
                      {functionName, *error.what() ? error.what() : "no message"}));
    return false;
  }
}

}  // namespace

void Register(std::string_view typeName, std::string_view functionName, Function function) {
  LoopState<Functions>().emplace(FullName(typeName, functionName), std::move(function));
}

void CallTembrilEditor(std::string_view typeName, std::string_view functionName, const JsonNode& arguments,
                       const std::function<void()>& fallback) {
  // A function that throws halfway counts as not called, so the fallback may run after part of its
  // work is done.
  if (TryCall(typeName, functionName, arguments) || !fallback) return;
  LogInfo("Calling (dummy) fallback");
  try {
    fallback();
  } catch (const std::exception&) {
    LogWarning("Unable to call fallback");
  }
}

void RunAsync(std::function<void()> action) {
  GameWorkers().Run([action = std::move(action)] {
    try {
      action();
    } catch (const std::exception& error) {
      LogWarning(Format("Exception while running an Async action: {0}", {error.what()}));
    }
  });
}

}  // namespace TembrilEditorCaller

PlatformDelegate::PlatformDelegate(TembrilSystemCallback::OnSuccess onSuccess, TembrilSystemCallback::OnError onError,
                                   int callId)
    : onSuccessHandler_(std::move(onSuccess)),
      onErrorHandler_(std::move(onError)),
      callId_(callId),
      queueOnMainThread_([home = MainThread()](std::function<void()> action) { home->Post(std::move(action)); }) {
  if (!onSuccessHandler_) LogWarning("<color=red>no on success handler registered!!</color>");
  if (!onErrorHandler_) LogWarning("<color=red>no on error handler registered!!</color>");
}

void PlatformDelegate::OnSuccess(std::string body) const {
  if (!onSuccessHandler_) return LogWarning("<color=red>no on success handler registered</color>");
  // The handler is copied into the action, which may run after this delegate is gone.
  queueOnMainThread_([handler = onSuccessHandler_, body = std::move(body)] { handler(body); });
}

void PlatformDelegate::OnError(int responseCode, std::optional<std::string_view> errorCode,
                               std::string_view body) const {
  if (!onErrorHandler_) return LogWarning("<color=red>no on error handler registered</color>");
  const TembrilError error(responseCode, BuildJSON(errorCode, std::nullopt, body));
  queueOnMainThread_([handler = onErrorHandler_, error] { handler(error); });
}

std::string PlatformDelegate::BuildJSON(std::optional<std::string_view> errorCode,
                                        std::optional<std::string_view> errorDetail, std::string_view body) {
  JsonNode json = ParseOrMissing(body);
  // A body that is no object, such as [1], is replaced by an empty one, so the fields below have
  // somewhere to go: with the code "X" the result is {"error_code":"X"}.
  if (json.Kind() != JsonKind::Object) json = JsonNode::Object();
  if (errorCode) json.Set("error_code", *errorCode);
  if (errorDetail) json.Set("error_detail", JsonNode::Object({{"message", *errorDetail}}));
  return json.Write(JsonScalars::Typed);
}

}  // namespace game
