/*
 * Obtains a session by one of several flows and hands it to the UserManager. A request of the
 * service becomes a flow, which Follow runs on a Login object that gathers the session and the
 * platform's player id; the two must agree before the session is used. Steps report failure by
 * throwing, OutcomeOf turns that into an APIError, and Run passes the outcome to one of the
 * callbacks. Marks in UserPrefs outlive the program, so an interrupted change of device goes on at
 * the next login. The renewal of the token shares the helpers but needs no Login.
 */
#include "game/services/data/auth_service.h"

#include "engine/base/lenient_json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/loggers.h"
#include "game/definitions/app/app_model.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/services/sdk/tembril_calls.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/device_identity.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "game/services/server/session_cache.h"

namespace game {

// An answer without "is_block" counts as not blocked. The spelling "countory" is part of the keys
// that are looked up, so it has to stay as the answer has it.
IPCheckModel::IPCheckModel(const JsonNode& node)
    : IsBlock(AppModel::ParseJSONValue(node, "is_block", false)),
      CountoryCode(node["countory_code"].Value()),
      CountoryName(node["countory_name"].Value()) {}

// TutorialStatus stays without a value when the key is absent, so "not told" can be distinguished
// from an empty status.
DeviceLink::DeviceLink(const JsonNode& node) : ResultMessageList(node, CurrentRewardReader()) {
  if (node.Has("tutorial_status")) TutorialStatus = node["tutorial_status"].Value();
}

namespace {

// The steps below fail with an APIErrorException or a TembrilException.

[[noreturn]] void Refuse(APIStatus status, std::string message) {
  throw APIErrorException(APIError(status, std::move(message)));
}

// Takes the call by value, so that the coroutine owns it while it waits.
Task<std::string> AskForPlayerId(TembrilCall call) {
  const std::string json = co_await call.SendAsync();
  const JsonNode answer = ParseOrMissing(json);
  if (answer == nullptr) Refuse(APIStatus::JSON_INVALID, "PlayerIdを取得できません。");
  co_return std::string(answer["player_id"].Value());
}

// An empty token counts as a broken answer, so callers get either a token with content or an
// exception.
Task<std::string> AskForLinkageToken() {
  const std::string json = co_await TembrilGameServerLinkage::GetLinkagePlayerToken().SendAsync();
  const std::string token = ParseOrMissing(json)["tembril_player_game_linkage_token"].Value();
  if (token.empty()) throw APIErrorException(APIStatus::JSON_INVALID);
  co_return token;
}

// Joins the callbacks of a request to a task: either callback completes the same source. It is no
// coroutine, so the request is sent before the function returns.
Task<ImmutableSessionModel> AskForSession(const APIRequest& request) {
  CompletionSource<ImmutableSessionModel> source;
  request.Send([source](const JsonNode& data) { source.SetResult(ServerClient::ReadSession(data)); },
               APIRequest::FailureOf(source.GetTask().Operation()));
  return source.GetTask();
}

// What is told of a step that has failed; nothing when it has not.
Task<std::optional<APIError>> OutcomeOf(Task<> step, bool reportsSdkErrors) {
  try {
    co_await step;
    co_return std::nullopt;
  } catch (const APIErrorException& error) {
    co_return error.APIError;
  } catch (const TembrilException& error) {
    const TembrilError cause = error.TembrilError.value_or(TembrilError());
    // A lost network is no defect of the program and is not logged. Login asks for the other SDK
    // errors to be logged, the token renewal does not.
    if (reportsSdkErrors && cause.ResponseCode != TembrilError::NETWORK_FAILURE) CrashReportHelper::LogException(error);
    co_return APIError(cause);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    co_return APIError(APIStatus::UNREGISTER_ERROR);
  }
}

}  // namespace

Task<std::string> SignIn(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout,
                         SignInPurpose purpose) {
  Task<std::string> signingIn;
  // LINE and Apple keep this pattern, which passes the provider's words on as they are. With the
  // pattern for Twitter, "timeout" ends up in brackets below a sentence of explanation.
  std::string_view wording = "{0}";
  switch (type) {
    case ChangeDeviceType::LINE:
      signingIn = LINEService::Login(forceLogout);
      break;
    case ChangeDeviceType::APPLE:
      signingIn = AppleService::Login(std::move(token));
      break;
    case ChangeDeviceType::TWITTER:
      signingIn = TwitterV2Service::GetAccessTokenAsync();
      wording = "X連携に失敗しました。\n\n[{0}]";
      break;
    case ChangeDeviceType::GOOGLE:
      signingIn = GoogleSigninService::GetIdToken();
      wording = purpose == SignInPurpose::LINK ? "Googleの連携に失敗しました。\n\n[{0}]"
                                               : "Google連携に失敗しました。\n\n[{0}]";
      break;
  }
  // The switch has just chosen the task; waiting for it here gives failures of all four providers
  // the same status.
  try {
    co_return co_await signingIn;
  } catch (const std::exception& error) {
    Refuse(APIStatus::CHANGE_DEVICE_TYPE_LOGIN_ERROR,
           ErrorMessageGenerator::GetPluginError(Format(wording, {error.what()})));
  }
}

namespace {

// The server has understood the request and will never grant it.
bool IsRefusal(APIStatus status) {
  // Goes by the name of the enumerator: ERRORS_COUNTRY is a refusal, JSON_INVALID is not. Renaming
  // a status can therefore change whether an activate token is kept.
  return EnumName(status).starts_with("ERRORS_") && status != APIStatus::ERRORS_CUSTOMIZE;
}

// The ways to a session. Each ends with the session and the id of the platform's player.
class Login {
 public:
  Task<> ThisDevice(bool forceCreate);
  Task<> ChangeDevice(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout);
  Task<> ResumeChangeDevice(std::string activateToken);
  Task<> WithUserId(std::int64_t userId);
  Task<> JoinPlatform();
  Task<> Succeed();

 private:
  Task<> KnownDevice(bool forceCreate);
  Task<> CreateNewUser();
  bool Reuse(const std::string& userId, bool needsPassphrase);
  // Not a coroutine: AskForSession has used the request before Keep waits, so no coroutine frame
  // holds on to the reference.
  Task<> Take(const APIRequest& request) { return Keep(AskForSession(request)); }
  Task<> Keep(Task<ImmutableSessionModel> asking) { session_ = co_await asking; }
  Task<> RegisterTembrilPassphrase();

  // Begins as the stored identity, whose UUID and salt the first requests need, and is replaced as
  // a whole by Keep or Reuse.
  ImmutableSessionModel session_ = DeviceIdentity::Current();
  // Empty until the platform has answered. Without account mode it may stay so, which is why the
  // comparisons with the session's user are skipped there.
  std::string tembrilPlayerId_;
};

Task<> Login::ThisDevice(bool forceCreate) {
  // Must come before the look at the UUID: a damaged identity could otherwise lead to
  // CreateNewUser, and the player would start anew beside his old account.
  if (DeviceIdentity::IsLost()) {
    Refuse(AuthService::CREDENTIALS_DAMAGED,
           "この端末に保存されているログイン情報が破損しているため、ログインできません。\n"
           "データ引継ぎをおこなうか、お問い合わせください。");
  }
  return session_.HaveValidUUID() ? KnownDevice(forceCreate) : CreateNewUser();
}

// Replaces the session on a hit and leaves it untouched otherwise. A caller that goes on to
// register the passphrase has to ask for a session that has one.
bool Login::Reuse(const std::string& userId, bool needsPassphrase) {
  const auto cached =
      SessionReuseService::Reuse(APIClock::Now(), {userId, session_.UUID, session_.Salt, needsPassphrase});
  if (cached) session_ = *cached;
  return cached.has_value();
}

Task<> Login::KnownDevice(bool forceCreate) {
  const bool wasChangingDevice = UserPrefs::ExistTembrilChangeDeviceStartedFlag();
  // The flag means that a registration of the passphrase was cut short. A cached session is
  // accepted below without a passphrase, so a new one is requested for the registration at the
  // end.
  forceCreate |= wasChangingDevice;
  TitleHangTracker::Track("Will RetrieveTembrilPlayerStatus");
  tembrilPlayerId_ = co_await AskForPlayerId(TembrilUserToken::GetPlayerStatus());
  TitleHangTracker::Track("Did RetrieveTembrilPlayerStatus");

  if (forceCreate || !Reuse(tembrilPlayerId_, false)) {
    TitleHangTracker::Track("Will RetrieveSession");
    co_await Take(
        Endpoints::SessionAPI(session_.UUID, session_.Salt, PushNotificationManager::PushToken(), forceCreate));
    TitleHangTracker::Track("Did RetrieveSession");
  }
  if (!wasChangingDevice) co_return;
  co_await RegisterTembrilPassphrase();
}

Task<> Login::CreateNewUser() {
  // Asked first, so that a blocked country leaves the login data of the platform as they were.
  const IPCheckModel country = co_await Endpoints::AuthIPCheckAPI().SendAsync<IPCheckModel>();
  if (country.IsBlock) throw APIErrorException(APIStatus::ERRORS_COUNTRY);

  TembrilUserToken::ClearDeviceLoginData();
  tembrilPlayerId_ = co_await AskForPlayerId(TembrilUserToken::CreatePlayer());

  std::string linkageToken;
  try {
    linkageToken = co_await AskForLinkageToken();
  } catch (const TembrilException&) {
    // Logged here to name the step that failed; the bare throw then passes on the original error
    // with its details.
    CrashReportHelper::LogException(TembrilException("TembrilGameServerLinkage.GetLinkagePlayerToken Failed"));
    throw;
  }
  co_await Take(Endpoints::UuidAPI(tembrilPlayerId_, linkageToken, PushNotificationManager::PushToken()));
  co_await PushNotificationManager::UnsubscribeAllOperatingTopics();
}

Task<> Login::ChangeDevice(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout) {
  const std::string credential = co_await SignIn(type, std::move(token), forceLogout, SignInPurpose::LOGIN);
  const JsonNode added = co_await Endpoints::AddDeviceAPI(type, credential).SendAsync();
  if (!added.Has("activate_token")) throw APIErrorException(APIStatus::JSON_INVALID);

  co_await ResumeChangeDevice(std::string(added["activate_token"].Value()));
  co_await PushNotificationManager::UnsubscribeAllOperatingTopics();
}

Task<> Login::ResumeChangeDevice(std::string activateToken) {
  // Stored before the request, so that RetrieveSession can go on from here if the program ends
  // during it.
  UserPrefs::SetChangeDeviceActivateToken(activateToken);
  try {
    co_await Take(Endpoints::ActivateDeviceAPI(activateToken, PushNotificationManager::PushToken()));
  } catch (const APIErrorException& error) {
    // Other failures, such as JSON_INVALID, keep the token for another try.
    if (IsRefusal(error.APIError.Status)) UserPrefs::DeleteChangeDeviceActivateToken();  // it would block every login
    throw;
  }
  UserPrefs::DeleteChangeDeviceActivateToken();
  SessionCache::Clear();  // of the former player: from here on this device is another's, whatever fails
  co_await RegisterTembrilPassphrase();
}

Task<> Login::WithUserId(std::int64_t userId) {
  constexpr int minutesOfADay = 1440;
  // The passphrase is required even of a cached session, because the registration below refuses to
  // work without it.
  if (!Reuse(NumberText(userId), true)) {
    co_await Take(Endpoints::CreateSessionAPI(userId, PushNotificationManager::PushToken(), minutesOfADay));
  }
  co_await RegisterTembrilPassphrase();
}

// Makes the session's player the platform's player on this device.
Task<> Login::RegisterTembrilPassphrase() {
  constexpr int maxRetries = 5;
  TitleHangTracker::Track("Will RegisterTembrilPassphrase");
  // Up to six tries, with retries running from 0 to 5 and a pause between them; the sixth failure
  // is thrown on. Just platform errors are tried again: an unreadable answer is an
  // APIErrorException and leaves at once. Without account mode the body does not run.
  for (int retries = 0; !ServerClient::IsWithoutAccountMode(); ++retries) {
    if (session_.TembrilPassphrase.empty()) {
      Refuse(APIStatus::TEMBRIL_ERROR,
             "データ引継ぎに失敗しました。再度設定を行い、データ引継ぎをおこなってください。");
    }
    // Set before the call and deleted after its success. If the program ends in between, or the
    // tries run out, KnownDevice finds the flag and registers again.
    UserPrefs::SaveTembrilChangeDeviceStartedFlag();
    try {
      tembrilPlayerId_ = co_await AskForPlayerId(TembrilUserToken::CreatePlayerFromPassphraseWithPlayerId(
          static_cast<std::int32_t>(session_.UserId), session_.TembrilPassphrase));
      UserPrefs::DeleteTembrilChangeDeviceStartedFlag();
      break;
    } catch (const TembrilException&) {
      if (retries == maxRetries) throw;
    }
    // Stands after the handler because C++ allows no co_await inside a catch block.
    co_await Delay(1);
  }
  TitleHangTracker::Track("Did RegisterTembrilPassphrase");
}

// The platform may have forgotten this device, and taken it for a new one.
Task<> Login::JoinPlatform() {
  // The ids are compared as text: user 42 matches the player "42".
  if (ServerClient::IsWithoutAccountMode() || NumberText(session_.UserId) == tembrilPlayerId_) co_return;
  if (session_.TembrilPassphrase.empty()) throw APIErrorException(APIStatus::MISMATCH_PLAYERID);
  co_await RegisterTembrilPassphrase();
}

Task<> Login::Succeed() {
  const std::string userId = NumberText(session_.UserId);
  // Checked again after JoinPlatform, since a registration can bring an id other than the expected
  // one. The UserManager must not begin with a session of a different player.
  if (!ServerClient::IsWithoutAccountMode() && userId != tembrilPlayerId_)
    throw APIErrorException(APIStatus::MISMATCH_PLAYERID);
  co_await UserManager::Instance().InitWithSession(session_);
  CrashReportHelper::SetUserId(userId);
}

using Flow = std::function<Task<>(Login&)>;

Task<> Follow(Flow flow) {
  // Lives in this coroutine's frame, so the member coroutines can use the object across their
  // waits.
  Login login;
  co_await flow(login);
  co_await login.JoinPlatform();
  co_await login.Succeed();
}

Task<> Run(Flow flow, AuthService::Success success, APIFailure failure) {
  // The callbacks run after OutcomeOf has finished, so what they throw is not mistaken for a
  // failed login.
  const std::optional<APIError> error = co_await OutcomeOf(Follow(std::move(flow)), true);
  if (error && failure) failure(*error);
  if (!error && success) success();
}

}  // namespace

// Owns the running coroutine; when the last pointer to it goes, the task goes too.
struct AuthService::Attempt {
  // Nothing of the service is touched once the flow runs: it may end at once, and its callback destroy the service.
  static void Start(AuthService& service, Flow flow, Success success, APIFailure failure) {
    // The local pointer keeps the attempt alive while Run starts. If the flow ends at once and its
    // callback destroys the service, the assignment below still has an object to write to.
    const auto attempt = service.attempt_ = std::make_shared<Attempt>();
    attempt->task = Run(std::move(flow), std::move(success), std::move(failure));
  }

  Task<> task;
};

AuthService::AuthService() = default;
AuthService::~AuthService() = default;

void AuthService::Reset() {
  attempt_.reset();
}

void AuthService::RetrieveSession(bool forceCreate, Success success, APIFailure failure) {
  const auto flow = [forceCreate](Login& login) {
    // An unfinished change of device goes first, and forceCreate has no effect on it.
    if (const auto token = UserPrefs::ChangeDeviceActivateToken()) return login.ResumeChangeDevice(*token);
    return login.ThisDevice(forceCreate);
  };
  Attempt::Start(*this, flow, std::move(success), std::move(failure));
}

void AuthService::RetreiveSessionWithChangeDeviceType(ChangeDeviceType type, std::optional<std::string> token,
                                                      bool forceLogout, Success success, APIFailure failure) {
  Reset();
  // A number outside the enumeration has no name. This is thrown to the caller and does not reach
  // `failure`; the attempt before has been ended already.
  if (EnumName(type).empty())
    throw std::invalid_argument("Invalid ChangeDeviceType: " + NumberText(static_cast<int>(type)));
  const auto flow = [=](Login& login) { return login.ChangeDevice(type, token, forceLogout); };
  Attempt::Start(*this, flow, std::move(success), std::move(failure));
}

void AuthService::RetrieveSessionWithUserId(std::int64_t userId, Success success, APIFailure failure) {
  // Thrown before Start, so an attempt under way goes on.
  if (ServerClient::Env().Mode() == AppMode::PRODUCT) throw std::logic_error("プロダクション版では利用できません");
  Attempt::Start(
      *this, [userId](Login& login) { return login.WithUserId(userId); }, std::move(success), std::move(failure));
}

namespace UpdateTembrilTokenService {
namespace {

struct Running {
  std::shared_ptr<Task<>> task;
};

Task<> Renew() {
  const std::string token = co_await AskForLinkageToken();
  co_await Endpoints::UpdateTembrilTokenAPI(token).SendAsync();
}

Task<> RenewAndTell(Callback callback) {
  // The callback below is told of success too, as an empty optional.
  const std::optional<APIError> error = co_await OutcomeOf(Renew(), false);
  if (callback) callback(error);
}

}  // namespace

void Update(Callback callback) {
  // Replacing the stored pointer drops the run before. The local copy is needed for the case that
  // the new run ends at once and its callback calls Stop or Update.
  const auto task = LoopState<Running>().task = std::make_shared<Task<>>();
  *task = RenewAndTell(std::move(callback));
}

void Stop() {
  LoopState<Running>().task.reset();
}

}  // namespace UpdateTembrilTokenService
}  // namespace game
