/*
 * Runs the panel mission screen from loading to payment. A board is fetched and drawn, and each
 * tab that is shown is remembered and, if something waits on it, opened on the server; then come
 * the stamps, the messages and only at the end the cleared missions in the model. A mission that
 * leads outside is reported to the server first, and the player's return fetches the board again.
 * All of these steps share board_, which the view reads through a pointer.
 */
#include "game/screens/panel_missions/panel_missions.h"

#include "engine/run/loop_state.h"
#include "game/base/waiting/routine_host.h"
#include "game/definitions/app/screens/missions.h"
#include "game/models/selection/top_info.h"
#include "game/screens/panel_missions/panel_mission_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"

namespace game {
namespace {

// Kept in the loop's state rather than in the controller, so that the next controller can open the
// same tab.
struct LastBoard {
  std::string tabId;  // that was shown last
};

// A network that fails is tried again as often as the player likes; any other failure is raised.
Task<JsonNode> Ask(APIRequest request) {
  for (;;) {
    // The request is passed without being moved from, as a retry sends it again.
    Task<JsonNode> asking = UnderLock(SendPaying(request));
    // Carries the failure out of the handler, because co_await is not allowed inside a catch
    // block.
    std::optional<APIError> failure;
    try {
      co_return co_await asking;
    } catch (const APIErrorException& refusal) {
      if (refusal.APIError.Status != APIStatus::WEB_EXCEPTION) throw;
      failure = refusal.APIError;
    }
    co_await TellAPIError(*failure, AlertLabel::RETRY);
  }
}

class PanelMissionListController : public AppViewController {
 public:
  PanelMissionListController(DisplayObjectContainer& container, const PanelMissionScreen& screen)
      : AppViewController(container, Content::PANEL_MISSION, " ",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::PANEL_MISSION}),
        topInfo_(screen.topInfo) {
    PanelMissionCache::Info().Save(Info().InfoUpdateTime);
  }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>([this] { Explain(); })});
  }

  void Disappear(bool animated) override {
    // Without a loaded board, as when the player leaves early, the home's badge stays as it was.
    if (board_) Info().UpdateTopBadge(board_->Tabs());
    GetNavigationBar()->SetRightItems();
    AppViewController::Disappear(animated);
  }

 private:
  PanelMissionInfoModel& Info() const { return topInfo_->PanelMission; }

  Task<> Enter() override {
    // The tag wins over the tab remembered from the last visit.
    const std::string& wanted = CurrentNavigationOptions.Tag;
    return ShowBoard(wanted.empty() ? LoopState<LastBoard>().tabId : wanted);
  }

  Task<> ShowBoard(std::string tabId) {
    const InputLock lock;
    Task<bool> asking = LoadBoard(std::move(tabId));
    Task<ObjectRef> loading = LoadTemplate("canvas/panel_mission", "PanelMissionView");
    const bool isOpen = co_await asking;
    const ObjectRef view = co_await loading;
    // Leaves only after both tasks have been awaited, so the loading of the template is not
    // abandoned halfway.
    if (!isOpen) co_return Leave();
    co_await HintPanelFactory::PresentPanelMissionIfRequired(board_->IsDefaultTutorial(), board_->PanelId,
                                                             board_->TutorialPanelTitle, board_->TutorialPanelImage);

    GetNavigationBar()->SetTitle(board_->Name);
    ShowCanvas(*view, CameraHelper::Canvas_Camera_14());
    view_ = &view->AddComponent<PanelMissionView>();
    view_->Show(
        *board_, APIClock::Now(),
        {.tab = [this](int tab) { ChangeTab(tab); },
         .mission = [this](const MissionData& mission) { Run(Show(mission), OnFailure::POP); },
         .reward =
             [this](const ImmutableRewardModel& reward) { RewardDetailViewControllerFactory::Present(reward, *this); },
         .banner = [this](const std::string& url) { PresentModalWebViewController(*this, {.url = url}); },
         .resumed = [this] { OnResume(); }});
    OnTabShown();
  }

  // False: none of its tabs is open.
  Task<bool> LoadBoard(std::string tabId) {
    const JsonNode data = co_await APIRequest("/panelmission/list").With("panel_id", Info().PanelId).SendAsync();
    // Builds the new board in the same storage, so the view's pointer to it stays good, but
    // references into the old tabs die here. Taking tabId by value keeps it clear of that.
    board_.emplace(data, tabId, APIClock::Now(), CurrentRewardReader());
    co_return !board_->Tabs().empty();
  }

  void Leave() {
    Alert::Create("パネルミッション", "このパネルミッションは終了しました。", WhileAlive([this](auto&&...) { Pop(); }));
  }

  void Explain() const {
    if (!board_) return;
    EngineUtils::StartAsyncRoutine(
        HintPanelFactory::PresentPanelMission(board_->TutorialPanelTitle, board_->TutorialPanelImage));
  }

  // --- tabs. Showing one on which something waits pays it.

  void ChangeTab(int tab) {
    board_->ChangeTab(tab);
    view_->Refresh(true);
    OnTabShown();
  }

  void OnTabShown() {
    LoopState<LastBoard>().tabId = board_->CurrentTab().TabId;
    if (board_->CurrentTab().IsReceivable()) Run(OpenTab(), OnFailure::POP);
  }

  Task<> OpenTab() {
    // A copy, since the board may show another tab or be replaced before the server answers.
    const std::string tabId = board_->CurrentTab().TabId;
    const JsonNode data =
        co_await Ask(APIRequest("/panelmission/opentab", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION)
                         .With("panel_id", board_->PanelId)
                         .With("tab_id", tabId));
    const OpenTabResponse paid(tabId, data);
    board_->OpenTab(tabId);
    if (!paid.HasReward()) co_return view_->Refresh(false);
    co_await Stamp(paid);
    co_await TellRewards(paid);
    // Comes after the stamps, which look for missions still marked ACHIEVE; clearing them earlier
    // would leave nothing to stamp.
    board_->ClearMissions(paid);
    view_->Refresh(false);
  }

  // The panels still show what was reached and not yet paid.
  Task<> Stamp(OpenTabResponse paid) {
    constexpr float PAUSE = 0.5f;
    const InputLock lock(false, false);
    co_await NextFrame();
    // The heights are read only now, after a frame has passed. The scroll has to end before the
    // stamping, as StampAchieved reaches visible cells alone.
    co_await view_->ScrollTo(board_->NormalizeScrollPosition(paid, view_->ViewportHeight(), view_->ContentHeight()));
    co_await Delay(PAUSE);
    AudioManager::PlayAudioEvent(SE::COLOSSEUM_ALREADYGOTTEN);
    co_await view_->StampAchieved();
    co_await Delay(PAUSE);
  }

  Task<> TellRewards(OpenTabResponse paid) {
    AudioManager::PlayAudioEvent(SE::REQUIRED);
    co_await Tell("一括受取", board_->CreateRewardMessage(paid));
    // Only a payment that completes the tab goes on to the tab's own reward.
    if (!paid.IsComplete) co_return;
    AudioManager::PlayAudioEvent(SE::MISSION_ALERT);
    co_await view_->ShowCompleteReward();
    const auto [title, text] = board_->CreateCompleteMessage();
    co_await Tell(title, text);
  }

  // --- missions

  Task<> Show(MissionData mission) {
    const AlertLink link{mission.Link, "挑戦する"};
    Task<int> reading =
        AlertsFactory::CreateImageLinkAlert("詳細", mission.DialogText, {mission.BannerUrl, mission.BannerSize}, link,
                                            AlertLabel::CLOSE, nullptr)
            .WaitUntilSelected();
    const int answer = co_await reading;
    if (answer != AlertIndex::POSITIVE || mission.Link.empty()) co_return;
    // A link that is no URL is a place within the program and is followed without a word to the
    // server.
    if (!NavigationLink::IsURLValue(mission.Link)) {
      MainSceneHelper::NavigateByLink(mission.Link);
      co_return;
    }
    const JsonNode data = co_await Ask(APIRequest("/panelmission/link", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION)
                                           .With("panel_id", board_->PanelId)
                                           .With("tab_id", board_->CurrentTab().TabId)
                                           .With("id", mission.Id));
    if (!data.Has("clear_mission")) co_return;
    // Set before the address opens, since the return that OnResume waits for can follow at once.
    isOutside_ = true;
    NavigationLink::OpenURL(mission.Link);
  }

  // A mission has led him outside: it may be cleared now.
  void OnResume() {
    // Clearing the flag while reading it makes one trip cause one reload, even when both pause and
    // focus report the return; other returns cause none.
    if (std::exchange(isOutside_, false)) Run(Reload(), OnFailure::POP);
  }

  Task<> Reload() {
    const InputLock lock;
    // Both are taken before LoadBoard, which replaces the board they come from.
    const std::string tabId = board_->CurrentTab().TabId;
    const std::size_t tabCount = board_->Tabs().size();
    const bool isOpen = co_await LoadBoard(tabId);
    if (!isOpen) co_return Leave();
    // The strip is built for a fixed count, and with fewer than two tabs not at all. Going from 2
    // to 1, for example, therefore needs a new view, while an equal count is only redrawn in
    // place.
    if (board_->Tabs().size() != tabCount) {  // one has opened or ended meanwhile
      view_->Object().Destroy();
      co_return Run(ShowBoard(tabId), OnFailure::POP);
    }
    view_->Refresh(false);
    // The mission may have been cleared outside, so the tab can have something to pay now.
    OnTabShown();
  }

  const std::shared_ptr<MutableTopInfoModel> topInfo_;  // the home's
  std::optional<PanelMissionModel> board_;
  Handle<PanelMissionView> view_;
  bool isOutside_ = false;
};

}  // namespace

void RegisterPanelMissionScreens() {
  Screens::Register<PanelMissionScreen>(Screens::Maker<PanelMissionListController, PanelMissionScreen>);
}

}  // namespace game
