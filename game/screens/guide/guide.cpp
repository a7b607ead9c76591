// The beginner's guide: what to do next, and a reward for each task. The first time, hands and words explain it.
#include "game/screens/guide/guide.h"

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/loggers.h"
#include "game/base/text/url_utils.h"
#include "game/definitions/app/screens/missions.h"
#include "game/definitions/app/screens/web.h"
#include "game/models/selection/top_info.h"
#include "game/screens/guide/guide_view.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/guide_requests.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/ui/alerts/gacha_alerts.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/home_screens.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/menus/tutorial_view.h"
#include "game/ui/thumbnails/thumbnail_alerts.h"

namespace game {
namespace {

// Looked for anywhere in the link. Select clears such a task on a tap, and Describe does not
// follow its link.
constexpr std::string_view LINK_TO_PAGE = "link_to:";  // a task that is done by looking at its page

// Enter fetches the guides into list_ and builds the view. From then on a tap goes through Select,
// the server's answer is written to list_, and the view is shown again from there. The tutorial
// steps end in the same Select, so they take the same path as a tap by the player.
class GuideViewController : public AppViewController {
 public:
  GuideViewController(DisplayObjectContainer& container, std::shared_ptr<MutableTopInfoModel> topInfo)
      : AppViewController(container, Content::GUIDE, "ケストロヴァガイド",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::KESTROVA_GUIDE}),
        topInfo_(std::move(topInfo)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    const auto hint = [] { HintPanelFactory::PresentTutorialHint(TutorialFlagList::HINT_GUIDE); };
    if (HasNavigationBar()) GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemHint>(hint)});
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    if (HasNavigationBar()) GetNavigationBar()->SetRightItems();
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    // Carries the state reached here back to the shared top info, so that its badge and open flag
    // match without another request. If the list never arrived or is empty, the old values stay.
    if (list_ && !list_->Guides.empty() && topInfo_ && topInfo_->GuideInfo) {
      topInfo_->GuideInfo->Badge = list_->GetAchievePanelCount();
      topInfo_->GuideInfo->IsOpen = list_->IsOpen();
    }
    AppViewController::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_GUIDE);
    list_ = co_await GuideAPIRepository::List();
    const ObjectRef view = co_await LoadTemplate("canvas/guide", "GuideView");
    const ObjectRef tabs = co_await LoadTemplate("ui/pages", "Tabs");
    const ObjectRef thumbnail = co_await LoadTemplate("canvas/thumbnail", "RewardThumbnail");
    // Released once everything is loaded and before Tell, which waits for the player.
    ApplicationLock::Unlock();
    selected_ = list_->GetCurrentGuideIndex();
    // A negative index means there is no current guide. The screen closes before a view is made,
    // so view_ stays unset.
    if (selected_ < 0) {
      co_await Tell("ケストロヴァガイド", "現在、挑戦できるお題はありません。");
      co_return Pop();
    }

    view_ = &view->AddComponent<GuideView>();
    view_->Initialize(static_cast<int>(list_->Guides.size()), selected_, *tabs, *thumbnail,
                      {WhileAlive([this](int index) { SelectTab(index); }),
                       WhileAlive([this](int index) { Select(Shown().Panels.at(index)); }), WhileAlive([this] {
                         if (Shown().Complete) Select(*Shown().Complete);
                       })});
    ShowCanvas(*view, Camera());
    view_->Show(Shown(), true);
    co_await NextFrame();
    co_await PointAtRewards();
  }

  static engine::Camera& Camera() { return CameraHelper::Canvas_Camera_9(); }
  // Looked up anew at each call, so the tap handlers made in Enter follow the chosen tab. at()
  // throws if selected_ is out of range.
  GuideModel& Shown() { return list_->Guides.at(selected_); }

  void SelectTab(int index) {
    selected_ = index;
    // True goes with a change to another guide, or the first display; updates within the same
    // guide pass false.
    view_->Show(Shown(), true);
  }

  // --- a task

  void Select(const GuidePanelModel& panel) {
    using enum MissionStatus;
    // A reward that is waiting comes first. A task in progress is cleared on the spot if looking
    // at its page is all it asks; otherwise its page is opened, as for a completed one. Any other
    // status ignores the tap.
    if (panel.Status == ACHIEVE) return Run(Receive(panel), OnFailure::STAY);
    if (panel.Status == PROGRESS && Contains(panel.Link, LINK_TO_PAGE)) return Run(Clear(panel), OnFailure::STAY);
    if (panel.Status == PROGRESS || panel.Status == COMPLETE) Describe(panel);
  }

  // Takes the panel by value: Select only has a reference into list_, and the entry may be
  // replaced while the request is under way.
  Task<> Clear(GuidePanelModel panel) {
    const InputLock lock;
    const GuidePanelModel cleared = co_await GuideAPIRepository::ClearPanel(panel);
    list_->Update(cleared);
    view_->Show(Shown(), false);
    // Describe gets the panel as it was before the request, so the page is still asked for with
    // the status of a task in progress.
    Describe(panel);
  }

  // Its page has a button that leads to where the task is done.
  void Describe(const GuidePanelModel& panel) {
    if (!panel.IsCompletion()) GuideAPIRepository::Link(panel);
    // Guide 2, panel 3 gives "2-3".
    const std::string id = NumberText(panel.GuideNo) + "-" + NumberText(panel.PanelNo);
    const std::string url =
        UrlUtils::Add(UrlUtils::Add(panel.DescriptionURL, "id", id), "status", ToLower(EnumName(panel.Status)));
    // The link is copied into the handler, which runs long after the reference to the panel may
    // have gone.
    PresentModalWebViewController(*this, {.url = url, .closed = [link = panel.Link](const WebViewResult& result) {
                                            const bool isTaken = result.text == "challengeGuidePanel";
                                            // A task done by looking at its page leads nowhere
                                            // else, so its link is not followed.
                                            if (isTaken && !link.empty() && !Contains(link, LINK_TO_PAGE))
                                              MainSceneHelper::NavigateByLink(link);
                                          }});
  }

  // --- its reward

  Task<> Receive(GuidePanelModel panel) {
    const GuideReceiveRewardModel answer = co_await UnderLock(GuideAPIRepository::ReceiveReward(panel));
    if (answer.TutorialStatus) UserManager::Instance().ChangeTutorialStatus(answer.TutorialStatus);
    // The status is set on the local copy, which then replaces the stored panel. The one for the
    // whole guide is kept in Complete, apart from the list of tasks.
    panel.Status = MissionStatus::COMPLETE;
    panel.IsCompletion() ? void(Shown().Complete = panel) : list_->Update(panel);
    // Comes after the panel, so that a guide sent by the server has the last word.
    if (answer.Guide) list_->Update(*answer.Guide);
    view_->Show(Shown(), false);
    // Both branches give a task of the same type, so one await below serves either.
    Task<> telling = panel.IsCompletion() ? TellGuideCleared(panel, answer) : TellReward(panel);
    co_await telling;
  }

  Task<> TellReward(GuidePanelModel panel) {
    // Without an item there is no alert, but the tutorial still goes on.
    if (panel.Reward && panel.Reward->Item) {
      co_await AlertsFactory::CreateReceiveMissionReward(panel.Reward->Item->DetailName, panel.Reward->Type)
          .WaitUntilSelected();
    }
    // After the very first task the hand moves to the second. In the other case PointAtCompletion
    // decides for itself whether there is anything to point at.
    Task<> pointing = list_->IsFirstGuidePanel(panel) ? PointAtNextPanel() : PointAtCompletion();
    co_await pointing;
  }

  Task<> TellGuideCleared(GuidePanelModel panel, GuideReceiveRewardModel answer) {
    const AttributionSetting& events = AttributionLogger::Setting();
    // The answer carries the guide that opens next, so number 2 means that the first has been
    // completed.
    if (answer.Guide && answer.Guide->GuideNo == 2) AttributionLogger::TrackEvent(events.GuideComplete1);
    if (answer.Guide && answer.Guide->GuideNo == 3) AttributionLogger::TrackEvent(events.GuideComplete2);
    using namespace APICacheKeys;
    // Drops the cached answers for these lists, so that they are fetched again after the guide is
    // completed.
    for (const APICacheKey& key : {QUEST, VS_CPU, VS_PLAYER, GACHA_LIST}) APICacheTable::Unset(key);

    if (panel.Reward) {
      const RewardAlert::Look look{.message = "コンプリート報酬を獲得しました。", .se = SE::MISSION_ALERT};
      Task<Handle<Alert>> opening =
          RewardAlert::CreateAsync("ガイド" + NumberText(panel.GuideNo) + "クリア！", {*panel.Reward}, look, nullptr);
      const Handle<Alert> alert = co_await opening;
      co_await alert->WaitUntilSelected();
    }
    if (answer.IsStartDashTarget) {
      co_await ShowClearMessages(panel.GuideNo);
    }
    for (const std::string& picture : answer.RecommendContents) {
      // Each picture has its own source, whose copy in the callback completes the task awaited
      // here. The next picture therefore opens only when this one is closed.
      const CompletionSource<> closed;
      HintPanelFactory::Present("推奨条件クリア！", picture, [closed] { closed.SetResult(); });
      co_await closed.GetTask();
    }
    // After the last guide the screen closes; otherwise the next tab opens.
    Task<> goingOn = list_->IsLastGuidePanel(panel) ? Congratulate() : OpenNextGuide(answer);
    co_await goingOn;
  }

  static Task<> ShowClearMessages(int guideNo) {
    for (const GuideClearMessageModel& message : StaticData::Instance().GuideClearMessages) {
      if (message.GuideNo != guideNo) continue;
      // Any answer but the positive one skips the page and goes on to the next message. If the
      // page is opened, the loop waits for it.
      if (const int answer =
              co_await Alert::Create(message.Title, message.Message, "確認する", "閉じる").WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        continue;
      co_await ReadWebPage(Content::WEBVIEW, message.DescURL);
    }
  }

  Task<> Congratulate() {
    co_await Tell("ケストロヴァガイドクリアおめでとう！",
                  "全てのケストロヴァガイドをクリアしました！\nこれであなたも一人前のケストロヴァンです！\n"
                  "さあ、ケストロヴァの頂点を目指そう！");
    Pop();
  }

  Task<> OpenNextGuide(GuideReceiveRewardModel answer) {
    // Keeps the increment below within the list: with five guides and index 4 chosen, 5 >= 5 stops
    // here.
    if (!answer.Guide || selected_ + 1 >= std::ssize(list_->Guides)) co_return;
    const std::string name = "ガイド" + NumberText(answer.Guide->GuideNo);
    co_await Tell(name + "解放！", name + "が解放されました。\nさっそくチャレンジ！");
    // The index moves first, so the tab unlocked is the one then shown.
    view_->Unlock(++selected_);
    view_->Show(Shown(), true);
  }

  // --- the first visit

  // The reward for the whole guide comes before that for its first task.
  Task<> PointAtRewards() {
    const GuideModel& first = list_->Guides.front();
    // Only the first guide is explained with hands, and only if it has tasks.
    if (selected_ != 0 || first.Panels.empty()) co_return;
    if (first.IsAchieved() || first.Panels.front().Status != MissionStatus::ACHIEVE) {
      co_return co_await PointAtCompletion();
    }
    co_await ShowTutorial(TutorialStep::GuideReward, view_->PanelRect(0, Camera()));
    // Starts a chain: Select receives the reward, TellReward announces it, and PointAtNextPanel
    // goes on from there.
    Select(list_->Guides.front().Panels.front());
  }

  Task<> PointAtNextPanel() {
    // The same area is given twice, as two steps. An answer above 0 belongs to the second, the tap
    // that opens the panel; with 0 the tutorial goes on to the completion reward.
    const std::vector<Rectangle> next(2, view_->PanelRect(1, Camera()));  // to be read about, and to be tapped
    if (const int tapped = co_await ShowTutorial(TutorialStep::GuidePanel, next); tapped > 0)
      co_return Select(Shown().Panels.at(1));
    co_await PointAtCompletion();
  }

  Task<> PointAtCompletion() {
    // Returns quietly unless the first guide is chosen and its reward is waiting, so callers need
    // not check. The same test stands before Complete is dereferenced.
    if (selected_ != 0 || !list_->Guides.front().IsAchieved()) co_return;
    co_await ShowTutorial(TutorialStep::GuideComplete, view_->CompletionRect(Camera()));
    Select(*list_->Guides.front().Complete);
  }

  const std::shared_ptr<MutableTopInfoModel> topInfo_;
  // Empty until Enter has the answer, which is why Disappear tests it.
  std::optional<GuideListModel> list_;
  Handle<GuideView> view_;
  int selected_ = 0;  // the guide whose tab is chosen
};

// Darkens nothing, but lets only that button be tapped.
template <class Flow>
void RegisterFocus(TutorialStep step) {
  struct Focus {
    // The flow is taken by value, because the coroutine outlives the reference given to the
    // handler below. done() runs only after the tutorial step has ended.
    static Task<> Run(TutorialStep step, Flow flow) {
      const std::vector<Rectangle> button{flow.button};
      co_await ShowTutorial(step, button);
      flow.done();
    }
  };
  Flows::Register<Flow>([step](const Flow& flow) { MainScene::Instance()->RunTask(Focus::Run(step, flow)); });
}

}  // namespace

// Has to run before any of these screens or flows is opened, since it supplies their handlers.
void RegisterGuideScreens() {
  Screens::Register<GuideScreen>([](DisplayObjectContainer& container, const GuideScreen& screen) {
    return std::make_shared<GuideViewController>(container, screen.topInfo);
  });
  RegisterFocus<GachaTabFocusFlow>(TutorialStep::HomeGachaButton);
  RegisterFocus<GuideButtonFocusFlow>(TutorialStep::HomeGuideButton);
}

}  // namespace game
