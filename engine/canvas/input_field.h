// A field of a canvas into which the player types.
#pragma once

#include "engine/canvas/controls.h"
#include "engine/draw/text_entry.h"

namespace engine {

// A tap or a drag across opens it; what is typed shows in the label at once.
class InputField : public Control {
 public:
  Handle<CanvasText> label, placeholder;
  TextEntry::Kind keyboardKind = TextEntry::Kind::Default;
  TextRule rule;  // holds from the next text and the next tap on
  std::function<void()> onBeginEdit;
  std::function<void(const std::string&)> onValueChanged, onEndEdit;

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);  // as if it were typed

  bool Takes(PointerEvent::Kind kind) const override;
  bool Follows(Vector2 way) const override { return interactable && IsAcross(way); }
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const InputField& original, const Copies& copies);

 private:
  void OnUpdate() override;
  void Follow();
  void Show();
  std::string text_;
  std::shared_ptr<TextEntry> entry_;
  Handle<Camera> camera_;  // that sees it
};

}  // namespace engine
