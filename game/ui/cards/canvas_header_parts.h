// What sorts, filters and searches the lists of canvas screens. Their templates are in "canvas/list_header".
#pragma once

#include <functional>
#include <string_view>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace engine {
class InputField;
class UIContainer;
}  // namespace engine

namespace game {

// On a template that is a button, with the text "Label", the image "Icon" and its two sprites: normal, selected.
class SortHeaderButton : public Component {
 public:
  bool IsSelected() const { return isSelected_; }
  void UpdateStatus(bool isSelected);
  void UpdateLabel(std::string_view text);
  void AddButtonCallback(std::function<void()> callback);

 private:
  bool isSelected_ = false;
};

// On a template with an "InputField" (its "Text" and "Placeholder"), and a "Button" that has two sprites: to close, to
// clear.
class CardBoxNameSearchHeaderView : public Component {
 public:
  void Init(std::function<void(const std::string&)> filterCallback, std::function<void(bool isEmpty)> buttonCallback);
  void TextReset();

 private:
  void UpdateButton();
  UIContainer& Parts() const;
  InputField& Field() const;
};

}  // namespace game
