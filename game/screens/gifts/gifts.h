// The gift box, and the sale of cards that lie in it.
#pragma once

#include <memory>

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class AppViewController;

void RegisterGiftScreens();

// For the gift box alone, which holds the artwork.
std::shared_ptr<AppViewController> MakeGiftSale(engine::DisplayObjectContainer& container);

}  // namespace game
