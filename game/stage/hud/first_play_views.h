// What only the first battle of a new player shows: a hint, and the first rewards.
#pragma once

#include <string>

#include "game/stage/hud/hud_view.h"

namespace game {

class FirstRewardView : public HudView {
 public:
  enum class Kind { None, Star, Gold };

  static Routine2Ptr Initialize(SceneObject& canvas);
  static FirstRewardView& Create(Vector2 offset = {});  // from the middle; throws before Initialize has ended
  static void Finalizer();

  Routine2Ptr ShowPreparationText(std::string text);
  Routine2Ptr HidePreparationText();
  Routine2Ptr ShowReward(Kind type, std::string itemName, std::string text);
  Routine2Ptr RemoveReward();
  void RemoveParticle();

 private:
  void SetReference() override { ShowParts(false, false); }
  void ShowParts(bool preparation, bool reward);
  void ShowTitle(Kind type);
};

class RevengeBalloonView : public HudView {
 public:
  static Routine2Ptr Initialize(SceneObject& canvas);
  static RevengeBalloonView& Create(Vector2 offset = {});
  static void Finalizer();

  void ShowAndHide();
  void Destroy() { Object().Destroy(); }
};

}  // namespace game
