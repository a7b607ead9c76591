// Auras in force show themselves on the hand of the acting side. The rules know nothing of it.
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// One template serves eleven steps that differ only in the skill type. None of them has an Exec of
// its own: what counts is whether the step takes place.
template <SkillType Type>
class HandAuraStep final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Type and owner must fit the same aura. With a WAVE aura of the other side and an own HEAL
  // aura, 1H does not take place but 2U does. An empty list gives false.
  bool HasToBeExec(const Walk& walk) const override {
    return std::ranges::any_of(walk.mVisitor.EntriedAura,
                               [&](const SkillPtr& aura) { return aura->Type() == Type && walk.IsOwn(*aura); });
  }
};

using TurnState_1H = HandAuraStep<SkillType::WAVE>;
using TurnState_1I = HandAuraStep<SkillType::BOLIDE>;
using TurnState_1J = HandAuraStep<SkillType::SHIKIORIORI>;
using TurnState_1M = HandAuraStep<SkillType::STELLARSTREAM>;
using TurnState_1O = HandAuraStep<SkillType::CELL_MODIFY>;
using TurnState_1P = HandAuraStep<SkillType::THUNDERBOLT>;
using TurnState_2R = HandAuraStep<SkillType::DEBUFF>;
using TurnState_2U = HandAuraStep<SkillType::HEAL>;
using TurnState_2V = HandAuraStep<SkillType::POISON>;
using TurnState_2W = HandAuraStep<SkillType::DRAIN>;
using TurnState_2Z = HandAuraStep<SkillType::DAMAGE>;

// Any aura of either side.
class TurnState_2B final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Neither type nor owner is asked, so whenever one of the steps above takes place, the condition
  // of this one holds as well.
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.EntriedAura.empty(); }
};

}  // namespace

// The aliases name distinct types, as each has its own skill type, so every step gets an entry of
// its own.
void AddHandAuraSteps(StepTable& steps) {
  steps.Add<TurnState_1H>(Step::S1H);
  steps.Add<TurnState_1I>(Step::S1I);
  steps.Add<TurnState_1J>(Step::S1J);
  steps.Add<TurnState_1M>(Step::S1M);
  steps.Add<TurnState_1O>(Step::S1O);
  steps.Add<TurnState_1P>(Step::S1P);
  steps.Add<TurnState_2B>(Step::S2B);
  steps.Add<TurnState_2R>(Step::S2R);
  steps.Add<TurnState_2U>(Step::S2U);
  steps.Add<TurnState_2V>(Step::S2V);
  steps.Add<TurnState_2W>(Step::S2W);
  steps.Add<TurnState_2Z>(Step::S2Z);
}

}  // namespace game
