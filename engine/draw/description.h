// Reads descriptions of art: lines of words, indented by two spaces for each level. Words that hold blanks stand in
// quotation marks; "#" begins a remark.
//
// Lines that come again with other values are a pattern, which may stand anywhere in the description:
//
//   pattern Badge COLOUR WORDS
//     plate 0 0 80 40 $COLOUR
//     words 0 4 80 30 #ffffff "$WORDS"
//   ...
//     use Badge #e6b720 "NEW"
//
// Words that belong together are a look, which is written with "@":
//
//   look main #d8842c to #8a4c10 edge 3 #f0dc9c
//   ...
//     plate 0 0 500 112 @main round 22
#pragma once

#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/color.h"
#include "engine/draw/text_layout.h"

namespace engine {

// The text names the file and the line.
struct DescriptionError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class DescriptionReader {
 protected:
  struct Line {
    int number = 0, depth = 0;
    std::string file;  // where a description is made of several
    std::vector<std::string> words;
    std::vector<bool> isQuoted;
  };

  DescriptionReader(std::string_view source, std::string_view description);

  [[noreturn]] void Fail(const std::string& what) const;

  // Where lines are used again, a few can stand for billions: whoever makes so many more things says so before.
  void Grow(size_t count);
  static constexpr size_t MOST_THINGS = 1 << 16;
  size_t things_ = 0;

  // --- words of the line at hand. `what` is said when it is missing.
  void Begin(const Line& line) { at_ = &line, word_ = 0; }
  bool HasWord() const { return word_ < at_->words.size(); }
  bool IsQuoted() const { return at_->isQuoted[word_]; }
  bool HasNumber() const { return HasWord() && ToNumber(at_->words[word_]); }
  bool HasColor() const { return HasWord() && !IsQuoted() && at_->words[word_].starts_with('#'); }
  bool Takes(std::string_view word);  // goes on past it if it is the next
  const std::string& Word(const char* what);
  static std::optional<float> ToNumber(std::string_view word);
  float Number(const char* what);
  int Whole(const char* what, int least, int most);
  Color ReadColor();
  TextAlign ReadAlign();
  std::string ReadFont();

  std::string source_;
  std::vector<Line> lines_;
  const Line* at_ = nullptr;
  size_t word_ = 0;

 private:
  using Patterns = std::map<std::string, std::vector<Line>>;  // each with its first line
  void ExpandPatterns();
  void AddExpanded(Line line, const Patterns& patterns, int nesting);
  void ExpandLooks(Line& line);

  std::map<std::string, Line> looks_;
};

}  // namespace engine
