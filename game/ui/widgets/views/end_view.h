// How its maker ends a view.
#pragma once

#include <memory>
#include <utility>

namespace game {

// Destroys it, takes it off the stage and forgets it; nothing when there is none.
template <class View>
void EndView(std::shared_ptr<View>& view) {
  if (const auto ended = std::exchange(view, nullptr)) {
    ended->Destroy();
    ended->RemoveFromParent();
  }
}

}  // namespace game
