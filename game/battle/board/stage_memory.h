// What a battle itself forgets of what its stage shows. A snapshot keeps it beside the battle.
#pragma once

#include <string>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"

namespace game {

struct StageMemory {
  // What the player's last draw has laid on a card of his hand. It is shown there until his next one.
  struct HandBonus {
    std::string CardUqId;
    Decimal Buff = 1, Debuff = 1;
    int Coercion = 0;

    void Describe(Members& m) { m("CardUqId", CardUqId)("Buff", Buff)("Debuff", Debuff)("Coercion", Coercion); }
  };

  std::vector<std::string> IntroducedAuras;  // see AuraPresentation
  std::vector<HandBonus> HandBonuses;
};

}  // namespace game
