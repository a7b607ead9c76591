// Builds a lost index anew, and cleans up.
#include <algorithm>
#include <atomic>
#include <memory>
#include <optional>
#include <set>

#include "engine/base/compress.h"
#include "engine/base/files.h"
#include "engine/base/json_text.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/app/opening_facade.h"
#include "game/services/assets/asset_bundle_cache_state.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"

namespace game {
namespace {

// By its file: a lost index does not list the manifests either.
std::shared_ptr<AssetBundleManifest> CachedManifest(const std::string& name) {
  const std::string path = AssetBundleCacheManager::GetCacheFilePath(AssetBundleCacheManager::GetFileName(name));
  // Without the file there is no manifest, and the caller passes over its bundles.
  if (!FileExists(path)) return nullptr;
  try {
    return AssetBundle::LoadFromFile(path)->LoadAsset<AssetBundleManifest>("AssetBundleManifest");
  } catch (const BundleError& error) {
    CrashReportHelper::LogException(error);
    return nullptr;
  }
}

using Checksums = std::map<std::string, uint32_t, std::less<>>;

// {"common":3421780262,"swf/main/home":17}
Checksums ReadChecksums(std::string_view gzipped) {
  const std::string json = Gunzip(gzipped);
  const std::vector<JsonToken> tokens = ScanJson(json, 1);
  // After the object itself, names and numbers take turns: in the example, tokens 1 and 3 are
  // names, 2 and 4 their checksums. Hence the loop starts at 1 and goes in steps of two.
  if (tokens[0].kind != JsonKind::Object) throw FormatError("This is no list of checksums.");
  Checksums checksums;
  std::string buffer;
  for (size_t at = 1; at < tokens.size(); at += 2) {
    // Copied at once, because the buffer is used again for the number.
    const std::string name(TokenText(json, tokens[at], buffer));
    // Read as unsigned: 3421780262 is too large for a signed number of 32 bits.
    const auto checksum = ReadNumber<unsigned>(TokenText(json, tokens[at + 1], buffer));
    if (!checksums.emplace(name, checksum).second) throw FormatError("The checksums list " + name + " twice.");
  }
  return checksums;
}

struct CheckedFile {
  std::string name, path;
  // Empty when the list does not name the bundle; the worker then deletes the file, as nothing can
  // prove it whole.
  std::optional<uint32_t> checksum;  // by the server's list
};

// Shared by the waiting task and its workers. The files stay unchanged once the workers run, so
// only the flag has to be atomic.
struct Check {
  std::vector<CheckedFile> files;
  std::atomic<bool> isGivenUp = false;
};

// The workers stop when nobody waits for them any more.
struct GivenUpAtEnd {
  explicit GivenUpAtEnd(std::shared_ptr<Check> begun) : check(std::move(begun)) {}
  GivenUpAtEnd(const GivenUpAtEnd&) = delete;
  // Runs on every way out of the scope, an exception included. A worker looks at the flag between
  // two files, so it still finishes the one in hand.
  ~GivenUpAtEnd() { check->isGivenUp = true; }
  std::shared_ptr<Check> check;
};

// The manifest's bundles that are on the device, without those of an earlier manifest.
std::shared_ptr<Check> FilesToCheck(const AssetBundleManifest& manifest, const Checksums& checksums,
                                    const AssetBundleCacheVersions& earlier) {
  // Listed anew for each manifest, so files deleted during an earlier check are no longer in it.
  // The binary search below relies on a sorted list.
  const std::vector<std::string> files =
      ListFiles(AssetBundleCacheManager::CacheFileBasePath(), ".dat", Depth::Anywhere);
  auto check = std::make_shared<Check>();
  for (std::string& name : manifest.GetAllAssetBundles()) {
    std::string path = AssetBundleCacheManager::GetCacheFilePath(AssetBundleCacheManager::GetFileName(name));
    // A bundle that an earlier manifest has already put into the new index keeps that entry and is
    // not checked again.
    if (earlier.IsCached(name) || !std::ranges::binary_search(files, path)) continue;
    // Looked up before the name is moved into the list below.
    const auto found = checksums.find(name);
    const auto checksum = found == checksums.end() ? std::nullopt : std::optional(found->second);
    check->files.push_back({std::move(name), std::move(path), checksum});
  }
  return check;
}

// One worker's part of the files: every fourth. The names of those that are whole; the others are deleted.
std::vector<std::string> CheckCrcWorker(const Check& check, size_t first) {
  std::vector<std::string> passed;
  std::vector<char> buffer(512 * 1024);
  // With ten files and four workers, worker 1 takes files 1, 5 and 9. No file belongs to two
  // workers, so they need no lock.
  for (size_t i = first; i < check.files.size() && !check.isGivenUp; i += AssetBundleCacheManager::THREAD_COUNT) {
    const CheckedFile& file = check.files[i];
    try {
      if (file.checksum && AssetBundleUtils::CRC32(file.path, buffer) == file.checksum) {
        passed.push_back(file.name);
      } else {
        DeleteFile(file.path);
      }
    } catch (const std::exception& error) {  // one that cannot be read stays, and is not used
      CrashReportHelper::LogException(error);
    }
  }
  return passed;
}

}  // namespace

// Only a whole list takes the place of the old index, so that nothing half done is ever saved.
Task<> AssetBundleCacheManager::ReconstructCacheIndex() {
  AssetBundleCacheVersions index;
  const std::vector<AssetBundleManager::AssetBundleManifestInfo> infos = AssetBundleManager::ManifestInfos();
  for (const auto& info : infos) {
    const std::shared_ptr<AssetBundleManifest> manifest = CachedManifest(info.manifestName);
    // Bundles of a manifest that is skipped, here or for want of checksums, do not enter the new
    // index through it.
    if (!manifest) continue;

    HttpRequest request;
    // The time in the address and the header below both keep a cache on the way from answering
    // with an older list.
    request.url = info.baseURL + Replace(info.manifestName, AssetBundleManager::GetPlatformName(), "crc") +
                  ".json?t=" + NumberText(SystemClock().UnixTime());
    request.headers.emplace_back("Cache-Control", "no-cache");
    const std::shared_ptr<HttpCall> call = GamePlatform().http->Send(std::move(request));
    co_await call;
    if (call->HasError()) {
      LogWarning("No checksums from " + call->Url() + ": " + call->Error());
      continue;
    }

    // A list that cannot be read throws here and ends the rebuilding, with the old index still in
    // place.
    const GivenUpAtEnd check(FilesToCheck(*manifest, ReadChecksums(call->Body()), index));
    std::vector<Task<std::vector<std::string>>> workers;
    for (int i = 0; i < THREAD_COUNT; ++i) {
      // Each worker holds its own share of the check, which therefore outlives this task if need
      // be. All are started before the first is awaited, so they run side by side.
      workers.push_back(GameWorkers().Compute([check = check.check, i] { return CheckCrcWorker(*check, i); }));
    }
    for (auto& worker : workers) {
      const std::vector<std::string> passed = co_await worker;
      // The workers only return names; the index is filled here alone, and so needs no lock.
      for (const std::string& name : passed) {
        index.StoreVersion(name, manifest->GetAssetBundleHash(name).Text(), AssetBundleManager::ValidDays(name),
                           SystemClock().LocalTime());
      }
      co_await NextFrame();
    }
  }

  State& state = Shared();
  state.index = std::move(index);
  // Only marks the index as changed; in this method it is written just when it turns out empty, by
  // CleanCacheSub.
  state.isDirty = true;
  // No file could be confirmed, so the whole cache directory is emptied to match the index.
  if (state.index->Entries().empty()) {
    try {
      CleanCacheSub();
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }
}

// --- Cleaning

CacheErrorType AssetBundleCacheManager::CleanCache() {
  // The first error ends the cleaning, leaves the later steps undone and decides the result.
  try {
    CleanCacheSub();
    CleanOldAudioCache();
    CleanMovieDirectory();
    return CacheErrorType::NONE;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    return CacheErrorTypeOf(error);
  }
}

// The index is written last: a full disk has room for it only then.
void AssetBundleCacheManager::CleanCacheSub() {
  State& state = Shared();
  // Emptied before the files go, so that even a failed deletion leaves no entry for a file that is
  // gone.
  state.index.emplace();
  state.isDirty = true;
  DeleteDirectory(CacheFileBasePath());
  PrepareDirectories();
  SaveAssetBundleCacheVersions();
}

void AssetBundleCacheManager::CleanOldAudioCache() {
  DeleteDirectory(ApplicationPersistentDataPath::Path() + "/audio");
}

// An error with the films is only logged, so the opening's directory still gets its turn.
void AssetBundleCacheManager::CleanMovieDirectory() {
  try {
    DeleteDirectory(ApplicationPersistentDataPath::Path() + "/Movie");
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  OpeningFacade::RemoveDirectory();
}

// Deletes each cached file that belongs to no known bundle or manifest. The manifests have to be
// known by then, since whatever they do not name counts as unused. Progress is in percent: 5 after
// the listing, 10 to 90 while deleting, 100 at the end.
Task<> AssetBundleCacheManager::CleanUnusedCache(std::function<void(float)> progress) {
  progress(0);
  co_await NextFrame();
  GamePlatform().preferences->DeleteKey(PREF_KEY_LAST_UNUSED_CACHE_CLEANED_VERSION);

  // The listing fails while others change the directory.
  std::optional<std::vector<std::string>> files;
  // Ten attempts with 0.2 seconds between them wait 1.8 seconds at most. If all fail, the list
  // stays empty and nothing is deleted.
  for (int attempt = 0; attempt < 10 && !files; ++attempt) {
    if (attempt > 0) {
      // Waits here and not in the handler below, because a coroutine cannot co_await inside a
      // catch block.
      co_await Delay(0.2f);
    }
    try {
      files = ListFiles(CacheFileBasePath(), ".dat", Depth::Anywhere);
    } catch (const AccessRefusedError&) {
      // Refused access does not pass with time, so it goes to the caller without another attempt.
      throw;
    } catch (const FileError& error) {
      CrashReportHelper::LogException(error);
    }
  }
  progress(5);
  co_await NextFrame();

  std::set<std::string> unused;
  if (files) unused.insert(files->begin(), files->end());
  std::vector<std::string> used = AssetBundleManager::GetAllAssetBundleNames();
  // The manifests lie in the cache as files too, and would otherwise be deleted as unused.
  for (const auto& info : AssetBundleManager::ManifestInfos()) used.push_back(info.manifestName);
  for (const std::string& name : used) unused.erase(GetCacheFilePath(GetFileName(name)));
  if (!unused.empty()) {
    progress(10);
    co_await NextFrame();
    const int total = static_cast<int>(unused.size());
    // Shared with the worker, which may still be counting when this task is gone.
    const auto deleted = std::make_shared<std::atomic<int>>(0);  // -1 after an error
    GameWorkers().Run([deleted, unused = std::move(unused)] {
      try {
        for (const std::string& path : unused) DeleteFile(path), ++*deleted;
      } catch (const std::exception& error) {
        CrashReportHelper::LogException(error);
        *deleted = -1;
      }
    });
    // Looks at the counter once a frame. With 50 of 200 files deleted it reports 10 + 80 * 50 /
    // 200 = 30. An error ends the wait, but the steps after it still run.
    for (int count = 0; count >= 0 && count < total;) {
      count = *deleted;
      if (count < 0) break;
      progress(10 + 80.0f * count / total);
      co_await NextFrame();
    }
    CleanOldAudioCache();
    CleanMovieDirectory();
    // Comes after the deletions, so that the index is matched with what is left.
    RefreshIndex();
  }
  progress(100);
  co_await NextFrame();
}

}  // namespace game
