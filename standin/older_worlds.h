// Worlds that older programs have made.
//
// A world outlives the program: whoever updates the game plays on in his. So a change of what is stored needs a step in
// older_worlds.cpp, which brings older worlds up to today's, once, before anybody reads them. In tests/older lie
// players of earlier programs, who must go on as themselves.
#pragma once

#include <stdexcept>

#include "standin/store.h"

namespace standin {

// A newer program has been here, and this one would drop what it does not know.
struct NewerWorld : std::runtime_error {
  NewerWorld();
};

void BringUpToDate(Store& store);  // or raises a NewerWorld, and changes nothing

}  // namespace standin
