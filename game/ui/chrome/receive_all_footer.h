// The bar above the tab bar with the button that receives all that waits in a list.
#pragma once

#include <functional>

#include "game/ui/chrome/plates.h"

namespace game {

class ReceiveAllFooter : public AbstractFooterView {
 public:
  ReceiveAllFooter(std::shared_ptr<MovieClip> asset, std::function<void()> receiveAll);  // it has a "receiveall_btn"
  float Height() const { return BaseHeight() * Asset()->scaleX; }
};

}  // namespace game
