/*
 * Carries the program through its life as one component that survives the loading of scenes. Start
 * builds the overlay, lock screen and alerts and then calls Setup, which ends either in the title
 * or in an alert whose answer may set up again from a chosen point. A tap on the title leads
 * through OnStartTap, with a download if one is required, to the main scene; Restart leads back
 * through the same set-up. Set-up, start tap, restart and quit share work_, so starting one drops
 * the one before.
 */
#include "game/start/application_main.h"

#include <utility>

#include "engine/device/notifications.h"
#include "engine/device/platform.h"
#include "engine/display/stage.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "game/base/crash_report.h"
#include "game/base/device/mail.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/services/app/application.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/server_installer.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/user_manager.h"
#include "game/services/sdk/device_bridges.h"
#include "game/services/sdk/sign_in_services.h"
#include "game/services/server/request_values.h"
#include "game/services/server/server_client.h"
#include "game/start/features.h"
#include "game/start/start_steps.h"
#include "game/start/title_view_controller.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/lock_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/overlays/dialogs.h"

namespace game {
namespace {

using ApplicationLock::LastProgress;
using ApplicationLock::SetProgressOnLockStage;

constexpr float OVERLAY_DEPTH = 50;

// The local notifications are initialized only after the permission request has ended. OnStart
// runs this beside Start, so an open question does not hold up the loading.
Task<> RequestPermissions() {
  AttributionLogger::Initialize(ServerClient::Settings().Attribution);
  co_await GamePlatform().localNotifications->RequestPermission();
  LocalNotificationHelper::Init();
}

// All digits of our picture numbers are as wide as a 0. Only the 1 leaves room at its sides.
void SetNumberKerning() {
  constexpr int KINDS = 13, ONE = 1;
  constexpr float ROOM = 0.03f;
  KerningParameters kerning;
  for (int left = 0; left < KINDS; ++left) {
    std::vector<float>& offsets = kerning.datas.emplace_back().offset;
    // The pair 1-1 gets -0.06, a pair with a single 1 gets -0.03, and the others get 0.
    for (int right = 0; right < KINDS; ++right)
      offsets.push_back(-ROOM * static_cast<float>((left == ONE) + (right == ONE)));
  }
  BitmapFontDisplay::SetKerningParameters(kerning, kerning);
}

}  // namespace

ApplicationMain& ApplicationMain::Create(std::string shippedFolder, const ServerSettings& servers) {
  StartServerClient(Application::Services(), servers);
  AdviceSupport::SetAddresses({servers.WordSearchUrl, servers.VideoSearchUrl, servers.HashTagSearchUrl});
  Mail::SetAddresses({servers.SupportMail, servers.FeedbackMail});
  SceneObject& object = SceneObject::Create("ApplicationMain");
  // Restart loads another scene while its own coroutine waits for it; without this the object
  // would go away in the middle.
  object.KeepAcrossLoads();
  object.AddComponent<UniqueEventSystem>();
  return object.AddComponent<ApplicationMain>(std::move(shippedFolder));
}

void ApplicationMain::OnCreate() {
  FPSManager::ChangeFPS(FPS::LOW);
  const Handle<ApplicationMain> self = this;
  // A quit or restart asked for anywhere in the program lands in work_, and so replaces a set-up
  // or start tap under way.
  Application::SetLife([self] { self->work_ = self->Quit(); },
                       [self](TabContent tab, bool autoStart) { self->work_ = self->Restart(tab, autoStart); });
  backKey_ = HardKeyInputService::Listen();
  AppEventHandler::Initialize();
  AssetBundleCacheManager::CleanMovieDirectory();
  RegisterFeatures();
  SetNumberKerning();
}

void ApplicationMain::OnStart() {
  RunTask(RequestPermissions());
  // Start is kept out of work_, because it ends by calling Setup, which puts a new task there.
  RunTask(Start());
}

// --- from the start to the title

Task<> ApplicationMain::Start() {
  try {
    Task<> measuring = LayoutUtils::Initialize();
    Task<> assets = AssetsInitializer::Initialize(shippedFolder_);
    // Measuring and loading run side by side; the steps below begin only when both have ended.
    co_await WhenAll(measuring, assets);
    overlay_ = &CameraHelper::AddStageCamera("ApplicationMain2DCamera", OVERLAY_DEPTH, &Object());
    ApplicationLock::CreateScreen();
    RegisterTemplateParts();
    AlertCanvas::Make();
    AlertsFactory::SetLinkFollower(
        [](const std::string& link) { return static_cast<bool>(MainSceneHelper::NavigateByLink(link)); });
  } catch (...) {
    // The alerts may not exist yet, so the exception is kept for Failure() and the loop ends
    // without telling the player.
    failure_ = std::current_exception();
    co_return GameLoop().Quit();
  }
  TitleView::ShowPictureAlone();
  ShowLockFooter();
  // A clearing the player asked for in the last run happens here, before the set-up turns to the
  // bundles.
  NextLaunchClearCacheController::CheckOnLaunch();
  Setup(From::SETTINGS);
}

void ApplicationMain::ShowLockFooter() {
  const auto contact = [overlay = overlay_] {
    // Read at the tap and not when the footer is made, so a tap after the settings have arrived
    // opens the web page, with from=title added to its address.
    const std::string& address = StaticData::Instance().ChatBotURL;
    if (address.empty()) return Mail::OpenContact(UserPrefs::UserId(), "title");  // the settings have not come yet
    ApplicationLock::HideIndicator();
    ApplicationLock::HideFooter();
    PresentModalWebViewController(CameraHelper::StageOf(*overlay), {.url = UrlUtils::Add(address, "from", "title")});
  };
  ApplicationLock::ShowFooter(UserPrefs::UserId(), contact, NextLaunchClearCacheController::Confirm);
}

Task<> ApplicationMain::SetUpOrExplain(From from) {
  FPSManager::ChangeFPS(FPS::HIGH);  // each of many short steps goes on with the next frame
  Task<> setup = RunSetup(from);
  // WhenAny waits for the end without raising a failure, so the frame rate drops back in either
  // case. The second co_await is the one that throws.
  co_await WhenAny(setup);
  FPSManager::ChangeFPS(FPS::LOW);
  try {
    co_await setup;
    ApplicationLock::HideFooter();
    // Inside the try as well, so a failure to build the title is also explained by an alert.
    ShowTitleView();
  } catch (...) {
    ApplicationLock::Unlock();
    ExplainSetupFailure(std::current_exception());
  }
}

// The argument decides how much is done again. SETTINGS runs everything except the clearing of the
// cache, BUNDLES goes straight to bundles and sounds, and EMPTY_CACHE puts the clearing before
// those two. A step that fails throws, and the steps after it do not run.
Task<> ApplicationMain::RunSetup(From from) {
  ApplicationLock::Lock();
  if (from == From::SETTINGS) {
    SetProgressOnLockStage(1);
    co_await StaticDataInitializer::Initialize();
    SetProgressOnLockStage(7);
    // Comes after the settings, because its alert may open a store address that StaticData holds.
    co_await PushNotificationInitializeController::Initialize();
    SetProgressOnLockStage(30);
    // Checked ahead of the bundles; for a shortage ExplainSetupFailure offers nothing but the end
    // of the program.
    StorageChecker::CheckRemainingStorage();
    SetProgressOnLockStage(36);
  }
  SetProgressOnLockStage(40);
  if (from == From::EMPTY_CACHE) {
    co_await CacheClearController::StartClearAll();
    // StartClearAll returns with the lock lifted, whether the player agreed or refused, so it is
    // taken again. After a refusal the set-up goes on with the cache as it is.
    ApplicationLock::Lock();
  }
  co_await AssetBundleSetup::Setup();
  co_await AudioSetupController::Setup();
  SetProgressOnLockStage(100);
}

void ApplicationMain::ExplainSetupFailure(const std::exception_ptr& failure) {
  // Makes the answer to an alert: a new set-up from the given point. It takes any arguments, so it
  // fits alerts that pass different ones.
  const auto again = [self = Handle<ApplicationMain>(this)](From from) {
    return [self, from](auto&&...) { self->Setup(from); };
  };
  try {
    // Throwing it again lets the handlers sort it by type. The first one that fits wins, so a type
    // derived from one of these would have to stand above it.
    std::rethrow_exception(failure);
  } catch (const StaticDataInitializeException& error) {
    // The settings can fail at stage 1 or, after a change of hosts, at 6; both end on 4 here.
    SetProgressOnLockStage(4);
    AlertsFactory::CreateAPIError(error.APIError, again(From::SETTINGS), "リトライ");
  } catch (const StorageChecker::StorageCheckerException&) {
    SetProgressOnLockStage(33);
    AlertsFactory::CreateShortStorage([](auto&&...) { Application::Quit(); });
  } catch (const AssetBundleSetupPathException&) {
    AlertsFactory::CreateDownloadError(LastProgress(), again(From::SETTINGS));
  } catch (const AssetBundleSetupCacheException&) {
    // The retry first puts the questions of StartClearAll to the player, then sets up the bundles
    // again.
    AlertsFactory::CreateAssetBundleError(0, LastProgress(), again(From::EMPTY_CACHE));
  } catch (const AssetBundleSetupDownloadManifestException&) {
    // The settings are already in place at this point, so the retry can leave them out.
    AlertsFactory::CreateDownloadError(LastProgress(), again(From::BUNDLES));
  } catch (const AssetBundleUnauthlizedAccessException& error) {
    OnAssetBundleUnauthrizedAccess(error);
  } catch (...) {
    CrashReportHelper::LogException(failure);
    AlertsFactory::CreateDownloadError(LastProgress(), again(From::SETTINGS));
  }
}

// Serves both the set-up and the download from the title. Until the handler reports MaxError, any
// answer sets up again from the bundles. After that the program ends, with a mail to the support
// first if the player agrees.
void ApplicationMain::OnAssetBundleUnauthrizedAccess(const std::exception& error) {
  CrashReportHelper::LogException(error);
  unauthlizedAccessHandler_.Handle();
  const auto goOn = [self = Handle<ApplicationMain>(this)](const auto& alert, int) {
    if (!self->unauthlizedAccessHandler_.MaxError()) return self->Setup(From::BUNDLES);
    if (alert.IsSelectPositive()) Mail::OpenContact(UserPrefs::UserId(), "title");
    Application::Quit();  // nothing stands behind the alert
  };
  AlertsFactory::CreateAssetBundleError(unauthlizedAccessHandler_.ErrorCount(), LastProgress(), goOn);
}

// --- from the title to the main scene

void ApplicationMain::ShowTitleView() {
  // Whoever leads back to a set-up must destroy the title first, as Restart and the failure path
  // of OnStartTap do.
  if (title_) throw std::logic_error("TitleViewController already exists");
  ApplicationLock::Unlock();
  titleBackKey_ = HardKeyInputService::RegisterBackEvent([this] { OnHardKeyBackEvent(); });
  title_ = &SceneObject::Create("TitleViewController", &Object())
                .AddComponent<TitleViewController>(CameraHelper::StageOf(*overlay_), autoStart_,
                                                   [this] { work_ = OnStartTap(); });
}

void ApplicationMain::OnHardKeyBackEvent() {
  // With the lock, an alert or a web page in front, the back key must not add a question about
  // quitting.
  if (ApplicationLock::IsLocked() || MainSceneHelper::ExistedAlert() || MainSceneHelper::ExistedWebView()) return;
  AlertsFactory::CreateConfirmAppQuit("ケストロヴァ", [](const auto& alert, int) {
    if (alert.IsSelectPositive()) Application::Quit();
  });
}

Task<> ApplicationMain::OnStartTap() {
  const UserManager& users = UserManager::Instance();
  // Not awaited, so a slow push service does not delay the start.
  Forget(PushNotificationManager::SubscribeAll(users.User().UserId, users.Session.OperatingPush));
  LocalNotificationHelper::UnregisterAll(SystemClock().LocalTime());
  // Dropped before the download, so the back key brings up no quit question while it runs.
  titleBackKey_ = nullptr;
  AdLogger::SendLaunch();
  FirstPlayHelper::Log(FirstPlayLogId::APP_START);
  TitleCallPlayer::Start();

  if (FirstPlayHelper::DownloadAssetBundlesRequired(FirstPlayHelper::Status())) {
    const bool isIntro = FirstPlayHelper::RequiredIntro();
    if (isIntro) AdLogger::SendStartDownloadBundle(StaticData::Instance().Asset.AssetBundleMB);
    try {
      co_await title_->DownloadAssetBundles(isIntro);
    } catch (const AssetBundleUnauthlizedAccessException& error) {
      // The title must go first: the retry ends in ShowTitleView, which throws if title_ is still
      // set.
      DestroyTitleView();
      co_return OnAssetBundleUnauthrizedAccess(error);
    }
    if (!isIntro) AudioUtils::PlayBGM(HomeBGM::Current());
  }
  TitleHangTracker::Send();
  TitleHangTracker::Deactivate();
  DestroyTitleView();
  ApplicationLock::Lock();
  ApplicationScene::Next(ApplicationScene::Name::Main);
}

void ApplicationMain::DestroyTitleView() {
  titleBackKey_ = nullptr;
  // Restart also comes here when no title stands, and then nothing happens. title_ is emptied
  // before the object is destroyed, so nothing called on the way finds a dying title.
  if (const auto title = std::exchange(title_, nullptr)) title->Object().Destroy();
  if (GameScenes().Find(TitleView::SCENE_NAME)) GameScenes().Unload(TitleView::SCENE_NAME);
}

// --- back to the title, and the end

Task<> ApplicationMain::Restart(TabContent tab, bool autoStart) {
  ApplicationLock::Lock();
  DestroyTitleView();
  ApplicationScene::ResetScenes();
  autoStart_ = autoStart;
  // The tab counts only for an automatic start; UNKNOWN wipes out the wish of an earlier restart.
  MainSceneFirstTab::SetTab(autoStart ? tab : TabContent::UNKNOWN);
  BattleNavigator::ResetBattleJustBefore();
  UserManager::Instance().SaveCache();
  // RegisterFeatures gives this scene an empty body, so loading it builds nothing new.
  co_await GameScenes().Load(ApplicationScene::RESET);
  TitleView::ShowPictureAlone();
  co_await AudioUtils::StopBGM();
  // The set-up below initializes the sounds again, so the old ones have to be gone by then.
  co_await AudioManager::TearDown();
  co_await SetUpOrExplain(From::SETTINGS);
}

Task<> ApplicationMain::Quit() {
  try {
    // A failure here is logged and goes no further, or it would keep the loop from quitting.
    co_await AudioManager::TearDown();
  } catch (...) {
    CrashReportHelper::LogException(std::current_exception());
  }
  GameLoop().Quit();
}

void ApplicationMain::OnQuit() {
  Save();
  AssetBundleCacheManager::CleanMovieDirectory();
}

void ApplicationMain::OnPause(bool isPaused) {
  // A pause can come before the set-up has started the sounds.
  if (AudioManager::IsInitialized()) AudioUtils::MuteAll(isPaused);
  // A pause is treated as lost focus, so it saves as well.
  if (isPaused) return OnFocus(false);
  // Takes back the notifications that Save registered for the time away.
  LocalNotificationHelper::UnregisterAll(SystemClock().LocalTime());
  if (UserManager::Instance().User().UserId != 0) AdLogger::SendResume();
}

void ApplicationMain::OnFocus(bool hasFocus) {
  if (hasFocus) return;
  TitleHangTracker::Send();
  Save();
}

void ApplicationMain::Save() {
  GooglePlayService::UpdateSigninFlag(GooglePlayService::isConnect());
  LocalNotificationHelper::RegisterIfRequiredAll(SystemClock().LocalTime());
  UserManager::Instance().SaveCache();
}

}  // namespace game
