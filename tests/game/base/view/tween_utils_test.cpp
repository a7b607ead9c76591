/*
 * Checks that repeating tweens played under one key and duration start in step, and that the UV
 * lookup covers an atlas of 4 by 4 pictures. No time passes in the fake tween: a test writes a
 * position into the first one, and PlayWithSync sends the next one to the matching point by Goto.
 * The groups are static state in TweenUtils, so the fixture clears them after each of its tests.
 */
#include "game/base/view/tween_utils.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/base/names.h"
#include "game/base/view/chara_mesh_utils.h"

namespace game {
namespace {

struct FakeTween : IRepeatingTween {
  explicit FakeTween(float seconds) : duration(seconds) {}
  bool IsActive() const override { return isActive; }
  bool IsPlaying() const override { return isPlaying; }
  bool IsTargetShown() const override { return isShown; }
  float Duration() const override { return duration; }
  float Position() const override { return position; }
  bool IsYoyoBackwards() const override { return isBackwards; }
  void Goto(float to) override { position = to; }
  void Play() override { isPlaying = true; }
  float duration, position = 0;
  bool isActive = true, isPlaying = false, isShown = true, isBackwards = false;
};

struct TweenUtilsTest : testing::Test {
  ~TweenUtilsTest() override { TweenUtils::Clear(); }
  std::shared_ptr<FakeTween> Join(float duration, const char* key = "") {
    auto tween = std::make_shared<FakeTween>(duration);
    TweenUtils::PlayWithSync(tween, key);
    EXPECT_TRUE(tween->isPlaying);
    return tween;
  }
};

TEST_F(TweenUtilsTest, LaterOnesJoinWhereTheGroupIs) {
  auto first = Join(0.6f);
  EXPECT_EQ(first->position, 0);
  first->position = 0.3f;
  EXPECT_EQ(Join(0.6f)->position, 0.3f);
  EXPECT_EQ(Join(0.7f)->position, 0);
  EXPECT_EQ(Join(0.6f, "cells")->position, 0);
  first->isBackwards = true;
  // On its way back at 0.3 of 0.6, the first tween is 0.6 + (0.6 - 0.3) = 0.9 into its cycle of
  // there and back.
  EXPECT_FLOAT_EQ(Join(0.6f)->position, 0.9f);
}

TEST_F(TweenUtilsTest, OnlyOnesThatAreSeenPlayingAreJoined) {
  for (bool FakeTween::*flag : {&FakeTween::isActive, &FakeTween::isPlaying, &FakeTween::isShown}) {
    auto first = Join(1, "key");
    first->position = 0.5f;
    (*first).*flag = false;
    EXPECT_EQ(Join(1, "key")->position, 0);
    // Begins the next flag's round without a group left over from this one.
    TweenUtils::Clear();
  }
  auto first = Join(1, "key");
  first->position = 0.5f;
  TweenUtils::UnregisterForSync(first);
  EXPECT_EQ(Join(1, "key")->position, 0);
  LogCapture log;
  // A duration of 0 is logged, yet the tween is still played, as Join checks.
  Join(0);
  EXPECT_TRUE(log.Contains("Duration"));
}

TEST(CharaMeshUtils, CoversEachPictureOfTheAtlas) {
  // Rows count from the top while v grows upwards, so (0, 0) spans v from 0.75 to 1. The vertices
  // go in pairs, left and right, in ten rows 0.25 / 9 = 1/36 apart: vertex 19 is the right one of
  // row 9, at 0.75 + 9/36 = 1.
  constexpr CharaMeshUtils::CellUV first = CharaMeshUtils::LoadUV(0, 0), last = CharaMeshUtils::LoadUV(3, 3);
  EXPECT_TRUE((first[0] == Vector2{0, 0.75f}));
  EXPECT_TRUE((first[1] == Vector2{0.25f, 0.75f}));
  EXPECT_TRUE((first[2] == Vector2{0, 0.75f + 1.0f / 36}));
  EXPECT_TRUE((first[19] == Vector2{0.25f, 1}));
  EXPECT_TRUE((last[0] == Vector2{0.75f, 0}));
  EXPECT_TRUE((last[19] == Vector2{1, 0.25f}));
}

}  // namespace
}  // namespace game
