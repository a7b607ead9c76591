// The hand and the panels that lead beginners.
#include "game/ui/widgets/overlays/tutorial_overlays.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

const UIAnchor CENTRE = UIAnchor::CenterMiddle({0, 0});

struct TutorialTest : CanvasWidgetTest {
  TutorialTest() { LoadCommonTemplates(); }
  template <class T>
  UIContainer* SlotsOf() {
    // The parts of a panel are reached by number through the UIContainer on its own object; the
    // result is null if the canvas holds no such panel.
    auto* shown = canvas.Object().GetComponentInChildren<T>(true);
    return shown ? shown->Object().template GetComponent<UIContainer>() : nullptr;
  }
};

TEST_F(TutorialTest, TheHandPointsUntilItIsHidden) {
  // Hiding before Initialize must end by itself and not wait for a hand.
  EXPECT_TRUE(Finishes(HandCursor::Hide()));
  ASSERT_TRUE(Finishes(HandCursor::Initialize(canvas.Object())));
  Frames(60);  // idle clocks go on
  // The second round shows that Show can run again on the same hand: it is still busy after 5
  // frames and done after 25.
  for (int i = 0; i < 2; ++i) {
    const RoutineHandle tap = runner.StartRoutine(HandCursor::Show(CENTRE, CursorType::DownHand, PointerType::Square));
    Frames(5);
    EXPECT_FALSE(tap->IsDone()) << i;
    Frames(20);
    EXPECT_TRUE(tap->IsDone()) << i;
  }
  UIContainer& slots = *SlotsOf<HandCursor>();
  // DownHand and Square switch on slots 1 and 3; the other hand and pointer stay off.
  const bool expected[] = {false, true, false, true};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(slots.GetObject(i)->ActiveSelf(), expected[i]) << i;

  const RoutineHandle tap = runner.StartRoutine(HandCursor::Show(CENTRE, CursorType::UpHand));
  // Hiding must also end the Show that is still running, or whoever waits for the tap would hang.
  EXPECT_TRUE(Finishes(HandCursor::Hide()));
  Frames(2);
  EXPECT_TRUE(tap->IsDone());
  EXPECT_FALSE(slots.Object().ActiveSelf());
  HandCursor::Finalizer();
  // Making the steps runs nothing yet, so the error appears at the first MoveNext.
  const Steps late = HandCursor::Show(CENTRE, CursorType::UpHand);
  EXPECT_THROW(late->MoveNext(), std::logic_error);
}

TEST_F(TutorialTest, PagesAreCountedWithTwoDigits) {
  ASSERT_TRUE(Finishes(MessagePanel::Initialize(canvas.Object())));
  const RoutineHandle life = runner.StartRoutine(MessagePanel::ShowAndClose(CENTRE, "A", "B", 3, 123));
  UIContainer& slots = *SlotsOf<MessagePanel>();
  EXPECT_EQ(slots.GetObject<CanvasText>(2)->text, "03");
  EXPECT_EQ(slots.GetObject<CanvasText>(3)->text, "123");
  // The panel closes by itself, somewhere between 32 and 44 frames after it was started.
  Frames(32);
  EXPECT_FALSE(life->IsDone());
  Frames(12);
  EXPECT_TRUE(life->IsDone());
}

TEST_F(TutorialTest, APictureMayComeAfterItsPanelIsGone) {
  ASSERT_TRUE(Finishes(HintPanel::Initialize(canvas.Object())));
  // Writes an 8 by 4 picture into a source folder named after the id, then loads that folder as a
  // bundle.
  const auto add = [this](const std::string& id) {
    MakeDirectory(folder.Path() + "/source/tutorial/" + id);
    Texture(8, 4).SavePng(folder.Path() + "/source/tutorial/" + id + "/" + id + ".png");
    Load("tutorial/" + id, "");
  };
  add("first");
  HintPanel::Create(CENTRE, "A", "first").Object().DestroyNow();
  // These frames give the pending picture time to arrive for a panel that is already destroyed.
  Frames(5);

  HintPanel::Create(CENTRE, "A", "first");
  UIContainer& slots = *SlotsOf<HintPanel>();
  // Slot 3 is active while the picture is awaited and goes off when it arrives, and also when
  // loading fails, as the last check shows.
  EXPECT_TRUE(slots.GetObject(3)->ActiveSelf());
  Frames(5);
  const auto picture = slots.GetObject<CanvasImage>(1)->sprite;
  ASSERT_NE(picture, nullptr);
  EXPECT_EQ(picture->Width(), 8);
  EXPECT_FALSE(slots.GetObject(3)->ActiveSelf());

  EXPECT_TRUE(Finishes(slots.Object().GetComponent<HintPanel>()->SetPicture("nowhere")));
  EXPECT_EQ(slots.GetObject<CanvasImage>(1)->sprite, picture);  // it stays
  EXPECT_FALSE(slots.GetObject(3)->ActiveSelf());
}

}  // namespace
}  // namespace game
