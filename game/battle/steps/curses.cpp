// Curses hurt the cursed side at the beginning of its turns. Placements and auras leave them at step 2M.
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Auras add a new curse in each turn.
class TurnState_2N final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  void Exec(const Walk& walk) const override {
    Sort(walk.Invoked(step), walk);
    for (const SkillPtr& aura : walk.Invoked(step)) walk.machine.RegisterInvokingSkill(Step::S2M, aura->Clone());
  }
};

// Curses strike. One that chooses its cards has a single chance, in the first turn of the side at which it aims.
class TurnState_2M final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    if (walk.mVisitor.IsGimmickTurn()) return false;
    const bool any = Collect(walk);
    DropPicking(walk, false);
    return any;
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return !walk.mVisitor.IsDead(skill) && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    Fire(walk);
    walk.mVisitor.CurseExtractor.UpdateInvokedCurseSkills(walk.machine);
    DropPicking(walk, true);
  }

 private:
  // Those that have struck in this walk, or those that could not.
  void DropPicking(const Walk& walk, bool thatStruck) const {
    std::erase_if(walk.Waiting(step), [&](const SkillPtr& curse) {
      if (!IsPickingCurse(*curse) || !IsAimedAtTurnOf(*curse, walk.Side())) return false;
      const bool struck = std::ranges::any_of(walk.Invoked(step), [&](const SkillPtr& other) {
        return other->UqId() == curse->UqId() && other->IsPrimary() == curse->IsPrimary();
      });
      if (struck != thatStruck) return false;
      walk.mVisitor.Kill(*curse);
      return true;
    });
  }
};

// What the curses have done.
class TurnState_2P final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.Invoked(Step::S2M).empty(); }
  void Exec(const Walk& walk) const override {
    Freeze(walk, {DmgType::CURSE_WITH_PROTECTION});
    if (!walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL)) walk.routing.QuitTraverse = true;
    Counter(walk, DmgType::CURSE);
    Chakra(walk, DmgType::CURSE_CHAKRA);
    CounterChakra(walk, DmgType::CURSE_CHAKRA, AntiDamageInterest::Curse);
  }
};

using TurnState_2Y = HolderStep;  // counters against curses

// Skills of a placement that curse.
class CurseStep : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    if (!walk.IsOwn(skill) || walk.mVisitor.IsDead(skill)) return false;
    return ((skill.IsSummonedSkill || skill.IsKeep()) && walk.CanStart(skill)) || walk.WasInvoked(skill) ||
           walk.mVisitor.IsInvokedCompositeChild(skill);
  }
  void After(Skill& skill, const Walk& walk) const override {
    if (skill.IsKeep() && SkillUtils::IsLifeTimeClockSkill(skill)) StartByDefault(skill);
    KillIfSpent(skill, walk, step);
  }
};

// Leaves a curse for the coming turns.
class TurnState_5I final : public CurseStep {
 public:
  using CurseStep::CurseStep;

 protected:
  void Exec(const Walk& walk) const override {
    Sort(walk.Invoked(step), walk);
    for (const SkillPtr& skill : walk.Invoked(step)) {
      const SkillPtr curse = skill->Clone();
      walk.mVisitor.ForceResetActivity(*curse);
      if (SkillUtils::IsSelfCursedSkill(*curse)) FreezeToggle(walk.mVisitor, *curse, *skill);
      walk.machine.RegisterInvokingSkill(Step::S2M, curse);
      After(*skill, walk);
    }
  }
};

using TurnState_9D = CurseStep;  // moves curses to other cards

}  // namespace

void AddCurseSteps(StepTable& steps) {
  steps.Add<TurnState_2M>(Step::S2M);
  steps.Add<TurnState_2N>(Step::S2N);
  steps.Add<TurnState_2P>(Step::S2P);
  steps.Add<TurnState_2Y>(Step::S2Y);
  steps.Add<TurnState_5I>(Step::S5I);
  steps.Add<TurnState_9D>(Step::S9D);
}

}  // namespace game
