// Audio banks: sets of sounds that come and go together, each in a bundle of its own.
//
//   content/sounds/audio/bank/global/bank.txt      becomes the bundle "audio/bank/global", the bank GLOBAL
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/media/audio_clip.h"
#include "game/base/names.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_operation.h"

namespace game {

NAMED_ENUM(AudioType, BGM = 0, JINGLE = 1, SE = 2, VOICE = 3);
NAMED_ENUM(AudioChannelType, MONO = 0, STEREO = 1);

std::string MixerGroupOf(AudioType type, AudioChannelType channels);  // "SE_MONO"

NAMED_ENUM(AudioBankType, NONE = 0, GLOBAL = 1, EMBED_GLOBAL = 2, BGM = 3, EMBED_BGM = 4, EMBED_OPENING = 5,
           MAIN_POWERUP = 6, MAIN_EVOLUTION = 7, MAIN_GACHA = 8, BATTLE_BEGIN = 9, BATTLE_MAIN = 10, BATTLE_END = 11,
           BATTLE_PLAYBACK = 12, EMBED_DIAGNOSIS = 13, EMBED_BATTLE_MAIN = 14, EMBED_BATTLE_END = 15, MAIN_BATTLE = 16,
           TITLE_CALL = 17, EMBED_LOGIN = 18);

// Banks that belong to a character or a voice: their names are "g5892c_MAIN" and the like.
NAMED_ENUM(AudioDynamicBankType, NONE = 0, MAIN = 1, BATTLE = 2, SPECIAL = 3);

inline std::string GetBankName(AudioBankType bank) {
  return std::string(EnumName(bank));
}
std::string GetBankName(std::string_view key, AudioDynamicBankType bank);

// One event of a bank: a sound and how it is played.
struct AudioSettings {
  std::string name = {};
  AudioType internalAudioType = AudioType::SE;
  float startVolume = 1;
  std::shared_ptr<AudioClip> clip = {};  // of the same name; none: the sound is missing
  std::string TargetGroup() const;       // of the mixer
};

class AudioClipBundler {
 public:
  explicit AudioClipBundler(std::vector<AudioSettings> clipinfos);  // two events of one name raise an error

  // Each belongs to the event of its name, unless that has a sound.
  void AddRecordings(const std::vector<std::shared_ptr<AudioClip>>& recordings);

  const AudioSettings* Find(std::string_view eventName) const;  // with a sound; null when there is none
  int GetClipCount() const { return static_cast<int>(clipinfos_.size()); }
  const AudioSettings& GetClipInfo(int index) const;  // without a clip when there is none
  const std::vector<AudioSettings>& ClipInfos() const { return clipinfos_; }

 private:
  std::vector<AudioSettings> clipinfos_;
  std::map<std::string, size_t, std::less<>> map_;
};

// Makes AudioClipBundler known to the bundles: the asset "bank" (content/sounds/README.md tells how it is written).
void RegisterAudioBankAssets();

// A bank that is loaded or being loaded, with its uses.
struct AudioBank {
  std::string name, assetBundleName;
  int referencedCount = 1;
  std::shared_ptr<AudioClipBundler> clips;  // once it is loaded
  std::string error;
  BundleReference bundle;
};

class AudioLoadBankOperation : public AssetAsyncOperation {
 public:
  // Loads the bank, or waits for the one who does.
  AudioLoadBankOperation(std::shared_ptr<AudioBank> bank, bool loads);

  const std::string& bankName() const { return bank_->name; }
  std::shared_ptr<AudioClipBundler> bank() const { return bank_->clips; }
  bool IsInvalidBankName() const { return bank_->assetBundleName.empty(); }

  std::string name() const override { return "AudioBank「" + bank_->name + "」をロード中"; }
  float progress() const override { return load_ ? load_->progress() : -1; }

 protected:
  bool IsDone() override { return bank_->clips != nullptr; }
  void OnUpdate() override;
  void OnUpdateEnd() override;

 private:
  std::shared_ptr<AudioBank> bank_;
  bool loads_;
  std::shared_ptr<AssetBundleLoadAssetOperation> load_, recordings_;
};

// Several banks. Names that no bundle has are left out and listed.
class AudioLoadBanksOperation : public ParallelOperation {
 public:
  explicit AudioLoadBanksOperation(std::vector<std::string> bankNames);
  const std::vector<std::string>& invalidBankNames() const { return invalidBankNames_; }

 protected:
  std::shared_ptr<AssetAsyncOperation> GetNext(int& rate) override;
  void OnOperationFinished(AssetAsyncOperation& operation) override;

 private:
  std::vector<std::string> names_;
  size_t next_ = 0;
  std::vector<std::string> invalidBankNames_;
};

}  // namespace game
