/*
 * Talks to the server about tournaments, from the search to the report. Create, Join and Cancel go
 * through SendPaying, and models that need a reward reader get the current one at the moment the
 * answer is read. FormOf turns the player's input into the form for a new tournament. The
 * reservations live both in CustomBattleReservationUseCase and in the APICacheTable, and Change
 * keeps the two in step.
 */
#include "game/services/data/custom_battle_requests.h"

#include <algorithm>

#include "game/definitions/battles/custom_battle_words.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/shared/record_reading.h"
#include "game/services/data/paying.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"

namespace game {
namespace {

using namespace APIFlags;

// RetrieveReservationList and Change must use the same key, or a change would leave the old list
// to be served from the cache.
constexpr APICacheKey RESERVATIONS = APICacheKeys::CUSTOM_BATTLE_RESERVATION_LIST;

// An empty id is left out of the request. Flags that a caller passes replace the default, so one
// that wants MASTER_CHECK along with others has to name it again.
APIRequest About(std::string_view path, const std::string& customBattleId, unsigned flags = MASTER_CHECK) {
  return APIRequest(path, flags).WithUnlessEmpty("custom_battle_id", customBattleId);
}

Task<UserListModel<UserModel>> GetUsers(const APIRequest& request) {
  return request.SendAsync([](const JsonNode& data) { return UserListModel<UserModel>(data, "member"); });
}

Task<CustomBattlePickUpResultModel> AskPickup() {
  return APIRequest("/custombattle/pickup", MASTER_CHECK | PLAIN_ANSWER).SendAsync([](const JsonNode& data) {
    return CustomBattlePickUpResultModel(data, CurrentRewardReader());
  });
}

APIRequest SearchDetail(const CustomBattleInput& input) {
  APIRequest request("custombattle/searchdetail", MASTER_CHECK | PLAIN_ANSWER);
  // UNKNOWN sends nothing, COIN sends true, and any other bet type sends false.
  if (input.BetType != CustomBattleBetType::UNKNOWN)
    request.With("bet_battle_coin", input.BetType == CustomBattleBetType::COIN);
  request.With("name", input.Name);
  if (input.BattleDuration != 0) request.With("battle_duration_min", input.BattleDuration);
  request.WithUnlessEmpty("concept_id", input.ConceptId.Value)
      .With("allow_join_after_start", input.AllowJoinAfterStart)
      .With("current_user_num_min", input.MinUserNum)
      .With("current_user_num_max", input.MaxUserNum)
      .With("deck_cost_min", input.MinDeckCost)
      .With("deck_cost_max", input.MaxDeckCost);
  // Each deck type has a field of its own. With BEATDOWN and DECK chosen, those two are true and
  // the other two false; with no type chosen all four go out as false.
  const auto needs = [&](DeckType type) { return std::ranges::count(input.DeckTypes, type) > 0; };
  request.With("need_deck_type_beatdown", needs(DeckType::BEATDOWN))
      .With("need_deck_type_combination", needs(DeckType::COMBINATION))
      .With("need_deck_type_control", needs(DeckType::CONTROL))
      .With("need_deck_type_deck", needs(DeckType::DECK))
      .With("entry_remain_min", input.EntryRemainMinutes.Upper)
      .With("is_bonus", input.IsBonus)
      .With("deck_kind", DeckDefinition::ToLower(input.DeckKind));
  // As with the bet there are three outcomes: nothing for NONE, true for EXISTS, false for the
  // rest.
  if (input.CardLimitation != CustomBattleCardLimitation::NONE)
    request.With("exists_card_limitation", input.CardLimitation == CustomBattleCardLimitation::EXISTS);
  return request;
}

// ID uses the BattleId alone, SEARCH the fields that SearchDetail reads. For other types the input
// is ignored, so Search can be called without one.
APIRequest SearchRequest(CustomBattleSearchType type, const CustomBattleInput& input) {
  if (type == CustomBattleSearchType::ID) return Endpoints::CustomBattleSearchIdAPI(input.BattleId);
  if (type == CustomBattleSearchType::SEARCH) return SearchDetail(input);
  return APIRequest("custombattle/recommend", MASTER_CHECK | PLAIN_ANSWER);
}

}  // namespace

namespace CustomBattleAPIRepository {

Task<std::shared_ptr<CustomBattleInfoModel>> GetInfo() {
  return AskForNews(Endpoints::CustomBattleInfoAPI(), [](const JsonNode& data) {
    return std::make_shared<CustomBattleInfoModel>(data, CurrentRewardReader(), UserManager::Instance().User().UserId);
  });
}

// Passes PLAIN_ANSWER alone, so this request goes without the MASTER_CHECK that About would add by
// default.
Task<std::vector<TickerModel>> UpdateTicker(const std::string& battleAreaId) {
  return About("custombattle/tickerupdate", battleAreaId, PLAIN_ANSWER).SendAsync([](const JsonNode& data) {
    return ReadRecords<TickerModel>(data["ticker"]);
  });
}

// AskPickup is handed over and not called, so the cache decides whether a request goes out.
Task<std::shared_ptr<CustomBattlePickUpResultModel>> Pickup() {
  return AsyncAPICache::RetrieveAsync<CustomBattlePickUpResultModel>(APICacheKeys::CUSTOM_BATTLE_PICK_UP, AskPickup);
}

Task<UserListModel<UserModel>> GetMembers(const std::string& customBattleId) {
  return GetUsers(About("/custombattle/member", customBattleId, MASTER_CHECK | PLAIN_ANSWER));
}

Task<UserListModel<UserModel>> GetResevedMemberList(const std::string& customBattleId) {
  return GetUsers(About("custombattle/reservedmember", customBattleId, MASTER_CHECK | PLAIN_ANSWER));
}

Task<CustomBattleSearchListModel> Search(CustomBattleSearchType type, const CustomBattleInput& input) {
  return SearchRequest(type, input).SendAsync([](const JsonNode& data) {
    return CustomBattleSearchListModel(data, CurrentRewardReader());
  });
}

Task<CustomBattleInviteFriendListModel> GetInviteList(const std::string& customBattleId) {
  return About("/custombattle/invitelist", customBattleId).SendAsync<CustomBattleInviteFriendListModel>();
}

Task<> Invite(const std::string& customBattleId, const std::vector<std::uint64_t>& friendIds) {
  JsonNode ids = JsonNode::Array();
  for (const std::uint64_t id : friendIds) ids.Add(id);
  const APIRequest request =
      About("/custombattle/invite", customBattleId, MASTER_CHECK | TRANSACTION).With("invite_user_id", ids);
  co_await request.SendAsync();
}

Task<> Create(const APIRequest& request) {
  co_await SendPaying(request);
}

Task<> Join(const std::string& customBattleId, const std::optional<std::string>& password, CustomBattleSearchType from,
            bool joinAfterStart) {
  co_await SendPaying(Endpoints::CustomBattleJoinAPI(customBattleId, password, from, joinAfterStart));
}

Task<> Start(const std::string& customBattleId) {
  co_await Endpoints::CustomBattleStartAPI(customBattleId).SendAsync();
}

Task<ResultMessageListModel> Cancel(const std::string& customBattleId) {
  return SendPaying(Endpoints::CustomBattleCancelAPI(customBattleId),
                    [](const JsonNode& data) { return ResultMessageListModel(data, CurrentRewardReader()); });
}

Task<CustomBattleReportListModel> GetReports() {
  return Endpoints::CustomBattleReportAPI().SendAsync(
      [](const JsonNode& data) { return CustomBattleReportListModel(data, CurrentRewardReader()); });
}

Task<CustomBattleReportModel> GetReportDetail(const std::string& battleId) {
  return Endpoints::CustomBattleReportDetailAPI(battleId).SendAsync(
      [](const JsonNode& data) { return CustomBattleReportModel(data, CurrentRewardReader()); });
}

Task<CustombattleCreateEventRankingModel> GetCreateEventRanking(const std::string& eventId) {
  return APIRequest("/custombattle/createeventranking", MASTER_CHECK | PLAIN_ANSWER)
      .With("event_id", eventId)
      .SendAsync([](const JsonNode& data) { return CustombattleCreateEventRankingModel(data, CurrentRewardReader()); });
}

}  // namespace CustomBattleAPIRepository

Endpoints::CustomBattleForm FormOf(const CustomBattleInput& input) {
  Endpoints::CustomBattleForm form;
  form.Name = input.Name;
  form.Password = input.Password;
  form.ConceptId = input.ConceptId.Value;
  form.HashTag = input.HashTag;
  form.BetBattleCoin = input.BetBattleCoin;
  form.BattleDuration = input.BattleDuration;
  form.EntryDuration = input.EntryDuration();
  // Without a reservation the field keeps the form's default, whatever start time the input still
  // holds.
  if (input.IsReservation()) form.BattleFromTime = input.BattleFromTime;
  form.Kind = input.DeckKind;
  form.MaxDeckCost = input.MaxDeckCost;
  form.BattleCountLimit = input.BattleCountLimit;
  form.DeckTypes = input.DeckTypes;
  // Boards and cards shrink to their ids, in the order of their lists.
  for (const BattleBoardModel& board : input.BoardList) form.BoardIds.push_back(board.BoardId);
  for (const MetaCard& card : input.BanCards) form.BanCardIds.push_back(card->Id);
  for (const MetaCard& card : input.RequiredCards) form.RequiredCardIds.push_back(card->Id);
  // An unset choice counts as yes: nullopt becomes true, while false stays false.
  form.AllowJoinAfterStart = input.AllowJoinAfterStart.value_or(true);
  form.ExistsRankingDiffPoint = input.ExistsRankingDiffPoint;
  form.AppliedClassMatchMastersRule = input.AppliedClassMatchMastersRule;
  form.InviteUserIds = input.InviteUserIds;
  return form;
}

// --- Reservations

Task<> CustomBattleReservationUseCase::RetrieveReservationList() {
  const auto ask = [] {
    return APIRequest("custombattle/reservationlist").SendAsync([](const JsonNode& data) {
      return List(data, CurrentRewardReader());
    });
  };
  // If the request fails, the co_await throws and the former list stays in place.
  reservations_ = co_await AsyncAPICache::RetrieveAsync<List>(RESERVATIONS, ask);
  // A list from the cache may be minutes old, so it is brought up to the present time at each
  // call.
  reservations_->UpdateAll(APIClock::Now());
}

Task<> CustomBattleReservationUseCase::Reserve(std::string battleAreaId, CustomBattleSearchType searchType) {
  return Change(About("custombattle/reservation", battleAreaId, MASTER_CHECK | TRANSACTION)
                    .WithUnlessEmpty("reservation_from", CustomBattleDefinition::ToRequest(searchType)));
}

Task<> CustomBattleReservationUseCase::Cancel(std::string battleAreaId) {
  return Change(About("custombattle/reservationcancel", battleAreaId, MASTER_CHECK | TRANSACTION));
}

// The list keeps its age. One whose change has failed may be out of date.
Task<> CustomBattleReservationUseCase::Change(APIRequest request) {
  // The request is sent with callbacks instead of SendAsync, for a failure has to clear the cache
  // before the caller hears of it. The parameter is a value, so it lives as long as the coroutine
  // waits.
  CompletionSource<std::shared_ptr<List>> source;
  const APIFailure failed = APIRequest::FailureOf(source.GetTask().Operation());
  request.Send(
      [source](const JsonNode& data) {
        // One object goes both to the cache and to reservations_, so the two cannot drift apart
        // after a change.
        const auto list = std::make_shared<List>(data, CurrentRewardReader());
        // A list fetched at second 1000 and changed at 1200 still counts as fetched at 1000, so
        // with five minutes of life it is due again at 1300. The cache is set before the result,
        // so that whoever waited finds the new list there.
        APICacheTable::Set(RESERVATIONS.Key,
                           {.CachedTime = APICacheTable::CachedTime(RESERVATIONS.Key), .CachedData = list});
        source.SetResult(list);
      },
      [failed](const APIError& error) {
        // Cleared first, so that a caller who retrieves the list after the failure gets it from
        // the server.
        APICacheTable::Unset(RESERVATIONS);
        failed(error);
      });
  reservations_ = co_await source.GetTask();
}

}  // namespace game
