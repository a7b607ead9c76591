// Loads one asset by its name, as it is, as a material or as a view made from a template, and gives it back.
#pragma once

#include "engine/draw/scene_template.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/services/assets/material_manager.h"

namespace game::AssetBundleLoader {

template <class T = SceneTemplate>
std::shared_ptr<AssetBundleLoadAssetOperation> Load(const AssetName& assetName, bool autoUnload = false) {
  return AssetBundleManager::LoadAssetAsync<T>(assetName.Bundle, assetName.Asset, LoadAssetType::Asset, autoUnload);
}
// With everything that was loaded from the bundle, once its last use has ended or when it is forced.
inline void Unload(std::string_view bundleName, bool force = false) {
  AssetBundleManager::UnloadAssetBundle(bundleName, force, true);
}
inline void Unload(const AssetName& assetName, bool force = false) {
  Unload(assetName.Bundle, force);
}

std::shared_ptr<LoadMaterialOperation> LoadMaterial(const AssetName& assetName);
Task<std::shared_ptr<Material>> LoadMaterial(AssetName assetName, CancellationToken token);  // null when it fails
std::shared_ptr<Material> LoadedMaterial(const AssetName& assetName);                        // null: not here
void UnloadMaterial(const AssetName& assetName, bool allMaterials = false);                  // one use, or all

// The component T of a copy below the parent; see AssetBundleUtils::LoadAndCreateViewAsync.
template <class T>
Task<Handle<T>> LoadView(AssetName assetName, SceneObject* parent, CancellationToken token) {
  return AssetBundleUtils::LoadAndCreateViewAsync<T>(std::move(assetName), parent, std::move(token));
}
template <class T>
Task<Handle<T>> LoadViewWithHidden(AssetName assetName, SceneObject* parent, CancellationToken token) {
  Handle<T> view = co_await LoadView<T>(std::move(assetName), parent, std::move(token));
  if (view) view->Object().SetActive(false);
  co_return view;
}

}  // namespace game::AssetBundleLoader
