/*
 * Runs the mission screen: it loads the lists and clips, builds the view and answers its callbacks
 * with requests to the server. The controller and its view share one lists object. An action
 * writes the server's answer into it and then reloads the view, and receiving everything at once
 * swaps in a new object instead. Requests started by a tap pass through Try, which handles an
 * expired mission apart from other failures. On leaving, the badge count goes back to the home's
 * model.
 */
#include "game/screens/missions/missions.h"

#include "game/base/text/url_utils.h"
#include "game/definitions/app/screens/missions.h"
#include "game/models/selection/top_info.h"
#include "game/screens/missions/mission_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/local_notifications.h"
#include "game/services/data/offer_manager.h"
#include "game/services/data/paying.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

class MissionViewController : public AppViewController {
 public:
  MissionViewController(DisplayObjectContainer& container, const MissionScreen& screen)
      : AppViewController(container, Content::MISSION, "ミッション",
                          {.PreferredNavigationBarStyle = NavigationBarStyle::PINK,
                           .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::MISSION,
                           .PreferredNavigationBarShadowHidden = true,
                           .ContentNavigationBarShadowRequired = true}),
        topInfo_(screen.topInfo) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>(
        [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_MISSION); })});
  }

  void Disappear(bool animated) override {
    GetNavigationBar()->SetRightItems();
    EndView(view_);
    // The home's model is brought up to date here, so that it agrees with what was done on this
    // screen. The lists are missing if the player leaves before they have loaded; the old badge is
    // then kept.
    if (topInfo_) {
      topInfo_->MissionInfo.IsNew = false;
      if (lists_) topInfo_->MissionInfo.Badge = std::max(lists_->GetTotalBadge(), 0);
    }
    AppViewController::Disappear(animated);
  }

  void Destroy() override {
    EndView(view_);
    AppViewController::Destroy();
  }

 private:
  // --- the lists

  Task<> Enter() override {
    Task<> loading = LoadSwfBundles(LinkageSWF::MISSION, LinkageSWF::MISSION_PROGRESS);
    Task<> listing = LoadLists();
    // Both have to be finished before Build, because the view takes its clips from the bundles and
    // its rows from the lists.
    co_await loading;
    co_await listing;
    // The view is built only after the hint has been dealt with.
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_MISSION);
    Build();
  }

  bool IsOfItsDay() const override { return true; }

  // The answer is read into a model first, so a failed request leaves the current lists untouched.
  Task<> LoadLists() {
    Task<MutableMissionTypeListModel> asking = Endpoints::MissionListAPI().SendAsync(
        [](const JsonNode& data) { return MutableMissionTypeListModel(data, CurrentRewardReader()); });
    const MutableMissionTypeListModel lists = co_await asking;
    SetLists(lists);
  }

  void SetLists(MutableMissionTypeListModel lists) {
    // This makes a new object, while a view that already exists still holds the old one until it
    // is given the new lists through Reload.
    lists_ = std::make_shared<MutableMissionTypeListModel>(std::move(lists));
    // Filters by the current time before any view reads the missions to display.
    lists_->UpdateAvailableMissions(APIClock::Now());
  }

  void Build() {
    EndView(view_);
    // The view has to be stored before Select runs below, since Select works through `view_`.
    view_ = View().AddChild(std::make_shared<MissionView>(
        lists_,
        MissionView::Callbacks{.tab = [this](MissionType left, MissionType chosen) { Leave(left), Select(chosen); },
                               .mission = [this](const MissionPtr& mission) { OnSelectMission(mission); },
                               .reward =
                                   [this](const MissionPtr& mission) {
                                     RewardDetailViewControllerFactory::Present(*mission->Reward, *this);
                                   },
                               .change = [this](const MissionPtr& mission) { Try(Change(mission)); },
                               .banner = [this](const BannerModel& banner) { Follow(banner.Link); },
                               .receiveAll = [this] { Try(ReceiveAll()); }}));
    // The opening tab follows from the navigation's tab name, the lists at hand, the type shown
    // last and the time at which ALL was last opened here.
    const MissionType first = MissionHelper::GetStartDisplayMissionType(
        CurrentNavigationOptions.MissionTabName, *lists_, UserPrefs::GetLastDisplayMissionType(),
        APIClock::Happened(UserPrefs::GetLastDisplayAllMissionTime()));
    // The time is saved only when ALL is the opening tab, not when the player taps it later.
    if (first == MissionType::ALL) UserPrefs::SaveLastDisplayAllMissionTime(APIClock::Now());
    Select(first);
  }

  // Runs before Select, so the tab marks that are redrawn there already take the reading into
  // account.
  void Leave(MissionType type) { lists_->GetMissionType(type)->ReadMissions(); }

  void Select(MissionType type) {
    // Remembered for the choice of the opening tab in Build.
    UserPrefs::SaveLastDisplayMissionType(type);
    view_->Select(type);
    // The list is marked as read only when it is left, so it still counts as new here and the
    // server is told of the visit.
    if (lists_->GetMissionType(type)->IsNew()) Endpoints::MissionCheckMissionAPI(type).SendLog();
  }

  // --- what the player does

  // When a mission's time is over, the lists are fetched anew; any other failure ends the screen.
  void Try(Task<> request) { Run(Attempt(std::move(request)), OnFailure::POP); }

  // Swallows just the one status for a mission out of its schedule. Other errors travel on to Run,
  // which closes the screen.
  Task<> Attempt(Task<> request) {
    try {
      co_await request;
    } catch (const APIErrorException& refusal) {
      if (refusal.APIError.Status != APIStatus::ERRORS_MISSION_OUTOFSCHEDULE) throw;
      TellOutOfSchedule();
    }
  }

  void TellOutOfSchedule() {
    AlertsFactory::CreateMissionOutOfSchedule(WhileAlive([this](auto&&...) { EnterAnew(OnFailure::POP); }));
  }

  void OnSelectMission(const MissionPtr& mission) {
    // The time is checked first, so even a reward that is ready is not requested once the mission
    // is over.
    if (!mission->IsInSession(APIClock::Now())) return TellOutOfSchedule();
    if (mission->Status == MissionStatus::ACHIEVE) return Try(Receive(mission));
    // A mission that is neither ready nor in progress, or has no link, ignores the tap.
    if (mission->Status != MissionStatus::PROGRESS || mission->Link.empty()) return;
    // A web address goes to Clear, which involves the server; other links lead to a place within
    // the game.
    if (NavigationLink::IsURLValue(mission->Link))
      Try(Clear(mission));
    else
      MainSceneHelper::NavigateByLink(mission->Link);
  }

  // A visit to a page outside clears the mission.
  Task<> Clear(MissionPtr mission) {
    // Held until the coroutine ends, and so across the request and the reload.
    const InputLock lock;
    Task<MissionPtr> asking =
        SendPaying(Endpoints::MissionClearMissionAPI(mission->Type, mission->Id), [mission](const JsonNode& data) {
          return MissionPtr(
              std::make_shared<ImmutableMissionModel>(data["mission"], CurrentRewardReader(), mission->Type));
        });
    // The page is opened only once the server has answered, so a failed request opens nothing.
    const MissionPtr cleared = co_await asking;
    NavigationLink::OpenURL(mission->Link);
    // The shared lists are changed first, because the reload reads them. Passing false keeps the
    // player's place in the list.
    lists_->GetMissionType(mission->Type)->UpdateMission(cleared);
    view_->Reload(false);
  }

  // The pointer is taken by value, which keeps the mission alive across the waits even when the
  // lists drop it.
  Task<> Receive(MissionPtr mission) {
    const auto read = [mission](const JsonNode& data) {
      return ReceiveMissionRewardModel(mission, data, CurrentRewardReader());
    };
    const ReceiveMissionRewardModel answer =
        co_await UnderLock(SendPaying(Endpoints::MissionReceiveRewardAPI(mission->Type, mission->Id), read));
    lists_->GetMissionType(mission->Type)->ReceiveReward(*mission, answer);
    view_->Reload(false);
    // Whether a reward is still waiting is worked out after this one has been taken off the lists.
    LocalNotificationHelper::Known().MissionRewardRequired = lists_->GetBadgeExceptTotal() > 0;

    std::vector<OfferWallModel> offers = OfferManager::GetOfferWalls(APIClock::Now());
    // The offer that came with the answer is shown after those already known.
    if (answer.OfferMission) offers.push_back(*answer.OfferMission);
    // The alert about the reward appears only if no offer follows and the reward is an item.
    if (offers.empty() && mission->Reward && mission->Reward->Item)
      AlertsFactory::CreateReceiveMissionReward(mission->Reward->Item->DetailName, mission->Reward->Type);
    co_await PresentOfferWalls(std::move(offers));
  }

  Task<> ReceiveAll() {
    const auto read = [](const JsonNode& data) { return MissionReceiveAllRewardModel(data, CurrentRewardReader()); };
    // Read before the first wait, so the request names the tab on which the button was pressed.
    const std::string type = Endpoints::WordOf(view_->CurrentMissionType());
    const MissionReceiveAllRewardModel answer = co_await UnderLock(SendPaying(
        APIRequest("/mission/receiveallreward", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION).With("type", type),
        read));
    Alert& alert = Alert::Create("一括受取", answer.RewardsMessageText());
    alert.SE = SE::MISSION_ALERT;
    // The lists on screen change only after the player has answered the alert.
    co_await alert.WaitUntilSelected();

    if (UserManager::Instance().ArePossessionsInDoubt()) {  // the answer to an earlier attempt, with the lists of then
      co_await SettlePossessions();
      co_await UnderLock(LoadLists());
    } else {
      // The answer brings the new lists along, which saves a second request.
      SetLists(answer.DisplayMissions);
    }
    // The new lists have to be handed over: Reload(false) would draw the old object that the view
    // still holds.
    view_->Reload(lists_);
    std::vector<OfferWallModel> offers = OfferManager::GetOfferWalls(APIClock::Now());
    offers.insert(offers.end(), answer.DisplayOfferWalls.begin(), answer.DisplayOfferWalls.end());
    co_await PresentOfferWalls(std::move(offers));
  }

  Task<> Change(MissionPtr mission) {
    // The player is asked before the lock is taken and the request sent, so declining changes
    // nothing.
    if (const int answer = co_await AlertsFactory::CreateComfirmChangeMission().WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return;
    const InputLock lock;
    const auto read = [mission](const JsonNode& data) {
      return ChangeMissionResponse(mission->Type, data, CurrentRewardReader());
    };
    const ChangeMissionResponse change =
        co_await SendPaying(Endpoints::MissionChangeMissionAPI(mission->Type, mission->Id), read);
    // Replaces the mission in the shared lists, after which the reload draws its successor at the
    // same scroll position.
    lists_->GetMissionType(mission->Type)->ChangeMission(*mission, change);
    view_->Reload(false);
  }

  void Follow(const std::string& link) {
    // A link that is no web address leads straight to a place in the game; the rest opens in a web
    // view over this screen.
    if (!UrlUtils::IsURL(link)) {
      MainSceneHelper::NavigateByLink(link);
      return;
    }
    const auto closed = [this](const WebViewResult& result) {
      // This result from the page makes the screen enter again, which fetches fresh lists.
      if (result.text == "team_shared") EnterAnew(OnFailure::POP);
    };
    const auto follow = [](const std::string& page) {
      // An empty link moves nowhere, yet the hook still returns true.
      if (!page.empty()) MainSceneHelper::NavigateByLink(page);
      return true;
    };
    PresentModalWebViewController(*this, {.url = link, .closed = closed, .moveToContentHook = follow});
  }

  const std::shared_ptr<MutableTopInfoModel> topInfo_;  // the home's; null: it was opened from elsewhere
  // Shared with the view, which therefore sees changes made in place at its next reload. Null
  // until the first load is done.
  std::shared_ptr<MutableMissionTypeListModel> lists_;
  std::shared_ptr<MissionView> view_;
};

}  // namespace

void RegisterMissionScreens() {
  Screens::Register<MissionScreen>(Screens::Maker<MissionViewController, MissionScreen>);
}

}  // namespace game
