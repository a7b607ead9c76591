#include "game/services/app/application_lock.h"

#include <utility>

#include "engine/run/loop_state.h"

namespace game::ApplicationLock {
namespace {

struct State {
  std::function<void(int)> showInFooter;
  int lastProgress = 0;
};

}  // namespace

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
