// Amounts from HP, from damage and from the parameters alone.
#include "game/battle/skills/value_methods.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "game/base/crash_report.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/board.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/damage/revenge_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/method_kinds.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/charged_value_registry.h"
#include "game/battle/states/cumulative_damage_registry.h"
#include "game/battle/states/curse_extractor.h"
#include "game/battle/states/wedge_registry.h"

namespace game {
namespace {

// --- HP

Decimal TotalHP(const ModelVisitor& mVisitor, bool isEnemy) {
  // Any isEnemy answer reads a total from this action's damage registry, not from the model's card
  // data, so HP raised for this action is included.
  return mVisitor.DmgRegistry.Value(isEnemy ? DmgType::ENEMY_INCLEASED_TOTAL_HP : DmgType::SELF_INCLEASED_TOTAL_HP);
}

// What is left of a side's HP after this action, from 0 to 1.
Decimal HPShare(const ModelVisitor& mVisitor, SkillTarget target, const Decimal& total) {
  // The quotient is cut to the range 0 to 1: 1200 HP left of a total of 1000 counts as 1, and a
  // result below zero counts as 0. Callers can therefore use 1 minus this as the lost share
  // without a check of their own.
  return KWMath::Clamp01(Decimal(mVisitor.CalculateHP(target, DamageCalculationContext::CALUCULATE_ALL)) / total);
}

// Multiplies a side's total HP by offset plus value. With the default offset of 1 the share comes
// on top of the whole: a value of 0.2 on 1000 HP gives 1200, while an offset of 0 gives 200.
struct ByTotalHP final : Piped<ByTotalHP, ActionValue> {
  explicit ByTotalHP(const JsonNode& param)
      : value(ReadPercent("per", param, 100)),
        offset(Parse<Decimal>("offset", param, 1)),
        target(Parse("target", param, SkillTarget::SELF)) {}

  // Without a model there is no HP to multiply, so the bare multiplier is the answer.
  Decimal Value() const override { return offset + value; }
  Decimal Value(ModelVisitor& mVisitor) const override {
    // ToInt comes before the multiplication, so a fraction in the total never reaches the product.
    // Each target other than SELF reads the enemy's total.
    return TotalHP(mVisitor, target != SkillTarget::SELF).ToInt() * (offset + value);
  }
  // Hands a pipe the address of the field to overwrite, by name, and nullptr for a name it does
  // not know. The names are matched exactly, and they differ between the methods here: some carry
  // a leading underscore, some do not.
  Decimal* Input(std::string_view name) { return name == "_value" ? &value : name == "_offset" ? &offset : nullptr; }

  Decimal value;
  Decimal offset;
  SkillTarget target;
};

// Reads the HP snapshot taken at the start of the turn, so nothing that the current action does to
// HP changes the result.
struct ByHPBeforeATK final : Piped<ByHPBeforeATK, CalcMethod> {
  explicit ByHPBeforeATK(const JsonNode& param) : value(ReadFixed(param)) {
    // The target is looked up under "var" only. If it is absent, the member initializer's SELF
    // stands.
    const JsonNode& node = param["var"]["target"];
    if (node != nullptr) target = SkillUtils::ToEnum<SkillTarget>(node);
  }

  Decimal Value(ModelVisitor& mVisitor) const override {
    const TurnStartHP& hp = mVisitor.AtTurnStart;
    // Each target other than SELF takes the opponent's HP.
    return (target == SkillTarget::SELF ? hp.Self_CurrentHP : hp.Opponent_CurrentHP) * value;
  }
  Decimal* Input(std::string_view name) { return name == "value" ? &value : nullptr; }

  Decimal value;
  SkillTarget target = SkillTarget::SELF;
};

// A share of the amount as large as the share of HP that is lost.
struct HPDiff final : Piped<HPDiff, ActionValue> {
  // Without "absl" the amount is 0, and so is the result, however much HP is lost.
  explicit HPDiff(const JsonNode& param)
      : value(Parse<Decimal>("absl", param, 0)), target(Parse("target", param, SkillTarget::UNKNOWN)) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    // The total has to be that of the same side as the target. SELF takes the own total and each
    // other value the enemy's.
    const Decimal lost = 1 - HPShare(mVisitor, target, TotalHP(mVisitor, target != SkillTarget::SELF));
    // With 750 of 1000 HP left and a value of 0.5, lost is 0.25 and the product 0.125, which
    // rounds to 0.13. Halves move away from zero, so a negative value gives -0.13.
    return (lost * value).Round(2, Halves::AwayFromZero);
  }
  Decimal* Input(std::string_view name) { return name == "value" ? &value : nullptr; }

  Decimal value;
  SkillTarget target;
};

// --- the damage of this action

// A share of it; Value() is the share itself.
struct DamageShare : CalcMethod {
  // The constructor takes a finished share. The derived methods read it from their parameters in
  // their own ways and pass it through Piped.
  explicit DamageShare(const Decimal& per) : per(per) {}
  Decimal Value() const override { return per; }
  Decimal* Input(std::string_view name) { return name == "_value" ? &per : nullptr; }

  Decimal per;
};

// Takes the total damage to the opponent after protection, whatever its source, where the methods
// below pick a single kind from the registry.
struct ByTotalDamaged final : Piped<ByTotalDamaged, DamageShare> {
  explicit ByTotalDamaged(const JsonNode& param) : Piped(ReadFixed(param)) {}
  Decimal Value(ModelVisitor& mVisitor) const override { return mVisitor.TotalDMG_ToOpponent_WithProtection() * per; }
};

struct ByPhysicalDamaged final : Piped<ByPhysicalDamaged, DamageShare> {
  // The share starts as a placeholder of 0, because two parameters can supply it and the body
  // decides between them.
  explicit ByPhysicalDamaged(const JsonNode& param) : Piped(0) {
    const std::optional<Decimal> factor = Parse<Decimal>("mlt", param);
    // "mlt" wins over "per" if both are given. It is used as it stands, while "per" goes through
    // ReadPercent.
    per = factor ? *factor : ReadPercent("per", param, 100);
  }
  Decimal Value(ModelVisitor& mVisitor) const override { return mVisitor.DmgRegistry.Value(DmgType::ATK) * per; }
  // The skill makes no difference, so this form forwards to the one above, and both give the same
  // amount.
  Decimal Value(ModelVisitor& mVisitor, const Skill&) const override { return Value(mVisitor); }
};

// Reads the same ATK entry as ByPhysicalDamaged, but it knows no "mlt", overrides no form that
// takes a skill, and has no answer of its own without a model.
struct ByStandardATK final : Piped<ByStandardATK, CalcMethod> {
  explicit ByStandardATK(const JsonNode& param) : per(ReadPercent("per", param, 1)) {}
  Decimal Value(ModelVisitor& mVisitor) const override { return mVisitor.DmgRegistry.Value(DmgType::ATK) * per; }
  Decimal* Input(std::string_view name) { return name == "_value" ? &per : nullptr; }

  Decimal per;
};

struct BySkillDamaged final : Piped<BySkillDamaged, DamageShare> {
  explicit BySkillDamaged(const JsonNode& param) : Piped(ReadPercent("per", param, 100)) {}
  Decimal Value(ModelVisitor& mVisitor) const override {
    // Clock bomb damage has its own registry entry. While the bombs are being worked through, that
    // entry is read instead of the ordinary one, and the two are not added up.
    return mVisitor.DmgRegistry.Value(mVisitor.IsClockBombTraverse ? DmgType::CLOCKBOMB_SKILL_DMG_WITH_PROTECTION
                                                                   : DmgType::SKILL_DMG_WITH_PROTECTION) *
           per;
  }
};

struct ByPoisonDamaged final : Piped<ByPoisonDamaged, DamageShare> {
  explicit ByPoisonDamaged(const JsonNode& param) : Piped(ReadPercent("per", param, 100)) {}
  Decimal Value(ModelVisitor& mVisitor) const override {
    // The same choice as in BySkillDamaged, here between the two poison entries.
    return mVisitor.DmgRegistry.Value(mVisitor.IsClockBombTraverse ? DmgType::CLOCKBOMB_POISON_WITH_DRAGONSCALE
                                                                   : DmgType::POISON_WITH_DRAGONSCALE) *
           per;
  }
};

// --- the damage of earlier turns

HP_ModifierType DamageNamed(std::string_view text) {
  // The match is exact and case-sensitive. Text that fits none of the names becomes UNKNOWN and
  // raises no error. Note that "skill_dmg" stands for DAMAGE and "fire" for FIRE_WALL.
  return text == "atk"           ? HP_ModifierType::STANDARD_ATK
         : text == "skill_dmg"   ? HP_ModifierType::DAMAGE
         : text == "drain"       ? HP_ModifierType::DRAIN
         : text == "poison"      ? HP_ModifierType::POISON
         : text == "thunderbolt" ? HP_ModifierType::THUNDERBOLT
         : text == "fire"        ? HP_ModifierType::FIRE_WALL
                                 : HP_ModifierType::UNKNOWN;
}

// Asks for one kind of damage from the previous turn. Nothing from the current action is added, in
// contrast to ByAccumulatedDmg.
struct ByEffectAtPreviousTurn final : Piped<ByEffectAtPreviousTurn, ActionValue> {
  explicit ByEffectAtPreviousTurn(const JsonNode& param)
      : type(DamageNamed(Parse<std::string>("previous_turn_dmg_type", param, ""))), per(ReadFixed(param)) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    return mVisitor.GetAccumulatedDmg(AccumulateType::PreviousTurn, type) * per;
  }
  Decimal* Input(std::string_view name) { return name == "_per" ? &per : nullptr; }

  HP_ModifierType type;
  Decimal per;
};

struct ByAccumulatedDmg final : Piped<ByAccumulatedDmg, ActionValue> {
  explicit ByAccumulatedDmg(const JsonNode& param)
      : type(Parse("accumulate_type", param, AccumulateType::WholeWave)), per(ReadFixed(param)) {}

  // What this action does to the acting side is not in the sum yet. It counts as damage of the other side's turn.
  Decimal Value(ModelVisitor& mVisitor) const override {
    // This sum covers every kind of damage over the chosen span, since no type is passed along.
    Decimal damage = mVisitor.GetAccumulatedDmg(type);
    // The previous turn is already closed, so the current action must not be added to it. Every
    // other span still needs it.
    if (type != AccumulateType::PreviousTurn) {
      // A scratch registry takes this action's damage, so that asking for a value leaves the
      // battle's own record unchanged.
      RevengeRegistry now;
      // The first argument selects the other side's turn: 1 while BLACK acts, 0 otherwise.
      // Registered this way, the damage is found when the acting side is asked for below.
      now.Register(mVisitor.TurnRegion == Region::BLACK ? 1 : 0, mVisitor.DmgRegistry);
      damage += now.GetWholeAccumulatedDmg(mVisitor.TurnRegion, HP_ModifierType::ANY);
    }
    // With 300 in the sum, 50 from this action and a per of 2, the result is 700. The factor
    // applies after the addition, so it covers both parts.
    return damage * per;
  }
  Decimal* Input(std::string_view name) { return name == "_per" ? &per : nullptr; }

  AccumulateType type;
  Decimal per;
};

// --- sacrifices, growth, charges

Decimal ReadSacrificeShare(const JsonNode& param) {
  // A value under "param" takes precedence over one under "var".
  const JsonNode& own = param["param"]["per"];
  const JsonNode& per = own != nullptr ? own : param["var"]["per"];
  // A missing entry means 100, the full sacrifice, but an entry that is present and cannot be read
  // as a number means 0. The result stays in percent.
  return per == nullptr ? Decimal(100) : Decimal(TryReadNumber<float>(per.Value()).value_or(0.0f));
}

struct BySacrifice final : Piped<BySacrifice, CalcMethod> {
  explicit BySacrifice(const JsonNode& param) : per(ReadSacrificeShare(param)) {}
  Decimal Value(ModelVisitor& mVisitor) const override {
    // per is held in percent and scaled only here: 50 with a sacrifice of 200 gives 100. A pipe
    // that fills "_per" has to supply a percentage too, not a share.
    return per * mVisitor.DmgRegistry.Value(DmgType::SACRIFICE) * 0.01_d;
  }
  Decimal* Input(std::string_view name) { return name == "_per" ? &per : nullptr; }

  Decimal per;
};

struct BySkillOwnerSacrifice final : Piped<BySkillOwnerSacrifice, CalcMethod> {
  explicit BySkillOwnerSacrifice(const JsonNode& param) : per(ReadSacrificeShare(param)) {}
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // Looks up what was sacrificed for this very skill, where BySacrifice takes the total of the
    // action. Using find keeps the lookup from adding an entry to the map, and a skill without one
    // yields 0.
    auto found = mVisitor.SacrificeToValue.find(ModelVisitor::ToEffectToValueKey(skill));
    return found == mVisitor.SacrificeToValue.end() ? Decimal(0) : per * found->second * 0.01_d;
  }
  Decimal* Input(std::string_view name) { return name == "_per" ? &per : nullptr; }

  Decimal per;
};

struct GrowingByTurn final : Piped<GrowingByTurn, CalcMethod> {
  explicit GrowingByTurn(const JsonNode& param) : append(Parse<Decimal>("append", param, 0)) {}
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // The registry keeps its amount under the unique id, so two skills of the same kind grow
    // separately. Without "append" the result is 0.
    return append * mVisitor.Registries.CumulativeDamageRegistory.GetCumulativeDamage(skill.UqId());
  }
  Decimal* Input(std::string_view name) { return name == "_append" ? &append : nullptr; }

  Decimal append;
};

struct ByChargedValue final : CalcMethod {
  explicit ByChargedValue(const JsonNode&) {}

  Decimal Value(ModelVisitor& mVisitor) const override {
    // With no placed skill there is no charge to look up, and 1 leaves a product unchanged.
    if (!mVisitor.PlacedSkill) return 1;
    return mVisitor.Registries.ChargedValueRegistry.GetChargedValue(mVisitor.PlacedSkill->UqId(), mVisitor.TurnCount);
  }

  // A skill that stays in effect keeps the value that it is first asked for.
  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // Unlike the form above, this one works for the skill passed in, whether or not it is the
    // placed one.
    ChargedValueRegistry& charges = mVisitor.Registries.ChargedValueRegistry;
    const Decimal value = charges.GetChargedValue(skill.UqId(), mVisitor.TurnCount);
    // The value is read first and then fixed, so this call changes the registry for a skill that
    // stays. The moment of the first call therefore matters, and an extra early call would fix the
    // value too soon.
    if (skill.IsKeep()) charges.SetFixedValue(skill.UqId(), value);
    return value;
  }
};

// From one amount to another with the number of wedges that the skill has consumed, and on beyond it.
struct ByWedgeConsumption final : Piped<ByWedgeConsumption, CalcMethod> {
  explicit ByWedgeConsumption(const JsonNode& param)
      : wedgeMin(Parse("wedge_min", param, 1)),
        wedgeMax(Parse("wedge_max", param, 1)),
        min(Parse<Decimal>("per_min", param, 0)),
        max(Parse<Decimal>("per_max", param, 0)) {
    // The swap happens once, at construction. A pipe that later fills "min" reaches the field
    // after the swap, which is then the end that came from "per_max".
    if (Parse("invert_minmax", param, false)) std::swap(min, max);
  }

  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // Fewer wedges than wedge_min count as wedge_min, so the result never starts before the first
    // end. There is no upper limit.
    const int wedges = std::max(wedgeMin, mVisitor.Registries.WedgeRegistry.GetConsumeInfo(skill));
    // With wedges from 1 to 5 and amounts from 1 to 3, 3 wedges give 1 + 2 * 2 / 4 = 2, and 7
    // wedges give 1 + 2 * 6 / 4 = 4.
    return min + (max - min) * (wedges - wedgeMin) / (Decimal(wedgeMax) - wedgeMin);
  }
  Decimal* Input(std::string_view name) { return name == "min" ? &min : name == "max" ? &max : nullptr; }

  int wedgeMin;
  int wedgeMax;
  Decimal min;
  Decimal max;
};

// --- between two ends

struct Ends {
  Decimal min;
  Decimal max;

  // Reads one end from the first name that is present: a plain factor, then a reduction in
  // percent, then a percentage. So "mlt_min" of 0.3, "perdown_min" of 70 and "per_min" of 30 all
  // mean 0.3.
  static Decimal Read(const JsonNode& param, std::string_view factor, std::string_view less, std::string_view percent,
                      Decimal fallback) {
    if (auto value = Parse<Decimal>(factor, param)) return *value;
    if (auto value = Parse<Decimal>(less, param)) return 1 - *value * 0.01_d;
    // The constructor that leaves out the percentages passes no name here, so the search ends
    // before the third lookup.
    if (percent.empty()) return fallback;
    if (auto value = Parse<Decimal>(percent, param)) return *value * 0.01_d;
    return fallback;
  }

  // The ends are read independently, so one may come from a factor and the other from a reduction.
  // Without parameters the range runs from 0 to 1.
  explicit Ends(const JsonNode& param)
      : min(Read(param, "mlt_min", "perdown_min", "per_min", 0)),
        max(Read(param, "mlt_max", "perdown_max", "per_max", 1)) {}
  // The nullptr argument carries no data. It only selects this overload.
  Ends(const JsonNode& param, std::nullptr_t)  // without "per_min" and "per_max"
      : min(Read(param, "mlt_min", "perdown_min", {}, 0)), max(Read(param, "mlt_max", "perdown_max", {}, 1)) {}
};

// `max` for the 4 pieces of the opening, `min` for a full board.
struct RangeValueByTotalPieces final : Piped<RangeValueByTotalPieces, CalcMethod> {
  explicit RangeValueByTotalPieces(const JsonNode& param)
      : ends(param, nullptr), countPhase(Parse("count_phase", param, CountPhaseType::TURN_START)) {
    if (Parse("invert_minmax", param, false)) std::swap(ends.min, ends.max);
  }

  Decimal Value(ModelVisitor& mVisitor) const override {
    // TURN_START counts the cells that were filled before the piece was put down; each other phase
    // counts the board as it is now.
    const std::size_t pieces = countPhase == CountPhaseType::TURN_START ? mVisitor.FilledCell_BeforePutPiece.size()
                                                                        : mVisitor.Board.FilledCells().size();
    // There are 32 steps between 4 and 36 pieces. With ends 1 and 3, a board of 20 pieces gives 1
    // + 2 / 32 * 16 = 2. The cast keeps the subtraction signed, as size() is unsigned.
    return ends.min + (ends.max - ends.min) / 32 * (36 - static_cast<int>(pieces));
  }
  Decimal* Input(std::string_view name) { return name == "min" ? &ends.min : name == "max" ? &ends.max : nullptr; }

  Ends ends;
  CountPhaseType countPhase;
};

struct RangeValueByHPDiff final : Piped<RangeValueByHPDiff, ActionValue> {
  explicit RangeValueByHPDiff(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)),
        hpdiff(Parse("hpdiff", param, HPDiffType::LESSER)),
        ends(param) {}

  // LESSER: the fewer HP, the more.
  Decimal Value(ModelVisitor& mVisitor) const override {
    // Here only ENEMY selects the enemy's total, and each other target selects the own one.
    const Decimal left = HPShare(mVisitor, target, TotalHP(mVisitor, target == SkillTarget::ENEMY));
    const Decimal part = (ends.max - ends.min) * left;
    // With ends 1 and 3 and a quarter of the HP left, part is 0.5: LESSER gives 2.5, and the other
    // kind 1.5. As the share is clamped, the result stays between the ends.
    return hpdiff == HPDiffType::LESSER ? ends.max - part : ends.min + part;
  }
  Decimal* Input(std::string_view name) { return name == "_min" ? &ends.min : name == "_max" ? &ends.max : nullptr; }

  SkillTarget target;
  HPDiffType hpdiff;
  Ends ends;
};

// `max` for four cursed pieces, and on beyond it.
struct RangeValueByCursedPieces final : Piped<RangeValueByCursedPieces, CalcMethod> {
  explicit RangeValueByCursedPieces(const JsonNode& param)
      : target(Parse("target", param, SkillTarget::SELF)), ends(param) {
    if (Parse("invert_minmax", param, false)) std::swap(ends.min, ends.max);
  }

  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    // An unknown target gives 0 and not the `min` end, so it is settled before the pieces are
    // counted.
    if (target == SkillTarget::UNKNOWN) return 0;
    const CursedPiecesInfo cursed = mVisitor.GetAllCursedPieces(mVisitor.Card);
    // The two lists are sorted from the acting side's view. If the skill belongs to the other
    // side, they trade places, so that "own" means the skill's owner.
    const bool isOwnersTurn = skill.Region() == mVisitor.TurnRegion;
    const int own = static_cast<int>((isOwnersTurn ? cursed.Result_self : cursed.Result_enemy).size());
    const int others = static_cast<int>((isOwnersTurn ? cursed.Result_enemy : cursed.Result_self).size());
    // SELF counts the owner's pieces, ENEMY the other side's, and each remaining target both
    // together.
    const int count = (target != SkillTarget::ENEMY ? own : 0) + (target != SkillTarget::SELF ? others : 0);
    // With ends 1 and 2, two pieces give 1.5 and six give 2.5. Converting count first matters,
    // because an integer division would turn one to three pieces into 0.
    return ends.min + (ends.max - ends.min) * (Decimal(count) / 4);
  }
  Decimal* Input(std::string_view name) { return name == "_min" ? &ends.min : name == "_max" ? &ends.max : nullptr; }

  SkillTarget target;
  Ends ends;
};

// --- arithmetic

struct AlwaysOne final : CalcMethod {
  explicit AlwaysOne(const JsonNode&) {}
  Decimal Value(ModelVisitor&) const override { return 1; }
};

// Differs from AlwaysOne in that it also answers without a model.
struct SengekiMethod final : CalcMethod {
  explicit SengekiMethod(const JsonNode&) {}
  Decimal Value() const override { return 1; }
  Decimal Value(ModelVisitor&) const override { return 1; }
};

struct Percent final : Piped<Percent, ActionValue> {
  explicit Percent(const JsonNode& param) : value(Parse<Decimal>("per", param, 1)) {}
  // The field holds the raw percentage and is scaled on each call, so 150 gives 1.5 and a piped
  // value must be a percentage as well.
  Decimal Value(ModelVisitor&) const override { return value * 0.01_d; }
  Decimal* Input(std::string_view name) { return name == "value" ? &value : nullptr; }

  Decimal value;
};

struct PercentDown final : Piped<PercentDown, ActionValue> {
  explicit PercentDown(const JsonNode& param) : value(ReadPercent("per", param, 0)) {}
  // Here the field is already a share: 0.3 gives 0.7, and anything above 1 makes the result
  // negative.
  Decimal Value(ModelVisitor&) const override { return 1 - value; }
  Decimal* Input(std::string_view name) { return name == "value" ? &value : nullptr; }

  Decimal value;
};

// Unlike PercentDown it does not answer for a skill.
struct PercentUp final : Piped<PercentUp, CalcMethod> {
  explicit PercentUp(const JsonNode& param) : value(ReadPercent("per", param, 1)) {}
  // A share of 0.25 gives 1.25.
  Decimal Value(ModelVisitor&) const override { return 1 + value; }
  Decimal* Input(std::string_view name) { return name == "value" ? &value : nullptr; }

  Decimal value;
};

// One step of arithmetic on a, b and c.
struct MathFunction : Piped<MathFunction, CalcMethod> {
  // The type is stored as text and examined on each evaluation, so a wrong one is accepted here
  // and fails only when a value is asked for.
  explicit MathFunction(const JsonNode& param)
      : type(Parse<std::string>("type", param, "multi")),
        a(Parse<Decimal>("a", param, 0)),
        b(Parse<Decimal>("b", param, 0)),
        c(Parse<Decimal>("c", param, 0)) {}
  // For the derived methods below, which fix the type and differ only in parameter names and
  // defaults.
  MathFunction(std::string_view type, Decimal a, Decimal b, Decimal c) : type(type), a(a), b(b), c(c) {}

  // Only "clamp" uses c; the other types ignore it.
  Decimal Value() const override {
    if (type == "add") return a + b;
    if (type == "sub") return a - b;
    if (type == "multi") return a * b;
    if (type == "div") {
      // Tested before the division, so a zero divisor ends in this exception. A pipe can still set
      // b to zero after construction, which is why the constructor is not the place for the test.
      if (b == 0) throw std::domain_error("div type function does not support b for zero.");
      return a / b;
    }
    // a is the lower bound, b the upper one and c the amount: 1, 3 and 5 give 3. The lower bound
    // is tested first.
    if (type == "clamp") return c < a ? a : c > b ? b : c;
    throw std::invalid_argument("The calculation method is not specified.");
  }
  Decimal Value(ModelVisitor&) const override { return Value(); }
  Decimal Value(ModelVisitor&, const Skill&) const override { return Value(); }
  Decimal* Input(std::string_view name) {
    // Input can only hand out the address of a Decimal, and type is text. Throwing sets this apart
    // from an unknown name, which returns nullptr.
    if (name == "type") throw std::invalid_argument("a pipe cannot replace the type of a MathFunction.");
    return name == "a" ? &a : name == "b" ? &b : name == "c" ? &c : nullptr;
  }

  std::string type;
  Decimal a;
  Decimal b;
  Decimal c;
};

struct Multiplier final : MathFunction {
  // Missing operands default to 1, so a lone "a" of 5 passes through as 5.
  explicit Multiplier(const JsonNode& param)
      : MathFunction("multi", ParseFirst<Decimal>({"a", "absl"}, param, 1), Parse<Decimal>("b", param, 1),
                     Parse<Decimal>("c", param, 1)) {}
};

struct Subtraction final : MathFunction {
  // "absl" is listed before "a" here, the reverse of Multiplier, so the order matters when a skill
  // gives both. A missing b subtracts nothing.
  explicit Subtraction(const JsonNode& param)
      : MathFunction("sub", ParseFirst<Decimal>({"absl", "a"}, param, 0), Parse<Decimal>("b", param, 0),
                     Parse<Decimal>("c", param, 0)) {}
};

struct Clamp final : MathFunction {
  // Both bounds default to 0, so an upper bound has to be given for a positive c to pass.
  explicit Clamp(const JsonNode& param)
      : MathFunction("clamp", ParseFirst<Decimal>({"a", "min"}, param, 0), ParseFirst<Decimal>({"b", "max"}, param, 0),
                     Parse<Decimal>("c", param, 0)) {}
};

// --- by a condition

class ToggleValue final : public Piped<ToggleValue, CalcMethod> {
 public:
  explicit ToggleValue(const JsonNode& param)
      : on_(ParseFirst<Decimal>({"mlt_toggle_on", "piece_toggle_on"}, param, 1)),
        off_(ParseFirst<Decimal>({"mlt_toggle_off", "piece_toggle_off"}, param, 1)),
        by_(Parse<std::string>("toggle_by", param, "DefaultCondition")) {
    // Only conditions that work without parameters are listed, since only the name is handed to
    // the factory. For any other name condition_ stays empty, and loading the skill goes on.
    static constexpr std::string_view Known[] = {
        "NullCondition", "AlwaysSuccess", "AlwaysFails",  "DefaultCondition", "OpponentTurn",
        "BothTurn",      "IsLeader",      "PlacedCorner", "PlacedSkill",      "IsLeaderThenAlwaysSuccess",
        "PiecesGreater", "PiecesLess",    "FlippedSelf",  "FlippedSelfMock",  "PlacedCursedPiece",
        "IsCursed",      "HasBarrier",
    };
    if (std::ranges::find(Known, by_) != std::end(Known)) condition_ = SkillFactory::Condition(by_);
  }

  Decimal Value(ModelVisitor& mVisitor, const Skill& skill) const override {
    if (!condition_) {
      // An unlisted name is reported each time a value is asked for, and the battle continues with
      // the "off" amount.
      CrashReportHelper::LogException(std::invalid_argument("no condition to toggle by: " + by_));
      return off_;
    }
    return condition_->CanInvoke(skill, mVisitor, nullptr, false) ? on_ : off_;
  }
  Decimal* Input(std::string_view name) {
    return name == "_toggle_on" ? &on_ : name == "_toggle_off" ? &off_ : nullptr;
  }

 private:
  Decimal on_;
  Decimal off_;
  std::string by_;
  SkillConditionPtr condition_;  // one that needs no parameters
};

// Ties the method names to the classes that are built for them. A new method in this group needs a
// row here to be part of ValueMethods. Two names may share a class, as "DefaultCalcMethod" and
// "DCM" do.
constexpr MethodClass VALUE_METHOD_TABLE[] = {
    MethodNamed<NullCalcMethod>("NullCalcMethod"),
    MethodNamed<MockCalcMethod>("MockCalcMethod"),
    MethodNamed<DefaultCalcMethod>("DefaultCalcMethod"),
    MethodNamed<DefaultCalcMethod>("DCM"),
    MethodNamed<ByTotalHP>("ByTotalHP"),
    MethodNamed<ByHPBeforeATK>("ByHPBeforeATK"),
    MethodNamed<HPDiff>("HPDiff"),
    MethodNamed<ByTotalDamaged>("ByTotalDamaged"),
    MethodNamed<ByPhysicalDamaged>("ByPhysicalDamaged"),
    MethodNamed<ByStandardATK>("ByStandardATK"),
    MethodNamed<BySkillDamaged>("BySkillDamaged"),
    MethodNamed<ByPoisonDamaged>("ByPoisonDamaged"),
    MethodNamed<ByEffect>("ByEffect"),
    MethodNamed<ByEffectAtPreviousTurn>("ByEffectAtPreviousTurn"),
    MethodNamed<ByAccumulatedDmg>("ByAccumulatedDmg"),
    MethodNamed<BySacrifice>("BySacrifice"),
    MethodNamed<BySkillOwnerSacrifice>("BySkillOwnerSacrifice"),
    MethodNamed<GrowingByTurn>("GrowingByTurn"),
    MethodNamed<ByChargedValue>("ByChargedValue"),
    MethodNamed<ByWedgeConsumption>("ByWedgeConsumption"),
    MethodNamed<RangeValueByTotalPieces>("RangeValueByTotalPieces"),
    MethodNamed<RangeValueByHPDiff>("RangeValueByHPDiff"),
    MethodNamed<RangeValueByCursedPieces>("RangeValueByCursedPieces"),
    MethodNamed<AlwaysOne>("AlwaysOne"),
    MethodNamed<SengekiMethod>("SengekiMethod"),
    MethodNamed<Percent>("Percent"),
    MethodNamed<PercentDown>("PercentDown"),
    MethodNamed<PercentUp>("PercentUp"),
    MethodNamed<MathFunction>("MathFunction"),
    MethodNamed<Multiplier>("Multiplier"),
    MethodNamed<Subtraction>("Subtraction"),
    MethodNamed<Clamp>("Clamp"),
    MethodNamed<ToggleValue>("ToggleValue"),
    MethodNamed<SkillTypeDictionary>("SkillTypeDictionary"),
};

}  // namespace

std::span<const MethodClass> ValueMethods() {
  // The span points at a table with static lifetime, so it stays valid for the whole run and
  // callers need no copy.
  return VALUE_METHOD_TABLE;
}

// --- ByEffect

static AntiDamageInterest ReadInterest(const JsonNode& param) {
  // Several interests may be listed, and their bits are joined into one value.
  int flags = 0;
  for (AntiDamageInterest interest : SkillParamParser::ParseArray("interest", param, AntiDamageInterest::None))
    flags |= static_cast<int>(interest);
  // "dmg_type" counts only if "interest" has set no bit; otherwise it is not even read.
  return flags ? static_cast<AntiDamageInterest>(flags)
               : ToAntiDamageInterest(Parse("dmg_type", param, HP_ModifierType::UNKNOWN));
}

ByEffect::ByEffect(const JsonNode& param) : interest_(ReadInterest(param)), per_(ReadPercent("per", param, 100)) {}

CalcMethodPtr ByEffect::OverrideInterest(AntiDamageInterest interest) const {
  // Works on a clone, so the parameters of this method keep their own interest.
  JsonNode param = Param().Clone();
  if (param["param"].Kind() != JsonKind::Object) param.Set("param", JsonNode::Object());
  // Set is called on a copy of the node, which relies on such a copy referring to the same data.
  // The interest is written by name, the form in which parameters are parsed.
  JsonNode(param["param"]).Set("interest", EnumName(interest));
  // Building through the factory runs the constructor again, so the share is read anew from the
  // clone along with the new interest.
  return SkillFactory::Method(Name(), param);
}

Decimal ByEffect::Value(ModelVisitor& mVisitor, const Skill& skill) const {
  // Whose turn it is decides which entry holds the damage, since SELF and ENEMY in the registry
  // are seen from the acting side.
  const bool isOwnersTurn = skill.Region() == mVisitor.TurnRegion, isClockBomb = mVisitor.IsClockBombTraverse;
  const DamageRegistry& damage = mVisitor.DmgRegistry;
  // Replaces a type with its clock bomb counterpart while the bombs are being worked through, and
  // leaves it alone otherwise.
  auto inClockBomb = [&](DmgType type) { return damage.Value(isClockBomb ? ToClockBomb(type) : type); };
  switch (interest_) {
    case AntiDamageInterest::Atk:
      return damage.Value(DmgType::ATK) * per_;
    case AntiDamageInterest::Skill:
      // The owner's turn is tested first: reversal damage is then read even during a clock bomb
      // pass.
      return damage.Value(isOwnersTurn  ? DmgType::SKILL_DMG_BY_REVERSAL_WITH_PROTECTION
                          : isClockBomb ? DmgType::CLOCKBOMB_SKILL_DMG_WITH_PROTECTION
                                        : DmgType::SKILL_DMG_WITH_PROTECTION) *
             per_;
    case AntiDamageInterest::Poison:
      return damage.Value(isClockBomb ? DmgType::CLOCKBOMB_POISON_WITH_DRAGONSCALE : DmgType::POISON_WITH_DRAGONSCALE) *
             per_;
    case AntiDamageInterest::Curse:
      return damage.Value(DmgType::CURSE_WITH_PROTECTION) * per_;
    case AntiDamageInterest::Fire:
      // On the owner's turn the fire that hits the acting side counts, otherwise the fire that
      // hits its enemy. Only the latter has a clock bomb counterpart here.
      return (isOwnersTurn ? damage.Value(DmgType::FIRE_WALL_TO_SELF_WITH_PROTECTION)
                           : inClockBomb(DmgType::FIRE_WALL_TO_ENEMY_WITH_PROTECTION)) *
             per_;
    case AntiDamageInterest::Thunderbolt:
      return inClockBomb(DmgType::THUNDERBOLT_WITH_PROTECTION) * per_;
    case AntiDamageInterest::Wave:
      return damage.Value(DmgType::WAVE_WITH_PROTECTION) * per_;
    // The switch compares the whole value and not its single bits. One without a case above gives
    // 0.
    default:
      return 0;
  }
}

// --- SkillTypeDictionary

SkillTypeDictionary::SkillTypeDictionary(const JsonNode& param) {
  // Runs through the enum's own table, so a type added there is picked up with no change here. The
  // key is the lower-case name followed by "_per".
  for (const EnumTable::Member& type : EnumTableOf(SkillType{}).Members()) {
    // The parameter is an increase, so a share of 0.2 is stored as the factor 1.2.
    const Decimal factor = ReadPercent(ToLower(type.name) + "_per", param, 0) + 1;
    // A factor of 1 changes nothing and is left out, so the list holds only the types that the
    // parameters really alter.
    if (factor != 1) factors_.emplace_back(static_cast<SkillType>(type.value), factor);
  }
}

}  // namespace game
