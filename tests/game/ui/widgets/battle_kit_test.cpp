// The buttons and counters that the battle's templates are made of.
#include <gtest/gtest.h>

#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/ui/widgets/input/kw_button.h"
#include "game/ui/widgets/texts/count_animation.h"

namespace game {
namespace {

// The canvas is laid out on a screen of 1024 by 1536 held in memory, so its centre is at 512, 768
// in touch coordinates.
struct BattleKitTest : testing::Test {
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);
  Canvas& canvas = AddCanvas(14);
};

TEST_F(BattleKitTest, AButtonTellsClicksFromPressesAndSlides) {
  std::string heard;
  std::vector<Subscription> listening;
  for (const auto& [name, x] : {std::pair{"A", -200.0f}, {"B", 200.0f}}) {
    SceneObject& object = AddRect(canvas.Object(), name, {100, 100}, {x, 0}).Object();
    object.AddComponent<CanvasImage>();
    auto& button = object.AddComponent<KWButton>();
    for (const auto& [signal, word] : {std::pair{&button.onTouch, "touch"},
                                       {&button.onPress, "press"},
                                       {&button.onClick, "click"},
                                       {&button.onRelease, "release"},
                                       {&button.onLeave, "leave"}}) {
      // The subscriptions are kept in listening for the whole test. Each handler owns its word and
      // writes it only if it is not the last one heard, so a signal repeated in a row counts once.
      listening.push_back(signal->Subscribe([&heard, said = object.name + "." + word + " "] {
        if (!heard.ends_with(said)) heard += said;
      }));
    }
  }
  canvas.UpdateNow();

  const struct {
    int frames;
    float endX;
    TouchPhase end;
    const char* expected;
  } CASES[] = {{4, -200, TouchPhase::Ended, "A.touch A.click A.release "},
               {6, -200, TouchPhase::Ended, "A.touch A.press A.release "},
               {1, 200, TouchPhase::Ended, "A.touch A.leave B.touch B.click B.release "},
               {6, 200, TouchPhase::Ended, "A.touch A.press A.leave B.touch B.release "},
               {1, 0, TouchPhase::Ended, "A.touch A.leave "},
               {1, -200, TouchPhase::Canceled, "A.touch A.leave "}};
  for (const auto& touch : CASES) {
    CanvasPointers pointers;
    // 312 is 512 - 200, the centre of button A.
    pointers.Begin({1, {312, 768}, {}, TouchPhase::Began}, *canvas.camera);
    for (int i = 0; i < touch.frames; ++i) loop.Frame(0.1f);
    pointers.Continue({1, {512 + touch.endX, 768}, {}, touch.end});
    EXPECT_EQ(std::exchange(heard, ""), touch.expected);
  }
}

TEST_F(BattleKitTest, ACounterRoundsItsBlendAndCutsWhatStands) {
  // Blended numbers are rounded: 12.5 becomes 13 and -7.5 becomes -8, away from zero. At either
  // end the number is cut instead, so 7.9 gives 7 and 1.999 gives 1.99. The last kind is not a
  // known one and adds nothing to the text.
  const struct {
    const char* kind;
    double from, to;
    float alpha;
    const char* expected;
  } CASES[] = {{"{int}", 10, 20, 0.25f, "x13"},   {"{int}", 7.9, 7.9, 0, "x7"},      {"{int}", 0, -15, 0.5f, "x-8"},
               {"{float}", 2.5, 2.5, 1, "x2.50"}, {"{float}", 0.125, 0, 0, "x0.12"}, {"{float}", 1.999, 0, 0, "x1.99"},
               {"~{int}", 1, 1, 1, "x"}};
  for (const auto& blend : CASES) {
    auto& counter = AddRect(canvas.Object(), "Counter").Object().AddComponent<RichTextCountAnimation>();
    counter.Describe({"x", blend.kind});
    // Piece 0 is the fixed text "x", so the number belongs to piece 1.
    counter.SetFrom(1, blend.from);
    counter.SetTo(1, blend.to);
    counter.alpha = blend.alpha;
    int finishes = 0;
    counter.OnFinish = [&] { ++finishes; };
    loop.Frame();
    // The second frame finds alpha still at 1, and OnFinish must not be called again.
    loop.Frame();
    EXPECT_EQ(counter.Target().text, blend.expected);
    EXPECT_EQ(finishes, blend.alpha == 1 ? 1 : 0);
    counter.Object().DestroyNow();
  }
}

}  // namespace
}  // namespace game
