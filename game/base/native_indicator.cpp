/*
 * Shows and hides the device's busy sign, with one flag for whether it is up. Only AppearBlack and
 * Disappear consult the flag; Appear calls the device each time.
 */
#include "game/base/native_indicator.h"

#include <utility>

#include "engine/device/platform.h"
#include "game/base/names.h"

namespace game::NativeIndicatorUtils {
namespace {

bool isThere = false;

void Show(bool isBlack) {
  isThere = true;
  GamePlatform().device->ShowIndicator(isBlack);
}

}  // namespace

void Appear() {
  Show(false);
}

void AppearBlack() {
  if (!isThere) Show(true);
}

void Disappear() {
  if (std::exchange(isThere, false)) GamePlatform().device->HideIndicator();
}

bool IsAnimating() {
  return isThere;
}

}  // namespace game::NativeIndicatorUtils
