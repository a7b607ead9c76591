// A screen over all others that the back key closes, as does a failure when the player has read of it.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

class ClosingViewController : public AppViewController {
 public:
  explicit ClosingViewController(std::function<void()> closed = nullptr);

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override;

 protected:
  virtual Task<> Show() = 0;
  void Close();  // and destroys it

 private:
  Task<> Enter() override;

  std::function<void()> closed_;
  Subscription backKey_;
};

}  // namespace game
