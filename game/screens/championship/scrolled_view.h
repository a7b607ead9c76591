// The base of the championship's views that are longer than the screen: a column of the design's width that scrolls.
#pragma once

#include <functional>
#include <optional>

#include "game/ui/widgets/views/view.h"

namespace game {

// Where a view was scrolled to. It outlives the view.
using ScrollMemory = std::shared_ptr<std::optional<float>>;

class ScrolledView : public AppDisplayObjectContainer {
 protected:
  ScrolledView() : content_(std::make_shared<DisplayObjectContainer>()) {}

  void AddReportButton(std::function<void()> report, float gap = 20);  // below what there is
  void Show(const Rectangle& rect, const ScrollMemory& memory);        // when all of it is there

  std::shared_ptr<DisplayObjectContainer> content_;
};

}  // namespace game
