// The view of the settings, on a copy of the template "UserInfoView". Its controls are found by their names.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/run/component.h"
#include "game/services/app/device_setting.h"

namespace game {

class UserInfoView : public Component {
 public:
  struct Callbacks {
    std::function<void()> changeName, changeComment, showBalance, copyUserId;
    std::function<void(UserSetting, bool isOn)> setting;
    std::function<void(UserSetting, float percent)> volume;
  };
  void InitializeCallback(const Callbacks& callbacks);

  void SetToggle(UserSetting setting, bool isOn);  // raises no change
  void SetText(std::string_view node, std::string text);

 private:
  SceneObject& Sheet() const;
};

}  // namespace game
