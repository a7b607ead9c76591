// The film or picture with which some battles open.
#pragma once

#include <string>

#include "game/base/names.h"

namespace game::OpeningFacade {

std::string MovieDirectory();  // of the films written there for the player
void RemoveDirectory();        // what fails is reported

}  // namespace game::OpeningFacade
