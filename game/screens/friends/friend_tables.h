// The screens of this folder, and what their lists have in common.
#pragma once

#include "game/models/profile/friends.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/details.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/lists/section_title.h"

namespace game {

namespace FriendTables {

inline constexpr float PADDING = 30, CELL_WIDTH = 966, CELL_HEIGHT = 504;

// The rows and titles are still to be told.
std::shared_ptr<SectionTableView> CreateTable(const Rectangle& place, std::string_view emptySymbol);
std::shared_ptr<SectionTitleView> CreateTitle(const std::string& text);
void Refresh(SectionTableView& table, float scrollY);
void ShowHelperCard(AbstractCell& cell, const MetaCard& card);

}  // namespace FriendTables

ScreenPtr MakeFriendList(DisplayObjectContainer& container);
ScreenPtr MakeFriendRequestList(DisplayObjectContainer& container);
ScreenPtr MakeFriendSearch(DisplayObjectContainer& container);

}  // namespace game
