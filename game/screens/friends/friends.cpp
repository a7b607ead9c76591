#include "game/screens/friends/friends.h"

#include "game/screens/friends/friend_tables.h"

namespace game {

std::shared_ptr<SectionTableView> FriendTables::CreateTable(const Rectangle& place, std::string_view emptySymbol) {
  const auto table = std::make_shared<SectionTableView>(place, PADDING, PADDING, PADDING);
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

void RegisterFriendScreens() {
  Screens::Register(Content::FRIEND_LIST, MakeFriendList);
  Screens::Register(Content::FRIEND_REQUEST_LIST, MakeFriendRequestList);
  // The menu's "戦友申請" begins with the search, too.
  Screens::Register(Content::FRIEND_APPLY, MakeFriendSearch);
}

}  // namespace game
