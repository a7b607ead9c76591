/*
 * Keeps one record for each bundle name in BundlesState and counts its uses. A request turns its
 * name into the listed form, and Take counts it and starts a load from the shipped folder or a
 * content server. OnDownloaded fills the record in, and waiting operations poll it through LookUp
 * until its dependencies are there too. Ending the last use unloads the bundle and gives up its
 * dependencies. Active variants must be set before shipped names or manifests are read, and
 * manifests before expiration settings.
 */
#include "game/services/assets/asset_bundle_manager.h"

#include <algorithm>
#include <set>

#include "engine/base/files.h"
#include "engine/base/text.h"
#include "engine/bundles/resources.h"
#include "engine/device/platform.h"
#include "engine/display/symbols.h"
#include "engine/run/loop_state.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_downloads.h"
#include "game/services/assets/asset_bundle_utils.h"

namespace game {

// The references share it, so it can outlive its place in the map. From then on isListed is false
// and releasing a reference changes no counts.
struct BundleReference::Record {
  std::string name;
  std::shared_ptr<AssetBundle> assetBundle = {};  // null while it loads and after a failure
  std::string error = {};
  CacheErrorType errorType = CacheErrorType::NONE;
  // All uses, those in neededCount included: 3 here and 1 there mean that two were asked for
  // directly.
  int referencedCount = 0;
  int neededCount = 0;   // how many of these uses are by bundles that depend on it
  bool isListed = true;  // not unloaded yet, and not replaced

  // A bundle keeps what it depends on while someone has asked for it. One that is only here for other bundles need not:
  // those keep all of it.
  bool keepsDependencies = false;
  struct Dependency {
    std::string name;
    BundleReference reference;
  };
  std::vector<Dependency> dependencies = {};

  // A failed load must therefore leave a text in error, or the record would seem to load for ever.
  bool IsLoading() const { return !assetBundle && error.empty(); }
};

namespace {

// So many entries at the front of requestingBundles are under way; the others wait.
constexpr int PARALLEL_WEB_REQUEST_COUNT = 4;

using Record = BundleReference::Record;

struct BundlesState {
  BundlesState() {
    finished = AssetOperationManager::AddFinishedEventListener<AssetBundleDownloadOperation>(
        [this](AssetBundleDownloadOperation& download) { OnDownloaded(download); });
  }
  // References may outlive this state. Marking their records keeps a late Release from looking for
  // it again.
  ~BundlesState() {
    for (auto& [name, record] : records) {
      record->isListed = false;
      Symbols::UnloadSwf(name);
    }
  }
  void OnDownloaded(AssetBundleDownloadOperation& download);

  std::string embedBaseURL;
  std::set<std::string, std::less<>> embedAssetBundleNames;
  std::vector<AssetBundleManager::AssetBundleManifestInfo> manifestInfos;
  // By bundle name, the server that has it. The entries of one server share a copy of its info,
  // which keeps the manifest alive when manifestInfos is cleared.
  std::map<std::string, std::shared_ptr<const AssetBundleManager::AssetBundleManifestInfo>, std::less<>> manifestMap;
  // In days. A name that is missing counts as 0.
  std::map<std::string, int, std::less<>> expirationDates;
  std::vector<std::string> activeVariants;
  std::map<std::string, std::string, std::less<>> variants;  // of each bundle that has some, the one for this device
  std::map<std::string, std::shared_ptr<Record>, std::less<>> records;
  std::vector<std::shared_ptr<AssetBundleDownloadFromWebOperation>> requestingBundles;  // sent or waiting, in order
  // Declared last and so destroyed first, before the containers that the listener uses.
  Subscription finished;
};

BundlesState& SharedBundles() {
  return LoopState<BundlesState>();
}

std::shared_ptr<Record> FindRecord(std::string_view name) {
  const auto found = SharedBundles().records.find(name);
  return found == SharedBundles().records.end() ? nullptr : found->second;
}

// So many at a time, in the order in which they were asked for.
void SendWaitingRequests() {
  int sent = 0;
  for (const auto& request : SharedBundles().requestingBundles) {
    // Counts places in the queue, not new requests: those under way are still in it, and Send
    // ignores them. With six entries the first four are sent and the fifth ends the loop.
    if (sent++ == PARALLEL_WEB_REQUEST_COUNT) return;
    request->Send();
  }
}

struct WebSource {
  std::string url;  // ends in "/"
  std::optional<std::string> version;
};

// A bundle that no manifest lists, or that has only a default hash, comes back without a version;
// the download operation turns that into an error.
WebSource SourceOf(const std::string& name) {
  const auto found = SharedBundles().manifestMap.find(name);
  if (found == SharedBundles().manifestMap.end()) return {};
  const Hash128 hash = found->second->loadedManifest->GetAssetBundleHash(name);
  if (hash == Hash128()) return {found->second->baseURL, std::nullopt};
  return {found->second->baseURL, hash.Text()};
}

void StartDownload(const std::string& name, WebSource source) {
  const auto download = StartOperation<AssetBundleDownloadFromWebOperation>(
      name, source.url + name, std::move(source.version), AssetBundleManager::ValidDays(name));
  // A cached bundle or one that failed at once takes no place in the queue.
  if (!download->hasWebRequest()) return;
  SharedBundles().requestingBundles.push_back(download);
  SendWaitingRequests();
}

// Counts one use more, and starts the load unless the bundle is there or on its way.
std::shared_ptr<Record> Take(const std::string& name, const WebSource* source = nullptr) {
  // A new name gets a null entry here. The reference stays valid while other names are added, as
  // std::map does not move its elements.
  auto& listed = SharedBundles().records[name];
  if (listed && listed->error.empty()) {
    ++listed->referencedCount;
    return listed;
  }
  // A failed record is replaced, so that asking again tries again. Its old holders keep it, but
  // their releases no longer count and cannot lower the new record's number.
  if (listed) listed->isListed = false;
  // The record is listed before its load starts, because OnDownloaded finds it by name.
  const auto record = listed = std::make_shared<Record>(Record{.name = name, .referencedCount = 1});
  if (SharedBundles().embedAssetBundleNames.contains(name)) {
    StartOperation<AssetBundleDowloadFromStreamingAssetsOperation>(name, SharedBundles().embedBaseURL + name);
  } else {
    StartDownload(name, source ? *source : SourceOf(name));
  }
  return record;
}

// A use on behalf of a dependent bundle. The name must already have its variant, as
// GetAllDependencies returns it.
BundleReference Need(const std::string& name) {
  auto record = Take(name);
  ++record->neededCount;
  return BundleReference(std::move(record));
}

void KeepDependencies(Record& record) {
  // The flag lets this run once, however many direct uses follow.
  if (std::exchange(record.keepsDependencies, true)) return;
  for (const std::string& name : AssetBundleManager::GetAllDependencies(record.name)) {
    record.dependencies.push_back({name, Need(name)});
  }
}

void GiveUpDependencies(Record& record, bool loadedObjectsToo) {
  record.keepsDependencies = false;
  for (auto& [name, reference] : std::exchange(record.dependencies, {})) {
    // The order matters, since Release compares both counts. With 2 uses, 1 of them needed, this
    // makes 2 and 0, then 1 and 0, and the direct use keeps its dependencies. The other way round
    // it would compare 1 with 1 and drop them. Release also empties the reference, so record()
    // must be read first.
    --reference.record()->neededCount;
    reference.Release(loadedObjectsToo);
  }
}

BundleReference AskFor(const std::string& name) {
  auto record = Take(name);
  // A bundle that was here only for others now needs its own dependencies. For one still loading
  // OnDownloaded sees to that.
  if (record->assetBundle) KeepDependencies(*record);
  return BundleReference(std::move(record));
}

// The artwork of the vector screens goes with its bundle.
void Unload(const std::shared_ptr<Record>& record, bool loadedObjectsToo) {
  record->isListed = false;
  const auto listed = SharedBundles().records.find(record->name);
  // Another record may have taken the name, and that one has to stay.
  if (listed != SharedBundles().records.end() && listed->second == record) SharedBundles().records.erase(listed);
  if (record->assetBundle) {
    Symbols::UnloadSwf(record->name);
    record->assetBundle->Unload(loadedObjectsToo);
  }
  // Comes after the bundle itself, and may unload dependencies that nothing else uses.
  GiveUpDependencies(*record, loadedObjectsToo);
}

// What is used no more goes; a load first comes to its end.
void EndUse(const std::shared_ptr<Record>& record, bool loadedObjectsToo) {
  --record->referencedCount;
  // The count may reach 0 here, and a new request may still raise it; OnDownloaded looks at it
  // when the load ends.
  if (record->IsLoading()) return;
  if (record->referencedCount <= 0) {
    Unload(record, loadedObjectsToo);
  } else if (record->referencedCount <= record->neededCount) {
    // Only dependent bundles still use it, and they hold all that it needs. With 2 uses and 1
    // needed, ending the direct one leaves 1 and 1 and leads here.
    GiveUpDependencies(*record, loadedObjectsToo);
  }
}

void BundlesState::OnDownloaded(AssetBundleDownloadOperation& download) {
  const auto record = FindRecord(download.assetBundleName);
  // The listener hears of every finished download. One whose record is gone, or already has a
  // bundle or an error, changes no record.
  if (record && record->IsLoading()) {
    if (download.HasError()) {
      record->error =
          "Failed downloading bundle " + record->name + " from " + download.sourceURL + ": " + download.error();
      record->errorType = download.errorType();
    } else {
      record->assetBundle = download.assetBundle;
      // Captures the name alone. The record owns the bundle, so holding the record here would keep
      // both alive for ever.
      record->assetBundle->whenDamaged = [name = record->name] { AssetBundleCacheManager::RemoveBrokenVersion(name); };
    }
    if (record->referencedCount <= 0) {
      Unload(record, false);  // nobody wants it any more
    } else if (record->assetBundle && record->referencedCount > record->neededCount) {
      // Dependencies are first asked for now, when the bundle itself is there, and not together
      // with it.
      KeepDependencies(*record);
    }
  }
  // Frees the place in the queue before the next requests are sent. A shipped or cached bundle was
  // never in it, and nothing is erased.
  std::erase_if(requestingBundles, [&](const auto& request) { return request.get() == &download; });
  SendWaitingRequests();
}

// Null until the bundle and all that it depends on are loaded. A dependency that failed does not hold the bundle back;
// one that was unloaded by force comes back.
std::shared_ptr<AssetBundle> FinishedBundle(Record& record) {
  if (!record.assetBundle) return nullptr;
  for (auto& [name, reference] : record.dependencies) {
    // An unlisted dependency was unloaded, or had failed and was replaced by a later request.
    // Either way a new use is taken, and its load is waited for.
    if (!reference.record()->isListed) reference = Need(name);
    if (reference.record()->IsLoading()) return nullptr;
  }
  return record.assetBundle;
}

// For an operation that waits for its bundle: a failure ends it.
std::shared_ptr<AssetBundle> LookUp(const BundleReference& use, AssetAsyncOperation& operation) {
  // Null means either that the load goes on or that the operation now has an error. The record's
  // own error is tested first, since a failed record may also have been replaced and would
  // otherwise report the vaguer message.
  Record& record = *use.record();
  if (!record.error.empty()) {
    operation.SetError(record.error, record.errorType);
  } else if (!record.isListed) {
    operation.SetError("The bundle was unloaded before its load had ended: " + record.name);
  }
  return operation.HasError() ? nullptr : FinishedBundle(record);
}

// The form under which records are listed: with "hd" as the variant of "chara/a", "Chara/A"
// becomes "chara/a.hd".
std::string NameOf(std::string_view requested) {
  return AssetBundleManager::RemapVariantName(ToLower(requested));
}

}  // namespace

void BundleReference::Release(bool loadedObjectsToo) {
  // Emptied first, so a second Release does nothing.
  const auto record = std::exchange(record_, nullptr);
  if (record && record->isListed) EndUse(record, loadedObjectsToo);
}

namespace AssetBundleManager {

// Builds the folder from the platform's name: "data" gives "data/iOS/" on an iPhone. The names
// listed there are later opened from it, even when a content server has them too.
void InitializeForEmbedAssets(const std::string& shippedFolder) {
  BundlesState& state = SharedBundles();
  state.embedBaseURL = shippedFolder + "/" + GetPlatformName() + "/";
  Resources::SetFolder(state.embedBaseURL);
  const JsonNode settings = JsonNode::Parse(ReadFile(state.embedBaseURL + "embedsettings.txt"));
  for (const JsonNode& name : settings["AssetBundleNames"].Items()) {
    state.embedAssetBundleNames.emplace(name.Value());
    UpdateVariantMap(name.Value());
  }
}

// Affects only names read afterwards; what UpdateVariantMap has already chosen stays.
void SetActiveVariants(std::vector<std::string> variants) {
  SharedBundles().activeVariants = std::move(variants);
}
const std::vector<std::string>& ActiveVariants() {
  return SharedBundles().activeVariants;
}

// With "hd" active, "chara/a.hd" enters "hd" under "chara/a". Names without a dot or with an
// inactive variant are passed over. When several active variants of one bundle are read, the last
// one stays.
void UpdateVariantMap(std::string_view assetBundleWithVariant) {
  const size_t dot = assetBundleWithVariant.rfind('.');
  if (dot == std::string_view::npos) return;
  const std::string variant(assetBundleWithVariant.substr(dot + 1));
  const auto& active = SharedBundles().activeVariants;
  if (std::find(active.begin(), active.end(), variant) == active.end()) return;
  SharedBundles().variants[std::string(assetBundleWithVariant.substr(0, dot))] = variant;
}

std::string GetPlatformName() {
  // Every device that is not an iPhone counts as Android.
  return GamePlatform().device->GetKind() == Device::Kind::IPhone ? "iOS" : "Android";
}

void ClearAssetBundleManifestInfo() {
  SharedBundles().manifestInfos.clear();
}

// On an iPhone "x/cdn" with the suffix "b" gives the address "x/cdn/iOS/" and the manifest name
// "iOS-b". The manifest itself stays null until it has been loaded. An empty path adds no server.
void SetAssetBundleManifestInfo(std::string_view absolutePath, std::string_view nameSuffix) {
  if (absolutePath.empty()) return;
  const std::string platform = GetPlatformName();
  const std::string separator = absolutePath.ends_with('/') ? "" : "/";
  const std::string ending = nameSuffix.empty() ? "" : "-" + std::string(nameSuffix);
  SharedBundles().manifestInfos.push_back(
      {std::string(absolutePath) + separator + platform + "/", platform + ending, nullptr});
}

const std::vector<AssetBundleManifestInfo>& ManifestInfos() {
  return SharedBundles().manifestInfos;
}

// Every info must have its manifest loaded, for it is read here without a check.
void SetManifests(std::vector<AssetBundleManifestInfo> infos) {
  BundlesState& state = SharedBundles();
  state.manifestMap.clear();
  for (const AssetBundleManifestInfo& info : infos) {
    const auto shared = std::make_shared<const AssetBundleManifestInfo>(info);
    for (std::string& name : info.loadedManifest->GetAllAssetBundles()) {
      // A name that is already there is not replaced, so the server that was set first wins.
      state.manifestMap.emplace(std::move(name), shared);
    }
    for (const std::string& name : info.loadedManifest->GetAllAssetBundlesWithVariant()) UpdateVariantMap(name);
  }
  state.manifestInfos = std::move(infos);
}

std::shared_ptr<AssetAsyncOperation> Initialize(std::string manifestVersion) {
  // Until the operation ends no server's bundle is known, and asking for one that is not shipped
  // fails.
  SharedBundles().manifestMap.clear();
  return StartOperation<AssetBundleLoadManifestsOperation>(SharedBundles().manifestInfos, std::move(manifestVersion));
}

std::shared_ptr<AssetAsyncOperation> InitializeExpirationSettings() {
  return StartOperation<AssetBundleLoadExpirationSettingsOperation>("expirationsettings");
}

int ValidDays(std::string_view assetBundleName) {
  const auto found = SharedBundles().expirationDates.find(assetBundleName);
  return found == SharedBundles().expirationDates.end() ? 0 : found->second;
}

// Goes through the names in the manifests, so those must be set. Each name takes the first setting
// that fits, and one that none fits keeps what it had. Downloads already started are not affected,
// since they read their days at the start.
void SetExpirationDates(const std::vector<ExpirationSetting>& settings) {
  for (const auto& [name, manifest] : SharedBundles().manifestMap) {
    const auto fits = [&name = name](const ExpirationSetting& setting) {
      return AssetBundleUtils::IsMatchingName(name, std::nullopt, setting.directoryRequirements);
    };
    const auto setting = std::find_if(settings.begin(), settings.end(), fits);
    if (setting != settings.end()) SharedBundles().expirationDates[name] = setting->dates;
  }
}

std::string RemapVariantName(std::string_view assetBundleName) {
  const auto found = SharedBundles().variants.find(assetBundleName);
  std::string name(assetBundleName);
  return found == SharedBundles().variants.end() ? name : name + "." + found->second;
}

std::vector<std::string> GetAllAssetBundleNames() {
  std::vector<std::string> names;
  for (const auto& [name, manifest] : SharedBundles().manifestMap) names.push_back(name);
  return names;
}

std::vector<std::string> GetShippedAssetBundleNames() {
  const auto& names = SharedBundles().embedAssetBundleNames;
  return {names.begin(), names.end()};
}

// Empty for a bundle that no manifest lists. The variants are added, so that the names match those
// of the records.
std::vector<std::string> GetAllDependencies(std::string_view assetBundleName) {
  const auto found = SharedBundles().manifestMap.find(assetBundleName);
  if (found == SharedBundles().manifestMap.end()) return {};
  auto names = found->second->loadedManifest->GetAllDependencies(assetBundleName);
  for (std::string& name : names) name = RemapVariantName(name);
  return names;
}

// A shipped bundle counts as cached and has no version. An unknown one is not cached and has none
// either, while one that must still be downloaded returns its version.
CachedVersion IsVersionCached(std::string_view assetBundleName) {
  if (SharedBundles().embedAssetBundleNames.contains(assetBundleName)) return {true, std::nullopt};
  std::optional<std::string> version = SourceOf(std::string(assetBundleName)).version;
  const bool isCached = version && AssetBundleCacheManager::IsVersionCached(assetBundleName, *version);
  return {isCached, std::move(version)};
}

// Expects the listed form of the name and counts no use. Null with an empty error means that the
// bundle is unknown or that it or a dependency is still loading.
std::shared_ptr<AssetBundle> GetLoadFinishedAssetBundle(std::string_view assetBundleName, std::string* error) {
  const auto record = FindRecord(assetBundleName);
  if (error) *error = record ? record->error : "";
  return record ? FinishedBundle(*record) : nullptr;
}

BundleReference Hold(std::string_view assetBundleName) {
  return AskFor(NameOf(assetBundleName));
}

std::shared_ptr<AssetBundle> TakeIfLoaded(std::string_view assetBundleName) {
  const std::string name = NameOf(assetBundleName);
  BundleReference use = AskFor(name);  // first, for it may bring what the bundle depends on
  auto bundle = GetLoadFinishedAssetBundle(name);
  // The use stays counted though no reference holds it any longer; UnloadAssetBundle can end it.
  if (bundle) use.Abandon();
  return bundle;
}

// The name is used as it stands, and the given source takes the place of the manifests, which are
// not known yet when a manifest is loaded. If the bundle is already listed without an error,
// address and version are ignored.
BundleReference LoadAssetBundleWithoutManifest(const std::string& assetBundleName, const std::string& url,
                                               std::string version) {
  const WebSource source = {url, std::move(version)};
  return BundleReference(Take(assetBundleName, &source));
}

std::shared_ptr<AssetBundleLoadAssetOperation> StartLoad(std::string_view assetBundleName,
                                                         AssetBundleLoadAssetOperation::Request request,
                                                         bool autoUnload) {
  return StartOperation<AssetBundleLoadAssetOperation>(Hold(assetBundleName), std::move(request), autoUnload);
}

std::shared_ptr<AssetBundleSearchAssetOperation> SearchAssetAsync(std::string_view assetBundleName,
                                                                  std::string assetName, bool autoUnload) {
  return StartOperation<AssetBundleSearchAssetOperation>(Hold(assetBundleName), std::move(assetName), autoUnload);
}

std::shared_ptr<AssetBundleSearchAssetsOperation> SearchAssetsAsync(std::vector<std::string> assetBundleNames,
                                                                    bool autoUnload) {
  using Uses = AssetBundleSearchAssetsOperation::Uses;
  return StartOperation<AssetBundleSearchAssetsOperation>(std::move(assetBundleNames),
                                                          autoUnload ? Uses::END : Uses::STAY);
}

std::shared_ptr<AssetBundleSearchAssetsOperation> HoldAll(std::vector<std::string> assetBundleNames) {
  using Uses = AssetBundleSearchAssetsOperation::Uses;
  auto load = StartOperation<AssetBundleSearchAssetsOperation>(std::move(assetBundleNames), Uses::ARE_HELD);
  auto* operation = load.get();
  // The returned pointer does not own the operation; its deleter does. When the last copy goes,
  // GiveBack runs and the bundles are given up.
  return {operation, [load = std::move(load)](auto*) { load->GiveBack(); }};
}

void UnloadAssetBundle(std::string_view assetBundleName, bool forced, bool unloadAllLoadedObjects) {
  const auto record = FindRecord(NameOf(assetBundleName));
  // A bundle that is still loading is left alone, even when forced.
  if (!record || record->IsLoading()) return;
  if (forced) {
    Unload(record, unloadAllLoadedObjects);
  } else if (record->referencedCount > record->neededCount) {
    EndUse(record, unloadAllLoadedObjects);
  }
}

void UnloadAssetBundles(std::string_view startsWith) {
  // Chosen first and unloaded afterwards, because Unload erases entries from the map, also those
  // of dependencies. For the same reason a chosen record may be gone already when its turn comes.
  std::vector<std::shared_ptr<Record>> chosen;
  for (const auto& [name, record] : SharedBundles().records) {
    if (name.starts_with(startsWith) && !record->IsLoading()) chosen.push_back(record);
  }
  for (const auto& record : chosen) {
    if (record->isListed) Unload(record, true);
  }
}

void AddLoadedAssetBundle(std::string name, std::shared_ptr<AssetBundle> bundle) {
  // References to the old record no longer count. The new one starts with one use that no
  // reference holds, so it stays until UnloadAssetBundle ends that use or it is forced out.
  if (const auto old = FindRecord(name)) Unload(old, false);
  SharedBundles().records[name] =
      std::make_shared<Record>(Record{.name = name, .assetBundle = std::move(bundle), .referencedCount = 1});
}

}  // namespace AssetBundleManager

// --- Operations

AssetBundleLoadAssetOperation::AssetBundleLoadAssetOperation(BundleReference reference, Request request,
                                                             bool autoUnload)
    : reference_(std::move(reference)), autoUnload_(autoUnload), makeRequest_(std::move(request)) {}

// Asks for the bundle at each update until it is there, then starts the request in the same update
// and only watches that from then on.
void AssetBundleLoadAssetOperation::OnUpdate() {
  if (!request_) {
    const auto bundle = LookUp(reference_, *this);
    if (bundle) request_ = makeRequest_(*bundle);
  }
  if (request_ && request_->IsDone() && !request_->Error().empty()) SetError(request_->Error());
}

void AssetBundleLoadAssetOperation::OnUpdateEnd() {
  if (!autoUnload_) reference_.Abandon();
  // With autoUnload_ a success keeps the reference in the operation, where the assets may still be
  // read; a failure gives it back now.
  if (HasError()) reference_.Release();
}

AssetBundleSearchAssetOperation::AssetBundleSearchAssetOperation(BundleReference reference, std::string assetName,
                                                                 bool autoUnload)
    : reference_(std::move(reference)), assetName_(std::move(assetName)), autoUnload_(autoUnload) {}

void AssetBundleSearchAssetOperation::OnUpdate() {
  // Waits for the bundle and its dependencies only; no asset is loaded.
  assetBundle_ = LookUp(reference_, *this);
}

void AssetBundleSearchAssetOperation::OnUpdateEnd() {
  // Must be read before the release, which may unload the bundle. An empty asset name asks only
  // whether the bundle could be loaded.
  success = assetBundle_ && (assetName_.empty() || assetBundle_->Contains(assetName_));
  if (!autoUnload_) reference_.Abandon();
  reference_.Release();
}

AssetBundleSearchAssetsOperation::AssetBundleSearchAssetsOperation(std::vector<std::string> assetBundleNames, Uses uses)
    : ParallelOperation(4), names_(std::move(assetBundleNames)), uses_(uses) {
  progressTotal_ = static_cast<int>(names_.size());
}

std::shared_ptr<AssetAsyncOperation> AssetBundleSearchAssetsOperation::GetNext(int&) {
  // completed_ rises only when an empty name is skipped, as no operation will finish for it. With
  // "" and "a" it is 1 when "a" starts, so the progress can still reach its total of 2.
  for (; next_ < names_.size(); ++completed_) {
    const std::string& name = names_[next_++];
    if (name.empty()) continue;
    // A use of its own, taken before the search, so that the bundle stays when the search ends its
    // use.
    if (uses_ == Uses::ARE_HELD) held_.push_back(AssetBundleManager::Hold(name));
    return AssetBundleManager::SearchAssetAsync(name, {}, uses_ != Uses::STAY);
  }
  return nullptr;
}

void AssetBundleSearchAssetsOperation::GiveBack() {
  // While loads are still running, the error ends the operation before the held uses are given
  // back.
  if (keepWaiting()) SetError("Nobody wants these bundles any more.");
  held_.clear();
}

}  // namespace game
