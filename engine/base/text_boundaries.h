// Where the letters and words of a text begin and end, as a reader sees them: a kana and the voiced mark that follows
// it are one letter, and Japanese has words, too. Places are bytes of the UTF-8 text.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

namespace engine {

enum class TextUnit : uint8_t { LETTER, WORD };  // blanks and punctuation between words are units as well

// Of the unit that holds this byte. At the text's end both give the end.
std::size_t BeginOfUnit(std::string_view text, std::size_t byte, TextUnit unit);
std::size_t EndOfUnit(std::string_view text, std::size_t byte, TextUnit unit);

// Where a cursor goes from here by one letter, or by one word and the blanks before it.
std::size_t StepBack(std::string_view text, std::size_t from, TextUnit unit);
std::size_t StepOn(std::string_view text, std::size_t from, TextUnit unit);

}  // namespace engine
