// How the bundle manager gets bundles onto the device and into memory, and what it must know at the start: the content
// servers' manifests and how long bundles stay in the cache.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/bundles/asset_bundle.h"
#include "engine/net/http.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/download_handler.h"

namespace game {

class AssetBundleDownloadOperation : public AssetAsyncOperation {
 public:
  explicit AssetBundleDownloadOperation(std::string name) : assetBundleName(std::move(name)) {}

  const std::string assetBundleName;
  std::shared_ptr<AssetBundle> assetBundle;  // once it ended well
  std::string sourceURL;                     // empty unless it came from the web
};

// Opens a bundle that was shipped with the program.
class AssetBundleDowloadFromStreamingAssetsOperation : public AssetBundleDownloadOperation {
 public:
  AssetBundleDowloadFromStreamingAssetsOperation(std::string assetBundleName, const std::string& path);
  std::string name() const override;
  float progress() const override;

 protected:
  bool IsDone() override { return request_->IsDone(); }
  void OnUpdateEnd() override;

 private:
  std::shared_ptr<BundleRequest> request_;
};

// Takes a bundle from the cache, or downloads it from its content server into the cache once it is told to.
class AssetBundleDownloadFromWebOperation : public AssetBundleDownloadOperation {
 public:
  static constexpr size_t BUFFER_SIZE = 512 * 1024;

  // Without a version there is no such bundle. A forced download leaves the cache alone.
  AssetBundleDownloadFromWebOperation(std::string assetBundleName, std::string_view url,
                                      std::optional<std::string> version, int validDays, bool forceDownload = false);
  static std::string GetUrl(std::string_view url, std::string_view query);

  bool hasWebRequest() const { return !HasError() && handler_; }
  bool isSended() const { return call_ != nullptr; }
  void Send();

  std::string name() const override;
  float progress() const override;

 protected:
  bool IsDone() override { return !hasWebRequest() || (call_ && call_->IsDone()); }
  void OnUpdate() override;
  void OnUpdateEnd() override;

 private:
  void OpenCached();
  void TakeDownloaded();

  std::shared_ptr<DownloadHandlerPreallocatedBuffer> handler_;  // none: it is in the cache
  std::shared_ptr<HttpCall> call_;
};

// One content server's manifest. It is a bundle like others, and its version is what the server says just now.
class AssetBundleLoadManifestOperation : public AssetBundleLoadAssetOperation {
 public:
  AssetBundleLoadManifestOperation(const AssetBundleManager::AssetBundleManifestInfo& info,
                                   std::string_view manifestVersion);
  std::shared_ptr<AssetBundleManifest> manifest;  // once it ended well

 protected:
  void OnUpdate() override;
  void OnUpdateEnd() override;

 private:
  std::string manifestName_, baseURL_;
  std::shared_ptr<HttpCall> hashRequest_;
};

// All manifests, one after the other. They take effect together.
class AssetBundleLoadManifestsOperation : public ParallelOperation {
 public:
  AssetBundleLoadManifestsOperation(std::vector<AssetBundleManager::AssetBundleManifestInfo> infos,
                                    std::string manifestVersion);

 protected:
  std::shared_ptr<AssetAsyncOperation> GetNext(int& rate) override;
  void OnOperationFinished(AssetAsyncOperation& operation) override;
  void OnUpdateEnd() override;

 private:
  std::vector<AssetBundleManager::AssetBundleManifestInfo> infos_;
  std::string manifestVersion_;
  size_t next_ = 0;
};

class AssetBundleLoadExpirationSettingsOperation : public AssetBundleLoadAssetOperation {
 public:
  explicit AssetBundleLoadExpirationSettingsOperation(const std::string& bundleName);

 protected:
  void OnUpdateEnd() override;
};

}  // namespace game
