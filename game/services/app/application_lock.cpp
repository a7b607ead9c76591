/*
 * Keeps two kinds of lock side by side: one flag for Lock, and a list with a weak pointer for each
 * InputLock. Input is locked while the flag is set or the list has an entry. Locking and unlocking
 * end in ShowLocked, which tells the subscribers and then switches the device's indicator.
 * LockPause takes the list away for a while and puts back what is still alive.
 */
#include "game/services/app/application_lock.h"

#include <utility>

#include "engine/run/frame_loop.h"
#include "engine/run/loop_state.h"
#include "game/base/device/native_indicator.h"

namespace game {
namespace {

struct LockState {
  bool isLocked = false, isBackgroundVisible = true;
  std::vector<std::weak_ptr<void>> holds;  // of the InputLocks
  Signal changed;
  std::function<void(int)> showInFooter;
  int lastProgress = 0;
};

void ShowLocked(bool isBackgroundVisible, bool hasIndicator) {
  LockState& state = LoopState<LockState>();
  state.isBackgroundVisible = isBackgroundVisible;
  state.changed.Raise();
  if (GameLoop().HasQuit()) return;  // the device is gone before the last tasks are
  hasIndicator ? ApplicationLock::ShowIndicator() : ApplicationLock::HideIndicator();
}

}  // namespace

InputLock::InputLock(bool visibleIndicator, bool visibleBackground) : hold_(std::make_shared<bool>()) {
  LoopState<LockState>().holds.push_back(hold_);
  ShowLocked(visibleBackground, visibleIndicator);
}

InputLock::~InputLock() {
  // The member still exists in the destructor's body, so its own entry can be found by comparing
  // pointers.
  const auto isOwn = [this](const std::weak_ptr<void>& hold) { return hold.lock() == hold_; };
  // Nothing is erased if an Unlock has cleared the list or a LockPause holds it. Then this lock
  // has no say any more and leaves later ones alone. Of two locks, the first to go leaves the
  // screen locked.
  if (std::erase_if(LoopState<LockState>().holds, isOwn) > 0 && !ApplicationLock::IsLocked()) ApplicationLock::Unlock();
}

Task<> UnderLock(Task<> task) {
  const InputLock lock;
  co_await task;
}

// Only the InputLocks are taken out. A lock set by the flag stays on throughout the pause.
LockPause::LockPause() : holds_(std::exchange(LoopState<LockState>().holds, {})) {
  if (!holds_.empty() && !ApplicationLock::IsLocked()) ApplicationLock::Unlock();
}

LockPause::~LockPause() {
  // Entries whose InputLock ended during the pause have expired. The rest join those that were
  // added meanwhile.
  std::erase_if(holds_, [](const std::weak_ptr<void>& hold) { return hold.expired(); });
  if (holds_.empty()) return;
  auto& holds = LoopState<LockState>().holds;
  holds.insert(holds.end(), holds_.begin(), holds_.end());
  // The list does not record how each lock wanted to look, so they come back with background and
  // indicator.
  ShowLocked(true, true);
}

namespace ApplicationLock {

void Lock(bool visibleIndicator, bool visibleBackground) {
  LoopState<LockState>().isLocked = true;
  ShowLocked(visibleBackground, visibleIndicator);
}

void Unlock() {
  LoopState<LockState>().isLocked = false;
  LoopState<LockState>().holds.clear();
  ShowLocked(true, false);
}

void EndLock() {
  LoopState<LockState>().isLocked = false;
  // With the flag down, IsLocked speaks for the InputLocks alone. If one remains, the display
  // stays as it is.
  if (!IsLocked()) Unlock();
}

bool IsLocked() {
  const LockState& state = LoopState<LockState>();
  return state.isLocked || !state.holds.empty();
}

bool IsBackgroundVisible() {
  return LoopState<LockState>().isBackgroundVisible;
}

Subscription OnChange(std::function<void()> callback) {
  return LoopState<LockState>().changed.Subscribe(std::move(callback));
}

void ShowIndicator() {
  NativeIndicatorUtils::Appear();
}

void HideIndicator() {
  NativeIndicatorUtils::Disappear();
}

void SetProgressOnLockStage(int progress) {
  LockState& state = LoopState<LockState>();
  // Without a footer the stage is not remembered either, so LastProgress keeps to what was shown.
  if (!state.showInFooter) return;
  state.lastProgress = progress;
  state.showInFooter(progress);
}

int LastProgress() {
  return LoopState<LockState>().lastProgress;
}

void SetFooter(std::function<void(int)> show) {
  LoopState<LockState>().showInFooter = std::move(show);
}

}  // namespace ApplicationLock
}  // namespace game
