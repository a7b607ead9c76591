// What is offered to a player who has got a card for the first time.
#pragma once

namespace game {

void RegisterOfferScreens();

}  // namespace game
