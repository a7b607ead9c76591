// The play statistics of battles: how the local player's cards were played and what they did.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class MasterUqidRegistry;
struct GenerativeInfo;

struct CharaStats {
  static constexpr int Generated = -1;

  BattleCardPtr Chara;
  std::string MasterUqid;              // empty for a summoned card
  int TurnCount = 0;                   // in which it was placed or generated; 0: never
  int ElapsedTime = 0;                 // thinking before it was placed, in milliseconds; -1: it was generated
  int SkillTimes = 0;                  // how often its skill was invoked
  int ComboTimes = 0;                  // and its combo skill
  std::optional<Location> PlacedCell;  // where it was placed last
  std::string PlacedCellType;          // what that cell counted for it when its battle ended

  void Describe(Members& m);
};

// Of one battle. Everything but what the end adds is counted by real actions alone.
class BattleKPI {
 public:
  BattleKPI() = default;
  BattleKPI(const BattleDeck& deck, const MasterUqidRegistry* uqids) : uqids_(uqids) { InitializeAllCharaStats(deck); }

  // Also once the host's cards have replaced those of an online battle: their uqids are the keys.
  void InitializeAllCharaStats(const BattleDeck& deck);

  std::string LeaderCardId;
  Region PlayersRegion = Region::UNKNOWN;
  int PlayerTurnCount = 0;
  int LastTurn = 0;
  int StampCount = 0;
  int CellPoint = 0;
  int CharaCount = 0;                     // cards of the deck and the helper, which come first in the list
  std::vector<CharaStats> AllCharaStats;  // by card

  // --- known at the end
  int TurnOverCount = 0;  // pieces that the player flipped
  int AquiredCornerCount = 0;
  std::map<SkillType, int> AllMaxDamages;  // in one turn, by kind (see DamageKinds)
  std::map<SkillType, int> AllSumDamages;

  void UseUqids(const MasterUqidRegistry* uqids) { uqids_ = uqids; }  // a snapshot does not hold them
  const CharaStats* GetStats(std::string_view uqId) const;
  std::vector<const CharaStats*> Trim() const;  // of the cards that were placed or generated

  void AddTurnCount() { ++PlayerTurnCount; }
  void AddStampCount() { ++StampCount; }
  void SetElapsedTime(std::string_view uqId, float seconds, int turnCount);
  void AddCellTypePiecePlaced(std::string_view uqId, Location cell);
  void AddSkillInvokeTimes(const Skill& skill);
  void AddGenerative(const GenerativeInfo& generative, int turn);

  // --- at the end of the battle
  void SetDataWithBattleRecord(const BattleRecords& records, bool hasPlayerInitiative);
  void CountAquiredCorners(const GameBoardModel& board);

  void Describe(Members& m);

 private:
  CharaStats* Find(std::string_view uqId);
  CharaStats& Add(const BattleCardPtr& card);

  const MasterUqidRegistry* uqids_ = nullptr;  // outlives the battle; null: cards have kept their uqids
};

// The kinds of damage that are counted, by their names in records and requests.
inline constexpr std::pair<std::string_view, SkillType> DamageKinds[] = {
    {"regular", SkillType::UNKNOWN}, {"special", SkillType::DAMAGE},      {"heat", SkillType::FIRE_WALL},
    {"poison", SkillType::POISON},   {"drain", SkillType::DRAIN},         {"curse", SkillType::CURSE},
    {"trap", SkillType::COUNTER},    {"thunder", SkillType::THUNDERBOLT}, {"wave", SkillType::WAVE},
    {"heal", SkillType::HEAL},
};

// The battles of one stay in the battle scene that have ended: one for each wave and try.
class AllBattleKPIs {
 public:
  // The first entry of a wave and try stays. The board decides what its placements count.
  void AddBattleKPI(int waveId, int tryCount, const BattleKPI& kpi, const GameBoardModel& board);
  void ClearBattleKPIs() { all_.clear(); }

  bool IsEmpty() const { return all_.empty(); }
  auto begin() const { return all_.begin(); }
  auto end() const { return all_.end(); }

  void Describe(Members& m);

 private:
  std::vector<std::pair<std::string, BattleKPI>> all_;  // "wave_try"
};

// How often the lead in HP changed hands.
struct ReversalCountModel {
  int Count = 0;        // while the acting side had less than half of its HP
  int SimpleCount = 0;  // at all

  // Shares of the total HP, before and after the action.
  void CheckReversal(float actingBefore, float actingNow, float otherBefore, float otherNow);

  void Describe(Members& m);
};

}  // namespace game
