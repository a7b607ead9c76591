// The lists of other players, in sections, and the base of the screens that list the player's friends: below a header
// with their order, the choice of the protected ones and the search for a name.
#pragma once

#include "game/models/profile/friends.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/players/user_cells.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/lists/section_title.h"

namespace game {

class BoxHeader;

namespace FriendTables {

inline constexpr float PADDING = 30, CELL_WIDTH = 966, CELL_HEIGHT = 504;

// The rows and titles are still to be told.
std::shared_ptr<SectionTableView> CreateTable(const Rectangle& place, std::string_view emptySymbol);
std::shared_ptr<SectionTitleView> CreateTitle(const std::string& text);
void Refresh(SectionTableView& table, float scrollY);
void ShowHelperCard(AbstractCell& cell, const MetaCard& card);

}  // namespace FriendTables

// When its data has come and USER_CELL_ARTWORK is loaded, a screen calls ShowFriends.
class AbstractFriendListViewController : public AppViewController {
 public:
  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  using Friend = std::shared_ptr<FriendModel>;
  using AppViewController::AppViewController;

  virtual FriendSort& Sort() const = 0;       // outlives the screen
  virtual Rectangle GetListRect() const = 0;  // of the header and the list
  virtual float GetCellHeight(bool hasDate) const = 0;
  virtual std::shared_ptr<AbstractCell> CreateCell() = 0;
  // The date on which they became friends is empty while sections tell the last play.
  virtual void UpdateCell(AbstractCell& cell, const Friend& player, const std::string& date) = 0;
  virtual void UpdateProtect(AbstractCell& cell, bool isProtected) = 0;

  void ShowFriends(FriendList friends);
  void UpdateDisplay(bool scrollToTop, bool withNewTable);
  Task<> ToggleProtection(Friend player);
  const Friend& FriendOf(const AbstractCell& cell) const {
    return friends_->Friend(Sort(), cell.IndexPath.Section, cell.IndexPath.Index);
  }

  std::optional<FriendListTable> friends_;  // none before ShowFriends
  std::shared_ptr<SectionTableView> table_;

 private:
  void AddHeader();
  void AddTable();
  std::shared_ptr<AbstractCell> CellAt(IndexPath path);
  void Search(const std::string& text);
  void OpenSortMenu();

  FriendListSortFilter sortFilter_;
  std::string searchText_;
  float scrollY_ = ScrollView::TOP;
  std::shared_ptr<BoxHeader> header_;
};

}  // namespace game
