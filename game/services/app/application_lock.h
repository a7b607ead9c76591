// The lock that keeps all touches from the screens while the program is busy. Alerts lie above it.
//
//   const InputLock lock;
//   const Player player = co_await Ask(id);
//
// Each screen enters under one. game/ui/frame/lock_screen.h shows the lock.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/run/signal.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

// Locks as long as it lives, also in a task that fails or is dropped. Several do not disturb each other; an Unlock ends
// them all.
class InputLock {
 public:
  explicit InputLock(bool visibleIndicator = true, bool visibleBackground = true);
  InputLock(const InputLock&) = delete;
  ~InputLock();

 private:
  std::shared_ptr<void> hold_;
};

// The task under an InputLock of its own.
Task<> UnderLock(Task<> task);
template <class T>
Task<T> UnderLock(Task<T> task) {
  const InputLock lock;
  co_return co_await task;
}

// Lets the player touch something in the midst: the InputLocks rest as long as it lives, and those whose work still
// goes on lock again. Each alert and each modal brings one along.
class LockPause {
 public:
  LockPause();
  LockPause(const LockPause&) = delete;
  ~LockPause();

 private:
  std::vector<std::weak_ptr<void>> holds_;
};

namespace ApplicationLock {

// For a lock that does not end with a task, such as one that lasts until the scene has changed. It is a flag, not a
// counter. Unlock ends all locks, also those of the tasks that go on: from here on the player may touch.
void Lock(bool visibleIndicator = true, bool visibleBackground = true);
void Unlock();
void EndLock();  // ends Lock alone, and no InputLock
bool IsLocked();
bool IsBackgroundVisible();  // the lock dims the screen
[[nodiscard]] Subscription OnChange(std::function<void()> callback);

// The sign that the program is busy, without touching the lock.
void ShowIndicator();
void HideIndicator();

// During the start a footer on that screen tells the number of the stage, so that players can report where it stopped.
// Without a footer nothing changes.
void SetProgressOnLockStage(int progress);
int LastProgress();  // the last stage that was shown

// How the footer hears of each stage; an empty function when it goes.
void SetFooter(std::function<void(int progress)> show);

}  // namespace ApplicationLock
}  // namespace game
