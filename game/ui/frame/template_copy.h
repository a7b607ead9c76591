// Canvases of the main scene, made from templates.
#pragma once

#include "engine/run/object.h"
#include "engine/run/task.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/asset_name.h"

namespace engine {
class Camera;
}

namespace game {

struct TemplateCopy {
  ObjectRef view;
  BundleReference bundle;  // to be held as long as the view
};

// Below the main scene if there is one, and inactive. Raises a DownloadException.
Task<TemplateCopy> LoadTemplateCopy(std::string bundle, std::string asset);

// Makes the copy a canvas of that camera, and shows it.
void ShowCanvas(SceneObject& view, Camera& camera);

}  // namespace game
