/*
 * Lets the player type into a label. A click or the start of a drag makes a TextEntry and opens
 * the keyboard for it; from then on each update takes over the entry's text, until the entry
 * closes and is dropped. Show brings the label, the placeholder and the typing marks in step with
 * whichever text holds, and runs before the callbacks.
 */
#include "engine/canvas/input_field.h"

#include <utility>

namespace engine {
namespace {

// Lies over the label of a field that is typed into.
class TypingMarks : public CanvasElement {
 public:
  TypingMarks() { takesPointer = false; }
  std::shared_ptr<const TextEntry> entry;

  // Uses the label's own layout, so the marks lie exactly on its letters, and takes the opacity
  // from the tint.
  void Paint(Painter& painter, const Matrix& matrix, Vector2 size, const Color& tint) const override {
    const auto* label = Object().GetComponent<CanvasText>();
    if (entry && label) entry->DrawMarks(painter, matrix * label->LaidOut(size).place, label->color.WithAlpha(tint.a));
  }
};

}  // namespace

void InputField::SetText(std::string_view text) {
  if (entry_) entry_->SetText(text);
  // While typing goes on, the entry decides what becomes of the text; otherwise the rule is
  // applied here. The comparison is made with the result, so a text the rule turns back into the
  // old one calls nobody.
  const std::string before = std::exchange(text_, entry_ ? entry_->Text() : rule.Apply(text));
  Show();
  if (text_ != before && onValueChanged) onValueChanged(text_);
}

// Needs an entry; OnUpdate checks for it.
void InputField::Follow() {
  const std::string before = std::exchange(text_, entry_->Text());
  Show();
  if (text_ != before && onValueChanged) onValueChanged(text_);
}

void InputField::Show() {
  if (placeholder) placeholder->SetEnabled(text_.empty() && !entry_);
  if (!label) return;
  label->text = entry_ ? entry_->Shown() : text_;
  // Also passed on when it is null, which makes the marks vanish after typing.
  label->Object().GetOrAddComponent<TypingMarks>().entry = entry_;
  if (!entry_ || !camera_) return;
  CanvasRect& rect = RectOf(label->Object());
  const Vector2 size = rect.Size();
  const Rectangle area = rect.ScreenArea(*camera_);
  const CanvasText::Lines lines = label->LaidOut(size);
  // Tells the entry where its letters are on the screen: a label 200 wide that covers 400 pixels
  // is scaled by 2, then moved to its area's corner.
  entry_->ShowAs(lines.layout, Matrix::Moved(area.x, area.y) *
                                   Matrix::Scaled(area.width / size.x, area.height / size.y) * lines.place);
}

bool InputField::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  return Control::Takes(kind) || kind == BEGIN_DRAG || kind == DRAG || kind == END_DRAG;
}

// While it is open, a press is enough, and the entry follows the finger from there.
void InputField::OnPointer(const PointerEvent& event) {
  Control::OnPointer(event);
  using Kind = PointerEvent::Kind;
  if (!interactable) return;
  const bool isOpen = entry_ && entry_->IsOpen();
  const bool opens = event.kind == Kind::CLICK || event.kind == Kind::BEGIN_DRAG;
  // An open field reacts to DOWN alone, a closed one to CLICK and BEGIN_DRAG alone.
  if (isOpen ? event.kind != Kind::DOWN : !opens) return;
  if (!isOpen) {
    entry_ = std::make_shared<TextEntry>(text_, rule, keyboardKind);
    GameInput().OpenKeyboard(entry_);
    camera_ = event.pressCamera;
    Show();
  }
  entry_->Press(event.pointerId, event.pressPosition);
  if (!isOpen && onBeginEdit) onBeginEdit();
}

void InputField::OnUpdate() {
  Control::OnUpdate();
  if (!entry_) return;
  // Comes before the check for closing, so that what was typed last still reaches the text and
  // onEndEdit.
  Follow();
  if (!entry_ || entry_->IsOpen()) return;
  entry_ = nullptr;
  Show();
  if (onEndEdit) onEndEdit(text_);
}

// An entry in progress and the callbacks stay with the original; only its text so far is taken
// over.
void InputField::CopyFrom(const InputField& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  label = copies(original.label);
  placeholder = copies(original.placeholder);
  keyboardKind = original.keyboardKind;
  rule = original.rule;
  text_ = original.text_;
}

}  // namespace engine
