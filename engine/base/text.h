// Text is UTF-8. Lengths, positions and hashes that the game speaks of count UTF-16 units; the helpers here do that.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// --- UTF-16 units. Bytes that are no UTF-8 count as U+FFFD.

std::size_t Utf16Length(std::string_view text);
std::u16string ToUtf16(std::string_view text);

// The byte at which the unit `index` begins, and back. Beyond the end they give the end; an index between the two units
// of one character gives the character's begin.
std::size_t ByteOfUtf16(std::string_view text, std::size_t index);
std::size_t Utf16OfByte(std::string_view text, std::size_t byte);

// `count` units from `start` on. A character of which only half is wanted is left out.
std::string_view Utf16Cut(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);

void AppendUtf8(std::string& text, char32_t character);

// The character that begins at `position`, which moves behind it.
char32_t NextCharacter(std::string_view text, std::size_t& position);

// --- Taking apart and putting together

std::vector<std::string> Split(std::string_view text, std::string_view separator);  // empty pieces included
std::string Join(std::span<const std::string> pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string_view Trim(std::string_view text);  // white space of any script at both ends
std::string RemoveWhiteSpace(std::string_view text);
bool IsWhiteSpace(char32_t character);
bool IsBlank(std::string_view text);  // empty or nothing but white space
bool Contains(std::string_view text, std::string_view part);
std::string DigitsOf(std::string_view text);  // those of any script and width as 0 to 9, and nothing else

// "{0}" and so on become the arguments, "{{" and "}}" single braces. A place without an argument raises a FormatError.
std::string Format(std::string_view pattern, std::initializer_list<std::string_view> arguments);

// --- Letter case, the same in every locale, one character for one

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
std::size_t FindIgnoreCase(std::string_view text, std::string_view part, std::size_t from = 0);  // npos when absent

// --- Order and search

// The order in which people expect names, the same in every locale: "a" before "A" before "b", "_" before letters.
// Negative, 0 or positive. For looking things up use plain ==.
int CompareNames(std::string_view a, std::string_view b);

struct NameOrder {
  bool operator()(std::string_view a, std::string_view b) const { return CompareNames(a, b) < 0; }
};

std::string KatakanaToHiragana(std::string_view text);  // full-width katakana only

// The text with letter case, kana type and character width evened out; voiced marks and symbols stay. Fold the search
// text once and compare it with many folded names.
std::string SearchFold(std::string_view text);
bool SearchContains(std::string_view text, std::string_view part);  // folds both

}  // namespace engine
