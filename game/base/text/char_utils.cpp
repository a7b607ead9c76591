/*
 * Sorts characters by code point ranges, and builds a rough text width from those tests.
 */
#include "game/base/text/char_utils.h"

#include "engine/base/text.h"
#include "game/base/names.h"

namespace game::CharUtils {
namespace {

bool IsWithin(char32_t character, char32_t first, char32_t last) {
  return first <= character && character <= last;
}

}  // namespace

bool IsAlphabet(char32_t character, bool ignoreZenkaku) {
  return IsWithin(character, U'A', U'Z') || IsWithin(character, U'a', U'z') ||
         (!ignoreZenkaku && (IsWithin(character, U'Ａ', U'Ｚ') || IsWithin(character, U'ａ', U'ｚ')));
}

bool IsNumber(char32_t character, bool ignoreZenkaku) {
  return IsWithin(character, U'0', U'9') || (!ignoreZenkaku && IsWithin(character, U'０', U'９'));
}

float GetTextWidth(std::string_view text, float letter) {
  float width = 0;
  // Counts UTF-16 units, so a character beyond U+FFFF, such as an emoji, adds 4.
  for (char16_t unit : ToUtf16(text)) {
    // With the default letter width, "Aあ!" comes to 1.4 + 2 + 1 = 4.4.
    width += unit > 0xFF ? 2 : IsAlphabet(unit, true) || IsNumber(unit, true) ? letter : 1;
  }
  return width;
}

}  // namespace game::CharUtils
