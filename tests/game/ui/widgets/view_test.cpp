/*
 * Checks what views share: taking over a clip as artwork, locking, scaling, tweens and the end of
 * owned items, then backgrounds and the plain Display. Artwork is cut out of the Panel clip by
 * name and becomes a child of the view, which takes over its position. Tweens and touches need the
 * view on the stage and frames that pass, while scaling and destroying are checked directly. Show
 * and Hide give back steps that do nothing until they are advanced.
 */
#include "game/ui/widgets/views/view.h"

#include "game/ui/widgets/texts/text_colors.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct ViewTest : VectorScreenTest {
  ViewTest() {
    Load(LinkageSWF::DECK, R"(
symbol Panel
  clip plate_mc 120 40
    plate 0 0 300 100 #87756f
    clip deep_btn 10 10
)");
    panel = LinkageSWF::CreateMovieClip(LinkageSWF::DECK, "Panel");
  }
  std::shared_ptr<MovieClip> panel;
};

// The using lines make AddDestroyableItem and the base constructors open to the tests.
struct Owner : AppDisplayObjectContainer {
  using AppDisplayObjectContainer::AddDestroyableItem;
  using AppDisplayObjectContainer::AppDisplayObjectContainer;
};

TEST_F(ViewTest, TakesThePlaceOfItsArtwork) {
  auto view = std::make_shared<Owner>(AppDisplayObjectContainer::AsMovieClip(panel, "plate_mc"));
  EXPECT_EQ(Vector2(view->x, view->y), Vector2(120, 40));
  // The view has taken the offset of 120, 40, so the clip goes to zero; with both offsets the
  // artwork would be shifted twice.
  EXPECT_EQ(Vector2(view->Asset()->x, view->Asset()->y), Vector2(0, 0));
  EXPECT_EQ(view->GetWidth(), 300);
  EXPECT_EQ(panel->FindMovieClip("plate_mc"), nullptr);  // it has moved over
  EXPECT_EQ(Owner().GetWidth(), 0);
}

TEST_F(ViewTest, LockedArtworkTakesNoTouches) {
  auto view = stage->AddChild(std::make_shared<Owner>(AppDisplayObjectContainer::AsMovieClip(panel, "plate_mc")));
  // The plate covers 120 to 420 across and 40 to 140 down, so this point lies on it.
  EXPECT_NE(stage->GetObjectUnderPoint(130, 130), nullptr);
  view->Lock(true);
  EXPECT_EQ(stage->GetObjectUnderPoint(130, 130), nullptr);
  view->Lock(false);
  EXPECT_NE(stage->GetObjectUnderPoint(130, 130), nullptr);
}

TEST_F(ViewTest, ScaleStaysBelowAWidth) {
  auto plate = panel->FindMovieClip("plate_mc");
  // At scale 1 the plate is 300 wide, so the limit of 200 brings it to 2/3. At 0.5 it is 150 wide,
  // and the limit changes nothing.
  AppDisplayObjectContainer::Scale(*plate, 1, 200);
  EXPECT_FLOAT_EQ(plate->width(), 200);
  EXPECT_FLOAT_EQ(plate->scaleY, plate->scaleX);
  AppDisplayObjectContainer::Scale(*plate, 0.5f, 200);
  EXPECT_FLOAT_EQ(plate->scaleX, 0.5f);
}

TEST_F(ViewTest, Animations) {
  auto view = stage->AddChild(std::make_shared<Owner>());
  bool isThere = false;
  // With no duration the position is set at once, but the end is reported in the next frame, which
  // leaves time to attach OnComplete.
  view->MoveTo(10, 20, 0)->OnComplete([&] { isThere = true; });
  EXPECT_EQ(Vector2(view->x, view->y), Vector2(10, 20));
  // A colour change without duration is applied directly and gives back no tween, so callers must
  // expect null.
  EXPECT_EQ(view->ColorTo(*view, {1, 0, 0, 1}, 0), nullptr);
  EXPECT_EQ(view->colorTransform.g, 0);
  view->visible = false;
  // The fade of 0.3 seconds starts after a delay of 1: alpha is still 0 after about 0.8 seconds
  // and 1 after about 1.6.
  view->FadeIn(nullptr, 0.3f, 1);
  EXPECT_TRUE(view->visible && view->alpha == 0);
  Frames(1);
  EXPECT_TRUE(isThere);
  Frames(8, 0.1f);
  EXPECT_EQ(view->alpha, 0);
  Frames(8, 0.1f);
  EXPECT_EQ(view->alpha, 1);
  view->FadeOut();
  Frames(5, 0.1f);
  // Fading out leaves visible set.
  EXPECT_TRUE(view->visible && view->alpha == 0);
}

TEST_F(ViewTest, OwnedItemsEndWithTheirViewOnce) {
  struct Item : IDestroyable {
    int destroyed = 0;
    void Destroy() override { ++destroyed; }
  };
  auto view = std::make_shared<Owner>();
  auto item = std::make_shared<Item>();
  view->AddDestroyableItem(item);
  // The item is added twice and the view destroyed twice, yet the item must end once.
  view->AddDestroyableItem(item);
  view->Destroy();
  view->Destroy();
  EXPECT_EQ(item->destroyed, 1);
}

TEST_F(ViewTest, BackgroundsKeepTheirLookWhenTheStyleChanges) {
  auto ground = stage->AddChild(std::make_shared<BackgroundView>(BackgroundStyle::GOD, 0.5f, false));
  auto base = [&] { return ground->GetChildAt(0); };
  EXPECT_FLOAT_EQ(base()->colorTransform.g, 163 / 255.0f);
  EXPECT_FLOAT_EQ(base()->width(), LayoutUtils::STAGE_W);
  const auto before = base();
  // An unknown style changes nothing, and neither does the current one, so the same base object
  // stays.
  ground->ChangeStyle(BackgroundStyle::UNKNOWN);
  ground->ChangeStyle(BackgroundStyle::GOD);
  EXPECT_EQ(base(), before);
  ground->ChangeStyle(BackgroundStyle::BLACK);
  EXPECT_EQ(ground->numChildren(), 1);
  // The new base takes over the alpha given to the constructor.
  EXPECT_EQ(base()->alpha, 0.5f);
  EXPECT_EQ(stage->GetObjectUnderPoint(100, 100), nullptr);
  stage->AddChild(std::make_shared<BackgroundView>(0.4f));
  EXPECT_NE(stage->GetObjectUnderPoint(100, 100), nullptr);
}

TEST_F(ViewTest, PlainDisplayShowsInTwoSteps) {
  auto display = std::make_shared<Display>(std::make_shared<MovieClip>());
  // The first MoveNext hides the display; the second finds nothing left to do.
  const Steps hide = display->Hide();
  EXPECT_TRUE(display->visible);
  EXPECT_TRUE(hide->MoveNext());
  EXPECT_FALSE(display->visible);
  EXPECT_FALSE(hide->MoveNext());
  EXPECT_TRUE(display->Show()->MoveNext());
  EXPECT_TRUE(display->visible && display->alpha == 1);
  display->Destroy();  // without a parent nothing happens
}

}  // namespace
}  // namespace game
