// Effects that deal damage or heal: they reckon an amount and hand it to the action.
#include <algorithm>
#include <array>
#include <initializer_list>
#include <string_view>

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// The total is looked up by the skill's type and its definition. Callers multiply by it, so a
// total of 1 leaves an amount as it is.
Decimal EnhanceOf(const Skill& skill, const ModelVisitor& mVisitor) {
  return mVisitor.EnhancedSkillRegistry.GetEnhanceTotal(skill.Type(), *skill.SkillDef());
}

// Searches the method text of the definition, not the method object, and is content with a part of
// it: a longer text that contains one of the names matches, too. Upper and lower case must agree.
bool NamesMethod(const Skill& skill, std::initializer_list<std::string_view> names) {
  const std::string& text = skill.SkillDef()->Method;
  return std::ranges::any_of(names, [&](std::string_view name) { return text.find(name) != std::string::npos; });
}

// Some value methods must know whose value they give.
Decimal ValueOf(const CalcMethod& method, bool asksForOwner, ModelVisitor& mVisitor, const Skill& skill) {
  // The caller decides which overload is asked. A value method that comes to need its owner has to
  // be added to the caller's list of names, or it goes on being asked without the skill.
  return asksForOwner ? method.Value(mVisitor, skill) : method.Value(mVisitor);
}

// Takes one of three ways: a trap without a ByEffect method becomes an entry among the guards, a
// ByEffect method registers a chakra for one kind of damage, and any other heal goes straight to
// HealToSelf.
class Heal final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::HEAL; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The class of the method decides here, not its name, since the interest that picks the chakra
    // can be read from a ByEffect alone.
    const auto* byEffect = dynamic_cast<const ByEffect*>(&method);
    if (skill->IsTrap() && !byEffect) return AnswerDamage(skill, mVisitor);

    // A trap that gets this far has a ByEffect method. It is registered with 0 and its value
    // method is not asked. For other skills, a base of 200 and a total of 1.5 give 300.
    const Decimal heal =
        skill->IsTrap() ? Decimal(0) : BaseHealValue(*skill, mVisitor, method) * EnhanceOf(*skill, mVisitor);
    if (byEffect) {
      HealByChakra(skill, heal, byEffect->Interest(), mVisitor);
    } else {
      mVisitor.HealToSelf(skill, heal);
    }
  }

 private:
  static Decimal BaseHealValue(const Skill& skill, ModelVisitor& mVisitor, const CalcMethod& method) {
    // Chakras and wedge consumers are asked with their owner whatever their method is; for the
    // rest the name decides.
    const bool asksForOwner =
        IsChakra(skill) || skill.SkillDef()->IsWedgeConsumer ||
        NamesMethod(skill, {"BySkillOwnerSacrifice", "ByRepairedTrapCount", "ByManaComsumeCount"});
    return ValueOf(method, asksForOwner, mVisitor, skill);
  }

  static void HealByChakra(const SkillPtr& skill, const Decimal& heal, game::AntiDamageInterest interest,
                           ModelVisitor& mVisitor) {
    // The whole interest must equal one case. Any other value registers nothing and raises no
    // error, so a new kind of chakra needs a case of its own.
    switch (interest) {
      case AntiDamageInterest::Atk:
        return mVisitor.RegisterAtkChakra(skill, heal);
      case AntiDamageInterest::Skill:
        return mVisitor.RegisterSkillDmgChakra(skill, heal);
      case AntiDamageInterest::Curse:
        return mVisitor.RegisterCurseChakra(skill, heal);
      // This chakra is told a side as well, seen from the side whose turn it is: a skill of that
      // side gives SELF, a skill of the other side gives ENEMY.
      case AntiDamageInterest::Fire:
        return mVisitor.RegisterFireWallChakra(
            skill->Region() == mVisitor.TurnRegion ? SkillTarget::SELF : SkillTarget::ENEMY, skill, heal);
      case AntiDamageInterest::Thunderbolt:
        return mVisitor.RegisterThunderboltChakra(skill, heal);
      default:
        return;
    }
  }

  // A heal trap heals by the damage that its side takes, or by a fixed amount for it.
  static void AnswerDamage(const SkillPtr& skill, ModelVisitor& mVisitor) {
    AntiDamageSkillService& guards = mVisitor.AntiDamageSkillService;
    // A fixed amount is registered as an extra, the value of the skill's own method as a counter
    // heal value. Each skill gets one of the two, and neither is asked with the board.
    if (const CalcMethod* fixed = ProtectionCounterHelper::ExtractFixedDamageCounterCalcMethod(*skill)) {
      guards.AddCounterHealExtra(skill, fixed->Value());
    } else {
      guards.AddCounterHealValue(skill, skill->Method()->Value());
    }
  }
};

class Drain final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::DRAIN; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const bool asksForOwner = NamesMethod(*skill, {"ByRepairedTrapCount", "ByChargedValue"});
    // Enhanced once and then used twice, so that the damage and the heal start from the same
    // number: a base of 300 with a total of 1.2 hands 360 to both calls.
    const Decimal amount = ValueOf(method, asksForOwner, mVisitor, *skill) * EnhanceOf(*skill, mVisitor);
    mVisitor.DrainDMGToOpponent(*skill, amount);
    mVisitor.DrainHealToSelf(skill, amount);
  }
};

class Burn final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::DAMAGE; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // "Whisper" is compared with the name of the method object, while the other names are looked
    // for in the text of the definition.
    const bool asksForOwner =
        skill->SkillDef()->IsWedgeConsumer || method.Name() == "Whisper" ||
        NamesMethod(*skill, {"BySkillOwnerSacrifice", "ByAvoidedTrapCount", "ByRepairedTrapCount", "ByChargedValue",
                             "GrowingByTurn", "BurstValue", "ByManaCount", "ByManaComsumeCount"});
    Decimal damage = ValueOf(method, asksForOwner, mVisitor, *skill);
    // Other skill damage is enhanced where all of it comes together.
    if (IsRevengeSkill(*skill->SkillDef())) damage = damage * EnhanceOf(*skill, mVisitor);
    // With a base of 500 and a total of 1.3, a revenge skill comes here with 650 and any other
    // with the plain 500. Enhancing the others here as well would count their total twice.
    mVisitor.AddSkillDamage(skill, damage);
  }
};

class Poison final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::POISON; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The owner is passed whatever the method is, so this effect needs no list of names.
    mVisitor.PoisonToOpponent(skill, method.Value(mVisitor, *skill) * EnhanceOf(*skill, mVisitor));
  }
};

class Bolide final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::BOLIDE; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const Decimal damage = method.Value(mVisitor, *skill);
    // The factor is that of the fire wall for the side whose turn it is, not the one that
    // EnhanceOf finds for the skill's own type.
    const Decimal enhance = mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(mVisitor.TurnRegion);
    // Both amounts are handed on, the plain one first: a damage of 400 with a factor of 1.5 gives
    // 400 and 600.
    mVisitor.BolideToEnemy(*skill, damage, damage * enhance);
  }
};

class ExtraAtk final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::EXTRA_ATK; }

  void Invoke(const SkillPtr&, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod& method) const override {
    // A pass traverse registers nothing, and the value method is not even asked.
    if (!mVisitor.IsPassTraverse()) mVisitor.DmgRegistry.Register(DmgType::EXTRA_ATK, method.Value(mVisitor));
  }
};

class DamageVanishing final : public SkillEffect {
 public:
  // Without parameters the type is UNKNOWN, and the value must equal 1.
  explicit DamageVanishing(const JsonNode& param)
      : type_(Parse<VanishType>("damage_type", param, VanishType::UNKNOWN)),
        value_(Parse<Decimal>("damage_value", param, 1)) {
    const auto compare = Parse<std::string>("compare", param, "==");
    // Any text besides the two that are tested, a plain ">" among them, comes out as Equals.
    compare_ = compare == ">="   ? CompareType::GreaterThanOrEqualTo
               : compare == "<=" ? CompareType::LessThanOrEqualTo
                                 : CompareType::Equals;
  }

  SkillType Type() const override { return SkillType::DAMAGE_VANISHING; }
  EffectParameters Parameters() const override { return {.Vanishing = type_}; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // This hands over the condition and compares nothing itself; the method of the skill plays no
    // part.
    mVisitor.AntiDamageSkillService.AddDamageVanishing(skill, type_, value_, compare_);
  }

 private:
  VanishType type_;
  Decimal value_;
  CompareType compare_;
};

// Takes the attack away and deals it as another kind of damage, or heals by it.
class Convert final : public SkillEffect {
 public:
  explicit Convert(const JsonNode& param) : type_(TypeNamed(Parse<std::string>("type", param, "unknown"))) {}

  SkillType Type() const override { return type_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The definition named no known kind, so the attack stays as it is.
    if (type_ == SkillType::UNKNOWN) return;
    const Decimal rate = method.Value(mVisitor);
    // Half of an attack of 1000, at a rate of 0.5, is converted as 500. The rate is passed on
    // beside the amount.
    const Decimal amount = mVisitor.DmgRegistry.Value(DmgType::ATK_WITH_FLIPBONUS) * rate;
    // When the conversion is refused, the damage registry must stay untouched, or the attack would
    // be lost with nothing in its place.
    if (!mVisitor.ConversionRegistry.TryToRegisterConversion(skill, rate, amount)) return;
    // The zero has to be written before the entry is frozen, so that zero is what gets frozen.
    mVisitor.DmgRegistry.ResetAndRegister(DmgType::CONVERT, 0);
    mVisitor.DmgRegistry.Freeze(DmgType::CONVERT);
  }

 private:
  static SkillType TypeNamed(std::string_view name) {
    constexpr std::pair<std::string_view, SkillType> Types[] = {
        {"damage", SkillType::CONVERT_DAMAGE}, {"drain", SkillType::CONVERT_DRAIN},
        {"poison", SkillType::CONVERT_POISON}, {"firewall", SkillType::CONVERT_FIREWALL},
        {"heal", SkillType::CONVERT_HEAL},     {"thunderbolt", SkillType::CONVERT_THUNDERBOLT},
    };
    // Names must match exactly. One that is not in the list leads to UNKNOWN, which makes Invoke
    // do nothing.
    const auto found = std::ranges::find(Types, name, &std::pair<std::string_view, SkillType>::first);
    return found == std::end(Types) ? SkillType::UNKNOWN : found->second;
  }

  SkillType type_;
};

}  // namespace

std::span<const EffectClass> DamageEffects() {
  // The returned span points into this array, so it must be static to outlive the call.
  static constexpr EffectClass Rows[] = {
      EffectNamed<Heal>("Heal"),       EffectNamed<Drain>("Drain"),
      EffectNamed<Burn>("Burn"),       EffectNamed<Poison>("Poison"),
      EffectNamed<Bolide>("Bolide"),   EffectNamed<ExtraAtk>("ExtraAtk"),
      EffectNamed<Convert>("Convert"), EffectNamed<DamageVanishing>("DamageVanishing"),
  };
  return Rows;
}

}  // namespace game
