/*
 * Holds a row of titles that stays within a limit on count and on total length. The constructor
 * enforces both, and Add goes through it; FromJSON instead leaves out what does not fit before it
 * gets there. Changes return a new object and leave the old one untouched.
 */
#include "game/models/profile/display_titles.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/app_model.h"

namespace game {
namespace {

int LengthOf(const std::vector<DisplayTitle>& titles) {
  int length = 0;
  for (const DisplayTitle title : titles) length += DisplayTitleDefinition::Length(title);
  return length;
}

}  // namespace

// Reaching a limit is allowed, exceeding it is not. The count is checked first, so a row that
// breaks both limits raises the count exception.
ImmutableDisplayTitles::ImmutableDisplayTitles(std::vector<DisplayTitle> titles) : titles_(std::move(titles)) {
  if (std::ssize(titles_) > MAX_TITLE_COUNT) throw DisplayTitleCountException();
  if (LengthOf(titles_) > MAX_TITLE_LENGTH) throw DisplayTitleLenghException();
}

// One player with too many must not spoil the list in which he stands.
ImmutableDisplayTitles ImmutableDisplayTitles::FromJSON(const JsonNode& array) {
  std::vector<DisplayTitle> titles;
  for (const JsonNode& name : array.Items()) {
    const DisplayTitle title = AppModel::ParseEnum(name.Value(), DisplayTitle::UNKNOWN);
    if (title == DisplayTitle::UNKNOWN || EnumName(title).empty()) continue;
    // A title that does not fit is skipped, but the reading goes on: lengths 2, 3, 1 keep the
    // first and the third, for a total of 3.
    const bool fits = std::ssize(titles) < MAX_TITLE_COUNT &&
                      LengthOf(titles) + DisplayTitleDefinition::Length(title) <= MAX_TITLE_LENGTH;
    if (fits) titles.push_back(title);
  }
  return ImmutableDisplayTitles(std::move(titles));
}

bool ImmutableDisplayTitles::Contains(DisplayTitle title) const {
  return std::ranges::count(titles_, title) > 0;
}

// Throws when the title does not fit. A title already in the row is not refused here; callers can
// ask Contains.
ImmutableDisplayTitles ImmutableDisplayTitles::Add(DisplayTitle title) const {
  std::vector<DisplayTitle> titles = titles_;
  titles.push_back(title);
  return ImmutableDisplayTitles(std::move(titles));
}

ImmutableDisplayTitles ImmutableDisplayTitles::Remove(DisplayTitle title) const {
  ImmutableDisplayTitles rest = *this;
  // Takes out the first match only; without one the result equals this row. No check is needed, as
  // a shorter row cannot break a limit.
  const auto found = std::ranges::find(rest.titles_, title);
  if (found != rest.titles_.end()) rest.titles_.erase(found);
  return rest;
}

JsonNode ImmutableDisplayTitles::ToJSON() const {
  JsonNode array = JsonNode::Array();
  for (DisplayTitle title : titles_) array.Add(ToLower(EnumName(title)));
  return array;
}

}  // namespace game
