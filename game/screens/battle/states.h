// The states through which the battle scene goes, and what several of them need.
#pragma once

#include "engine/run/task.h"
#include "game/battle/setup/boss_serif.h"
#include "game/screens/battle/battle_main.h"
#include "game/screens/battle/online_views.h"

namespace game {

class BattleEnvironment;

// A state is one routine, which names the state after it. What it has taken it gives back in its destructor.
class BattleState {
 public:
  explicit BattleState(BattleMain& main) : main_(main) {}
  virtual ~BattleState() = default;

  virtual Steps Start() = 0;
  State Next() const { return next_; }  // UNKNOWN: the scene is being left

 protected:
  void ChangeState(State next) { next_ = next; }  // when the routine has ended

  GameMaster& Game() const;  // throws when there is none
  static BattleEnvironment& Environment();
  int Wave() const { return main_.Battle->WaveID; }
  bool IsLastWave() const;
  bool IsRecovering() const { return main_.Snapshot().IsRecovering(); }
  bool IsResumedInMidBattle() const;      // and not at the beginning of a wave or try
  BattleCardPtr GetBossCard() const;      // of this wave
  BattleCardPtr GetLastBossCard() const;  // whom the stage leads to

  void PlayBattleBGM() const;
  Steps PlayEndingSound() const;
  Steps BossSerif(SerifList lines) const;  // a tap for each

  BattleMain& main_;

 private:
  static BattleCardPtr BossOf(const BattleDeck& deck, int wave);

  State next_ = State::UNKNOWN;
};

std::unique_ptr<BattleState> MakeStartupState(BattleMain& main);
std::unique_ptr<BattleState> MakeQuestState(BattleMain& main);
std::unique_ptr<BattleState> MakePvPState(BattleMain& main);
std::unique_ptr<BattleState> MakeRoyalBattleIntegrationState(BattleMain& main);
std::unique_ptr<BattleState> MakeBattleSetupState(BattleMain& main);
std::unique_ptr<BattleState> MakePlayersTurnState(BattleMain& main);
std::unique_ptr<BattleState> MakeOpponentsTurnState(BattleMain& main);
std::unique_ptr<BattleState> MakeGiveupState(BattleMain& main);
std::unique_ptr<BattleState> MakeBattleEndState(BattleMain& main);
std::unique_ptr<BattleState> MakeKihuPlaybackSetupState(BattleMain& main);
std::unique_ptr<BattleState> MakeKihuPlaybackState(BattleMain& main);

// The openings that end in the sight of the board.
Steps RevealFaceToFace(PvPVSPresentation::Player player, PvPVSPresentation::Player enemy,
                       std::function<void()> showWorld);
Steps RevealPlayback(GameMaster& game);

// The opponent's placement, from the service that scores moves; fails with an AIServerException.
Task<PlaceCommand> AskMoveScoringService(const GameMaster& game, bool isRetry);

// Of a task for whose operation a routine has waited; raises its error.
template <class T>
T& ResultOf(const Task<T>& task) {
  task.Operation()->ThrowIfFailed();
  return *task.Operation()->value;
}
inline void ResultOf(const Task<>& task) {
  task.Operation()->ThrowIfFailed();
}

}  // namespace game
