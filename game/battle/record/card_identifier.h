// How game records name a card: "h-d-3" is the fourth card of the host's deck, "g-s-1-0" the first copy of the second
// card that skills of the guest's cards can bring into play.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

enum class BattleRecordsCardIdentifierType : std::uint8_t {
  UNKNOWN = 0,
  HOST_DECK = 1,
  GUEST_DECK = 2,
  HOST_GENERATIVE = 3,
  GUEST_GENERATIVE = 4,
};

struct BattleRecordsCardIdentifier {
  BattleRecordsCardIdentifierType Type = BattleRecordsCardIdentifierType::UNKNOWN;
  std::int16_t Position = 0;  // in the deck, or among the cards that can be generated
  std::int16_t Copy = 0;      // of a generated card

  bool IsHost() const {
    return Type == BattleRecordsCardIdentifierType::HOST_DECK ||
           Type == BattleRecordsCardIdentifierType::HOST_GENERATIVE;
  }
  bool IsGenerated() const {
    return Type == BattleRecordsCardIdentifierType::HOST_GENERATIVE ||
           Type == BattleRecordsCardIdentifierType::GUEST_GENERATIVE;
  }

  bool operator==(const BattleRecordsCardIdentifier&) const = default;
};

// Nothing: the record does not know the card.
using CardIndex = std::optional<BattleRecordsCardIdentifier>;

std::optional<std::string> CardText(const CardIndex& card);  // nothing for an unknown card
std::string StoredText(const BattleRecordsCardIdentifier& identifier);
void ReadStoredText(std::string_view text, BattleRecordsCardIdentifier& identifier);  // raises a FormatError

}  // namespace game
