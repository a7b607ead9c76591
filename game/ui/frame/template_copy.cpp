/*
 * Clones a template out of an asset bundle, and puts such a clone before a camera as a canvas.
 */
#include "game/ui/frame/template_copy.h"

#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/draw/scene_template.h"
#include "game/base/crash_report.h"
#include "game/base/scene_objects.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/widgets/canvas/canvas_layout.h"

namespace game {

Task<TemplateCopy> LoadTemplateCopy(std::string bundle, std::string asset) {
  // Held before the load and then moved into the result; if anything throws in between, the
  // reference goes with the coroutine.
  BundleReference reference = AssetBundleManager::Hold(bundle);
  const auto load = AssetBundleManager::LoadAssetAsync<SceneTemplate>(bundle, asset, LoadAssetType::Asset, true);
  co_await load;
  if (load->HasError()) throw DownloadException(load->error());
  const auto original = load->GetAsset<SceneTemplate>();
  // A load can end without an error and still give no template. That case is also logged, unlike a
  // failed load.
  if (!original) {
    const DownloadException missing("The bundle " + bundle + " has no template " + asset + ".");
    CrashReportHelper::LogException(missing);
    throw missing;
  }

  MainScene* scene = MainScene::Instance();
  SceneObject& view = original->Object().Clone(scene ? &scene->Object() : nullptr);
  // Stays inactive until ShowCanvas has set its layer and camera.
  view.SetActive(false);
  TemplateCopy copy{&view, std::move(reference)};
  co_return std::move(copy);
}

void ShowCanvas(SceneObject& view, Camera& camera) {
  EngineUtils::SetLayer(view, camera.Object().layer);
  auto& canvas = view.GetOrAddComponent<Canvas>();
  canvas.camera = &camera;
  view.SetActive(true);
  canvas.UpdateNow();
}

}  // namespace game
