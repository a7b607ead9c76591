#include "game/ui/alerts/input_alerts.h"

#include <charconv>

#include "engine/base/number_text.h"

namespace game {
namespace {

// Tells when a tap opens the keyboard.
class AlertInputField : public InputField {
 public:
  std::function<void()> onFocus;

  void OnPointer(const PointerEvent& event) override {
    InputField::OnPointer(event);
    if (event.kind == PointerEvent::Kind::CLICK) onFocus();
  }
};

// Digits alone, without zeros in front.
std::string CountConverter(std::string_view text) {
  std::string digits(text);
  std::erase_if(digits, [](char character) { return character < '0' || character > '9'; });
  while (digits.size() > 1 && digits.front() == '0') digits.erase(0, 1);
  return digits;
}

}  // namespace

InputAlert& InputAlert::Create(const Title& title, std::string_view message, const Field& field,
                               const std::string& positiveLabel, Callback callback, const std::string& closeLabel) {
  auto& alert =
      CanvasAlert::Create<InputAlert>("Alert", [callback = std::move(callback)](const CanvasAlert& closed, int index) {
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
  alert.SetCompleteButtonEnable(!alert.Text().empty());
  alert.AddValueChangedListener([&alert](const std::string& text) { alert.SetCompleteButtonEnable(!text.empty()); });
  return alert;
}

InputAlert& InputAlert::CreateCount(const Title& title, std::string_view message, int count, int digits,
                                    const std::string& positiveLabel, const std::string& negativeLabel,
                                    Callback callback) {
  InputAlert& alert = Create(title, message, {.text = NumberText(count), .characterLimit = digits}, positiveLabel,
                             std::move(callback), negativeLabel);
  alert.field_->keyboardKind = TouchKeyboard::Kind::NumberPad;
  RectOf(alert.field_->Object()).sizeDelta.x = 300;
  alert.AddInputTextConverter(CountConverter);
  return alert;
}

void InputAlert::AddField(const Field& field) {
  SceneObject& body = AddBody("AlertInputField");
  RectOf(body).sizeDelta.y = field.height;
  auto& input = body.AddComponent<AlertInputField>();
  field_ = &input;
  input.label = body.Find("Text")->GetComponent<CanvasText>();
  input.label->isRich = false;
  input.placeholder = body.Find("Placeholder")->GetComponent<CanvasText>();
  input.placeholder->text = field.placeholder;
  input.characterLimit = field.characterLimit;
  input.SetText(field.text);
  input.onValueChanged = [this](const std::string&) { Convert(); };
  input.onFocus = [this] { MoveToTop(true); };
  input.onEndEdit = [this](const std::string&) { MoveToTop(false); };
  AddInputTextConverter(StandardInputTextConverter);
}

void InputAlert::Convert() {
  std::string text = Text();
  for (const ITextConverter converter : converters_) text = converter(text);
  if (text != Text()) return field_->SetText(std::move(text));  // which leads here again
  for (const auto& listener : listeners_) listener(text);
}

int InputAlert::Count() const {
  int count = 0;
  std::from_chars(Text().data(), Text().data() + Text().size(), count);
  return count;
}

void InputAlert::AddInputTextConverter(ITextConverter converter) {
  converters_.push_back(converter);
  Convert();
}

void InputAlert::AddValueChangedListener(std::function<void(const std::string&)> listener) {
  listeners_.push_back(std::move(listener));
}

void InputAlert::SetCompleteButtonEnable(bool isEnabled) {
  GetAlertButton(AlertIndex::POSITIVE)->GetComponent<Button>()->interactable = isEnabled;
}

void InputAlert::AddCheckBox(const std::string& label) {
  const SceneObject& body = AddBody("AlertCheckBox");
  body.Find("Label")->GetComponent<CanvasText>()->text = label;
  checkBox_ = body.GetComponent<Toggle>();
  SetChecked(false);
}

}  // namespace game
