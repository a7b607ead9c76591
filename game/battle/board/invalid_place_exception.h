// A placement that the rules refuse: the battle goes on, and the player may try again.
#pragma once

#include <stdexcept>

#include "game/base/names.h"

namespace game {

class InvalidPlaceException : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace game
