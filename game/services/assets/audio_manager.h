// The one place that plays sound. A sound is an event: a name that some loaded audio bank knows.
//
//   co_yield AudioUtils::LoadBank(AudioBankType::BATTLE_MAIN);
//   AudioManager::PlayAudioEvent(SE::PIECE_PLACE);
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/media/audio_source.h"
#include "engine/run/routine.h"
#include "game/base/names.h"
#include "game/services/assets/audio_banks.h"

namespace game {

// The component lives on the object of the asset managers. Without one nothing is heard.
class AudioManager : public Component {
 public:
  static Steps Initialize(std::function<void()> errorCallback = nullptr);  // once the bundles are known
  static bool IsInitialized();
  static Steps TearDown();  // stops and unloads everything

  static std::string GetAssetBundleNameFromBankName(std::string_view bankName);  // empty: there is none
  // Each load is one use, which UnloadBank ends; while the bank is loading, that does nothing. Bank names are found in
  // any letter case.
  static std::shared_ptr<AudioLoadBankOperation> LoadBankAsync(std::string_view bankName);
  static void UnloadBank(std::string_view bankName);
  static std::shared_ptr<AudioClipBundler> GetAudioClipBundler(std::string_view bankName);  // null: not loaded

  static bool IsPlayableAudioEvent(std::string_view eventName);
  static bool IsEmptyAudio(std::string_view eventName);  // unknown, or a sound of 0.1 seconds
  // The source lives as long as its sound. Null when no bank knows the event: nothing is played.
  // An effect that has just begun is not played once more at the same moment.
  static Handle<AudioSource> PlayAudioEvent(std::string_view eventName);

  static Handle<AudioSource> FindPlaying(std::string_view eventName);  // the first that was started
  static bool IsPlaying(const Handle<AudioSource>& source) { return source && source->IsPlaying(); }
  static bool IsPlayingWithType(AudioType type);
  static const std::vector<Handle<AudioSource>>& GetPlayingEventsWithType(AudioType type);
  static Steps StopAudioSourcesWithType(AudioType type);  // stops them at once; the steps end when none is left

  // Nothing happens before the manager is initialized, nor for a volume outside 0 to 1.
  static void SetVolume(AudioType type, float volume);
  static void SetMute(AudioType type, bool isMute);
  static float volumeDB(float volume);

 private:
  friend class AudioLoadBankOperation;
  static void OnLoadBankOperationFinished(const std::shared_ptr<AudioBank>& bank);
  void OnCreate() override;
  void OnUpdate() override;
  void OnFocus(bool isFocused) override;
};

}  // namespace game
