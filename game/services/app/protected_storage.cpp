/*
 * Keeps strings among the preferences as hexadecimal cipher text, under a key read from a file of
 * its own. SetString appends a short digest to the value before enciphering it, and Open checks
 * the digest after deciphering. GetString turns a failure into a warning and an empty string, so
 * AreCredentialsDamaged asks the preferences as well to tell damage from absence.
 */
#include "game/services/app/protected_storage.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"

namespace game {
namespace {

constexpr size_t KEY_SIZE = 32, DIGEST_SIZE = 8;
constexpr char WITH_DIGEST = '+';  // before a value that ends with one; those of older versions do not

std::string KeyFile() {
  return DataDirectory() + "/protected/device.key";
}

// Never makes a key. Open uses it for that reason: reading a value must not bring a new key into
// being.
std::string ReadDeviceKey() {
  std::string key = ReadFile(KeyFile());
  if (key.size() != KEY_SIZE) throw CryptError("The device's key is damaged.");
  return key;
}

// It lies in a folder that is closed to others before the key is written.
std::string DeviceKey() {
  const std::string file = KeyFile();
  // A key of the wrong size is set aside and not overwritten. The next test then finds no file and
  // makes a new key.
  if (FileExists(file) && FileSize(file) != KEY_SIZE) MoveFile(file, file + ".damaged");
  if (!FileExists(file)) {
    const std::string folder = std::filesystem::path(file).parent_path();
    MakeDirectory(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    WriteFile(file, RandomBytes(KEY_SIZE));
  }
  // Read back from the disk, so that values are enciphered with the key that later runs will find
  // there.
  return ReadDeviceKey();
}

std::string DigestOf(std::string_view value) {
  return Sha256(value).substr(0, DIGEST_SIZE);
}

// Raises a std::runtime_error when it, or the key, is damaged.
std::string Open(std::string_view stored) {
  const bool hasDigest = stored.starts_with(WITH_DIGEST);
  // The bool serves as an offset: 1 skips the sign in front, 0 leaves an older value whole.
  std::string value = Decrypt(FromHex(stored.substr(hasDigest)), ReadDeviceKey());
  if (!hasDigest) return value;
  // 20 bytes give an end of 12, with the digest in the last 8. Of 5 bytes the end is 0, and the
  // comparison fails instead of running out of range.
  const size_t end = value.size() - std::min(DIGEST_SIZE, value.size());
  if (value.substr(end) != DigestOf(value.substr(0, end))) throw CryptError("The value is damaged.");
  return value.substr(0, end);
}

class EncipheredPreferences : public ProtectedStorage {
 public:
  std::string GetString(std::string_view key) const override {
    const std::string stored = GamePlatform().preferences->GetString(key);
    if (stored.empty()) return {};
    try {
      return Open(stored);
    } catch (const std::runtime_error& error) {
      LogWarning("The protected value " + std::string(key) + " cannot be read: " + error.what());
      return {};
    }
  }

  void SetString(std::string_view key, std::string_view value) override {
    Preferences& preferences = *GamePlatform().preferences;
    const std::string stored = preferences.GetString(key);
    // An equal value is left alone only if it already has a digest; an older one is written again
    // and so gains it. A value that cannot be read compares as empty and is replaced.
    if (value.empty() ? stored.empty() : stored.starts_with(WITH_DIGEST) && value == GetString(key)) return;
    isChanged_ = true;
    if (value.empty()) return preferences.DeleteKey(key);
    preferences.SetString(key, WITH_DIGEST + ToHex(Encrypt(std::string(value) + DigestOf(value), DeviceKey())));
  }

  // Other preferences may wait for a better moment: on a full disk, who logs in as before has nothing to write.
  void Save() override {
    if (!isChanged_) return;
    GamePlatform().preferences->SaveForGood();
    // Cleared only after the write, so that if SaveForGood throws, the next Save tries again.
    isChanged_ = false;
  }

 private:
  bool isChanged_ = false;
};

}  // namespace

ProtectedStorage& DeviceProtectedStorage() {
  return LoopState<EncipheredPreferences>();
}

bool AreCredentialsDamaged() {
  const Preferences& preferences = *GamePlatform().preferences;
  return std::ranges::any_of(
      std::array{ImmutableSessionModel::UUID_KEY, ImmutableSessionModel::SALT_KEY}, [&](auto key) {
        // The key is there but yields nothing. Since SetString deletes the key for an empty value,
        // that means it could not be read.
        const bool isUnreadable = preferences.HasKey(key) && DeviceProtectedStorage().GetString(key).empty();
        return isUnreadable || preferences.HasLost(key);
      });
}

}  // namespace game
