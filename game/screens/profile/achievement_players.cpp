// Who has obtained one player tag most often: everybody in one tab, the player's friends in the other.
#include <array>

#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/models/profile/tag_achievements.h"
#include "game/screens/profile/achievement_cell.h"
#include "game/screens/profile/player_screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/chrome/user_name.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/buttons/tab_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using namespace ChromeParts;

std::shared_ptr<MovieClip> Symbol(const char* name) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::TAG_DETAIL, name);
}

// One row of the ranking. The background and the unit are children of the symbol, while the card,
// name and number are created here and placed on it.
class TagAchievementPlayerCell : public AbstractCell {
 public:
  explicit TagAchievementPlayerCell(PositiveCallback selected) : AbstractCell(std::move(selected)) {
    AddAsset(Symbol("TagAchievementPlayerCell"));
    base_ = AsMovieClip(Asset(), "base");
    unit_ = AsMovieClip(Asset(), "unit");
    card_ = Place(*Asset(), AddDestroyableItem(CardThumbnailSwf::Create(nullptr, false, false)), 40, 8);
    card_->Lock(true);
    const auto name = std::make_shared<UsernameStatusViewSwf>(UsernameStatusViewSwf::Style::CELL);
    name_ = Place(*Asset(), AddDestroyableItem(name), 250, 130);
    count_ = Place(*Asset(), AddDestroyableItem(Number(NumberStyle::CREAM100i, 52, BitmapFontDisplay::Align::LEFT)),
                   340, 50);
    AddDestroyableItem(ButtonOn(*Asset(), [this] { SelectPositive(); }));
  }

  void Update(bool isSelf, const TagAchievementPlayerModel& player) {
    // Both cases are set, because a reused cell may have shown the player himself before.
    base_->gotoAndStop(isSelf ? 2 : 1);
    card_->Update(player.User.LeaderCard, CardSort::GETTIME);
    name_->Update(UserStatusTransformer::HighestClass(player.User));
    count_->SetNum(player.Count);
    // The number's width changes with its digits, so this has to follow SetNum. A number 120 wide
    // at x 340 puts the unit at 340 + 120 + 4 = 464.
    unit_->x = count_->x + count_->width() + 4;
  }

 private:
  std::shared_ptr<MovieClip> base_, unit_;
  std::shared_ptr<CardThumbnailSwf> card_;
  std::shared_ptr<UsernameStatusViewSwf> name_;
  std::shared_ptr<BitmapFontDisplay> count_;
};

// Enter fetches the list of everybody and builds the header and the tabs from it. The friends'
// list is fetched when its tab is first chosen. Both answers stay in pages_, and one table at a
// time is built from the page that shown_ names.
class TagAchievementPlayerListController : public AppViewController {
 public:
  TagAchievementPlayerListController(DisplayObjectContainer& container, int achievementId)
      : AppViewController(container, Content::UNKNOWN, "達成者レコード",
                          {.PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::TAG}),
        achievementId_(achievementId) {}

  void Disappear(bool animated) override {
    // header_ is still null if the screen goes before AddHeader has run, and the navigation bar is
    // then left alone.
    if (header_) GetNavigationBar()->SetHeaderFrame(nullptr, false);
    EndView(header_);
    EndView(tabs_);
    EndView(table_);
    AppViewController::Disappear(animated);
  }

 private:
  // TABS is no tab but their number: it sizes pages_ and ends the range given to the TabView.
  enum Tab { ALL, FRIENDS, TABS };

  // What is kept of a tab while the other is shown. `players` stays empty until its answer has
  // arrived, which is how SelectTab knows whether to ask.
  struct Page {
    std::optional<TagAchievementPlayersModel> players;
    float scrollY = ScrollView::TOP;
  };

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::TAG_DETAIL, LinkageSWF::TAG_ACHIEVEMENT, LinkageSWF::BATTLE_COMMON,
                            LinkageSWF::COMMON_NUMBER);
    // This answer has to come first: AddHeader reads the record and both totals from it, and
    // ShowTable needs the tabs that AddHeader makes to find its upper edge.
    co_await Retrieve(ALL);
    AddHeader();
    ShowTable(ALL);
  }

  Task<> Retrieve(Tab tab) {
    const APIRequest request =
        tab == ALL ? Endpoints::TagAchievementAPI(achievementId_) : Endpoints::TagAchievementFriendAPI(achievementId_);
    const TagAchievementPlayersModel players = co_await request.SendAsync<TagAchievementPlayersModel>();
    pages_[tab].players = players;
    // Works on the stored copy, since the local one is const. If the request throws, neither line
    // runs and the page stays empty, so choosing the tab again asks again.
    pages_[tab].players->UpdateOwnTagAchievement(UserManager::Instance().User());
  }

  void AddHeader() {
    // The answer for everybody also carries the friends' total, so both tabs have their numbers
    // before the friends' list is asked for.
    const TagAchievementPlayersModel& all = *pages_[ALL].players;
    header_ = std::make_shared<TagAchievementCell>();
    header_->Update(ProfileCache::TagAchievement().IsNew(all.Achievement.FromTime), all.Achievement);
    GetNavigationBar()->SetHeaderFrame(header_, false);
    tabs_ = View().AddChild(std::make_shared<TabView>(Symbol("TagAchievementPlayersTab"), ALL, TABS,
                                                      [this](TabView&, int tab) { SelectTab(static_cast<Tab>(tab)); }));
    tabs_->AddTabText();
    tabs_->UpdateTextAt(ALL, NumberText(all.AllTotalCount));
    tabs_->UpdateTextAt(FRIENDS, NumberText(all.FriendTotalCount));
    using namespace LayoutUtils;
    tabs_->Layout(SCALE_X_EXCLUDE_TAB_NAV_BAR, SAFE_AREA_TOP_HEIGHT + GetNavigationBar()->BaseHeight() - 1, 12);
  }

  void SelectTab(Tab tab) {
    if (pages_[tab].players)
      ShowTable(tab);
    else
      Run(ShowFriends(), OnFailure::POP);
  }

  Task<> ShowFriends() {
    const InputLock lock;
    co_await Retrieve(FRIENDS);
    ShowTable(FRIENDS);
  }

  // Replaces the table by one for `tab`. The order matters: the scroll position is saved under the
  // old shown_ before the old table ends, and shown_ changes before the new table asks for cells,
  // because Players() follows it.
  void ShowTable(Tab tab) {
    if (table_) pages_[shown_].scrollY = table_->ScrollY();
    EndView(table_);
    shown_ = tab;
    const TagAchievementPlayersModel& all = *pages_[ALL].players;
    // The list ends at the limit while the total goes on counting: a total of 250 gets the note at
    // the bottom, a total of exactly 100 does not.
    const bool hasMore = (tab == ALL ? all.AllTotalCount : all.FriendTotalCount) > MOST_PLAYERS;
    const Rectangle rect =
        LayoutUtils::CalculateContentRect(tabs_->y + tabs_->TabHeight(), LayoutUtils::TAB_BAR_H, false, true);
    table_ = std::make_shared<SectionTableView>(rect, 20, 30, 30);
    table_->DelegateEmpty = [] { return Symbol("EmptyAchieverText"); };
    table_->DelegateNumOfCellsInSection = [this](int) { return static_cast<int>(Players().size()); };
    table_->DelegateCellSize = [](IndexPath) { return Vector2{960, 231}; };
    table_->DelegateCell = [this](IndexPath path) {
      auto cell = table_->ReuseCell<TagAchievementPlayerCell>();
      if (!cell) {
        cell = std::make_shared<TagAchievementPlayerCell>(
            [this](AbstractCell& chosen) { ShowPlayer(Players().at(chosen.Index).User); });
      }
      const TagAchievementPlayerModel& player = Players().at(static_cast<std::size_t>(path.Index));
      cell->Index = path.Index;
      cell->Update(player.User.UserId == UserManager::Instance().User().UserId, player);
      return cell;
    };
    table_->SetMaskEnabled(true);
    // Index 0 puts the table beneath the tabs, which were added before it.
    View().AddChildAt(table_, 0);
    if (hasMore) table_->AddItemToBottom(Symbol("Over100AchieverText"), 30);
    table_->UpdateVisibleCells();
    // A tab shown for the first time starts at ScrollView::TOP, and one shown before returns to
    // where it was left.
    table_->SetScrollY(pages_[tab].scrollY);
  }

  // The optional is dereferenced unchecked, so shown_ may only name a tab whose Retrieve has
  // finished.
  const std::vector<TagAchievementPlayerModel>& Players() const { return pages_[shown_].players->Players; }

  // The list can still hold players who have been deleted; for them an alert takes the place of
  // the player's page.
  static void ShowPlayer(const UserModel& player) {
    if (player.Deleted)
      AlertsFactory::CreateDeletedUser();
    else
      Flows::Start(PlayerInfoFlow{player.UserId, "record"});
  }

  static constexpr int MOST_PLAYERS = 100;  // that the server tells

  int achievementId_;
  std::array<Page, TABS> pages_;
  Tab shown_ = ALL;  // in the table
  std::shared_ptr<TagAchievementCell> header_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeAchievementPlayers(DisplayObjectContainer& container, int achievementId) {
  return std::make_shared<TagAchievementPlayerListController>(container, achievementId);
}

}  // namespace game
