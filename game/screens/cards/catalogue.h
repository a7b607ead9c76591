// What the lists of all released cards share.
#pragma once

#include "game/services/data/catalogue.h"

namespace game {

struct BoxCounts {  // of cards, by the box in which they lie
  int Normal = 0, Reinforce = 0;

  BoxCounts() = default;
  explicit BoxCounts(const MetaCards& cards);
};

}  // namespace game
