/*
 * Fires the combo skills of cards that stand at the tail of a flip line. The check of 4E picks one
 * combo and appends it to Invoked_Combos; Exec of 4E and the filter of 4F then take the back of
 * that list as the current combo, so the check has to run before them. 4E also sets up the combo
 * bounces that 4G sets off before it kills the skills that end there. GetInvokableCombos runs the
 * same search without a limit and without marking anything as found.
 */
#include "game/battle/steps/combos.h"

#include "game/battle/board/cell.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/bounce_service.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// FLines is used here without a null test, so both ways into FindCombos check it first. A skill
// without a location counts as not standing at a tail.
bool StandsAtTail(const Skill& skill, const ModelVisitor& mVisitor) {
  const std::optional<Location> location = mVisitor.GetSkillLocation(skill);
  return location && std::ranges::any_of(mVisitor.FLines->Lines(),
                                         [&](const FlipLine& line) { return line.Tail->Location() == *location; });
}

// An alternating combo that has fired is replaced by its half, whose uqid contains its own.
bool HasHalfIn(const Skill& skill, const SkillList& combos) {
  return std::ranges::any_of(
      combos, [&](const SkillPtr& other) { return other->UqId().find(skill.UqId()) != std::string::npos; });
}

// Returns at most the given number of combos, in the order in which they wait at S4E. With 1, the
// loop ends on the turn after the first hit.
SkillList FindCombos(const RoutingVisitor& routing, const ModelVisitor& mVisitor, std::size_t most) {
  SkillList combos;
  for (const SkillPtr& skill : routing.StateMachine.GetSkills(Step::S4E)) {
    if (combos.size() == most) break;
    if (HasSkill(routing.Invoked_Combos, *skill) || HasSkill(combos, *skill)) continue;
    if (mVisitor.IsDead(*skill) || mVisitor.IsPrevented(*skill) || !StandsAtTail(*skill, mVisitor)) continue;
    if (!mVisitor.TrapComboStatusManager.IsComboActive(*skill)) continue;
    // Once 4E has put a half in place of its combo, HasSkill no longer finds the combo itself.
    // Without this test the combo could be chosen again.
    if (IsAlternaSkill(*skill) && (HasHalfIn(*skill, routing.Invoked_Combos) || HasHalfIn(*skill, combos))) continue;
    if (CanStartAsCombo(*skill, routing, mVisitor)) combos.push_back(skill);
  }
  return combos;
}

// One combo at a time. Runs also where a placement is only tried out, to find out which combos would fire.
class TurnState_4E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // This check changes state: the combo it finds goes into Invoked_Combos at once, so a second
  // call would pass over it and look for the next. The test of FLines has to stand before
  // FindCombos.
  bool HasToBeExec(const Walk& walk) const override {
    if (walk.Waiting(step).empty() || walk.Invoked(Step::S4C).empty() || !walk.mVisitor.FLines) return false;
    const SkillList next = FindCombos(walk.routing, walk.mVisitor, 1);
    Append(walk.routing.Invoked_Combos, next);
    return !next.empty();
  }

  // Relies on the check having just appended a combo, since back() needs a list that is not empty.
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    SkillPtr combo = walk.routing.Invoked_Combos.back();
    // The location is looked up for the combo itself, before a half may take its place.
    if (const std::optional<Location> location = mVisitor.GetSkillLocation(*combo)) {
      mVisitor.InvokedComboLoc.push_back(*location);
    }
    mVisitor.Registries.ComboInvokeCounter(walk.Side()).ComboInvoked();
    // A simulation gets as far as the location and the counter. It makes no half and registers no
    // sacrifice or bounce, and the combo stays in the list as it was found.
    if (mVisitor.IsSimulation()) return;

    if (IsAlternaSkill(*combo)) {
      combo = ToTwinOrAlternaChildWithInvocation(combo, walk.routing, mVisitor, walk.machine);
      if (combo->IsNull()) return;  // its half could not be made; the combo itself stays in the list, and is over
      // 4F compares against the back of this list, so it has to hold the half that really acts.
      walk.routing.Invoked_Combos.back() = combo;
    }
    walk.machine.CreateWedgeConsumerIfNeed(*combo, mVisitor, walk.routing);
    walk.Invoked(step).push_back(combo);
    walk.routing.Invoked_AllSkills.push_back(combo);
    if (SkillUtils::IsCompositeSkill(*combo)) walk.Invoke(combo);  // brings its parts into play
    if (combo->SkillDef()->HasSacrifice) {
      mVisitor.RegisterSacrifice(*combo, Sacrifice::Calc(*combo, mVisitor.Deck_self));
    }
    // The bounce is prepared here and set off by 4G with the same BounceType::Combo.
    BounceService::FindAndSet(BounceType::Combo, *combo, walk.routing);
    mVisitor.AddSkillInvokeTimes(*combo);
  }
};

// What the combo does for the placement itself: buffs, more HP, penetration.
class TurnState_4F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // The test for an empty list comes before Collect because Fires takes the back of that list.
  bool HasToBeExec(const Walk& walk) const override {
    return !walk.Waiting(step).empty() && !walk.routing.Invoked_Combos.empty() && Collect(walk);
  }
  // A simple combo is matched by its address, so a clone with the same uqid does not fire. Of a
  // composite combo the first part that is a BUFF or PENETRATE fires: with the parts DAMAGE, BUFF,
  // PENETRATE it is the BUFF alone.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    const SkillPtr& combo = walk.routing.Invoked_Combos.back();
    if (!combo->IsComposite()) return &skill == combo.get();
    for (const SkillPtr& part : walk.mVisitor.GetInvokedCompositeChildSkills(*combo)) {
      if (part->Type() == SkillType::BUFF || part->Type() == SkillType::PENETRATE) return &skill == part.get();
    }
    return false;
  }
};

// The attack of the piece is complete.
class TurnState_4G final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // On a pass the bounces and the killing are all that happens. Otherwise the buffs of the placed
  // piece are registered and the penetrate flag is fixed before the ending skills are killed.
  // Defeat is tested last, and here just for a registered sacrifice, which may come from a combo
  // in 4E.
  void Exec(const Walk& walk) const override {
    BounceService::Invoke(BounceType::Combo, walk.routing);
    if (walk.mVisitor.IsPassTraverse()) return KillSkills(walk);

    walk.mVisitor.RegisterPlacedPieceBuffDebbuff();
    walk.mVisitor.FixPenetrateFlag();
    KillSkills(walk);
    if (walk.mVisitor.IsRegisteredSacrifice()) walk.StopIfDefeated(DamageCalculationContext::CALUCULATE_ALL);
  }

 private:
  // A keep skill that is not composite survives while it is started or frozen, and so does a
  // waiting aura. Survivors remain in the list and are judged again when this step next runs; the
  // dead are removed from it.
  void KillSkills(const Walk& walk) const {
    const ModelVisitor& mVisitor = walk.mVisitor;
    SkillList& ending = walk.machine.Killing(step);
    for (const SkillPtr& skill : ending) {
      const bool stays =
          skill->IsKeep() && !skill->IsComposite() && (mVisitor.IsStarted(*skill) || mVisitor.IsFrozen(*skill));
      if (!stays && !mVisitor.IsWaitingAura(*skill)) walk.mVisitor.Kill(*skill);
    }
    std::erase_if(ending, [&](const SkillPtr& skill) { return mVisitor.IsDead(*skill); });
  }
};

}  // namespace

// Leaves Invoked_Combos untouched, so it can be asked repeatedly. Without flip lines the answer is
// an empty list.
SkillList GetInvokableCombos(const RoutingVisitor& routing, const ModelVisitor& mVisitor) {
  return mVisitor.FLines ? FindCombos(routing, mVisitor, SIZE_MAX) : SkillList{};
}

void AddComboSteps(StepTable& steps) {
  steps.Add<TurnState_4E>(Step::S4E);
  steps.Add<TurnState_4F>(Step::S4F);
  steps.Add<TurnState_4G>(Step::S4G);
}

}  // namespace game
