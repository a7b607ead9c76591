// The play statistics of battles, and what requests tell of them.
#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "engine/base/snapshot.h"
#include "game/battle/board/battle.h"
#include "game/battle/record/battle_challenges.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/record/challenge_utils.h"
#include "game/battle/setup/master_uqid_registry.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

TEST(ReversalCount, CountsTheLeadThatChangesHands) {
  // A new model for each call, so the pair shows what a single step adds: Count first, then
  // SimpleCount.
  const auto count = [](float actingBefore, float actingNow, float otherBefore, float otherNow) {
    ReversalCountModel model;
    model.CheckReversal(actingBefore, actingNow, otherBefore, otherNow);
    return std::pair(model.Count, model.SimpleCount);
  };
  EXPECT_EQ(count(0.4f, 0.4f, 0.5f, 0.3f), std::pair(1, 1));  // from behind, below half
  // The lead changes hands here too, from 0.6 against 0.7 to 0.6 against 0.5, but not below half,
  // so SimpleCount alone rises.
  EXPECT_EQ(count(0.6f, 0.6f, 0.7f, 0.5f), std::pair(0, 1));
  EXPECT_EQ(count(0.4f, 0.2f, 0.3f, 0.3f), std::pair(1, 1));  // the lead is lost
  EXPECT_EQ(count(0.4f, 0.4f, 0.5f, 0.4f), std::pair(0, 0));  // drawn level
  // Level at the start, so there was no lead that could change hands.
  EXPECT_EQ(count(0.5f, 0.5f, 0.5f, 0.3f), std::pair(0, 0));
}

// The player places a card of DEMON on a cell for it, the opponent one of GOD, and the player a last one on a question
// cell. DMG_S1 strikes for 400, its card's combo then for 150.
struct Statistics : testing::Test {
  // Recording has to start before the first placement, because the sums are taken from the records
  // at the end. The turn count and the times are entered by hand for the player's two turns, the
  // first and the third of the battle.
  Statistics() {
    battle.Game.OnPreparePvEBattle({});
    kpi.AddTurnCount();
    kpi.SetElapsedTime("p01", 1.2345f, 1);
    battle.Put("c09", Location{2, 1});
    battle.Put("c02", Location{3, 1});
    kpi.AddTurnCount();
    kpi.SetElapsedTime("p02", 2, 3);
    battle.Put("c01", Location{4, 1});
    // Set by hand, as the fixture stops after three placements instead of playing to an end. It
    // comes before the statistics are gathered.
    battle.Game.Battle->Result = BattleResult::WIN;
    kpi.SetDataWithBattleRecord(*battle.Records, true);
    kpi.CountAquiredCorners(battle.Board());
  }

  // Static because it is called while the member battle is still being built. The two cells are
  // those on which the player places c09 and c01, and they return in "masu" as demon_self and
  // question.
  static GameBoardModel BoardWithCells() {
    GameBoardModel board = TestBattle::Flat();
    board.GetCellByLocation({2, 1}).ChangeSpecialCellType(SpecialCell::Of(SpecialCell::Kind::DEMON), Region::BLACK);
    board.GetCellByLocation({4, 1}).ChangeSpecialCellType(SpecialCell::Of(SpecialCell::Kind::QUESTION), Region::BOTH);
    return board;
  }

  TestBattle battle{{"c09", "c01"}, {"c02"}, BoardWithCells()};
  // Refers into battle and so has to be declared after it.
  BattleKPI& kpi = battle.Game.BattleKPI;
  AllBattleKPIs all;
};

TEST_F(Statistics, TellThePlayersPart) {
  const CharaStats& striker = *kpi.GetStats("p01");
  EXPECT_EQ(striker.SkillTimes, 1);
  // 1.2345 seconds become 1234 milliseconds: the rest is cut off, not rounded.
  EXPECT_EQ(striker.ElapsedTime, 1234);
  // The opponent's cards have no statistics, and asking for one gives null.
  EXPECT_EQ(kpi.GetStats("e01"), nullptr);
  EXPECT_EQ(kpi.Trim().size(), 2u);
  // The sum is 400 from the skill and 150 from the combo; the largest single value stays 400.
  EXPECT_EQ(kpi.AllSumDamages[SkillType::DAMAGE], 550);
  EXPECT_EQ(kpi.AllMaxDamages[SkillType::DAMAGE], 400);
  EXPECT_EQ(kpi.AllMaxDamages[SkillType::HEAL], 0);
  EXPECT_EQ(kpi.LastTurn, 3);
}

TEST_F(Statistics, RequestsOfAnOnlineGame) {
  const BattleKPIDTO dto(battle.Game, all);
  JsonNode json = JsonNode::Object();
  dto.InjectData_For_PvPRegist(BattleResult::WIN, json, false);
  dto.InjectSpecialCellPlacedCount(json);
  EXPECT_EQ(json["hand_card_uqids"].Value(), "p01,p02,p03,p04,p05");  // the hand, and one for two turns
  EXPECT_EQ(json["skill1_invoke_times"].Value(), "1,1,0,0,0,0,0,0,0,0,0,0,0,0,0,0");
  EXPECT_EQ(json["turn_order"].Value(), "1");
  EXPECT_EQ(json["special_damage"].Value(), "400");
  EXPECT_EQ(json["heat_total_damage"].Value(), "0");
  // The mean of the player's two turns: (1234 + 2000) / 2 = 1617.
  EXPECT_EQ(json["avg_think_time_millsec"].Value(), "1617");
  EXPECT_EQ(json["finisher_card_id"].Value(), "c01");
  EXPECT_EQ(json["masu"].Write(JsonScalars::Typed), R"({"demon_self":1,"question":1})");
  // Nothing was healed, so this key is left out, whereas heat_total_damage is sent as "0".
  EXPECT_FALSE(json.Has("heal_damage"));

  JsonNode automatic = JsonNode::Object();
  dto.InjectData_For_PvPRegist(BattleResult::WIN, automatic, true);
  // With true as the last argument the finishing card is not told.
  EXPECT_FALSE(automatic.Has("finisher_card_id"));
}

TEST_F(Statistics, DecideWhichChallengesWereCleared) {
  // Turns "no answer" into -1, so that it cannot be mistaken for an empty list of cleared
  // challenges.
  const auto judge = [this](const char* list) {
    return JudgeChallenges(JsonNode::Parse(list), *battle.Records, true).value_or(std::vector<int>{-1});
  };
  EXPECT_EQ(judge("[]"), std::vector<int>{-1});  // a battle without any tells nothing
  // The bounds are inclusive: the damage of 550 clears the first challenge but misses 551 in the
  // second. A combo count of 9 is not reached either, which leaves 1, 3 and 5.
  EXPECT_EQ(judge(R"([{"id":1,"challenge_id":"btl_skilltype_damage","param_a":"special","param_b":550},
                      {"id":2,"challenge_id":"btl_skilltype_damage","param_a":"special","param_b":551},
                      {"id":3,"challenge_id":"turn_combo_cnt","param_a":1},
                      {"id":4,"challenge_id":"btl_combo_cnt","param_a":9},
                      {"id":5,"challenge_id":"turn_oneshot_cnt","param_a":1}])"),
            (std::vector<int>{1, 3, 5}));
  // What a newer server may ask keeps no result from being registered.
  EXPECT_EQ(judge(R"([{"id":1,"challenge_id":"of_the_future"},
                      {"id":2,"challenge_id":"turn_skilltype_damage","param_a":"of_the_future","param_b":0},
                      {"id":3,"challenge_id":"turn_oneshot_cnt","param_a":0}])"),
            std::vector<int>{3});
}

TEST_F(Statistics, QuestsSumTheirBattles) {
  // The pair of wave and try identifies a battle. The second {2, 2} does not count again, so three
  // battles remain: 3 * 550 = 1650 damage and 3 * 2 = 6 turns of the player. The largest damage is
  // not summed and stays 400.
  for (auto [wave, tryCount] : {std::pair(1, 1), {2, 1}, {2, 2}, {2, 2}}) {
    all.AddBattleKPI(wave, tryCount, kpi, battle.Board());
  }
  JsonNode json = JsonNode::Object();
  BattleKPIDTO::InjectData_For_PvE(all, json);
  EXPECT_EQ(json["special_damage"].Value(), "400");
  EXPECT_EQ(json["special_total_damage"].Value(), "1650");
  EXPECT_EQ(json["turnover_cnt"].Value(), NumberText(3 * kpi.TurnOverCount));
  EXPECT_EQ(BattleKPIDTO(battle.Game, all).PlayerTurnCount, 6);
}

// The registry reaches the restored game through its services and not through the snapshot, since
// the battle that was written never had this one. Reading the snapshot must leave the service in
// place, or p01 would not lead to "owned".
TEST(RecoveredStatistics, StillKnowTheMasterUqids) {
  TestBattle battle;
  MasterUqidRegistry uqids;
  uqids.RegisterUqIdMap("owned", "p01");
  GameMaster::Services services = battle.Game.services();
  services.Uqids = &uqids;
  GameMaster restored(battle.Game.Battle, services);
  ReadSnapshot(WriteSnapshot(battle.Game, GameMaster::StoredTypes()), restored, GameMaster::StoredTypes());
  restored.BattleKPI.InitializeAllCharaStats(*restored.PlayersDeck);
  EXPECT_EQ(restored.BattleKPI.GetStats("p01")->MasterUqid, "owned");
}

}  // namespace
}  // namespace game
