// Going on with a quest that was interrupted: whether one waits, and whether the player wants it.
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

}  // namespace BattleRecovery
}  // namespace game
