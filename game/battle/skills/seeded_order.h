// The random order in which skills choose. Every choice begins with a fresh generator and draws one number for each
// candidate, in their order, however few are wanted: so all players, replays and restored battles choose alike.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "game/base/names.h"

namespace game {

class LegacyRandom;

// The positions of `count` candidates, in drawn order.
std::vector<std::size_t> SeededOrder(std::int32_t seed, std::size_t count);

// The same from a generator that goes on, for several orders of one choice.
std::vector<std::size_t> DrawnOrder(LegacyRandom& random, std::size_t count);

template <class T>
std::vector<T> InDrawnOrder(LegacyRandom& random, const std::vector<T>& items) {
  std::vector<T> result;
  for (std::size_t position : DrawnOrder(random, items.size())) result.push_back(items[position]);
  return result;
}

// Up to `amount` of the candidates, in drawn order.
template <class T>
std::vector<T> ChooseSeeded(std::int32_t seed, const std::vector<T>& candidates, std::size_t amount) {
  std::vector<T> result;
  for (std::size_t position : SeededOrder(seed, candidates.size())) {
    if (result.size() >= amount) break;
    result.push_back(candidates[position]);
  }
  return result;
}

}  // namespace game
