// Effects that curse hand cards, move curses to the other side, and protect against them.
#include <algorithm>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/method_groups.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/curse_extractor.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// A curse names who chooses its cards and what they suffer.
CalcMethodPtr CurseMethod(CalcMethodPtr cards, CalcMethodPtr damage) {
  // The order is fixed: the cards come first and the damage second. Curse and ShiftCurse read the
  // group by these indexes.
  return std::make_shared<IndependentCalcMethodGroup>(std::vector{std::move(cards), std::move(damage)});
}

// Copies the condition, so the new skill has its own. A skill without a TargetTurn gives null.
SkillConditionPtr TargetTurnOf(const Skill& skill) {
  const TargetTurn* condition = SkillUtils::GetCondition<TargetTurn>(skill);
  return condition ? std::make_shared<TargetTurn>(*condition) : nullptr;
}

class Curse final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::CURSE; }

  // A picking curse chooses its cards now and leaves a skill behind for each of them; another
  // curse strikes the single card that its picker names. Both ways end in the same registration of
  // the damage.
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    const auto* group = dynamic_cast<const IndependentCalcMethodGroup*>(&method);
    if (!group) return;
    const CalcMethod& picker = *(*group)[0];
    const CalcMethodPtr& damageMethod = (*group)[1];

    BattleCardList targets;
    if (IsPickingCurse(*skill)) {
      targets = picker.Cards(mVisitor, *skill, {});
      // Each card keeps a curse of its own, which strikes whenever curses are displayed.
      for (const BattleCardPtr& card : targets) {
        // The new skill shares definition, effect and damage method with this one and differs in
        // its picker, which is fixed to one card. Three targets put three skills into S2M, each
        // working out its damage again when it fires.
        stateMachine.RegisterInvokingSkill(
            Step::S2M,
            std::make_shared<Skill>(skill->SkillDef(),
                                    SkillElements{skill->Condition_Start(), TargetTurnOf(*skill), skill->Effect(),
                                                  CurseMethod(std::make_shared<SpecificPicker>(card), damageMethod)}),
            true);
      }
    } else {
      targets = {picker.Card()};
    }
    // The damage is calculated once, so all targets of this call suffer the same amount.
    const int damage = damageMethod->Value(mVisitor).ToInt();
    for (const BattleCardPtr& card : targets) {
      // A null card is skipped, so a curse that has no card to strike registers nothing.
      if (card) mVisitor.RegisterCurse(skill->UqId(), card->UqId, damage, mVisitor.IsSimulation());
    }
  }
};

// Takes curses off their cards and lays them, as one new curse, on cards of the other side.
class ShiftCurse final : public SkillEffect {
 public:
  explicit ShiftCurse(const JsonNode& param)
      : picker_(param),
        bsIndex_(Parse<int>("bsindex_fx", param, -1)),
        atkMinMax_(Parse<MinOrMax>("atk_minmax_fx", param, MinOrMax::NONE)) {}

  SkillType Type() const override { return SkillType::SHIFT_CURSE; }
  EffectParameters Parameters() const override { return {.Target = picker_.Target()}; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    // The curses are chosen by the effect's own picker; from the method only the damage part is
    // used.
    const SkillList curses = picker_.Curses(mVisitor, *skill, {});
    const auto* group = dynamic_cast<const IndependentCalcMethodGroup*>(&method);
    // Leaves before anything is changed, so without curses to move no new curse is made.
    if (curses.empty() || !group) return;

    // The first curse serves as the model for the new one, and the number of curses becomes the
    // count for its picker: three curses taken off give one new curse with a count of 3.
    const SkillPtr moved = MakeMovedCurse(*skill, *curses.front(), static_cast<int>(curses.size()), (*group)[1]);
    stateMachine.RegisterInvokingSkill(Step::S2M, moved, true);
    for (const SkillPtr& curse : curses) {
      mVisitor.Kill(*curse);
      // Compares the skills themselves and not the pointers, so an equal skill held by another
      // pointer leaves the queue too. Without this step the old curses would remain queued.
      std::erase_if(stateMachine.GetSkills(Step::S2M), [&](const SkillPtr& other) { return *other == *curse; });
    }
    mVisitor.ShiftedCurseSkills.push_back({moved, skill, curses});
  }

 private:
  // The definition is cloned because UqId, region and flags are overwritten, which would otherwise
  // change the curse it was taken from. The definition and effect come from that first curse; the
  // turn condition and damage come from the shifting skill.
  SkillPtr MakeMovedCurse(const Skill& skill, const Skill& first, int count, const CalcMethodPtr& damage) const {
    const std::shared_ptr<ISkillDef> definition = first.SkillDef()->Clone();
    // The new UqId is derived from the shifting skill, not from the old curse: "c7" gives
    // "c7_sft".
    definition->Override_UqId(skill.UqId() + "_sft");
    definition->IsPrimary = skill.IsPrimary();
    definition->Keep = false;
    definition->SetRegion(skill.Region());
    // The new target is the opposite of where the curses were picked: ENEMY becomes SELF, and any
    // other value becomes ENEMY.
    const SkillTarget target = picker_.Target() == SkillTarget::ENEMY ? SkillTarget::SELF : SkillTarget::ENEMY;
    return std::make_shared<Skill>(
        definition,
        SkillElements{std::make_shared<DefaultCondition>(), TargetTurnOf(skill), first.Effect(),
                      CurseMethod(MakeShiftCurseBackStagePicker(target, count, bsIndex_, atkMinMax_), damage)});
  }

  CursePicker picker_;
  int bsIndex_;
  MinOrMax atkMinMax_;
};

class DragonScale final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::DRAGON_SCALE; }
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // Firing only hands the skill to the service, which keeps the protection; no card or damage is
    // touched here.
    mVisitor.AntiDamageSkillService.AddDragonScale(skill);
  }
};

class CurseScale final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::CURSE_SCALE; }
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // Works like DragonScale, but is entered as a separate kind of protection.
    mVisitor.AntiDamageSkillService.AddCurseScale(skill);
  }
};

}  // namespace

std::span<const EffectClass> CurseEffects() {
  static constexpr EffectClass Rows[] = {
      EffectNamed<Curse>("Curse"),
      EffectNamed<ShiftCurse>("ShiftCurse"),
      EffectNamed<DragonScale>("DragonScale"),
      EffectNamed<CurseScale>("CurseScale"),
  };
  return Rows;
}

}  // namespace game
