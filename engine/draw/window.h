// The screen: a window with a graphics card behind it, or a picture in memory where neither is wanted or there.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/painter.h"

namespace engine {

// What a person does to the window. Places are pixels of the drawn picture from its upper left corner.
struct WindowEvent {
  enum class Kind : uint8_t {
    TOUCH_BEGAN,
    TOUCH_MOVED,
    TOUCH_ENDED,  // the mouse's left button is finger 0
    KEY_DOWN,
    KEY_UP,     // `text` names the key: "Escape", "Return", "A"
    TEXT,       // typed, also by an input method
    COMPOSING,  // what an input method has so far; empty when it is done
    WHEEL,
    FOCUS_GAINED,
    FOCUS_LOST,
    RESIZED,
    CLOSED
  };
  Kind kind;
  int64_t finger = 0;
  float x = 0, y = 0;
  std::string text;
  float lines = 0;                          // of the wheel, upwards
  bool isControl = false, isShift = false;  // held with a key
  // Characters of a composition that the input method is converting; none: its cursor stands there, or at the end.
  int chosen = -1, chosenCount = 0;
};

class Screen {
 public:
  virtual ~Screen() = default;

  // Of the drawn picture, in pixels. Changing it stretches the picture over the window.
  int Width() const { return width_; }
  int Height() const { return height_; }
  virtual void SetResolution(int width, int height) = 0;
  float Dpi() const { return dpi_; }
  // Without the bands that a notch or a home bar covers; counted from the lower left corner.
  Rectangle SafeArea() const;
  void SetCoveredBands(float top, float bottom) { topBand_ = top, bottomBand_ = bottom; }

  virtual std::vector<WindowEvent> TakeEvents() = 0;
  // Shows or hides what types text: the on-screen keyboard, or the input method. What that was composing is dropped.
  virtual void SetTextInput(bool) {}
  // Where the text is typed, in pixels from the upper left corner: an input method shows its candidates there.
  virtual void SetTextInputArea(const Rectangle&) {}
  // In memory it is the program's own.
  virtual std::string Clipboard() const { return clipboard_; }
  virtual void SetClipboard(const std::string& text) { clipboard_ = text; }
  virtual void SetIcon(Texture&) {}  // by which the desktop shows the window in its lists

  // Draws all cameras and shows the result.
  virtual void Draw() = 0;
  // What was drawn last.
  virtual std::shared_ptr<Texture> Capture() = 0;

 protected:
  int width_ = 1024, height_ = 1536;
  float dpi_ = 0, topBand_ = 0, bottomBand_ = 0;

 private:
  std::string clipboard_;
};

// Raises an error that says why there is no window.
std::unique_ptr<Screen> OpenWindow(const std::string& title, int width, int height);
std::unique_ptr<Screen> OpenMemoryScreen(int width, int height);

// The one opened last. Throws when there is none.
Screen& GameScreen();
bool HasGameScreen();

}  // namespace engine
