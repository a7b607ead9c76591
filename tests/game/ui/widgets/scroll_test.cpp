// How the lists of the vector screens move, and what fingers do to them.
#include <cmath>

#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

TEST(ScrollMotion, FlicksAddUpUntilOneTurnsBack) {
  const ScrollRange range(1000, 5000, 0, 0);
  ScrollMotion motion;
  motion.Press(500);
  float y = motion.Drag(range, -1000, 500);
  y = motion.Drag(range, y, 470);
  EXPECT_FLOAT_EQ(y, -1030);
  // A drag of -30 counts four times and is then damped by 0.4, which gives a speed of -48.
  EXPECT_FLOAT_EQ(motion.Velocity(), -30 * 4 * 0.4f);
  y = motion.Drag(range, y, 440);
  // The second drag goes the same way, so its -120 is added to the old -48 before the damping:
  // -67.2.
  EXPECT_FLOAT_EQ(motion.Velocity(), (-120 - 48) * 0.4f);
  motion.Drag(range, y, 435);  // too short to count: less than half of the speed is left
  EXPECT_FLOAT_EQ(motion.Velocity(), (-120 - 48) * 0.4f * 0.4f);
  motion.Drag(range, y, 455);
  // The finger turned back, so the old upward speed is dropped and not added: 20 * 4 * 0.4 is 32.
  EXPECT_FLOAT_EQ(motion.Velocity(), 20 * 4 * 0.4f);
}

TEST(ScrollMotion, AFlickCoastsAndSettlesAtTheEndThatItPasses) {
  const ScrollRange range(1000, 1500, 10, 20);
  ScrollMotion motion;
  // No finger has pressed here, so the motion is marked as moving by hand before Step is asked to
  // carry it on.
  motion.isMoving = true;
  motion.Push(-100);  // 160 upwards
  float y = 10;
  y = motion.Step(range, y);
  // The first step already loses a tenth of the speed: it moves by 144, from 10 to -134.
  EXPECT_FLOAT_EQ(y, 10 - 160 * 0.9f);
  while (!range.IsPastEnd(y)) y = motion.Step(range, y);
  const float past = y;
  y = motion.Step(range, y);
  EXPECT_FLOAT_EQ(y, past - 0.6f);  // the end takes nearly all of its speed
  y = motion.Step(range, y);
  // From here each step leaves a quarter of the remaining distance, so the approach slows down as
  // it nears the end.
  EXPECT_NEAR(y, range.end + (past - 0.6f - range.end) / 4, 0.01f);
  for (int i = 0; i < 20; ++i) y = motion.Step(range, y);
  // Quartering alone would never quite arrive; the motion has to land on the end exactly and then
  // stop.
  EXPECT_FLOAT_EQ(y, range.end);
  EXPECT_FALSE(motion.isMoving);
}

TEST(ScrollMotion, ContentThatFitsComesBack) {
  const ScrollRange range(1000, 400, 10, 20);
  EXPECT_FALSE(range.isRequired);
  ScrollMotion motion;
  motion.Press(0);
  motion.Drag(range, 10, 0);
  float y = motion.Drag(range, 10, 8);
  // The drag starts at the top margin and not past it, so it follows the finger in full: 10 + 8.
  EXPECT_FLOAT_EQ(y, 18);
  y = motion.Drag(range, y, 18);
  // The finger moves by 10 from a place already past the top, so 18 grows by just 2.
  EXPECT_FLOAT_EQ(y, 20);  // past the top it follows a fifth of the way
  // As long as the finger holds the content, a step must not pull it back; Release allows that.
  EXPECT_FLOAT_EQ(motion.Step(range, y), 20);
  motion.Release();
  for (int i = 0; i < 10; ++i) y = motion.Step(range, y);
  EXPECT_FLOAT_EQ(y, 10);
}

struct ScrollViewTest : VectorScreenTest {
  std::shared_ptr<ScrollView> Add(float contentHeight) {
    // In order: width, height, top margin, bottom margin and left offset. The tests below rely on
    // them, as in a topmost position of 10.
    auto view = SwfUtils::AddToDisplayList(std::make_shared<ScrollView>(1000.0f, 600.0f, 10.0f, 30.0f, 5.0f));
    view->SetContentSize(1000, contentHeight);
    return view;
  }
  // On the stage.
  void Send(PointerEvent::Kind kind, float x, float y, int64_t finger = 0) {
    PointerEvent event;
    event.kind = kind;
    event.pointerId = finger;
    // Pointer positions count upwards from the bottom of the 1536 high screen, while stage points
    // count downwards.
    event.position = {x, 1536 - y};
    DisplayObject* hit = stage->GetObjectUnderPoint(x, y);
    ASSERT_TRUE(hit);
    // The object under the press receives the later events too, even when the finger has left it.
    // A press must come first, since held is null until then.
    if (kind == PointerEvent::Kind::POTENTIAL_DRAG) held = hit;
    DisplayObjectEventTrigger::Send(*held, event);
  }
  DisplayObject* held = nullptr;
};

TEST_F(ScrollViewTest, AFingerBetweenTheItemsDragsThem) {
  const auto view = Add(2000);
  EXPECT_TRUE(view->ScrollRequired());
  EXPECT_FLOAT_EQ(view->MinScrollY(), 600 - 2000 - 30);
  std::vector<float> told;
  view->ScrollCallback = [&](float y) { told.push_back(y); };

  using enum PointerEvent::Kind;
  Send(POTENTIAL_DRAG, 500, 500);
  Send(DRAG, 500, 500);
  Send(DRAG, 500, 400);
  // The drag of -100 starts from the top margin of 10.
  EXPECT_FLOAT_EQ(view->ScrollY(), -90);
  Send(END_DRAG, 500, 400);
  Frames(1);
  EXPECT_LT(view->ScrollY(), -90);  // it coasts
  ASSERT_FALSE(told.empty());
  EXPECT_FLOAT_EQ(told.back(), view->ScrollY());

  view->SetScrollY(ScrollView::TOP);
  Frames(3);
  EXPECT_FLOAT_EQ(view->ScrollY(), 10);
  view->SetScrollEnabled(false);
  Send(POTENTIAL_DRAG, 500, 500);
  Send(DRAG, 500, 400);
  EXPECT_FLOAT_EQ(view->ScrollY(), 10);
}

TEST_F(ScrollViewTest, TheWheelMovesItUpToItsEnds) {
  const auto view = Add(2000);
  // The cases build on each other: 10 - 100 is -90, then 5000 is cut off at the lower end of
  // -1430, and -5000 leads back to 10.
  for (const auto& [way, reached] : {std::pair{100.0f, -90.0f}, {5000, view->MinScrollY()}, {-5000, 10}}) {
    PointerEvent event;
    event.kind = PointerEvent::Kind::WHEEL;
    event.delta.y = way;
    DisplayObjectEventTrigger::Send(*stage->GetObjectUnderPoint(500, 500), event);
    Frames(2);
    EXPECT_FLOAT_EQ(view->ScrollY(), reached);
  }
}

TEST_F(ScrollViewTest, ASecondFingerTakesOver) {
  const auto view = Add(2000);
  using enum PointerEvent::Kind;
  Send(POTENTIAL_DRAG, 500, 500, 1);
  Send(DRAG, 500, 500, 1);
  Send(DRAG, 500, 450, 1);
  Send(POTENTIAL_DRAG, 500, 100, 2);
  Send(DRAG, 500, 440, 1);
  Send(DRAG, 500, 80, 2);
  // The first finger counts for 50 until the second one presses; its later move of 10 is ignored,
  // and the second adds 20.
  EXPECT_FLOAT_EQ(view->ScrollY(), 10 - 50 - 20);
  // The first finger no longer leads, so lifting it must neither release the content nor start a
  // coast.
  Send(END_DRAG, 500, 440, 1);
  Frames(1);
  EXPECT_FLOAT_EQ(view->ScrollY(), 10 - 50 - 20);  // still held
}

TEST_F(ScrollViewTest, TheBarShowsAndSetsThePosition) {
  const auto view = Add(20000);
  const auto bar = view->GetChildAt(1);  // above the clipped content
  auto thumb =
      std::static_pointer_cast<ScrollBar>(bar)->Asset()->GetMovieClip("container_mc")->GetMovieClip("thumb_mc");
  // In proportion to 20000 the thumb would be about 17 high; it is held at a fifth of the 560 long
  // track, which is 112.
  EXPECT_NEAR(thumb->height(), 560 * 0.2f, 1);  // no shorter, however long the list
  view->SetPercent(0.5f);
  EXPECT_NEAR(thumb->y, (560 - thumb->height()) / 2, 1);

  using enum PointerEvent::Kind;
  Send(POTENTIAL_DRAG, 970, 565);
  EXPECT_FLOAT_EQ(bar->scaleX, 2.1f);
  // The press alone already moves the list to the touched place, before any drag.
  EXPECT_FLOAT_EQ(view->ScrollY(), view->MinScrollY());
  Send(DRAG, 970, 20);
  EXPECT_FLOAT_EQ(view->ScrollY(), 10);
  Send(END_DRAG, 970, 20);
  Frames(5);
  EXPECT_FLOAT_EQ(bar->scaleX, 1);
  EXPECT_FLOAT_EQ(view->ScrollY(), 10);

  view->SetContentSize(1000, 100);
  EXPECT_TRUE(view->ScrollBarHidden());
  EXPECT_FLOAT_EQ(view->ScrollContainer().x, 5);
}

TEST_F(ScrollViewTest, AWayThereEndsAtTheEndOrWhereAnotherPositionIsSet) {
  const auto view = Add(2000);
  int told = 0;
  view->ScrollCallback = [&](float) { ++told; };
  // The target lies far beyond the content, so the way has to end at the lowest position.
  view->ScrollTo(-99999, 0.3f, "easeOutExpo");
  Frames(12);
  EXPECT_FLOAT_EQ(view->ScrollY(), view->MinScrollY());
  EXPECT_GE(told, 9);
  view->ScrollTo(0, 0.3f, "easeOutExpo");
  Frames(2);
  // Setting a position in the middle of the way has to cancel it, or the following frames would
  // carry the list on towards 0.
  view->SetScrollY(-500);
  Frames(12);
  EXPECT_FLOAT_EQ(view->ScrollY(), -500);
}

TEST_F(ScrollViewTest, ADestroyedViewStandsStillAndDestroysItsItems) {
  // Counts the calls of Destroy, so that a second call for the same item would be noticed too.
  struct Item : AppDisplayObjectContainer {
    int& destroyed;
    explicit Item(int& count) : destroyed(count) {}
    void Destroy() override { ++destroyed; }
  };
  int destroyed = 0;
  auto view = Add(2000);
  view->AddItem(std::make_shared<Item>(destroyed));
  view->ScrollTo(-500, 0.3f, "linear");
  view->Destroy();
  view->RemoveFromParent();
  const std::weak_ptr<ScrollView> kept = view;
  view = nullptr;
  Frames(3);
  EXPECT_EQ(destroyed, 1);
  // The way to -500 was still under way. If it or a frame callback held on to the view, the weak
  // pointer would still be alive.
  EXPECT_TRUE(kept.expired());
}

}  // namespace
}  // namespace game
