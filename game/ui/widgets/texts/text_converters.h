// What input fields let through of a new text.
#pragma once

#include <string>
#include <string_view>

namespace game {

using ITextConverter = std::string (*)(std::string_view text);

// Letters, digits and common punctuation: no emoji, no yen signs, and no characters beyond U+FFFF.
std::string StandardInputTextConverter(std::string_view text);
std::string HiraganaTextConverter(std::string_view text);  // nothing but hiragana
std::string SpaceTextConverter(std::string_view text);     // no white space of any kind

}  // namespace game
