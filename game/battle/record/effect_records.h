// The leaves of the game record: what came of a skill beside plain amounts. All are written by the recorders of effects
// and steps and read by other programs under the names in their Describe.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/record/card_identifier.h"

namespace game {

struct BattleSkillRecord;
using SkillRecordPtr = std::shared_ptr<BattleSkillRecord>;  // shared by the lists that name the same event

// How records write a clock without end.
constexpr int RecordedDuration(int turns) {
  return turns == 2147483647 ? -1 : turns;
}

// A frozen piece of the acting side.
struct BattleIceRecord {
  int X = 0;
  int Y = 0;
  int Turn = 0;
  std::optional<std::string> Chara;  // an identifier, or "-1" for a cell without a card; absent for an unknown card

  void Describe(Members& m);
};

// A cell that a skill has just frozen.
struct BattleIceStartRecord {
  int X = 0;
  int Y = 0;
  int Turn = 0;
  std::optional<std::string> Chara;         // as above
  std::optional<std::string> Source_Chara;  // whose skill it was; "-1": a cell's

  void Describe(Members& m);
};

struct BattleClockCountChangeRecord {
  std::string Target;  // "enemy" or "self"
  CardIndex Chara;
  int Turn = 0;  // by how much

  void Describe(Members& m);
};

struct BattleShiftCurseRecord {
  std::string Target;  // "self" or "enemy"
  CardIndex Chara;
  int Num = 0;  // curses taken off the card

  void Describe(Members& m);
};

struct BattleEscapeRecord {
  int X = 0;
  int Y = 0;

  void Describe(Members& m);
};

struct BattleScapegoatRecord {
  CardIndex Chara;

  void Describe(Members& m);
};

struct BattleFirewallRecord {
  std::string Type;  // where: "cross"
  int Size = 0;      // how hot

  void Describe(Members& m);
};

struct BattleDamageVanishingRecord {
  std::string Type;

  void Describe(Members& m);
};

// A card that a skill brought onto the board: a summoned or a revived one.
struct BattleGenerativeRecord {
  CardIndex Chara;
  int X = 0;
  int Y = 0;
  SkillRecordPtr Skill;                         // what the new card's own skill did
  std::optional<std::string> PrimarySkillUqId;  // by which that is found

  // Takes the record if it is of the new card's skill.
  bool FindAndSet(const std::string& uqId, const SkillRecordPtr& skillRecord);

  void Describe(Members& m);
};
using BattleRevivalRecord = BattleGenerativeRecord;

struct BattleMetamorphosisRecord {
  CardIndex FromChara;
  CardIndex ToChara;

  void Describe(Members& m);
};

struct BattleCellChangeRecord {
  int X = 0;
  int Y = 0;
  std::string To;

  void Describe(Members& m);
};

struct BattleWedgeRecord {
  int X = 0;
  int Y = 0;

  void Describe(Members& m);
};

struct BattleManaRecord {
  std::string Type;  // "w" or "b"
  int Count = 0;

  void Describe(Members& m);
};

struct BattleBounceRecord {
  int TargetSlot = -1;
  int RemainTurn = 0;  // a RecordedDuration

  void Describe(Members& m);
};

struct BattleSoulRecord {
  int LiberateSoul = -1;
  int SpiritualPower = 0;  // known once the soul's damage is dealt
  int AddSpiritualPower = 0;

  void Describe(Members& m);
};

struct BattleRedrawRecord {
  int CharaIndex = -1;  // the slot
  CardIndex Chara;      // drawn into it

  void Describe(Members& m);
};

struct BattleElementRecord {
  int Col = 0;
  int Row = 0;
  std::string Element;  // "b", "r" or "g"

  void Describe(Members& m);
};

struct BattleCurseProtectSkillRecord {
  CardIndex Chara;
  std::string Skill;
  Decimal Value;

  void Describe(Members& m);
};

}  // namespace game
