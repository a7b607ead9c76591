// Conditions about HP and about the damage of this action, of the previous turn and of the whole wave.
#include "engine/base/decimal.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/condition_kinds.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/skill_words.h"

namespace game {
namespace {

struct HPLess final : GuardedCondition {
  // The parameter is a percentage: 30 becomes 0.3. Without it the ratio is 1, which holds at full
  // HP too.
  explicit HPLess(const JsonNode& param)
      : ratio(ParseFirst<Decimal>({"per_cond", "per"}, param, 100) * 0.01_d),
        target(ParseFirst({"target_cond", "target"}, param, SkillTarget::SELF)) {}

  // BOTH means the side whose turn it is not.
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (target == SkillTarget::UNKNOWN) return false;
    const TurnStartHP& hp = mVisitor.AtTurnStart;
    // Turns a target seen from the owner into one seen from the turn, as the HP values are stored.
    // In the owner's turn SELF is the turn's side; in the other turn ENEMY is. Both cases occur,
    // since a group member is asked without a look at the turn.
    const bool isTurnSide = target == (IsOwnersTurn(skill, mVisitor) ? SkillTarget::SELF : SkillTarget::ENEMY);
    const int current = isTurnSide ? hp.Self_CurrentHP : hp.Opponent_CurrentHP;
    const int total = isTurnSide ? hp.Self_TotalHP : hp.Opponent_TotalHP;
    // A total of 0 fails before the division. The bound is included: 300 of 1000 HP with a ratio
    // of 0.3 holds, 301 does not.
    return total != 0 && Decimal(current) / total <= ratio;
  }

  Decimal ratio;
  SkillTarget target;
};

struct IsNotFullHP final : TurnFreeCondition {
  explicit IsNotFullHP(const JsonNode& param) {
    const JsonNode& node = param["var"]["target"];
    if (node != nullptr) target = SkillUtils::ToEnum<SkillTarget>(node);
  }

  // A target other than SELF, a missing one included, is treated as ENEMY. The target goes to the
  // visitor as it is, without being turned round by the skill's side as in HPLess.
  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    if (mVisitor.IsPrevented(skill)) return false;
    const bool isSelf = target == SkillTarget::SELF;
    const int hp =
        mVisitor.CalculateHP(isSelf ? SkillTarget::SELF : SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL);
    const Decimal total =
        mVisitor.DmgRegistry.Value(isSelf ? DmgType::SELF_INCLEASED_TOTAL_HP : DmgType::ENEMY_INCLEASED_TOTAL_HP);
    // The total is a Decimal and is cut to a whole number, so that a fraction in it does not make
    // full HP look damaged.
    return hp != total.ToInt();
  }

  SkillTarget target = SkillTarget::UNKNOWN;
};

// The attack takes the other side from at least this share of its HP to 0.
struct DMGPerMaxHP final : TurnFreeCondition {
  // A missing or unreadable number becomes 0, and then an attack that brings the HP to 0 is
  // enough, whatever its share.
  explicit DMGPerMaxHP(const JsonNode& param)
      : per(TryReadNumber<float>(param["param"]["per"].Value()).value_or(0.0f)) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // Fails in the owner's turn, so the condition can hold only while the other side is attacking.
    if (mVisitor.IsPrevented(skill) || IsOwnersTurn(skill, mVisitor)) return false;
    const Decimal total = mVisitor.DmgRegistry.Value(DmgType::ENEMY_INCLEASED_TOTAL_HP);
    // The share is taken from the HP before the attack: 800 left of 1000 gives 80, which holds for
    // a per of 80 or less. Testing the total first keeps a 0 out of the division.
    return total != 0 && mVisitor.CalculateHP(SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL) == 0 &&
           Decimal(mVisitor.Opponent_CurrentHP_BeforeATK) / total * 100 >= per;
  }

  Decimal per;
};

// --- the damage of this action

bool IsAttackGone(const ModelVisitor& mVisitor) {
  // ATKDMGGreater and DMGLesser ask this before they look at the amount, so a converted or
  // vanished attack fails them whatever value is registered.
  return mVisitor.ConversionRegistry.HasConvertInfo() || mVisitor.DmgRegistry.HasVanish(ToVanishType(DmgType::ATK));
}

// The skill damage that the skill's owner takes.
DmgType SkillDamageNow(const Skill& skill, const ModelVisitor& mVisitor) {
  return IsOwnersTurn(skill, mVisitor) ? DmgType::SKILL_DMG_NOW_SELF : DmgType::SKILL_DMG_NOW;
}

// The damage of a kind that a clock bomb deals has a key of its own.
Decimal ValueNow(const ModelVisitor& mVisitor, DmgType type) {
  // The thunderbolt and fire wall conditions read through here. Skill damage and poison are read
  // from the registry directly, with no such switch of key.
  return mVisitor.DmgRegistry.Value(mVisitor.IsClockBombTraverse ? ToClockBomb(type) : type);
}

struct ATKDMGGreater final : TurnFreeCondition {
  explicit ATKDMGGreater(const JsonNode& param) : least(RoundedNumber(param["param"]["absl_cond"])) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // The threshold itself is enough: with 1000, an attack of 1000 holds.
    return !IsAttackGone(mVisitor) && mVisitor.DmgRegistry.Value(DmgType::ATK) >= least;
  }

  Decimal least;
};

class DMGLesser final : public TurnFreeCondition {
 public:
  explicit DMGLesser(const JsonNode& param)
      : bound_(Parse("absl_cond", param, 0)), type_(ReadText("type", param, "")) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const DamageRegistry& damage = mVisitor.DmgRegistry;
    if (type_ == "atk") {
      // Without the test for ATK_INIT, a turn with no attack would count as 0 damage and pass. An
      // attack that was registered and then reduced to 0 does hold for a bound above 0.
      return !IsAttackGone(mVisitor) && damage.HasValue(DmgType::ATK_INIT) &&
             damage.Value(DmgType::ATK).ToInt() < bound_;
    }
    // A type other than "atk" and "skill", a missing one included, never holds.
    if (type_ != "skill") return false;
    const int dealt = damage.Value(WithProtection(SkillDamageNow(skill, mVisitor))).ToInt();
    // Skill damage must be at least 1 after protection, so damage that was fully blocked does not
    // count as small. With a bound of 500, 1 to 499 hold; 0 and 500 do not.
    return dealt >= 1 && dealt < bound_;
  }

 private:
  int bound_;
  std::string type_;
};

// With a threshold of 1 these ask whether there was any damage of the kind at all, before protection.
struct SkillDMGGreater final : TurnFreeCondition {
  explicit SkillDMGGreater(const JsonNode& param) : least(Parse("absl_cond", param, 0)) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const DmgType type = SkillDamageNow(skill, mVisitor);
    // Suppose 300 damage that protection brings down to 0: a threshold of 1 holds, one of 200 does
    // not. A missing parameter gives 0, which a value of 0 already reaches.
    return mVisitor.DmgRegistry.Value(least == 1 ? type : WithProtection(type)) >= least;
  }

  Decimal least;
};

struct ThunderboltDMGGreater final : TurnFreeCondition {
  // The default is 1 here, not 0 as for skill damage, so a missing parameter asks whether there
  // was thunderbolt damage before protection.
  explicit ThunderboltDMGGreater(const JsonNode& param) : least(Parse("absl_cond", param, 1)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    return ValueNow(mVisitor, least == 1 ? DmgType::THUNDERBOLT : DmgType::THUNDERBOLT_WITH_PROTECTION) >= least;
  }

  Decimal least;
};

struct PoisonDMGGreater final : TurnFreeCondition {
  // The key is "absl", as for the fire wall, where the skill and thunderbolt conditions read
  // "absl_cond".
  explicit PoisonDMGGreater(const JsonNode& param) : least(Parse("absl", param, 1)) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    // A threshold of 1 reads the plain poison value; a higher one reads the value that takes
    // dragon scale into account.
    return mVisitor.DmgRegistry.Value(least == 1 ? DmgType::POISON_NOW : DmgType::POISON_WITH_DRAGONSCALE_NOW) >= least;
  }

  Decimal least;
};

struct FireWallDMGGreater final : TurnFreeCondition {
  explicit FireWallDMGGreater(const JsonNode& param) : least(Parse("absl", param, 1)) {}

  bool Holds(const Skill& skill, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const bool isAny = least == 1;
    // The two questions pick one of four keys: the turn decides whose damage it is, so that the
    // owner's side is read in both turns, and the threshold decides whether protection is counted.
    const DmgType type = IsOwnersTurn(skill, mVisitor)
                             ? (isAny ? DmgType::FIRE_WALL_TO_SELF : DmgType::FIRE_WALL_TO_SELF_WITH_PROTECTION)
                             : (isAny ? DmgType::FIRE_WALL_TO_ENEMY : DmgType::FIRE_WALL_TO_ENEMY_WITH_PROTECTION);
    return ValueNow(mVisitor, type) >= least;
  }

  Decimal least;
};

// --- the damage of earlier turns

HP_ModifierType ConditionDamageNamed(std::string_view text) {
  static constexpr struct {
    std::string_view text;
    HP_ModifierType type;
  } Names[] = {
      {"atk", HP_ModifierType::STANDARD_ATK}, {"thunderbolt", HP_ModifierType::THUNDERBOLT},
      {"any", HP_ModifierType::ANY},          {"skill_dmg", HP_ModifierType::DAMAGE},
      {"fire", HP_ModifierType::FIRE_WALL},   {"drain", HP_ModifierType::DRAIN},
      {"poison", HP_ModifierType::POISON},
  };
  for (auto& name : Names) {
    if (name.text == text) return name.type;
  }
  // A text outside the table, the empty default of EffectAtPreviousTurn included, ends up here.
  return HP_ModifierType::UNKNOWN;
}

// The span is fixed by the type, and the two conditions below differ in it, in their parameter
// keys and in their defaults.
template <AccumulateType span>
struct AccumulatedDamage : TurnFreeCondition {
  AccumulatedDamage(HP_ModifierType type, const Decimal& value, const JsonNode& param)
      : type(type), value(value), compare(ReadText("compare", param, ">=")) {}

  bool Holds(const Skill&, const ModelVisitor& mVisitor, const RoutingVisitor*) const override {
    const Decimal dealt = mVisitor.GetAccumulatedDmg(span, type);
    // No damage fails first, otherwise "<=" would hold for a turn without damage: with "<=" and
    // 500, 300 holds but 0 does not. Strict also answers false for a comparison sign that it does
    // not know.
    return dealt != 0 && compare.Strict(dealt, value);
  }

  HP_ModifierType type;
  Decimal value;
  Comparison compare;
};

struct EffectAtPreviousTurn final : AccumulatedDamage<AccumulateType::PreviousTurn> {
  // There is no default kind of damage here, so previous_turn_dmg_type has to be given and be one
  // of the texts in the table.
  explicit EffectAtPreviousTurn(const JsonNode& param)
      : AccumulatedDamage(ConditionDamageNamed(ReadText("previous_turn_dmg_type", param, "")),
                          Parse<Decimal>("previous_turn_dmg_value", param, 1), param) {}
};

struct EffectOnWave final : AccumulatedDamage<AccumulateType::WholeWave> {
  // Without parameters this asks for damage of kind "any" of at least 1 in the wave. The value is
  // parsed as a whole number, while the previous turn's is parsed as a Decimal.
  explicit EffectOnWave(const JsonNode& param)
      : AccumulatedDamage(ConditionDamageNamed(ReadText("dmg_type", param, "any")), Parse("dmg_value", param, 1),
                          param) {}
};

constexpr ConditionClass DAMAGE_CONDITION_TABLE[] = {
    ConditionNamed<HPLess>("HPLess"),
    ConditionNamed<IsNotFullHP>("IsNotFullHP"),
    ConditionNamed<DMGPerMaxHP>("DMGPerMaxHP"),
    ConditionNamed<ATKDMGGreater>("ATKDMGGreater"),
    ConditionNamed<DMGLesser>("DMGLesser"),
    ConditionNamed<SkillDMGGreater>("SkillDMGGreater"),
    ConditionNamed<ThunderboltDMGGreater>("ThunderboltDMGGreater"),
    ConditionNamed<PoisonDMGGreater>("PoisonDMGGreater"),
    ConditionNamed<FireWallDMGGreater>("FireWallDMGGreater"),
    ConditionNamed<EffectAtPreviousTurn>("EffectAtPreviousTurn"),
    ConditionNamed<EffectOnWave>("EffectOnWave"),
};

}  // namespace

// The table has static lifetime, so the span stays valid after the call.
std::span<const ConditionClass> DamageConditions() {
  return DAMAGE_CONDITION_TABLE;
}

}  // namespace game
