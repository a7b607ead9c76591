// A button to sort, filter or search, in the header of a canvas screen.
#pragma once

#include <functional>
#include <string_view>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// On a template that is a button, with the text "Label" and the two images "Normal" and "Active".
class SortHeaderButton : public Component {
 public:
  bool IsSelected() const { return isSelected_; }
  void UpdateStatus(bool isSelected);
  void UpdateLabel(std::string_view text);
  void AddButtonCallback(std::function<void()> callback);

 private:
  bool isSelected_ = false;
};

}  // namespace game
