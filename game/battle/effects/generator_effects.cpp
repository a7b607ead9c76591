// Effects that make up further skills: damage fields, elements, horoscopes and the stellar stream.
#include <string>

#include "engine/base/json.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/generated_skills.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// A missing key reads as 0, so amounts that a definition leaves out are 0 and switches that it
// leaves out are off.
int ReadInt(std::string_view key, const JsonNode& param) {
  return Parse<int>(key, param, 0);
}

class DamageField final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::DAMAGE_FIELD; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    // The field is registered under the definition, not under the skill, together with the cells
    // that the method picks at this moment.
    mVisitor.Registries.DamageFieldService.Register(skill->SkillDef(), method.Cells(mVisitor, *skill, {}));
  }
};

// --- elements

// Lays an element on each cell where the side may place.
class ElementalZone final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::ELEMENTALZONE; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // One generator, seeded for this skill, serves the whole zone.
    LegacyRandom random(mVisitor.GetRandomSeed(skill->UqId(), skill->IsPrimary()).Seed);
    const std::vector<Location> cells = mVisitor.Board.PuttableCells(skill->Region());
    // The provider is told the number of cells beforehand and is then asked once for each: five
    // cells mean five calls. The order of the cells settles which element lands where, so sorting
    // them differently would change the zone.
    ElementProvider elements(static_cast<int>(cells.size()), random);
    for (Location cell : cells) {
      mVisitor.Registries.ElementalZoneService.LinkElementToLocation(cell, elements.Provide());
    }
  }
};

// The skills made by elements fire in this action and die where their life ends.
void RegisterSkills(const SkillList& skills, ModelVisitor& mVisitor, TurnStateMachine& machine) {
  // Children are registered in the order in which they were generated; an empty list changes
  // nothing.
  for (const SkillPtr& skill : skills) RegisterChild(skill, mVisitor, machine);
}

// The four amounts are filled in by position, in the order s, p, f, d after the context. All are
// plain integers, so a swap would compile and go unnoticed.
SkillGenData GenDataIn(const JsonNode& param, SkillGenContext context) {
  return {context, ReadInt("absl_s", param), ReadInt("absl_p", param), ReadInt("absl_f", param),
          ReadInt("absl_d", param)};
}

// The amounts are read once, when the effect is made. Each Invoke then lets the element service
// make skills for the Latest context and registers them in the same action.
class React final : public SkillEffect {
 public:
  explicit React(const JsonNode& param) : genData_(GenDataIn(param, SkillGenContext::Latest)) {}

  SkillType Type() const override { return SkillType::REACT; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    const ElementalZoneService& elements = mVisitor.Registries.ElementalZoneService;
    RegisterSkills(elements.GenerateSkillByAcuiredElement(*skill, genData_), mVisitor, stateMachine);
  }

 private:
  SkillGenData genData_;
};

// One class serves both resonances. The type argument fixes at compile time the context, the
// generator that is called and the type that is reported.
template <SkillType type>
class Resonance final : public SkillEffect {
 public:
  // Each amount has a maximum with a key of its own. One that is missing is passed on as 0, not as
  // "no limit".
  explicit Resonance(const JsonNode& param)
      : genData_(GenDataIn(param, IsMono ? SkillGenContext::Most : SkillGenContext::All)),
        max_{ReadInt("absl_s_max", param), ReadInt("absl_p_max", param), ReadInt("absl_f_max", param),
             ReadInt("absl_d_max", param)} {}

  SkillType Type() const override { return type; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    const ElementalZoneService& elements = mVisitor.Registries.ElementalZoneService;
    // This choice has to agree with the context set in the constructor: Most goes with the mono
    // generator, All with the other one. Both hang on IsMono, so they cannot drift apart.
    RegisterSkills(IsMono ? elements.GenerateSkillByMostAcuiredElement(*skill, genData_, max_)
                          : elements.GenerateSkillByAllAcuiredElement(*skill, genData_, max_),
                   mVisitor, stateMachine);
  }

 private:
  static constexpr bool IsMono = type == SkillType::RESONANCE_MONO;

  SkillGenData genData_;
  ResonanceMaxValue max_;
};

// Makes one element of another.
template <SkillType type>
class ElementTranfer final : public SkillEffect {
 public:
  // Fills just the fields that belong to the type; the rest keep the defaults of SkillGenData. An
  // "absl" of 300 goes to AbslS for TRANS_DAMAGE but to AbslD for TRANS_HEAL, while
  // TRANS_POISON_BOLIDE reads two keys of its own.
  explicit ElementTranfer(const JsonNode& param) {
    if constexpr (type == SkillType::TRANS_HEAL) genData_.AbslD = ReadInt("absl", param);
    if constexpr (type == SkillType::TRANS_DAMAGE) genData_.AbslS = ReadInt("absl", param);
    if constexpr (type == SkillType::TRANS_POISON_BOLIDE) {
      genData_.AbslP = ReadInt("absl_p", param);
      genData_.AbslF = ReadInt("absl_f", param);
    }
  }

  SkillType Type() const override { return type; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    ElementalZoneService& elements = mVisitor.Registries.ElementalZoneService;
    // The children are made before the elements are shifted, so the generator sees the elements as
    // they stood when the skill fired. Turning the two calls round would show it the changed ones.
    const SkillList children = elements.GenerateSkillBySkillType(*skill, type, genData_);
    // The zone to be increased is the one that was selected for this skill's id.
    elements.IncreaseElementalAndDecreaseMostElemental(mVisitor, *skill,
                                                       elements.GetSelectElementalZone(skill->UqId()));
    RegisterSkills(children, mVisitor, stateMachine);
  }

 private:
  SkillGenData genData_;
};

// --- stars

class StellarStream final : public SkillEffect {
 public:
  // Eight integers in a row are filled in by position, with "per" after the four numbered amounts.
  // A change of order here or in the struct would shift values silently. A missing tribe is
  // UNKNOWN.
  explicit StellarStream(const JsonNode& param)
      : genData_{ReadInt("per_high", param), ReadInt("per_low", param), ReadInt("absl", param),
                 ReadInt("absl_1", param),   ReadInt("absl_2", param),  ReadInt("absl_3", param),
                 ReadInt("absl_4", param),   ReadInt("per", param),     Parse<Tribe>("tribe", param, Tribe::UNKNOWN)} {}

  SkillType Type() const override { return SkillType::STELLARSTREAM; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    // The service both records the stream and creates its skill, which is why it needs the state
    // machine besides the board.
    mVisitor.Registries.StellarStreamService.RegisterAndCreateSkill(skill, genData_, mVisitor, stateMachine);
  }

 private:
  StellarStreamSkillGenData genData_;
};

class Horoscope final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::HOROSCOPE; }
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod&) const override {
    // Activates the horoscope and makes no skill; the skills come from HoroscopeGroup, through the
    // same service.
    mVisitor.Registries.HoroscopeService.Activate(skill);
  }
};

// Two skills, one for the day and one for the night, with amounts of their own.
template <SkillType type>
class HoroscopeGroup final : public SkillEffect {
 public:
  // Both halves are turned into definitions here, once, so Invoke has nothing left to parse.
  explicit HoroscopeGroup(const JsonNode& param) : genData_(SeparateMethod(param)) {}

  SkillType Type() const override { return type; }
  bool IsInvokableSummonedTurn() const override { return true; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod&) const override {
    mVisitor.Registries.HoroscopeService.RegisterAndCreateSkill(skill, genData_, mVisitor, stateMachine);
  }

 private:
  // Picks one method for both halves: Whisper if "coefficient" is at least 1, else a range by HP
  // difference if "calc_max" is at least 1, else a fixed amount. The keys of the second half have
  // no say: "calc_max2" alone does not make a range.
  static HoroscopeSkillGenData SeparateMethod(const JsonNode& param) {
    const bool isWhisper = ReadInt("coefficient", param) >= 1;
    const bool isRange = !isWhisper && ReadInt("calc_max", param) >= 1;
    // Takes the names of the keys, not their values, so that the same code can build either half
    // from its own set of keys.
    const auto half = [&](std::string_view absl, std::string_view max, std::string_view coefficient) {
      // Built anew for each half, so the cell status that Whisper adds below stays within its own
      // definition.
      JsonNode constants = JsonNode::Object({{"clock", JsonNode::Object({{"type", "lifetime"}})}});
      if (isWhisper) {
        constants.Set("cell_status", "advanced");
        // The amounts differ between the halves, but target and "pick2" are read from the same
        // keys for both.
        return JsonNode::Object({{"const", constants},
                                 {"param", JsonNode::Object({{"calc_min", ReadInt(absl, param)},
                                                             {"calc_max", ReadInt(max, param)},
                                                             {"coefficient", ReadInt(coefficient, param)}})},
                                 {"var", JsonNode::Object({{"target", TargetIn(param)},
                                                           {"pick2", Parse<std::string>("pick2", param, "")}})}});
      }
      if (isRange) {
        // With "absl_1" 100 and "calc_max" 300 the first half ranges from 100 to 300. Target and
        // direction are fixed here and not read from the definition.
        return JsonNode::Object({{"const", constants},
                                 {"param", JsonNode::Object({{"mlt_min", ReadInt(absl, param)},
                                                             {"mlt_max", ReadInt(max, param)},
                                                             {"target", "self"},
                                                             {"hpdiff", "lesser"}})}});
      }
      // With "absl_1" 200 and "absl_2" 500 the halves give 200 and 500; the keys for maximum and
      // coefficient are not read.
      return JsonNode::Object({{"const", constants}, {"param", JsonNode::Object({{"absl", ReadInt(absl, param)}})}});
    };
    return {isWhisper ? "Whisper"
            : isRange ? "RangeValueByHPDiff"
                      : "DefaultCalcMethod",
            half("absl_1", "calc_max", "coefficient"), half("absl_2", "calc_max2", "coefficient2")};
  }

  static std::string TargetIn(const JsonNode& param) {
    // The first key that is present wins, so a target meant for the group goes before one for
    // Whisper, and both before the plain one. With none of them the target is empty.
    for (std::string_view key : {"target@HoroscopeGroup", "target@Whisper", "target"}) {
      if (auto target = Parse<std::string>(key, param)) return *target;
    }
    return {};
  }

  HoroscopeSkillGenData genData_;
};

}  // namespace

std::span<const EffectClass> GeneratorEffects() {
  // Each type argument makes a class of its own and needs its own row. The horoscope groups differ
  // in nothing but the type they report.
  static constexpr EffectClass Rows[] = {
      EffectNamed<DamageField>("DamageField"),
      EffectNamed<ElementalZone>("ElementalZone"),
      EffectNamed<React>("React"),
      EffectNamed<Resonance<SkillType::RESONANCE_MONO>>("ResonanceMono"),
      EffectNamed<Resonance<SkillType::RESONANCE_TRI>>("ResonanceTri"),
      EffectNamed<ElementTranfer<SkillType::TRANS_HEAL>>("TransHeal"),
      EffectNamed<ElementTranfer<SkillType::TRANS_POISON_BOLIDE>>("TransPoisonBolide"),
      EffectNamed<ElementTranfer<SkillType::TRANS_DAMAGE>>("TransDamage"),
      EffectNamed<StellarStream>("StellarStream"),
      EffectNamed<Horoscope>("Horoscope"),
      EffectNamed<HoroscopeGroup<SkillType::HOROSCOPE_TBHL>>("HoroscopeTBHL"),
      EffectNamed<HoroscopeGroup<SkillType::HOROSCOPE_DMGHL>>("HoroscopeDMGHL"),
      EffectNamed<HoroscopeGroup<SkillType::HOROSCOPE_DRPS>>("HoroscopeDRPS"),
      EffectNamed<HoroscopeGroup<SkillType::HOROSCOPE_DRDMG>>("HoroscopeDRDMG"),
  };
  return Rows;
}

}  // namespace game
