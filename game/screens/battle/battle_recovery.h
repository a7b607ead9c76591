// Going on with a quest that was interrupted: whether one waits, whether the player wants it, and its views.
#pragma once

#include "engine/run/task.h"
#include "game/services/recovery/battle_snap_shoot.h"

namespace game {

// The quest file of the user who is logged in. It outlives the snapshots that it makes.
struct QuestSnapshots {
  QuestSnapshots();
  QuestSnapshots(const QuestSnapshots&) = delete;

  std::unique_ptr<BattleSnapShoot> New() const;

  SnapshotFiles Files;
  const BattleSnapShoot::Surroundings Surroundings;
};

namespace BattleRecovery {

bool IsRequiredRecoveryQuest(const QuestSnapshots& snapshots);
// The snapshot from which to go on. Null when it cannot be read or the player declines: the scene is being left then.
Task<std::unique_ptr<BattleSnapShoot>> RecoveryQuest(const QuestSnapshots& snapshots, GameMaster::Services services);

// Hands, figures, marks, counts and icons as the model has them, on a stage that shows the bare discs.
Routine2Ptr RecoveryView(GameMaster& game, std::vector<std::string> introducedAuras);

}  // namespace BattleRecovery
}  // namespace game
