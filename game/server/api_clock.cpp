/*
 * Estimates the server's time between its answers, in milliseconds. ChangeLastServerTime sets the
 * base, and a routine moves the time on each second and tells the subscribers. Now therefore
 * advances in steps, not continuously.
 */
#include "game/server/api_clock.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/date_time_utils.h"
#include "game/base/engine_utils.h"

namespace game::APIClock {
namespace {

struct State {
  double lastServerTime = 0, now = 0;
  double fromTime = 0;  // the real time at which the last answer came, in seconds
  bool isTicking = false;
  Signal tick;
};

State& Clock() {
  return LoopState<State>();
}

Steps Tick() {
  while (true) {
    co_yield WaitForSeconds(1);
    State& clock = Clock();
    // Counted from the base, so late ticks add no error: 5000 and 3 seconds give 8000.
    clock.now = clock.lastServerTime + (GameTime().RealtimeSinceStartup() - clock.fromTime) * 1000;
    clock.tick.Raise();
  }
}

void StartTicking() {
  // The exchange returns the old flag, so only the first call starts a routine.
  if (!std::exchange(Clock().isTicking, true)) EngineUtils::StartAsyncRoutine(Tick());
}

}  // namespace

double Now() {
  return Clock().now;
}

double LastServerTime() {
  return Clock().lastServerTime;
}

void ChangeLastServerTime(double serverTime) {
  State& clock = Clock();
  clock.lastServerTime = clock.now = serverTime;
  clock.fromTime = GameTime().RealtimeSinceStartup();
  StartTicking();
}

int Year() {
  return DateTimeUtils::FromUnixTime(Now()).Year();
}

Subscription RegisterTickEvent(std::function<void(double)> handler) {
  StartTicking();
  return Clock().tick.Subscribe([handler = std::move(handler)] { handler(Now()); });
}

}  // namespace game::APIClock
