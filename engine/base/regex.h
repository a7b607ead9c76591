// Regular expressions over UTF-8 text: named and repeated groups, back references, lazy repeats; \s, \w and \d know
// every script.
//
//   static const Regex cup(R"(cup(?<year>\d{4})(?<month>\d{2}))");
//   if (RegexMatch match = cup.Match(id)) Show(match["year"]);
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A pattern that does not compile, or a text on which it takes unreasonably long.
class RegexError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

enum class RegexFlags : unsigned {
  None = 0,
  IgnoreCase = 1,
  Multiline = 2,   // ^ and $ also at line ends
  Singleline = 4,  // . also matches a line feed
};
constexpr RegexFlags operator|(RegexFlags a, RegexFlags b) {
  return static_cast<RegexFlags>(static_cast<unsigned>(a) | static_cast<unsigned>(b));
}

struct RegexCode;

// Looks into the text that was searched: use it while that text lives.
class RegexMatch {
 public:
  explicit operator bool() const { return !groups_.empty(); }

  std::string_view Text() const { return (*this)[0]; }
  std::string_view operator[](std::size_t group) const;      // "" when the group took no part
  std::string_view operator[](std::string_view name) const;  // of groups with the same name, the one that took part
  bool Has(std::size_t group) const;
  bool Has(std::string_view name) const;

  // Where the match or a group begins, in bytes.
  std::size_t Position(std::size_t group = 0) const;
  std::size_t GroupOf(std::string_view name) const;  // its number; that of the one which took part

 private:
  friend class Regex;
  std::shared_ptr<const RegexCode> code_;
  std::string_view subject_;
  std::vector<std::pair<std::size_t, std::size_t>> groups_;  // begin and end in bytes
};

// Safe to use from several threads. Compile once: keep a `static const` one where the pattern is fixed.
class Regex {
 public:
  explicit Regex(std::string_view pattern, RegexFlags flags = RegexFlags::None);

  bool IsMatch(std::string_view text) const;
  RegexMatch Match(std::string_view text, std::size_t from = 0) const;  // the first, from a byte on; false when none
  RegexMatch Match(std::string&& text, std::size_t from = 0) const = delete;
  std::vector<RegexMatch> Matches(std::string_view text) const;
  std::vector<RegexMatch> Matches(std::string&& text) const = delete;

  // In `replacement`, "$1" and "${name}" stand for groups, "$&" for the match and "$$" for "$".
  std::string Replace(std::string_view text, std::string_view replacement) const;
  std::string Replace(std::string_view text, const std::function<std::string(const RegexMatch&)>& replacement) const;

 private:
  std::shared_ptr<const RegexCode> code_;
};

}  // namespace engine
