// Dialogs and message boxes, made from the game's own templates.
#include "engine/run/time.h"
#include "game/base/waiting/routine2.h"
#include "game/ui/widgets/overlays/dialogs.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

// Dialog and MessageBox keep their templates in static state, so both finalizers run after each
// test, even for a kind the test never initialized. Without them a template would carry over into
// the next test.
struct DialogTest : CanvasWidgetTest {
  DialogTest() { LoadCommonTemplates(); }
  ~DialogTest() override {
    Dialog::Finalizer();
    MessageBox::Finalizer();
  }

  // Null means that no T is left anywhere under the canvas, which is how the tests see that a
  // dialog has been destroyed and not merely hidden.
  template <class T>
  T* Shown() {
    const auto found = canvas.Object().GetComponentsInChildren<T>(true);
    return found.empty() ? nullptr : found.front();
  }
  bool IsThere(const char* bundle) { return AssetBundleManager::GetLoadFinishedAssetBundle(bundle) != nullptr; }
};

const UIAnchor MIDDLE = UIAnchor::CenterMiddle({0, 0});

// The container slots are fixed by the template: 1 holds the text and 2 the button. The font tag
// is rewritten into the canvas's own color tag, while the b tag passes unchanged.
TEST_F(DialogTest, ADialogLivesUntilItsButtonIsPressed) {
  ASSERT_TRUE(Finishes(Dialog::Initialize(canvas.Object())));
  const RoutineHandle life =
      runner.StartRoutine(Dialog::ShowAndClose(MIDDLE, "手駒", "<font color=#FF0000>赤</font>い<b>駒</b>"));
  auto* dialog = Shown<Dialog>();
  ASSERT_NE(dialog, nullptr);
  auto& slots = *dialog->Object().GetComponent<UIContainer>();
  EXPECT_EQ(slots.GetObject<CanvasText>(1)->text, "<color=#FF0000>赤</color>い<b>駒</b>");
  Tap(*slots.GetObject(2));  // not there yet: nobody listens
  // A frame of this fixture lasts 1/16 s, so 20 frames are 1.25 s, enough for the way in. The
  // dialog must still live then, which proves that the early tap was dropped and not kept for
  // later.
  Frames(20);
  EXPECT_FALSE(life->IsDone());
  Tap(*slots.GetObject(2));
  Frames(20);
  EXPECT_TRUE(life->IsDone());
  EXPECT_EQ(Shown<Dialog>(), nullptr);
}

// One listener serves one wait at a time. Starting the wait for "hidden" replaces the wait for
// "shown", and the replaced routine has to end, or whoever awaits it would hang.
TEST_F(DialogTest, ANewWaitEndsTheOneBefore) {
  auto& hook = runner.Object().AddComponent<AnimatorHook>();
  AnimatorHookListener listener(hook);
  const RoutineHandle shown = runner.StartRoutine(listener.ListenMessage("shown"));
  const RoutineHandle hidden = runner.StartRoutine(listener.ListenMessage("hidden"));
  // This message matches neither wait, so the first routine can only be done because the second
  // one replaced it.
  hook.OnAnimatorEvent("sound");
  Frames(1);
  EXPECT_TRUE(shown->IsDone());
  EXPECT_FALSE(hidden->IsDone());
  // The awaited message comes first and another follows before the routine runs again. The
  // listener must remember the match and not just the latest message.
  hook.OnAnimatorEvent("hidden");
  hook.OnAnimatorEvent("sound");  // in the same frame
  Frames(1);
  EXPECT_TRUE(hidden->IsDone());
}

// The routines wait for messages from an animator. When the dialog or its hook is gone no message
// can come, so they have to notice the loss and end by themselves.
TEST_F(DialogTest, WhoeverWaitsForADialogGoesOnWhenItIsGone) {
  ASSERT_TRUE(Finishes(Dialog::Initialize(canvas.Object())));
  for (const int frames : {0, 20}) {  // on its way and when it has come
    const RoutineHandle life = runner.StartRoutine(Dialog::ShowAndClose(MIDDLE, "A", "B"));
    Frames(frames);
    Shown<Dialog>()->Object().DestroyNow();
    Frames(3);
    EXPECT_TRUE(life->IsDone()) << frames;
  }
  // Here the dialog itself stays and only the hook is removed, so the end of the wait must depend
  // on the hook too and not on the dialog alone.
  const Handle<Dialog> still = &Dialog::Create(MIDDLE, "A", "B");
  const RoutineHandle shown = still->Show();
  still->Object().GetComponent<AnimatorHook>()->RemoveFromObjectNow();
  Frames(3);
  EXPECT_TRUE(shown->IsDone());
}

// A template that can't be loaded must not block the start of the game: the routine finishes, one
// report names the kind, and only a later Create throws.
TEST_F(DialogTest, AFailedTemplateEndsTheWaitAndIsReported) {
  AssetBundleManager::UnloadAssetBundle("ui/common/commonui", true);
  EXPECT_TRUE(Finishes(Dialog::Initialize(canvas.Object())));
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_NE(CrashReports()[0].message.find("Dialog"), std::string::npos) << CrashReports()[0].message;
  ClearCrashReports();
  EXPECT_THROW(Dialog::Create(MIDDLE, "A", "B"), std::logic_error);
}

// The bundle counts its uses: the fixture, Dialog and MessageBox make three. The unload leaves
// two, the first Dialog finalizer one, and the second takes nothing. If it did, the bundle would
// vanish while MessageBox still needs it.
TEST_F(DialogTest, EachKindGivesItsUseOfTheBundleBackOnce) {
  ASSERT_TRUE(Finishes(Dialog::Initialize(canvas.Object())));
  ASSERT_TRUE(Finishes(MessageBox::Initialize(canvas.Object())));
  AssetBundleManager::UnloadAssetBundle("ui/common/commonui");  // the fixture's own use
  Dialog::Finalizer();
  Dialog::Finalizer();
  EXPECT_THROW(Dialog::Create(MIDDLE, "A", "B"), std::logic_error);
  EXPECT_TRUE(IsThere("ui/common/commonui"));
  MessageBox::Create(MIDDLE, "A", false);
  // This gives back the last use, so the bundle goes even though a box made from it still exists.
  MessageBox::Finalizer();
  EXPECT_FALSE(IsThere("ui/common/commonui"));
}

TEST_F(DialogTest, AMessageBoxClosesAtTheNextNewTouch) {
  ASSERT_TRUE(Finishes(MessageBox::Initialize(canvas.Object())));
  // This finger is down before the box exists. Neither holding it nor lifting it may close the
  // box; only the next touch that begins does.
  Feed(WindowEvent::Kind::TOUCH_BEGAN);
  const auto icon = std::make_shared<SpriteImage>();
  const RoutineHandle life =
      runner.StartRoutine(MessageBox::ShowAndClose(MIDDLE, "触れてみよう", true, icon, MsgBoxOrder{"UI", 10}));
  Frames(20);
  auto* box = Shown<MessageBox>();
  EXPECT_TRUE(box->PointerVisible());
  EXPECT_EQ(box->Object().GetComponent<UIContainer>()->GetObject<CanvasImage>(0)->overrideSprite, icon);
  const auto canvases = box->Object().GetComponentsInChildren<Canvas>(true);
  ASSERT_EQ(canvases.size(), 2u);
  // The order passed in goes to the outer canvas, and the nested one is placed one above it: 10
  // and 11.
  EXPECT_EQ(canvases[0]->sortingLayer, "UI");
  EXPECT_EQ(canvases[0]->sortingOrder, 10);
  EXPECT_EQ(canvases[1]->sortingOrder, 11);
  Feed(WindowEvent::Kind::TOUCH_ENDED);
  Frames(20);
  EXPECT_FALSE(life->IsDone());
  Feed(WindowEvent::Kind::TOUCH_BEGAN);
  // The pointer goes at once with the touch, before a frame has run, while the box itself still
  // needs its way out.
  EXPECT_FALSE(box->PointerVisible());
  Frames(20);
  EXPECT_TRUE(life->IsDone());
}

// A box with a time needs no touch and so shows no pointer. With 1.5 s it is still there after 20
// frames (1.25 s) and gone after 40 (2.5 s).
TEST_F(DialogTest, AMessageBoxCanStayForAWhile) {
  ASSERT_TRUE(Finishes(MessageBox::Initialize(canvas.Object())));
  const RoutineHandle life = runner.StartRoutine(MessageBox::ShowAndClose(MIDDLE, "A", 1.5f));
  Frames(20);  // 1.25 s, the way in included
  auto* box = Shown<MessageBox>();
  ASSERT_NE(box, nullptr);
  EXPECT_FALSE(box->PointerVisible());
  EXPECT_FALSE(box->IconVisible());
  // The box was made without an icon, so a later SetIcon changes nothing: the slot keeps its null
  // sprite.
  box->SetIcon(std::make_shared<SpriteImage>());
  EXPECT_EQ(box->Object().GetComponent<UIContainer>()->GetObject<CanvasImage>(0)->overrideSprite, nullptr);
  Frames(20);
  EXPECT_TRUE(life->IsDone());
}

// The callback of Show belongs to a completed way in. Hiding after one frame cancels it for good,
// yet the box must still be destroyed. A box that was never shown has no way out to play and must
// go as well.
TEST_F(DialogTest, HidingABoxOnItsWayInTurnsItBack) {
  ASSERT_TRUE(Finishes(MessageBox::Initialize(canvas.Object())));
  bool wasShown = false;
  MessageBox& box = MessageBox::Create(MIDDLE, "A", false);
  box.Show([&] { wasShown = true; });
  Frames(1);
  box.HideAndDestroy();
  MessageBox::Create(MIDDLE, "B", false).HideAndDestroy();  // was never shown
  Frames(20);
  EXPECT_FALSE(wasShown);
  EXPECT_EQ(Shown<MessageBox>(), nullptr);
}

// Hiding is put off for a moment, so a hide followed by a show in the same frame leaves the shade
// on. That is why it is still active right after HideBackground and off only when frames have
// passed.
TEST_F(DialogTest, TheShadeOfTheAlertsDoesNotFlicker) {
  EXPECT_EQ(AlertCanvas::Canvas(), nullptr);
  AlertCanvas::ShowBackground();  // no canvas yet: nothing
  AlertCanvas& alerts = AlertCanvas::Make();
  CanvasImage& shade = *alerts.backgroundImage;
  Frames(2);
  EXPECT_FALSE(shade.Object().ActiveSelf());
  AlertCanvas::ShowBackground();
  AlertCanvas::HideBackground();
  AlertCanvas::ShowBackground();
  Frames(3);
  EXPECT_TRUE(shade.Object().ActiveSelf());
  EXPECT_FLOAT_EQ(shade.color.a, 0.8f);
  AlertCanvas::HideBackground();
  EXPECT_TRUE(shade.Object().ActiveSelf());
  Frames(2);
  EXPECT_FALSE(shade.Object().ActiveSelf());
  EXPECT_EQ(shade.color.a, 0);
  // A second Make keeps the canvas that is already there, so references to the first one stay
  // good.
  AlertCanvas::Make();
  EXPECT_EQ(AlertCanvas::Canvas(), alerts.canvas.Get());
}

}  // namespace
}  // namespace game
