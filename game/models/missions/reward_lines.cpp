/*
 * Joins reward names into one bulleted text, a line each, and adds a closing 他 line when there are
 * more than `most`.
 */
#include "game/models/missions/reward_lines.h"

#include <algorithm>

namespace game {

std::string RewardLines(const std::vector<std::string>& names, std::size_t most) {
  constexpr std::size_t NAMED = 13;
  const std::size_t count = names.size() > most ? NAMED : names.size();
  std::string lines;
  for (std::size_t i = 0; i < count; ++i) lines += (i > 0 ? "\n・" : "・") + names[i];
  return names.size() > most ? lines + "\n他" : lines;
}

}  // namespace game
