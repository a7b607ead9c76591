// How a call of Tembril, the platform that knows the players and takes their money, has failed.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "game/base/names.h"

namespace game {

struct TembrilError {
  // The names of the failures that the SDK finds by itself, by response code.
  static constexpr std::string_view ERROR_401 = "SESSION_NOT_FOUND";
  static constexpr std::string_view ERROR_500 = "INTERNAL_SERVER_ERROR";
  static constexpr std::string_view ERROR_600 = "INTERNAL_CLIENT_ERROR";
  static constexpr std::string_view ERROR_601 = "LOGIC_ERROR";
  static constexpr std::string_view ERROR_602 = "ILLEGAL_ARGUMENT";
  static constexpr std::string_view ERROR_603 = "NETWORK_ERROR";
  static constexpr std::string_view ERROR_604 = "UNSUPPORTED_API_CALLED";
  static constexpr std::string_view ERROR_605 = "PLAYER_SESSION_CLOSED";
  static constexpr std::string_view ERROR_606 = "LOGOUT_CANCELLED";
  static constexpr std::string_view ERROR_1001 = "PURCHASING_FAILED";
  static constexpr std::string_view ERROR_1101 = "LOGIN_CANCELLED";
  static constexpr int NETWORK_FAILURE = 603;

  int ResponseCode = 0;   // an HTTP status, or from 600 on one of the SDK's own
  std::string ErrorCode;  // as "PURCHASING_CANCELLED"
  std::optional<std::string> ErrorDetailJSON;
  std::optional<std::string> ResponseBodyJSON;

  TembrilError() = default;
  TembrilError(int responseCode, std::string_view responseBodyJSON);  // any body gives a complete record

  int getErrorId() const;  // the SDK's number of ErrorCode; 0 when it has none
};

class TembrilException : public std::runtime_error {
 public:
  explicit TembrilException(const game::TembrilError& error);
  explicit TembrilException(const std::string& message) : std::runtime_error(message) {}

  std::optional<game::TembrilError> TembrilError;
};

}  // namespace game
