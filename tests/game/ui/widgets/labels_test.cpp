/*
 * Checks count labels and a level display while a frame loop is stepped by hand, 0.1 seconds at a
 * time. The fixture registers small text templates, which the tests clone, and the parts are then
 * found by their object names. One test follows the alpha of labels as they pulse; the other fills
 * a container with named marks and reads back which of their images are visible.
 */
#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "engine/run/frame_loop.h"
#include "game/ui/widgets/texts/count_labels.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {
namespace {

struct LabelsTest : testing::Test {
  LabelsTest() {
    CanvasTemplates::Register("labels", R"(
template Count 200 60
  group
  node LevelUp 40 40
    image #ffffff
  node CountText 100 40
    text "0"
  object LevelUp
  object CountText

template Mark 40 40
  node Base 40 40
    image #ffffff
  node Active 40 40
    image #ffffff
  node HighLight 40 40
    image #ffffff
  object Base
  object Active
  object HighLight
)");
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) loop.Frame(0.1f);
  }
  CountLabel& AddLabel() {
    auto& label = CanvasTemplates::Get("Count").Clone().AddComponent<CountLabel>();
    label.Initialize("counts");
    return label;
  }
  static float AlphaOf(const CountLabel& label) { return label.Object().GetComponent<CanvasGroup>()->alpha; }

  FrameLoop loop;
};

TEST_F(LabelsTest, ACountThatWentUpPulses) {
  CountLabel& label = AddLabel();
  label.SetCount(3, false);
  const auto& text = *label.Object().GetComponent<UIContainer>()->GetObject<CanvasText>("CountText");
  EXPECT_EQ(text.text, "<sprite name=\"x\" tint=1>3");
  EXPECT_EQ(text.color, Color());
  Frames(4);
  EXPECT_EQ(AlphaOf(label), 1);
  label.SetCount(4, true);
  EXPECT_EQ(text.color, CorvaneText::COLOR_YELLOW);
  EXPECT_TRUE(label.Object().GetComponent<UIContainer>()->GetObject<CanvasImage>("LevelUp")->IsEnabled());
  Frames(5);
  // The values fit a quadratic curve of 0.6 seconds each way: after 0.5 seconds 1 - (5/6)^2 =
  // 11/36 is left, and at 0.8 seconds, 0.2 into the way back, (2/6)^2 = 4/36.
  EXPECT_NEAR(AlphaOf(label), 1 - 25 / 36.0f, 0.01f);

  // A later one joins in.
  CountLabel& second = AddLabel();
  // This label starts 0.5 seconds after the first and must still show the same alpha, so the pulse
  // has one shared phase instead of one per label.
  second.SetCount(9, true);
  Frames(3);
  EXPECT_NEAR(AlphaOf(label), 4 / 36.0f, 0.01f);
  EXPECT_FLOAT_EQ(AlphaOf(second), AlphaOf(label));
  label.SetCount(4, false);
  Frames(1);
  EXPECT_EQ(AlphaOf(label), 1);
  EXPECT_LT(AlphaOf(second), 1);
}

TEST_F(LabelsTest, LevelsShowHowFarTheyAre) {
  SceneObject& root = SceneObject::Create("Progress");
  auto& parts = root.AddComponent<UIContainer>();
  auto add = [&](std::string name) -> SceneObject& {
    SceneObject& part = CanvasTemplates::Get("Mark").Clone(&root);
    part.name = std::move(name);
    parts.objects.push_back(&part);
    return part;
  };
  std::vector<SceneObject*> marks;
  for (int i = 1; i <= 5; ++i) marks.push_back(&add("Level" + std::to_string(i)));
  SceneObject& badge = add("LevelUp");
  // The view comes last, when the container already holds Level1 to Level5 and LevelUp.
  auto& progress = root.AddComponent<LevelProgressView>();
  progress.Initialize("levels");

  auto shown = [&](const char* part) {
    std::string text;
    for (SceneObject* mark : marks) {
      const SceneObject* object = mark->Find(part);
      // A part can be hidden by an inactive object or by a disabled image, so both are asked.
      text += object->ActiveSelf() && object->GetComponent<CanvasImage>()->IsEnabled() ? 'x' : '.';
    }
    return text;
  };
  progress.UpdateProgress(3, 5, true);
  EXPECT_EQ(shown("Base"), "xxxxx");
  EXPECT_EQ(shown("Active"), "xxx..");
  EXPECT_EQ(shown("HighLight"), "..x..");
  EXPECT_TRUE(badge.ActiveSelf());
  // With a maximum of 2 the marks 3 to 5 lose even their base, and without a level-up neither
  // highlight nor badge remains from the call before.
  progress.UpdateProgress(1, 2, false);
  EXPECT_EQ(shown("Base"), "xx...");
  EXPECT_EQ(shown("HighLight"), ".....");
  EXPECT_FALSE(badge.ActiveSelf());
}

}  // namespace
}  // namespace game
