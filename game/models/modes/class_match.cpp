/*
 * Reads the server's answers about the class match and the glory mode into models, and derives
 * from them what is shown: mode, class category, progress, stake and texts. ClassMatchInfoModel
 * hands one node to several members, each taking its own fields, while the glory mode sits in a
 * child node. From that model the two ready-info models are built, the glory one overwriting part
 * of what the class match one set. A challenge's answer is folded into GloryModeInfo in place.
 * ClassMatchMetaModel depends on the time and needs Update to move its shown period on.
 */
#include "game/models/modes/class_match.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

constexpr int MIN_GLORY_STAKE = 25, MAX_GLORY_STAKE = 100;
constexpr int GLORY_MODE_PAGE = 2;

// Keeps the order and length of the array, so a result's index is its place in the series. A text
// other than "win" or "lose" becomes NOT_PLAYED instead of being dropped, which would shift the
// later results.
std::vector<MatchResult> ReadMatchResults(const JsonNode& array) {
  std::vector<MatchResult> results;
  for (const JsonNode& item : array.Items()) {
    const std::string_view name = item.Value();
    results.push_back(name == "win" ? MatchResult::WIN : name == "lose" ? MatchResult::LOSE : MatchResult::NOT_PLAYED);
  }
  return results;
}

}  // namespace

// --- The standing

PromotionBattleModel::PromotionBattleModel(const JsonNode& node) {
  ReadFields{node}("battle_cnt", BattleCount)("need_win_cnt", NeedWinCount);
  // Left absent when the server sends no progress, which CurrentClassMatchMode takes to mean that
  // no promotion series is running.
  if (ReadFields::IsSent(node, "progress")) Progress = ReadMatchResults(node["progress"]);
}

DeckTypeWinCount::DeckTypeWinCount(const JsonNode& node) {
  const ReadFields read(node);
  read("beat_down", BeatDown)("max_beat_down", MaxBeatDown)("combo", Combo)("max_combo", MaxCombo);
  read("control", Control)("max_control", MaxControl)("variety", Variety)("max_variety", MaxVariety);
}

// Caps the count at the number that makes a master, so 12 wins of 10 count as 10. DECK is the type
// that the server's "variety" fields belong to; a type without a counter gives 0.
int DeckTypeWinCount::WinCount(DeckType type) const {
  switch (type) {
    case DeckType::COMBINATION:
      return std::min(Combo, MaxCombo);
    case DeckType::CONTROL:
      return std::min(Control, MaxControl);
    case DeckType::BEATDOWN:
      return std::min(BeatDown, MaxBeatDown);
    case DeckType::DECK:
      return std::min(Variety, MaxVariety);
    default:
      return 0;
  }
}

ClassMatchSeason::ClassMatchSeason(const JsonNode& node) {
  ReadFields{node}("season", Name)("season_battle_to_time", BattleToTime)("season_totalize_to_time", TotalizeToTime);
}

std::string ClassMatchSeason::CreateDisplaySeasonName(std::string_view seasonId) {
  // Lengths and cuts are in UTF-16 units, and the check ensures that there are four to cut off for
  // the year.
  if (Utf16Length(seasonId) < 4) return "?";
  return Format("{0}.{1}", {Utf16Cut(seasonId, 0, 4), Utf16Cut(seasonId, 4)});
}

bool ClassMatchSeason::IsTotalization(double now) const {
  return DateTimeUtils::IsDuration(now, BattleToTime, TotalizeToTime);
}

// The report and the deck counts get this same node, since their fields lie beside the class
// fields and not in a child node.
ClassMatchStatusModel::ClassMatchStatusModel(const JsonNode& node)
    : CurrentClass(ClassMatchClass::Read(node, "class")),
      CurrentHighestClass(ClassMatchClass::Read(node, "curr_highest_class")),
      LastHighestClass(ClassMatchClass::Read(node, "last_highest_class")),
      PromotionBattle(ReadRecordIfSent<PromotionBattleModel>(node, "promotion_battle")),
      ClassMatchReport(node),
      DeckTypeWinCount(node) {
  const ReadFields read(node);
  read("class_point", ClassPoint)("class_from_point", ClassFromPoint)("next_class_from_point", NextClassFromPoint);
  read("class_rank", ClassRank)("class_rank_id", ClassRankId)("last_class_rank_id", LastClassRankId);
  read("continuous_win_cnt", ContinuousWinCount)("exists_promotion_battle", ExistsPromotionBattle);
}

// Relies on ClassMatchId listing four classes in a row for each category from BR_3 to DI_0, and on
// ClassCategory having the same order. The fifth id after BR_3 has step 5, and 5 / 4 = 1 leads one
// past BRONZE, to SILVER. Inserting an id or a category breaks this arithmetic. Classes outside
// the range are UNKNOWN.
ClassCategory ClassMatchStatusModel::CurrentClassCategory() const {
  constexpr int CLASSES_IN_CATEGORY = 4;
  if (CurrentClass.Id < ClassMatchId::BR_3 || CurrentClass.Id > ClassMatchId::DI_0) return ClassCategory::UNKNOWN;
  const int step = static_cast<int>(CurrentClass.Id) - static_cast<int>(ClassMatchId::BR_3);
  return static_cast<ClassCategory>(static_cast<int>(ClassCategory::BRONZE) + step / CLASSES_IN_CATEGORY);
}

ClassMatchMode ClassMatchStatusModel::CurrentClassMatchMode() const {
  // Tested before the promotion, so a diamond master is in RANKING whatever promotion data came
  // with the status.
  if (DisplayTitleDefinition::IsDiamondMaster(CurrentClass.Id)) return ClassMatchMode::RANKING;
  return PromotionBattle && PromotionBattle->Progress ? ClassMatchMode::PROMOTION : ClassMatchMode::NORMAL;
}

// The share of the span between two classes: from 1000 to 2000, a ClassPoint of 1250 gives 0.25.
// Points below the start of the class count as 0, but nothing caps the ratio at 1.
float ClassMatchStatusModel::NeedNextRankRatio() const {
  return static_cast<float>(std::max(ClassPoint - ClassFromPoint, 0)) /
         static_cast<float>(NextClassFromPoint - ClassFromPoint);
}

std::string ClassMatchStatusModel::DisplayCurrentHighestClassName() const {
  return IsNeedDisplayCurrentHighestClass() ? CurrentHighestClass.Name : "";
}

// --- The rules of a season

ClassMatchBattleRuleInfo::ClassMatchBattleRuleInfo(const JsonNode& node) : ElementCorrection(node) {
  ReadFields{node}("rule_asset", RuleAsset)("rule_text", RuleText)("rule_url", RuleUrl);
}

ClassMatchLeaderUsageRate::ClassMatchLeaderUsageRate(const JsonNode& node) : Card(MetaCardModel::FromMaster(node)) {
  ReadFields{node}("rate", Rate);
}

IClassMatchRule::IClassMatchRule(const JsonNode& node) : RuleInfo(node["element_correction"]) {
  ReadFields{node}("deck_cost", DeckCost)("board_id", BoardId);
  // A list that was sent but is empty stays apart from one that was not sent, which leaves the
  // optional absent.
  if (ReadFields::IsSent(node, "leader_usage_rate")) {
    LeaderUsageRate = ReadRecords<ClassMatchLeaderUsageRate>(node["leader_usage_rate"]);
    // The negated rate puts the highest first, and equal rates go by ascending ReferenceNo. Rates
    // 0.3 (no. 5), 0.3 (no. 2) and 0.5 (no. 9) end up as no. 9, 2, 5.
    std::ranges::stable_sort(*LeaderUsageRate, {},
                             [](const auto& usage) { return std::pair(-usage.Rate, usage.Card->ReferenceNo); });
  }
  // Takes the first board of the array; an empty array leaves Board absent.
  if (const auto boards = node["board"].Items(); !boards.empty()) Board.emplace(boards.front());
}

// --- The glory mode

GloryModePoint::GloryModePoint(const JsonNode& node) {
  ReadFields{node}("glory_point", CurrentPoint)("challenge_point", PaidPoint)("highest_glory_point", HighestPoint);
}

// The stake follows the points the player holds, within the two limits: 10 points stake 25, 60
// stake 60 and 250 stake 100.
int GloryModePoint::ChallengePoint() const {
  return std::clamp(CurrentPoint, MIN_GLORY_STAKE, MAX_GLORY_STAKE);
}

// Count is computed from the Progress member, so Progress has to stay declared before Count in the
// struct, as members are initialized in that order. Battles not played yet are in neither number.
GloryModeProgress::GloryModeProgress(const JsonNode& array)
    : Progress(ReadMatchResults(array)),
      Count{static_cast<int>(std::ranges::count(Progress, MatchResult::WIN)),
            static_cast<int>(std::ranges::count(Progress, MatchResult::LOSE))} {}

GloryModeBattleChallenge::GloryModeBattleChallenge(const JsonNode& node) : Progress(node["progress"]) {
  const ReadFields read(node);
  read("glory_point_before", PointBefore)("glory_point_after", PointAfter);
  read("ranking", Ranking)("challenge_point", ChallengePoint);
}

GloryModeInfo::GloryModeInfo(const JsonNode& node)
    : IClassMatchRule(node),
      Exists(node.Kind() == JsonKind::Object),
      Progress(ReadRecordIfSent<GloryModeProgress>(node, "progress")),
      DeckRule(node, DeckKind::GLORY_MODE),
      Point(node) {
  const ReadFields read(node);
  read("flag", Flag)("ranking", Ranking)("continuous_win_cnt", ContinuousWinCount)("glory_mode_stamina", Stamina);
  read("battle_from_time", FromTime)("battle_to_time", ToTime)("next_battle_from_time", NextBattleFromTime);
  read("glory_mode_rank_id", RankId)("exists_report", ExistsReport);
  // Replaces the cost that IClassMatchRule read from the same node, so that it agrees with the
  // deck rule.
  DeckCost = DeckRule.DeckCost;
}

BattleScheduleTerm GloryModeInfo::CurrentBattleTerm() const {
  // A start time of 0, the initial value, means that no battle term is on.
  return FromTime > 0 ? BattleScheduleTerm::BATTLE : BattleScheduleTerm::TRUCE;
}

// Brings the info up to date from the answer to a challenge. Setting Progress makes IsChallenge
// true, and the stake becomes PaidPoint while CurrentPoint takes the points after it. The other
// fields, Stamina among them, stay as they were.
void GloryModeInfo::Challenge(const GloryModeBattleChallenge& challenge) {
  Progress = challenge.Progress;
  Ranking = challenge.Ranking;
  Point.CurrentPoint = challenge.PointAfter;
  Point.PaidPoint = challenge.ChallengePoint;
}

// --- The answer of "/classmatch/info"

ClassMatchStockEvent::ClassMatchStockEvent(const JsonNode& node) {
  const ReadFields read(node);
  read("event_id", EventId)("banner_url", BannerUrl)("desc_url", DescUrl)("from_time", FromTime)("to_time", ToTime);
}

BannerModel ClassMatchStockEvent::Banner() const {
  return {.BannerUrl = BannerUrl, .Link = DescUrl, .FromTime = FromTime, .ToTime = ToTime};
}

ClassMatchStockReward::ClassMatchStockReward(const JsonNode& node, const RewardReader& reader)
    : StockEvent(ReadRecordIfSent<ClassMatchStockEvent>(node, "stock_event")) {
  ReadFields{node}("stock_reward", RewardRestCount);
  if (!ReadFields::IsSent(node, "stock_special_reward")) return;
  SpecialRewards.emplace();
  for (const JsonNode& reward : node["stock_special_reward"].Items()) {
    SpecialRewards->emplace_back();
    // A null in the array keeps its place as an empty entry, so positions still match the
    // server's: null followed by a reward gives two entries, the first without a value.
    if (reward.Kind() != JsonKind::Null) SpecialRewards->back().emplace(reward, reader);
  }
}

ClassMatchInfoModel::ClassMatchInfoModel(const JsonNode& node, const RewardReader& reader)
    : IClassMatchRule(node),
      Status(node),
      StockReward(node, reader),
      BonusList(reader.Now, node["bonus"]),
      ResultMessageList(node, reader),
      RecommendRule(node),
      GloryModeInfo(node["glory_mode"]) {
  const ReadFields read(node);
  read("date", Date)("class_match_stamina", ClassMatchStamina)("notification", NotificationEnabled);
  read("safty_enable", SaftyEnable)("relief_enable", ReliefEnable);
}

bool ClassMatchInfoModel::GloryModePreviewEnabled() const {
  // Judged by the highest class and not the current one, so dropping to a lower class doesn't take
  // the preview away. The comparison needs ClassMatchId to be in ascending order.
  return GloryModeInfo.Exists && Status.CurrentHighestClass.Id >= ClassMatchId::DI_3;
}

bool ClassMatchInfoModel::GloryModeJoinEnabled() const {
  return GloryModeInfo.Exists && DisplayTitleDefinition::IsDiamondMaster(Status.CurrentHighestClass.Id);
}

bool ClassMatchInfoModel::IsSameDate(double now) const {
  // Compares calendar days in Japan as texts, so two moments a minute apart but on either side of
  // midnight there are different dates.
  return DateTimeUtils::ToJapaneaseDateTime(now).Format("yyyyMMdd") == Date;
}

// Opens the glory mode if it was the remembered page, exists and is previewed. A mode unlocked
// just now that still needs its tutorial, or whose player was a diamond master, sends him to the
// class match page instead, even if page 2 was remembered.
PvPReadyType ClassMatchPvPReadyTypeService::GetFirstPageType(int rememberedTopPage, const GloryModeState& glory) {
  const bool isToBeIntroduced = glory.IsUnlockedNow && (glory.UnlockTutorialRequired || glory.WasDiamondMaster);
  const bool isGlory = rememberedTopPage == GLORY_MODE_PAGE && glory.Exists && glory.PreviewEnabled;
  return isGlory && !isToBeIntroduced ? PvPReadyType::GM : PvPReadyType::CM;
}

ClassMatchReadyInfoModel::ClassMatchReadyInfoModel(const ClassMatchInfoModel& info,
                                                   const ImmutableBonusListModel& bonusList)
    : ClassName(info.Status.CurrentClass.Name) {
  // Comes from the argument; the BonusList inside `info` is not used here.
  BonusList = bonusList;
  ElementCorrection = info.RuleInfo.ElementCorrection;
  TargetSeason = info.Status.ClassMatchReport.Season.Name;
  TargetDate = info.Date;
  BoardId = NumberText(info.BoardId);
  TargetDeckKind = DeckKind::CLASS_MATCH;
}

// The base first fills in everything for the class match; the body then replaces the correction,
// board and deck kind. Class name, season, date and bonuses remain those of the class match.
GloryModeReadyInfoModel::GloryModeReadyInfoModel(const ClassMatchInfoModel& info,
                                                 const ImmutableBonusListModel& bonusList)
    : ClassMatchReadyInfoModel(info, bonusList) {
  const GloryModeInfo& glory = info.GloryModeInfo;
  ElementCorrection = glory.RuleInfo.ElementCorrection;
  BoardId = NumberText(glory.BoardId);
  TargetDeckKind = DeckKind::GLORY_MODE;
  // Without a running challenge the count stays at 0 wins and 0 losses.
  if (glory.Progress) OwnProgressCount = glory.Progress->Count;
}

// --- Rankings and reports

ClassMatchRankingModel::ClassMatchRankingModel(const JsonNode& node) : RankingModel(node) {
  // Clears whatever the base constructor left in Point, so that its value here comes from
  // "class_point".
  Point = 0;
  ReadFields{node}("class_point", Point)("class_rank_id", ClassRankId);
}

ClassMatchRankingListModel::ClassMatchRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<ClassMatchRankingModel>(node["ranking"])) {}

GloryModeRankingModel::GloryModeRankingModel(const JsonNode& node) : RankingModel(node) {
  ReadFields{node}("curr_glory_mode_rank_id", CurrentGloryModeRankId);
}

GloryModeRankingListModel::GloryModeRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<GloryModeRankingModel>(node["ranking"])) {}

ClassMatchReportList::ClassMatchReportList(const JsonNode& node)
    : Reports(ReadRecords<ClassMatchReport>(node["season_list"])) {}

GloryModeReportDetail::GloryModeReportDetail(const JsonNode& node)
    : Season(node),
      Progress(node["progress"]),
      Point(node),
      BattleRecord(node["battle_record"]),
      DeckTypeWinCount(node) {
  ReadFields{node}("ranking", Ranking)("glory_mode_rank_id", RankId)("continuous_win_cnt", ContinuousWinCount);
}

ClassMatchLastSeasonResultModel::ClassMatchLastSeasonResultModel(const JsonNode& node)
    : LastClass(ClassMatchClass::Read(node, "last_class")), ClassMatchStatus(node) {
  const ReadFields read(node);
  read("is_migration", IsMigration)("last_season", LastSeason);
  read("last_class_point", LastClassPoint)("last_class_rank", LastClassRank);
  read("curr_stamina", CurrStamina)("max_stamina", MaxStamina);
  read("recovery_speed", RecoverySpeed)("first_recovery_time", FirstRecoveryTime);
}

GloryModeLastSeasonResultMessage::GloryModeLastSeasonResultMessage(const JsonNode& node) {
  ReadFields{node}("last_season", LastSeason)("point", Point)("ranking", Ranking)("glory_mode_rank_id",
                                                                                  GloryModeRankId);
}

std::string GloryModeLastSeasonResultMessage::DisplayLastSeasonName() const {
  // Stricter than CreateDisplaySeasonName, which accepts any name of four units or more: here
  // "202104" becomes "2021.04", but "20210" gives "?".
  return Utf16Length(LastSeason) == YYYYMM_LENGTH ? ClassMatchSeason::CreateDisplaySeasonName(LastSeason) : "?";
}

ClassMatchMetaModel::ClassMatchMetaModel(const JsonNode& node, double now)
    : BattleCategoryMetaModel(BattleCategory::CLASS_MATCH, node, now),
      SeasonReport(node),
      StockEvent(ReadRecordIfSent<ClassMatchStockEvent>(node, "stock_event")) {}

void ClassMatchMetaModel::Update(double now) {
  // Has to come first: the two checks below judge by currentTime_ of the base and not by `now`.
  BattleCategoryMetaModel::Update(now);
  const bool isOver = IsTotalization() || IsAfterTotalization();
  // Once the battles are over the shown end moves on to that of the totalization and stays there.
  // With ends at 1000 and 2000, a time of 500 shows 1000 as 開催期間, and 1500 shows 2000 as 集計期間.
  ToTime = isOver ? SeasonReport.Season.TotalizeToTime : SeasonReport.Season.BattleToTime;
  ToTimePrefix = isOver ? "集計期間" : "開催期間";
  IsDisplayStockEvent = StockEvent && IDurationableEx::IsDuration(*StockEvent, now);
}

}  // namespace game
