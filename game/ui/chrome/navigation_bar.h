// The bar above the screens of a stack, and the buttons below a modal one.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/definitions/app/screens.h"
#include "game/ui/widgets/views/view.h"

namespace game {

enum class NavigationBarKind { PLAIN, CARD_BOX, GACHA, MENU, PURCHASE, SHOP, PVP_BATTLE, PVP_READY };

struct LoginUserModel;

class NavigationBar : public AppDisplayObjectContainer {
 public:
  NavigationBar(NavigationBarKind kind, std::function<void()> back);

  void SetTitle(const std::optional<std::string>& title);  // without one the bar is hidden
  void SetSubTitle(const std::optional<std::string>& subTitle);
  void SetTitleColor(const Color& color);
  void SetTitleIcon(NavigationBarTitleIcon icon);
  void SetStyle(NavigationBarStyle style);
  void SetIsBackable(bool isBackable);
  void SetHidden(bool isHidden) { visible = !isHidden; }
  void SetShadowHidden(bool isHidden);
  void SetHiddenRightItemContainer(bool isHidden);
  void UpdateUserData(const LoginUserModel& user);

  bool Locked() const { return isLocked_; }
  void Lock(bool isLock) override;

 private:
  NavigationBarKind kind_;
  bool isLocked_ = false;
};

class ModalCloseButton : public AppDisplayObjectContainer {
 public:
  ModalCloseButton(std::function<void()> close, std::function<void()> back);
  void SetBackable(bool isBackable);
};

}  // namespace game
