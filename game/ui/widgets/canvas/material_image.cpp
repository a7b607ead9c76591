/*
 * Fills a raw image from one of two sources and shows an indicator while there is no texture. A
 * bundle load is kept in load_ and polled by OnUpdate; a web image is asked of the ImageStore,
 * whose event delivers it if it comes later. Either kind of load first cancels what was under way,
 * so load_ and loadingUrl_ are never set together.
 */
#include "game/ui/widgets/canvas/material_image.h"

#include "engine/canvas/canvas_element.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/material_manager.h"

namespace game {

void MaterialImage::UpdateImage(CanvasRawImage& rawImage, const Material* material, bool updateSize,
                                SceneObject* indicator) {
  rawImage.texture = material ? material->MainTexture() : nullptr;
  const bool isShown = rawImage.texture != nullptr;
  rawImage.SetEnabled(isShown);
  if (updateSize && isShown) {
    const Texture& texture = *rawImage.texture;
    RectOf(rawImage.Object()).SetSize({static_cast<float>(texture.Width()), static_cast<float>(texture.Height())});
  }
  if (indicator) indicator->SetActive(!isShown);
}

void MaterialImage::Show(const Material* material) {
  UpdateImage(Object().GetOrAddComponent<CanvasRawImage>(), material, updateSize, indicator.Get());
}

std::shared_ptr<LoadMaterialOperation> MaterialImage::Load(std::string_view assetBundleName,
                                                           std::string_view assetName) {
  StopLoad();
  // The local copy is what gets returned, because OnUpdate empties load_ when the material is
  // already there.
  const auto load = load_ = MaterialManager::LoadMaterialAsync(assetBundleName, assetName);
  OnUpdate();  // it may be here already
  return load;
}

void MaterialImage::OnUpdate() {
  // A load that stops waiting without a material passes too, and Show(nullptr) then leaves the
  // indicator on.
  if (!load_ || (load_->keepWaiting() && !load_->GetMaterial())) return;
  Show(std::exchange(load_, nullptr)->GetMaterial().get());
}

void MaterialImage::Load(std::string url) {
  Cancel();
  ImageStore* store = url.empty() ? nullptr : ImageStore::Instance();
  if (!store) return Show(nullptr);
  loadingUrl_ = url;
  images_ = store->ImageStoreEvent([this](const ImageStoreEventArgs& image) {
    // The event can report other images as well, so only the URL asked for last may change the
    // picture.
    if (image.Url == loadingUrl_) Show(image.Mat.get());
  });
  Show(store->GetImage(url).get());
}

void MaterialImage::Cancel() {
  load_ = nullptr;
  loadingUrl_.clear();
  images_ = nullptr;
}

void MaterialImage::StopLoad() {
  Cancel();
  Show(nullptr);
}

void MaterialImage::CopyFrom(const MaterialImage& original, const Copies& copies) {
  indicator = copies(original.indicator);
  updateSize = original.updateSize;
}

}  // namespace game
