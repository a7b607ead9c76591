// The titles that a player has chosen to show beside the name.
#pragma once

#include <stdexcept>
#include <vector>

#include "engine/base/json.h"
#include "game/definitions/battles/match_results.h"

namespace game {

struct DisplayTitleCountException : std::runtime_error {
  DisplayTitleCountException() : std::runtime_error("titles") {}
};
struct DisplayTitleLenghException : std::runtime_error {
  DisplayTitleLenghException() : std::runtime_error("titles") {}
};

// In the order chosen. Whatever would make too many or too long a row raises one of the exceptions above.
class ImmutableDisplayTitles {
 public:
  static constexpr int MAX_TITLE_COUNT = 3, MAX_TITLE_LENGTH = 4;

  ImmutableDisplayTitles() = default;
  explicit ImmutableDisplayTitles(std::vector<DisplayTitle> titles);
  static ImmutableDisplayTitles FromJSON(const JsonNode& array);  // without those it does not know or has no room for

  const std::vector<DisplayTitle>& Titles() const { return titles_; }
  bool Contains(DisplayTitle title) const;
  ImmutableDisplayTitles Add(DisplayTitle title) const;
  ImmutableDisplayTitles Remove(DisplayTitle title) const;
  JsonNode ToJSON() const;

  bool operator==(const ImmutableDisplayTitles&) const = default;

 private:
  std::vector<DisplayTitle> titles_;
};

}  // namespace game
