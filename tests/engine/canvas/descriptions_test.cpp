// Things of the world, nested templates, patterns and pictures, as their descriptions make them.
#include <gtest/gtest.h>

#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/ui_container.h"
#include "engine/draw/drawing.h"
#include "engine/draw/hits.h"
#include "engine/run/frame_loop.h"

namespace engine {
namespace {

// Descriptions are registered as text and then checked through the objects, renderers, colliders
// and pixels they lead to. The tests of the fixture usually go through Make, which registers a
// description and clones one template from it; those about refusals call Register themselves and
// expect it to throw. Pictures are drawn straight into textures and need no scene.
struct Descriptions : testing::Test {
  FrameLoop loop;

  static SceneObject& Make(std::string_view description, std::string_view name) {
    CanvasTemplates::Register("test", description);
    return CanvasTemplates::Get(name).Clone();
  }
};

// Slot, the look and the pattern are used before they are described, so their order in the text
// must not matter.
TEST_F(Descriptions, NestedTemplatesAndPatternsBringTheirOwnParts) {
  SceneObject& panel = Make(R"(
template Panel 400 200
  node Left 80 80 is Slot scale 2
  node Right 80 80 is Slot
    use Named "two words" AB @small
template Slot 80 80
  node Icon 40 40
  object Icon
look small 20 10
pattern Named A AB SIZE
  string "$A/$AB"
  node Inner $SIZE
)",
                            "Panel");
  auto& right = *panel.Find("Right")->GetComponent<UIContainer>();
  EXPECT_EQ(right.GetObject(0), panel.Find("Right/Icon"));
  // The parameter AB has to win over the shorter A. Otherwise \"$AB\" would become \"two wordsB\".
  EXPECT_EQ(right.strings, std::vector<std::string>{"two words/AB"});
  // The look stands for the two numbers 20 and 10, and the pattern hands them on as width and
  // height.
  EXPECT_EQ(RectOf(*panel.Find("Right/Inner")).Size().y, 10);
  EXPECT_EQ(panel.Find("Left/Icon")->transform.Scale().x, 2);
}

// Covers circles, unknown names, a name given twice, misspelt words and numbers that are not
// finite. Each is refused on registering, and A is not left behind.
TEST_F(Descriptions, WhatHoldsItselfOrIsMisspeltIsRefused) {
  for (const char* broken : {"thing A\n  part B is A", "thing A\n  use P\npattern P\n  use P", "thing A\n  use Missing",
                             "thing A\n  @missing", "thing A\n  quad 1 1 order nowhere", "thing A\nthing A",
                             "thing A\n  particles brust 3", "thing A\n  quad nan 1", "thing A\n  quad 1 inf"}) {
    EXPECT_THROW(CanvasTemplates::Register("test", broken), DescriptionError) << broken;
    EXPECT_EQ(CanvasTemplates::Find("A"), nullptr);
  }
}

// Both texts are short but multiply at each of 15 levels. In the first, every template holds nine
// of the one before, so A15 would need 9 to the 15th copies of A0, about 2 * 10^14. Registering
// must refuse this instead of building it.
TEST_F(Descriptions, AFewLinesStandForNoBillions) {
  std::string nested = "template A0 1 1\n", outside = "template A 1 1\n", inside;
  for (int i = 1; i < 16; ++i) {
    nested += "template A" + std::to_string(i) + " 1 1\n";
    for (int time = 0; time < 9; ++time) nested += "  node N 1 1 is A" + std::to_string(i - 1) + "\n";
    const std::string indent(2 * i, ' '), name = "N" + std::to_string(i);
    std::string copies;
    for (int time = 0; time < 9; ++time) copies += indent + "node N 1 1 like " + name + "\n";
    outside += indent + "node " + name + " 1 1\n";
    // Copies are put in front, so the deepest level comes first and the indentation closes level
    // by level after the nodes in outside.
    inside = copies + inside;
  }
  for (const std::string& description : {nested, outside + inside})
    EXPECT_THROW(CanvasTemplates::Register("test", description), DescriptionError);
}

TEST_F(Descriptions, AGroupIsDrawnAsOneWhateverTheOrdersInside) {
  Make(R"(
thing Scene
  part Top
    quad 1 1 order icon
  part Group
    sorted disc
    part Late
      quad 1 1 order 5000
    part Early
      quad 1 1 order -5000
  part Bottom
    quad 1 1 order disc-1
)",
       "Scene");
  std::string names;
  for (Renderer* seen : RenderersSeenBy(SceneObject::Create("Camera").AddComponent<Camera>()))
    names += seen->Object().name + " ";
  // The orders 5000 and -5000 count within the group alone. Seen from outside, the whole group
  // stands at disc, between disc-1 and icon.
  EXPECT_EQ(names, "Bottom Early Late Top ");
}

TEST_F(Descriptions, ParticlesAndMotionsKeepTheirTimes) {
  SceneObject& effect = Make(R"(
thing Effect
  particles burst 5 after 0.5 life 0.2
  part Lift at 0 1 0
    collider 1 1 1
    animates y 0 2 0.4
)",
                             "Effect");
  auto& particles = *effect.GetComponent<ParticleSystem>();
  particles.Simulate(0.4f);
  EXPECT_TRUE(particles.particles.empty());
  // The burst comes at 0.5 and lives for 0.2, so at 0.6 all five particles are there.
  particles.Simulate(0.6f);
  EXPECT_EQ(particles.particles.size(), 5u);
  for (int frame = 0; frame < 10; ++frame) loop.Frame(0.1f);
  // After 1 second the movement of 0.4 is over and has lifted the collider from 1 to 1 + 2 = 3,
  // where the ray passes.
  EXPECT_EQ(CastRay({{0, 3, -5}, {0, 0, 1}}).size(), 1u);
}

TEST(Pictures, ShapesCoverEraseAndStayInside) {
  const auto pictures = DrawPictures("test", R"(
picture Ring 40 40
  ring 20 20 18 8 #ff0000
  plate 0 0 40 20 #0000ff inside
  plate 0 18 10 4 erase
)");
  const Texture& ring = *pictures.at(0).texture;
  // Descriptions count y in the opposite direction to pixel rows: row 34 lies in the plate from 0
  // to 20, row 5 does not.
  EXPECT_EQ(ring.GetPixel(20, 5), (Color{1, 0, 0, 1}));
  EXPECT_EQ(ring.GetPixel(20, 34), (Color{0, 0, 1, 1}));
  // These are the hole, a corner where the plate is kept inside the ring, and the erased strip.
  for (auto [x, y] : {std::pair{20, 20}, {0, 39}, {5, 20}}) EXPECT_EQ(ring.GetPixel(x, y).a, 0) << x << "," << y;
  EXPECT_GT(StandardPicture("flame")->texture->GetPixel(32, 14).a, 0.5f);
  const auto stamped = DrawPictures("test", "picture Seal 80 80\n  stamp Ring 40 40 40 #00ff00", pictures);
  EXPECT_EQ(stamped.at(0).texture->GetPixel(40, 25), (Color{0, 1, 0, 1}));
  EXPECT_EQ(stamped.at(0).texture->GetPixel(40, 40).a, 0);
}

}  // namespace
}  // namespace engine
