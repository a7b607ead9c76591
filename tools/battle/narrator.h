// Tells a battle turn by turn: who puts what where, which skills fire, and how things stand afterwards.
#pragma once

#include <array>
#include <string>

#include "game/battle/board/game_master.h"
#include "game/battle/board/presentation.h"

namespace game {

class Narrator final : public IPresentationVisitorFactory, public ITurnStatePresentation {
 public:
  void Watch(const GameMaster& battle);  // tells how it begins
  void End(const std::string& verdict);  // tells what the last turn left to tell, and who has won

  std::shared_ptr<IPresentationVisitor> CreateForDraw(TraverseContext, int, bool, const FlipLineList&) override;
  std::shared_ptr<IPresentationVisitor> CreateForPutPiece(TraverseContext, int, bool, const FlipLineList&) override;
  std::shared_ptr<IPresentationVisitor> Create_For_Pass(TraverseContext, int, bool) override;
  std::shared_ptr<IPresentationVisitor> Create_For_ClockBombTraverse(int, bool, bool,
                                                                     const SkillActivityRegistry&) override;

  Routine2Ptr Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor, IPresentationVisitor&) override;
  void SetInvokedClockBombBuff(const SkillList&) override {}

 private:
  class ActionEnd;

  void Fired(const Skill& skill);
  std::string FiredNames(Region side, bool isOwn) const;
  void TurnEnded();
  void TellSituation();

  const GameMaster* battle_ = nullptr;
  int turn_ = 1;
  std::string move_;                  // what the turn's side did
  std::vector<SkillPtr> fired_;       // in this turn
  std::array<int, 2> hpBefore_ = {};  // of player and opponent, when the turn began
};

std::string_view SideName(const GameMaster& battle, Region region);  // "player" or "enemy"

}  // namespace game
