// The settings that belong to the device and not to a player. They outlast a change of account and the clearing of the
// caches. A burst of changes is written once, shortly after the last.
#pragma once

#include <optional>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// The entries of the settings screen.
NAMED_ENUM(UserSetting, UNKNOWN, OPERATING_PUSH_NOTIFICATION, BATTLE, MOVIE, BATTLE_EFFECT, BGM, SE, VOICE, VIBRATION,
           STAMP, OPEN_SETTINGS, MOVIE_SOUND, CUSTOM_BATTLE_INVITE_PUSH, LIKE_SHOW, POWERUP_SUCCESS, TURN_VIBRATION);

//   if (DeviceSetting::VibrationEnabled()) ...
//   DeviceSetting::BGMVolume.Set(0.5f);
namespace DeviceSetting {

struct Switch {
  std::string_view Key;
  bool Default;

  bool operator()() const;
  void Set(bool value) const;
};

// From 0 to 1.
struct Volume {
  std::string_view Key;

  float operator()() const;
  void Set(float value) const;
};

inline constexpr Switch MovieEnabled{"movie", true};
inline constexpr Switch BattleEffectEnabled{"battleEffect", true};
inline constexpr Switch VibrationEnabled{"vibration", true};
inline constexpr Switch StampEnabled{"stamp", true};
inline constexpr Switch ExcitementEnabled{"audience", true};
inline constexpr Switch TurnVibrationEnabled{"turn_vibration", false};

inline constexpr Volume BGMVolume{"bgm_volume"};
inline constexpr Volume SEVolume{"se_volume"};
inline constexpr Volume VoiceVolume{"voice_volume"};
inline constexpr Volume MovieSoundVolume{"movie_sound_volume"};

void Set(std::string_view key, std::optional<std::string_view> value);  // nothing: back to the default

}  // namespace DeviceSetting
}  // namespace game
