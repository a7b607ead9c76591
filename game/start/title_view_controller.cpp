/*
 * Steers the title from the tap on its start button to the login callback. LogIn runs in two
 * stages, ObtainSession for the session and RetrieveUserData for the player's data, and goes back
 * to the first if the server refuses the session in the second. The requests of AuthService answer
 * through callbacks, which Authenticate turns into something a coroutine can wait for, with an
 * empty Outcome for success. Moving an account shares these parts but asks for its session in its
 * own way. The view exists only once Load has brought in its scene, and the conversation started
 * last is held in login_.
 */
#include "game/start/title_view_controller.h"

#include <utility>

#include "engine/base/number_text.h"
#include "engine/draw/texture.h"
#include "engine/run/loop_state.h"
#include "engine/run/scene.h"
#include "game/base/crash_report.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/decks/mode_rules.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/assets_initializer.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/device_identity.h"
#include "game/services/server/server_client.h"
#include "game/start/start_steps.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/cache_clear_service.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

// Across the titles of one run.
struct Titles {
  // The first ends the use of a debug user id; the second keeps the silent sign-in to the first
  // title of the run.
  bool hasLoggedInByDevice = false, hasCheckedGames = false;
};

// The words with which the page for changing devices names a provider. Its further word,
// "directMoveChangeDevicePage", is missing here because it leads to a link instead of a login.
constexpr std::pair<std::string_view, ChangeDeviceType> PROVIDERS[] = {
    {"newDeviceConnectLine", ChangeDeviceType::LINE},
    {"newDeviceConnectTwitter", ChangeDeviceType::TWITTER},
    {"newDeviceConnectApple", ChangeDeviceType::APPLE},
    {"newDeviceConnectGoogle", ChangeDeviceType::GOOGLE}};

std::optional<std::string> ValueOf(const WebViewResult& result, const std::string& key) {
  const auto found = result.values.find(key);
  return found == result.values.end() ? std::nullopt : std::optional(found->second);
}

// Whom a developer has chosen to be, until he has logged in as himself.
std::optional<std::int64_t> DebugUserId() {
  const ApplicationEnv::Settings& env = ServerClient::Settings().Env;
  if (env.Mode != AppMode::DEVELOPMENT || LoopState<Titles>().hasLoggedInByDevice) return std::nullopt;
  // Kept apart for each type of server. Without a readable number the login goes by the device.
  return TryReadNumber<std::int64_t>(UserPrefs::DebugUserId(EnumName(env.ServerType)));
}

// --- the service in which players show their achievements

void SignInToGames(bool showsAchievements) {
  using namespace GooglePlayService;
  // The argument is ignored and the connection asked about instead, so the flag that is stored
  // matches the real state after a failure too.
  const auto signedIn = [showsAchievements](bool) {
    UpdateSigninFlag(isConnect());
    if (showsAchievements && isConnect()) ShowAchievementUI();
  };
  isConnect() ? signedIn(true) : Login(signedIn);
}

void CheckGames() {
  using namespace GooglePlayService;
  Init();
  // The exchange hands back the old value while it sets the new one, so this is true once in a
  // run. A player who comes back to the title is not asked to sign in again, and only the flag is
  // refreshed.
  const bool isFirstTitle = !std::exchange(LoopState<Titles>().hasCheckedGames, true);
  if (isFirstTitle && !isConnect() && (CheckSigninFlag() || CheckAutoSigninFlag()))
    SignInToGames(false);
  else
    UpdateSigninFlag(isConnect());
}

}  // namespace

// The callbacks capture a bare this, and alerts or web pages may answer after the title has gone.
// The handle is tested at each call, and a late answer is dropped.
template <class Callback>
auto TitleViewController::WhileAlive(Callback callback) {
  return [title = Handle<TitleViewController>(this), callback](auto&&... arguments) {
    if (title) callback(arguments...);
  };
}

TitleViewController::TitleViewController(DisplayObjectContainer& container, bool autoStart,
                                         std::function<void()> loginCallback)
    : container_(&container), autoStart_(autoStart), loginCallback_(std::move(loginCallback)) {}

void TitleViewController::OnCreate() {
  RunTask(Load());
}

Task<> TitleViewController::Load() {
  // view_ is null until this has finished, which is why OnUpdate tests it.
  co_await GameScenes().Load(TitleView::SCENE_NAME, LoadMode::ADDITIVE);
  view_ = TitleView::Find();
  const std::uint64_t userId = UserPrefs::UserId();
  CrashReportHelper::SetUserId(NumberText(userId));
  TitleHangTracker::Activate(NumberText(userId));

  TitleView::Buttons buttons;
  buttons.start = WhileAlive([this] { SelectStart(); });
  // Uses nothing of this object, so it can do without WhileAlive.
  buttons.google = [] { SignInToGames(true); };
  buttons.data = WhileAlive([this] {
    OpenPage(Content::WEBVIEW_CHANGE_DEVICE_TITLE, StaticData::Instance().ChangeDeviceTitleURL,
             WhileAlive([this](const WebViewResult& result) { OnChangeDevicePageClosed(result); }));
  });
  buttons.support = WhileAlive(
      [this] { AlertsFactory::CreateSupport(WhileAlive([this](const auto&, int button) { OnSupport(button); })); });
  view_->Setup(userId, StaticData::Instance().TitleBanner.Banners(APIClock::Now()), std::move(buttons));
  safeAreaFooter_ = LayoutUtils::AddSafeAreaFooterAt(container_.Get());

  CheckGames();
  // Has to follow the view's Setup, which shows the buttons and texts that a login hides.
  if (autoStart_) SelectStart();
  // Runs on its own, so that the login need not wait for a logo.
  RunTask(LoadSeasonLogo());
}

Task<> TitleViewController::LoadSeasonLogo() {
  const std::string season = SkarvelSetting::SeasonId();
  if (season.empty()) co_return;
  const auto load = AssetBundleUtils::LoadSeasonlogo(season);
  co_await load;
  if (const auto logo = load->GetAsset<SpriteImage>()) view_->SetSeasonLogo(logo);  // not every season has one
}

void TitleViewController::OnUpdate() {
  if (!view_) return;
  // Read anew in each update, so whoever takes the lock or opens an alert need not know of the
  // title.
  view_->SetLockPanel(ApplicationLock::IsLocked() || MainSceneHelper::ExistedAlert() ||
                      MainSceneHelper::ExistedWebView());
}

void TitleViewController::OnDestroy() {
  // The footer was added for the container, which is not this title's own, so it has to be taken
  // out by hand. It is null if the title goes before Load has come that far.
  if (safeAreaFooter_) safeAreaFooter_->RemoveFromParent();
}

// --- logging in

void TitleViewController::SelectStart() {
  TitleHangTracker::Track("Did tap to START");
  login_ = LogIn();
}

// Takes two rounds at most. In the first, RetrieveUserData may return false for a session the
// server no longer knows, and a new one is obtained; in the second it may not, and tells the
// player instead.
Task<> TitleViewController::LogIn() {
  for (bool isRenewed = false;; isRenewed = true) {
    if (const bool isObtained = co_await ObtainSession(); !isObtained) co_return;
    if (const bool isFetched = co_await RetrieveUserData(!isRenewed); isFetched) co_return;
  }
}

// Asks until there is a session, or until an answer leaves nothing to try again. If the player has
// a session elsewhere and agrees to replace it, the next request goes out with forceCreate true.
Task<bool> TitleViewController::ObtainSession() {
  for (bool forceCreate = false;;) {
    const Outcome error = co_await RetrieveSession(forceCreate);
    if (!error) co_return true;
    view_->ShowUI(true);
    view_->SetStartable(true);  // an alert that leads elsewhere never comes back here
    // Set afresh by each failure, so the consent to replace another session holds for one request.
    // If that one fails for some different reason, the next is again made without force.
    forceCreate = APIStatusHelper::IsOtherSession(error->Status);
    // Perhaps on another device, or this world has lost him.
    const bool isDeleted = error->Status == APIStatus::ERRORS_MEMBER_DELETED;
    if (APIStatusHelper::IsMismatchPlayerId(error->Status)) {
      AlertsFactory::CreateMismatchPlayerId(*error);
      co_return false;
    } else if (error->Status == AuthService::CREDENTIALS_DAMAGED) {
      // Told without waiting, since no further try follows it here.
      Forget(TellAPIError(*error));
      co_return false;
    } else if (forceCreate || isDeleted) {
      Alert& question = isDeleted ? AlertsFactory::CreateBeginAnew(*error, nullptr)
                                  : AlertsFactory::CreateSessionExistOther(*error, nullptr);
      if (const int answer = co_await question.WaitUntilSelected(); answer != AlertIndex::POSITIVE) {
        Application::Quit();
        // Still needed after Quit, or the loop would go on to ask for a session that the player
        // has just declined.
        co_return false;
      }
      if (isDeleted) CacheClearService::ForgetPlayer();  // not before he has agreed
    } else {
      // Waits until the player has read it; otherwise the loop would send the next request behind
      // the alert.
      co_await TellAPIError(*error);
    }
  }
}

// Shared by the ways to a session. The input lock is a local of the coroutine, so it lasts until
// the answer has come, whichever of the two it is. An error is returned as a value, not thrown.
Task<TitleViewController::Outcome> TitleViewController::Authenticate(
    std::function<void(AuthService::Success, APIFailure)> ask) {
  const InputLock lock;
  const CompletionSource<Outcome> answered;
  ask([answered] { answered.SetResult(std::nullopt); },
      [answered](const APIError& error) { answered.SetResult(error); });
  const Outcome outcome = co_await answered.GetTask();
  co_return outcome;
}

// Hides the interface and leaves it hidden on success; ObtainSession brings it back after a
// failure.
Task<TitleViewController::Outcome> TitleViewController::RetrieveSession(bool forceCreate) {
  GooglePlayService::LoadAchievement();
  view_->SetStartable(false);
  view_->ShowUI(false);
  TitleHangTracker::Track("Will RetrieveSession");
  // Copies forceCreate, because this function may have returned before the request is made.
  return Authenticate([=, this](AuthService::Success success, APIFailure failure) {
    if (const auto userId = DebugUserId()) return authService_.RetrieveSessionWithUserId(*userId, success, failure);
    // Set when the request goes out, not when it succeeds, so one failed try by device also ends
    // the use of a debug id.
    LoopState<Titles>().hasLoggedInByDevice = true;
    authService_.RetrieveSession(forceCreate, success, failure);
  });
}

// False when the server does not know the session. It may have been that of the last run: the next login asks for
// another, or tells what has become of the player.
Task<bool> TitleViewController::RetrieveUserData(bool mayRenew) {
  TitleHangTracker::Track("Login Success");
  for (UserDataInitializeService service;;) {
    ApplicationLock::Lock();
    view_->SetStartable(false);
    // C++ allows no co_await inside a catch block. The handler therefore only starts the alert,
    // and the wait for its end comes after the block through this completion.
    const CompletionSource<> read;
    try {
      co_await service.Initialize(StaticData::Instance().UseCache);
      break;
    } catch (const std::exception& error) {
      const auto* refusal = dynamic_cast<const APIErrorException*>(&error);
      // Leaves the loop quietly for this one refusal, and only if the caller can renew the
      // session. Any other failure is shown, and the data is asked for again.
      if (mayRenew && refusal && refusal->APIError.Status == APIStatus::ERRORS_SESSION_INVALID) co_return false;
      view_->SetStartable(true);
      ShowFailure(std::current_exception(), [read] { read.SetResult(); });
    }
    co_await read.GetTask();
  }
  ApplicationLock::Unlock();
  BattleTransition::ResetStatus();  // it may have been another's
  // Comes last, because the title's work ends here; nothing after it touches the members.
  loginCallback_();
  co_return true;
}

Task<> TitleViewController::DownloadAssetBundles(bool isIntro) {
  if (!StaticData::Instance().TitleSetting.Image.empty()) view_->HideBanner();
  // A failed download is logged and told, and then begun again, as often as it takes. The refusal
  // of the folder is passed on instead, since another try would meet the same refusal.
  for (;;) {
    Task<> downloading = DownloadBundleViewController::Download(view_, isIntro);
    try {
      co_await downloading;
      co_return;
    } catch (const AssetBundleUnauthlizedAccessException&) {
      throw;
    } catch (const std::exception& error) {
      CrashReportHelper::Log(error.what());
    }
    // Stands outside the handler, where waiting is possible, and reports how far the download had
    // come.
    co_await AlertsFactory::CreateDownloadError(ApplicationLock::LastProgress(), nullptr).WaitUntilSelected();
  }
}

// --- moving an account

void TitleViewController::OnChangeDevicePageClosed(const WebViewResult& result) {
  const std::optional<std::string> choice = ValueOf(result, "_changeDevice_");
  for (const auto& [word, provider] : PROVIDERS) {
    // A page closed without a choice gives an empty optional, which equals none of the words, so
    // nothing is started.
    if (choice != word) continue;
    // Only for Apple does the page itself hand over a token; the other providers get none from
    // here.
    login_ = AddDeviceWithChangeDeviceType(
        provider, provider == ChangeDeviceType::APPLE ? ValueOf(result, "idToken") : std::nullopt);
  }
  if (choice != "directMoveChangeDevicePage") return;
  view_->ShowUI(true);
  if (DeviceIdentity::Current().HaveValidUUID())
    login_ = StartChangeDeviceLink();
  else
    AlertsFactory::CreateChangeDeviceFlowError();
}

// Logs in through a provider and so replaces the player of this device. A refusal at the first
// question returns before anything is hidden, so there is nothing to restore.
Task<> TitleViewController::AddDeviceWithChangeDeviceType(ChangeDeviceType type, std::optional<std::string> token) {
  if (DeviceIdentity::Current().HaveValidUUID()) {  // whose player nobody may be able to reach afterwards
    if (const int answer = co_await AlertsFactory::CreateLeavePlayer(nullptr).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
  }
  view_->ShowUI(false);
  // The first request does not force a logout. Only if the server demands a confirmation and the
  // player gives it does the loop go round, now with forceLogout true.
  for (bool forceLogout = false;; forceLogout = true) {
    const auto ask = [&](AuthService::Success success, APIFailure failure) {
      authService_.RetreiveSessionWithChangeDeviceType(type, token, forceLogout, success, failure);
    };
    const Outcome error = co_await Authenticate(ask);
    if (!error) break;

    // Locked for the short wait, so that the player cannot start something else before the alert
    // comes.
    ApplicationLock::Lock();
    co_await Delay(0.2f);  // its own screen is still closing
    ApplicationLock::Unlock();
    if (APIStatusHelper::IsChangeDeviceTypeLoginRequired(type, error->Status)) {
      if (const int answer = co_await AlertsFactory::CreateConfirmDeviceLink(type, nullptr).WaitUntilSelected();
          answer == AlertIndex::POSITIVE)
        continue;
    } else {
      Forget(TellAPIError(*error));
    }
    // Reached after a declined confirmation as well as after an error that has been told: the
    // title is usable again and the player unchanged.
    co_return view_->ShowUI(true);
  }
  const int remainTimes = UserManager::Instance().Session.RemainTimes;
  co_await AlertsFactory::CreateChangeDeviceRestInfo(remainTimes, nullptr).WaitUntilSelected();
  // There is no loop here that could renew the session. With false, RetrieveUserData handles a
  // refused session itself and returns only when the data is there, so its result can be dropped.
  co_await RetrieveUserData(false);
}

// The page for linking needs a session but not the player's data, so none is fetched. The request
// goes straight to authService_ and passes over a debug user id.
Task<> TitleViewController::StartChangeDeviceLink() {
  const auto ask = [this](AuthService::Success success, APIFailure failure) {
    authService_.RetrieveSession(false, success, failure);
  };
  if (const Outcome error = co_await Authenticate(ask))
    Forget(TellAPIError(*error));
  else
    OpenPage(Content::WEBVIEW_CHANGE_DEVICE_MENU, StaticData::Instance().ChangeDeviceMenuURL);
}

// --- the support

void TitleViewController::OnSupport(int button) {
  // These are the numbers of the buttons in the support alert, counted from 0, so the order must
  // match that alert. A number not listed does nothing.
  enum { CONTACT, REQUEST_MAIL, RULES, CLEAR_ALL_CACHES, CLEAR_UNUSED_CACHES, RECOVER_PURCHASES };
  switch (button) {
    case CONTACT:
      return OpenPage(Content::WEBVIEW, UrlUtils::Add(StaticData::Instance().ContactURL, "from", "title"));
    case REQUEST_MAIL:
      return ConfirmRequestMail("title");
    case RULES:
      return OpenPage(Content::WEBVIEW, StaticData::Instance().RuleURL);
    case CLEAR_ALL_CACHES:
      return RunTask(ClearAllCaches());
    case CLEAR_UNUSED_CACHES:
      return RunTask(CacheClearController::StartClearUnusedAssets());
    case RECOVER_PURCHASES:
      return Flows::Start(PurchaseRecoveryFlow{*container_, true, ApplicationLock::Unlock});
  }
}

Task<> TitleViewController::ClearAllCaches() {
  if (const bool isCleared = co_await CacheClearController::StartClearAll(); !isCleared) co_return;
  // The sounds ended with the caches, so they are set up again. Setup leaves the lock on, hence
  // the unlocking after it; a player who declined has returned before either.
  co_await AudioSetupController::Setup();
  ApplicationLock::Unlock();
}

// The closed callback may be null, for pages whose result does not matter; only the page for
// changing devices passes one.
void TitleViewController::OpenPage(Content::Name content, std::string url,
                                   std::function<void(const WebViewResult&)> closed) {
  PresentModalWebViewController(*container_, {.content = content, .url = std::move(url), .closed = std::move(closed)});
}

}  // namespace game
