// The game record of a battle: servers keep it, replays and the service that scores moves read it.
//
// The engine opens a turn in it with each draw or pass and closes it with the placement or pass; in between, steps and
// effects tell it what they did (step_recorders.h, effect_recorders.h), and the screens what the players chose. Trial
// placements are not recorded. Everything here runs on the thread that plays the battle.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/deck_record.h"
#include "game/battle/record/start_record.h"
#include "game/battle/record/turn_record.h"

namespace game {

class ClockSkillWatcherRegistry;
enum class BurstType;
struct GenerativeInfo;
struct ModificationInfo;
struct RevivalInfo;

class BattleRecords {
 public:
  explicit BattleRecords(std::string applicationVersion, const Clock& clock = SystemClock());

  // --- the document
  BattleStartRecordBase* Start();  // null before the record has started
  std::optional<BattleStartRecordPvP> StartPvP;
  std::optional<BattleStartRecordPvE> StartPvE;
  std::optional<BattleDeckRecord> Deck;
  std::vector<std::unique_ptr<BattleTurnRecord>> Battle;
  std::optional<std::string> WinUserId;  // empty: the result names no winner
  std::vector<BattleChatRecord> BattleStamps;
  int Clear = 0;  // 1: the player has won, -1: lost

  // The document as text: of the whole record, or of any record in it.
  std::string ToJson() const { return ToJson(*this, IsPvP()); }
  template <class Record>
  static std::string ToJson(const Record& record, bool isPvP) {
    return WriteJson(&record, ValueTypeOf<Record>(), isPvP);
  }

  // --- life. A new battle begins a new record.
  void InitializePvP(const GameMaster& gameMaster, const BattleRecordInfo& info, const MasterUqidRegistry* uqids);
  void InitializePvE(const GameMaster& gameMaster, const BattleRecordInfo& info, const MasterUqidRegistry* uqids);
  bool IsPvP() const { return StartPvP.has_value(); }
  bool IsHost() const { return isHost_; }  // the player is
  void SetStartTime();
  void SetTurnStartTime();
  int GetTurnStartTime() const;  // how long ago that was, in milliseconds
  void SetBattleNo(std::string_view battleNO);
  void SetTryCount(int tryCount);  // nothing online
  void SetGameResult(const GameMaster& gameMaster);
  void SetPlayerChat(std::string_view id);
  void SetOpponentChat(std::string_view id);

  // --- what the engine calls around its walks
  void SetPreDrawSituation(const GameMaster& gameMaster);
  void SetPrePutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor);
  void SetPostPutSituation(const GameMaster& gameMaster, ModelVisitor& mVisitor, Location location, int time);
  void SetPrePassSituation(const GameMaster& gameMaster);
  void SetPostPassSituation(ModelVisitor& mVisitor);
  // A trial placement in which the card's skill would start. Dropped once its turn is closed, so a worker's answer may
  // come late.
  void SetCardSkillLocationInfo(const CardSkillLocationInfo& info);

  BattleTurnRecord* LastTurn() { return Battle.empty() ? nullptr : Battle.back().get(); }
  BattleSetRecord* LastSet() { return Battle.empty() ? nullptr : &Battle.back()->Set; }

  // Writes that must wait until the walk is over, because only then it is settled which damage has vanished.
  std::vector<std::function<void(ModelVisitor& mVisitor)>> TraverseEndCallBacks;

  // --- what players chose. All return the time since the turn began: the given one, or now.
  int SetSelectCardSituation(const std::string& cardUqId, std::optional<int> time = {});
  int SetSelectTwinChildSituation(std::string_view twinChildId, std::optional<int> time = {});
  int SetSelectConsumeSoulSituation(bool isConsume3, std::optional<int> time = {});
  int SetSelectRedrawTargetSituation(int slotIndex, std::optional<int> time = {});
  int SetElementSelectSituation(ElementalZoneType element, std::optional<int> time = {});
  int SetSelectHoroscopeStatusSituation(HoroscopeStatus status, std::optional<int> time = {});

  // --- what steps did
  void SetDrawnCard(const BattleCardPtr& card);
  void SetClockBombResult(const ModelVisitor& mVisitor);
  void SetQuestionCellResult(Location location, const SpecialCell& special);
  void SetUnregisterdOrder(const ModelVisitor& mVisitor);
  void SetIced(const ModelVisitor& mVisitor);
  void SetFirewallDamage(const ModelVisitor& mVisitor);

  // --- what skills did. `watchers` know how long a skill will last.
  using Watchers = ClockSkillWatcherRegistry;

  void SetInvokedSkill(const Skill& skill, const Watchers& watchers);
  void SetInvokedClockBombProtectionSkill(const Skill& skill, const Watchers& watchers);
  void SetChakraSkill(const Skill& skill, const Watchers& watchers);

  void SetSkillDamage(const Skill& skill, int damage, const Watchers& watchers);
  void SetSkillPoisonDamage(const Skill& skill, int damage, const Watchers& watchers);
  void SetSkillPoisonToHealValue(const Skill& skill, int value, const Watchers& watchers);
  void SetSkillFireWallValue(const Skill& skill, int fireDamage, const Watchers& watchers);
  void SetThunderboltSkill(const Skill& skill, int thunderDamage, const Watchers& watchers);
  void SetWaveDamage(const Skill& skill, int waveDamage, const Watchers& watchers);
  void SetSkillDrainDamage(const Skill& skill, int drain, int healToPoison, int healToSkillDamage,
                           const Watchers& watchers);
  void SetAdditionalAttackSkill(const Skill& skill, int additionalAttack, const Watchers& watchers);

  // Heals, in the turn of `turnRegion`: as they were, or as the damage that undead made of them.
  void SetSkillHealValue(const Skill& skill, int value, const Watchers& watchers, bool isClockBombTraverse,
                         Region turnRegion);
  void SetSkillHealToPoisonValue(const Skill& skill, int value, const Watchers& watchers, bool isClockBombTraverse,
                                 Region turnRegion);
  void SetSkillHealToSkillDamageValue(const Skill& skill, int value, const Watchers& watchers, bool isClockBombTraverse,
                                      Region turnRegion);

  using UqIds = std::vector<std::string>;
  void SetSkillAltEffectAvoid(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers);
  void SetSkillAltEffectRepair(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers);
  void SetSkillAltEffectBrake(const Skill& skill, const UqIds& targetUqIds, const Watchers& watchers);
  void SetSkillAltEffectExpandHP(const Skill& skill, const Decimal& rate, const Watchers& watchers);
  void SetSkillAltEffectRate(const Skill& skill, std::map<std::string, Decimal> rates, const Watchers& watchers);
  void SetSkillAltEffectCellChange(const Skill& skill, const std::vector<ModificationInfo>& modifications,
                                   const Watchers& watchers);
  void SetSkillAltEffectRedraw(const Skill& skill, const Watchers& watchers, const std::vector<int>& selectedSlots,
                               const std::map<int, std::string>& redrawCards);
  void SetSkillAltEffectBarrier(const Skill& skill, int barrier, const Watchers& watchers);
  void SetSkillUndead(const Skill& skill, SkillTarget target, const Watchers& watchers);
  void SetSkillChangeClockCount(const Skill& skill, SkillTarget target, const UqIds& targetUqIds, int turnCount,
                                const Watchers& watchers);
  void SetSkillShiftCurse(const Skill& skill, SkillTarget target, const UqIds& disappearingCardUqIds,
                          const Watchers& watchers);
  void SetEscapeSkill(const Skill& skill, Location location, const Watchers& watchers);
  void SetScapegoatSkill(const Skill& skill, const std::string& uqId, const Watchers& watchers);
  void SetFirewallSkill(const Skill& skill, const BattleFirewallRecord& firewall, const Watchers& watchers);
  void SetVanishingSkill(const Skill& skill, const BattleDamageVanishingRecord& vanishing, const Watchers& watchers);
  void SetAltEffectBackstageSenki(const Skill& skill, std::vector<std::string> senki, const Watchers& watchers);
  void SetSoulSkill(const Skill& skill, int liberateSoul, int addSpiritualPower, const Watchers& watchers);
  void SetElementalZone(const Skill& skill, std::vector<BattleElementRecord> linkedElements, const Watchers& watchers);
  void SetElementTranfer(const Skill& skill, ElementalZoneType from, ElementalZoneType to, const Watchers& watchers);
  void SetWedgeGeneratorSkill(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos, const Watchers& watchers);
  void SetConsumedWedgeInfo(const Skill& skill, const std::vector<WedgeInfo>& wedgeInfos);
  void SetManalizeSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers);
  void SetManacideSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers);
  void SetManaComsumerSkill(const Skill& skill, int whiteMana, int blackMana, const Watchers& watchers);
  void SetBounce(const Skill& skill, int targetSlot, int remainTurn, const Watchers& watchers, bool addToSet);

  // Cards that come into play get their identifiers. `skillRegion`: the side on which the skill's card started.
  void SetSkillSummon(const Skill& skill, std::span<const GenerativeInfo> summonInfos, const Watchers& watchers,
                      Region skillRegion);
  void SetSkillMetamorphosis(const Skill& skill, const GenerativeInfo& info, const Watchers& watchers,
                             Region skillRegion);
  void SetSkillRevival(const Skill& skill, std::span<const RevivalInfo> revivalInfos, const Watchers& watchers);

  // What a soul that has been recorded has dealt in the end.
  struct SoulOutcome {
    DamageElement Type;
    int Damage;
    bool IsToPoison = false;  // what the heal has become
    bool IsToSkillDmg = false;
    bool IsToHeal = false;  // the poison has become a heal
  };
  void SetSoulSkillSpiritualPowerAndDamage(const Skill& skill, int spiritualPower, const SoulOutcome& outcome);
  void SetDragonBloodValue(const Skill& skill, int value, int damage, const Watchers& watchers);

  // --- skills that answered the action, of the side on turn or of its opponent
  void SetSkillTrapDamage(const Skill& skill, int damage);
  void SetSkillCounterDamage(const Skill& skill, int damage, bool isClockBombTraverse);
  void SetOpponentSkillTrapDamage(const Skill& skill, int damage, bool isClockBombTraverse);
  void SetOpponentSkillCounterDamage(const Skill& skill, int damage, bool isClockBombTraverse);
  int GetOpponentSkillTrapDamage(bool isClockBombTraverse) const;  // recorded so far
  int GetOpponentSkillCounterDamage(bool isClockBombTraverse) const;
  void SetOpponentSkillDamage(const Skill& skill, int damage);
  void SetOpponentSkillProtectValue(const Skill& skill, const Decimal& protectRate);
  void SetOpponentSkillDragonScaleValue(const Skill& skill, const Decimal& protectRate);
  void SetOpponentSkillLock(const BattleCardPtr& card);

  // --- cells and hands
  void SetIceStart(const Skill& skill, const std::vector<const GameBoardCellModel*>& targetCells, int time);
  void SetCoercion(const std::vector<std::pair<std::string, int>>& bsCoercion, bool isPlayerTurn);
  void SetChangeClockCountByCell(SkillTarget target, const UqIds& targetUqIds, int turnCount);

  void Describe(Members& m);

 private:
  static std::string WriteJson(const void* record, const ValueType& type, bool isPvP);

  void Restart(const GameMaster& gameMaster, const BattleRecordInfo& info, const MasterUqidRegistry* uqids);
  void OpenTurn(const GameMaster& gameMaster);
  void DoTraverseEndCallBack(ModelVisitor& mVisitor);
  int Since(double time) const;
  void AddStamp(bool isHost, std::string_view id);
  BattleBackStageSelectingCardRecord* Selection();  // null: nothing can be chosen now

  BattleTurnRecord& Turn();  // the one being written; throws before the first
  SkillRecordPtr NewRecord(const Skill& skill, const Watchers& watchers);
  void AddSkillRecord(const Skill& skill, const SkillRecordPtr& record);  // puts it where it belongs
  template <class Write>
  void Add(const Skill& skill, const Watchers& watchers, Write write);
  template <class Write>
  void AddBurst(const Skill& skill, const Watchers& watchers, Write write);
  template <class Write>
  void AddAlt(const Skill& skill, const Watchers& watchers, Write write);
  void AddGuard(std::vector<BattleOpponentsSkillRecord>& guards, int BattleSkillRecord::*ofClockBomb,
                const Skill& skill, int damage, bool isClockBombTraverse);
  void AddMana(const Skill& skill, std::vector<BattleManaRecord> BattleAltEffectRecord::*what, int white, int black,
               const Watchers& watchers);
  void ProcessBuffAndDebuffSkills(const ModelVisitor& mVisitor);
  std::vector<CardIndex> IndicesOf(const UqIds& uqIds) const;

  std::string applicationVersion_;
  const Clock& clock_;
  double startTime_;
  double turnStartTime_;
  Region playersRegion_ = Region::UNKNOWN;
  bool isHost_ = true;
  SkillRecordPtr skillCandidate_;  // of a lasting skill that has fired; the placement's, if it gets no other
};

}  // namespace game
