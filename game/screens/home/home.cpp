/*
 * Runs the home tab: on entry it works through a chain of checks, then either opens the screen
 * that was asked for or builds the home view. Enter drives this in a fixed order, and a check that
 * leads the player elsewhere ends it early. The top info fetched on the way feeds the messages,
 * icons, banners and event buttons, and is handed to the screens pushed from here. Once the view
 * stands, two background loops watch for penalties and news, while Activate quiets the figure and
 * banners whenever something covers them.
 */
#include "game/screens/home/home.h"

#include <algorithm>
#include <span>

#include "engine/device/platform.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/definitions/app/screens/badges.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/modes.h"
#include "game/definitions/app/screens/profile.h"
#include "game/definitions/app/screens/quests.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/decks/mode_rules.h"
#include "game/models/modes/campaigns.h"
#include "game/models/modes/skarvel.h"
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
#include "game/services/data/offer_manager.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/battle_status.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/input_username.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/result_messages_controller.h"

namespace game {
namespace {

using namespace Content;
using HomeChecks::Pass;
using Step = std::function<Task<>()>;

// The view exists only between Build and RemoveTopView, while the controller outlives it and may
// build it again. Code that can run outside that span tests home_ first.
class BattleTopViewController : public AppViewController {
 public:
  explicit BattleTopViewController(DisplayObjectContainer& container)
      : AppViewController(container, BATTLE_TOP, std::nullopt, {.ProfileHeaderHidden = false}) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    // A visit without a destination counts as one to the home itself, which is what the checks in
    // Enter compare against.
    if (destination == UNKNOWN) DestinationContent = BATTLE_TOP;
    // The events report that a cover has appeared, so the value is turned round: true for a cover
    // means inactive here.
    const auto follow = [this](bool isAppear) { Activate(!isAppear); };
    events_ = {HardKeyInputService::RegisterBackEvent([this] { OnBackHardKey(); }), WebViewEvents::Subscribe(follow),
               CanvasAlert::OnAlertEvent(follow), PvPReadyHelper::OnPvPReadyEvent(follow)};
  }

  void Disappear(bool animated) override {
    RemoveTopView();
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    RemoveTopView();
    // The bank is kept when the screen merely disappears and is given back here, and only if
    // loading was ever begun.
    if (hasBank_) AudioUtils::UnloadBank(AudioBankType::MAIN_BATTLE);
    AppViewController::Destroy();
  }

  bool BackableByAndroidBackButton() const override { return false; }  // it answers the key itself

 private:
  // --- the checks

  Task<> Enter() override {
    // The flag rises only at the end of Enter. If a check leads away or another screen is opened
    // instead of the home, the next entry runs the first checks again.
    const bool isFirst = !isCompletedAppearTask_;
    // Settled before the first wait, so progress made during the checks, such as registering a
    // name, does not change which of the later ones run.
    const bool isRequired = DestinationContent == BATTLE_TOP && FirstPlayHelper::StatusAndTutorialCompleted();

    Task<> before = isFirst ? RunSteps(FirstChecks()) : CheckLoginBonus();
    co_await before;
    if (isFirst && DestinationContent == BATTLE_TOP) {
      if (const bool staysHere = co_await HomeChecks::CheckRemindChangeDeviceLink(); !staysHere) co_return;
    }
    if (isFirst && isRequired) {
      co_await Pass<StoreInventoriesFlow>();
    }
    // Has to come before the messages, the unlock check and all that follows, since they read
    // topInfo_ without testing it.
    topInfo_ = co_await HomeChecks::RetrieveTopInfo();
    if (const bool staysHere = co_await PresentResultMessages(); !staysHere) co_return;
    if (const bool staysHere = co_await HomeChecks::CheckLatestBattleStatus(); !staysHere) co_return;
    Task<> after = RunSteps(isFirst ? LastChecks(isRequired) : std::vector<Step>());
    co_await after;

    ConnectPvP();
    // A requested destination goes before the daily missions. If either opens a screen, the home
    // view is not built at all on this pass.
    if (Open(DestinationContent, CurrentNavigationOptions) || ForceMissions()) co_return;
    co_await ShowBattleTop();
    isCompletedAppearTask_ = true;
  }

  // With the next day come its login bonus, its missions and its events.
  bool IsOfItsDay() const override { return !isHideUi_; }

  // The list is taken by value so that it lives in the coroutine while a step is waited for. Steps
  // run strictly one after another, and one that throws keeps the rest from starting.
  static Task<> RunSteps(std::vector<Step> steps) {
    for (const Step& step : steps) {
      co_await step();
    }
  }

  // The order counts: the bundles and the sound bank are loaded before the name dialog and the
  // login bonus come up. Operator messages are added only when the home itself is the goal.
  std::vector<Step> FirstChecks() {
    std::vector<Step> steps{
        [] { return CheckAssetLastModified(); },
        [this] { return LoadSwfBundles(LinkageSWF::BATTLE_COMMON, LinkageSWF::VS_TOP, LinkageSWF::PVP_BATTLE); },
        [this] { return LoadBank(); }, InputUsernameController::RegisterUsernameIfRequired,
        [] { return CheckLoginBonus(); }};
    if (DestinationContent == BATTLE_TOP) {
      steps.emplace_back([this] { return Pass<OperatorMessagesFlow>(View(), !FirstPlayHelper::StatusCompleted()); });
    }
    return steps;
  }

  std::vector<Step> LastChecks(bool isRequired) {
    // Reads topInfo_ when the step runs, not when the list is made. It comes last in both lists,
    // and is the only step when the visit is not a plain one with the tutorial done.
    const Step unlocked = [this] { return HomeChecks::CheckUnlockContent(topInfo_); };
    if (!isRequired) return {unlocked};
    return {[] { return CheckNews(true); }, HomeChecks::CheckCorvaneCh, [] { return Pass<PushNotificationsFlow>(); },
            unlocked};
  }

  // False: he has followed a link away from here.
  Task<bool> PresentResultMessages() {
    if (!topInfo_->ResultMessageList || topInfo_->ResultMessageList->IsEmptyMessage()) co_return true;
    // The list is taken out of topInfo_ as it is presented, so a later call with the same info
    // finds nothing and does not show the messages twice.
    const std::optional<ResultMessageCallbackInfo> chosen =
        co_await ResultMessagesController::Present(*std::exchange(topInfo_->ResultMessageList, std::nullopt));
    // Taken before Follow, which may make this screen disappear; the token then tells whether that
    // happened.
    const CancellationToken leaving = GetCancellationTokenOnDisappear();
    if (chosen) Follow(*chosen);
    co_return !leaving.IsCancelled();
  }

  Task<> LoadBank() {
    // The flag is set before the wait, so a second entry does not load the bank again, even while
    // the first load is still running.
    if (std::exchange(hasBank_, true)) co_return;
    co_await AudioUtils::LoadBank(AudioBankType::MAIN_BATTLE);
  }

  // --- where it leads

  template <class Screen>
  bool PushWithInfo(game::Content::Name destination = UNKNOWN, const NavigationOptions& options = {}) {
    // The pushed screen shares this topInfo_ rather than fetching its own, so it must not be
    // pushed before Enter has retrieved it.
    return Push(Screens::Make(Container(), Screen{topInfo_}), destination, options);
  }

  // False: the home stays. The options are copied, for they may be this screen's own.
  bool Open(game::Content::Name destination, NavigationOptions options) {
    switch (destination) {
      case BATTLE_CATEGORY_DECISIVE:
      case BATTLE_CATEGORY_TOWER:
      case VS_CPU_TOP:
      case QUEST_AREA:
        // The destination is passed along with the push, so that the new screen can lead on to the
        // deeper page that was asked for.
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
        // Only the ready type is carried over here; the other options are dropped.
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
      case CP_RANKING:
        return Push(destination);
      default:
        // BATTLE_TOP and UNKNOWN end here too, which is how a plain visit goes on to build the
        // home.
        return false;
    }
  }

  void Follow(const ResultMessageCallbackInfo& chosen) {
    // The content is looked at before the link, and a message with neither does nothing. Open's
    // result is not needed, because PresentResultMessages judges by its token whether the player
    // has left.
    if (chosen.ToContent == CUSTOM_BATTLE_BATTLE_TERM)
      Open(chosen.ToContent, {});
    else if (chosen.Link == "skarvel_portal")
      Open(SKARVEL_PORTAL, {});
    else if (!chosen.Link.empty())
      MainSceneHelper::NavigateByLink(chosen.Link);
  }

  // Once a day.
  bool ForceMissions() {
    // One reading of the clock serves both the test and the saved time, so the two cannot fall on
    // different days.
    const double now = APIClock::Now();
    if (!HomeChecks::ForceMissionDisplayRequired(*topInfo_, now)) return false;
    UserPrefs::SaveLastForceDisplayMissionTime(now);
    return Open(MISSION, {.MissionTabName = "daily"});
  }

  void OpenBanner(const TopBannerModel& banner) {
    // The cup is tested first because its ContentUrl holds a battle's id, not an address. A banner
    // that fits none of the cases does nothing when tapped.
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
    // In screenshot mode the key only brings the buttons back. The question about quitting comes
    // at the next press, and only if the navigation allows it.
    if (isHideUi_) return ChangeScreenshotMode(false);
    if (!HardKeyBackable::BackableMainSceneNavigation(NavigationController())) return;
    AlertsFactory::CreateConfirmAppQuit("ケストロヴァ", [](const auto& alert, int) {
      if (alert.IsSelectPositive()) Application::Quit();
    });
  }

  // --- the home itself

  Task<> ShowBattleTop() {
    // The request is used up by now; left in place, it could be opened again by a later pass
    // through Enter.
    DestinationContent = UNKNOWN;
    CurrentNavigationOptions = {};
    // The timer runs beside the loading instead of being waited for, and stands down once home_ is
    // set.
    Run(LeaveAtTimeout(), OnFailure::STAY);
    const ObjectRef view = co_await LoadTemplate("canvas/battle_top", "BattleTop");
    // The template came too late and the way back to the title has begun, so it is not built.
    if (hasTimedOut_) co_return;
    Build(*view);

    if (FirstPlayHelper::TutorialCompleted()) {
      co_await HomeChecks::PresentEventMovie();
      // Keeps the figure silent and the banners still while offers are shown.
      Activate(false);
      co_await PresentOfferWalls(OfferManager::GetOfferWalls(APIClock::Now()));
      Activate(true);
    }
    // The button's rectangle is read from the built view, so this cannot move above Build.
    const bool wantsGuide =
        co_await HomeChecks::StartFirstPlayTutorial(home_->GetGuideButtonRect(CameraHelper::Canvas_Camera_9()));
    if (FirstPlayHelper::RequiredStartGacha()) HomeChecks::FocusGachaTabButton();
    if (wantsGuide) TopInfoAPICache().Clear();
    // When the guide opens, the home is left at once and neither loop is started.
    if (wantsGuide && PushWithInfo<GuideScreen>()) co_return;
    Run(WatchPenalty(), OnFailure::STAY);
    Run(WatchNews(), OnFailure::STAY);
  }

  Task<> LeaveAtTimeout() {
    constexpr float SECONDS = 20;
    co_await Delay(SECONDS);
    if (home_) co_return;
    // Raised before the message is shown, so that a template arriving while the player reads it is
    // still dropped.
    hasTimedOut_ = true;
    co_await Tell(std::nullopt, "ホーム画面の表示にタイムアウトしました。");
    MainScene::Instance()->BackToTitle(TabContent::UNKNOWN, false);
  }

  void Build(SceneObject& view) {
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    MainScene::Instance()->SetHiddenBackground(true);
    // Set before the buttons, banners and favorites are added, since all of those work through
    // home_. Activate comes last, as it does nothing without the view.
    home_ = &view.AddComponent<HomeView>();
    home_->SetBackground(HomeBgTexture::Current());
    home_->UpdateIcons(*topInfo_, UserManager::Instance().User().Summary);
    home_->UpdateFavoriteTutorial(TutorialFlagList::MISC_FAVORITE_NAVIGATION.IsRequired());
    home_->SetLogo(StaticData::Instance().HomeSetting.GetHomeLogoTexture(APIClock::Now()));
    AddActions();
    AddEventButtons();

    const std::vector<TopBannerModel> banners = topInfo_->GetBannerList(APIClock::Now());
    // The handler keeps its own copy of the banners. WatchNews may replace topInfo_ while the view
    // stays, and the tapped index must still fit the list that was shown.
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
      // The way out is BackButton below or the device's back key; leaving the screen ends the mode
      // as well.
      ChangeScreenshotMode(true);
      APIRequest("/top/hideuilog").SendLog();
    });
    on("BackButton", [this] { ChangeScreenshotMode(false); });
    on("AIBattle", [] { AlertsFactory::CreatePvPPenaltyBattleAI(); });
    on("AIBattleEnd", BattleNavigator::ResumePvPBattle);
  }

  // Each is there while its event runs.
  void AddEventButtons() {
    const double now = APIClock::Now();
    ModeRules::Update(now);  // a season may have begun since
    if (topInfo_->EventPortal) AddEventPortalButton(EventPortalModel(topInfo_->EventPortal));
    if (const PanelMissionInfoModel& board = topInfo_->PanelMission; board.IsActive) {
      // Either sign is enough: the flag in the top info, or an update that the local cache counts
      // as new.
      const bool isNew = board.IsNewTab || PanelMissionCache::Info().IsNew(board.InfoUpdateTime);
      home_->UpdatePanelMissionButton(board.PanelId, isNew, board.Badge);
      home_->OnTap("PanelMissionButton", WhileAlive([this] { PushWithInfo<PanelMissionScreen>(); }));
    }
    // Both are needed, an entry in the top info and a running season, because the label takes its
    // name from the season and its term from the entry.
    if (topInfo_->Skarvel && SkarvelSetting::ActiveSeason()) {
      const TopInfoSkarvelModel skarvel(topInfo_->Skarvel);
      home_->UpdateSkarvelButton(SkarvelCache::Portal().IsNew(skarvel.InfoUpdateTime), SkarvelSetting::SeasonName(),
                                 skarvel.GetLabelTerm(now));
      home_->OnTap("SkarvelButton", WhileAlive([this] { Push(SKARVEL_PORTAL); }));
    }
    const CollaboPortalModel collabo(topInfo_->CollaboPortal);
    // The settings are tested here because AddCollaboPortalButton reads them without a test of its
    // own.
    if (!collabo.IsFinished(now) && StaticData::Instance().CollaboSettings) AddCollaboPortalButton(collabo);
  }

  void AddEventPortalButton(const EventPortalModel& portal) {
    // Copied for the handler, since the portal passed in is a temporary that is gone before the
    // first tap.
    const std::string id = portal.PortalId;
    home_->UpdateEventPortalButton(id, EventPortalCache::IsNewIconRequired(id, portal.InfoUpdateTime));
    EventPortalCache::CleanUp(id);
    home_->OnTap("CPEventButton", WhileAlive([this, id] {
                   home_->UpdateEventPortalButton(id, false);
                   PresentModalWebViewController(
                       *this, {.url = UrlUtils::Add(StaticData::Instance().EventPortalURL, "portalid", id)});
                   EventPortalCache::ReadWebview(APIClock::Now(), id);
                 }));
  }

  void AddCollaboPortalButton(const CollaboPortalModel& portal) {
    // Used for the first display and again after a tap. It fetches the read mark and the remaining
    // days anew each time, and holds the portal by value because the handler outlives this call.
    const auto show = [this, portal] {
      const ReadMark read = CollaboCache::PortalWebView();
      home_->UpdateCollaboPortalButton(read.IsNew(portal.InfoUpdateTime), read.IsNew(portal.LatestPanelTime),
                                       portal.RemainingDaysText(APIClock::Now()), portal.IsPhase1());
    };
    show();
    const std::string url = StaticData::Instance().CollaboSettings->GetPortalURL(portal.IsPhase1());
    home_->OnTap("CollaboPortalButton", WhileAlive([this, show, url] {
                   // Saved before show is called, which would otherwise judge the badges by the
                   // old mark.
                   CollaboCache::PortalWebView().Save(APIClock::Now());
                   show();
                   PresentModalWebViewController(*this, {.url = url});
                 }));
  }

  Task<> WatchPenalty() {
    constexpr float SECONDS_BETWEEN = 5;
    if (!FirstPlayHelper::StatusCompleted()) co_return;
    // isShown is false only in the first round. That round ends the watch if there is no penalty,
    // and otherwise shows the time left: an end at 1000 and a clock at 940 give 60. Later rounds
    // only wait, 5 seconds apart, for the penalty to end or a battle to take over.
    for (bool isShown = false;; isShown = true) {
      const TransitionStatus status = co_await BattleStatusHelper::PollUntilNewStatus();
      if (status == TransitionStatus::TO_PVP) co_return home_->ShowPenaltyEnd();
      if (!isShown && !BattleStatusHelper::IsPvPPenalty()) co_return;
      if (status == TransitionStatus::NORMAL) co_return home_->HidePenalty();
      if (!isShown) home_->ShowPenalty(BattleStatusHelper::BattleEndTime() - APIClock::Now());
      co_await Delay(SECONDS_BETWEEN);
    }
  }

  // Who stays here hears, too, of what begins without him, such as a tournament that he has joined.
  Task<> WatchNews() {
    constexpr float SECONDS_BETWEEN = 60;
    if (!FirstPlayHelper::StatusCompleted()) co_return;
    const auto isDisturbed = [this] { return isHideUi_ || !MainSceneHelper::CanDisplayPushNotification(); };
    for (;;) {
      co_await Delay(SECONDS_BETWEEN);
      // Skips this minute but keeps the loop going, so the news is looked for again once the
      // player is free.
      if (isDisturbed()) continue;
      co_await Pass<PushNotificationsFlow>();
      const bool hasNews = co_await HomeChecks::HasNews();
      // Asked a second time because the waits above give the player time to open something or hide
      // the buttons.
      if (!hasNews || isDisturbed()) continue;
      const InputLock lock;
      topInfo_ = co_await HomeChecks::RetrieveTopInfo();
      // A followed link ends the watch for good; the next ShowBattleTop starts a new one.
      if (const bool staysHere = co_await PresentResultMessages(); !staysHere) co_return;
      co_await HomeChecks::CheckUnlockContent(topInfo_);
      // Also brings the icons up to date with the topInfo_ fetched in this round.
      Activate(true);
    }
  }

  void ShowFavorites() { home_->Figure().UpdateCards(UserManager::Instance().User().Favorite.ToHomeList()); }

  void ChooseFavorites() {
    AudioManager::PlayAudioEvent(SE::TAP_SELECT());
    const auto closed = [this](bool isChanged) {
      // Has to fall before Activate, which stays quiet as long as it is set.
      choosesFavorites_ = false;
      Activate(true);
      if (isChanged) UserPrefs::SaveFavoriteCardUqId("");
      // The view may be gone by the time the modal closes. An unchanged choice only brings the
      // hidden figure back, while a changed one reloads its cards.
      if (home_) isChanged ? ShowFavorites() : home_->Figure().ShowChara(true);
    };
    choosesFavorites_ = true;
    PresentFavoriteModal({WhileAlive(closed)});
    Activate(false);
    home_->Figure().ShowChara(false);
    home_->UpdateFavoriteTutorial(false);
    const TutorialFlag& hint = TutorialFlagList::MISC_FAVORITE_NAVIGATION;
    if (hint.IsRequired()) UserManager::Instance().ProgressTutorialStatus(hint.Id, hint.COMPLETE);
  }

  // It is quiet while something covers it.
  void Activate(bool isActive) {
    if (!home_) return;
    // A request to wake up is granted only if nothing else covers the home. When an alert closes
    // over an open web view, the call with true still ends as inactive, so callers need not know
    // of one another.
    isActive = isActive && !choosesFavorites_ && !MainSceneHelper::ExistedWebView() &&
               !MainSceneHelper::ExistedAlert() && !MainSceneHelper::AppearedPvPReadyModal();
    home_->Figure().SetVoiceEnabled(isActive);
    home_->Banners().SetTurning(isActive);
    if (isActive) home_->UpdateIcons(*topInfo_, UserManager::Instance().User().Summary);
  }

  void ChangeScreenshotMode(bool isHideUi) {
    // Nothing is raised or published when the mode stays the same, so RemoveTopView may call this
    // on every exit.
    if (std::exchange(isHideUi_, isHideUi) == isHideUi) return;
    if (home_) home_->HideUI(isHideUi);
    TabBarController()->ScreenShotMode.Raise(isHideUi);
    TabBarController()->NavigationEvents.Publish(!isHideUi, false);
  }

  void RemoveTopView() {
    // Dropped first, so that no event reaches a view being taken down. Screenshot mode ends while
    // home_ is still set, or the view's own buttons would not be restored. Running it twice, from
    // Disappear and then Destroy, does no harm.
    events_.clear();
    ChangeScreenshotMode(false);
    home_ = nullptr;
    if (MainScene* scene = MainScene::Instance()) scene->SetHiddenBackground(false);
  }

  std::shared_ptr<MutableTopInfoModel> topInfo_;
  // Null before Build, after RemoveTopView and during loading; LeaveAtTimeout reads it as the sign
  // that the view is up.
  Handle<HomeView> home_;
  std::vector<Subscription> events_;
  bool isCompletedAppearTask_ = false, hasBank_ = false, isHideUi_ = false, hasTimedOut_ = false,
       choosesFavorites_ = false;
};

// The tab's navigation, with the home as its root screen. The music starts with the tab and not
// with the screen, so returning to the home does not start it here again.
class BattleNavigationController : public TabNavigationController {
 public:
  explicit BattleNavigationController(MainTabBarController& tabs)
      : TabNavigationController(tabs, NavigationBarKind::PVP_BATTLE, Screens::Maker<BattleTopViewController>) {
    AudioUtils::PlayBGM(HomeBGM::Current());
  }

  void Destroy() override {
    // Character materials are released with the whole tab, not when a single screen goes, so
    // screens within the tab can go on using them.
    AssetBundleUtils::UnloadAllCharaMaterials();
    TabNavigationController::Destroy();
  }
};

}  // namespace

// Only stores a maker; the controller, and with it the music, starts when that maker is called
// with the tabs.
void RegisterHomeScreens() {
  Screens::RegisterTab(TabContent::PVP_BATTLE,
                       [](auto& tabs) { return std::make_shared<BattleNavigationController>(tabs); });
}

}  // namespace game
