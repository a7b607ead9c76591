/*
 * Runs a ranking screen with two tabs: it loads the artwork, asks for a list and builds a table
 * over it. A change of tab asks again and replaces the table. The table keeps no rows itself but
 * reads them through Count, UserAt and CellAt, so Retrieve has to be done before AddRankingView.
 */
#include "game/ui/players/tabbed_ranking.h"

#include "game/base/view/layout_utils.h"
#include "game/models/profile/user.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/numbers/status_bars.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

TabbedRankingViewController::TabbedRankingViewController(DisplayObjectContainer& container, RankingLook look)
    : AbstractRankingWithTabViewController(container), look_(std::move(look)) {
  Look.PreferredNavigationBarStyle = look_.bar;
  Look.PreferredNavigationBarTitleIcon = look_.titleIcon;
  // Added here so that no mode has to list them.
  look_.artwork.insert(look_.artwork.end(), {LinkageSWF::RANKING, LinkageSWF::BATTLE_COMMON});
}

// The tabs and the status bar come before the table, whose top is measured from them.
Task<> TabbedRankingViewController::Enter() {
  co_await LoadSwfBundles(look_.artwork);
  co_await Retrieve("top");
  AddTabView(2);
  if (look_.showsOwnPlace) AddStatusBar();
  AddRankingView();
}

void TabbedRankingViewController::OnSelectTab(TabView&, int newIndex) {
  table_->ScrollToTop();
  Run(ShowTab(newIndex), OnFailure::POP);
}

Task<> TabbedRankingViewController::ShowTab(int tab) {
  // Lives as long as the coroutine, so it holds through the wait and ends with it, even if the
  // request throws.
  const InputLock lock;
  Task<> asking = Retrieve(tab == 0 ? "top" : "friend");
  co_await asking;
  AddRankingView();
}

std::shared_ptr<MovieClip> TabbedRankingViewController::CreateRankingTabBase() const {
  return LinkageSWF::CreateMovieClip(LinkageSWF::RANKING, "ranking_tab");
}

void TabbedRankingViewController::AddRankingView() {
  EndView(table_);
  if (statusBar_) statusBar_->SetRanking(OwnPlace());
  // The table starts below the status bar, or right below the tabs if there is none.
  const float top = statusBar_ ? statusBar_->y + statusBar_->BaseHeight() : tabs_->y + tabs_->TabHeight();
  const Rectangle rect = LayoutUtils::CalculateContentRect(top, LayoutUtils::TAB_BAR_H, false, true);
  table_ = std::make_shared<SectionTableView>(rect, 30, 30, 30);
  table_->DelegateNumOfCellsInSection = [this](int) { return Count(); };
  table_->DelegateCellSize = [this](IndexPath) { return Vector2{966, look_.rowHeight}; };
  const auto tapped = WhileAlive([this](AbstractCell& cell) { OpenPlayer(cell.Index); });
  table_->DelegateCell = [this, tapped](IndexPath path) {
    const bool isSelf = UserAt(path.Index).UserId == UserManager::Instance().User().UserId;
    const auto cell = CellAt(*table_, path.Index, isSelf, tapped);
    // The tap callback reads Index when it is called, so a reused cell must get its new one here.
    cell->Index = path.Index;
    return cell;
  };
  table_->DelegateEmpty = [this] { return LinkageSWF::CreateMovieClip(look_.textArtwork, look_.emptyText); };
  table_->SetMaskEnabled(true);
  // At the bottom of the view, so that tabs and bar are drawn over the rows.
  View().AddChildAt(table_, 0);
  if (!look_.note.empty() && Count() > 0)
    table_->AddItemToTop(LinkageSWF::CreateMovieClip(look_.textArtwork, look_.note), 30, 30, true);
  table_->UpdateVisibleCells();
}

void TabbedRankingViewController::RemoveRankingView() {
  EndView(table_);
}

// The first case that fits wins. A player who is not deleted, with no contentKey set and no
// leader, opens nothing.
void TabbedRankingViewController::OpenPlayer(int index) {
  const UserModel& user = UserAt(index);
  if (user.Deleted)
    AlertsFactory::CreateDeletedUser();
  else if (!look_.contentKey.empty())
    Flows::Start(PlayerInfoFlow{user.UserId, look_.contentKey});
  else if (user.LeaderCard)
    Flows::Start(OtherCardDetailFlow{user.LeaderCard->Clone()});
}

}  // namespace game
