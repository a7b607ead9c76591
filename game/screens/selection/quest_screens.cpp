// The road into a quest: the list of areas, the stages of one, the choice of the deck, and the hand-over to the battle.

#include <algorithm>

#include "game/definitions/app/screens/quests.h"
#include "game/definitions/battles/battle_category.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/screens/selection/quest_cells.h"
#include "game/screens/selection/selection.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/audio_utils.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/hint_panels.h"
#include "game/ui/selection/battle_list_screens.h"
#include "game/ui/selection/select_battle_deck.h"

namespace game {
namespace {

using QuestArea = std::shared_ptr<QuestAreaModel>;

constexpr const char* BUNDLE = "canvas/vscpu/quest";

// Both screens are canvases, which the background must not cover.
class QuestScreen : public AppViewController {
 public:
  QuestScreen(DisplayObjectContainer& container, game::Content::Name content, std::string_view title)
      : AppViewController(
            container, content, std::string(title),
            {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::QUEST, .ProfileHeaderHidden = false}) {}

  // Moves the background to the layer for canvases once the base class has appeared; Disappear
  // puts it back, so the two must stay a pair.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    MoveBackground(BackgroundLayer::Back2DStage);
  }

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    MoveBackground(BackgroundLayer::BgLayer);
  }

 private:
  static void MoveBackground(BackgroundLayer layer) {
    if (MainScene* scene = MainScene::Instance()) scene->MoveBackground(layer);
  }
};

// Shows the stages of one area and starts a battle from them. A tap goes through SelectStage,
// which checks session and stamina, then ChooseDeck, which pushes the deck screen, and at last
// NavigateQuest, which that screen runs with the chosen deck.
class QuestStageListViewController : public QuestScreen {
 public:
  QuestStageListViewController(DisplayObjectContainer& container, QuestArea area)
      : QuestScreen(container, Content::QUEST_STAGE, "ステージ選択"), area_(std::move(area)) {}

  void Disappear(bool animated) override {
    // Ends the clock's ticks before the screen goes, so that OnTick no longer touches the list.
    tick_ = nullptr;
    QuestScreen::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    if (!area_->EventPageBgm.empty()) AudioUtils::PlayBGM(area_->EventPageBgm);
    const ObjectRef header = co_await LoadTemplate(BUNDLE, "QuestHeaderView");
    const ObjectRef list = co_await LoadTemplate(BUNDLE, "QuestStageListView");
    Build(*header, *list);
  }

  void Build(SceneObject& header, SceneObject& list) {
    ShowCanvas(header, CameraHelper::Canvas_Camera_14());
    header.AddComponent<QuestHeaderView>().ShowBanner(*area_);
    ShowCanvas(list, CameraHelper::Canvas_Camera_9());
    list_ = &list.AddComponent<QuestStageListView>();
    // The callbacks use this screen, so WhileAlive ties them to its life.
    list_->ShowStageCells(AllStages(), area_->StageSelectClick, WhileAlive([this](int index) { SelectStage(index); }),
                          WhileAlive([this](int index) { SelectReward(index); }));
    // Registered last, since OnTick needs list_ and the table that ShowStageCells has just made.
    tick_ = APIClock::RegisterTickEvent([this](double now) { OnTick(now); });
  }

  // Each with what it costs now.
  QuestStages AllStages() const {
    QuestStages stages;
    // The smaller number wins: a maximum of 5 with 8 stages shows 5, and a maximum of 10 with 8
    // shows 8.
    for (int i = 0; i < std::min(area_->MaxStageCount, area_->StageCount()); ++i) {
      stages.push_back(area_->GetStageAt(i));
      // Writes into the area's shared stage models, not into copies. The list holds the same
      // objects, so calling this again is enough to renew the costs it reads.
      stages.back()->BonusStamina = BattleAreaHelper::GetStageStaminaNow(area_.get(), i, APIClock::Now());
    }
    return stages;
  }

  void OnTick(double now) {
    // Nothing changes while the half-stamina bonus runs. The first tick without it renews the
    // costs and ends the subscription; if there was no bonus to begin with, that is simply the
    // first tick.
    if (area_->BonusList.ExistHalfStaminaBonusNow(now)) return;
    // Called for its effect on the shared models; the returned list is not needed.
    AllStages();
    list_->UpdateStamina();
    tick_ = nullptr;
  }

  void SelectStage(int index) {
    // Asked again at the tap, because the area's session may have ended while the list stood open.
    if (!BattleAreaHelper::IsInSessionNow(area_.get(), APIClock::Now())) {
      AlertsFactory::CreateDeactiveEvent(area_->Name);
      return;
    }
    // Worked out anew for this moment instead of taken from BonusStamina, which dates from the
    // last AllStages.
    const int stamina = BattleAreaHelper::GetStageStaminaNow(area_.get(), index, APIClock::Now());
    CheckCanPlayBattle(*this, stamina, WhileAlive([this, index](BattleDisableReason reason) {
      // Any reason other than OK ends the attempt here and calls ConnectPvP; only OK goes on to
      // the decks, where ChooseDeck disconnects again.
      reason == BattleDisableReason::OK ? ChooseDeck(area_->GetStageAt(index)) : ConnectPvP();
    }));
  }

  void ChooseDeck(const std::shared_ptr<BattleStageModel>& stage) {
    DisconnectPvP();
    const auto choice =
        std::make_shared<SelectBattleDeckViewController>(Container(), area_->TargetDeckKind, area_, stage);
    // Captures the area and the stage but not this screen, so the callback does not depend on the
    // screen's life.
    choice->SelectDeckCallback = [area = area_, stage](CardDeck deck) { return NavigateQuest(area, stage, deck); };
    Push(choice);
  }

  // The server only confirms the deck. The lock stays until the scene has changed.
  static Task<> NavigateQuest(QuestArea area, std::shared_ptr<BattleStageModel> stage, CardDeck deck) {
    // The answer itself is not used. If the request throws, the move to the battle below is not
    // reached.
    co_await UnderLock(BattleRepository::GetDeck(DeckKind::NORMAL, deck->No));
    BattleNavigator::MoveToCpuBattle(
        ImmutableBattleModel::Create(area, stage, deck, std::nullopt, area->BonusList.List()));
  }

  void SelectReward(int index) {
    // A stage without a reward, or with one of a type that has no detail page, ignores the tap.
    const auto& reward = area_->GetStageAt(index)->Reward;
    if (reward && CommonDefinition::DetailPageExists(reward->Type))
      RewardDetailViewControllerFactory::Present(*reward, *this);
  }

  QuestArea area_;
  Handle<QuestStageListView> list_;
  Subscription tick_;
};

// Shows the active areas and leads on to the stages of one, either by a tap or at once when the
// navigation options name a battle. It remembers the scroll position between visits.
class QuestListViewController : public QuestScreen {
 public:
  explicit QuestListViewController(DisplayObjectContainer& container)
      : QuestScreen(container, Content::QUEST_AREA, BattleDefinition::GetName(BattleCategory::QUEST)) {}

  void Disappear(bool animated) override {
    // Read before the base class takes the screen down. The view is missing if the player leaves
    // before it was loaded; the older position is kept then.
    if (view_) scrollHistory_ = view_->ScrollY();
    QuestScreen::Disappear(animated);
  }

 private:
  Task<> Enter() override {
    const std::shared_ptr<QuestModel> quest = co_await QuestAPIRepository::GetCachedQuest();
    // One snapshot serves the list, the bonuses and the navigation, so all of them speak of the
    // same areas even if the time moves on during the awaits below.
    const ActiveQuest active = quest->GetActiveQuest(APIClock::Now());
    co_await HintPanelFactory::PresentTutorialHintIfRequired(TutorialFlagList::HINT_QUEST);
    AudioUtils::PlayBGM(HomeBGM::Current());
    const ObjectRef view = co_await LoadTemplate(BUNDLE, "QuestListView");
    Build(*view, active);
    ConnectPvP();
    // Comes last because it may push the next screen at once, on top of a list that is already
    // built.
    CheckNavigation(active);
  }

  void Build(SceneObject& view, const ActiveQuest& active) {
    constexpr float PADDING = 30, PADDING_BELOW_BONUS = 110;
    ShowCanvas(view, CameraHelper::Canvas_Camera_9());
    view_ = &view.AddComponent<QuestListView>();
    // The callback keeps the areas that were shown, so an index from the list finds the same area.
    // With bonuses the list starts at 110 instead of 30, to leave room for their plate.
    view_->UpdateView(active.Areas, active.Bonuses.Exists() ? PADDING_BELOW_BONUS : PADDING, scrollHistory_,
                      WhileAlive([this, areas = active.Areas](int index) {
                        SelectBattle(areas.at(static_cast<std::size_t>(index)), {});
                      }));
    AddBonusPlateToNavigationBar(active.Bonuses.List());
  }

  // A link, or the return from a battle, leads on to the stages; the first clear of an area leaves him here.
  void CheckNavigation(const ActiveQuest& active) {
    const NavigationOptions& options = CurrentNavigationOptions;
    for (const QuestArea& area : active.Areas) {
      // The first area that holds the battle is opened and the search ends. An area cleared for
      // the first time is passed over, and the check for a new world can follow.
      if (area->IsEqualOrInclude(options.BattleId) && !options.IsQuestAreaFirstCleared(*area))
        return SelectBattle(area, {.BattleId = options.BattleId});
    }
    // There may be no latest area, in which case no world is checked.
    if (const QuestArea latest = active.LatestArea()) CheckWorldOpening(latest->QuestType);
  }

  void CheckWorldOpening(QuestType world) {
    const TutorialQuestWorldOpenFlag& flag = TutorialFlagList::QUEST_WORLD_OPEN;
    // Without this test the panel would come up at every visit, not just while the tutorial step
    // is open.
    if (!flag.IsRequired(world)) return;
    HintPanelFactory::Present(flag.PanelTitle, std::string(flag.GetDisplayId()),
                              WhileAlive([this] { ProgressWorldOpening(); }));
  }

  void ProgressWorldOpening() {
    const TutorialQuestWorldOpenFlag& flag = TutorialFlagList::QUEST_WORLD_OPEN;
    ApplicationLock::Lock();
    UserManager::Instance().ProgressTutorialStatus(
        flag.Id, flag.GetValue() + 1, [](const auto&) { ApplicationLock::Unlock(); },
        WhileAlive([this](const APIError& error) { ShowAPIError(error, false); }));
  }

  void SelectBattle(const QuestArea& area, const NavigationOptions& options) {
    // If the lock is not passed, nothing is pushed and the player stays on the list.
    if (PassAreaLock(*area))
      Push(std::make_shared<QuestStageListViewController>(Container(), area), Content::UNKNOWN, options);
  }

  Handle<QuestListView> view_;
  // Empty until the screen is first left with its view loaded; the list then keeps its own
  // starting position.
  std::optional<float> scrollHistory_;
};

}  // namespace

ScreenPtr MakeQuestList(DisplayObjectContainer& container) {
  return std::make_shared<QuestListViewController>(container);
}

}  // namespace game
