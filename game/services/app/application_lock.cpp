#include "game/services/app/application_lock.h"

#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/native_indicator.h"

namespace game::ApplicationLock {
namespace {

struct State {
  bool isLocked = false, isBackgroundVisible = true;
  Signal changed;
  std::function<void(int)> showInFooter;
  int lastProgress = 0;
};

void Set(bool isLocked, bool isBackgroundVisible) {
  State& state = LoopState<State>();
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
  return LoopState<State>().isLocked;
}

bool IsBackgroundVisible() {
  return LoopState<State>().isBackgroundVisible;
}

Subscription OnChange(std::function<void()> callback) {
  return LoopState<State>().changed.Subscribe(std::move(callback));
}

void ShowIndicator() {
  NativeIndicatorUtils::Appear();
}

void HideIndicator() {
  NativeIndicatorUtils::Disappear();
}

void SetProgressOnLockStage(int progress) {
  State& state = LoopState<State>();
  if (!state.showInFooter) return;
  state.lastProgress = progress;
  state.showInFooter(progress);
}

int LastProgress() {
  return LoopState<State>().lastProgress;
}

void SetLastProgress(int progress) {
  LoopState<State>().lastProgress = progress;
}

void SetFooter(std::function<void(int)> show) {
  LoopState<State>().showInFooter = std::move(show);
}

}  // namespace game::ApplicationLock
