/*
 * Gathers the figures of one battle for the player's side. InitializeAllCharaStats makes an entry
 * per card, and later events find theirs by UqId; an event for an unknown card is dropped. Totals
 * are worked out from the battle's records and the board. AddBattleKPI then stores a copy under
 * wave and try, and completes it with the types of the cells used. ReversalCountModel stands apart
 * and counts changes of the lead.
 */
#include "game/battle/record/battle_kpi.h"

#include <algorithm>
#include <numeric>

#include "engine/base/number_text.h"
#include "game/battle/board/board.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/record/challenge_utils.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/action_infos.h"
#include "game/definitions/cards/card.h"

namespace game {

// Use the returned reference before the next Add, since a growing container may move its entries.
CharaStats& BattleKPI::Add(const BattleCardPtr& card) {
  CharaStats& stats = AllCharaStats.emplace_back();
  stats.Chara = card;
  // A summoned card keeps an empty MasterUqid. Without a registry the card's own id serves.
  if (!card->IsSummoned) stats.MasterUqid = uqids_ ? uqids_->CanvertToMasterUqid(card->UqId) : card->UqId;
  return stats;
}

void BattleKPI::InitializeAllCharaStats(const BattleDeck& deck) {
  AllCharaStats.clear();
  for (const BattleCardPtr& card : deck.Cards) {
    Add(card);
    if (card->IsLeader) LeaderCardId = card->Id;
  }
  // The helper is looked up in AllCards and added after the others.
  const auto helper = std::ranges::find_if(deck.AllCards, &BattleCard::IsHelper);
  if (helper != deck.AllCards.end()) Add(*helper);
  // Taken once, at the start: cards that AddGenerative brings in later are not counted.
  CharaCount = static_cast<int>(AllCharaStats.size());
}

CharaStats* BattleKPI::Find(std::string_view uqId) {
  const auto found =
      std::ranges::find_if(AllCharaStats, [&](const CharaStats& stats) { return stats.Chara->UqId == uqId; });
  return found == AllCharaStats.end() ? nullptr : &*found;
}

const CharaStats* BattleKPI::GetStats(std::string_view uqId) const {
  // The cast is harmless, as Find changes nothing and the result is const again.
  return const_cast<BattleKPI*>(this)->Find(uqId);
}

std::vector<const CharaStats*> BattleKPI::Trim() const {
  std::vector<const CharaStats*> played;
  for (const CharaStats& stats : AllCharaStats) {
    // A TurnCount of 0 marks a card that was not played. The pointers lead into AllCharaStats and
    // last only while it stays unchanged.
    if (stats.TurnCount != 0) played.push_back(&stats);
  }
  return played;
}

void BattleKPI::SetElapsedTime(std::string_view uqId, float seconds, int turnCount) {
  if (CharaStats* stats = Find(uqId)) {
    // Kept in whole milliseconds, the rest cut off: 2.5 seconds become 2500.
    stats->ElapsedTime = static_cast<int>(seconds * 1000);
    stats->TurnCount = turnCount;
  }
}

void BattleKPI::AddCellTypePiecePlaced(std::string_view uqId, Location cell) {
  if (CharaStats* stats = Find(uqId)) stats->PlacedCell = cell;
}

void BattleKPI::AddSkillInvokeTimes(const Skill& skill) {
  // Skills of the other side are ignored, even if their id should be found here.
  CharaStats* stats = skill.Region() == PlayersRegion ? Find(skill.UqId()) : nullptr;
  if (stats) ++(skill.IsPrimary() ? stats->SkillTimes : stats->ComboTimes);
}

void BattleKPI::AddGenerative(const GenerativeInfo& generative, int turn) {
  // A card that already has an entry keeps it, so its time and turn are not overwritten.
  if (!generative.Generated || Find(generative.Generated->UqId)) return;
  CharaStats& stats = Add(generative.Generated);
  // A generated card has no thinking time; this constant marks it instead.
  stats.ElapsedTime = CharaStats::Generated;
  stats.TurnCount = turn;
}

void BattleKPI::SetDataWithBattleRecord(const BattleRecords& records, bool hasPlayerInitiative) {
  const std::vector<int> flips = ChallengeUtils::GetAllFlips(records, hasPlayerInitiative);
  TurnOverCount = std::accumulate(flips.begin(), flips.end(), 0);
  for (const auto& [name, type] : DamageKinds) {
    const std::vector<int> damages = ChallengeUtils::GetAllHpModifiers(records, hasPlayerInitiative, name);
    // The maximum of an empty range is undefined, hence the check, while the sum is 0 by itself.
    // Turns of 300, 0 and 500 give a maximum of 500 and a sum of 800.
    AllMaxDamages[type] = damages.empty() ? 0 : std::ranges::max(damages);
    AllSumDamages[type] = std::accumulate(damages.begin(), damages.end(), 0);
  }
}

void BattleKPI::CountAquiredCorners(const GameBoardModel& board) {
  AquiredCornerCount = static_cast<int>(std::ranges::count_if(board.AllCells(), [&](const GameBoardCellModel& cell) {
    return cell.IsCorner && !cell.IsEmpty() && cell.Region() == PlayersRegion;
  }));
}

void AllBattleKPIs::AddBattleKPI(int waveId, int tryCount, const BattleKPI& kpi, const GameBoardModel& board) {
  const std::string key = NumberText(waveId) + "_" + NumberText(tryCount);
  // The first entry for a wave and try stays: a second call with wave 2 and try 1 finds "2_1" and
  // does nothing.
  if (std::ranges::find(all_, key, &std::pair<std::string, BattleKPI>::first) != all_.end()) return;
  // Works on the stored copy, so the caller's kpi remains as it was.
  for (CharaStats& stats : all_.emplace_back(key, kpi).second.AllCharaStats) {
    if (!stats.PlacedCell) continue;
    // The type is read from the board as passed in, so it has to be the board on which these cards
    // were placed.
    stats.PlacedCellType =
        board.GetCellByLocation(*stats.PlacedCell).ToPlacedCellType(kpi.PlayersRegion, stats.Chara->Tribe);
  }
}

void ReversalCountModel::CheckReversal(float actingBefore, float actingNow, float otherBefore, float otherNow) {
  // Both comparisons are strict, so a tie is no lead. From 0.6 against 0.4 to 0.3 against 0.5 the
  // lead is lost; going through 0.5 against 0.5 in between, neither of the two checks counts
  // anything.
  const bool lost = actingBefore > otherBefore && actingNow < otherNow;
  const bool gained = actingBefore < otherBefore && actingNow > otherNow;
  if (!lost && !gained) return;
  ++SimpleCount;
  // Count takes only reversals that began with the acting side below half: 0.4 against 0.6
  // qualifies, 0.8 against 0.9 raises SimpleCount alone.
  if (actingBefore < 0.5f) ++Count;
}

void CharaStats::Describe(Members& m) {
  m("Chara", Chara)("MasterUqid", MasterUqid)("TurnCount", TurnCount)("ElapsedTime", ElapsedTime);
  m("SkillTimes", SkillTimes)("ComboTimes", ComboTimes)("PlacedCell", PlacedCell)("PlacedCellType", PlacedCellType);
}

void BattleKPI::Describe(Members& m) {
  m("LeaderCardId", LeaderCardId)("PlayersRegion", PlayersRegion)("PlayerTurnCount", PlayerTurnCount);
  m("TurnOverCount", TurnOverCount)("AquiredCornerCount", AquiredCornerCount)("StampCount", StampCount);
  m("AllCharaStats", AllCharaStats)("AllMaxDamages", AllMaxDamages)("AllSumDamages", AllSumDamages);
  m("CharaCount", CharaCount)("LastTurn", LastTurn)("CellPoint", CellPoint);
}

void AllBattleKPIs::Describe(Members& m) {
  m("AllBattleKPIs", all_);
}

void ReversalCountModel::Describe(Members& m) {
  m("Count", Count)("SimpleCount", SimpleCount);
}

}  // namespace game
