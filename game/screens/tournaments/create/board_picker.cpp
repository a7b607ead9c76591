// The boards on which a tournament is played.
#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/quests.h"
#include "game/screens/tournaments/create/pickers.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/chrome/grid_view.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/selection/board_views.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

constexpr int GRID_ROW = 3;
constexpr const char* ERROR_TITLE = "盤面指定エラー";

// The controller works on its own BoardPicker, and picker_.selected is the single record of what
// is chosen. The grid reads ticks from it, Select and the footer's clear button change it, and
// Complete hands it over.
class SelectBoardsViewController : public RebuiltViewController {
 public:
  SelectBoardsViewController(DisplayObjectContainer& container, BoardPicker picker, std::function<void()> end)
      : RebuiltViewController(container, game::Content::SELECT_BOARDS, "盤面指定",
                              {.PreferredNavigationBarStyle = NavigationBarStyle::THICK_ORANGE}),
        picker_(std::move(picker)),
        end_(std::move(end)) {
    // A selection that arrives over the limit is cut down to its first entries, so Select and
    // Complete start within it. With maxSelectable 3 and five boards passed in, the last two are
    // dropped.
    if (std::ssize(picker_.selected) > picker_.maxSelectable)
      picker_.selected.erase(picker_.selected.begin() + picker_.maxSelectable, picker_.selected.end());
  }

 private:
  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CUSTOM_BATTLE_DETAIL, LinkageSWF::PVP_READY);
    // The footer has to come before the grid, because AddGrid measures the footer to find how much
    // room is left.
    AddFooter();
    AddGrid();
  }

  void AddFooter() {
    footer_ = View().AddChild(std::make_shared<SelectBoardsViewFooter>([this] { Complete(); },
                                                                       [this] {
                                                                         // grid_ is still null when this lambda is made; it
                                                                         // is read through this when the button is pressed.
                                                                         // The number of boards stays the same, since only
                                                                         // the ticks are affected.
                                                                         picker_.selected.clear();
                                                                         grid_->UpdateCellCount(
                                                                             static_cast<int>(picker_.all.size()));
                                                                       }));
    footer_->y = -LayoutUtils::FOOTER_CLOSE_H;
  }

  void AddGrid() {
    grid_ = std::make_shared<GridView>(GRID_ROW, BattleBoardCell::CELL_SIZE);
    grid_->DelegateCreateCell = [this] {
      return std::make_shared<BattleBoardCell>([this](AbstractCell& cell) { Select(cell); });
    };
    grid_->DelegateUpdateCell = [this](DisplayObject& shown, int index) {
      auto& cell = dynamic_cast<BattleBoardCell&>(shown);
      const BattleBoardModel& board = picker_.all.at(static_cast<std::size_t>(index));
      // The cell keeps the index so that Select can find the board again from the cell alone.
      cell.Index = index;
      cell.Update(board.BoardNo, picker_.details.GetBoard(board.BoardId), Find(board) != picker_.selected.end());
    };
    // Room kept free at the bottom: the close bar plus the footer at its scaled height. A base
    // height of 100 at scale 1.5 adds 150 to FOOTER_CLOSE_H.
    const float below = LayoutUtils::FOOTER_CLOSE_H + footer_->BaseHeight() * footer_->Asset()->scaleX;
    grid_->UpdateTableRect(LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, below, true, true), 34, 48, 30);
    grid_->UpdateCellCount(static_cast<int>(picker_.all.size()));
    // Index 0 puts the grid behind the footer, which is already a child.
    View().AddChildAt(grid_, 0);
  }

  void RemoveViews() override {
    EndView(footer_);
    EndView(grid_);
  }

  // Both id and number must match, so the same BoardId under another BoardNo counts as a different
  // board. Returns end() when the board is not chosen.
  std::vector<BattleBoardModel>::const_iterator Find(const BattleBoardModel& board) const {
    return std::ranges::find_if(picker_.selected, [&](const BattleBoardModel& other) {
      return other.BoardId == board.BoardId && other.BoardNo == board.BoardNo;
    });
  }

  void Select(AbstractCell& cell) {
    const BattleBoardModel& board = picker_.all.at(static_cast<std::size_t>(cell.Index));
    const auto selected = Find(board);
    const bool isSelected = selected != picker_.selected.end();
    // Removal is tested before the limit, so a full selection can still be reduced. With 3 of 3
    // chosen, tapping a chosen board leaves 2, while tapping a fourth raises the alert and leaves
    // selection and tick as they were.
    if (isSelected) {
      picker_.selected.erase(selected);
    } else if (std::ssize(picker_.selected) >= picker_.maxSelectable) {
      Alert::Create(ERROR_TITLE, "指定できる盤面は" + NumberText(picker_.maxSelectable) + "個までです。");
      return;
    } else {
      picker_.selected.push_back(board);
    }
    // isSelected holds the state before the tap, hence the negation.
    dynamic_cast<BattleBoardCell&>(cell).UpdateChecked(!isSelected);
  }

  void Complete() {
    // An empty selection keeps the picker open.
    if (picker_.selected.empty()) {
      Alert::Create(ERROR_TITLE, "最低1つの盤面を設定してください。");
      return;
    }
    end_();
    picker_.completed(std::move(picker_.selected));
  }

  BoardPicker picker_;
  std::function<void()> end_;
  std::shared_ptr<SelectBoardsViewFooter> footer_;
  std::shared_ptr<GridView> grid_;
};

}  // namespace

void PresentBoardPicker(BoardPicker picker) {
  // The lambda is not mutable, so its captured picker is const and the controller gets a copy.
  // Trimming and tapping there leave the captured one untouched.
  PresentPicker([picker = std::move(picker)](DisplayObjectContainer& container, std::function<void()> end) {
    return std::make_shared<SelectBoardsViewController>(container, picker, std::move(end));
  });
}

}  // namespace game
