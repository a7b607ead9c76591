// How sounds are described before they become banks: the records of the tools that make content. The program itself
// plays none of this.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/base/names.h"
#include "game/services/assets/audio_banks.h"

namespace game {

enum class AudioResourceLoadType { BUFFER = 0, STREAM = 1 };
enum class AudioResourceFormat { WAVE = 0, OGG = 1 };

namespace AudioDefinition {
inline constexpr std::string_view AudioResourceFormatExtensions[] = {"wav", "ogg"};
constexpr std::string_view ToExtension(AudioResourceFormat format) {
  return AudioResourceFormatExtensions[static_cast<std::size_t>(format)];
}
constexpr AudioResourceFormat FromExtension(std::string_view extension) {  // in small letters; anything else is WAVE
  return extension == ToExtension(AudioResourceFormat::OGG) ? AudioResourceFormat::OGG : AudioResourceFormat::WAVE;
}
constexpr int ToChannelCount(AudioChannelType channels) {
  return static_cast<int>(channels) + 1;
}
}  // namespace AudioDefinition

// One sound.
struct AudioResourceSetting {
  AudioResourceLoadType loadType = AudioResourceLoadType::BUFFER;
  AudioResourceFormat format = AudioResourceFormat::WAVE;
  float startVolume = 0;
  bool loop = false, multiPlayable = false;
  AudioType audioType = AudioType::BGM;
  AudioChannelType channelType = AudioChannelType::MONO;
  std::string ducking, limitGroup;
  AudioBankType bank = AudioBankType::NONE;  // none: the dynamic one of the key
  AudioDynamicBankType dynamicBank = AudioDynamicBankType::NONE;
  std::string dynamicBankKey;
  std::string directory, description;

  std::string GetChannel() const { return MixerGroupOf(audioType, channelType); }
  bool useDynamicBank() const { return bank == AudioBankType::NONE; }
  std::string GetBankName() const {
    return useDynamicBank() ? game::GetBankName(dynamicBankKey, dynamicBank) : game::GetBankName(bank);
  }
};

// What concerns all sounds.
struct AudioGlobalSetting {
  struct GlobalConstants {
    int maxNodeCount = 0, maxStreams = 0;
    bool decodeAtLoading = false;
  } globalConstants;

  struct AudioMixGroup {
    std::string tag = "TAG";
    double startVolume = 1;
    int channelCount = 1;
  };
  struct AudioMixer {
    double startVolume = 1;
    std::vector<AudioMixGroup> audioMixGroups;
  } audioMixer;

  struct LimitGroup {
    std::string name;
    int limit = 0;
  };
  struct DuckingInfo {
    std::string name, target;
    int percentage = 0;
    float fadeIn = 0, fadeOut = 0;
  };
  struct AdditionalConfiguration {
    std::vector<LimitGroup> limitGroups;
    std::vector<DuckingInfo> duckingInfo;
  } additionalConfiguration;

  // One for each type and number of channels; done before the setting is written.
  void RebuildMixGroups() {
    audioMixer.audioMixGroups.clear();
    for (const EnumTable::Member& type : EnumTableOf(AudioType{}).Members()) {
      for (AudioChannelType channels : {AudioChannelType::MONO, AudioChannelType::STEREO}) {
        audioMixer.audioMixGroups.push_back({MixerGroupOf(static_cast<AudioType>(type.value), channels),
                                             audioMixer.startVolume, AudioDefinition::ToChannelCount(channels)});
      }
    }
  }
};

// The description of a bank as JSON.
struct AudioEventJSON {
  std::string name, channel, resourceName;
  double startVolume = 0, fadeTime = 0;
  std::string ducking, limitGroup;
  bool loop = false;
  int maxCount = 0;
};
struct AudioResourceJSON {
  std::string name, type, format;
  int channelCount = 0;
};
struct AudioBankJSON {
  std::string name;
  std::vector<AudioEventJSON> audioEvents;
  std::vector<AudioResourceJSON> audioResources;
};

}  // namespace game
