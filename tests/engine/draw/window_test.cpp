/*
 * Checks which window events let frames go on: each is pushed through SDL's queue, taken by the
 * window, and followed by one frame that a subscription counts.
 */
#include "engine/draw/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"

namespace engine {
namespace {

TEST(WindowTest, FramesGoOnWhileItIsMinimisedAndStandStillInAPhonesBackground) {
  // SDL reads this when its video starts, so it must come before OpenWindow.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  FrameLoop loop;
  const std::unique_ptr<Screen> window = OpenWindow("", 100, 200);
  int frames = 0;
  const Subscription counting = loop.On(FrameLoop::Stage::ANIMATE, [&] { ++frames; });
  const auto framesAfter = [&](SDL_Event event) {
    SDL_PushEvent(&event);
    window->TakeEvents();
    // Reset after the events, so that just the next frame counts.
    frames = 0;
    loop.Frame();
    return frames;
  };
  SDL_Event minimised{.type = SDL_WINDOWEVENT};
  minimised.window.event = SDL_WINDOWEVENT_MINIMIZED;
  EXPECT_EQ(framesAfter(minimised), 1);
  EXPECT_EQ(framesAfter({.type = SDL_APP_DIDENTERBACKGROUND}), 0);
  EXPECT_EQ(framesAfter({.type = SDL_APP_WILLENTERFOREGROUND}), 1);
}

}  // namespace
}  // namespace engine
