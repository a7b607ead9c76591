// The ranked season match and the glory mode above it: the player's standing, the seasons, rankings and reports.
// Times are the server's Unix milliseconds.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/login_user.h"
#include "game/models/selection/board_detail.h"
#include "game/models/selection/practice.h"
#include "game/models/shared/shared_records.h"

namespace game {

NAMED_ENUM(ClassCategory, UNKNOWN, BRONZE, SILVER, GOLD, PLATINUM, DIAMOND);
NAMED_ENUM(ClassMatchMode, NORMAL, PROMOTION, RANKING);
NAMED_ENUM(MatchResult, NOT_PLAYED, WIN, LOSE);  // of one battle of a series

// --- The standing

struct PromotionBattleModel {
  int BattleCount = 0, NeedWinCount = 0;
  std::optional<std::vector<MatchResult>> Progress;

  explicit PromotionBattleModel(const JsonNode& node);
};

// The wins with each type of deck, and how many make its master.
struct DeckTypeWinCount {
  int BeatDown = 0, MaxBeatDown = 0, Combo = 0, MaxCombo = 0, Control = 0, MaxControl = 0, Variety = 0, MaxVariety = 0;

  explicit DeckTypeWinCount(const JsonNode& node);
  int WinCount(DeckType type) const;  // at most the maximum
};

struct ClassMatchSeason {
  std::string Name;  // "202104"
  double BattleToTime = 0, TotalizeToTime = 0;

  explicit ClassMatchSeason(const JsonNode& node);

  static std::string CreateDisplaySeasonName(std::string_view seasonId);  // "2021.04"; "?" for one that is too short
  std::string DisplayName() const { return CreateDisplaySeasonName(Name); }
  bool IsTotalization(double now) const;
};

// Of the class match or of the glory mode.
struct ClassMatchReport {
  ClassMatchSeason Season;

  explicit ClassMatchReport(const JsonNode& node) : Season(node) {}
};
using GloryModeReport = ClassMatchReport;

struct ClassMatchStatusModel {
  ClassMatchClass CurrentClass, CurrentHighestClass, LastHighestClass;
  int ClassPoint = 0, ClassFromPoint = 0, NextClassFromPoint = 0, ClassRank = 0, ContinuousWinCount = 0;
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN, LastClassRankId = game::ClassRankId::UNKNOWN;
  std::optional<PromotionBattleModel> PromotionBattle;
  bool ExistsPromotionBattle = false;
  game::ClassMatchReport ClassMatchReport;
  game::DeckTypeWinCount DeckTypeWinCount;

  explicit ClassMatchStatusModel(const JsonNode& node);

  ClassCategory CurrentClassCategory() const;
  ClassMatchMode CurrentClassMatchMode() const;
  float NeedNextRankRatio() const;  // how far he is on the way to the next class; no number at the top
  bool IsNeedDisplayCurrentHighestClass() const { return CurrentHighestClass.Id != ClassMatchId::UNKNOWN; }
  std::string DisplayCurrentHighestClassName() const;
};

// --- The rules of a season

struct ClassMatchBattleRuleInfo {
  ElementCorrectionModel ElementCorrection;
  std::string RuleAsset, RuleText, RuleUrl;

  explicit ClassMatchBattleRuleInfo(const JsonNode& node);
};

struct ClassMatchLeaderUsageRate {
  MetaCard Card;
  float Rate = 0;

  explicit ClassMatchLeaderUsageRate(const JsonNode& node);
};

// What both modes tell of their battles.
struct IClassMatchRule {
  int DeckCost = 0, BoardId = 0;
  ClassMatchBattleRuleInfo RuleInfo;
  std::optional<std::vector<ClassMatchLeaderUsageRate>> LeaderUsageRate;  // the most used first; absent: none is kept
  std::optional<BoardDetailModel> Board;

  explicit IClassMatchRule(const JsonNode& node);
};

// --- The glory mode

struct GloryModePoint {
  int CurrentPoint = 0;
  std::optional<int> PaidPoint;  // the stake of the running challenge
  std::optional<int> HighestPoint;

  explicit GloryModePoint(const JsonNode& node);
  int ChallengePoint() const;  // what a new challenge would stake
};

struct GloryModeProgressCount {
  int Win = 0, Lose = 0;
};

struct GloryModeProgress {
  std::vector<MatchResult> Progress;
  GloryModeProgressCount Count;

  explicit GloryModeProgress(const JsonNode& array);
};

// The answer of "/glorymode/challenge".
struct GloryModeBattleChallenge {
  int PointBefore = 0, PointAfter = 0, Ranking = 0, ChallengePoint = 0;
  GloryModeProgress Progress;

  explicit GloryModeBattleChallenge(const JsonNode& node);
};

struct GloryModeInfo : IClassMatchRule {
  bool Exists;
  BattleFlag Flag = BattleFlag::UNKNOWN;
  int Ranking = 0, ContinuousWinCount = 0, Stamina = 0;
  std::optional<GloryModeProgress> Progress;
  double FromTime = 0, ToTime = 0, NextBattleFromTime = 0;
  DeckRuleModel DeckRule;
  GloryModePoint Point;
  GloryModeRankId RankId = GloryModeRankId::UNKNOWN;
  bool ExistsReport = false;

  explicit GloryModeInfo(const JsonNode& node);

  bool IsJoined() const { return Flag != BattleFlag::LOCKED; }
  bool IsChallenge() const { return Progress.has_value(); }
  BattleScheduleTerm CurrentBattleTerm() const;
  void Challenge(const GloryModeBattleChallenge& challenge);
};

// When the glory mode is previewed or explained, by the digit of its tutorial flag.
struct GloryModeTutorialSpec {
  static constexpr int FLAG_NUMBER = 73;
  // The digit's values.
  static constexpr int HINT_OF_LOCK = 1, HINT_OF_UNLOCKING = 2, COMPLETE_VALUE = 3;
  static constexpr std::string_view TITLE = "グローリーモードとは？";

  bool IsPreviewOpen, IsJoinOpen;  // as the info of the class match says
  int Value;

  std::string_view TutorialId() const { return IsJoinOpen ? "hint_glory_mode_e_release" : "hint_glory_mode_c_release"; }
  bool LockTutorialRequired() const { return Value == 0 && IsPreviewOpen; }
  bool UnlockedTutorialRequired() const { return Value < HINT_OF_UNLOCKING; }
  bool PreviewEnabled() const { return Value > 0; }
  bool AfterFirstBattleTutorialRequired(bool isAfterBattle) const {
    return isAfterBattle && Value == HINT_OF_UNLOCKING;
  }
};

// --- The answer of "/classmatch/info"

struct ClassMatchStockEvent {
  std::string EventId, BannerUrl, DescUrl;
  double FromTime = 0, ToTime = 0;

  explicit ClassMatchStockEvent(const JsonNode& node);
  BannerModel Banner() const;
};

struct ClassMatchStockReward {
  int RewardRestCount = 0;
  std::optional<std::vector<std::optional<ImmutableRewardModel>>> SpecialRewards;
  std::optional<ClassMatchStockEvent> StockEvent;

  ClassMatchStockReward(const JsonNode& node, const RewardReader& reader);
  bool StockEventExists() const { return StockEvent.has_value(); }
};

struct ClassMatchInfoModel : IClassMatchRule {
  ClassMatchStatusModel Status;
  std::string Date;  // "yyyyMMdd" in Japan
  ClassMatchStockReward StockReward;
  int ClassMatchStamina = 0;
  ImmutableBonusListModel BonusList;
  ResultMessageListModel ResultMessageList;
  bool NotificationEnabled = false, SaftyEnable = false, ReliefEnable = false;
  ImmutableRecommendEntryRuleModel RecommendRule;
  game::GloryModeInfo GloryModeInfo;

  ClassMatchInfoModel(const JsonNode& node, const RewardReader& reader);

  bool GloryModePreviewEnabled() const;  // he has reached a diamond class this season
  bool GloryModeJoinEnabled() const;     // the top one
  bool IsSameDate(double now) const;
};

namespace ClassMatchPvPReadyTypeService {

struct GloryModeState {
  bool Exists, PreviewEnabled, IsUnlockedNow, UnlockTutorialRequired, WasDiamondMaster;
};
PvPReadyType GetFirstPageType(int rememberedTopPage, const GloryModeState& glory);  // CM or GM

}  // namespace ClassMatchPvPReadyTypeService

struct ClassMatchReadyInfoModel : AbstractPvPReadyInfoModel {
  std::string ClassName;

  ClassMatchReadyInfoModel(const ClassMatchInfoModel& info, const ImmutableBonusListModel& bonusList);
};

struct GloryModeReadyInfoModel : ClassMatchReadyInfoModel {
  GloryModeProgressCount OwnProgressCount;

  GloryModeReadyInfoModel(const ClassMatchInfoModel& info, const ImmutableBonusListModel& bonusList);
};

// --- Rankings and reports

struct ClassMatchRankingModel : RankingModel {
  game::ClassRankId ClassRankId = game::ClassRankId::UNKNOWN;

  explicit ClassMatchRankingModel(const JsonNode& node);
};

struct ClassMatchRankingListModel {
  std::vector<ClassMatchRankingModel> Rankings;

  explicit ClassMatchRankingListModel(const JsonNode& node);
};

struct GloryModeRankingModel : RankingModel {
  GloryModeRankId CurrentGloryModeRankId = GloryModeRankId::UNKNOWN;

  explicit GloryModeRankingModel(const JsonNode& node);
};

struct ClassMatchReportList {
  std::vector<ClassMatchReport> Reports;

  explicit ClassMatchReportList(const JsonNode& node);
};
using GloryModeReportList = ClassMatchReportList;

struct ClassMatchReportDetail {
  ClassMatchStatusModel Status;
  BattleRecordModel BattleRecord;

  explicit ClassMatchReportDetail(const JsonNode& node) : Status(node), BattleRecord(node["battle_record"]) {}
};

struct GloryModeRankingListModel {
  std::vector<GloryModeRankingModel> Rankings;

  explicit GloryModeRankingListModel(const JsonNode& node);
};

struct GloryModeReportDetail {
  ClassMatchSeason Season;
  int Ranking = 0, ContinuousWinCount = 0;
  GloryModeRankId RankId = GloryModeRankId::UNKNOWN;
  GloryModeProgress Progress;
  GloryModePoint Point;
  BattleRecordModel BattleRecord;
  game::DeckTypeWinCount DeckTypeWinCount;

  explicit GloryModeReportDetail(const JsonNode& node);
};

// --- What the result messages tell of the last season

struct ClassMatchLastSeasonResultModel {
  bool IsMigration = false;
  std::string LastSeason;
  ClassMatchClass LastClass;
  LoginUserClassMatchStatus ClassMatchStatus;
  int LastClassPoint = 0, LastClassRank = 0, CurrStamina = 0, MaxStamina = 0, RecoverySpeed = 0;
  double FirstRecoveryTime = 0;

  explicit ClassMatchLastSeasonResultModel(const JsonNode& node);
  std::string DisplayLastSeasonName() const { return ClassMatchSeason::CreateDisplaySeasonName(LastSeason); }
};

struct GloryModeLastSeasonResultMessage {
  static constexpr std::size_t YYYYMM_LENGTH = 6;
  static constexpr std::string_view LastRankName = "グローリーマスター";

  std::string LastSeason;
  int Point = 0, Ranking = 0;
  game::GloryModeRankId GloryModeRankId = game::GloryModeRankId::UNKNOWN;

  explicit GloryModeLastSeasonResultMessage(const JsonNode& node);
  std::string DisplayLastSeasonName() const;
};

// Its entry in the versus menu.
class ClassMatchMetaModel : public BattleCategoryMetaModel {
 public:
  ClassMatchMetaModel(const JsonNode& node, double now);

  ClassMatchReport SeasonReport;
  std::optional<ClassMatchStockEvent> StockEvent;
  bool IsDisplayStockEvent = false;

  bool IsTotalization() const { return SeasonReport.Season.IsTotalization(currentTime_); }
  bool IsAfterTotalization() const { return currentTime_ >= SeasonReport.Season.TotalizeToTime; }
  void Update(double now) override;
};

}  // namespace game
