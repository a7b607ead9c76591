/*
 * Turns the JSON about player-run tournaments into models and works out what depends on the time.
 * CustomBattleInfoModel hands a trimmed copy of the answer to CustomBattleAreaModel, then marks
 * the area as joined and finds the player's role in it. Reports and organiser events build the
 * same area class from their own nodes and hold it by shared pointer. The organiser banners are
 * made for the moment passed in, from the terms of the event's schedule.
 */
#include "game/models/modes/custom_battle.h"

#include <algorithm>

#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

constexpr int MAX_PRIZE_LEVEL = 5;

// The answer names the banned cards of all kinds of decks; the tournament has only those of its own.
JsonNode WithOwnBans(const JsonNode& info) {
  // The lists are removed from a clone, so the answer stays whole; CustomBattleInfoModel still
  // reads skarvel_round2_ban_card_id from it for a member of its own.
  JsonNode tournament = info.Clone();
  // Only an object has keys to remove.
  if (tournament.Kind() != JsonKind::Object) return tournament;
  // Each list survives only under its own kind of deck: "cup" loses the glory mode list,
  // "glory_mode" loses the skarvel list, and any other value loses both.
  if (info["deck_kind"].Value() != "cup") tournament.Remove("skarvel_round2_ban_card_id");
  if (info["deck_kind"].Value() != "glory_mode") tournament.Remove("glory_mode_ban_card_id");
  return tournament;
}

// Tests one span from the start of the first term to the end of the last, so a gap between two
// terms still counts as inside. A missing term at either end gives false.
bool IsWithinTerms(const BattleScheduleModel* first, const BattleScheduleModel* last, double now) {
  return first && last && IsInSession(first->FromTime, last->ToTime, now);
}

BannerModel OrganiserEventBanner(const std::string& url, const BattleScheduleModel* term) {
  // Between two terms there is no name or time to show, so only the picture is set.
  if (!term) return {.BannerUrl = url};
  return {.BannerUrl = url,
          .Title = std::string(BattleDefinition::GetCustomBattleEventScheduleTermName(term->Term)),
          .FromTime = term->FromTime,
          .ToTime = term->ToTime};
}

}  // namespace

CustomBattleConceptModel::CustomBattleConceptModel(const JsonNode& node) {
  ReadFields{node}("concept_id", Id.Value)("name", Name)("can_choose", CanChoose);
}

CustomBattleAreaModel::CustomBattleAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::CUSTOM_BATTLE, node, reader),
      Promoter(node["promoter_user"]),
      AllBoardDetailList(node),
      Boards(ReadRecords<BattleBoardModel>(node["board_list"])),
      Tickers(ReadRecords<TickerModel>(node["ticker"])),
      TopRankings(ReadRecords<TopRankingModel>(node["top_ranking"])),
      BattleCount(node) {
  Category = BattleCategory::CUSTOM_BATTLE;
  // DeckRule has to be set by the base constructor, as nothing in this one fills it before it is
  // dereferenced here.
  TargetDeckKind = DeckRule->DeckKind;
  const ReadFields read(node);
  read("custom_battle_id", Id)("hash_tag", HashTag)("concept_id", ConceptId.Value);
  // The name alone goes through HtmlUtils::PlainName; the other texts are taken as they are sent.
  Name = HtmlUtils::PlainName(node["custom_battle_name"].Value());
  read("continuous_win_cnt", ContinuousWinCount)("ranking", Ranking)("point", Point);
  read("bet_battle_coin", BetBattleCoin)("exists_password", PasswordExists)("password", Password);
  read("is_bonus", IsBonus)("is_weekend", IsWeekendChallenge)("is_event", IsEventChallenge);
  read("current_user_num", CurrentUserNum)("current_reserved_user_num", CurrentReservedUserNum);
  read("need_user_num", NeedUserNum)("allow_join_after_start", AllowJoinAfterStart);
  read("applied_class_match_masters_rule", AppliedClassMatchMastersRule);
  read("exists_ranking_diff_point", ExistsRankingDiffPoint);
  const auto& required = DeckRule->RequiredCardRule.RequiredCardIds;
  // The first required card stands for the concept on its banner. The empty check guards front(),
  // which must not be called on an empty list.
  if (ConceptId.IsRequiredCard() && !required.empty()) RequiredCardConceptBannerCardId = required.front();
  ScheduleList.emplace(node["schedule"]);
  UpdateSchedule(reader.Now);
}

int CustomBattleAreaModel::BattleDurationMin() const {
  // A schedule without a battle term gives 0, so callers can't take 0 for a real length.
  const BattleScheduleModel* battle = ScheduleList->GetFirstBattleTerm();
  return battle ? battle->DurationMin : 0;
}

bool CustomBattleAreaModel::IsAllowJoinAfterStart(double now) const {
  const BattleScheduleTerm term = CurrentScheduleTerm();
  // Once the battle runs, enough time must be left as well. If EndOf gives 10,000,000, the last
  // moment to join is 9,100,000, which still passes because of >=.
  if (term == BattleScheduleTerm::BATTLE)
    return AllowJoinAfterStart && EndOf(ToTime) - now >= ALLOW_JOIN_AFTER_START_TIME_MSEC;
  // Before the battle the flag alone decides. In the remaining terms, RESERVATION among them, the
  // result is false whatever the flag says.
  return AllowJoinAfterStart && (term == BattleScheduleTerm::PREPARATION || term == BattleScheduleTerm::ENTRY);
}

CustomBattleStatusModel::CustomBattleStatusModel(const JsonNode& node)
    : StatusModel("custom_battle_status", "custom_battle_status_message", node) {
  ReadFields{node}("can_create", CanCreate)("can_join", CanJoin);
}

CustomBattleGloryModeStatus::CustomBattleGloryModeStatus(const JsonNode& node) {
  ReadFields{node}("glory_mode_status", Status)("glory_mode_status_message", Message);
}

bool GloryModeMaintenance::IsEndOfMonthMaintenance(double now) {
  const DateTime inJapan = DateTimeUtils::ToJapaneaseDateTime(now);
  // Three hours are added to see whether the month changes, which works for months of any length.
  // On 31 January 20:59 becomes 23:59, still January; 21:00 becomes 0:00 on 1 February, so
  // maintenance begins. At 0:00 on the 1st both sides are February and it is over.
  return (inJapan + TimeSpan::FromHours(3)).Month() != inJapan.Month();
}

std::string GloryModeMaintenance::Message(double now, std::string_view serverMessage) {
  // Outside the window the server's text is passed on. Inside it the fixed text wins, naming 0:00
  // on the 1st, when IsEndOfMonthMaintenance turns false again.
  if (!IsEndOfMonthMaintenance(now)) return std::string(serverMessage);
  return "ただいまメンテナンス中です。1日0:00再開予定になります。少々お待ちください。";
}

// Only the area gets the node trimmed by WithOwnBans; all other members read the full answer.
CustomBattleInfoModel::CustomBattleInfoModel(const JsonNode& node, const RewardReader& reader,
                                             std::uint64_t loginUserId)
    : Status(node),
      Prize(node["prize"], MAX_PRIZE_LEVEL),
      CupBanCardIdsAsRequiredCard(TextsOfArray(node["cup_ban_card_id"])),
      SkarvelRound2BanCardIds(TextsOfArray(node["skarvel_round2_ban_card_id"])),
      BattleArea(std::make_shared<CustomBattleAreaModel>(WithOwnBans(node), reader)),
      ResultMessageList(node, reader),
      Boards(ReadRecords<BattleBoardModel>(node["custom_battle_board_list"])),
      RecommendRule(node),
      CanChooseDeckKinds(ReadEnums(node["can_choose_deck_kind"], DeckKind::UNKNOWN)),
      Concepts(ReadRecords<CustomBattleConceptModel>(node["concept_list"])),
      GloryModeStatus(node) {
  ReadFields{node}("can_invite", CanInvite);
  // Entries that came out as UNKNOWN are dropped, so that they are never offered as a choice.
  std::erase(CanChooseDeckKinds, DeckKind::UNKNOWN);
  // The area object exists even when the player is in no tournament, so the empty id is the test,
  // not a null pointer. JoinAs then stays NONE and IsJoined false.
  if (BattleArea->Id.empty()) return;
  JoinAs = BattleArea->Promoter.UserId == loginUserId ? CustomBattleJoinAs::PROMOTER : CustomBattleJoinAs::MEMBER;
  BattleArea->IsJoined = true;
}

std::vector<CustomBattleConceptModel> CustomBattleInfoModel::ChoosableConcepts() const {
  // Filters a copy, as GetConceptById must still find the concepts that can't be chosen.
  std::vector<CustomBattleConceptModel> choosable = Concepts;
  std::erase_if(choosable, [](const CustomBattleConceptModel& one) { return !one.CanChoose; });
  return choosable;
}

// The pointer leads into Concepts and holds only while this model lives and that vector is
// unchanged.
const CustomBattleConceptModel* CustomBattleInfoModel::GetConceptById(const CustomBattleConceptId& id) const {
  const auto found = std::ranges::find(Concepts, id, &CustomBattleConceptModel::Id);
  return found == Concepts.end() ? nullptr : &*found;
}

CustomBattleInfoUpdateModel::CustomBattleInfoUpdateModel(const JsonNode& node, const RewardReader& reader)
    : ResultMessageList(node, reader) {
  const ReadFields read(node);
  read("current_reserved_user_num", CurrentReservationNum)("current_user_num", CurrentUserNum)("status", CurrentStatus);
}

CustomBattleTagModel::CustomBattleTagModel(const JsonNode& node, const RewardReader& reader)
    : Tag(node), Challenge(node["challenge"], reader) {
  ReadFields{node}("term", Term)("exp", Exp)("total_exp", TotalExp)("status", Status);
}

CustomBattleMetaModel::CustomBattleMetaModel(const JsonNode& node, double now)
    : BattleCategoryMetaModel(BattleCategory::CUSTOM_BATTLE, node, now) {
  // Runs after the base constructor, so maintenance has the last word on the category's status.
  if (node["custom_battle_status"].Value() == "maintenance") BattleCategoryStatus = BattleCategoryStatus::MAINTENANCE;
}

CustomBattleReadyInfoModel::CustomBattleReadyInfoModel(const std::shared_ptr<CustomBattleAreaModel>& area)
    : AbstractPvPReadyInfoModel(area) {
  // The ids keep the order of the area's boards.
  for (const BattleBoardModel& board : area->Boards) BoardIdList.push_back(board.BoardId);
}

// --- Invitations

CustomBattleInviteFriendModel::CustomBattleInviteFriendModel(const JsonNode& node) : FriendModel(node) {
  ReadFields{node}("invite_status", InviteStatus);
}

CustomBattleInviteFriendListModel::CustomBattleInviteFriendListModel(const JsonNode& node)
    : Friends(ReadRecords<CustomBattleInviteFriendModel>(node["friend"])) {}

// --- Reports

CustomBattleReportModel::CustomBattleReportModel(const JsonNode& node, const RewardReader& reader)
    : BattleArea(std::make_shared<CustomBattleAreaModel>(node, reader)),
      IsBattleJoined(ReadFields::IsSent(node, "ranking")) {
  ReadFields{node}("climax_score", ClimaxScore)("is_climax_battle", IsClimaxBattle);
}

CustomBattleReportListModel::CustomBattleReportListModel(const JsonNode& node, const RewardReader& reader)
    : Reports(ReadRecords<CustomBattleReportModel>(node["custom_battle"], reader)) {}

CustomBattleReportModel* CustomBattleReportListModel::GetReport(std::string_view customBattleId) {
  const auto found =
      std::ranges::find_if(Reports, [&](const auto& one) { return one.BattleArea->Id == customBattleId; });
  return found == Reports.end() ? nullptr : &*found;
}

// A report whose id is not in the list is ignored, not added. The copy takes over the shared
// pointer too, so the list and the detail then refer to one and the same area.
void CustomBattleReportListModel::ReplaceReport(const CustomBattleReportModel& detail) {
  if (CustomBattleReportModel* report = GetReport(detail.BattleArea->Id)) *report = detail;
}

// --- Events for those who organise tournaments

CustomBattleCreateEventModel::CustomBattleCreateEventModel(const JsonNode& node) : schedules_(node["schedule"]) {
  ReadFields{node}("event_id", eventId_)("name", name_)("banner_url", bannerURL_);
}

std::optional<BannerModel> CustomBattleCreateEventModel::GetBanner(double now, BattleScheduleTerm toTerm) const {
  const BattleScheduleModel* current = schedules_.GetNow(now);
  // Both tests are needed: the event must be between its first term and toTerm, and a term must be
  // running now. Here a gap between terms gives no banner, and neither does an event that lacks
  // toTerm.
  if (!current || !IsWithinTerms(schedules_.GetFirstSchedule(), schedules_.First(toTerm), now)) return std::nullopt;
  BannerModel banner = OrganiserEventBanner(bannerURL_, current);
  banner.Description = name_;
  banner.Link = "custom_battle_create_event";
  banner.Id = eventId_;
  return banner;
}

CustomBattleCreateEventDetailModel::CustomBattleCreateEventDetailModel(const JsonNode& node)
    : schedules_(node["schedule"]) {
  ReadFields{node}("banner_url", BannerURL)("ranking_text", RankingText)("desc_url", DescURL);
}

std::optional<BannerModel> CustomBattleCreateEventDetailModel::GetBanner(double now) const {
  // Unlike the banner of CustomBattleCreateEventModel, this one stays through a gap between terms,
  // then without title and times, because TargetSchedule may be null.
  if (!IsWithinTerms(schedules_.GetFirstSchedule(), schedules_.GetLastSchedule(), now)) return std::nullopt;
  return OrganiserEventBanner(BannerURL, TargetSchedule(now));
}

CustomBattleCreateEventBattleModel::CustomBattleCreateEventBattleModel(const JsonNode& node, const RewardReader& reader)
    : BattleInfo(std::make_shared<CustomBattleAreaModel>(node, reader)) {
  const ReadFields read(node);
  read("ranking", Ranking)("is_climax_battle", IsClimaxBattle)("climax_score", ClimaxScore)("join_as", JoinAs);
}

CustombattleCreateEventRankingModel::CustombattleCreateEventRankingModel(const JsonNode& node,
                                                                         const RewardReader& reader)
    : EventDetail(node), EventBattles(ReadRecords<CustomBattleCreateEventBattleModel>(node["custom_battle"], reader)) {}

}  // namespace game
