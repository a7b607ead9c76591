// What kind of device this is. In the vector screens a tablet is one whose picture is less than half as high again as
// wide.
#pragma once

namespace game::EngineUtils {

enum class OSType {
  EDITOR = 0,  // a computer
  EDITOR_TABLET = 1,
  EDITOR_TABLET_RATIO_4_BY_3 = 2,
  IOS = 3,
  IPAD = 4,
  IPAD_RATIO_4_BY_3 = 5,
  ANDROID = 6,
  ANDROID_TABLET = 7,
  ANDROID_TABLET_RATIO_4_BY_3 = 8,
};

OSType GetOSType();
bool IsTablet();
bool IsIPhone();
bool IsAndroid();

void ScreenSleepTimeOut(int seconds);  // -1: the screen stays on, -2: as the device is set

}  // namespace game::EngineUtils
