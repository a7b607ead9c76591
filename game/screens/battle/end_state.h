// What the ends of all battles share. Each game mode derives its own end, in a file of its own.
#pragma once

#include "game/screens/battle/states.h"
#include "game/stage/results/result_screen.h"

namespace game {

class BattleClearView;

// The states that show a result screen.
class ClearViewState : public BattleState {
 public:
  using BattleState::BattleState;

 protected:
  using Pressed = BackButtonEventType;

  static std::shared_ptr<BattleClearView> CreateClearView(BattleResult result, bool isRetryEnable);  // of solo play
  Steps ShowClearView(std::shared_ptr<ResultScreen> view) const;  // it covers the battle, while the HUDs slide away
  Steps WaitTapClearView(Pressed backKeyIs);  // until a button that leads on is pressed, or the back key
  bool IsRetry() const { return pressed_ == Pressed::Retry || pressed_ == Pressed::Continue; }
  static bool HasNextGame();  // of a series, in this scene: its music goes on

 private:
  Pressed pressed_ = Pressed::Unknown;
};

// Tells the battle's error, or else runs the ending of the mode. Then it leaves the scene, unless that has asked for
// START_UP.
class BattleEndState : public ClearViewState {
 public:
  using ClearViewState::ClearViewState;
  ~BattleEndState() override;

  Steps Start() final;

 protected:
  virtual Steps EndingTask() = 0;

  BattleResult Result() const { return main_.Battle->Result; }
  void Settle() const;  // the statistics, the result and the snapshot

  Steps ShowEnding() const;         // on the board: the banner with the boss's voice, the hints and his closing lines
  virtual Steps ShowHints() const;  // of the mode
  Steps BossAnimation() const;
  static void RemoveBattleView();
  static Steps ShowUnlockContentsPanel();
  static Steps ShowCampaignAlerts(bool beforeResult);  // those that come before a tap on the result, or after it
  static Steps WaitForServer(Steps request);  // the device says that it is busy when the answer is out after a second

 private:
  Steps TellError() const;
  void ExtraHPAnimation() const;
  Steps AddResultView() const;
  const SerifList& ClosingLines() const;
  void WaveCompleteTask() const;
  Steps Leave() const;
};

std::unique_ptr<BattleState> MakeKihuPlaybackEndState(BattleMain& main);
std::unique_ptr<BattleState> MakeQuestEndState(BattleMain& main);  // also of a lesson
std::unique_ptr<BattleState> MakePvPEndState(BattleMain& main);
std::unique_ptr<BattleState> MakeFirstPlayEndState(BattleMain& main);

}  // namespace game
