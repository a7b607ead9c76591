/*
 * Checks canvas and scene parts that take their state from something else: an animator's values, a
 * text's width, a list of sprites, a camera or the player's finger. The tests build small trees
 * from templates or by hand, let frames of 1/16 s run and compare positions, sizes or drawn pixels
 * with values worked out beforehand. The page tests add a fixture that plays whole drags and
 * records the offset of the content before and after the finger lifts.
 */
#include "game/ui/widgets/canvas/driven_parts.h"

#include "engine/canvas/ui_container.h"
#include "engine/draw/texture.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/icons/skill_icon_view.h"
#include "game/ui/widgets/lists/canvas_page_view.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

struct DrivenPartsTest : CanvasWidgetTest {
  // The copy is switched on here, since its animator and components have to run for the tests to
  // see anything.
  SceneObject& Show(std::string_view name) {
    SceneObject& copy = CanvasTemplates::Get(name).Clone(&canvas.Object());
    copy.SetActive(true);
    return copy;
  }
  // Draws anew on each call, so a changed property shows without running a frame. The y coordinate
  // counts upwards from the bottom.
  Color PixelAt(int x, int y) {
    screen->Draw();
    return screen->Capture()->GetPixel(x, y);
  }
};

// Fill drives both parts for 1 s, Dash only Bar for 0.25 s. The overrides come in threes: state,
// animator, clip. Just the first is complete; Missing is no state of Gauge and Nobody is no
// animator here, so those two must be passed over without harm to the first.
constexpr std::string_view GAUGE_TEMPLATES = R"(
animator Gauge
  state Fill 1
    entry
    value alpha of Needle
    value alpha of Bar
    next Rest
  state Rest 1
animator Hurried
  state Dash 0.25
    value alpha of Bar

pattern GaugeParts
  animated Gauge
  node Needle 10 10
    component RotateAnimation 0 90
  node Bar 10 10
    component TranslateAnimation -40 40

template Gauge 100 100
  use GaugeParts
template HurriedGauge 100 100
  use GaugeParts
  component AnimationClipOverrides Fill Hurried Dash Missing Hurried Dash Rest Nobody Dash
)";

TEST_F(DrivenPartsTest, AnAnimatorTurnsAndMovesItsNodes) {
  CanvasTemplates::Register("gauges", GAUGE_TEMPLATES);
  SceneObject& gauge = Show("Gauge");
  SceneObject& needle = NodeAt(gauge, "Needle");
  // Eight frames are 0.5 s, half of Fill. The needle stands at 45 of 90 degrees, so the y of its x
  // axis is sin 45°, the root of 0.5, and the bar is midway between -40 and 40.
  Frames(8);
  EXPECT_NEAR((needle.transform.LocalRotation() * Vector3{1, 0, 0}).y, std::sqrt(0.5f), 0.01f);
  EXPECT_NEAR(RectOf(NodeAt(gauge, "Bar")).AnchoredPosition().y, 0, 0.01f);

  // At rest they leave their nodes to others, until they are refreshed.
  Frames(12);
  CanvasRect& bar = RectOf(NodeAt(gauge, "Bar"));
  bar.SetAnchoredPosition({0, 7, 0});
  Frames(1);
  EXPECT_EQ(bar.AnchoredPosition().y, 7);
  // The refresh puts the bar back to its start at once and makes it follow the animator again. The
  // next frame applies the alpha of 1 that Fill left behind, so the bar lands on 40.
  NodeAt<TranslateAnimation>(gauge, "Bar").Reflesh();
  EXPECT_EQ(bar.AnchoredPosition().y, -40);
  Frames(1);
  EXPECT_EQ(bar.AnchoredPosition().y, 40);
}

TEST_F(DrivenPartsTest, AnOverriddenClipKeepsItsStateAndLeavesOtherAnimatorsAlone) {
  CanvasTemplates::Register("gauges", GAUGE_TEMPLATES);
  SceneObject &hurried = Show("HurriedGauge"), &usual = Show("Gauge");
  // Six frames are 0.375 s: past the 0.25 s of Dash but well within the 1 s of Fill. The
  // overridden state keeps its name and its next state, so it has moved on to Rest. The needle
  // stays at 0 because Dash doesn't drive it.
  Frames(6);
  EXPECT_EQ(hurried.GetComponent<Animator>()->GetState().name, "Rest");
  EXPECT_EQ(NodeAt<TranslateAnimation>(hurried, "Bar").alpha, 1);
  EXPECT_EQ(NodeAt<RotateAnimation>(hurried, "Needle").alpha, 0);
  EXPECT_EQ(usual.GetComponent<Animator>()->GetState().name, "Fill");
}

TEST_F(DrivenPartsTest, ContentGrowsUpToItsWidthAndShrinksAgain) {
  CanvasRect& rect = AddRect(canvas.Object(), "Name", {10, 40});
  auto& name = rect.Object().AddComponent<CanvasText>();
  rect.Object().AddComponent<UIContentMaxSize>().MaxWidth = 200;
  // A new text needs frames and then a canvas update before the rect has its new size; reading it
  // sooner would give the width of the text before.
  const auto widthWith = [&](const char* text) {
    name.text = text;
    Frames(2);
    canvas.UpdateNow();
    return rect.Size().x;
  };
  const float narrow = widthWith("炎");
  EXPECT_GT(narrow, 10);
  EXPECT_LT(narrow, 60);
  // A line breaks between whole characters, so the long text may fall short of 200 by up to about
  // one character, and narrow is the width of one.
  EXPECT_NEAR(widthWith("燃えさかる紅蓮の炎と凍てつく白銀の嵐"), 200, narrow);
  EXPECT_LE(rect.Size().x, 200);
  EXPECT_EQ(widthWith("炎"), narrow);
}

TEST_F(DrivenPartsTest, ASkillIconShowsAsManyLayersAsItHas) {
  SceneObject& icon = SceneObject::Create("Icon");
  auto& layers = icon.AddComponent<UIContainer>().objects;
  for (int i = 0; i < 3; ++i) layers.emplace_back(&AddRect(icon, "Layer").Object());
  auto& creator = icon.AddComponent<SkillIconCreator>();
  // The counts go past the three layers, then down, then up again. Of 4 sprites the last is
  // ignored; with 1 the other layers are switched off and lose their sprite; with 2 the second
  // comes back.
  for (const std::size_t count : {4u, 1u, 2u}) {
    SkillIconInfo info;
    info.spriteInfos.resize(count);
    for (auto& layer : info.spriteInfos) layer.sprite = std::make_shared<SpriteImage>();
    creator.UpdateSkillIcon(info);
    for (std::size_t i = 0; i < layers.size(); ++i) {
      EXPECT_EQ(layers[i]->ActiveSelf(), i < count);
      EXPECT_EQ(layers[i]->GetComponent<SpriteRenderer>()->sprite, i < count ? info.spriteInfos[i].sprite : nullptr);
    }
  }
}

TEST_F(DrivenPartsTest, AQuadShowsItsPartOfThePictureFromCornerToCornerAndGlows) {
  SceneObject::Create("Camera").AddComponent<Camera>().GetTransform().SetPosition({0, 0, -0.5f});
  const auto sprite = std::make_shared<SpriteImage>();
  sprite->texture = std::make_shared<Texture>(16, 16);
  sprite->texture->Fill(0, 8, 16, 8, {0.5f, 0.5f, 0.5f, 1});  // the upper half
  // Counted from the top, this is columns 4 to 12 and rows 2 to 6 of 16, which lies wholly in the
  // grey half. Read from the bottom it would miss the grey.
  sprite->uv = {0.25f, 0.125f, 0.5f, 0.25f};
  auto& quad = SceneObject::Create("Quad").AddComponent<QuadMeshSprite>();
  quad.sprite = sprite;
  quad.TopLeftColor = {1, 0, 0, 1}, quad.BottomRightColor = {0, 0, 1, 1};
  const Color upperLeft = PixelAt(50, 1486), lowerRight = PixelAt(974, 50);
  EXPECT_GT(upperLeft.r, upperLeft.b + 0.1f);
  EXPECT_GT(lowerRight.b, lowerRight.r + 0.1f);
  // The middle lies halfway between the red and the blue corner, so its red is 0.5, and times the
  // grey of 0.5 that makes 0.25. A glow of 0.5 adds half of it again: 0.375.
  EXPECT_NEAR(PixelAt(512, 768).r, 0.25f, 0.02f);
  quad.glow = 0.5f;
  EXPECT_NEAR(PixelAt(512, 768).r, 0.375f, 0.02f);
  quad.glow = 0;
  EXPECT_NEAR(PixelAt(512, 768).r, 0.25f, 0.02f);
}

// The sign turns to the camera but stays upright: without the height the distance is 50, and 30 /
// 50 is 0.6. The twin copies the full direction, so its z is -40 / 50.25, or -0.796.
TEST_F(DrivenPartsTest, BillboardsAndDuplicatesFollowACameraWhileItIsThere) {
  SceneObject &main = SceneObject::Create("Main"), &twin = SceneObject::Create("Twin"),
              &sign = SceneObject::Create("Sign");
  main.tag = "MainCamera";
  auto& camera = main.AddComponent<Camera>();
  twin.AddComponent<DuplicateCamera>().Target = &camera;
  sign.AddComponent<Billboard>();
  camera.fieldOfView = 15;
  main.transform.SetPosition({30, 5, 40});
  main.transform.LookAt({0, 0, 0});
  Frames(2);
  // Both followers hold their last state when the camera is gone. The frames after this would show
  // it if they still reached for the camera or fell back to a default.
  main.Destroy();
  Frames(2);
  EXPECT_NEAR(sign.transform.Forward().x, 0.6f, 0.001f);
  EXPECT_NEAR(sign.transform.Forward().y, 0, 0.001f);
  EXPECT_EQ(twin.transform.Position(), (Vector3{30, 5, 40}));
  EXPECT_NEAR(twin.transform.Forward().z, -0.796f, 0.001f);
  EXPECT_EQ(twin.GetComponent<Camera>()->fieldOfView, 15);
}

// Builds the page view from the game's own templates and looks. Each picture they name becomes an
// empty sprite, so no image files are needed.
struct CanvasPagesTest : DrivenPartsTest {
  CanvasPagesTest() {
    CanvasTemplates::Register(
        "pages",
        ReadFile(SourcePath("content/templates/ui/pages/templates.txt")) + ReadFile(SourcePath("content/looks.txt")),
        [](const std::string&) { return std::make_shared<SpriteImage>(); });
    pages = &Show("Pages").AddComponent<PageView>();
  }
  // From the middle of the screen by so many pixels, y downwards.
  void Drag(Vector2 way) {
    const Vector2 middle{512, 768};
    canvas.UpdateNow();
    Feed(WindowEvent::Kind::TOUCH_BEGAN, middle);
    // The finger moves in three steps, as a real one would, and doesn't jump to the end.
    for (const float share : {0.15f, 0.6f, 1.0f}) Feed(WindowEvent::Kind::TOUCH_MOVED, middle + way * share);
    // Held is read while the finger is still down, released right after it lifts and before a
    // frame runs. Six frames later the content must be back at zero, whether or not the page was
    // turned.
    held = Offset();
    Feed(WindowEvent::Kind::TOUCH_ENDED, middle + way);
    released = Offset();
    Frames(6);
    EXPECT_EQ(Offset(), Vector3());
  }
  Vector3 Offset() const { return RectOf(ListedNode(pages->Object(), "Content")).AnchoredPosition(); }

  PageView* pages;
  Vector3 held, released;
  int turns = 0;
};

TEST_F(CanvasPagesTest, SwipesAndArrowsGoRound) {
  // Starts on page 3 of 4 across, counted from 0, and row 1 of 1. A drag of 100 is too short. Then
  // the pages go 3 to 0, 0 to 3 and, by the arrow, 3 to 2, which makes three turns. The upward
  // drag counts for nothing with a single row.
  pages->Initialize(3, 1, 4, 1, PageControl::Style::DARK, [this] { ++turns; });
  Drag({-100, 10});
  EXPECT_LT(held.x, -50);
  EXPECT_EQ(turns, 0);
  Drag({-300, 20});
  EXPECT_EQ(pages->CurrentHorizontalPage, 0);
  EXPECT_GT(released.x, 1000);  // the next page comes in from the right
  Drag({300, 20});
  EXPECT_EQ(pages->CurrentHorizontalPage, 3);
  Drag({20, -400});
  Tap(ListedNode(pages->Object(), "LeftButton"));
  Frames(6);
  EXPECT_EQ(ListedNode<PageControl>(pages->Object(), "PageControl").SelectedIndex(), 2);
  EXPECT_EQ(turns, 3);
}

TEST_F(CanvasPagesTest, PagesAboveEachOtherStopAtTheirEnds) {
  // Rows count from 1, unlike the pages across. With a single page across there is no arrow and a
  // sideways drag doesn't move the content.
  pages->Initialize(0, 1, 1, 2, PageControl::Style::BROWN, nullptr, [this] { ++turns; });
  EXPECT_FALSE(ListedNode(pages->Object(), "LeftButton").ActiveSelf());
  // Only the second and fourth drags turn a page. At an end the content still follows the finger
  // but springs back, so turns is 2. The products are negative because the canvas counts y upwards
  // and the screen downwards.
  for (const auto& [down, page] : {std::pair(400.0f, 1), {-400, 2}, {-400, 2}, {400, 1}}) {
    Drag({20, down});
    EXPECT_LT(held.y * down, 0);  // it follows the finger
    EXPECT_EQ(pages->CurrentVerticalPage, page);
  }
  Drag({-300, 20});
  EXPECT_EQ(held, Vector3());
  EXPECT_EQ(turns, 2);
}

}  // namespace
}  // namespace game
