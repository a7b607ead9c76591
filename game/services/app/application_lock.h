// The screen that covers everything while the program is busy.
#pragma once

#include <functional>

#include "game/base/names.h"

namespace game::ApplicationLock {

// During the start a footer on that screen tells the number of the stage, so that players can report where it stopped.
// Without a footer nothing changes.
void SetProgressOnLockStage(int progress);
int LastProgress();  // the last stage that was shown
void SetLastProgress(int progress);

// How the footer hears of each stage; an empty function when it goes.
void SetFooter(std::function<void(int progress)> show);

}  // namespace game::ApplicationLock
