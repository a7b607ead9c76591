// What a request says. It is read here alone: a number is finite, an id is written in one way, and no text is longer
// than any screen would send. Whatever is missing, of another kind or beyond that refuses the request. Its JSON is
// never handed out, so nothing of it can be kept as it came.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "game/services/server/api_status.h"
#include "standin/names.h"

namespace standin {

class Request {
 public:
  explicit Request(JsonNode data) : data_(std::move(data)) {}

  bool Has(std::string_view key) const { return data_.Has(key); }

  // With `otherwise`, the key may be missing.
  std::string Text(std::string_view key) const;
  std::string Text(std::string_view key, std::string_view otherwise) const;
  // What somebody has typed into a field for so many letters, if anything: one line, or it is refused in this way.
  std::string Typed(std::string_view key, std::size_t letters, APIStatus ifNot) const;
  int Int(std::string_view key) const;
  int Int(std::string_view key, int otherwise) const;
  std::int64_t Id(std::string_view key) const;  // a player's
  double Real(std::string_view key) const;
  double Real(std::string_view key, double otherwise) const;
  bool Flag(std::string_view key) const;
  bool Flag(std::string_view key, bool otherwise) const;

  std::vector<std::string> Texts(std::string_view key) const;  // a free place is empty
  std::vector<std::int64_t> Ids(std::string_view key) const;
  // The objects of a list, without its free places; none when it is missing.
  std::vector<Request> Parts(std::string_view key) const;

 private:
  static std::string Scalar(std::string_view key, const JsonNode& node);

  JsonNode data_;
};

}  // namespace standin
