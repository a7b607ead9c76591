// Before the acting side places: mana, souls, orders, zones, and guards that answer the curses and bombs of the draw.
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Auras in force, of either side: their own conditions decide in whose turn they act.
template <SkillType Type, bool OnlyFirst = false>
class AuraStep : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    SkillList& skills = walk.Invoked(step);
    skills = Select(walk.mVisitor.EntriedAura,
                    [&](const Skill& aura) { return aura.Type() == Type && walk.CanInvoke(aura); });
    if (OnlyFirst && skills.size() > 1) skills.resize(1);
    return !skills.empty();
  }
  void Exec(const Walk& walk) const override { walk.InvokeAll(walk.Invoked(step)); }
};

// Undead
class TurnState_1A final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder_6A(skills); }
};

using TurnState_1B = SkillStep;  // resists
using TurnState_1C = AuraStep<SkillType::MANALIZE>;

// A pass shows it without effect.
class TurnState_1D final : public AuraStep<SkillType::HUKASETSUGETSU> {
 public:
  using AuraStep::AuraStep;

 protected:
  void Exec(const Walk& walk) const override {
    if (!walk.mVisitor.IsPassTraverse()) AuraStep::Exec(walk);
  }
};

// Opens the souls of a side for its first soul consumer.
class TurnState_1F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
  void Exec(const Walk& walk) const override {
    const Skill& skill = *walk.Invoked(step).front();
    const SkillEffect& effect = *skill.Effect();
    if (effect.Type() != SkillType::SOUL_CONSUMER) return;
    walk.mVisitor.Registries.SoulRegistry.Initialize(walk.Side(), skill.UqId(), effect.MaxSoul(), effect.FlipPower());
  }
};

// Damage fields of auras. Fields of other skills that will act in the placement are shown as well.
class TurnState_1G final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    if (walk.mVisitor.IsPassTraverse()) return false;
    return Collect(walk) ||
           std::ranges::any_of(walk.Waiting(Step::S3K), [&](const SkillPtr& skill) { return walk.CanInvoke(*skill); });
  }
};

// Orders
class TurnState_1K final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
};

// A turn begins without an element of its own.
class TurnState_1L final : public AuraStep<SkillType::ELEMENTALZONE, true> {
 public:
  using AuraStep::AuraStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    walk.mVisitor.Registries.ElementalZoneService.ResetElement();
    return !walk.mVisitor.IsPassTraverse() && AuraStep::HasToBeExec(walk);
  }
};

using TurnState_1N = AuraStep<SkillType::HOROSCOPE, true>;

}  // namespace

void AddDrawResourceSteps(StepTable& steps) {
  steps.Add<TurnState_1A>(Step::S1A);
  steps.Add<TurnState_1B>(Step::S1B);
  steps.Add<TurnState_1C>(Step::S1C);
  steps.Add<TurnState_1D>(Step::S1D);
  steps.Add<TurnState_1F>(Step::S1F);
  steps.Add<TurnState_1G>(Step::S1G);
  steps.Add<TurnState_1K>(Step::S1K);
  steps.Add<TurnState_1L>(Step::S1L);
  steps.Add<TurnState_1N>(Step::S1N);
}

}  // namespace game
