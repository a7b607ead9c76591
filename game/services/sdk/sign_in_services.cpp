/*
 * Obtains sign-in tokens and handles the achievements of the games service. Apple, Google and LINE
 * go through the platform's signIns, and their various failures are turned into a SignInException.
 * Twitter goes through the browser: GetAccessTokenAsync opens the consent page, polls a preference
 * for the address that leads back, checks it and exchanges its code for a token over HTTP. Its
 * running attempt and the loaded achievements live in LoopState, each under a type of its own.
 * UnlockRankAchievement works on that loaded list, so LoadAchievement has to have finished before
 * it.
 */
#include "game/services/sdk/sign_in_services.h"

#include "engine/base/crypt.h"
#include "engine/base/lenient_json.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/net/loopback.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/text/url_utils.h"
#include "game/definitions/app/application_env.h"
#include "game/services/sdk/tembril.h"

namespace game {

Task<std::string> AppleService::Login(std::optional<std::string> idToken) {
  if (idToken) co_return *idToken;
  const SignIns::AppleUser user = co_await GamePlatform().signIns->LoginApple();
  if (!user.error.empty()) throw SignInException(user.error);
  if (user.idToken.empty()) throw SignInException("id_token is null");
  co_return user.idToken;
}

Task<std::string> GoogleSigninService::GetIdToken() {
  std::string token, reason = "id_token is null";
  // The error is kept as text instead of passing through, so that SignOut below runs on both
  // paths. After a throw the token is still empty, and `reason` becomes the message.
  try {
    token = co_await GamePlatform().signIns->LoginGoogle(TembrilInitializer::Settings().GoogleClientId);
  } catch (const std::exception& error) {
    reason = error.what();
  }
  SignOut();
  if (token.empty()) throw SignInException(reason);
  co_return token;
}

void GoogleSigninService::SignOut() {
  GamePlatform().signIns->LogoutGoogle();
}

Task<std::string> LINEService::Login(bool forceLogout) {
  if (forceLogout) {
    co_await Logout();
  }
  const SignIns::LineResult result =
      co_await GamePlatform().signIns->LoginLine(TembrilInitializer::Settings().LineChannelId);
  if (result.code == "SUCCESS") co_return result.accessToken;
  // "CANCEL" and an empty code get fixed words; any other code is shown with its plus signs as
  // spaces, "a+b" as "a b".
  throw SignInException(result.code == "CANCEL" ? "login canceled"
                        : result.code.empty()   ? "unknown"
                                                : Replace(result.code, "+", " "));
}

Task<> LINEService::Logout() {
  return GamePlatform().signIns->LogoutLine(TembrilInitializer::Settings().LineChannelId);
}

namespace TwitterV2Service {
namespace {

constexpr std::string_view PERSISTENT_KEY = URLSchemeManager::COLLABO_INFO_KEY;

struct Running : CancellationSource {};
struct Asking {
  bool isInBrowser = false;
};

// The address by which the browser has led back to the program.
Task<std::string> PollingCallbackFromTwitter(CancellationToken token) {
  // Ends after ten polls that found nothing. The count stands still while isInBrowser is set, so
  // the time the player spends there does not use up the wait; cancelling the token still reaches
  // the Delay.
  for (int poll = 0; poll < 10;) {
    co_await Delay(1, token);
    if (LoopState<Asking>().isInBrowser) continue;
    ++poll;
    Preferences& preferences = *GamePlatform().preferences;
    // Several addresses are separated by commas, and only the first is used: "a,b" gives "a".
    // Without a comma find gives npos, and the whole text is taken.
    const std::string urls = preferences.GetString(PERSISTENT_KEY), first = urls.substr(0, urls.find(','));
    // Removed as soon as it is read, so an address serves one attempt at most.
    preferences.DeleteKey(PERSISTENT_KEY);
    if (!first.empty()) co_return first;
  }
  throw SignInException("Timeout");
}

// Takes the code out of the address, with an absent parameter read as empty text. The provider's
// own error comes first, as its message says more than a missing code. The state must equal the
// one sent, which ties the address to this very attempt.
std::string CodeOfRedirect(const std::string& redirect, const std::string& state) {
  const auto value = [&](std::string_view key) { return UrlUtils::GetQuery(redirect, key).value_or(""); };
  if (!value("error").empty()) throw SignInException(value("error"));
  if (value("state") != state) throw SignInException("Invalid state");
  if (value("code").empty()) throw SignInException("Invalid code");
  return value("code");
}

// Sends the plain verifier along with the code. The provider hashes it and compares the result
// with the challenge from the consent page, so the code is of no use without it.
Task<std::string> Exchange(std::string code, std::string verifier, CancellationToken token) {
  const SdkSettings& settings = TembrilInitializer::Settings();
  const std::shared_ptr<HttpCall> call = GamePlatform().http->Send(
      {.method = "POST",
       .url = Secured(settings.TwitterApiHost + "/2/oauth2/token"),
       .headers = {{"Content-Type", "application/x-www-form-urlencoded;charset=UTF-8"}},
       .body = Format("grant_type=authorization_code&client_id={0}&redirect_uri={1}&code={2}&code_verifier={3}",
                      {settings.TwitterClientId, CALLBACK_URL, code, verifier})});
  co_await WithToken(call, token);
  const std::string accessToken = ParseOrMissing(call->Body())["access_token"].Value();
  if (!call->HasError() && !accessToken.empty()) co_return accessToken;
  // The details go to the crash report; the player is shown the shorter message below.
  CrashReportHelper::LogException(SignInException("The code was not exchanged for a token. " + call->Error()));
  throw SignInException("Failed to get token");
}

}  // namespace

Task<std::string> GetAccessTokenAsync() {
  // Has to come before the token is fetched, or this attempt would cancel itself. It also clears
  // an address left over from an earlier attempt.
  Cancel();
  const CancellationToken token = LoopState<Running>().Token();
  // The sizes count random bytes, not characters. Both results are 64 digits long, and so the
  // verifier is within the 43 to 128 characters that RFC 7636 allows.
  const std::string state = CreateRandomHash(32), verifier = CreateRandomHash(128);
  const SdkSettings& settings = TembrilInitializer::Settings();
  // Only the hash of the verifier passes through the browser; the verifier itself stays here until
  // Exchange.
  GamePlatform().device->OpenUrl(
      Format("{0}/i/oauth2/authorize?response_type=code&client_id={1}&redirect_uri={2}&scope=tweet.read%20users.read"
             "&state={3}&code_challenge={4}&code_challenge_method=s256",
             {settings.TwitterHost, settings.TwitterClientId, CALLBACK_URL, state, ToBase64Url(Sha256(verifier))}));
  const std::string redirect = co_await PollingCallbackFromTwitter(token);
  co_return co_await Exchange(CodeOfRedirect(redirect, state), verifier, token);
}

void Cancel() {
  // A fresh source is in place before the old one is cancelled, so code that the cancelling wakes
  // already finds the new one.
  std::exchange(LoopState<Running>(), Running()).Cancel();
  GamePlatform().preferences->DeleteKey(PERSISTENT_KEY);
}

void SetInBrowser(bool isInBrowser) {
  LoopState<Asking>().isInBrowser = isInBrowser;
}

JsonNode GetUserInfo(std::string_view accessToken) {
  const std::shared_ptr<HttpCall> call =
      GamePlatform().http->Send({.url = Secured(TembrilInitializer::Settings().TwitterApiHost + "/2/users/me"),
                                 .headers = {{"Authorization", Format("Bearer {0}", {accessToken})}}});
  call->Wait();
  return call->HasError() ? nullptr : ParseOrMissing(call->Body());
}

std::string CreateRandomHash(size_t size) {
  return ToHex(Sha256(RandomBytes(size)));
}

}  // namespace TwitterV2Service

namespace GooglePlayService {
namespace {

struct Achievements : std::vector<Achievement> {};

GamesService& Games() {
  return *GamePlatform().games;
}

Task<> Authenticate(std::function<void(bool)> callback) {
  const bool success = co_await Games().Authenticate();
  if (callback) callback(success);
}

Task<> Load() {
  std::vector<Achievement> loaded = co_await Games().LoadAchievements();
  // Replaces the whole list once the load is complete; until then the earlier one stays in use.
  LoopState<Achievements>().swap(loaded);
}

}  // namespace

void Init() {
  Games().Activate();
}

bool isConnect() {
  return Games().IsAuthenticated();
}

void Login(std::function<void(bool success)> callback) {
  Forget(Authenticate(std::move(callback)));
}

void LoadAchievement() {
  if (isConnect()) Forget(Load());
}

void UnlockRankAchievement(int rank) {
  if (!isConnect()) return;
  for (Achievement& achievement : LoopState<Achievements>()) {
    // "ランク5" leaves "5", so it is unlocked from rank 5 on. A name that leaves no number is passed
    // over.
    const std::optional<int> needed = TryReadNumber<int>(Replace(achievement.name, "ランク", ""));
    if (achievement.isUnlocked || !needed || *needed > rank) continue;
    Games().Unlock(achievement.id);
    // Noted in the list as well, so the next call does not ask for the same unlock again before a
    // reload.
    achievement.isUnlocked = true;
  }
}

void ShowAchievementUI() {
  isConnect() ? Games().ShowAchievements() : LogInfo("Cannot show Achievements, not logged in");
}

bool CheckSigninFlag() {
  return GamePlatform().preferences->GetInt(FLAG_KEY) == 1;
}

bool CheckAutoSigninFlag() {
  // Stored the other way round: 0 stands for yes and 1 for no.
  return GamePlatform().preferences->GetInt(AUTO_SIGN_IN_FLAG_KEY) == 0;
}

void UpdateSigninFlag(bool state) {
  GamePlatform().preferences->SetInt(FLAG_KEY, state ? 1 : 0);
  // Signing out ends the automatic sign-in for good: a later call with true sets only the first
  // flag, and nothing here writes 0 again.
  if (!state) GamePlatform().preferences->SetInt(AUTO_SIGN_IN_FLAG_KEY, 1);
}

}  // namespace GooglePlayService
}  // namespace game
