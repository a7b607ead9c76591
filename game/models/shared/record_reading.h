// Reading a record's members in one statement, each with the default that its declaration gives it:
//
//   ReadFields{node}("point", Point)("rank", Rank)("flag", Flag);
#pragma once

#include <optional>
#include <vector>

#include "game/definitions/app/app_model.h"

namespace game {

// A member that is missing or null keeps its value; one that does not convert raises, as in AppModel.
class ReadFields {
 public:
  explicit ReadFields(const JsonNode& node) : node_(node) {}

  static bool IsSent(const JsonNode& node, std::string_view key) { return node[key].Kind() > JsonKind::Null; }

  template <class T>
  const ReadFields& operator()(std::string_view key, T& member) const {
    if (!IsSent(node_, key)) return *this;
    if constexpr (NamedEnum<T>)
      member = AppModel::ParseEnum(node_, key, member);
    else
      member = AppModel::ParseJSONValue<T>(node_, key, {});
    return *this;
  }
  template <class T>
  const ReadFields& operator()(std::string_view key, std::optional<T>& member) const {
    return IsSent(node_, key) ? (*this)(key, member.emplace()) : *this;
  }
  template <class T>
  const ReadFields& operator()(std::string_view key, ImmutableBeforeAfterModel<T>& member) const {
    const std::string prefix(key);
    return (*this)(prefix + "_before", member.Before)(prefix + "_after", member.After);
  }

 private:
  const JsonNode& node_;
};

// A record for each item of an array, made of the item and `more`.
template <class Record, class... More>
std::vector<Record> ReadRecords(const JsonNode& array, const More&... more) {
  std::vector<Record> records;
  records.reserve(array.Count());
  for (const JsonNode& item : array.Items()) records.emplace_back(item, more...);
  return records;
}

template <class Record, class... More>
std::optional<Record> ReadRecordIfSent(const JsonNode& node, std::string_view key, const More&... more) {
  if (!ReadFields::IsSent(node, key)) return std::nullopt;
  return std::optional<Record>(std::in_place, node[key], more...);
}

template <NamedEnum E>
std::vector<E> ReadEnums(const JsonNode& array, E otherwise) {
  std::vector<E> values;
  for (const JsonNode& name : array.Items()) values.push_back(AppModel::ParseEnum(name.Value(), otherwise));
  return values;
}

}  // namespace game
