/*
 * Builds, combines and writes the record of what one skill did. The constructor classifies the
 * skill from its uqid and definition; amounts start out absent or 0, and Alt makes room for other
 * effects on demand. Merge folds a second record into this one, and GetHpModifierValue maps the
 * name of a total to the amounts that count towards it. For the optional amounts absent and 0 are
 * different states, which merging keeps apart.
 */
#include "game/battle/record/skill_record.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/text.h"
#include "game/battle/record/deck_record.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/damage_field_service.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/stellar_stream_service.h"

namespace game {
namespace {

template <class T>
void Append(std::vector<T>& list, const std::vector<T>& more) {
  list.insert(list.end(), more.begin(), more.end());
}

// The uqid of the card that owns the skill. Endings of further families fall off in the deck record.
std::string OwnerOf(const std::string& uqId) {
  // The first family that matches wins, and only its ending is cut. A uqid of none of these
  // families is returned as it is.
  if (IsGeneratedByDf(uqId)) return TrimDfGeneratedPostfix(uqId);
  if (IsGeneratedByElement(uqId)) return TrimElementGeneratedPostfix(uqId);
  if (IsStellarStreamChild(uqId)) return TrimStellarStreamChildUqIDPostfix(uqId);
  if (IsHoroscopeGroupChild(uqId)) return TrimHoroscopeGroupChildUqIDPostfix(uqId);
  return uqId;
}

// Runs its trims from the inside out, composite first and horoscope group last, without asking
// which family applies. It has no trim for the Df and element endings that OwnerOf handles.
std::string WithoutFamilyEndings(const std::string& uqId) {
  return TrimHoroscopeGroupChildUqIDPostfix(
      TrimStellarStreamChildUqIDPostfix(TrimSengekiSkillUqIDPostfix(SkillUtils::TrimCompositeSkillUqIDPostfix(uqId))));
}

bool IsClockBombDef(const ISkillDef& definition) {
  return dynamic_cast<const ClockBombDef*>(&definition) != nullptr;
}

}  // namespace

const std::string& RecordedSkillId(const Skill& skill) {
  return skill.IsCompositeChild() ? skill.ParentSkillId() : skill.Id();
}

// --- what is no plain amount

void BattleAltEffectRecord::SetClockCountChange(SkillTarget target, const std::vector<std::string>& targetUqIds,
                                                int turnCount, const BattleDeckRecord& deck) {
  ClockCountChange.clear();
  for (const std::string& uqId : targetUqIds) {
    ClockCountChange.push_back(
        {target == SkillTarget::ENEMY ? "enemy" : "self", deck.GetCardIndentifier(uqId), turnCount});
  }
}

void BattleAltEffectRecord::SetShiftCurse(SkillTarget target, const std::vector<std::string>& disappearingCardUqIds,
                                          const BattleDeckRecord& deck) {
  ShiftCurse.clear();
  for (const std::string& uqId : disappearingCardUqIds) {
    const CardIndex card = deck.GetCardIndentifier(uqId);
    // Curses are counted by card: uqids that resolve to cards a, a, b give a with Num 2 and b with
    // Num 1, in order of first appearance.
    const auto known = std::ranges::find(ShiftCurse, card, &BattleShiftCurseRecord::Chara);
    if (known == ShiftCurse.end())
      ShiftCurse.push_back({target == SkillTarget::SELF ? "self" : "enemy", card, 1});
    else
      ++known->Num;
  }
}

// Joins the mana lists and Brake. The other members keep this record's value, and what the other
// record has in them is not taken over.
void BattleAltEffectRecord::Merge(const BattleAltEffectRecord& other) {
  Append(ManaCreate, other.ManaCreate);
  Append(ManaDestroy, other.ManaDestroy);
  Append(ManaConsume, other.ManaConsume);
  if (!other.Brake) return;
  if (!Brake) Brake.emplace();
  Append(*Brake, *other.Brake);
}

void BattleAltEffectRecord::Describe(Members& m) {
  const auto list = [&](std::string_view name, auto& values) { m(name, values, !values.empty()); };
  list("effect", Effect);
  list("avoid", Avoid);
  list("revtrap", Repair);
  list("cc", CellChange);
  list("target", Target);
  list("effect_ar", ClockCountChange);
  list("disappear", ShiftCurse);
  m("escape", Escape)("scapegoat", Scapegoat)("firewall", Firewall)("damageVanishing", DamageVanishing);
  m("v", Coercion, Coercion != 0);
  list("wedge_create", WedgeCreate);
  list("wedge_consume", WedgeConsume);
  list("mana_create", ManaCreate);
  list("mana_destroy", ManaDestroy);
  list("mana_consume", ManaConsume);
  // The first test guards the access to an absent bounce; one with a RemainTurn of 0 is left out
  // too.
  m("bounce", Bounce, Bounce && Bounce->RemainTurn != 0);
  list("senki", Senki);
  m("val", Barrier, Barrier != 0)("soul", Soul)("tmp_avoid", Brake)("redraw", Redraw);
  m("dragonblood", DragonBlood, DragonBlood != 0);
  list("el", Element);
  m("eltf", ElementTransFrom)("eltt", ElementTransTo);
}

// --- the skill

BattleSkillRecord::BattleSkillRecord(const game::Skill& skill, const BattleDeckRecord& deck,
                                     const ClockSkillWatcherRegistry& watchers, std::string_view placedSkillUqId)
    : Chara(deck.GetCardIndentifier(OwnerOf(skill.UqId()))), Skill(RecordedSkillId(skill)), UqId(skill.UqId()) {
  const ISkillDef& definition = *skill.SkillDef();
  const bool isClockBomb = IsClockBombDef(definition);
  IsComposite = skill.IsComposite() || skill.IsCompositeChild();
  IsPlacedSkill = !placedSkillUqId.empty() && placedSkillUqId == WithoutFamilyEndings(UqId);
  if (skill.Type() != SkillType::BOUNCE && (isClockBomb || dynamic_cast<const LifeTimeClockDef*>(&definition))) {
    // Without a watcher RemainTurn stays absent. The duration is that of the watcher, so it can be
    // asked for only after this check.
    if (const SkillDefPtr watcher = watchers.GetWatcher(definition)) {
      RemainTurn = RecordedDuration(watchers.GetDuration(*watcher));
    }
  }
  // Set after the duration, which used the local flag: "_conv" in the uqid makes the record a
  // clock bomb but does not by itself give it a RemainTurn.
  IsClockBomb = isClockBomb || Contains(UqId, "_conv");
  // A sengeki skill is known as a combo by its uqid, in upper or lower case; any other skill is
  // one when it is not primary.
  IsCombo = IsSengeki() ? Contains(ToLower(UqId), "combo") : !skill.IsPrimary();
}

bool BattleSkillRecord::IsSengeki() const {
  return HasSengekiPostfix(UqId);
}

bool BattleSkillRecord::IsSameSkill(const ISkillDef& skill) const {
  return UqId == skill.UqId && IsCombo == !skill.IsPrimary;
}

BattleAltEffectRecord& BattleSkillRecord::Alt() {
  // After Merge two records can share one AltEffect, and a change made through either is then seen
  // in both.
  if (!AltEffect) AltEffect = std::make_shared<BattleAltEffectRecord>();
  return *AltEffect;
}

bool BattleSkillRecord::FindAndSetGeneratedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord) {
  // Stops at the first entry that takes the record. Without a set the result is false.
  return GenerativeSet && std::ranges::any_of(*GenerativeSet, [&](BattleGenerativeRecord& generated) {
           return generated.FindAndSet(uqId, skillRecord);
         });
}

bool BattleSkillRecord::FindAndSetRevivedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord) {
  return ResuscitationSet && std::ranges::any_of(*ResuscitationSet, [&](BattleRevivalRecord& revived) {
           return revived.FindAndSet(uqId, skillRecord);
         });
}

void BattleSkillRecord::Merge(const BattleSkillRecord& other) {
  // The sum goes under the uqid without its composite ending. Only the members handled below are
  // merged; the Enemy amounts, trap and counter damage, the generated and revived cards and the
  // flags stay as they were.
  UqId = SkillUtils::TrimCompositeSkillUqIDPostfix(UqId);
  for (auto amount :
       {&BattleSkillRecord::SkillDamage, &BattleSkillRecord::SkillDrain, &BattleSkillRecord::SkillHeal,
        &BattleSkillRecord::SkillPoison, &BattleSkillRecord::SkillPoisonToHeal, &BattleSkillRecord::SkillHealToPoison,
        &BattleSkillRecord::SkillHealToSkillDamage, &BattleSkillRecord::FireDamage, &BattleSkillRecord::ThunderDamage,
        &BattleSkillRecord::WaveDamage}) {
    // 30 and 20 give 50, 30 and absent stay 30, and absent and 0 give a present 0, which is
    // written.
    if (other.*amount) this->*amount = (this->*amount).value_or(0) + *(other.*amount);
  }
  // Buffs multiply: 1.5 and 2 give 3. If only one record has a buff, that one stands unchanged.
  if (other.Buff) Buff = Buff ? *Buff * *other.Buff : *other.Buff;
  if (other.RemainTurn) RemainTurn = other.RemainTurn;
  if (!other.AltEffect) return;
  if (AltEffect)
    AltEffect->Merge(*other.AltEffect);
  else
    AltEffect = other.AltEffect;
}

int BattleSkillRecord::GetHpModifierValue(std::string_view type) const {
  // Known totals to which a skill record adds nothing, kept apart from unknown names, which throw
  // below.
  if (type == "regular" || type == "curse") return 0;
  if (type == "special") return SkillDamage.value_or(0) + EnemyHealToSkillDamage;
  if (type == "special_on_enemy_turn") return SkillHealToSkillDamage.value_or(0);
  if (type == "poison") return SkillPoison.value_or(0) + EnemyHealToPoisonDamage;
  if (type == "poison_on_enemy_turn") return SkillHealToPoison.value_or(0);
  if (type == "heal") return SkillHeal.value_or(0);
  if (type == "heal_on_enemmy_turn") return SkillPoisonToHeal.value_or(0) + EnemyHeal;
  if (type == "drain") return SkillDrain.value_or(0);
  if (type == "trap") return CounterDamage + TrapDamage;
  if (type == "counter_on_self_turn") return ECounterDamage;
  // Both names return the same amount, so adding up the two for one record would count its fire
  // damage twice.
  if (type == "heat_host" || type == "heat_guest") return FireDamage.value_or(0);
  if (type == "thunder") return ThunderDamage.value_or(0);
  if (type == "wave") return WaveDamage.value_or(0);
  throw std::invalid_argument(std::string(type));
}

void BattleSkillRecord::Describe(Members& m) {
  // For plain ints, which have no absent state; the optional amounts are passed without a
  // condition.
  const auto amount = [&](std::string_view name, int& value) { m(name, value, value != 0); };
  m("ci", Chara)("s", Skill);
  amount("eh", EnemyHeal);
  amount("ehtpd", EnemyHealToPoisonDamage);
  amount("ehtsd", EnemyHealToSkillDamage);
  m("alt", AltEffect)("ss", GenerativeSet)("res", ResuscitationSet);
  amount("td", TrapDamage);
  amount("cd", CounterDamage);
  amount("ecd", ECounterDamage);
  m("vb", Buff)("vd", SkillDamage)("vdr", SkillDrain)("vh", SkillHeal)("vp", SkillPoison)("vpth", SkillPoisonToHeal);
  m("vhtp", SkillHealToPoison)("vhtsd", SkillHealToSkillDamage)("fd", FireDamage)("th", ThunderDamage);
  m("wd", WaveDamage)("rt", RemainTurn)("cod", CompensationDamage)("dbd", DragonBloodDamage)("at", AdditionalAttack);
  m("_uqid_", UqId)("_isc_", IsCombo)("_iscb_", IsClockBomb)("_isee_", IsEffectEmpty)("_iscmp_", IsComposite);
  m("_isps_", IsPlacedSkill)("_ibbcb_", IsBurstBarrierClockBomb);
}

}  // namespace game
