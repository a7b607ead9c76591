/*
 * Loads a material asynchronously, draws it into a sprite and gives its use back afterwards. Load
 * starts the Draw routine, which waits for the operation and then draws or calls Failed. The
 * material stays in use until Destroy or the next Load hands load_ to ReleaseMaterial.
 */
#include "game/ui/widgets/views/bundle_picture.h"

#include "game/base/waiting/routine_host.h"
#include "game/services/assets/material_manager.h"

namespace game {

namespace {

Steps ReleaseWhenLoaded(std::shared_ptr<LoadMaterialOperation> load) {
  while (load->keepWaiting()) co_yield NEXT_FRAME;
  MaterialManager::UnloadMaterial(load->materialName(), false);
}

Steps Draw(Handle<BundlePicture> picture, std::shared_ptr<LoadMaterialOperation> load, Vector2 size,
           std::function<void()> drawn) {
  while (load->keepWaiting()) co_yield NEXT_FRAME;
  const std::shared_ptr<Material> material = load->GetMaterial();
  if (!picture) co_return;
  if (!material || !material->MainTexture()) {
    if (picture->Failed) picture->Failed();
    co_return;
  }
  const auto ownWidth = static_cast<float>(material->MainTexture()->Width()),
             ownHeight = static_cast<float>(material->MainTexture()->Height());
  const Rectangle area{0, 0, size.x > 0 ? size.x : ownWidth, size.y > 0 ? size.y : ownHeight};
  // Cropping never enlarges: a 100 by 80 picture asked for at 60 by 100 fills 60 by 80, from 0.6
  // of its width and its full height.
  const Rectangle cut{0, 0, std::min(area.width, ownWidth), std::min(area.height, ownHeight)};
  if (picture->Crops) {
    picture->graphics.DrawMaterial(material, {0, 0, cut.width / ownWidth, cut.height / ownHeight}, cut);
  } else {
    picture->graphics.DrawMaterial(material, {0, 0, 1, 1}, area);
  }
  if (drawn) drawn();
}

}  // namespace

void ReleaseMaterial(std::shared_ptr<LoadMaterialOperation> load) {
  if (!load) return;
  if (!load->keepWaiting()) return MaterialManager::UnloadMaterial(load->materialName(), false);
  // The routine keeps an unfinished load alive and unloads it once it ends.
  EngineUtils::StartAsyncRoutine(ReleaseWhenLoaded(std::move(load)));
}

void BundlePicture::Load(const AssetName& name, Vector2 size, std::function<void()> drawn) {
  // Starts the new load before Destroy gives back the old one, so showing the same material again
  // takes its new use first.
  auto load = MaterialManager::LoadMaterialAsync(name.Bundle, name.Asset);
  Destroy();
  load_ = std::move(load);
  drawing_ = EngineUtils::StartAsyncRoutine(Draw(this, load_, size, std::move(drawn)));
}

void BundlePicture::Destroy() {
  if (drawing_) EngineUtils::StopAsyncRoutine(std::exchange(drawing_, nullptr));
  graphics.Clear();
  ReleaseMaterial(std::exchange(load_, nullptr));
}

}  // namespace game
