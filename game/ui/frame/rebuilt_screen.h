// A screen that builds its vector views anew at each appearance.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class RebuiltViewController : public AppViewController {
 public:
  using AppViewController::AppViewController;

  void Disappear(bool animated) override {
    AppViewController::Disappear(animated);
    RemoveViews();
  }

  void Destroy() override {
    RemoveViews();
    AppViewController::Destroy();
  }

 protected:
  virtual void RemoveViews() = 0;  // also called when there are none
};

}  // namespace game
