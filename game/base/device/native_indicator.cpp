/*
 * Shows and hides the device's busy sign and remembers in the loop state whether one is up. This
 * is a flag, not a count: a single Disappear ends any number of Appear calls.
 */
#include "game/base/device/native_indicator.h"

#include <utility>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/names.h"

namespace game::NativeIndicatorUtils {
namespace {

struct IndicatorState {
  bool isThere = false;
};

bool& IsThere() {
  return LoopState<IndicatorState>().isThere;
}

void Show(bool isBlack) {
  IsThere() = true;
  GamePlatform().device->ShowIndicator(isBlack);
}

}  // namespace

void Appear() {
  Show(false);
}

void AppearBlack() {
  if (!IsThere()) Show(true);
}

void Disappear() {
  // The flag is cleared as it is read, so a second call does not reach the device.
  if (std::exchange(IsThere(), false)) GamePlatform().device->HideIndicator();
}

bool IsAnimating() {
  return IsThere();
}

}  // namespace game::NativeIndicatorUtils
