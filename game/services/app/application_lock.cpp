#include "game/services/app/application_lock.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/device/native_indicator.h"

namespace game::ApplicationLock {
namespace {

struct LockState {
  bool isLocked = false, isBackgroundVisible = true;
  Signal changed;
  std::function<void(int)> showInFooter;
  int lastProgress = 0;
};

void Set(bool isLocked, bool isBackgroundVisible) {
  LockState& state = LoopState<LockState>();
  state.isLocked = isLocked;
  state.isBackgroundVisible = isBackgroundVisible;
  state.changed.Raise();
}

}  // namespace

void Lock(bool visibleIndicator, bool visibleBackground) {
  Set(true, visibleBackground);
  visibleIndicator ? ShowIndicator() : HideIndicator();
}

void Unlock() {
  Set(false, true);
  HideIndicator();
}

bool IsLocked() {
  return LoopState<LockState>().isLocked;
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

}  // namespace game::ApplicationLock
