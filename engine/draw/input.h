// What fingers and keys do, as it stands for one frame.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/window.h"
#include "engine/run/signal.h"
#include "engine/run/vector.h"

namespace engine {

class FrameLoop;
class TextEntry;

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int64_t finger = 0;  // the mouse is 0
  Vector2 position;    // pixels from the screen's lower left corner
  Vector2 delta;       // since the frame before
  TouchPhase phase = TouchPhase::Began;
};

class Input {
 public:
  // Reads the screen at the beginning of each frame, and tells the loop about focus and the end.
  explicit Input(FrameLoop& loop);
  ~Input();

  // In the order in which they began. One that was lifted is there for one more frame.
  const std::vector<Touch>& Touches() const { return touches_; }
  // Until somebody holds this, only the finger counts that came down last: two could press two buttons at once.
  [[nodiscard]] Subscription TakeAllFingers();
  // Within this frame; the back key of a phone is "Escape".
  bool WasPressed(std::string_view key) const;
  bool WasReleased(std::string_view key) const;
  float Wheel() const { return wheel_; }  // lines upwards
  Vector2 WheelPosition() const { return wheelPosition_; }

  // What is typed goes there from now on, and to nobody else, until it is closed: also by Return and Escape, or by the
  // next one.
  void OpenKeyboard(const std::shared_ptr<TextEntry>& entry);

  // What happens in the next frame, as if the screen had said so.
  void Feed(WindowEvent event) { fed_.push_back(std::move(event)); }

 private:
  void BeginFrame();
  void Take(const WindowEvent& event);
  void Cancel();  // all touches that are not over
  bool TakesTouch(TextEntry& entry, WindowEvent& event) const;
  void Type(const WindowEvent& event);

  FrameLoop& loop_;
  Subscription frames_;
  std::vector<WindowEvent> fed_;
  std::vector<Touch> touches_;
  std::weak_ptr<void> allFingers_;
  std::vector<std::string> pressed_, released_;
  std::vector<std::string> held_;  // keys of which others were told, and so will be of their release
  float wheel_ = 0;
  Vector2 wheelPosition_;
  std::weak_ptr<TextEntry> entry_;
};

// The one made last. Throws when there is none.
Input& GameInput();

}  // namespace engine
