#include "engine/draw/input.h"

#include <algorithm>
#include <stdexcept>

#include "engine/run/frame_loop.h"

namespace engine {

namespace {

Input* currentInput = nullptr;

bool Holds(const std::vector<std::string>& keys, std::string_view key) {
  return std::find(keys.begin(), keys.end(), key) != keys.end();
}

}  // namespace

Input::Input(FrameLoop& loop) : loop_(loop), frames_(loop.On(FrameLoop::Stage::INPUT, [this] { BeginFrame(); })) {
  currentInput = this;
}

Input::~Input() {
  if (currentInput == this) currentInput = nullptr;
}

Input& GameInput() {
  if (!currentInput) throw std::logic_error("Nothing reads the input.");
  return *currentInput;
}

bool Input::WasPressed(std::string_view key) const {
  return Holds(pressed_, key);
}
bool Input::WasReleased(std::string_view key) const {
  return Holds(released_, key);
}

void Input::BeginFrame() {
  std::erase_if(touches_, [](const Touch& t) { return t.phase >= TouchPhase::Ended; });
  for (Touch& touch : touches_) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  pressed_.clear();
  released_.clear();
  wheel_ = 0;
  auto events = std::move(fed_);
  fed_.clear();
  if (HasGameScreen())
    for (WindowEvent& event : GameScreen().TakeEvents()) events.push_back(std::move(event));
  for (const WindowEvent& event : events) Take(event);
}

void Input::Take(const WindowEvent& event) {
  using Kind = WindowEvent::Kind;
  const float height = HasGameScreen() ? static_cast<float>(GameScreen().Height()) : 0;
  const Vector2 place{event.x, height - event.y};
  switch (event.kind) {
    case Kind::TOUCH_BEGAN:
    case Kind::TOUCH_MOVED:
    case Kind::TOUCH_ENDED: {
      auto touch =
          std::find_if(touches_.begin(), touches_.end(), [&](const Touch& t) { return t.finger == event.finger; });
      // Everyone sees each touch begin before it ends, and end before the finger's next one begins. What comes too
      // early waits for the next frame, and so does all that follows it.
      bool isEarly =
          touch != touches_.end() &&
          (event.kind == Kind::TOUCH_BEGAN || (event.kind == Kind::TOUCH_ENDED && touch->phase == TouchPhase::Began));
      if (isEarly || std::any_of(fed_.begin(), fed_.end(), [&](const auto& f) { return f.finger == event.finger; })) {
        Feed(event);
        break;
      }
      if (event.kind == Kind::TOUCH_BEGAN) {
        touches_.push_back({event.finger, place, {}, TouchPhase::Began});
        break;
      }
      if (touch == touches_.end()) break;
      touch->delta += place - touch->position;
      touch->position = place;
      if (event.kind == Kind::TOUCH_ENDED)
        touch->phase = TouchPhase::Ended;
      else if (touch->phase != TouchPhase::Began)
        touch->phase = TouchPhase::Moved;
      break;
    }
    case Kind::KEY_DOWN:
    case Kind::TEXT:
    case Kind::COMPOSING:
      Type(event);
      break;
    case Kind::KEY_UP:
      if (event.text == closingKey_)
        closingKey_.clear();
      else
        released_.push_back(event.text);
      break;
    case Kind::WHEEL:
      wheel_ += event.lines;
      wheelPosition_ = place;
      break;
    case Kind::FOCUS_GAINED:
      loop_.SetFocused(true);
      break;
    case Kind::FOCUS_LOST:
      loop_.SetFocused(false);
      for (Touch& touch : touches_) touch.phase = TouchPhase::Canceled;
      break;
    case Kind::RESIZED:
      break;
    case Kind::CLOSED:
      loop_.Quit();
      break;
  }
}

void Input::Type(const WindowEvent& event) {
  auto keyboard = keyboard_.lock();
  if (!keyboard || !keyboard->isActive_) {
    if (event.kind == WindowEvent::Kind::KEY_DOWN) pressed_.push_back(event.text);
  } else if (event.kind == WindowEvent::Kind::TEXT) {
    keyboard->text += event.text;
    keyboard->composing.clear();
  } else if (event.kind == WindowEvent::Kind::COMPOSING) {
    keyboard->composing = event.text;
  } else if (!keyboard->composing.empty()) {
    return;  // the keys are the input method's
  } else if (event.text == "Return" || event.text == "Escape") {
    closingKey_ = event.text;
    keyboard->Close();
  } else if (event.text == "Backspace") {
    while (!keyboard->text.empty() && (keyboard->text.back() & 0xC0) == 0x80) keyboard->text.pop_back();
    if (!keyboard->text.empty()) keyboard->text.pop_back();
  }
}

std::shared_ptr<TouchKeyboard> Input::OpenKeyboard(std::string text, TouchKeyboard::Kind kind) {
  if (auto before = keyboard_.lock()) before->Close();
  std::shared_ptr<TouchKeyboard> keyboard(new TouchKeyboard(std::move(text), kind));
  keyboard_ = keyboard;
  if (HasGameScreen()) GameScreen().SetTextInput(true);
  return keyboard;
}

void TouchKeyboard::Close() {
  if (isActive_ && HasGameScreen()) GameScreen().SetTextInput(false);
  isActive_ = false;
  composing.clear();
}

}  // namespace engine
