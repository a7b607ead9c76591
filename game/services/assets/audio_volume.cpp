#include "game/services/assets/audio_volume.h"

#include <algorithm>

namespace game {

void AudioVolumeUseCase::SetAudioVolume(UserSetting setting, float volume) {
  const float level = std::clamp(volume / 100, 0.0f, 1.0f);
  switch (setting) {
    case UserSetting::BGM:
      DeviceSetting::BGMVolume.Set(level);
      AudioUtils::SetBGMVolume(level);
      break;
    case UserSetting::SE:
      DeviceSetting::SEVolume.Set(level);
      AudioUtils::SetSEVolume(level);
      samples_.PlaySE();
      break;
    case UserSetting::VOICE:
      DeviceSetting::VoiceVolume.Set(level);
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
  DeviceSetting::MovieSoundVolume.Set(level);
  AudioUtils::SetVoiceVolume(level);
  Task<> sample = samples_.PlayMovieSound();
  co_await sample;
  AudioUtils::SetVoiceVolume(DeviceSetting::VoiceVolume());
}

void AudioVolumeUseCase::Destroy() {
  if (std::exchange(movieSound_, {})) AudioUtils::SetVoiceVolume(DeviceSetting::VoiceVolume());
  samples_.StopAllAudios();
  samples_.UnloadAudio();
}

}  // namespace game
