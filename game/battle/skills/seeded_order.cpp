/*
 * Turns random draws into an order of positions: each position gets one number, and the positions
 * are then sorted by their numbers.
 */
#include "game/battle/skills/seeded_order.h"

#include <algorithm>
#include <numeric>

#include "game/base/numbers/legacy_random.h"

namespace game {

std::vector<std::size_t> SeededOrder(std::int32_t seed, std::size_t count) {
  LegacyRandom random(seed);
  return DrawnOrder(random, count);
}

std::vector<std::size_t> DrawnOrder(LegacyRandom& random, std::size_t count) {
  std::vector<int> drawn(count);
  for (int& number : drawn) number = random.Next();
  std::vector<std::size_t> order(count);
  std::iota(order.begin(), order.end(), std::size_t{0});
  // Stable, so equal numbers keep the candidates' order: drawn 7, 3, 7 gives 1, 0, 2.
  std::ranges::stable_sort(order, {}, [&](std::size_t position) { return drawn[position]; });
  return order;
}

}  // namespace game
