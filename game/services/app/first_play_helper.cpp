#include "game/services/app/first_play_helper.h"

#include "engine/run/loop_state.h"

namespace game::FirstPlayHelper {
namespace {

struct State {
  FirstPlayStatus status = FirstPlayStatus::UNKNOWN;
};

}  // namespace

FirstPlayStatus Status() {
  return LoopState<State>().status;
}

void SetStatus(FirstPlayStatus status) {
  LoopState<State>().status = status;
}

}  // namespace game::FirstPlayHelper
