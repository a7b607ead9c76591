// A picture out of a bundle on a vector screen. It gives its material back when it shows another one or is destroyed.
#pragma once

#include <functional>

#include "game/services/assets/asset_name.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class LoadMaterialOperation;

class BundlePicture : public Sprite, public IDestroyable {
 public:
  // Only the last load counts. A side of 0 is the picture's own. One that fails draws nothing.
  void Load(const AssetName& name, Vector2 size = {}, std::function<void()> drawn = nullptr);
  bool Crops = false;            // a picture is cut to the size instead of being scaled to it
  std::function<void()> Failed;  // told of a load that brought no picture
  void Destroy() override;

 private:
  std::shared_ptr<LoadMaterialOperation> load_;
  RoutineHandle drawing_;
};

// Gives back one use of the material, as soon as it has been loaded.
void ReleaseMaterial(std::shared_ptr<LoadMaterialOperation> load);

}  // namespace game
