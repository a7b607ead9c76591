/*
 * Lists players for screens that supply the data through virtual methods, and builds the head of a
 * player's screen. AddListView makes the list; its cells hold just an index, and GetUserData is
 * asked with it when one is filled or selected. The data therefore has to be there before
 * AddListView and keep its order while the list is shown.
 */
#include "game/ui/players/player_lists.h"

#include "game/models/profile/user.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

std::shared_ptr<MovieClip> AbstractUserListViewController::GetEmptyLabel() const {
  return LinkageSWF::CreateMovieClip(LinkageSWF::FRIEND, "EmptyFriend");
}

void AbstractUserListViewController::UpdateCell(UserPreviewCell& cell) const {
  cell.Update(GetUserData(cell.Index), true);
}

void AbstractUserListViewController::AddListView() {
  // A repeated call replaces the former list instead of laying a second one over it.
  EndView(list_);
  const auto showPlayer = [this](AbstractCell& cell) {
    Flows::Start(PlayerInfoFlow{GetUserData(cell.Index).UserId, GetContentKPIKey()});
  };
  list_ = View().AddChild(std::make_shared<ListView<UserPreviewCell>>(
      GetEmptyLabel(), [showPlayer] { return std::make_shared<UserPreviewCell>(nullptr, showPlayer); },
      [this](UserPreviewCell& cell) { UpdateCell(cell); }));
  list_->UpdateTableRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 0, 30, 30);
  // GetHeader isn't even asked when there are no players, so an empty list shows its label alone.
  if (const auto header = GetListCount() > 0 ? GetHeader() : nullptr) list_->AddScrollViewChild(header, 20, 40);
  list_->UpdateCellCount(GetListCount());
  if (ScrollBarHidden()) list_->SetScrollBarHidden(true);
}

void AbstractUserListViewController::Destroy() {
  // The list's callbacks hold `this`, so it is ended before the base class is torn down.
  EndView(list_);
  AppViewController::Destroy();
}

PlayerInfoHeaderView::PlayerInfoHeaderView(float profileCardHeight, int tagCount, int totalTagCount)
    : AppDisplayObjectContainer(nullptr) {
  constexpr float TITLE_WIDTH = 175, MARGIN = 20, NUMBER_TOP = 26;
  using ChromeParts::Place;
  Place(*Asset(), LinkageSWF::CreateRect(LayoutUtils::STAGE_W, profileCardHeight, ColorUtils::HexToColor(0x59514D)));
  tagHeader_ = Place(*Asset(), AddDestroyableItem(std::make_shared<BoxHeader>()), 0, profileCardHeight);
  float left = MARGIN;
  for (const auto& [title, count] : {std::pair("獲得種類：", tagCount), std::pair("獲得総数：", totalTagCount)}) {
    Place(*tagHeader_, AddDestroyableItem(BoxHeader::CreateLeftTitleText(TITLE_WIDTH)), left, MARGIN)->SetText(title);
    const auto number =
        Place(*tagHeader_, AddDestroyableItem(BoxHeader::CreateLeftNumberText()), left + TITLE_WIDTH, NUMBER_TOP);
    // Set before the width is read, since the next title starts behind the number. The first title
    // is at 20 and its number at 195; if that is 60 wide, the second title starts at 195 + 60 + 20
    // = 275.
    number->SetNum(count);
    left = number->x + number->width() + MARGIN;
  }
}

float PlayerInfoHeaderView::HeightWithoutShadow() const {
  // The tag header starts where the room for the cards ends, so its y already contains their
  // height: cards of 700 and a header of 100 give 800.
  return tagHeader_->y + tagHeader_->HeightWithoutShadow();
}

}  // namespace game
