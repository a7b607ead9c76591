/*
 * Opens bundles from the shipped folder or the cache, or downloads them from a content server
 * first. The web operation settles in its constructor whether it needs a handler_; if so it waits
 * for Send, and OnUpdateEnd opens the result either way. A manifest comes the same way once its
 * server has told its version. Manifests and then expiration settings go to AssetBundleManager
 * when their operations end; the settings are matched against the bundle names in the manifests.
 */
#include "game/services/assets/asset_bundle_downloads.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "game/base/crash_report.h"
#include "game/base/text/url_utils.h"
#include "game/services/assets/asset_bundle_cache.h"

namespace game {

// --- Shipped bundles

AssetBundleDowloadFromStreamingAssetsOperation::AssetBundleDowloadFromStreamingAssetsOperation(
    std::string assetBundleName, const std::string& path)
    : AssetBundleDownloadOperation(std::move(assetBundleName)), request_(AssetBundle::LoadFromFileAsync(path)) {}

std::string AssetBundleDowloadFromStreamingAssetsOperation::name() const {
  return "AssetBundle.LoadFromFileで「" + assetBundleName + "」をダウンロード中";
}

// Gives -1 once OnUpdateEnd has dropped the request.
float AssetBundleDowloadFromStreamingAssetsOperation::progress() const {
  return request_ ? request_->Progress() : -1;
}

void AssetBundleDowloadFromStreamingAssetsOperation::OnUpdateEnd() {
  assetBundle = request_->Bundle();
  // An error set earlier is kept. The request's own text goes to the log only.
  if (!assetBundle && !HasError()) {
    if (!request_->Error().empty()) LogWarning(request_->Error());
    SetError("Failed to AssetBundle.LoadFromFile... assetBundleName: " + assetBundleName);
  }
  // IsDone reads request_ without a check, so it must not be called after this.
  request_ = nullptr;
}

// --- The cache and the web

AssetBundleDownloadFromWebOperation::AssetBundleDownloadFromWebOperation(std::string assetBundleName,
                                                                         std::string_view url,
                                                                         std::optional<std::string> version,
                                                                         int validDays, bool forceDownload)
    : AssetBundleDownloadOperation(std::move(assetBundleName)) {
  // The parameter of the same name has been moved from, so the member is read.
  const std::string& bundle = this->assetBundleName;
  if (!version) {
    LogInfo("No content server has the bundle " + bundle);  // some are there for a time only
    SetError("Invalid AssetBundleName: " + bundle);
    return;
  }
  // Leaving handler_ empty marks the bundle as cached: IsDone is then true at once, and
  // OnUpdateEnd opens the file.
  if (!forceDownload && AssetBundleCacheManager::IsVersionCached(bundle, *version)) {
    AssetBundleCacheManager::UpdateCacheTime(bundle);
    return;
  }
  sourceURL = GetUrl(url, *version);
  handler_ = std::make_shared<DownloadHandlerPreallocatedBuffer>(bundle, *version, validDays, forceDownload);
  // After a failure handler_ stays set, so that OnUpdateEnd still cleans up, but hasWebRequest
  // turns false and nothing is sent.
  if (!handler_->Prepare()) SetError("Failed to prepare downloading: " + bundle + ".", handler_->ErrorType());
}

// The version is escaped and appended, so a new version has a new address: "a/b" and "12" give
// "a/b?v=12". An empty one adds nothing.
std::string AssetBundleDownloadFromWebOperation::GetUrl(std::string_view url, std::string_view query) {
  return std::string(url) + (query.empty() ? "" : "?v=" + UrlUtils::Escape(query));
}

// Does nothing for a cached, failed or already sent bundle, so the manager may call it again for
// requests that are under way.
void AssetBundleDownloadFromWebOperation::Send() {
  if (!hasWebRequest() || isSended()) return;
  HttpRequest request = {.url = sourceURL, .blockSize = BUFFER_SIZE};
  // The callback shares the handler, which must live as long as blocks can arrive, even after
  // OnUpdateEnd has let go of it.
  request.onBlock = [handler = handler_](std::string_view block) { return handler->ReceiveData(block); };
  call_ = GamePlatform().http->Send(std::move(request));
}

std::string AssetBundleDownloadFromWebOperation::name() const {
  if (!handler_) return "キャッシュから「" + assetBundleName + "」をダウンロード中";
  return "HTTP経由で「" + assetBundleName + "」をダウンロード" + (isSended() ? "中" : "待ち");
}

// Without a handler the bundle is in the cache or the operation has ended, so it is complete. A
// download that waits for its turn stands at 0.
float AssetBundleDownloadFromWebOperation::progress() const {
  if (!handler_) return 1;
  return call_ ? call_->Progress() : 0;
}

void AssetBundleDownloadFromWebOperation::OnUpdate() {
  if (call_ && call_->HasError()) {
    SetError("WebRequest Error\nurl: " + call_->Url() + "\nresponse: " + std::to_string(call_->ResponseCode()));
  }
}

void AssetBundleDownloadFromWebOperation::OnUpdateEnd() {
  if (!handler_) {
    if (!HasError()) OpenCached();
    return;
  }
  // Without an error IsDone asks for a finished call_, so it is not null here. After a failed
  // Prepare it is null, and the test of HasError comes first for that reason.
  if (!HasError() && call_->ReceivedBytes() == 0) SetError("Downloaded Bytes is Zero: " + sourceURL);
  call_ = nullptr;
  if (HasError()) {
    handler_->CleanUpOnError();
  } else {
    TakeDownloaded();
  }
  // The handler's error is set after any other, so that a failure in storing the data also passes
  // on its cache error type.
  if (!handler_->Error().empty()) {
    SetError("DownloadHandler Error(override): " + handler_->Error(), handler_->ErrorType());
  }
  handler_ = nullptr;
}

// A broken file fails this request, with no second try here. Its version is removed from the
// index, so that a later request finds it uncached and downloads it.
void AssetBundleDownloadFromWebOperation::OpenCached() {
  const std::string file = AssetBundleCacheManager::GetFileName(assetBundleName);
  try {
    assetBundle = AssetBundle::LoadFromFile(AssetBundleCacheManager::GetCacheFilePath(file));
  } catch (const BundleError& error) {
    CrashReportHelper::LogException(error);
    SetError("Asset File broken.");
    AssetBundleCacheManager::RemoveBrokenVersion(assetBundleName);
  }
}

void AssetBundleDownloadFromWebOperation::TakeDownloaded() {
  // The data must be committed before the bundle is opened; if that fails, assetBundle stays null.
  if (!handler_->Commit()) return SetError(handler_->Error(), handler_->ErrorType());
  assetBundle = handler_->LoadAssetBundle();
  if (!assetBundle) SetError("AssetBundle.LoadFromFile failed: " + assetBundleName);
}

// --- Manifests

AssetBundleLoadManifestOperation::AssetBundleLoadManifestOperation(
    const AssetBundleManager::AssetBundleManifestInfo& info, std::string_view manifestVersion)
    : AssetBundleLoadAssetOperation(
          {}, [](AssetBundle& bundle) { return bundle.LoadAssetAsync<AssetBundleManifest>("AssetBundleManifest"); },
          true),
      manifestName_(info.manifestName),
      baseURL_(info.baseURL) {
  HttpRequest request = {.url =
                             AssetBundleDownloadFromWebOperation::GetUrl(baseURL_ + "manifesthash", manifestVersion)};
  // Asks caches on the way to check with the server, for an old answer would name an old version.
  request.headers = {{"Cache-Control", "no-cache"}};
  hashRequest_ = GamePlatform().http->Send(std::move(request));
}

// Works in two phases. Until the hash has arrived reference_ is empty, and the base class, which
// reads its record, must not run.
void AssetBundleLoadManifestOperation::OnUpdate() {
  if (hashRequest_) {
    if (!hashRequest_->IsDone()) return;
    // Clearing the member makes this branch run once; later updates go straight to the base class.
    const auto answer = std::exchange(hashRequest_, nullptr);
    if (answer->HasError()) {
      return SetError("Failed to get manifesthash.\nurl:" + answer->Url() +
                      "\nresponse:" + std::to_string(answer->ResponseCode()) + "\nerror:" + answer->Error());
    }
    // The answer becomes the version, in the address as well as in the cache index, so white space
    // around it has to go.
    reference_ =
        AssetBundleManager::LoadAssetBundleWithoutManifest(manifestName_, baseURL_, std::string(Trim(answer->Body())));
  }
  AssetBundleLoadAssetOperation::OnUpdate();
}

void AssetBundleLoadManifestOperation::OnUpdateEnd() {
  hashRequest_ = nullptr;
  if (!HasError()) manifest = GetAsset<AssetBundleManifest>();
  if (!HasError() && !manifest) SetError("This bundle holds no manifest: " + manifestName_);
  // Comes last, so that an error set just above makes the base class release the bundle.
  AssetBundleLoadAssetOperation::OnUpdateEnd();
}

AssetBundleLoadManifestsOperation::AssetBundleLoadManifestsOperation(
    std::vector<AssetBundleManager::AssetBundleManifestInfo> infos, std::string manifestVersion)
    : ParallelOperation(1), infos_(std::move(infos)), manifestVersion_(std::move(manifestVersion)) {
  progressTotal_ = static_cast<int>(infos_.size());
}

std::shared_ptr<AssetAsyncOperation> AssetBundleLoadManifestsOperation::GetNext(int&) {
  if (next_ == infos_.size()) return nullptr;
  return StartOperation<AssetBundleLoadManifestOperation>(infos_[next_++], manifestVersion_);
}

void AssetBundleLoadManifestsOperation::OnOperationFinished(AssetAsyncOperation& operation) {
  // Right only because one operation runs at a time: while the first runs next_ is 1, and its
  // manifest goes to infos_[0].
  infos_[next_ - 1].loadedManifest = dynamic_cast<AssetBundleLoadManifestOperation&>(operation).manifest;
}

void AssetBundleLoadManifestsOperation::OnUpdateEnd() {
  ParallelOperation::OnUpdateEnd();
  // SetManifests reads each loadedManifest, so one failure keeps all of them out. The manager then
  // knows no server bundles, since Initialize has emptied its map.
  if (!HasError()) AssetBundleManager::SetManifests(infos_);
}

// --- How long bundles stay in the cache

AssetBundleLoadExpirationSettingsOperation::AssetBundleLoadExpirationSettingsOperation(const std::string& bundleName)
    : AssetBundleLoadAssetOperation(
          AssetBundleManager::Hold(bundleName),
          [](AssetBundle& bundle) { return bundle.LoadAllAssetsAsync<JsonNode>(); }, true) {}

// Each JSON asset gives one setting. Their order counts, because the first that fits a bundle is
// used.
void AssetBundleLoadExpirationSettingsOperation::OnUpdateEnd() {
  if (!HasError()) {
    std::vector<ExpirationSetting> settings;
    for (const auto& json : GetAssets<JsonNode>()) {
      ExpirationSetting& setting = settings.emplace_back();
      for (const JsonNode& folder : (*json)["directoryRequirements"].Items()) {
        setting.directoryRequirements.emplace_back(folder.Value());
      }
      setting.dates = ReadNumber<int>((*json)["dates"].Value());
    }
    AssetBundleManager::SetExpirationDates(settings);
  }
  AssetBundleLoadAssetOperation::OnUpdateEnd();
}

}  // namespace game
