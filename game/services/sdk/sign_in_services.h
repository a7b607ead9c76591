// Tokens by which other providers vouch for the player. A sign-in that does not succeed fails with a SignInException.
#pragma once

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

// Its message is shown to the player, inside a text of ours.
class SignInException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

namespace AppleService {

Task<std::string> Login(std::optional<std::string> idToken);  // one that is known already ends it at once

}  // namespace AppleService

namespace GoogleSigninService {

Task<std::string> GetIdToken();  // signs out again, whatever the outcome
void SignOut();

}  // namespace GoogleSigninService

namespace LINEService {

Task<std::string> Login(bool forceLogout);  // an access token; `forceLogout` lets the player choose another account
Task<> Logout();

}  // namespace LINEService

// By the browser, with a proof key (RFC 7636). One at a time: a new one cancels the one before.
namespace TwitterV2Service {

inline constexpr std::string_view CALLBACK_URL = "kestrova://twitter";

Task<std::string> GetAccessTokenAsync();
void Cancel();
void SetInBrowser(bool isInBrowser);                 // meanwhile the wait for his answer stands still
JsonNode GetUserInfo(std::string_view accessToken);  // blocks; missing on any failure
std::string CreateRandomHash(size_t size);           // 64 hexadecimal digits

}  // namespace TwitterV2Service

// Where players show each other their rank.
namespace GooglePlayService {

inline constexpr std::string_view FLAG_KEY = "Sign in to Play Service";
inline constexpr std::string_view AUTO_SIGN_IN_FLAG_KEY = "Auto sign in to Play Service";

void Init();
bool isConnect();
void Login(std::function<void(bool success)> callback);
void LoadAchievement();
void UnlockRankAchievement(int rank);
void ShowAchievementUI();

bool CheckSigninFlag();      // he was signed in when the program last saved
bool CheckAutoSigninFlag();  // he has never been seen signed out
void UpdateSigninFlag(bool state);

}  // namespace GooglePlayService
}  // namespace game
