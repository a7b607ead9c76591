/*
 * Builds the requests that report battles to the server, first those against the computer, then
 * the online ones. Each function returns an APIRequest that the caller still has to send. The
 * values a function knows itself are added directly, while the battle environment, the statistics,
 * the campaigns and the handicap write their own members into a JSON object that is merged into
 * the request. A wave report and an online result share ResultWord, and both result requests share
 * InjectCampaignAndHandicap, so a change to either helper reaches more than one endpoint.
 */
#include "game/services/data/requests/battle_requests.h"

#include <algorithm>
#include <stdexcept>

#include "game/battle/damage/extra_hp.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/battle/setup/battle_environment.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/services/server/api_clock.h"

namespace game::Endpoints {

using namespace APIFlags;

namespace {

// Shared by the record uploads of both kinds of battle; a flag changed here changes both.
constexpr unsigned RECORD_UPLOAD = PLAIN_ANSWER | PLAIN_REQUEST | MATCHING_HOST | IGNORE_EVENTS | IGNORE_VERSION;

// The two results differ in name only for the server: the caller of ResultWord supplies the one
// word for victory that its endpoint expects.
bool IsVictory(BattleResult result) {
  return result == BattleResult::WIN || result == BattleResult::CLEAR;
}

// Empty for a result that the server has no word for.
Text ResultWord(BattleResult result, Text victory, Text givenUp) {
  // A given up wave is sent as "abort", a given up online battle as "lose". For UNKNOWN the word
  // is empty, and the callers then leave the member out through WithUnlessEmpty.
  return IsVictory(result)                ? victory
         : result == BattleResult::LOSE   ? "lose"
         : result == BattleResult::GIVEUP ? givenUp
                                          : "";
}

// Expects keys to be an object already, and adds to it in place.
void InjectCampaignAndHandicap(const ResultExtras& extras, JsonNode& keys) {
  for (const JsonMember& member : extras.CampaignKeys.Members()) keys.Set(member.Key(), member.value);
  // The extra HP is reported only for a battle in which the player did not have the initiative.
  if (!extras.Statistics.HasPlayerInitiative) extras.ExtraHP.InjectRegisterParamaters(keys);
}

// No numbers give an empty array rather than null, so the member is still sent as a list.
JsonNode NumbersOf(const std::vector<int>& numbers) {
  JsonNode array = JsonNode::Array();
  for (int number : numbers) array.Add(number);
  return array;
}

// Those in force now, and those that were a minute before the search began.
JsonNode BonusIds(const PvPStart& start) {
  // The ids are gathered without duplicates; without a bonus list the answer is an empty array.
  std::vector<int> ids;
  if (!start.AllBonusList) return NumbersOf(ids);
  // The clock counts in milliseconds and the matching time in seconds. After a search of 30
  // seconds the second moment lies (30 + 60) * 1000 = 90,000 ms before now, so a bonus that ran
  // out during the search is still found.
  for (double time : {APIClock::Now(), APIClock::Now() - (start.MatchingTimeSec + 60) * 1000}) {
    const ImmutableBonusListModel inForce = start.AllBonusList->CreateNewList(time);
    for (const auto& bonus : inForce.List()) {
      // A bonus in force at both moments is listed once, at its place among the current ones.
      if (std::ranges::count(ids, bonus->Id) == 0) ids.push_back(bonus->Id);
    }
  }
  return NumbersOf(ids);
}

// The id of the event battle is one field in PvPStart, but its member name depends on the type. An
// empty name means that the type has no event, and no id is sent.
Text EventKey(PvPReadyType type) {
  using enum PvPReadyType;
  return type == CB ? "custom_battle_id" : type == CP ? "cup_id" : type == CS ? "colosseum_id" : "";
}

// The side becomes the prefix of the member: deck 3 of "owner" is sent as owner_deck_no = 3, a
// trial deck as owner_trial_deck_id. Exactly one of the two is added for a side.
void AddDeck(APIRequest& request, const std::string& side, const PvPStartSide& deck) {
  if (deck.TrialDeckId.empty())
    request.With(side + "_deck_no", deck.DeckNo);
  else
    request.With(side + "_trial_deck_id", deck.TrialDeckId);
}

}  // namespace

APIRequest EnemyDeckAPI(const BattleEnvironment& environment) {
  JsonNode keys = JsonNode::Object();
  environment.Inject_EnemyDeckAPI_In(keys);
  return APIRequest("/battle/enemydeck", PLAIN_ANSWER).WithMembers(keys);
}

APIRequest BattleStartAPI(const BattleEnvironment& environment, int deckNo, int totalHP, int totalAttack,
                          double assetLastModified) {
  JsonNode keys = JsonNode::Object();
  // The environment names the battle; the deck, its totals and the asset time are not known to it
  // and are added below.
  environment.Inject_BattleStartAPI_In(keys);
  return APIRequest("/battle/start", TRANSACTION)
      .WithMembers(keys)
      .With("deck_no", deckNo)
      .With("total_hp", totalHP)
      .With("total_attack", totalAttack)
      .With("asset_last_modified", assetLastModified);
}

// BattleNo names the whole battle and WaveId the wave in it; they go out as battle_no and
// battle_id, which are easily mixed up.
APIRequest BattleProgressAPI(const WaveReport& wave, const BattleKPIDTO& statistics) {
  JsonNode keys = JsonNode::Object({{"battle_no", wave.BattleNo},
                                    {"battle_id", wave.WaveId},
                                    {"try_count", wave.TryCount},
                                    {"hp_remain", wave.HpRemain},
                                    {"enemy_hp_remain", wave.EnemyHpRemain},
                                    {"reversed_times", wave.ReversalCount}});
  // Writes into the same object, so it has to come before the members are merged into the request.
  statistics.InjectData_For_BattleProgress(keys);
  return APIRequest("/battle/progress", IGNORE_VERSION)
      .WithMembers(keys)
      .WithUnlessEmpty("result", ResultWord(wave.Result, "clear", "abort"));
}

APIRequest BattleResultAPI(Text battleNo, int diffEnemyHP, BattleResult result, const ResultExtras& extras,
                           const AllBattleKPIs& waves) {
  // Checked before anything is built: WIN, GIVEUP and UNKNOWN throw as well, so a caller must turn
  // them into LOSE or CLEAR or not call this at all.
  if (result != BattleResult::LOSE && result != BattleResult::CLEAR) throw std::invalid_argument("invalid parameter");
  JsonNode keys = JsonNode::Object({{"battle_no", battleNo}, {"result", WordOf(result)}});
  extras.Statistics.InjectSpecialCellPlacedCount(keys);
  // A negative difference is sent as 0, for example -50 as 0.
  keys.Set("turn", extras.Statistics.PlayerTurnCount).Set("diff_enemy_hp", std::max(0, diffEnemyHP));
  InjectCampaignAndHandicap(extras, keys);
  // The numbers of all waves are combined here, while the turn count and the special cells above
  // come from the statistics in extras.
  BattleKPIDTO::InjectData_For_PvE(waves, keys);
  return APIRequest("/battle/regist", IGNORE_VERSION | TELLS_ERROR).WithMembers(keys);
}

// Takes its own result type, in which ABORT is 0, so a BattleResult can't be passed by a cast.
APIRequest PvEBattleGameRecordAPI(Text battleNo, Text battleId, int tryCount, BattleRecordPvEResult result,
                                  Text recordJSON) {
  using enum BattleRecordPvEResult;
  return APIRequest("/battle/gamerecord", RECORD_UPLOAD)
      .With("battle_no", battleNo)
      .With("record", recordJSON)
      .With("battle_id", battleId)
      .With("try_count", tryCount)
      .WithUnlessEmpty("result", result == CLEAR   ? "clear"
                                 : result == LOSE  ? "lose"
                                 : result == ABORT ? "abort"
                                                   : "");
}

APIRequest PvPBattleStartAPI(const PvPStart& start) {
  APIRequest request("/pvpbattle/start", TRANSACTION);
  // The request does not repeat a failed start by itself; a new attempt is up to the caller.
  request.WithRetries(0)
      .With("pvp_type", EnumName(start.Type))
      .With("board_type_id", start.BoardId)
      .With("opponent_user_id", start.OpponentId)
      .With("roomid", start.RoomId)
      .WithUnlessEmpty("game_no", start.GameNo);
  // Rounds and preparation times count from 1. The default 0 marks a battle without them, and the
  // member is left out.
  if (start.GameBattleRound >= 1) request.With("game_battle_round", start.GameBattleRound);
  if (start.GameBattlePrepareTimeSec >= 1) request.With("game_battle_prepare_time_sec", start.GameBattlePrepareTimeSec);
  // Compares by the order of the enum: a type inserted or moved in PvPReadyType changes which
  // battles report their matching time.
  if (start.Type >= PvPReadyType::FN) request.With("matching_time_sec", start.MatchingTimeSec);
  request.With("owner_total_hp", start.Owner.TotalHp)
      .With("owner_total_attack", start.Owner.TotalAttack)
      .With("opponent_total_hp", start.Opponent.TotalHp)
      .With("opponent_total_attack", start.Opponent.TotalAttack)
      .With("opponent_is_npc", start.NpcDeckToken.has_value())
      .With("npc_deck_token", start.NpcDeckToken);
  // The name is tested first, since a type without an event has no name under which the id could
  // be sent.
  if (!EventKey(start.Type).empty()) request.WithUnlessEmpty(EventKey(start.Type), start.EventBattleId);
  AddDeck(request, "owner", start.Owner);
  AddDeck(request, "opponent", start.Opponent);
  // The opponent's deck kind is withheld for a computer player, whose deck is named by the token
  // instead.
  return request.With("bonus", BonusIds(start))
      .WithUnlessEmpty("class_match_season", start.ClassMatchSeason)
      .WithUnlessEmpty("skarvel_season", start.SkarvelSeason)
      .WithUnlessEmpty("class_match_date", start.ClassMatchDate)
      .With("asset_last_modified", start.AssetLastModified)
      .WithUnlessEmpty("pvp_group", start.PvPGroup)
      .With("owner_deck_kind", WordUnlessTrial(start.Owner.Kind))
      .With("opponent_deck_kind", start.NpcDeckToken ? std::nullopt : WordUnlessTrial(start.Opponent.Kind));
}

// HP is reported twice from different points of view. If a guest ends with 1200 and the host with
// 0, owner_hp_remain is 0 and opponent_hp_remain 1200, whereas remain_hp is the reporting player's
// own percentage. Missing tutorial panels are sent as an empty array.
APIRequest PvPBattleRegistAPI(const PvPResult& result, const ResultExtras& extras) {
  JsonNode keys = JsonNode::Object();
  extras.Statistics.InjectSpecialCellPlacedCount(keys);
  extras.Statistics.InjectData_For_PvPRegist(result.Result, keys, result.UseAuto);
  // Challenges count only when the player fought without auto play. A present but empty list is
  // still sent, which tells a battle with no challenge cleared from one that had none.
  if (!result.UseAuto && result.ClearedChallengeIds)
    keys.Set("clear_challenge_list", NumbersOf(*result.ClearedChallengeIds));
  InjectCampaignAndHandicap(extras, keys);
  // To the server the host is the owner, whoever of the two reports.
  return APIRequest("/pvpbattle/regist", IGNORE_VERSION)
      .With("pvp_battle_no", result.BattleNo)
      .WithUnlessEmpty("result", ResultWord(result.Result, "win", "lose"))
      .With("use_auto", result.UseAuto)
      .With("owner_hp_remain", result.IsHost ? result.PlayerHpRemain : result.OpponentHpRemain)
      .With("opponent_hp_remain", result.IsHost ? result.OpponentHpRemain : result.PlayerHpRemain)
      .With("remain_hp", result.PlayerHpRemainPercent)
      .With("reversed_times", result.ReversalCount)
      .With("declare_penalty", result.IsNPCPenalty)
      .With("opponent_disconnect", result.OpponentDisconnect)
      .WithMembers(keys)
      .With("tutorial_panel_id", result.TutorialPanelIds ? result.TutorialPanelIds : JsonNode::Array());
}

// The turn order is the reporting player's: 1 for going first, 2 for second. The stamp log is
// moved into the request.
APIRequest PvPBattleGameRecordAPI(Text pvpBattleNo, Text recordJSON, JsonNode stampLog, bool hasPlayerInitiative) {
  return APIRequest("/pvpbattle/gamerecord", RECORD_UPLOAD)
      .With("pvp_battle_no", pvpBattleNo)
      .With("turn_order", hasPlayerInitiative ? 1 : 2)
      .With("stamp_log", std::move(stampLog))
      .With("record", recordJSON);
}

}  // namespace game::Endpoints
