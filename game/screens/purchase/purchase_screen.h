// The modal on which the player buys star pieces or a pack.
#pragma once

#include <memory>

#include "engine/run/task.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

std::shared_ptr<AppViewController> MakePurchaseModal(DisplayObjectContainer& container, const PurchaseScreen& purchase);

}  // namespace game
