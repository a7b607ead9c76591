/*
 * Turns indented text into a flat list of lines with their depths and words. The constructor cuts
 * the text up, then ExpandPatterns sets patterns and looks aside and puts their contents in where
 * they are used. Afterwards a line is read from left to right: Begin puts at_ on it and word_ on
 * its first word, and the methods that take a word move word_ on. Fail reports the place at_
 * points to, so at_ must be null or point to a line that still exists.
 */
#include "engine/draw/description.h"

#include <algorithm>
#include <charconv>

#include "engine/base/text.h"

namespace engine {

constexpr int DEEPEST = 100;  // whoever reads what is inside of something calls itself

DescriptionReader::DescriptionReader(std::string_view source, std::string_view description) : source_(source) {
  constexpr std::string_view NEXT_FILE = "#file ";
  int number = 0;
  std::string file;
  // At the last line, end is the size of the text and start becomes one more, which ends the loop.
  // An empty text still passes through once.
  for (size_t start = 0; start <= description.size();) {
    const size_t end = std::min(description.find('\n', start), description.size());
    std::string_view text = description.substr(start, end - start);
    ++number;
    start = end + 1;
    // Counting starts again, so the line after this one is number 1 of the new file. This line
    // itself is then skipped as a remark.
    if (text.starts_with(NEXT_FILE)) file = text.substr(NEXT_FILE.size()), number = 0;
    Line line;
    line.file = file;
    line.number = number;
    size_t i = text.find_first_not_of(' ');
    // Only a "#" in front of everything else makes a remark; further on it begins a word, such as
    // a colour.
    if (i == std::string_view::npos || text[i] == '#' || text[i] == '\r') continue;
    at_ = &line;
    if (i % 2 != 0) Fail("Lines are indented by two spaces for each level");
    line.depth = static_cast<int>(i / 2);
    // A line may be one level deeper than the last kept one: after depth 1, depth 2 will do and 3
    // fails. The first line must have depth 0.
    if (line.depth > (lines_.empty() ? 0 : lines_.back().depth + 1)) Fail("This line is indented too far");
    while (i < text.size()) {
      if (text[i] == ' ' || text[i] == '\r' || text[i] == '\t') {
        ++i;
      } else if (text[i] == '"') {
        size_t end = text.find('"', i + 1);
        if (end == std::string_view::npos) Fail("A quotation mark is missing");
        // A backslash followed by n becomes a line break, since a word cannot reach past the end
        // of its line.
        line.words.push_back(Replace(text.substr(i + 1, end - i - 1), "\\n", "\n"));
        line.isQuoted.push_back(true);
        i = end + 1;
      } else {
        size_t end = std::min(text.find_first_of(" \r\t", i), text.size());
        line.words.emplace_back(text.substr(i, end - i));
        line.isQuoted.push_back(false);
        i = end;
      }
    }
    if (!line.words.empty()) lines_.push_back(std::move(line));
    // The line lives only for this turn of the loop, so at_ must not keep pointing to it.
    at_ = nullptr;
  }
  ExpandPatterns();
}

// Sorts all lines before any is expanded, so a look or pattern may stand below the place that uses
// it. A line of depth 0 decides where the deeper ones after it go: into its pattern or among the
// others.
void DescriptionReader::ExpandPatterns() {
  Patterns patterns;
  std::vector<Line> others;
  std::vector<Line>* into = &others;
  for (Line& line : std::exchange(lines_, {})) {
    Begin(line);
    if (line.depth == 0 && Takes("look")) {
      const std::string& name = Word("the look's name");
      if (!looks_.emplace(name, line).second) Fail("There is a look of this name already");
      continue;
    }
    if (line.depth == 0) {
      into = Takes("pattern") ? &patterns[Word("the pattern's name")] : &others;
      if (into != &others && !into->empty()) Fail("There is a pattern of this name already");
    }
    into->push_back(std::move(line));
  }
  for (Line& line : others) AddExpanded(std::move(line), patterns, 0);
  at_ = nullptr;
}

// Appends the line to lines_, or in place of a "use" line the body of its pattern, whose lines
// come back here because they may use patterns too. Grow, the depth and the nesting are checked on
// the way, so a pattern that uses itself ends in an error.
void DescriptionReader::AddExpanded(Line line, const Patterns& patterns, int nesting) {
  Begin(line);
  Grow(1);
  if (line.depth > DEEPEST) Fail("This line is indented too far");
  if (!Takes("use")) {
    ExpandLooks(line);
    return lines_.push_back(std::move(line));
  }
  const auto pattern = patterns.find(Word("the pattern's name"));
  if (pattern == patterns.end()) Fail("There is no pattern " + line.words[1]);
  if (nesting > 16) Fail("This pattern uses itself");
  // The head reads "pattern", name, value names, and the line at hand "use", name, values. Equal
  // positions therefore belong together, and both must have the same length.
  const std::vector<std::string>& head = pattern->second.front().words;
  if (head.size() != line.words.size()) Fail("The pattern wants " + std::to_string(head.size() - 2) + " values");
  std::vector<size_t> places;  // of the values, the longest names first: one may begin like another
  for (size_t i = 2; i < head.size(); ++i) places.push_back(i);
  // With the names A and AB, replacing $A first would turn $AB into A's value followed by B.
  std::ranges::stable_sort(places, std::greater(), [&](size_t i) { return head[i].size(); });
  for (size_t i = 1; i < pattern->second.size(); ++i) {
    Line copy = pattern->second[i];
    // The body stands at depth 1 under its head, so its outermost lines take the depth of the
    // "use" line: used at depth 2, depths 1 and 2 become 2 and 3.
    copy.depth += line.depth - 1;
    for (std::string& word : copy.words)
      for (size_t place : places)
        if (word.find('$') != std::string::npos) word = Replace(word, "$" + head[place], line.words[place]);
    AddExpanded(std::move(copy), patterns, nesting + 1);
  }
}

void DescriptionReader::ExpandLooks(Line& line) {
  for (size_t i = 0; i < line.words.size(); ++i) {
    if (line.isQuoted[i] || !line.words[i].starts_with('@')) continue;
    const auto look = looks_.find(line.words[i].substr(1));
    if (look == looks_.end()) Fail("There is no look " + line.words[i]);
    // Counted before the words are put in, which also stops a look that keeps bringing itself in
    // again.
    Grow(look->second.words.size());
    constexpr int HEAD = 2;
    // Leaves out "look" and the name, the first two words of the stored line. Words and quotation
    // flags get the same change, as they are matched by position.
    const auto replace = [i](auto& words, const auto& by) {
      words.erase(words.begin() + i);
      words.insert(words.begin() + i, by.begin() + HEAD, by.end());
    };
    replace(line.words, look->second.words);
    replace(line.isQuoted, look->second.isQuoted);
  }
}

// A quoted word never matches, so text that happens to read like a keyword stays text.
bool DescriptionReader::Takes(std::string_view word) {
  if (!HasWord() || IsQuoted() || at_->words[word_] != word) return false;
  ++word_;
  return true;
}

void DescriptionReader::Grow(size_t count) {
  things_ += count;
  if (things_ > MOST_THINGS) Fail("This makes more of a few lines than anybody can use");
}

void DescriptionReader::Fail(const std::string& what) const {
  const std::string file = at_ && !at_->file.empty() ? "/" + at_->file : "";
  throw DescriptionError(source_ + file + ", line " + std::to_string(at_ ? at_->number : 1) + ": " + what + ".");
}

// The reference points into the line at hand and is good only as long as that line keeps its
// words.
const std::string& DescriptionReader::Word(const char* what) {
  if (!HasWord()) Fail(Format("Here {0} is missing", {what}));
  return at_->words[word_++];
}

// The whole word has to be a finite number: "12px" leaves a rest and "inf" is not finite, so both
// give nothing.
std::optional<float> DescriptionReader::ToNumber(std::string_view word) {
  float value = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  return error == std::errc() && end == word.data() + word.size() && std::isfinite(value) ? std::optional(value)
                                                                                          : std::nullopt;
}

float DescriptionReader::Number(const char* what) {
  const std::string& word = Word(what);
  auto value = ToNumber(word);
  if (!value) Fail(Format("\"{0}\" is no number for {1}", {word, what}));
  return *value;
}

int DescriptionReader::Whole(const char* what, int least, int most) {
  float value = Number(what);
  // A fraction does not survive the way to int and back: 2.5 becomes 2 and is refused, while "1e2"
  // passes as 100.
  if (value != static_cast<float>(static_cast<int>(value)) || value < static_cast<float>(least) ||
      value > static_cast<float>(most))
    Fail(std::string("For ") + what + " only whole numbers from " + std::to_string(least) + " to " +
         std::to_string(most) + " will do");
  return static_cast<int>(value);
}

Color DescriptionReader::ReadColor() {
  const std::string& word = Word("a colour");
  uint32_t value = 0;
  const char* end = word.data() + word.size();
  // The length tells whether alpha is given, and the parser must reach the end of the word, so a
  // letter beyond f fails.
  if ((word.size() != 7 && word.size() != 9) || word[0] != '#' ||
      std::from_chars(word.data() + 1, end, value, 16).ptr != end)
    Fail("\"" + word + "\" is no colour such as #e6deca or #e6deca80");
  // Alpha sits in the lowest byte: #e6deca80 gives the colour e6deca and an alpha of 128 / 255,
  // about 0.5.
  return word.size() == 7 ? Color::FromHex(value)
                          : Color::FromHex(value >> 8, static_cast<float>(value & 255) / 255.0f);
}

TextAlign DescriptionReader::ReadAlign() {
  const std::string& word = Word("left, center or right");
  if (word == "left") return TextAlign::LEFT;
  if (word == "center") return TextAlign::CENTER;
  if (word == "right") return TextAlign::RIGHT;
  Fail("\"" + word + "\" is neither left, center nor right");
}

std::string DescriptionReader::ReadFont() {
  const std::string& word = Word("gothic, mincho or numbers");
  if (word == "gothic") return "Rodin";
  if (word == "mincho") return "ModeMin";
  if (word == "numbers") return "Maverick";
  Fail("\"" + word + "\" is neither gothic, mincho nor numbers");
}

}  // namespace engine
