/*
 * Holds a running estimate of the server's time between its answers. An answer sets the base, and
 * a ticker on a scene object adds the real time that has passed since, once per second, then calls
 * the subscribers. Readers get the stored value, so it moves in steps.
 */
#include "game/services/server/api_clock.h"

#include "engine/run/component.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/happened.h"

namespace game::APIClock {
namespace {

class Ticker;

struct ClockState {
  double lastServerTime = 0, now = 0;
  double fromTime = 0;  // the real time at which the last answer came, in seconds
  Handle<Ticker> ticker;
  Signal tick;
};

ClockState& Clock() {
  return LoopState<ClockState>();
}

class Ticker : public Component {
  void OnCreate() override { StartRoutine(Tick()); }

  static Steps Tick() {
    while (true) {
      co_yield WaitForSeconds(1);
      ClockState& clock = Clock();
      // Server time is in milliseconds and real time in seconds: a base of 10000 taken at 50 s
      // gives 13000 at 53 s. It is stored before Raise(), so handlers read the new value.
      clock.now = clock.lastServerTime + (GameTime().RealtimeSinceStartup() - clock.fromTime) * 1000;
      clock.tick.Raise();
    }
  }
};

void StartTicking() {
  // One living ticker is enough; a second would raise every tick twice.
  if (Clock().ticker) return;
  SceneObject& object = SceneObject::Create("_APIClock_");
  object.KeepAcrossLoads();
  Clock().ticker = &object.AddComponent<Ticker>();
}

}  // namespace

double Now() {
  return Clock().now;
}

double Happened(double moment) {
  return Now() > 0 ? game::Happened(moment, Now()) : moment;  // nobody has told the time yet
}

double LastServerTime() {
  return Clock().lastServerTime;
}

void ChangeLastServerTime(double serverTime) {
  ClockState& clock = Clock();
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
