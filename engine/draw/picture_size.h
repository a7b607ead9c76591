// How large a picture or film from outside may be. Anything above is damage or an attack.
#pragma once

#include <cstdint>

namespace engine {

inline constexpr int LARGEST_SIDE = 16384, MOST_PIXELS = 1 << 25;

constexpr bool IsBelievableSize(int64_t width, int64_t height) {
  return width > 0 && height > 0 && width <= LARGEST_SIDE && height <= LARGEST_SIDE && width * height <= MOST_PIXELS;
}

}  // namespace engine
