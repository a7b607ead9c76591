// Runs chakras, the skills that heal their side for a damage that it has taken. A step calls it after the counters
// against that damage. Lives for one action.
#pragma once

#include "game/battle/damage/dmg_type.h"

namespace game {

class ChakraService {
 public:
  explicit ChakraService(ModelVisitor& mVisitor) : mVisitor_(mVisitor) {}

  // `chakraKey` names the damage: DmgType::ATK_CHAKRA and so on. Other keys do nothing.
  void Process(DamageElement chakraKey);

 private:
  ModelVisitor& mVisitor_;
};

}  // namespace game
