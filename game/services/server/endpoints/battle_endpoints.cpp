// Battles: against the computer, the search for an opponent, and what settles an online game.
#include "game/base/crash_report.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/services/server/endpoints.h"

namespace game::Endpoints {

using namespace APIFlags;

namespace {

// Names the deck by exactly one key. A TrialDeckId that is not empty wins, and deck.No is then
// left out. With No 3 and an empty TrialDeckId the result is {"deck_no": 3}. The colosseum search
// and the quick search both hand this object to WithMembers.
JsonNode DeckKeysOf(const SearchDeck& deck) {
  return deck.TrialDeckId.empty() ? JsonNode::Object({{"deck_no", deck.No}})
                                  : JsonNode::Object({{"trial_deck_id", deck.TrialDeckId}});
}

// Serves the seven leave calls that send the ticket and nothing else. Without a ticket the result
// is a default APIRequest with no path and no host flag, so callers must be ready for a request
// that names no endpoint. Only presence is tested: a ticket that is there but empty still makes a
// real request.
APIRequest Leave(Text path, OptionalText ticket) {
  return ticket ? APIRequest(path, MATCHING_HOST).With("ticket", ticket) : APIRequest();
}

// Only writes a log line. It neither throws nor changes the kind, so the caller goes on to build
// its request with UNKNOWN. The request argument is the caller's own name and tells the log lines
// apart.
void NoteUnknown(DeckKind kind, const std::string& request) {
  if (kind == DeckKind::UNKNOWN) CrashReportHelper::Log(request + ": the deck kind is unknown");
}

}  // namespace

// --- Against the computer

APIRequest VsCpuAPI() {
  return APIRequest("/battle/vscpu", MASTER_CHECK);
}

// The kind travels as the word from WordOf, not as the enum's number, so reordering DeckKind does
// not by itself change what this function passes on.
APIRequest BattleDeckAPI(int deckNo, DeckKind deckKind) {
  return APIRequest("/battle/deck", MASTER_CHECK).With("deck_no", deckNo).With("deck_kind", WordOf(deckKind));
}

APIRequest BattleHelperAPI() {
  return APIRequest("/battle/helper", MASTER_CHECK | PLAIN_ANSWER);
}

// The season may be absent. The optional goes to With as it is, so there is no branch for stages
// without a season.
APIRequest EnemyDeckAPI(Text stageId, OptionalText towerSeason) {
  return APIRequest("/battle/enemydeck", PLAIN_ANSWER).With("stage_id", stageId).With("tower_season", towerSeason);
}

APIRequest FirstPlayListAPI() {
  return APIRequest("/battle/firstplaylist", NONE);
}

// A battle against the computer is named by battle_no and battle_id together with the try count;
// GuidSearchPvPAPI, its online counterpart, sends a single battle number.
APIRequest GuidSearchAPI(Text battleNo, int battleId, int tryCount, Text guideType) {
  return APIRequest("/battle/guidesearch", NONE)
      .With("battle_no", battleNo)
      .With("battle_id", battleId)
      .With("try_count", tryCount)
      .With("guide_type", guideType);
}

APIRequest TowerDetailAPI(Text towerSeason) {
  return APIRequest("/battle/towerdetail", MASTER_CHECK).With("tower_season", towerSeason);
}

APIRequest TowerFriendAPI(Text towerSeason, Text stageId) {
  return APIRequest("/tower/friend", MASTER_CHECK).With("tower_season", towerSeason).With("stage_id", stageId);
}

APIRequest TowerRankingAPI(Text towerSeason) {
  return APIRequest("/tower/ranking", MASTER_CHECK | PLAIN_ANSWER).With("tower_season", towerSeason);
}

// Takes the same two keys as TowerSkipAPI but without TRANSACTION: this one asks, the other one
// carries out the skip.
APIRequest TowerSkipCheckAPI(Text towerSeason, Text stageId) {
  return APIRequest("/tower/skipcheck", MASTER_CHECK).With("tower_season", towerSeason).With("stage_id", stageId);
}

APIRequest TowerSkipAPI(Text towerSeason, Text stageId) {
  return APIRequest("/tower/skip", MASTER_CHECK | TRANSACTION)
      .With("tower_season", towerSeason)
      .With("stage_id", stageId);
}

// --- Looking for an opponent

APIRequest PvPBattleClassMatchAPI(OptionalText ticket, int deckNo, OptionalText classMatchSeason,
                                  OptionalText classMatchDate, double assetLastModified) {
  // The ticket is optional, so one function serves both a search that has no ticket yet and one
  // that already holds it. PvPBattleClassMatchLeaveAPI, in contrast, builds a real request only
  // when there is a ticket.
  return APIRequest("/pvpbattle/classmatch", MATCHING_HOST | TRANSACTION)
      .With("ticket", ticket)
      .With("deck_no", deckNo)
      .With("class_match_season", classMatchSeason)
      .With("class_match_date", classMatchDate)
      .With("asset_last_modified", assetLastModified);
}

// Sends the same keys as PvPBattleClassMatchAPI, including class_match_season and
// class_match_date; only the path differs.
APIRequest PvPBattleGloryModeAPI(OptionalText ticket, int deckNo, OptionalText classMatchSeason,
                                 OptionalText classMatchDate, double assetLastModified) {
  return APIRequest("/pvpbattle/glorymode", MATCHING_HOST | TRANSACTION)
      .With("ticket", ticket)
      .With("deck_no", deckNo)
      .With("class_match_season", classMatchSeason)
      .With("class_match_date", classMatchDate)
      .With("asset_last_modified", assetLastModified);
}

// Takes a SearchDeck instead of a number because a trial deck may be used here. DeckKeysOf decides
// between deck_no and trial_deck_id, and unlike the quick search no deck_kind goes along.
APIRequest PvPBattleColosseumAPI(Text colosseumId, OptionalText ticket, const SearchDeck& deck,
                                 double assetLastModified) {
  return APIRequest("/pvpbattle/colosseum", MATCHING_HOST | TRANSACTION)
      .With("colosseum_id", colosseumId)
      .With("ticket", ticket)
      .WithMembers(DeckKeysOf(deck))
      .With("asset_last_modified", assetLastModified);
}

APIRequest PvPBattleCupAPI(Text cupId, int deckNo, OptionalText ticket, double assetLastModified) {
  return APIRequest("/pvpbattle/cup", MATCHING_HOST | TRANSACTION)
      .With("cup_id", cupId)
      .With("deck_no", deckNo)
      .With("ticket", ticket)
      .With("asset_last_modified", assetLastModified);
}

APIRequest PvPBattleCustomBattleAPI(Text customBattleId, int deckNo, OptionalText ticket, double assetLastModified) {
  return APIRequest("/pvpbattle/custombattle", MATCHING_HOST | TRANSACTION)
      .With("custom_battle_id", customBattleId)
      .With("deck_no", deckNo)
      .With("ticket", ticket)
      .With("asset_last_modified", assetLastModified);
}

// Both deck_no and deck_group_no are optional and both are passed on as given. Which of them is
// set is the caller's choice; nothing is checked or preferred here.
APIRequest PvPBattleSkarvelAPI(OptionalText ticket, std::optional<int> deckNo, std::optional<int> deckGroupNo,
                               Text skarvelSeason, int round, double assetLastModified) {
  return APIRequest("/pvpbattle/skarvel", MATCHING_HOST | TRANSACTION)
      .With("ticket", ticket)
      .With("deck_no", deckNo)
      .With("deck_group_no", deckGroupNo)
      .With("skarvel_season", skarvelSeason)
      .With("round", round)
      .With("asset_last_modified", assetLastModified);
}

// Names a group of decks rather than a single deck, and the group number is required, unlike in
// PvPBattleSkarvelAPI.
APIRequest PvPBattleRoyalBattleAPI(OptionalText ticket, int deckGroupNo, Text termId, Text royalBattleDate,
                                   double assetLastModified) {
  return APIRequest("/pvpbattle/royalbattle", MATCHING_HOST | TRANSACTION)
      .With("ticket", ticket)
      .With("deck_group_no", deckGroupNo)
      .With("term_id", termId)
      .With("royal_battle_date", royalBattleDate)
      .With("asset_last_modified", assetLastModified);
}

// The kind goes through WordUnlessTrial, not WordOf. PvPBattleQuickSearchLeaveAPI does the same,
// and the two must stay alike so that search and leave describe the deck in the same way.
APIRequest PvPBattleQuickSearchAPI(OptionalText ticket, const SearchDeck& deck, double assetLastModified) {
  return APIRequest("/pvpbattle/quicksearch", MATCHING_HOST | TRANSACTION)
      .With("ticket", ticket)
      .WithMembers(DeckKeysOf(deck))
      .With("deck_kind", WordUnlessTrial(deck.Kind))
      .With("asset_last_modified", assetLastModified);
}

// Has no TRANSACTION flag, unlike the ticket searches above. The deck kind, ticket and pvp_group
// sent here come back in PvPBattleNearSearchLeaveAPI, so a caller has to keep them until it
// leaves.
APIRequest PvPBattleNearSearchAPI(DeckKind deckKind, OptionalText ticket, OptionalText pvpGroup, double lat, double lon,
                                  double assetLastModified) {
  return APIRequest("/pvpbattle/nearsearch", MATCHING_HOST)
      .With("deck_kind", WordOf(deckKind))
      .With("ticket", ticket)
      .With("pvp_group", pvpGroup)
      .With("lat", lat)
      .With("lon", lon)
      .With("asset_last_modified", assetLastModified);
}

// This search and PvPBattleFriendAPI use MASTER_CHECK and send no ticket, which is why neither has
// a leave call among the functions below.
APIRequest PvPBattleIdSearchAPI(DeckKind deckKind, Text userUqId, double assetLastModified) {
  return APIRequest("/pvpbattle/idsearch", MASTER_CHECK | MATCHING_HOST)
      .With("deck_kind", WordOf(deckKind))
      .With("user_uqid", userUqId)
      .With("asset_last_modified", assetLastModified);
}

APIRequest PvPBattleFriendAPI(DeckKind deckKind, double assetLastModified) {
  return APIRequest("/pvpbattle/friend", MASTER_CHECK | MATCHING_HOST)
      .With("deck_kind", WordOf(deckKind))
      .With("asset_last_modified", assetLastModified);
}

// From here to PvPBattleRoyalBattleLeaveAPI each function only picks a path, which is the path of
// its search with "leave" added: /pvpbattle/classmatch becomes /pvpbattle/classmatchleave. The
// case of no ticket is settled in Leave.
APIRequest PvPBattleClassMatchLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/classmatchleave", ticket);
}

APIRequest PvPBattleGloryModeLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/glorymodeleave", ticket);
}

APIRequest PvPBattleColosseumLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/colosseumleave", ticket);
}

APIRequest PvPBattleCupLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/cupleave", ticket);
}

APIRequest PvPBattleCustomBattleLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/custombattleleave", ticket);
}

APIRequest PvPBattleSkarvelLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/skarvelleave", ticket);
}

APIRequest PvPBattleRoyalBattleLeaveAPI(OptionalText ticket) {
  return Leave("/pvpbattle/royalbattleleave", ticket);
}

// Cannot go through Leave because deck_kind has to be sent as well, so it repeats the test for the
// ticket itself.
APIRequest PvPBattleQuickSearchLeaveAPI(DeckKind deckKind, OptionalText ticket) {
  // Comes before NoteUnknown, so a call with nothing to leave returns the default request and
  // writes no log line, even when the kind is UNKNOWN.
  if (!ticket) return {};
  // An unknown kind is logged but does not stop the leave; the request below is still built with
  // it.
  NoteUnknown(deckKind, "PvPBattleQuickSearchLeaveAPI");
  return APIRequest("/pvpbattle/quicksearchleave", MATCHING_HOST)
      .With("deck_kind", WordUnlessTrial(deckKind))
      .With("ticket", ticket);
}

// Uses WordOf for the kind, as the near search does, and repeats its pvp_group. The order is the
// same as in the quick search leave: first the ticket, then the log, then the request.
APIRequest PvPBattleNearSearchLeaveAPI(DeckKind deckKind, OptionalText ticket, OptionalText pvpGroup) {
  if (!ticket) return {};
  NoteUnknown(deckKind, "PvPBattleNearSearchLeaveAPI");
  return APIRequest("/pvpbattle/nearsearchleave", MATCHING_HOST)
      .With("deck_kind", WordOf(deckKind))
      .With("ticket", ticket)
      .With("pvp_group", pvpGroup);
}

// --- The opponent and the decks

APIRequest PvPBattleOpponentAPI(Text userId, bool opponentIsNpc) {
  return APIRequest("/pvpbattle/opponent", MASTER_CHECK | MATCHING_HOST)
      .With("user_id", userId)
      .With("opponent_is_npc", opponentIsNpc);
}

APIRequest PvPBattleDeckAPI(int deckNo, DeckKind deckKind, OptionalText colosseumId) {
  return APIRequest("/pvpbattle/deck", NONE)
      .With("deck_no", deckNo)
      .With("deck_kind", WordOf(deckKind))
      .With("colosseum_id", colosseumId);
}

APIRequest PvPBattleOpponentDeckAPI(Text opponentUserId, int opponentDeckNo, DeckKind deckKind,
                                    OptionalText colosseumId, std::optional<int> opponentGroupNo) {
  // opponentDeckNo is a plain int, so a value below 1 stands for "no number". A 1 is sent as 1,
  // while 0 or -1 turns into a null node. opponentGroupNo needs no such test because it is already
  // optional.
  return APIRequest("/pvpbattle/opponentdeck", NONE)
      .With("opponent_user_id", opponentUserId)
      .With("opponent_deck_no", opponentDeckNo >= 1 ? JsonNode(opponentDeckNo) : nullptr)
      .With("deck_kind", WordOf(deckKind))
      .With("colosseum_id", colosseumId)
      .With("opponent_group_no", opponentGroupNo);
}

// A trial deck is found by its text id alone, so this endpoint gets neither a deck number nor a
// deck kind.
APIRequest PvPBattleOpponentTrialDeckAPI(Text opponentUserId, Text opponentTrialDeckId) {
  return APIRequest("/pvpbattle/opponenttrialdeck", NONE)
      .With("opponent_user_id", opponentUserId)
      .With("opponent_trial_deck_id", opponentTrialDeckId);
}

APIRequest PvPBattleLiveAPI() {
  return APIRequest("/pvpbattle/live", PLAIN_ANSWER);
}

// --- After an online battle

APIRequest PvPBattleCheckAPI(Text pvpBattleNo) {
  // The only battle request here that sets its own retries; the others keep whatever APIRequest
  // starts with.
  return APIRequest("/pvpbattle/check", IGNORE_VERSION).WithRetries(3, 5).With("pvp_battle_no", pvpBattleNo);
}

APIRequest PvPBattlePenaltyCheckAPI() {
  return APIRequest("/pvpbattle/penaltycheck", NONE);
}

APIRequest PvPBattlePenaltyExpiateAPI() {
  return APIRequest("/pvpbattle/penaltyexpiate", NONE);
}

APIRequest PvPBattleRecoveryAPI(Text ownerUserId, Text opponentUserId) {
  return APIRequest("/pvpbattle/recovery", NONE)
      .With("owner_user_id", ownerUserId)
      .With("opponent_user_id", opponentUserId);
}

APIRequest PvPBattleProblemReportAPI(Text pvpBattleNo, Text problemId) {
  return APIRequest("/pvpbattle/problemreport", NONE).With("pvp_battle_no", pvpBattleNo).With("problem_id", problemId);
}

APIRequest GuidSearchPvPAPI(Text pvpBattleNo, Text guideType) {
  return APIRequest("/pvpbattle/guidesearch", NONE).With("pvp_battle_no", pvpBattleNo).With("guide_type", guideType);
}

// The vote may be absent, which lets the same call serve viewers who have not voted.
// ViewingWatchLogAPI sends the other two keys and has no vote.
APIRequest ViewingWatchAPI(double pickupTerm, Text pvpBattleNo, OptionalText vote) {
  return APIRequest("/viewing/watch", IGNORE_VERSION)
      .With("pickup_term", pickupTerm)
      .With("pvp_battle_no", pvpBattleNo)
      .With("vote", vote);
}

APIRequest ViewingWatchLogAPI(double pickupTerm, Text pvpBattleNo) {
  return APIRequest("/viewing/watchlog", IGNORE_VERSION)
      .With("pickup_term", pickupTerm)
      .With("pvp_battle_no", pvpBattleNo);
}

// --- The games of a royal battle

APIRequest RoyalBattleStartAPI(Text gameToken, PvPReadyType pvpType, OptionalText roomId) {
  // pvp_type comes from EnumName, while deck kinds and the abend status come from WordOf. The key
  // roomid is written without an underscore, unlike its neighbours; it is part of what goes to the
  // server, so do not tidy it.
  return APIRequest("/pvpgame/start", NONE)
      .With("game_token", gameToken)
      .With("pvp_type", EnumName(pvpType))
      .With("roomid", roomId);
}

APIRequest RoyalBattleCheckAPI(Text gameNo) {
  return APIRequest("/pvpgame/check", NONE).With("game_no", gameNo);
}

// Which keys are sent depends on the status. UNKNOWN sends game_no alone, OPPONENT_DISCONNECTED
// adds the status and, if it is not empty, the token, and the remaining statuses add only the
// status.
APIRequest RoyalBattleGameAPI(Text gameNo, RoyalBattleAbendStatus abendStatus, Text progressToken) {
  APIRequest request("/pvpgame/progress", NONE);
  // The result of With is dropped here and below, which works because With changes the request it
  // is called on.
  request.With("game_no", gameNo);
  if (abendStatus != RoyalBattleAbendStatus::UNKNOWN) request.With("battle_abend_status", WordOf(abendStatus));
  // For other statuses a progressToken is ignored even when the caller passes one.
  if (abendStatus == RoyalBattleAbendStatus::OPPONENT_DISCONNECTED)
    request.WithUnlessEmpty("progress_token", progressToken);
  return request;
}

// The token is added with plain With, so unlike in RoyalBattleGameAPI an empty one is not filtered
// out.
APIRequest RoyalBattleDisconnectAPI(Text gameNo, Text progressToken) {
  return APIRequest("/pvpgame/disconnect", NONE).With("game_no", gameNo).With("progress_token", progressToken);
}

APIRequest RoyalBattleSurrenderAPI(Text gameNo) {
  return APIRequest("/pvpgame/surrender", NONE).With("game_no", gameNo);
}

}  // namespace game::Endpoints
