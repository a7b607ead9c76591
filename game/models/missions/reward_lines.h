// The names of several rewards, as the message after a receipt lists them.
#pragma once

#include <string>
#include <vector>

#include "game/base/names.h"

namespace game {

// "・ゴールド×500", one a line. Of more than `most` only the first thirteen are named.
std::string RewardLines(const std::vector<std::string>& names, std::size_t most);

}  // namespace game
