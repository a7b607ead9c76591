// Tabs and small marks of canvas screens. The bundle "ui/pages" has a template for each.
#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "game/base/names.h"

namespace game {

class FadeBadge;
class UIButton;
enum class IconType;

// Its container names "Button" and, where it has one, "Lock". That of the button names "Base" and "Label", and lists
// for each tab a string and two sprites: chosen and not.
class CanvasTabButton : public Component {
 public:
  void Initialize(int index, std::function<void(int)> callback);
  void ChangeTab(int selectedIndex);
  bool IsLock() const;
  void SetIsLock(bool isLock);

 private:
  Handle<UIButton> tab_;
  int index_ = 0;
};

// Its container lists the template of a button first, names "TabContent" and "Line", and has a line for each tab.
class CanvasTabView : public Component {
 public:
  void Initialize(int currentIndex, int tabCount, std::function<void(int)> callback);
  void ChangeTab(int index);  // without the callback
  void LockAt(int index, bool isLock);
  const std::vector<Handle<CanvasTabButton>>& TabButtons() const { return buttons_; }

 private:
  std::vector<Handle<CanvasTabButton>> buttons_;
};

// Its container names the text "Badge".
class CountBadge : public Component {
 public:
  void UpdateBadge(int count);  // hidden at 0
};

// Tabs whose buttons also name a "CountBadge" and a "NewBadge".
class BadgedTabView : public Component {
 public:
  void Initialize(int currentIndex, int tabCount, std::function<void(int)> callback);
  void UpdateBadge(const std::vector<int>& counts);
  void UpdateNew(const std::vector<bool>& areNew);

 private:
  std::vector<Handle<CountBadge>> countBadges_;
  std::vector<Handle<FadeBadge>> newBadges_;
};

// Its container names "Icon" and lists a sprite at the number of each type.
class IconTypeView : public Component {
 public:
  void Display(IconType iconType, float scale);
  static Vector2 IconSize(IconType iconType);  // raises std::out_of_range for a number that is no type
};

// Its container names the "FooterButton" that closes it.
class ModalView : public Component {
 public:
  void Initialize(std::function<void()> closeCallback);
};

}  // namespace game
