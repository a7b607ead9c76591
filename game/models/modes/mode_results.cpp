/*
 * Turns the JSON of a registered online battle into results for each mode and answers what the
 * result screens ask. The constructors read the states before and after the battle, the rewards
 * and the points; most queries then compute from those fields on each call. In the class match,
 * SetResult must run before the mastery queries, because they read ClassMatchRegistResult, which
 * stays empty until then. ClassMatchRegistDTO does not depend on that call, as it copies the
 * before and after states directly.
 */
#include "game/models/modes/mode_results.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/text/json_node_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// By its name alone: digits are none.
template <NamedEnum E>
E EnumByName(const JsonNode& name, E otherwise) {
  // Upper case comes first, so "win" finds WIN. A name that matches nothing gives the fallback
  // instead of an error.
  return EnumNamed<E>(ToUpper(name.Value())).value_or(otherwise);
}

template <class T>
int Occurrences(const std::vector<T>& values, T value) {
  return static_cast<int>(std::ranges::count(values, value));
}

// The list is taken by value, so erasing the other types leaves the caller's rewards whole.
std::vector<ImmutableRewardModel> RewardsOfType(std::vector<ImmutableRewardModel> rewards, ClassMatchRewardType type) {
  std::erase_if(rewards, [type](const auto& reward) { return reward.ClassMatchRewardType != type; });
  return rewards;
}

// The maximum is read from the after state alone: "combo" takes before.combo, after.combo and
// after.max_combo.
DeckMasterResultModel ReadDeckMaster(const JsonNode& result, const std::string& key) {
  DeckMasterResultModel master;
  ReadFields{result["before"]}(key, master.Before);
  ReadFields{result["after"]}(key, master.After)("max_" + key, master.Max);
  return master;
}

}  // namespace

PointDetailMap::PointDetailMap(const JsonNode& array) {
  for (const JsonNode& entry : array.Items()) {
    const auto kind = EnumNamed<PointDetailEnum>(ToUpper(entry["type"].Value()));
    // An entry of unknown kind or without points is skipped, so it cannot overwrite an earlier
    // value with 0.
    if (kind && entry.Has("point")) points_[*kind] = JsonNodeUtils::ToValue(entry["point"], 0);
  }
}

int PointDetailMap::operator[](PointDetailEnum kind) const {
  // A plain find, since the map's own operator[] would insert the missing kind and cannot be used
  // in a const method.
  const auto found = points_.find(kind);
  return found == points_.end() ? 0 : found->second;
}

ImmutablePointDetailModel::ImmutablePointDetailModel(const JsonNode& node) {
  ReadFields{node}("type", Type)("point", Point);
  if (!ReadFields::IsSent(node, "card_id")) return;
  // A single id is wrapped into an array of one, so the loop below serves both forms.
  const JsonNode ids = node["card_id"].Kind() == JsonKind::Array ? node["card_id"] : JsonNode::Array({node["card_id"]});
  for (const JsonNode& id : ids.Items()) {
    // The master lookup takes a node, so each id is put into a small one that holds nothing else.
    const MetaCard card = MetaCardModel::FromMaster(JsonNode::Object({{"card_id", id}}));
    CardDetail.push_back({std::string(id.Value()), card->AssetId});
  }
}

// --- The class match

PromotionalBattleVO::PromotionalBattleVO(const JsonNode& node) {
  ReadFields{node}("battle_cnt", BattleTotalCount)("need_win_cnt", NeedWinCount);
  for (const JsonNode& name : node["progress"].Items()) {
    // An unknown name becomes NONE and so counts as a battle still to be played, neither won nor
    // lost.
    Progress.push_back(EnumByName(name, PromotionalBattleResult::NONE));
  }
}

int PromotionalBattleVO::WinCount() const {
  return Occurrences(Progress, PromotionalBattleResult::WIN);
}

int PromotionalBattleVO::LoseCount() const {
  return Occurrences(Progress, PromotionalBattleResult::LOSE);
}

std::optional<int> PromotionalBattleVO::RemainBattleCount() const {
  // Without a total the answer is empty rather than 0, because IsPromotionBattleEnd takes 0 as the
  // end of the series.
  if (!BattleTotalCount) return std::nullopt;
  // With WIN, LOSE, NONE and a total of 3, this gives 3 - 2 = 1.
  return *BattleTotalCount - BattleCount();
}

bool PromotionalBattleVO::IsPromotionBattleEnd() const {
  const std::optional<int> remain = RemainBattleCount();
  // An empty remain never equals 0. With 5 battles, 3 wins needed and three losses so far, 2
  // battles remain and 0 + 2 < 3, so the series ends early.
  return IsPromotionalMatchClear() || remain == 0 || (remain && NeedWinCount && WinCount() + *remain < *NeedWinCount);
}

void PromotionalBattleVO::UpdateProgress(BattleResult result) {
  // The first NONE is the next battle: a loss turns WIN, NONE, NONE into WIN, LOSE, NONE. A full
  // series stays as it is.
  const auto next = std::ranges::find(Progress, PromotionalBattleResult::NONE);
  if (next == Progress.end()) return;
  *next = result == BattleResult::WIN ? PromotionalBattleResult::WIN : PromotionalBattleResult::LOSE;
}

ClassMatchRegistVO::ClassMatchRegistVO(const JsonNode& node)
    : ClassID(EnumByName(node["class_id"], ClassMatchId::UNKNOWN)),
      CurrentHighestClassId(EnumByName(node["curr_highest_class_id"], ClassMatchId::UNKNOWN)),
      PromotionalBattle(node["promotion_battle"]) {
  const ReadFields read(node);
  read("class_name", ClassName)("curr_highest_class_name", CurrentHighestClassName);
  read("class_point", ClassPoint)("class_from_point", ClassFromPoint)("next_class_from_point", NextClassFromPoint);
  read("continuous_win_cnt", ContinuousWinCount)("class_rank", ClassRank)("class_rank_id", ClassRankID);
  read("beat_down", BeatDown)("max_beat_down", MaxBeatDown)("combo", Combo)("max_combo", MaxCombo);
  read("control", Control)("max_control", MaxControl)("variety", Variety)("max_variety", MaxVariety);
}

// Each state is kept both parsed and as raw JSON; ClassMatchRegistProxy hands out the raw form.
ClassMatchVO::ClassMatchVO(const JsonNode& node, const RewardReader& reader)
    : ClassMatchRegistBefore(node["before"]),
      ClassMatchRegistAfter(node["after"]),
      ClassMatchRewards(ReadRecords<ImmutableRewardModel>(node["reward"], reader)),
      ClassMatch_Before(node["before"]),
      ClassMatch_After(node["after"]),
      PointDetail(node["point_detail"]) {}

void ClassMatchVO::SetResult(BattleResult result) {
  const ClassMatchRegistVO& before = ClassMatchRegistBefore;
  // Starting from the after state brings in the new points, streak, rank and master counts. The
  // lines below put back the old class, its borders and its series.
  ClassMatchRegistVO& shown = ClassMatchRegistResult = ClassMatchRegistAfter;
  shown.ClassID = before.ClassID;
  shown.ClassName = before.ClassName;
  shown.ClassFromPoint = before.ClassFromPoint;
  shown.NextClassFromPoint = before.NextClassFromPoint;
  shown.PromotionalBattle = before.PromotionalBattle;
  // The series is copied from the before state and this battle is added, so a second call does not
  // count the battle twice. With 2 wins needed, WIN, NONE, NONE and a win give WIN, WIN, NONE,
  // which is a clear.
  shown.PromotionalBattle.UpdateProgress(result);
  // Outside a promotion series the two flags keep their values, which start as false.
  if (!shown.IsPromotionalBattle()) return;
  IsPromotionalMatchClear = shown.PromotionalBattle.IsPromotionalMatchClear();
  IsPromotionalMatchEnd = shown.PromotionalBattle.IsPromotionBattleEnd();
}

int ClassMatchVO::TotalBonus() const {
  // RANKING_DIFF is not part of this sum. A kind that was not given adds 0, so WIN 100 and a
  // streak bonus of 20 make 120.
  return BattleWinBonus() + BattleLoseBonus() + ContinuousWinCountBonus() + SafetyPoint() + ReliefPoint();
}

int ClassMatchVO::ClassMatchBattleBonus(BattleResult result) const {
  // Every result other than a win takes the points for a loss.
  return result == BattleResult::WIN ? BattleWinBonus() : BattleLoseBonus();
}

// Here and in the next three, the count before comes from the old state, while the new count and
// the maximum come from the result. Combo going from 9 to 10 of 10 is both an increase and a
// mastery.
DeckMasterResultModel ClassMatchVO::God() const {
  return {ClassMatchRegistBefore.Combo, ClassMatchRegistResult.Combo, ClassMatchRegistResult.MaxCombo};
}

DeckMasterResultModel ClassMatchVO::Dragon() const {
  return {ClassMatchRegistBefore.BeatDown, ClassMatchRegistResult.BeatDown, ClassMatchRegistResult.MaxBeatDown};
}

DeckMasterResultModel ClassMatchVO::Demon() const {
  return {ClassMatchRegistBefore.Control, ClassMatchRegistResult.Control, ClassMatchRegistResult.MaxControl};
}

DeckMasterResultModel ClassMatchVO::Variety() const {
  return {ClassMatchRegistBefore.Variety, ClassMatchRegistResult.Variety, ClassMatchRegistResult.MaxVariety};
}

bool ClassMatchVO::IsIncreasedAchivement() const {
  return God().IsIncreased() || Dragon().IsIncreased() || Demon().IsIncreased() || Variety().IsIncreased();
}

// IsAchieved also asks for an increase, so a mastery held before the battle does not count again:
// 10 to 10 of 10 gives false.
bool ClassMatchVO::IsAchivedMaster() const {
  return God().IsAchieved() || Dragon().IsAchieved() || Demon().IsAchieved();
}

// This and the next two filter a fresh copy on each call, and the matching Has methods do so too.
std::vector<ImmutableRewardModel> ClassMatchVO::ClassUpRewards() const {
  return RewardsOfType(ClassMatchRewards, ClassMatchRewardType::CLASSUP);
}

std::vector<ImmutableRewardModel> ClassMatchVO::MasterRewards() const {
  return RewardsOfType(ClassMatchRewards, ClassMatchRewardType::MASTER);
}

std::vector<ImmutableRewardModel> ClassMatchVO::StockRewards() const {
  return RewardsOfType(ClassMatchRewards, ClassMatchRewardType::STOCK);
}

void ClassMatchRegistProxy::UpdateClassMatchRegist(BattleResult result) {
  // Other results must be stopped here, because UpdateProgress would enter them as a loss.
  if (result == BattleResult::WIN || result == BattleResult::LOSE) ClassMatch.SetResult(result);
}

ClassMatchRegistDTO::ClassMatchRegistDTO(const ClassMatchVO& classMatch) {
  // The after state is used instead of ClassMatchRegistResult, which keeps the old class borders
  // and would hide a change of class from the gauge.
  const ClassMatchRegistVO &before = classMatch.ClassMatchRegistBefore, &after = classMatch.ClassMatchRegistAfter;
  ClassPoint_Before = before.ClassPoint;
  ClassPoint_After = after.ClassPoint;
  ClassFromPoint_Before = before.ClassFromPoint;
  ClassFromPoint_After = after.ClassFromPoint;
  NextClassFromPoint_Before = before.NextClassFromPoint;
  NextClassFromPoint_After = after.NextClassFromPoint;
  BeatDown = {before.BeatDown, after.BeatDown, after.MaxBeatDown};
  Combo = {before.Combo, after.Combo, after.MaxCombo};
  Control = {before.Control, after.Control, after.MaxControl};
  Variety = {before.Variety, after.Variety, after.MaxVariety};
  ClassID_Before = before.ClassID;
  ClassID_After = after.ClassID;
}

bool ClassMatchRegistDTO::IsEqualToAfterClassPoint() const {
  // With old borders of 100 and 200, ending on 100 or 200 is true and 150 is false. An empty next
  // border equals no number.
  return ClassPoint_After == ClassFromPoint_Before || ClassPoint_After == NextClassFromPoint_Before;
}

bool ClassMatchRegistDTO::IsInFirstTier(int point) const {
  // A falling gauge leaves the old class through its lower border: with 100 as the border, 100 is
  // still inside and 99 is not.
  if (!IsIncrease()) return point >= ClassFromPoint_Before;
  // A rising or unchanged gauge leaves through the upper border: with 200 as the border, 199 is
  // inside and 200 is not. Without an upper border it stays inside.
  return !NextClassFromPoint_Before || point < *NextClassFromPoint_Before;
}

int ClassMatchRegistDTO::PrevTierPoint(int point) const {
  // When the gauge rises from 180 to 230 and the borders go from 100 and 200 to 200 and 300, point
  // 190 gives 100 and point 210 gives 200.
  return NextClassFromPoint_Before && IsInFirstTier(point) ? ClassFromPoint_Before : ClassFromPoint_After;
}

std::optional<int> ClassMatchRegistDTO::NextTierPoint(int point) const {
  // In the same example, 190 gives 200 and 210 gives 300. The answer is empty if the class after
  // the battle has no next border.
  return NextClassFromPoint_Before && IsInFirstTier(point) ? NextClassFromPoint_Before : NextClassFromPoint_After;
}

// --- The other modes

ImmutablePvPGloryModeResultModel::ImmutablePvPGloryModeResultModel(const JsonNode& node, const RewardReader& reader)
    : BeatDown(ReadDeckMaster(node, "beat_down")),
      Combo(ReadDeckMaster(node, "combo")),
      Control(ReadDeckMaster(node, "control")),
      Variety(ReadDeckMaster(node, "variety")),
      BeforeProgress(ReadEnums(node["before"]["progress"], BattleResult::UNKNOWN)),
      AfterProgress(ReadEnums(node["after"]["progress"], BattleResult::UNKNOWN)),
      BeforeWinCount(Occurrences(BeforeProgress, BattleResult::WIN)),
      BeforeLoseCount(Occurrences(BeforeProgress, BattleResult::LOSE)),
      AfterWinCount(Occurrences(AfterProgress, BattleResult::WIN)),
      AfterLoseCount(Occurrences(AfterProgress, BattleResult::LOSE)),
      GloryModeReward(ReadRecords<ImmutableRewardModel>(node["reward"], reader)) {
  // The win and loss counts above are computed from the two progress lists, so those must stay
  // declared before the counts in the struct.
  const ReadFields after(node["after"]);
  after("glory_point", CurrentGloryPoint)("ranking", Ranking)("continuous_win_cnt", ContinuousWinCount);
  // The gain is worked out from the two totals, so this must follow the read above: 1250 after and
  // 1200 before give 50.
  AddedGloryPoint = CurrentGloryPoint - AppModel::ParseJSONValue(node["before"], "glory_point", 0);
}

bool ImmutablePvPGloryModeResultModel::HasIncreasedDeckMaster() const {
  return BeatDown.IsIncreased() || Combo.IsIncreased() || Control.IsIncreased() || Variety.IsIncreased();
}

std::vector<ImmutableRewardModel> ImmutablePvPGloryModeResultModel::MasterRewards() const {
  // Glory rewards are told apart by the class match's reward types.
  return RewardsOfType(GloryModeReward, ClassMatchRewardType::MASTER);
}

std::vector<ImmutableRewardModel> ImmutablePvPGloryModeResultModel::StockRewards() const {
  return RewardsOfType(GloryModeReward, ClassMatchRewardType::STOCK);
}

PvPEventResultCounts::PvPEventResultCounts(const JsonNode& node) {
  const ReadFields read(node);
  read("win_cnt_before", WinCountBefore)("win_cnt_after", WinCountAfter);
  read("play_cnt_before", PlayCountBefore)("play_cnt_after", PlayCountAfter);
  read("continuous_win_cnt_before", ContinuousWinCountBefore)("continuous_win_cnt_after", ContinuousWinCountAfter);
}

ImmutablePvPColosseumResultModel::ImmutablePvPColosseumResultModel(const JsonNode& node, const RewardReader& reader)
    : PvPEventResultCounts(node),
      PointDetails(ReadRecords<ImmutablePointDetailModel>(node["point_detail"])),
      Reward(ReadRecords<ImmutableRewardModel>(node["reward"], reader)),
      Challenge(ReadRecordIfSent<ImmutableChallengeModel>(node, "challenge", reader)) {
  const ReadFields read(node);
  read("colosseum_id", ColosseumID)("battle_cnt", BattleCount)("battle_cnt_limit", BattleCountLimit);
  read("point_before", PointBefor)("point_after", PointAfter)("flag", Flag);
  // The rows may also come as the members of an object.
  for (const JsonMember& row : node["point_detail"].Members()) PointDetails.emplace_back(row.value);
  // These are added to what the initializer list has read, so both forms end in one list.
  for (const JsonMember& row : node["reward"].Members()) Reward.emplace_back(row.value, reader);
}

ImmutablePvPCupResultModel::ImmutablePvPCupResultModel(const JsonNode& node, const RewardReader& reader)
    : PvPEventResultCounts(node),
      PointDetail(node["point_detail"]),
      Reward(ReadRecordIfSent<ImmutableRewardModel>(node, "reward", reader)) {
  const ReadFields read(node);
  read("cup_id", CupID)("ranking", Ranking)("opponent_ranking_before", OpponentRankingBefore);
  read("point_before", PointBefore)("point_after", PointAfter);
}

int ImmutablePvPCupResultModel::TotalBonus() const {
  // The ranking difference counts here, in place of the safety and relief points of the class
  // match.
  return BattleWinBonus() + BattleLoseBonus() + ContinuousWinCountBonus() + RankDiffCountBonus();
}

}  // namespace game
