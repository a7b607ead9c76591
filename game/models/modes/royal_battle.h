// A term of the royal battle: rating and grades, stock challenges, and its entry in the versus menu. Times are the
// server's Unix milliseconds.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/user.h"
#include "game/models/selection/practice.h"
#include "game/models/shared/shared_records.h"
#include "game/models/shop/royal_medal_status.h"

namespace game {

// A grade covers the players between two percentages, counted from the top.
struct GradeThresholdModel {
  std::string GradeId;
  int LowerLimitThreshold = 0, UpperLimitThreshold = 0;

  GradeThresholdModel(const JsonNode& node, const GradeThresholdModel* better);
};

// The grades are null where the server has sent none. A percentage beyond them all has the lowest.
struct RoyalBattleEloRatingModel {
  std::optional<int> Rating, Ranking, HighestEloRating, HighestEloRatingRanking, ValidUserCount;
  std::optional<int> GradeUpHighestEloRating, GradeDownHighestEloRating;
  std::vector<GradeThresholdModel> GradeThresholds;  // the best first

  explicit RoyalBattleEloRatingModel(const JsonNode& node);

  bool HasRate() const { return Rating.has_value(); }
  std::optional<float> ProvisionalHighestPercent() const;  // none without ranked players
  std::optional<int> ProvisionalHighestPercentToInt() const;

  const GradeThresholdModel* HighestRatingGrade() const { return GradeAt(Place()); }
  const GradeThresholdModel* UpHighestGrade() const { return GradeAt(Place() - 1); }
  const GradeThresholdModel* DownHighestGrade() const { return GradeAt(Place() + 1); }
  int GradeIndex(const GradeThresholdModel& grade) const;  // by its threshold; -1: none
  bool IsMaxGrade() const { return Place() == 0; }
  bool IsMinGrade() const { return Place() + 1 >= std::ssize(GradeThresholds); }
  float UpHighestGradeThreshold() const;
  std::optional<float> WayThroughGrade() const;  // from 0 at its best place to 1 at its last
  bool IsNearUpGrade() const;
  bool IsNearDownGrade() const;

 private:
  int Place() const;
  const GradeThresholdModel* GradeAt(int place) const;  // the nearest
  float PercentWithinGrade(float share) const;
};

NAMED_ENUM(ChallengeEmptyStatus, UNKNOWN, TERM_ALL_CLEARED, CHALLENGABLE_ALL_CLEARED);

struct StockChallengeModel {
  int Id = 0, ClearCount = 0, Count = 0;
  std::string Text;
  std::optional<ImmutableRewardModel> Reward;
  bool IsNew;

  StockChallengeModel(const JsonNode& node, const RewardReader& reader);
  void MarkAsRead() { IsNew = false; }
};

struct StockChallengeInfoModel {
  double ToTime = 0;
  int ChangeableCount = 0, StockCount = 0;
  StockChallengeModel Challenge;  // that the top shows
  ChallengeEmptyStatus EmptyStatus = ChallengeEmptyStatus::UNKNOWN;

  StockChallengeInfoModel(const JsonNode& node, const RewardReader& reader);
};

// The answer of "/royalbattle/stockchallenge/list".
struct StockChallengeListModel {
  double ToTime = 0;
  int ChangeableCount = 0, TotalChallengeCount = 0, ClearChallengeCount = 0;
  ChallengeEmptyStatus EmptyStatus = ChallengeEmptyStatus::UNKNOWN;
  std::vector<StockChallengeModel> Challenges;

  StockChallengeListModel(const JsonNode& node, const RewardReader& reader);
};

// The answer of "/royalbattle/info".
class RoyalBattleInfoModel {
 public:
  RoyalBattleInfoModel(const JsonNode& node, const RewardReader& reader);

  StatusModel Status;
  std::string TermId, TermName, Date, DescURL;
  BattleScheduleListModel ScheduleList;
  std::vector<ElementCorrectionModel> ElementCorrections;
  int Stamina = 0;
  JsonNode Extra;
  int GameWinCountBO1 = 0, GamePlayCountBO1 = 0, GameWinCountBO3 = 0, GamePlayCountBO3 = 0;
  int TemporaryGamePlayCount = 0, GameContinuousWinCount = 0;
  RoyalBattleEloRatingModel EloRating;
  ResultMessageListModel Result;
  RoyalBattleGameMode GameMode = RoyalBattleGameMode::NONE;
  std::optional<StockChallengeInfoModel> StockChallenge;
  double NextBattleFromTime = 0;
  std::optional<RoyalMedalShopStatusModel> RoyalMedalStatus;

  int TotalGamePlayCount() const { return GamePlayCountBO1 + GamePlayCountBO3; }
  int TemporaryGameRemainingCount() const { return TemporaryGamePlayCount - TotalGamePlayCount(); }
  bool IsTemporaryGame() const { return TemporaryGameRemainingCount() > 0; }
  bool IsDisplayRatingBorder() const { return !IsTemporaryGame() && EloRating.ValidUserCount > 99; }
  RoyalBattleGameMode CurrentGameMode(double now) const;  // NONE outside the hours of battle
  bool HasNextBttle() const { return NextBattleFromTime > 0; }
  std::vector<BannerModel> CurrentBanners(double now) const;

 private:
  double battleFromTime_ = 0, battleToTime_ = 0;
  std::vector<BannerModel> banners_;
};

// --- Rankings and reports

struct RoyalBattleRankingModel : RankingModel {
  std::optional<std::int64_t> GameWinCount;
  int RoyalEloRating = 0;

  explicit RoyalBattleRankingModel(const JsonNode& node);
};

struct RoyalBattleRankingListModel {
  std::vector<RoyalBattleRankingModel> Rankings;

  explicit RoyalBattleRankingListModel(const JsonNode& node);
};

// A term that can be looked back on.
struct RoyalBattleReportModel {
  std::string TermId, TermName;
  double TermBattleFromTime = 0, TermBattleToTime = 0, TermTotalizeToTime = 0;

  explicit RoyalBattleReportModel(const JsonNode& node);

  bool IsBattleTerm(double now) const;
  bool IsTotalization(double now) const;
  bool IsTotalizationFinished(double now) const { return TermTotalizeToTime < now; }
};

struct RoyalBattleReportListModel {
  std::vector<RoyalBattleReportModel> Reports;

  explicit RoyalBattleReportListModel(const JsonNode& node);
};

struct RoyalBattleReportDetailModel {
  RoyalBattleInfoModel RoyalBattleInfo;
  std::optional<BattleRecordModel> BO1BattleRecord, BO3BattleRecord, OverallBattleRecord;

  RoyalBattleReportDetailModel(const JsonNode& node, const RewardReader& reader);
};

// How the player has finished a term.
struct RoyalBattleResultModel {
  std::string TermId, TermName, GradeId;
  RoyalBattleEloRatingModel EloRating;

  explicit RoyalBattleResultModel(const JsonNode& node);
};

// --- What leads into it

class RoyalBattleMetaModel : public BattleCategoryMetaModel {
 public:
  RoyalBattleMetaModel(const JsonNode& node, double now);

  std::string TermId, TermName, StatusMessage;
  JsonNode Extra;
  RoyalBattleGameMode TodayGameMode = RoyalBattleGameMode::NONE;
  bool IsDisplayGameMode = false, IsInBattleTime = false;

  bool ScheduleExists() const { return schedules_.HasSchedules(); }
  void Update(double now) override;

 private:
  BattleScheduleListModel schedules_;
  double battleFromTime_ = 0, battleToTime_ = 0;
};

// Of a battle that is one of a series. The ready room fills it.
struct IPvPGameReadyInfo : AbstractPvPReadyInfoModel {
  int DeckGroupNo = 0;
  std::string GameToken;
};

struct RoyalBattleReadyInfoModel : IPvPGameReadyInfo {
  std::string TermId;

  RoyalBattleReadyInfoModel(std::string termId, std::string date);
};

}  // namespace game
