// What one skill of one card did in one turn.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/record/effect_records.h"

namespace game {

class BattleDeckRecord;
class ClockSkillWatcherRegistry;

// Everything that is no plain amount.
struct BattleAltEffectRecord {
  std::map<std::string, Decimal> Effect;  // how it changes other skills, by name
  std::vector<CardIndex> Avoid;
  std::vector<CardIndex> Repair;
  std::vector<BattleCellChangeRecord> CellChange;
  std::string Target;  // of an undead: "self", "enemy", "both" or "unknown"
  std::vector<BattleClockCountChangeRecord> ClockCountChange;
  std::vector<BattleShiftCurseRecord> ShiftCurse;
  std::optional<BattleEscapeRecord> Escape;
  std::optional<BattleScapegoatRecord> Scapegoat;
  std::optional<BattleFirewallRecord> Firewall;
  std::optional<BattleDamageVanishingRecord> DamageVanishing;
  int Coercion = 0;  // below 0
  std::vector<BattleWedgeRecord> WedgeCreate;
  std::vector<BattleWedgeRecord> WedgeConsume;
  std::vector<BattleManaRecord> ManaCreate;
  std::vector<BattleManaRecord> ManaDestroy;
  std::vector<BattleManaRecord> ManaConsume;
  std::optional<BattleBounceRecord> Bounce;
  std::vector<std::string> Senki;
  int Barrier = 0;
  std::optional<BattleSoulRecord> Soul;
  std::optional<std::vector<CardIndex>> Brake;
  std::optional<std::vector<BattleRedrawRecord>> Redraw;
  int DragonBlood = 0;
  std::vector<BattleElementRecord> Element;
  std::optional<std::string> ElementTransFrom;
  std::optional<std::string> ElementTransTo;

  void SetClockCountChange(SkillTarget target, const std::vector<std::string>& targetUqIds, int turnCount,
                           const BattleDeckRecord& deck);
  // One uqid for each curse that was taken off a card.
  void SetShiftCurse(SkillTarget target, const std::vector<std::string>& disappearingCardUqIds,
                     const BattleDeckRecord& deck);
  void Merge(const BattleAltEffectRecord& other);

  void Describe(Members& m);
};

struct BattleSkillRecord {
  BattleSkillRecord() = default;
  // `placedSkillUqId`: of the card that this turn placed; empty before.
  BattleSkillRecord(const game::Skill& skill, const BattleDeckRecord& deck, const ClockSkillWatcherRegistry& watchers,
                    std::string_view placedSkillUqId);

  CardIndex Chara;    // whose skill it is
  std::string Skill;  // its id, or that of the skill of which it is a part

  // --- amounts; what is there is written, also a 0. "Enemy" is the side that is not on turn.
  std::optional<Decimal> Buff;
  std::optional<int> SkillDamage;
  std::optional<int> SkillDrain;
  std::optional<int> SkillHeal;
  std::optional<int> SkillPoison;
  std::optional<int> SkillPoisonToHeal;
  std::optional<int> SkillHealToPoison;
  std::optional<int> SkillHealToSkillDamage;
  std::optional<int> FireDamage;
  std::optional<int> ThunderDamage;
  std::optional<int> WaveDamage;
  std::optional<int> RemainTurn;  // a RecordedDuration
  std::optional<int> CompensationDamage;
  std::optional<int> DragonBloodDamage;
  std::optional<int> AdditionalAttack;

  // --- amounts that are written when they are not 0
  int EnemyHeal = 0;
  int EnemyHealToPoisonDamage = 0;
  int EnemyHealToSkillDamage = 0;
  int TrapDamage = 0;  // by guards that answered a clock bomb
  int CounterDamage = 0;
  int ECounterDamage = 0;

  std::shared_ptr<BattleAltEffectRecord> AltEffect;
  std::optional<std::vector<BattleGenerativeRecord>> GenerativeSet;
  std::optional<std::vector<BattleRevivalRecord>> ResuscitationSet;

  // --- by these a turn sorts its records; they are not written
  std::string UqId;  // of the skill, with all endings
  bool IsCombo = false;
  bool IsClockBomb = false;
  bool IsEffectEmpty = false;  // it fired, and nothing is known of what it did
  bool IsComposite = false;
  bool IsPlacedSkill = false;
  bool IsBurstBarrierClockBomb = false;
  bool IsSengeki() const;

  bool IsSameSkill(const ISkillDef& skill) const;

  BattleAltEffectRecord& Alt();  // makes one where there is none

  // For the skills of cards that this one brought onto the board.
  bool FindAndSetGeneratedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord);
  bool FindAndSetRevivedSkillRecord(const std::string& uqId, const SkillRecordPtr& skillRecord);

  void Merge(const BattleSkillRecord& other);

  // Its part in the total of this name; raises an error for an unknown one.
  int GetHpModifierValue(std::string_view hpModifierType) const;

  void Describe(Members& m);
};

// The id under which records name a skill: of a part of a composite skill that one's id.
const std::string& RecordedSkillId(const Skill& skill);

}  // namespace game
