/*
 * Turns the server's JSON for the championship into records and answers questions about them for a
 * given moment. Constructors do the reading: nested records take a child node, while base classes
 * and records such as the portal's season read the same node as their owner. A season holds its
 * schedule beside the one term record that was sent, and the contexts, reports and menu texts are
 * worked out from that schedule. The menu model is the only one here that keeps a current time, so
 * its texts follow the last Update, while the other models take the moment as an argument.
 */
#include "game/models/modes/skarvel.h"

#include <algorithm>
#include <numeric>

#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// The three terms that belong to a numbered round. Qualifying, totalization and result are outside
// it, so Update has to add qualifying by itself when it looks for a running term.
bool IsTermOfRound(BattleScheduleTerm term) {
  using enum BattleScheduleTerm;
  return term == PREPARATION || term == BATTLE || term == TRUCE;
}

// Picks the slogan that StatusMessage puts after the dates. A round term of round 2 gives "ROUND2
// はカップ戦ルール！". An empty string is a normal answer for a term that has no slogan.
std::string SkarvelSlogan(const BattleScheduleModel& term) {
  constexpr std::string_view RULES[] = {"シーズンルール", "カップ戦ルール", "ロイヤルバトルルール"};
  // The range check guards the array access below, since rounds count from 1 and RULES from 0. A
  // round outside 1 to 3 falls through to the later checks.
  if (IsTermOfRound(term.Term) && term.Round >= 1 && term.Round <= std::ssize(RULES)) {
    return Format("ROUND{0} は{1}！", {NumberText(term.Round), RULES[term.Round - 1]});
  }
  if (term.IsTotalization()) return "王者の栄冠は誰の手に！？";
  return term.Term == BattleScheduleTerm::RESULT ? "シーズンチャンピオン決定！" : "";
}

}  // namespace

std::string SkarvelScheduleListModel::GetSkarvelTermTitle(double now) const {
  const Found current = GetNow(now, true);
  // Without a current term the lookup is still made, with UNKNOWN, so the title for that case is
  // also chosen by BattleDefinition.
  const BattleScheduleTerm term = current ? current->Term : BattleScheduleTerm::UNKNOWN;
  // A battle carries its own name in the schedule; the other terms have fixed names.
  if (term == BattleScheduleTerm::BATTLE) return current->BattleTermName;
  return std::string(BattleDefinition::GetSkarvelScheduleTermName(term));
}

// Goes by the order of the list and not by time: the first BATTLE entry of the round wins. The
// result points at an entry of the schedule and is null if the round has no battle, which callers
// must check.
BattleScheduleListModel::Found SkarvelScheduleListModel::GetRoundFirstBattle(int round) const {
  for (const BattleScheduleModel& schedule : Schedules()) {
    if (schedule.Round == round && schedule.Term == BattleScheduleTerm::BATTLE) return &schedule;
  }
  return nullptr;
}

// The size comes from the number of entries in the node, and the keys are then built from the
// index. Three entries read "round1", "round2" and "round3" into Counts[0] to Counts[2].
SkarvelWinCountModel::SkarvelWinCountModel(const JsonNode& node) : Counts(node.Count()) {
  for (std::size_t i = 0; i < Counts.size(); ++i) ReadFields{node}("round" + NumberText(i + 1), Counts[i]);
}

// Without a start value the sum begins at 0, so an empty list gives 0.
int SkarvelWinCountModel::Total() const {
  return std::reduce(Counts.begin(), Counts.end());
}

// --- The terms of a season

SkarvelMissionModel::SkarvelMissionModel(const JsonNode& node, const RewardReader& reader)
    : ButtonInfo(ReadRecordIfSent<ButtonLinkInfo>(node, "button")), MissionInfo(node, reader) {
  ReadFields{node}("reward_point", RewardPoint);
}

SkarvelQualifyingModel::SkarvelQualifyingModel(const JsonNode& node, const RewardReader& reader)
    : Missions(ReadRecords<SkarvelMissionModel>(node["mission"], reader)) {}

// The derived rounds pass in their number, deck kind and ready type as constants; the deck rule
// and the counts come from the round's own node.
AbstractSkarvelRoundModel::AbstractSkarvelRoundModel(const JsonNode& node, int no, DeckKind deckKind,
                                                     PvPReadyType readyType)
    : No(no), TargetDeckKind(deckKind), TargetPvPReadyType(readyType), DeckRule(node) {
  const ReadFields read(node);
  read("stamina", Stamina);
  // A royal battle sends its counts under other keys. Both sets land in the same fields, so
  // GetBattleRestCount needs no case for the kind of round.
  if (PvPReadyDefinitionExtentions::IsRoyalBattle(readyType))
    read("game_cnt_limit", BattleCountLimit)("game_cnt", PlayCount)("game_continuous_win_cnt", ContinuousWinCount);
  else
    read("battle_cnt_limit", BattleCountLimit)("play_cnt", PlayCount)("continuous_win_cnt", ContinuousWinCount);
}

// This round has a single element correction, where the third round reads a list from the same
// key.
SkarvelRound1Model::SkarvelRound1Model(const JsonNode& node)
    : AbstractSkarvelRoundModel(node, 1, DeckKind::CLASS_MATCH, PvPReadyType::L1),
      ElementCorrection(node["element_correction"]) {
  ReadFields{node}("date", Data);
}

SkarvelRound2Model::SkarvelRound2Model(const JsonNode& node)
    : AbstractSkarvelRoundModel(node, 2, DeckKind::CUP, PvPReadyType::L2),
      DeckCostCuts(ReadRecords<ImmutableDeckCostCutModel>(node["deck_cost_cut"])),
      Extra(node["extra"]) {
  ReadFields{node}("cup_id", CupId)("cup_name", CupName)("desc_url", DescURL);
  // The sound names are inside "extra" and not beside the cup's fields, hence a second reader on
  // the member that was filled above.
  const ReadFields sounds(Extra);
  sounds("event_page_bgm", EventPageBgm)("battle_bgm", BattleBgm)("win_bgm", WinBgm)("lose_bgm", LoseBgm);
  sounds("stage_select_click", StageSelectClick);
}

// Takes the six digits after the first "cup" of the id as year and month. "cup202405" gives "2024年
// 5月" and "cup202411" gives "2024年11月"; the space keeps both at the same number of characters.
std::string SkarvelRound2Model::GetDateText() const {
  const std::size_t at = CupId.find("cup");
  // The search has matched three characters, so at + 3 is at most the length of the id and substr
  // can't throw. A short id just yields fewer digits, which the next line catches.
  const std::string digits = at == std::string::npos ? "" : CupId.substr(at + 3, 6);
  // Must come before the indexing below, which needs six characters. An id that doesn't fit gives
  // the text with blanks in place of the numbers.
  if (digits.size() < 6 || digits.find_first_not_of("0123456789") != std::string::npos) return "年  月";
  return digits.substr(0, 4) + "年" + (digits[4] == '0' ? ' ' : digits[4]) + digits[5] + "月";
}

SkarvelRound3Model::SkarvelRound3Model(const JsonNode& node)
    : AbstractSkarvelRoundModel(node, 3, DeckKind::ROYAL_BATTLE, PvPReadyType::L3),
      ElementCorrections(ReadRecords<ElementCorrectionModel>(node["element_correction"])) {
  ReadFields{node}("desc_url", DescURL);
}

SkarvelSeasonRankerModel::SkarvelSeasonRankerModel(const JsonNode& node) : TopRankingModel(node) {
  ReadFields{node}("curr_skarvel_title_id", CurrentSkarvelTitleId);
}

SkarvelSeasonResultModel::SkarvelSeasonResultModel(const JsonNode& node)
    : Champions(ReadRecords<SkarvelSeasonRankerModel>(node["champion"])) {}

SkarvelSeasonModel::SkarvelSeasonModel(const JsonNode& node, const RewardReader& reader)
    : BaseInfo(node), ScheduleList(node["schedule"]), RoundsWinCountList(node["win_cnt"]), Extra(node["extra"]) {
  const ReadFields read(node);
  read("point", Point)("ranking", Ranking)("desc_url", DescURL);
  read("qualifying_point_threshold", QualifyingPointThreshold)("qualifying_max_point", QualifyingMaxPoint);

  using enum SkarvelTerm;
  // The first key that is sent, in this order, decides the term, and the break leaves later ones
  // unread. The key is the enum's name in lower case. If none is sent, Term stays UNKNOWN and
  // every term record stays empty.
  for (const SkarvelTerm term : {QUALIFYING, ROUND1, ROUND2, ROUND3, TOTALIZATION, RESULT}) {
    const std::string key = ToLower(EnumName(term));
    if (!ReadFields::IsSent(node, key)) continue;
    // Set before the records are built, because TOTALIZATION matches none of the lines below and
    // leaves only this mark.
    Term = term;
    if (term == QUALIFYING) Qualifying.emplace(node[key], reader);
    if (term == ROUND1) Round1 = std::make_shared<SkarvelRound1Model>(node[key]);
    if (term == ROUND2) Round2 = std::make_shared<SkarvelRound2Model>(node[key]);
    if (term == ROUND3) Round3 = std::make_shared<SkarvelRound3Model>(node[key]);
    if (term == RESULT) Result.emplace(node[key]);
    break;
  }
}

std::int64_t SkarvelSeasonModel::RestQualifyingNeedPoint() const {
  // Points beyond the threshold count as nothing left: 1000 needed with 1200 earned gives 0, not
  // -200. The explicit type is needed because the literal 0 is an int and the difference is 64
  // bits wide.
  return std::max<std::int64_t>(0, QualifyingPointThreshold - Point);
}

// Works on the point passed in, not on the member Point, so a caller can ask for other values than
// the player's own. With a maximum of 200, 50 gives 0.25 and 300 is capped at 1.
float SkarvelSeasonModel::GetQualifyingProgress(std::int64_t point) const {
  // A maximum of 0 would make the division below meaningless, so it counts as no progress.
  if (QualifyingMaxPoint == 0) return 0;
  return std::min(1.0f, static_cast<float>(point) / static_cast<float>(QualifyingMaxPoint));
}

SkarvelInfoModel::SkarvelInfoModel(const JsonNode& node, const RewardReader& reader) : Result(node, reader) {
  for (const JsonNode& season : node["skarvel"].Items()) {
    seasons_.push_back(std::make_shared<SkarvelSeasonModel>(season, reader));
  }
}

// Builds a fresh context on each call and leaves seasons_ as it is, so a later moment is filtered
// anew.
SkarvelSeasonContext SkarvelInfoModel::GetSeasonContext(double now) const {
  SkarvelSeasonContext context;
  context.CurrentTime = now;
  for (const auto& season : seasons_) {
    // A season that has ended is left out of both lists.
    if (EndOf(season->BaseInfo.ToTime) < now) continue;
    context.Seasons.push_back(season);
    // Pushed even when null, so that the two lists keep the same length and one index fits both.
    context.BattleSchedules.push_back(season->ScheduleList.GetNow(now));
  }
  return context;
}

// --- Portal, rankings and reports

SkarvelPortalBannerModel::SkarvelPortalBannerModel(const JsonNode& node) {
  ReadFields{node}("id", Id)("banner_asset", BannerAsset)("link", Link)("from_time", FromTime);
}

SkarvelPortalModel::SkarvelPortalModel(const JsonNode& node, const RewardReader& reader)
    : SkarvelSeason(node, reader),
      TopRankings(ReadRecords<TopRankingModel>(node["top_ranking"])),
      Banners(ReadRecords<SkarvelPortalBannerModel>(node["banner"])) {
  ReadFields{node}("top_tie_text", TopTieText);
}

SkarvelRankingListModel::SkarvelRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<SkarvelRankingModel>(node["ranking"])) {
  ReadFields{node}("my_ranking", MyRanking);
}

// The name is joined once from the raw values: "2024" and "1st" give "2024 1stシーズン".
SkarvelReportModel::SkarvelReportModel(const JsonNode& node)
    : DisplaySeasonName(Format("{0} {1}シーズン", {node["season_year"].Value(), node["season_name"].Value()})) {
  const ReadFields read(node);
  read("skarvel_season", Season)("season_qualifying_to_time", SeasonQualifyingToTime);
  read("season_battle_to_time", SeasonBattleToTime)("season_totalize_to_time", SeasonTotalizeToTime);
}

// The battle term starts where qualifying ends, and the totalization starts where the battles end.
// The three times must therefore be in ascending order for these windows to follow each other.
bool SkarvelReportModel::IsBattleTerm(double now) const {
  return DateTimeUtils::IsDuration(now, SeasonQualifyingToTime, SeasonBattleToTime);
}

bool SkarvelReportModel::IsTotalization(double now) const {
  return DateTimeUtils::IsDuration(now, SeasonBattleToTime, SeasonTotalizeToTime);
}

SkarvelReportListModel::SkarvelReportListModel(const JsonNode& node)
    : Reports(ReadRecords<SkarvelReportModel>(node["season_list"])) {}

// The season is read from the same node as the battle records. Whether the third round was a royal
// battle is told by the presence of "game" in its record, not by a flag of its own.
SkarvelReportDetailModel::SkarvelReportDetailModel(const JsonNode& node, const RewardReader& reader)
    : SkarvelSeason(node, reader),
      Round1BattleRecord(ReadRecordIfSent<BattleRecordModel>(node, "round1_battle_record")),
      Round2BattleRecord(ReadRecordIfSent<BattleRecordModel>(node, "round2_battle_record")),
      Round3BattleRecord(ReadRecordIfSent<BattleRecordModel>(node, "round3_battle_record")),
      IsRoyalBattleRule(node["round3_battle_record"].Has("game")) {
  // No record of the first round means no entry to the rounds, so OverallBattleRecord stays empty
  // instead of showing zeros.
  if (!Round1BattleRecord) return;
  // Stands in for later rounds without a record, so that a player with only the first round still
  // gets a total.
  const BattleRecordModel none;
  OverallBattleRecord =
      Round1BattleRecord->Add(Round2BattleRecord.value_or(none)).Add(Round3BattleRecord.value_or(none));
}

bool SkarvelReportDetailModel::IsRoundStarted(int round, double now) const {
  const BattleScheduleModel* first = SkarvelSeason.ScheduleList.GetRoundFirstBattle(round);
  // The comparison is strict, so at the very start time the round hasn't started yet. Preparation
  // doesn't count as started, since the entry found is the first BATTLE.
  return first && first->FromTime < now;
}

SkarvelResultModel::SkarvelResultModel(bool isQualifying, const JsonNode& node, const RewardReader& reader)
    : Messages(ReadRecords<ResultMessageModel>(node["message"], reader)), IsQualifying(isQualifying) {
  const ReadFields read(node);
  read("skarvel_title_id", SkarvelTitleId)("ranking", Ranking)("point", Point);
  read("skarvel_season", SkarvelSeason)("season_year", SeasonYear)("season_name", SeasonName);
}

SkarvelSeasonSummaryModel::SkarvelSeasonSummaryModel(const JsonNode& node)
    : TopRankings(ReadRecords<SkarvelSeasonRankerModel>(node["top_ranking"])) {
  ReadFields{node}("top_tie_text", TopTieText)("summary_text", SummaryText);
}

std::string SkarvelSeasonIdModel::SeasonLongName() const {
  // Also keeps back() below from being called on an empty id.
  if (Utf16Length(Id) < 4) return " シーズン";
  const char last = Id.back();
  // The first four characters are the year and the last one the season: "20242" gives "2024
  // 2ndシーズン". Another last character leaves the ordinal blank, as "20245" gives "2024 シーズン".
  return Format("{0} {1}シーズン", {Utf16Cut(Id, 0, 4), last == '1'   ? "1st"
                                                        : last == '2' ? "2nd"
                                                        : last == '3' ? "3rd"
                                                                      : ""});
}

// --- In the menus

SkarvelMetaModel::SkarvelMetaModel(const JsonNode& node, double now)
    : BattleCategoryMetaModel(BattleCategory::SKARVEL, node, now),
      Skarvel(node),
      Extra(node["extra"]),
      schedules_(node["schedule"]) {}

void SkarvelMetaModel::Update(double now) {
  // The base goes first: Current() depends on currentTime_, which belongs to the base and is not
  // set here.
  BattleCategoryMetaModel::Update(now);
  const BattleScheduleModel* current = Current();
  const bool isRunning = current && (IsTermOfRound(current->Term) || current->Term == BattleScheduleTerm::QUALIFYING);
  // NEW needs a running term that began after the last visit. A visit during the term clears it at
  // the next Update, and the next round term brings it back; totalization and result don't raise
  // it.
  Flag = isRunning && LastVisitTime < schedules_.GetFromTime(current) ? BattleFlag::NEW : BattleFlag::UNKNOWN;
}

std::string_view SkarvelMetaModel::SkarvelTermName() const {
  return Current() ? BattleDefinition::GetSkarvelTermName(Current()->Term, RoundExists()) : "";
}

// Wider than IsTermOfRound: totalization and result count as the main race too.
bool SkarvelMetaModel::IsSkarvelMainRace() const {
  const BattleScheduleModel* current = Current();
  return current && current->Term != BattleScheduleTerm::UNKNOWN && current->Term != BattleScheduleTerm::QUALIFYING;
}

bool SkarvelMetaModel::IsExpired(double now) const {
  return schedules_.IsExpired(now);
}

// Qualifying has its own text with a countdown. Other terms show their dates, a colon and the
// slogan, so a term without a slogan ends at the colon.
std::string SkarvelMetaModel::StatusMessage() const {
  const BattleScheduleModel* current = Current();
  if (!current) return {};
  if (current->Term == BattleScheduleTerm::QUALIFYING) return QualifyingMessage(*current);
  return DateTimeUtils::FromTo(schedules_.GetFromTime(current), schedules_.GetToTime(current), "M/d", "〜") + "：" +
         SkarvelSlogan(*current);
}

std::string SkarvelMetaModel::QualifyingMessage(const BattleScheduleModel& term) const {
  constexpr int COUNTDOWN_DAYS = 10;
  // One second (1000 ms) is taken off so that an end at midnight shows the last full day: 5/8
  // 00:00 reads "5/7まで".
  const std::string period =
      "予選期間:" + DateTimeUtils::FormatFromUnixTime(schedules_.GetToTime(&term) - 1000, true, "M/d") + "まで ";
  // With 10 or more days left the text encourages the player; from 9 days down it counts the
  // remaining time.
  if (DateTimeUtils::GetRestDays(currentTime_, term.ToTime) >= COUNTDOWN_DAYS) return period + "本戦出場を目指そう！";
  // The words for "until the end" are added only while the end is still ahead.
  return period + (term.ToTime > currentTime_ ? "期間終了まで" : "") +
         DateTimeUtils::RestTime(currentTime_, term.ToTime, false, "終了間近", "終了") + "！";
}

TopInfoSkarvelModel::TopInfoSkarvelModel(const JsonNode& node) {
  const ReadFields read(node);
  read("info_update_time", InfoUpdateTime)("round1_preparation_from_time", Round1PreparationFromTime);
  read("totalization_from_time", TotalizationFromTime);
}

// Preparation and truce are labelled BATTLE as well. With rounds from 1000 and totalization from
// 5000, 999 gives QUALIFYING, 1000 to 4999 BATTLE, and 5000 UNKNOWN. If both times stay at -1, a
// present-day time gives UNKNOWN.
BattleScheduleTerm TopInfoSkarvelModel::GetLabelTerm(double now) const {
  if (now < Round1PreparationFromTime) return BattleScheduleTerm::QUALIFYING;
  return now < TotalizationFromTime ? BattleScheduleTerm::BATTLE : BattleScheduleTerm::UNKNOWN;
}

SkarvelRoundReadyInfoModel::SkarvelRoundReadyInfoModel(std::shared_ptr<const AbstractSkarvelRoundModel> round,
                                                       std::string seasonId, double expireToTime)
    : SkarvelRound(std::move(round)), expireToTime_(expireToTime) {
  TargetSeason = std::move(seasonId);
  // Reads through the member because the parameter has been moved from. The round must not be
  // null.
  TargetDeckKind = SkarvelRound->TargetDeckKind;
  // Only the first round has one correction for the whole round, so the other rounds leave this
  // field as the base set it.
  if (const auto* first = dynamic_cast<const SkarvelRound1Model*>(SkarvelRound.get())) {
    ElementCorrection = first->ElementCorrection;
  }
}

bool SkarvelRoundReadyInfoModel::IsExpired(double now) const {
  // The last millisecond that belongs to the term. An end at 5/8 00:00 gives a moment on 5/7, so
  // the info expires as 5/8 begins; without the -1 it would live through all of 5/8.
  const double last = expireToTime_ - 1;
  // An end at noon stays valid until the local day is over. The check against last is needed
  // because days before the end are other dates too. An end of 0 or less never expires.
  return expireToTime_ > 0 && now > last && !DateTimeUtils::IsSameLocalDate(now, last);
}

}  // namespace game
