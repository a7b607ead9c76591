// What a slider of a volume does: it stores the volume, applies it, and plays a sample at the new level.
#pragma once

#include "game/services/app/device_setting.h"
#include "game/services/assets/audio_utils.h"

namespace game {

// Throws for a setting that is no volume.
const DeviceSetting::Volume& VolumeOf(UserSetting setting);

class AudioVolumeUseCase {
 public:
  AudioVolumeUseCase() = default;
  AudioVolumeUseCase(const AudioVolumeUseCase&) = delete;

  Task<> LoadSampleAudio() { return samples_.LoadAudio(); }
  void SetAudioVolume(UserSetting setting, float percent);
  void StopVoice() { samples_.StopVoice(); }
  void Destroy();

 private:
  Task<> SetMovieSound(float level);

  AudioVolumeSamplePlayer samples_;
  Task<> movieSound_;
};

}  // namespace game
