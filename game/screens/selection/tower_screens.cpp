// The tower: the column of its floors, one floor with its rules, and where the player's friends stand.

#include "game/definitions/app/screens/quests.h"
#include "game/models/profile/friends.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/models/selection/rankings.h"
#include "game/models/selection/tower.h"
#include "game/screens/selection/rule_table.h"
#include "game/screens/selection/selection.h"
#include "game/screens/selection/tower_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/battle_alerts.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/list_screens.h"
#include "game/ui/players/player_lists.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/selection/battle_detail_screen.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using Tower = std::shared_ptr<TowerAreaModel>;

void DressAsTower(ScreenLook& look) {
  look.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE;
  look.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::TOWER;
}

// The friends by their highest floors.
class TowerRankingViewController : public AbstractRankingViewController {
 public:
  TowerRankingViewController(DisplayObjectContainer& container, std::string towerSeason)
      : AbstractRankingViewController(container), towerSeason_(std::move(towerSeason)) {
    Title = "戦友状況";
    DressAsTower(Look);
  }

 private:
  Task<> Enter() override {
    if (!ranking_) {
      ranking_ = co_await Endpoints::TowerRankingAPI(towerSeason_).SendAsync<TowerRankingListModel>();
    }
    AddStatusBar();
    AddRankingView();
  }

  void AddRankingView() override {
    RemoveRankingView();
    statusBar_->SetRanking(ranking_->MyRanking);
    const auto rowOf = [this](const AbstractCell& cell) -> const TowerRankingModel& {
      return ranking_->Rankings.at(static_cast<std::size_t>(cell.Index));
    };
    const auto showPlayer = [rowOf](AbstractCell& cell) {
      Flows::Start(PlayerInfoFlow{rowOf(cell).User.UserId, "tower"});
    };
    const auto create = [showPlayer] { return std::make_shared<RankingTowerCell>(showPlayer); };
    const auto update = [rowOf](RankingTowerCell& cell) {
      cell.Update(rowOf(cell).User.UserId == UserManager::Instance().User().UserId, rowOf(cell));
    };
    list_ = View().AddChildAt(
        std::make_shared<ListView<RankingTowerCell>>(BattleClip("TextEmptyRanking"), create, update), 0);
    list_->SetMaskEnabled(true);
    const float top = statusBar_->y + statusBar_->BaseHeight();
    list_->UpdateTableRect(LayoutUtils::CalculateContentRect(top, LayoutUtils::TAB_BAR_H, false, true), 0, 35, 30);
    list_->UpdateCellCount(static_cast<int>(ranking_->Rankings.size()));
  }

  void RemoveRankingView() override { EndView(list_); }

  std::string towerSeason_;
  std::optional<TowerRankingListModel> ranking_;
  std::shared_ptr<ListViewBase> list_;
};

class TowerFriendListViewController : public AbstractUserListViewController {
 public:
  TowerFriendListViewController(DisplayObjectContainer& container, std::string towerSeason, std::string stageId)
      : AbstractUserListViewController(container, Content::TOWER_FRIEND_LIST, "この階層にいる戦友一覧"),
        towerSeason_(std::move(towerSeason)),
        stageId_(std::move(stageId)) {
    DressAsTower(Look);
  }

 private:
  using Friends = UserListModel<FriendModel>;

  Task<> Enter() override {
    co_await LoadSwfBundles(USER_CELL_ARTWORK);
    Task<Friends> asking = Endpoints::TowerFriendAPI(towerSeason_, stageId_).SendAsync([](const JsonNode& data) {
      return Friends(data, "friend");
    });
    friends_ = co_await asking;
    AddListView();
  }

  std::string GetContentKPIKey() const override { return "towerfriend"; }
  const UserModel& GetUserData(int index) const override { return friends_->Item(index); }
  int GetListCount() const override { return friends_->Count(); }

  std::string towerSeason_, stageId_;
  std::optional<Friends> friends_;
};

// What the column and the single floor share: the bar, a content that scrolls, and where a floor's cell leads.
class TowerScreen : public AbstractBattleDetailViewController {
 public:
  TowerScreen(DisplayObjectContainer& container, game::Content::Name content, const Tower& tower)
      : AbstractBattleDetailViewController(container, content, tower), tower_(tower) {
    *Title += "詳細";
  }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractBattleDetailViewController::Appear(animated, destination, options);
    AddNavigationBarRightItemDescription(tower_->DescriptionURL);
  }

 protected:
  // The content's size is in units of the design.
  void AddScrollView(const Rectangle& rect, float padding, const std::shared_ptr<DisplayObject>& content,
                     Vector2 size) {
    const float scale = rect.width / LayoutUtils::PSD_W;
    scrollView_ = View().AddChildAt(
        std::make_shared<ScrollView>(LayoutUtils::STAGE_W, rect.height, padding * scale, padding * scale), 0);
    scrollView_->y = rect.y;
    scrollView_->AddItem(content, scale);
    content->x = (LayoutUtils::STAGE_W - size.x * scale) / 2;
    scrollView_->SetContentSize(LayoutUtils::STAGE_W, size.y * scale, true);
  }

  void RemoveViews() override {
    EndView(scrollView_);
    AbstractBattleDetailViewController::RemoveViews();
  }

  void PresentReward(int stageIndex) {
    const auto floor = tower_->GetStageAt(stageIndex);
    if (floor && floor->Reward && CommonDefinition::DetailPageExists(floor->Reward->Type))
      RewardDetailViewControllerFactory::Present(*floor->Reward, *this);
  }

  void PushFriendListViewController(int stageIndex) {
    if (const auto floor = tower_->GetStageAt(stageIndex))
      Push(std::make_shared<TowerFriendListViewController>(Container(), tower_->TowerSeason, floor->Id));
  }

  Tower tower_;
  std::shared_ptr<ScrollView> scrollView_;
};

class TowerDetailViewController : public TowerScreen {
 public:
  TowerDetailViewController(DisplayObjectContainer& container, const Tower& tower, int stageIndex)
      : TowerScreen(container, Content::TOWER_DETAIL, tower),
        index_(stageIndex),
        floor_(tower->GetStageAt(stageIndex)) {}

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::TOWER, LinkageSWF::COMMON_SELECT_MENU);
    UpdateBattleAreaModel();
    AddViews();
  }

  std::shared_ptr<BattleAreaHeaderViewSwf> CreateHeaderView() override {
    return std::make_shared<TowerStageHeaderView>(
        *floor_, [this](AbstractCell&) { PresentReward(index_); },
        [this](AbstractCell&) { PushFriendListViewController(index_); });
  }

  void AddViews() override {
    TowerScreen::AddViews();
    footer_ = View().AddChild(std::make_shared<BattleStartFooterView>(
        DeckKind::TOWER, [this] { PresentModalEditDeck(); }, [this] { Start(); }, true));
    footer_->Update(BattleAreaHelper::GetStageStaminaNow(tower_.get(), index_, APIClock::Now()), floor_->Waves());
    footer_->ChangeDarkStartButton(floor_->IsClear() || floor_->IsSkip() || !IsNextFloor() || !MayEnter(), true);

    const auto content = std::make_shared<DisplayObjectContainer>();
    if (floor_->SkipEnable)
      skipView_ = content->AddChild(std::make_shared<SkipCheckView>([this] { RunSkipStep(SkipCheck()); }));
    ruleTable_ = ChromeParts::Place(*content, std::make_shared<StitchedFrameRuleTableView>(), 0,
                                    skipView_ ? skipView_->height() + 19 : 0);
    ruleTable_->Update(floor_->IsRetryEnable, floor_->DeckRule->DeckCost, floor_->DeckCostCuts);
    Rectangle rect = GetContentRect();
    rect.height -= footer_->BaseHeight();
    AddScrollView(rect, 30, content, {ruleTable_->width(), content->height()});
  }

  void RemoveViews() override {
    EndView(footer_);
    EndView(skipView_);
    EndView(ruleTable_);
    TowerScreen::RemoveViews();
  }

  bool IsNextFloor() const { return index_ == tower_->CurrentFocusStageIndex; }

  bool MayEnter() const {
    const LoginUserModel& user = UserManager::Instance().User();
    return floor_->EntryRule.Validate(user.Rank, user.ClassMatch.LastHighestClass.Id);
  }

  void Start() {
    if (!ValidateInSession()) return;
    if (floor_->IsClear())
      AlertsFactory::CreateTowerFloorCleard();
    else if (floor_->IsSkip())
      AlertsFactory::CreateAlreadyTowerSkip();
    else if (!IsNextFloor())
      AlertsFactory::CreateNextPossibleStage(tower_->GetStageAt(tower_->CurrentFocusStageIndex)->No);
    else if (!MayEnter())
      AlertsFactory::CreateLimitClassStage(floor_->EntryRule.NeedClassIdLower);
    else
      ChallengeStage(index_);
  }

  void PresentModalEditDeck() {
    PresentEventDeckModalNavigationController(
        {.targetDeckKind = DeckKind::TOWER, .targetBattleArea = tower_, .connectLiveServerOnDismiss = true});
  }

  // --- Skipping

  void RunSkipStep(Task<> step) { Run(Telling(std::move(step)), OnFailure::STAY); }

  Task<> Telling(Task<> step) {
    try {
      co_await step;
    } catch (const APIErrorException& failure) {
      ShowModeAPIError(*this, failure.APIError, false);
    }
  }

  Task<> SkipCheck() {
    const InputLock lock;
    const TowerSkipCheckModel question =
        co_await Endpoints::TowerSkipCheckAPI(tower_->TowerSeason, floor_->Id).SendAsync<TowerSkipCheckModel>();
    AlertsFactory::CreateTowerSkipCheck(question.Title, question.Message,
                                        WhileAlive([this](const CanvasAlert& alert, int) {
                                          if (alert.IsSelectPositive()) RunSkipStep(Skip());
                                        }));
  }

  Task<> Skip() {
    const InputLock lock;
    co_await Endpoints::TowerSkipAPI(tower_->TowerSeason, floor_->Id).SendAsync();
    tower_->IsSkipDone = true;
    AlertsFactory::CreateTowerSkip(WhileAlive([this](const CanvasAlert&, int) { Pop(); }));
  }

  int index_;
  std::shared_ptr<BattleStageModel> floor_;
  std::shared_ptr<BattleStartFooterView> footer_;
  std::shared_ptr<SkipCheckView> skipView_;
  std::shared_ptr<StitchedFrameRuleTableView> ruleTable_;
};

class TowerTopViewController : public TowerScreen {
 public:
  TowerTopViewController(DisplayObjectContainer& container, const Tower& tower)
      : TowerScreen(container, Content::TOWER_TOP, tower) {}

 private:
  static Tower ReadTower(const JsonNode& data) {
    Tower tower = std::dynamic_pointer_cast<TowerAreaModel>(BattleAreaFactory::Create(data, CurrentRewardReader()));
    if (!tower) throw std::runtime_error("The answer about the tower describes none.");
    return tower;
  }

  Task<> Enter() override {
    if (tower_->Stages.empty() || tower_->IsSkipDone) {
      tower_ = co_await Endpoints::TowerDetailAPI(tower_->TowerSeason).SendAsync(ReadTower);
      area_ = tower_;
    }
    co_await LoadSwfBundles(LinkageSWF::TOWER);
    UpdateBattleAreaModel();
    ApplicationLock::Unlock();
    if (CurrentNavigationOptions.DidLoseTowerJustBefore(tower_.get()) && !tower_->Stages.empty())
      co_return PushDetailViewController(tower_->CurrentFocusStageIndex);
    AddViews();
    co_await Climb(CurrentNavigationOptions.GetClearIndexByTowerJustBefore(tower_.get()));
  }

  // From the foot up to the next floor; a floor that was just cleared gets its stamp on the way.
  Task<> Climb(int clearedIndex) {
    constexpr float PAUSE = 0.1f, SCROLL_TIME = 0.4f, FOCUS_TIME = 0.3f;
    const int focus = tower_->CurrentFocusStageIndex;
    scrollView_->SetScrollY(scrollView_->MinScrollY());
    ShowVisibleCells();
    co_await Delay(PAUSE);
    const float focusY = column_->scaleY * TowerStageCell::HEIGHT * static_cast<float>(focus);
    scrollView_->ScrollTo(scrollView_->ConvertValidScrollY(scrollView_->MaxScrollY() - focusY), SCROLL_TIME,
                          "easeInOutExpo");
    const float pause = CellAt(clearedIndex) ? PAUSE : 0;
    co_await Delay(SCROLL_TIME + pause);
    if (TowerStageCell* cleared = CellAt(clearedIndex)) {
      cleared->StartClearAnimation();
      co_await Delay(TowerStageCell::CLEAR_ANIMATION_TIME);
    }
    if (tower_->IsAllStagesCleared || !CellAt(focus)) co_return;
    if (cells_.size() > 1) {
      OpenColumnAround(focus, FOCUS_TIME);
      co_await Delay(FOCUS_TIME);
    }
    CellAt(focus)->StartFocusInAnimation(FOCUS_TIME);
  }

  // Makes room above and below that floor for its frame.
  void OpenColumnAround(int focus, float time) {
    for (int index = focus; TowerStageCell* cell = CellAt(index); ++index)
      cell->MoveTo(cell->x, cell->y + (index == focus ? FOCUS_GAP : 2 * FOCUS_GAP), time);
  }

  std::shared_ptr<BattleAreaHeaderViewSwf> CreateHeaderView() override {
    const auto header = std::make_shared<BattleAreaTowerHeaderView>(
        tower_, [this] { Push(std::make_shared<TowerRankingViewController>(Container(), tower_->TowerSeason)); });
    header->SetClearBestNo(tower_->ClearedMaxFloor);
    return header;
  }

  void AddViews() override {
    TowerScreen::AddViews();
    column_ = std::make_shared<DisplayObjectContainer>();
    for (int index = 0; index < std::min(tower_->MaxStageCount, tower_->StageCount()); ++index) {
      const auto cell = std::make_shared<TowerStageCell>(
          [this](AbstractCell& tapped) { PresentReward(tapped.Index); },
          [this](AbstractCell& tapped) { PushDetailViewController(tapped.Index); },
          [this](AbstractCell& tapped) { PushFriendListViewController(tapped.Index); });
      cell->Index = index;
      cells_.push_back(ChromeParts::Place(*column_, cell, 0, TowerStageCell::HEIGHT * static_cast<float>(index)));
    }
    const Vector2 size{cells_.empty() ? 0 : cells_.front()->GetRect().width,
                       TowerStageCell::HEIGHT * static_cast<float>(cells_.size()) + FOCUS_GAP};
    AddScrollView(GetContentRect(), 50, column_, size);
    scrollView_->ScrollCallback = [this](float) { ShowVisibleCells(); };
  }

  // A cell is filled when it is first seen.
  void ShowVisibleCells() {
    for (const auto& cell : cells_) {
      const float top = cell->localToGlobal({}).y;
      cell->visible = top > 0 && top < LayoutUtils::STAGE_H;
      const auto floor = cell->visible && !cell->Updated() ? tower_->GetStageAt(cell->Index) : nullptr;
      if (floor) cell->Update(*floor);
    }
  }

  void RemoveViews() override {
    for (auto& cell : std::exchange(cells_, {})) EndView(cell);
    column_ = nullptr;
    TowerScreen::RemoveViews();
  }

  TowerStageCell* CellAt(int index) const {
    return index >= 0 && index < std::ssize(cells_) ? cells_[static_cast<std::size_t>(index)].get() : nullptr;
  }

  void PushDetailViewController(int stageIndex) {
    if (tower_->GetStageAt(stageIndex))
      Push(std::make_shared<TowerDetailViewController>(Container(), tower_, stageIndex));
  }

  static constexpr float FOCUS_GAP = 30;

  std::shared_ptr<DisplayObjectContainer> column_;
  std::vector<std::shared_ptr<TowerStageCell>> cells_;
};

}  // namespace

ScreenPtr MakeTowerTop(DisplayObjectContainer& container, std::shared_ptr<TowerAreaModel> tower) {
  return std::make_shared<TowerTopViewController>(container, tower);
}

}  // namespace game
