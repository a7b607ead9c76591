// All cards that are released, whoever owns them.
#pragma once

#include "game/definitions/cards/reference_cards.h"

namespace game {

CardReference& CurrentCatalogue();  // brought up to the server's time

struct BoxCounts {
  int Normal = 0, Reinforce = 0;

  BoxCounts() = default;
  explicit BoxCounts(const MetaCards& cards);
};

}  // namespace game
