/*
 * Tests an opponent whose moves are scored by a server, with a fake service in the server's place.
 * The fake keeps the request it was sent and answers with prepared scores or a dead line. Scores
 * become QValues, from which a range and a random number pick the PlaceCommand. PutPiece works
 * only for registered AI information, so registration comes first, and its failures are read from
 * the finished task.
 */
#include "game/battle/opponent/advanced_game_ai.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

const JsonNode SCORES = JsonNode::Parse(R"([{"q":2,"x":1,"y":2,"card_index":"0-2","optional_index":1},
    {"q":1,"x":2,"y":1,"card_index":"0","optional_index":1,"redraw_index":[3,1]},
    {"q":1,"x":4,"y":3,"card_index":"1","optional_index":1}])");

struct Service : IMoveScoringService {
  // The request is stored before the answer is looked at, so it can be examined after a failure
  // too. A null answer plays the dead line. Nothing is awaited, so the tests find the task done at
  // once.
  Task<JsonNode> Send(MoveScoringRequest sent) override {
    request = std::move(sent);
    if (!answer) throw AIServerException("the line is dead", true);
    co_return answer;
  }
  JsonNode answer = SCORES;
  MoveScoringRequest request;
};

TEST(AdvancedGameAI, DrawsFromItsRangeOfScoredMoves) {
  TestBattle battle;
  const std::vector<QValue> values = AdvancedGameAI::GetQValues(SCORES);
  const auto pieces = [&](int from, int to) {
    std::set<std::string> seen;
    // Enough seeds that each move within the range turns up, since the sets are compared exactly.
    for (int seed = 0; seed < 300; ++seed) {
      LegacyRandom random(seed);
      seen.insert(AdvancedGameAI::ToPlaceCommand(battle.Game, values, from, to, random).UqId);
    }
    return seen;
  };
  using Pieces = std::set<std::string>;
  // The q values 1, 1 and 2 add up to 4, so the moves end at 25, 50 and 100 percent, weakest
  // first. A range leaves out its upper bound: 0 to 26 draws 25 at most, which is still p01, and
  // 26 already belongs to p02.
  EXPECT_EQ(pieces(0, 26), (Pieces{"p01@redraw#3#1"}));  // upper edges belong to the weaker move
  EXPECT_EQ(pieces(26, 51), (Pieces{"p02"}));
  EXPECT_EQ(pieces(51, 200), (Pieces{"p03"}));
  EXPECT_EQ(pieces(-5, 100).size(), 3u);
  // An empty range still gives a move, the weakest.
  EXPECT_EQ(pieces(0, 0), (Pieces{"p01@redraw#3#1"}));
}

TEST(AdvancedGameAI, AsksTheServerAndRefusesWhatCannotBePlayed) {
  TestBattle battle({"c03"});
  battle.Put("c03");
  battle.Draw();
  AdvancedGameAI ai;
  EXPECT_FALSE(ai.IsAdvancedAIMode(0));
  ai.RegisterAIInfo_PvE(JsonNode::Parse(
      R"([{"ai_parameter":{"composed_id":"m7","new_ai_weight":99,"ai_range_min":60,"ai_range_max":100}},{}])"));
  EXPECT_TRUE(ai.IsAdvancedAIMode(0) && ai.IsAdvancedAIMode(1) && ai.ReqiredPutPiece(1));
  EXPECT_FALSE(ai.IsAdvancedAIMode(2) || ai.ReqiredPutPiece(2));

  Service service;
  const auto ask = [&] {
    return ai.PutPiece({battle.Game, service, "PvE", "record", JsonNode::Parse(R"({"b":[]})"), false});
  };
  const Location cell = battle.Board().PuttableCells(battle.Game.OpponentsRegion()).front();
  // After the player's turn the opponent is to move, so the cell must be legal for him. Index 3
  // counts from 0 and means e04.
  service.answer = JsonNode::Array(
      {JsonNode::Object({{"q", 1}, {"x", cell.Col}, {"y", cell.Row}, {"card_index", "3"}, {"optional_index", 1}})});
  Task<PlaceCommand> good = ask();
  ASSERT_TRUE(good.IsDone());
  EXPECT_EQ(good.Operation()->value->UqId, "e04");
  EXPECT_EQ(service.request.ComposedId, "m7");
  const JsonNode data = JsonNode::Parse(service.request.MasterData);
  EXPECT_EQ(data["card"].Count(), 2u);  // one with skills, and the plain ones
  EXPECT_EQ(data["card"][0]["skill1"]["value"]["absl"].Value(), "200");

  service.answer = SCORES;  // no legal cell
  Task<PlaceCommand> bad = ask();
  EXPECT_THROW(bad.Operation()->ThrowIfFailed(), AIServerException);
  // An unplayable answer fails the task but is not counted here, whereas the dead line below
  // raises timeoutCount.
  EXPECT_EQ(ai.AIInfos[1].errorCount, 0);
  service.answer = nullptr;
  Task<PlaceCommand> dead = ask();
  EXPECT_THROW(dead.Operation()->ThrowIfFailed(), AIServerException);
  EXPECT_EQ(ai.AIInfos[1].timeoutCount, 1);
}

}  // namespace
}  // namespace game
