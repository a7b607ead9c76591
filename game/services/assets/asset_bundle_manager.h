// The one place through which the client gets asset bundles. It knows which ones the content servers list, picks the
// variant for this device, and loads them with what they depend on: shipped ones from the program's folder, others from
// the cache or over the network into it, four at a time.
//
// Each bundle counts its uses. Whoever takes one gives it back once: hold a BundleReference, or call UnloadAssetBundle.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/crash_report.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/bundles/manifest.h"
#include "engine/run/task.h"
#include "game/services/assets/asset_name.h"
#include "game/services/assets/asset_operation.h"

namespace game {

class AssetBundleLoadAssetOperation;
class AssetBundleSearchAssetOperation;
class AssetBundleSearchAssetsOperation;

enum class LoadAssetType { Asset, AllAssets, AssetWithSubAssets };

// One use of a bundle, given back when it is dropped; dropped during the load, once that has ended. It belongs to the
// load with which it was taken: a later load of the same bundle is not touched.
class BundleReference {
 public:
  struct Record;  // of one load

  BundleReference() = default;
  explicit BundleReference(std::shared_ptr<Record> record) : record_(std::move(record)) {}  // counted already
  BundleReference(BundleReference&& other) noexcept = default;
  BundleReference& operator=(BundleReference&& other) noexcept {
    std::swap(record_, other.record_);
    return *this;
  }
  ~BundleReference() { Release(); }

  explicit operator bool() const { return record_ != nullptr; }
  const std::shared_ptr<Record>& record() const { return record_; }
  void Release(bool loadedObjectsToo = false);
  // The count stays: from now on someone gives it back by name.
  void Abandon() { record_ = nullptr; }

 private:
  std::shared_ptr<Record> record_;
};

struct ExpirationSetting {
  std::vector<std::string> directoryRequirements;  // the leading folders of a bundle's name
  int dates = 0;                                   // days
};

namespace AssetBundleManager {

// --- At the start, in this order

// Reads the list of the shipped bundles; raises a FileError or JsonError. They lie below this folder, in one for the
// platform.
void InitializeForEmbedAssets(const std::string& shippedFolder);
void SetActiveVariants(std::vector<std::string> variants);
const std::vector<std::string>& ActiveVariants();
void ClearAssetBundleManifestInfo();
// A content server: its address and what ends its manifest's name. Nothing for an empty address.
void SetAssetBundleManifestInfo(std::string_view absolutePath, std::string_view nameSuffix);
std::shared_ptr<AssetAsyncOperation> Initialize(std::string manifestVersion);  // loads all manifests
std::shared_ptr<AssetAsyncOperation> InitializeExpirationSettings();
void SetExpirationDates(const std::vector<ExpirationSetting>& settings);

std::string GetPlatformName();  // the folder of this device's bundles

struct AssetBundleManifestInfo {
  std::string baseURL;  // ends in "/"
  std::string manifestName;
  std::shared_ptr<const AssetBundleManifest> loadedManifest;
};
const std::vector<AssetBundleManifestInfo>& ManifestInfos();
int ValidDays(std::string_view assetBundleName);  // in the cache; 0: for ever

// --- What there is

std::string RemapVariantName(std::string_view assetBundleName);  // with the variant for this device, if it has any
std::vector<std::string> GetAllAssetBundleNames();               // of every loaded manifest
std::vector<std::string> GetShippedAssetBundleNames();
std::vector<std::string> GetAllDependencies(std::string_view assetBundleName);
// Whether it is here in its present version. That is given whenever a manifest knows the bundle; a shipped one has
// none.
struct CachedVersion {
  bool isCached = false;
  std::optional<std::string> version;
};
CachedVersion IsVersionCached(std::string_view assetBundleName);

// Null until the bundle and all it depends on are loaded, and when that failed: then there is an error.
std::shared_ptr<AssetBundle> GetLoadFinishedAssetBundle(std::string_view assetBundleName, std::string* error = nullptr);

// --- Loading

// Takes one use, and loads the bundle if it is not there.
BundleReference Hold(std::string_view assetBundleName);

// T is any type that bundles know: Texture, SpriteImage, SceneTemplate, JsonNode ... With `autoUnload` the use of the
// bundle ends when the asset is taken, or with the operation.
template <class T>
std::shared_ptr<AssetBundleLoadAssetOperation> LoadAssetAsync(std::string_view assetBundleName, std::string assetName,
                                                              LoadAssetType loadType = LoadAssetType::Asset,
                                                              bool autoUnload = false);
// Ends when the bundle is loaded, and says whether it holds that asset; an empty name is always there.
std::shared_ptr<AssetBundleSearchAssetOperation> SearchAssetAsync(std::string_view assetBundleName,
                                                                  std::string assetName, bool autoUnload);
// Several bundles, four at a time.
std::shared_ptr<AssetBundleSearchAssetsOperation> SearchAssetsAsync(std::vector<std::string> assetBundleNames,
                                                                    bool autoUnload);
// The same for one owner, such as a screen: the uses end with the last handle to the operation, whatever has become of
// the load, and so does what is still to be loaded.
std::shared_ptr<AssetBundleSearchAssetsOperation> HoldAll(std::vector<std::string> assetBundleNames);
// Null when the load fails or is given up. The use of the bundle stays with the caller, who gives it back by name.
template <class T>
Task<std::shared_ptr<T>> LoadAssetAsync(AssetName name, CancellationToken token);

// --- Unloading

// Ends one use, or all when forced; nothing while it loads. The last one unloads the bundle and ends its uses of
// others.
void UnloadAssetBundle(std::string_view assetBundleName, bool forced = false, bool unloadAllLoadedObjects = false);
void UnloadAssetBundles(std::string_view startsWith);  // forced, with the loaded objects; in lower case

// A bundle that was opened elsewhere counts as loaded, with one use: for tools and tests.
void AddLoadedAssetBundle(std::string name, std::shared_ptr<AssetBundle> bundle);

// --- For the operations of this folder

void UpdateVariantMap(std::string_view assetBundleWithVariant);
// What the content servers have. Of a bundle that several list, the first counts.
void SetManifests(std::vector<AssetBundleManifestInfo> infos);
BundleReference LoadAssetBundleWithoutManifest(const std::string& assetBundleName, const std::string& url,
                                               std::string version);
std::shared_ptr<AssetBundle> TakeIfLoaded(std::string_view assetBundleName);  // one use, to be given back by name
std::shared_ptr<AssetBundleLoadAssetOperation> StartLoad(
    std::string_view assetBundleName, std::function<std::shared_ptr<AssetRequest>(AssetBundle&)> request,
    bool autoUnload);

}  // namespace AssetBundleManager

class AssetBundleLoadAssetOperation : public AssetAsyncOperation {
 public:
  using Request = std::function<std::shared_ptr<AssetRequest>(AssetBundle&)>;
  AssetBundleLoadAssetOperation(BundleReference reference, Request request, bool autoUnload);

  // Null until done, and when there is none of that type.
  template <class T>
  std::shared_ptr<T> GetAsset() {
    return Take(request_ && request_->IsDone() ? request_->Asset<T>() : nullptr);
  }
  template <class T>
  std::vector<std::shared_ptr<T>> GetAssets() {
    return Take(request_ && request_->IsDone() ? request_->Assets<T>() : std::vector<std::shared_ptr<T>>());
  }

  float progress() const override { return request_ ? request_->Progress() : -1; }

 protected:
  BundleReference reference_;
  bool IsDone() override { return request_ && request_->IsDone(); }
  void OnUpdate() override;
  void OnUpdateEnd() override;

 private:
  template <class Result>
  Result Take(Result result) {
    if (autoUnload_ && request_ && request_->IsDone()) reference_.Release();
    return result;
  }

  bool autoUnload_;
  Request makeRequest_;
  std::shared_ptr<AssetRequest> request_;
};

class AssetBundleSearchAssetOperation : public AssetAsyncOperation {
 public:
  AssetBundleSearchAssetOperation(BundleReference reference, std::string assetName, bool autoUnload);
  bool success = false;  // the bundle holds the asset

 protected:
  bool IsDone() override { return assetBundle_ != nullptr; }
  void OnUpdate() override;
  void OnUpdateEnd() override;

 private:
  BundleReference reference_;
  std::string assetName_;
  bool autoUnload_;
  std::shared_ptr<AssetBundle> assetBundle_;
};

class AssetBundleSearchAssetsOperation : public ParallelOperation {
 public:
  // They are unloaded when they have been found, or stay until they are given back by name or by this operation.
  enum class Uses { END, STAY, ARE_HELD };
  AssetBundleSearchAssetsOperation(std::vector<std::string> assetBundleNames, Uses uses);
  void GiveBack();

 protected:
  std::shared_ptr<AssetAsyncOperation> GetNext(int& rate) override;

 private:
  std::vector<std::string> names_;
  size_t next_ = 0;
  Uses uses_;
  std::vector<BundleReference> held_;
};

// --- Templates

template <class T>
std::shared_ptr<AssetBundleLoadAssetOperation> AssetBundleManager::LoadAssetAsync(std::string_view assetBundleName,
                                                                                  std::string assetName,
                                                                                  LoadAssetType loadType,
                                                                                  bool autoUnload) {
  return StartLoad(
      assetBundleName,
      [assetName = std::move(assetName), loadType](AssetBundle& bundle) {
        switch (loadType) {
          case LoadAssetType::AllAssets:
            return bundle.LoadAllAssetsAsync<T>();
          case LoadAssetType::AssetWithSubAssets:
            return bundle.LoadAssetWithSubAssetsAsync<T>(assetName);
          default:
            return bundle.LoadAssetAsync<T>(assetName);
        }
      },
      autoUnload);
}

template <class T>
Task<std::shared_ptr<T>> AssetBundleManager::LoadAssetAsync(AssetName name, CancellationToken token) {
  try {
    if (const auto bundle = TakeIfLoaded(name.Bundle)) co_return bundle->template LoadAsset<T>(name.Asset);
    const std::shared_ptr<AssetBundleLoadAssetOperation> load = LoadAssetAsync<T>(name.Bundle, std::move(name.Asset));
    co_await WithToken(load, token);
    co_return load->template GetAsset<T>();
  } catch (const Cancelled&) {
    co_return nullptr;
  } catch (const BundleError& error) {
    ReportException(error);
    co_return nullptr;
  }
}

}  // namespace game
