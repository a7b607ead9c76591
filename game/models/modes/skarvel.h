// The championship: seasons of a qualifying term, three rounds, totalization and result. Times are the server's Unix
// milliseconds.
#pragma once

#include "game/definitions/battles/skarvel_season.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/selection/rankings.h"
#include "game/models/shared/mission.h"

namespace game {

// Adds only lookups to the general schedule list and holds no data of its own.
class SkarvelScheduleListModel : public BattleScheduleListModel {
 public:
  using BattleScheduleListModel::BattleScheduleListModel;

  std::string GetSkarvelTermTitle(double now) const;
  Found GetRoundFirstBattle(int round) const;
};

struct SkarvelWinCountModel {
  // Index 0 is round 1.
  std::vector<int> Counts;  // of each round

  explicit SkarvelWinCountModel(const JsonNode& node);
  int Total() const;
};

// --- The terms of a season

struct SkarvelMissionModel {
  // Empty when the mission was sent without a button.
  std::optional<ButtonLinkInfo> ButtonInfo;
  ImmutableMissionModel MissionInfo;
  int RewardPoint = 0;

  SkarvelMissionModel(const JsonNode& node, const RewardReader& reader);
};

struct SkarvelQualifyingModel {
  std::vector<SkarvelMissionModel> Missions;

  SkarvelQualifyingModel(const JsonNode& node, const RewardReader& reader);
};

// What the three rounds have in common, so that code such as SkarvelRoundReadyInfoModel can work
// with a round without knowing which it is. The constructor is protected: a round is made only
// through a derived type, which fixes its number and kinds.
struct AbstractSkarvelRoundModel {
  // Also makes the type polymorphic, which the dynamic_cast in SkarvelRoundReadyInfoModel needs.
  virtual ~AbstractSkarvelRoundModel() = default;

  int No;
  DeckKind TargetDeckKind;
  PvPReadyType TargetPvPReadyType;
  DeckRuleModel DeckRule;
  int Stamina = 0, BattleCountLimit = 0, PlayCount = 0;
  std::int64_t ContinuousWinCount = 0;

  // A limit of 5 with 3 played leaves 2. The difference isn't clamped at 0.
  int GetBattleRestCount() const { return BattleCountLimit - PlayCount; }

 protected:
  AbstractSkarvelRoundModel(const JsonNode& node, int no, DeckKind deckKind, PvPReadyType readyType);
};

// By the rules of the class match.
struct SkarvelRound1Model : AbstractSkarvelRoundModel {
  std::string Data;  // the date
  ElementCorrectionModel ElementCorrection;

  explicit SkarvelRound1Model(const JsonNode& node);
};

// The cup of a month.
struct SkarvelRound2Model : AbstractSkarvelRoundModel {
  std::string CupId, CupName, DescURL;
  std::vector<ImmutableDeckCostCutModel> DeckCostCuts;
  // Kept whole beside the sound names that are copied out of it.
  JsonNode Extra;
  std::string EventPageBgm, BattleBgm, WinBgm, LoseBgm, StageSelectClick;

  explicit SkarvelRound2Model(const JsonNode& node);
  std::string GetDateText() const;  // "2024年 5月"
};

// By the rules of the royal battle: its counts are those of series.
struct SkarvelRound3Model : AbstractSkarvelRoundModel {
  std::string DescURL;
  std::vector<ElementCorrectionModel> ElementCorrections;

  explicit SkarvelRound3Model(const JsonNode& node);
};

struct SkarvelSeasonRankerModel : TopRankingModel {
  SkarvelTitleId CurrentSkarvelTitleId = SkarvelTitleId::UNKNOWN;

  explicit SkarvelSeasonRankerModel(const JsonNode& node);
};

struct SkarvelSeasonResultModel {
  std::vector<SkarvelSeasonRankerModel> Champions;

  explicit SkarvelSeasonResultModel(const JsonNode& node);
};

// With the player's standing in it. Only the record of its current term is there; the totalization has none.
struct SkarvelSeasonModel {
  // Its ToTime decides whether the season still appears in a SkarvelSeasonContext.
  SkarvelModel BaseInfo;
  SkarvelScheduleListModel ScheduleList;
  // The threshold opens the rounds, while the maximum only scales the progress bar; the two are
  // separate values from the server.
  std::int64_t Point = 0, QualifyingPointThreshold = 0, QualifyingMaxPoint = 0, Ranking = 0;
  SkarvelWinCountModel RoundsWinCountList;
  JsonNode Extra;
  std::string DescURL;
  // Tells which of the records below to look at. Check it, or the record itself, before use, as
  // the others are empty or null.
  SkarvelTerm Term = SkarvelTerm::UNKNOWN;
  std::optional<SkarvelQualifyingModel> Qualifying;
  // Rounds are shared so that a SkarvelRoundReadyInfoModel can hold one on its own, even after the
  // season is gone.
  std::shared_ptr<SkarvelRound1Model> Round1;
  std::shared_ptr<SkarvelRound2Model> Round2;
  std::shared_ptr<SkarvelRound3Model> Round3;
  std::optional<SkarvelSeasonResultModel> Result;

  SkarvelSeasonModel(const JsonNode& node, const RewardReader& reader);

  std::int64_t RestQualifyingNeedPoint() const;
  // Open as soon as nothing is missing: a threshold of 1000 is met by exactly 1000 points.
  bool CanRoundEntry() const { return RestQualifyingNeedPoint() < 1; }
  float GetQualifyingProgress(std::int64_t point) const;  // from 0 to 1
};

// The seasons that have a tab at one moment.
struct SkarvelSeasonContext {
  double CurrentTime = 0;
  // Shared with SkarvelInfoModel, so a context stays usable after that model is replaced.
  std::vector<std::shared_ptr<const SkarvelSeasonModel>> Seasons;
  // These point into the schedule of the season at the same index and don't own it. They stay
  // valid only while that season is held, so don't keep one longer than the context.
  std::vector<const BattleScheduleModel*> BattleSchedules;  // the current term of each, or null
};

// The answer of "/skarvel/info".
class SkarvelInfoModel {
 public:
  SkarvelInfoModel(const JsonNode& node, const RewardReader& reader);

  ResultMessageListModel Result;

  SkarvelSeasonContext GetSeasonContext(double now) const;

 private:
  // Holds ended seasons too; GetSeasonContext filters them by the moment it's given.
  std::vector<std::shared_ptr<const SkarvelSeasonModel>> seasons_;
};

// --- Portal, rankings and reports

struct SkarvelPortalBannerModel {
  std::string Id, BannerAsset, Link;
  double FromTime = 0;

  explicit SkarvelPortalBannerModel(const JsonNode& node);
};

// The season's fields are at the top level of the answer, beside the rankings and banners.
struct SkarvelPortalModel {
  std::string TopTieText;
  SkarvelSeasonModel SkarvelSeason;
  std::vector<TopRankingModel> TopRankings;
  std::vector<SkarvelPortalBannerModel> Banners;

  SkarvelPortalModel(const JsonNode& node, const RewardReader& reader);
};

using SkarvelRankingModel = TopRankingModel;

struct SkarvelRankingListModel {
  int MyRanking = -1;
  std::vector<SkarvelRankingModel> Rankings;

  explicit SkarvelRankingListModel(const JsonNode& node);
};

struct SkarvelReportModel {
  std::string Season, DisplaySeasonName;
  // Each is the end of one term and the start of the next, so three times describe the whole
  // course.
  double SeasonQualifyingToTime = 0, SeasonBattleToTime = 0, SeasonTotalizeToTime = 0;

  explicit SkarvelReportModel(const JsonNode& node);

  bool IsQualifyingTerm(double now) const { return now < SeasonQualifyingToTime; }
  bool IsBattleTerm(double now) const;
  bool IsTotalization(double now) const;
  // Strict, as is IsQualifyingTerm: at exactly SeasonTotalizeToTime it's still false, one
  // millisecond later true.
  bool IsTotalizationFinished(double now) const { return SeasonTotalizeToTime < now; }
};

struct SkarvelReportListModel {
  std::vector<SkarvelReportModel> Reports;

  explicit SkarvelReportListModel(const JsonNode& node);
};

struct SkarvelReportDetailModel {
  SkarvelSeasonModel SkarvelSeason;
  // The first three are sent, the overall one is added up from them and exists only if the first
  // does.
  std::optional<BattleRecordModel> Round1BattleRecord, Round2BattleRecord, Round3BattleRecord, OverallBattleRecord;
  bool IsRoyalBattleRule;  // of the third round

  SkarvelReportDetailModel(const JsonNode& node, const RewardReader& reader);

  // Goes by the record of the first round, not by points as the season's method of the same name
  // does.
  bool CanRoundEntry() const { return Round1BattleRecord.has_value(); }
  bool IsRoundStarted(int round, double now) const;
};

// How the player has finished a season, or its qualifying term.
struct SkarvelResultModel {
  // The member has the name of its type, so the type must be written with its namespace.
  game::SkarvelTitleId SkarvelTitleId = game::SkarvelTitleId::UNKNOWN;
  std::int64_t Ranking = 0, Point = 0;
  std::string SkarvelSeason, SeasonYear, SeasonName;
  std::vector<ResultMessageModel> Messages;
  // Comes from the caller and not from the answer.
  bool IsQualifying;

  SkarvelResultModel(bool isQualifying, const JsonNode& node, const RewardReader& reader);
};

struct SkarvelSeasonSummaryModel {
  std::vector<SkarvelSeasonRankerModel> TopRankings;
  std::string TopTieText, SummaryText;

  explicit SkarvelSeasonSummaryModel(const JsonNode& node);
};

struct SkarvelSeasonIdModel {
  std::string Id;  // "20241"

  std::string SeasonLongName() const;  // "2024 1stシーズン"
};

// --- In the menus

class SkarvelMetaModel : public BattleCategoryMetaModel {
 public:
  SkarvelMetaModel(const JsonNode& node, double now);

  SkarvelModel Skarvel;
  JsonNode Extra;

  void Update(double now) override;
  // Like the other answers that use Current(), it holds for the time of the last Update; IsExpired
  // alone takes its own moment.
  bool RoundExists() const { return Current() && Current()->ExistsRound(); }
  std::string_view SkarvelTermName() const;
  bool IsSkarvelMainRace() const;
  bool IsExpired(double now) const;
  std::string StatusMessage() const;

 private:
  // Looked up on each call and not stored, so it can change, or become null, after an Update.
  const BattleScheduleModel* Current() const { return schedules_.GetNow(currentTime_, true); }
  std::string QualifyingMessage(const BattleScheduleModel& term) const;

  BattleScheduleListModel schedules_;
};

struct TopInfoSkarvelModel {
  // The -1 lies before every present-day time, so an unset start counts as already passed.
  double InfoUpdateTime = -1, Round1PreparationFromTime = -1, TotalizationFromTime = -1;

  explicit TopInfoSkarvelModel(const JsonNode& node);
  BattleScheduleTerm GetLabelTerm(double now) const;  // QUALIFYING, BATTLE or UNKNOWN
};

// Hands a round to the battle preparation in the form of the general ready info. The season, deck
// kind and element correction are copied into fields of the base, while the round itself stays
// reachable for the rest.
class SkarvelRoundReadyInfoModel : public IPvPGameReadyInfo {
 public:
  SkarvelRoundReadyInfoModel(std::shared_ptr<const AbstractSkarvelRoundModel> round, std::string seasonId,
                             double expireToTime);

  std::shared_ptr<const AbstractSkarvelRoundModel> SkarvelRound;

  bool IsExpired(double now) const;  // the last day of the term is over

 private:
  double expireToTime_;
};

}  // namespace game
