// JSON below the level of trees: the tokens of a text, and the writing of strings. For readers and writers that want no
// tree; everybody else uses json.h.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"

namespace engine {

// A value, or the name of an object's member, which stands before the member's value.
struct JsonToken {
  JsonKind kind;
  bool isEscaped;        // a string that holds backslashes
  std::uint32_t begin;   // where a scalar's text begins, behind the quote; of a container: its items or members
  std::uint32_t length;  // of a scalar's text; of a container: the token behind its last one

  bool IsContainer() const { return kind >= JsonKind::Array; }
  std::uint32_t Count() const { return begin; }
  std::uint32_t End() const { return length; }
};

// The tokens of one JSON value, in the order of the text. Raises a JsonError.
std::vector<JsonToken> ScanJson(std::string_view text, std::size_t maximumDepth);

// The position behind a value.
inline std::uint32_t NextToken(const std::vector<JsonToken>& tokens, std::uint32_t at) {
  return tokens[at].IsContainer() ? tokens[at].End() : at + 1;
}

// A scalar's text, escapes resolved; `buffer` is used where there are any.
std::string_view TokenText(std::string_view text, const JsonToken& token, std::string& buffer);

void AppendJsonString(std::string& out, std::string_view text);  // in quotes

// A tree of the value at `at`, with its empty texts.
JsonNode TreeOfTokens(std::string_view text, const std::vector<JsonToken>& tokens, std::uint32_t at);
void AppendJsonNode(std::string& out, const JsonNode& node, JsonScalars scalars);

}  // namespace engine
