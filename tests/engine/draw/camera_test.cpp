/*
 * Builds small scenes and checks what cameras, lights, rays, particle systems and templates make
 * of them. Most tests place coloured squares before a camera, capture the memory screen and read
 * single pixels back. Others compare projected points, hits or clock times directly. Scene objects
 * are reached through references, and World has to exist before they are created.
 */
#include "engine/draw/camera.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/hits.h"
#include "engine/draw/renderers.h"
#include "engine/draw/templates.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"

namespace engine {
namespace {

// Members are set up in the order they are declared, so the loop and the screen exist before the
// camera is created. A camera added to the scene is drawn without being handed to the screen.
struct World {
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(900, 1600);
  Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();

  // A coloured square of two units that faces a camera looking along z.
  MeshRenderer& Square(const Color& color, Vector3 position, int layer = 0) {
    SceneObject& object = SceneObject::Create("Square");
    object.layer = layer;
    object.transform.SetPosition(position);
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetSharedMesh(Mesh::Quad(2, 2));
    renderer.OwnMaterial().SetColor("_Color", color);
    return renderer;
  }
  // Takes a new capture at each call, so a change to the scene counts from the next call on.
  Color Middle() const { return screen->Capture()->GetPixel(450, 800); }
};

// The board of a battle as its camera sees it at rest.
TEST(Camera, ShowsTheBoardWhereItBelongs) {
  World world;
  world.camera.fieldOfView = 15.6f;
  Transform& eye = world.camera.GetTransform();
  eye.SetPosition({-48.4f, 123.3f, 48.4f});
  eye.LookAt({-1.3f, 0, 1.3f});
  SceneObject& board = SceneObject::Create("Board");
  board.transform.SetEuler({0, 135, 0});
  struct {
    int column, row;
    Vector3 world;
    float x, y;
  } corners[] = {{0, 0, {11.17f, 0, 0}, 0.146f, 0.284f},
                 {5, 0, {0, 0, -11.17f}, 0.854f, 0.284f},
                 {0, 5, {0, 0, 11.17f}, 0.126f, 0.642f},
                 {5, 5, {-11.17f, 0, 0}, 0.874f, 0.642f}};
  for (const auto& corner : corners) {
    // The centres of six cells of 3.16 units, around the middle of the board. Column 0 gives -3 *
    // 3.16 + 1.58 = -7.9 and row 0 gives 7.9, which is 11.17 from the middle along the diagonal.
    // The turn by 135 degrees puts that point on the x axis.
    Vector3 place = board.transform.ToWorld({(static_cast<float>(corner.column) - 3) * 3.16f + 1.58f, 0,
                                             -((static_cast<float>(corner.row) - 3) * 3.16f + 1.58f)});
    EXPECT_LT(Distance(place, corner.world), 0.01f) << corner.column << corner.row;
    Vector3 share = world.camera.WorldToViewport(place);
    EXPECT_NEAR(share.x, corner.x, 0.001f);
    // The expected y is counted from the upper edge but the viewport's from the lower one, so
    // 0.284 stands for a share of 0.716.
    EXPECT_NEAR(1 - share.y, corner.y, 0.001f);
    EXPECT_LT(Distance(world.camera.ScreenToWorld(world.camera.WorldToScreen(place)), place), 0.01f);
    Ray ray = world.camera.ScreenRay({share.x * 900, share.y * 1600});
    // Going along the ray by the distance to the place has to end at the place, which holds only
    // if the direction has a length of one.
    EXPECT_LT(Distance(ray.origin + ray.direction * Distance(place, ray.origin), place), 0.05f);
  }
}

TEST(Camera, DrawsByDepthThenSortingLayerThenOrderThenDistance) {
  World world;
  auto& near = world.Square({1, 0, 0, 1}, {0, 0, 5});
  auto& far = world.Square({0, 1, 0, 1}, {0, 0, 8});
  EXPECT_EQ(world.Middle(), (Color{1, 0, 0, 1}));
  // The order now outweighs the distance: the square at 8 covers the one at 5. Below, the sorting
  // layer outweighs the order in turn, as the near square still has order 0.
  far.sortingOrder = 1;
  EXPECT_EQ(world.Middle(), (Color{0, 1, 0, 1}));
  near.sortingLayer = "UI";
  EXPECT_EQ(world.Middle(), (Color{1, 0, 0, 1}));

  auto& second = SceneObject::Create("Second camera").AddComponent<Camera>();
  second.depth = 1;
  // Each camera sees what the other does not: this one layer 3 alone, the first one everything
  // else. The blue square is much farther away than the others and still covers them, because the
  // camera with the greater depth draws later.
  second.cullingMask = 1 << 3;
  world.Square({0, 0, 1, 1}, {0, 0, 50}, 3).GetTransform().SetLocalScale({50, 50, 1});
  world.camera.cullingMask = ~(1u << 3);
  EXPECT_EQ(world.Middle(), (Color{0, 0, 1, 1}));
  second.Object().SetActive(false);
  EXPECT_EQ(world.Middle(), (Color{1, 0, 0, 1}));
}

TEST(Camera, RendersIntoATextureOnDemand) {
  World world;
  world.Square({1, 0.5f, 0, 1}, {0, 0, 5});
  // A disabled camera can still be told to draw, so the picture below comes from the call of
  // Render alone.
  world.camera.SetEnabled(false);
  world.camera.targetTexture = std::make_shared<RenderTexture>(64, 64);
  world.camera.isOrthographic = true;
  // Half the height of the view, so four units fill 64 pixels at 16 pixels each. The square of two
  // units covers columns 16 to 47: column 10 is free and 18 is covered.
  world.camera.orthographicSize = 2;
  world.camera.Render();
  EXPECT_NEAR(world.camera.targetTexture->GetPixel(32, 32).g, 0.5f, 0.01f);
  EXPECT_EQ(world.camera.targetTexture->GetPixel(10, 32).a, 0);  // half of the picture is free
  EXPECT_EQ(world.camera.targetTexture->GetPixel(18, 32).a, 1);
}

TEST(Camera, CutsOffWhatReachesBehindItAndKeepsPicturesStraight) {
  World world;
  auto stripes = std::make_shared<Texture>(64, 64);
  stripes->Fill(0, 0, 64, 64, {1, 0, 0, 1});
  stripes->Fill(32, 0, 32, 64, {0, 0, 1, 1});
  world.camera.GetTransform().SetPosition({0, 2, 0});
  auto& floor = world.Square({1, 1, 1, 1}, {0, 0, 10});
  floor.GetTransform().SetEuler({90, 0, 0});
  // The floor becomes 20 units wide and 60 long, from z = -20 to z = 40, and so passes beneath the
  // camera and behind it.
  floor.GetTransform().SetLocalScale({10, 30, 1});
  floor.OwnMaterial().SetMainTexture(stripes);
  auto picture = world.screen->Capture();
  EXPECT_EQ(picture->GetPixel(450, 1500).a, 1);
  EXPECT_EQ(picture->GetPixel(450, 1500).r, 0);  // above the horizon there is nothing
  // The middle of the floor runs straight towards the horizon.
  for (int y = 20; y < 700; y += 40) {
    // Ten pixels to either side of the middle column. Without correction for perspective, the
    // border between red and blue would bend away from it within the triangles.
    Color left = picture->GetPixel(440, y), right = picture->GetPixel(460, y);
    EXPECT_GT(left.r, left.b) << y;
    EXPECT_GT(right.b, right.r) << y;
  }
}

TEST(KeptPicture, DrawsOnlyWhatHasChangedAndItsSurroundings) {
  World world;
  world.camera.isOrthographic = true;
  auto& still = world.Square({0, 1, 0, 1}, {1, 0, 5});
  auto& moving = world.Square({1, 0, 0, 0.5f}, {0, 0, 4});
  KeptPicture picture;
  const auto draw = [&] {
    int pixels = 0;
    // Renew tells which areas it has drawn again, and their sizes are added up. This gives 450 *
    // 800 at first and 0 when nothing has changed.
    for (const PixelArea& area : picture.Renew(450, 800))  // a smaller one shows the same
      pixels += (area.right - area.left) * (area.bottom - area.top);
    return pixels;
  };
  const auto isAsWhole = [&] {
    Texture whole(450, 800);
    DrawCameras(*PaintInto(whole));
    const auto isSame = [](Pixel a, Pixel b) {
      // Compares the lower 24 bits and leaves out the upper eight, in which the two pictures may
      // differ.
      return (a & 0xFFFFFF) == (b & 0xFFFFFF);
    };  // the list's ground is black
    return std::equal(whole.Pixels(), whole.Pixels() + 450 * 800, picture.Get().Pixels(), isSame);
  };
  EXPECT_EQ(draw(), 450 * 800);
  EXPECT_TRUE(isAsWhole());
  EXPECT_EQ(draw(), 0);

  moving.GetTransform().SetPosition({0.1f, 0, 4});
  const int moved = draw();
  // What is drawn again has to cover the square's old and new place, yet stay well below the
  // 360000 pixels of the whole.
  EXPECT_GT(moved, 160 * 160);
  EXPECT_LT(moved, 260 * 260);
  EXPECT_TRUE(isAsWhole());

  // The squares overlap from x = 0 to 1.1 and the red one is translucent, so their order shows in
  // the picture.
  still.sortingOrder = 1;  // the same shapes in another order
  EXPECT_GT(draw(), 0);
  EXPECT_TRUE(isAsWhole());

  auto texture = std::make_shared<Texture>(8, 8);
  still.OwnMaterial().SetMainTexture(texture);
  // Takes in the new texture first, so that the next call can only be caused by the changed pixel.
  // There the material still has the same texture object, and the change within it must be
  // noticed.
  draw();
  texture->SetPixel(3, 3, {1, 1, 1, 1});
  EXPECT_GT(draw(), 0);
  EXPECT_TRUE(isAsWhole());
}

TEST(Light, DimsTheLayersItShinesOn) {
  World world;
  auto& light = SceneObject::Create("Light").AddComponent<Light>();
  // The lowest seven bits, which are layers 0 to 6. The square starts on layer 0 and is dimmed,
  // then moves to layer 14 and keeps its full white.
  light.cullingMask = 127;
  light.SetIntensity(1.8f);
  // The second value has to replace the first one without leaving a trace of it.
  light.SetIntensity(0.18f);
  auto& square = world.Square({1, 1, 1, 1}, {0, 0, 5});
  EXPECT_NEAR(world.Middle().r, 0.1f, 0.01f);
  square.Object().layer = 14;
  EXPECT_EQ(world.Middle().r, 1);
}

TEST(CastRay, FindsTheNearestActiveAreaFirst) {
  World world;
  auto box = [](Vector3 place) -> SceneObject& {
    SceneObject& object = SceneObject::Create("Box");
    object.transform.SetPosition(place);
    object.transform.SetEuler({0, 30, 0});
    object.AddComponent<BoxCollider>().size = {2, 2, 2};
    return object;
  };
  SceneObject &near = box({0, 0, 10}), &far = box({0, 0, 20});
  // Stands five units to the side, so the ray passes it by. The plate at 15 was created after both
  // boxes but belongs between them, so the order of the hits cannot be that of creation.
  box({5, 0, 10});
  SceneObject& plate = SceneObject::Create("Plate");
  plate.AddComponent<QuadCollider>().corners = {Vector3{-1, -1, 15}, {1, -1, 15}, {1, 1, 15}, {-1, 1, 15}};
  Ray ray{{0.3f, 0.2f, 0}, {0, 0, 1}};
  auto hits = CastRay(ray);
  ASSERT_EQ(hits.size(), 3u);
  EXPECT_EQ(hits[0].object, &near);
  EXPECT_EQ(hits[1].object, &plate);
  EXPECT_FLOAT_EQ(hits[1].distance, 15);
  EXPECT_EQ(hits[2].object, &far);
  // An inactive object and a disabled collider both have to be left out, after which only the
  // plate remains. The mask below admits layer 4 alone, where nothing stands.
  near.SetActive(false);
  far.GetComponent<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(CastRay(ray).size(), 1u);
  EXPECT_EQ(CastRay(ray, 1 << 4).size(), 0u);
}

// Code waits for the clock of a particle system, whatever it shows.
TEST(ParticleSystem, RunsItsClock) {
  World world;
  auto& flare = SceneObject::Create("Flare").AddComponent<ParticleSystem>();
  for (int i = 0; i < 6; ++i) world.loop.Frame(0.1f);
  // Six frames of 0.1 seconds. The tolerance allows for the clock being one frame off.
  EXPECT_NEAR(flare.Time(), 0.6f, 0.11f);
  flare.Pause();
  float time = flare.Time();
  world.loop.Frame(0.1f);
  EXPECT_EQ(flare.Time(), time);
  flare.Play();
  for (int i = 0; i < 20; ++i) world.loop.Frame(0.1f);
  EXPECT_FALSE(flare.IsAlive());
  // Sets the clock to 0.3 seconds and brings particles back, even after the system has run out.
  flare.Simulate(0.3f);
  EXPECT_NEAR(flare.Time(), 0.3f, 0.01f);
  EXPECT_FALSE(flare.particles.empty());
}

TEST(Templates, MissingOnesAreStoodInFor) {
  World world;
  Templates::Register("Things/Lamp", [](SceneObject& lamp) { Templates::AddPlate(lamp, "Bulb"); });
  SceneObject& lamp = Templates::Find("Things/Lamp")->Clone();
  EXPECT_TRUE(lamp.name.starts_with("Lamp"));
  EXPECT_NE(lamp.Find("Bulb"), nullptr);
  EXPECT_EQ(Templates::Find("Things/Star"), nullptr);
  // Find returns null for an unknown path, whereas Get supplies a substitute and logs it. The
  // second Get of the same path has to stay silent, so one line is expected for two calls.
  LogCapture log;
  SceneObject& star = Templates::Get("Things/Star").Clone();
  Templates::Get("Things/Star");
  EXPECT_EQ(log.Lines().size(), 1u);
  star.transform.SetPosition({0, 0, 5});
  EXPECT_EQ(world.Middle().a, 1);
  // Code that asks the substitute for a particle system has to find one.
  EXPECT_NE(star.GetComponent<ParticleSystem>(), nullptr);
}

}  // namespace
}  // namespace engine
