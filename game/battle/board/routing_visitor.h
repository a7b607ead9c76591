// The context of one walk through the step graph: what one step leaves for later steps and for the presentations.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/battle/board/step.h"
#include "game/battle/fwd.h"

namespace game {

class BattleAction;
struct BurningCell;
class IPresentationVisitor;
class IPresentationVisitorFactory;
class ITurnStatePresentation;

class RoutingVisitor {
 public:
  // Becomes the current walk of `mVisitor`.
  RoutingVisitor(ModelVisitor& mVisitor, TurnStateMachine& machine, Step begin = Step::START, Step end = Step::END,
                 bool byAI = false);
  ~RoutingVisitor();
  RoutingVisitor(const RoutingVisitor&) = delete;
  RoutingVisitor& operator=(const RoutingVisitor&) = delete;

  ModelVisitor& MVisitor;
  TurnStateMachine& StateMachine;
  TurnStateMachine* StateMachine_Parent = nullptr;  // the battle's machine, in a clock-bomb walk
  BattleAction* Action = nullptr;                   // its owner; null in trial and gimmick placements
  Step Begin;
  Step End;
  bool ByAI;                  // started by the computer's search or by a stage gimmick
  bool QuitTraverse = false;  // a step stops the walk before the next step

  // Who shows the walk; null when nobody does.
  IPresentationVisitor* Collector = nullptr;
  ITurnStatePresentation* StepPresentation = nullptr;
  IPresentationVisitorFactory* CollectorFactory = nullptr;
  std::shared_ptr<IPresentationVisitor> ClockBombCollector;  // of the walk in which clock bombs went off

  // The skills that a step decided to fire, as collected by its HasToBeExec or Exec.
  // Steps that fire one skill hold at most one.
  SkillList& Invoked(Step step) { return invoked_[static_cast<int>(step)]; }
  const SkillList& Invoked(Step step) const { return invoked_[static_cast<int>(step)]; }

  SkillList Invoked_AllSkills;  // in the order of their invocation
  SkillList Invoked_Combos;     // combos found in this walk
  SkillList Invoked_2D_Clockbomb;
  SkillList Invoked_BounceSkills_Opponent;  // bounce pieces into the other side's hand
  SkillList Invoked_BounceSkills_Self;      // and into the acting side's

  const SpecialCell* Invoke_3H_Reason = nullptr;
  bool Invoked_9E_HasFireWallConvertion = false;
  std::vector<BurningCell> Invoked_9E;
  std::vector<BurningCell> Invoked_9I;

  std::vector<GameBoardCellModel*> Flipped;  // the board's cells, one for each flip so far
  bool ShootEnd = false;                     // every flipped cell has been handled
  bool CanInvokePlacedSkill = false;

  BattleCardList NewEntry_self;  // cards that the draw brought into the hands
  BattleCardList NewEntry_opponent;
  SkillList InvokedCompositeAura;
  SkillDefList InvokableBackstageDF;  // hand skills that may fire a damage field
  std::map<int, std::string> RedrawTargets;

  // For the presentations alone.
  bool InvokedPlacedSkill = false;
  bool IsPlacedSkillTrap = false;
  bool HasDamageFieldEffect = false;
  float HealCellEndTime = 0;

  ProtectionCounterHelper& PCHelper() const;

  // Sort by the order of invocation in this walk; what was never invoked comes first, ties keep their order.
  void SortAsInvokedOrder(SkillList& skills) const;
  void SortAsInvokedOrder_6A(SkillList& skills) const;   // combo skills keep places of their own
  void SortAsInvokedOrder_6K(SkillList& skills) const;   // auras, timed skills, then wedge consumers before siblings
  void SortAsInvokedOrder_10A(SkillList& skills) const;  // auras, timed skills, then the rest

 private:
  // Where in Invoked_AllSkills the skill or the one that it is a part of stands, or -1.
  int InvokedIndex(const Skill& skill, bool ofSameSlot) const;

  std::array<SkillList, StepCount> invoked_;
};

}  // namespace game
