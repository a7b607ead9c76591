// Alerts that ask for a text or a number. What the player has entered is read in the callback.
//
//   InputAlert::Create("名前", "入力してください。", {.characterLimit = 8}, "保存", [](const InputAlert& alert, int) {
//     if (alert.IsSelectPositive()) Rename(alert.Text());
//   });
#pragma once

#include "engine/canvas/input_field.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/widgets/texts/text_converters.h"

namespace game {

class InputAlert : public Alert {
 public:
  static constexpr int TERMS_INDEX = 10;  // what the link to the terms reports

  using Callback = std::function<void(const InputAlert&, int index)>;
  struct Field {
    std::string text{}, placeholder{};
    int characterLimit = 0;
    float height = 124;
  };

  static InputAlert& Create(const Title& title, std::string_view message, const Field& field,
                            const std::string& positiveLabel, Callback callback,
                            const std::string& closeLabel = AlertLabel::CLOSE);
  // It cannot be completed while it is empty.
  static InputAlert& CreatePassword(const Title& title, std::string_view message, const std::string& inputText,
                                    int maxCount, Callback callback);
  static InputAlert& CreateCount(const Title& title, std::string_view message, int count, int digits,
                                 const std::string& positiveLabel, const std::string& negativeLabel, Callback callback);

  const std::string& Text() const { return field_->Text(); }
  void SetInputText(std::string text) { field_->SetText(std::move(text)); }  // as if it were typed
  int Count() const;                                                         // 0 for what is no number
  void AddInputTextConverter(ITextConverter converter);
  void AddValueChangedListener(std::function<void(const std::string&)> listener);  // gets the converted text
  void SetCompleteButtonEnable(bool isEnabled);

  void AddCheckBox(const std::string& label);
  bool IsChecked() const { return checkBox_ && checkBox_->IsOn(); }
  void SetChecked(bool isChecked) { checkBox_->SetIsOnWithoutNotify(isChecked); }

 private:
  void AddField(const Field& field);

  Handle<InputField> field_;
  Handle<Toggle> checkBox_;
  std::vector<std::function<void(const std::string&)>> listeners_;
};

}  // namespace game
