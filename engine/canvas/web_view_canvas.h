// Draws the stand-ins of web pages above everything else.
#pragma once

#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/run/frame_loop.h"

namespace engine {

class WebViewPanel;

// Shows every visible panel within its margins: its address, a button for each thing that the page may say, and the
// scripts that ran. What an address or a script carries along stays hidden, as the player's session is in it.
class WebViewCanvas {
 public:
  explicit WebViewCanvas(FrameLoop& loop);
  ~WebViewCanvas();

 private:
  struct Drawn;
  void Update();
  std::vector<Drawn> drawn_;
  Subscription frames_;
};

}  // namespace engine
