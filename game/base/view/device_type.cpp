/*
 * Classifies the device by platform and picture shape. GetOSType adds the shape, 0 to 2, to the
 * first value of a platform's group; IsTablet undoes this with % 3, so the enum must keep its
 * groups of three.
 */
#include "game/base/view/device_type.h"

#include "engine/device/platform.h"
#include "engine/draw/window.h"
#include "game/base/names.h"

namespace game::EngineUtils {

OSType GetOSType() {
  if (IsIPhone()) return OSType::IOS;
  float ratio = static_cast<float>(GameScreen().Height()) / static_cast<float>(GameScreen().Width());
  // Android at 1.4 gives 6 + 1, ANDROID_TABLET.
  int shape = ratio < 1.3333333f ? 2 : ratio < 1.5f ? 1 : 0;
  return static_cast<OSType>(static_cast<int>(IsAndroid() ? OSType::ANDROID : OSType::EDITOR) + shape);
}

bool IsTablet() {
  return static_cast<int>(GetOSType()) % 3 != 0;
}

bool IsIPhone() {
  return GamePlatform().device->GetKind() == Device::Kind::IPhone;
}
bool IsAndroid() {
  return GamePlatform().device->GetKind() == Device::Kind::Android;
}

void ScreenSleepTimeOut(int seconds) {
  GamePlatform().device->SetSleepTimeout(seconds);
}

}  // namespace game::EngineUtils
