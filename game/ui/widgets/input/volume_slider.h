// The sliders of volumes, in the settings as in the menu of a battle.
#pragma once

#include <functional>

#include "game/base/names.h"

namespace engine {
class Slider;
}

namespace game {

enum class UserSetting;

// It shows the volume as it is stored, and from then on tells each change in percent, as AudioVolumeUseCase takes it.
void ConnectVolume(Slider& slider, UserSetting setting, std::function<void(UserSetting setting, float percent)> change);

}  // namespace game
