// The ranking of a mission of all players: everybody's best, or that of the friends.

#include "game/base/view/layout_utils.h"
#include "game/models/selection/rankings.h"
#include "game/screens/selection/selection.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/menus/list_screens.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

class VsAllMissionRankingViewController : public AbstractRankingWithTabViewController {
 public:
  VsAllMissionRankingViewController(DisplayObjectContainer& container, int groupId)
      : AbstractRankingWithTabViewController(container), groupId_(groupId) {
    Look.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE;
    Look.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::DECISIVE;
  }

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    Run(Enter(), OnFailure::POP);
  }

 private:
  Task<> Enter() {
    Task<> loading =
        WaitFor(LoadSwfBundles({LinkageSWF::RANKING, LinkageSWF::BATTLE_COMMON, LinkageSWF::MISSION_PROGRESS}));
    ApplicationLock::Lock();
    co_await loading;
    Task<> asking = RetrieveRanking(0);
    co_await asking;
    AddTabView(2);
    AddRankingView();
  }

  Task<> RetrieveRanking(int tab) {
    ApplicationLock::Lock();
    Task<VsAllMissionRankingListModel> asking =
        Endpoints::MissionRankingAPI(groupId_, tab == 0 ? "top" : "friend").SendAsync<VsAllMissionRankingListModel>();
    const VsAllMissionRankingListModel list = co_await asking;
    rankings_ = list.Rankings;
    ApplicationLock::Unlock();
    if (table_) table_->UpdateVisibleCells();
  }

  std::shared_ptr<MovieClip> CreateRankingTabBase() const override {
    return LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, "ranking_tab");
  }

  void OnSelectTab(TabView&, int newIndex) override {
    table_->ScrollToTop();
    Run(RetrieveRanking(newIndex), OnFailure::POP);
  }

  void AddRankingView() override {
    const Rectangle rect =
        LayoutUtils::CalculateContentRect(tabs_->y + tabs_->TabHeight(), LayoutUtils::TAB_BAR_H, false, true);
    table_ = std::make_shared<SectionTableView>(rect, 30, 30, 30);
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(rankings_.size()); };
    table_->DelegateCellSize = [](IndexPath) { return Vector2{966, 231}; };
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path.Index); };
    table_->DelegateEmpty = [] { return LinkageSWF::CreateMovieClip(LinkageSWF::BATTLE_COMMON, "TextEmptyRanking"); };
    table_->SetMaskEnabled(true);
    View().AddChildAt(table_, 0);
    table_->UpdateVisibleCells();
  }

  void RemoveRankingView() override { EndView(table_); }

  SectionTableView::Cell CellAt(int index) {
    auto cell = table_->ReuseCell<RankingMissionCell>();
    if (!cell) {
      cell = std::make_shared<RankingMissionCell>(WhileAlive([this](AbstractCell& tapped) {
        Flows::Start(PlayerInfoFlow{rankings_.at(tapped.Index).User.UserId, "vscpu"});
      }));
    }
    const VsAllMissionRankingModel& ranking = rankings_.at(index);
    cell->Index = index;
    cell->Update(ranking.User.UserId == UserManager::Instance().User().UserId, ranking);
    return cell;
  }

  int groupId_;
  std::vector<VsAllMissionRankingModel> rankings_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeAllMissionRanking(DisplayObjectContainer& container, const AllMissionRankingScreen& screen) {
  return std::make_shared<VsAllMissionRankingViewController>(container, screen.groupId);
}

}  // namespace game
