#include "game/services/app/protected_storage.h"

#include <filesystem>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"

namespace game {
namespace {

// It lies in a folder that is closed to others before the key is written.
std::string DeviceKey() {
  constexpr size_t keySize = 32;
  const std::string folder = DataDirectory() + "/protected", file = folder + "/device.key";
  if (!FileExists(file) || FileSize(file) != keySize) {
    MakeDirectory(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    WriteFile(file, RandomBytes(keySize));
  }
  return ReadFile(file);
}

class EncipheredPreferences : public ProtectedStorage {
 public:
  std::string GetString(std::string_view key) const override {
    const std::string stored = GamePlatform().preferences->GetString(key);
    if (stored.empty()) return {};
    try {
      return Decrypt(FromHex(stored), DeviceKey());
    } catch (const std::runtime_error& error) {
      LogWarning("The protected value " + std::string(key) + " cannot be read: " + error.what());
      return {};
    }
  }

  void SetString(std::string_view key, std::string_view value) override {
    if (value.empty()) return GamePlatform().preferences->DeleteKey(key);
    if (value != GetString(key)) GamePlatform().preferences->SetString(key, ToHex(Encrypt(value, DeviceKey())));
  }

  void Save() override { GamePlatform().preferences->Save(); }
};

}  // namespace

ProtectedStorage& DeviceProtectedStorage() {
  return LoopState<EncipheredPreferences>();
}

}  // namespace game
