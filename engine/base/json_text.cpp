#include "engine/base/json_text.h"

#include <bit>
#include <cstring>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr std::uint32_t NO_PARENT = std::numeric_limits<std::uint32_t>::max();

bool IsBlankByte(char c) {
  return c == ' ' || c == '\n' || c == '\r' || c == '\t';
}
bool IsJsonDigit(char c) {
  return c >= '0' && c <= '9';
}

int HexDigit(char c) {
  if (IsJsonDigit(c)) return c - '0';
  c |= 0x20;
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

// The first byte that ends a run of plain characters: '"', '\\' or a control character.
const char* EndOfPlain(const char* at, const char* end) {
  static_assert(std::endian::native == std::endian::little);
  constexpr std::uint64_t kOnes = 0x0101010101010101, kHighs = 0x8080808080808080;
  for (; end - at >= 8; at += 8) {
    std::uint64_t bytes;
    std::memcpy(&bytes, at, 8);
    std::uint64_t quotes = bytes ^ (kOnes * '"'), slashes = bytes ^ (kOnes * '\\');
    std::uint64_t found =
        (((bytes - kOnes * 0x20) & ~bytes) | ((quotes - kOnes) & ~quotes) | ((slashes - kOnes) & ~slashes));
    found &= kHighs;  // the lowest bit is right, those above it may be echoes
    if (found) return at + std::countr_zero(found) / 8;
  }
  while (at != end && *at != '"' && *at != '\\' && static_cast<unsigned char>(*at) >= 0x20) ++at;
  return at;
}

class JsonScanner {
 public:
  JsonScanner(std::string_view text, std::size_t maximumDepth)
      : begin_(text.data()), at_(begin_), end_(begin_ + text.size()), maximumDepth_(maximumDepth) {}

  std::vector<JsonToken> Scan() {
    if (static_cast<std::size_t>(end_ - begin_) >= NO_PARENT) Fail("the text is too long");
    tokens_.reserve((end_ - begin_) / 6 + 8);
    do {
      ScanValue();
    } while (FollowValue());
    if (Peek() != 0 || at_ != end_) Fail("nothing may follow the value");
    return std::move(tokens_);
  }

 private:
  [[noreturn]] void Fail(const char* reason) const {
    throw JsonError(std::string("This is no JSON, ") + reason + ".", at_ - begin_);
  }

  // The next character that is no blank; 0 at the end.
  char Peek() {
    while (at_ != end_ && IsBlankByte(*at_)) ++at_;
    return at_ != end_ ? *at_ : '\0';
  }

  // A scalar, an empty container, or the openings down to the first scalar.
  void ScanValue() {
    for (;;) {
      char c = Peek();
      if (c == '"') return ScanString();
      if (c == '-' || IsJsonDigit(c)) return ScanNumber();
      if (c != '{' && c != '[') return ScanWord();
      if (++depth_ > maximumDepth_) Fail("it is nested too deeply");
      tokens_.push_back({c == '{' ? JsonKind::Object : JsonKind::Array, false, 0, parent_});
      parent_ = static_cast<std::uint32_t>(tokens_.size() - 1);
      ++at_;
      if (Peek() == (c == '{' ? '}' : ']')) return Close();
      if (c == '{') ScanName();
    }
  }

  // Closes what ends behind a value and goes on to the next one; false behind the last.
  bool FollowValue() {
    while (parent_ != NO_PARENT) {
      JsonToken& parent = tokens_[parent_];
      ++parent.begin;
      char c = Peek();
      bool isObject = parent.kind == JsonKind::Object;
      if (c == ',') {
        ++at_;
        if (isObject) ScanName();
        return true;
      }
      if (c != (isObject ? '}' : ']')) Fail(isObject ? "',' or '}' is missing" : "',' or ']' is missing");
      Close();
    }
    return false;
  }

  void Close() {
    JsonToken& closed = tokens_[parent_];
    parent_ = closed.length;
    closed.length = static_cast<std::uint32_t>(tokens_.size());
    --depth_;
    ++at_;
  }

  void ScanName() {
    if (Peek() != '"') Fail("the name of a member is missing");
    ScanString();
    if (Peek() != ':') Fail("':' is missing");
    ++at_;
  }

  void ScanString() {
    const char* begin = ++at_;
    bool isEscaped = false;
    for (;;) {
      at_ = EndOfPlain(at_, end_);
      if (at_ == end_) Fail("a text does not end");
      if (*at_ == '"') break;
      if (*at_ != '\\') Fail("a text holds a control character");
      isEscaped = true;
      SkipEscape();
    }
    Add(JsonKind::String, begin, isEscaped);
    ++at_;
  }

  void SkipEscape() {
    if (end_ - at_ < 2) Fail("a text does not end");
    char c = at_[1];
    if (c == 'u') {
      if (end_ - at_ < 6) Fail("a text does not end");
      for (int i = 2; i < 6; ++i) {
        if (HexDigit(at_[i]) < 0) Fail("'\\u' needs four hexadecimal digits");
      }
      at_ += 6;
    } else if (c != '\0' && std::strchr("\"\\/bfnrt", c)) {
      at_ += 2;
    } else {
      Fail("'\\' stands before a character that needs none");
    }
  }

  void ScanNumber() {
    const char* begin = at_;
    if (*at_ == '-') ++at_;
    if (at_ != end_ && *at_ == '0')
      ++at_;
    else
      SkipDigits();
    if (at_ != end_ && *at_ == '.') {
      ++at_;
      SkipDigits();
    }
    if (at_ != end_ && (*at_ == 'e' || *at_ == 'E')) {
      ++at_;
      if (at_ != end_ && (*at_ == '+' || *at_ == '-')) ++at_;
      SkipDigits();
    }
    Add(JsonKind::Number, begin, false);
  }

  void SkipDigits() {
    if (at_ == end_ || !IsJsonDigit(*at_)) Fail("a number lacks digits");
    while (at_ != end_ && IsJsonDigit(*at_)) ++at_;
  }

  void ScanWord() {
    std::string_view rest(at_, end_ - at_);
    for (std::string_view word : {"true", "false", "null"}) {
      if (!rest.starts_with(word)) continue;
      const char* begin = at_;
      at_ += word.size();
      return Add(word == "null" ? JsonKind::Null : JsonKind::Boolean, begin, false);
    }
    Fail(rest.empty() ? "it ends too early" : "a value is missing");
  }

  void Add(JsonKind kind, const char* begin, bool isEscaped) {
    auto offset = static_cast<std::uint32_t>(begin - begin_);
    tokens_.push_back({kind, isEscaped, offset, Offset() - offset});
  }

  std::uint32_t Offset() const { return static_cast<std::uint32_t>(at_ - begin_); }

  const char* begin_;
  const char* at_;
  const char* end_;
  std::size_t maximumDepth_;
  std::size_t depth_ = 0;
  std::uint32_t parent_ = NO_PARENT;  // the innermost open container; an open one keeps its own parent in `length`
  std::vector<JsonToken> tokens_;
};

char32_t HexUnit(const char* at) {
  char32_t unit = 0;
  for (int i = 0; i < 4; ++i) unit = unit * 16 + static_cast<char32_t>(HexDigit(at[i]));
  return unit;
}

// The character of "\uXXXX", or of two of them that make a pair; moves behind it.
char32_t EscapedCharacter(std::string_view raw, std::size_t& at) {
  char32_t unit = HexUnit(raw.data() + at + 2);
  at += 6;
  if (unit < 0xD800 || unit > 0xDFFF) return unit;
  if (unit < 0xDC00 && raw.substr(at).starts_with("\\u")) {
    char32_t low = HexUnit(raw.data() + at + 2);
    if (low >= 0xDC00 && low <= 0xDFFF) {
      at += 6;
      return 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00);
    }
  }
  return 0xFFFD;
}

}  // namespace

std::vector<JsonToken> ScanJson(std::string_view text, std::size_t maximumDepth) {
  return JsonScanner(text, maximumDepth).Scan();
}

std::string_view TokenText(std::string_view text, const JsonToken& token, std::string& buffer) {
  std::string_view raw = text.substr(token.begin, token.length);
  if (!token.isEscaped) return raw;
  buffer.clear();
  for (std::size_t at = 0; at < raw.size();) {
    std::size_t slash = std::min(raw.find('\\', at), raw.size());
    buffer.append(raw, at, slash - at);
    at = slash;
    if (at == raw.size()) break;
    char c = raw[at + 1];
    if (c == 'u') {
      AppendUtf8(buffer, EscapedCharacter(raw, at));
      continue;
    }
    buffer += c == 'b' ? '\b' : c == 'f' ? '\f' : c == 'n' ? '\n' : c == 'r' ? '\r' : c == 't' ? '\t' : c;
    at += 2;
  }
  return buffer;
}

void AppendJsonString(std::string& out, std::string_view text) {
  out += '"';
  const char* at = text.data();
  const char* end = at + text.size();
  while (at != end) {
    const char* plain = at;
    at = EndOfPlain(at, end);
    out.append(plain, at);
    if (at == end) break;
    char c = *at++;
    out += '\\';
    switch (c) {
      case '"':
      case '\\':
        out += c;
        break;
      case '\b':
        out += 'b';
        break;
      case '\f':
        out += 'f';
        break;
      case '\n':
        out += 'n';
        break;
      case '\r':
        out += 'r';
        break;
      case '\t':
        out += 't';
        break;
      default:
        out += "u" + HexText(static_cast<unsigned char>(c), 4);
    }
  }
  out += '"';
}

}  // namespace engine
