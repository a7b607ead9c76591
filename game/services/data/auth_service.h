// Obtains a session for this device and its player, and hands it to the UserManager.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "game/definitions/app/session.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/services/server/api_request.h"

namespace game {

struct IPCheckModel {
  explicit IPCheckModel(const JsonNode& node);

  bool IsBlock;
  std::string CountoryCode, CountoryName;
};

// What linking the account to a sign-in provider has brought.
struct DeviceLink {
  explicit DeviceLink(const JsonNode& node);

  std::optional<std::string> TutorialStatus;
  ResultMessageListModel ResultMessageList;
};

// The provider's proof of who the player is. A failure is an APIErrorException in his words.
enum class SignInPurpose { LOGIN, LINK };
Task<std::string> SignIn(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout,
                         SignInPurpose purpose);

// One attempt at a time: a new one, and destroying the service, ends the one before in silence. One of the two
// callbacks is called, unless the server answers with one of the program-wide events. They may destroy the service.
class AuthService {
 public:
  using Success = std::function<void()>;
  // The player has an account that this device has forgotten: asking again is of no use, moving it is.
  static constexpr APIStatus CREDENTIALS_DAMAGED = APIStatus::EXCEPTION;

  AuthService();
  ~AuthService();

  // Goes on with an interrupted change of device, logs a known device in, or makes a new player.
  void RetrieveSession(bool forceCreate, Success success, APIFailure failure);
  // Moves an account to this device. `token` is an id token that Apple has given before; `forceLogout` is for LINE.
  void RetreiveSessionWithChangeDeviceType(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout,
                                           Success success, APIFailure failure);
  void RetrieveSessionWithUserId(std::int64_t userId, Success success, APIFailure failure);  // not in the mode PRODUCT
  void Reset();

 private:
  struct Attempt;
  std::shared_ptr<Attempt> attempt_;
};

// Gets a new token from the platform, by which the game server knows that the player is who he claims to be.
namespace UpdateTembrilTokenService {

using Callback = std::function<void(const std::optional<APIError>& error)>;

void Update(Callback callback);  // a run under way ends without its callback
void Stop();

}  // namespace UpdateTembrilTokenService
}  // namespace game
