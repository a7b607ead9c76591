// The end of an online battle, on which that of a game of the royal battle builds.
#pragma once

#include "game/screens/battle/end_state.h"
#include "game/screens/battle/online_scene.h"
#include "game/ui/frame/bridge/battle_calls.h"

namespace game {

struct VersusResult;

class PvPEndState : public BattleEndState {
 public:
  explicit PvPEndState(BattleMain& main);

 protected:
  Steps EndingTask() override;

  // After each of these two, hasResult_ says whether there is one to show.
  Steps TakeOver(SettledPvPBattle settled);
  Steps EndOnBoard();              // up to the registration; the room is not left
  virtual void OnGameDecided() {}  // before anything of it is shown

  virtual std::string BattleNo() const { return main_.Battle->BattleNO; }  // that the player reads the result of
  Steps ShowResult(BattleResult result) const;
  virtual void Complete(VersusResult&, ResultActions&) const {}  // what the registration does not tell
  Steps ApplyHelperAsFriend() const;

  bool hasResult_ = false;

 private:
  Steps AdviseLoser();
  void SendRecord() const;
  Steps CallRegist();
  Task<> TakeRegistration(const MainBattleBridge::PvPRegistration& registration);

  std::shared_ptr<const ImmutableBattleResultModel> answer_;
  JsonNode adviceIds_;  // what he was advised; missing: nothing
};

std::unique_ptr<BattleState> MakeRoyalBattleEndState(BattleMain& main);

}  // namespace game
