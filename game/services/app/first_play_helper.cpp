/*
 * Keeps the player's first-play status in loop state, where SetStatus replaces it and Status reads
 * it; it starts as UNKNOWN.
 */
#include "game/services/app/first_play_helper.h"

#include "engine/run/loop_state.h"

namespace game::FirstPlayHelper {
namespace {

struct FirstPlayState {
  FirstPlayStatus status = FirstPlayStatus::UNKNOWN;
};

}  // namespace

FirstPlayStatus Status() {
  return LoopState<FirstPlayState>().status;
}

void SetStatus(FirstPlayStatus status) {
  LoopState<FirstPlayState>().status = status;
}

}  // namespace game::FirstPlayHelper
