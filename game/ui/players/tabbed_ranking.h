// The rankings of all modes: everybody's best in one tab, the player's friends in the other.
//
//   RankingLook look{NavigationBarStyle::PURPLE, NavigationBarTitleIcon::CUP, "cup"};
//   return MakeTabbedRanking<CupRankingListModel, RankingCupCell>(
//       container, look, [id](const char* type) { return Endpoints::CupRankingAPI(id, type); },
//       [](RankingCupCell& cell, bool isSelf, const CupRankingModel& row) { cell.Update(isSelf, row, row.TitleId); });
//
// The request is told "top" or "friend". Its list is read anew for each change of the tab, and has its rows as
// Rankings.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_request.h"
#include "game/ui/menus/list_screens.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/section_table_view.h"

namespace game {

struct UserModel;

struct RankingLook {
  NavigationBarStyle bar;
  NavigationBarTitleIcon titleIcon;
  std::string contentKey;  // tells the screen about a tapped player where it was opened; empty: his leader is shown
  std::vector<LinkageSWF::Entry> artwork{};  // of the rows and texts, besides RANKING and BATTLE_COMMON
  LinkageSWF::Entry textArtwork = LinkageSWF::BATTLE_COMMON;
  std::string emptyText = "TextEmptyRanking";
  std::string note{};  // above the rows, if there are any
  float rowHeight = 231;
  bool showsOwnPlace = false;  // below the tabs; the list has it as MyRanking
};

class TabbedRankingViewController : public AbstractRankingWithTabViewController {
 public:
  TabbedRankingViewController(DisplayObjectContainer& container, RankingLook look);

 protected:
  virtual Task<> Retrieve(const char* type) = 0;
  virtual int Count() const = 0;
  virtual int OwnPlace() const { return -1; }
  virtual const UserModel& UserAt(int index) const = 0;
  virtual std::shared_ptr<AbstractCell> CellAt(SectionTableView& table, int index, bool isSelf,
                                               const AbstractCell::PositiveCallback& tapped) const = 0;

 private:
  Task<> Enter() override;
  Task<> ShowTab(int tab);
  std::shared_ptr<MovieClip> CreateRankingTabBase() const override;
  void OnSelectTab(TabView& tabView, int newIndex) override;
  void AddRankingView() override;
  void RemoveRankingView() override;
  void OpenPlayer(int index);

  RankingLook look_;
  std::shared_ptr<SectionTableView> table_;
};

template <class List, class Cell>
class TabbedRanking : public TabbedRankingViewController {
 public:
  using Row = typename decltype(List::Rankings)::value_type;
  using Request = std::function<APIRequest(const char* type)>;
  using Update = std::function<void(Cell& cell, bool isSelf, const Row& row)>;

  TabbedRanking(DisplayObjectContainer& container, RankingLook look, Request request, Update update)
      : TabbedRankingViewController(container, std::move(look)),
        request_(std::move(request)),
        update_(std::move(update)) {}

 private:
  Task<> Retrieve(const char* type) override {
    const List list = co_await request_(type).template SendAsync<List>();
    rows_ = list.Rankings;
    if constexpr (requires { list.MyRanking; }) ownPlace_ = static_cast<int>(list.MyRanking);
  }
  int Count() const override { return static_cast<int>(rows_.size()); }
  int OwnPlace() const override { return ownPlace_; }
  const UserModel& UserAt(int index) const override { return rows_.at(static_cast<std::size_t>(index)).User; }
  std::shared_ptr<AbstractCell> CellAt(SectionTableView& table, int index, bool isSelf,
                                       const AbstractCell::PositiveCallback& tapped) const override {
    auto cell = table.ReuseCell<Cell>();
    if (!cell) cell = std::make_shared<Cell>(tapped);
    update_(*cell, isSelf, rows_.at(static_cast<std::size_t>(index)));
    return cell;
  }

  Request request_;
  Update update_;
  std::vector<Row> rows_;
  int ownPlace_ = -1;
};

template <class List, class Cell>
std::shared_ptr<AppViewController> MakeTabbedRanking(DisplayObjectContainer& container, RankingLook look,
                                                     typename TabbedRanking<List, Cell>::Request request,
                                                     typename TabbedRanking<List, Cell>::Update update) {
  return std::make_shared<TabbedRanking<List, Cell>>(container, std::move(look), std::move(request), std::move(update));
}

}  // namespace game
