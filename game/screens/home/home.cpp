#include "game/screens/home/home.h"

#include <algorithm>
#include <span>

#include "engine/device/platform.h"
#include "game/base/loggers.h"
#include "game/models/selection/top_info.h"
#include "game/screens/home/home_checks.h"
#include "game/screens/home/home_figure.h"
#include "game/screens/home/home_view.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

using enum Content;
using HomeChecks::Pass;
using Step = std::function<Task<>()>;

class BattleTopViewController : public AppViewController {
 public:
  explicit BattleTopViewController(DisplayObjectContainer& container)
      : AppViewController(container, BATTLE_TOP, std::nullopt, {.ProfileHeaderHidden = false}) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    if (destination == UNKNOWN) DestinationContent = BATTLE_TOP;
    const auto follow = [this](bool isAppear) { Activate(!isAppear); };
    events_ = {HardKeyInputService::RegisterBackEvent([this] { OnBackHardKey(); }), WebViewEvents::Subscribe(follow),
               CanvasAlert::OnAlertEvent(follow), PvPReadyHelper::OnPvPReadyEvent(follow)};
    Run(Enter(), OnFailure::STAY);
  }

  void Disappear(bool animated) override {
    RemoveTopView();
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    RemoveTopView();
    if (hasBank_) AudioUtils::UnloadBank(AudioBankType::MAIN_BATTLE);
    AppViewController::Destroy();
  }

  bool BackableByAndroidBackButton() const override { return false; }  // it answers the key itself

 private:
  // --- the checks

  Task<> Enter() {
    ApplicationLock::Lock();
    const bool isFirst = !isCompletedAppearTask_;
    const bool isRequired = DestinationContent == BATTLE_TOP && FirstPlayHelper::StatusAndTutorialCompleted();

    Task<> before = isFirst ? RunSteps(FirstChecks(isRequired)) : WaitFor(CheckLoginBonus());
    co_await before;
    auto asking = HomeChecks::RetrieveTopInfo();
    topInfo_ = co_await asking;
    Task<bool> lastBattle = HomeChecks::CheckLatestBattleStatus();
    if (const bool staysHere = co_await lastBattle; !staysHere) co_return;
    Task<> after = RunSteps(isFirst ? LastChecks(isRequired) : std::vector<Step>());
    co_await after;

    ApplicationLock::Unlock();
    ConnectPvP();
    if (Open(DestinationContent, CurrentNavigationOptions) || ForceMissions()) co_return;
    Task<> showing = ShowBattleTop();
    co_await showing;
    isCompletedAppearTask_ = true;
  }

  static Task<> RunSteps(std::vector<Step> steps) {
    for (const Step& step : steps) {
      Task<> running = step();
      co_await running;
    }
  }

  std::vector<Step> FirstChecks(bool isRequired) {
    std::vector<Step> steps{
        [] { return WaitFor(CheckAssetLastModified()); },
        [this] {
          return WaitFor(LoadSwfBundles({LinkageSWF::BATTLE_COMMON, LinkageSWF::VS_TOP, LinkageSWF::PVP_BATTLE}));
        },
        [this] { return LoadBank(); }, [] { return Pass<RegisterUsernameFlow>(); },
        [] { return WaitFor(CheckLoginBonus()); }};
    if (DestinationContent == BATTLE_TOP) {
      steps.emplace_back([this] { return Pass<OperatorMessagesFlow>(View(), !FirstPlayHelper::StatusCompleted()); });
      steps.emplace_back([] { return Pass<RemindChangeDeviceFlow>(); });
    }
    if (isRequired) steps.emplace_back([] { return Pass<StoreInventoriesFlow>(); });
    return steps;
  }

  std::vector<Step> LastChecks(bool isRequired) {
    const Step unlocked = [this] { return HomeChecks::CheckUnlockContent(topInfo_); };
    if (!isRequired) return {unlocked};
    return {[] { return WaitFor(CheckNews(true)); }, HomeChecks::CheckCorvaneCh,
            [] { return Pass<PushNotificationsFlow>(); }, unlocked};
  }

  Task<> LoadBank() {
    if (std::exchange(hasBank_, true)) co_return;
    Task<> loading = WaitFor(AudioUtils::LoadBank(AudioBankType::MAIN_BATTLE));
    co_await loading;
  }

  // --- where it leads

  template <class Screen>
  bool PushWithInfo(game::Content destination = UNKNOWN, const NavigationOptions& options = {}) {
    return Push(Screens::Make(Container(), Screen{topInfo_}), destination, options);
  }

  // False: the home stays. The options are copied, for they may be this screen's own.
  bool Open(game::Content destination, NavigationOptions options) {
    switch (destination) {
      case BATTLE_CATEGORY_DECISIVE:
      case BATTLE_CATEGORY_TOWER:
      case VS_CPU_TOP:
      case QUEST_AREA:
        return PushWithInfo<VsCpuTopScreen>(destination, options);
      case BATTLE_CATEGORY_COLOSSEUM:
      case BATTLE_CATEGORY_CUP:
      case BATTLE_CATEGORY_SKARVEL:
      case VS_PLAYER_TOP:
      case CLASS_MATCH_TOP:
      case ROYAL_BATTLE:
      case VIEWING_TOP:
      case CUSTOM_BATTLE_TOP:
      case CUSTOM_BATTLE_ENTRY_TERM:
      case CUSTOM_BATTLE_BATTLE_TERM:
      case ROYAL_BATTLE_SKILL_BADGE_LIST:
        return PushWithInfo<VsPlayerTopScreen>(destination, options);
      case PRACTICE_BATTLE_TOP:
        return PushWithInfo<VsPlayerTopScreen>(destination, {.PvPReadyType = options.PvPReadyType});
      case MISSION:
        return PushWithInfo<MissionScreen>(UNKNOWN, {.MissionTabName = options.MissionTabName});
      case GUIDE:
        return PushWithInfo<GuideScreen>();
      case PANEL_MISSION:
        return PushWithInfo<PanelMissionScreen>(UNKNOWN, options);
      case PROFILE_TOP:
      case TAG:
      case TITLE_EDIT:
        return PushWithInfo<ProfileTopScreen>(destination, options);
      case SKILL_BADGE_LIST:
      case SKARVEL_PORTAL:
        return Push(destination);
      default:
        return false;
    }
  }

  // Once a day.
  bool ForceMissions() {
    const double now = APIClock::Now();
    if (!Screens::Exists<MissionScreen>() || !HomeChecks::ForceMissionDisplayRequired(*topInfo_, now)) return false;
    UserPrefs::SaveLastForceDisplayMissionTime(now);
    return Open(MISSION, {.MissionTabName = "daily"});
  }

  void OpenBanner(const TopBannerModel& banner) {
    if (banner.Type == TopBannerType::CUP) {
      PushWithInfo<VsPlayerTopScreen>(UNKNOWN, {.BattleId = banner.ContentUrl});
    } else if (banner.TransitionType == TopBannerTransitionType::BROWSER) {
      GamePlatform().device->OpenUrl(banner.ContentUrl);
    } else if (banner.TransitionType == TopBannerTransitionType::WEBVIEW) {
      PresentModalWebViewController(*this, {.url = banner.ContentUrl});
    } else if (banner.TransitionType == TopBannerTransitionType::TRANSITION) {
      MainSceneHelper::JumpToContent(*CameraHelper::ModalLayer(), banner.ContentUrl);
    }
  }

  void OnBackHardKey() {
    if (!HardKeyBackable::BackableMainSceneNavigation(NavigationController())) return;
    AlertsFactory::CreateConfirmAppQuit("ケストロヴァ", [](const auto& alert, int) {
      if (alert.IsSelectPositive()) Application::Quit();
    });
  }

  // --- the home itself

  Task<> ShowBattleTop() {
    ApplicationLock::Lock();
    DestinationContent = UNKNOWN;
    CurrentNavigationOptions = {};
    AudioUtils::PlayBGM(HomeBGM::Current());
    Task<ObjectRef> loading = LoadTemplate({"canvas/battle_top", "BattleTop"});
    const ObjectRef view = co_await loading;
    Build(*view);

    Task<> presenting = RunSteps(Presentations());
    co_await presenting;
    ApplicationLock::Unlock();
    Run(WatchPenalty(), OnFailure::STAY);
  }

  static std::vector<Step> Presentations() {
    std::vector<Step> steps;
    if (FirstPlayHelper::TutorialCompleted())
      steps = {[] { return Pass<EventMovieFlow>(); }, [] { return Pass<OfferWallsFlow>(); }};
    if (FirstPlayHelper::RequiredStartGacha() || !FirstPlayHelper::TutorialCompleted())
      steps.emplace_back([] { return Pass<FirstPlayFocusFlow>(); });
    return steps;
  }

  void Build(SceneObject& view) {
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    MainScene::Instance()->SetHiddenBackground(true);
    home_ = &view.AddComponent<HomeView>();
    home_->SetBackground(HomeBgTexture::Current());
    home_->UpdateIcons(*topInfo_, UserManager::Instance().User().Summary);
    home_->UpdateFavoriteTutorial(Screens::Exists<FavoriteScreen>() &&
                                  TutorialFlagList::MISC_FAVORITE_NAVIGATION.IsRequired());
    AddActions();

    const std::vector<TopBannerModel> banners = topInfo_->GetBannerList(APIClock::Now());
    home_->Banners().Show({banners.begin(), banners.end()},
                          WhileAlive([this, banners](int index) { OpenBanner(TopBannerModel(banners.at(index))); }));
    home_->Figure().onLongTap = WhileAlive([this] { ChooseFavorites(); });
    ShowFavorites();
    Activate(true);
  }

  void AddActions() {
    const auto on = [this](std::string_view button, auto action) { home_->OnTap(button, WhileAlive(action)); };
    on("VSCPUButton", [this] { PushWithInfo<VsCpuTopScreen>(); });
    on("VSPlayerButton", [this] { PushWithInfo<VsPlayerTopScreen>(); });
    on("GiftboxButton", [this] { PushWithInfo<GiftBoxScreen>(); });
    on("MissionButton", [this] { PushWithInfo<MissionScreen>(); });
    on("ProfileButton", [this] { PushWithInfo<ProfileTopScreen>(); });
    on("GuideButton", [this] { PushWithInfo<GuideScreen>(); });
    on("NewsButton", [this] {
      KPILogger::SendWithUserDetail("HOME", "News_icon");
      PresentModalWebViewController(*this, {.content = WEBVIEW_NEWS});
    });
    on("ChannelButton", [] {
      KPILogger::SendWithUserDetail("HOME", "Corvane_CH_icon");
      PresentCorvaneChannel();
    });
    on("ScreenshotModeButton", [this] {
      ChangeScreenshotMode(true);
      APIRequest("/top/hideuilog").SendLog();
    });
    on("BackButton", [this] { ChangeScreenshotMode(false); });
    on("AIBattle", [] { AlertsFactory::CreatePvPPenaltyBattleAI(); });
    on("AIBattleEnd", BattleNavigator::ResumePvPBattle);
  }

  Task<> WatchPenalty() {
    constexpr float SECONDS_BETWEEN = 5;
    if (!FirstPlayHelper::StatusCompleted()) co_return;
    for (bool isShown = false;; isShown = true) {
      Task<TransitionStatus> polling = BattleStatusHelper::PollUntilNewStatus();
      const TransitionStatus status = co_await polling;
      if (status == TransitionStatus::TO_PVP) co_return home_->ShowPenaltyEnd();
      if (!isShown && !BattleStatusHelper::IsPvPPenalty()) co_return;
      if (status == TransitionStatus::NORMAL) co_return home_->HidePenalty();
      if (!isShown) home_->ShowPenalty(BattleStatusHelper::BattleEndTime() - APIClock::Now());
      Task<> pause = Delay(SECONDS_BETWEEN);
      co_await pause;
    }
  }

  void ShowFavorites() { home_->Figure().UpdateCards(UserManager::Instance().User().Favorite.ToHomeList()); }

  void ChooseFavorites() {
    AudioManager::PlayAudioEvent(SE::TAP_SELECT());
    const auto closed = [this](bool isChanged) {
      Activate(true);
      if (isChanged) UserPrefs::SaveFavoriteCardUqId("");
      if (isChanged && home_) ShowFavorites();
    };
    if (!PresentFavoriteModal({WhileAlive(closed)})) return;
    Activate(false);
    home_->UpdateFavoriteTutorial(false);
    const TutorialFlag& hint = TutorialFlagList::MISC_FAVORITE_NAVIGATION;
    if (hint.IsRequired()) UserManager::Instance().ProgressTutorialStatus(hint.Id, hint.COMPLETE);
  }

  // It is quiet while something covers it.
  void Activate(bool isActive) {
    if (!home_) return;
    isActive = isActive && !MainSceneHelper::ExistedWebView() && !MainSceneHelper::ExistedAlert() &&
               !MainSceneHelper::AppearedPvPReadyModal();
    home_->Figure().SetVoiceEnabled(isActive);
    home_->Banners().SetTurning(isActive);
    if (isActive) home_->UpdateIcons(*topInfo_, UserManager::Instance().User().Summary);
  }

  void ChangeScreenshotMode(bool isHideUi) {
    if (std::exchange(isHideUi_, isHideUi) == isHideUi) return;
    if (home_) home_->HideUI(isHideUi);
    TabBarController()->ScreenShotMode.Raise(isHideUi);
    TabBarController()->NavigationEvents.Publish(!isHideUi, false);
  }

  void RemoveTopView() {
    events_.clear();
    ChangeScreenshotMode(false);
    home_ = nullptr;
    if (MainScene* scene = MainScene::Instance()) scene->SetHiddenBackground(false);
  }

  std::shared_ptr<MutableTopInfoModel> topInfo_;
  Handle<HomeView> home_;
  std::vector<Subscription> events_;
  bool isCompletedAppearTask_ = false, hasBank_ = false, isHideUi_ = false;
};

class BattleNavigationController : public TabNavigationController {
 public:
  explicit BattleNavigationController(MainTabBarController& tabs)
      : TabNavigationController(tabs, NavigationBarKind::PVP_BATTLE, Screens::Maker<BattleTopViewController>) {
    AudioUtils::PlayBGM(HomeBGM::Current());
  }

  void Destroy() override {
    AssetBundleUtils::UnloadAllCharaMaterials();
    TabNavigationController::Destroy();
  }
};

}  // namespace

void RegisterHomeScreens() {
  Screens::RegisterTab(TabContent::PVP_BATTLE,
                       [](auto& tabs) { return std::make_shared<BattleNavigationController>(tabs); });
}

}  // namespace game
