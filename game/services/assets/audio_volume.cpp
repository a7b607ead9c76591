/*
 * Stores a volume given in percent, applies it to its channel and starts the matching sample. The
 * film's sample changes the voices' volume for a while, so both its normal end and Destroy put the
 * stored one back.
 */
#include "game/services/assets/audio_volume.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace game {

const DeviceSetting::Volume& VolumeOf(UserSetting setting) {
  if (setting == UserSetting::BGM) return DeviceSetting::BGMVolume;
  if (setting == UserSetting::SE) return DeviceSetting::SEVolume;
  if (setting == UserSetting::VOICE) return DeviceSetting::VoiceVolume;
  if (setting == UserSetting::MOVIE_SOUND) return DeviceSetting::MovieSoundVolume;
  throw std::invalid_argument(std::string(EnumName(setting)) + " is no volume.");
}

void AudioVolumeUseCase::SetAudioVolume(UserSetting setting, float percent) {
  // 45 becomes 0.45, and 150 becomes 1. A setting that is no volume throws here, before anything
  // is changed.
  VolumeOf(setting).Set(std::clamp(percent / 100, 0.0f, 1.0f));
  const float level = VolumeOf(setting)();
  switch (setting) {
    case UserSetting::BGM:
      AudioUtils::SetBGMVolume(level);
      break;
    case UserSetting::SE:
      AudioUtils::SetSEVolume(level);
      samples_.PlaySE();
      break;
    case UserSetting::VOICE:
      AudioUtils::SetVoiceVolume(level);
      samples_.PlayVoice();
      break;
    case UserSetting::MOVIE_SOUND:
      movieSound_ = SetMovieSound(level);
      break;
    default:
      break;
  }
}

// The sample of a film's sound is a voice, and borrows the voices' channel.
Task<> AudioVolumeUseCase::SetMovieSound(float level) {
  AudioUtils::SetVoiceVolume(level);
  co_await samples_.PlayMovieSound();
  // Read only now, so a voice volume changed during the sample is the one that returns.
  AudioUtils::SetVoiceVolume(DeviceSetting::VoiceVolume());
}

void AudioVolumeUseCase::Destroy() {
  if (std::exchange(movieSound_, {})) AudioUtils::SetVoiceVolume(DeviceSetting::VoiceVolume());
  samples_.StopAllAudios();
  samples_.UnloadAudio();
}

}  // namespace game
