/*
 * Opens a bundle from a file through an asynchronous request, which the constructor starts and
 * OnUpdateEnd turns into the bundle or an error.
 */
#include "game/assets/asset_bundle_downloads.h"

#include "engine/base/log.h"

namespace game {

AssetBundleDowloadFromStreamingAssetsOperation::AssetBundleDowloadFromStreamingAssetsOperation(
    std::string assetBundleName, const std::string& path)
    : AssetBundleDownloadOperation(std::move(assetBundleName)), request_(AssetBundle::LoadFromFileAsync(path)) {}

std::string AssetBundleDowloadFromStreamingAssetsOperation::name() const {
  return "AssetBundle.LoadFromFileで「" + assetBundleName + "」をダウンロード中";
}

float AssetBundleDowloadFromStreamingAssetsOperation::progress() const {
  // The value is -1 once OnUpdateEnd has dropped the request.
  return request_ ? request_->Progress() : -1;
}

void AssetBundleDowloadFromStreamingAssetsOperation::OnUpdateEnd() {
  assetBundle = request_->Bundle();
  // An error that is already set is kept. The request's own message goes to the log, not into the
  // error.
  if (!assetBundle && !HasError()) {
    if (!request_->Error().empty()) LogWarning(request_->Error());
    SetError("Failed to AssetBundle.LoadFromFile... assetBundleName: " + assetBundleName);
  }
  request_ = nullptr;
}

}  // namespace game
