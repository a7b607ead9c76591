/*
 * Checks that the sheet which catches touches lies behind a button's content, fills the button,
 * and is told apart from other elements.
 */
#include "game/base/view/ray_cast_target.h"

#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"

namespace game {
namespace {

TEST(RayCastTarget, IsAnInvisibleSheetBelowTheContent) {
  engine::FrameLoop loop;
  engine::CanvasRect& button = engine::AddRect(engine::SceneObject::Create("Screen"), "Button", {300, 80});
  auto& label = engine::AddRect(button.Object(), "Label").Object().AddComponent<engine::CanvasText>();
  engine::CanvasImage& sheet = AttachRayCastTarget(button.Object());
  EXPECT_EQ(sheet.Object().SiblingIndex(), 0);
  EXPECT_EQ(engine::RectOf(sheet.Object()).Size(), (engine::Vector2{300, 80}));
  EXPECT_TRUE(IsRayCastTarget(sheet));
  EXPECT_FALSE(IsRayCastTarget(label));
  engine::RectOf(sheet.Object()).SetSize({200, 80});  // somebody made it part of the content
  // Recognition depends on the sheet's present state, so a sheet that no longer fills its parent
  // counts as ordinary content.
  EXPECT_FALSE(IsRayCastTarget(sheet));
}

}  // namespace
}  // namespace game
