/*
 * Condenses the play statistics of battles into plain values and writes them as members of request
 * JSON. The constructor takes most figures from the battle that the game master holds, but adds up
 * turns and placed cells over the whole list of ended battles. The progress, online and cell
 * methods then write what it stored. The PvE method is static and works from the list alone, so it
 * needs no constructed object.
 */
#include "game/battle/record/battle_kpi_dto.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/game_master.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

using Stats = std::vector<const CharaStats*>;

// The first hand, and a card for every second turn of the battle.
std::string UniqueIDsOf(const BattleKPI& kpi, const Stats& played) {
  int lastTurn = 0;
  for (const CharaStats* stats : played) lastTurn = std::max(lastTurn, stats->TurnCount);
  // Integer division gives one more card for each two full turns after the first: last turn 2
  // gives 4 + 1 / 2 = 4 cards, last turn 5 gives 4 + 4 / 2 = 6.
  const std::size_t count = 4 + std::max(0, lastTurn - 1) / 2;
  std::vector<std::string> ids;
  for (const CharaStats& stats : kpi.AllCharaStats) {
    if (ids.size() < count) ids.push_back(stats.MasterUqid);
  }
  return Join(ids, ",");
}

// `times` picks the counter to list. CharaCount must not exceed the size of AllCharaStats, since
// the index is not checked; generated cards come after that range and are left out.
std::string TimesOf(const BattleKPI& kpi, int CharaStats::*times) {
  std::vector<std::string> texts;
  for (int i = 0; i < kpi.CharaCount; ++i) texts.push_back(NumberText(kpi.AllCharaStats[i].*times));
  return Join(texts, ",");
}

int CombosOf(const Stats& played) {
  int sum = 0;
  for (const CharaStats* stats : played) sum += stats->ComboTimes;
  return sum;
}

// A kind that never occurred has no entry and counts as 0, so its member is still sent.
int DamageOfType(const std::map<SkillType, int>& damages, SkillType type) {
  const auto found = damages.find(type);
  return found == damages.end() ? 0 : found->second;
}

std::string KeyOf(std::string_view kind, std::string_view ending) {
  return std::string(kind).append(ending);
}

}  // namespace

BattleKPIDTO::BattleKPIDTO(const GameMaster& gameMaster, AllBattleKPIs& all)
    : HasPlayerInitiative(gameMaster.HasPlayerInitiative) {
  const BattleKPI& kpi = gameMaster.BattleKPI;
  // Must come before the loop below, which reads only the list: an online battle would otherwise
  // add no turns and no cells.
  if (all.IsEmpty()) all.AddBattleKPI(1, 1, kpi, gameMaster.Board());
  AllMaxDamages = kpi.AllMaxDamages;
  AllSumDamages = kpi.AllSumDamages;
  LastTurnCount = kpi.LastTurn;
  for (const auto& [key, battle] : all) {
    PlayerTurnCount += battle.PlayerTurnCount;
    for (const CharaStats* stats : battle.Trim()) {
      if (stats->PlacedCellType.empty()) continue;
      // A linear search keeps the kinds in the order in which they first turn up: cells A, B, A
      // give A 2, B 1.
      const auto known =
          std::ranges::find(PiecePlacedCellCounts, stats->PlacedCellType, &std::pair<std::string, int>::first);
      if (known == PiecePlacedCellCounts.end())
        PiecePlacedCellCounts.emplace_back(stats->PlacedCellType, 1);
      else
        ++known->second;
    }
  }

  const Stats played = kpi.Trim();
  if (!played.empty()) {
    UniqueIDs = UniqueIDsOf(kpi, played);
    ComboTriggerCount = CombosOf(played);
    for (const CharaStats* stats : played) MaxComboCount = std::max(MaxComboCount, stats->ComboTimes);
    Stats placed = played;
    // Generated cards carry -1 as their time, which would distort the average, and they must not
    // count as the finisher.
    std::erase_if(placed, [](const CharaStats* stats) { return stats->ElapsedTime < 0; });
    // Being stable, the sort leaves cards of the same turn in list order, so the later one in the
    // list becomes the finisher.
    std::ranges::stable_sort(placed, {}, &CharaStats::TurnCount);
    std::int64_t thinking = 0;
    for (const CharaStats* stats : placed) thinking += stats->ElapsedTime;
    if (!placed.empty()) {
      FinisherID = placed.back()->Chara->Id;
      // Rounded down to whole milliseconds: 1000, 2000 and 2500 give 5500 / 3 = 1833.
      AverageThinkTime = static_cast<int>(thinking / static_cast<std::int64_t>(placed.size()));
    }
  }
  SkillTimes = TimesOf(kpi, &CharaStats::SkillTimes);
  ComboTimes = TimesOf(kpi, &CharaStats::ComboTimes);
  LeaderCardID = kpi.LeaderCardId;
  TurnOverCount = kpi.TurnOverCount;
  GotCornerCount = kpi.AquiredCornerCount;
  StampCount = kpi.StampCount;
  CellPoint = kpi.CellPoint;
}

void BattleKPIDTO::InjectData_For_BattleProgress(JsonNode& json) const {
  json.Set("hand_card_uqids", UniqueIDs);
  json.Set("skill1_invoke_times", SkillTimes);
  json.Set("skill2_invoke_times", ComboTimes);
  json.Set("turn", LastTurnCount);
  json.Set("turn_order", HasPlayerInitiative ? 1 : 2);
}

void BattleKPIDTO::InjectData_For_PvPRegist(BattleResult result, JsonNode& json, bool useAuto) const {
  InjectData_For_BattleProgress(json);
  for (const auto& [kind, type] : DamageKinds) {
    // Healing has no highest value in the request, but the next loop does send its total.
    if (type != SkillType::HEAL) json.Set(KeyOf(kind, "_damage"), DamageOfType(AllMaxDamages, type));
  }
  for (const auto& [kind, type] : DamageKinds)
    json.Set(KeyOf(kind, "_total_damage"), DamageOfType(AllSumDamages, type));
  json.Set("turnover_cnt", TurnOverCount);
  json.Set("got_corner_cnt", GotCornerCount);
  json.Set("combo_cnt", ComboTriggerCount);
  json.Set("leader_card_id", LeaderCardID);
  json.Set("avg_think_time_millsec", static_cast<double>(AverageThinkTime));
  json.Set("max_combo", MaxComboCount);
  json.Set("stamp_cnt", StampCount);
  json.Set("masu_bonus", CellPoint);
  const bool hasWon = result == BattleResult::WIN || result == BattleResult::CLEAR;
  if (hasWon && !useAuto) json.Set("finisher_card_id", FinisherID);
}

void BattleKPIDTO::InjectData_For_PvE(const AllBattleKPIs& all, JsonNode& json) {
  int flips = 0, corners = 0, combos = 0;
  for (const auto& [key, battle] : all) {
    flips += battle.TurnOverCount;
    corners += battle.AquiredCornerCount;
    combos += CombosOf(battle.Trim());
  }
  json.Set("turnover_cnt", flips);
  json.Set("got_corner_cnt", corners);
  json.Set("combo_cnt", combos);
  for (const auto& [kind, type] : DamageKinds) {
    if (type == SkillType::HEAL) continue;
    // The peak is the highest of any battle, the total adds them up: peaks 300 and 500 with sums
    // 700 and 900 give 500 and 1600.
    int most = 0, sum = 0;
    for (const auto& [key, battle] : all) {
      most = std::max(most, DamageOfType(battle.AllMaxDamages, type));
      sum += DamageOfType(battle.AllSumDamages, type);
    }
    json.Set(KeyOf(kind, "_damage"), most);
    json.Set(KeyOf(kind, "_total_damage"), sum);
  }
}

void BattleKPIDTO::InjectSpecialCellPlacedCount(JsonNode& json) const {
  // Without counted cells the member is left out instead of being sent as an empty object.
  if (PiecePlacedCellCounts.empty()) return;
  JsonNode counts = JsonNode::Object();
  for (const auto& [kind, count] : PiecePlacedCellCounts) counts.Set(kind, count);
  json.Set("masu", counts);
}

}  // namespace game
