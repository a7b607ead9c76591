/*
 * Checks the stage's layers, the playing of clips, the loading of pictures, and measuring and
 * converting coordinates. SwfUtils keeps its layers, interaction state and material manager in
 * static state, which the fixture sets up anew through Initialize for each test. Clips are stepped
 * by hand, while the picture test needs the frame loop for its task to go on.
 */
#include "game/base/view/swf_utils.h"

#include <gtest/gtest.h>

#include "engine/display/symbols.h"
#include "engine/draw/window.h"
#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/camera_points.h"

namespace game {
namespace {

struct SwfUtilsTest : testing::Test {
  // Loop and screen are members with initialisers, so both exist before this body creates the
  // camera and initialises the stage.
  SwfUtilsTest() {
    SceneObject& object = SceneObject::Create("2D Camera");
    camera = &object.AddComponent<Camera>();
    object.AddComponent<StageCamera>();
    SwfUtils::Initialize();
  }

  // The frames that the clip shows, one digit for each.
  static std::string Frames(const Steps& steps, const std::shared_ptr<MovieClip>& clip, int count) {
    std::string frames;
    for (int i = 0; i < count; ++i) {
      bool goesOn = steps->MoveNext();
      // The frame is noted after the step, even after the last one. The count ends clips that loop
      // for ever.
      frames += std::to_string(clip->currentFrame()) + " ";
      if (!goesOn) break;
    }
    return frames;
  }
  static std::shared_ptr<MovieClip> Clip(int frames) {
    Symbols::RegisterBundle("swf/test", "test.swf", "symbol clip5 frames 5\nsymbol clip10 frames 10\n");
    return Symbols::CreateMovieClip("test.swf", "clip" + std::to_string(frames));
  }

  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(512, 768);
  // Not owned: the component belongs to its scene object.
  Camera* camera;
};

TEST_F(SwfUtilsTest, ThingsStandOnTheirLayers) {
  auto plate = SwfUtils::AddToDisplayList(std::make_shared<Sprite>(), true);
  EXPECT_EQ(plate->parent(), SwfUtils::GetLayer(Layer::CONTENT).get());
  // Asking for scaling halves the object on this screen, which is 512 pixels wide.
  EXPECT_EQ(plate->scaleX, 0.5f);
  auto above = SwfUtils::AddToDisplayList(std::make_shared<Sprite>(), false, Layer::STAGE);
  EXPECT_EQ(above->parent(), SwfUtils::StageRef().get());
  SwfUtils::RemoveFromDisplayList(above);
  // Removing something twice, or removing null, has no effect.
  SwfUtils::RemoveFromDisplayList(above);
  SwfUtils::RemoveFromDisplayList(nullptr);
  SwfUtils::ClearAllLayers();
  // Clearing only detaches: the plate lives on through the pointer held here.
  EXPECT_EQ(plate->parent(), nullptr);

  SwfUtils::StopInteraction();
  EXPECT_FALSE(SwfUtils::CanInteraction());
  SwfUtils::ClearAll();
  EXPECT_TRUE(SwfUtils::CanInteraction());
  // ClearAll also drops the layers themselves, so Initialize is needed before anything can be
  // added again.
  EXPECT_EQ(SwfUtils::GetLayer(Layer::CONTENT), nullptr);
}

TEST_F(SwfUtilsTest, ClipsPlayAtSixtyFramesPerSecond) {
  std::shared_ptr<MovieClip> ten = Clip(10), five = Clip(5);
  // Each step moves the clip two frames. The first step leaves it where it was, the second shows
  // the beginning, and the move from 9 stops at 10 instead of 11.
  EXPECT_EQ(Frames(SwfUtils::PlayOneShoot(ten), ten, 20), "1 1 3 5 7 9 10 ");
  // The leading 10 is left over from the previous run, as the jump to frame 4 comes only with the
  // second step.
  EXPECT_EQ(Frames(SwfUtils::PlayOneShoot(ten, 4, 6), ten, 20), "10 4 6 6 ");
  // A loop has no such waiting step, and past its end it restarts at frame 1 without carrying the
  // surplus over.
  EXPECT_EQ(Frames(SwfUtils::PlayLoop(five), five, 7), "1 3 5 1 3 5 1 ");
  // Frames count from 1, the beginning must lie before the end, and the end may not exceed the
  // clip's length.
  for (auto [begin, end] : {std::pair{5, 5}, {0, 3}, {1, 11}}) {
    EXPECT_THROW(SwfUtils::PlayOneShoot(ten, begin, end)->MoveNext(), std::invalid_argument);
  }
}

TEST_F(SwfUtilsTest, LoadsPicturesThroughTheMaterialManager) {
  struct Manager : IMaterialManager {
    // The task stays open until the test sets a result, which allows a look at the state while
    // loading.
    Task<std::shared_ptr<Material>> LoadMaterialFromWebAsync(std::string) override { return loading.GetTask(); }
    void UnloadAllMaterials() override {}
    CompletionSource<std::shared_ptr<Material>> loading;
  };
  auto manager = std::make_shared<Manager>();
  SwfUtils::SetMaterialManager(manager);
  auto holder = std::make_shared<DisplayObjectContainer>();
  SwfUtils::DrawExternalImage("https://example.com/a.png", holder, 30, 20);
  loop.Frame();
  EXPECT_EQ(holder->numChildren(), 0);
  manager->loading.SetResult(std::make_shared<Material>("Unlit", std::make_shared<Texture>(4, 4)));
  loop.Frame();
  ASSERT_EQ(holder->numChildren(), 1);
  // The picture takes the requested width, whatever the size of its texture.
  EXPECT_EQ(holder->width(), 30);
  // The manager is held statically and would otherwise reach into later tests.
  SwfUtils::SetMaterialManager(nullptr);
}

TEST_F(SwfUtilsTest, MeasuresAtFullSize) {
  auto holder = std::make_shared<DisplayObjectContainer>();
  auto sprite = holder->AddChild(std::make_shared<Sprite>());
  holder->AddChild(std::make_shared<Sprite>());
  sprite->graphics.DrawTexture(std::make_shared<Texture>(1, 1), {0, 0, 1, 1}, {0, 0, 80, 40});
  sprite->scaleX = 0.5f;
  sprite->visible = false;
  // Measured as if shown at scale 1, although the sprite is halved and hidden; both properties are
  // as before afterwards.
  EXPECT_EQ(SwfUtils::GetActualWidth(sprite), 80);
  EXPECT_EQ(sprite->scaleX, 0.5f);
  EXPECT_FALSE(sprite->visible);
  // The sprite was added first but ends up above its sibling, so measuring changes the drawing
  // order.
  EXPECT_EQ(holder->GetChildIndex(sprite.get()), 1);
  EXPECT_EQ(SwfUtils::GetActualWidth(nullptr), 0);

  // The factors are 800 / 80 = 10 for the width and 80 / 40 = 2 for the height; AUTO takes the
  // smaller, so that all of it fits.
  for (auto [fit, scale] : {std::pair{FitType::AUTO, 2.0f}, {FitType::WIDTH, 10.0f}, {FitType::HEIGHT, 2.0f}}) {
    SwfUtils::FitToRange({0, 0, 800, 80}, *sprite, fit);
    EXPECT_EQ(sprite->scaleX, scale);
  }
}

TEST_F(SwfUtilsTest, ScreenPointsCountFromTheTop) {
  camera->isOrthographic = true;
  // This is half the visible height, so one world unit equals one pixel.
  camera->orthographicSize = 768 / 2;
  camera->GetTransform().SetPosition({0, 0, -10});
  Vector2 point = EngineUtils::WorldToScreen({100, 284, 0}, camera);
  // From the centre at (256, 384), x is 256 + 100 and y is 384 - 284, as screen points grow
  // downwards and world points upwards.
  EXPECT_TRUE((point == Vector2{356, 100}));
  EXPECT_TRUE((SwfUtils::ScreenToWorld(point) == Vector3{100, 284, 0}));
}

}  // namespace
}  // namespace game
