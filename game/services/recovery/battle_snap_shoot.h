// The recovery snapshot: what the program needs to go on with a battle that the system, a crash or a lost connection
// has interrupted.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/stage_memory.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/models/online/pvp_record.h"
#include "game/services/recovery/battle_state.h"
#include "game/services/recovery/snapshot_files.h"

namespace game {

enum class RecoveryState {
  NO_NEED_RECOVERY = 0,        // the battle is settled or abandoned
  NORMAL_RECOVERING = 1,       // goes on where it stopped
  RETRY_RECOVERING = 2,        // begins the lost battle again; the item for that is spent
  NEXT_BATTLE_RECOVERING = 3,  // begins the next wave or the extra battle
  NOUSE_HISTORY = 4,           // the battle was invalid
};

enum class SnapShootMode { UNKNOWN = 0, RECORD = 1, RECOVERY = 2 };

// One accompanies each battle: it also tells the states whether the battle is being resumed, and where.
class BattleSnapShoot {
 public:
  // What snapshots are taken of, and where they go.
  struct Surroundings {
    const BattleContext& Context;
    SnapshotFiles& Files;
    std::function<game::GameMode()> ApplicationGameMode;  // only quests and online battles are stored,
    std::function<bool()> IsPlayingByTheBook;             // and none whose moves are prescribed
  };

  BattleSnapShoot(game::GameMode gameMode, const Surroundings& surroundings);  // which outlive this

  std::string AppVersion;  // that wrote it
  State StartAt = State::UNKNOWN;
  game::RecoveryState RecoveryState = RecoveryState::NO_NEED_RECOVERY;
  game::GameMode GameMode;
  std::shared_ptr<game::GameMaster> GameMaster;  // with its record; null before the first write
  DeckRegistry Decks;
  MasterUqidRegistry MasterUqid;
  game::GameBoardRegistry GameBoardRegistry;
  BattleEnvironment BattleEnv;
  game::AdvancedGameAI AdvancedGameAI;
  AdvancedGameAIInitiative Initiative;  // against that opponent: the coin of the whole stage
  std::string Advice;
  game::RewardRegistry RewardRegistry;
  game::AllBattleKPIs AllBattleKPIs;        // of the waves before this one
  StageGuidance Guidance;                   // the panels that are left to show
  std::optional<DateTime> BattleStartTime;  // by the server's clock; kept by later writes
  game::StageMemory StageMemory;            // set by the battle's scene before a write
  std::optional<PvPRecord> PvP;             // of an online battle; likewise

  SnapShootMode Mode = SnapShootMode::UNKNOWN;  // not stored

  bool IsRecovering() const { return Mode == SnapShootMode::RECOVERY; }
  bool IsStartupOnMultipleBattleStage() const { return RecoveryState == RecoveryState::NEXT_BATTLE_RECOVERING; }
  bool IsRecoveryStartAt(State state) const { return StartAt == state; }

  // The battle may go on at once: only the file is written on another thread. Without a game master the last one stays,
  // with its state.
  std::shared_ptr<SerializeWorker> RecordSnapshoot(State battleState, std::shared_ptr<game::GameMaster> gameMaster,
                                                   game::RecoveryState recoveryState, bool isAsync,
                                                   std::optional<DateTime> battleStartTime = {});

  // The battle will not be resumed. Null when the application is in no mode with snapshots.
  std::shared_ptr<SerializeWorker> AbandonRecovery();

  void Restore(BattleContext& context) const;  // puts back what was taken from there

  // Whether the text says that it holds a quest which began less than 167.5 hours ago and has not ended.
  static bool AsksForRecovery(std::string_view text, DateTime now);
  // Null, and a report, for a text that is not exactly what this program wrote. The battle read works with `services`;
  // their record becomes that of the snapshot.
  static std::unique_ptr<BattleSnapShoot> DeserializeSnapshoot(std::string_view text, const Surroundings& surroundings,
                                                               const game::GameMaster::Services& services);

 private:
  struct Stored;
  bool IsStoredMode() const;
  bool ShouldSerializeBattleRecords() const;
  std::shared_ptr<SerializeWorker> Serialize(bool isAsync);

  const Surroundings& surroundings_;
};

}  // namespace game
