// The downloaded bundles that stay on the device.
//
// Each is a file named after the digest of the bundle's name. An index beside them says which version every file has;
// what it does not list is not used. While a bundle is on its way its file lies in a directory of its own.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"
#include "game/services/assets/cache_error.h"

namespace game {

struct AssetBundleCacheEntry {
  std::string version;
  std::string time;   // of its storing or last use, by the device's clock: "12/18/2026 07:54:45"
  int validDays = 0;  // it may stay unused; 0: for ever

  void UpdateCacheTime(DateTime now);
  bool IsExpred(DateTime now) const;  // also when the time cannot be read
};

class AssetBundleCacheVersions {
 public:
  AssetBundleCacheVersions() = default;
  explicit AssetBundleCacheVersions(std::string_view json);  // raises a JsonError or a FormatError
  std::string ToJsonFast() const;

  bool IsCached(std::string_view name) const { return entryMap_.contains(name); }
  bool IsVersionCached(std::string_view name, std::string_view version) const;
  void StoreVersion(std::string_view name, std::string_view version, int validDays, DateTime now);
  void RemoveVersion(std::string_view name);
  bool UpdateCacheTime(std::string_view name, DateTime now);  // false for one that never expires
  std::vector<std::string> RemoveExpiredVersions(DateTime now);

  const std::map<std::string, AssetBundleCacheEntry, std::less<>>& Entries() const { return entryMap_; }

 private:
  std::map<std::string, AssetBundleCacheEntry, std::less<>> entryMap_;
};

// Until it is initialised nothing counts as cached and changes are ignored. The component saves the index when the
// program is paused or quits.
class AssetBundleCacheManager : public Component {
 public:
  static constexpr std::string_view CACHE_DIR_NAME = "asset_bundle_cache";
  static constexpr std::string_view TEMP_DIR_NAME = "asset_bundle_temp";
  static constexpr std::string_view VERSIONS_FILE_NAME = "versions";
  static constexpr std::string_view PREF_KEY_CACHE_MODE = "xx_Cache_Mode_xx";
  static constexpr std::string_view PREF_KEY_LAST_UNUSED_CACHE_CLEANED_VERSION = "xx_UnusedCacheCleaned_xx";
  static constexpr int THREAD_COUNT = 4;

  // Opens the index and deletes what has expired; does nothing when that has been done. A lost index is built anew from
  // the content servers' checksum lists; the error of one that cannot be read is raised.
  static Task<CacheErrorType> Initialize();

  static bool IsCached(std::string_view name);
  static bool IsVersionCached(std::string_view name, std::string_view version);
  static void StoreVersion(std::string_view name, std::string_view version, int validDays);
  static void RemoveVersion(std::string_view name);
  static void UpdateCacheTime(std::string_view name);  // it was used now
  // Its file proved broken. The next request downloads it anew, in a later run, too.
  static void RemoveBrokenVersion(std::string_view name);

  // Writes the index if it has changed. Raises a FileError and keeps the old file when it cannot be written.
  static void SaveAssetBundleCacheVersions();
  // Before the data directory changes: nothing is cached until the next Initialize.
  static void ClearOnMemoryAssetBundleCacheVersions();

  static std::string CacheFileBasePath();
  static std::string TempFileBasePath();
  static std::string GetFileName(std::string_view assetBundleName);
  static std::string GetInternalPathName(std::string_view fileName);  // below the cache directory
  static std::string GetCacheFilePath(std::string_view fileName);
  static std::string GetTempFilePath(std::string_view fileName);

  // --- Maintenance

  static CacheErrorType CleanCache();  // deletes everything, sounds and films of older versions included
  static void CleanMovieDirectory();
  // Deletes the files of bundles that no loaded manifest knows. The progress runs from 0 to 100.
  static Task<> CleanUnusedCache(std::function<void(float)> progress);

 private:
  struct State;
  static State& Shared();

  static void PrepareDirectories();
  static bool LoadIndex();
  static void RefreshIndex();
  static void DeleteExpiredCache();
  static Task<> ReconstructCacheIndex();
  static void CleanCacheSub();
  static void CleanOldAudioCache();

  void OnPause(bool isPaused) override;
  void OnQuit() override;
};

}  // namespace game
