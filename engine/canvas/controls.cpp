#include "engine/canvas/controls.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "engine/draw/text_layout.h"
#include "engine/run/time.h"

namespace engine {

using Kind = PointerEvent::Kind;

// --- control

bool Control::Takes(Kind kind) const {
  return kind == Kind::DOWN || kind == Kind::UP || kind == Kind::EXIT || kind == Kind::CLICK;
}

void Control::OnPointer(const PointerEvent& event) {
  if (event.kind == Kind::DOWN) isPressed_ = interactable;
  if (event.kind == Kind::UP || event.kind == Kind::EXIT) isPressed_ = false;
  if (event.kind == Kind::CLICK && interactable) OnClick();
}

void Control::OnUpdate() {
  if (face) face->color = !interactable ? disabledColor : isPressed_ ? pressedColor : normalColor;
}

void Control::CopyFrom(const Control& original, const Copies& copies) {
  interactable = original.interactable;
  face = copies(original.face);
  normalColor = original.normalColor;
  pressedColor = original.pressedColor;
  disabledColor = original.disabledColor;
}

void Button::OnClick() {
  const std::function<void()> call = onClick;  // it may replace itself
  used.Raise();
  if (call) call();
}

// --- toggle

void Toggle::SetIsOn(bool isOn) {
  if (isOn == isOn_) return;
  SetIsOnWithoutNotify(isOn);
  used.Raise();
  if (onValueChanged) onValueChanged(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool isOn) {
  isOn_ = isOn;
  if (mark) mark->SetEnabled(isOn);
}

void Toggle::CopyFrom(const Toggle& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  mark = copies(original.mark);
  isOn_ = original.isOn_;
}

// --- slider

void Slider::SetValue(float value) {
  const float before = value_;
  SetValueWithoutNotify(value);
  if (value_ != before && onValueChanged) onValueChanged(value_);
}

void Slider::SetValueWithoutNotify(float value) {
  value_ = std::clamp(wholeNumbers ? std::round(value) : value, minValue, std::max(minValue, maxValue));
  const float share = maxValue > minValue ? (value_ - minValue) / (maxValue - minValue) : 0;
  if (fill) fill->SetAnchors({0, 0}, {share, 1});
  if (handle) handle->SetAnchors({share, handle->anchorMin.y}, {share, handle->anchorMax.y});
}

bool Slider::Takes(Kind kind) const {
  return Control::Takes(kind) || kind == Kind::BEGIN_DRAG || kind == Kind::DRAG || kind == Kind::END_DRAG;
}

void Slider::OnPointer(const PointerEvent& event) {
  Control::OnPointer(event);
  if (!interactable || !event.pressCamera || (event.kind != Kind::DOWN && event.kind != Kind::DRAG)) return;
  const Rectangle area = RectOf(Object()).ScreenArea(*event.pressCamera);
  if (area.width > 0) SetValue(minValue + (event.position.x - area.x) / area.width * (maxValue - minValue));
}

void Slider::CopyFrom(const Slider& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  minValue = original.minValue;
  maxValue = original.maxValue;
  wholeNumbers = original.wholeNumbers;
  fill = copies(original.fill);
  handle = copies(original.handle);
  value_ = original.value_;
}

// --- input field

namespace {

// Blinks behind the text of its object, where the next letter comes.
class Caret : public CanvasElement {
 public:
  Caret() { takesPointer = false; }

  void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const override {
    const auto* label = Object().GetComponent<CanvasText>();
    if (!label || std::fmod(GameTime().RealtimeSinceStartup(), 1) >= 0.5) return;
    const TextRun run{.text = label->text,
                      .font = label->font.empty() ? nullptr : Font::Find(label->font),
                      .size = label->fontSize,
                      .letterSpacing = label->characterSpacing};
    const TextLayout layout = LayOutText(
        {&run, 1}, {.width = size.x, .wraps = label->wraps, .align = label->align, .lineFactor = label->lineFactor});
    Rectangle place{size.x * static_cast<float>(label->align) / 2, 0, label->fontSize / 16, label->fontSize};
    if (!layout.glyphs.empty()) {
      const PlacedGlyph& last = layout.glyphs.back();
      place.x = last.x + last.advance, place.y = last.y - last.size * Font::ASCENT;
    }
    const float free = size.y - std::max(layout.height, label->fontSize);
    place.y += free * static_cast<float>(label->verticalAlign) / 2;
    DrawRectangle(painter, matrix, place, label->color.WithAlpha(tint.a));
  }
};

}  // namespace

void InputField::SetText(std::string text) {
  if (!isMultiline) std::erase(text, '\n');
  if (characterLimit > 0) text = std::string(Utf16Cut(text, 0, static_cast<std::size_t>(characterLimit)));
  const bool isNew = text != text_;
  text_ = std::move(text);
  Show();
  if (isNew && onValueChanged) onValueChanged(text_);
}

void InputField::Show() const {
  if (label) {
    label->text = keyboard_ ? text_ + keyboard_->composing : text_;
    label->Object().GetOrAddComponent<Caret>().SetEnabled(keyboard_ != nullptr);
  }
  if (placeholder) placeholder->SetEnabled(text_.empty() && !keyboard_);
}

void InputField::OnClick() {
  keyboard_ = GameInput().OpenKeyboard(text_, keyboardKind);
  Show();
}

void InputField::OnUpdate() {
  Control::OnUpdate();
  if (!keyboard_) return;
  if (keyboard_->text != text_) {
    SetText(keyboard_->text);
    keyboard_->text = text_;
  }
  if (keyboard_->IsActive()) return Show();
  keyboard_ = nullptr;
  Show();
  if (onEndEdit) onEndEdit(text_);
}

void InputField::CopyFrom(const InputField& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  label = copies(original.label);
  placeholder = copies(original.placeholder);
  keyboardKind = original.keyboardKind;
  characterLimit = original.characterLimit;
  isMultiline = original.isMultiline;
  text_ = original.text_;
}

}  // namespace engine
