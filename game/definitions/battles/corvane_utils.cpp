/*
 * Helpers that hash a text, compare floats at a fixed number of decimals and tell a tall screen by
 * width over height.
 */
#include "game/definitions/battles/corvane_utils.h"

#include "engine/base/crypt.h"
#include "game/base/numbers/rounding.h"

namespace game::CorvaneUtils {

std::string ToMd5(std::string_view source) {
  return ToHex(Md5(source));
}

bool IsEqualsFloat(float a, float b) {
  // 0.124 and 0.126 become 12 and 13, so near neighbours can still count as different.
  return KWMath::RoundToInt(a * 100) == KWMath::RoundToInt(b * 100);
}
bool IsEqualsFloat2(float a, float b) {
  return KWMath::RoundToInt(a * 1000) == KWMath::RoundToInt(b * 1000);
}

bool IsVerticalLongScreen(int width, int height) {
  return static_cast<float>(width) / static_cast<float>(height) <= 0.5111313f;
}

}  // namespace game::CorvaneUtils
