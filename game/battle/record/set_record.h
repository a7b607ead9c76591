// The placement of a turn: what was placed where, what the cell and the placed piece did, and who answered.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/effect_records.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class BattleDeckRecord;
struct BattleAltEffectRecord;

// A flipped piece: who it was before.
struct BattleTurnOverRecord {
  CardIndex Chara;
  int X = 0;
  int Y = 0;

  void Describe(Members& m);
};

// A skill that answered the action. Amounts that are there are written, also a 0.
struct BattleOpponentsSkillRecord {
  BattleOpponentsSkillRecord() = default;
  BattleOpponentsSkillRecord(const game::Skill& skill, const BattleDeckRecord& deck);

  CardIndex Chara;
  std::string Skill;
  std::optional<int> Damage;
  std::optional<int> SkillDamage;
  std::optional<int> EnemyHeal;
  std::optional<Decimal> Value;  // a protection: what it leaves

  void Describe(Members& m);
};

struct BattleSetRecord {
  int Time = 0;  // since the turn began
  CardIndex Chara;
  std::optional<std::string> CardUqId;  // of the placed skill
  int X = 0;
  int Y = 0;

  // --- the special cell, by its own account (see GameBoardCellModel::Record)
  std::string BoxType;
  Decimal BoxBuff = 1;
  int BoxDamage = 0;
  int BoxHeal = 0;
  int BoxHealToPoison = 0;
  int BoxHealToSkillDamage = 0;
  std::shared_ptr<BattleAltEffectRecord> BoxAltEffect;

  // --- the acting side at the end
  int WedgeCount = 0;
  std::vector<std::string> Senki;  // how often it has placed each of the four
  int AdditionalAttack = 0;
  int ConsumedSoul = 0;
  std::string HoroscopeStatus;

  std::vector<BattleTurnOverRecord> TurnOver;
  SkillRecordPtr Skill;  // the placed card's own
  std::vector<SkillRecordPtr> Combo;
  std::vector<BattleOpponentsSkillRecord> Defence;
  std::vector<BattleOpponentsSkillRecord> ReversalEnergy;

  // --- not written
  bool Passed = false;
  bool BattleEndBeforePutPiece = false;  // the acting side had beaten itself
  struct QuestionCellResult {
    game::Location Location;
    const SpecialCell* Reason;  // what the cell turned out to be
  };
  std::optional<QuestionCellResult> QuestionCell;

  void SetPostPutSituation(const GameMaster& gameMaster, const ModelVisitor& mVisitor, game::Location location,
                           const BattleDeckRecord& deck, int putTime);

  // Files a record of the placed piece: combos by themselves, parts of its skill into that one's record.
  void AddSkillRecord(const SkillRecordPtr& skillRecord);
  bool ProcessSkillCandidate(const SkillRecordPtr& skillRecord);  // takes it if the skill has no record yet
  int GetHealSum() const;

  void Describe(Members& m);
};

}  // namespace game
