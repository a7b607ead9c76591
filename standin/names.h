// The stand-ins speak in the game's and the engine's words.
#pragma once

#include "game/base/names.h"

namespace standin {

using namespace game;

}  // namespace standin
