// The player's friends. He finds one by name, order or protection, and protects or leaves him.
#include "engine/run/loop_state.h"
#include "game/base/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/screens/friends/friend_tables.h"
#include "game/screens/friends/friends.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/alerts/profile_alerts.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/frame/notices.h"
#include "game/ui/players/friend_list_header.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr float CELL_HEIGHT_WITH_DATE = 545;

struct LastChoice {
  FriendSort sort = FriendSort::LAST_PLAY_TIME_NEW;
};

class FriendListViewController : public AppViewController {
 public:
  explicit FriendListViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::FRIEND_LIST, "戦友 一覧", {.PreferredNavigationBarShadowHidden = true}) {}

  void Appear(bool animated, game::Content destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    Run(Enter(), OnFailure::STAY);
  }
  void Disappear(bool animated) override {
    if (table_) scrollY_ = table_->ScrollY();
    EndView(table_);
    AppViewController::Disappear(animated);
  }
  void Destroy() override {
    EndView(header_);
    EndView(table_);
    AppViewController::Destroy();
  }

 private:
  FriendSort& Sort() const { return LoopState<LastChoice>().sort; }

  Task<> Enter() {
    ApplicationLock::Lock();
    Task<> loading = WaitFor(LoadSwfBundles({LinkageSWF::CARD_BOX, LinkageSWF::FRIEND, LinkageSWF::TAG_CELL}));
    co_await loading;
    Task<FriendListModel> asking = FriendRepository::GetFriends();
    FriendListModel list = co_await asking;
    list.ChangeIsFriend(true);
    friends_.emplace(list.Friends);
    UserManager::Instance().ChangeCurrentFriend(list.Count());
    ApplicationLock::Unlock();
    AddHeader();
    UpdateDisplay(false, true);
  }

  void AddHeader() {
    EndView(header_);
    header_ = FriendListHeaderView::Create([this] { ToggleProtectedOnly(); }, [this] { OpenSortMenu(); },
                                           [this](const std::string& text) { Search(text); },
                                           [this](bool isOpen) {
                                             header_->UpdateNameSearchButton(isOpen);
                                             UpdateDisplay(true, true);
                                           });
    header_->y = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR.y;
    View().AddChild(header_);
  }

  // --- What is shown

  void UpdateDisplay(bool scrollToTop, bool withNewTable) {
    friends_->SetFilteredFriends(sortFilter_.Filter(friends_->AllFriends(), searchText_, Sort()),
                                 FriendDefinition::IsDescending(Sort()), APIClock::Now());
    header_->HighlightLeftButton(sortFilter_.IsProtectFilter());
    header_->UpdateSortButton(FriendDefinition::SortTitleShort(Sort()));
    if (withNewTable)
      AddTable();
    else
      scrollY_ = table_->ScrollY();
    FriendTables::Refresh(*table_, scrollToTop ? ScrollView::TOP : scrollY_);
    table_->UpdateEmpty(sortFilter_.IsProtectFilter() ? 2 : 1);
  }

  void AddTable() {
    if (table_) scrollY_ = table_->ScrollY();
    EndView(table_);
    const Rectangle room = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    const float top = header_->y + header_->HeightWithoutShadow();
    table_ = FriendTables::CreateTable({room.x, top, room.width, room.y + room.height - top}, "EmptyFriendOrProtect");
    const bool hasSections = FriendListTable::IsUseSection(Sort());
    table_->DelegateNumOfSections = [this] { return friends_->TotalSectionCount(Sort()); };
    table_->DelegateNumOfCellsInSection = [this](int section) { return friends_->CountInSection(Sort(), section); };
    table_->DelegateCellSize = [hasSections](IndexPath) {
      return Vector2{FriendTables::CELL_WIDTH, hasSections ? FriendTables::CELL_HEIGHT : CELL_HEIGHT_WITH_DATE};
    };
    if (hasSections) {
      table_->DelegateSectionTitleHeight = [](int) { return SectionTitleView::HEIGHT; };
      table_->DelegateSectionTitle = [this](int section) {
        return FriendTables::CreateTitle(friends_->GetSectionTitle(section));
      };
    }
    table_->DelegateCell = [this](IndexPath path) { return CellAt(path); };
    View().AddChildAt(table_, 0);
  }

  std::shared_ptr<FriendCell> CellAt(IndexPath path) {
    auto cell = table_->ReuseCell<FriendCell>();
    if (!cell) cell = CreateCell();
    cell->IndexPath = path;
    cell->Section = path.Section;
    cell->Index = path.Index;
    const FriendModel& player = FriendOf(*cell);
    const std::string date = FriendListTable::IsUseSection(Sort())
                                 ? ""
                                 : DateTimeUtils::FormatFromUnixTime(player.RegisterTime, true, "yyyy/MM/dd");
    cell->Update(player, true, player.IsProtect, date);
    return cell;
  }

  std::shared_ptr<FriendCell> CreateCell() {
    return std::make_shared<FriendCell>(
        UserCellCallbacks{.select = [this](AbstractCell& cell) { Run(Remove(SharedOf(cell)), OnFailure::STAY); },
                          .playerDetail =
                              [this](AbstractCell& cell) {
                                Flows::Start(PlayerInfoFlow{FriendOf(cell).UserId, "itirann"});
                              },
                          .helperCard = FriendTables::ShowHelperCard},
        [this](AbstractCell& cell) { Run(ToggleProtection(SharedOf(cell)), OnFailure::STAY); });
  }

  const std::shared_ptr<FriendModel>& SharedOf(const AbstractCell& cell) const {
    return friends_->Friend(Sort(), cell.Section, cell.Index);
  }
  const FriendModel& FriendOf(const AbstractCell& cell) const { return *SharedOf(cell); }

  // --- What the player does

  void ToggleProtectedOnly() {
    sortFilter_.ChangeFilterProtect(!sortFilter_.IsProtectFilter());
    UpdateDisplay(false, false);
  }

  void Search(const std::string& text) {
    if (text == searchText_) return;
    searchText_ = text;
    UpdateDisplay(true, false);
  }

  void OpenSortMenu() {
    header_->CloseKeyboard();
    PresentFriendSortMenu(Sort(), WhileAlive([this](FriendSort chosen) {
                            if (chosen == FriendSort::UNKNOWN || chosen == Sort()) return;
                            Sort() = chosen;
                            UpdateDisplay(true, true);
                          }));
  }

  Task<> Remove(std::shared_ptr<FriendModel> player) {
    if (player->IsProtect) {
      Task<> telling =
          Tell(std::nullopt, "保護されているため戦友解除することができません。\n先に保護を解除してください。");
      co_await telling;
      co_return;
    }
    Task<int> asking = AlertsFactory::CreateFriendDelete().WaitUntilSelected();
    if (const int answer = co_await asking; answer != AlertIndex::POSITIVE) co_return;
    ApplicationLock::Lock();
    Task<FriendDeleteResultModel> removing = FriendRepository::DeleteFriend(player->UserId);
    const FriendDeleteResultModel removed = co_await removing;
    ApplicationLock::Unlock();
    Task<int> reading = AlertsFactory::CreateFriendDeleteResult(player->Username).WaitUntilSelected();
    co_await reading;
    UserManager::Instance().ChangeCurrentFriend(removed.Result.After);
    friends_->Delete(player->UserId);
    UpdateDisplay(false, false);
  }

  Task<> ToggleProtection(std::shared_ptr<FriendModel> player) {
    const bool isProtected = !player->IsProtect;
    ApplicationLock::Lock();
    Task<> asking = FriendRepository::ProtectFriend(player->UserId, isProtected);
    co_await asking;
    player->IsProtect = isProtected;
    ApplicationLock::Unlock();
    if (sortFilter_.IsProtectFilter()) UpdateDisplay(false, false);
    for (const auto& cell : table_->VisibleCells<FriendCell>())
      if (SharedOf(*cell) == player) cell->UpdateProtect(isProtected);
  }

  FriendListSortFilter sortFilter_;
  std::optional<FriendListTable> friends_;
  std::string searchText_;
  float scrollY_ = ScrollView::TOP;
  std::shared_ptr<BoxHeader> header_;
  std::shared_ptr<SectionTableView> table_;
};

}  // namespace

ScreenPtr MakeFriendList(DisplayObjectContainer& container) {
  return std::make_shared<FriendListViewController>(container);
}

}  // namespace game
