// How a game record tells what skills did, and in which list of its turn each record stands.
#include <algorithm>
#include <span>

#include "engine/base/saturate.h"
#include "engine/base/text.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/cell_modify_registroy.h"
#include "game/battle/board/game_master.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/damage_field_service.h"
#include "game/battle/states/desire_service.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Effects that lay something in wait: the record tells that the skill has fired, for it may never do anything else.
constexpr std::string_view WAITING_EFFECTS[] = {"Coercion",   "Curse",       "ScapeGoat", "DeBuff",
                                                "Confusion",  "Escape",      "Ice",       "LockEntry",
                                                "Protection", "DragonScale", "Counter"};
// A kept skill with one of these effects yields only a candidate record, which is held back
// instead of being filed at once; see SetInvokedSkill.
constexpr std::string_view LASTING_EFFECTS[] = {"SkillParamChanger", "Buff", "Penetrate"};

// Clock bombs and traps count whatever their effect is called; other skills only by the exact name
// of their effect in the list above.
bool IsRequiredContinuousSkillRecord(const Skill& skill) {
  return dynamic_cast<const ClockBombDef*>(skill.SkillDef().get()) || skill.IsTrap() ||
         std::ranges::find(WAITING_EFFECTS, skill.SkillDef()->Effect) != std::end(WAITING_EFFECTS);
}

// Keeps one record per uqId in the list: a repeated one is merged into the first. The caller
// passes its own way of adding, as some lists are filled through a method of the turn.
void MergeOrAdd(std::vector<SkillRecordPtr>& records, const std::string& uqId, const SkillRecordPtr& record, auto add) {
  const auto known = std::ranges::find(records, uqId, [](const SkillRecordPtr& other) { return other->UqId; });
  if (known != records.end())
    (*known)->Merge(*record);
  else
    add(record);
}

}  // namespace

// --- records of skills

SkillRecordPtr BattleRecords::NewRecord(const Skill& skill, const Watchers& watchers) {
  // The record is told which card was placed this turn. Without a placed card it gets an empty
  // text in its place.
  return std::make_shared<BattleSkillRecord>(skill, *Deck, watchers, Turn().Set.CardUqId.value_or(""));
}

// Chooses the one list of the turn that takes the record; the first matching test wins, so their
// order is part of the rule. The flags IsClockBomb, IsBurstBarrierClockBomb and IsEffectEmpty are
// read here and must be set before the call. Depending on the list, the record may be merged into
// an older one, so the caller should not count on its own pointer being the one that stays.
void BattleRecords::AddSkillRecord(const Skill& skill, const SkillRecordPtr& record) {
  BattleTurnRecord& turn = Turn();
  const std::string& uqId = skill.UqId();
  // A primary skill of a revived card belongs to the entry of that revival. If the turn finds no
  // such entry, the search for a place goes on below.
  if (skill.IsPrimary() && turn.FindAndSetRevivedSkillRecord(uqId, record)) return;

  const CardIndex chara = Deck->GetCardIndentifier(uqId);
  // Of a generated card, a skill that is not primary goes with the placement. The primary one goes
  // to the entry that generated the card, or among the continuous records if there is no such
  // entry.
  if (chara && chara->IsGenerated()) {
    if (!skill.IsPrimary()) return turn.AddToSet(record);
    if (turn.FindAndSetGeneratedSkillRecord(uqId, record)) return;
    return turn.AddToContinuous(record, chara);
  }
  if (IsGeneratedByDf(uqId)) {
    return MergeOrAdd(turn.DamageField, uqId, record, [&](const auto& added) { turn.DamageField.push_back(added); });
  }
  if (skill.IsAura()) return MergeOrAdd(turn.Aura, uqId, record, [&](const auto& added) { turn.AddToAura(added); });
  if (record->IsBurstBarrierClockBomb) return turn.AddToClockBomb(record);

  // Tells skills of cards already lying on the board from those of this placement. Sengeki and
  // element records among them stay out of the set even if the skill is not a kept one.
  const bool isOfOthers = !record->IsPlacedSkill && !record->IsCombo;
  const bool isGeneratedLater = isOfOthers && (record->IsSengeki() || IsGeneratedByElement(record->UqId));
  // From here on the skill is kept or was generated later. The child of a desire is tested before
  // the placed skill, so it lands in Desire even if it is the placed one.
  if (!isGeneratedLater && !skill.IsKeep()) return turn.AddToSet(record);
  if (IsDesireChild(uqId)) return turn.Desire.push_back(record);
  if (record->IsPlacedSkill) return turn.AddToSet(record);
  // A clock bomb that has only announced itself, with IsEffectEmpty set, is not listed as gone off
  // but falls through to the continuous records.
  if (record->IsClockBomb && !record->IsEffectEmpty) return turn.AddToClockBomb(record);
  turn.AddToContinuous(record, chara);
}

// Every amount is written before the record is filed. Filing can merge the record into another,
// and whatever is written to it after that could miss the one that is kept.
template <class Write>
void BattleRecords::Add(const Skill& skill, const Watchers& watchers, Write write) {
  const SkillRecordPtr record = NewRecord(skill, watchers);
  write(*record);
  AddSkillRecord(skill, record);
}

// Of amounts in which a barrier may burst.
template <class Write>
void BattleRecords::AddBurst(const Skill& skill, const Watchers& watchers, Write write) {
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    // Has to be set before filing, since AddSkillRecord sends a record with this flag straight to
    // the clock bombs, unless an earlier test has already claimed it.
    record.IsBurstBarrierClockBomb = skill.Type() == SkillType::BURST_BARRIER;
    write(record);
  });
}

// For effects that are told in the alt part of the record instead of in one of its amounts. The
// filing is the same as for Add.
template <class Write>
void BattleRecords::AddAlt(const Skill& skill, const Watchers& watchers, Write write) {
  Add(skill, watchers, [&](BattleSkillRecord& record) { write(record.Alt()); });
}

// Gives one index per uqId in the same order, repeated ones included, so both lists can be matched
// by position. An empty input gives an empty list.
std::vector<CardIndex> BattleRecords::IndicesOf(const UqIds& uqIds) const {
  std::vector<CardIndex> indices;
  for (const std::string& uqId : uqIds) indices.push_back(Deck->GetCardIndentifier(uqId));
  return indices;
}

// Looks only at buffs registered for the card being placed, and files one record for each skill
// that gave one. A card without an entry leaves the turn untouched.
void BattleRecords::ProcessBuffAndDebuffSkills(const ModelVisitor& mVisitor) {
  const BuffRegistry& buffs = mVisitor.Registries.BuffRegistry;
  const BuffRegistry::SkillToBuff* ofCard = buffs.GetBuffDic(mVisitor.Card->UqId);
  if (!ofCard) return;
  for (const auto& entry : *ofCard) {
    // Entries that the registry does not count as a buff of the placing are passed over, though
    // they stand in the same dictionary.
    if (!buffs.ContainsPuttiningBuff(*entry.key)) continue;
    Add(*entry.key, mVisitor.ClockSkillWatcherRegistry, [&](BattleSkillRecord& record) { record.Buff = entry.value; });
  }
}

// --- skills that fire

void BattleRecords::SetInvokedSkill(const Skill& skill, const Watchers& watchers) {
  // Waiting comes before lasting. A waiting skill is put into the set directly, past the choice
  // made in AddSkillRecord, while a lasting one only replaces skillCandidate_. All other skills
  // leave no trace here, as they get a record once they have an amount or effect to tell.
  const bool isWaiting = IsRequiredContinuousSkillRecord(skill);
  const bool isLasting =
      skill.IsKeep() && std::ranges::find(LASTING_EFFECTS, skill.SkillDef()->Effect) != std::end(LASTING_EFFECTS);
  if (!isWaiting && !isLasting) return;
  const SkillRecordPtr record = NewRecord(skill, watchers);
  record->IsEffectEmpty = true;
  if (isWaiting)
    Turn().AddToSet(record);
  else
    skillCandidate_ = record;
}

// Goes to the clock bombs directly. Through AddSkillRecord the empty effect would keep it from
// being taken there as a clock bomb.
void BattleRecords::SetInvokedClockBombProtectionSkill(const Skill& skill, const Watchers& watchers) {
  const SkillRecordPtr record = NewRecord(skill, watchers);
  record->IsEffectEmpty = true;
  Turn().ClockBomb.push_back(record);
}

// The empty writer is intended: the record tells only that the skill fired. Unlike in
// SetInvokedSkill, it is not marked as empty of effect and takes the normal way of filing.
void BattleRecords::SetChakraSkill(const Skill& skill, const Watchers& watchers) {
  Add(skill, watchers, [](BattleSkillRecord&) {});
}

// --- amounts

void BattleRecords::SetSkillDamage(const Skill& skill, int damage, const Watchers& watchers) {
  AddBurst(skill, watchers, [&](BattleSkillRecord& record) { record.SkillDamage = damage; });
}
void BattleRecords::SetSkillPoisonDamage(const Skill& skill, int damage, const Watchers& watchers) {
  AddBurst(skill, watchers, [&](BattleSkillRecord& record) { record.SkillPoison = damage; });
}
void BattleRecords::SetSkillPoisonToHealValue(const Skill& skill, int value, const Watchers& watchers) {
  AddBurst(skill, watchers, [&](BattleSkillRecord& record) { record.SkillPoisonToHeal = value; });
}
void BattleRecords::SetSkillFireWallValue(const Skill& skill, int fireDamage, const Watchers& watchers) {
  AddBurst(skill, watchers, [&](BattleSkillRecord& record) { record.FireDamage = fireDamage; });
}
void BattleRecords::SetThunderboltSkill(const Skill& skill, int thunderDamage, const Watchers& watchers) {
  AddBurst(skill, watchers, [&](BattleSkillRecord& record) { record.ThunderDamage = thunderDamage; });
}
void BattleRecords::SetWaveDamage(const Skill& skill, int waveDamage, const Watchers& watchers) {
  Add(skill, watchers, [&](BattleSkillRecord& record) { record.WaveDamage = waveDamage; });
}
void BattleRecords::SetAdditionalAttackSkill(const Skill& skill, int additionalAttack, const Watchers& watchers) {
  Add(skill, watchers, [&](BattleSkillRecord& record) { record.AdditionalAttack = additionalAttack; });
}

// The drain and what its healing was turned into share one record, so that they stay together
// wherever it is filed or merged.
void BattleRecords::SetSkillDrainDamage(const Skill& skill, int drain, int healToPoison, int healToSkillDamage,
                                        const Watchers& watchers) {
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    record.SkillDrain = drain;
    record.SkillHealToPoison = healToPoison;
    record.SkillHealToSkillDamage = healToSkillDamage;
  });
}

void BattleRecords::SetSkillHealValue(const Skill& skill, int value, const Watchers& watchers, bool isClockBombTraverse,
                                      Region turnRegion) {
  // A heal trap that springs outside the clock bomb pass is an answer to the action: it is entered
  // in Trap as healing of the other side and gets no skill record.
  if (!isClockBombTraverse && IsHealTrap(skill)) {
    Turn().Trap.emplace_back(skill, *Deck).EnemyHeal = value;
    return;
  }
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    // AddSkillRecord reads this flag to tell a bomb that went off from a kept skill, so it is set
    // inside the writer, before filing.
    record.IsClockBomb = isClockBombTraverse;
    // The same healing is told from the view of the side on turn: if a skill of that side heals
    // 300, SkillHeal is 300; if the skill belongs to the other side, EnemyHeal is 300.
    if (turnRegion == skill.Region())
      record.SkillHeal = value;
    else
      record.EnemyHeal = value;
  });
}

// Chooses the field by region as SetSkillHealValue does, but has no branch for heal traps: healing
// turned into poison is filed as a skill record in either pass.
void BattleRecords::SetSkillHealToPoisonValue(const Skill& skill, int value, const Watchers& watchers,
                                              bool isClockBombTraverse, Region turnRegion) {
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    record.IsClockBomb = isClockBombTraverse;
    if (turnRegion == skill.Region())
      record.SkillHealToPoison = value;
    else
      record.EnemyHealToPoisonDamage = value;
  });
}

// The counterpart for healing turned into skill damage, with the same choice by region and the
// same need to set IsClockBomb before filing.
void BattleRecords::SetSkillHealToSkillDamageValue(const Skill& skill, int value, const Watchers& watchers,
                                                   bool isClockBombTraverse, Region turnRegion) {
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    record.IsClockBomb = isClockBombTraverse;
    if (turnRegion == skill.Region())
      record.SkillHealToSkillDamage = value;
    else
      record.EnemyHealToSkillDamage = value;
  });
}

// --- what is no plain amount

void BattleRecords::SetSkillAltEffectAvoid(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers) {
  // The targets are stored as indices. A skill that met no target is still filed, with an empty
  // list.
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Avoid = IndicesOf(targetUqIds); });
}
void BattleRecords::SetSkillAltEffectRepair(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Repair = IndicesOf(targetUqIds); });
}
void BattleRecords::SetSkillAltEffectBrake(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Brake = IndicesOf(targetUqIds); });
}
void BattleRecords::SetSkillAltEffectExpandHP(const Skill& skill, const Decimal& rate, const Watchers& watchers) {
  // A rate with a fixed name. It passes through the general form, so both are stored in the same
  // map of the alt effect.
  SetSkillAltEffectRate(skill, {{"expand_hp", rate}}, watchers);
}
void BattleRecords::SetSkillAltEffectRate(const Skill& skill, std::map<std::string, Decimal> rates,
                                          const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Effect = std::move(rates); });
}

void BattleRecords::SetSkillAltEffectCellChange(const Skill& skill, const std::vector<ModificationInfo>& modifications,
                                                const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) {
    for (const ModificationInfo& change : modifications) {
      // A scratch cell is given the new type and owner and then asked to record itself. The board
      // is not touched, and the change is told in the form the cells use for themselves, seen from
      // the region of the skill.
      GameBoardCellModel cell(change.Location);
      cell.ChangeSpecialCellType(*change.special, change.owner);
      cell.Record(alt.CellChange.emplace_back(), skill.Region());
    }
  });
}

void BattleRecords::SetSkillAltEffectRedraw(const Skill& skill, const Watchers& watchers,
                                            const std::vector<int>& selectedSlots,
                                            const std::map<int, std::string>& redrawCards) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) {
    // Makes the list present even if no slot was selected, so an empty redraw can be told from
    // none.
    alt.Redraw.emplace();
    for (int slot : selectedSlots) {
      const auto card = redrawCards.find(slot);
      // A selected slot without a new card gets an empty index instead of being left out. With
      // slots 1 and 3 and a new card only for 3, the entries are 1 with an empty index and 3 with
      // that card's.
      alt.Redraw->push_back({slot, card == redrawCards.end() ? CardIndex() : Deck->GetCardIndentifier(card->second)});
    }
  });
}

void BattleRecords::SetSkillAltEffectBarrier(const Skill& skill, int barrier, const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Barrier = barrier; });
}

void BattleRecords::SetSkillUndead(const Skill& skill, SkillTarget target, const Watchers& watchers) {
  // Stops a skill that keeps working from being filed again once the turn holds the same one. The
  // test must come first, as filing could add or merge a second record.
  if (Turn().DoesAlreadyHasSameContinousSkill(skill)) return;
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) {
    alt.Target = target == SkillTarget::SELF    ? "self"
                 : target == SkillTarget::ENEMY ? "enemy"
                 : target == SkillTarget::BOTH  ? "both"
                                                : "unknown";
  });
}

void BattleRecords::SetSkillChangeClockCount(const Skill& skill, SkillTarget target, const UqIds& targetUqIds,
                                             int turnCount, const Watchers& watchers) {
  AddAlt(skill, watchers,
         [&](BattleAltEffectRecord& alt) { alt.SetClockCountChange(target, targetUqIds, turnCount, *Deck); });
}
void BattleRecords::SetSkillShiftCurse(const Skill& skill, SkillTarget target, const UqIds& disappearingCardUqIds,
                                       const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.SetShiftCurse(target, disappearingCardUqIds, *Deck); });
}
void BattleRecords::SetEscapeSkill(const Skill& skill, Location location, const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Escape = {location.Col, location.Row}; });
}
void BattleRecords::SetScapegoatSkill(const Skill& skill, const std::string& uqId, const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Scapegoat = {Deck->GetCardIndentifier(uqId)}; });
}
void BattleRecords::SetFirewallSkill(const Skill& skill, const BattleFirewallRecord& firewall,
                                     const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Firewall = firewall; });
}
void BattleRecords::SetVanishingSkill(const Skill& skill, const BattleDamageVanishingRecord& vanishing,
                                      const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.DamageVanishing = vanishing; });
}
void BattleRecords::SetAltEffectBackstageSenki(const Skill& skill, std::vector<std::string> senki,
                                               const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Senki = std::move(senki); });
}
void BattleRecords::SetSoulSkill(const Skill& skill, int liberateSoul, int addSpiritualPower,
                                 const Watchers& watchers) {
  // Creates the Soul part that SetSoulSkillSpiritualPowerAndDamage later looks for and completes;
  // without this call that one does nothing.
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Soul = {liberateSoul, 0, addSpiritualPower}; });
}
void BattleRecords::SetElementalZone(const Skill& skill, std::vector<BattleElementRecord> linkedElements,
                                     const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) { alt.Element = std::move(linkedElements); });
}
void BattleRecords::SetElementTranfer(const Skill& skill, ElementalZoneType from, ElementalZoneType to,
                                      const Watchers& watchers) {
  AddAlt(skill, watchers, [&](BattleAltEffectRecord& alt) {
    alt.ElementTransFrom = ToElementRecordString(from);
    alt.ElementTransTo = ToElementRecordString(to);
  });
}

void BattleRecords::SetWedgeGeneratorSkill(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos,
                                           const Watchers& watchers) {
  const SkillRecordPtr record = NewRecord(skill, watchers);
  // Gives the sum a start, as the loop reads the value before it adds. Without wedges it remains a
  // recorded 0. Wedges of 200 and 300 give 500, and the sum saturates instead of overflowing.
  record->ThunderDamage = 0;
  BattleAltEffectRecord& alt = record->Alt();  // also without a wedge
  for (const WedgeInfo& wedge : wedgeInfos) {
    record->ThunderDamage = SaturatedSum(*record->ThunderDamage, wedge.Thunderbolt);
    alt.WedgeCreate.push_back({wedge.Location.Col, wedge.Location.Row});
  }
  const CardIndex chara = Deck->GetCardIndentifier(skill.UqId());
  // Older aura records of this card go before the new one is filed. If the skill is an aura,
  // AddSkillRecord would otherwise merge into a record with the same uqId, where a replacement is
  // wanted.
  std::erase_if(Turn().Aura, [&](const SkillRecordPtr& other) { return other->Chara == chara; });
  AddSkillRecord(skill, record);
}

void BattleRecords::SetConsumedWedgeInfo(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos) {
  Turn().AddConsumedWedgeInfo(skill, wedgeInfos, *Deck);
}

// The member pointer names the list to fill, which lets creating, destroying and consuming mana
// share this code. Both colours are entered even at 0: white 2 and black 0 give "w" 2 and "b" 0.
void BattleRecords::AddMana(const Skill& skill, std::vector<BattleManaRecord> BattleAltEffectRecord::*what, int white,
                            int black, const Watchers& watchers) {
  const SkillRecordPtr record = NewRecord(skill, watchers);
  const auto alt = std::make_shared<BattleAltEffectRecord>();
  record->AltEffect = alt;
  AddSkillRecord(skill, record);
  (*alt).*what = {{"w", white}, {"b", black}};  // where the record was merged into another, this one is forgotten
}
void BattleRecords::SetManalizeSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers) {
  AddMana(skill, &BattleAltEffectRecord::ManaCreate, whiteMana, blackMana, watchers);
}
void BattleRecords::SetManacideSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers) {
  AddMana(skill, &BattleAltEffectRecord::ManaDestroy, whiteMana, blackMana, watchers);
}
void BattleRecords::SetManaComsumerSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers) {
  AddMana(skill, &BattleAltEffectRecord::ManaConsume, whiteMana, blackMana, watchers);
}

void BattleRecords::SetBounce(const Skill& skill, int targetSlot, int remainTurn, const Watchers& watchers,
                              bool addToSet) {
  // Does not pass through AddSkillRecord, because here the caller decides with addToSet whether
  // the bounce belongs to the placement or to the lasting records.
  const SkillRecordPtr record = NewRecord(skill, watchers);
  record->Alt().Bounce = {targetSlot, RecordedDuration(remainTurn)};
  if (addToSet)
    Turn().AddToSet(record);
  else
    Turn().AddBounceRecord(record, Deck->GetCardIndentifier(skill.UqId()));
}

// --- cards that come into play

static BattleGenerativeRecord RecordOf(const BattleCardPtr& card, const GameBoardCellModel* cell,
                                       const SkillPtr& primary, const BattleDeckRecord& deck) {
  // The card must already be known to the deck, and cell must not be null. Only the primary
  // skill's uqId is noted here; a card without one leaves that field as it is.
  BattleGenerativeRecord record{deck.GetCardIndentifier(card->UqId), cell->Col(), cell->Row(), nullptr, {}};
  if (primary) record.PrimarySkillUqId = primary->UqId();
  return record;
}

void BattleRecords::SetSkillSummon(const Skill& skill, std::span<const GenerativeInfo> summonInfos,
                                   const Watchers& watchers, Region skillRegion) {
  // All cards are registered before a record is built, since RecordOf asks the deck for their
  // indices. The last argument tells whether the card belongs to the player's side, not whether
  // that side is on turn.
  for (const GenerativeInfo& info : summonInfos) {
    Deck->AddGenerativeCardIndex(info.Generated->Id, info.Generated->UqId, skillRegion == playersRegion_);
  }
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    // The list is present even if nothing was summoned.
    record.GenerativeSet.emplace();
    for (const GenerativeInfo& info : summonInfos) {
      record.GenerativeSet->push_back(RecordOf(info.Generated, info.TargetCell, info.GeneratedSkill_Primary, *Deck));
    }
  });
}

void BattleRecords::SetSkillMetamorphosis(const Skill& skill, const GenerativeInfo& info, const Watchers& watchers,
                                          Region skillRegion) {
  // The new card is registered first, because the pair in Trans below needs its index. The skill
  // record itself carries no details; the pair tells which card became which.
  Deck->AddGenerativeCardIndex(info.Generated->Id, info.Generated->UqId, skillRegion == playersRegion_);
  Add(skill, watchers, [](BattleSkillRecord&) {});
  Turn().Trans.push_back({Deck->GetCardIndentifier(skill.UqId()), Deck->GetCardIndentifier(info.Generated->UqId)});
}

void BattleRecords::SetSkillRevival(const Skill& skill, std::span<const RevivalInfo> revivalInfos,
                                    const Watchers& watchers) {
  // Unlike a summon, a revival registers nothing: the indices are asked for as the deck holds
  // them.
  Add(skill, watchers, [&](BattleSkillRecord& record) {
    record.ResuscitationSet.emplace();
    for (const RevivalInfo& info : revivalInfos) {
      record.ResuscitationSet->push_back(RecordOf(info.Revived, info.TargetCell, info.RevivedSkill_Primary, *Deck));
    }
  });
  // Runs after the revival has been filed, so that the entries for the revived cards are in the
  // turn when their primary skills are matched to them. The result is not looked at: a record that
  // finds no entry is dropped.
  for (const RevivalInfo& info : revivalInfos) {
    const SkillPtr& revived = info.RevivedSkill_Primary;
    if (revived) Turn().FindAndSetRevivedSkillRecord(revived->UqId(), NewRecord(*revived, watchers));
  }
}

// --- souls and dragon blood

void BattleRecords::SetSoulSkillSpiritualPowerAndDamage(const Skill& skill, int spiritualPower,
                                                        const SoulOutcome& outcome) {
  // Completes a record that SetSoulSkill has filed earlier in the turn. If there is none, or it
  // has no Soul part, nothing is recorded, neither the power nor the damage.
  const SkillRecordPtr record = Turn().FindSoulSkillRecord(skill);
  if (!record || !record->AltEffect || !record->AltEffect->Soul) return;
  record->AltEffect->Soul->SpiritualPower = spiritualPower;
  // The kind of outcome picks the amount that takes the damage. For a kind not named here only the
  // spiritual power is kept.
  switch (outcome.Type) {
    case DmgType::SKILL_DMG:
      record->SkillDamage = outcome.Damage;
      break;
    case DmgType::THUNDERBOLT:
      record->ThunderDamage = outcome.Damage;
      break;
    case DmgType::POISON:
      (outcome.IsToHeal ? record->SkillPoisonToHeal : record->SkillPoison) = outcome.Damage;
      break;
    // If both marks are set, the turn into poison wins over the one into skill damage; with
    // neither it is plain healing.
    case DmgType::HEAL:
      (outcome.IsToPoison     ? record->SkillHealToPoison
       : outcome.IsToSkillDmg ? record->SkillHealToSkillDamage
                              : record->SkillHeal) = outcome.Damage;
      break;
    default:
      break;
  }
}

void BattleRecords::SetDragonBloodValue(const Skill& skill, int value, int damage, const Watchers& watchers) {
  const auto write = [&](BattleSkillRecord& record) {
    record.DragonBloodDamage = damage;
    record.Alt().DragonBlood = value;
  };
  // A record already in the turn is changed in place and its values are replaced, not added up:
  // 100 followed by 250 leaves 250. Only the first call of a turn files a new record.
  if (const SkillRecordPtr known = Turn().FindDragonBloodSkillRecord(skill))
    write(*known);
  else
    Add(skill, watchers, write);
}

// --- skills that answered the action

void BattleRecords::AddGuard(std::vector<BattleOpponentsSkillRecord>& guards, int BattleSkillRecord::*ofClockBomb,
                             const Skill& skill, int damage, bool isClockBombTraverse) {
  // Outside the clock bomb pass the answer is added to the given list. Within it that list stays
  // untouched, and the amount goes into the clock bomb record's field named by the member pointer.
  if (!isClockBombTraverse) {
    guards.emplace_back(skill, *Deck).Damage = damage;
    return;
  }
  // Starts from a blank record and fills in only what identifies the skill. It is never merged, so
  // each answer keeps its own entry.
  const auto record = std::make_shared<BattleSkillRecord>();
  record->Chara = Deck->GetCardIndentifier(skill.UqId());
  record->Skill = skill.Id();
  record->UqId = skill.UqId();
  (*record).*ofClockBomb = damage;
  Turn().ClockBomb.push_back(record);
}

void BattleRecords::SetSkillTrapDamage(const Skill& skill, int damage) {
  Turn().ETrap.emplace_back(skill, *Deck).Damage = damage;
}
void BattleRecords::SetSkillCounterDamage(const Skill& skill, int damage, bool isClockBombTraverse) {
  AddGuard(Turn().ECounter, &BattleSkillRecord::ECounterDamage, skill, damage, isClockBombTraverse);
}
void BattleRecords::SetOpponentSkillTrapDamage(const Skill& skill, int damage, bool isClockBombTraverse) {
  AddGuard(Turn().Trap, &BattleSkillRecord::TrapDamage, skill, damage, isClockBombTraverse);
}
void BattleRecords::SetOpponentSkillCounterDamage(const Skill& skill, int damage, bool isClockBombTraverse) {
  AddGuard(Turn().Counter, &BattleSkillRecord::CounterDamage, skill, damage, isClockBombTraverse);
}

// Records that hold no such amount add their own value of the field, so the whole list can be
// passed without sorting out other clock bombs first.
static int SumOf(const std::vector<SkillRecordPtr>& records, int BattleSkillRecord::*amount) {
  int sum = 0;
  for (const SkillRecordPtr& record : records) sum += (*record).*amount;
  return sum;
}

// Reads from the same place the setter wrote to, so the flag must be the one used there. Two traps
// of 100 and 50 in the clock bomb pass give 150 with true and do not count with false. Battle must
// hold at least one turn.
int BattleRecords::GetOpponentSkillTrapDamage(bool isClockBombTraverse) const {
  const BattleTurnRecord& turn = *Battle.back();
  return isClockBombTraverse ? SumOf(turn.ClockBomb, &BattleSkillRecord::TrapDamage) : turn.GetOpponentTrapDamageSum();
}
int BattleRecords::GetOpponentSkillCounterDamage(bool isClockBombTraverse) const {
  const BattleTurnRecord& turn = *Battle.back();
  return isClockBombTraverse ? SumOf(turn.ClockBomb, &BattleSkillRecord::CounterDamage)
                             : turn.GetOpponentCounterDamageSum();
}

void BattleRecords::SetOpponentSkillDamage(const Skill& skill, int damage) {
  Turn().Set.ReversalEnergy.emplace_back(skill, *Deck).SkillDamage = damage;
}
void BattleRecords::SetOpponentSkillProtectValue(const Skill& skill, const Decimal& protectRate) {
  Turn().Set.Defence.emplace_back(skill, *Deck).Value = protectRate;
}
void BattleRecords::SetOpponentSkillDragonScaleValue(const Skill& skill, const Decimal& protectRate) {
  const CardIndex chara = Deck->GetCardIndentifier(skill.UqId());
  const std::vector<BattleOpponentsSkillRecord>& defence = Turn().Set.Defence;
  // One entry per card: when the scale of the same card answers again, the first rate stays and
  // the new one is ignored. Other protections are entered on each call.
  if (std::ranges::find(defence, chara, &BattleOpponentsSkillRecord::Chara) == defence.end()) {
    SetOpponentSkillProtectValue(skill, protectRate);
  }
}
void BattleRecords::SetOpponentSkillLock(const BattleCardPtr& card) {
  Turn().NonLockedCard = card;
}

// --- cells and hands

void BattleRecords::SetIceStart(const Skill& skill, const std::vector<const GameBoardCellModel*>& targetCells,
                                int time) {
  const CardIndex source = Deck->GetCardIndentifier(skill.UqId());
  // Whether the ice comes from a cell is read from the uqId itself; the source is then written as
  // "-1" instead of a card.
  const bool isOfCell = Contains(skill.UqId(), "CELL");
  for (const GameBoardCellModel* cell : targetCells) {
    Turn().Freeze_Start.push_back(
        {cell->Col(), cell->Row(), time, Deck->CardTextOn(*cell), isOfCell ? "-1" : CardText(source)});
  }
}

void BattleRecords::SetCoercion(const std::vector<std::pair<std::string, int>>& bsCoercion, bool isPlayerTurn) {
  // The comparison yields whether the host is on turn: true for a host on his own turn, and also
  // for a guest while the opponent is on turn. The backstage of that side is the one marked.
  for (auto& card : Turn().Status.Of(isPlayerTurn == isHost_).BackStage) {
    if (!card) continue;
    const auto coercion = std::ranges::find(bsCoercion, card->UqId, &std::pair<std::string, int>::first);
    // Stored with its sign turned, so a coercion of 2 becomes -2. Empty slots and cards that are
    // not in the list keep what they had.
    if (coercion != bsCoercion.end()) card->Pressure = -coercion->second;
  }
}

void BattleRecords::SetChangeClockCountByCell(SkillTarget target, const UqIds& targetUqIds, int turnCount) {
  const auto alt = std::make_shared<BattleAltEffectRecord>();
  alt->SetClockCountChange(target, targetUqIds, turnCount, *Deck);
  // The change comes from the cell, not from a skill, so it is kept with the cell's part of the
  // placement. A later call in the same turn replaces it.
  Turn().Set.BoxAltEffect = alt;
}

}  // namespace game
