#include "engine/draw/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"

namespace engine {
namespace {

TEST(WindowTest, FramesStandStillWhileItIsMinimised) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  FrameLoop loop;
  const std::unique_ptr<Screen> window = OpenWindow("", 100, 200);
  int frames = 0;
  const Subscription counting = loop.On(FrameLoop::Stage::ANIMATE, [&] { ++frames; });
  const auto framesAfter = [&](SDL_WindowEventID id) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = static_cast<Uint8>(id);
    SDL_PushEvent(&event);
    window->TakeEvents();
    frames = 0;
    loop.Frame();
    return frames;
  };
  for (const SDL_WindowEventID back : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MAXIMIZED}) {
    EXPECT_EQ(framesAfter(SDL_WINDOWEVENT_MINIMIZED), 0);
    EXPECT_EQ(framesAfter(back), 1);
  }
}

}  // namespace
}  // namespace engine
