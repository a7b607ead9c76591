// The cards of an evolution line in a list, from which the player opens their details.
#pragma once

#include "game/definitions/cards/meta_card.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

// It lies above every screen. Who made it destroys it when he is called back, which he also is after a failure.
ScreenPtr MakeEvolutionBranch(DisplayObjectContainer& container, MetaCards cards, std::string baseCardId,
                              std::function<void()> dismissCallback);

}  // namespace game
