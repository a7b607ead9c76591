// Controls whose look comes from artwork.
#include "game/ui/widgets/buttons/label_button.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct ControlsArtworkTest : VectorScreenTest {
  // The artwork is written as text, so the tests know its sizes, frame counts and child names.
  ControlsArtworkTest() {
    SceneObject::Create("Touches").AddComponent<UniqueEventSystem>();
    Load(LinkageSWF::COMMON_LABEL_BUTTON, R"(
symbol AlertButton_DARK_BROWN_1
  plate 0 0 780 144 #4a3a32
symbol State frames 4
  plate 0 0 200 80 #4a3a32
  clip base_mc 0 0 frames 4
)");
    Load(LinkageSWF::COMMON_PARTICLES);
  }
  void Tap(float x, float y) {
    // Each phase gets a frame of its own, so the press is handled before the release arrives.
    for (auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED}) {
      input.Feed({kind, 0, x, y, {}});
      Frames(1);
    }
  }
};

TEST_F(ControlsArtworkTest, StatesAreFramesWhenAskedFor) {
  auto clip = stage->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_LABEL_BUTTON, "State"));
  UIButtonSwf button(*clip);
  button.SetSelected(true);
  // Until SetEnabledFrame is called, a change of state leaves the clip on its first frame.
  EXPECT_EQ(clip->currentFrame(), 1);
  button.SetEnabledFrame(true);
  button.SetSelected(true);
  // Selected is frame 3 and disabled is frame 4.
  EXPECT_EQ(clip->currentFrame(), 3);
  button.SetEnabled(false);
  EXPECT_EQ(clip->currentFrame(), 4);
  // The clip inside follows its parent to the same frame.
  EXPECT_EQ(clip->FindMovieClip("base_mc")->currentFrame(), 4);
}

TEST_F(ControlsArtworkTest, HighlightComesAndGoes) {
  auto clip = stage->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_LABEL_BUTTON, "State"));
  UIButtonSwf button(*clip);
  button.UpdateHighlight(true);
  button.UpdateHighlight(true);
  // One child of its own plus four for the highlight. The second call adds nothing, or there would
  // be nine.
  EXPECT_EQ(clip->numChildren(), 1 + 3 + 1);
  Frames(100);
  EXPECT_EQ(stage->GetObjectUnderPoint(100, 40), clip.get());  // neither the glow nor the stars are in the way
  button.UpdateHighlight(false);
  // Ending the highlight takes its children away and leaves the clip's own.
  EXPECT_EQ(clip->numChildren(), 1);
}

TEST_F(ControlsArtworkTest, LabelButton) {
  int tapped = 0;
  auto make = [&](const char* label) {
    // The number 2000 comes back as the index in the callback, which also destroys the view while
    // its tap is still being handled.
    return stage->AddChild(std::make_shared<UILabelButtonSwf>(AlertButtonStyle::DARK_BROWN_1, 2000, label,
                                                              [&](UILabelButtonSwf& view, int index) {
                                                                tapped = index;
                                                                view.Destroy();
                                                              }));
  };
  auto label = [](const UILabelButtonSwf& view) {
    // The label is found as the last child of the asset, so this depends on the order in which the
    // button adds its parts.
    const auto& parts = view.Asset()->Children();
    return std::dynamic_pointer_cast<DropshadowTextView>(parts.back());
  };
  // Eight characters get size 50, while the three of the next label get 56.
  EXPECT_EQ(label(*make("八文字のボタンだ"))->Label->textFormat()->size, 50);
  auto button = make("閉じる");
  EXPECT_EQ(label(*button)->Label->textFormat()->size, 56);
  EXPECT_EQ(button->Button->SeClickEnabled, "sfx_sys004");
  button->SetEnabled(false);  // grey, but a tap still tells why
  Tap(300, 70);
  EXPECT_EQ(tapped, 2000);
  // Destroying the view lets go of its inner button, though the test still holds the view.
  EXPECT_FALSE(button->Button);
}

}  // namespace
}  // namespace game
