/*
 * Collects what one placement did and writes it out under short names. Skill records are filed as
 * the card's own skill, as combos, or into the skill already held, while the snapshot after the
 * placement adds the position, the cell's account and the flipped cards. Skill has to be filed
 * before that snapshot, because the sacrifice damage is attached to it and is dropped while none
 * is held. BattleEndBeforePutPiece must be set by then too, as it decides whether flips are
 * listed.
 */
#include "game/battle/record/set_record.h"

#include <algorithm>

#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/record/deck_record.h"
#include "game/battle/record/skill_record.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Reads the cells as they were before the placement, not the present board. A location that is
// missing there, or has no card, gives an empty index.
CardIndex CardBefore(const ModelVisitor& mVisitor, Location location, const BattleDeckRecord& deck) {
  for (const GameBoardCellModel& cell : mVisitor.FilledCell_BeforePutPiece) {
    if (cell.Location() == location) return cell.HasCard() ? deck.GetCardIndentifier(cell.Card()->UqId) : CardIndex();
  }
  return {};
}

// What stands before the suffix of the owner. A question cell is what it turned out to be.
void RecordCell(BattleSetRecord& record, const GameBoardCellModel& cell, const ModelVisitor& mVisitor) {
  if (!cell.IsQuestionCell()) return cell.Record(record, mVisitor);
  // The result counts only if it belongs to this very cell; otherwise the question cell is
  // recorded under its own type name.
  if (record.QuestionCell && record.QuestionCell->Location == cell.Location()) {
    record.QuestionCell->Reason->Record(record, cell.SpecialCellOwner(), mVisitor);
    // Inserted after Reason has recorded itself, so that the mark stands in front of whatever
    // BoxType holds by then.
    record.BoxType.insert(0, "q2");
  } else {
    record.BoxType = cell.SpecialCellType().RecordName;
  }
}

}  // namespace

void BattleTurnOverRecord::Describe(Members& m) {
  m("ci", Chara)("x", X)("y", Y);
}

BattleOpponentsSkillRecord::BattleOpponentsSkillRecord(const game::Skill& skill, const BattleDeckRecord& deck)
    : Chara(deck.GetCardIndentifier(skill.UqId())), Skill(RecordedSkillId(skill)) {}

void BattleOpponentsSkillRecord::Describe(Members& m) {
  m("ci", Chara)("s", Skill)("d", Damage)("vd", SkillDamage)("eh", EnemyHeal)("v", Value);
}

void BattleSetRecord::SetPostPutSituation(const GameMaster& gameMaster, const ModelVisitor& mVisitor,
                                          game::Location location, const BattleDeckRecord& deck, int putTime) {
  Passed = false;
  Chara = deck.GetCardIndentifier(mVisitor.Card->UqId);
  X = location.Col;
  Y = location.Row;
  Time = putTime;
  RecordCell(*this, gameMaster.Board().GetCellByLocation(location), mVisitor);

  // If the battle ended before the piece landed, TurnOver stays as it was. Otherwise it is rebuilt
  // from empty, so a second call does not double the flips.
  if (!BattleEndBeforePutPiece) {
    TurnOver.clear();
    for (const GameBoardCellModel* cell : mVisitor.FLines->Flips()) {
      TurnOver.push_back({CardBefore(mVisitor, cell->Location(), deck), cell->Col(), cell->Row()});
    }
  }
  const Decimal sacrifice = mVisitor.DmgRegistry.Value(DmgType::SACRIFICE);
  if (sacrifice != 0 && Skill) Skill->CompensationDamage = sacrifice.ToInt();
}

// The order of the tests decides. The first record that is no combo becomes Skill; later ones are
// merged into it only if they are composite, sengeki, a brake, or made by an element or stellar
// stream, and others are left out. A brake joins only an alt effect that Skill already has.
void BattleSetRecord::AddSkillRecord(const SkillRecordPtr& skillRecord) {
  if (skillRecord->IsCombo) {
    Combo.push_back(skillRecord);
  } else if (!Skill) {
    Skill = skillRecord;
  } else if (skillRecord->IsComposite || skillRecord->IsSengeki()) {
    Skill->Merge(*skillRecord);
  } else if (skillRecord->AltEffect && skillRecord->AltEffect->Brake) {
    if (Skill->AltEffect) Skill->AltEffect->Merge(*skillRecord->AltEffect);
  } else if (IsGeneratedByElement(skillRecord->UqId) || IsStellarStreamChild(skillRecord->UqId)) {
    Skill->Merge(*skillRecord);
  }
}

bool BattleSetRecord::ProcessSkillCandidate(const SkillRecordPtr& skillRecord) {
  if (Skill) return false;
  Skill = skillRecord;
  return true;
}

int BattleSetRecord::GetHealSum() const {
  int sum = Skill ? Skill->SkillHeal.value_or(0) : 0;
  for (const SkillRecordPtr& combo : Combo) sum += combo->SkillHeal.value_or(0);
  return sum;
}

void BattleSetRecord::Describe(Members& m) {
  const auto amount = [&](std::string_view name, int& value) { m(name, value, value != 0); };
  const auto list = [&](std::string_view name, auto& values) { m(name, values, !values.empty()); };
  m("ms", Time)("ci", Chara)("cuqid", CardUqId)("x", X)("y", Y);
  list("by", BoxType);
  m("bb", BoxBuff, BoxBuff != 1);
  amount("bd", BoxDamage);
  amount("bh", BoxHeal);
  amount("bhtp", BoxHealToPoison);
  amount("bhtsd", BoxHealToSkillDamage);
  m("balt", BoxAltEffect)("wc", WedgeCount, WedgeCount > 0);
  // Written whole as soon as one count differs from "0": "0", "2", "0", "0" is written, four times
  // "0" is not.
  m("sk", Senki, std::ranges::any_of(Senki, [](const std::string& count) { return count != "0"; }));
  amount("at", AdditionalAttack);
  amount("cs", ConsumedSoul);
  list("hs", HoroscopeStatus);
  list("t", TurnOver);
  m("s", Skill);
  list("c", Combo);
  list("de", Defence);
  list("re", ReversalEnergy);
  m("_passed_", Passed);
}

}  // namespace game
