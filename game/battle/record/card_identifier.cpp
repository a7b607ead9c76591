/*
 * Turns card identifiers into the short texts that records store, and back again. StoredText
 * writes and ReadStoredText reads the same format through one shared prefix table, so a change to
 * the format has to be made in both.
 */
#include "game/battle/record/card_identifier.h"

#include <array>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace game {
namespace {

// Indexed by the numeric value of the type, so the order must follow the enum: HOST_GENERATIVE is
// 3 and gives "h-s".
constexpr std::array<std::string_view, 5> PREFIXES = {"", "h-d", "g-d", "h-s", "g-s"};

}  // namespace

std::string StoredText(const BattleRecordsCardIdentifier& identifier) {
  std::string text(PREFIXES[static_cast<int>(identifier.Type)]);
  text.append("-").append(NumberText(identifier.Position));
  if (identifier.IsGenerated()) text.append("-").append(NumberText(identifier.Copy));
  return text;
}

std::optional<std::string> CardText(const CardIndex& card) {
  return card ? std::optional(StoredText(*card)) : std::nullopt;
}

void ReadStoredText(std::string_view text, BattleRecordsCardIdentifier& identifier) {
  using enum BattleRecordsCardIdentifierType;
  for (auto type : {HOST_DECK, GUEST_DECK, HOST_GENERATIVE, GUEST_GENERATIVE}) {
    const std::string_view prefix = PREFIXES[static_cast<int>(type)];
    if (!text.starts_with(prefix)) continue;
    const std::vector<std::string> numbers = Split(text.substr(prefix.size()), "-");  // the first piece is empty
    identifier.Type = type;
    // After the prefix, "h-d-3" leaves "-3", which splits into an empty piece and "3"; a generated
    // card needs one piece more for its copy. A wrong count leads to the throw below, with Type
    // already overwritten.
    if (numbers.size() != (identifier.IsGenerated() ? 3u : 2u)) break;
    identifier.Position = static_cast<std::int16_t>(ReadNumber<int>(numbers[1]));
    identifier.Copy = identifier.IsGenerated() ? static_cast<std::int16_t>(ReadNumber<int>(numbers[2])) : 0;
    return;
  }
  throw FormatError("no card identifier: " + std::string(text));
}

}  // namespace game
