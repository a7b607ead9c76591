// Kinds of characters, for input fields and rough widths.
#pragma once

#include <string_view>

namespace game::CharUtils {

// Full-width letters and digits count too, unless `ignoreZenkaku`.
bool IsAlphabet(char32_t character, bool ignoreZenkaku);
bool IsNumber(char32_t character, bool ignoreZenkaku);

// In half-width units: 2 for each character above U+00FF, `letter` for a letter or digit, 1 for anything else.
float GetTextWidth(std::string_view text, float letter = 1.4f);

}  // namespace game::CharUtils
