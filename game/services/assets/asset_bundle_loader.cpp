/*
 * Passes the two parts of an asset's name on to MaterialManager, which does the loading and keeps
 * the materials.
 */
#include "game/services/assets/asset_bundle_loader.h"

namespace game::AssetBundleLoader {

std::shared_ptr<LoadMaterialOperation> LoadMaterial(const AssetName& assetName) {
  return MaterialManager::LoadMaterialAsync(assetName.Bundle, assetName.Asset);
}

// Takes its arguments by value, since a coroutine may outlive the caller's own.
Task<std::shared_ptr<Material>> LoadMaterial(AssetName assetName, CancellationToken token) {
  const std::shared_ptr<LoadMaterialOperation> load = LoadMaterial(assetName);
  co_await WithToken(load, std::move(token));
  co_return load->GetMaterial();
}

std::shared_ptr<Material> LoadedMaterial(const AssetName& assetName) {
  return MaterialManager::GetLoadedMaterial(assetName.Material());
}

// A name without a bundle is ignored.
void UnloadMaterial(const AssetName& assetName, bool allMaterials) {
  if (!assetName.Bundle.empty()) MaterialManager::UnloadMaterial(assetName.Material(), allMaterials);
}

}  // namespace game::AssetBundleLoader
