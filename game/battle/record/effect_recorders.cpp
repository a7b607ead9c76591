/*
 * Fires skill effects and writes what they changed into the battle record. InvokeRecorded finds a
 * recorder by the effect's name and hands it a Firing; the recorder fires the effect itself, often
 * between two readings of a running total whose difference is the recorded amount. What is settled
 * only at the end of the walk, such as whether damage has vanished, is written by callbacks put
 * into TraverseEndCallBacks. Effects without a recorder are just invoked.
 */
#include "game/battle/record/effect_recorders.h"

#include <algorithm>
#include <span>
#include <unordered_map>

#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

using enum DamageElement;

// One effect that fires while its action is recorded.
struct Firing {
  // These members refer to the caller's arguments, so a Firing is good for one InvokeRecorded
  // call. A callback that runs later has to copy what it needs, such as skillPtr, and use the
  // ModelVisitor that it is given.
  const SkillEffect& effect;
  const SkillPtr& skillPtr;
  ModelVisitor& mVisitor;
  TurnStateMachine& machine;
  const CalcMethod& method;
  // From here on the members are derived from those above. They are initialized in the order of
  // declaration, so skill has to stay behind skillPtr, and isOwn behind skill and side.
  const Skill& skill = *skillPtr;
  BattleRecords& records = *mVisitor.BattleRecords;
  const ClockSkillWatcherRegistry& watchers = mVisitor.ClockSkillWatcherRegistry;
  RegistryFacade& registries = mVisitor.Registries;
  const Region side = mVisitor.TurnRegion;  // the acting one
  const bool isOwn = skill.Region() == side;
  const bool isClockBomb = mVisitor.IsClockBombTraverse;
  // Mutable because recorders get a const Firing. InvokeRecorded reads it to tell a failed effect
  // from a failed recording.
  mutable bool hasFired = false;

  // The flag is set after the effect has returned, so an exception thrown by the effect itself
  // leaves it false.
  void Invoke() const {
    effect.Invoke(skillPtr, mVisitor, machine, method);
    hasFired = true;
  }

  int Value(DmgType type) const { return mVisitor.DmgRegistry.Value(type).ToInt(); }
  // By how much the effect changes it.
  int Added(DmgType type) const {
    // The registry holds running totals, so the reading has to come before the effect: 300 before
    // and 450 after give 150. Both readings are made whole before the subtraction, while
    // RecordDrain and RecordBolide subtract the decimals first.
    const int before = Value(type);
    Invoke();
    return Value(type) - before;
  }

  void AtTheEnd(std::function<void(ModelVisitor&)> write) const {
    records.TraverseEndCallBacks.push_back(std::move(write));
  }
};

// Amounts that have vanished are written below 0. It is settled when the walk is over.
int WithVanishing(int amount, const ModelVisitor& mVisitor, DamageElement dealt) {
  // 200 becomes -200 when the kind has vanished. An amount of 0 stays 0, so a vanished zero looks
  // like a plain one.
  return mVisitor.DmgRegistry.HasVanish(ToVanishType(dealt)) ? -amount : amount;
}

std::vector<std::string> UqIdsOf(const SkillList& skills) {
  std::vector<std::string> uqIds;
  for (const SkillPtr& skill : skills) uqIds.push_back(skill->UqId());
  return uqIds;
}

// --- damage

void RecordBurn(const Firing& f) {
  // A skill of the other side is measured as reversal damage even during the clock bomb walk,
  // because that test comes first.
  const DmgType type = !f.isOwn ? SKILL_DMG_BY_REVERSAL : f.isClockBomb ? CLOCKBOMB_SKILL_DMG : SKILL_DMG;
  const int damage = f.Added(type);
  // The amount is entered under the skill that the barrier service returns for this one, which
  // need not be the skill that fired.
  const SkillPtr recorded = f.registries.BarrierService.GetBarrierSkillIfExist(f.skillPtr);
  f.AtTheEnd([=, isOwn = f.isOwn](ModelVisitor& mVisitor) {
    const int dealt = WithVanishing(damage, mVisitor, type);
    if (isOwn)
      mVisitor.BattleRecords->SetSkillDamage(*recorded, dealt, mVisitor.ClockSkillWatcherRegistry);
    else
      mVisitor.BattleRecords->SetOpponentSkillDamage(*recorded, dealt);
  });
}

void RecordPoison(const Firing& f) {
  // Asked before the effect fires, because the answer chooses the total that is read both before
  // and after it.
  const bool isUndead = f.mVisitor.ReqUndeadHealByPoison();
  const int value = f.Added(isUndead ? (f.isClockBomb ? HEAL_BY_UNDEAD_CLOCKBOMB_POISON : HEAL_BY_UNDEAD_POISON)
                                     : (f.isClockBomb ? CLOCKBOMB_POISON_WITH_DRAGONSCALE : POISON_WITH_DRAGONSCALE));
  const SkillPtr recorded = f.registries.BarrierService.GetBarrierSkillIfExist(f.skillPtr);
  // Poison that heals has no sign to wait for and is written at once. Poison that hurts is left to
  // the end of the walk.
  if (isUndead) return f.records.SetSkillPoisonToHealValue(*recorded, value, f.watchers);
  f.AtTheEnd([=](ModelVisitor& mVisitor) {
    // Vanishing of either kind of poison turns the value negative, whether or not this skill fired
    // from a clock bomb.
    const bool hasVanished = mVisitor.DmgRegistry.HasVanish(ToVanishType(CLOCKBOMB_POISON)) ||
                             mVisitor.DmgRegistry.HasVanish(ToVanishType(POISON));
    mVisitor.BattleRecords->SetSkillPoisonDamage(*recorded, hasVanished ? -value : value,
                                                 mVisitor.ClockSkillWatcherRegistry);
  });
}

void RecordDrain(const Firing& f) {
  // The places matter: 0 is the drain itself, 1 its heal turned to poison, 2 its heal turned to
  // skill damage, and SetSkillDrainDamage gets them in that order. The array is static, so the
  // callback can still read it after this function has returned.
  static constexpr DamageElement Dealt[] = {DRAIN, ToPoisonAntiHeal(DRAINS_HEAL), ToSkillAntiHeal(DRAINS_HEAL)};
  const auto amounts = [&] {
    std::array<Decimal, 3> values;
    for (int i = 0; i < 3; ++i) values[i] = f.mVisitor.DmgRegistry.Value(WithProtection(Dealt[i]));
    return values;
  };
  const auto before = amounts();
  f.Invoke();
  std::array<Decimal, 3> added = amounts();
  // The decimals are subtracted here and made whole in the callback, so no fraction is lost before
  // the difference is known.
  for (int i = 0; i < 3; ++i) added[i] -= before[i];
  f.AtTheEnd([added, skill = f.skillPtr](ModelVisitor& mVisitor) {
    const auto value = [&](int i) { return WithVanishing(added[i].ToInt(), mVisitor, Dealt[i]); };
    mVisitor.BattleRecords->SetSkillDrainDamage(*skill, value(0), value(1), value(2),
                                                mVisitor.ClockSkillWatcherRegistry);
  });
}

void RecordBolide(const Firing& f) {
  const DmgType type = f.isClockBomb ? ToClockBomb(FIRE_WALL_TO_ENEMY) : FIRE_WALL_TO_ENEMY;
  // Kept as a decimal until the difference is taken. The result is written at once and gets no
  // sign for vanishing.
  const Decimal before = f.mVisitor.DmgRegistry.Value(type);
  f.Invoke();
  f.records.SetSkillFireWallValue(*f.registries.BarrierService.GetBarrierSkillIfExist(f.skillPtr),
                                  (f.mVisitor.DmgRegistry.Value(type) - before).ToInt(), f.watchers);
}

void RecordThunderbolt(const Firing& f) {
  f.Invoke();
  // The amount comes from the calculation method and not from a difference of totals, and it is
  // computed after the effect has fired.
  f.records.SetThunderboltSkill(*f.registries.BarrierService.GetBarrierSkillIfExist(f.skillPtr),
                                f.method.Value(f.mVisitor, f.skill).ToInt(), f.watchers);
}

void RecordWave(const Firing& f) {
  // Added fires the effect while the arguments are being evaluated, so a separate Invoke here
  // would fire it twice.
  f.records.SetWaveDamage(f.skill, f.Added(WAVE), f.watchers);
}

void RecordExtraAtk(const Firing& f) {
  f.Invoke();
  f.records.SetAdditionalAttackSkill(f.skill, f.method.Value(f.mVisitor).ToInt(), f.watchers);
}

void RecordConvert(const Firing& f) {
  // Fired first, since the conversion registry is asked afterwards which conversion is going on.
  // The first kind that matches decides, and if none does, nothing is written.
  f.Invoke();
  const ConversionRegistry& conversion = f.mVisitor.ConversionRegistry;
  // Wraps a writer so that it gets the registries of the visitor at the end of the walk.
  // RecordValue is thus read then and not now, and only the skill pointer is carried over.
  const auto atTheEnd = [&](auto write) {
    f.AtTheEnd([write, skill = f.skillPtr](ModelVisitor& mVisitor) {
      write(*skill, mVisitor.ConversionRegistry, mVisitor, *mVisitor.BattleRecords, mVisitor.ClockSkillWatcherRegistry);
    });
  };
  using Records = BattleRecords;
  using Watchers = ClockSkillWatcherRegistry;
  using Conversion = ConversionRegistry;

  if (conversion.IsConvertingTo(SkillType::CONVERT_DAMAGE)) {
    atTheEnd([](const Skill& skill, const Conversion& c, ModelVisitor& m, Records& records, const Watchers& w) {
      records.SetSkillDamage(skill, WithVanishing(c.RecordValue.ToInt(), m, SKILL_DMG), w);
    });
  } else if (conversion.IsConvertingTo(SkillType::CONVERT_DRAIN)) {
    atTheEnd([](const Skill& skill, const Conversion& c, ModelVisitor& m, Records& records, const Watchers& w) {
      records.SetSkillDrainDamage(skill, c.RecordValue.ToInt(),
                                  WithVanishing(c.DrainHealToPoison.ToInt(), m, ToPoisonAntiHeal(DRAINS_HEAL)),
                                  WithVanishing(c.DrainHealToSkillDamage.ToInt(), m, ToSkillAntiHeal(DRAINS_HEAL)), w);
    });
  } else if (conversion.IsConvertingTo(SkillType::CONVERT_POISON)) {
    atTheEnd([](const Skill& skill, const Conversion& c, ModelVisitor& m, Records& records, const Watchers& w) {
      if (m.ReqUndeadHealByPoison())
        records.SetSkillPoisonToHealValue(skill, c.RecordValue.ToInt(), w);
      else
        records.SetSkillPoisonDamage(skill, WithVanishing(c.RecordValue.ToInt(), m, POISON), w);
    });
  } else if (conversion.IsConvertingTo(SkillType::CONVERT_HEAL)) {
    atTheEnd([](const Skill& skill, const Conversion& c, ModelVisitor& m, Records& records, const Watchers& w) {
      // The status is asked when the walk is over. HealMeasure, in contrast, fixes it before its
      // effect fires.
      const UndeadStatus status = m.GetUndeadInfo(HEAL).Status;
      DamageElement turned = HEAL;
      TurnUndead(turned, status);
      const int value = c.RecordValue.ToInt();
      if (IsPoison(status))
        records.SetSkillHealToPoisonValue(skill, WithVanishing(value, m, turned), w, false, m.TurnRegion);
      else if (IsSkillDamage(status))
        records.SetSkillHealToSkillDamageValue(skill, WithVanishing(value, m, turned), w, false, m.TurnRegion);
      else
        records.SetSkillHealValue(skill, value, w, false, m.TurnRegion);
    });
  } else if (conversion.IsConvertingTo(SkillType::CONVERT_FIREWALL)) {
    // A converted fire wall or thunderbolt gets no sign for vanishing, so its value is taken right
    // after the effect.
    f.records.SetSkillFireWallValue(f.skill, conversion.RecordValue.ToInt(), f.watchers);
  } else if (conversion.IsConvertingTo(SkillType::CONVERT_THUNDERBOLT)) {
    f.records.SetThunderboltSkill(f.skill, conversion.RecordValue.ToInt(), f.watchers);
  }
}

void RecordDamageVanishing(const Firing& f) {
  f.Invoke();
  // Four kinds are recorded under the names used for HP changes, and other kinds under the name of
  // their enum value.
  const VanishType type = f.effect.Parameters().Vanishing;
  f.records.SetVanishingSkill(f.skill,
                              {type == VanishType::VANISH_ATK      ? "regular"
                               : type == VanishType::VANISH_SKILL  ? "special"
                               : type == VanishType::VANISH_DRAIN  ? "drain"
                               : type == VanishType::VANISH_POISON ? "poison"
                                                                   : std::string(EnumName(type))},
                              f.watchers);
}

// --- heals: plain ones, those of traps, and those of chakras, which heal by the damage of one kind

class HealMeasure {
 public:
  // Has to be made before the effect fires: it fixes the status of undead, so that both calls of
  // Value read the same total. The steps of the body depend on their order, since Kind looks at
  // trigger_.
  explicit HealMeasure(const Firing& f)
      : f_(f), interest_(ToAntiDamageInterest(f.skill)), isChakra_(IsChakra(f.skill)), isTrap_(f.skill.IsTrap()) {
    // Without a ByEffect method, trigger_ stays None and ChakraHeal gives 0.
    if (const auto* byEffect = GetSkillCalcMethod<ByEffect>(f.skill); byEffect && isChakra_) {
      trigger_ = byEffect->Interest();
    }
    const UndeadStatus status = f.mVisitor.GetUndeadInfo(Kind()).Status;
    isToPoison_ = IsPoison(status);
    // Poison takes precedence, so at most one of the two flags is set and Read redirects the heal
    // once at most.
    isToSkillDamage_ = !isToPoison_ && IsSkillDamage(status);
    turned_ = Kind();
    TurnUndead(turned_, status);
  }

  bool IsPlain() const { return !isChakra_ && !isTrap_; }
  bool IsToPoison() const { return isToPoison_; }
  bool IsToDamage() const { return isToPoison_ || isToSkillDamage_; }
  DamageElement Turned() const { return turned_; }

  // Gives a running total and not the heal of this skill; RecordHeal calls it on both sides of
  // Invoke and subtracts.
  int Value() const {
    if (isChakra_) return ChakraHeal();
    if (isTrap_) return TrapHeal();
    // A plain heal of the other side is not measured. RecordHeal drops it after firing the effect.
    if (!f_.isOwn) return 0;
    const std::string& parent = f_.skill.ParentSkillId();
    // Predators are recognized by the id of the parent skill. The clock bomb total goes before
    // theirs.
    const bool isPredators = Contains(parent, "PRE_") || Contains(parent, "PENP_");
    return Read(f_.isClockBomb ? CLOCKBOMB_HEAL : isPredators ? HEAL_BY_PREDATOR : HEAL);
  }

 private:
  using Interest = AntiDamageInterest;

  // As what the heal is booked, which decides what undead makes of it.
  DamageElement Kind() const {
    // For a chakra of the acting side, a trigger other than Skill is booked as fire. For the other
    // side, thunderbolt and curse have kinds of their own and the rest is booked as fire.
    if (isChakra_) {
      if (f_.isOwn) return trigger_ == Interest::Skill ? SKILLDMG_CHAKRA_SELF : FW_CHAKRA_SELF;
      return trigger_ == Interest::Thunderbolt ? THUNDERBOLT_CHAKRA
             : trigger_ == Interest::Curse     ? CURSE_CHAKRA
                                               : FW_CHAKRA_ENEMY;
    }
    if (!isTrap_) return HEAL;
    if (f_.isOwn) return SKILL_HEAL_TRAP_SELF;
    return interest_ == Interest::Atk ? PHYSICAL_HEAL_TRAP
           : f_.isClockBomb           ? CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY
                                      : SKILL_HEAL_TRAP_ENEMY;
  }

  // The heal is first redirected to its anti-heal total if undead turns it into damage. Only then
  // is more combined with it, so that the ClockBomb flag lands on the total that is really read.
  int Read(DamageElement heal, DamageElement more = Unknown) const {
    if (isToPoison_) heal = WithProtection(ToPoisonAntiHeal(heal));
    if (isToSkillDamage_) heal = WithProtection(ToSkillAntiHeal(heal));
    return f_.Value(heal | more);
  }

  int TrapHeal() const {
    // In the clock bomb walk this one total holds, whatever the trap answers to.
    if (f_.isClockBomb) return Read(CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY);
    if (Flag(interest_, Interest::Atk)) return Read(PHYSICAL_HEAL_TRAP);
    if (Flag(interest_, Interest::Skill)) return Read(f_.isOwn ? SKILL_HEAL_TRAP_SELF : SKILL_HEAL_TRAP_ENEMY);
    // A trap that answers to neither attacks nor skills has no total to read, so its recorded heal
    // is 0.
    return 0;
  }

  int ChakraHeal() const {
    // Four of the triggers mark the clock bomb by this flag. Skill damage has a separate total for
    // it and does not use the flag.
    const DamageElement clockBomb = f_.isClockBomb ? ClockBomb : Unknown;
    switch (trigger_) {
      case Interest::Atk:
        return Read(ATK_CHAKRA, clockBomb);
      case Interest::Skill:
        return Read(f_.isClockBomb ? CLOCKBOMB_SKILLDMG_CHAKRA : f_.isOwn ? SKILLDMG_CHAKRA_SELF : SKILLDMG_CHAKRA);
      case Interest::Curse:
        return Read(CURSE_CHAKRA, clockBomb);
      case Interest::Fire:
        return Read(f_.isOwn ? FW_CHAKRA_SELF : FW_CHAKRA_ENEMY, clockBomb);
      case Interest::Thunderbolt:
        return Read(THUNDERBOLT_CHAKRA, clockBomb);
      default:
        return 0;
    }
  }

  // The measure refers to the Firing and must not outlive it, which is why RecordHeal copies
  // single results into its callback.
  const Firing& f_;
  Interest interest_;
  Interest trigger_ = Interest::None;  // of a chakra
  bool isChakra_;
  bool isTrap_;
  bool isToPoison_ = false;
  bool isToSkillDamage_ = false;
  DamageElement turned_{};
};

void RecordHeal(const Firing& f) {
  const HealMeasure measure(f);
  // Heals of special cells are plain heals with "_CELL" in the skill's name. They go to the Box
  // fields of the current set and not under a skill.
  const bool isCells = measure.IsPlain() && Contains(f.skill.Name(), "_CELL");
  const int before = measure.Value();
  f.Invoke();
  const int value = measure.Value() - before;
  // The return stands behind Invoke because the effect has to fire even when nothing is recorded.
  if (measure.IsPlain() && !f.isOwn) return;

  // A true heal is written at once. One that undead turns into damage waits, as its sign depends
  // on vanishing.
  if (!measure.IsToDamage()) {
    if (isCells)
      f.records.LastSet()->BoxHeal = value;
    else
      f.records.SetSkillHealValue(f.skill, value, f.watchers, f.isClockBomb, f.side);
    return;
  }
  // The amount is already measured here and only its sign is open. The values are copied because
  // neither f nor measure exists any more when the callback runs.
  f.AtTheEnd([=, isToPoison = measure.IsToPoison(), turned = measure.Turned(), skill = f.skillPtr,
              isClockBomb = f.isClockBomb, side = f.side](ModelVisitor& mVisitor) {
    const int damage = WithVanishing(value, mVisitor, turned);
    BattleRecords& records = *mVisitor.BattleRecords;
    const ClockSkillWatcherRegistry& watchers = mVisitor.ClockSkillWatcherRegistry;
    // The status picks one of the two fields, and the other one is left as it was.
    if (isCells)
      (isToPoison ? records.LastSet()->BoxHealToPoison : records.LastSet()->BoxHealToSkillDamage) = damage;
    else if (isToPoison)
      records.SetSkillHealToPoisonValue(*skill, damage, watchers, isClockBomb, side);
    else
      records.SetSkillHealToSkillDamageValue(*skill, damage, watchers, isClockBomb, side);
  });
}

// --- guards

void RecordProtection(const Firing& f) {
  f.Invoke();
  f.records.SetOpponentSkillProtectValue(
      f.skill,
      f.mVisitor.IsPenetrating() ? 1.0_d : f.mVisitor.AntiDamageSkillService.GetProtectionOrCounterValue(f.skill));
}

void RecordScale(const Firing& f) {
  f.Invoke();
  // The effect fires for both sides, but the scale is recorded just for a skill of the side that
  // is not acting.
  if (f.isOwn) return;
  // A method of this name is evaluated with the visitor and the skill, while the others give their
  // value without either.
  const bool asksForOwner = GetSkillCalcMethod(f.skill, "RangeValueByCursedPieces") != nullptr;
  const Decimal value = asksForOwner ? f.method.Value(f.mVisitor, f.skill) : f.method.Value();
  // Keeps the recorded rate between 0 and 1, so that 1.2 is written as 1.
  f.records.SetOpponentSkillDragonScaleValue(f.skill, KWMath::Clamp01(value));
}

void RecordCounter(const Firing& f) {
  BattleRecords& records = f.records;
  if (f.isOwn) {
    // What the acting side's counters give back is spread over four totals, and a single counter
    // may raise several of them. Their sum is therefore compared before and after.
    const auto returned = [&] {
      return f.Value(COUNTER_TOTAL_TO_ENEMY) + f.Value(COUNTER_SKILL_DMG_TO_ENEMY_NOW) +
             f.Value(COUNTER_POISON_TO_ENEMY_NOW) + f.Value(COUNTER_FIRE_WALL_TO_ENEMY);
    };
    const int before = returned();
    f.Invoke();
    const int damage = returned() - before;
    if (f.skill.IsTrap())
      records.SetSkillTrapDamage(f.skill, damage);
    else
      records.SetSkillCounterDamage(f.skill, damage, f.isClockBomb);
    return;
  }
  // For the other side, the record itself serves as the earlier reading: trap and counter damage
  // already entered is taken off the new total. With 300 entered and totals of 500, this skill
  // gets 200. It has to be read before the new value is set.
  const int known =
      records.GetOpponentSkillTrapDamage(f.isClockBomb) + records.GetOpponentSkillCounterDamage(f.isClockBomb);
  f.Invoke();
  // Penetration makes the damage 0 without looking at the totals.
  const int damage = f.mVisitor.IsPenetrating() ? 0
                                                : f.Value(COUNTER_TOTAL) + f.Value(COUNTER_SKILL_DMG_TO_SELF_NOW) +
                                                      f.Value(COUNTER_POISON_TO_SELF_NOW) - known;
  if (f.skill.IsTrap())
    records.SetOpponentSkillTrapDamage(f.skill, damage, f.isClockBomb);
  else
    records.SetOpponentSkillCounterDamage(f.skill, damage, f.isClockBomb);
}

// The skills that weaken cards.
std::vector<std::string> DebuffingSkills(const BuffRegistry& buffs) {
  std::vector<std::string> uqIds;
  const auto add = [&](const Skill& skill) {
    // A skill that weakens several cards is listed once, at the place where it was first met.
    if (std::ranges::find(uqIds, skill.UqId()) == uqIds.end()) uqIds.push_back(skill.UqId());
  };
  for (const auto& card : buffs.GetBuffDic()) {
    for (const auto& entry : card.value) {
      // The buff table also holds skills that strengthen, hence the test of the type. Entries of
      // the coercion tables are taken without it.
      if (entry.key->Type() == SkillType::DEBUFF) add(*entry.key);
    }
  }
  for (const auto& card : buffs.GetCoercionDics()) {
    for (const auto& entry : card.value) add(*entry.key);
  }
  return uqIds;
}

void RecordBrake(const Firing& f) {
  f.Invoke();
  // The targets are collected at the end of the walk, so that skills which fire after the brake
  // are seen too. The interest is read out here for both cases, so a Brake effect must have one
  // even if it brakes debuffs.
  f.AtTheEnd([skill = f.skillPtr, brakesDebuffs = f.effect.Parameters().BrakesDebuffs,
              interest = *f.effect.AntiDamageInterest()](ModelVisitor& mVisitor) {
    mVisitor.BattleRecords->SetSkillAltEffectBrake(
        *skill,
        brakesDebuffs ? DebuffingSkills(mVisitor.Registries.BuffRegistry)
                      : mVisitor.AntiDamageSkillService.GetBrakeTargetSkillUqIds(interest),
        mVisitor.ClockSkillWatcherRegistry);
  });
}

void RecordUndead(const Firing& f) {
  f.Invoke();
  if (f.isOwn) f.records.SetSkillUndead(f.skill, f.effect.Parameters().Target, f.watchers);
}

void RecordBurstBarrier(const Firing& f) {
  // The barrier of the acting side is a total of all its skills, so the share of this one is the
  // difference.
  const int before = f.registries.BarrierService.GetTotalBarrier(f.side);
  f.Invoke();
  f.records.SetSkillAltEffectBarrier(f.skill, f.registries.BarrierService.GetTotalBarrier(f.side) - before, f.watchers);
}

void RecordAvoid(const Firing& f) {
  f.Invoke();
  // The skills avoided are known just for a method that picks skills. With another method the
  // effect fires and nothing is written.
  const auto* picker = dynamic_cast<const FetchSkills*>(&f.method);
  if (!picker) return;
  const bool isForTraps = picker->SkillFilter().IsTrap();
  const SkillList avoided = isForTraps ? f.mVisitor.GetAvoidedTraps(f.skill) : f.mVisitor.InvokedAvoidSkills;
  // An empty list is recorded for skills that were avoided, but not for traps: an avoidance of
  // traps that found none leaves no entry.
  if (!isForTraps || !avoided.empty()) f.records.SetSkillAltEffectAvoid(f.skill, UqIdsOf(avoided), f.watchers);
}

void RecordRepairTrap(const Firing& f) {
  f.Invoke();
  const SkillList repaired = f.mVisitor.GetRepairedTraps(f.skill);
  // Nothing repaired, nothing recorded.
  if (!repaired.empty()) f.records.SetSkillAltEffectRepair(f.skill, UqIdsOf(repaired), f.watchers);
}

// --- cells

void RecordCellModifier(const Firing& f) {
  // The registry is asked after the effect, which by then has entered its change.
  f.Invoke();
  f.records.SetSkillAltEffectCellChange(f.skill, f.mVisitor.CellModifyRegistroy.GetInfo(f.skill), f.watchers);
}

void RecordFireWall(const Firing& f) {
  f.Invoke();
  const EffectParameters wall = f.effect.Parameters();
  f.records.SetFirewallSkill(f.skill, {ToLower(EnumName(wall.Pattern)), static_cast<int>(wall.Heat)}, f.watchers);
}

void RecordIce(const Firing& f) {
  f.Invoke();
  f.records.SetIceStart(f.skill, f.method.Cells(f.mVisitor, f.skill, f.machine.AllSkills, {}),
                        f.effect.Parameters().Turns);
}

// --- cards that move

void RecordEscape(const Firing& f) {
  f.Invoke();
  // The newest swap in the list is taken for that of this effect. It is recorded under its own
  // swapSkill, and an empty list or a swap without a target location leaves no entry.
  if (f.mVisitor.SwapList_ESC.empty()) return;
  const SwapInfo& swap = f.mVisitor.SwapList_ESC.back();
  if (swap.targetLocation) f.records.SetEscapeSkill(*swap.swapSkill, *swap.targetLocation, f.watchers);
}

void RecordScapeGoat(const Firing& f) {
  f.Invoke();
  if (f.mVisitor.SwapList_SG.empty()) return;
  const SwapInfo& swap = f.mVisitor.SwapList_SG.back();
  // The location merely decides whether there is an entry. What gets recorded is the uqid of the
  // target, under the skill that fired.
  if (swap.targetLocation) f.records.SetScapegoatSkill(f.skill, swap.targetUqId, f.watchers);
}

void RecordBounce(const Firing& f) {
  f.Invoke();
  const BattleDeck& deck = f.isOwn ? *f.mVisitor.Deck_self : *f.mVisitor.Deck_opponent;
  // Stands in when the visitor has no current card, so that no null pointer is dereferenced.
  static const BattleCard noCard;
  // The slot is looked up with the uqid freed from its composite ending, and -1 means that there
  // is no slot to record.
  const int slot = deck.BackStage.GetBounceCardSlotIndex(SkillUtils::TrimCompositeSkillUqIDPostfix(f.skill.UqId()),
                                                         f.mVisitor.Card ? *f.mVisitor.Card : noCard);
  if (slot != -1) f.records.SetBounce(f.skill, slot, 0, f.watchers, false);
}

void RecordRevival(const Firing& f) {
  // The list keeps growing during the walk, so its old length marks where this skill's entries
  // begin: with 2 before and 5 after, the last 3 are recorded. The span is made after Invoke,
  // because a growing vector may move its elements.
  const std::size_t before = f.mVisitor.RevivalInfos.size();
  f.Invoke();
  f.records.SetSkillRevival(f.skill, std::span(f.mVisitor.RevivalInfos).subspan(before), f.watchers);
}

void RecordSummon(const Firing& f) {
  // As in RecordRevival, the old length separates this skill's summons from earlier ones.
  const std::size_t before = f.mVisitor.SummonInfos.size();
  f.Invoke();
  f.records.SetSkillSummon(f.skill, std::span(f.mVisitor.SummonInfos).subspan(before), f.watchers,
                           f.mVisitor.GetOriginalRegion(f.skill));
}

void RecordMetamorphosis(const Firing& f) {
  const std::size_t before = f.mVisitor.MetamorphosisInfos.size();
  f.Invoke();
  // Recorded when exactly one entry has been added, since back() is then sure to be the one of
  // this effect. The record names the original skill kept in it, while the region comes from the
  // skill that fired.
  if (f.mVisitor.MetamorphosisInfos.size() != before + 1) return;
  const GenerativeInfo& info = f.mVisitor.MetamorphosisInfos.back();
  f.records.SetSkillMetamorphosis(*info.OriginalSkill, info, f.watchers, f.mVisitor.GetOriginalRegion(f.skill));
}

// --- what strengthens and weakens

void RecordCoercion(const Firing& f) {
  f.Invoke();
  std::vector<std::pair<std::string, int>> coerced;
  for (const auto& card : f.registries.BuffRegistry.GetCoercionDics()) {
    // Find gives a null pointer for a card that this skill does not coerce. The others are listed
    // with their key and amount.
    if (const int* amount = card.value.Find(f.skill)) coerced.emplace_back(card.key, *amount);
  }
  f.records.SetCoercion(coerced, f.mVisitor.IsPlayersTurn());
}

void RecordLockEntry(const Firing& f) {
  // The card has to be picked before the effect fires, because the lock can change which cards the
  // method finds.
  const BattleCardPtr free = f.method.Card(f.mVisitor, f.mVisitor.Deck_self->BackStage.AllEntries());
  f.Invoke();
  f.records.SetOpponentSkillLock(free);
}

void RecordExpandHP(const Firing& f) {
  // Both numbers are taken before the effect raises the HP. The record gets the growth as a rate:
  // from 1000 to 1500 is 500 / 1000 = 0.5. A total of 0 gives a rate of 0 in place of a division
  // by zero.
  const int total = f.Value(SELF_INCLEASED_TOTAL_HP);
  const int wanted = KWMath::RoundDecimalToInt(f.method.Value(f.mVisitor));
  f.Invoke();
  f.records.SetSkillAltEffectExpandHP(f.skill, total == 0 ? Decimal(0) : Decimal(wanted - total) / total, f.watchers);
}

void RecordSkillParamChanger(const Firing& f) {
  // The rates are asked before the effect fires, so that they do not already contain its own
  // change.
  auto rates = f.effect.GetKihu(f.skill, f.mVisitor);
  f.Invoke();
  if (f.isOwn) f.records.SetSkillAltEffectRate(f.skill, std::move(rates), f.watchers);
}

void RecordShiftCurse(const Firing& f) {
  f.Invoke();
  std::vector<std::string> cards;
  // Shifts of other skills may stand in the same list, so the entry is found by its owner. If
  // there is none, the record still gets an entry, with no cards.
  const auto shifted = std::ranges::find_if(
      f.mVisitor.ShiftedCurseSkills, [&](const ShiftCurseInfo& info) { return *info.ShiftCurseOwner == f.skill; });
  if (shifted != f.mVisitor.ShiftedCurseSkills.end()) {
    for (const SkillPtr& curse : shifted->ShiftingCurse) {
      const auto* picker = GetSkillCalcMethod<SpecificPicker>(*curse);
      // A curse that is not aimed at a specific card, or whose card is not set, is passed over.
      if (picker && picker->Card()) cards.push_back(picker->Card()->UqId);
    }
  }
  f.records.SetSkillShiftCurse(f.skill, f.effect.Parameters().Target, cards, f.watchers);
}

void RecordChangeClockCount(const Firing& f) {
  f.Invoke();
  const auto* picker = dynamic_cast<const FetchSkills*>(&f.method);
  if (!picker) return;
  const int turns = f.effect.Parameters().Turns;
  // Ids with "HST" count the other way: 2 turns are recorded as -2.
  const int change = Contains(f.skill.Id(), "HST") ? -turns : turns;
  // The id chooses the list from which the targets are read, while the skill's name below chooses
  // how they are written.
  const bool isCells = Contains(f.skill.Id(), "CELL");
  std::vector<std::string> targets;
  for (const ChangedClock& clock : isCells ? f.mVisitor.ChangedClockCountByCell : f.mVisitor.ChangedClockCount) {
    targets.push_back(clock.UqId);
  }
  if (Contains(f.skill.Name(), "_CELL"))
    f.records.SetChangeClockCountByCell(picker->GetTarget(), targets, change);
  else
    f.records.SetSkillChangeClockCount(f.skill, picker->GetTarget(), targets, change, f.watchers);
}

// --- what a side gathers

struct ManaCount {
  int white, black;
};

ManaCount ManaOf(const Firing& f, Region side) {
  const ManaRegistry& mana = f.registries.ManaRegistry;
  return {mana.Count(side, ManaColor::White), mana.Count(side, ManaColor::Black)};
}

// Records what the acting side has gained, as after minus before for both colours.
void RecordManalize(const Firing& f) {
  const ManaCount before = ManaOf(f, f.side);
  f.Invoke();
  const ManaCount after = ManaOf(f, f.side);
  f.records.SetManalizeSkill(f.skill, after.white - before.white, after.black - before.black, f.watchers);
}

// Works on the other side's mana and subtracts the other way round, so that a loss is written as a
// positive number: from 5 to 3 gives 2.
void RecordManacide(const Firing& f) {
  const Region other = BattleUtils::Invert(f.side);
  const ManaCount before = ManaOf(f, other);
  f.Invoke();
  const ManaCount after = ManaOf(f, other);
  f.records.SetManacideSkill(f.skill, before.white - after.white, before.black - after.black, f.watchers);
}

void RecordManaComsumer(const Firing& f) {
  f.Invoke();
  // The consumption registry keeps count by skill definition, side and colour, so no earlier
  // reading is needed. It has to be asked after the effect has fired.
  const auto consumed = [&](ManaColor color) {
    return f.registries.ManaConsumption.ComsumeCount(*f.skill.SkillDef(), f.side, color);
  };
  f.records.SetManaComsumerSkill(f.skill, consumed(ManaColor::White), consumed(ManaColor::Black), f.watchers);
}

// Fires the effect as well as measuring it, so a recorder must call it once and must not call
// Invoke besides.
int AddedPower(const Firing& f) {
  const int before = f.registries.SpiritualPower.CurrentPower(f.side);
  f.Invoke();
  return f.registries.SpiritualPower.CurrentPower(f.side) - before;
}

void RecordSoul(const Firing& f) {
  // The -1 takes the place of the number of liberated souls, which RecordSoulLiberator passes.
  f.records.SetSoulSkill(f.skill, -1, AddedPower(f), f.watchers);
}

void RecordSoulLiberator(const Firing& f) {
  // A statement of its own, because it fires the effect and LiberatedSoul must be read after that.
  // Within one argument list C++ does not fix which would come first.
  const int power = AddedPower(f);
  f.records.SetSoulSkill(f.skill, f.registries.SoulRegistry.LiberatedSoul(f.side), power, f.watchers);
}

// The wedges of the one list that the other one lacks.
std::vector<WedgeInfo> Missing(const std::vector<WedgeInfo>& from, const std::vector<WedgeInfo>& others) {
  // The order of the arguments gives the meaning: (after, before) yields the wedges that are new,
  // (before, after) those that are gone. Wedges are compared by region, location and thunderbolt,
  // so a second one equal in all three is not noticed.
  std::vector<WedgeInfo> missing;
  for (const WedgeInfo& wedge : from) {
    const auto isIt = [&](const WedgeInfo& other) {
      return other.Region == wedge.Region && other.Location == wedge.Location && other.Thunderbolt == wedge.Thunderbolt;
    };
    if (std::ranges::none_of(others, isIt)) missing.push_back(wedge);
  }
  return missing;
}

void RecordWedgeGenerator(const Firing& f) {
  // A copy, since the effect changes the wedges that the registry holds.
  const std::vector<WedgeInfo> before = f.registries.WedgeRegistry.GetWedgeInfos(f.side);
  f.Invoke();
  f.records.SetWedgeGeneratorSkill(f.skill, Missing(f.registries.WedgeRegistry.GetWedgeInfos(f.side), before),
                                   f.watchers);
}

void RecordWedgeConsumer(const Firing& f) {
  const std::vector<WedgeInfo> before = f.registries.WedgeRegistry.GetWedgeInfos(f.side);
  f.Invoke();
  f.records.SetConsumedWedgeInfo(f.skill, Missing(before, f.registries.WedgeRegistry.GetWedgeInfos(f.side)));
}

void RecordHuKaSetsuGetsu(const Firing& f) {
  f.Invoke();
  std::vector<std::string> marks;
  // One mark for each entry, in the order of AllEntries, written as the number of its enum value.
  // The reader has to match marks to cards by place.
  for (const BattleCardPtr& card : f.mVisitor.Deck_self->BackStage.AllEntries()) {
    marks.push_back(
        NumberText(static_cast<int>(f.registries.BackstageSenkiRegistry.GetSenkiByBackstageUqid(card->UqId))));
  }
  f.records.SetAltEffectBackstageSenki(f.skill, std::move(marks), f.watchers);
}

void RecordElementalZone(const Firing& f) {
  f.Invoke();
  std::vector<BattleElementRecord> zones;
  // The whole set of linked elements after the effect is written, including those that were linked
  // before it.
  for (const auto& [location, element] : f.registries.ElementalZoneService.LinkedElements()) {
    zones.push_back({location.Col, location.Row, std::string(ToElementRecordString(element))});
  }
  f.records.SetElementalZone(f.skill, std::move(zones), f.watchers);
}

void RecordElementTranfer(const Firing& f) {
  constexpr ElementalZoneType Elements[] = {ElementalZoneType::Ao, ElementalZoneType::Aka, ElementalZoneType::Midori};
  // The side that owns the skill, and not the acting one that f.side gives.
  const Region side = f.skill.Region();
  // Has to be a copy, so that the effect cannot change the earlier state under the comparison.
  const std::vector<ElementalZoneType> before = f.registries.ElementalZoneService.AcuiredElement(side);
  f.Invoke();
  const std::vector<ElementalZoneType>& after = f.registries.ElementalZoneService.AcuiredElement(side);
  ElementalZoneType from{}, to{};
  for (ElementalZoneType element : Elements) {
    const int change = Count(after, element) - Count(before, element);
    // The first element whose count fell is the source and the first whose count rose is the
    // target, in the order of Elements. If Ao goes from 2 to 1 and Midori from 0 to 1, the record
    // says from Ao to Midori. Without a change both keep their initial value.
    if (change < 0 && from == ElementalZoneType::None) from = element;
    if (change > 0 && to == ElementalZoneType::None) to = element;
  }
  f.records.SetElementTranfer(f.skill, from, to, f.watchers);
}

// By the names of effects. Those that are not here write nothing of their own.
const std::unordered_map<std::string_view, void (*)(const Firing&)> RECORDERS = {
    {"Avoid", RecordAvoid},
    {"Bolide", RecordBolide},
    {"Bounce", RecordBounce},
    {"Brake", RecordBrake},
    {"Burn", RecordBurn},
    {"BurstBarrier", RecordBurstBarrier},
    {"CellModifier", RecordCellModifier},
    {"ChangeClockCount", RecordChangeClockCount},
    {"Coercion", RecordCoercion},
    {"Convert", RecordConvert},
    {"Counter", RecordCounter},
    {"CurseScale", RecordScale},
    {"DamageVanishing", RecordDamageVanishing},
    {"DragonScale", RecordScale},
    {"Drain", RecordDrain},
    {"ElementalZone", RecordElementalZone},
    {"Escape", RecordEscape},
    {"ExpandHP", RecordExpandHP},
    {"ExtraAtk", RecordExtraAtk},
    {"FireWall", RecordFireWall},
    {"Heal", RecordHeal},
    {"HuKaSetsuGetsu", RecordHuKaSetsuGetsu},
    {"Ice", RecordIce},
    {"LockEntry", RecordLockEntry},
    {"ManaComsumer", RecordManaComsumer},
    {"Manacide", RecordManacide},
    {"Manalize", RecordManalize},
    {"Metamorphosis", RecordMetamorphosis},
    {"Poison", RecordPoison},
    {"Protection", RecordProtection},
    {"RepairTrap", RecordRepairTrap},
    {"Revival", RecordRevival},
    {"ScapeGoat", RecordScapeGoat},
    {"ShiftCurse", RecordShiftCurse},
    {"SkillParamChanger", RecordSkillParamChanger},
    {"SoulConsumer", RecordSoul},
    {"SoulLiberator", RecordSoulLiberator},
    {"SoulUser", RecordSoul},
    {"Summon", RecordSummon},
    {"Thunderbolt", RecordThunderbolt},
    {"TransDamage", RecordElementTranfer},
    {"TransHeal", RecordElementTranfer},
    {"TransPoisonBolide", RecordElementTranfer},
    {"Undead", RecordUndead},
    {"Wave", RecordWave},
    {"WedgeConsumer", RecordWedgeConsumer},
    {"WedgeGenerator", RecordWedgeGenerator},
};

}  // namespace

// Takes the place of a direct effect.Invoke while a record is kept. The effect has to fire exactly
// once on each path, so a new recorder must call Invoke, or Added, one time whatever it decides to
// write.
void InvokeRecorded(const SkillEffect& effect, const SkillPtr& skill, ModelVisitor& mVisitor,
                    TurnStateMachine& stateMachine, const CalcMethod& method) {
  const auto recorder = RECORDERS.find(effect.Name());
  if (recorder == RECORDERS.end()) return effect.Invoke(skill, mVisitor, stateMachine, method);
  // Five members are given here, in the order of their declaration, and the others compute
  // themselves from these.
  const Firing firing{effect, skill, mVisitor, stateMachine, method};
  try {
    recorder->second(firing);
  } catch (const std::exception& error) {
    // If the effect has not finished, its exception belongs to the battle and is passed on. Once
    // it has fired, the error comes from the recording: it is logged, and the battle goes on with
    // this entry missing or incomplete.
    if (!firing.hasFired) throw;
    CrashReportHelper::LogException(error);
  }
}

}  // namespace game
