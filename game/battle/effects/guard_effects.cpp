// Effects that guard: protections, counters, brakes, undead and barriers. They change no HP themselves, but what the
// damage of this and later actions comes to.
#include <algorithm>
#include <string>
#include <vector>

#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/undead_service.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;
using SkillParamParser::ParseArray;

// Interests are bits, joined with "or": values of 1 and 4 would give 5. Naming one twice changes
// nothing.
game::AntiDamageInterest InterestsIn(const JsonNode& param) {
  int interests = 0;
  for (AntiDamageInterest interest : ParseArray("interest", param, AntiDamageInterest::None)) {
    interests |= static_cast<int>(interest);
  }
  return static_cast<AntiDamageInterest>(interests);
}

// Turns percent into a factor: 30 gives 0.3, and a missing key counts as 100 and gives 1.
Decimal PerCent(const JsonNode& param) {
  return Parse<Decimal>("per", param, 100) * 0.01_d;
}

// A guard against one or several kinds of damage.
template <class Self>
class AntiDamageEffect : public SkillEffect {
 public:
  // A guard answers with a value even if its interest is None.
  std::optional<game::AntiDamageInterest> AntiDamageInterest() const override { return interest_; }

  // Works on a copy, so whoever holds this effect keeps the old interest. Copying as Self brings
  // along the fields of the derived class, such as the types of a brake; Self must therefore be
  // the class that derives from this one.
  SkillEffectPtr OverrideInterest(game::AntiDamageInterest interest) const override {
    auto other = std::make_shared<Self>(static_cast<const Self&>(*this));
    other->interest_ = interest;
    return other;
  }

 protected:
  explicit AntiDamageEffect(game::AntiDamageInterest interest) : interest_(interest) {}

  game::AntiDamageInterest interest_;
};

class Protection final : public AntiDamageEffect<Protection> {
 public:
  explicit Protection(const JsonNode& param) : AntiDamageEffect(InterestsIn(param)) {}

  SkillType Type() const override { return SkillType::PROTECTION; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // The value comes from the skill's own method; the one passed to Invoke is left unnamed and
    // unused.
    const CalcMethod& method = *skill->Method();
    const Decimal value = skill->SkillDef()->IsWedgeConsumer ? method.Value(mVisitor, *skill) : method.Value();
    // The share is held between 0 and 1, so 1.2 is registered as 1 and -0.1 as 0.
    mVisitor.AntiDamageSkillService.AddProtectionToOpponent(skill, KWMath::Clamp01(value));
    // Just guards with the Piece trigger are signed up for lazy removal here, whereas Counter
    // signs up whatever its trigger is. The guard has to be added first.
    if (ToAntiDamageTriggerType(*skill) == AntiDamageTriggerType::Piece) {
      mVisitor.AntiDamageSkillService.RegisterAsLazyRemoving(skill);
    }
  }
};

class Counter final : public AntiDamageEffect<Counter> {
 public:
  explicit Counter(const JsonNode& param) : AntiDamageEffect(InterestsIn(param)) {}

  SkillType Type() const override { return SkillType::COUNTER; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    AntiDamageSkillService& guards = mVisitor.AntiDamageSkillService;
    if (const CalcMethod* fixed = ProtectionCounterHelper::ExtractFixedDamageCounterCalcMethod(*skill)) {
      // A fixed counter still gets a counter value, but one of 0, and its whole amount comes as
      // the extra: a fixed 500 is registered as 0 and 500.
      guards.AddCounterValue(skill, 0);
      guards.AddCounterExtra(skill, fixed->Value());
    } else {
      guards.AddCounterValue(skill, skill->Method()->Value());
    }
    guards.RegisterAsLazyRemoving(skill);
  }
};

// Undoes what guards the other side, or what weakens the skill's own card.
class Brake final : public AntiDamageEffect<Brake> {
 public:
  explicit Brake(const JsonNode& param) : AntiDamageEffect(InterestsIn(param)) {
    for (const std::string& name : ParseArray<std::string>("brake_type", param, "UNKNOWN")) {
      // BUFF_DEBUFF, in any case of letters, is read as DEBUFF. A name that cannot be converted
      // becomes Unknown and is kept in the list without an error.
      const std::string plain = ToUpper(name) == "BUFF_DEBUFF" ? "DEBUFF" : name;
      types_.push_back(SkillParamParser::ConvertStringToType<DmgType>(plain).value_or(DmgType::Unknown));
    }
    // An interest given in the definition goes first. This must follow the loop, because the
    // substitute is derived from the types gathered there.
    if (interest_ == game::AntiDamageInterest::None) interest_ = InterestOfTypes();
  }

  SkillType Type() const override { return SkillType::BRAKE; }
  EffectParameters Parameters() const override {
    // Lets others see that this brake works on debuffs or coercion without invoking it.
    return {.BrakesDebuffs = Brakes(DmgType::DEBUFF) || Brakes(DmgType::COERCION)};
  }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // What weakens the card itself is undone by its primary skill alone; the guard brake further
    // down is open to secondary skills as well.
    if (skill->IsPrimary()) {
      // Buffs are looked up by the plain id, so the postfix of a composite skill has to go.
      const std::string card = SkillUtils::TrimCompositeSkillUqIDPostfix(skill->UqId());
      const BuffRegistry& buffs = mVisitor.Registries.BuffRegistry;
      if (Brakes(DmgType::DEBUFF)) {
        const Decimal debuff = buffs.GetDebuffTotal(card);
        // The inverse cancels the debuff: 0.5 gives 2, and 0.5 times 2 is 1 again. A debuff of 0
        // has no inverse and gets 2 instead.
        mVisitor.DmgRegistry.ResetAndRegister(DmgType::BRAKE_DEBUFF, debuff == 0 ? Decimal(2) : 1 / debuff);
      }
      if (Brakes(DmgType::COERCION)) {
        // The opposite number makes up for the coercion: -300 is registered as 300.
        mVisitor.DmgRegistry.ResetAndRegister(DmgType::BRAKE_COERCION, -buffs.GetCoercion(card));
      }
    }
    if (IsAntiDamageSkill(*skill)) mVisitor.AntiDamageSkillService.AddBrake(skill);
  }

 private:
  bool Brakes(DmgType type) const { return std::ranges::find(types_, type) != types_.end(); }

  game::AntiDamageInterest InterestOfTypes() const {
    // Protections are tested before the dragon scale, so a brake on PROTECTION_ATK and
    // DRAGON_SCALE_ENEMY comes out as Atk. None of the three leaves None.
    const bool atk = Brakes(DmgType::PROTECTION_ATK), skill = Brakes(DmgType::PROTECTION_SKILL_WHOLE);
    if (atk || skill) {
      return atk && skill ? game::AntiDamageInterest::Both
             : atk        ? game::AntiDamageInterest::Atk
                          : game::AntiDamageInterest::Skill;
    }
    return Brakes(DmgType::DRAGON_SCALE_ENEMY) ? game::AntiDamageInterest::DragonScale : game::AntiDamageInterest::None;
  }

  std::vector<DmgType> types_;
};

class Undead final : public SkillEffect {
 public:
  // Without parameters the target is UNKNOWN, the status Undead and the factor 1.
  explicit Undead(const JsonNode& param)
      : target_(Parse<SkillTarget>("target", param, SkillTarget::UNKNOWN)),
        status_(Parse<UndeadStatus>("undead", param, UndeadStatus::Undead)),
        per_(PerCent(param)) {}

  SkillType Type() const override { return SkillType::UNDEAD; }
  EffectParameters Parameters() const override { return {.Target = target_}; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    mVisitor.AntiDamageSkillService.UndeadService.Register(skill, target_, status_, per_);
  }

 private:
  SkillTarget target_;
  UndeadStatus status_;
  Decimal per_;
};

class BurstBarrier final : public SkillEffect {
 public:
  explicit BurstBarrier(const JsonNode& param)
      : damage_(Parse<BurstType>("damage", param, BurstType::UNKNOWN)),
        absl_(Parse<int>("absl", param, 0)),
        per_(PerCent(param)) {}

  SkillType Type() const override { return SkillType::BURST_BARRIER; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // The factor goes before the fixed amount here, the reverse of the order in which the fields
    // are declared. Left out, they are 1 and 0.
    mVisitor.Registries.BarrierService.AddBarrier(mVisitor, skill, damage_, per_, absl_);
  }

 private:
  BurstType damage_;
  int absl_;
  Decimal per_;
};

}  // namespace

std::span<const EffectClass> GuardEffects() {
  static constexpr EffectClass Rows[] = {
      EffectNamed<Protection>("Protection"),     EffectNamed<Counter>("Counter"), EffectNamed<Brake>("Brake"),
      EffectNamed<BurstBarrier>("BurstBarrier"), EffectNamed<Undead>("Undead"),
  };
  return Rows;
}

}  // namespace game
