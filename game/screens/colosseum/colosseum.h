// The colosseum: its rewards and challenges, and in a tag colosseum the search for a partner and the cards that both
// lend each other.
#pragma once

namespace game {

void RegisterColosseumScreens();

}  // namespace game
