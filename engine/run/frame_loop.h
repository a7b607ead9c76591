// The heart of the program: calls everything once per frame in a fixed order.
//
//   1. input is read; pause, focus and quit hooks; calls handed over by other threads; scenes are loaded and unloaded
//   2. start hooks   3. fixed steps   4. updates   5. routines, then tasks and delayed calls   6. animations
//   7. late updates   8. destructions   9. pictures are drawn   10. routines that wait for the end of the frame, and
//   the destructions they ask for
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/run/signal.h"

namespace engine {

class FrameLoop {
 public:
  // Without worker threads jobs run at once. Only one frame loop can exist at a time.
  explicit FrameLoop(int workerThreads = 0);
  ~FrameLoop();
  FrameLoop(const FrameLoop&) = delete;
  FrameLoop& operator=(const FrameLoop&) = delete;

  // The folders that know about input and pictures take their turn through these.
  enum class Stage { INPUT, ANIMATE, RENDER };
  [[nodiscard]] Subscription On(Stage stage, std::function<void()> callback);

  // One frame that lasts that long, without looking at a clock: how tests drive the program.
  void Frame(float seconds = 1.0f / 60);
  // The next one, after the computer has slept for so long: the clocks have gone on, the game has not.
  void Wake(double secondsSlept);
  // Frames at the target rate by the computer's clock, until someone quits.
  void Run();

  // While paused no frames run, yet real time goes on. All three take effect with the next frame.
  void SetPaused(bool paused);
  void SetFocused(bool focused);
  void Quit();
  bool HasQuit() const;

  struct Parts;

 private:
  void Frame(int64_t realLength, int64_t gameLength);  // microseconds
  std::unique_ptr<Parts> parts_;
};

// Throws when none runs.
FrameLoop& GameLoop();

}  // namespace engine
