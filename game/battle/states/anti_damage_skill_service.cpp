/*
 * Turns the guards held by the battle's model into factors in the action's damage registry. A
 * fixed table names each total: its registry key, the kind of guard, the side, the interest and
 * when it is renewed. Construction writes the whole table; after that, each change goes to the
 * model first and then rewrites just the rows it can affect, because the totals are computed from
 * the model. Vanishing damage takes a similar path through its own registry, and counter heals are
 * enhanced here and passed on to the heal service.
 */
#include "game/battle/states/anti_damage_skill_service.h"

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/damage_table.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/states/protection_counter_model.h"
#include "game/definitions/battles/sides.h"

namespace game {

using Interest = AntiDamageInterest;

// A total that stands in the damage registry.
struct AntiDamageSkillService::Total {
  // Says which later rewrites may touch a total. The constructor ignores it and writes every row
  // once.
  enum Renewal {
    Always,
    AtStart,            // and not when all guards are brought up to date
    OutsideClockBombs,  // the damage of clock bombs has a total of its own
    InsideClockBombs,
  };

  // Where the value goes in the damage registry. Several rows may share guard, side and interest
  // and differ only in key and renewal.
  DamageElement Key;
  AntiDamageType Guard;
  SkillTarget Side;  // whose guards; of a brake: whose protection it undoes
  AntiDamageInterest Against;
  Renewal When = Always;

  // The argument may combine several interests, while a row stands for the one in Against.
  bool IsOf(AntiDamageType guard, AntiDamageInterest interests) const {
    return Guard == guard && Flag(interests, Against);
  }

  // The size is repeated at the definition and must grow with the table: surplus rows would not
  // compile, and missing ones would be filled with default rows that the constructor still writes.
  static const Total All[35];
};

namespace {

constexpr auto P = AntiDamageType::PROTECTION, C = AntiDamageType::COUNTER, B = AntiDamageType::BRAKE;
// Sides are relative to the turn: S is the acting side, E the other one. RegionOf turns them into
// regions.
constexpr auto S = SkillTarget::SELF, E = SkillTarget::ENEMY;

// Protection against a cell's heal that was turned into skill damage, and its brake.
constexpr DamageElement CELL_HEAL_PROTECTION = WithSelfProtection(ToSkillAntiHeal(ToCoefficient(DmgType::CELL_HEAL)));
// Same key as the protection plus the brake flag, so both values stand side by side in the
// registry.
constexpr DamageElement BRAKE_CELL_HEAL_PROTECTION = CELL_HEAL_PROTECTION | DamageElement::Brake;

// Curses, drains and poison have protections of their own kind, the scales.
constexpr Interest SCALES = Interest::DragonScale;
// Takes the scale bits out of Any, so that ordinary protections and scales can be renewed
// separately.
constexpr Interest ALL_BUT_SCALES = static_cast<Interest>(static_cast<int>(Interest::Any) & ~static_cast<int>(SCALES));

}  // namespace

// Rows without a fourth value are renewed Always. Their order does not matter: a brake row
// computes its protection from the model again and does not read the protection row written before
// it. A new guard total needs a row here to be written at the start and to follow later changes.
const AntiDamageSkillService::Total AntiDamageSkillService::Total::All[35] = {
    {DmgType::PROTECTION_ATK, P, E, Interest::Atk},
    {DmgType::PROTECTION_SKILL_DMG_SELF, P, S, Interest::Skill},
    {CELL_HEAL_PROTECTION, P, S, Interest::Skill, AtStart},
    {DmgType::PROTECTION_SKILL_WHOLE, P, E, Interest::Skill},
    {DmgType::PROTECTION_THUNDERBOLT, P, E, Interest::Thunderbolt},
    {DmgType::PROTECTION_CURSE_SELF, P, S, Interest::Curse},
    {DmgType::PROTECTION_CURSE_ENEMY, P, E, Interest::Curse},
    {DmgType::PROTECTION_DRAIN_SELF, P, S, Interest::Drain},
    {DmgType::PROTECTION_DRAIN_ENEMY, P, E, Interest::Drain},
    {DmgType::PROTECTION_POISON_SELF, P, S, Interest::Poison},
    {DmgType::PROTECTION_POISON_ENEMY, P, E, Interest::Poison},
    {DmgType::PROTECTION_POISON_BY_CELL_HEAL_SELF, P, S, Interest::Poison, AtStart},
    {DmgType::PROTECTION_FIRE_SELF, P, S, Interest::Fire},
    {DmgType::PROTECTION_FIRE_ENEMY, P, E, Interest::Fire},
    {DmgType::PROTECTION_WAVE, P, E, Interest::Wave},

    {DmgType::COUNTER_ATK_COEFFICIENT, C, E, Interest::Atk},
    {DmgType::COUNTER_CURSE_TO_ENEMY_COEFFICIENT, C, S, Interest::Curse, AtStart},
    {DmgType::COUNTER_THUNDERBOLT_COEFFICIENT, C, E, Interest::Thunderbolt, OutsideClockBombs},
    {ToClockBomb(DmgType::COUNTER_THUNDERBOLT_COEFFICIENT), C, E, Interest::Thunderbolt, InsideClockBombs},
    {DmgType::COUNTER_WAVE_COEFFICIENT, C, E, Interest::Wave},
    {DmgType::COUNTER_DRAIN_COEFFICIENT, C, E, Interest::Drain},
    {DmgType::COUNTER_FIRE_WALL_TO_SELF_COEFFICIENT, C, E, Interest::Fire, OutsideClockBombs},
    {ToClockBomb(DmgType::COUNTER_FIRE_WALL_TO_SELF_COEFFICIENT), C, E, Interest::Fire, InsideClockBombs},
    {DmgType::COUNTER_FIRE_WALL_TO_ENEMY_COEFFICIENT, C, S, Interest::Fire},

    {DmgType::BRAKE_PROTECTION_ATK, B, E, Interest::Atk},
    {DmgType::BRAKE_PROTECTION_SKILL_DMG_SELF, B, S, Interest::Skill},
    {BRAKE_CELL_HEAL_PROTECTION, B, S, Interest::Skill, AtStart},
    {DmgType::BRAKE_PROTECTION_SKILL_DMG_ENEMY, B, E, Interest::Skill},
    {DmgType::BRAKE_PROTECTION_CURSE_SELF, B, S, Interest::Curse},
    {DmgType::BRAKE_PROTECTION_CURSE_ENEMY, B, E, Interest::Curse},
    {DmgType::BRAKE_PROTECTION_DRAIN_SELF, B, S, Interest::Drain},
    {DmgType::BRAKE_PROTECTION_DRAIN_ENEMY, B, E, Interest::Drain},
    {DmgType::BRAKE_PROTECTION_POISON_SELF, B, S, Interest::Poison},
    {DmgType::BRAKE_PROTECTION_POISON_ENEMY, B, E, Interest::Poison},
    {DmgType::BRAKE_PROTECTION_POISON_BY_CELL_HEAL_SELF, B, S, Interest::Poison, AtStart},
};

// The keys of the damage table that `belongs` accepts.
static std::vector<DamageElement> KeysOf(auto belongs) {
  std::vector<DamageElement> keys;
  for (const DamageTable::Row& row : DamageTable::Rows) {
    // Takes coefficient rows only; rows of the damage table with another effect are passed over
    // even if their key would fit.
    if (row.Effect == DamageTable::Effect::COEFFICIENT && belongs(row.Key)) keys.push_back(row.Key);
  }
  return keys;
}

// The visitor must be complete enough to answer for its turn region, skill activity and
// penetration, since the totals are computed right here. The services only receive the visitor.
AntiDamageSkillService::AntiDamageSkillService(ModelVisitor& mVisitor)
    : PoisonService(mVisitor),
      HealService(mVisitor),
      UndeadService(mVisitor),
      SkillDamageService(mVisitor),
      CounterService(mVisitor),
      ChakraService(mVisitor),
      mVisitor_(mVisitor),
      model_(mVisitor.Registries.ProtectionCounterModel),
      vanishings_(mVisitor.Registries.DamageVanishingRegistry) {
  // Nothing returns damage until counters say so.
  static const std::vector<DamageElement> counters =
      KeysOf([](DamageElement key) { return HasAny(key, DamageElement::Counter); });
  // The zeros must come before the totals. The other way round, a counter total whose key is in
  // this list would be wiped again. The list itself is built once and shared by all later actions.
  for (DamageElement key : counters) mVisitor.DmgRegistry.ResetAndRegister(key, 0);
  for (const Total& total : Total::All) Write(total);
}

// --- totals

Region AntiDamageSkillService::RegionOf(SkillTarget side) const {
  // Anything other than SELF is taken as the side opposite to the turn.
  return side == SkillTarget::SELF ? mVisitor_.TurnRegion : BattleUtils::Invert(mVisitor_.TurnRegion);
}

Decimal AntiDamageSkillService::GetTotalProtectionValue(SkillTarget side, AntiDamageInterest interest) const {
  // A protection is a factor on the damage, so 1 means unprotected. Only the other side's guard
  // against an attack is pierced; its protections against skills still count.
  if (interest == Interest::Atk && side == SkillTarget::ENEMY && mVisitor_.IsPenetrating()) return 1;
  return model_.GetTotalProtectionValue(RegionOf(side), mVisitor_.SkillActivityRegistry, interest);
}

Decimal AntiDamageSkillService::GetTotalCounterValue(SkillTarget side, AntiDamageInterest interest) const {
  // Counters are shares of the damage to return, so the neutral value is 0 here and not 1 as for
  // protections.
  if (interest == Interest::Atk && side == SkillTarget::ENEMY && mVisitor_.IsPenetrating()) return 0;
  return model_.GetTotalCounterValue(RegionOf(side), mVisitor_.SkillActivityRegistry, interest);
}

Decimal AntiDamageSkillService::GetTotalCounterExtraValue(SkillTarget side, AntiDamageInterest interest) const {
  // The fixed extra has to drop out as well, or a penetrating card would still be answered by it.
  if (interest == Interest::Atk && side == SkillTarget::ENEMY && mVisitor_.IsPenetrating()) return 0;
  return model_.GetTotalCounterExtraValue(RegionOf(side), mVisitor_.SkillActivityRegistry, interest);
}

Decimal AntiDamageSkillService::GetBrakeProtectionValue(SkillTarget side, AntiDamageInterest interest) const {
  // The brake belongs to the opponent of the protected side: for SELF, it is the other side that
  // must be braking.
  if (!IsBraking(BattleUtils::Invert(RegionOf(side)), interest)) return 1;
  const Decimal protection = GetTotalProtectionValue(side, interest);
  // The reciprocal cancels the protection: a factor of 0.5 gives 1 / 0.5 = 2, and 0.5 * 2 = 1. A
  // protection of 0 has no reciprocal, so 0 is returned and the division is avoided.
  return protection == 0 ? protection : 1 / protection;
}

// Takes the region that brakes, not the one whose protection is undone.
bool AntiDamageSkillService::IsBraking(Region region, AntiDamageInterest interest) const {
  return model_.HasBrake(region, interest, mVisitor_.SkillActivityRegistry);
}

void AntiDamageSkillService::Write(const Total& total) {
  // Whatever is neither protection nor counter is treated as a brake, so a further kind of guard
  // would need a branch of its own.
  const Decimal value = total.Guard == P   ? GetTotalProtectionValue(total.Side, total.Against)
                        : total.Guard == C ? GetTotalCounterValue(total.Side, total.Against)
                                           : GetBrakeProtectionValue(total.Side, total.Against);
  // Replaces the earlier value instead of adding to it, which lets a row be written any number of
  // times.
  mVisitor_.DmgRegistry.ResetAndRegister(total.Key, value);
}

void AntiDamageSkillService::Rewrite(auto isAffected) {
  // In the walk of clock bombs the OutsideClockBombs rows are left alone, in other walks the
  // InsideClockBombs rows. The skipped rows keep the value they had, so a counter that changes in
  // one walk does not alter the total of the other.
  const Total::Renewal ofOtherWalk = mVisitor_.IsClockBombTraverse ? Total::OutsideClockBombs : Total::InsideClockBombs;
  for (const Total& total : Total::All) {
    if (total.When != ofOtherWalk && isAffected(total)) Write(total);
  }
}

// --- guards that fire

void AntiDamageSkillService::AddProtectionToOpponent(const SkillPtr& skill, const Decimal& value) {
  // The model has to know the skill before Rewrite, which asks it for the new totals.
  model_.AddProtectionToOpponent(skill, value);
  Rewrite([](const Total& total) {
    // Brakes are renewed along with protections because they are their reciprocals; an old brake
    // would no longer cancel the new protection. Scales are left to AddCurseScale and
    // AddDragonScale.
    return total.When != Total::AtStart && (total.IsOf(P, ALL_BUT_SCALES) || total.IsOf(B, ALL_BUT_SCALES));
  });
  // Of a clock bomb that became a life-time skill: it comes after the total was taken.
  if (skill->UqId().find("_conv") != std::string::npos) {
    // The rewrite above skips this AtStart row, so the new factor is multiplied onto the standing
    // total: 0.8 with a value of 0.5 becomes 0.4. Calling this twice for one skill would apply the
    // factor twice.
    mVisitor_.DmgRegistry.ResetAndRegister(CELL_HEAL_PROTECTION,
                                           value * mVisitor_.DmgRegistry.Value(CELL_HEAL_PROTECTION));
  }
}

void AntiDamageSkillService::AddCurseScale(const SkillPtr& skill) {
  model_.AddCurseProtection(skill, mVisitor_);
  Rewrite([](const Total& total) {
    // Of the protections only those against curses have changed, but the brakes of all scales are
    // renewed.
    return total.When != Total::AtStart && (total.IsOf(P, Interest::Curse) || total.IsOf(B, SCALES));
  });
}

void AntiDamageSkillService::AddDragonScale(const SkillPtr& skill) {
  model_.AddDragonScale(skill, mVisitor_);
  Rewrite([](const Total& total) {
    // Covers both sides, so it does not matter here which side the scale belongs to.
    return total.When != Total::AtStart && (total.IsOf(P, SCALES) || total.IsOf(B, SCALES));
  });
}

void AntiDamageSkillService::AddBrake(const SkillPtr& skill) {
  model_.AddBrake(skill);
  // Takes the full update instead of picking rows, so the model also refreshes its own state
  // before the brake totals are computed.
  UpdateProtectionCounterValue();
}

void AntiDamageSkillService::AddCounterValue(const SkillPtr& skill, const Decimal& counterValue) {
  model_.AddCounterValue(skill, counterValue);
  // Has no AtStart exception, unlike the other rewrites: the total for returned curses is the one
  // counter row marked AtStart, and it is renewed here too.
  Rewrite([](const Total& total) { return total.Guard == C; });
  // What the skill's side returns of the damage that is answered at this moment.
  DamageRegistry& registry = mVisitor_.DmgRegistry;
  // These keys are not in the table of totals, so Rewrite does not reach them and they are written
  // by hand. An own skill returns damage to the enemy, a skill of the other side to the acting
  // one. Both interests are written whatever the skill answers, since each total is computed
  // afresh.
  if (skill->Region() == mVisitor_.TurnRegion) {
    registry.ResetAndRegister(DmgType::COUNTER_SKILL_DMG_TO_ENEMY_COEFFICIENT_NOW,
                              GetTotalCounterValue(SkillTarget::SELF, Interest::Skill));
    registry.ResetAndRegister(DmgType::COUNTER_POISON_TO_ENEMY_COEFFICIENT_NOW,
                              GetTotalCounterValue(SkillTarget::SELF, Interest::Poison));
  } else {
    registry.ResetAndRegister(DmgType::COUNTER_SKILL_DMG_TO_SELF_COEFFICIENT_NOW,
                              GetTotalCounterValue(SkillTarget::ENEMY, Interest::Skill));
    registry.ResetAndRegister(DmgType::COUNTER_POISON_TO_SELF_COEFFICIENT_NOW,
                              GetTotalCounterValue(SkillTarget::ENEMY, Interest::Poison));
  }
}

void AntiDamageSkillService::AddCounterExtra(const SkillPtr& skill, const Decimal& extraValue) {
  // Stored first, because the total written below is read back from the model and includes the
  // extras of other skills.
  model_.AddCounterExtra(skill, extraValue);
  const bool isOwn = skill->Region() == mVisitor_.TurnRegion;
  const SkillTarget side = isOwn ? SkillTarget::SELF : SkillTarget::ENEMY;
  auto write = [&](DamageElement key, SkillTarget of, AntiDamageInterest interest) {
    mVisitor_.DmgRegistry.ResetAndRegister(key, GetTotalCounterExtraValue(of, interest));
  };
  // Compares the interest as a whole. A skill whose interest is none of these three is kept in the
  // model but writes nothing to the registry.
  switch (const AntiDamageInterest interest = ToAntiDamageInterest(*skill)) {
    case Interest::Poison:
      write(isOwn ? DmgType::COUNTER_POISON_TO_ENEMY_EXTRA_NOW : DmgType::COUNTER_POISON_TO_SELF_EXTRA_NOW, side,
            interest);
      break;
    case Interest::Skill:
      write(isOwn ? DmgType::COUNTER_SKILL_DMG_TO_ENEMY_EXTRA_NOW : DmgType::COUNTER_SKILL_DMG_TO_SELF_EXTRA_NOW, side,
            interest);
      break;
    case Interest::Atk:
      // The attack has a single key and it is the other side that answers it, so ENEMY is used
      // even if the skill is the acting side's own.
      write(DmgType::COUNTER_ATK_EXTRA, SkillTarget::ENEMY, interest);
      break;
    default:
      break;
  }
}

void AntiDamageSkillService::AddCounterHealValue(const SkillPtr& skill, const Decimal& healValue) {
  model_.AddCounterHealToOppenet(skill, healValue);
  const bool answersAttack = Flag(ToAntiDamageInterest(*skill), Interest::Atk);
  // The share is taken of the damage that stands in the registry now, so that damage must be
  // registered before this call. With a share of 0.3 and damage of 1000 the heal is 300.
  const DamageElement damage = answersAttack ? DmgType::ATK : DmgType::SKILL_DMG_WITH_PROTECTION_NOW;
  CounterHealProcess(skill, healValue * mVisitor_.DmgRegistry.Value(damage));
}

void AntiDamageSkillService::AddCounterHealExtra(const SkillPtr& skill, const Decimal& extraHealValue) {
  // Uses the same model entry as the share above, but the amount is already final and no damage is
  // read.
  model_.AddCounterHealToOppenet(skill, extraHealValue);
  CounterHealProcess(skill, extraHealValue);
}

void AntiDamageSkillService::CounterHealProcess(const SkillPtr& skill, const Decimal& heal) {
  // Needs the interest to be exactly Atk; a skill that answers attacks among other things still
  // heals when the card penetrates.
  const bool isPenetrated = ToAntiDamageInterest(*skill) == Interest::Atk && mVisitor_.IsPenetrating();
  // A pierced heal becomes 0 but still goes through the heal service. Otherwise enhancement
  // multiplies it: 300 with a total of 1.5 gives 450.
  const Decimal enhanced =
      (isPenetrated ? 0 : heal) * mVisitor_.EnhancedSkillRegistry.GetEnhanceTotal(skill->Type(), *skill);
  // The heal goes to the side that owns the skill, which may be either side of the turn.
  HealService.Process(
      {enhanced, skill.get(), skill->Region() == mVisitor_.TurnRegion ? SkillTarget::SELF : SkillTarget::ENEMY});
}

// --- updates

void AntiDamageSkillService::UpdateProtectionCounterValue() {
  // The model refreshes from the current skill activity first; rewriting before that would put the
  // old totals back.
  model_.UpdateProtectionCounterValue(mVisitor_.SkillActivityRegistry);
  Rewrite([](const Total& total) { return total.When != Total::AtStart; });
}

void AntiDamageSkillService::UpdateTotalDragonScaleValue() {
  // The curse state gets its new protection before its total damage is read at the end of this
  // method, so the two belong together.
  mVisitor_.Curse.SetTotalCurseProtectionValue(GetTotalProtectionValue(SkillTarget::SELF, Interest::Curse));
  Rewrite([](const Total& total) {
    // Protections are renewed for the acting side only, brakes for both sides.
    return total.When != Total::AtStart &&
           ((total.IsOf(P, SCALES) && total.Side == SkillTarget::SELF) || total.IsOf(B, SCALES));
  });
  // The curse damage in the registry was computed with the earlier protection and has to be
  // replaced too.
  mVisitor_.DmgRegistry.ResetAndRegister(DmgType::CURSE, mVisitor_.Curse.GetTotalCurseDmg());
}

void AntiDamageSkillService::UpdateDamageVanishingValue() {
  // Must precede the loop below, which computes each key from this registry.
  vanishings_.UpdateDamageVanishingValue(mVisitor_.SkillActivityRegistry);
  // Nothing makes the thunderbolts and fire of clock bombs vanish.
  static const std::vector<DamageElement> vanishKeys = KeysOf([](DamageElement key) {
    const bool isOfClockBomb =
        HasAny(key, DamageElement::ClockBomb) && HasAny(key, DamageElement::Thunder | DamageElement::Fire);
    // A clock bomb key is left out only if it is also of thunder or fire; vanish keys for other
    // clock bomb damage stay in.
    return HasAny(key, DamageElement::Vanish) && !isOfClockBomb;
  });
  for (DamageElement key : vanishKeys) ResetAndRegisterForDamageVanishing(key);
}

void AntiDamageSkillService::ResetPhysicalCounter(Region region) {
  model_.ResetPhysicalCounter(region);
}
void AntiDamageSkillService::ResetSkillCounter(Region region) {
  model_.ResetSkillCounter(region);
}
void AntiDamageSkillService::ResetPoisonCounter(Region region) {
  model_.ResetPoisonCounter(region);
}

void AntiDamageSkillService::RegisterAsLazyRemoving(const SkillPtr& skill) {
  // Goes to both holders without asking which of them knows the skill.
  model_.RegistAsLazyRemoving(skill);
  vanishings_.RegistAsLazyRemoving(skill);
}

// --- vanishing damage

void AntiDamageSkillService::AddDamageVanishing(const SkillPtr& skill, VanishType type, const Decimal& value,
                                                CompareType compare) {
  // Only records the skill. The damage registry changes when the key is reset or all vanishing
  // values are updated.
  vanishings_.AddDamageVanishing(skill, type, value, compare);
}

Decimal AntiDamageSkillService::GetDamageVanishingValue(DamageElement vanishKey) const {
  // The key decides whose vanishing skills count: one against the enemy looks at the other side,
  // the rest at the acting side. The current amount of the damage is passed along, so the answer
  // can change when that damage is registered anew.
  return vanishings_.GetDamageVanishingValue(RegionOf(IsAntiEnemyVanish(vanishKey) ? E : S), vanishKey,
                                             mVisitor_.DmgRegistry.Value(ToVanishedDamageType(vanishKey)),
                                             mVisitor_.SkillActivityRegistry);
}

SkillList AntiDamageSkillService::GetDamageVanishingSkills(DamageElement vanishKey) const {
  // Asks with the same region and amount as GetDamageVanishingValue, so both describe the same
  // moment as long as nothing is registered between them.
  return vanishings_.GetDamageVanishingSkills(RegionOf(IsAntiEnemyVanish(vanishKey) ? E : S), vanishKey,
                                              mVisitor_.DmgRegistry.Value(ToVanishedDamageType(vanishKey)),
                                              mVisitor_.SkillActivityRegistry);
}

void AntiDamageSkillService::ResetAndRegisterForDamageVanishing(DamageElement vanishKey) {
  // Renews a single key; call it again after the damage it refers to has changed.
  mVisitor_.DmgRegistry.ResetAndRegister(vanishKey, GetDamageVanishingValue(vanishKey));
}

// --- what the model knows

Decimal AntiDamageSkillService::GetProtectionOrCounterValue(const Skill& skill) const {
  return model_.GetProtectionOrCounterValue(skill);
}
Decimal AntiDamageSkillService::GetCounterExtra(const Skill& skill) const {
  return model_.GetCounterExtra(skill);
}
void AntiDamageSkillService::RegisterMultipleInterest(const SkillPtr& origin, const SkillList& children) {
  model_.RegisterMultipleInterest(origin, children);
}
const MultipleAntiDamageSkillInfo* AntiDamageSkillService::GetMultipleInterest(const Skill& origin) const {
  return model_.GetMultipleInterest(origin);
}
const MultipleAntiDamageSkillInfo* AntiDamageSkillService::GetMultipleInterestFromChild(const Skill& child) const {
  return model_.GetMultipleInterestFromChild(child);
}
std::vector<PCDO> AntiDamageSkillService::GetCurseProtectionSkills() const {
  return model_.GetCurseProtectionSkills(mVisitor_.TurnRegion);
}
std::vector<std::string> AntiDamageSkillService::GetBrakeTargetSkillUqIds(AntiDamageInterest interest) const {
  // Looks at the side opposite to the turn, while GetCurseProtectionSkills looks at the acting
  // one.
  return model_.GetBrakeTargetSkillUqIds(BattleUtils::Invert(mVisitor_.TurnRegion), interest);
}

}  // namespace game
