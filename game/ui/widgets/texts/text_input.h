// Fields of the vector screens into which the player types.
//
//   name_ = AddChild(std::make_shared<InputUsernameView>(AsMovieClip(Asset(), "name_mc")));
//   typed_ = name_->InputTextChangeEvent([this](const InputTextChangeEventArg& typed) { Allow(typed.IsValidate); });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/pointer.h"
#include "engine/draw/text_entry.h"
#include "engine/run/signal.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/texts/text_converters.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

struct InputTextChangeEventArg {
  bool IsValidate = false;  // whether the text can be used
  std::string Text;
};
struct InputTextFocusEventArg {
  bool IsFocus = false;  // the keyboard is open
};

class InputTextView : public AppDisplayObjectContainer {
 public:
  // `converter` refuses more than all fields do.
  InputTextView(std::shared_ptr<DisplayObjectContainer> asset, bool multiline, int fontSize, int maxChars,
                int textAlign, ITextConverter converter = nullptr);

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);  // as if it were typed
  bool Valid() const { return Validate(); }
  void SetPlaceholderText(std::string_view text) { placeholder_->SetText(text); }
  const std::string& PlaceholderText() const { return placeholder_->text(); }
  TextField& InputField() { return *input_; }

  [[nodiscard]] Subscription InputTextChangeEvent(std::function<void(const InputTextChangeEventArg&)> handler);
  [[nodiscard]] Subscription InputTextFocusEvent(std::function<void(const InputTextFocusEventArg&)> handler);

  void SetUpButtonControl();  // the whole view becomes a button, with its sound
  void FocusInputText();      // opens the keyboard
  void CloseKeyboard();
  void Disabled();               // it is pale, and taps do not open the keyboard any more
  void IsEditing(bool editing);  // shows the text, or else the placeholder

  void Destroy() override;

 protected:
  virtual bool Validate() const;  // at least one character that is no space

  TextEntry::Kind keyboardKind_ = TextEntry::Kind::Default;

 private:
  void Tap();
  void Press(const PointerEvent& event);
  void OnFocusIn();
  void FollowEntry();
  void TakeText(std::string_view text);
  void TellFocus(bool isFocus);

  std::shared_ptr<TextField> input_, placeholder_;
  TextRule rule_;
  std::string text_;
  std::shared_ptr<TextEntry> entry_;  // while the keyboard is open
  PointerEvent press_;                // the last one
  std::shared_ptr<UIButtonSwf> button_;
  EventListener tapped_, frames_;
  std::optional<std::string> lastTold_;
  InputTextChangeEventArg change_;
  InputTextFocusEventArg focus_;
  Signal changed_, focused_;
  bool isDestroyed_ = false;
};

// --- What is typed into them

class InputContactIdView : public InputTextView {
 public:
  InputContactIdView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars);
};

class InputPasscodeView : public InputTextView {
 public:
  InputPasscodeView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars);
};

class InputDeckNameView : public InputTextView {
 public:
  static constexpr int VALID_MIN_COUNT = 1, VALID_MAX_COUNT = 10;
  explicit InputDeckNameView(std::shared_ptr<DisplayObjectContainer> asset);
  const std::string& DeckName() const { return Text(); }

 protected:
  bool Validate() const override;
};

class InputUsernameView : public InputTextView {
 public:
  static constexpr int VALID_MIN_COUNT = 1, VALID_MAX_COUNT = 8;
  explicit InputUsernameView(std::shared_ptr<DisplayObjectContainer> asset);
  const std::string& Username() const { return Text(); }

 protected:
  bool Validate() const override;
};

class InputNameSearchView : public InputTextView {
 public:
  static constexpr int VALID_KANA_LENGTH = 20;
  explicit InputNameSearchView(std::shared_ptr<DisplayObjectContainer> asset);

 protected:
  bool Validate() const override;
};

// Twelve digits in three groups.
class InputUserIdView : public InputTextView {
 public:
  static constexpr int VALID_USER_ID_COUNT = 12;
  static constexpr std::string_view DELIMITER = "  ";
  explicit InputUserIdView(std::shared_ptr<DisplayObjectContainer> asset);
  std::string Id() const;  // the digits alone
  void SetId(std::string_view id) { SetText(id); }

 protected:
  bool Validate() const override;
};

}  // namespace game
