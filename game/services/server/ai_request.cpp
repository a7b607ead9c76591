/*
 * Sends one question to an advice service and turns whatever happens into an AIAnswer. The
 * question is written as JSON, zipped and enciphered with the service's key; the reply goes the
 * opposite way with the same key. Failures to send, failed calls and unreadable replies each
 * become an error in the answer, so the awaiting caller has no exception to handle from them.
 */
#include "game/services/server/ai_request.h"

#include "engine/base/lenient_json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/net/loopback.h"
#include "game/base/crash_report.h"
#include "game/base/text/aes_utils.h"
#include "game/services/server/app_api.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

APIError CreateAPIError(const HttpCall& call) {
  if (call.ResponseCode() == 400) {
    const JsonNode status = ParseOrMissing(call.Body())["status"];
    const APIError told(APIStatusHelper::ConvertStatus(status.Value()));
    // A 400 may carry the service's own status, which says more than the general messages below.
    // It counts only if it is present and converts to an error.
    if (status && told.IsError()) return told;
  }
  if (call.Result() == HttpResult::ConnectionError) {
    return {APIStatus::WEB_EXCEPTION, std::string(ErrorMessageGenerator::NETWORK_ERROR_MESSAGE)};
  }
  return {APIStatus::WEB_EXCEPTION, "通信に失敗しました。\n\n" + NumberText(call.ResponseCode())};
}

bool IsTimeout(const HttpCall& call) {
  const std::string reason = ToLower(call.Error());
  // The result has no value for a timeout, so it is recognised by the wording of the error, in
  // lower case to match any capitals.
  return call.Result() == HttpResult::ConnectionError && (Contains(reason, "timed out") || Contains(reason, "timeout"));
}

AIAnswer Read(const HttpCall& call, std::string_view key) {
  if (call.HasError()) return {.Error = CreateAPIError(call), .IsTimeout = IsTimeout(call)};
  try {
    return {.ResponseJSON = JsonNode::Parse(AESUtils::ToDecodeAndUnzip(call.Body(), key))};
  } catch (const std::runtime_error&) {
    // A wrong key, damaged data and malformed JSON all end up here and look alike to the caller.
    return {.Error = APIError(APIStatus::RESPONSE_TEXT_INVALID)};
  }
}

std::shared_ptr<HttpCall> Post(const AIRequest& request) {
  try {
    return GamePlatform().http->Send(
        {.method = "POST",
         .url = Secured(request.Service.Host + request.Path),
         .headers = request.Headers,
         .body = AESUtils::ToZipAndEncode(request.Question.Write(JsonScalars::Typed), request.Service.Key),
         .timeoutSeconds = request.TimeoutSeconds});
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    // Null tells SendAIRequest that nothing was sent, so there is no call to await.
    return nullptr;
  }
}

}  // namespace

Task<AIAnswer> SendAIRequest(AIRequest request) {
  const std::shared_ptr<HttpCall> call = Post(request);
  if (!call) co_return AIAnswer{.Error = APIError(APIStatus::PARAMETER_INVALID)};
  // Held in a local so that the request counts as under way until the coroutine ends, reading of
  // the reply included.
  const Subscription counted = AppAPI::CountAsUnderWay();
  co_await call;
  co_return Read(*call, request.Service.Key);
}

AIRequest InferenceAIAPI(std::string_view composedId, std::string_view kifuMode, std::string_view kifu,
                         std::string_view masterData) {
  return {.Service = ServerClient::Settings().MoveScoring,
          .Path = "/v2/predict",
          .Question = JsonNode::Object(
              {{"composed_id", composedId}, {"kifu_mode", kifuMode}, {"kifu", kifu}, {"master_data", masterData}}),
          .Headers = {{"X-Encryption", "true"}, {"Content-Type", "application/json"}}};
}

}  // namespace game
