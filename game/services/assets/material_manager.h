// Materials of pictures, out of bundles or from the web: one for each picture, shared by all who asked for it,
// destroyed when the last of them gives it back.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/material.h"
#include "game/services/assets/asset_operation.h"

namespace engine {
class HttpCall;
}

namespace game {

class LoadMaterialOperation : public AssetAsyncOperation {
 public:
  explicit LoadMaterialOperation(std::string materialName);
  const std::string& materialName() const { return materialName_; }
  const std::shared_ptr<Material>& GetMaterial() const { return loadedMaterial_; }  // null until done, and on failure

 protected:
  bool IsDone() override { return loadedMaterial_ != nullptr; }
  void OnUpdate() override;
  std::shared_ptr<Material> loadedMaterial_;

 private:
  std::string materialName_;
};

namespace MaterialManager {

void Initialize();  // once, at the start

// Each call is one use, to be given back by UnloadMaterial.
std::shared_ptr<LoadMaterialOperation> LoadMaterialAsync(std::string_view assetBundleName, std::string_view assetName);
std::shared_ptr<LoadMaterialOperation> LoadMaterialFromWebAsync(const std::string& url);

// Under "BUNDLE_ASSET", or the address of a picture from the web. `error` takes the text of a failed load.
std::shared_ptr<Material> GetLoadedMaterial(std::string_view materialName, std::string* error = nullptr);
inline bool Loaded(std::string_view materialName) {
  return GetLoadedMaterial(materialName) != nullptr;
}

// Materials of the caller's own; that of a download raises a PictureError when it brought no picture.
std::shared_ptr<Material> CreateMaterial(std::shared_ptr<Texture> texture);
std::shared_ptr<Material> CreateMaterial(const HttpCall& download);

void UnloadMaterial(std::string_view assetBundleName, std::string_view assetName);
inline void UnloadMaterial(std::string_view assetBundleName, const char* assetName) {  // else it would pass for a flag
  UnloadMaterial(assetBundleName, std::string_view(assetName));
}
void UnloadMaterial(std::string_view materialName, bool forced);  // one use, or all; nothing while it loads
void UnloadAllMaterials(std::string_view startsWith = {});

}  // namespace MaterialManager
}  // namespace game
