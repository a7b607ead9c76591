// Tournaments that players create and run, their reports, and the operator's events around them. Times are the server's
// Unix milliseconds.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/friends.h"
#include "game/models/selection/banners.h"
#include "game/models/selection/board_detail.h"
#include "game/models/selection/practice.h"
#include "game/models/selection/rankings.h"
#include "game/models/shared/shared_records.h"

namespace game {

NAMED_ENUM(CustomBattleStatus, UNKNOWN, RESERVATION, ENTRY, OPEN, ABORT);
// NONE is the role of a player who is in no tournament.
NAMED_ENUM(CustomBattleJoinAs, NONE, PROMOTER, MEMBER);
NAMED_ENUM(CustomBattleBetType, UNKNOWN, FREE, COIN);
NAMED_ENUM(CustomBattleTagTerm, UNKNOWN, VALID, TOTALIZATION, INVALID);
NAMED_ENUM(GloryModeStatus, UNKNOWN, OK, MAINTENANCE);

// The idea of a tournament.
struct CustomBattleConceptId {
  // Kept as text, so that an id other than the two tested below survives and can still be matched
  // with the list of concepts.
  std::string Value;

  bool IsRequiredCard() const { return Value == "required_card"; }
  bool IsIkusaRule() const { return Value == "ikusa"; }  // the official rules
  // GetConceptById relies on this comparison to find a concept by its id.
  bool operator==(const CustomBattleConceptId&) const = default;
};

struct CustomBattleConceptModel {
  CustomBattleConceptId Id;
  std::string Name;
  // Filters ChoosableConcepts only; a concept without it can still be looked up by id.
  bool CanChoose = false;

  explicit CustomBattleConceptModel(const JsonNode& node);
};

struct ConceptBannerInfo {
  CustomBattleConceptModel Concept;
  MetaCard BannerCard;
};

class CustomBattleAreaModel : public AbstractBattleAreaModel {
 public:
  static constexpr int CUSTOM_BATTLE_CAPACITY = 1000;
  // 900,000 ms are 15 minutes. With exactly that much left, joining is still allowed.
  static constexpr double ALLOW_JOIN_AFTER_START_TIME_MSEC = 900'000;  // before the end

  CustomBattleAreaModel(const JsonNode& node, const RewardReader& reader);

  UserModel Promoter;
  // Starts at -1, which keeps "not read" apart from a stake of 0.
  int BetBattleCoin = -1;
  bool PasswordExists = false;
  std::optional<std::string> Password;
  bool IsBonus = false, IsWeekendChallenge = false, IsEventChallenge = false;
  int CurrentUserNum = 0, CurrentReservedUserNum = 0, NeedUserNum = 0;
  // Built from the whole node of the tournament, whereas Boards comes from its "board_list" alone.
  BoardDetailListModel AllBoardDetailList;
  std::vector<BattleBoardModel> Boards;
  std::vector<TickerModel> Tickers;
  std::vector<TopRankingModel> TopRankings;
  BattleCountModel BattleCount;
  std::string HashTag;
  CustomBattleConceptId ConceptId;
  std::string RequiredCardConceptBannerCardId;  // empty but for that concept
  bool AllowJoinAfterStart = false, AppliedClassMatchMastersRule = false, ExistsRankingDiffPoint = false;
  // Not read from the area's own node: CustomBattleInfoModel sets it once it finds an id. Areas
  // made for reports or organiser events keep false.
  bool IsJoined = false;

  // Reservations don't count. With 50 needed, 49 users are short and 50 are not.
  bool IsShortUserNum() const { return CurrentUserNum < NeedUserNum; }
  int BattleDurationMin() const;
  // Takes no time: it relies on the area's current term, which the constructor sets up through
  // UpdateSchedule.
  bool IsReservationTerm() const { return CurrentScheduleTerm() == BattleScheduleTerm::RESERVATION; }
  bool IsAllowJoinAfterStart(double now) const;
};

struct CustomBattleStatusModel : StatusModel {
  bool CanCreate = true, CanJoin = true;

  explicit CustomBattleStatusModel(const JsonNode& node);
  // Compares the status text itself and is independent of the CanCreate flag, which is read from a
  // field of its own.
  bool IsCreateUnavailable() const { return Status == "createunavailable"; }
};

struct CustomBattleGloryModeStatus {
  GloryModeStatus Status = GloryModeStatus::UNKNOWN;
  std::string Message;

  explicit CustomBattleGloryModeStatus(const JsonNode& node);
  bool IsMaintenance() const { return Status == GloryModeStatus::MAINTENANCE; }
  // Maintenance stops only decks of the glory mode; every other kind can still battle. A status of
  // UNKNOWN counts as open. The monthly closing in GloryModeMaintenance is not looked at here, so
  // it has to be asked separately.
  bool BattleEnable(DeckKind kind) const { return !IsMaintenance() || kind != DeckKind::GLORY_MODE; }
};

// The glory mode closes at 21:00 of Japan on the last day of each month.
namespace GloryModeMaintenance {
// Depends on the time alone, not on the status sent by the server.
bool IsEndOfMonthMaintenance(double now);
std::string Message(double now, std::string_view serverMessage);
}  // namespace GloryModeMaintenance

// The answer of "/custombattle/info".
struct CustomBattleInfoModel {
  CustomBattleStatusModel Status;
  PrizeModel Prize;
  // Both are read from the untrimmed answer, so the skarvel list is here even when the deck kind
  // is not "cup" and BattleArea was built without it.
  std::vector<std::string> CupBanCardIdsAsRequiredCard, SkarvelRound2BanCardIds;
  std::shared_ptr<CustomBattleAreaModel> BattleArea;  // without an id while he takes part in none
  ResultMessageListModel ResultMessageList;
  std::vector<BattleBoardModel> Boards;
  ImmutableRecommendEntryRuleModel RecommendRule;
  std::vector<DeckKind> CanChooseDeckKinds;
  std::vector<CustomBattleConceptModel> Concepts;
  bool CanInvite = false;
  CustomBattleJoinAs JoinAs = CustomBattleJoinAs::NONE;
  CustomBattleGloryModeStatus GloryModeStatus;

  // loginUserId is compared with the promoter's id to tell PROMOTER from MEMBER.
  CustomBattleInfoModel(const JsonNode& node, const RewardReader& reader, std::uint64_t loginUserId);

  std::vector<CustomBattleConceptModel> ChoosableConcepts() const;
  // Null when no concept has the id. It searches all concepts, including those that can't be
  // chosen.
  const CustomBattleConceptModel* GetConceptById(const CustomBattleConceptId& id) const;
};

// The answer of "/custombattle/infoupdate".
struct CustomBattleInfoUpdateModel {
  int CurrentReservationNum = 0, CurrentUserNum = 0;
  CustomBattleStatus CurrentStatus = CustomBattleStatus::UNKNOWN;
  ResultMessageListModel ResultMessageList;

  CustomBattleInfoUpdateModel(const JsonNode& node, const RewardReader& reader);
};

// A challenge that earns a player's tag.
struct CustomBattleTagModel {
  CustomBattleTagTerm Term = CustomBattleTagTerm::UNKNOWN;
  // The tag is read from the same node as the fields around it, the challenge from its "challenge"
  // child.
  TagModel Tag;
  std::int64_t Exp = 0, TotalExp = 0;
  ChallengeStatus Status = ChallengeStatus::UNKNOWN;
  ChallengeModel Challenge;

  CustomBattleTagModel(const JsonNode& node, const RewardReader& reader);
};

class CustomBattleMetaModel : public BattleCategoryMetaModel {
 public:
  CustomBattleMetaModel(const JsonNode& node, double now);
};

struct CustomBattleReadyInfoModel : AbstractPvPReadyInfoModel {
  explicit CustomBattleReadyInfoModel(const std::shared_ptr<CustomBattleAreaModel>& area);
};

// --- Invitations

NAMED_ENUM(CustomInviteStatus, UNKNOWN, AVAILABLE, JOINED, BLOCKED);

struct CustomBattleInviteFriendModel : FriendModel {
  CustomInviteStatus InviteStatus = CustomInviteStatus::UNKNOWN;

  explicit CustomBattleInviteFriendModel(const JsonNode& node);
};

struct CustomBattleInviteFriendListModel {
  std::vector<CustomBattleInviteFriendModel> Friends;

  explicit CustomBattleInviteFriendListModel(const JsonNode& node);
};

// --- Reports

struct CustomBattleReportModel {
  std::shared_ptr<CustomBattleAreaModel> BattleArea;
  // Empty when there is no score, which differs from a score of 0.
  std::optional<int> ClimaxScore;
  // IsBattleJoined has no default, as the constructor always sets it: the player took part if the
  // node carries a "ranking".
  bool IsClimaxBattle = false, IsBattleJoined;

  CustomBattleReportModel(const JsonNode& node, const RewardReader& reader);
};

struct CustomBattleReportListModel {
  std::vector<CustomBattleReportModel> Reports;

  CustomBattleReportListModel(const JsonNode& node, const RewardReader& reader);
  // The pointer leads into Reports, so it must not be kept across a change of that vector. Writing
  // through it changes the list itself, which is how ReplaceReport works.
  CustomBattleReportModel* GetReport(std::string_view customBattleId);  // null: none
  void ReplaceReport(const CustomBattleReportModel& detail);
};

// --- Events for those who organise tournaments

class CustomBattleCreateEventModel {
 public:
  explicit CustomBattleCreateEventModel(const JsonNode& node);
  std::optional<BannerModel> GetBanner(double now, BattleScheduleTerm toTerm) const;  // until that term has ended

 private:
  std::string eventId_, name_, bannerURL_;
  BattleScheduleListModel schedules_;
};

class CustomBattleCreateEventDetailModel {
 public:
  explicit CustomBattleCreateEventDetailModel(const JsonNode& node);

  std::string BannerURL, RankingText, DescURL;

  // Null when no term is running, also in a gap between two terms.
  const BattleScheduleModel* TargetSchedule(double now) const { return schedules_.GetNow(now); }
  std::optional<BannerModel> GetBanner(double now) const;
  // The second test matters in a gap: with terms from 0 to 10 and from 20 to 30, GetBanner still
  // gives a banner at 15, but no term is running, so the result is false.
  bool IsInTerm(double now) const { return GetBanner(now) && TargetSchedule(now); }

 private:
  BattleScheduleListModel schedules_;
};

struct CustomBattleCreateEventBattleModel {
  std::shared_ptr<CustomBattleAreaModel> BattleInfo;
  int Ranking = 0;
  bool IsClimaxBattle = false;
  std::int64_t ClimaxScore = 0;
  CustomBattleJoinAs JoinAs = CustomBattleJoinAs::NONE;

  CustomBattleCreateEventBattleModel(const JsonNode& node, const RewardReader& reader);
};

struct CustombattleCreateEventRankingModel {
  CustomBattleCreateEventDetailModel EventDetail;
  std::vector<CustomBattleCreateEventBattleModel> EventBattles;

  CustombattleCreateEventRankingModel(const JsonNode& node, const RewardReader& reader);
};

}  // namespace game
