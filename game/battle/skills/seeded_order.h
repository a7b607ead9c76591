// The random order in which skills choose. Every choice begins with a fresh generator and draws one number for each
// candidate, in their order, however few are wanted: so all players, replays and restored battles choose alike.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "game/base/names.h"

namespace game {

// The positions of `count` candidates, in drawn order.
std::vector<std::size_t> SeededOrder(std::int32_t seed, std::size_t count);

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
