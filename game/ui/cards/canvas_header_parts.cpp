/*
 * Drives two header widgets whose child objects are looked up by name in a UIContainer at each
 * use, so no pointers to them are kept. The sort button swaps sprite and colour with its selection
 * and chains tap handlers. The search bar must get Init before use: it wires the field, and from
 * then on each edit refreshes the button and then reports the text.
 */
#include "game/ui/cards/canvas_header_parts.h"

#include "engine/canvas/input_field.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/widgets/texts/text_colors.h"

namespace game {

void SortHeaderButton::UpdateStatus(bool isSelected) {
  isSelected_ = isSelected;
  auto& parts = Object().GetOrAddComponent<UIContainer>();
  parts.GetObject<CanvasImage>("Icon")->sprite = parts.GetSprite(isSelected ? 1 : 0);
  parts.GetObject<CanvasText>("Label")->color = isSelected ? Color{1, 1, 0, 1} : CorvaneText::COLOR_GRAY_LIGHT;
}

void SortHeaderButton::UpdateLabel(std::string_view text) {
  Object().GetOrAddComponent<UIContainer>().GetObject<CanvasText>("Label")->text = text;
}

void SortHeaderButton::AddButtonCallback(std::function<void()> callback) {
  if (!callback) return;
  std::function<void()>& onClick = Object().GetOrAddComponent<Button>().onClick;
  // The capture copies the present handler before the assignment replaces it, so handlers pile up
  // in order: adding A, then B, runs A and then B.
  onClick = [earlier = onClick, callback = std::move(callback)] {
    if (earlier) earlier();
    callback();
  };
}

// --- The search bar

void CardBoxNameSearchHeaderView::Init(std::function<void(const std::string&)> filterCallback,
                                       std::function<void(bool isEmpty)> buttonCallback) {
  Field().label = Field().Object().Find("Text")->GetComponent<CanvasText>();
  Field().placeholder = Field().Object().Find("Placeholder")->GetComponent<CanvasText>();
  Field().onValueChanged = [this, changed = std::move(filterCallback)](const std::string& text) {
    UpdateButton();
    changed(text);
  };
  // Emptiness is read at the moment of the tap, not at Init.
  Parts().GetObject<Button>("Button")->onClick = [this, tapped = std::move(buttonCallback)] {
    tapped(Field().Text().empty());
  };
  UpdateButton();
}

void CardBoxNameSearchHeaderView::TextReset() {
  Field().SetText({});
}

void CardBoxNameSearchHeaderView::UpdateButton() {
  Parts().GetObject<CanvasImage>("Button")->sprite = Parts().GetSprite(Field().Text().empty() ? 0 : 1);
}

UIContainer& CardBoxNameSearchHeaderView::Parts() const {
  return Object().GetOrAddComponent<UIContainer>();
}

InputField& CardBoxNameSearchHeaderView::Field() const {
  return Parts().GetObject<CanvasRect>("InputField")->Object().GetOrAddComponent<InputField>();
}

}  // namespace game
