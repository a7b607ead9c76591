/*
 * Fills a volume slider from the stored setting and passes later changes on.
 */
#include "game/ui/widgets/input/volume_slider.h"

#include <utility>

#include "engine/canvas/controls.h"
#include "game/services/assets/audio_volume.h"

namespace game {

void ConnectVolume(Slider& slider, UserSetting setting,
                   std::function<void(UserSetting setting, float percent)> change) {
  slider.maxValue = 100;
  // A stored 0.5 shows as 50; no notice is given, since nobody has changed it.
  slider.SetValueWithoutNotify(VolumeOf(setting)() * slider.maxValue);
  slider.onValueChanged = [change = std::move(change), setting](float percent) { change(setting, percent); };
}

}  // namespace game
