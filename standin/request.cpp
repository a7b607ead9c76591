/*
 * Reads typed values out of a request's JSON and throws a Refusal when one has the wrong kind,
 * form or size. Single values pass through Scalar, which takes JSON strings only, so numbers, ids
 * and flags are parsed from text as well. The overloads with a default use it only when the key is
 * absent; a value that is present but malformed is still refused.
 */
#include "standin/request.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/refusal.h"

namespace standin {
namespace {

// The first is compared with a size in bytes, the second with a number of items.
constexpr std::size_t LONGEST_TEXT = 4000, LONGEST_LIST = 10'000;
constexpr double LARGEST = 1e14;  // milliseconds until the year 5138

// "01" and "+1" would be read as 1, and be another key than "1".
bool HasOneForm(std::string_view text) {
  // Text that is no integer passes, as "abc" does; "007" reads as 7, is written back as "7" and so
  // fails.
  const auto number = TryReadNumber<std::int64_t>(text);
  return !number || NumberText(*number) == text;
}

void Require(bool isSound) {
  if (!isSound) throw Refusal{APIStatus::PARAMETER_INVALID};
}

template <class T>
T NumberIn(const std::string& text) {
  const std::optional<T> number = TryReadNumber<T>(text);
  Require(number.has_value());
  return *number;
}

std::int64_t IdIn(const std::string& text) {
  const auto id = NumberIn<std::int64_t>(text);
  // Zero is allowed and the upper bound is not: 99999999999999 passes, 100000000000000 is refused.
  Require(id >= 0 && id < LARGEST);
  return id;
}

}  // namespace

std::string Request::Scalar(std::string_view key, const JsonNode& node) {
  // The kind is checked first, so that a number, null or object is refused rather than read as
  // text.
  Require(node.Kind() == JsonKind::String && node.Value().size() <= LONGEST_TEXT);
  const bool isId = key.ends_with("_id") || key.ends_with("_no");
  Require(!isId || HasOneForm(node.Value()));
  return std::string(node.Value());
}

std::string Request::Text(std::string_view key) const {
  return Scalar(key, data_[key]);
}
std::string Request::Text(std::string_view key, std::string_view otherwise) const {
  return Has(key) ? Text(key) : std::string(otherwise);
}

std::string Request::Typed(std::string_view key, std::size_t letters, APIStatus ifNot) const {
  // An absent key gives an empty text, which passes. A value of the wrong kind or too long for
  // Scalar is refused with its status, not with `ifNot`.
  const std::string text = Has(key) ? Scalar("", data_[key]) : "";  // he may begin an id with zeros
  // Length counts in UTF-16 units, so a character outside the basic plane takes two. The bytes are
  // compared unsigned, since as signed ones those of multi-byte characters would be negative and
  // look like control characters.
  if (Utf16Length(text) > letters || std::ranges::any_of(text, [](unsigned char byte) { return byte < ' '; }))
    throw Refusal{ifNot};
  return text;
}

int Request::Int(std::string_view key) const {
  return NumberIn<int>(Text(key));
}
int Request::Int(std::string_view key, int otherwise) const {
  return Has(key) ? Int(key) : otherwise;
}

std::int64_t Request::Id(std::string_view key) const {
  return IdIn(Text(key));
}

double Request::Real(std::string_view key) const {
  const auto number = NumberIn<double>(Text(key));
  Require(std::abs(number) <= LARGEST);  // which no NaN is
  return number;
}
double Request::Real(std::string_view key, double otherwise) const {
  return Has(key) ? Real(key) : otherwise;
}

bool Request::Flag(std::string_view key) const {
  return NumberIn<bool>(Text(key));
}
bool Request::Flag(std::string_view key, bool otherwise) const {
  return Has(key) ? Flag(key) : otherwise;
}

std::vector<std::string> Request::Texts(std::string_view key) const {
  const JsonNode& list = data_[key];
  Require(list.Kind() == JsonKind::Array && list.Count() <= LONGEST_LIST);
  std::vector<std::string> texts;
  // A null item becomes an empty text, so the later items keep their positions.
  for (const JsonNode& item : list.Items()) texts.push_back(item.Kind() == JsonKind::Null ? "" : Scalar(key, item));
  return texts;
}

std::vector<std::int64_t> Request::Ids(std::string_view key) const {
  const JsonNode& list = data_[key];
  Require(list.Kind() == JsonKind::Array && list.Count() <= LONGEST_LIST);
  std::vector<std::int64_t> ids;
  // Unlike in Texts, a null item is refused here, because Scalar demands a string.
  for (const JsonNode& item : list.Items()) ids.push_back(IdIn(Scalar(key, item)));
  return ids;
}

std::vector<Request> Request::Parts(std::string_view key) const {
  const JsonNode& list = data_[key];
  // A node that tests false is let through, where Texts and Ids insist on an array.
  Require((!list || list.Kind() == JsonKind::Array) && list.Count() <= LONGEST_LIST);
  std::vector<Request> parts;
  for (const JsonNode& item : list.Items()) {
    // Nulls are left out, so a part's index may be lower than its item's: of [null, {}] the object
    // becomes part 0.
    if (item.Kind() == JsonKind::Null) continue;
    Require(item.Kind() == JsonKind::Object);
    parts.emplace_back(item);
  }
  return parts;
}

}  // namespace standin
