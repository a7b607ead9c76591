/*
 * Holds the one running frame loop and drives its frames. Run, Wake and the public Frame work out
 * a real and a game length and hand both to the private Frame, which calls the parts in a fixed
 * order. Other sources reach the parts through the free functions, which need a living loop,
 * except that CurrentLoop gives 0 without one.
 */
#include "engine/run/frame_loop.h"

#include <time.h>

#include <chrono>
#include <cmath>
#include <stdexcept>

#include "engine/run/frame_clock.h"
#include "engine/run/frame_parts.h"
#include "engine/run/loop_state.h"

namespace engine {
namespace {

constexpr FrameTime::Microseconds FIXED_STEP = 20'000;
// After a stall, such as a slow load, the game goes on where it was instead of jumping ahead.
constexpr FrameTime::Microseconds LONGEST_FRAME = 333'333;

FrameLoop* running = nullptr;
FrameLoop::Parts* runningParts = nullptr;
// Goes up when a loop is made and again while it is torn down, so a state kept under an earlier
// count no longer matches.
uint64_t loops = 0;

// It also passes while the device sleeps.
std::chrono::nanoseconds TimeSinceBoot() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

}  // namespace

FrameLoop& GameLoop() {
  if (!running) throw std::logic_error("no frame loop runs");
  return *running;
}
FrameLoop::Parts& LoopParts() {
  if (!runningParts) throw std::logic_error("no frame loop runs");
  return *runningParts;
}
uint64_t CurrentLoop() {
  return running ? loops : 0;
}
void KeepWithLoop(std::shared_ptr<void> state) {
  LoopParts().services.push_back(std::move(state));
}
FrameTime& GameTime() {
  return LoopParts().time;
}
Scenes& GameScenes() {
  return LoopParts().world.scenes;
}
Workers& GameWorkers() {
  return LoopParts().workers;
}
std::shared_ptr<HandOver> MainThread() {
  return LoopParts().mainThread;
}

FrameTime::Microseconds FrameTime::ToMicroseconds(double seconds) {
  // Rounds to the nearest microsecond: a sixtieth of a second becomes 16,667.
  return std::llround(seconds * 1e6);
}
void FrameTime::SetUnixTime(double milliseconds) {
  utc_ = std::llround(milliseconds * 1000);
}

FrameLoop::FrameLoop(int workerThreads) {
  if (running) throw std::logic_error("a frame loop runs already");
  parts_ = std::make_unique<Parts>(workerThreads);
  // Set once Parts is complete: if making it throws, no loop counts as running.
  running = this;
  runningParts = parts_.get();
  ++loops;
}

FrameLoop::~FrameLoop() {
  // LoopParts must still answer while the scenes, tasks, routines and services go, so running and
  // runningParts are cleared last.
  parts_->world.Clear();
  parts_->tasks.Clear();
  parts_->routines.Clear();
  ++loops;  // whoever asks for a state now gets a new one instead of one that is gone
  while (!parts_->services.empty()) {
    // Leaves the list before it is released at the end of the pass, so a destructor may call
    // KeepWithLoop; what that adds is released next.
    auto newest = std::move(parts_->services.back());
    parts_->services.pop_back();
  }
  parts_->mainThread->Close();
  parts_.reset();
  running = nullptr;
  runningParts = nullptr;
}

Subscription FrameLoop::On(Stage stage, std::function<void()> callback) {
  Signal& signal = stage == Stage::INPUT ? parts_->input : stage == Stage::ANIMATE ? parts_->animate : parts_->render;
  return signal.Subscribe(std::move(callback));
}

void FrameLoop::SetPaused(bool paused) {
  parts_->wantsPause = paused;
}
void FrameLoop::SetFocused(bool focused) {
  parts_->wantsFocus = focused;
}
void FrameLoop::Quit() {
  parts_->wantsQuit = true;
}
bool FrameLoop::HasQuit() const {
  return parts_->hasQuit;
}

void FrameLoop::Frame(float seconds) {
  FrameTime::Microseconds length = FrameTime::ToMicroseconds(seconds);
  // No clock is read here, so the UTC time is moved along by the same length.
  parts_->time.utc_ += length;
  Frame(length, length);
}

void FrameLoop::Wake(double secondsSlept) {
  const FrameTime::Microseconds length = FrameTime::ToMicroseconds(secondsSlept);
  parts_->time.utc_ += length;
  // After 10 s asleep the real length is 10,000,000 and the game length 333,333.
  Frame(length, std::min(length, LONGEST_FRAME));
}

void FrameLoop::Run() {
  std::chrono::nanoseconds last = TimeSinceBoot();
  FrameClock clock;
  while (!HasQuit()) {
    FrameTime& time = parts_->time;
    clock.AwaitFrame(time.targetFrameRate_);
    const std::chrono::nanoseconds now = TimeSinceBoot();
    FrameTime::Microseconds length = std::chrono::duration_cast<std::chrono::microseconds>(now - last).count();
    last = now;
    auto utc = std::chrono::system_clock::now().time_since_epoch();
    time.utc_ = std::chrono::duration_cast<std::chrono::microseconds>(utc).count();
    Frame(length, std::min(length, LONGEST_FRAME));
  }
}

void FrameLoop::Frame(int64_t realLength, int64_t gameLength) {
  Parts& parts = *parts_;
  FrameTime& time = parts.time;
  World& world = parts.world;
  if (parts.hasQuit) return;
  if (parts.isInFrame) throw std::logic_error("a frame cannot run within a frame");
  parts.isInFrame = true;
  // Resets the flag on the early returns for quit and pause and after a throw too; otherwise the
  // next frame would be refused.
  struct Leave {
    bool& isInFrame;
    ~Leave() { isInFrame = false; }
  } leave{parts.isInFrame};
  time.realTime_ += realLength;

  // Input comes first, so a quit, pause or change of focus that its callbacks ask for takes effect
  // in this same frame.
  parts.input.Raise();
  if (parts.wantsQuit) {
    // Set before the hooks run; later frames return at the top, so the hooks are told once.
    parts.hasQuit = true;
    return world.TellQuit();
  }
  // Compares wish and state once per frame: a change that is taken back before the next frame is
  // not told. The state is updated before the hooks run.
  if (parts.isFocused != parts.wantsFocus) world.TellFocus(parts.isFocused = parts.wantsFocus);
  if (parts.isPaused != parts.wantsPause) world.TellPause(parts.isPaused = parts.wantsPause);
  // Input and real time have had their turn by now; the frame count, game time and everything
  // below stand still.
  if (parts.isPaused) return;

  ++time.frameCount_;
  time.unscaledDelta_ = gameLength;
  time.unscaledTime_ += gameLength;
  // At a scale of 0.5 a length of 16,667 gives a delta_ of 8,334, while unscaledDelta_ stays
  // 16,667.
  time.delta_ = std::llround(static_cast<double>(gameLength) * time.timeScale_);
  time.time_ += time.delta_;

  parts.mainThread->Run();
  world.RunSceneChanges();
  world.RunStarts();
  // What is left over carries into the next frame: a rest of 15,000 and a delta of 16,667 make
  // 31,667, so one step runs and 11,667 stay. A short frame may run no step, a long one several.
  for (parts.fixedRest += time.delta_; parts.fixedRest >= FIXED_STEP; parts.fixedRest -= FIXED_STEP) {
    world.RunFixedUpdates();
  }
  world.RunUpdates();
  parts.routines.RunFrame();
  parts.tasks.RunFrame();
  parts.animate.Raise();
  world.RunLateUpdates();
  world.RunDestructions();
  parts.render.Raise();
  parts.routines.RunEndOfFrame();
  world.RunDestructions();
}

}  // namespace engine
