/*
 * Checks how 2D displays are placed: floating ones kept in a range, ones that follow a thing in
 * the 3D scene, and 3D particles that follow a display. The fixture supplies the main camera
 * through which scene points are projected, and a second, orthographic camera is added where
 * particles need it. Each test moves the source, lets frames run and compares the place of the
 * follower with the projected point.
 */
#include "game/ui/widgets/motion/floating.h"

#include <cmath>

#include "game/base/view/camera_points.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct FloatingTest : VectorScreenTest {
  FloatingTest() {
    SceneObject& eye = SceneObject::Create("Camera");
    eye.tag = "MainCamera";
    eye.transform.SetPosition({0, 0, -10});
    eye.AddComponent<Camera>();
  }

  static SceneObject& CreateOverlay() {
    SceneObject& object = SceneObject::Create("Overlay");
    object.transform.SetPosition({0, 0, -20});
    object.AddComponent<Camera>().isOrthographic = true;
    object.AddComponent<OverlayParticlesCamera>();
    return object;
  }

  // 100 wide and high.
  std::shared_ptr<FloatingObject2D> CreateFloating(std::optional<Rectangle> range) {
    auto floating = std::make_shared<FloatingObject2D>(range);
    auto plate = floating->AddChild(std::make_shared<Sprite>());
    plate->graphics.DrawTexture(std::make_shared<Texture>(1, 1), {0, 0, 1, 1}, {0, 0, 100, 100});
    stage->AddChild(floating);
    // Without waves the display rests exactly on its location, so the tests can compare positions
    // with no tolerance.
    floating->SetWaveHeight(0);
    floating->StartFloating();
    return floating;
  }
};

TEST_F(FloatingTest, StaysWhereItWasPushedBackIntoItsRange) {
  const auto floating = CreateFloating(Rectangle{0, 0, 1024, 1536});
  // The display is 100 wide, so its x can be at most 924. Location 950 is pushed back by 26, and
  // that shift stays: location 500 then gives 474, not 500. A y of -30 is pushed up to 0 in the
  // same way.
  const struct {
    Vector2 location, place;
  } cases[] = {{{950, 300}, {924, 300}}, {{500, 300}, {474, 300}}, {{500, -30}, {474, 0}}};
  for (const auto& test : cases) {
    floating->SetLocation(test.location);
    Frames(1);
    EXPECT_EQ(floating->x, test.place.x);
    EXPECT_EQ(floating->y, test.place.y);
  }
  // Once stopped, it no longer takes over a new location, so x keeps its last value.
  floating->StopFloating();
  floating->SetLocation({0, 0});
  Frames(1);
  EXPECT_EQ(floating->x, 474);
}

TEST_F(FloatingTest, DisplaysFollowThingsOfTheSceneAndMakeRoomForEachOther) {
  SceneObject& thing = SceneObject::Create("Thing");
  const auto plain = std::make_shared<Sprite>();
  const auto floating = CreateFloating(std::nullopt);
  thing.AddComponent<SyncLocation2D>().Display = plain.get();
  thing.AddComponent<SyncLocation2D>().Display = floating.get();
  for (const float x : {1.0f, -2.0f}) {
    thing.transform.SetPosition({x, 1, 0});
    Frames(2);
    const Vector2 seen = EngineUtils::WorldToScreen({x, 1, 0});
    EXPECT_EQ(plain->x, seen.x);
    EXPECT_EQ(plain->y, seen.y);
    EXPECT_EQ(floating->x, seen.x) << "by its place of rest";
  }
  // Up to here both displays stand on the same point. Sharing a group makes them push each other
  // away, although both still follow the same thing.
  for (SyncLocation2D* sync : thing.GetComponentsInChildren<SyncLocation2D>()) {
    sync->Repulsion = std::make_unique<RepulsionMotion>(RepulsionMotionInfo{.GroupId = "icons"});
  }
  Frames(30);
  EXPECT_GT(std::hypot(plain->x - floating->x, plain->y - floating->y), 60);
}

TEST_F(FloatingTest, ParticlesFollowDisplaysUnderTheCameraOfTheirScene) {
  SceneObject& old = CreateOverlay();
  SceneObject& particle = SceneObject::Create("Particle");
  auto target = stage->AddChild(std::make_shared<Sprite>());
  target->x = 300, target->y = 400;
  OverlayParticlesCamera::AddSceneObject(particle, *target);
  EXPECT_EQ(particle.layer, OverlayParticlesCamera::LAYER);

  // Destroy takes effect later, so for a moment two overlay cameras exist. The old one must not
  // clear the shared camera when it goes, or the new scene would be left without one.
  old.Destroy();
  SceneObject& next = CreateOverlay();  // comes before the old one has gone
  Frames(2);
  ASSERT_EQ(OverlayParticlesCamera::OVLParticleCam(), next.GetComponent<Camera>());
  for (const float x : {300.0f, 700.0f}) {
    target->x = x;
    Frames(1);
    const Vector2 seen =
        EngineUtils::WorldToScreen(particle.transform.Position(), OverlayParticlesCamera::OVLParticleCam());
    EXPECT_NEAR(seen.x, x, 0.1f);
    EXPECT_NEAR(seen.y, 400, 0.1f);
  }
  // The particle is still bound to this display when it goes. One more frame runs the following
  // with its target gone.
  stage->RemoveChild(target);
  target = nullptr;
  Frames(1);
}

}  // namespace
}  // namespace game
