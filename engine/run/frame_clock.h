// When the next frame begins. A picture that differs from the one before it stays for its full time. As long as nobody
// sees anything move, whatever has come from other threads or the network is passed on at once.
#pragma once

#include <cstdint>

namespace engine {

void TellShown();  // this frame has shown a new picture
void TellNews();   // from any thread: something has come that the frames look for

// For the frame loop.
class FrameClock {
 public:
  void AwaitFrame(int framesPerSecond);

 private:
  int64_t last_ = 0;  // nanoseconds
  int framesAtOnce_ = FRAMES_FOR_NEWS;
  // So many pass news on: to whoever waits for it, then to whoever waits for him, and so forth.
  static constexpr int FRAMES_FOR_NEWS = 10;
};

}  // namespace engine
