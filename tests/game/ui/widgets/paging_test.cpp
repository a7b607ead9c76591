// Lists and pages of canvas screens under the finger.
#include <gtest/gtest.h>

#include "engine/canvas/canvas_templates.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "engine/run/time.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"
#include "game/ui/widgets/lists/scroll_templates.h"

namespace game {
namespace {

// A canvas unit is a pixel.
struct PagingTest : testing::Test {
  // Members are built in this order, and each needs those above it: the canvas its screen, the
  // window its canvas, the scroll rect its window.
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Canvas& canvas = AddCanvas(14);
  CanvasPointers pointers;
  CanvasRect& window = AddRect(canvas.Object(), "Window", {600, 300});
  ScrollRect& scroll = AddScrollRect(window.Object());

  PagingTest() {
    scroll.horizontal = true;
    scroll.vertical = false;
    scroll.isElastic = false;
    // Anchors and pivot lie in the top left corner, so an anchored x of 0 shows the left end of
    // the content, and moving on to the right makes x negative. The 1800 units are three pages of
    // the window's 600.
    scroll.content->SetAnchors({0, 1}, {0, 1});
    scroll.content->pivot = {0, 1};
    scroll.content->sizeDelta = {1800, 300};
    scroll.content->SetAnchoredPosition({});
  }
  float ContentX() const { return scroll.content->AnchoredPosition().x; }
  void SetContentX(float x) { scroll.content->SetAnchoredPosition({x, 0, 0}); }
  void Touch(TouchPhase phase, Vector2 fromMiddle) {
    // Positions are given from the middle of the 1024 x 1536 screen, which is (512, 768).
    const engine::Touch touch{1, {512 + fromMiddle.x, 768 + fromMiddle.y}, {}, phase};
    if (phase == TouchPhase::Began)
      pointers.Begin(touch, *canvas.camera);
    else
      pointers.Continue(touch);
  }
  // The finger moves in ten equal steps, one per frame, and is lifted where the last step ended.
  // No frame follows the release, so a caller can still check what the release itself did.
  void Drag(Vector2 way) {
    Touch(TouchPhase::Began, {});
    for (int i = 1; i <= 10; ++i) {
      Touch(TouchPhase::Moved, way * (static_cast<float>(i) / 10));
      loop.Frame(1 / 30.0f);
    }
    Touch(TouchPhase::Ended, way);
  }
  void Frames(int count, float seconds = 1 / 30.0f) {
    for (int i = 0; i < count; ++i) loop.Frame(seconds);
  }
};

struct SnapTest : PagingTest {
  ScrollRectSnap& snap = window.Object().AddComponent<ScrollRectSnap>();
  // These two write down what the snap reports: the page it heads for, and true when movement
  // starts or false when it comes to rest.
  std::vector<int> pages;
  std::vector<bool> ways;

  SnapTest() {
    snap.Content = scroll.content;
    snap.unit = 600;
    snap.length = 3;
    snap.dragThreshold = 50;
    // One page takes 0.25 seconds, so the 15 frames of 1/30 second that the tests wait (0.5
    // seconds) are enough to arrive.
    snap.durationPerUnit = 0.25f;
    snap.onTargetChanged = [this](int page) { pages.push_back(page); };
    snap.onScrollPage = [this](bool isScrolling) { ways.push_back(isScrolling); };
  }
};

TEST_F(SnapTest, DragsLeadToTheNextPageOrBack) {
  auto& previous = AddRect(canvas.Object(), "Previous").Object();
  snap.prevButton = &previous.AddComponent<Button>();
  auto& mark = AddRect(canvas.Object(), "Mark").Object().AddComponent<Toggle>();
  snap.originalToggle = &mark;
  // Limited pages do not go round, so the button for the previous page is hidden on the first one.
  snap.limited = true;
  snap.Setup();
  EXPECT_FALSE(previous.ActiveSelf());

  // 40 pixels stay below the threshold of 50, so the content returns to where it was.
  Drag({-40, 0});
  Frames(15);
  EXPECT_FLOAT_EQ(ContentX(), 0);
  Drag({-80, 0});              // it begins some pixels from the press
  EXPECT_EQ(pages.back(), 1);  // already on its way
  Frames(15);
  EXPECT_FLOAT_EQ(ContentX(), -600);
  EXPECT_TRUE(previous.ActiveSelf());
  // Each drag reports three times: true as the finger moves the content, true as the snap takes
  // over, false at rest. The drag that only led back does so too.
  EXPECT_EQ(ways, (std::vector<bool>{true, true, false, true, true, false}));

  // There are pages 0 to 2, so 7 is held at 2, which is -1200.
  snap.ScrollToTargetIndex(7);
  Frames(15);
  EXPECT_FLOAT_EQ(ContentX(), -1200);
  std::vector<bool> marks;
  for (Toggle* toggle : canvas.Object().GetComponentsInChildren<Toggle>()) marks.push_back(toggle->IsOn());
  EXPECT_EQ(marks, (std::vector<bool>{false, false, false, true}));  // the first is the template
}

TEST_F(SnapTest, PagesGoRound) {
  snap.Setup();
  snap.SetTargetIndex(2);
  snap.ScrollToNextIndex(1);
  // The target keeps counting past the last page, while the listener is told the page it stands
  // for: 3 with three pages is 0.
  EXPECT_EQ(snap.targetIndex, 3);
  EXPECT_EQ(pages.back(), 0);
  // 900 / 600 is exactly half way between pages 1 and 2 and still counts as 1; one unit more tips
  // it to 2.
  SetContentX(-900);
  EXPECT_EQ(snap.GetCurrentIndex(), 1);
  SetContentX(-901);
  EXPECT_EQ(snap.GetCurrentIndex(), 2);
  // In C++ -1 % 3 is -1, so going round backwards needs more than the plain remainder.
  EXPECT_EQ(ScrollRectSnap::GetLoopIndex(-1, 3), 2);
}

TEST_F(SnapTest, AJumpDuringAWayLeavesTheContentFree) {
  snap.Setup();
  snap.ScrollToTargetIndex(2);
  Frames(3);
  // While the snap moves the content, the scroll rect is disabled; whatever ends the way early has
  // to enable it again, or the list would stay stuck.
  EXPECT_FALSE(scroll.IsEnabled());
  snap.SetTargetIndex(1);
  EXPECT_TRUE(scroll.IsEnabled());
  EXPECT_FLOAT_EQ(ContentX(), -600);
  snap.ScrollToTargetIndex(2);
  Frames(3);
  // Three frames are only 0.1 seconds of the way. Hiding reports nothing yet; showing the window
  // again puts the content at its target, reports the end and frees the scroll rect.
  window.Object().SetActive(false);  // the screen is hidden meanwhile
  EXPECT_TRUE(ways.back());
  window.Object().SetActive(true);
  EXPECT_FALSE(ways.back());
  EXPECT_TRUE(scroll.IsEnabled());
  EXPECT_FLOAT_EQ(ContentX(), -1200);
  window.Object().SetActive(false);
  // A way that is asked for while the window is hidden is not played later: the content is at its
  // target as soon as the window is shown.
  snap.ScrollToTargetIndex(0);
  window.Object().SetActive(true);
  EXPECT_FLOAT_EQ(ContentX(), 0);
  Touch(TouchPhase::Began, {});
  Touch(TouchPhase::Moved, {-200, 0});
  EXPECT_TRUE(ways.back());
  // The drag gets no release here, so showing the window has to end it and bring the content back
  // to its page.
  window.Object().SetActive(false);  // under the finger
  window.Object().SetActive(true);
  EXPECT_FALSE(ways.back());
  EXPECT_FLOAT_EQ(ContentX(), 0);
}

TEST_F(SnapTest, TheNextPageComesByItself) {
  snap.autoTime = 5;
  snap.Setup();
  // 49 frames are 4.9 seconds, just short of the 5 set above; ten more make 5.9. Page 0 is in the
  // record from the start because the setup reports it.
  Frames(49, 0.1f);
  EXPECT_EQ(pages.back(), 0);
  Frames(10, 0.1f);
  EXPECT_EQ(pages.back(), 1);
  Touch(TouchPhase::Began, {});
  Touch(TouchPhase::Moved, {-20, 0});
  // Eight seconds are more than the automatic time, so only the resting finger can hold the page.
  Frames(80, 0.1f);
  EXPECT_EQ(pages.back(), 1);  // not under a finger
}

TEST_F(PagingTest, AnEndlessRowShowsEverNewIndexes) {
  auto& endless = window.Object().AddComponent<InfiniteScroll>();
  endless.content = scroll.content;
  CanvasRect& original = AddRect(scroll.content->Object(), "Item", {100, 100});
  original.SetAnchors({0, 1}, {0, 1});
  // The original is only the pattern for the copies and must not be seen in the row itself.
  original.Object().SetActive(false);
  endless.originalItem = &original;
  endless.instantateItemCount = 3;
  std::map<CanvasRect*, int> shown;
  // The map is keyed by the item, so a reused item overwrites its old index and only the current
  // three remain.
  endless.Setup<CanvasRect>(nullptr, [&](int index, CanvasRect& item) { shown[&item] = index; });
  const auto places = [&] {
    std::map<int, float> found;
    for (const auto& [item, index] : shown) found[index] = item->AnchoredPosition().x;
    return found;
  };
  Frames(2);
  EXPECT_EQ(places(), (std::map<int, float>{{0, 0}, {1, 100}, {2, 200}}));
  // Item 0 ends at 100 and is now wholly outside on the left, so it becomes item 3 at 300. An
  // index always stands at 100 times itself, wherever the content is.
  SetContentX(-150);
  Frames(1);
  EXPECT_EQ(places(), (std::map<int, float>{{1, 100}, {2, 200}, {3, 300}}));
  // Coming from items 1 to 3, two of them have to change sides within this one frame.
  SetContentX(50);
  Frames(1);
  EXPECT_EQ(places(), (std::map<int, float>{{-1, -100}, {0, 0}, {1, 100}}));
  // Without a width, moving an item on brings it no further, so a loop that waits for the row to
  // fill the window could run forever.
  original.sizeDelta.x = 0;
  Frames(1);  // it ends
}

TEST_F(PagingTest, SwipesBringTheNeighboursIn) {
  auto& pages = window.Object().AddComponent<PageController>();
  pages.scrollRect = &scroll;
  pages.horizontal = true;
  scroll.isElastic = true;
  scroll.content->sizeDelta = {600, 300};
  std::vector<std::pair<int, int>> changes;
  pages.OnPageChanged = [&](int x, int y) { changes.emplace_back(x, y); };
  struct {
    Vector2 way;
    std::vector<std::pair<int, int>> changes;
  } cases[] = {{{-160, 20}, {{1, 0}}}, {{160, 20}, {{-1, 0}}}, {{-150, 0}, {}}, {{20, 200}, {}}};
  for (const auto& c : cases) {
    changes.clear();
    Drag(c.way);
    EXPECT_EQ(changes, c.changes) << c.way.x;
    if (!c.changes.empty()) {
      // There is just one page of content. On release it is put a full page to the side, at 600
      // for the next page and -600 for the previous one, and then slides to 0.
      EXPECT_FLOAT_EQ(ContentX(), 600.0f * static_cast<float>(c.changes[0].first));
    }
    Frames(60);
    EXPECT_NEAR(ContentX(), 0, 0.5f);  // the new page has slid into its place
  }
  pages.vertical = true;
  changes.clear();
  Drag({20, 200});
  EXPECT_EQ(changes, (std::vector<std::pair<int, int>>{{0, -1}}));
}

TEST_F(PagingTest, AListInsideAListPassesItsDragsOn) {
  scroll.horizontal = false;
  scroll.vertical = true;
  scroll.content->sizeDelta = {600, 900};
  CanvasRect& banner = AddRect(scroll.content->Object(), "Banner", {600, 900});
  ScrollRect& inner = AddScrollRect(banner.Object());
  inner.vertical = false;
  banner.Object().AddComponent<MultiScroll>();
  auto& faster = window.Object().AddComponent<ScrollRectVelocityMultiplyer>();
  Drag({120, 100});  // which the inner one follows
  // The finger goes down on the inner, horizontal list, yet the outer one moves by the upright
  // share of the drag.
  EXPECT_NEAR(scroll.content->AnchoredPosition().y, 100, 1);
  const auto release = [&](float speed) {
    // The speed is set by hand and the end of a drag sent straight to the component, so the result
    // does not depend on a real drag. A speed of 1000 is left alone; -1200 is tripled and keeps
    // its sign.
    scroll.velocity = {0, speed};
    PointerEvent end;
    end.kind = PointerEvent::Kind::END_DRAG;
    faster.OnPointer(end);
    return scroll.velocity.y;
  };
  EXPECT_FLOAT_EQ(release(1000), 1000);
  EXPECT_FLOAT_EQ(release(-1200), -3600);
}

TEST_F(PagingTest, TemplatesDescribeWhatPages) {
  RegisterScrollTemplates();
  CanvasTemplates::Register("paging", R"(
template Pages 600 300
  node Mark 20 20 hidden
    node On 20 20
      image #ffffff
  node Next 50 50
    button
  node Row 600 200
    node Page 600 200 hidden
    scrolls
    component InfiniteScroll item Row/Page copies 3 offset 600
    component ScrollRectSnap unit 600 length 2 threshold 60 seconds 0.1 mark Mark next Next
)");
  SceneObject& pages = CanvasTemplates::Get("Pages").Clone(&canvas.Object());
  Frames(2);
  pages.Find("Next")->GetComponent<Button>()->onClick();
  Frames(10);
  const auto& snap = *pages.Find("Row")->GetComponent<ScrollRectSnap>();
  EXPECT_FLOAT_EQ(snap.Content->AnchoredPosition().x, -600);
  // The hidden original stays in the content beside its three copies, which makes four.
  EXPECT_EQ(snap.Content->Object().Children().size(), 4u);
  EXPECT_TRUE(pages.GetComponentsInChildren<Toggle>()[1]->IsOn());
  // An incomplete component is refused when the text is registered, not first when it is cloned.
  EXPECT_THROW(CanvasTemplates::Register("broken", "template Broken 10 10\n  component ScrollRectSnap unit 1\n"),
               DescriptionError);
}

struct FocusItem : Component, IFocusTarget {
  bool hasFocus = false;
  CanvasRect* rectTransform() override { return &RectOf(Object()); }
  void OnFocus(bool focus) override { hasFocus = focus; }
};

TEST_F(PagingTest, TheFirstItemInTheWindowIsInFocus) {
  scroll.horizontal = false;
  scroll.vertical = true;
  std::vector<FocusItem*> items;
  for (int i = 0; i < 3; ++i) {
    // Measured from the middle, the window reaches from -150 to 150 and item 0 from 10 to 150, so
    // it just fits. Moved up by 100 it is cut off at the top, while item 1, now from -30 to 110,
    // is wholly inside.
    CanvasRect& rect = AddRect(scroll.content->Object(), "Item", {600, 140}, {0, 80 - 140.0f * static_cast<float>(i)});
    items.push_back(&rect.Object().AddComponent<FocusItem>());
  }
  auto& focus = window.Object().AddComponent<ScrollFocus>();
  // The focus is there as soon as the component is added, without a frame, and goes as soon as it
  // is disabled.
  EXPECT_TRUE(items[0]->hasFocus);
  scroll.content->SetAnchoredPosition({0, 100, 0});
  Frames(1);
  EXPECT_FALSE(items[0]->hasFocus);
  EXPECT_TRUE(items[1]->hasFocus);
  focus.SetEnabled(false);
  EXPECT_FALSE(items[1]->hasFocus);
}

// --- Tables

struct Tag : Component, ITableViewContent {
  int* destroyed = nullptr;
  SceneObject& ContentSceneObject() const override { return Object(); }
  void Destroy() override { ++*destroyed; }
  // Cells are copies of a template, so they take over the pointer and all count into the same
  // number of the test.
  void CopyFrom(const Tag& original, const Copies&) { destroyed = original.destroyed; }
};
// A type of its own makes the table handle a second kind of cell beside the first.
struct Stamp : Tag {};

struct CanvasTableTest : PagingTest {
  CanvasSectionTableView& table = window.Object().AddComponent<CanvasSectionTableView>();
  int count = 5000, made = 0, destroyed = 0;

  CanvasTableTest() {
    scroll.horizontal = false;
    scroll.vertical = true;
    table.Init(20, 30);
    table.RegisterCell<Tag>(Template<Tag>());
    table.RegisterCell<Stamp>(Template<Stamp>());
    // The delegates read the fixture's fields when called, so a test can change the count and have
    // the table ask again.
    table.DelegateNumOfCellsInSection = [this](int) { return count; };
    table.DelegateCellSize = [](IndexPath) { return Vector2{600, 100}; };
    table.DelegateCell = [this](IndexPath path) -> ITableViewContent* {
      // Cells 4, 9, 14 and so on are of the second kind, so both kinds are needed while scrolling.
      return path.Index % 5 == 4 ? Fill<Stamp>(path) : Fill<Tag>(path);
    };
  }
  template <class T>
  SceneObject& Template() {
    SceneObject& original = SceneObject::CreateTemplate("Cell");
    RectOf(original).sizeDelta = {600, 100};
    original.AddComponent<T>().destroyed = &destroyed;
    return original;
  }
  template <class T>
  T* Fill(IndexPath path) {
    // A cell that has left the window is asked for first; only if there is none is a new one made
    // and counted.
    T* cell = table.ReuseCell<T>(path);
    return cell ? cell : (++made, table.CreateCell<T>(path));
  }
};

TEST_F(CanvasTableTest, OnlyTheCellsNearTheWindowExist) {
  table.UpdateVisibleCells();
  EXPECT_FLOAT_EQ(scroll.content->Size().y, 20 + 500000 + 30);
  for (int i = 0; i <= 100; ++i) {
    table.SetScrollY(static_cast<float>(i) * 321);
    Frames(1);
  }
  EXPECT_LE(made, 10);
  const auto cells = table.VisibleCells();
  // At 32100, past the margin of 20, the window starts in cell 320 and ends at 32400 in cell 323.
  // The six cells therefore include two outside the window.
  ASSERT_EQ(cells.size(), 6u);
  EXPECT_EQ(cells[0]->IndexPath, (IndexPath{0, 320}));
  for (ITableViewContent* cell : cells) {
    EXPECT_TRUE(cell->ContentSceneObject().ActiveInHierarchy());
    EXPECT_FLOAT_EQ(cell->ContentRectTransform().AnchoredPosition().y,
                    -20 - 100 * static_cast<float>(cell->IndexPath.Index));
  }
  EXPECT_EQ(table.GetCellRect(cells[0]->IndexPath, *canvas.camera).height, 100);
  table.Destroy();
  // The cells waiting to be reused are destroyed as well, not only the visible ones.
  EXPECT_EQ(destroyed, made);
}

TEST_F(CanvasTableTest, HeadersTitlesAndEmptyTables) {
  count = 2;
  CanvasRect& header = AddRect(canvas.Object(), "Header", {600, 80});
  table.AddItemToTop(header, 5, 50);
  SceneObject& title = SceneObject::CreateTemplate("Title");
  RectOf(title);
  table.RegisterTitle("tags", title);
  EXPECT_EQ(table.Title("none"), nullptr);
  table.DelegateSectionTitleHeight = [](int) { return 40.0f; };
  table.DelegateSectionTitle = [&](int) { return &title; };
  table.UpdateVisibleCells();
  // Margin 20, header 80, the 50 after it and the title of 40 make 190; the 5 given with the
  // header does not move the cells.
  EXPECT_FLOAT_EQ(table.CalculateCellRectAt({0, 0}), 20 + 80 + 50 + 40);

  count = 0;
  SceneObject& empty = AddRect(window.Object(), "Empty").Object();
  table.DelegateEmpty = [&] { return &empty; };
  table.UpdateVisibleCells();
  const Rectangle seen = RectOf(empty).ScreenArea(*canvas.camera), around = window.ScreenArea(*canvas.camera);
  EXPECT_FLOAT_EQ(seen.x + seen.width / 2, around.x + around.width / 2);
  EXPECT_FLOAT_EQ(seen.y + seen.height / 2, around.y + around.height / 2);
  // An empty table has content as high as the window, not just its two margins.
  EXPECT_FLOAT_EQ(scroll.content->Size().y, 300);
  count = 1;
  // The table destroys the object once there are cells again, so the test watches it through a
  // reference that turns false.
  const ObjectRef shown = &empty;
  table.UpdateVisibleCells();
  Frames(1);
  EXPECT_FALSE(shown);
}

TEST_F(CanvasTableTest, WhatStandsBelowTheCellsStaysThere) {
  count = 2;
  table.UpdateVisibleCells();
  SceneObject& more = SceneObject::CreateTemplate("More");
  RectOf(more).sizeDelta = {600, 80};
  table.AddItemToBottom(more);
  table.AddItemToBottom(more);
  count = 10;
  table.UpdateVisibleCells();
  std::vector<float> tops;
  for (SceneObject* child : scroll.content->Object().Children())
    if (child->name.starts_with("More")) tops.push_back(RectOf(*child).AnchoredPosition().y);
  // Ten cells end at 20 + 1000 = 1020, where the first copy goes; the second follows 80 lower.
  // Both had to move down from below the two earlier cells.
  EXPECT_EQ(tops, (std::vector<float>{-1020, -1100}));
  EXPECT_FLOAT_EQ(scroll.content->Size().y, 20 + 1000 + 160 + 30);
}

TEST_F(CanvasTableTest, ALongListKeepsAHandleToHold) {
  CanvasRect& bar = AddRect(window.Object(), "Bar", {10, 300});
  scroll.verticalHandle = &AddRect(bar.Object(), "Handle");
  table.Init(0, 0);
  table.UpdateVisibleCells();
  // Speed left over from a flick must not carry the list on during or after the way to the last
  // cell. The end is 500000 - 300 = 499700.
  scroll.velocity = {0, -3000};  // it was flicked before
  table.ScrollToIndexPath({0, 4999});
  for (int i = 0; i < 30; ++i) {
    Frames(1);
    EXPECT_LE(table.ScrollY(), 499700);  // never past the end
  }
  EXPECT_FLOAT_EQ(table.ScrollY(), 499700);
  // In true proportion the handle would be 300 * 300 / 500000 = 0.18 high, too small to hold, so
  // it is kept at 30. At the end of the list it touches the bottom of its bar.
  EXPECT_NEAR(scroll.verticalHandle->Size().y, 30, 0.1f);
  EXPECT_NEAR(scroll.verticalHandle->anchorMin.y, 0, 0.001f);
  table.SetScrollBarHidden(true);
  EXPECT_TRUE(table.ScrollBarHidden());
  EXPECT_FALSE(bar.Object().ActiveSelf());
}

}  // namespace
}  // namespace game
