// How steps and effects put what an action deals and heals into its damage registry.
#include "game/battle/board/battle_model.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/curse_registry.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/cards/card.h"

namespace game {

// A skill with uqid "u1" gets "u1True" as the primary skill and "u1False" otherwise, so two skills
// that share a uqid keep separate entries in the value maps.
std::string ModelVisitor::ToEffectToValueKey(const Skill& skill) {
  return skill.UqId() + (skill.IsPrimary() ? "True" : "False");
}

// The interest is appended only when the skill's method is a ByEffect; for other methods the cast
// gives null and the plain key is used.
std::string ModelVisitor::ToEffectToValueKeyForChakra(const Skill& skill) {
  const auto* byEffect = dynamic_cast<const ByEffect*>(skill.Method().get());
  std::string key = ToEffectToValueKey(skill);
  if (byEffect) key += EnumName(byEffect->Interest());
  return key;
}

// --- straight into the registry

void ModelVisitor::RegisterATK(const Decimal& initAtk) {
  DmgRegistry.ResetAndRegister(DmgType::ATK_INIT, initAtk);
}

void ModelVisitor::RegisterFlipBonus(const Decimal& flipBonus) {
  DmgRegistry.ResetAndRegister(DmgType::FLIP_BONUS, flipBonus);
}

void ModelVisitor::DrainDMGToOpponent(const Skill& skill, const Decimal& drain) {
  EffectToValue[ToEffectToValueKey(skill)] = drain;
  DmgRegistry.Register(DmgType::DRAIN, drain);
}

// Unlike FireWallToEnemy, this uses the same key in a clock bomb walk as in an ordinary one.
void ModelVisitor::FireWallToSelf(const Decimal& dmg) {
  DmgRegistry.Register(DmgType::FIRE_WALL_TO_SELF, dmg);
}

// During a clock bomb walk the amount goes under the clock bomb counterpart of the key, which
// keeps it apart from the fire wall damage of the ordinary walk.
void ModelVisitor::FireWallToEnemy(const Decimal& dmg) {
  const DmgType key = DmgType::FIRE_WALL_TO_ENEMY;
  DmgRegistry.Register(IsClockBombTraverse ? ToClockBomb(key) : key, dmg);
}

// The two amounts part here: the effect is remembered with its plain dmg, while the registry
// receives enhancedDmg. With 100 and 150, EffectToValue holds 100 and the fire wall entry is given
// 150. Going through FireWallToEnemy also picks the clock bomb key when needed.
void ModelVisitor::BolideToEnemy(const Skill& skill, const Decimal& dmg, const Decimal& enhancedDmg) {
  EffectToValue[ToEffectToValueKey(skill)] = dmg;
  FireWallToEnemy(enhancedDmg);
}

void ModelVisitor::ThunderboltToOpponent(const Skill& skill, const Decimal& damage) {
  EffectToValue[ToEffectToValueKey(skill)] = damage;
  const DmgType key = DmgType::THUNDERBOLT;
  DmgRegistry.Register(IsClockBombTraverse ? ToClockBomb(key) : key, damage);
}

// Takes no skill, so unlike ThunderboltToOpponent it leaves no entry in EffectToValue.
void ModelVisitor::RegisterThunderboltByConvert(const Decimal& thunderboltDamage) {
  DmgRegistry.Register(DmgType::THUNDERBOLT, thunderboltDamage);
}

// The wedges of the acting side are added up and registered once: wedges of 100 and 200 give a
// single amount of 300. Without wedges the thunderbolt entry is not touched at all, not even with
// a zero.
void ModelVisitor::RegisterThunderboltByWedge() {
  const std::vector<WedgeInfo> wedges = Registries.WedgeRegistry.GetWedgeInfos(TurnRegion);
  if (wedges.empty()) return;
  int sum = 0;
  for (const WedgeInfo& wedge : wedges) sum += wedge.Thunderbolt;
  DmgRegistry.Register(DmgType::THUNDERBOLT, sum);
}

void ModelVisitor::WaveDMGToOpponent(const Skill& skill, int wave) {
  EffectToValue[ToEffectToValueKey(skill)] = wave;
  DmgRegistry.Register(DmgType::WAVE, wave);
}

void ModelVisitor::SetHpExpand(const Skill& skill, const Decimal& increaseHp) {
  DmgRegistry.Register(DmgType::SELF_ADDITIONAL_TOTAL_HP, increaseHp);
  // What is remembered is not increaseHp but the increased total that the registry reports, cut to
  // a whole number. It must be read after the line above, or this increase would not yet be
  // registered.
  EffectToValue[ToEffectToValueKey(skill)] = DmgRegistry.Value(DmgType::SELF_INCLEASED_TOTAL_HP).Truncate();
}

void ModelVisitor::RegisterSacrifice(const Skill& skill, int sacrifice) {
  // Sacrifices have their own map because the key is the same as in EffectToValue; sharing one map
  // would let a sacrifice overwrite what the same skill produced.
  SacrificeToValue[ToEffectToValueKey(skill)] = sacrifice;
  DmgRegistry.Register(DmgType::SACRIFICE, sacrifice);
}

void ModelVisitor::RegisterCurse(const std::string& skillUqId, const std::string& cardUqId, const Decimal& curseDmg,
                                 bool) {
  // The curse must be entered first, since the total below is read back from Curse. Protection and
  // curse damage are both totals, so they replace the registered values rather than being
  // registered on top of them. The damage enters as an int.
  Curse.Register(skillUqId, cardUqId, curseDmg.ToInt());
  DmgRegistry.ResetAndRegister(DmgType::PROTECTION_CURSE_SELF, AntiDamageSkillService.GetTotalProtectionValue(
                                                                   SkillTarget::SELF, AntiDamageInterest::Curse));
  DmgRegistry.ResetAndRegister(DmgType::CURSE, Curse.GetTotalCurseDmg());
}

// Each value is registered before its Freeze, so that the snapshot takes the new value. Without a
// card, as in a pass, buff and debuff fall back to 1, whereas the coercion below falls back to 0.
void ModelVisitor::RegisterBackstageEnhance() {
  const BuffRegistry& buffs = Registries.BuffRegistry;
  DmgRegistry.ResetAndRegister(DmgType::BUFF, Card ? buffs.GetDrawingBuff(Card->UqId) : Decimal(1));
  DmgRegistry.Freeze(DmgType::BUFF);
  DmgRegistry.ResetAndRegister(DmgType::DEBUFF, Card ? buffs.GetDrawingDebuff(Card->UqId) : Decimal(1));
  DmgRegistry.Freeze(DmgType::DEBUFF);
}

void ModelVisitor::RegisterBackstageCoercion() {
  DmgRegistry.ResetAndRegister(DmgType::COERCION, Card ? Registries.BuffRegistry.GetCoercion(Card->UqId) : 0);
  DmgRegistry.Freeze(DmgType::COERCION);
}

void ModelVisitor::RegisterPlacedPieceBuffDebbuff() {
  // Without a card there is no fallback value here: the bonus stays as it was and no snapshot is
  // taken.
  if (!Card) return;
  DmgRegistry.ResetAndRegister(DmgType::BUFF_BONUS, Registries.BuffRegistry.GetPuttingBuff(Card->UqId));
  SnapshootDMG(DmgType::BUFF_BONUS);
}

// --- through the services, which find out what the amount becomes

namespace {

// Where the damage or heal of a skill lands, seen from the acting side.
SkillTarget SideHitBy(const Skill& skill, const ModelVisitor& mVisitor) {
  // A skill of the acting side hits ENEMY; one owned by the other side hits SELF, because the
  // targets are named from the acting side and not from the skill's owner.
  return skill.Region() == mVisitor.TurnRegion ? SkillTarget::ENEMY : SkillTarget::SELF;
}
SkillTarget SideOf(const Skill& skill, const ModelVisitor& mVisitor) {
  return skill.Region() == mVisitor.TurnRegion ? SkillTarget::SELF : SkillTarget::ENEMY;
}

}  // namespace

// A simulation leaves before EffectToValue is written, so it changes neither the map nor the
// service. The map gets the amount as handed in, before the service works on it. The skill is
// dereferenced and must not be null.
void ModelVisitor::HealToSelf(const SkillPtr& skill, const Decimal& heal) {
  if (IsSimulation()) return;
  EffectToValue[ToEffectToValueKey(*skill)] = heal;
  AntiDamageSkillService.HealService.Process({heal, skill.get()});
}

void ModelVisitor::AddSkillDamage(const SkillPtr& skill, const Decimal& dmg) {
  if (IsSimulation()) return;
  EffectToValue[ToEffectToValueKey(*skill)] = dmg;
  // The side is passed along because the skill may belong to either side.
  AntiDamageSkillService.SkillDamageService.Process({dmg, skill.get(), SideHitBy(*skill, *this)});
}

void ModelVisitor::PoisonToOpponent(const SkillPtr& skill, const Decimal& poison) {
  if (IsSimulation()) return;
  EffectToValue[ToEffectToValueKey(*skill)] = poison;
  AntiDamageSkillService.PoisonService.Process({poison, skill.get()});
}

// Writes nothing to EffectToValue: DrainDMGToOpponent stores the drain under the skill's plain
// key, and an entry from here would replace it.
void ModelVisitor::DrainHealToSelf(const SkillPtr& skill, const Decimal& drain) {
  if (!IsSimulation()) AntiDamageSkillService.HealService.Process({drain, skill.get()});
}

// Shared path of the chakra methods. The key carries the interest, so a chakra does not overwrite
// another entry of the same skill and slot. Callers that pass UNKNOWN name no side to the heal
// service.
void ModelVisitor::RegisterChakra(SkillTarget target, const SkillPtr& skill, const Decimal& heal) {
  if (IsSimulation()) return;
  EffectToValue[ToEffectToValueKeyForChakra(*skill)] = heal;
  AntiDamageSkillService.HealService.Process({heal, skill.get(), target});
}

void ModelVisitor::RegisterThunderboltChakra(const SkillPtr& skill, const Decimal& heal) {
  RegisterChakra(SkillTarget::UNKNOWN, skill, heal);
}
void ModelVisitor::RegisterFireWallChakra(SkillTarget target, const SkillPtr& skill, const Decimal& heal) {
  RegisterChakra(target, skill, heal);
}
void ModelVisitor::RegisterCurseChakra(const SkillPtr& skill, const Decimal& heal) {
  RegisterChakra(SkillTarget::UNKNOWN, skill, heal);
}
void ModelVisitor::RegisterSkillDmgChakra(const SkillPtr& skill, const Decimal& heal) {
  // This heal goes to the side that owns the skill: SELF for a skill of the acting side, ENEMY for
  // one of the other side.
  RegisterChakra(SideOf(*skill, *this), skill, heal);
}
void ModelVisitor::RegisterAtkChakra(const SkillPtr& skill, const Decimal& heal) {
  RegisterChakra(SkillTarget::UNKNOWN, skill, heal);
}

// --- snapshots and sums

void ModelVisitor::SnapshootDMG(DmgType dmgType) {
  // The first snapshot of an action stays; a pass, which walks the draw again, takes the latest.
  if (IsPassTraverse()) DmgRegistry.UnFreeze(dmgType);
  DmgRegistry.Freeze(dmgType);
}

int ModelVisitor::TotalDMG_ToOpponent_WithProtection() const {
  return DmgRegistry.TotalDMG_ToOpponent_WithProtection();
}

bool ModelVisitor::IsRegisteredSacrifice() const {
  return DmgRegistry.HasValue(DmgType::SACRIFICE);
}

Decimal ModelVisitor::GetAccumulatedDmg(AccumulateType accumulateType) const {
  return GetAccumulatedDmg(accumulateType, HP_ModifierType::ANY);
}

// The whole wave is asked for by side, the previous turn by number: in turn 5 the sum of turn 4 is
// fetched. Any other accumulate type gives 0.
Decimal ModelVisitor::GetAccumulatedDmg(AccumulateType accumulateType, HP_ModifierType kind) const {
  switch (accumulateType) {
    case AccumulateType::WholeWave:
      return Registries.RevengeRegistry.GetWholeAccumulatedDmg(TurnRegion, kind);
    case AccumulateType::PreviousTurn:
      return Registries.RevengeRegistry.GetPreviousTurnAccumulatedDmg(TurnCount - 1, kind);
    default:
      return 0;
  }
}

// --- souls

bool ModelVisitor::HasSoulDamage(DmgType type) const {
  // Reserved soul amounts play no part in a pass or a clock bomb walk. RegisterDamageByReservation
  // has the same guard, so the question and the registration agree; change them together.
  if (IsPassTraverse() || IsClockBombTraverse) return false;
  return Registries.SoulRegistry.HasDamageReservation(TurnRegion, type) ||
         Registries.SpiritualPower.HasDamageReservation(TurnRegion, type);
}

// Narrower than HasSoulDamage: the soul must be activated for the acting side, and reservations of
// SpiritualPower do not count.
bool ModelVisitor::HasSoulUserDamage(DmgType type) const {
  if (IsPassTraverse() || IsClockBombTraverse) return false;
  return Registries.SoulRegistry.IsActivated(TurnRegion) &&
         Registries.SoulRegistry.HasDamageReservation(TurnRegion, type);
}

void ModelVisitor::RegisterDamageByReservation(DmgType type) {
  if (IsPassTraverse() || IsClockBombTraverse) return;
  Registries.SoulRegistry.RegisterDamageByReservation(*this, type);
  Registries.SpiritualPower.RegisterDamageByReservation(*this, type);
}

bool ModelVisitor::HasSkillDamage() const {
  // RVisitor is null when no walk is set, so it is tested first; conversions and soul reservations
  // can still make the answer true.
  return (RVisitor && !RVisitor->Invoked(Step::S5F).empty()) ||
         ConversionRegistry.IsConvertingTo(SkillType::CONVERT_DAMAGE) || HasSoulDamage(DmgType::SKILL_DMG);
}

// --- buffs and undead

void ModelVisitor::RegisterBuff(const std::string& uqId, const SkillPtr& skill, const Decimal& value, bool) {
  // The action's context goes along, so the registry can tell a simulation from a real placement.
  Registries.BuffRegistry.Register(uqId, skill, value, context_);
}

void ModelVisitor::RegisterCoercionValue(const std::string& uqId, const SkillPtr& skill, int value) {
  Registries.BuffRegistry.Register(uqId, skill, value, context_);
}

const UndeadInfo& ModelVisitor::GetUndeadInfo(DmgType dmgType) const {
  return AntiDamageSkillService.UndeadService.GetUndeadInfo(dmgType);
}

bool ModelVisitor::ReqUndeadHealByPoison() const {
  return GetUndeadInfo(IsClockBombTraverse ? DmgType::CLOCKBOMB_POISON : DmgType::POISON).Status != UndeadStatus::None;
}

// --- defeat

void ModelVisitor::TryToAvoidDamage() {
  using enum DamageCalculationContext;
  // Each call computes the HP anew, and less than 1 counts as defeat. The chain below runs from
  // the earliest stage to the latest and stops at the first defeat, so only one branch acts. Where
  // both sides are down at the same stage, the opponent's defeat is tested first and decides.
  const auto isSelfDown = [&](DamageCalculationContext stage) { return CalculateHP(SkillTarget::SELF, stage) < 1; };
  const auto isOpponentDown = [&](DamageCalculationContext stage) {
    return CalculateHP(SkillTarget::ENEMY, stage) < 1;
  };
  const auto reset = [&](std::initializer_list<DmgType> keys) {
    for (DmgType key : keys) DmgRegistry.Reset(key);
  };
  // Poison goes together with the heal and its anti-heal amount.
  const auto cutHeals = [&] { reset({DmgType::POISON, DmgType::HEAL, ToPoisonAntiHeal(DmgType::HEAL)}); };
  const Region opponent = BattleUtils::Invert(TurnRegion);
  game::AntiDamageSkillService& guards = AntiDamageSkillService;

  if (isOpponentDown(AFTER_BURST_BARRIER)) {
    reset({DmgType::CURSE});
  } else if (isOpponentDown(AFTER_PHYSICAL_COUNTER)) {
    // The defeated opponent loses both counters here; a defeat found only after the skill counter
    // stage clears just the skill counter.
    guards.ResetPhysicalCounter(opponent);
    guards.ResetSkillCounter(opponent);
  } else if (isSelfDown(AFTER_PHYSICAL_COUNTER)) {
    reset({DmgType::SKILL_DMG, DmgType::DRAIN});
    cutHeals();
  } else if (isOpponentDown(AFTER_SKILL_COUNTER)) {
    guards.ResetSkillCounter(opponent);
  } else if (isSelfDown(AFTER_SKILL_COUNTER)) {
    reset({DmgType::THUNDERBOLT, DmgType::DRAIN});
    cutHeals();
  } else if (isOpponentDown(AFTER_THUNDERBOLT)) {
    // Nothing is removed, but the branch is needed: without it the chain would go on to the drain
    // and heal stages and cut amounts there.
    return;
  } else if (isOpponentDown(AFTER_DRAIN)) {  // the drain heals by just what it has dealt
    const DmgType antiHeal = ToPoisonAntiHeal(DmgType::DRAINS_HEAL);
    // The amounts derived from the anti-heal and the drain's heal are unfrozen, so that they do
    // not stay at snapshots taken before the change. With a drain of 200 and a registered heal of
    // 350, the heal becomes 200.
    DmgRegistry.UnFreeze(WithProtection(antiHeal));
    DmgRegistry.Reset(antiHeal);
    DmgRegistry.UnFreeze(DmgType::DRAINS_HEAL_WITH_DRAGONSCALE);
    DmgRegistry.ResetAndRegister(DmgType::DRAINS_HEAL, DmgRegistry.Value(DmgType::DRAIN));
  } else if (isSelfDown(AFTER_DRAIN)) {
    cutHeals();
  } else if (isSelfDown(AFTER_HEAL)) {
    reset({DmgType::POISON});
  }
}

}  // namespace game
