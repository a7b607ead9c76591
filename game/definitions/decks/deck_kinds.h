// The kinds of decks that a player keeps, as servers name them. `deck_definition.h` has their names and rules.
#pragma once

#include "engine/base/enum_names.h"

namespace game {

NAMED_ENUM(DeckKind, UNKNOWN = 0, NORMAL = 1, CUP = 2, TRIAL_DECK = 3, CLASS_MATCH = 4, TOWER = 5, COLOSSEUM_A = 7,
           COLOSSEUM_B = 8, COLOSSEUM_C = 9, ROYAL_BATTLE = 10, GLORY_MODE = 11);

// The tribes that a deck is made of.
NAMED_ENUM(DeckType, UNKNOWN = 0, COMBINATION = 1, CONTROL = 2, BEATDOWN = 3, DECK = 4);

NAMED_ENUM(DeckRecommendType, NORMAL = 0, BEGINNER = 1);

NAMED_ENUM(DeckLimitCardType, UNKNOWN = 0, SKARVEL = 1, GLORY_MODE = 2, ROYAL_BATTLE = 3);

}  // namespace game
