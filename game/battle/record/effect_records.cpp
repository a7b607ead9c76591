/*
 * Gives each record of an effect its written form: Describe pairs short keys with fields, some
 * with a condition as well, and other programs read the records by those keys. A key has its
 * meaning only within its record, as "t" is a turn count for ice but a slot for a bounce. Only the
 * generative record does more, as it also takes in the record of its card's skill.
 */
#include "game/battle/record/effect_records.h"

#include "game/battle/record/skill_record.h"

namespace game {

void BattleIceRecord::Describe(Members& m) {
  m("x", X)("y", Y)("t", Turn)("ci", Chara);
}

void BattleIceStartRecord::Describe(Members& m) {
  m("x", X)("y", Y)("t", Turn)("ci", Chara)("sci", Source_Chara);
}

void BattleClockCountChangeRecord::Describe(Members& m) {
  m("target", Target)("ci", Chara)("turn", Turn);
}

void BattleShiftCurseRecord::Describe(Members& m) {
  m("target", Target)("ci", Chara)("num", Num);
}

void BattleEscapeRecord::Describe(Members& m) {
  m("x", X)("y", Y);
}

void BattleScapegoatRecord::Describe(Members& m) {
  m("ci", Chara);
}

void BattleFirewallRecord::Describe(Members& m) {
  m("type", Type)("size", Size);
}

void BattleDamageVanishingRecord::Describe(Members& m) {
  m("type", Type);
}

// An unset id equals no string, so such a record never matches. A second match replaces the first
// pointer.
bool BattleGenerativeRecord::FindAndSet(const std::string& uqId, const SkillRecordPtr& skillRecord) {
  if (PrimarySkillUqId != uqId) return false;
  Skill = skillRecord;
  return true;
}

void BattleGenerativeRecord::Describe(Members& m) {
  m("ci", Chara)("x", X)("y", Y)("s", Skill)("_psuqid_", PrimarySkillUqId);
}

void BattleMetamorphosisRecord::Describe(Members& m) {
  m("fc", FromChara)("tc", ToChara);
}

void BattleCellChangeRecord::Describe(Members& m) {
  m("x", X)("y", Y)("to", To);
}

void BattleWedgeRecord::Describe(Members& m) {
  m("x", X)("y", Y);
}

void BattleManaRecord::Describe(Members& m) {
  m("type", Type)("c", Count);
}

void BattleBounceRecord::Describe(Members& m) {
  // An endless clock arrives as -1 and passes the test against 0, which a test for above 0 would
  // drop.
  m("t", TargetSlot, TargetSlot != -1)("rt", RemainTurn, RemainTurn != 0);
}

void BattleSoulRecord::Describe(Members& m) {
  // Soul 0 passes, since -1 marks none.
  m("cspilit", LiberateSoul, LiberateSoul != -1)("spower", SpiritualPower, SpiritualPower > 0);
  m("addspower", AddSpiritualPower, AddSpiritualPower > 0);
}

void BattleRedrawRecord::Describe(Members& m) {
  m("i", CharaIndex, CharaIndex != -1)("ci", Chara);
}

void BattleElementRecord::Describe(Members& m) {
  // Both ends count: 0 and 5 pass, -1 and 6 fail.
  const auto isOnBoard = [](int place) { return place >= 0 && place <= 5; };
  m("x", Col, isOnBoard(Col))("y", Row, isOnBoard(Row))("e", Element, !Element.empty());
}

void BattleCurseProtectSkillRecord::Describe(Members& m) {
  m("ci", Chara)("s", Skill)("v", Value);
}

}  // namespace game
