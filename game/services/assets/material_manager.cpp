/*
 * Shares one material per picture through a named entry with a use count, kept in the loop state.
 * A load request goes through Join first: it either counts a further use and returns an operation
 * that just watches the entry, or marks the entry as loading and leaves the work to the caller.
 * The working operation writes the material or the error into the entry, where the watchers find
 * it at their next update. Giving back the last use destroys the material, but its entry stays.
 */
#include "game/services/assets/material_manager.h"

#include <map>
#include <stdexcept>
#include <vector>

#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/view/swf_utils.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/kw_resources.h"

namespace game {
namespace {

struct SharedMaterial {
  std::shared_ptr<Material> material = {};
  std::string error = {};  // of the last load
  bool isLoading = false;
  // Counted from the request on, so it includes those who joined during the load. After a failed
  // load the old count has no meaning: Join starts again at 1.
  int uses = 0;
};
struct MaterialsState {
  std::map<std::string, SharedMaterial, std::less<>> materials;
};

auto& Materials() {
  return LoopState<MaterialsState>().materials;
}

// The first operation for a picture: it loads, and keeps the result for all the others.
class LoadingOperation : public LoadMaterialOperation {
 public:
  using LoadMaterialOperation::LoadMaterialOperation;

 private:
  // This operation brings the result itself, so it does not look for one in the entry as the
  // watchers do.
  void OnUpdate() override {}
  void OnUpdateEnd() override {
    if (!HasError()) {
      // An error that escaped from here would leave isLoading set, and later callers would join a
      // load that no longer runs.
      try {
        loadedMaterial_ = Make();
      } catch (const std::runtime_error& problem) {
        SetError(problem.what());
      }
    }
    SharedMaterial& shared = Materials()[materialName()];
    shared.isLoading = false;
    shared.material = loadedMaterial_;
    shared.error = error();
  }
  virtual std::shared_ptr<Material> Make() = 0;
};

class LoadMaterialOperationFull : public LoadingOperation {
 public:
  LoadMaterialOperationFull(std::string materialName, std::shared_ptr<AssetBundleLoadAssetOperation> textureRequest)
      : LoadingOperation(std::move(materialName)), textureRequest_(std::move(textureRequest)) {}

 private:
  bool IsDone() override { return !textureRequest_->keepWaiting(); }
  std::shared_ptr<Material> Make() override {
    auto texture = textureRequest_->GetAsset<Texture>();
    if (textureRequest_->HasError())
      throw std::runtime_error("MaterialTextureRequest Error: " + textureRequest_->error());
    if (!texture) throw std::runtime_error("MaterialTextureRequest Error: there is no picture for " + materialName());
    return MaterialManager::CreateMaterial(std::move(texture));
  }
  std::shared_ptr<AssetBundleLoadAssetOperation> textureRequest_;
};

class LoadMaterialFromWebOperation : public LoadingOperation {
 public:
  explicit LoadMaterialFromWebOperation(const std::string& url)
      : LoadingOperation(url), request_(GamePlatform().http->Send({.url = url})) {}

 private:
  bool IsDone() override { return request_->IsDone(); }
  std::shared_ptr<Material> Make() override {
    try {
      return MaterialManager::CreateMaterial(*request_);
    } catch (const PictureError& problem) {
      throw std::runtime_error("WWW(Web Image) Error\nurl: " + request_->Url() + "\nerror: " + problem.what());
    }
  }
  std::shared_ptr<HttpCall> request_;
};

// Counts a use. Null when the picture is neither here nor on its way: then the caller loads it.
std::shared_ptr<LoadMaterialOperation> Join(const std::string& materialName) {
  SharedMaterial& shared = Materials()[materialName];
  if (shared.material || shared.isLoading) {
    ++shared.uses;
    return StartOperation<LoadMaterialOperation>(materialName);
  }
  // This also wipes the error of an earlier failure, which would otherwise reach the watchers of
  // the new load.
  shared = {.isLoading = true, .uses = 1};
  return nullptr;
}

void Destroy(SharedMaterial& shared) {
  shared.uses = 0;
  // There must be a material here, which both callers check. With the pointer emptied, the next
  // request loads the picture afresh.
  std::exchange(shared.material, nullptr)->Destroy();
}

// What the vector stage knows of the materials.
class StageMaterials : public IMaterialManager {
 public:
  Task<std::shared_ptr<Material>> LoadMaterialFromWebAsync(std::string url) override {
    const auto load = MaterialManager::LoadMaterialFromWebAsync(url);
    co_await load;
    if (load->HasError()) throw std::runtime_error(load->error());
    co_return load->GetMaterial();
  }
  void UnloadAllMaterials() override { MaterialManager::UnloadAllMaterials(); }
};

}  // namespace

// The lookup runs before the name is moved away, because loadedMaterial_ is declared before
// materialName_. For a picture that is already here, IsDone is true from the start.
LoadMaterialOperation::LoadMaterialOperation(std::string materialName)
    : loadedMaterial_(MaterialManager::GetLoadedMaterial(materialName)), materialName_(std::move(materialName)) {}

void LoadMaterialOperation::OnUpdate() {
  if (loadedMaterial_) return;
  std::string error;
  loadedMaterial_ = MaterialManager::GetLoadedMaterial(materialName_, &error);
  if (!error.empty()) SetError(std::move(error));
}

namespace MaterialManager {

void Initialize() {
  SwfUtils::SetMaterialManager(std::make_shared<StageMaterials>());
}

std::shared_ptr<LoadMaterialOperation> LoadMaterialAsync(std::string_view assetBundleName, std::string_view assetName) {
  const std::string materialName = AssetName{std::string(assetBundleName), std::string(assetName)}.Material();
  // Join has to come first: when it returns null, the entry already counts as loading, and the
  // operation below must follow to clear that.
  if (auto joined = Join(materialName)) return joined;
  return StartOperation<LoadMaterialOperationFull>(
      materialName,
      AssetBundleManager::LoadAssetAsync<Texture>(assetBundleName, std::string(assetName), LoadAssetType::Asset, true));
}

std::shared_ptr<LoadMaterialOperation> LoadMaterialFromWebAsync(const std::string& url) {
  if (auto joined = Join(url)) return joined;
  return StartOperation<LoadMaterialFromWebOperation>(url);
}

std::shared_ptr<Material> GetLoadedMaterial(std::string_view materialName, std::string* error) {
  const auto found = Materials().find(materialName);
  if (error) *error = found == Materials().end() ? "" : found->second.error;
  return found == Materials().end() ? nullptr : found->second.material;
}

std::shared_ptr<Material> CreateMaterial(std::shared_ptr<Texture> texture) {
  return std::make_shared<Material>("Unlit", std::move(texture));
}

std::shared_ptr<Material> CreateMaterial(const HttpCall& download) {
  // A failed transfer raises the same type as a body that is no picture, so one catch serves the
  // callers for both.
  if (download.HasError()) throw PictureError(download.Error());
  const std::string& body = download.Body();
  return CreateMaterial(
      Texture::Decode(std::span(reinterpret_cast<const uint8_t*>(body.data()), body.size()), download.Url()));
}

void UnloadMaterial(std::string_view assetBundleName, std::string_view assetName) {
  UnloadMaterial(AssetName{std::string(assetBundleName), std::string(assetName)}.Material(), false);
}

void UnloadMaterial(std::string_view materialName, bool forced) {
  const auto found = Materials().find(materialName);
  if (found == Materials().end() || !found->second.material) return;
  // With two uses, the first call goes from 2 to 1 and keeps the material; the second reaches 0
  // and destroys it. A forced call skips the counting, and Destroy sets the count to 0.
  if (forced || --found->second.uses <= 0) Destroy(found->second);
}

void UnloadAllMaterials(std::string_view startsWith) {
  for (auto& [name, shared] : Materials()) {
    // Entries stay in the map, so destroying does not disturb the loop. A picture that is still
    // loading is passed over and arrives later all the same.
    if (shared.material && name.starts_with(startsWith)) Destroy(shared);
  }
  KWResources::UnloadUnusedAssets();
}

}  // namespace MaterialManager
}  // namespace game
