// Reads descriptions of art: lines of words, indented by two spaces for each level. Words that hold blanks stand in
// quotation marks; "#" begins a remark.
#pragma once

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
    std::vector<std::string> words;
    std::vector<bool> isQuoted;
  };

  DescriptionReader(std::string_view source, std::string_view description);

  [[noreturn]] void Fail(const std::string& what) const;

  // --- words of the line at hand. `what` is said when it is missing.
  void Begin(const Line& line) { at_ = &line, word_ = 0; }
  bool HasWord() const { return word_ < at_->words.size(); }
  bool IsQuoted() const { return at_->isQuoted[word_]; }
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
};

}  // namespace engine
