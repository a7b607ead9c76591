// The flips are over. Skills that answer the attack as a whole: conversions, summons, revivals, elements, wedges,
// protections.
#include "game/battle/board/board.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Fires kept skills, and those that were invoked in this walk.
class InvokedSkillStep : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // CanInvoke has the last word in both cases. A kept skill that cannot be invoked at the moment
  // stays silent, and a skill that is neither kept nor invoked is turned down before CanInvoke is
  // asked.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasInvoked(skill)) && walk.CanInvoke(skill);
  }
};

// Adds to the attack.
class TurnState_6M final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Which skills fire is left to the rule of SkillStep; this step adds only the clearing away of
  // spent ones.
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
};

// Turns the attack into another kind of damage.
class TurnState_6G final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // A skill that was already invoked passes without another look at CanStart. Only a primary skill
  // that was not invoked has to be able to start now.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return walk.WasInvoked(skill) || (skill.IsPrimary() && walk.CanStart(skill));
  }
  // A primary skill is not killed here but registered for killing at END, so it is still there for
  // the steps in between. The registration takes a shared pointer while this method gets a plain
  // reference, hence shared_from_this.
  void After(Skill& skill, const Walk& walk) const override {
    if (skill.IsPrimary()) walk.machine.RegisterKillingSkill(Step::END, skill.shared_from_this());
  }
};

// The attack may vanish.
class TurnState_6H final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override { RenewVanishing(walk, DmgType::ATK); }
};

// Summons. The skills of the new pieces count as invoked.
class TurnState_5H final : public InvokedSkillStep {
 public:
  using InvokedSkillStep::InvokedSkillStep;

 protected:
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder(skills); }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
  // The list is emptied first because the loop below takes everything in it: summons left from
  // before would enter Invoked_AllSkills a second time. A piece without a primary skill adds
  // nothing.
  void Exec(const Walk& walk) const override {
    walk.mVisitor.SummonInfos.clear();
    Fire(walk);
    for (const GenerativeInfo& summon : walk.mVisitor.SummonInfos) {
      if (summon.GeneratedSkill_Primary) walk.routing.Invoked_AllSkills.push_back(summon.GeneratedSkill_Primary);
    }
  }
};

// Revivals. Lasting skills and traps of the pieces that come back work again.
class TurnState_6I final : public InvokedSkillStep {
 public:
  using InvokedSkillStep::InvokedSkillStep;

 protected:
  // The simulation test stands first, so nothing is collected while a placement is only tried out.
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsSimulation() && Collect(walk); }
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder(skills); }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }

  void Exec(const Walk& walk) const override {
    std::vector<RevivalInfo>& revivals = walk.mVisitor.RevivalInfos;
    const std::size_t earlier = revivals.size();  // in a pass this step may come twice
    Fire(walk);
    // RevivalInfos is not cleared here, unlike SummonInfos in TurnState_5H. If it held two entries
    // and Fire adds one, earlier is 2 and only index 2 is handled; a start at 0 would revive the
    // first two again. The ice is renewed for a piece without a primary skill, too.
    for (std::size_t i = earlier; i < revivals.size(); ++i) {
      if (revivals[i].RevivedSkill_Primary) Revive(revivals[i], walk);
      RenewIce(*revivals[i].TargetCell, walk);
    }
  }

 private:
  static void Revive(RevivalInfo& revival, const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    // The twin or alterna child is written back into the record, so the lines below and later
    // readers of the record deal with the same skill.
    if (IsAlternaSkill(*revival.RevivedSkill_Primary)) {
      revival.OverrideRevivedSkill_Primary(
          ToTwinOrAlternaChildWithInvocation(revival.RevivedSkill_Primary, walk.routing, mVisitor, walk.battle));
    }
    const SkillPtr skill = revival.RevivedSkill_Primary;
    // Asked once, before the skill is started or killed, so the decision about the desire skill
    // further down does not depend on what either has changed.
    const bool canStart = walk.CanStart(*skill);
    if (LivesOn(*skill, canStart)) {
      Start(skill, walk);
    } else {
      mVisitor.Kill(*skill);
    }
    // This rests on canStart, not on LivesOn. A skill that works only once is killed above and
    // still gets its entry if it has a location, while a metamorphosis that lives on without being
    // able to start gets none.
    if (!canStart) return;
    if (const std::optional<Location> location = mVisitor.GetSkillLocation(*skill)) {
      mVisitor.Registries.DesireService(walk.Side()).AddInvokedDesireSkill(*skill, *location);
    }
  }

  // Auras never live on, even kept ones, nor do skills that are neither kept nor traps. A kept
  // skill with canStart false lives on only if its definition is a metamorphosis and not the root
  // of one; with canStart true the definition does not matter.
  static bool LivesOn(const Skill& skill, bool canStart) {
    if (skill.IsAura() || (!skill.IsKeep() && !skill.IsTrap())) return false;
    const ISkillDef& definition = *skill.SkillDef();
    return canStart || (definition.IsMetamorphosis && !definition.IsMetamorphosisRoot);
  }

  // Does for a revived skill what TurnState_4C does for a placed one: activity reset, watchers,
  // entry in Invoked_AllSkills, then the branch by kind. A change to one of them probably concerns
  // the other.
  static void Start(const SkillPtr& skill, const Walk& walk) {
    ModelVisitor& mVisitor = walk.mVisitor;
    if (skill->IsTrap()) mVisitor.TrapComboStatusManager.RepairTrap(*skill);
    mVisitor.ForceResetActivity(*skill);
    // Only a BUFF that comes back during a clock bomb traverse is entered for S2D. In other walks,
    // and for other types, the lines below are all that happens.
    if (mVisitor.IsClockBombTraverse && skill->Type() == SkillType::BUFF) {
      walk.machine.RegisterInvokingSkill(Step::S2D, skill);
    }
    walk.battle.CreateWedgeConsumerIfNeed(*skill, mVisitor, walk.routing);
    walk.battle.CreateLifeTimeWatcherIfNeed(*skill, mVisitor, walk.Side());
    walk.battle.CreateClockBombWatcherIfNeed(*skill, mVisitor);
    walk.routing.Invoked_AllSkills.push_back(skill);

    // A composite is invoked at once. A skill without multiple interests can pass both inner
    // tests: it is registered if it is a chakra, and invoked if it is a damage field. One with
    // multiple interests is registered for them, unless it is a clock bomb, which gets nothing
    // more here.
    if (SkillUtils::IsCompositeSkill(*skill)) {
      skill->Invoke(mVisitor, walk.battle);  // its parts live on
    } else if (!IsMultipleAntiDamageInterest(*skill)) {
      if (IsChakra(*skill)) mVisitor.AntiDamageSkillRegistry.Register(skill);
      if (SkillUtils::IsDamageFieldSkill(*skill)) walk.Invoke(skill);
    } else if (!SkillUtils::IsClockBombSkill(*skill)) {
      walk.battle.RegisterMultipleInterest(skill, mVisitor);
    }
  }

  // Ice on the cell takes hold of the new piece as well.
  static void RenewIce(const GameBoardCellModel& cell, const Walk& walk) {
    // The time is read before the ice is removed, as SetIce needs it afterwards. The new ice gets
    // the time that was left: with 2 remaining it is set again with 2, so a revival does not
    // prolong it. At 0 or less there is no ice to renew. The side handed over is the opposite of
    // the cell's region.
    SkillLocationRegistry& locations = walk.mVisitor.SkillLocationRegistry;
    const int time = locations.GetIceTime(cell);
    if (time <= 0) return;
    locations.RemoveIce(cell.Location());
    locations.SetIce(walk.mVisitor, walk.battle, cell.Location(), BattleUtils::Invert(cell.Region()), time);
  }
};

// Elements. Resonances strike last, with all that the others have acquired.
class TurnState_6P final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // The same rule as in InvokedSkillStep, except that WasNearlyInvoked takes the place of
  // WasInvoked.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasNearlyInvoked(skill)) && walk.CanInvoke(skill);
  }
  // The partition is stable, so the order inside both groups is kept. From TRI a, other b, MONO c,
  // other d it makes b, d, a, c.
  void Sort(SkillList& skills, const Walk&) const override {
    std::ranges::stable_partition(skills, [](const SkillPtr& skill) {
      return skill->Type() != SkillType::RESONANCE_MONO && skill->Type() != SkillType::RESONANCE_TRI;
    });
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk, step); }
};

// Stellar streams, once in each turn. The draw ends with this step, too.
class TurnState_5Q final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Only kept skills come into question; having been invoked in this walk is no substitute. The
  // list of streams already flown is that of the acting side, and a skill found there is turned
  // down even though it could be invoked.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    if (!skill.IsKeep() || !walk.CanInvoke(skill)) return false;
    const auto& flown = walk.mVisitor.Registries.StellarStreamService.InvokedSkills(walk.Side());
    return std::ranges::none_of(flown, [&](const auto& invoked) { return *invoked.Skill == skill; });
  }
};

// Horoscopes
class TurnState_5R final : public InvokedSkillStep {
 public:
  using InvokedSkillStep::InvokedSkillStep;

 protected:
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
};

using TurnState_5N = InvokedSkillStep;  // burst barriers

// Brakes
class TurnState_5L final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void After(Skill& skill, const Walk& walk) const override { KillUnlessKept(skill, walk); }
};

// Wedges
class TurnState_6K final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // One of the four grounds is enough, but CanInvoke must agree as well. Auras are let in by name
  // here, which InvokedSkillStep does not do.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsAura() || skill.IsKeep() || skill.IsPrimary() || walk.WasNearlyInvoked(skill)) &&
           walk.CanInvoke(skill);
  }
  // Wedges have an order of their own, not the one that summons and revivals use.
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder_6K(skills); }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
};

// Protections: of the other side against all, and of the acting side against skills and fire.
class TurnState_5K final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Both calls have to run, because each registers protections for this step. Their results are
  // therefore stored before they are joined: with the calls themselves on both sides of the ||, a
  // hit on the other side would leave the own side unregistered.
  bool HasToBeExec(const Walk& walk) const override {
    const auto register_ = [&](const GuardFilter& protections) {
      return walk.routing.PCHelper().RegisterInvokable(protections, walk.Waiting(step), walk.routing, walk.mVisitor);
    };
    const bool other = register_(OfOtherSide(walk));
    const bool own = register_(OfOwnSide(walk));
    return other || own;
  }
  // Uses the same two filters as HasToBeExec, so what is invoked is what was registered. The cell
  // heal was frozen at 3H; it is frozen again, under the key with protection, only after the
  // protections of both sides have been invoked.
  void Exec(const Walk& walk) const override {
    walk.routing.PCHelper().Invoke(OfOtherSide(walk), walk.mVisitor, walk.machine);
    walk.routing.PCHelper().Invoke(OfOwnSide(walk), walk.mVisitor, walk.machine);
    FreezeAgain(walk, WithProtection(ToSkillAntiHeal(DmgType::CELL_HEAL)));
  }

 private:
  // The two filters differ only in side and interest; the rest is fixed here, so they cannot drift
  // apart.
  static GuardFilter Protections(Region side, AntiDamageInterest interest) {
    return {side, interest, AntiDamageTriggerType::Whole, AntiDamageType::PROTECTION, SkillCategory::NORMAL};
  }
  static GuardFilter OfOtherSide(const Walk& walk) { return Protections(walk.OtherSide(), AntiDamageInterest::Any); }
  static GuardFilter OfOwnSide(const Walk& walk) { return Protections(walk.Side(), AntiDamageInterest::SkillFire); }
};

// The barrier takes what it can of the attack.
class TurnState_5O final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  void Exec(const Walk& walk) const override { ConsumeBarrier(walk, walk.OtherSide(), DmgType::ATK); }
};

}  // namespace

// The classes above lie in an unnamed namespace and can be reached only through this table. A new
// step does nothing until it has a line here.
void AddGuardSteps(StepTable& steps) {
  steps.Add<TurnState_5H>(Step::S5H);
  steps.Add<TurnState_5K>(Step::S5K);
  steps.Add<TurnState_5L>(Step::S5L);
  steps.Add<TurnState_5N>(Step::S5N);
  steps.Add<TurnState_5O>(Step::S5O);
  steps.Add<TurnState_5Q>(Step::S5Q);
  steps.Add<TurnState_5R>(Step::S5R);
  steps.Add<TurnState_6G>(Step::S6G);
  steps.Add<TurnState_6H>(Step::S6H);
  steps.Add<TurnState_6I>(Step::S6I);
  steps.Add<TurnState_6K>(Step::S6K);
  steps.Add<TurnState_6M>(Step::S6M);
  steps.Add<TurnState_6P>(Step::S6P);
}

}  // namespace game
