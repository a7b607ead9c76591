/*
 * Finds the ends of letters and words with ICU's break iterators, which here count in the bytes of
 * the UTF-8 text, so places need no conversion. BeginOfUnit and EndOfUnit open a UnitFinder for a
 * single question; StepBack and StepOn repeat them until they have passed something that is not
 * blank. A UnitFinder reads the caller's text without copying it and must not outlive it.
 */
#include "engine/base/text_boundaries.h"

#include <unicode/ubrk.h>
#include <unicode/utext.h>

#include <stdexcept>

#include "engine/base/text.h"

namespace engine {
namespace {

class UnitFinder {
 public:
  UnitFinder(std::string_view text, TextUnit unit) {
    UErrorCode error = U_ZERO_ERROR;
    text_ = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &error);
    found_ = ubrk_open(unit == TextUnit::WORD ? UBRK_WORD : UBRK_CHARACTER, "ja", nullptr, 0, &error);
    ubrk_setUText(found_, text_, &error);
    // ICU calls do nothing once error holds a failure, so one check covers all three. Close is
    // called by hand, since a constructor that throws gets no destructor call.
    if (U_FAILURE(error)) {
      Close();
      throw std::runtime_error("The rules for the ends of letters and words cannot be loaded.");
    }
  }
  ~UnitFinder() { Close(); }
  UnitFinder(const UnitFinder&) = delete;
  UnitFinder& operator=(const UnitFinder&) = delete;

  std::size_t After(std::size_t byte) const {
    return static_cast<std::size_t>(ubrk_following(found_, static_cast<int32_t>(byte)));
  }
  std::size_t AtOrBefore(std::size_t byte) const {
    const auto place = static_cast<int32_t>(byte);
    return static_cast<std::size_t>(ubrk_isBoundary(found_, place) ? place : ubrk_preceding(found_, place));
  }

 private:
  void Close() {
    ubrk_close(found_);
    utext_close(text_);
  }
  UText* text_ = nullptr;
  UBreakIterator* found_ = nullptr;
};

// Not within the bytes of one character.
std::size_t BeginOfCharacter(std::string_view text, std::size_t byte) {
  while (byte > 0 && (text[byte] & 0xC0) == 0x80) --byte;
  return byte;
}

}  // namespace

std::size_t BeginOfUnit(std::string_view text, std::size_t byte, TextUnit unit) {
  if (byte >= text.size()) return text.size();
  return UnitFinder(text, unit).AtOrBefore(BeginOfCharacter(text, byte));
}

std::size_t EndOfUnit(std::string_view text, std::size_t byte, TextUnit unit) {
  if (byte >= text.size()) return text.size();
  return UnitFinder(text, unit).After(BeginOfCharacter(text, byte));
}

std::size_t StepBack(std::string_view text, std::size_t from, TextUnit unit) {
  while (from > 0) {
    // from - 1 lies in the unit that ends at `from`. In "foo bar", 4 leads to the blank at 3,
    // which is passed over, and then to "foo" at 0.
    const std::size_t begin = BeginOfUnit(text, from - 1, unit);
    const bool isDone = unit == TextUnit::LETTER || !IsBlank(text.substr(begin, from - begin));
    from = begin;
    if (isDone) break;
  }
  return from;
}

std::size_t StepOn(std::string_view text, std::size_t from, TextUnit unit) {
  while (from < text.size()) {
    const std::size_t end = EndOfUnit(text, from, unit);
    const bool isDone = unit == TextUnit::LETTER || !IsBlank(text.substr(from, end - from));
    from = end;
    if (isDone) break;
  }
  return from;
}

}  // namespace engine
