/*
 * Reads UTF-8 text character by character and builds on that the counting of UTF-16 units,
 * trimming, letter case, the order of names and search. NextCharacter decodes and AppendUtf8
 * encodes. A byte that cannot be decoded counts as U+FFFD and is passed over alone, so a walk over
 * damaged text still ends. Search brings both texts into one folded form and then compares bytes.
 * The collator is the one state that lasts between calls.
 */
#include "engine/base/text.h"

#include <unicode/uchar.h>
#include <unicode/ucol.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/number_text.h"

namespace engine {
namespace {

constexpr char32_t UNREADABLE = 0xFFFD;

std::size_t UnitsOf(char32_t character) {
  return character > 0xFFFF ? 2 : 1;
}

template <class Map>
std::string MapCharacters(std::string_view text, Map map) {
  std::string result;
  result.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) AppendUtf8(result, map(NextCharacter(text, at)));
  return result;
}

char32_t Lower(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 0x20 : c;
  return static_cast<char32_t>(u_tolower(static_cast<UChar32>(c)));
}

char32_t Upper(char32_t c) {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 0x20 : c;
  return static_cast<char32_t>(u_toupper(static_cast<UChar32>(c)));
}

// --- Folding for search

// U+FF61 to U+FF9F, the half-width katakana block, in full width.
constexpr std::u32string_view HALF_WIDTH_KANA =
    U"。「」、・ヲァィゥェォャュョッーアイウエオカキクケコサシスセソタチツテトナニヌネノハヒフヘホマミムメモヤユヨラリ"
    U"ルレロワン゛゜";

// U+FFE0 to U+FFE6, the full-width signs, in half width.
constexpr std::u32string_view FULL_WIDTH_SIGNS = U"\u00A2\u00A3\u00AC\u00AF\u00A6\u00A5\u20A9";

constexpr std::u32string_view VOICEABLE = U"かきくけこさしすせそたちつてとはひふへほ";  // the voiced one comes next
constexpr std::u32string_view HALF_VOICEABLE = U"はひふへほ";                           // the one after that

// Width goes first, since the later steps know full-width kana and half-width letters. ｶ, U+FF76,
// has index 21 in the table and becomes カ, U+30AB, then か, U+304B. Full-width Ａ, U+FF21, becomes
// A, U+0041, and then a.
char32_t FoldCharacter(char32_t c) {
  if (c >= 0xFF01 && c <= 0xFF5E)
    c -= 0xFEE0;
  else if (c >= 0xFF61 && c <= 0xFF9F)
    c = HALF_WIDTH_KANA[c - 0xFF61];
  else if (c >= 0xFFE0 && c <= 0xFFE6)
    c = FULL_WIDTH_SIGNS[c - 0xFFE0];
  else if (c == 0x3000)
    return ' ';
  if ((c >= 0x30A1 && c <= 0x30F6) || c == 0x30FD || c == 0x30FE) return c - 0x60;
  return Lower(c);
}

// The kana with a voiced mark that follows it on its own, as half-width text has them; 0 when the two do not join.
char32_t WithVoicedMark(char32_t kana, char32_t mark) {
  bool isVoiced = mark == U'゛' || mark == 0x3099;
  bool isHalfVoiced = mark == U'゜' || mark == 0x309A;
  // う is missing from VOICEABLE because ゔ, U+3094, does not come right after う, U+3046.
  if (isVoiced && kana == U'う') return U'ゔ';
  if (isVoiced && VOICEABLE.find(kana) != VOICEABLE.npos) return kana + 1;
  if (isHalfVoiced && HALF_VOICEABLE.find(kana) != HALF_VOICEABLE.npos) return kana + 2;
  return 0;
}

// Reading a collator is safe from all threads; it is opened once and never closed.
const UCollator& Collator() {
  // Threads that arrive during the first call wait for it. When opening throws, the variable stays
  // unset and the next call tries again.
  static const UCollator* const collator = [] {
    UErrorCode error = U_ZERO_ERROR;
    UCollator* opened = ucol_open("", &error);
    if (U_FAILURE(error)) throw std::runtime_error("The order of names cannot be loaded.");
    return opened;
  }();
  return *collator;
}

}  // namespace

// The caller must keep position below text.size(); at the end this would give 0 and still move on.
// The first byte sets the length, and the mask keeps its payload: E3 81 82 starts with 3, becomes
// 0xC1 with the second byte and U+3042 with the third.
char32_t NextCharacter(std::string_view text, std::size_t& position) {
  auto byte = [&](std::size_t i) -> unsigned { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
  unsigned first = byte(position);
  if (first < 0x80) return ++position, first;

  std::size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  char32_t character = first & (0xFF >> (length + 1));
  for (std::size_t i = 1; i < length; ++i) {
    // Beyond the end a byte reads as 0, which is no continuation byte, so a sequence cut short
    // lands here too. Moving by one byte only keeps a good character behind it from being
    // swallowed.
    if ((byte(position + i) & 0xC0) != 0x80) return ++position, UNREADABLE;
    character = (character << 6) | (byte(position + i) & 0x3F);
  }
  // Indexed by length. A value below its entry was written with more bytes than it needs, such as
  // C0 80 for 0. Stray continuation bytes got length 2 above and are refused by the test for first
  // < 0xC0.
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
  bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
  if (first < 0xC0 || first > 0xF4 || character < kSmallest[length] || character > 0x10FFFF || isSurrogate) {
    return ++position, UNREADABLE;
  }
  position += length;
  return character;
}

void AppendUtf8(std::string& text, char32_t c) {
  if (c < 0x80) {
    text += static_cast<char>(c);
  } else if (c < 0x800) {
    text += static_cast<char>(0xC0 | (c >> 6));
    text += static_cast<char>(0x80 | (c & 0x3F));
  } else if (c < 0x10000) {
    text += static_cast<char>(0xE0 | (c >> 12));
    text += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
    text += static_cast<char>(0x80 | (c & 0x3F));
  } else {
    text += static_cast<char>(0xF0 | (c >> 18));
    text += static_cast<char>(0x80 | ((c >> 12) & 0x3F));
    text += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
    text += static_cast<char>(0x80 | (c & 0x3F));
  }
}

// --- UTF-16 units

std::size_t Utf16Length(std::string_view text) {
  return Utf16OfByte(text, text.size());
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    char32_t c = NextCharacter(text, at);
    if (c > 0xFFFF) {
      // U+1F600 less 0x10000 is 0xF600, whose upper bits give D83D. The lower ten bits are the
      // same without the subtraction and give DE00.
      units += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
      units += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
    } else {
      units += static_cast<char16_t>(c);
    }
  }
  return units;
}

// In "a", U+1F600, "b" the characters begin at units 0, 1 and 3 and at bytes 0, 1 and 5. Index 2
// falls within the pair and gives byte 1; index 3 gives byte 5.
std::size_t ByteOfUtf16(std::string_view text, std::size_t index) {
  std::size_t at = 0;
  for (std::size_t units = 0; at < text.size();) {
    std::size_t next = at;
    units += UnitsOf(NextCharacter(text, next));
    if (units > index) break;
    at = next;
  }
  return at;
}

// A character counts in full once it begins before `byte`, so a byte inside it gives the unit
// after it, while ByteOfUtf16 rounds down.
std::size_t Utf16OfByte(std::string_view text, std::size_t byte) {
  std::size_t units = 0;
  for (std::size_t at = 0; at < std::min(byte, text.size());) units += UnitsOf(NextCharacter(text, at));
  return units;
}

// For "a", U+1F600, "b" and start 2, begin moves from byte 1 to byte 5 and first is 3. A count of
// 1 ends at unit 3 and gives nothing; a count of 2 gives "b".
std::string_view Utf16Cut(std::string_view text, std::size_t start, std::size_t count) {
  std::size_t begin = ByteOfUtf16(text, start);
  if (begin < text.size() && Utf16OfByte(text, begin) < start) NextCharacter(text, begin);  // only its half is wanted
  std::size_t first = Utf16OfByte(text, begin);
  // Units never outnumber bytes, so such a count reaches the end. This also keeps npos out of the
  // sums below.
  if (count >= text.size()) return text.substr(begin);
  if (start + count <= first) return text.substr(begin, 0);
  return text.substr(begin, ByteOfUtf16(text.substr(begin), start + count - first));
}

// --- Taking apart and putting together

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  // An empty separator would be found at 0 again and again, and the loop would not end.
  if (separator.empty()) return {std::string(text)};
  for (;;) {
    std::size_t end = text.find(separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == text.npos) return pieces;
    text.remove_prefix(end + separator.size());
  }
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
  std::string text;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (i > 0) text += separator;
    text += pieces[i];
  }
  return text;
}

// The search goes on behind the place found in `text`, so what was put in is not replaced again:
// "aaa" with "aa" turned into "a" gives "aa".
std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  if (from.empty()) return std::string(text);
  for (std::size_t at = 0;;) {
    std::size_t found = text.find(from, at);
    result.append(text, at, found - at);
    if (found == text.npos) return result;
    result += to;
    at = found + from.size();
  }
}

bool IsWhiteSpace(char32_t c) {
  return (c >= 0x09 && c <= 0x0D) || c == ' ' || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F || c == 0x3000;
}

// begin keeps the start of the first character that is not white space, end the byte behind the
// last one. An end of 0 means that there was none.
std::string_view Trim(std::string_view text) {
  std::size_t begin = text.size(), end = 0;
  for (std::size_t at = 0; at < text.size();) {
    std::size_t before = at;
    if (IsWhiteSpace(NextCharacter(text, at))) continue;
    begin = std::min(begin, before);
    end = at;
  }
  return end == 0 ? std::string_view() : text.substr(begin, end - begin);
}

std::string RemoveWhiteSpace(std::string_view text) {
  std::string result;
  for (std::size_t at = 0; at < text.size();) {
    std::size_t before = at;
    if (!IsWhiteSpace(NextCharacter(text, at))) result.append(text, before, at - before);
  }
  return result;
}

bool IsBlank(std::string_view text) {
  return Trim(text).empty();
}

bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}

std::string DigitsOf(std::string_view text) {
  std::string digits;
  for (std::size_t at = 0; at < text.size();) {
    const int digit = u_charDigitValue(static_cast<UChar32>(NextCharacter(text, at)));
    if (digit >= 0) digits += static_cast<char>('0' + digit);
  }
  return digits;
}

std::string Format(std::string_view pattern, std::initializer_list<std::string_view> arguments) {
  std::string text;
  for (std::size_t at = 0; at < pattern.size(); ++at) {
    char c = pattern[at];
    if (c != '{' && c != '}') {
      text += c;
    } else if (at + 1 < pattern.size() && pattern[at + 1] == c) {
      text += c;
      ++at;
    } else {
      // A lone "}" comes here as well, gets no place and raises the error. Arguments are put in
      // unread, so braces in them are plain text.
      std::size_t end = pattern.find('}', at);
      std::optional<int> place;
      if (c == '{' && end != pattern.npos) place = TryReadNumber<int>(pattern.substr(at + 1, end - at - 1));
      if (!place || *place < 0 || static_cast<std::size_t>(*place) >= arguments.size()) {
        throw FormatError("'" + std::string(pattern) + "' has a place that no argument fills.");
      }
      text += arguments.begin()[*place];
      at = end;
    }
  }
  return text;
}

// --- Letter case

std::string ToUpper(std::string_view text) {
  return MapCharacters(text, Upper);
}
std::string ToLower(std::string_view text) {
  return MapCharacters(text, Lower);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
  std::size_t i = 0, j = 0;
  while (i < a.size() && j < b.size()) {
    if (Upper(NextCharacter(a, i)) != Upper(NextCharacter(b, j))) return false;
  }
  return i == a.size() && j == b.size();
}

// After a mismatch the search starts again one whole character further on. An empty part gives
// `from` itself, even at the very end; a `from` beyond the end gives npos.
std::size_t FindIgnoreCase(std::string_view text, std::string_view part, std::size_t from) {
  for (std::size_t start = from; start <= text.size();) {
    std::size_t i = start, j = 0;
    while (i < text.size() && j < part.size() && Upper(NextCharacter(text, i)) == Upper(NextCharacter(part, j))) {
      if (j == part.size()) return start;
    }
    if (part.empty()) return start;
    if (start == text.size()) break;
    NextCharacter(text, start);
  }
  return text.npos;
}

// --- Order and search

int CompareNames(std::string_view a, std::string_view b) {
  if (a == b) return 0;
  UErrorCode error = U_ZERO_ERROR;
  return ucol_strcollUTF8(&Collator(), a.data(), static_cast<std::int32_t>(a.size()), b.data(),
                          static_cast<std::int32_t>(b.size()), &error);
}

// ヵ and ヶ, U+30F5 and U+30F6, lie outside this range and stay, whereas FoldCharacter maps them.
std::string KatakanaToHiragana(std::string_view text) {
  return MapCharacters(text, [](char32_t c) { return c >= 0x30A1 && c <= 0x30F4 ? c - 0x60 : c; });
}

std::string SearchFold(std::string_view text) {
  std::u32string folded;
  for (std::size_t at = 0; at < text.size();) {
    char32_t c = FoldCharacter(NextCharacter(text, at));
    // Folding comes before joining, because WithVoicedMark knows kana and marks in folded form: ｶﾞ
    // becomes か and ゛, then が. A mark that does not join stays as a character of its own.
    char32_t joined = folded.empty() ? 0 : WithVoicedMark(folded.back(), c);
    if (joined)
      folded.back() = joined;
    else
      folded += c;
  }
  std::string result;
  for (char32_t c : folded) AppendUtf8(result, c);
  return result;
}

bool SearchContains(std::string_view text, std::string_view part) {
  return Contains(SearchFold(text), SearchFold(part));
}

}  // namespace engine
