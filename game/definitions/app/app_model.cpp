/*
 * Turns the text of an enum value into its number, given as digits or as names between commas in
 * any letter case.
 */
#include "game/definitions/app/app_model.h"

#include "engine/base/text.h"

namespace game {

std::optional<std::int64_t> AppModel::EnumValue(const EnumTable& names, std::string_view text) {
  if (text.empty()) return std::nullopt;
  if (std::optional<int> number = TryReadNumber<int>(text)) return *number;
  std::int64_t value = 0;
  for (const std::string& name : Split(ToUpper(text), ",")) {
    const std::int64_t* member = names.Find(Trim(name));
    // One unknown name voids the whole text; otherwise names worth 1 and 4 give 5.
    if (!member) return std::nullopt;
    value |= *member;
  }
  return value;
}

}  // namespace game
