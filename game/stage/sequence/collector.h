// The collector of one action. Each step's routine is filed into one of five parts that play one after another; through
// the slots and flags here, steps hand routines to one another. Nothing plays before the action is computed whole.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/board/presentation.h"
#include "game/definitions/battles/board_location.h"
#include "game/stage/sequence/stage_state.h"

namespace game {

class ATKDisplay;
class GameChara;
class GamePiece;
struct SummonPresentationCount;
enum class AntiDamageInterest : int;

enum class PresentationPart { Part0, Part1, Part2, Part3, Part4 };

// What the steps of a draw leave for its last step to play.
enum class HandSlot {
  EnhanceAuraTask,
  WedgeGeneratorAuraTask,
  DrainAuraTask,
  PoisonAuraTask,
  DebbuffAuraToEnemyTask,
  HealAuraTask,
  DebbuffAuraToSelfTask,
  DebuffToSelfTask,
  ManalizeAuraTask,
  HuKaSetsuGetsuTask,
  SenkiTask,
  SoulConsumerTask,
  SoulTask,
  SkillDamageAuraTask,
  ThunderboltAuraTask,
  DamageFieldAuraTask,
  WaveAuraTask,
  BolideAuraTask,
  ShikiorioriAuraTask,
  OrderTask,
  ElementalZoneTask,
  ElementTask,
  DesireTask,
  StellarStreamAuraTask,
  HoroscopeTask,
  CellModifyAuraTask,
  COUNT
};

class PresentationVisitor : public IPresentationVisitor {
 public:
  PresentationVisitor(const FlipLineList* fList, bool isPlayersTurn, bool isDrawPhase);
  ~PresentationVisitor() override;

  void AddPresentation(Step at, Routine2Ptr routine, int turnCount, RoutingVisitor& routing, int waveId,
                       int cardIndex) override;
  Routine2Ptr Presentation() override { return presentation_; }
  virtual bool IsClockBombVisitor() const { return false; }
  static PresentationPart GetPresentationPart(Step at);

  // What a family of effects keeps for this action alone, such as the routine that others wait for.
  template <class T>
  T& State() {
    return states_.Get<T>();
  }

  // --- the placement
  const bool IsPlayersTurn;
  const FlipLineList* const Flist;         // null in a pass and for clock bombs
  std::optional<game::Location> Location;  // of the placed piece
  Handle<GamePiece> Piece;
  Handle<GameChara> Chara;
  std::shared_ptr<ATKDisplay> ATKDisp;
  int ComboCount = 0;
  bool HasLastShooting = false, HasComboVoice = false;

  // --- the draw
  Routine2Ptr& Slot(HandSlot slot) { return slots_[static_cast<int>(slot)]; }  // null: nothing to play
  Routine2Ptr ClockBombTask = Routine2::Parallel();
  std::string ForceEntrieUqID;  // the one card of a locked hand that may be placed

  // --- counters, heals and chakras that answer a damage. Lanes are null until something is added.
  Routine2Ptr PhysicalCounterTask, PhysicalCounterTrapTask, PhysicalCounterEndTask;
  Routine2Ptr SkillCounterTask, SkillCounterTrapTask;
  Routine2Ptr ThunderboltCounterTrapTask, PredatorHealTask, PhysicalChakraTask, LastReversalHealTask;
  void AddPhysicalCounterTask(Steps task);
  void AddSkillCounterTask(Steps task);
  void AddPhysicalCounterTrapTask(Steps task);
  void AddSkillCounterTrapTask(Steps task);
  void AddThunderboltCounterTrapTask(Steps task);
  void AddPredatorHealTask(Steps task);
  void AddPhysicalChakraTask(Steps task);
  void SetLastReversalHealTask(Routine2Ptr task) { LastReversalHealTask = std::move(task); }
  Routine2Ptr CompleteRunningCountetTask(AntiDamageInterest protectionType);
  std::vector<std::string> InvokedCounterTrap, InvokedPieceCounter;  // uqids of those already shown
  bool HasPhysicalProtection = false, HasSkillProtection = false, HasThunderboltPretection = false;

  // --- the six poison lanes, at the head of the last part
  void AddPoisonBeginTask(Steps task) { AddToPoisonLane(0, std::move(task)); }
  void AddPoisonTask(Steps task) { AddToPoisonLane(1, std::move(task)); }
  void AddPoisonTrapTask(Steps task) { AddToPoisonLane(2, std::move(task)); }
  void AddPoisonEndTask(Steps task) { AddToPoisonLane(3, std::move(task)); }
  void AddPoisonCounterTask(Steps task) { AddToPoisonLane(4, std::move(task)); }
  void AddDeadlyPoisonTask(Steps task) { AddToPoisonLane(5, std::move(task)); }

  // --- the shots: what plays when one reaches a cell
  std::map<int, std::vector<Routine2Ptr>> Hock_5A;  // by Location::Index
  void SetHock_5A(game::Location location, Routine2Ptr routine);
  void AddProcessingPieceCounterTrapPresentation(const SkillPtr& skill);
  void removeProcessingPieceCounterTrapPresentation(const SkillPtr& skill);

  // --- the normal attack
  bool HasNormalATKTask = false;
  std::optional<double> ATK_SKILL_Delay;  // game time from which skill damage may fly; none until the attack does
  void SetATK_SKILL_Delay(const ModelVisitor& mVisitor);
  void EndNormalATK();             // however it ended: who waits for its flight or its counters goes on
  Routine2Ptr EndSkillCounters();  // after the skill damage; counters that it has not started are given up

  // --- the rest
  Routine2Ptr AvoidRepairTask_Trap = Routine2::Serial();
  Routine2Ptr TurnCompleteTask = Routine2::Parallel();
  bool IsSummoning = false;
  std::shared_ptr<SummonPresentationCount> SummonPresentation;

  // --- waits; one whose condition is false takes no frame
  Routine2Ptr WaitPieceCounterTrapTask();
  Routine2Ptr WaitPieceCounterEffects();
  Routine2Ptr WaitPhysicalCounterPresentation();
  Routine2Ptr WaitCounterPresentation();
  Routine2Ptr WaitCounterPresentation2();
  Routine2Ptr WaitRevivalPresentation();
  Routine2Ptr WaitReversalHealPresentation();

  // The buffs of clock bombs, from the draw in which they went off to the end of the turn.
  static void SetInvokedClockBombBuff(const SkillList& invokedBuff);
  static SkillList GetInvokedClockBomBuff_ThenForget();

 protected:
  void File(Step at, Routine2Ptr routine);  // as it is, without the end time of its step
  Routine2Ptr presentation_;

 private:
  void InitPoisonTask();
  void AddToPoisonLane(int lane, Steps task);

  StateStore states_;
  std::array<Routine2Ptr, 5> parts_;
  std::array<Routine2Ptr, 6> poisonLanes_;
  std::array<Routine2Ptr, static_cast<int>(HandSlot::COUNT)> slots_;
  std::map<Step, Routine2Ptr> flipReactions_;
  Routine2Ptr revivalTask_;
  SkillList processingPieceCounterTraps_;
  bool isPhysicalCounterRunning_ = false, isSkillCounterRunning_ = false;
};

}  // namespace game
