/*
 * Keeps track of the asset bundles stored on the device: an index maps each bundle's name to its
 * version, its last use and the days it may lie unused, and the files lie under hashed names.
 * Initialize comes first; it settles the directory layout, loads or rebuilds the index, and clears
 * out what is lost, left over or expired. While there is no index, lookups answer that nothing is
 * cached and changes are ignored. Changes are made in memory and marked dirty, and
 * SaveAssetBundleCacheVersions writes them, on pause and quit among others. All of this works on
 * one shared State.
 */
#include "game/services/assets/asset_bundle_cache.h"

#include <algorithm>

#include "engine/base/crypt.h"
#include "engine/base/files.h"
#include "engine/base/json_text.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/assets/asset_bundle_cache_state.h"

namespace game {
namespace {

// UpdateCacheTime writes this format and IsExpred reads it back through DateTime::Parse. A format
// that Parse cannot read would make every bundle with a time limit count as expired.
constexpr std::string_view TIME_FORMAT = "MM/dd/yyyy HH:mm:ss";

// Whatever else lies there goes.
void ClaimDirectory(const std::string& path) {
  // A directory that is already there keeps its contents.
  if (DirectoryExists(path)) return;
  DeleteFile(path);
  MakeDirectory(path);
}

// The index lies beside the cache directory, not in it.
std::string VersionsFilePath() {
  return ApplicationPersistentDataPath::Path() + "/" + std::string(AssetBundleCacheManager::VERSIONS_FILE_NAME);
}

}  // namespace

// The cast also matches types derived from AccessRefusedError; every other error is NORMAL.
CacheErrorType CacheErrorTypeOf(const std::exception& error) {
  return dynamic_cast<const AccessRefusedError*>(&error) ? CacheErrorType::UNAUTHORIZED_ACCESS : CacheErrorType::NORMAL;
}

// --- The index

void AssetBundleCacheEntry::UpdateCacheTime(DateTime now) {
  time = now.Format(TIME_FORMAT);
}

// Zero days means that the bundle never expires. With 7 days and a last use on 12/18 at 07:54:45
// it lasts through 12/25 at 07:54:45 and expires after that. A time that cannot be read counts as
// expired.
bool AssetBundleCacheEntry::IsExpred(DateTime now) const {
  if (validDays == 0) return false;
  const auto lastUse = DateTime::Parse(time);
  return !lastUse || now - *lastUse > TimeSpan::FromDays(validDays);
}

// {"names":["common"],"entries":[{"version":"0123...","time":"12/18/2026 07:54:45","validDays":"7"}]}
AssetBundleCacheVersions::AssetBundleCacheVersions(std::string_view json) {
  const std::vector<JsonToken> tokens = ScanJson(json, 8);
  std::string buffer;
  // The buffer is shared by all calls, so each text is copied before the next call can overwrite
  // it.
  const auto text = [&](uint32_t at) { return std::string(TokenText(json, tokens[at], buffer)); };
  const auto check = [&](uint32_t at, JsonKind kind) {
    if (tokens[at].kind != kind) throw FormatError("This is no index of cached bundles.");
  };
  // The tokens lie flat, one after another: a name follows its object, and its value follows the
  // name. NextToken steps over the whole value, however deep, so for plain values the names are at
  // + 1, at + 3, at + 5.
  const auto eachMember = [&](uint32_t at, const auto& take) {
    check(at, JsonKind::Object);
    for (uint32_t name = at + 1; name < tokens[at].End(); name = NextToken(tokens, name + 1))
      take(text(name), name + 1);
  };
  const auto eachItem = [&](uint32_t at, const auto& take) {
    check(at, JsonKind::Array);
    for (uint32_t item = at + 1; item < tokens[at].End(); item = NextToken(tokens, item)) take(item);
  };

  // The two lists belong together by position. They are gathered first and joined at the end, so
  // it does not matter which of them comes first in the text.
  std::vector<std::string> names;
  std::vector<AssetBundleCacheEntry> entries;
  eachMember(0, [&](std::string_view list, uint32_t at) {
    if (list == "names") {
      eachItem(at, [&](uint32_t item) {
        check(item, JsonKind::String);
        names.push_back(text(item));
      });
    } else if (list == "entries") {
      entries.reserve(tokens[at].Count());
      eachItem(at, [&](uint32_t item) {
        AssetBundleCacheEntry& entry = entries.emplace_back();
        eachMember(item, [&](std::string_view member, uint32_t value) {
          if (member == "version") entry.version = text(value);
          if (member == "time") entry.time = text(value);
          if (member == "validDays") entry.validDays = ReadNumber<int>(text(value));
        });
      });
    }
  });
  // What has no partner is dropped: three names and two entries give two bundles. The end is given
  // as the hint because ToJsonFast writes the names in the map's own order. A name that occurs
  // twice keeps its last entry.
  for (size_t i = 0; i < std::min(names.size(), entries.size()); ++i)
    entryMap_.insert_or_assign(entryMap_.end(), std::move(names[i]), std::move(entries[i]));
}

// Both loops walk the same unchanged map, which gives names and entries the same order; the reader
// depends on that.
std::string AssetBundleCacheVersions::ToJsonFast() const {
  std::string json = R"({"names":[)";
  // Room for 160 characters a bundle, a guess that only spares reallocations: 10 bundles reserve
  // 1632.
  json.reserve(160 * entryMap_.size() + 32);
  for (const auto& [name, entry] : entryMap_) {
    // A '[' at the end means that no item has been written yet. After an item the text ends in a
    // quote or a brace, even if the name itself ends in '['.
    if (json.back() != '[') json += ',';
    AppendJsonString(json, name);
  }
  json += R"(],"entries":[)";
  for (const auto& [name, entry] : entryMap_) {
    if (json.back() != '[') json += ',';
    json += R"({"version":)";
    AppendJsonString(json, entry.version);
    json += R"(,"time":)";
    AppendJsonString(json, entry.time);
    json += R"(,"validDays":")" + NumberText(entry.validDays) + "\"}";
  }
  return json += "]}";
}

bool AssetBundleCacheVersions::IsVersionCached(std::string_view name, std::string_view version) const {
  const auto found = entryMap_.find(name);
  return found != entryMap_.end() && found->second.version == version;
}

// Replaces an older entry of that name as a whole, and its time starts now.
void AssetBundleCacheVersions::StoreVersion(std::string_view name, std::string_view version, int validDays,
                                            DateTime now) {
  AssetBundleCacheEntry entry = {std::string(version), {}, validDays};
  entry.UpdateCacheTime(now);
  entryMap_.insert_or_assign(std::string(name), std::move(entry));
}

void AssetBundleCacheVersions::RemoveVersion(std::string_view name) {
  if (const auto found = entryMap_.find(name); found != entryMap_.end()) entryMap_.erase(found);
}

// False tells the caller that nothing changed and nothing needs saving. A bundle that never
// expires does not need its time.
bool AssetBundleCacheVersions::UpdateCacheTime(std::string_view name, DateTime now) {
  const auto found = entryMap_.find(name);
  if (found == entryMap_.end() || found->second.validDays == 0) return false;
  found->second.UpdateCacheTime(now);
  return true;
}

// Takes entries out of the index only; the names are returned so that the caller can delete the
// files.
std::vector<std::string> AssetBundleCacheVersions::RemoveExpiredVersions(DateTime now) {
  std::vector<std::string> expired;
  std::erase_if(entryMap_, [&](const auto& item) {
    const bool isExpired = item.second.IsExpred(now);
    if (isExpired) expired.push_back(item.first);
    return isExpired;
  });
  return expired;
}

// --- The store

AssetBundleCacheManager::State& AssetBundleCacheManager::Shared() {
  return LoopState<State>();
}

bool AssetBundleCacheManager::IsCached(std::string_view name) {
  const auto& index = Shared().index;
  return index && index->IsCached(name);
}

bool AssetBundleCacheManager::IsVersionCached(std::string_view name, std::string_view version) {
  const auto& index = Shared().index;
  return index && index->IsVersionCached(name, version);
}

void AssetBundleCacheManager::StoreVersion(std::string_view name, std::string_view version, int validDays) {
  State& state = Shared();
  if (!state.index) return;
  state.index->StoreVersion(name, version, validDays, SystemClock().LocalTime());
  // The second flag makes the next save bring the bundles' own files to the disk as well as the
  // index.
  state.isDirty = state.hasNewBundles = true;
}

// The bundle's file stays where it is.
void AssetBundleCacheManager::RemoveVersion(std::string_view name) {
  State& state = Shared();
  if (!state.index) return;
  state.index->RemoveVersion(name);
  state.isDirty = true;
}

void AssetBundleCacheManager::UpdateCacheTime(std::string_view name) {
  State& state = Shared();
  if (state.index && state.index->UpdateCacheTime(name, SystemClock().LocalTime())) state.isDirty = true;
}

// Saves at once, so that the broken bundle is not taken for cached after a restart. If that fails,
// the index stays dirty and a later save tries again.
void AssetBundleCacheManager::RemoveBrokenVersion(std::string_view name) {
  if (!IsCached(name)) return;
  RemoveVersion(name);
  try {
    SaveAssetBundleCacheVersions();
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
  }
}

// A damaged index would cost the player the whole cache, and bundles that are cut short are worse than missing ones. So
// the old file goes when the new one, and all that it names, is safe even from a power cut.
void AssetBundleCacheManager::SaveAssetBundleCacheVersions() {
  State& state = Shared();
  if (!state.index || !state.isDirty) return;
  const std::string path = VersionsFilePath();
  // Writing beside the old file leaves it whole if anything fails before the move.
  OutputFile file(path + ".new");
  file.Write(state.index->ToJsonFast());
  // New bundles need SyncDisk, since the index must not outlast the files that it names. Otherwise
  // syncing the index is enough, and an empty one names nothing that could be lost.
  if (state.hasNewBundles)
    file.SyncDisk();
  else if (!state.index->Entries().empty())
    file.Sync();
  file.Close();
  MoveFile(path + ".new", path);
  // Reached only when nothing above has thrown, so a failed save stays pending.
  state.isDirty = state.hasNewBundles = false;
}

// Changes not yet saved are dropped. Clearing the directory makes the next Initialize run in full.
void AssetBundleCacheManager::ClearOnMemoryAssetBundleCacheVersions() {
  State& state = Shared();
  state.index.reset();
  state.isDirty = state.hasNewBundles = false;
  state.directory.clear();
}

std::string AssetBundleCacheManager::CacheFileBasePath() {
  return ApplicationPersistentDataPath::Path() + "/" + std::string(CACHE_DIR_NAME);
}

std::string AssetBundleCacheManager::TempFileBasePath() {
  return ApplicationPersistentDataPath::Path() + "/" + std::string(TEMP_DIR_NAME);
}

// The hash gives 32 hex digits whatever characters the bundle's name contains, so a file name has
// 36 characters with its ending.
std::string AssetBundleCacheManager::GetFileName(std::string_view assetBundleName) {
  return ToHex(Md5(assetBundleName)) + ".dat";
}

// In a spread cache the first two digits become the directory: "ab12….dat" lies at "ab/12….dat".
// The name must have at least two characters.
std::string AssetBundleCacheManager::GetInternalPathName(std::string_view fileName) {
  if (!Shared().isSharded) return std::string(fileName);
  return std::string(fileName.substr(0, 2)).append("/").append(fileName.substr(2));
}

std::string AssetBundleCacheManager::GetCacheFilePath(std::string_view fileName) {
  return CacheFileBasePath() + "/" + GetInternalPathName(fileName);
}

// Temporary files are never spread over directories.
std::string AssetBundleCacheManager::GetTempFilePath(std::string_view fileName) {
  return TempFileBasePath() + "/" + std::string(fileName);
}

// A paused app may be ended without a further call, so the index is written now. A FileError goes
// on to the caller, here as in OnQuit.
void AssetBundleCacheManager::OnPause(bool isPaused) {
  if (isPaused) SaveAssetBundleCacheVersions();
}

void AssetBundleCacheManager::OnQuit() {
  SaveAssetBundleCacheVersions();
}

// --- The start

Task<CacheErrorType> AssetBundleCacheManager::Initialize() {
  using ApplicationLock::SetProgressOnLockStage;
  SetProgressOnLockStage(45);
  State& state = Shared();
  // Already started for this path. The directory is noted only at the very end, so a start that
  // failed is run again in full.
  if (state.directory == CacheFileBasePath()) co_return CacheErrorType::NONE;
  ClearOnMemoryAssetBundleCacheVersions();
  // Lost preferences must not cost the player the cache.
  state.isSharded =
      GamePlatform().preferences->GetInt(PREF_KEY_CACHE_MODE) == 1 || DirectoryExists(CacheFileBasePath() + "/ff");
  SetProgressOnLockStage(46);
  try {
    PrepareDirectories();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    co_return CacheErrorTypeOf(error);
  }

  SetProgressOnLockStage(47);
  if (!LoadIndex()) {
    SetProgressOnLockStage(49);
    co_await ReconstructCacheIndex();
  }
  SetProgressOnLockStage(50);
  try {
    RefreshIndex();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    co_return CacheErrorType::FAILED_REFRESH_INDEX;
  }

  try {
    SetProgressOnLockStage(51);
    // Whatever lies here was left by an earlier run.
    if (!ListFiles(TempFileBasePath()).empty()) {
      DeleteDirectory(TempFileBasePath());
      MakeDirectory(TempFileBasePath());
    }
    SetProgressOnLockStage(56);
    // Comes after RefreshIndex, so entries without a file are already gone.
    DeleteExpiredCache();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    co_return CacheErrorTypeOf(error);
  }
  state.directory = CacheFileBasePath();
  co_return CacheErrorType::NONE;
}

// Old caches hold all files in one directory; a new one spreads them over 256.
void AssetBundleCacheManager::PrepareDirectories() {
  State& state = Shared();
  const std::string cache = CacheFileBasePath();
  // An existing cache keeps its layout, because its files would not be found under the other one.
  if (!DirectoryExists(cache)) {
    if (!state.isSharded) {
      // The mode is saved before the directory is made. The other way round, a stop in between
      // could leave a new directory that looks like an old cache.
      Preferences& preferences = *GamePlatform().preferences;
      preferences.SetInt(PREF_KEY_CACHE_MODE, 1);
      preferences.Save();
      state.isSharded = true;
    }
    ClaimDirectory(cache);
  }
  ClaimDirectory(TempFileBasePath());
  // From "00" to "ff". Since "ff" is made last, finding it tells Initialize that the cache is
  // spread, even when the preference is gone.
  for (int i = 0; i < 256 && state.isSharded; ++i) ClaimDirectory(cache + "/" + HexText(i, 2));
}

// False when there is none that can be read.
bool AssetBundleCacheManager::LoadIndex() {
  // The index may still lie inside the cache directory. It is read from there only while there is
  // none at the present place, where every save puts it.
  const std::string old = CacheFileBasePath() + "/" + std::string(VERSIONS_FILE_NAME);
  const std::string path = FileExists(VersionsFilePath()) ? VersionsFilePath() : old;
  if (!FileExists(path)) return false;
  try {
    // If the text is damaged the constructor throws and the index stays empty, and Initialize then
    // rebuilds it.
    Shared().index.emplace(ReadFile(path));
    return true;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return false;
  }
}

// What has lost its file leaves the index.
void AssetBundleCacheManager::RefreshIndex() {
  State& state = Shared();
  if (!state.index) return;
  // One listing serves all bundles. The binary search needs it sorted, with paths spelled as
  // GetCacheFilePath spells them.
  const std::vector<std::string> files = ListFiles(CacheFileBasePath(), ".dat", Depth::Anywhere);
  // Names are collected first, because RemoveVersion erases from the map that the loop is walking
  // through.
  std::vector<std::string> missing;
  for (const auto& [name, entry] : state.index->Entries()) {
    if (!std::ranges::binary_search(files, GetCacheFilePath(GetFileName(name)))) missing.push_back(name);
  }
  for (const std::string& name : missing) RemoveVersion(name);
  SaveAssetBundleCacheVersions();
}

// Needs an index, which Initialize has loaded or rebuilt by then.
void AssetBundleCacheManager::DeleteExpiredCache() {
  State& state = Shared();
  const std::vector<std::string> expired = state.index->RemoveExpiredVersions(SystemClock().LocalTime());
  if (expired.empty()) return;
  state.isDirty = true;
  // The index is saved before the files go. A stop in between leaves files that no entry names,
  // rather than entries whose files are missing.
  SaveAssetBundleCacheVersions();
  for (const std::string& name : expired) DeleteFile(GetCacheFilePath(GetFileName(name)));
}

}  // namespace game
