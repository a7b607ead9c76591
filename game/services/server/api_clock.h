// The time of the game server, in milliseconds since 1970. It follows the server's answers, not the device's clock.
#pragma once

#include <functional>

#include "engine/run/signal.h"
#include "game/base/names.h"
#include "game/base/time/session_period.h"

namespace game::APIClock {

double Now();  // 0 until the first answer; goes on once per second
double LastServerTime();
void ChangeLastServerTime(double serverTime);  // what an answer says
int Year();
double Happened(double moment);  // one that was noted down; 0 when it never was

using game::IsInSession;
inline bool IsInSession(double from, double to) {
  return IsInSession(from, to, Now());
}

// Every second, for count-downs.
[[nodiscard]] Subscription RegisterTickEvent(std::function<void(double now)> handler);

}  // namespace game::APIClock
