// What the lists of all released cards share.
// How many cards of each box there are.
#pragma once

#include "game/services/data/catalogue.h"

namespace game {

struct BoxCounts {  // of cards, by the box in which they lie
struct BoxCounts {
  int Normal = 0, Reinforce = 0;

  BoxCounts() = default;
  explicit BoxCounts(const MetaCards& cards);
};

}  // namespace game
