/*
 * Copies a battle's state for trial placements, lists its members by name for Describe, and takes
 * the HP of both sides at the start of a turn.
 */
#include "game/battle/board/battle_model.h"

#include "game/battle/setup/battle_deck.h"

namespace game {

TurnStartHP TurnStartHP::Of(const BattleDeck& self, const BattleDeck& opponent) {
  // Extra HP is added to the current values only, so a current value can exceed its total.
  return {self.CurrentHP + self.CurrentExtraHp(), self.TotalHP, opponent.CurrentHP + opponent.CurrentExtraHp(),
          opponent.TotalHP};
}

void TurnStartHP::Describe(Members& m) {
  m("Self_CurrentHP", Self_CurrentHP)("Self_TotalHP", Self_TotalHP);
  m("Opponent_CurrentHP", Opponent_CurrentHP)("Opponent_TotalHP", Opponent_TotalHP);
}

BattleModel BattleModel::Clone() const {
  // The values are matched to the members by position, so this list must follow the order of
  // declaration. A member added at the end of the struct but not here would silently start from
  // its default in each copy. The registries are copied through their own Clone.
  return {Board,
          TStateMachine,
          Registries.Clone(),
          SkillActivityRegistry,
          SkillLocationRegistry,
          ClockSkillWatcherRegistry,
          AntiDamageSkillRegistry,
          TrapComboStatusManager,
          FlipCounter,
          AtTurnStart,
          HeatDamage,
          HasRegisteredOpeningHands};
}

void BattleModel::Describe(Members& m) {
  m("Board", Board)("TStateMachine", TStateMachine)("RegistryFacade", Registries);
  m("SkillActivityRegistry", SkillActivityRegistry)("SkillLocationRegistry", SkillLocationRegistry);
  m("ClockSkillWatcherRegistry", ClockSkillWatcherRegistry)("AntiDamageSkillRegistry", AntiDamageSkillRegistry);
  m("TrapComboStatusManager", TrapComboStatusManager)("FlipCounter", FlipCounter);
  m("AtTurnStart", AtTurnStart)("HeatDamage", HeatDamage)("HasRegisteredOpeningHands", HasRegisteredOpeningHands);
}

}  // namespace game
