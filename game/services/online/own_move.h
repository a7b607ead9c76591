// The local player's placement as it goes to the other client, and the one that is made for him when his time is up.
#pragma once

#include <string>

#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

// The card's uqid with the choices that lie in the battle's registries. Completes a choice of redraws first.
std::string PieceIdOf(GameMaster& game, const BattleCard& card);

struct AutomaticMove {
  BattleCardPtr Card;  // the first of the strongest in his hand
  Location Cell;       // by chance
};
AutomaticMove ChooseMoveAtTimeout(GameMaster& game);  // he has to have a card and a cell

}  // namespace game
