/*
 * Reads and writes the device's switches and volumes through one JSON file, held in memory by
 * SettingsFile. Its constructor converts older entries on first use. A write changes the memory at
 * once, so reads see it immediately, and the file follows after 0.2 seconds.
 */
#include "game/services/app/device_setting.h"

#include <algorithm>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/run/loop_state.h"
#include "engine/run/task.h"
#include "game/services/app/app_cache.h"

namespace game::DeviceSetting {
namespace {

constexpr const char* VOLUMES_ARE_SHARES = "volumes_are_shares";  // and no hundredths of them
constexpr float SILENCE = 0.01f;  // what is less: more than 40 decibels below the full volume

class SettingsFile {
 public:
  SettingsFile() {
    // Earlier versions had switches where there are volumes now.
    for (const std::string sound : {"bgm", "voice", "se", "movie_sound"}) {
      // A missing switch counts as on. One that was off is emptied after being read, so that it
      // does not silence its volume again in a later run.
      if (Read(sound, true)) continue;
      Write(sound, {});
      Write(sound + "_volume", "0");
    }
    // The settings' page of another stored a hundredth of what it showed: its full volume was 0.01.
    if (Read(VOLUMES_ARE_SHARES, false)) return;
    for (const Volume& volume : {BGMVolume, SEVolume, VoiceVolume, MovieSoundVolume}) {
      const float stored = Read(volume.Key, 1.0f);
      // 0.005 becomes 0.5, and 0.01 becomes 1. Zero stays silent, and anything larger must be a
      // share already.
      if (stored <= 0 || stored > SILENCE) continue;
      Write(volume.Key, NumberText(std::min(stored * 100, 1.0f)));
      // Marks the file as converted: a 0.0001 that became 0.01 would otherwise be multiplied again
      // at the next start.
      Write(VOLUMES_ARE_SHARES, "True");
    }
  }
  ~SettingsFile() {
    // A change still waiting for its delay would be lost with the task.
    if (pendingWrite_ && !pendingWrite_.IsDone()) Save();
  }

  template <class T>
  T Read(std::string_view key, T defaultValue) const {
    return TryReadNumber<T>(values_[key].Value()).value_or(defaultValue);
  }

  void Write(std::string_view key, JsonNode value) {
    values_.Set(key, std::move(value));
    // Replaces the task that was waiting, so the delay starts anew with each change.
    pendingWrite_ = SaveSoon();
  }

 private:
  Task<> SaveSoon() {
    co_await Delay(0.2f);
    Save();
  }
  void Save() const { AppCache::Save(path_, values_.Write()); }

  // Must stay declared before values_, whose initialiser reads it.
  const std::string path_ = AppCache::GetDevicePersistancePath("user_setting.json");
  JsonNode values_ = AppCache::RestoreObject(path_);
  Task<> pendingWrite_;
};

}  // namespace

bool Switch::operator()() const {
  return LoopState<SettingsFile>().Read(Key, Default);
}

void Switch::Set(bool value) const {
  DeviceSetting::Set(Key, value ? "True" : "False");
}

float Volume::operator()() const {
  const float volume = LoopState<SettingsFile>().Read(Key, 1.0f);
  // A number out of range, or NaN, which fails both comparisons, gives the full volume.
  return volume >= 0 && volume <= 1 ? volume : 1;
}

void Volume::Set(float value) const {
  // Without the mark, a volume of 0.01 set here would be taken for an old full volume at the next
  // start.
  DeviceSetting::Set(VOLUMES_ARE_SHARES, "True");
  DeviceSetting::Set(Key, NumberText(value >= SILENCE ? value : 0));
}

void Set(std::string_view key, std::optional<std::string_view> value) {
  if (!key.empty()) LoopState<SettingsFile>().Write(key, value ? JsonNode(*value) : JsonNode());
}

}  // namespace game::DeviceSetting
