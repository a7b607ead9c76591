// Effects that make, use and destroy what a side gathers: mana, souls, spiritual power and wedges.
#include <algorithm>

#include "engine/base/text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/cell_filter.h"
#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/seeded_order.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// Effects are shared between skills and threads, so this one, like the others here, reads its
// parameters once in the constructor; Invoke is const and writes only to what mVisitor holds.
class Manalize final : public SkillEffect {
 public:
  // Without "mana_wo" the colour is None, and without "absl" one mana is made. Here "absl" is a
  // count, while for the soul effects below the same key is damage.
  explicit Manalize(const JsonNode& param)
      : color_(Parse<ManaColor>("mana_wo", param, ManaColor::None)), count_(Parse<int>("absl", param, 1)) {}

  SkillType Type() const override { return SkillType::MANALIZE; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    mVisitor.Registries.ManaRegistry.Resister(mVisitor.TurnRegion, {color_, skill}, count_);
  }

 private:
  ManaColor color_;
  int count_;
};

class Manacide final : public SkillEffect {
 public:
  explicit Manacide(const JsonNode& param) : color_(Parse<ManaColor>("mana_wo", param, ManaColor::None)) {}

  SkillType Type() const override { return SkillType::MANACIDE; }

  void Invoke(const SkillPtr&, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod& method) const override {
    // The other side loses the mana, hence the inverted region. The amount comes from the calc
    // method, not from a parameter of this effect, and is asked for without the board or the
    // skill.
    mVisitor.Registries.ManaRegistry.UnResister(BattleUtils::Invert(mVisitor.TurnRegion), color_,
                                                method.Value().ToInt());
  }

 private:
  ManaColor color_;
};

class ManaComsumer final : public SkillEffect {
 public:
  explicit ManaComsumer(const JsonNode& param)
      : color_(Parse<ManaColor>("mana_wo", param, ManaColor::None)), amount_(Parse<int>("amount", param, 0)) {}

  SkillType Type() const override { return SkillType::MANA_COMSUMER; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // Zero is also what a missing "amount" gives, so such a definition consumes nothing and
    // ManaConsumption is not called at all.
    if (amount_ <= 0) return;
    RegistryFacade& registries = mVisitor.Registries;
    registries.ManaConsumption.Comsume(*skill->SkillDef(), registries.ManaRegistry, mVisitor.TurnRegion, color_,
                                       amount_);
  }

 private:
  ManaColor color_;
  int amount_;
};

// --- souls: they raise the spiritual power and reserve damage, which later steps deal

class SoulEffect : public SkillEffect {
 public:
  DamageElement DamageType() const override { return damageType_; }

 protected:
  // The name is turned into a flag once here, so that Invoke does not have to search through the
  // flag texts each time.
  explicit SoulEffect(const JsonNode& param) : damageType_(KindNamed(Parse<std::string>("dmg_type", param, ""))) {}

 private:
  // One flag, as "Thunder".
  static DamageElement KindNamed(const std::string& name) {
    // Tries each single bit and compares its text with the name, so a new flag needs no change
    // here. The one must be 64 bits wide, because shifting an int by 32 or more is undefined.
    for (int bit = 0; bit < 64; ++bit)
      if (const auto kind = static_cast<DamageElement>(std::uint64_t{1} << bit); FlagsText(kind) == name) return kind;
    // Reached when no single bit has that text, for instance when the name joins several flags.
    return DamageElement::SkillDmg;
  }

  DamageElement damageType_;
};

class SoulConsumer final : public SoulEffect {
 public:
  explicit SoulConsumer(const JsonNode& param)
      : SoulEffect(param),
        soul_(Parse<int>("soul", param, 0)),
        amount_(Parse<int>("amount", param, 0)),
        absl_(Parse<int>("absl", param, 0)) {}

  SkillType Type() const override { return SkillType::SOUL_CONSUMER; }
  // Only reported through this method: Invoke does not check or use the limit itself.
  int MaxSoul() const override { return soul_; }
  // The same amount that Invoke multiplies by the flips, so the two have to change together.
  int FlipPower() const override { return amount_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // FLines can be null, which counts as no flips. The power then grows by 0, but the damage
    // below is still reserved.
    const int flips = mVisitor.FLines ? static_cast<int>(mVisitor.FLines->Flips().size()) : 0;
    SpiritualPower& power = mVisitor.Registries.SpiritualPower;
    // With an amount of 5 and 3 flips the side gets 15 power; the damage reserved next is the
    // plain "absl" and does not grow with the flips.
    power.AddPower(mVisitor.TurnRegion, amount_ * flips);
    power.ReserveDamage(skill, DamageType(), absl_);
  }

 private:
  int soul_;
  int amount_;
  int absl_;
};

// The parameters for one or three souls taken: of "absl_1" and "absl_3" one becomes "absl" and the other one goes.
JsonNode ParamForSouls(const JsonNode& param, int consumed) {
  // Every count other than 1 is treated as 3 here, so the caller has to rule out the rest first.
  const std::string_view own = consumed == 1 ? "_1" : "_3", other = consumed == 1 ? "_3" : "_1";
  JsonNode result = JsonNode::Object();
  // Only these three sections reach the result; anything else in the parameters is left behind.
  for (std::string_view section : {"const", "var", "param"}) {
    JsonNode values = JsonNode::Object();
    for (const JsonMember& member : param[section].Members()) {
      std::string key(member.key.Value());
      // For three souls "absl_3" is stored as "absl" and "absl_1" is skipped. A key with neither
      // ending keeps its name and so holds for both counts.
      if (key.find(own) != std::string::npos) {
        key = Replace(key, own, "");
      } else if (key.find(other) != std::string::npos) {
        continue;
      }
      values.Set(key, member.value.Value());
    }
    result.Set(section, std::move(values));
  }
  return result;
}

class SoulUser final : public SoulEffect {
 public:
  explicit SoulUser(const JsonNode& param)
      : SoulEffect(param), amount1_(Parse<int>("amount_1", param, 0)), amount3_(Parse<int>("amount_3", param, 0)) {}

  SkillType Type() const override { return SkillType::SOUL_USER; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    RegistryFacade& registries = mVisitor.Registries;
    // The souls must already be recorded as consumed when this runs; the effect only reads the
    // count and takes none itself.
    const int consumed = registries.SoulRegistry.ConsumedSoul(mVisitor.TurnRegion);
    // Any other count, zero included, gives neither power nor damage. The choices below rely on
    // this, since they take everything that is not 1 as 3.
    if (consumed != 1 && consumed != 3) return;
    registries.SpiritualPower.AddPower(mVisitor.TurnRegion, consumed == 1 ? amount1_ : amount3_);

    // Only the name of the given method is used. NullCalcMethod is swapped for DefaultCalcMethod,
    // so that the value is worked out from the chosen parameters.
    const std::string_view name = method.Name() == "NullCalcMethod" ? "DefaultCalcMethod" : method.Name();
    // Built anew on each call, because the parameters depend on how many souls were consumed this
    // time.
    const CalcMethodPtr value = SkillFactory::Method(name, ParamForSouls(skill->SkillDef()->Param, consumed));
    // This damage is reserved with the SoulRegistry, whereas SoulConsumer and SoulLiberator
    // reserve theirs with the SpiritualPower.
    registries.SoulRegistry.ReserveDamage(skill, DamageType(), value->Value(mVisitor, *skill).ToInt());
  }

 private:
  int amount1_;
  int amount3_;
};

class SoulLiberator final : public SoulEffect {
 public:
  explicit SoulLiberator(const JsonNode& param)
      : SoulEffect(param), amount_(Parse<int>("amount", param, 0)), absl_(Parse<int>("absl", param, 0)) {}

  SkillType Type() const override { return SkillType::SOUL_LIBERATOR; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    SpiritualPower& power = mVisitor.Registries.SpiritualPower;
    // The order matters: the amount is added first so that it is already there when the power is
    // liberated, and the damage is reserved last.
    power.AddPower(mVisitor.TurnRegion, amount_);
    mVisitor.Registries.SoulRegistry.LiberateSoul(mVisitor.TurnRegion);
    power.Liberate(mVisitor.TurnRegion);
    power.ReserveDamage(skill, DamageType(), absl_);
  }

 private:
  int amount_;
  int absl_;
};

// --- wedges

class WedgeGenerator final : public SkillEffect {
 public:
  explicit WedgeGenerator(const JsonNode& param) : thunderbolt_(Parse<int>("tb", param, 0)), filter_(param) {}

  SkillType Type() const override { return SkillType::WEDGE_GENERATOR; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    WedgeRegistry& wedges = mVisitor.Registries.WedgeRegistry;
    // Serves to keep a side from getting a second wedge on the same cell. Only its own wedges are
    // looked up, so those of the opponent do not rule a cell out here.
    const std::vector<WedgeInfo> own = wedges.GetWedgeInfos(mVisitor.TurnRegion);
    CellList cells = mVisitor.Board.EmptyCells();
    std::erase_if(cells, [&](const GameBoardCellModel* cell) {
      return std::ranges::find(own, cell->Location(), &WedgeInfo::Location) != own.end();
    });
    // The filter of the definition sees only the cells still free for a wedge, and the method then
    // picks from what it leaves, so no pick is wasted on an occupied cell.
    cells = filter_.Filter(std::move(cells), mVisitor.TurnRegion, mVisitor.GetSkillLocation(*skill), mVisitor.Board);

    const RandomSeed seed = mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary());
    std::vector<Location> targets;
    for (const GameBoardCellModel* cell : method.Cells(std::move(cells), &seed)) targets.push_back(cell->Location());
    wedges.RegisterWedge(targets, mVisitor.TurnRegion, thunderbolt_);
  }

 private:
  int thunderbolt_;
  CellFilter filter_;
};

class WedgeConsumer final : public SkillEffect {
 public:
  // "amount" wins whenever it is present, even as 0, because value_or looks at presence and not at
  // the value. Then comes "wedge_max", and without both -1 stands.
  explicit WedgeConsumer(const JsonNode& param)
      : amount_(Parse<int>("amount", param).value_or(Parse<int>("wedge_max", param, -1))) {}

  SkillType Type() const override { return SkillType::WEDGE_CONSUMER; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    WedgeRegistry& wedges = mVisitor.Registries.WedgeRegistry;
    // Goes by the side of the skill, while WedgeGenerator goes by the side whose turn it is.
    const std::vector<WedgeInfo> own = wedges.GetWedgeInfos(skill->Region());
    // Other negative amounts become 0 before the cast, which would otherwise turn -2 into a huge
    // unsigned number.
    const std::size_t amount = amount_ == -1 ? own.size() : static_cast<std::size_t>(std::max(amount_, 0));
    std::vector<Location> taken;
    const std::int32_t seed = mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary()).Seed;
    for (const WedgeInfo& wedge : ChooseSeeded(seed, own, amount)) taken.push_back(wedge.Location);
    wedges.ConsumeWedge(CreditedSkill(skill, stateMachine), taken);
  }

 private:
  // What a skill's own consumer takes is the skill's.
  static SkillPtr CreditedSkill(const SkillPtr& skill, const TurnStateMachine& stateMachine) {
    // A skill of another type that runs this effect is credited directly. For a WEDGE_CONSUMER the
    // first skill of another type with the same id and the same primary flag is sought, and if
    // there is none the consumer itself is credited.
    if (skill->Type() != SkillType::WEDGE_CONSUMER) return skill;
    const auto found = std::ranges::find_if(stateMachine.AllSkills, [&](const SkillPtr& other) {
      return other->Type() != SkillType::WEDGE_CONSUMER && other->IsPrimary() == skill->IsPrimary() &&
             other->UqId() == skill->UqId();
    });
    return found == stateMachine.AllSkills.end() ? skill : *found;
  }

  int amount_;  // -1: all
};

class Thunderbolt final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::THUNDERBOLT; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The value is worked out with the board and the skill at hand, so it can differ from one
    // firing to the next.
    mVisitor.ThunderboltToOpponent(*skill, method.Value(mVisitor, *skill));
  }
};

}  // namespace

// An effect class can be made by name only if it has a row in such a table. The rows are static,
// so the returned span stays valid after the call.
std::span<const EffectClass> ResourceEffects() {
  static constexpr EffectClass Rows[] = {
      EffectNamed<Manalize>("Manalize"),
      EffectNamed<Manacide>("Manacide"),
      EffectNamed<ManaComsumer>("ManaComsumer"),
      EffectNamed<SoulConsumer>("SoulConsumer"),
      EffectNamed<SoulUser>("SoulUser"),
      EffectNamed<SoulLiberator>("SoulLiberator"),
      EffectNamed<WedgeGenerator>("WedgeGenerator"),
      EffectNamed<WedgeConsumer>("WedgeConsumer"),
      EffectNamed<Thunderbolt>("Thunderbolt"),
  };
  return Rows;
}

}  // namespace game
