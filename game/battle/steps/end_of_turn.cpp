// The turn ends: mana, the board's special cells, clocks and ice, and what bounced pieces leave behind.
#include <limits>

#include "game/battle/board/board.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/bounce_service.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Mana and collapses, also when a side is beaten.
class ResourceStep final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Auras are left out here, whatever CanInvoke would say about them.
  bool Fires(const Skill& skill, const Walk& walk) const override { return !skill.IsAura() && walk.CanInvoke(skill); }
  // A skill that is not kept ends once it has fired, so it cannot pay out again in a later turn.
  void After(Skill& skill, const Walk& walk) const override { KillUnlessKept(skill, walk); }
};
using TurnState_9M = ResourceStep;
using TurnState_9N = ResourceStep;

// Changes the board's cells. Skills that cells have given come last.
class TurnState_10A final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Collect comes first, so the invoked list is filled even when the acting side turns out to be
    // beaten and the step is skipped. 10B asks in the opposite order.
    return Collect(walk) && walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL);
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // A skill that is not kept passes only if it was nearly invoked. Prevented skills are held
    // back in both cases.
    return (skill.IsKeep() || walk.WasNearlyInvoked(skill)) && !walk.mVisitor.IsPrevented(skill) &&
           walk.CanInvoke(skill);
  }
  void Sort(SkillList& skills, const Walk& walk) const override {
    walk.routing.SortAsInvokedOrder_10A(skills);
    // Moves the skills with CELL anywhere in their name to the end. The partition is stable, so
    // the invoked order survives within both groups: A, CELL_B, C, CELL_D becomes A, C, CELL_B,
    // CELL_D.
    std::ranges::stable_partition(
        skills, [](const SkillPtr& skill) { return skill->Name().find("CELL") == std::string::npos; });
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
};

// Turns clocks forward and back.
class TurnState_10D final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // Beyond being invokable, the skill must have been invoked before and still be alive.
    return !walk.mVisitor.IsDead(skill) && walk.WasInvoked(skill) && walk.CanInvoke(skill);
  }
  void Sort(SkillList& skills, const Walk&) const override {
    // Lower priorities go first, and equal ones keep their order. Priorities 2, 1, 2 give the 1,
    // then the first 2, then the second.
    std::ranges::stable_sort(skills, {},
                             [](const SkillPtr& skill) { return SkillUtils::GetHasteDelayPriority(*skill); });
  }
  void After(Skill& skill, const Walk& walk) const override {
    // Only primary skills end after one use; the others are left alive by this step.
    if (skill.IsPrimary()) walk.mVisitor.Kill(skill);
  }
};

// Clocks run. When one is over its skill ends, fires in a later draw, bounces its piece, or turns it into another.
class TurnState_10B final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // If either side is beaten, Collect is not reached and no clock runs.
    return walk.AreBothAlive(DamageCalculationContext::CALUCULATE_ALL) && Collect(walk);
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // Watchers without a limit have no clock to run, so they are filtered out before Exec.
    return SkillUtils::IsClockWatcher(skill) && TurnsLeft(skill, walk) != Unlimited &&
           !walk.mVisitor.IsPrevented(skill) && walk.CanInvoke(skill);
  }
  void After(Skill& watcher, const Walk& walk) const override {
    // Looks at the duration after the watcher has fired. At 0 a bounce is noted, at 1 nothing
    // happens yet. Watchers that are bounces themselves are left out. The bounce is only set here;
    // Exec invokes it once all watchers have fired.
    if (watcher.Type() != SkillType::BOUNCE && SkillUtils::IsLifeTimeWatcherSkill(watcher) &&
        TurnsLeft(watcher, walk) == 0) {
      BounceService::FindAndSet(BounceType::CountDown, watcher, walk.routing);
    }
  }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    // Cleared before Fire, so that the loop below sees only the pieces that changed in this
    // execution and does not handle earlier ones twice.
    mVisitor.MetamorphosisInfos.clear();
    Fire(walk);
    // Must follow Fire, because it is After that sets these bounces, one watcher at a time.
    BounceService::Invoke(BounceType::CountDown, walk.routing);
    for (const GenerativeInfo& metamorphosis : mVisitor.MetamorphosisInfos) {
      // The watcher of a piece that has turned into another is taken off the invoked list. It is
      // matched by id, not by pointer.
      std::erase_if(walk.Invoked(step),
                    [&](const SkillPtr& watcher) { return watcher->UqId() == metamorphosis.OriginalSkill->UqId(); });
      const SkillPtr& skill = metamorphosis.GeneratedSkill_Primary;
      // The new piece may have no primary skill. If it has a fire wall, that is invoked at once
      // instead of waiting for a step of its own.
      if (skill && skill->Type() == SkillType::FIRE_WALL) walk.Invoke(skill);
    }
  }

 private:
  // The largest int marks a clock that never runs out; Fires compares with it.
  static constexpr int Unlimited = std::numeric_limits<int>::max();
  static int TurnsLeft(const Skill& watcher, const Walk& walk) {
    return walk.mVisitor.ClockSkillWatcherRegistry.GetDuration(watcher);
  }
};

// The next action begins from what this one has left.
class TurnState_10F final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    // Done in a pass as well. Only the protection values below are skipped then.
    mVisitor.Registries.BackstageSenkiRegistry.Reset();
    if (!mVisitor.IsPassTraverse()) {
      // The piece triggers are removed before the two values are computed again, so the new values
      // no longer count them.
      walk.routing.PCHelper().RemovePieceTriggerSkills(mVisitor);
      mVisitor.AntiDamageSkillService.UpdateProtectionCounterValue();
      mVisitor.AntiDamageSkillService.UpdateDamageVanishingValue();
    }
    // Handles the bounces of both sides, the opponent's first. 6L adds to the opponent's list
    // while the pieces are being flipped.
    for (const SkillList* bounced :
         {&walk.routing.Invoked_BounceSkills_Opponent, &walk.routing.Invoked_BounceSkills_Self}) {
      for (const SkillPtr& skill : *bounced) RemoveBouncedPiece(*skill, walk);
    }
  }

 private:
  static void RemoveBouncedPiece(const Skill& bounce, const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    // Its skills no longer stand there: what is back in the hand fires nothing more.
    const auto info = std::ranges::find(mVisitor.BounceInfos, &bounce,
                                        [](const BounceInfo& bounced) { return bounced.bounceSkill.get(); });
    if (info == mVisitor.BounceInfos.end() || !info->bounceSkillLocation) return;
    const Location place = *info->bounceSkillLocation;
    // The cell is emptied only if nothing was summoned or revived there in this action. Otherwise
    // the newcomer would vanish from the board along with the old card.
    if (!HasNewPiece(place, mVisitor)) mVisitor.Board.GetCellByLocation(place).RegisterCard(nullptr);

    // A piece with several skills gives each a postfix on a common id. Trimming both sides of the
    // comparison finds them all, so every part ends with the piece and not just the one that
    // bounced.
    const std::string uqId = SkillUtils::TrimCompositeSkillUqIDPostfix(bounce.UqId());
    for (const SkillPtr& skill : walk.machine.AllSkills) {
      if (SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId()) != uqId) continue;
      mVisitor.Kill(*skill);
      // Parts that are not primary also leave the waiting list of S4E.
      if (!skill->IsPrimary()) Remove(walk.Waiting(Step::S4E), *skill);
    }
    // Needs the trimmed id, the one that all parts of the piece share.
    mVisitor.Registries.TwinSkillSelectionRegistry.UnregisterSelectedTwinChild(uqId);
  }

  // Summoned or revived in this action.
  static bool HasNewPiece(Location place, const ModelVisitor& mVisitor) {
    // Infos without a target cell are passed over before their location is read.
    const auto isThere = [&](const auto& info) { return info.TargetCell && info.TargetCell->Location() == place; };
    return std::ranges::any_of(mVisitor.SummonInfos, isThere) || std::ranges::any_of(mVisitor.RevivalInfos, isThere);
  }
};

// Ice melts. Invoked: the skills that have thawed.
class TurnState_10E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return walk.AreBothAlive(DamageCalculationContext::CALUCULATE_ALL);
  }
  void Exec(const Walk& walk) const override {
    // Replaces the invoked list with what ProcessIce returns, even if that is empty, so no skills
    // from an earlier turn remain in it.
    walk.Invoked(step) = walk.mVisitor.SkillLocationRegistry.ProcessIce(walk.mVisitor, walk.machine, walk.Side());
  }
};

}  // namespace

// S9M and S9N are two instances of ResourceStep, so a change in that class affects both.
void AddEndOfTurnSteps(StepTable& steps) {
  steps.Add<TurnState_9M>(Step::S9M);
  steps.Add<TurnState_9N>(Step::S9N);
  steps.Add<TurnState_10A>(Step::S10A);
  steps.Add<TurnState_10B>(Step::S10B);
  steps.Add<TurnState_10D>(Step::S10D);
  steps.Add<TurnState_10E>(Step::S10E);
  steps.Add<TurnState_10F>(Step::S10F);
}

}  // namespace game
