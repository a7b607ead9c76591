// A hand that taps in place, and a ring of light where it does. It appears after a second and takes no touches.
#pragma once

#include "game/ui/widgets/views/view.h"

namespace game {

class HandCursorSwf : public AppDisplayObjectContainer {
 public:
  HandCursorSwf();
  void StartMotion();
  void StopMotion() { removeAllEventListeners(Event::ENTER_FRAME); }
  void Hide() { visible = false; }
  void HideHand() { AsMovieClip(Asset(), "hand_mc")->visible = false; }
  void Destroy() override { StopMotion(); }

 private:
  void Pose(float time);
};

}  // namespace game
