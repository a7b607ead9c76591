#include "game/ui/widgets/texts/text_input.h"

#include <utility>

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "engine/display/stage.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/texts/text_converters.h"

namespace game {
namespace {

constexpr int ANY_NUMBER = 0;  // of characters: a name that is too long is told as invalid, not cut

std::shared_ptr<TextField> CreateInputField(const std::shared_ptr<TextFormat>& format, float width, float height) {
  auto field = CorvaneText::CreateField(format);
  field->isInput = true;
  field->SetWidth(width);
  field->SetHeight(height);
  field->x = 15, field->y = 28;
  return field;
}

bool HasLength(std::string_view text, size_t least, size_t most) {
  const size_t length = Utf16Length(text);
  return length >= least && length <= most;
}

std::string Digits(std::string_view text) {
  static const Regex others(R"(\P{N})");
  return others.Replace(text, "");
}

}  // namespace

InputTextView::InputTextView(std::shared_ptr<DisplayObjectContainer> asset, bool multiline, int fontSize, int maxChars,
                             int textAlign)
    : AppDisplayObjectContainer(std::move(asset)) {
  name = "InputText";  // it has no words of its own
  const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_DARK,
                                                static_cast<float>(fontSize), textAlign, multiline);
  const float width = GetWidth() - 30, height = GetHeight() - 30;  // no touch below the view opens the keyboard
  input_ = AddChild(CreateInputField(format, width, height));
  input_->maxChars = maxChars;
  placeholder_ = AddChild(CreateInputField(format, width, height));
  composed_ = AddChild(CreateInputField(format, width, height));
  composed_->mouseEnabled = composed_->visible = false;
  IsEditing(false);

  const Handle<InputTextView> view = this;
  input_->addEventListener(Event::FOCUS_IN, [view] {
    if (view) view->OnFocusIn();
  });
  input_->addEventListener(Event::FOCUS_OUT, [view] {
    if (!view || view->isDestroyed_) return;
    view->OnFocusOut();
    if (view->button_) view->button_->SetEnabled(true);
    view->CloseKeyboard();  // another field may have taken the focus
  });
  tapped_ = [view](Event& event) {
    if (view) view->Tap();
    event.Cancel();
  };
  addEventListener(Event::CLICK, tapped_);
  frames_ = [view] {
    if (view) view->FollowKeyboard();
  };
  addEventListener(Event::ENTER_FRAME, frames_);
}

Subscription InputTextView::InputTextChangeEvent(std::function<void(const InputTextChangeEventArg&)> handler) {
  // A copy: the handler may set another text.
  return changed_.Subscribe([this, handler = std::move(handler)] { handler(InputTextChangeEventArg(change_)); });
}

Subscription InputTextView::InputTextFocusEvent(std::function<void(const InputTextFocusEventArg&)> handler) {
  return focused_.Subscribe([this, handler = std::move(handler)] { handler(focus_); });
}

void InputTextView::SetText(std::string_view text) {
  SetTextField(std::string(text));  // it may be part of what is shown
  IsEditing(keyboard_ || !Text().empty());
  SetKeyboardText(Text());
}

void InputTextView::IsEditing(bool editing) {
  input_->visible = editing;
  placeholder_->alpha = editing ? 0 : 0.5f;
}

void InputTextView::Disabled() {
  input_->mouseEnabled = false;
  input_->alpha = 0.5f;
}

void InputTextView::SetUpButtonControl() {
  if (button_) return;
  removeEventListener(Event::CLICK, tapped_);
  auto cover = AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "WhiteRectangle"));
  cover->SetWidth(GetWidth());
  cover->SetHeight(GetHeight());
  button_ = std::make_shared<UIButtonSwf>(*cover, [view = Handle<InputTextView>(this)](UIButtonSwf&) {
    if (view) view->Tap();
  });
  button_->PressedColor = button_->DisabledColor = button_->DefaultColor = {0, 0, 0, 0};
  button_->SetEnabled(true);
}

void InputTextView::Tap() {
  if (input_->mouseEnabled) FocusInputText();
}

void InputTextView::FocusInputText() {
  if (stage()) stage()->SetFocus(input_.get());
}

void InputTextView::TellFocus(bool isFocus) {
  const auto kept = shared_from_this();
  focus_.IsFocus = isFocus;
  IsEditing(isFocus || !Text().empty());
  focused_.Raise();
}

void InputTextView::OnFocusIn() {
  if (isDestroyed_) return;
  const auto kept = shared_from_this();
  if (button_) button_->SetEnabled(false);
  keyboard_ = GameInput().OpenKeyboard(Text(), keyboardKind_);
  SetKeyboardText(Text());
  TellFocus(true);
}

void InputTextView::FollowKeyboard() {
  if (!keyboard_ || (stage() && stage()->focus() != input_.get())) return;
  const auto kept = shared_from_this();
  const bool isActive = keyboard_->IsActive();
  SetTextField(std::string(keyboard_->text));
  SetKeyboardText(Text());  // what was refused is not there for Backspace either
  if (keyboard_) ShowComposing(keyboard_->composing);
  if (!isActive) CloseKeyboard();
}

void InputTextView::ShowComposing(const std::string& composing) {
  if (composing.empty() && !composed_->visible) return;
  composed_->visible = !composing.empty();
  composed_->SetText(Text() + composing);
  composed_->x = input_->x, composed_->y = input_->y;
  input_->alpha = composing.empty() ? 1 : 0;
}

void InputTextView::CloseKeyboard() {
  if (stage() && stage()->focus() == input_.get()) stage()->SetFocus(nullptr);
  const auto keyboard = std::exchange(keyboard_, nullptr);
  if (!keyboard) return;
  keyboard->Close();
  ShowComposing("");
  if (!isDestroyed_) TellFocus(false);
}

bool InputTextView::Validate() const {
  static const Regex visible(R"(\S)");
  return visible.IsMatch(Text());
}

void InputTextView::SetTextField(std::string_view text) {
  if (isDestroyed_) return;
  input_->SetText(StandardInputTextConverter(text));
  if (lastTold_ == Text()) return;
  lastTold_ = Text();
  const auto kept = weak_from_this().lock();  // none yet when a constructor sets the first text
  change_ = {Validate(), Text()};
  changed_.Raise();
}

void InputTextView::SetKeyboardText(std::string_view text) {
  if (keyboard_ && !isDestroyed_) keyboard_->text = text;
}

void InputTextView::Destroy() {
  isDestroyed_ = true;
  removeEventListener(Event::ENTER_FRAME, frames_);
  CloseKeyboard();
  if (const auto button = std::exchange(button_, nullptr)) button->Destroy();
  AppDisplayObjectContainer::Destroy();
}

// --- What is typed into them

InputContactIdView::InputContactIdView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars)
    : InputTextView(std::move(asset), false, fontSize, maxChars, TextFormat::CENTER) {
  keyboardKind_ = TouchKeyboard::Kind::NumberPad;
}

void InputContactIdView::SetTextField(std::string_view text) {
  static const Regex others("[^0-9]");
  InputTextView::SetTextField(others.Replace(text, ""));
}

InputPasscodeView::InputPasscodeView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars)
    : InputTextView(std::move(asset), false, fontSize, maxChars, TextFormat::CENTER) {}

void InputPasscodeView::SetTextField(std::string_view text) {
  static const Regex others("[^0-9A-Za-zＡ-Ｚａ-ｚ]");
  InputTextView::SetTextField(others.Replace(text, ""));
}

InputDeckNameView::InputDeckNameView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 57, ANY_NUMBER, TextFormat::CENTER) {
  InputField().y = 33;
}

bool InputDeckNameView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_MIN_COUNT, VALID_MAX_COUNT);
}

InputUsernameView::InputUsernameView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 68, ANY_NUMBER, TextFormat::CENTER) {}

bool InputUsernameView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_MIN_COUNT, VALID_MAX_COUNT);
}

void InputUsernameView::SetTextField(std::string_view text) {
  InputTextView::SetTextField(SpaceTextConverter(text));
}

InputNameSearchView::InputNameSearchView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 36, VALID_KANA_LENGTH, TextFormat::LEFT) {
  keyboardKind_ = TouchKeyboard::Kind::NamePhonePad;
  TextField& field = InputField();
  field.SetWidth(GetWidth() - 10);
  field.x = 5, field.y = 4;
  SetChildIndex(&field, numChildren() - 1);
}

bool InputNameSearchView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_KANA_LENGTH, VALID_KANA_LENGTH);
}

InputUserIdView::InputUserIdView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 65, VALID_USER_ID_COUNT + 2 * static_cast<int>(DELIMITER.size()),
                    TextFormat::CENTER) {
  keyboardKind_ = TouchKeyboard::Kind::NumberPad;
}

std::string InputUserIdView::Id() const {
  return Digits(Text());
}

bool InputUserIdView::Validate() const {
  return HasLength(Id(), VALID_USER_ID_COUNT, VALID_USER_ID_COUNT);
}

void InputUserIdView::SetTextField(std::string_view text) {
  const std::string digits = Digits(text);
  std::string shown;
  int count = 0;
  for (size_t place = 0; place < digits.size(); ++count) {
    const size_t begin = place;
    NextCharacter(digits, place);
    if (count == 4 || count == 8) shown += DELIMITER;
    shown += digits.substr(begin, place - begin);
  }
  InputTextView::SetTextField(shown);
}

void InputUserIdView::SetKeyboardText(std::string_view) {
  InputTextView::SetKeyboardText(Id());
}

}  // namespace game
