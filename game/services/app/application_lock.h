// The lock that keeps all touches from the screens while the program is busy. Alerts lie above it.
//
// It is one flag, not a counter: the first Unlock ends any number of locks. game/ui/frame/lock_screen.h shows it.
#pragma once

#include <functional>

#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game::ApplicationLock {

void Lock(bool visibleIndicator = true, bool visibleBackground = true);
void Unlock();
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

}  // namespace game::ApplicationLock
