// Effects that strengthen and weaken cards and skills.
#include <algorithm>

#include "game/base/numbers/rounding.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_filter.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

using SkillParamParser::Parse;

// The first key that yields something other than UNKNOWN wins, so "range_fx" goes before "range".
// E needs an UNKNOWN member, which stands for a missing value here.
template <class E>
E ParseKnown(std::initializer_list<std::string_view> keys, const JsonNode& param, E fallback) {
  for (std::string_view key : keys) {
    if (const E value = Parse<E>(key, param, E::UNKNOWN); value != E::UNKNOWN) return value;
  }
  return fallback;
}

bool Matches(Tribe wanted, const BattleCard& card) {
  return wanted == Tribe::ALL || wanted == card.Tribe;
}

// The hand of the other side than the skill's.
BattleCardList OpponentsHand(const Skill& skill, const ModelVisitor& mVisitor) {
  // Deck_self belongs to the side whose turn it is, not to the skill's owner; the comparison keeps
  // the answer right when a skill fires in the other side's turn.
  const BattleDeck* deck = skill.Region() == mVisitor.TurnRegion ? mVisitor.Deck_opponent : mVisitor.Deck_self;
  return deck->BackStage.AllEntries();
}

// Pieces of a side that still can fire a combo.
BattleCardList PiecesWithCombo(const GameBoardModel& board, Region side) {
  BattleCardList cards;
  for (const GameBoardCellModel* cell : board.GetRegionCells(side)) {
    const BattleCardPtr& card = cell->Card();
    // The order guards the dereferences: an empty cell has no card, and a card may have no second
    // skill.
    if (card && card->Skill_Secondary && !card->Skill_Secondary->IsNull() && !card->Skill_Secondary->IsPrimary) {
      cards.push_back(card);
    }
  }
  return cards;
}

// Gives one factor, worked out beforehand, to each target of the tribe. Null entries are allowed
// and skipped, so callers can pass mVisitor.Card unchecked.
void RegisterFactor(BattleCardList targets, Tribe tribe, const SkillPtr& skill, const Decimal& factor,
                    ModelVisitor& mVisitor) {
  for (const BattleCardPtr& card : targets) {
    if (card && Matches(tribe, *card)) mVisitor.RegisterBuff(card->UqId, skill, factor, skill->IsKeep());
  }
}

// Works out one factor and registers it for the cards that range_ selects: the placed card, the
// acting side's hand or, for any other range, its pieces with a combo.
class Buff : public SkillEffect {
 public:
  explicit Buff(const JsonNode& param)
      : range_(ParseKnown({"range_fx", "range"}, param, SkillRange::PLACED)),
        tribe_(ParseKnown({"tribe_fx", "tribe"}, param, Tribe::ALL)),
        max_(Parse<Decimal>("mlt_max_fx", param, 0)) {}

  SkillType Type() const override { return SkillType::BUFF; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const ISkillDef& definition = *skill->SkillDef();
    const bool asksForOwner = SkillUtils::IsChargeType(definition) || SkillUtils::IsToggleType(definition) ||
                              SkillUtils::IsRangeType(definition);
    // Charge, toggle and range skills pass themselves to the method; for the others it works from
    // the visitor alone.
    Decimal factor = asksForOwner ? method.Value(mVisitor, *skill) : method.Value(mVisitor);
    // With a maximum of 3, a factor of 3.5 becomes 3; with 0 it stays 3.5.
    if (max_ > 0 && factor > max_) factor = max_;

    switch (range_) {
      case SkillRange::PLACED:
        // ALL instead of tribe_: the placed card gets the buff whatever tribe the parameters name.
        return RegisterFactor({mVisitor.Card}, Tribe::ALL, skill, factor, mVisitor);
      case SkillRange::BACKSTAGE:
        return RegisterFactor(mVisitor.Deck_self->BackStage.AllEntries(), tribe_, skill, factor, mVisitor);
      default:
        return RegisterFactor(PiecesWithCombo(mVisitor.Board, mVisitor.TurnRegion), tribe_, skill, factor, mVisitor);
    }
  }

 private:
  SkillRange range_;
  Tribe tribe_;
  Decimal max_;  // 0: none
};

// A buff whose card also breaks through what guards the other side.
class Penetrate final : public Buff {
 public:
  explicit Penetrate(const JsonNode& param) : Buff(param) {
    // Kept apart from the tribe_ of Buff, which selects the cards to strengthen. Without "pen_fx"
    // it stays ALL.
    const JsonNode& tribe = param["var"]["pen_fx"];
    if (tribe != nullptr) specTribe_ = SkillUtils::ToEnum<Tribe>(tribe);
  }

  SkillType Type() const override { return SkillType::PENETRATE; }
  Tribe SpecTribe() const override { return specTribe_; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    Buff::Invoke(skill, mVisitor, stateMachine, method);
    // Happens even if the buff found no card to strengthen.
    mVisitor.Registries.PenetrateRegistory.Register(skill);
  }

 private:
  Tribe specTribe_ = Tribe::ALL;
};

// Lowers cards by a factor that can't fall below least_. The hand and board ranges aim at the
// opponent, while PLACED acts on the placed card itself.
class DeBuff final : public SkillEffect {
 public:
  explicit DeBuff(const JsonNode& param)
      : range_(Parse<SkillRange>("range", param, SkillRange::BACKSTAGE)),
        tribe_(Parse<Tribe>("tribe", param, Tribe::ALL)),
        minAtk_(Parse<int>("absl", param, 0)),
        least_((100 - Parse<Decimal>("per_max_fx", param, 100)) * 0.01_d) {}

  SkillType Type() const override { return SkillType::DEBUFF; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const bool asksForOwner = SkillUtils::GetMethod(*skill, "ByWedgeConsumption") != nullptr;
    const Decimal value = asksForOwner ? method.Value(mVisitor, *skill) : method.Value(mVisitor);
    // "per_max_fx" is the deepest cut in percent: 40 makes least_ 0.6, so a value of 0.5 is raised
    // to 0.6. The default of 100 makes it 0.
    const Decimal factor = KWMath::Max(value, least_);
    if (range_ == SkillRange::PLACED) {
      RegisterFactor({mVisitor.Card}, Tribe::ALL, skill, factor, mVisitor);
    } else if (range_ == SkillRange::BACKSTAGE) {
      BattleCardList hand = OpponentsHand(*skill, mVisitor);
      // Only the hand is filtered by ATK: with a minimum of 500, a card of 499 drops out and one
      // of 500 stays.
      std::erase_if(hand, [&](const BattleCardPtr& card) { return card->ATK < minAtk_; });
      RegisterFactor(std::move(hand), tribe_, skill, factor, mVisitor);
    } else {
      // The side follows from the turn here, while the hand above follows from the skill's region.
      RegisterFactor(PiecesWithCombo(mVisitor.Board, BattleUtils::Invert(mVisitor.TurnRegion)), tribe_, skill, factor,
                     mVisitor);
    }
  }

 private:
  SkillRange range_;
  Tribe tribe_;
  int minAtk_;
  Decimal least_;
};

// Registers the same amount for each card of the tribe in the opponent's hand; the method is asked
// once, before the loop.
class Coercion final : public SkillEffect {
 public:
  explicit Coercion(const JsonNode& param) : tribe_(Parse<Tribe>("tribe", param, Tribe::ALL)) {}

  SkillType Type() const override { return SkillType::COERCION; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const int amount = method.Value(mVisitor).ToInt();
    for (const BattleCardPtr& card : OpponentsHand(*skill, mVisitor)) {
      if (Matches(tribe_, *card)) mVisitor.RegisterCoercionValue(card->UqId, skill, amount);
    }
  }

 private:
  Tribe tribe_;
};

// Leaves the acting side one card of its hand to place.
class LockEntry final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::LOCK_BS; }

  void Invoke(const SkillPtr&, ModelVisitor& mVisitor, TurnStateMachine&, const CalcMethod& method) const override {
    const BattleDeck& deck = *mVisitor.Deck_self;
    // Which card stays free is up to the method, which chooses from the whole hand.
    mVisitor.SkillActivityRegistry.LockBackStage(deck, method.Card(mVisitor, deck.BackStage.AllEntries()));
  }
};

class ExpandHP final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::EXPAND_HP; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine&,
              const CalcMethod& method) const override {
    const int wanted = KWMath::RoundDecimalToInt(method.Value(mVisitor));
    const int total = KWMath::RoundDecimalToInt(mVisitor.DmgRegistry.Value(DmgType::SELF_INCLEASED_TOTAL_HP));
    // The method names the total to reach, not the increase: 25000 wanted with 22000 registered
    // passes on 3000. Both are rounded first, so the difference is whole, and it is negative if
    // the wanted total is the lower one.
    mVisitor.SetHpExpand(*skill, wanted - total);
  }
};

// Checks the condition itself and, for an AndCondGroup, its direct children; groups nested deeper
// aren't searched. The skill must have a condition, as it is dereferenced at once.
bool AsksForSkillsOnBoard(const Skill& skill) {
  const auto asks = [](const SkillConditionPtr& condition) { return condition->Name() == "HasSkillOnBoard"; };
  const auto* group = dynamic_cast<const AndCondGroup*>(skill.Condition().get());
  return asks(skill.Condition()) || (group && std::ranges::any_of(group->Children(), asks));
}

// Enhances the skills on the board that the skill's own condition asks for.
class SkillParamChanger final : public SkillEffect {
 public:
  // filter_ and target_ come from the converted parameters of HasSkillOnBoard, not from the
  // skill's own. The extra 0 only selects the private constructor, which would otherwise have the
  // same signature.
  explicit SkillParamChanger(const JsonNode& param)
      : SkillParamChanger(SkillFactory::ConvertExtendParameter(param, "HasSkillOnBoard"), 0) {}

  SkillType Type() const override { return SkillType::PARAM_CHANGE; }

  // Gives the factors under names: a single "revenge" or "convert", 0 if there is no factor, or
  // else one entry for each skill type in lower case, such as "fire_wall".
  std::map<std::string, Decimal> GetKihu(const Skill& skill, ModelVisitor& mVisitor) const override {
    if (!AsksForSkillsOnBoard(skill)) return {};
    const Factors factors = FactorsOf(*skill.Method(), mVisitor);
    const bool isRevenge = filter_.IsRevenge();
    if (isRevenge || filter_.IsOnlyConvertSkill()) {
      // Revenge factors are looked up under UNKNOWN, the same key that Invoke uses.
      const Decimal* factor = Find(factors, isRevenge ? SkillType::UNKNOWN : SkillType::CONVERT_DAMAGE);
      return {{isRevenge ? "revenge" : "convert", factor ? *factor : Decimal(0)}};
    }
    std::map<std::string, Decimal> kihu;
    // If a type occurs twice, emplace keeps the first factor, as Find does.
    for (const auto& [type, factor] : factors) kihu.emplace(ToLower(EnumName(type)), factor);
    return kihu;
  }

  // Works in two steps from one set of factors: first the matching skills on the board, then the
  // fire of each side aimed at. Without HasSkillOnBoard in the condition it does nothing.
  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    if (!AsksForSkillsOnBoard(*skill)) return;
    const Factors factors = FactorsOf(method, mVisitor);
    const Region own = skill->Region(), other = BattleUtils::Invert(own);

    for (const SkillPtr& target : filter_.Filter(stateMachine.AllSkills, mVisitor)) {
      // SELF and ENEMY are seen from the owner of this skill, not from the side whose turn it is.
      const bool isAimedAt = target_ == SkillTarget::BOTH ||
                             (target_ == SkillTarget::SELF && target->Region() == own) ||
                             (target_ == SkillTarget::ENEMY && target->Region() == other);
      if (!isAimedAt) continue;
      const SkillType type = AmountOf(*target);
      // The key finds the factor, the type says where it is stored. They differ for revenge and
      // convert filters, which have one factor for skills of various types.
      const SkillType key = filter_.IsRevenge()            ? SkillType::UNKNOWN
                            : filter_.IsOnlyConvertSkill() ? SkillType::CONVERT_DAMAGE
                                                           : type;
      if (const Decimal* factor = Find(factors, key)) {
        mVisitor.EnhancedSkillRegistry.Register(type, *target->SkillDef(), *factor);
      }
    }

    // Fire is handled by side, apart from the skills above, and only if the filter names FIRE_WALL
    // and a factor for it exists.
    const Decimal* fire =
        filter_.IsTargetSkillType(SkillType::FIRE_WALL) ? Find(factors, SkillType::FIRE_WALL) : nullptr;
    if (!fire) return;
    // Each test rules out only the opposite target, so BOTH passes the two of them.
    if (target_ != SkillTarget::ENEMY) EnhanceFireOf(own, *fire, mVisitor);
    if (target_ != SkillTarget::SELF) EnhanceFireOf(other, *fire, mVisitor);
  }

 private:
  using Factors = std::vector<std::pair<SkillType, Decimal>>;

  SkillParamChanger(const JsonNode& param, int)
      : filter_(param), target_(Parse<SkillTarget>("target", param, SkillTarget::BOTH)) {}

  // A SkillTypeDictionary brings a factor for each of its types. Any other method is asked for its
  // value once for each type in the filter.
  Factors FactorsOf(const CalcMethod& method, ModelVisitor& mVisitor) const {
    if (const auto* dictionary = dynamic_cast<const SkillTypeDictionary*>(&method)) return dictionary->Factors();
    Factors factors;
    for (SkillType type : filter_.TargetSkillType()) factors.emplace_back(type, method.Value(mVisitor));
    return factors;
  }

  // Null means that there is no factor for the key. The pointer leads into the given list, which
  // therefore has to outlive it.
  static const Decimal* Find(const Factors& factors, SkillType key) {
    const auto found = std::ranges::find(factors, key, &Factors::value_type::first);
    return found == factors.end() ? nullptr : &found->second;
  }

  // The kind of amount by which the skill's strength is looked up when it fires.
  SkillType AmountOf(const Skill& skill) const {
    SkillType type = skill.Type();
    // A filter for converting skills alone keeps their own type; otherwise such a skill counts as
    // the kind it converts to.
    if (!filter_.IsOnlyConvertSkill() && ConversionRegistry::IsConvertSkill(type)) {
      type = ConversionRegistry::ConvertSkillTypeToSkillType(type);
    }
    if (type == SkillType::BOLIDE) type = SkillType::FIRE_WALL;
    // Comes last because a soul damage kind overrides whatever type was found above.
    const DamageElement soul = ToSoulDamageType(&skill);
    return soul == DamageElement{} ? type : SoulDamageTypeToSkillType(soul);
  }

  // A side's fire is enhanced while something burns for it.
  static void EnhanceFireOf(Region side, const Decimal& factor, ModelVisitor& mVisitor) {
    // The cells are searched in the opposite region, but the enhancement is registered for the
    // side itself.
    const Region burning = BattleUtils::Invert(side);
    if (!SkillUtils::GetBurningCell(mVisitor, burning, burning, SkillInvokeContext::TURN_END).empty()) {
      mVisitor.EnhancedSkillRegistry.RegisterFireWallCellEnhance(side, factor);
    }
  }

  SkillFilter filter_;
  SkillTarget target_;
};

// Their values are read where cards grow; a battle has no use for them.
template <SkillType type>
class GrowthEffect final : public SkillEffect {
 public:
  SkillType Type() const override { return type; }
  void Invoke(const SkillPtr&, ModelVisitor&, TurnStateMachine&, const CalcMethod&) const override {}
};

}  // namespace

std::span<const EffectClass> BuffEffects() {
  // Static, because the returned span points into this array. The names needn't match the classes:
  // "SkillExtention" and "StatusUp" both use GrowthEffect.
  static constexpr EffectClass Rows[] = {
      EffectNamed<Buff>("Buff"),
      EffectNamed<Penetrate>("Penetrate"),
      EffectNamed<DeBuff>("DeBuff"),
      EffectNamed<Coercion>("Coercion"),
      EffectNamed<LockEntry>("LockEntry"),
      EffectNamed<ExpandHP>("ExpandHP"),
      EffectNamed<SkillParamChanger>("SkillParamChanger"),
      EffectNamed<GrowthEffect<SkillType::EXTENTION>>("SkillExtention"),
      EffectNamed<GrowthEffect<SkillType::STATUSUP>>("StatusUp"),
  };
  return Rows;
}

}  // namespace game
