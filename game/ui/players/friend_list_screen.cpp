/*
 * Runs a list of friends that can be searched, filtered and sorted. ShowFriends stores the data,
 * adds the header and then the table; later changes of search, filter or order go through
 * UpdateDisplay, which needs all of these. It filters friends_ anew, and the table's delegates
 * read the result from there when asked for sections and cells. The table is built anew where its
 * room or sections may change; otherwise it stays, and scrollY_ carries the position across.
 */
#include "game/ui/players/friend_list_screen.h"

#include "game/base/time/date_time_utils.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/friend_repository.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/friend_list_header.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

std::shared_ptr<SectionTableView> FriendTables::CreateTable(const Rectangle& place, std::string_view emptySymbol) {
  const auto table = std::make_shared<SectionTableView>(place, PADDING, PADDING, PADDING);
  // The delegate runs after this function has returned, so it owns a copy of the symbol: the
  // view's text may be gone by then.
  table->DelegateEmpty = [symbol = std::string(emptySymbol)] {
    const auto empty = LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, symbol);
    if (empty) empty->Stop();
    return empty;
  };
  table->SetMaskEnabled(true);
  return table;
}

std::shared_ptr<SectionTitleView> FriendTables::CreateTitle(const std::string& text) {
  const auto title = std::make_shared<SectionTitleView>();
  title->Update(text);
  title->x = 5;
  return title;
}

void FriendTables::Refresh(SectionTableView& table, float scrollY) {
  table.UpdateVisibleCells();
  table.SetScrollY(scrollY);
}

void FriendTables::ShowHelperCard(AbstractCell&, const MetaCard& card) {
  Flows::Start(OtherCardDetailFlow{std::make_shared<MetaCardModel>(*card)});
}

void AbstractFriendListViewController::Disappear(bool animated) {
  // Read before the table is ended, so that ShowFriends can bring the list back at the same
  // position.
  if (table_) scrollY_ = table_->ScrollY();
  EndView(table_);
  AppViewController::Disappear(animated);
}

void AbstractFriendListViewController::Destroy() {
  EndView(header_);
  EndView(table_);
  AppViewController::Destroy();
}

void AbstractFriendListViewController::ShowFriends(FriendList friends) {
  friends_.emplace(std::move(friends));
  AddHeader();
  UpdateDisplay(false, true);
}

void AbstractFriendListViewController::AddHeader() {
  EndView(header_);
  const auto toggleProtectedOnly = [this] {
    sortFilter_.ChangeFilterProtect(!sortFilter_.IsProtectFilter());
    UpdateDisplay(false, false);
  };
  header_ = FriendListHeaderView::Create(
      toggleProtectedOnly, [this] { OpenSortMenu(); }, [this](const std::string& text) { Search(text); },
      [this](bool isOpen) {
        // The header goes first: opening or closing the field changes its height, from which
        // AddTable takes the top of the new table.
        header_->UpdateNameSearchButton(isOpen);
        UpdateDisplay(true, true);
      });
  header_->y = GetListRect().y;
  View().AddChild(header_);
}

void AbstractFriendListViewController::UpdateDisplay(bool scrollToTop, bool withNewTable) {
  // Starts from AllFriends each time, not from the last result, so a shorter search text or a
  // filter switched off brings friends back.
  friends_->SetFilteredFriends(sortFilter_.Filter(friends_->AllFriends(), searchText_, Sort()),
                               FriendDefinition::IsDescending(Sort()), APIClock::Now());
  header_->HighlightLeftButton(sortFilter_.IsProtectFilter());
  header_->UpdateSortButton(FriendDefinition::SortTitleShort(Sort()));
  // AddTable saves the position of the table it replaces; one that stays is read here. Either way
  // scrollY_ is up to date for the refresh below.
  if (withNewTable)
    AddTable();
  else
    scrollY_ = table_->ScrollY();
  FriendTables::Refresh(*table_, scrollToTop ? ScrollView::TOP : scrollY_);
  enum EmptyFrame { NO_FRIENDS = 1, NONE_PROTECTED, NONE_FOUND };
  // The first condition that holds decides: a search text gives 3 even with the filter on, the
  // filter alone 2, neither of them 1.
  table_->UpdateEmpty(!searchText_.empty() ? NONE_FOUND : sortFilter_.IsProtectFilter() ? NONE_PROTECTED : NO_FRIENDS);
}

void AbstractFriendListViewController::AddTable() {
  if (table_) scrollY_ = table_->ScrollY();
  EndView(table_);
  const Rectangle room = GetListRect();
  // The table fills what the header leaves. With a room at y 100, 1000 high, and a header of 120,
  // it starts at 220 and is 880 high. The shadow isn't counted, so it falls on the rows.
  const float top = header_->y + header_->HeightWithoutShadow();
  table_ = FriendTables::CreateTable({room.x, top, room.width, room.y + room.height - top}, "EmptyFriendOrProtect");
  const bool hasSections = FriendListTable::IsUseSection(Sort());
  table_->DelegateNumOfSections = [this] { return friends_->TotalSectionCount(Sort()); };
  table_->DelegateNumOfCellsInSection = [this](int section) { return friends_->CountInSection(Sort(), section); };
  // The size is fixed when the table is built and depends on whether the order has sections, which
  // is why a new order needs a new table.
  table_->DelegateCellSize = [size = Vector2{FriendTables::CELL_WIDTH, GetCellHeight(!hasSections)}](IndexPath) {
    return size;
  };
  if (hasSections) {
    table_->DelegateSectionTitleHeight = [](int) { return SectionTitleView::HEIGHT; };
    table_->DelegateSectionTitle = [this](int section) {
      return FriendTables::CreateTitle(friends_->GetSectionTitle(section));
    };
  }
  table_->DelegateCell = [this](IndexPath path) { return CellAt(path); };
  // At the bottom of the view, so that the header stays in front although it was added earlier.
  View().AddChildAt(table_, 0);
}

std::shared_ptr<AbstractCell> AbstractFriendListViewController::CellAt(IndexPath path) {
  auto cell = table_->ReuseCell<AbstractCell>();
  if (!cell) cell = CreateCell();
  // Has to be set before FriendOf, which finds the player through it; a reused cell still has the
  // path of its former row.
  cell->IndexPath = path;
  cell->Section = path.Section;
  cell->Index = path.Index;
  const Friend& player = FriendOf(*cell);
  const bool hasDate = !FriendListTable::IsUseSection(Sort());
  UpdateCell(*cell, player,
             hasDate ? DateTimeUtils::FormatFromUnixTime(player->RegisterTime, true, DateTimeUtils::FORMAT_DAY) : "");
  return cell;
}

void AbstractFriendListViewController::Search(const std::string& text) {
  // The same text again would only throw the list back to the top.
  if (text == searchText_) return;
  searchText_ = text;
  UpdateDisplay(true, false);
}

void AbstractFriendListViewController::OpenSortMenu() {
  header_->CloseKeyboard();
  PresentFriendSortMenu(Sort(), WhileAlive([this](FriendSort chosen) {
                          if (chosen == FriendSort::UNKNOWN || chosen == Sort()) return;
                          // Writes through the reference into a value that outlives the screen, so
                          // the choice is still there when the list is next opened.
                          Sort() = chosen;
                          UpdateDisplay(true, true);
                        }));
}

// `player` is taken by value, as the coroutine needs it after the wait. The model changes only
// once the request has returned: if that throws, the old state stays. The lock is held until the
// coroutine ends.
Task<> AbstractFriendListViewController::ToggleProtection(Friend player) {
  const bool isProtected = !player->IsProtect;
  const InputLock lock;
  co_await FriendRepository::ProtectFriend(player->UserId, isProtected);
  player->IsProtect = isProtected;
  // With the filter on, a friend who has just lost his protection has to leave the list. The loop
  // then looks for his cell among the visible ones; others get the new state from the model when
  // they are filled.
  if (sortFilter_.IsProtectFilter()) UpdateDisplay(false, false);
  for (const auto& cell : table_->VisibleCells<AbstractCell>())
    if (FriendOf(*cell) == player) UpdateProtect(*cell, isProtected);
}

}  // namespace game
