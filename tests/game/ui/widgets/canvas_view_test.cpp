// Views out of templates, and the lists in which they find their parts.
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

// Title can also be found as "caption" through the ChildContainer. Both TemplateContainer lines
// feed one container: Badge is its default template, and Title is the one it copies under the name
// "Line".
constexpr const char* PLATE = R"(
template Plate 400 200
  node Title 100 20
    text "A"
  node Badge 40 40 hidden
  component ChildContainer Title caption
  component TemplateContainer Badge
  component TemplateContainer Title Line
)";

// Adds nothing to the base; it gives GetView a type to ask for.
struct PlateView : CanvasView {};

TEST_F(CanvasWidgetTest, AViewIsACopyOnItsParentsLayer) {
  Load("canvas/plates", PLATE);
  SceneObject& parent = AddRect(canvas.Object(), "Parent").Object();
  // Set before the view is made, because the copy and its children take over the parent's layer.
  parent.layer = 9;
  const auto load = CanvasView::Create("plates", "Plate", parent);
  // No frame has run yet, so there is no view to get.
  EXPECT_EQ(load->GetView<PlateView>(), nullptr);
  ASSERT_TRUE(Finishes(load));
  PlateView* plate = load->GetView<PlateView>();
  ASSERT_NE(plate, nullptr);
  EXPECT_EQ(plate->Object().Parent(), &parent);
  EXPECT_EQ(plate->Object().Find("Badge")->layer, 9);
  EXPECT_EQ(plate->GetChildByName<CanvasText>("Title").text, "A");
  EXPECT_EQ(plate->GetChildComponentByName<CanvasText>("caption"), &plate->GetChildByName<CanvasText>("Title"));
  // A wrong type under a known name gives null, while GetChildByName throws for a name that does
  // not exist.
  EXPECT_EQ(plate->GetChildComponentByName<CanvasImage>("caption"), nullptr);
  EXPECT_THROW(plate->GetChildByName<CanvasText>("Subtitle"), std::out_of_range);
}

TEST_F(CanvasWidgetTest, AFailedViewSaysWhyAndAnAbandonedOneIsSilent) {
  Load("canvas/plates", PLATE);
  // The bundle is there but the template is not; in the next line the bundle itself is unknown.
  const auto missing = CanvasView::Create("plates", "Nothing", canvas.Object());
  const auto unknown = CanvasView::Create("nowhere", "Plate", canvas.Object());
  SceneObject& parent = SceneObject::Create("Parent");
  const auto abandoned = CanvasView::Create("plates", "Plate", parent);
  // The parent goes before the load has had a frame. The load must still end, without a view but
  // also without an error.
  parent.DestroyNow();
  for (const auto& load : {missing, unknown, abandoned}) {
    ASSERT_TRUE(Finishes(load));
    EXPECT_EQ(load->GetView<PlateView>(), nullptr);
  }
  EXPECT_TRUE(missing->error().starts_with("CanvasAssetRequest Error: ")) << missing->error();
  EXPECT_TRUE(unknown->error().starts_with("CanvasAssetRequest Error: ")) << unknown->error();
  EXPECT_EQ(abandoned->error(), "");
}

TEST_F(CanvasWidgetTest, TemplatesAreCopiedOnceForEachName) {
  CanvasTemplates::Register("plates", PLATE);
  auto& container = *CanvasTemplates::Get("Plate").Clone(&canvas.Object()).GetComponent<TemplateContainer>();
  Frames(1);  // makes the default one
  EXPECT_EQ(container.InstanceCount(), 1);
  // The default copy exists already, so asking for it returns that one instead of making another.
  EXPECT_EQ(container.Instantiate(), container.GetInstance(0));
  // Badge is hidden in the template, but its copy is shown.
  EXPECT_TRUE(container.GetInstance(0)->ActiveInHierarchy());
  SceneObject* line = container.InstantiateWithName("Line", "first");
  EXPECT_EQ(line->name, "first");
  // Template and name together find the earlier copy again.
  EXPECT_EQ(container.InstantiateWithName("Line", "first"), line);
  EXPECT_NE(container.InstantiateWithName("Line", ""), line);
  // A template the container does not know gives null and leaves the count alone.
  EXPECT_EQ(container.InstantiateWithName("Column", "first"), nullptr);
  // The default one, the first line and the line made under another name.
  EXPECT_EQ(container.InstanceCount(), 3);
  // A destroyed copy must not be handed out again; its name is free for a new one.
  line->DestroyNow();
  EXPECT_NE(container.InstantiateWithName("Line", "first"), nullptr);
}

TEST_F(CanvasWidgetTest, ContentLeavesRoomThatGrowsWithItsWidth) {
  CanvasRect& rect = AddRect(canvas.Object(), "Content");
  rect.Fill(-512, 0, -512, 0);  // 2048 wide
  auto& content = rect.Object().AddComponent<UIContent>();
  content.SetPreferredHeaderHeight(100);
  content.SetPreferredFooterHeight(50);
  const Rectangle area = rect.ScreenArea(*canvas.camera);
  // The heights scale with the width: 2048 is twice the canvas's 1024, so a header of 100 becomes
  // 200 and a footer of 50 becomes 100.
  EXPECT_NEAR(area.y, 200, 0.1f);
  EXPECT_NEAR(area.Bottom(), 1536 - 100, 0.1f);
  EXPECT_NEAR(area.width, 2048, 0.1f);
}

TEST_F(CanvasWidgetTest, TemplatesSayWhichComponentsTheyHave) {
  CanvasTemplates::Register("parts", R"(
template Parts 1024 1536
  sprite cup
  node Icon 10 10
    image
  component SpriteContainer Icon
  node Body fill 0 0 0 0
    component UIContent 100 50
  node Film 300 200
    node Picture fill 0 0 0 0
    node Waiting 50 50
    node Pause 50 50
    component MovieDisplay Picture Waiting Pause
  node Known 100 50
    text "A"
    component DynamicFont "FOT-Rodin Pro"
  node Unknown 100 50
    text "A" font mincho
    component DynamicFont Papyrus)");
  SceneObject& parts = CanvasTemplates::Get("Parts").Clone(&canvas.Object());
  auto& sprites = *parts.GetComponent<SpriteContainer>();
  // Returns the sprite and also puts it on Icon, the image named in the template.
  const auto cup = sprites.SetSprite("cup");
  ASSERT_NE(cup, nullptr);
  // An unknown name gives null and leaves the cup on the icon, as the next check shows.
  EXPECT_EQ(sprites.SetSprite("bowl"), nullptr);
  EXPECT_EQ(parts.Find("Icon")->GetComponent<CanvasImage>()->sprite, cup);
  // The canvas has its usual width, so header and footer take 100 + 50 unscaled.
  EXPECT_EQ(RectOf(*parts.Find("Body")).Size().y, 1536 - 150);
  // The names after MovieDisplay are taken in order: picture, indicator, pause icon.
  EXPECT_EQ(&parts.Find("Film")->GetComponent<MovieDisplay>()->display->Object(), parts.Find("Film/Picture"));
  EXPECT_FALSE(parts.Find("Film/Pause")->ActiveSelf());
  EXPECT_NE(parts.Find("Known")->GetComponent<CanvasText>()->font, "");
  // A font name that is not known clears even the font the text line had set.
  EXPECT_EQ(parts.Find("Unknown")->GetComponent<CanvasText>()->font, "");
}

}  // namespace
}  // namespace game
