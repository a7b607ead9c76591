// What the registration of an online battle means for its result screen.
#pragma once

#include "game/stage/results/result_screen.h"
#include "game/stage/results/versus_result.h"
#include "game/stage/sequence/bundle_groups.h"

namespace game {

struct ImmutableBattleResultModel;
struct PvPBattleOpponentModel;
struct PvPRecord;

struct VersusEnding {
  const PvPRecord& battle;
  std::string battleNo;
  BattleResult result;
  const ImmutableBattleResultModel* answer;                // null where the battle does not count
  std::shared_ptr<const PvPBattleOpponentModel> opponent;  // null after a restart: then the record names him

  BattleWarmup::VersusResultKind Kind() const;
  VersusResult Values() const;
  ResultActions Actions() const;  // with the report, the opponent's profile card, and the dialogs of the mode's rewards
};

}  // namespace game
