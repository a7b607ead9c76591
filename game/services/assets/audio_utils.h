// How the program uses its sounds: banks by their type, music, voices and volumes.
#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/services/assets/audio_banks.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"

namespace game {

namespace AudioUtils {

// --- Banks. Each load is one use, to be given back.

inline std::shared_ptr<AudioLoadBankOperation> LoadBank(AudioBankType bank) {
  return AudioManager::LoadBankAsync(GetBankName(bank));
}
inline void UnloadBank(AudioBankType bank) {
  AudioManager::UnloadBank(GetBankName(bank));
}
std::shared_ptr<AudioLoadBanksOperation> LoadBanks(std::vector<std::string> bankNames);
std::shared_ptr<AudioLoadBanksOperation> LoadBanks(std::initializer_list<AudioBankType> banks);
void UnloadBanks(const std::vector<std::string>& bankNames);
void UnloadBanks(std::initializer_list<AudioBankType> banks);

// What the first minutes need, wherever the player comes back to them. These stay.
std::shared_ptr<AudioLoadBanksOperation> LoadBanksOfFirstMinutes();

std::shared_ptr<AudioLoadBankOperation> LoadMainVoiceBank(std::string_view charaId);
void UnloadMainVoiceBank(std::string_view charaId);
std::shared_ptr<AudioLoadBanksOperation> LoadBattleVoiceBanks(const std::vector<std::string>& voiceIds);
void UnloadBattleVoiceBanks(const std::vector<std::string>& voiceIds);

// Of "a.Voice_01" the bank is "Voice_01" and the sound "voice01"; without a point nothing is found.
std::shared_ptr<AudioLoadBankOperation> LoadTitleCall(std::string_view titleCallName);
void UnloadTitleCall(std::string_view titleCallName);
Handle<AudioSource> PlayTitleCall(std::string_view titleCallName);

// --- Music

Handle<AudioSource> PlayBGM(std::string_view name);  // in place of any other; goes on when it plays already
Steps StopAndPlayBGM(std::string name);              // the same, but the next begins only in silence
inline Steps StopBGM() {
  return AudioManager::StopAudioSourcesWithType(AudioType::BGM);
}
inline bool IsPlayingBGM() {
  return AudioManager::IsPlayingWithType(AudioType::BGM);
}
std::string GetPlayingBGMName();  // empty: there is none
// Changes the volume of all music, step by step.
Task<> FadeBGMVolume(float from, float to, float duration);

// --- Sound effects and voices

inline Steps StopSE() {
  return AudioManager::StopAudioSourcesWithType(AudioType::SE);
}
inline Steps StopVoice() {
  return AudioManager::StopAudioSourcesWithType(AudioType::VOICE);
}
inline bool IsPlayingVoice() {
  return AudioManager::IsPlayingWithType(AudioType::VOICE);
}
std::string VoiceAudioName(std::string_view voiceId, std::string_view voiceType);
Handle<AudioSource> PlayBattleVoice(std::string_view voiceId, std::string_view voiceType);
Handle<AudioSource> PlayMainVoice(std::string_view voiceId);
// One of the first `count` sounds of the character's main bank, never the same twice in a row if there is another.
Handle<AudioSource> PlayRandomMainVoice(std::string_view voiceId, int count);
Handle<AudioSource> PlayDiagnosisVoice(int resultId, bool isDecision);

// --- Volumes

inline constexpr float DEFAULT_VOLUME = 1;
inline void SetBGMVolume(float volume) {
  AudioManager::SetVolume(AudioType::BGM, volume);
}
inline void SetSEVolume(float volume) {
  AudioManager::SetVolume(AudioType::SE, volume);
}
inline void SetVoiceVolume(float volume) {
  AudioManager::SetVolume(AudioType::VOICE, volume);
}
inline void MuteBGM(bool isMute) {
  AudioManager::SetMute(AudioType::BGM, isMute);
}
inline void MuteSE(bool isMute) {
  AudioManager::SetMute(AudioType::SE, isMute);
}
inline void MuteVOICE(bool isMute) {
  AudioManager::SetMute(AudioType::VOICE, isMute);
}
void MuteAll(bool isMute);

}  // namespace AudioUtils

// The home screen's music and background of these days.
namespace HomeBGM {
std::string Current();
}
namespace HomeBgTexture {
std::string Current();
}

// Calls out the title, once the player has finished the first steps of the game.
namespace TitleCallPlayer {
void Start();
}

// The samples on the screen of the volume settings. They end with it.
class AudioVolumeSamplePlayer {
 public:
  static constexpr std::string_view VOICE_BANK = "g5892c", VOICE_NAME = "g5892c_detail";

  Task<> LoadAudio();
  void UnloadAudio();
  void PlaySE();  // one at a time
  void PlayVoice();
  void StopVoice();
  Task<> PlayMovieSound();  // ends with the sound
  void StopAllAudios();

 private:
  bool HasVoice() const;  // who is quick moves a slider before it has come

  std::shared_ptr<AudioLoadBankOperation> voice_;
  Handle<AudioSource> voiceAudioSource_, movieSoundSource_, seSource_;
};

}  // namespace game
