// Tables of the vector screens: where their cells lie, which exist, and what their owners are asked.
#include <set>

#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

TEST(SectionLayout, RowsAreAsTallAsTheirTallestCell) {
  SectionLayout layout;
  const std::vector<int> counts{10, 0, 3};
  layout.columns = 4;
  layout.startX = 5;
  layout.headerHeight = 50;
  layout.cellCount = [&](int section) { return counts[static_cast<size_t>(section)]; };
  layout.placeTitle = [](int, float, int cells) { return cells > 0 ? 20.0f : 0.0f; };
  // Cell 5 is the tall one. With four columns it lies in row 1, beside cells 4, 6 and 7.
  layout.cellSize = [](IndexPath cell) { return Vector2{100, cell.Index == 5 ? 80.0f : 40.0f}; };
  // The header of 50 and the title of 20 lie above the first row.
  EXPECT_FLOAT_EQ(layout.RowTop({0, 3}), 70);
  EXPECT_FLOAT_EQ(layout.RowTop({0, 4}), 110);
  // Cell 6 is 40 high itself but stands in the row of cell 5, so it reports 80.
  EXPECT_FLOAT_EQ(layout.RowHeight({0, 6}), 80);
  EXPECT_FLOAT_EQ(layout.CellRect({0, 9}).x, 105);
  // Cell 9 is in row 2, column 1: its top is 110 + 80 and its left is 5 + 100.
  EXPECT_FLOAT_EQ(layout.CellRect({0, 9}).y, 190);
  EXPECT_FLOAT_EQ(layout.BottomOf(1), 230);  // an empty section takes no room
  // Section 0 ends at 190 + 40, section 1 adds nothing, and the title of section 2 takes another
  // 20.
  EXPECT_FLOAT_EQ(layout.CellRect({2, 0}).y, 250);
  EXPECT_FLOAT_EQ(layout.BottomOf(2), 290);
}

// What halving finds is what a look at every cell finds.
TEST(SectionLayout, FindsAllThatMeetsTheWindow) {
  SectionLayout layout;
  layout.columns = 3;
  layout.cellCount = [](int) { return 200; };
  layout.placeTitle = [](int, float, int) { return 0.0f; };
  // Uneven heights from 0 to 89, so rows differ and a search that assumes equal rows would be
  // caught.
  layout.cellSize = [](IndexPath cell) { return Vector2{100, static_cast<float>(cell.Index * 37 % 90)}; };
  for (const bool isWide : {false, true}) {
    // The windows start above the first row and run past the last, so results that are empty or
    // cut off are compared too.
    for (float top = -200; top < layout.BottomOf(0) + 200; top += 61) {
      const Rectangle window{0, top, 250, 130};
      std::vector<IndexPath> found, expected;
      layout.FindVisible(0, 200, window, isWide, found);
      for (int i = 0; i < 200; ++i) {
        const Rectangle cell = layout.CellRect({0, i});
        // The wide search also takes cells that lie outside the window by less than their own
        // height.
        const float reach = isWide ? cell.height : 0;
        if (cell.y - reach < window.Bottom() && cell.Bottom() + reach > top) expected.push_back({0, i});
      }
      EXPECT_EQ(found, expected) << top;
    }
  }
}

std::string Name(IndexPath path) {
  return std::to_string(path.Section) + "." + std::to_string(path.Index);
}

std::shared_ptr<DisplayObjectContainer> Plate(float width, float height) {
  auto plate = std::make_shared<DisplayObjectContainer>();
  plate->AddChild(LinkageSWF::CreateRect(width, height, {1, 1, 1, 1}));
  return plate;
}

struct Row : AbstractCell {
  Row() { AddAsset(Plate(1000, 100)); }
  std::string text;
};
// A type of its own without new behaviour: one table then holds two types of cell, and reuse has
// to tell them apart.
struct Banner : Row {};

// The delegates read counts when they are called, so a test changes counts and then calls
// UpdateVisibleCells to lay the table out again. Tests that need other answers replace single
// delegates first.
struct TableTest : VectorScreenTest {
  const Rectangle rect{0, 0, 1024, 600};
  std::shared_ptr<SectionTableView> table;
  std::vector<int> counts{3};
  std::vector<std::string> calls;
  int made = 0;

  TableTest() {
    table = SwfUtils::AddToDisplayList(std::make_shared<SectionTableView>(rect, 0.0f, 0.0f, 0.0f));
    table->DelegateNumOfSections = [this] { return static_cast<int>(counts.size()); };
    table->DelegateNumOfCellsInSection = [this](int section) { return counts[static_cast<size_t>(section)]; };
    table->DelegateCellSize = [](IndexPath) { return Vector2{1000, 100}; };
    table->DelegateCell = [this](IndexPath path) -> SectionTableView::Cell {
      // Indices 9, 19, 29 and so on become banners, so both types are asked for again while a long
      // list scrolls.
      return path.Index % 10 == 9 ? Fill<Banner>(path) : Fill<Row>(path);
    };
  }
  // The delegates point into this fixture, so the table is shut down while the members they read
  // still exist.
  ~TableTest() override { table->Destroy(); }

  template <class T>
  std::shared_ptr<T> Fill(IndexPath path) {
    // Asks for a used cell first and makes a new one just when there is none. That keeps made
    // equal to the number of cells ever built, which the tests limit.
    auto cell = table->ReuseCell<T>();
    if (!cell) cell = std::make_shared<T>(), ++made;
    cell->IndexPath = path;
    calls.push_back("cell " + Name(path));
    return cell;
  }
  std::vector<IndexPath> Seen() const {
    std::vector<IndexPath> paths;
    for (const auto& cell : table->VisibleCells<Row>()) paths.push_back(cell->IndexPath);
    return paths;
  }
};

TEST_F(TableTest, OnlyTheSeenCellsOfALongListExist) {
  counts = {100000};
  table->UpdateVisibleCells();
  // The window of 600 holds six rows of 100.
  EXPECT_EQ(table->VisibleCells().size(), 6u);
  // Each jump is longer than the window, so no cell stays in view and all have to be reused or
  // built again.
  for (int i = 0; i < 2000; ++i) table->SetScrollY(static_cast<float>(i) * -4321);
  EXPECT_LE(made, 10);
  ASSERT_FALSE(Seen().empty());
  // 1999 * 4321 is 8637679, so the row at the top is 86376.
  EXPECT_EQ(Seen().front().Index, 1999 * 4321 / 100);
  for (const auto& cell : table->VisibleCells<Row>()) {
    EXPECT_TRUE(cell->visible);
    EXPECT_EQ(*table->GetIndexPath(cell), cell->IndexPath);
    // The rectangle is given as seen in the table, with the scrolling included, while the cell's
    // own y is its place in the content.
    EXPECT_FLOAT_EQ(table->GetCellRect(cell->IndexPath).y, cell->y + table->ScrollY());
  }
  // A cell that is not in view has no rectangle, so its height is 0.
  EXPECT_FLOAT_EQ(table->GetCellRect({0, 0}).height, 0);
}

TEST_F(TableTest, OwnersAreAskedInTheirOrder) {
  counts = {1, 0, 2};
  const auto answer = [this](const std::string& what, int section) {
    calls.push_back(what + " " + std::to_string(section));
  };
  table->DelegateNumOfCellsInSection = [=, this](int section) {
    answer("count", section);
    return counts[static_cast<size_t>(section)];
  };
  table->DelegateSectionTitleHeight = [=](int section) { return answer("height", section), 50.0f; };
  // Gives no title object, yet the 50 asked for before still stay free above the cells.
  table->DelegateSectionTitle = [=](int section) { return answer("title", section), nullptr; };
  table->DelegateCellSize = [=, this](IndexPath path) {
    calls.push_back("size " + Name(path));
    return Vector2{1000, 100};
  };
  table->UpdateVisibleCells();
  // The empty section 1 is asked for its count but not for a title. All sizes are known before the
  // first cell is requested.
  const std::vector<std::string> expected{"count 0",  "height 0", "title 0",  "size 0.0", "count 1", "count 2",
                                          "height 2", "title 2",  "size 2.0", "size 2.1", "count 0", "count 1",
                                          "count 2",  "cell 0.0", "cell 2.0", "cell 2.1"};
  // Later calls are cut off, since just the opening order is fixed. A list that is too short is
  // filled with empty strings and fails the comparison.
  calls.resize(expected.size());
  EXPECT_EQ(calls, expected);
  // Title and cell of section 0 take 150, section 1 takes nothing, and the title of section 2
  // takes 50 more.
  EXPECT_FLOAT_EQ(table->CellAtIndexPath({2, 0})->y, 50 + 100 + 50);
  EXPECT_FLOAT_EQ(table->ContentSize().y, 400);
}

TEST_F(TableTest, AClosedSectionIsOnlyItsTitle) {
  counts = {3, 3};
  std::set<int> closed{0};
  table->DelegateSectionTitleHeight = [](int) { return 50.0f; };
  table->DelegateSectionVisible = [&](int section) { return !closed.contains(section); };
  table->UpdateVisibleCells();
  EXPECT_EQ(Seen(), (std::vector<IndexPath>{{1, 0}, {1, 1}, {1, 2}}));
  // The closed section keeps its title of 50, and the open one has its own title above the cells.
  EXPECT_FLOAT_EQ(table->CellAtIndexPath({1, 0})->y, 100);
  closed.clear();
  table->UpdateVisibleCells();
  // Now the second section's cells start at 50 + 300 + 50, so two of them fit and the third begins
  // just at the window's lower edge.
  EXPECT_EQ(Seen().size(), 5u);
  EXPECT_EQ(table->VisibleFirstCell<Row>()->IndexPath, (IndexPath{0, 0}));
}

TEST_F(TableTest, WhatStandsAboveAndBelowMakesRoomForTheCells) {
  const auto header = Plate(500, 80), second = Plate(500, 20), footer = Plate(500, 60);
  table->AddItemToTop(header, 10, 5, true);
  table->AddItemToTop(second, 0, 5);
  // Centred in the width of the table: (1024 - 500) / 2.
  EXPECT_FLOAT_EQ(header->x, 262);
  table->SetFooterHeight(100);
  table->UpdateVisibleCells();
  EXPECT_FLOAT_EQ(table->CellAtIndexPath({0, 0})->y, 10 + 80 + 5 + 20 + 5);
  table->SetFooterHeight(300);  // for the next time
  table->AddItemToBottom(footer, 15);
  // The footer stands 15 below the cells, which start at 120 and take 300.
  EXPECT_FLOAT_EQ(footer->y, 120 + 300 + 15);
  // The 100 set earlier still counts here; the 300 waits for the next update, as the item needs no
  // more than 75.
  EXPECT_FLOAT_EQ(table->ContentSize().y, 120 + 300 + 100);  // so it can be reached
  table->RemoveItemFromTop(header);
  table->UpdateVisibleCells();
  EXPECT_FLOAT_EQ(table->CellAtIndexPath({0, 0})->y, 0);
}

TEST_F(TableTest, AnEmptyTableShowsWhatItsOwnerHasForThat) {
  counts = {0, 0};
  const auto empty = std::make_shared<MovieClip>();
  table->DelegateEmpty = [&] { return empty; };
  table->UpdateVisibleCells();
  // Its parent is the table itself and not the scrolled content.
  EXPECT_EQ(empty->parent(), table.get());  // it is not scrolled
  EXPECT_FLOAT_EQ(empty->x, 512);
  counts = {0, 1};
  table->UpdateVisibleCells();
  // One cell in any section is enough to take the empty display away.
  EXPECT_EQ(empty->parent(), nullptr);
}

TEST_F(TableTest, NeighboursCoverEachOtherAsTheOwnerWants) {
  for (const bool lowerOnTop : {false, true}) {
    table->BottomCellToFront = lowerOnTop;
    counts = {30};
    table->UpdateVisibleCells();
    // First far down, then back up, so that cells enter at both ends. Their order of drawing must
    // not depend on when they were added.
    table->SetScrollY(-1000);
    table->SetScrollY(-150);
    const auto cells = table->VisibleCells();
    const auto* parent = cells[0]->parent();
    // The cells are listed from top to bottom, so comparing neighbours covers the whole order.
    for (size_t i = 1; i < cells.size(); ++i)
      EXPECT_EQ(parent->GetChildIndex(cells[i].get()) > parent->GetChildIndex(cells[i - 1].get()), lowerOnTop);
  }
}

TEST_F(TableTest, CardBoxesHaveFourColumns) {
  const auto box = SectionTableView::CreateCardBox({0, 100, 1024, 600}, 20);
  // No cell size is given here, because the box brings its own.
  box->DelegateNumOfCellsInSection = [](int) { return 6; };
  box->DelegateCell = [](IndexPath) { return std::make_shared<Row>(); };
  box->UpdateVisibleCells();
  const float scale = LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR;
  EXPECT_FLOAT_EQ(box->x, 35);
  EXPECT_FLOAT_EQ(box->CellAtIndexPath({0, 5})->x, (45 + 237) * scale);
  // With four columns, index 5 lies one row down and one column in, so it is moved by one step
  // each way.
  EXPECT_FLOAT_EQ(box->CellAtIndexPath({0, 5})->y, 200 * scale);
  // Rows are counted from 1 here, so the second row is 2.
  EXPECT_EQ(box->IndexToRow(5), 2);
  box->Destroy();
}

struct ListTest : VectorScreenTest {
  int made = 0, bottoms = 0;
  std::shared_ptr<MovieClip> empty = std::make_shared<MovieClip>();
  std::shared_ptr<ListView<Row>> list;

  void Add(std::function<float(int)> height = nullptr) {
    // In order: what an empty list shows, the maker of cells, their filler, the call at the
    // bottom, and optional heights. Without heights the cells are evenly tall.
    list = SwfUtils::AddToDisplayList(std::make_shared<ListView<Row>>(
        empty, [this] { return ++made, std::make_shared<Row>(); },
        [](Row& cell) { cell.text = std::to_string(cell.Index); }, [this] { ++bottoms; }, std::move(height)));
    list->UpdateTableRect({0, 0, 512, 600}, 20);  // cells of 500 by 60
  }
};

TEST_F(ListTest, CellsAreFilledAgainWhenTheyComeBack) {
  Add();
  const auto header = Plate(1000, 100);
  list->AddScrollViewChild(header, 0, 30);
  list->UpdateCellCount(5000);
  // The table is 512 wide and lengths given to it are halved: (100 + 30) / 2.
  EXPECT_FLOAT_EQ(list->VisibleCells()[0]->y, 65);
  // The cell is 500 wide and is centred in 512.
  EXPECT_FLOAT_EQ(list->VisibleCells()[0]->x, 6);
  for (int i = 0; i < 300; ++i) list->SetScrollY(static_cast<float>(-i) * 777);
  EXPECT_LE(made, 12);
  // Cells that come back still carry their old text, so each one has to be filled for its new
  // index.
  for (const auto& cell : list->VisibleCells()) EXPECT_EQ(cell->text, std::to_string(cell->Index));
  // (232323 - 65) / 60 is 3870 in whole numbers, where 65 is the room of the header.
  EXPECT_EQ(list->VisibleCells()[0]->Index, (299 * 777 - 65) / 60);

  list->SetScrollBarHidden(true);
  list->UpdateCellCount(4999);
  // The choice has to outlast a new count, although that sizes the content again.
  EXPECT_TRUE(list->ScrollView()->ScrollBarHidden());

  list->UpdateTableRect({0, 0, 512, 600}, 20);  // the same: it stays where it is
  EXPECT_LT(list->ScrollY(), -1000);
  // A different rectangle builds a new table, which starts at the top.
  list->UpdateTableRect({0, 0, 512, 700}, 20);
  list->UpdateCellCount(1);
  EXPECT_FLOAT_EQ(list->VisibleCells()[0]->y, 0);  // the header went with the old table
}

TEST_F(ListTest, CellsMayDifferInHeight) {
  std::vector<int> asked;
  Add([&](int index) { return asked.push_back(index), index % 2 ? 50.0f : 100.0f; });
  list->UpdateCellCount(4);
  std::vector<float> tops;
  for (const auto& cell : list->VisibleCells()) tops.push_back(cell->y);
  // Heights of 100 and 50 take turns, and each top is the sum of the heights before it. These
  // heights are not halved.
  EXPECT_EQ(tops, (std::vector<float>{0, 100, 150, 250}));
  EXPECT_FLOAT_EQ(list->ScrollView()->ContentSize().y, 300);
  // At most two questions for each of the four cells; summing anew for each top would need more.
  EXPECT_LE(asked.size(), 8u);  // each top builds on the one before
  list->UpdateCellCount(40);
  // Cell 0 reaches down to 100, so 20 of it is still in view.
  list->SetScrollY(-80);
  EXPECT_EQ(list->VisibleCells()[0]->Index, 0);  // it is taller than the others and reaches into the window
  const auto footer = Plate(1000, 100);
  list->AddScrollViewChild(footer, 40, 10, true);
  EXPECT_FLOAT_EQ(footer->y, 3000 + 20);
  // The 40 cells take 3000; the gap of 40, the footer of 100 and the 10 below it are all halved.
  EXPECT_FLOAT_EQ(list->ScrollView()->ContentSize().y, 3000 + 20 + 50 + 5);
}

TEST_F(ListTest, TheBottomIsReachedOnceForEachPull) {
  Add();
  list->UpdateCellCount(0);
  EXPECT_EQ(empty->parent(), list->Asset().get());
  list->UpdateCellCount(100);
  EXPECT_EQ(empty->parent(), nullptr);
  TableView& table = *list->ScrollView();
  // Places the content beyond its lower end by hand and reports it, as a finger would do; a
  // negative value lies inside the range.
  const auto pull = [&](float beyond) {
    table.ScrollContainer().y = table.MinScrollY() - beyond;
    table.Scroll();
  };
  pull(100);
  // Still beyond the end, so it belongs to the same pull and must not call again.
  pull(80);
  EXPECT_EQ(bottoms, 1);
  // Coming back inside ends the pull, so the next one counts anew.
  pull(-50);
  pull(100);
  EXPECT_EQ(bottoms, 2);
}

TEST_F(ListTest, WhoHearsOfTheScrollingMayDropTheList) {
  Add();
  list->UpdateCellCount(100);
  // A weak pointer, so that the test itself does not keep the table alive.
  const std::weak_ptr<TableView> table = list->ScrollView();
  table.lock()->ScrollContainer().y = 300;  // pulled down: it springs back by itself
  table.lock()->Scroll();
  // Set after the call of Scroll above, so it first runs while the table moves by itself. It drops
  // the last known owner in the middle of the table's own work.
  table.lock()->ScrollCallback = [this](float) {
    list->Destroy();
    list->RemoveFromParent();
    list = nullptr;
  };
  Frames(2);
  EXPECT_TRUE(table.expired());
}

TEST_F(ListTest, ATableFillsAGridRowByRow) {
  TableView table(300, 200);
  table.DelegateNumOfCells = [] { return 1000; };
  table.DelegateCellRect = [](int index) {
    // Index 4 is column 1 of row 1, at 100, 100.
    return Rectangle{static_cast<float>(index % 3) * 100, static_cast<float>(index / 3) * 100, 100, 100};
  };
  table.DelegateCreateCell = [&](int, const TableView::Cell& reusable) {
    // A cell to reuse may be null; just then a new one is made and counted.
    return reusable ? reusable : (++made, std::make_shared<Row>());
  };
  table.StartIndex = 3;
  table.ReloadVisibleCells();
  // The window of 200 shows indices 0 to 5, and those before StartIndex are left out, so 3, 4 and
  // 5 remain.
  EXPECT_EQ(table.VisibleCells().size(), 3u);
  EXPECT_EQ(table.CellAtIndex(0), nullptr);
  // 1000 cells in threes need 334 rows of 100, the last one not full.
  table.SetContentSize(300, 33400);
  table.SetScrollY(-1050);
  // The window from 1050 to 1250 touches rows 10, 11 and 12, the outer two in part, which makes
  // nine cells from index 30 on.
  EXPECT_EQ(table.VisibleCells().size(), 9u);
  EXPECT_EQ(table.GetIndex(table.VisibleCells()[0]), 30);
  // The three cells from before have to be among the nine, or twelve would have been made.
  EXPECT_LE(made, 9);
  table.Destroy();
}

}  // namespace
}  // namespace game
