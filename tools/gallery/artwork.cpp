// How the pages get at the game's artwork.
#include "engine/canvas/canvas_templates.h"
#include "engine/display/stage.h"
#include "engine/draw/camera.h"
#include "engine/draw/picture_assets.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/widgets/canvas_view.h"
#include "tools/gallery/gallery.h"

namespace gallery {

using namespace engine;

namespace {

void Add(const std::string& bundle) {
  game::AssetBundleManager::AddLoadedAssetBundle(
      bundle, AssetBundle::LoadFromFile(std::string(CONTENT_DIR) + "/server/Android/" + bundle));
}

}  // namespace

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
    Add(game::LinkageSWF::GetSwfBundleName(entry));
  }
  build();
}

void BuildWithTemplates(const std::vector<std::string>& bundles, const std::function<void()>& build) {
  RegisterPictureAssets();
  CanvasTemplates::RegisterTemplateAssets();
  game::RegisterCanvasWidgets();
  SceneObject::Create("Assets").AddComponent<game::AssetOperationManager>();
  for (const std::string& bundle : bundles)
    if (!game::AssetBundleManager::GetLoadFinishedAssetBundle(bundle)) Add(bundle);
  build();
}

}  // namespace gallery
