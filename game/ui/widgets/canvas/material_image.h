// A picture of a canvas screen that comes from a bundle or from the web.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/material.h"
#include "engine/run/component.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace engine {
class CanvasRawImage;
}

namespace game {

class LoadMaterialOperation;

// Shows it on the raw image of its object. Only the last load counts. Materials stay in use: the screen gives them
// back.
class MaterialImage : public Component {
 public:
  ObjectRef indicator;      // shown while there is no picture
  bool updateSize = false;  // takes the size of the picture

  // Returns the use that ReleaseMaterial gives back.
  std::shared_ptr<LoadMaterialOperation> Load(std::string_view assetBundleName, std::string_view assetName);
  void Load(std::string url);
  void StopLoad();  // and shows nothing

  static void UpdateImage(CanvasRawImage& rawImage, const Material* material, bool updateSize, SceneObject* indicator);

  void CopyFrom(const MaterialImage& original, const Copies& copies);

 private:
  void OnUpdate() override;
  void Cancel();
  void Show(const Material* material);

  std::shared_ptr<LoadMaterialOperation> load_;  // from a bundle
  std::string loadingUrl_;
  Subscription images_;
};

}  // namespace game
