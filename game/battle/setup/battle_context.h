// What screens outside the battle leave for the battle and read after it.
#pragma once

#include "game/battle/guide/stage_guidance.h"
#include "game/battle/opponent/advanced_game_ai.h"
#include "game/battle/record/battle_kpi.h"
#include "game/battle/record/kihu_playback_model.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/deck_registry.h"
#include "game/battle/setup/game_board_registry.h"
#include "game/battle/setup/ikusa.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/setup/reward_registry.h"

namespace game {

// The game's own is Instance(); whoever plays battles beside it makes more. The rules never ask for Instance: they get
// what they need as arguments, and worker threads get copies.
struct BattleContext {
  game::DeckRegistry DeckRegistry;
  game::MasterUqidRegistry MasterUqidRegistry;
  game::BattleEnvironment BattleEnvironment;
  game::RewardRegistry RewardRegistry;
  game::GameBoardRegistry GameBoardRegistry;
  game::AdvancedGameAI AdvancedGameAI;
  std::string AdviceQuery;  // what a player who has lost may search for
  game::Ikusa Ikusa;
  StageGuidance Guidance;
  game::AllBattleKPIs AllBattleKPIs;
  game::KihuPlaybackModel KihuPlaybackModel;

  static BattleContext& Instance() {
    static BattleContext instance;
    return instance;
  }

  void Destroy() { *this = {}; }  // when the battle scene closes
};

}  // namespace game
