// The shop of one event's coin.
#pragma once

#include <memory>

namespace engine {
class DisplayObjectContainer;
}

namespace game {

class AppViewController;
struct EventCoinModel;

// It changes that record, which the top of the shop holds too.
std::shared_ptr<AppViewController> MakeEventCoinShop(engine::DisplayObjectContainer& container,
                                                     std::shared_ptr<EventCoinModel> coin);

}  // namespace game
