// The five tabs at the foot of the main scene.
// On the template "canvas/main_tab", whose objects are named like the tabs.
#pragma once

#include <functional>

#include "engine/draw/color.h"
#include "engine/draw/rectangle.h"
#include "engine/run/component.h"
#include "engine/run/signal.h"
#include "game/services/app/tab_content.h"

namespace game {

class MainTabBar : public Component {
 public:
  static constexpr float ScaleS = 0.8941176f;  // of a tab's width beside the back button

  void Construct(std::function<void(TabContent)> selectCallback);  // UNKNOWN: the back button
  TabContent SelectedTabContent() const { return selected_; }
  void Select(TabContent newContent, bool requiredCallback);
  void ActiveBackButton(bool isActive) { isBackable_ = isActive; }  // it slides in, and the tabs make room

  bool Hidden() const { return !Object().ActiveSelf(); }
  void Hide(bool isHide) { Object().SetActive(!isHide); }
  bool Locked() const { return Hidden() || isLocked_; }
  void Lock(bool isLock) { isLocked_ = isLock; }
  void SetColor(const Color& color);
  Rectangle GetGachaRect() const;  // in the coordinates of the vector screens

 private:
  SceneObject& ButtonOf(TabContent tab) const;
  void CheckHighlights();
  void Arrange();
  void OnUpdate() override;

  std::function<void(TabContent)> selectCallback_;
  TabContent selected_ = TabContent::UNKNOWN;
  bool isLocked_ = false, isBackable_ = false;
  float backShare_ = 0;  // of the back button that has come in
  Subscription highlights_;
};

}  // namespace game
