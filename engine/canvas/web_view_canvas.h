// Draws web pages above everything else.
#pragma once

#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/run/frame_loop.h"

namespace engine {

class WebViewPanel;

// Shows the lines of every visible panel within its margins. They scroll, and links are buttons.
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
