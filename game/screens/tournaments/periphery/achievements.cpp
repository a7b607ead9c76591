// How everybody stands this month: players by their points, those of the weekends, and the tournaments that were the
// most exciting.
#include "game/screens/tournaments/periphery/achievements.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/tournaments.h"
#include "game/models/modes/custom_battle_challenges.h"
#include "game/screens/tournaments/tournament_cells.h"
#include "game/screens/tournaments/tournament_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// TABS also sizes the stored scroll positions and bounds the stored tab. Tab 0 shows the permanent
// points, tab 1 those of the weekends, and CLIMAX_TAB the tournaments; whatever is not CLIMAX_TAB
// is taken for a list of players.
constexpr int TABS = 3, CLIMAX_TAB = 2;
constexpr float TAB_MARGIN = 18;

std::shared_ptr<MovieClip> AchievementClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::CUSTOM_BATTLE_ACHIEVEMENT, symbol);
}

// A player below the plate with his points.
class CustomBattlePlayerAchievmentRankingCell : public UserTagCell {
 public:
  explicit CustomBattlePlayerAchievmentRankingCell(PositiveCallback selected) : UserTagCell(std::move(selected)) {
    using namespace ChromeParts;
    const auto plate = AchievementClip("PointPlate");
    Place(*plate, IconFactory::CupPoint_Circle(46), 26, 20);
    // Aligned to the right and placed 35 from the plate's right edge, so longer numbers grow to
    // the left.
    point_ = Place(
        *plate, AddDestroyableItem(Number(NumberStyle::CUSTOM_LIGHT_YELLOW100i, 42, BitmapFontDisplay::Align::RIGHT)),
        plate->width() - 35, 25);
    // The plate lies above the origin of the cell by its own height, and AddTopItem is given the
    // same constant; the two must change together.
    plate->x = 10, plate->y = -PLATE_HEIGHT;
    AddTopItem(plate, PLATE_HEIGHT);
  }

  // Cells are reused, so everything that depends on the player is set anew here. The last argument
  // below tells whether he is the player himself.
  void Update(const CustomBattlePlayerAchievementModel& standing) {
    UserTagCell::Update(standing.Player, true, standing.Player.UserId == UserManager::Instance().User().UserId);
    point_->SetString(NumberText(standing.Point) + "P");
  }

 private:
  static constexpr float PLATE_HEIGHT = 90;
  std::shared_ptr<BitmapFontDisplay> point_;
};

// Holds one table at a time, for the chosen tab. A change of tab stores the scroll position,
// removes the table and asks the server again, so the figures are fresh but the place in the list
// is kept.
class CustomBattleMonthlyAchievementViewController : public RebuiltViewController {
 public:
  explicit CustomBattleMonthlyAchievementViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, game::Content::CUSTOM_BATTLE_ACHIEVEMENT_RANKING, "今月のみんなの状況",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE,
                               .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::CUSTOM_BATTLE}) {
    // The array has no initializer, so its values would be indeterminate without this. AddTable
    // reads the position of a tab even on the first visit.
    scrollY_.fill(ScrollView::TOP);
  }

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    if (HasNavigationBar()) GetNavigationBar()->SetHiddenRightItemContainer(true);
  }

 private:
  Task<> Enter() override {
    // A copy, because the shared list is extended for this screen only.
    std::vector<LinkageSWF::Entry> artwork = TOURNAMENT_ARTWORK;
    artwork.insert(artwork.end(), {LinkageSWF::CUSTOM_BATTLE_ACHIEVEMENT, LinkageSWF::FRIEND});
    co_await LoadSwfBundles(std::move(artwork));
    // The stored index may lie outside the tabs: 5 becomes 2 and -1 becomes 0. It is used as an
    // index into scrollY_, so it must be in range.
    const int tab = std::clamp(UserPrefs::CustomBattleMonthlyAchievementTabIndex(), 0, TABS - 1);
    tabs_ = View().AddChild(std::make_shared<TabView>(AchievementClip("AchievementTab"), tab, TABS,
                                                      [this](TabView&, int index) { Select(index); }));
    // The tabs must be in place before Select, since AddTable derives the top of the table from
    // them.
    tabs_->Layout(LayoutUtils::CONTENT_SCALE(), LayoutUtils::SAFE_AREA_TOP_HEIGHT + LayoutUtils::NAV_BAR_H, TAB_MARGIN);
    Select(tab);
  }

  void RemoveViews() override {
    // Goes first, while tab_ still names the table that is removed.
    RemoveTable();
    EndView(tabs_);
  }

  void RemoveTable() {
    // Stored under the tab that is being left, so this must run before tab_ changes. Without a
    // table the position stored earlier remains.
    if (table_) scrollY_[static_cast<std::size_t>(tab_)] = table_->ScrollY();
    EndView(table_);
  }

  // Removes the old table before the request starts, so nothing of the former tab is seen while
  // the new one loads. The choice is saved at once, even if the request then fails and the screen
  // is popped.
  void Select(int tab) {
    RemoveTable();
    tab_ = tab;
    UserPrefs::SetCustomBattleMonthlyAchievementTabIndex(tab);
    Run(tab == CLIMAX_TAB ? ShowBattles() : ShowPlayers(tab), OnFailure::POP);
  }

  Task<> ShowPlayers(int tab) {
    // Held until the table stands, so that no tap on another tab changes tab_ between the request
    // and AddTable.
    const InputLock lock;
    const APIRequest request =
        tab == 0 ? Endpoints::CustomBattleAchievementPermanentAPI() : Endpoints::CustombattleAchievementWeekendAPI();
    const CustomBattlePlayerAchievementListModel list =
        co_await request.SendAsync<CustomBattlePlayerAchievementListModel>();
    // Kept in a member, because the cells read the players while the table is scrolled, long after
    // the local list is gone.
    players_ = list.TagDisplayPlayers;
    AddTable(players_.size(), {966, 390}, "EmptyPlayerAchiecment", "TextMaxPlayerAchiecment", [this](int index) {
      // The table hands back a cell that has scrolled out of sight, or null if it has none to
      // spare; only then is a new one made.
      auto cell = table_->ReuseCell<CustomBattlePlayerAchievmentRankingCell>();
      if (!cell)
        cell = std::make_shared<CustomBattlePlayerAchievmentRankingCell>([this](AbstractCell& tapped) {
          // Reads the index of the tapped cell, not the one for which the cell was created: a cell
          // made for row 0 may show row 12 by now.
          const std::uint64_t userId = players_.at(static_cast<std::size_t>(tapped.Index)).Player.UserId;
          Flows::Start(PlayerInfoFlow{userId, "custom_achievement"});
        });
      cell->Index = index;
      cell->Update(players_.at(static_cast<std::size_t>(index)));
      return cell;
    });
  }

  Task<> ShowBattles() {
    const InputLock lock;
    Task<CustomBattleAchievementClimaxBattleListModel> asking =
        Endpoints::CustomBattleAchievementClimaxBattleAPI().SendAsync([](const JsonNode& data) {
          return CustomBattleAchievementClimaxBattleListModel(data, CurrentRewardReader());
        });
    const CustomBattleAchievementClimaxBattleListModel list = co_await asking;
    // The rows, the taps and the member list all go through At, which reads this member, so it
    // must be filled before the table is.
    battles_ = list.ClimaxBattles;
    // The width of the usual cell with a lower height, to match Footer::NONE below. The two must
    // change together.
    constexpr Vector2 WITHOUT_FOOTER{CustomBattleCell::CELL_SIZE.x, 670};
    AddTable(battles_.size(), WITHOUT_FOOTER, "EmptyClimaxBattle", "TextMaxClimaxBattle", [this](int index) {
      auto cell = table_->ReuseCell<CustomBattleCell>();
      if (!cell)
        cell = std::make_shared<CustomBattleCell>(
            [this](int tapped) { Run(ShowCustomBattleResult(*this, At(tapped).Id), OnFailure::STAY); },
            [this](int tapped) { Push(MakeCustomBattleMemberList(Container(), At(tapped))); },
            CustomBattleCell::Footer::NONE);
      cell->Index = index;
      // The time is read whenever a cell is filled, so a cell that scrolls in later is drawn for
      // that moment.
      cell->Update(APIClock::Now(), At(index));
      return cell;
    });
  }

  // The reference is valid only while battles_ is unchanged, and an index out of range throws.
  const CustomBattleAreaModel& At(int index) const { return *battles_.at(static_cast<std::size_t>(index)); }

  // Expects that the earlier table has been removed. count is copied into the delegates, so the
  // table does not follow later changes of the member lists; those need a new table.
  void AddTable(std::size_t count, Vector2 cellSize, const char* emptySymbol, const char* bottomSymbol,
                std::function<SectionTableView::Cell(int)> fill) {
    // The position of the tabs includes the safe area, which is taken off here. With a safe area
    // of 40 and tabs at 130 that are 100 high, the margin is 130 - 40 + 100 = 190.
    const Rectangle rect = LayoutUtils::CalculateContentRect(
        tabs_->y - LayoutUtils::SAFE_AREA_TOP_HEIGHT + tabs_->TabHeight(), LayoutUtils::TAB_BAR_H, true, true);
    // The larger padding at the bottom, the footer and the closing text exist only if there are
    // rows. An empty table shows just the clip from DelegateEmpty.
    table_ = std::make_shared<SectionTableView>(rect, 30, count > 0 ? 150 : 0, 30);
    table_->DelegateNumOfCellsInSection = [count](int) { return static_cast<int>(count); };
    table_->DelegateCellSize = [cellSize](IndexPath) { return cellSize; };
    table_->DelegateCell = [fill = std::move(fill)](IndexPath path) { return fill(path.Index); };
    table_->DelegateEmpty = [emptySymbol] { return AchievementClip(emptySymbol); };
    table_->SetMaskEnabled(true);
    View().AddChildAt(table_, 0);
    if (count > 0) table_->SetFooterHeight(80);
    // This asks for cells, and filling them uses table_, so it must follow both the assignment of
    // the member and the delegates.
    table_->UpdateVisibleCells();
    if (count > 0) table_->AddItemToBottom(AchievementClip(bottomSymbol), 30);
    table_->SetScrollBarHidden(true);
    // Comes last, when rows, footer and closing text have given the table its full height.
    table_->SetScrollY(scrollY_[static_cast<std::size_t>(tab_)]);
  }

  int tab_ = 0;
  std::array<float, TABS> scrollY_;
  std::vector<CustomBattlePlayerAchievementModel> players_;
  std::vector<CustomBattleAreaPtr> battles_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeCustomBattleMonthlyAchievement(DisplayObjectContainer& container) {
  return std::make_shared<CustomBattleMonthlyAchievementViewController>(container);
}

}  // namespace game
