// The modes of online play: their information, rankings and reports. What a mode's information tells the player comes
// once, so a repeated request must bring the same.
#include <algorithm>
#include <array>

#include "game/definitions/battles/custom_battle_words.h"
#include "game/services/server/endpoints.h"

namespace game::Endpoints {

using namespace APIFlags;

// --- Class match, cups and campaigns

APIRequest ClassMatchRankingAPI(Text season, Text type) {
  return APIRequest("/classmatch/ranking", MASTER_CHECK | PLAIN_ANSWER).With("season", season).With("type", type);
}

APIRequest ClassMatchSeasonReportDetailAPI(Text season) {
  return APIRequest("/classmatch/reportdetail", MASTER_CHECK).With("season", season);
}

APIRequest CupInfoAPI() {
  return APIRequest("/cup/info", MASTER_CHECK | TRANSACTION);
}

APIRequest CupRankingAPI(Text cupId, Text type) {
  return APIRequest("/cup/ranking", MASTER_CHECK | PLAIN_ANSWER).With("cup_id", cupId).With("type", type);
}

APIRequest CpRankingAPI(CpRankingType campaign, Text type) {
  return APIRequest("/" + WordOf(campaign) + "/ranking", MASTER_CHECK | PLAIN_ANSWER).With("type", type);
}

// --- The colosseum

APIRequest ColosseumInfoAPI(Text colosseumId) {
  return APIRequest("/colosseum/info", MASTER_CHECK | TRANSACTION).With("colosseum_id", colosseumId);
}

APIRequest ColosseumChallengeAPI(Text colosseumId) {
  return APIRequest("/colosseum/challenge", MASTER_CHECK | TRANSACTION).With("colosseum_id", colosseumId);
}

APIRequest ColosseumTagInfoAPI(Text colosseumId) {
  return APIRequest("/colosseum/taginfo", MASTER_CHECK).With("colosseum_id", colosseumId);
}

APIRequest ColosseumTagIdSearchAPI(Text colosseumId, Text userUqId) {
  return APIRequest("/colosseum/tagidsearch", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .With("user_uqid", userUqId);
}

APIRequest ColosseumTagIdSearchAPIWithUserId(Text colosseumId, Text userId) {
  return APIRequest("/colosseum/tagidsearch", MASTER_CHECK).With("colosseum_id", colosseumId).With("user_id", userId);
}

APIRequest ColosseumTagApplyAPI(Text colosseumId, Text userId, Text from) {
  return APIRequest("/colosseum/tagapply", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .With("user_id", userId)
      .With("from", from);
}

APIRequest ColosseumTagApplyCancelAPI(Text colosseumId, Text tagRequestNo) {
  return APIRequest("/colosseum/tagapplycancel", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .With("tag_request_no", tagRequestNo);
}

APIRequest ColosseumTagAgreeAPI(Text colosseumId, Text tagReceiveNo) {
  return APIRequest("/colosseum/tagagree", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .With("tag_receive_no", tagReceiveNo);
}

APIRequest ColosseumTagReceiveCheckAPI(Text colosseumId) {
  return APIRequest("/colosseum/tagreceivecheck", NONE).With("colosseum_id", colosseumId);
}

APIRequest ColosseumTagSetStyleAPI(Text colosseumId, const std::vector<int>& styleIds) {
  JsonNode ids = JsonNode::Array();
  for (size_t i = 0; i < styleIds.size() && i < 2; ++i) ids.Add(styleIds[i]);
  return APIRequest("/colosseum/tagsetstyle", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .With("set_playstyle_id", ids);
}

APIRequest TagDisbandAPI(Text colosseumId) {
  return APIRequest("/colosseum/tagdisband", MASTER_CHECK).With("colosseum_id", colosseumId);
}

APIRequest TagQuickSearchAPI(Text colosseumId, OptionalText ticket) {
  return APIRequest("/colosseum/tagquicksearch", TRANSACTION).With("colosseum_id", colosseumId).With("ticket", ticket);
}

APIRequest TagQuickSearchLeaveAPI(Text colosseumId, Text ticket) {
  return APIRequest("/colosseum/tagquicksearchleave", NONE).With("colosseum_id", colosseumId).With("ticket", ticket);
}

APIRequest TagQuickSearchSuccessAPI(Text colosseumId, std::uint64_t partnerUserId, OptionalText matchToken) {
  return APIRequest("/colosseum/tagquicksearchsuccess", NONE)
      .With("colosseum_id", colosseumId)
      .With("partner_user_id", partnerUserId)
      .With("match_token", matchToken.value_or("token_empty"));
}

APIRequest RentalInfoAPI(Text colosseumId) {
  return APIRequest("/colosseum/rentalinfo", MASTER_CHECK).With("colosseum_id", colosseumId);
}

APIRequest RentalLendAPI(Text colosseumId, const std::vector<LentCard>& cards) {
  JsonNode list = JsonNode::Array();
  for (const LentCard& card : cards) list.Add(JsonNode::Object({{"card_id", card.Id}, {"card_uqid", card.UqId}}));
  return APIRequest("/colosseum/rentallend", MASTER_CHECK).With("colosseum_id", colosseumId).With("card", list);
}

APIRequest RentalRequestAPI(Text colosseumId, const Texts& rentalRequestCardIds) {
  return APIRequest("/colosseum/rentalrequest", MASTER_CHECK)
      .With("colosseum_id", colosseumId)
      .WithTexts("rental_request_card_id", rentalRequestCardIds);
}

APIRequest RentalUseAPI(Text colosseumId, Text cardUqId) {
  return APIRequest("/colosseum/rentaluse", MASTER_CHECK).With("colosseum_id", colosseumId).With("card_uqid", cardUqId);
}

// --- Custom battles

APIRequest CustomBattleCreateAPI(const CustomBattleForm& form) {
  APIRequest request("/custombattle/create", MASTER_CHECK | TRANSACTION);
  request.With("custom_battle_name", form.Name)
      .With("bet_battle_coin", form.BetBattleCoin)
      .WithUnlessEmpty("password", form.Password)
      .With("battle_duration_min", form.BattleDuration);
  if (form.BattleFromTime)
    request.With("battle_from_time", form.BattleFromTime);
  else
    request.With("entry_duration_min", form.EntryDuration);
  if (form.Kind != DeckKind::CUP) request.With("deck_cost", form.MaxDeckCost);
  for (DeckType type : {DeckType::BEATDOWN, DeckType::COMBINATION, DeckType::CONTROL, DeckType::DECK})
    request.With("need_deck_type_" + WordOf(type), std::ranges::count(form.DeckTypes, type) > 0);
  if (form.BattleCountLimit > 0) request.With("battle_cnt_limit", form.BattleCountLimit);
  request.WithTexts("board_id_list", form.BoardIds)
      .WithTexts("ban_card_id", form.BanCardIds)
      .With("deck_kind", WordOf(form.Kind))
      .With("concept_id", form.ConceptId)
      .With("hash_tag", form.HashTag)
      .With("allow_join_after_start", form.AllowJoinAfterStart)
      .With("exists_ranking_diff_point", form.ExistsRankingDiffPoint);
  if (form.Kind == DeckKind::CLASS_MATCH)
    request.With("applied_class_match_masters_rule", form.AppliedClassMatchMastersRule);
  JsonNode invited = JsonNode::Array();
  for (std::uint64_t id : form.InviteUserIds) invited.Add(id);
  return request.With("invite_user_id", invited).WithTexts("required_card_id", form.RequiredCardIds);
}

APIRequest CustomBattleSearchIdAPI(Text customBattleId) {
  return APIRequest("/custombattle/searchid", MASTER_CHECK | PLAIN_ANSWER).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleJoinAPI(Text customBattleId, OptionalText password, CustomBattleSearchType from,
                               bool joinAfterStart) {
  return APIRequest("/custombattle/join", MASTER_CHECK | TRANSACTION)
      .With("custom_battle_id", customBattleId)
      .With("password", password)
      .WithUnlessEmpty("join_from", CustomBattleDefinition::ToRequest(from))
      .With("join_after_start", joinAfterStart);
}

APIRequest CustomBattleInfoAPI() {
  return APIRequest("/custombattle/info", MASTER_CHECK | TRANSACTION);
}

APIRequest CustomBattleInfoUpdateAPI(Text customBattleId) {
  return APIRequest("/custombattle/infoupdate", PLAIN_ANSWER | IGNORE_EVENTS).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleStartAPI(Text customBattleId) {
  return APIRequest("/custombattle/start", MASTER_CHECK | TRANSACTION).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleCancelAPI(Text customBattleId) {
  return APIRequest("/custombattle/cancel", MASTER_CHECK | TRANSACTION).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleRankingAPI(Text customBattleId) {
  return APIRequest("/custombattle/ranking", MASTER_CHECK | PLAIN_ANSWER).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleReportAPI() {
  return APIRequest("/custombattle/report", MASTER_CHECK);
}

APIRequest CustomBattleReportDetailAPI(Text customBattleId) {
  return APIRequest("/custombattle/reportdetail", MASTER_CHECK).With("custom_battle_id", customBattleId);
}

APIRequest CustomBattleReceivePrizeAPI() {
  return APIRequest("/custombattle/receiveprize", MASTER_CHECK | TRANSACTION);
}

APIRequest CustomBattleChallengeAPI() {
  return APIRequest("/custombattle/challenge", MASTER_CHECK);
}

APIRequest CustomBattleAchievementClimaxBattleAPI() {
  return APIRequest("/custombattle/achievementclimaxbattle", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest CustomBattleAchievementPermanentAPI() {
  return APIRequest("/custombattle/achievementpermanent", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest CustombattleAchievementWeekendAPI() {
  return APIRequest("/custombattle/achievementweekend", MASTER_CHECK | PLAIN_ANSWER);
}

APIRequest CustomBattleShareLogAPI(Text from) {
  return APIRequest("/custombattle/sharelog", IGNORE_EVENTS).With("from", from);
}

APIRequest CustomBattleSNSLogAPI(Text timing) {
  return APIRequest("/custombattle/snslog", IGNORE_EVENTS).With("timing", timing);
}

// --- Royal battle

APIRequest RoyalBattleInfoAPI() {
  return APIRequest("/royalbattle/info", MASTER_CHECK | TRANSACTION);
}

APIRequest RoyalBattleRankingAPI(Text termId, Text type) {
  return APIRequest("/royalbattle/ranking", MASTER_CHECK | PLAIN_ANSWER).With("term_id", termId).With("type", type);
}

APIRequest RoyalBattleReportAPI() {
  return APIRequest("/royalbattle/report", MASTER_CHECK);
}

APIRequest RoyalBattleReportDetailAPI(Text termId) {
  return APIRequest("/royalbattle/reportdetail", MASTER_CHECK).With("term_id", termId);
}

APIRequest StockChallengeListAPI() {
  return APIRequest("/royalbattle/stockchallenge/list", MASTER_CHECK);
}

APIRequest StockChallengeChangeAPI(int id) {
  return APIRequest("/royalbattle/stockchallenge/change", MASTER_CHECK | TRANSACTION).With("id", id);
}

// --- The Skarvel championship

APIRequest SkarvelBannerAPI() {
  return APIRequest("/skarvel/banner", MASTER_CHECK);
}

APIRequest SkarvelInfoAPI() {
  return APIRequest("/skarvel/info", MASTER_CHECK | TRANSACTION);
}

APIRequest SkarvelRankingAPI(Text skarvelSeason, Text type) {
  return APIRequest("/skarvel/ranking", MASTER_CHECK | PLAIN_ANSWER)
      .With("skarvel_season", skarvelSeason)
      .With("type", type);
}

APIRequest SkarvelReportAPI() {
  return APIRequest("/skarvel/report", MASTER_CHECK);
}

APIRequest SkarvelReportDetailAPI(Text skarvelSeason) {
  return APIRequest("/skarvel/reportdetail", MASTER_CHECK).With("skarvel_season", skarvelSeason);
}

APIRequest SkarvelSummaryAPI(Text skarvelSeason) {
  return APIRequest("/skarvel/summary", MASTER_CHECK | PLAIN_ANSWER).With("skarvel_season", skarvelSeason);
}

}  // namespace game::Endpoints
