/*
 * Builds alerts with a text field on top of the ordinary alert. Create sets the text, then the
 * field, then the buttons, and the password and count forms refine the alert it returns. Text that
 * is typed or set passes through the field's converters, and the result goes to the listeners in
 * the order they were added.
 */
#include "game/ui/alerts/input_alerts.h"

#include <charconv>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {
namespace {

// Digits alone, without zeros in front.
std::string CountConverter(std::string_view text) {
  // The last digit is kept even if it is a zero: "007" becomes "7" and "000" becomes "0". Text
  // without digits becomes empty.
  std::string digits = DigitsOf(text);
  while (digits.size() > 1 && digits.front() == '0') digits.erase(0, 1);
  return digits;
}

}  // namespace

InputAlert& InputAlert::Create(const Title& title, std::string_view message, const Field& field,
                               const std::string& positiveLabel, Callback callback, const std::string& closeLabel) {
  auto& alert =
      CanvasAlert::Create<InputAlert>("Alert", [callback = std::move(callback)](const CanvasAlert& closed, int index) {
        // The cast holds because Create<InputAlert> made this very alert. An empty callback is
        // allowed and skipped.
        if (callback) callback(static_cast<const InputAlert&>(closed), index);
      });
  alert.SetText(title, message);
  alert.AddField(field);
  alert.SetButtons(
      {AlertButton::Close(closeLabel), {positiveLabel, AlertButtonStyle::DARK_BROWN_2, AlertIndex::POSITIVE}});
  return alert;
}

InputAlert& InputAlert::CreatePassword(const Title& title, std::string_view message, const std::string& inputText,
                                       int maxCount, Callback callback) {
  InputAlert& alert =
      Create(title, message, {.text = inputText, .characterLimit = maxCount}, "入力完了", std::move(callback));
  // The listener below only hears of changes, so the button has to be set once for the text that
  // is there from the start.
  alert.SetCompleteButtonEnable(!alert.Text().empty());
  alert.AddValueChangedListener([&alert](const std::string& text) { alert.SetCompleteButtonEnable(!text.empty()); });
  return alert;
}

InputAlert& InputAlert::CreateCount(const Title& title, std::string_view message, int count, int digits,
                                    const std::string& positiveLabel, const std::string& negativeLabel,
                                    Callback callback) {
  InputAlert& alert = Create(title, message, {.text = NumberText(count), .characterLimit = digits}, positiveLabel,
                             std::move(callback), negativeLabel);
  alert.field_->keyboardKind = TextEntry::Kind::NumberPad;
  RectOf(alert.field_->Object()).sizeDelta.x = 300;
  // Added last, so the starting number goes through the converter too.
  alert.AddInputTextConverter(CountConverter);
  return alert;
}

void InputAlert::AddField(const Field& field) {
  SceneObject& body = AddBody("AlertInputField");
  RectOf(body).sizeDelta.y = field.height;
  auto& input = body.AddComponent<InputField>();
  field_ = &input;
  input.label = body.Find("Text")->GetComponent<CanvasText>();
  // Markup that a player types is shown as plain characters.
  input.label->isRich = false;
  input.placeholder = body.Find("Placeholder")->GetComponent<CanvasText>();
  input.placeholder->text = field.placeholder;
  // The rule is set before the text, so that it is in place for the starting text.
  input.rule = {{StandardInputTextConverter}, field.characterLimit};
  input.SetText(field.text);
  // A listener must not add another one while it runs, as that could move the vector under this
  // loop.
  input.onValueChanged = [this](const std::string& text) {
    for (const auto& listener : listeners_) listener(text);
  };
  input.onBeginEdit = [this] { MoveToTop(true); };
  input.onEndEdit = [this](const std::string&) { MoveToTop(false); };
}

int InputAlert::Count() const {
  // from_chars leaves this 0 if the text has no number at its start or one too large for an int.
  // It stops at the first other character, so "12a" gives 12.
  int count = 0;
  std::from_chars(Text().data(), Text().data() + Text().size(), count);
  return count;
}

void InputAlert::AddInputTextConverter(ITextConverter converter) {
  field_->rule.converters.push_back(converter);
  // Sets the present text again, so that the new converter applies to it and not only to later
  // typing.
  field_->SetText(Text());
}

void InputAlert::AddValueChangedListener(std::function<void(const std::string&)> listener) {
  listeners_.push_back(std::move(listener));
}

void InputAlert::SetCompleteButtonEnable(bool isEnabled) {
  // Needs the positive button, so it works only after SetButtons.
  GetAlertButton(AlertIndex::POSITIVE)->GetComponent<Button>()->interactable = isEnabled;
}

void InputAlert::AddCheckBox(const std::string& label) {
  const SceneObject& body = AddBody("AlertCheckBox");
  body.Find("Label")->GetComponent<CanvasText>()->text = label;
  checkBox_ = body.GetComponent<Toggle>();
  // Needs checkBox_ from the line above.
  SetChecked(false);
}

}  // namespace game
