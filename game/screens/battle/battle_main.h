// The root of the battle scene. One visit has one Battle, and a GameMaster for each wave and try.
#pragma once

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"
#include "game/screens/battle/battle_recovery.h"
#include "game/services/recovery/battle_snap_shoot.h"

namespace game {

class BackgroundView;
class OnlineScene;
class ResultScreen;

class BattleMain : public Component {
 public:
  std::shared_ptr<game::Battle> Battle = std::make_shared<game::Battle>();
  std::shared_ptr<game::GameMaster> GameMaster;  // null between two battles of the visit
  std::shared_ptr<ResultScreen> ClearView;       // of the end, or of the question whether to give up
  int OpponentHP = 0;                            // what he keeps when a lost battle is tried again

  static game::GameMaster::Services NewServices();
  OnlineScene* Online() const { return online_.get(); }  // null in other modes
  BattleSnapShoot& Snapshot() { return *snapshot_; }
  void RecordSnapshoot(State startAt, RecoveryState recoveryState, bool isAsync,
                       std::optional<DateTime> battleStartTime = {});

  void ChangeState(State state);  // from outside the running one, which is stopped where it is
  void GameStart();               // a new model, of the decks and the board of the present wave
  void Reset();                   // the model has ended; the player's HP is remembered for the next wave
  void RemoveClearView();
  void ShowGround();  // for alerts, as long as there is no stage to stand on
  void RemoveGround();

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnPause(bool isPaused) override;
  void OnDestroy() override;

  Task<> Open();
  Task<> RunStates(State first);
  void StartRecovery(std::unique_ptr<BattleSnapShoot> snapshot);
  void GameStart(std::shared_ptr<game::GameMaster> game);

  QuestSnapshots snapshots_;
  std::unique_ptr<BattleSnapShoot> snapshot_;
  std::shared_ptr<game::GameMaster> previous_;  // its views stand until the next wave has scrolled in
  std::shared_ptr<OnlineScene> online_;
  std::shared_ptr<BackgroundView> ground_;
  int prevHP_ = 0;
  Task<> opening_, states_;
};

}  // namespace game
