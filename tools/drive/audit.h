// Holds what the program believes of its player against the stand-in's books.
#pragma once

#include "tools/drive/player.h"

namespace drive {

// Waits for the login. Raises a Failure when the player is another than at the last audit of these files, unless he has
// deleted that one, or when anything that he owns is not what the server has in its books: as his record has it, or as
// the lists of the screens would show it now.
void Audit(Player& player);

// What each script ends with: an audit, where somebody is logged in and the script has not said why there can be none.
void AuditAtTheEnd(Player& player);

}  // namespace drive
