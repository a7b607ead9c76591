/*
 * Gathers what happened in one turn: status, draw, skills by kind, placement and result. The
 * constructor takes the opening status; SetPrePutSituation adds draw, auras, locks, curses and
 * buffs; then SetPostPutSituation or SetPostPassSituation closes the turn by filling Result. In
 * between, skill records are filed into lists, and later calls look them up again by skill or card
 * to add bounces, wedges or revived skills. Consumed wedges are kept in consumedWedgeInfo_ as
 * well, so that they reach records filed before and after the consumption. Describe hands all of
 * it over under short names.
 */
#include "game/battle/record/turn_record.h"

#include <algorithm>
#include <numeric>

#include "game/battle/board/game_master.h"
#include "game/battle/record/deck_record.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/states/desire_service.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Gives the first match, or null when there is none, so callers must test the result.
SkillRecordPtr Find(const std::vector<SkillRecordPtr>& records, auto test) {
  const auto found = std::ranges::find_if(records, [&](const SkillRecordPtr& record) { return test(*record); });
  return found == records.end() ? nullptr : *found;
}

SkillRecordPtr FindSame(const std::vector<SkillRecordPtr>& records, const Skill& skill) {
  return Find(records, [&](const BattleSkillRecord& record) { return record.IsSameSkill(skill); });
}

template <class List, class Amount>
int Sum(const List& list, Amount amount) {
  // std::invoke lets the amount be a lambda or a plain function such as DamageOf. An empty list
  // sums to 0.
  return std::accumulate(list.begin(), list.end(), 0,
                         [&](int sum, const auto& record) { return sum + std::invoke(amount, record); });
}

int DamageOf(const BattleOpponentsSkillRecord& record) {
  return record.Damage.value_or(0);
}

bool IsLifeTimeClock(const Skill& skill) {
  // The kind is told by the class of the skill's definition; the cast gives null for any other
  // class.
  return dynamic_cast<const LifeTimeClockDef*>(skill.SkillDef().get()) != nullptr;
}
bool IsClockBomb(const Skill& skill) {
  return dynamic_cast<const ClockBombDef*>(skill.SkillDef().get()) != nullptr;
}

// What the tables of all cards hold, each pair once.
template <class Value>
std::vector<std::pair<SkillPtr, Value>> DistinctPairs(const auto& tables) {
  std::vector<std::pair<SkillPtr, Value>> pairs;
  for (const auto& table : tables) {
    for (const auto& entry : table.value) {
      // Skills are compared by value, not by pointer, and the amount counts too. A skill with 1.5
      // in the tables of three cards yields one pair; the same skill with 1.5 and 2 yields two.
      const auto isIt = [&](const auto& pair) { return *pair.first == *entry.key && pair.second == entry.value; };
      if (std::ranges::none_of(pairs, isIt)) pairs.emplace_back(entry.key, entry.value);
    }
  }
  return pairs;
}

}  // namespace

BattleTurnRecord::BattleTurnRecord(const GameMaster& gameMaster, const BattleDeckRecord& deck, bool isHost,
                                   int startTime)
    : Turn(gameMaster.TurnCount), Time(startTime), Status(gameMaster, isHost, deck), IsHost(isHost) {}

bool BattleTurnRecord::IsHostsTurn(const ModelVisitor& mVisitor) const {
  // Compares two flags. If the player is the guest (IsHost false) and it is not the player's turn
  // (false), they are equal, so the host is on turn.
  return IsHost == mVisitor.IsPlayersTurn();
}

BattleBackStageCardRecord& BattleTurnRecord::DrawRecord() {
  // Lock, confusion and curse are kept in the draw record, so a turn without a drawn card may
  // still need one. Such a record stands for no card, which is why SetCurse tests its UqId.
  if (!Draw) Draw.emplace();
  return *Draw;
}

// --- the engine's stations

void BattleTurnRecord::SetPrePutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor,
                                          const BattleDeckRecord& deck) {
  // The member hides the type of the same name, so the type needs its namespace.
  DrawAmounts = game::DrawAmounts(mVisitor.DmgRegistry);
  for (const BattleCardPtr& card : DrawnCards) {
    // The first drawn card founds the record; every drawn card, the first included, is then added
    // to the total.
    if (!Draw) Draw.emplace(*card, deck);
    Draw->AddDrawTotal(*card, deck);
  }
  // A time of -1 means that none was set. Draw is certain to exist here, as the loop above made it
  // for the first card.
  if (!DrawnCards.empty() && DrawTime != -1) Draw->SetTime(DrawTime);

  for (const SkillPtr& aura : mVisitor.EntriedAura) {
    // Matched by UqId, so an aura reported again on entry does not get a second record.
    const auto isIt = [&](const BattleSkillRecord& record) { return record.UqId == aura->UqId(); };
    if (Find(Aura, isIt)) continue;
    AddToAura(std::make_shared<BattleSkillRecord>(*aura, deck, mVisitor.ClockSkillWatcherRegistry, ""));
  }

  // The record names the locked cards, so they are worked out backwards: hand and drawn cards of
  // the side on turn, less the one left free. With a hand of A and B, C drawn and B free, A and C
  // are locked.
  if (NonLockedCard) {
    std::vector<std::string> locked;
    for (const auto& card : Status.Of(IsHostsTurn(mVisitor)).BackStage) {
      if (card) locked.push_back(card->UqId);
    }
    for (const BattleCardPtr& card : DrawnCards) locked.push_back(card->UqId);
    std::erase(locked, NonLockedCard->UqId);
    DrawRecord().Lock = deck.SortedIndices(locked);
  }
  const ConfusionRegistry& confusion = mVisitor.Registries.ConfusionRegistry;
  if (confusion.HasAnyConfusion()) DrawRecord().Confused = deck.SortedIndices(confusion.GetAllConfusedCards());
  // SetCurse returns true only after putting at least one curse into the draw record, so Draw can
  // be dereferenced inside. Without a recorded curse the protections are not written.
  if (SetCurse(mVisitor, deck)) {
    for (const PCDO& protection : mVisitor.AntiDamageSkillService.GetCurseProtectionSkills()) {
      const Skill& skill = *protection.Skill;
      Draw->CurseDefence.push_back({deck.GetCardIndentifier(skill.UqId()), RecordedSkillId(skill), protection.Value});
    }
  }
  // Has to follow the auras above: RecordBuffs looks for an aura's record in Aura and drops the
  // buff if it is not there.
  RecordBuffs(mVisitor, deck);
  RecordCoercions(mVisitor, deck);
  SetStatus.emplace(gameMaster, IsHost);
}

void BattleTurnRecord::SetPostPutSituation(const GameMaster& gameMaster, const ModelVisitor& mVisitor,
                                           Location location, const BattleDeckRecord& deck, int putTime) {
  Set.SetPostPutSituation(gameMaster, mVisitor, location, deck, putTime);
  // OfAction is given this whole record, so Set must be filled first. Having a Result is also what
  // makes IsClosed true.
  Result = BattleResultRecord::OfAction(mVisitor, *this);
}

void BattleTurnRecord::SetPostPassSituation(const ModelVisitor& mVisitor, const BattleDeckRecord& deck) {
  DrawAmounts = game::DrawAmounts(mVisitor.DmgRegistry);
  // On a pass the curses are written without the protections against them, and the auras and buffs
  // of the placement path are left out.
  SetCurse(mVisitor, deck);
  Result = BattleResultRecord::OfAction(mVisitor, *this);
}

void BattleTurnRecord::SetCardSkillLocationInfo(const CardSkillLocationInfo& info, bool isHostsCard,
                                                const BattleDeckRecord& deck) {
  // The card may be the drawn one or lie in the hand, so the info is offered to the draw record,
  // if there is one, and to the status of the card's side.
  if (Draw) Draw->SetCardSkillLocationInfo(info, deck);
  Status.Of(isHostsCard).SetCardSkillLocationInfo(info, deck);
}

// The cursed ones among the drawn card and the hand of the side on turn, with the cards that cursed them.
bool BattleTurnRecord::SetCurse(const ModelVisitor& mVisitor, const BattleDeckRecord& deck) {
  if (!mVisitor.Curse.HasCursed()) return false;
  std::vector<std::string> cards;
  if (Draw && !Draw->UqId.empty()) cards.push_back(Draw->UqId);
  for (const auto& card : Status.Of(IsHostsTurn(mVisitor)).BackStage) {
    if (card) cards.push_back(card->UqId);
  }

  std::vector<BattleCurseRecord>& curses = DrawRecord().Curse;
  // The list is rebuilt, so a second call replaces the curses of the first instead of doubling
  // them. The early return above leaves an existing list as it is.
  curses.clear();
  for (const std::string& card : cards) {
    // One entry for each pair of card and curser: a card cursed by two others gets two entries,
    // each with the side and index of its curser.
    for (const std::string& owner : mVisitor.Curse.GetCurseOwnerUqIds(card)) {
      curses.push_back(
          {deck.GetCardIndentifier(card), deck.IsCardHost(owner) ? "h" : "g", deck.GetCardIndentifier(owner)});
    }
  }
  return !curses.empty();
}

void BattleTurnRecord::RecordBuffs(const ModelVisitor& mVisitor, const BattleDeckRecord& deck) {
  for (const auto& [skill, rate] : DistinctPairs<Decimal>(mVisitor.Registries.BuffRegistry.GetBuffDic())) {
    const std::string& uqId = skill->UqId();
    const bool isDesireChild = IsDesireChild(uqId);
    // The three cases exclude one another: a desire child goes to Desire, a lasting skill that is
    // no aura to Continuous, and an aura just has its existing record updated.
    const bool isContinuous = !isDesireChild && !skill->IsAura() && skill->IsKeep();
    SkillRecordPtr record = Find(Aura, [&](const BattleSkillRecord& aura) { return aura.UqId == uqId; });
    if (!record) {
      // Neither a known aura nor one of the kinds that get a record of their own, so this buff is
      // not recorded.
      if (!isDesireChild && !isContinuous) continue;
      record = std::make_shared<BattleSkillRecord>(*skill, deck, mVisitor.ClockSkillWatcherRegistry, "");
    }
    // Where an aura comes with two different rates, both pairs find the same record and the later
    // one stays.
    record->Buff = rate;
    if (isDesireChild) Desire.push_back(record);
    if (isContinuous) AddToContinuous(record, deck.GetCardIndentifier(uqId));
  }
}

void BattleTurnRecord::RecordCoercions(const ModelVisitor& mVisitor, const BattleDeckRecord& deck) {
  for (const auto& [skill, value] : DistinctPairs<int>(mVisitor.Registries.BuffRegistry.GetCoercionDics())) {
    const bool isDesireChild = IsDesireChild(skill->UqId());
    // Unlike with buffs, auras are not told apart here: a lasting aura with a coercion is filed
    // under Continuous in a new record.
    if (!isDesireChild && !skill->IsKeep()) continue;
    const auto record = std::make_shared<BattleSkillRecord>(*skill, deck, mVisitor.ClockSkillWatcherRegistry, "");
    // Stored with the opposite sign: a coercion of 2 is recorded as -2.
    record->Alt().Coercion = -value;
    if (isDesireChild)
      Desire.push_back(record);
    else
      AddToContinuous(record, deck.GetCardIndentifier(skill->UqId()));
  }
}

// --- skills

void BattleTurnRecord::AddToSet(const SkillRecordPtr& skillRecord) {
  // Wedges may have been consumed before the record existed; this and the other Add methods catch
  // up on them before filing it.
  AttachWedges(*skillRecord);
  Set.AddSkillRecord(skillRecord);
}

void BattleTurnRecord::AddToAura(const SkillRecordPtr& skillRecord) {
  AttachWedges(*skillRecord);
  Aura.push_back(skillRecord);
}

void BattleTurnRecord::AddToClockBomb(const SkillRecordPtr& skillRecord) {
  AttachWedges(*skillRecord);
  ClockBomb.push_back(skillRecord);
}

void BattleTurnRecord::AddToContinuous(const SkillRecordPtr& skillRecord, const CardIndex& chara) {
  const SkillRecordPtr known = Find(Continuous, [&](const BattleSkillRecord& record) { return record.Chara == chara; });
  // A composite or sengeki skill joins the record its card already has. Any other skill gets a
  // record of its own, even if the card is already in the list.
  if (known && (skillRecord->IsComposite || skillRecord->IsSengeki())) return known->Merge(*skillRecord);
  AttachWedges(*skillRecord);
  Continuous.push_back(skillRecord);
}

void BattleTurnRecord::AddBounceRecord(const SkillRecordPtr& skillRecord, const CardIndex& chara) {
  // The skill just placed takes precedence over a continuous one of the same card. If neither
  // exists, the bounce record itself is filed as continuous.
  const SkillRecordPtr target =
      Set.Skill && Set.Skill->Chara == chara
          ? Set.Skill
          : Find(Continuous, [&](const BattleSkillRecord& record) { return record.Chara == chara; });
  if (!target) return Continuous.push_back(skillRecord);
  if (!target->AltEffect) {
    target->AltEffect = skillRecord->AltEffect;
    return;
  }
  std::optional<BattleBounceRecord>& bounce = target->AltEffect->Bounce;
  // The record passed in must carry an AltEffect with a Bounce whenever its target already has an
  // AltEffect.
  const BattleBounceRecord& latest = *skillRecord->AltEffect->Bounce;
  if (!bounce) bounce.emplace();
  // A slot of -1 and a remainder of 0 bring no news and leave the old value. If slot 2 with 3
  // turns is known and -1 with 2 turns arrives, the result is slot 2 with 2 turns.
  if (latest.TargetSlot != -1) bounce->TargetSlot = latest.TargetSlot;
  if (latest.RemainTurn != 0) bounce->RemainTurn = latest.RemainTurn;
}

void BattleTurnRecord::AddConsumedWedgeInfo(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos,
                                            const BattleDeckRecord& deck) {
  const CardIndex chara = deck.GetCardIndentifier(skill.UqId());
  // A card can consume through its primary skill and its combo, so the two are counted apart.
  auto entry = std::ranges::find_if(consumedWedgeInfo_, [&](const ConsumedWedges& consumed) {
    return consumed.Chara == chara && consumed.IsPrimary == skill.IsPrimary();
  });
  if (entry == consumedWedgeInfo_.end()) {
    // Inserting may move the vector's storage, so the iterator must be taken anew from the result.
    entry = consumedWedgeInfo_.insert(entry, ConsumedWedges{chara, skill.IsPrimary(), {}});
  }
  // Wedges add up over calls, and attachTo then writes the whole list. After 2 wedges and later 1
  // more, the skill's record holds 3.
  for (const WedgeInfo& wedge : wedgeInfos) entry->Wedges.push_back({wedge.Location.Col, wedge.Location.Row});

  const auto attachTo = [&](const std::vector<SkillRecordPtr>& records) {
    for (const SkillRecordPtr& record : records) {
      if (record->IsSameSkill(skill)) record->Alt().WedgeConsume = entry->Wedges;
    }
  };
  // Chooses the list where a record of this kind would have been filed. If it is not there yet,
  // nothing is attached now and AttachWedges does it when the record is added.
  if (!skill.IsPrimary())
    attachTo(Set.Combo);
  else if (skill.IsAura())
    attachTo(Aura);
  else if (IsLifeTimeClock(skill))
    attachTo(Continuous);
  else if (IsClockBomb(skill))
    attachTo(ClockBomb);
  else if (Set.Skill)
    attachTo({Set.Skill});
}

void BattleTurnRecord::AttachWedges(BattleSkillRecord& skillRecord) const {
  for (const ConsumedWedges& consumed : consumedWedgeInfo_) {
    // The record knows IsCombo where the entry knows IsPrimary, hence the negation: a combo record
    // matches the entry that is not primary.
    if (consumed.Chara == skillRecord.Chara && consumed.IsPrimary == !skillRecord.IsCombo) {
      skillRecord.Alt().WedgeConsume = consumed.Wedges;
    }
  }
}

bool BattleTurnRecord::FindAndSetRevivedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord) {
  // Stops at the first record that accepts it: clock bombs in order, then the placed skill. False
  // means that none did and the caller still holds an unfiled record.
  return std::ranges::any_of(
             ClockBomb, [&](const auto& record) { return record->FindAndSetRevivedSkillRecord(uqId, skillRecord); }) ||
         (Set.Skill && Set.Skill->FindAndSetRevivedSkillRecord(uqId, skillRecord));
}

bool BattleTurnRecord::FindAndSetGeneratedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord) {
  return std::ranges::any_of(
             ClockBomb,
             [&](const auto& record) { return record->FindAndSetGeneratedSkillRecord(uqId, skillRecord); }) ||
         (Set.Skill && Set.Skill->FindAndSetGeneratedSkillRecord(uqId, skillRecord));
}

SkillRecordPtr BattleTurnRecord::FindSoulSkillRecord(const Skill& skill) const {
  // Only a primary aura differs from the dragon blood lookup; all other skills share that path.
  if (skill.IsPrimary() && skill.IsAura()) return FindSame(Aura, skill);
  return FindDragonBloodSkillRecord(skill);
}

SkillRecordPtr BattleTurnRecord::FindDragonBloodSkillRecord(const Skill& skill) const {
  if (!skill.IsPrimary()) return FindSame(Set.Combo, skill);
  // The placed skill is tried first. If it is another one, a lifetime clock is sought among the
  // continuous records and the rest among the combos.
  if (Set.Skill && Set.Skill->IsSameSkill(skill)) return Set.Skill;
  return FindSame(IsLifeTimeClock(skill) ? Continuous : Set.Combo, skill);
}

bool BattleTurnRecord::DoesAlreadyHasSameContinousSkill(const Skill& skill) const {
  return FindSame(Continuous, skill) != nullptr;
}

// --- sums

int BattleTurnRecord::GetContinuousHealSum(bool ofHost) const {
  return Sum(Continuous, [&](const SkillRecordPtr& record) {
    // A record without a card belongs to neither side and adds 0, as does one without a heal.
    return record->Chara && record->Chara->IsHost() == ofHost ? record->SkillHeal.value_or(0) : 0;
  });
}
int BattleTurnRecord::GetClockBombSum(std::string_view type) const {
  return Sum(ClockBomb, [&](const SkillRecordPtr& record) { return record->GetHpModifierValue(type); });
}
int BattleTurnRecord::GetDesireSum(std::string_view type) const {
  return Sum(Desire, [&](const SkillRecordPtr& record) { return record->GetHpModifierValue(type); });
}
int BattleTurnRecord::GetOpponentTrapDamageSum() const {
  return Sum(Trap, DamageOf);
}
int BattleTurnRecord::GetOpponentCounterDamageSum() const {
  return Sum(Counter, DamageOf);
}
int BattleTurnRecord::GetSelfTrapDamageSum() const {
  return Sum(ETrap, DamageOf);
}
int BattleTurnRecord::GetSelfCounterDamageSum() const {
  return Sum(ECounter, DamageOf);
}

void BattleTurnRecord::ConsumedWedges::Describe(Members& m) {
  m("Chara", Chara)("IsPrimary", IsPrimary)("Wedges", Wedges);
}

void BattleTurnRecord::Describe(Members& m) {
  // The third argument is the condition for an entry, here that the list is not empty. Time uses
  // it for its unset value -1 and Set for a turn that was passed.
  const auto list = [&](std::string_view name, auto& records) { m(name, records, !records.empty()); };
  m("tNo", Turn)("ms", Time, Time != -1)("sta", Status)("sst", SetStatus);
  list("tr", Trans);
  m("dr", Draw);
  list("au", Aura);
  list("con", Continuous);
  list("trp", Trap);
  list("etr", ETrap);
  list("co", Counter);
  list("eco", ECounter);
  list("fh", FireHost);
  list("fg", FireGuest);
  list("frzs", Freeze_Start);
  list("frz", Freeze);
  list("df", DamageField);
  m("set", Set, !Set.Passed);
  list("clo", ClockBomb);
  list("de", Desire);
  m("clore", ClockBombResult)("re", Result);
  // The members that the header groups as not written are handed over too, under names with
  // underscores at both ends, and so are the consumed wedges.
  m("_dc_", DrawnCards)("_nlc_", NonLockedCard)("_dt_", DrawTime)("_drawdmg_", DrawAmounts)("_isHost_", IsHost);
  m("_cwdgi_", consumedWedgeInfo_);
}

}  // namespace game
