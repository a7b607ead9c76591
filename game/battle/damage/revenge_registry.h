// How much damage of each kind was done in each turn, to the other side and to the acting side itself: skills grow with
// what their side has taken. Lives for the battle; a copy of the battle gets a copy.
#pragma once

#include <array>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class HP_ModifierType : int;

class RevengeRegistry {
 public:
  // Adds what an action did to the sums of its turn.
  void Register(int turnCount, const DamageRegistry& dmgRegistry);

  // What the side that acted in this turn did to the other one.
  Decimal GetPreviousTurnAccumulatedDmg(int turnCount, HP_ModifierType collectType) const;

  // All that the side has taken: from the other one in its turns, and from itself in its own.
  Decimal GetWholeAccumulatedDmg(Region turnRegion, HP_ModifierType collectType) const;

  void Describe(Members& m);

 private:
  using Sums = std::array<Decimal, 8>;  // for each kind, see the .cpp file

  struct Turn {
    int Count = 0;
    Sums ToEnemy;
    Sums ToSelf;

    void Describe(Members& m);
  };

  std::vector<Turn> turns_;
};

}  // namespace game
