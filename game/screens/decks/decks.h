// Deck building: the list of decks and its editors, the warehouse, deck codes, the database and recommendations.
#pragma once

namespace game {

void RegisterDeckScreens();

}  // namespace game
