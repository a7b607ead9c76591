// Takes a bundle that is being downloaded: straight into a file, and from there into the cache.
//
//   auto handler = std::make_shared<DownloadHandlerPreallocatedBuffer>(name, version, validDays, isForced);
//   if (!handler->Prepare()) ...
//   request.onBlock = [handler](std::string_view block) { return handler->ReceiveData(block); };
//   ... and when the transfer has ended well:
//   if (handler->Commit()) bundle = handler->LoadAssetBundle();
#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>

#include "game/base/names.h"
#include "game/services/assets/cache_error.h"

namespace engine {
class AssetBundle;
class OutputFile;
}  // namespace engine

namespace game {

class DownloadHandlerPreallocatedBuffer {
 public:
  // With `dontCache` the file stays outside the cache, where the next start deletes it.
  DownloadHandlerPreallocatedBuffer(std::string assetBundleName, std::string version, int validDays, bool dontCache);
  ~DownloadHandlerPreallocatedBuffer();

  // These are false after an error.
  bool Prepare();
  bool ReceiveData(std::string_view data);
  bool Commit();

  void CleanUpOnError();  // the transfer failed: nothing stays of it
  // Null when it is no bundle; then it does not stay in the cache either.
  std::shared_ptr<AssetBundle> LoadAssetBundle();

  const std::string& Error() const { return error_; }  // empty: none
  CacheErrorType ErrorType() const { return errorType_; }

 private:
  bool SetError(const std::exception& error, std::string_view message);

  std::string assetBundleName_, version_;
  int validDays_;
  bool dontCache_;
  std::string fileName_;
  std::unique_ptr<OutputFile> file_;
  std::string error_;
  CacheErrorType errorType_ = CacheErrorType::NONE;
};

}  // namespace game
