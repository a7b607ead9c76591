/*
 * Wraps the PCRE2 library for UTF-8 text. The constructor compiles a pattern into a RegexCode,
 * which the Regex shares with the matches it finds, so that a match can look up group names even
 * after its Regex is gone. Match makes a single search and is the base of the rest: Matches
 * repeats it along the text, and both forms of Replace go through Matches. Positions are bytes
 * throughout, and a match holds offsets into the searched text, not a copy.
 */
#include "engine/base/regex.h"

// Must come before the include, since the header picks its types and functions by it; 8 means that
// offsets count bytes.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <array>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace engine {

// Owns the compiled pattern. It is held by shared pointer and not copied, as two owners would free
// the same code twice. Freeing a null code, as after a failed compilation, does nothing.
struct RegexCode {
  ~RegexCode() { pcre2_code_free(code); }

  pcre2_code* code = nullptr;
  std::vector<std::pair<std::string, std::size_t>> names;  // with their groups, in the order of the groups
};

namespace {

std::string ErrorText(int error) {
  std::array<PCRE2_UCHAR, 200> text{};
  pcre2_get_error_message(error, text.data(), text.size());
  return reinterpret_cast<const char*>(text.data());
}

PCRE2_SPTR Bytes(std::string_view text) {
  // An empty view may hold a null pointer; PCRE2 gets a valid address in any case.
  return reinterpret_cast<PCRE2_SPTR>(text.data() ? text.data() : "");
}

std::vector<std::pair<std::string, std::size_t>> NamesOf(const pcre2_code* code) {
  std::uint32_t count = 0, size = 0;
  PCRE2_SPTR table = nullptr;
  pcre2_pattern_info(code, PCRE2_INFO_NAMECOUNT, &count);
  pcre2_pattern_info(code, PCRE2_INFO_NAMEENTRYSIZE, &size);
  pcre2_pattern_info(code, PCRE2_INFO_NAMETABLE, &table);
  std::vector<std::pair<std::string, std::size_t>> names;
  for (std::uint32_t i = 0; i < count; ++i, table += size) {
    // An entry is the group number in two bytes, the higher first, and then the name with a
    // closing zero: bytes 1 and 4 mean group 260. Entries all have the same size, by which the
    // loop steps on.
    names.emplace_back(reinterpret_cast<const char*>(table + 2), table[0] * 256 + table[1]);
  }
  return names;
}

constexpr std::size_t NO_PART = PCRE2_UNSET;

}  // namespace

std::string_view RegexMatch::operator[](std::size_t group) const {
  return Has(group) ? subject_.substr(groups_[group].first, groups_[group].second - groups_[group].first)
                    : std::string_view();
}

std::string_view RegexMatch::operator[](std::string_view name) const {
  return (*this)[GroupOf(name)];
}
bool RegexMatch::Has(std::size_t group) const {
  return group < groups_.size() && groups_[group].first != NO_PART;
}
bool RegexMatch::Has(std::string_view name) const {
  return Has(GroupOf(name));
}

std::size_t RegexMatch::Position(std::size_t group) const {
  return Has(group) ? groups_[group].first : std::string_view::npos;
}

std::size_t RegexMatch::GroupOf(std::string_view name) const {
  std::size_t found = std::string_view::npos;
  // Without a match there is no pattern to ask: the result is npos, for which Has is false and the
  // text empty.
  if (!code_) return found;
  for (const auto& [own, group] : code_->names) {
    // The first group of that name stands until one that took part replaces it. If groups 1 and 3
    // share the name and only 3 matched, the result is 3; if neither did, it is 1. An unknown name
    // raises an error below.
    if (own == name && (found == std::string_view::npos || Has(group))) found = group;
  }
  if (found == std::string_view::npos) throw std::logic_error("The pattern has no group '" + std::string(name) + "'.");
  return found;
}

Regex::Regex(std::string_view pattern, RegexFlags flags) {
  auto has = [&](RegexFlags flag) { return (static_cast<unsigned>(flags) & static_cast<unsigned>(flag)) != 0; };
  // DUPNAMES lets several groups share a name, which GroupOf relies on. MATCH_INVALID_UTF lets
  // texts with broken UTF-8 be searched instead of failing.
  std::uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_DUPNAMES | PCRE2_MATCH_INVALID_UTF | PCRE2_ALT_BSUX;
  if (has(RegexFlags::IgnoreCase)) options |= PCRE2_CASELESS;
  if (has(RegexFlags::Multiline)) options |= PCRE2_MULTILINE;
  if (has(RegexFlags::Singleline)) options |= PCRE2_DOTALL;

  std::unique_ptr<pcre2_compile_context, decltype(&pcre2_compile_context_free)> context(
      pcre2_compile_context_create(nullptr), pcre2_compile_context_free);
  // Sets the line end regardless of how the library was built: just a line feed counts for ".",
  // "^" and "$", and a carriage return is an ordinary character.
  pcre2_set_newline(context.get(), PCRE2_NEWLINE_LF);
  int error = 0;
  PCRE2_SIZE position = 0;
  auto code = std::make_shared<RegexCode>();
  code->code = pcre2_compile(Bytes(pattern), pattern.size(), options, &error, &position, context.get());
  if (!code->code) {
    throw RegexError("The pattern '" + std::string(pattern) + "' is wrong at byte " + NumberText(position) + ": " +
                     ErrorText(error) + ".");
  }
  code->names = NamesOf(code->code);
  code_ = std::move(code);
}

bool Regex::IsMatch(std::string_view text) const {
  return static_cast<bool>(Match(text));
}

RegexMatch Regex::Match(std::string_view text, std::size_t from) const {
  RegexMatch match;
  // A start equal to the size is allowed, since an empty match can stand at the very end.
  if (from > text.size()) return match;
  // The compiled code is only read during a search, and what a search writes goes into this block,
  // made anew for each call. That is why threads can share a Regex.
  std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data(
      pcre2_match_data_create_from_pattern(code_->code, nullptr), pcre2_match_data_free);
  // The whole text is passed along with the start, so "^" and look-behinds see what stands before
  // it; a shortened text would match differently.
  int outcome = pcre2_match(code_->code, Bytes(text), text.size(), from, 0, data.get(), nullptr);
  if (outcome == PCRE2_ERROR_NOMATCH) return match;
  if (outcome < 0) throw RegexError("A pattern cannot be searched in this text: " + ErrorText(outcome) + ".");

  const PCRE2_SIZE* offsets = pcre2_get_ovector_pointer(data.get());
  match.code_ = code_;
  match.subject_ = text;
  // The block was made from the pattern, so there is a pair for the match and for each group.
  // Groups that took no part have NO_PART as their begin, which Has tests.
  for (std::uint32_t i = 0; i < pcre2_get_ovector_count(data.get()); ++i) {
    match.groups_.emplace_back(offsets[2 * i], offsets[2 * i + 1]);
  }
  return match;
}

std::vector<RegexMatch> Regex::Matches(std::string_view text) const {
  std::vector<RegexMatch> matches;
  for (std::size_t at = 0; at <= text.size();) {
    RegexMatch match = Match(text, at);
    if (!match) break;
    at = match.groups_[0].second;
    // After an empty match the search has to move on by a character, or it would find the same
    // place forever. At the end, ++at passes the size and ends the loop. "a*" in "ba" gives three
    // matches: "" at 0, "a" at 1 and "" at 2.
    if (match.Text().empty()) at < text.size() ? static_cast<void>(NextCharacter(text, at)) : static_cast<void>(++at);
    matches.push_back(std::move(match));
  }
  return matches;
}

std::string Regex::Replace(std::string_view text,
                           const std::function<std::string(const RegexMatch&)>& replacement) const {
  std::string result;
  std::size_t copied = 0;
  for (const RegexMatch& match : Matches(text)) {
    // Copies what lies between the last match and this one. With \d+ replaced by "#", "a1b22"
    // becomes "a#b#", while copied goes from 0 to 2 to 5.
    result.append(text, copied, match.Position() - copied);
    result += replacement(match);
    copied = match.Position() + match.Text().size();
  }
  return result.append(text, copied);
}

namespace {

// Reads one "$..." at `at` and appends what it stands for; a "$" that names no group is kept.
void AppendReference(std::string& out, std::string_view replacement, std::size_t& at, const RegexMatch& match) {
  std::string_view rest = replacement.substr(at + 1);
  if (rest.starts_with('$') || rest.starts_with('&')) {
    at += 2;
    out += rest[0] == '$' ? std::string_view("$") : match.Text();
  } else if (rest.starts_with('{') && rest.find('}') != rest.npos) {
    std::string_view name = rest.substr(1, rest.find('}') - 1);
    // The 3 stands for "$", "{" and "}": "${year}" is 4 + 3 = 7 bytes long.
    at += name.size() + 3;
    std::optional<int> number = TryReadNumber<int>(name);
    // Digits in braces are a group number, and one that does not exist gives "". Anything else is
    // a name, and an unknown one raises an error in GroupOf.
    out += number ? match[static_cast<std::size_t>(*number)] : match[name];
  } else {
    // All digits that follow belong to the number: "$10" is group 10, not group 1 and a "0". To
    // put a digit after group 1, write "${1}0".
    std::size_t digits = std::min(rest.find_first_not_of("0123456789"), rest.size());
    at += 1 + digits;
    if (digits == 0)
      out += '$';
    else
      out += match[ReadNumber<unsigned>(rest.substr(0, digits))];
  }
}

}  // namespace

std::string Regex::Replace(std::string_view text, std::string_view replacement) const {
  return Replace(text, [&](const RegexMatch& match) {
    std::string out;
    // AppendReference moves at forward by at least one byte, so the loop ends. Inserted group
    // texts are not searched for "$" again.
    for (std::size_t at = 0; at < replacement.size();) {
      if (replacement[at] == '$')
        AppendReference(out, replacement, at, match);
      else
        out += replacement[at++];
    }
    return out;
  });
}

}  // namespace engine
