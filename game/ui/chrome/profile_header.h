// Who is playing, and what the player has, at the head of the main scene.
#pragma once

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

struct LoginUserModel;

// On the template "canvas/main_header".
class ProfileHeaderView : public Component {
 public:
  void OnUserDataUpdated(const LoginUserModel& user, double now, double nextStaminaRecoveryTime);
  void OnTick(const LoginUserModel& user, double now, double nextStaminaRecoveryTime);
  void SetVisible(bool isVisible) { Object().SetActive(isVisible); }
  void SetShadow(bool isShown);
};

}  // namespace game
