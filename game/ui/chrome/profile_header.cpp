#include "game/ui/chrome/profile_header.h"

#include <algorithm>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/models/profile/login_user.h"

namespace game {
namespace {

void Write(SceneObject& header, std::string_view name, std::string text) {
  CanvasText& label = *header.GetComponent<UIContainer>()->GetObject<CanvasText>(name);
  label.isRich = false;
  label.text = std::move(text);
}

std::string MinutesAndSeconds(double time) {
  const int seconds = static_cast<int>(std::clamp(time, 0.0, 5999.0));
  return std::to_string(seconds / 60) + (seconds % 60 < 10 ? ":0" : ":") + std::to_string(seconds % 60);
}

}  // namespace

void ProfileHeaderView::OnUserDataUpdated(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  Write(Object(), "Name", user.Username);
  Write(Object(), "Rank", std::to_string(user.Rank));
  Write(Object(), "Gold", std::to_string(user.Gold));
  OnTick(user, now, nextStaminaRecoveryTime);
}

void ProfileHeaderView::OnTick(const LoginUserModel& user, double now, double nextStaminaRecoveryTime) {
  Write(Object(), "Stamina", std::to_string(user.CurrentStamina) + " / " + std::to_string(user.MaxStamina));
  Write(Object(), "Recovery", user.IsMaxStamina() ? "" : "あと " + MinutesAndSeconds(nextStaminaRecoveryTime - now));
}

void ProfileHeaderView::SetShadow(bool isShown) {
  Object().GetComponent<UIContainer>()->GetObject("Shadow")->SetActive(isShown);
}

}  // namespace game
