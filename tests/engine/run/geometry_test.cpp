/*
 * Checks vectors, rotations, transforms, smoothing and curves against values worked out by hand.
 * Angles are in degrees, y points up and z forward. Plain functions are called directly, while
 * tests on transforms use a fixture that keeps a frame loop and a root object for their scene
 * objects.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/run/curve.h"
#include "engine/run/frame_loop.h"
#include "engine/run/object.h"

namespace engine {
namespace {

// Each argument is evaluated once, and the loop makes the macro a single statement. A Vector3
// written with braces needs parentheses around it, because the preprocessor would split it at its
// commas.
#define EXPECT_NEAR_VECTOR(expected, actual, tolerance)                                                              \
  do {                                                                                                               \
    Vector3 e = expected, a = actual;                                                                                \
    EXPECT_LT(Distance(e, a), tolerance) << "expected " << e.x << " " << e.y << " " << e.z << ", got " << a.x << " " \
                                         << a.y << " " << a.z;                                                       \
  } while (false)

// A quarter turn about y takes forward to right, one about x tips forward down, and one about z
// takes right to up.
TEST(Geometry, TurnsAreLeftHanded) {
  EXPECT_NEAR_VECTOR(Vector3::Right(), Quaternion::FromEuler({0, 90, 0}) * Vector3::Forward(), 1e-6f);
  EXPECT_NEAR_VECTOR(-Vector3::Up(), Quaternion::FromEuler({90, 0, 0}) * Vector3::Forward(), 1e-6f);
  EXPECT_NEAR_VECTOR(Vector3::Up(), Quaternion::FromEuler({0, 0, 90}) * Vector3::Right(), 1e-6f);
}

// The angles are compared as plain numbers, so 359 may not come back as -1. At x = 90 or 270 the
// turns about y and z share one axis and cannot be told apart; the cases expect all of it in y and
// 0 in z.
TEST(Geometry, AnglesReadBackAsTheyWereSet) {
  const Vector3 cases[] = {{0, 0, 0},   {30, 0, 0},    {0, 135, 0},  {10, 20, 30},    {80, 200, 300}, {270, 180, 0},
                           {90, 45, 0}, {350, 1, 359}, {60, 0, 180}, {0.5f, 359, 90}, {0, 180, 0.5f}, {300, 270, 15}};
  for (const Vector3& angles : cases) {
    EXPECT_NEAR_VECTOR(angles, Quaternion::FromEuler(angles).ToEuler(), 0.05f);
  }
  // Beyond a quarter turn about x, other angles say the same.
  EXPECT_NEAR_VECTOR((Vector3{60, 180, 180}), Quaternion::FromEuler({120, 0, 0}).ToEuler(), 0.05f);
}

// The loop is declared before the root, so it exists when the first scene object is made.
class Board : public testing::Test {
 protected:
  // Cells of a 6 x 6 board in their root, which is turned in the world.
  SceneObject& Cell(int column, int row) {
    SceneObject& cell = SceneObject::Create("cell", &root);
    // The board is centred on its root, and rows run towards negative z. Cell (0, 0) lies at x =
    // -3 * 3.16 + 1.58 = -7.9 and z = 7.9, cell (5, 5) at 7.9 and -7.9.
    cell.transform.SetLocalPosition({(column - 3) * 3.16f + 1.58f, 0, -((row - 3) * 3.16f + 1.58f)});
    return cell;
  }
  FrameLoop loop;
  SceneObject& root = SceneObject::Create("root");
};

// The corners lie 7.9 * 1.4142 = 11.17 from the centre, and the turn by 135 degrees puts each of
// them on an axis: (-7.9, 0, 7.9) becomes (11.17, 0, 0).
TEST_F(Board, CellsLieWhereTheCameraExpectsThem) {
  root.transform.SetEuler({0, 135, 0});
  EXPECT_NEAR_VECTOR((Vector3{11.17f, 0, 0}), Cell(0, 0).transform.Position(), 0.01f);
  EXPECT_NEAR_VECTOR((Vector3{0, 0, -11.17f}), Cell(5, 0).transform.Position(), 0.01f);
  EXPECT_NEAR_VECTOR((Vector3{0, 0, 11.17f}), Cell(0, 5).transform.Position(), 0.01f);
  EXPECT_NEAR_VECTOR((Vector3{-11.17f, 0, 0}), Cell(5, 5).transform.Position(), 0.01f);
}

TEST_F(Board, ANewParentKeepsThePlaceInTheWorldUnlessTold) {
  SceneObject& world = SceneObject::Create("world");
  world.transform.SetEuler({270, 180, 0});
  world.transform.SetPosition({5, 6, 7});
  world.transform.SetLocalScale({2, 2, 2});
  root.transform.SetEuler({0, 135, 0});
  SceneObject& cell = Cell(1, 2);
  // A copy, because the matrix is read again after the change. The cell is a child of the moved
  // root, so this also shows that the new parent's effect reaches further down.
  Affine before = cell.transform.LocalToWorld();
  root.SetParent(&world);
  const Affine& after = cell.transform.LocalToWorld();
  EXPECT_NEAR_VECTOR(before.origin, after.origin, 1e-4f);
  EXPECT_NEAR_VECTOR(before.x, after.x, 1e-4f);
  EXPECT_NEAR_VECTOR(before.y, after.y, 1e-4f);
  EXPECT_NEAR_VECTOR(before.z, after.z, 1e-4f);
  // Below a parent of scale 2 the root needs 1 / 2 to keep its size in the world.
  EXPECT_NEAR_VECTOR((Vector3{0.5f, 0.5f, 0.5f}), root.transform.LocalScale(), 1e-4f);
  EXPECT_NEAR_VECTOR(Vector3::One(), root.transform.Scale(), 1e-4f);

  // With false the numbers relative to the parent stay, and the place in the world is free to
  // change.
  Vector3 local = cell.transform.LocalPosition();
  cell.SetParent(&world, false);
  EXPECT_EQ(cell.transform.LocalPosition(), local);
}

// The uneven scale above a turned cell skews its axes, so the way back has to undo the whole
// matrix and not just turn and scale in reverse.
TEST_F(Board, PointsConvertBothWays) {
  root.transform.SetPosition({1, 2, 3});
  root.transform.SetEuler({10, 20, 30});
  root.transform.SetLocalScale({1, 2, 0.5f});
  SceneObject& cell = Cell(4, 1);
  cell.transform.SetLocalEuler({60, 0, 0});
  EXPECT_NEAR_VECTOR((Vector3{4, 5, 6}), cell.transform.ToLocal(cell.transform.ToWorld({4, 5, 6})), 1e-4f);
  cell.transform.SetPosition({7, 8, 9});
  EXPECT_NEAR_VECTOR((Vector3{7, 8, 9}), cell.transform.Position(), 1e-4f);
  // A scale of 0 cannot be undone; dividing by it would give infinity or no number at all.
  root.transform.SetLocalScale({1, 0, 1});
  EXPECT_TRUE(std::isfinite(cell.transform.ToLocal({1, 1, 1}).y)) << "a flattened parent";
}

TEST_F(Board, TheCameraLooksAtItsTarget) {
  Transform& camera = SceneObject::Create("camera").transform;
  camera.SetPosition({-48.4f, 123.3f, 48.4f});
  Vector3 target{-1.3f, 0, 1.3f};
  camera.LookAt(target);
  EXPECT_NEAR_VECTOR(Normalized(target - camera.Position()), camera.Forward(), 1e-5f);
  EXPECT_NEAR(camera.Right().y, 0, 1e-5f) << "the horizon is level";
  // Straight down is parallel to the up direction, which then no longer tells where right is. The
  // camera must still face its target.
  camera.LookAt(camera.Position() - Vector3::Up());
  EXPECT_NEAR_VECTOR(-Vector3::Up(), camera.Forward(), 1e-5f);
}

// Direction and length mix separately: halfway between lengths 2 and 4 is 3, at 45 degrees, so
// each part is 3 * 0.70710678 = 2.1213203. Opposite vectors have no single arc between them, but
// the result must keep length 1 instead of passing through zero.
TEST(Geometry, MixingFollowsTheArc) {
  EXPECT_NEAR_VECTOR((Vector3{2.1213203f, 0, 2.1213203f}), Slerp(Vector3{2, 0, 0}, Vector3{0, 0, 4}, 0.5f), 1e-5f);
  EXPECT_NEAR(Length(Slerp(Vector3{1, 0, 0}, Vector3{-1, 0, 0}, 0.5f)), 1, 1e-5f);
}

// 120 steps of 1/60 s make two seconds. In that time the value may never fall back or pass 10, and
// it must end within 0.01 of it.
TEST(Geometry, SmoothDampArrivesWithoutOvershooting) {
  float value = 0, velocity = 0;
  for (int i = 0; i < 120; ++i) {
    float next = SmoothDamp(value, 10, velocity, 0.3f, 1e9f, 1.0f / 60);
    EXPECT_GE(next, value);
    EXPECT_LE(next, 10);
    value = next;
  }
  EXPECT_NEAR(value, 10, 0.01f);
}

TEST(Geometry, CurvesPassThroughTheirKeys) {
  // Each key holds time, value, arriving slope and leaving slope. At 0.25 the slopes 2 and 2 give
  // 1 + 2 * 0.25 = 1.5. At 1.5 the cubic gives 0.5 * 3 + 0.125 * -4 = 1. Outside the keys the
  // nearest value holds, and a curve without keys gives 0.
  AnimationCurve curve{{{0, 1, 0, 2}, {1, 3, 2, -4}, {2, 0, 0, 0}}};
  EXPECT_FLOAT_EQ(curve.At(-1), 1);
  EXPECT_FLOAT_EQ(curve.At(0.25f), 1.5f) << "equal slopes make a straight line";
  EXPECT_FLOAT_EQ(curve.At(1), 3);
  EXPECT_FLOAT_EQ(curve.At(1.5f), 1) << "it leaves downwards and arrives level";
  EXPECT_FLOAT_EQ(curve.At(9), 0);
  EXPECT_FLOAT_EQ(AnimationCurve().At(1), 0);
}

}  // namespace
}  // namespace engine
