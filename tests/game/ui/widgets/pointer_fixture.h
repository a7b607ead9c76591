// A stage that can be touched, without any artwork. Places are stage points.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "engine/base/log.h"
#include "engine/display/movie_clip.h"
#include "engine/display/stage.h"
#include "engine/draw/input.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/names.h"
#include "game/ui/widgets/input/pointer_events.h"

namespace game {

// A clip that covers an area from its origin.
struct Plate : MovieClip {
  // The place goes into x and y while the area stays at the clip's own origin, so moving or
  // scaling the clip carries the touchable area with it.
  Plate(float left, float top, float plateWidth, float plateHeight) : area{0, 0, plateWidth, plateHeight} {
    x = left, y = top;
  }
  // Nothing is drawn, so the area itself is reported as the extent, as the box around it under the
  // given matrix.
  std::optional<Rectangle> OwnExtent(const Matrix& matrix) const override { return matrix.Around(area); }
  Rectangle area;
};

struct TouchTest : testing::Test {
  TouchTest() : stage(AddStage(10)) { SceneObject::Create("Touches").AddComponent<UniqueEventSystem>(); }

  // Static and without use of members, so a test can add further stages at other camera depths
  // beside the fixture's own.
  static std::shared_ptr<Stage> AddStage(float depth) {
    SceneObject& object = SceneObject::Create("Stage");
    object.AddComponent<Camera>().depth = depth;
    return object.AddComponent<StageCamera>().stage;
  }
  std::shared_ptr<Plate> AddPlate(DisplayObjectContainer& parent, float x, float y, float width, float height) {
    return parent.AddChild(std::make_shared<Plate>(x, y, width, height));
  }

  // Feeds one event and then runs one frame, so a tap takes two frames, or 0.2 seconds at the
  // default step.
  void Feed(WindowEvent::Kind kind, float x, float y, float seconds = 0.1f, int64_t finger = 0) {
    input.Feed({kind, finger, x, y, {}});
    loop.Frame(seconds);
  }
  void Press(float x, float y) { Feed(WindowEvent::Kind::TOUCH_BEGAN, x, y); }
  void Move(float x, float y) { Feed(WindowEvent::Kind::TOUCH_MOVED, x, y); }
  void Release(float x, float y) { Feed(WindowEvent::Kind::TOUCH_ENDED, x, y); }
  void Tap(float x, float y) { Press(x, y), Release(x, y); }

  LogCapture log;
  // The order of the members matters: input is built on the loop, and the stage is made last, when
  // loop and screen already stand.
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1920);
  Input input{loop};
  std::shared_ptr<Stage> stage;
};

}  // namespace game
