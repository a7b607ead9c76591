// A failure as the player is told of it: of the game server, of the network, or of the platform's SDK.
#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/services/server/api_status.h"

namespace game {

struct TembrilError;

// Why a transfer outside the game server's pipeline has failed.
NAMED_ENUM(WebExceptionStatus, Success, NameResolutionFailure, ConnectFailure, ReceiveFailure, SendFailure,
           PipelineFailure, RequestCanceled, ProtocolError, ConnectionClosed, TrustFailure, SecureChannelFailure,
           ServerProtocolViolation, KeepAliveFailure, Pending, Timeout, ProxyNameResolutionFailure, UnknownError,
           MessageLengthLimitExceeded, CacheEntryNotFound, RequestProhibitedByCachePolicy, RequestProhibitedByProxy);

struct APIError {
  std::uint64_t UserId = 0;  // of a banned player
  APIStatus Status = APIStatus::SUCCESS;
  std::string Message;          // to show; empty for SUCCESS and beside SpecialMessageJSON
  JsonNode SpecialMessageJSON;  // a maintenance notice that came as an object with "text"
  std::string Link;             // with ERRORS_CUSTOMIZE
  std::optional<WebExceptionStatus> WebException;
  JsonNode ReceivedNode;  // the answer that it was read from

  APIError() = default;
  explicit APIError(APIStatus status);  // with the status's own text
  APIError(APIStatus status, std::string message);
  explicit APIError(WebExceptionStatus exception);
  explicit APIError(const TembrilError& error);
  static APIError Parse(const JsonNode& answer);  // never raises

  bool IsError() const { return Status != APIStatus::SUCCESS; }
};

// How an awaited request fails.
class APIErrorException : public std::exception {
 public:
  explicit APIErrorException(game::APIError error);
  explicit APIErrorException(APIStatus status) : APIErrorException(game::APIError(status)) {}
  const char* what() const noexcept override { return what_.c_str(); }  // the status's name

  game::APIError APIError;

 private:
  std::string what_;
};

namespace ErrorMessageGenerator {

inline constexpr std::string_view API_SYSTEM_ERROR_MESSAGE =
    "エラーが発生しました。アプリを再起動するか、時間をおき再度お試しください。";
inline constexpr std::string_view TEMBRIL_ERROR_MESSAGE = "エラーが発生しました。時間をおき再度お試しください。";
inline constexpr std::string_view PLUGIN_ERROR_MESSAGE =
    "問題が発生しました。アプリを再起動するか、しばらくしてからもう一度お試しください。";
inline constexpr std::string_view CONTACT_MESSAGE =
    "解決しない場合、画面を撮影するか、お問い合わせコードをメモし、詳細をそえてお問い合わせください。";
inline constexpr std::string_view NETWORK_ERROR_MESSAGE =
    "通信エラーが発生しました。\nインターネット接続を確認していただくか、時間をおき再度お試しください。";

std::string GetAPIStatus(APIStatus status);  // empty for SUCCESS
std::string GetWebException(WebExceptionStatus exception);
std::string GetTembrilError(const TembrilError& error);
std::string GetPluginError(std::string_view errorCode);
std::string CreateMessage(std::string_view main, std::string_view second, std::string_view contactCode);

}  // namespace ErrorMessageGenerator

namespace APIStatusHelper {

bool IsPurchaseCanceled(const TembrilError& error);

}  // namespace APIStatusHelper
}  // namespace game
