/*
 * Writes a bundle to a temporary file while it arrives, and moves it into the cache once it is
 * whole. Prepare opens the file, ReceiveData adds to it, Commit closes and files it, and
 * LoadAssetBundle then reads the result. An open file_ is the sign that all went well so far; an
 * error closes it, and the later steps refuse to go on.
 */
#include "game/services/assets/download_handler.h"

#include <utility>

#include "engine/base/files.h"
#include "engine/bundles/asset_bundle.h"
#include "game/base/crash_report.h"
#include "game/services/assets/asset_bundle_cache.h"

namespace game {

DownloadHandlerPreallocatedBuffer::DownloadHandlerPreallocatedBuffer(std::string assetBundleName, std::string version,
                                                                     int validDays, bool dontCache)
    : assetBundleName_(std::move(assetBundleName)),
      version_(std::move(version)),
      validDays_(validDays),
      dontCache_(dontCache),
      fileName_(AssetBundleCacheManager::GetFileName(assetBundleName_)) {}

DownloadHandlerPreallocatedBuffer::~DownloadHandlerPreallocatedBuffer() = default;

// Returns false so that a handler can pass it straight on. For the bundle "common" the text may
// read "failed to prepare downloading: common."
bool DownloadHandlerPreallocatedBuffer::SetError(const std::exception& error, std::string_view message) {
  CrashReportHelper::LogException(error);
  file_ = nullptr;
  errorType_ = CacheErrorTypeOf(error);
  error_.assign(message).append(assetBundleName_).append(".");
  return false;
}

bool DownloadHandlerPreallocatedBuffer::Prepare() {
  try {
    file_ = std::make_unique<OutputFile>(AssetBundleCacheManager::GetTempFilePath(fileName_));
    return true;
  } catch (const std::exception& error) {
    return SetError(error, "failed to prepare downloading: ");
  }
}

bool DownloadHandlerPreallocatedBuffer::ReceiveData(std::string_view data) {
  try {
    // After an earlier error this refuses quietly, so the first error stays the one reported.
    if (!file_) return false;
    file_->Write(data);
    return true;
  } catch (const std::exception& error) {
    return SetError(error, "failed to write cache when downloading: ");
  }
}

// On a full disk the index of the cache needs the room of the half file.
void DownloadHandlerPreallocatedBuffer::CleanUpOnError() {
  // Closed first, as some systems do not delete an open file.
  file_ = nullptr;
  try {
    DeleteFile(AssetBundleCacheManager::GetTempFilePath(fileName_));
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
  }
}

// The new file takes the place of the old one at once, so that there always is a whole one.
bool DownloadHandlerPreallocatedBuffer::Commit() {
  try {
    if (!file_) return false;
    // Closed explicitly, so that an error in writing the last bytes is caught here, before the
    // file reaches the cache.
    file_->Close();
    file_ = nullptr;
    // Such a bundle stays at its temporary path, where LoadAssetBundle looks for it.
    if (dontCache_) return true;
    // The entry goes before the file is replaced and returns after it. If the move fails, the
    // index lists no version that the file does not have.
    AssetBundleCacheManager::RemoveVersion(assetBundleName_);
    MoveFile(AssetBundleCacheManager::GetTempFilePath(fileName_), AssetBundleCacheManager::GetCacheFilePath(fileName_));
    AssetBundleCacheManager::StoreVersion(assetBundleName_, version_, validDays_);
    return true;
  } catch (const std::exception& error) {
    return SetError(error, "failed to commit cache when downloading: ");
  }
}

std::shared_ptr<AssetBundle> DownloadHandlerPreallocatedBuffer::LoadAssetBundle() {
  try {
    return AssetBundle::LoadFromFile(dontCache_ ? AssetBundleCacheManager::GetTempFilePath(fileName_)
                                                : AssetBundleCacheManager::GetCacheFilePath(fileName_));
  } catch (const BundleError& error) {
    CrashReportHelper::LogException(error);
    // Only a bundle from the cache has an entry to remove.
    if (!dontCache_) AssetBundleCacheManager::RemoveBrokenVersion(assetBundleName_);
    return nullptr;
  }
}

}  // namespace game
