// What remains of the stage around one or two holes, in translucent black. It leads the eye, and takes no touches.
#pragma once

#include <vector>

#include "engine/draw/rectangle.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class RectMaskView : public AppDisplayObjectContainer {
 public:
  static constexpr float MOST_ALPHA = 0.6f;

  RectMaskView() { AddAsset(); }
  explicit RectMaskView(const std::vector<Rectangle>& holes) : RectMaskView() { SetMaskByRect(holes); }

  void SetMaskByRect(const std::vector<Rectangle>& holes);  // without one all is dark
  void SetAlpha(float newAlpha);                            // within [0, MOST_ALPHA]
};

}  // namespace game
