/*
 * Compares the requests that start, register and report battles with the exact fields and words
 * the server expects. Each request is built from a filled struct or from plain arguments, and the
 * test reads the resulting JSON without sending it. The server clock is set first where the start
 * request has to choose among bonuses.
 */
#include "game/services/data/requests/battle_requests.h"

#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"
#include "game/battle/damage/extra_hp.h"
#include "game/battle/record/battle_kpi.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/services/server/api_clock.h"

namespace game::Endpoints {
namespace {

TEST(BattleRequests, AnOnlineStartKeepsTheBonusesOfItsSearch) {
  FrameLoop loop;
  APIClock::ChangeLastServerTime(1'000'000);
  // Against a server time of 1,000,000, bonus 1 ended 50,000 earlier and is still kept, while
  // bonus 3 ended 100,000 earlier and is dropped. Bonus 2 has -1 as its end and does not expire.
  const ImmutableBonusListModel bonuses(0, JsonNode::Parse(R"([{"bonus_id":1,"from_time":0,"to_time":950000},
      {"bonus_id":2,"from_time":0,"to_time":-1}, {"bonus_id":3,"from_time":0,"to_time":900000}])"));
  PvPStart start;
  start.Type = PvPReadyType::CB;
  start.MatchingTimeSec = 10;
  start.Owner = {.Kind = DeckKind::TRIAL_DECK, .TrialDeckId = "t"};
  start.NpcDeckToken = "npc";
  start.EventBattleId = "e";
  start.AllBonusList = &bonuses;
  const APIRequest request = PvPBattleStartAPI(start);
  JsonNode data = request.Data();
  EXPECT_EQ(data.Members()[0].Key(), "transaction_id");
  // The transaction id is checked only for its place at the front. The rest is compared as text,
  // so the order of the members counts as well.
  data.Remove("transaction_id");
  EXPECT_EQ(data.Write(),
            R"({"pvp_type":"CB","board_type_id":"0","opponent_user_id":"0","roomid":"0","matching_time_sec":"10",)"
            R"("owner_total_hp":"0","owner_total_attack":"0","opponent_total_hp":"0","opponent_total_attack":"0",)"
            R"("opponent_is_npc":"true","npc_deck_token":"npc","custom_battle_id":"e","owner_trial_deck_id":"t",)"
            R"("opponent_deck_no":"0","bonus":["2","1"],"asset_last_modified":"0"})");
  EXPECT_EQ(request.MaxRetryCount(), 0);
}

TEST(BattleRequests, ResultsAreToldInTheServersTerms) {
  const BattleKPIDTO statistics;
  const ExtraHP handicap;
  const ResultExtras extras{statistics, handicap};
  PvPResult ofGuest;
  ofGuest.Result = BattleResult::GIVEUP;
  ofGuest.UseAuto = true;
  ofGuest.PlayerHpRemain = 5;
  ofGuest.ClearedChallengeIds = {1};
  const JsonNode online = PvPBattleRegistAPI(ofGuest, extras).Data();
  EXPECT_EQ(online["result"].Value(), "lose");
  // The guest's own 5 hit points are sent as the opponent's, because the server sees the battle
  // from the owner's side.
  EXPECT_EQ(online["opponent_hp_remain"].Value(), "5");
  EXPECT_FALSE(online.Has("clear_challenge_list"));

  const AllBattleKPIs waves;
  // A negative difference of -3 is raised to 0. CLEAR is accepted here, whereas WIN is refused by
  // an exception.
  EXPECT_EQ(BattleResultAPI("b", -3, BattleResult::CLEAR, extras, waves).Data()["diff_enemy_hp"].Value(), "0");
  EXPECT_THROW(BattleResultAPI("b", 0, BattleResult::WIN, extras, waves), std::invalid_argument);
  // Giving up is "abort" in a progress report but "lose" in the result above. Without a result the
  // field is left out altogether.
  EXPECT_EQ(BattleProgressAPI({.BattleNo = "b", .Result = BattleResult::GIVEUP}, statistics).Data()["result"].Value(),
            "abort");
  EXPECT_FALSE(BattleProgressAPI({.BattleNo = "b"}, statistics).Data().Has("result"));
}

}  // namespace
}  // namespace game::Endpoints
