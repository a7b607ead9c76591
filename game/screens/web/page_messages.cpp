/*
 * Reads the commands that a web page sends and writes the script calls that answer it. Parse
 * splits a message at its separators before it unescapes the pieces, so an escaped "&" or "="
 * stays part of its value. Both call builders pass their arguments through Quoted, which turns
 * them into string literals.
 */
#include "game/screens/web/page_messages.h"

#include <charconv>

#include "engine/base/text.h"
#include "game/base/text/url_utils.h"

namespace game {
namespace {

// A "%" without two hex digits after it stays as it is: "a%20b" becomes "a b", but "5%" and "%4g"
// are unchanged. The three marks are replaced after the decoding.
std::string Unescape(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char* digits = text.data() + i + 1;
    unsigned char code = 0;
    const bool isCode =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
    plain += isCode ? static_cast<char>(code) : text[i];
    if (isCode) i += 2;
  }
  return Replace(Replace(Replace(plain, "____hatena____", "?"), "____andand____", "&"), "_____eq_____", "=");
}

// A line break would end a script literal, so it is written as a backslash and a letter.
std::string Quoted(std::string_view text, char quote) {
  std::string quoted(1, quote);
  for (const char c : text) {
    if (c == quote || c == '\\' || c == '\n' || c == '\r') quoted += '\\';
    quoted += c == '\n' ? 'n' : c == '\r' ? 'r' : c;
  }
  return quoted + quote;
}

}  // namespace

std::optional<PageMessage> PageMessage::Parse(std::string_view text) {
  const std::size_t mark = text.find('?');
  PageMessage message{std::string(text.substr(0, mark))};
  if (mark == text.npos) return message;
  // "X" is a command without parameters, but "X?" is refused.
  if (mark + 1 == text.size()) return std::nullopt;
  for (const std::string& pair : Split(text.substr(mark + 1), "&")) {
    const std::size_t first = pair.find('=');
    if (first == pair.npos) return std::nullopt;
    // For "a=b=c" the value is "b=c"; the part from the second "=" on is added without unescaping.
    const std::size_t second = std::min(pair.find('=', first + 1), pair.size());
    const std::string value = Unescape(pair.substr(first + 1, second - first - 1)) + pair.substr(second);
    // Names are compared after unescaping, so "%61=1&a=2" counts as the same name twice.
    if (!message.parameters.emplace(Unescape(pair.substr(0, first)), value).second) return std::nullopt;
  }
  return message;
}

const std::string* PageMessage::Find(std::string_view name) const {
  const auto found = parameters.find(name);
  return found == parameters.end() ? nullptr : &found->second;
}

std::string EscapeAddress(std::string_view url) {
  // "%" is among the kept characters, so an address that is already escaped is not escaped again.
  constexpr std::string_view RESERVED = ":/?#[]@!$&'()*+,;=%";
  std::string escaped;
  for (const char& c : url)
    escaped += RESERVED.find(c) != RESERVED.npos ? std::string(1, c) : UrlUtils::Escape({&c, 1});
  return escaped;
}

std::string ConvertJSFunc(std::string_view name, const std::vector<std::string>& values, char quote) {
  if (name.empty()) return {};
  std::string arguments;
  for (const std::string& value : values) arguments += (arguments.empty() ? "" : ",") + Quoted(value, quote);
  return std::string(name) + "(" + arguments + ")";
}

std::string ConvertJSFuncByJSON(std::string_view name, JsonNode& context) {
  if (name.empty() || context == nullptr) return ConvertJSFunc(name, {});
  const std::string call =
      std::string(name) + "(" + Quoted(context["key"].Value(), '\'') + ", " + Quoted(context.Write(), '\'') + ")";
  // Removed from the caller's own node, and only after the call was written, so this call's JSON
  // still contains the key.
  if (context.Has("key")) context.Remove("key");
  return call;
}

}  // namespace game
