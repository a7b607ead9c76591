// What has just come on the screen answers no finger before the player has seen it: the second half of a double click
// belongs to what was there before.
#pragma once

#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

// Lies over a surface, unseen itself, and keeps the presses that begin on it.
class UnseenShield : public CanvasElement {
 public:
  static constexpr float SECONDS = 0.4f;  // real ones

  static UnseenShield& Over(SceneObject& surface);  // above all that it holds now; down at first
  void Raise();                                     // something new is there
  void Lower() { Object().SetActive(false); }
  bool IsRaised() const { return Object().ActiveSelf(); }

  void Paint(Painter&, const Matrix&, Vector2, const Color&) const override {}

 private:
  void OnUpdate() override;
  float left_ = 0;
};

}  // namespace game
