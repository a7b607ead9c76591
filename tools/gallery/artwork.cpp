// How the pages get at the game's artwork.
#include "engine/display/stage.h"
#include "engine/draw/camera.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "tools/gallery/gallery.h"

namespace gallery {

using namespace engine;

void BuildWithArtwork(std::vector<game::LinkageSWF::Entry> artwork, std::function<void()> build) {
  SceneObject& object = SceneObject::Create(std::string(game::SwfUtils::CAMERA_FOR_SWF));
  auto& camera = object.AddComponent<Camera>();
  camera.depth = 10;
  camera.cullingMask = 0;
  object.AddComponent<StageCamera>();
  game::SwfUtils::Initialize();
  game::LayoutUtils::SetUp();

  artwork.insert(artwork.end(), {game::LinkageSWF::EMBED_ASSETS, game::LinkageSWF::EMBED_NUMBERS});
  for (const auto& entry : artwork) {
    if (game::LinkageSWF::IsLoadedSwf(entry)) continue;
    const std::string name = game::LinkageSWF::GetSwfBundleName(entry);
    game::AssetBundleManager::AddLoadedAssetBundle(
        name, AssetBundle::LoadFromFile(std::string(CONTENT_DIR) + "/server/Android/" + name));
  }
  build();
}

}  // namespace gallery
