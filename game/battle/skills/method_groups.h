// Value methods that combine the amounts of others.
#pragma once

#include <string>
#include <vector>

#include "game/battle/fwd.h"

namespace game {

// ',' for members that are asked one by one; '+', '*' and '^' for their sum, product and power, from the left.
CalcMethodPtr MakeMethodGroup(char sign, std::vector<CalcMethodPtr> children);

// What each method answers becomes an input of the next one. An input that the next one lacks is passed over, and so is
// everything before a method that gets none.
CalcMethodPtr MakePipe(std::vector<CalcMethodPtr> children, std::vector<std::string> inputs);

}  // namespace game
