/*
 * Turns taps on a view into keyboard input and tells listeners about the result. A tap gives the
 * inner field the stage focus, OnFocusIn then opens a TextEntry, FollowEntry copies its text frame
 * by frame, and CloseKeyboard takes the last text when the entry closes or the focus goes
 * elsewhere. text_ changes only in TakeText, so typed text and SetText reach the listeners by the
 * same path. The subclasses differ in converter, keyboard kind, layout and Validate.
 */
#include "game/ui/widgets/texts/text_input.h"

#include <utility>

#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "engine/display/stage.h"
#include "engine/draw/input.h"
#include "game/services/assets/linkage_swf.h"
#include "game/ui/widgets/input/pointer_events.h"

namespace game {
namespace {

constexpr int ANY_NUMBER = 0;  // of characters: a name that is too long is told as invalid, not cut

std::shared_ptr<TextField> CreateInputField(const std::shared_ptr<TextFormat>& format, float width, float height) {
  auto field = CorvaneText::CreateField(format);
  field->isInput = true;
  // The size has to follow CreateField, which makes the field three lines high.
  field->SetWidth(width);
  field->SetHeight(height);
  field->x = 15, field->y = 28;
  return field;
}

// Both limits are included. The length is in UTF-16 units, not bytes: "あいう" takes 9 bytes in UTF-8
// but counts as 3.
bool HasLength(std::string_view text, size_t least, size_t most) {
  const size_t length = Utf16Length(text);
  return length >= least && length <= most;
}

// Letters pass in half and full width, but digits only in half width: "Ａ1１" becomes "Ａ1".
std::string PasscodeConverter(std::string_view text) {
  static const Regex others("[^0-9A-Za-zＡ-Ｚａ-ｚ]");
  return others.Replace(text, "");
}

std::string UserIdConverter(std::string_view text) {
  std::string shown = DigitsOf(text);
  // The later place comes first, so that inserting there does not shift the earlier one:
  // 123456789012 is split at 8, then at 4, into groups of four. A group gets its gap only once a
  // digit follows it, so 1234 stays as it is and 12345 becomes 1234, gap, 5.
  for (const size_t place : {8, 4})
    if (shown.size() > place) shown.insert(place, InputUserIdView::DELIMITER);
  return shown;
}

}  // namespace

InputTextView::InputTextView(std::shared_ptr<DisplayObjectContainer> asset, bool multiline, int fontSize, int maxChars,
                             int textAlign, ITextConverter converter)
    : AppDisplayObjectContainer(std::move(asset)), rule_{.characterLimit = maxChars} {
  if (converter) rule_.converters.push_back(converter);
  rule_.converters.push_back(StandardInputTextConverter);
  name = "InputText";  // it has no words of its own
  const auto format = CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_DARK,
                                                static_cast<float>(fontSize), textAlign, multiline);
  // With the field at x = 15 this leaves 15 free on both sides, and with y = 28 the field ends 2
  // above the lower edge.
  const float width = GetWidth() - 30, height = GetHeight() - 30;  // no touch below the view opens the keyboard
  input_ = AddChild(CreateInputField(format, width, height));
  placeholder_ = AddChild(CreateInputField(format, width, height));
  IsEditing(false);

  // The listeners hold a Handle and test it, because they may be called when the view is gone.
  const Handle<InputTextView> view = this;
  input_->addEventListener(Event::FOCUS_IN, [view] {
    if (view) view->OnFocusIn();
  });
  input_->addEventListener(Event::FOCUS_OUT, [view] {
    if (!view || view->isDestroyed_) return;
    if (view->button_) view->button_->SetEnabled(true);
    view->CloseKeyboard();  // another field may have taken the focus
  });
  // Kept as a member so that SetUpButtonControl can remove this same listener.
  tapped_ = [view](Event& event) {
    if (view) view->Tap();
    event.Cancel();
  };
  addEventListener(Event::CLICK, tapped_);
  frames_ = [view] {
    if (view) view->FollowEntry();
  };
  addEventListener(Event::ENTER_FRAME, frames_);
  DisplayObjectEventTrigger& touches = DisplayObjectEventTrigger::Register(*this);
  touches.AddListener(PointerEvent::Kind::DOWN, [view](const PointerEvent& event) {
    if (view) view->Press(event);
  });
  touches.AddListener(PointerEvent::Kind::BEGIN_DRAG, [view](const PointerEvent& event) {
    if (view && IsAcross(event.position - event.pressPosition)) view->Tap();
  });
}

Subscription InputTextView::InputTextChangeEvent(std::function<void(const InputTextChangeEventArg&)> handler) {
  // A copy: the handler may set another text.
  return changed_.Subscribe([this, handler = std::move(handler)] { handler(InputTextChangeEventArg(change_)); });
}

Subscription InputTextView::InputTextFocusEvent(std::function<void(const InputTextFocusEventArg&)> handler) {
  return focused_.Subscribe([this, handler = std::move(handler)] { handler(focus_); });
}

// While the keyboard is open the text goes through the entry and is read back, so that both hold
// the same; otherwise the rule is applied here. An open keyboard hides the placeholder even when
// the text is empty.
void InputTextView::SetText(std::string_view text) {
  if (isDestroyed_) return;
  if (entry_) entry_->SetText(text);
  TakeText(entry_ ? entry_->Text() : rule_.Apply(text));
  IsEditing(entry_ || !Text().empty());
}

void InputTextView::IsEditing(bool editing) {
  input_->visible = editing;
  placeholder_->alpha = editing ? 0 : 0.5f;
}

void InputTextView::Disabled() {
  // This is the flag Tap tests. FocusInputText does not look at it, so a direct call still asks
  // for the focus.
  input_->mouseEnabled = false;
  input_->alpha = 0.5f;
}

void InputTextView::SetUpButtonControl() {
  if (button_) return;
  // From here on taps arrive through the button alone. OnFocusIn turns it off while the player
  // types, and the FOCUS_OUT listener turns it on again.
  removeEventListener(Event::CLICK, tapped_);
  auto cover = AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "WhiteRectangle"));
  cover->SetWidth(GetWidth());
  cover->SetHeight(GetHeight());
  button_ = std::make_shared<UIButtonSwf>(*cover, [view = Handle<InputTextView>(this)](UIButtonSwf&) {
    if (view) view->Tap();
  });
  // The cover lies over the field, so it must stay invisible in all its states.
  button_->PressedColor = button_->DisabledColor = button_->DefaultColor = {0, 0, 0, 0};
  button_->SetEnabled(true);
}

void InputTextView::Press(const PointerEvent& event) {
  press_ = event;
  if (entry_) entry_->Press(event.pointerId, event.position);
}

void InputTextView::Tap() {
  if (!input_->mouseEnabled || entry_) return;
  FocusInputText();
  // The press came before there was an entry, so Press could not pass it on; it is handed over
  // now. Without a stage no focus was set and entry_ is still null.
  if (entry_) entry_->Press(press_.pointerId, press_.position);
}

void InputTextView::FocusInputText() {
  if (stage()) stage()->SetFocus(input_.get());
}

void InputTextView::TellFocus(bool isFocus) {
  // A handler may drop the last other reference to the view; this one keeps it alive until Raise
  // returns.
  const auto kept = shared_from_this();
  focus_.IsFocus = isFocus;
  IsEditing(isFocus || !Text().empty());
  focused_.Raise();
}

void InputTextView::OnFocusIn() {
  if (isDestroyed_) return;
  const auto kept = shared_from_this();
  if (button_) button_->SetEnabled(false);
  // keyboardKind_ is read only here, so a subclass may still set it in its constructor body.
  entry_ = std::make_shared<TextEntry>(Text(), rule_, keyboardKind_);
  GameInput().OpenKeyboard(entry_);
  input_->ShowEntry(entry_);
  TellFocus(true);
}

void InputTextView::FollowEntry() {
  // On a stage, only the field in focus follows its entry.
  if (!entry_ || (stage() && stage()->focus() != input_.get())) return;
  const auto kept = shared_from_this();
  TakeText(entry_->Text());
  // entry_ is tested again because a change handler called by TakeText may have closed the
  // keyboard.
  if (entry_ && !entry_->IsOpen()) CloseKeyboard();
}

void InputTextView::CloseKeyboard() {
  if (stage() && stage()->focus() == input_.get()) stage()->SetFocus(nullptr);
  // entry_ is emptied before anything else is done with the entry. A nested call, such as one from
  // the FOCUS_OUT listener, then finds nothing left to close, and TakeText below writes the final
  // text into the field itself instead of showing the entry.
  const auto entry = std::exchange(entry_, nullptr);
  if (!entry) return;
  entry->Close();
  input_->ShowEntry(nullptr);
  TakeText(entry->Text());
  if (!isDestroyed_) TellFocus(false);
}

bool InputTextView::Validate() const {
  static const Regex visible(R"(\S)");
  return visible.IsMatch(Text());
}

void InputTextView::TakeText(std::string_view text) {
  if (isDestroyed_) return;
  text_ = std::string(text);
  if (entry_)
    input_->ShowEntry(entry_);
  else if (input_->text() != text_)
    input_->SetText(text_);
  // lastTold_ has no value at first, so even an empty first text is told. It is set before Raise,
  // so a handler that sets the same text again does not start another round.
  if (lastTold_ == text_) return;
  lastTold_ = text_;
  const auto kept = weak_from_this().lock();  // none yet when a constructor sets the first text
  change_ = {Validate(), text_};
  changed_.Raise();
}

void InputTextView::Destroy() {
  // Set first, so that CloseKeyboard still closes the entry but neither TakeText nor TellFocus
  // calls a listener.
  isDestroyed_ = true;
  removeEventListener(Event::ENTER_FRAME, frames_);
  CloseKeyboard();
  if (const auto button = std::exchange(button_, nullptr)) button->Destroy();
  AppDisplayObjectContainer::Destroy();
}

// --- What is typed into them

InputContactIdView::InputContactIdView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars)
    : InputTextView(std::move(asset), false, fontSize, maxChars, TextFormat::CENTER, DigitsOf) {
  keyboardKind_ = TextEntry::Kind::NumberPad;
}

InputPasscodeView::InputPasscodeView(std::shared_ptr<DisplayObjectContainer> asset, int fontSize, int maxChars)
    : InputTextView(std::move(asset), false, fontSize, maxChars, TextFormat::CENTER, PasscodeConverter) {}

InputDeckNameView::InputDeckNameView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 57, ANY_NUMBER, TextFormat::CENTER) {
  InputField().y = 33;
}

// A name of 11 characters stays in the field but is told as invalid.
bool InputDeckNameView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_MIN_COUNT, VALID_MAX_COUNT);
}

InputUsernameView::InputUsernameView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 68, ANY_NUMBER, TextFormat::CENTER, SpaceTextConverter) {}

bool InputUsernameView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_MIN_COUNT, VALID_MAX_COUNT);
}

InputNameSearchView::InputNameSearchView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 36, VALID_KANA_LENGTH, TextFormat::LEFT) {
  keyboardKind_ = TextEntry::Kind::NamePhonePad;
  TextField& field = InputField();
  // The wider field leaves 5 free on both sides and is then moved above its siblings, the
  // placeholder among them.
  field.SetWidth(GetWidth() - 10);
  field.x = 5, field.y = 4;
  SetChildIndex(&field, numChildren() - 1);
}

bool InputNameSearchView::Validate() const {
  return InputTextView::Validate() && HasLength(Text(), VALID_KANA_LENGTH, VALID_KANA_LENGTH);
}

InputUserIdView::InputUserIdView(std::shared_ptr<DisplayObjectContainer> asset)
    : InputTextView(std::move(asset), false, 65, VALID_USER_ID_COUNT + 2 * static_cast<int>(DELIMITER.size()),
                    TextFormat::CENTER, UserIdConverter) {
  keyboardKind_ = TextEntry::Kind::NumberPad;
}

std::string InputUserIdView::Id() const {
  return DigitsOf(Text());
}

// Counts the digits without the gaps: a complete text has 12 + 2 * 2 = 16 characters, its Id 12.
bool InputUserIdView::Validate() const {
  return HasLength(Id(), VALID_USER_ID_COUNT, VALID_USER_ID_COUNT);
}

}  // namespace game
