/*
 * Loads the texture of a thumbnail and puts it on the canvas image. Load records the wanted name
 * in requested_ and starts a Fetch, which compares its own name with it after each wait and gives
 * up if another was asked for meanwhile.
 */
#include "game/ui/thumbnails/thumbnail_texture.h"

#include "game/services/assets/asset_bundle_loader.h"

namespace game {

void ThumbnailTexture::Load(const std::optional<AssetName>& name, Vector2 offset, float scale) {
  // A repeated name is ignored, new offset and scale included.
  if (name == requested_) return;
  requested_ = name;
  isLoading_ = name.has_value();
  if (!KeepsLast || !name) Image().texture = nullptr;
  if (name) RunTask(Fetch(*name, offset, scale));
}

Task<> ThumbnailTexture::Fetch(AssetName name, Vector2 offset, float scale) {
  if (DelaySeconds > 0 && !AssetBundleLoader::LoadedMaterial(name)) {
    co_await Delay(DelaySeconds);
    if (requested_ != name) co_return;
  }
  const BundleReference bundle = AssetBundleManager::Hold(name.Bundle);
  const auto load = AssetBundleLoader::Load<Texture>(name, true);
  co_await load;
  const auto texture = load->HasError() ? nullptr : load->GetAsset<Texture>();
  if (requested_ != name) co_return;
  isLoading_ = false;
  Image().texture = texture;
  // Forgetting the failed name lets the same one be requested again.
  if (!texture) requested_.reset();
  if (!texture || !HasOwnSize) co_return;
  CanvasRect& rect = RectOf(Object());
  rect.SetSize({static_cast<float>(texture->Width()), static_cast<float>(texture->Height())});
  rect.SetAnchoredPosition({offset.x, offset.y, 0});
  GetTransform().SetLocalScale({scale, scale, 1});
}

}  // namespace game
