// The display list above the battle's own: start views, sub-totals and counter effects stand on it.
#pragma once

#include <memory>

#include "game/base/view/swf_utils.h"

namespace game {

// On an object with a camera and a StageCamera.
class Overlay2DCamera : public Component {
 public:
  static std::shared_ptr<engine::Stage> Stage();  // none without such a camera

  // On top of CONTENT or OVERLAY; for other layers on top of everything.
  template <class T>
  static std::shared_ptr<T> AddToDisplayList(std::shared_ptr<T> object, bool isFluid, Layer layer) {
    Place(object, isFluid, layer);
    return object;
  }
  static void ActivateSafeArea(bool isActive);

 private:
  static void Place(const std::shared_ptr<DisplayObject>& object, bool isFluid, Layer layer);
  void OnCreate() override;
};

// On the camera that draws the stamps of the chat.
class StampCamera : public Component {
 public:
  static Camera* Instance();

 private:
  void OnCreate() override;
};

}  // namespace game
