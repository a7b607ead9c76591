// How the bundle manager gets a bundle onto the device and into memory.
#pragma once

#include <memory>
#include <string>

#include "engine/bundles/asset_bundle.h"
#include "game/assets/asset_operation.h"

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

// Takes a bundle from the cache, or from its content server into the cache.
class AssetBundleDownloadFromWebOperation : public AssetBundleDownloadOperation {
 public:
  explicit AssetBundleDownloadFromWebOperation(std::string assetBundleName)
      : AssetBundleDownloadOperation(std::move(assetBundleName)) {
    SetError("Invalid AssetBundleName: " + this->assetBundleName);
  }

 protected:
  bool IsDone() override { return true; }
};

}  // namespace game
