// Figures from an atlas of 4 by 4 pictures, each on a strip of 1 by 9 quads so that it can be bent along its height.
#pragma once

#include <array>

#include "engine/run/vector.h"
#include "game/base/names.h"

namespace game::CharaMeshUtils {

inline constexpr int TextureMapHorizontalNumber = 4, TextureMapVerticalNumber = 4;
inline constexpr int MeshMapHorizontalNumber = 1, MeshMapVerticalNumber = 9;

using CellUV = std::array<Vector2, (MeshMapHorizontalNumber + 1) * (MeshMapVerticalNumber + 1)>;

// The corners of the strip on the texture, from the lower left one, row by row upwards. Rows of pictures count from the
// top.
constexpr CellUV LoadUV(int column, int row) {
  CellUV uv{};
  constexpr int width = MeshMapHorizontalNumber + 1;
  const float left = static_cast<float>(column) / TextureMapHorizontalNumber;
  const float bottom = 1 - static_cast<float>(row + 1) / TextureMapVerticalNumber;
  for (int i = 0; i < static_cast<int>(uv.size()); ++i) {
    float across = static_cast<float>(i % width) / TextureMapHorizontalNumber / MeshMapHorizontalNumber;
    float up = static_cast<float>(i / width) / TextureMapVerticalNumber / MeshMapVerticalNumber;
    uv[static_cast<std::size_t>(i)] = {left + across, bottom + up};
  }
  return uv;
}

}  // namespace game::CharaMeshUtils
