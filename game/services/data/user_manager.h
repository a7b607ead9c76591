// The player who is logged in.
#pragma once

#include "game/models/cards/card_possession.h"

namespace game {

class UserManager {
 public:
  static UserManager& Instance();

  game::CardBoxPossession CardBoxPossession;
};

}  // namespace game
