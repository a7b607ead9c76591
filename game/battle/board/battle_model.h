// What a battle knows of itself: all that a copy copies and a snapshot keeps, but for the decks.
#pragma once

#include <array>

#include "game/battle/board/board.h"
#include "game/battle/board/flip_counter.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/states/trap_combo_status.h"

namespace game {

// The HP of both sides when the current turn began, extra HP included; "self" is the side that began it.
struct TurnStartHP {
  int Self_CurrentHP = 0;
  int Self_TotalHP = 0;
  int Opponent_CurrentHP = 0;
  int Opponent_TotalHP = 0;

  static TurnStartHP Of(const BattleDeck& self, const BattleDeck& opponent);
  void Describe(Members& m);
};

struct BattleModel {
  GameBoardModel Board;
  TurnStateMachine TStateMachine;
  RegistryFacade Registries;
  game::SkillActivityRegistry SkillActivityRegistry;
  game::SkillLocationRegistry SkillLocationRegistry;
  game::ClockSkillWatcherRegistry ClockSkillWatcherRegistry;
  game::AntiDamageSkillRegistry AntiDamageSkillRegistry;
  game::TrapComboStatusManager TrapComboStatusManager;
  game::FlipCounter FlipCounter;
  TurnStartHP AtTurnStart;

  // What a burning piece costs its side, by the cell's heat. The fire wall that was built last says so for all of them.
  std::array<int, 4> HeatDamage = {0, 200, 400, 1000};

  // Whether the skills of both opening hands have entered the battle, which happens in its first action.
  bool HasRegisteredOpeningHands = false;

  // For trial placements.
  BattleModel Clone() const;

  void Describe(Members& m);
};

}  // namespace game
