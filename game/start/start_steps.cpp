/*
 * Holds the longer steps around the title: settings, push messages, sounds, downloads, the
 * clearing of caches, and the alerts for what the servers announce. Trouble is either thrown, for
 * ApplicationMain to sort and explain, or put to the player in an alert that the step itself
 * awaits before it repeats, stops or goes on. The steps share the lock screen with their callers,
 * and some return with the lock lifted, so a caller must know in which state it gets it back.
 */
#include "game/start/start_steps.h"

#include <utility>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/loggers.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/device_setting.h"
#include "game/services/app/push_notification_manager.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_preloader.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/assets_initializer.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/push_messages.h"
#include "game/services/data/static_data.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/app_api.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"
#include "game/start/title_view.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/waiting_views.h"
#include "game/ui/frame/cache_clear_service.h"
#include "game/ui/frame/lock_screen.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/shared_screens.h"
#include "game/ui/widgets/motion/presentation.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ApplicationLock::SetProgressOnLockStage;

// --- settings, push messages, sounds

Task<> StaticDataInitializer::Initialize() {
  constexpr int MOST_MOVES = 5;  // hosts that name each other would never end
  // Counts from 0 to 5, so at most six requests go out. If the sixth answer still names other
  // hosts, the start fails with EXCEPTION, in the same way as a failed request.
  for (int moves = 0; moves <= MOST_MOVES; ++moves) {
    // Turns the two callbacks into something to await: an error set here is thrown by the co_await
    // below. Each request needs a new one, as it can be completed only once.
    const CompletionSource<> registered;
    Endpoints::GetStaticDataAPI().Send(
        [registered](const JsonNode& data) {
          StaticData::RegisterStaticData(data, APIClock::Now());
          registered.SetResult();
        },
        [registered](const APIError& error) {
          registered.SetError(std::make_exception_ptr(StaticDataInitializeException(error)));
        });
    co_await registered.GetTask();
    const APISetting& hosts = StaticData::Instance().API;
    if (!ServerClient::Env().MismatchDomains(hosts.ApiSubDomain, hosts.MatchSubDomain, hosts.ExtSubDomain)) co_return;
    SetProgressOnLockStage(6);
    // The next round asks the new hosts, since the settings just registered came from the old
    // ones.
    ServerClient::Env().ChangeDomains(hosts.ApiSubDomain, hosts.MatchSubDomain, hosts.ExtSubDomain);
  }
  throw StaticDataInitializeException(APIError(APIStatus::EXCEPTION));
}

Task<> PushNotificationInitializeController::Initialize() {
  // A retry or a restart runs the set-up again and has nothing left to do here.
  if (PushNotificationManager::Initialized()) co_return;
  const bool hasService = co_await PushNotificationManager::TryInitializeAsync();
  PushMessages::Listen();
  if (const auto& token = PushNotificationManager::PushToken()) co_return AttributionLogger::SetDeviceToken(*token);
  // A missing token does not stop the set-up; the player is told, and the indicator returns after
  // the answer. The alert depends on whether the push service itself is there, and only the one
  // for a missing service leads to the store.
  ApplicationLock::HideIndicator();
  Task<int> read =
      hasService
          ? AlertsFactory::CreatePushTokenFailure("Push通知の初期化に失敗しました。", nullptr).WaitUntilSelected()
          : AlertsFactory::CreateFailPushServiceInitialize(nullptr).WaitUntilSelected();
  if (const int answer = co_await read; !hasService && answer == AlertIndex::POSITIVE) {
    GamePlatform().device->OpenUrl(StaticData::Instance().GooglePlayDevelopmentServiceStoreURL);
  }
  ApplicationLock::ShowIndicator();
}

namespace {

Task<> StartAudio() {
  // Initialize reports a failure by callback and not by exception. The flag is shared, so a late
  // call still finds it after this coroutine has ended.
  const auto hasFailed = std::make_shared<bool>(false);
  Task<> manager = AudioManager::Initialize([hasFailed] { *hasFailed = true; });
  co_await manager;
  // Setup catches this type and offers another try.
  if (*hasFailed) throw std::runtime_error("Audio setup failed");
  SetProgressOnLockStage(90);
  co_await AudioUtils::LoadBank(AudioBankType::EMBED_LOGIN);
  SetProgressOnLockStage(93);
  // Set before the music starts, or its first moments would ignore the player's volumes.
  AudioSetupController::ApplyVolumes();
  SetProgressOnLockStage(97);
  AudioUtils::PlayBGM(StaticData::Instance().TitleSetting.BGM.value_or("mus053"));
}

}  // namespace

Task<> AudioSetupController::Setup() {
  // Repeats until the sounds have started; an exception that is not a runtime_error leaves the
  // loop and reaches the caller.
  for (;;) {
    ApplicationLock::Lock();
    try {
      co_await StartAudio();
      co_return;
    } catch (const std::runtime_error& error) {
      CrashReportHelper::Log(error.what());
    }
    // The alert needs the lock lifted, and the next round takes it again. It stands after the
    // handler because C++ allows no co_await inside a catch block.
    ApplicationLock::Unlock();
    co_await AlertsFactory::CreateDownloadError(ApplicationLock::LastProgress(), nullptr).WaitUntilSelected();
  }
}

void AudioSetupController::ApplyVolumes() {
  AudioUtils::SetBGMVolume(DeviceSetting::BGMVolume());
  AudioUtils::SetSEVolume(DeviceSetting::SEVolume());
  AudioUtils::SetVoiceVolume(DeviceSetting::VoiceVolume());
}

// --- the download

namespace {

void RaiseIfFailed(const std::string& error, CacheErrorType type) {
  // Tested first and even without a text, because ApplicationMain answers this type in its own
  // way. Other kinds count as a failure only if they bring a text.
  if (type == CacheErrorType::UNAUTHORIZED_ACCESS) throw AssetBundleUnauthlizedAccessException(error);
  if (!error.empty()) throw std::runtime_error(error);
}

Task<> DownloadAll(Handle<TitleView> view) {
  // Runs beside the download and is awaited last, so a successful download ends only when the bar
  // has finished too.
  Task<> bar = view->ShowDownloadBar();
  const auto tips = AssetBundleUtils::LoadTips();
  co_await tips;
  const auto tipsText = tips->GetAsset<std::string>();
  HintPalletCanvasView::In(view->TipsPlace()).Show(tipsText ? *tipsText : "", HintType::ALL);
  co_await Delay(0.5f);
  // Download puts the rate back to LOW, also after a failure.
  FPSManager::ChangeFPS(FPS::HIGH);

  // A preload started elsewhere may still be running; a new one begins only after it.
  while (AssetBundlePreloader::preloading()) {
    co_await NextFrame();
  }
  // Filled by the callback during the preload and read only after its task has ended.
  std::string error;
  CacheErrorType errorType = CacheErrorType::NONE;
  Task<> preloading = AssetBundlePreloader::Preload(
      false, Application::Services(), [view](float progress) { view->SetDownloadProgress(progress); },
      [&](const std::string& text, CacheErrorType type) { error = text, errorType = type; });
  co_await preloading;
  // Comes before RaiseIfFailed, so the versions are saved even if the preload reported an error.
  AssetBundleCacheManager::SaveAssetBundleCacheVersions();
  RaiseIfFailed(error, errorType);
  co_await bar;
}

Task<> DownloadOpening(Handle<TitleView> view) {
  view->ShowAudioNotice();
  Task<> leastTime = Delay(2);
  AssetBundleCacheManager::SaveAssetBundleCacheVersions();
  const auto banks = AudioUtils::LoadBanksOfFirstMinutes();
  co_await banks;
  RaiseIfFailed(banks->error(), banks->errorType());

  const CompletionSource<> prepared;
  // The opening waits here until the flow calls its callback.
  Flows::Start(PrepareFirstPlayFlow{[prepared] { prepared.SetResult(); }});
  co_await prepared.GetTask();
  Task<> tap = view->WaitForAudioNoticeTap();
  co_await WhenAny(tap, leastTime);
}

}  // namespace

Task<> DownloadBundleViewController::Download(Handle<TitleView> view, bool isOpening) {
  Task<> downloading = isOpening ? DownloadOpening(view) : DownloadAll(view);
  // Waits without throwing, so the frame rate and the lock are put back after a failure too; the
  // last co_await then passes the failure on.
  co_await WhenAny(downloading);
  FPSManager::ChangeFPS(FPS::LOW);
  ApplicationLock::Unlock();
  co_await downloading;
}

// --- caches

Task<bool> CacheClearController::StartClearAll() {
  ApplicationLock::Unlock();
  // Both questions need a positive answer. Any other answer ends with false before anything is
  // cleared, and on each path the caller finds the lock lifted.
  for (const bool isSecondQuestion : {false, true}) {
    if (const int answer = co_await AlertsFactory::CreateClearCache(isSecondQuestion, nullptr).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return false;
  }
  ApplicationLock::Lock();
  co_await CacheClearService::ClearAllAsync();
  ApplicationLock::Unlock();
  co_return true;
}

Task<> CacheClearController::StartClearUnusedAssets() {
  constexpr float SECONDS_TO_SEE_IT = 0.1f;
  if (const int answer = co_await AlertsFactory::CreateClearCacheUnused(nullptr).WaitUntilSelected();
      answer != AlertIndex::POSITIVE)
    co_return;
  // Holds until the function is left, so no tap can interfere with the cleaning.
  const InputLock lock;
  auto view = ApplicationLock::AlertLayer().AddChild(std::make_shared<CacheRemovingView>());
  // The cleaning may be over almost at once; a pause before and after it keeps the view up long
  // enough to be noticed.
  co_await Delay(SECONDS_TO_SEE_IT);
  Task<> cleaning = AssetBundleCacheManager::CleanUnusedCache([view](float percent) { view->SetProgress(percent); });
  co_await WhenAny(cleaning);  // a failure is reported when the task is dropped
  co_await Delay(SECONDS_TO_SEE_IT);
  EndView(view);
}

void NextLaunchClearCacheController::Confirm() {
  ApplicationLock::HideIndicator();
  Alert::Create("キャッシュ削除確認",
                "「はい」を選択でアプリを終了し、次回起動時にキャッシュを削除します。\n"
                "この操作でプレイデータは削除されません。\n（対戦中のバトルデータは削除されます。）\n"
                "キャッシュ削除を行いますか？",
                "は い", "いいえ", [](const auto& alert, int) {
                  if (!alert.IsSelectPositive()) return;
                  // Only the wish is stored here. CheckOnLaunch does the clearing at the next
                  // start, and Save comes before Quit so that the wish outlasts this run.
                  UserPrefs::SaveClearCacheOnNextLaunch(true);
                  UserPrefs::Save();
                  Application::Quit();
                });
}

void NextLaunchClearCacheController::CheckOnLaunch() {
  if (!UserPrefs::GetClearCacheOnNextLaunch()) return;
  CacheClearService::ClearAll();
  // Taken back only after the clearing, so a start that is cut short in between clears again the
  // next time.
  UserPrefs::SaveClearCacheOnNextLaunch(false);
  UserPrefs::Save();
}

// --- what the servers tell the whole program

namespace {

// Kept in the state of the frame loop, so the subscriptions are not tied to a scene.
struct ServerEvents {
  std::vector<Subscription> subscriptions;
};

const auto QUIT = [](auto&&...) { Application::Quit(); };

void TellOfUpdate(const APIEventArgs& event) {
  constexpr int UPDATE_BUTTON = 1;
  AlertsFactory::CreateAppUpdateForce(event.NewVersion, [](const auto&, int button) {
    const StaticData& settings = StaticData::Instance();
    // Button 1 opens the store, any other the page on how to update; the program ends after both.
    GamePlatform().device->OpenUrl(button == UPDATE_BUTTON ? settings.StoreURL : settings.HowToUpdateURL);
    Application::Quit();
  });
}

void TellOfDamagedMaster(const APIEventArgs& event) {
  // Undoes what the subscription in Initialize did before the alert, then lets the request go on
  // if it left a callback. The callback is copied, because the event is only a reference and the
  // answer comes later.
  const auto goOn = [resume = event.Callback](auto&&...) {
    ApplicationLock::ShowIndicator();
    CameraHelper::EnableAllTouch(true);
    if (resume) resume();
  };
  Alert::Create(std::nullopt, event.Error, goOn, "閉じる");
}

}  // namespace

void AppEventHandler::Initialize() {
  auto& subscriptions = LoopState<ServerEvents>().subscriptions;
  // A second call in the same loop would otherwise bring two alerts for one event.
  if (!subscriptions.empty()) return;
  // The handlers are plain function pointers, so only free functions and lambdas without captures
  // fit. Each is copied into its subscription, which outlives this call.
  const auto on = [&subscriptions](APIEvent kind, void (*tell)(const APIEventArgs&)) {
    subscriptions.push_back(AppAPI::Subscribe(kind, [tell](const APIEventArgs& event) {
      ApplicationLock::HideIndicator();  // the lock stays, for the request may go on
      CameraHelper::EnableAllTouch(false);
      tell(event);
    }));
  };
  using enum APIEvent;
  on(AccountBanEvent, [](const APIEventArgs& event) { AlertsFactory::CreateAccountBan(event.APIError, QUIT); });
  on(AppMaintenanceEvent, [](const APIEventArgs& event) { AlertsFactory::CreateMaintenance(event.APIError, QUIT); });
  on(SessionInvalidEvent, [](const APIEventArgs& event) { AlertsFactory::CreateSessionInvalid(event.APIError, QUIT); });
  on(TembrilTokenOtherIdEvent,
     [](const APIEventArgs& event) { AlertsFactory::CreateMismatchPlayerId(event.APIError); });
  on(AppUpdateEvent, TellOfUpdate);
  on(MasterUpdateErrorEvent, TellOfDamagedMaster);
}

}  // namespace game
