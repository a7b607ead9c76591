/*
 * Turns the events of the window into the touches, keys and wheel of one frame. At the loop's
 * input stage BeginFrame ages the touches, clears what lasted one frame, and then passes on the
 * fed events followed by those of the screen. An open text entry sees them first; the rest reaches
 * Take. Touch events that would hide an earlier phase are fed again for the next frame.
 */
#include "engine/draw/input.h"

#include <algorithm>
#include <stdexcept>

#include "engine/draw/text_entry.h"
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

// An older input that goes later must not take away the newer one.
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
  // Ended and Canceled are the last phases of the enumeration, which this comparison relies on.
  // They go only now, after a whole frame in which they could be seen.
  std::erase_if(touches_, [](const Touch& t) { return t.phase >= TouchPhase::Ended; });
  for (Touch& touch : touches_) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  pressed_.clear();
  released_.clear();
  wheel_ = 0;
  // Emptied before the events are handled, as Take may feed some of them again; those stay for the
  // next frame. What waited goes ahead of newer events from the screen.
  auto events = std::move(fed_);
  fed_.clear();
  if (HasGameScreen())
    for (WindowEvent& event : GameScreen().TakeEvents()) events.push_back(std::move(event));
  for (WindowEvent& event : events) {
    // Looked up for each event, since the one before may have closed the entry.
    const auto entry = entry_.lock();
    if (!entry || !entry->IsOpen() || !TakesTouch(*entry, event)) Take(event);
  }
}

// All callers share one token. When the last lets go of it, a single finger counts again.
Subscription Input::TakeAllFingers() {
  Subscription held = allFingers_.lock();
  if (!held) allFingers_ = held = std::make_shared<bool>();
  return held;
}

void Input::Cancel() {
  for (Touch& touch : touches_)
    if (touch.phase < TouchPhase::Ended) touch.phase = TouchPhase::Canceled;
}

void Input::Take(const WindowEvent& event) {
  using Kind = WindowEvent::Kind;
  const float height = HasGameScreen() ? static_cast<float>(GameScreen().Height()) : 0;
  // Windows count y downwards, touches upwards: 100 in a window 600 high becomes 500.
  const Vector2 place{event.x, height - event.y};
  switch (event.kind) {
    case Kind::TOUCH_BEGAN:
    case Kind::TOUCH_MOVED:
    case Kind::TOUCH_ENDED: {
      // A finger that counts alone cancels the others when it comes down.
      const bool isBegin = event.kind == Kind::TOUCH_BEGAN, isAlone = isBegin && allFingers_.expired();
      auto touch =
          std::find_if(touches_.begin(), touches_.end(), [&](const Touch& t) { return t.finger == event.finger; });
      // Everyone sees each touch begin where it did before it moves or ends, and end before the finger's next one
      // begins. What comes too early waits for the next frame, and so does all that follows it.
      const auto hasBegun = [](const Touch& t) { return t.phase == TouchPhase::Began; };
      const auto waits = [&](const WindowEvent& f) { return isAlone || f.finger == event.finger; };
      // A finger that comes down and lifts within one frame shows as Began now and as Ended in the
      // next. A lone finger also waits for others that have just begun, since it would cancel them
      // unseen.
      if ((touch != touches_.end() && (isBegin || hasBegun(*touch))) ||
          (isAlone && std::ranges::any_of(touches_, hasBegun)) || std::ranges::any_of(fed_, waits)) {
        Feed(event);
        break;
      }
      if (isBegin) {
        if (isAlone) Cancel();
        touches_.push_back({event.finger, place, {}, TouchPhase::Began});
        break;
      }
      // A cancelled finger may still move on the screen, but nobody hears of it.
      if (touch == touches_.end() || touch->phase >= TouchPhase::Ended) break;
      // Several moves in a frame add up: from 10 to 14 to 20 gives a delta of 10.
      touch->delta += place - touch->position;
      touch->position = place;
      touch->phase = event.kind == Kind::TOUCH_ENDED ? TouchPhase::Ended : TouchPhase::Moved;
      break;
    }
    case Kind::KEY_DOWN:
    case Kind::TEXT:
    case Kind::COMPOSING:
      Type(event);
      break;
    case Kind::KEY_UP:
      // A key whose press went to a text entry was not held here, so its release is not told
      // either.
      if (std::erase(held_, event.text) > 0) released_.push_back(event.text);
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
      Cancel();
      break;
    case Kind::RESIZED:
      break;
    case Kind::CLOSED:
      loop_.Quit();
      break;
  }
}

void Input::Type(const WindowEvent& event) {
  const auto entry = entry_.lock();
  const bool isKey = event.kind == WindowEvent::Kind::KEY_DOWN;
  if (!entry || !entry->IsOpen()) {
    if (isKey) pressed_.push_back(event.text);
    if (isKey && !Holds(held_, event.text)) held_.push_back(event.text);
    return;
  }
  const bool isEnd = isKey && (event.text == "Return" || event.text == "Keypad Enter" || event.text == "Escape");
  // While something is being composed, these keys belong to the entry and do not close it.
  if (isEnd && !entry->IsComposing())
    entry->Close();
  else
    entry->Take(event);
}

// The finger that marks text moves nothing else. Wherever another one comes down, what is being composed is taken over
// first: it may press the button that reads the text.
bool Input::TakesTouch(TextEntry& entry, WindowEvent& event) const {
  using Kind = WindowEvent::Kind;
  if (event.kind == Kind::TOUCH_BEGAN) entry.finger_.reset();
  if (event.kind == Kind::TOUCH_BEGAN || event.kind == Kind::FOCUS_LOST) entry.TakeOver();
  const bool isMarking = entry.finger_ == event.finger;
  if (isMarking && event.kind == Kind::TOUCH_MOVED) entry.DragTo({event.x, event.y});
  // The finger's end is put where it came down, and still passed on, so the others see a touch
  // that never moved.
  if (isMarking && event.kind == Kind::TOUCH_ENDED) event.x = entry.pressed_.x, event.y = entry.pressed_.y;
  return isMarking && event.kind == Kind::TOUCH_MOVED;
}

// The entry is held weakly: one that its owner destroys counts as closed.
void Input::OpenKeyboard(const std::shared_ptr<TextEntry>& entry) {
  if (const auto before = entry_.lock()) before->Close();
  entry_ = entry;
  if (HasGameScreen()) GameScreen().SetTextInput(true);
}

}  // namespace engine
