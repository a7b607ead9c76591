// Calls after a delay, and flags that routines wait for.
#pragma once

#include <functional>
#include <memory>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

namespace Timer {

// Calls back once after that much game time, never within this call, across scene changes. Ids begin at 1.
int SetTimeout(float milliseconds, std::function<void()> callback);
void ClearTimeout(int id);  // does nothing for an id that has fired or never was

}  // namespace Timer

// Opens once and stays open. Copies are the same flag.
class TimeKeeper {
 public:
  void Complete() { *isComplete_ = true; }
  bool IsComplete() const { return *isComplete_; }
  Steps Wait() const;
  // Ends after one frame and opens the flag that many seconds of real time later.
  Steps ReserveCompletionAfterSeconds(float seconds) const;

 private:
  std::shared_ptr<bool> isComplete_ = std::make_shared<bool>(false);
};

}  // namespace game
