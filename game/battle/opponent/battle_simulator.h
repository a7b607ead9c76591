// Plays a battle to its end without showing it; the computer opponent chooses for both sides.
//
//   BattleSimulator simulator(gameMaster, environment.IsLastWave(battle.WaveID),
//                             [&](const GameMaster& battle) { return ai.PutPiece(battle); });
//   simulator.Simulate();  // then look at Status() once per frame, until it is no longer WORKING
#pragma once

#include <functional>

#include "engine/run/task.h"
#include "game/battle/board/place_command.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/match_results.h"

namespace game {

enum class SimulatorState { READY = 0, WORKING = 1, FINISH = 2, ERROR = 3 };

class BattleSimulator {
 public:
  // Chooses a placement for the side whose turn it is. When the answers are there at once, the whole battle is played
  // within Simulate, on any thread.
  using Opponent = std::function<Task<PlaceCommand>(const GameMaster&)>;

  BattleSimulator(GameMaster& gameMaster, bool isLastWave, Opponent opponent)
      : gm_(gameMaster), isLastWave_(isLastWave), opponent_(std::move(opponent)) {}

  void Simulate();  // once

  SimulatorState Status() const { return status_; }
  BattleResult Result() const { return result_; }  // once finished: WIN or LOSE. The battle itself keeps its own.

 private:
  Task<> Play();
  bool HasEnded();
  bool CanPlace() const;
  void PutPiece(const PlaceCommand& command);

  GameMaster& gm_;
  const bool isLastWave_;
  const Opponent opponent_;
  SimulatorState status_ = SimulatorState::READY;
  BattleResult result_ = BattleResult::UNKNOWN;
  Task<> work_;
};

}  // namespace game
