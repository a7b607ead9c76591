/*
 * Gathers the routines made during a traverse into one routine that plays them in order.
 * AddPresentation attaches an end time, and File appends the routine to the part its step belongs
 * to; the parts play one after another. Counters, traps and heals gather in parallel lanes beside
 * them, which other routines play. The counter flags are raised while lanes are filled and lowered
 * during play, and the waits watch those flags or the lanes themselves. Routines here hold `this`,
 * so the visitor must outlive their playing.
 */
#include "game/stage/sequence/collector.h"

#include <algorithm>

#include "engine/run/time.h"
#include "game/battle/board/action.h"
#include "game/battle/board/cell.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/stage/sequence/battle_presentation.h"
#include "game/stage/sequence/routines.h"

namespace game {
namespace {

// Views outlive the routine that made them, and some go on reading the action that they came from.
struct ShownActions {
  std::vector<std::shared_ptr<BattleAction>> all;
};

struct ClockBombBuffs {
  SkillList invoked;
};

void KeepWithStage(BattleAction* action) {
  auto& kept = StageState<ShownActions>().all;
  // Comparing with the last entry is enough to skip the repeats of one action that files many
  // routines in a row. A null action is passed over.
  if (action && (kept.empty() || kept.back().get() != action)) kept.push_back(action->shared_from_this());
}

void AddToLane(Routine2Ptr& lane, Steps task) {
  // A lane is made on first use, so a null lane means that nothing of its kind was added;
  // SetATK_SKILL_Delay and EndSkillCounters rely on that.
  if (!lane) lane = Routine2::Parallel();
  lane->Add(std::move(task));
}

// What flipped pieces do before they turn: all of one kind together, ahead of the shots.
bool IsFlipReaction(Step at) {
  return at == Step::S6C || at == Step::S6D || at == Step::S6L || at == Step::S6O;
}

bool IsPending(const Routine2Ptr& routine) {
  return routine && !routine->IsEmpty();
}

}  // namespace

PresentationVisitor::PresentationVisitor(const FlipLineList* fList, bool isPlayersTurn, bool isDrawPhase)
    : IsPlayersTurn(isPlayersTurn), Flist(fList) {
  if (fList && fList->Head()) Location = fList->Head()->Location();
  std::vector<Steps> members;
  // The parts go into the presentation while still empty and are filled later through the same
  // pointers, so their order is fixed here and not by the order of filing.
  for (Routine2Ptr& part : parts_) members.push_back(part = Routine2::Serial());
  members.push_back(Routine2::Func([this, isDrawPhase] {
    EndNormalATK();
    if (!isDrawPhase) BattlePresentation::ReturnATKDisplays();
  }));
  presentation_ = Routine2::Serial(std::move(members))->IgnoreChildrenEndTime();
}

PresentationVisitor::~PresentationVisitor() = default;

// --- filing

PresentationPart PresentationVisitor::GetPresentationPart(Step at) {
  using enum Step;
  if (at == END) return PresentationPart::Part4;
  // The comparisons rely on the order in which Step declares its values. From S7A on, the five
  // steps named below go to Part2 and the others before S9A to Part3.
  if (at < S5A) return PresentationPart::Part0;
  if (at < S7A) return PresentationPart::Part1;
  if (at == S7A || at == S7B || at == S7D || at == S7F || at == S7J) return PresentationPart::Part2;
  return at < S9A ? PresentationPart::Part3 : PresentationPart::Part4;
}

void PresentationVisitor::AddPresentation(Step at, Routine2Ptr routine, int, RoutingVisitor& routing, int, int) {
  KeepWithStage(routing.Action);
  File(at, BattleAnimationScheduler::AttachEndTime(at, OrEmpty(routine), !routing.InvokedPlacedSkill, routing));
}

void PresentationVisitor::File(Step at, Routine2Ptr routine) {
  if (IsFlipReaction(at)) {
    Routine2Ptr& together = flipReactions_[at];
    // The first routine of a kind fixes the place of the whole group in the first part, whatever
    // GetPresentationPart would say; later ones join it there.
    if (!together) parts_[0]->Add(together = Routine2::Parallel());
    return together->Add(std::move(routine));
  }
  // Remembered for WaitRevivalPresentation and filed as usual; a later revival replaces it as the
  // one waited for.
  if (at == Step::S6I) revivalTask_ = routine;
  const PresentationPart part = GetPresentationPart(at);
  if (part == PresentationPart::Part4) InitPoisonTask();
  parts_[static_cast<int>(part)]->Add(std::move(routine));
}

void PresentationVisitor::InitPoisonTask() {
  // All lanes are made together, so the first one tells whether they exist. File calls this before
  // it adds to Part4, which puts the lanes ahead of that part's other routines.
  if (poisonLanes_.front()) return;
  for (Routine2Ptr& lane : poisonLanes_) parts_.back()->Add(lane = Routine2::Parallel());
}

// --- lanes

void PresentationVisitor::AddToPoisonLane(int lane, Steps task) {
  InitPoisonTask();
  poisonLanes_.at(lane)->Add(std::move(task));
}

void PresentationVisitor::AddPhysicalCounterTask(Steps task) {
  AddToLane(PhysicalCounterTask, std::move(task));
  isPhysicalCounterRunning_ = Location.has_value();  // only a placement attacks, and only the attack plays this lane
  if (!PhysicalCounterEndTask) PhysicalCounterEndTask = CompleteRunningCountetTask(AntiDamageInterest::Atk);
}

void PresentationVisitor::AddSkillCounterTask(Steps task) {
  AddToLane(SkillCounterTask, std::move(task));
  isSkillCounterRunning_ = true;
}

void PresentationVisitor::AddPhysicalCounterTrapTask(Steps task) {
  AddToLane(PhysicalCounterTrapTask, std::move(task));
}
void PresentationVisitor::AddSkillCounterTrapTask(Steps task) {
  AddToLane(SkillCounterTrapTask, std::move(task));
}
void PresentationVisitor::AddThunderboltCounterTrapTask(Steps task) {
  AddToLane(ThunderboltCounterTrapTask, std::move(task));
}
void PresentationVisitor::AddPredatorHealTask(Steps task) {
  AddToLane(PredatorHealTask, std::move(task));
}
void PresentationVisitor::AddPhysicalChakraTask(Steps task) {
  AddToLane(PhysicalChakraTask, std::move(task));
}

Routine2Ptr PresentationVisitor::CompleteRunningCountetTask(AntiDamageInterest protectionType) {
  // A type with the Atk flag lowers the flag of the attack, any other that of the skills. It is
  // lowered one frame after the routine starts.
  bool& isRunning = Flag(protectionType, AntiDamageInterest::Atk) ? isPhysicalCounterRunning_ : isSkillCounterRunning_;
  return Routine2::Serial({Routine2::WaitOneFrame(), Routine2::Func([&isRunning] { isRunning = false; })});
}

void PresentationVisitor::SetHock_5A(game::Location location, Routine2Ptr routine) {
  Hock_5A[location.Index()].push_back(std::move(routine));
}

void PresentationVisitor::AddProcessingPieceCounterTrapPresentation(const SkillPtr& skill) {
  processingPieceCounterTraps_.push_back(skill);
}

void PresentationVisitor::removeProcessingPieceCounterTrapPresentation(const SkillPtr& skill) {
  // Takes out one entry, so a skill added twice must be removed twice before
  // WaitPieceCounterTrapTask ends.
  const auto found = std::ranges::find(processingPieceCounterTraps_, skill);
  if (found != processingPieceCounterTraps_.end()) processingPieceCounterTraps_.erase(found);
}

// --- the attack and the skill damage

void PresentationVisitor::SetATK_SKILL_Delay(const ModelVisitor& mVisitor) {
  constexpr double Delays[] = {0.4, 0.8, 2.5};
  // A counter and a trap together count as one obstacle. Protection plus a counter gives 2, so the
  // skill damage is due 2.5 seconds from now; with neither it is 0.4, and without skill damage no
  // delay is added.
  const int obstacles = int{HasPhysicalProtection} + int{PhysicalCounterTask || PhysicalCounterTrapTask};
  ATK_SKILL_Delay = GameTime().Time() + (mVisitor.HasSkillDamage() ? Delays[obstacles] : 0);
}

void PresentationVisitor::EndNormalATK() {
  // A time already set by SetATK_SKILL_Delay is kept.
  if (!ATK_SKILL_Delay) ATK_SKILL_Delay = GameTime().Time();
  isPhysicalCounterRunning_ = false;
}

Routine2Ptr PresentationVisitor::EndSkillCounters() {
  if (!SkillCounterTask) return Routine2::Empty();
  if (SkillCounterTask->InTime()) SkillCounterTask->Stop();
  return CompleteRunningCountetTask(AntiDamageInterest::Skill);
}

// --- waits

Routine2Ptr PresentationVisitor::WaitPieceCounterTrapTask() {
  return WaitWhile("the traps of flipped pieces", [this] { return !processingPieceCounterTraps_.empty(); });
}

Routine2Ptr PresentationVisitor::WaitPieceCounterEffects() {
  const auto isInTime = [this] {
    return std::ranges::any_of(Hock_5A,
                               [](const auto& cell) { return std::ranges::any_of(cell.second, &Routine2::InTime); });
  };
  return Routine2::Lazy([this, isInTime]() -> Steps {
    // Asked when played, so guards hooked in after this wait was built count, too; with none, not
    // even the one frame is spent.
    if (Hock_5A.empty()) return Routine2::Empty();
    return Routine2::Serial({Routine2::WaitOneFrame(), WaitWhile("the guards of flipped pieces", isInTime)});
  });
}

Routine2Ptr PresentationVisitor::WaitPhysicalCounterPresentation() {
  return WaitWhile("the counters to the attack", [this] { return isPhysicalCounterRunning_; });
}

Routine2Ptr PresentationVisitor::WaitCounterPresentation() {
  return WaitWhile("the counters", [this] { return isPhysicalCounterRunning_ || isSkillCounterRunning_; });
}

Routine2Ptr PresentationVisitor::WaitCounterPresentation2() {
  // Looks at the lanes and not at the flags. The attack's lane counts only with a Location, since
  // without a placement nothing would play it and empty it.
  return WaitWhile("the end of the counters",
                   [this] { return (Location && IsPending(PhysicalCounterTask)) || IsPending(SkillCounterTask); });
}

Routine2Ptr PresentationVisitor::WaitRevivalPresentation() {
  return WaitWhile("a revival", [this] { return IsPending(revivalTask_); });
}

Routine2Ptr PresentationVisitor::WaitReversalHealPresentation() {
  return WaitWhile("a reversal's heal", [this] { return IsPending(LastReversalHealTask); });
}

// --- the buffs of clock bombs

void PresentationVisitor::SetInvokedClockBombBuff(const SkillList& invokedBuff) {
  StageState<ClockBombBuffs>().invoked = invokedBuff;
}

SkillList PresentationVisitor::GetInvokedClockBomBuff_ThenForget() {
  // Hands the list over once; a second call gets an empty one until it is set again. It lives with
  // the stage, so another visitor can fetch it.
  return std::exchange(StageState<ClockBombBuffs>().invoked, {});
}

}  // namespace game
