// One turn of a game record: a draw and a placement, or a pass.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/result_record.h"
#include "game/battle/record/set_record.h"
#include "game/battle/record/skill_record.h"
#include "game/battle/record/status_records.h"

namespace game {

struct WedgeInfo;

struct BattleTurnRecord {
  BattleTurnRecord() = default;  // for snapshots
  BattleTurnRecord(const GameMaster& gameMaster, const BattleDeckRecord& deck, bool isHost, int startTime);

  int Turn = 0;
  int Time = -1;  // when it began, since the battle began
  BattleStatusRecord Status;
  std::optional<BattleSetStatusRecord> SetStatus;
  std::vector<BattleMetamorphosisRecord> Trans;
  std::optional<BattleBackStageCardRecord> Draw;

  // --- skills by kind, each as often as it did something of its own
  std::vector<SkillRecordPtr> Aura;              // one record for each skill
  std::vector<SkillRecordPtr> Continuous;        // that stay in effect
  std::vector<BattleOpponentsSkillRecord> Trap;  // guards of the side that is not on turn
  std::vector<BattleOpponentsSkillRecord> ETrap;
  std::vector<BattleOpponentsSkillRecord> Counter;
  std::vector<BattleOpponentsSkillRecord> ECounter;
  std::vector<BattleFireWall> FireHost;
  std::vector<BattleFireWall> FireGuest;
  std::vector<BattleIceStartRecord> Freeze_Start;
  std::vector<BattleIceRecord> Freeze;
  std::vector<SkillRecordPtr> DamageField;  // one record for each skill
  BattleSetRecord Set;
  std::vector<SkillRecordPtr> ClockBomb;
  std::vector<SkillRecordPtr> Desire;

  std::optional<BattleResultRecord> ClockBombResult;
  std::optional<BattleResultRecord> Result;

  // --- not written
  BattleCardList DrawnCards;
  BattleCardPtr NonLockedCard;  // which a lock has left free
  int DrawTime = -1;
  game::DrawAmounts DrawAmounts;
  bool IsHost = true;  // the player is

  bool IsHostsTurn(const ModelVisitor& mVisitor) const;
  bool IsClosed() const { return Result.has_value(); }

  // --- the engine's stations
  void SetPrePutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor, const BattleDeckRecord& deck);
  void SetPostPutSituation(const GameMaster& gameMaster, const ModelVisitor& mVisitor, Location location,
                           const BattleDeckRecord& deck, int putTime);
  void SetPostPassSituation(const ModelVisitor& mVisitor, const BattleDeckRecord& deck);
  void SetCardSkillLocationInfo(const CardSkillLocationInfo& info, bool isHostsCard, const BattleDeckRecord& deck);

  BattleBackStageCardRecord& DrawRecord();  // makes one where there is none

  // --- skills. What a skill has consumed of wedges stands with its records, earlier and later ones.
  void AddToSet(const SkillRecordPtr& skillRecord);
  void AddToAura(const SkillRecordPtr& skillRecord);
  void AddToClockBomb(const SkillRecordPtr& skillRecord);
  void AddToContinuous(const SkillRecordPtr& skillRecord, const CardIndex& chara);
  void AddBounceRecord(const SkillRecordPtr& skillRecord, const CardIndex& chara);
  void AddConsumedWedgeInfo(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos, const BattleDeckRecord& deck);

  // Hand the record to the skill that brought its card onto the board, if there is one.
  bool FindAndSetRevivedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord);
  bool FindAndSetGeneratedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord);

  // Null when there is none.
  SkillRecordPtr FindSoulSkillRecord(const Skill& skill) const;
  SkillRecordPtr FindDragonBloodSkillRecord(const Skill& skill) const;
  bool DoesAlreadyHasSameContinousSkill(const Skill& skill) const;

  // --- sums
  int GetContinuousHealSum(bool ofHost) const;
  int GetClockBombSum(std::string_view hpModifierType) const;
  int GetDesireSum(std::string_view hpModifierType) const;
  int GetOpponentTrapDamageSum() const;
  int GetOpponentCounterDamageSum() const;
  int GetSelfTrapDamageSum() const;
  int GetSelfCounterDamageSum() const;

  void Describe(Members& m);

 private:
  struct ConsumedWedges {
    CardIndex Chara;
    bool IsPrimary = false;
    std::vector<BattleWedgeRecord> Wedges;

    void Describe(Members& m);
  };

  bool SetCurse(const ModelVisitor& mVisitor, const BattleDeckRecord& deck);
  void RecordBuffs(const ModelVisitor& mVisitor, const BattleDeckRecord& deck);
  void RecordCoercions(const ModelVisitor& mVisitor, const BattleDeckRecord& deck);
  void AttachWedges(BattleSkillRecord& skillRecord) const;

  std::vector<ConsumedWedges> consumedWedgeInfo_;
};

}  // namespace game
