/*
 * Drives tweens by hand through StepTweens and checks the sprite's values after chosen amounts of
 * time. The callbacks append letters to one string, so a single comparison proves both their
 * number and their order. Each test gets a fresh sprite and string from the fixture.
 */
#include "engine/display/tweener.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Tweens : testing::Test {
  std::shared_ptr<Sprite> sprite = std::make_shared<Sprite>();
  std::string told;

  void Listen(const TweenHandle& tween) {
    tween->OnStart([this] { told += "s"; })->OnUpdate([this] { told += "u"; })->OnComplete([this] { told += "c"; });
  }
};

TEST_F(Tweens, MoveOverTimeAfterTheirDelay) {
  auto tween = AddTween(*sprite, {.x = 100}, 0.4f, 0.2f, "linear");
  Listen(tween);
  StepTweens(0.1f);
  StepTweens(0.1f);
  EXPECT_EQ(told, "");
  sprite->x = 20;  // start values are read when the tween starts
  // The two steps before used up the delay of 0.2, so this one is the first quarter of 0.4
  // seconds: 20 + 80 / 4 = 40.
  StepTweens(0.1f);
  EXPECT_NEAR(sprite->x, 40, 0.01f);
  for (int i = 0; i < 4; ++i) StepTweens(0.1f);
  EXPECT_EQ(sprite->x, 100);
  EXPECT_TRUE(tween->IsComplete());
  EXPECT_EQ(told, "suuuuc");
  EXPECT_FALSE(HasTweens(*sprite));
}

TEST_F(Tweens, WithoutTimeTheyEndAtTheNextStepWithAllCallbacks) {
  Listen(AddTween(*sprite, {.alpha = 0.5f, .colorTransform = Color{0, 0, 0, 1}}, 0));
  EXPECT_EQ(sprite->alpha, 1);
  StepTweens(0.03f);
  EXPECT_EQ(sprite->alpha, 0.5f);
  EXPECT_EQ(sprite->colorTransform, (Color{0, 0, 0, 1}));
  EXPECT_EQ(told, "suc");
}

TEST_F(Tweens, TheNewestOneOfAValueWins) {
  AddTween(*sprite, {.x = 100, .y = 100}, 1, 0, "linear");
  StepTweens(0.5f);
  // Both values stand at 50 here. The new tween takes x from 50 to 0 and is halfway at 25, while
  // the older one goes on with y alone.
  AddTween(*sprite, {.x = 0}, 0.5f, 0, "linear");
  StepTweens(0.25f);
  EXPECT_NEAR(sprite->x, 25, 0.01f);
  EXPECT_NEAR(sprite->y, 75, 0.01f);
  StepTweens(0.3f);
  EXPECT_EQ(sprite->x, 0);
  EXPECT_EQ(sprite->y, 100);
}

TEST_F(Tweens, CallbacksMayStartAndRemoveTweensOfTheSameObject) {
  // This one ends in the second step, at 0.12 seconds. The tween it starts removes all tweens of
  // the sprite at its first update, itself included, so neither "!" nor the "c" of the long one
  // may follow.
  AddTween(*sprite, {.scaleX = 0}, 0.1f)->OnComplete([this] {
    AddTween(*sprite, {.scaleX = 2}, 0.1f)->OnUpdate([this] { RemoveTweens(*sprite); })->OnComplete([this] {
      told += "!";
    });
  });
  Listen(AddTween(*sprite, {.y = 50}, 5));
  for (int i = 0; i < 5; ++i) StepTweens(0.06f);
  EXPECT_EQ(told.find_first_of("c!"), std::string::npos);
  EXPECT_FALSE(HasTweens(*sprite));
  EXPECT_LT(sprite->y, 50);
}

TEST_F(Tweens, EndWithTheirObject) {
  Listen(AddTween(*sprite, {.x = 5}, 1));
  sprite.reset();
  StepTweens(0.5f);
  EXPECT_EQ(told, "");
}

}  // namespace
}  // namespace engine
