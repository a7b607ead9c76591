// Holds what the program believes of its player against the stand-in's books.
#pragma once

#include "tools/drive/player.h"

namespace drive {

// Waits for the login. Raises a Failure when the player is another than at the last audit of these files, unless he has
// deleted that one, or when his rank, gold, cards, bank or normal decks are not those of the server.
void Audit(Player& player);

}  // namespace drive
