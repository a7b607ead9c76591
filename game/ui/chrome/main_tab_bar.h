// The five tabs at the foot of the main scene.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "game/services/app/tab_content.h"

namespace game {

// On the template "canvas/main_tab", whose objects are named like the tabs.
class MainTabBar : public Component {
 public:
  void Construct(std::function<void(TabContent)> selectCallback);  // UNKNOWN: the back button
  void Select(TabContent newContent, bool requiredCallback);
  void ActiveBackButton(bool isActive);

  bool Hidden() const { return !Object().ActiveSelf(); }
  void Hide(bool isHide) { Object().SetActive(!isHide); }
  bool Locked() const { return Hidden() || isLocked_; }
  void Lock(bool isLock) { isLocked_ = isLock; }

 private:
  SceneObject& ButtonOf(TabContent tab) const;

  std::function<void(TabContent)> selectCallback_;
  bool isLocked_ = false;
};

}  // namespace game
