/*
 * Reads the server's replies about a royal battle term and answers questions on them. The
 * constructors copy the JSON into fields once; what depends on the time takes the present time as
 * an argument. The player's grade starts from one percentage, the highest ranking over the number
 * of valid players, which Place turns into an index into the thresholds, afresh at each question.
 * The menu entry instead keeps its answers in fields, which Update refreshes.
 */
#include "game/models/modes/royal_battle.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {

// --- Rating and grades

GradeThresholdModel::GradeThresholdModel(const JsonNode& node, const GradeThresholdModel* better)
    : UpperLimitThreshold(better ? better->LowerLimitThreshold + 1 : 0) {
  // With thresholds 1, 5 and 20 the upper limits are 0, 2 and 6.
  ReadFields{node}("grade_id", GradeId)("threshold", LowerLimitThreshold);
}

RoyalBattleEloRatingModel::RoyalBattleEloRatingModel(const JsonNode& node) {
  const ReadFields read(node);
  read("royal_elo_rating", Rating)("royal_elo_rating_ranking", Ranking)("valid_user_cnt", ValidUserCount);
  read("highest_royal_elo_rating", HighestEloRating)("highest_royal_elo_rating_ranking", HighestEloRatingRanking);
  read("grade_up_highest_royal_elo_rating", GradeUpHighestEloRating);
  read("grade_down_highest_royal_elo_rating", GradeDownHighestEloRating);
  for (const JsonNode& grade : node["grade_threshold"].Items()) {
    // The new grade is complete before the vector grows, so the pointer to the last one is used
    // only while valid. Each grade builds on the one before, so the list must come best first.
    GradeThresholds.push_back({grade, GradeThresholds.empty() ? nullptr : &GradeThresholds.back()});
  }
}

// A count of zero or none gives no answer, which also prevents a division by zero. Rank 30 of 1200
// gives 2.5.
std::optional<float> RoyalBattleEloRatingModel::ProvisionalHighestPercent() const {
  if (!HighestEloRatingRanking || ValidUserCount.value_or(0) < 1) return std::nullopt;
  return static_cast<float>(*HighestEloRatingRanking) / static_cast<float>(*ValidUserCount) * 100.0f;
}

// Rounds up, so 2.5 becomes 3 and a small share does not show as 0. A ranking of 12 among 10
// players is held at 100.
std::optional<int> RoyalBattleEloRatingModel::ProvisionalHighestPercentToInt() const {
  const std::optional<float> percent = ProvisionalHighestPercent();
  if (!percent) return std::nullopt;
  return static_cast<int>(std::ceil(std::clamp(*percent, 0.0f, 100.0f)));
}

// Walks down from the best grade while the percentage lies past its lower limit. With limits 1, 5
// and 20, both 2.5 and exactly 5 stop at index 1. The last grade also takes a player without a
// percentage. An empty list gives 0, so IsMaxGrade and IsMinGrade are then both true.
int RoyalBattleEloRatingModel::Place() const {
  const std::optional<float> percent = ProvisionalHighestPercent();
  int place = 0;
  while (place + 1 < std::ssize(GradeThresholds) &&
         (!percent || static_cast<float>(GradeAt(place)->LowerLimitThreshold) < *percent)) {
    ++place;
  }
  return place;
}

// The grade above the best is the best itself, and likewise at the bottom. A negative place must
// be raised to 0 before the cast, or it would wrap and pick the last grade.
const GradeThresholdModel* RoyalBattleEloRatingModel::GradeAt(int place) const {
  if (GradeThresholds.empty()) return nullptr;
  return &GradeThresholds[std::min(static_cast<std::size_t>(std::max(place, 0)), GradeThresholds.size() - 1)];
}

// Compares limits and not addresses, so a copy of a grade is found too. Of equal limits the first
// counts.
int RoyalBattleEloRatingModel::GradeIndex(const GradeThresholdModel& grade) const {
  const auto found =
      std::ranges::find(GradeThresholds, grade.LowerLimitThreshold, &GradeThresholdModel::LowerLimitThreshold);
  return found == GradeThresholds.end() ? -1 : static_cast<int>(found - GradeThresholds.begin());
}

// UpHighestGrade gives the best grade itself when there is none above, hence the 0. The same test
// keeps an empty list from reaching a null pointer.
float RoyalBattleEloRatingModel::UpHighestGradeThreshold() const {
  return IsMaxGrade() ? 0 : static_cast<float>(UpHighestGrade()->LowerLimitThreshold);
}

// Share 0 is the better edge of the player's grade, share 1 its lower limit. Grades must exist:
// the pointer is read without a test, so callers check first.
float RoyalBattleEloRatingModel::PercentWithinGrade(float share) const {
  const float top = UpHighestGradeThreshold();
  return top + (static_cast<float>(HighestRatingGrade()->LowerLimitThreshold) - top) * share;
}

// Between limits 1 and 5, 2.5 percent gives (2.5 - 1) / 4 = 0.375. A percentage beyond the last
// limit is clamped to 1, and a grade without height gives 1 instead of dividing by zero.
std::optional<float> RoyalBattleEloRatingModel::WayThroughGrade() const {
  const std::optional<float> percent = ProvisionalHighestPercent();
  if (!percent || GradeThresholds.empty()) return std::nullopt;
  const float top = PercentWithinGrade(0), height = PercentWithinGrade(1) - top;
  return height > 0 ? std::clamp((*percent - top) / height, 0.0f, 1.0f) : 1;
}

// IsMaxGrade is asked first because it is true for an empty list, which PercentWithinGrade cannot
// take; IsMinGrade does the same below. Between limits 1 and 5 the two bounds are 1.2 and 4.8.
bool RoyalBattleEloRatingModel::IsNearUpGrade() const {
  const std::optional<float> percent = ProvisionalHighestPercent();
  return !IsMaxGrade() && percent && *percent <= PercentWithinGrade(0.05f);
}

bool RoyalBattleEloRatingModel::IsNearDownGrade() const {
  const std::optional<float> percent = ProvisionalHighestPercent();
  return !IsMinGrade() && percent && *percent >= PercentWithinGrade(0.95f);
}

// --- Stock challenges

StockChallengeModel::StockChallengeModel(const JsonNode& node, const RewardReader& reader)
    : Reward(ReadRecordIfSent<ImmutableRewardModel>(node, "reward", reader)), IsNew(node["is_new"].Value() == "1") {
  ReadFields{node}("id", Id)("text", Text)("clear_cnt", ClearCount)("cnt", Count);
}

StockChallengeInfoModel::StockChallengeInfoModel(const JsonNode& node, const RewardReader& reader)
    : Challenge(node["challenge"], reader) {
  const ReadFields read(node);
  read("to_time", ToTime)("changeable_cnt", ChangeableCount)("stock_cnt", StockCount)("empty_status", EmptyStatus);
}

StockChallengeListModel::StockChallengeListModel(const JsonNode& node, const RewardReader& reader)
    : Challenges(ReadRecords<StockChallengeModel>(node["challenge"], reader)) {
  const ReadFields read(node);
  read("to_time", ToTime)("changeable_cnt", ChangeableCount)("empty_status", EmptyStatus);
  read("total_challenge_cnt", TotalChallengeCount)("clear_challenge_cnt", ClearChallengeCount);
}

// --- The term

RoyalBattleInfoModel::RoyalBattleInfoModel(const JsonNode& node, const RewardReader& reader)
    : Status("royal_battle_status", "royal_battle_status_message", node),
      ScheduleList(node["schedule"]),
      ElementCorrections(ReadRecords<ElementCorrectionModel>(node["element_correction"])),
      Extra(node["extra"]),
      EloRating(node),
      Result(node, reader),
      StockChallenge(ReadRecordIfSent<StockChallengeInfoModel>(node, "stockchallenge", reader)),
      RoyalMedalStatus(ReadRecordIfSent<RoyalMedalShopStatusModel>(node, "royal_medal_shop")),
      banners_(BannerModel::ReadList(node["bannerlist"])) {
  const ReadFields read(node);
  read("term_id", TermId)("term_name", TermName)("date", Date)("desc_url", DescURL)("stamina", Stamina);
  read("today_game_mode", GameMode)("battle_from_time", battleFromTime_)("battle_to_time", battleToTime_);
  read("bo1_game_win_cnt", GameWinCountBO1)("bo1_game_play_cnt", GamePlayCountBO1);
  read("bo3_game_win_cnt", GameWinCountBO3)("bo3_game_play_cnt", GamePlayCountBO3);
  read("temporary_game_play_cnt", TemporaryGamePlayCount)("game_continuous_win_cnt", GameContinuousWinCount);
  read("next_battle_from_time", NextBattleFromTime);
}

// Both ends count as battle hours. GameMode itself takes no account of them.
RoyalBattleGameMode RoyalBattleInfoModel::CurrentGameMode(double now) const {
  return battleFromTime_ <= now && now <= battleToTime_ ? GameMode : RoyalBattleGameMode::NONE;
}

// Filters a copy, since a banner outside its time now may be within it at a later call.
std::vector<BannerModel> RoyalBattleInfoModel::CurrentBanners(double now) const {
  std::vector<BannerModel> current = banners_;
  std::erase_if(current, [now](const BannerModel& banner) { return !IDurationableEx::IsDuration(banner, now); });
  return current;
}

// --- Rankings and reports

RoyalBattleRankingModel::RoyalBattleRankingModel(const JsonNode& node) : RankingModel(node) {
  ReadFields{node}("game_win_cnt", GameWinCount)("royal_elo_rating", RoyalEloRating);
}

RoyalBattleRankingListModel::RoyalBattleRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<RoyalBattleRankingModel>(node["ranking"])) {}

RoyalBattleReportModel::RoyalBattleReportModel(const JsonNode& node) {
  const ReadFields read(node);
  read("term_id", TermId)("term_name", TermName)("term_battle_from_time", TermBattleFromTime);
  read("term_battle_to_time", TermBattleToTime)("term_totalize_to_time", TermTotalizeToTime);
}

bool RoyalBattleReportModel::IsBattleTerm(double now) const {
  return DateTimeUtils::IsDuration(now, TermBattleFromTime, TermBattleToTime);
}

bool RoyalBattleReportModel::IsTotalization(double now) const {
  return DateTimeUtils::IsDuration(now, TermBattleToTime, TermTotalizeToTime);
}

RoyalBattleReportListModel::RoyalBattleReportListModel(const JsonNode& node)
    : Reports(ReadRecords<RoyalBattleReportModel>(node["term_list"])) {}

RoyalBattleReportDetailModel::RoyalBattleReportDetailModel(const JsonNode& node, const RewardReader& reader)
    : RoyalBattleInfo(node, reader),
      BO1BattleRecord(ReadRecordIfSent<BattleRecordModel>(node, "bo1_battle_record")),
      BO3BattleRecord(ReadRecordIfSent<BattleRecordModel>(node, "bo3_battle_record")) {
  // Without either record the overall one stays empty, so that nothing sent is not taken for a
  // result.
  if (!BO1BattleRecord && !BO3BattleRecord) return;
  OverallBattleRecord.emplace();
  for (const auto* record : {&BO1BattleRecord, &BO3BattleRecord}) {
    if (*record) OverallBattleRecord = OverallBattleRecord->Add(**record);
  }
}

RoyalBattleResultModel::RoyalBattleResultModel(const JsonNode& node) : EloRating(node) {
  ReadFields{node}("term_id", TermId)("term_name", TermName)("grade_id", GradeId);
}

// --- What leads into it

RoyalBattleMetaModel::RoyalBattleMetaModel(const JsonNode& node, double now)
    : BattleCategoryMetaModel(BattleCategory::ROYAL_BATTLE, node, now),
      Extra(node["extra"]),
      schedules_(node["schedule"]) {
  const ReadFields read(node);
  read("how_to_unlock", HowToUnlock)("unlock_alert", UnlockAlert)("term_id", TermId)("term_name", TermName);
  read("royal_battle_status_message", StatusMessage)("today_game_mode", TodayGameMode);
  read("battle_from_time", battleFromTime_)("battle_to_time", battleToTime_);
  // Replaces the status the base class has left, so it must follow the base constructor.
  if (node["royal_battle_status"].Value() == "maintenance") BattleCategoryStatus = BattleCategoryStatus::MAINTENANCE;
}

// The base class goes first, so that the end time and prefix set here have the last word. The
// mode's display follows the schedule and not the battle hours: it can be true while
// IsInBattleTime is false.
void RoyalBattleMetaModel::Update(double now) {
  BattleCategoryMetaModel::Update(now);
  const BattleScheduleModel* current = schedules_.GetNow(now, true);
  ToTime = current ? current->ToTime : 0;
  ToTimePrefix = current ? BattleDefinition::GetRoyalBattleTermName(current->Term) : "";
  IsInBattleTime = battleFromTime_ <= now && now <= battleToTime_;
  IsDisplayGameMode = Flag != BattleFlag::LOCKED && current && !current->IsTotalization() &&
                      current->Term != BattleScheduleTerm::RESULT;
}

RoyalBattleReadyInfoModel::RoyalBattleReadyInfoModel(std::string termId, std::string date) : TermId(std::move(termId)) {
  TargetDeckKind = DeckKind::ROYAL_BATTLE;
  TargetDate = std::move(date);
}

}  // namespace game
