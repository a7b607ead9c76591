/*
 * Plays a new player's first requests and checks what they leave behind: the opening steps, his
 * profile card, the guide, the marks in the menu and his tags. Ask sends one request as the player
 * and Do runs code inside a call on his data, while the checks read the answer or `player` itself.
 * A refusal arrives as a thrown Refusal. The steps build on each other, so their order within a
 * test matters: a companion can be chosen after step 4, and a guide is finished after its panels.
 */
#include "engine/base/number_text.h"
#include "standin/features/missions.h"
#include "standin/quests.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

struct FirstSteps : OnePlayer {
  FirstSteps() : OnePlayer({}) {}
};

// Whatever answer is lost: a step that is sent again says where he stands, and brings nothing.
TEST_F(FirstSteps, EachStepCountsOnce) {
  // The companion is refused here because step 4 has not been reported yet. The same log_id is
  // accepted further down.
  EXPECT_THROW(Ask("/member/firstplaylog", R"({"log_id": 8, "question_select": 1})"), Refusal);
  // The second round stands for a repeated request: status 2 again, and still 3000 gold rather
  // than 6000.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Ask("/member/firstplaylog", R"({"log_id": 4})")["firstplay_status"].Value(), "2");
    EXPECT_EQ(player.purse.Of("gold"), 3000);
  }
  // The step is due by now, so it is the number 10 that is refused. 9 is accepted just below.
  EXPECT_THROW(Ask("/member/firstplaylog", R"({"log_id": 8, "question_select": 10})"), Refusal);
  // 9 brings d717 into the first place of each deck. The later 1 is answered too, but may neither
  // add cards to the 16 nor replace d717.
  for (const char* companion : {"9", "1"}) {
    Ask("/member/firstplaylog", std::string(R"({"log_id": 8, "question_select": )") + companion + "}");
    EXPECT_EQ(player.cards.size(), 16u);
    for (const char* kind : {"normal", "class_match", "cup", "tower"})
      EXPECT_EQ(player.Card(player.Deck(kind, 1).cardUqIds.at(0)).cardId, "d717") << kind;
  }
  // A late repetition of an earlier step must not set him back from 3 to 2.
  Ask("/member/firstplaylog", R"({"log_id": 4})");
  EXPECT_EQ(player.firstPlayStatus, 3);
}

// His cards are asked for before he has chosen.
TEST_F(FirstSteps, TheCompanionStandsOnHisProfileCard) {
  // Asks the server anew at each call, so it shows the figure of that moment.
  const auto figure = [this] { return Ask("/profilecard/list")["profile_card"][std::size_t{0}]["chara"]["card_id"]; };
  EXPECT_EQ(figure().Value(), "c01");
  Ask("/member/firstplaylog", R"({"log_id": 4})");
  Ask("/member/firstplaylog", R"({"log_id": 8, "question_select": 4})");
  EXPECT_EQ(figure().Value(), "e717");
  Ask("/profilecard/setchara", R"({"profile_card_index": 0, "card_id": "c02", "x": 0, "y": 0, "size": 1})");
  EXPECT_EQ(figure().Value(), "c02");
}

TEST_F(FirstSteps, TheGuideGivesEachRewardOnceAndOpensTheNext) {
  // Panel 0 is the guide as a whole. It is refused while panels 1 to 3 are open and granted below
  // once they are received; guide 4 is not his turn yet.
  EXPECT_THROW(Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 0})"), Refusal);
  EXPECT_THROW(Ask("/guide/receivereward", R"({"guide_no": 4, "panel_no": 1})"), Refusal);
  for (int i = 0; i < 2; ++i) Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 1})");
  EXPECT_EQ(player.purse.Of("gold"), 500);

  // Panel 2 is cleared by the client's word, panel 3 by a quest stage that the server knows to be
  // cleared.
  Ask("/guide/clearpanel", R"({"guide_no": 1, "panel_no": 2})");
  Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 2})");
  Do([](Call& call) { Quests::MarkCleared(call, Quests::Stage(call.catalog, "q1-1")); });
  Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 3})");
  const JsonNode last = Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 0})");
  EXPECT_EQ(last["guide"]["guide_no"].Value(), "2");
  EXPECT_EQ(last["guide"]["status"].Value(), "open");
  EXPECT_EQ(last["tutorial_status"].Value()[31], '1');
}

// He sells or evolves that card, and the reward still waits.
TEST_F(FirstSteps, ALevelThatACardHasHadCountsForTheGuide) {
  // Marks guide 1 as finished, under guide and panel number, so that guide 2 is open without
  // playing through the first.
  Do([](Call& call) { call.Document("guide").Set("1-0", true); });
  std::string card;
  Do([&](Call& call) { card = call.Me().AddCard(call.catalog, "c01", 10, call.now).uqId; });
  Do([&](Call& call) { call.Me().RemoveCard(card); });
  Ask("/guide/receivereward", R"({"guide_no": 2, "panel_no": 3})");
  EXPECT_EQ(player.purse.Of("gold"), 2000);
}

// A card's thumbnail shows its level.
TEST_F(FirstSteps, ARewardThatIsACardHasALevel) {
  const JsonNode guides = Ask("/guide/list");
  const JsonNode& reward = guides["guide"][2]["complete"]["reward"];
  EXPECT_EQ(reward["card_id"].Value(), "c41");
  EXPECT_EQ(reward["level"].Value(), "1");
}

// Both ask him to read them, and neither cares from where.
TEST_F(FirstSteps, NewsThatWereReadForAMissionCountForTheGuide) {
  Ask("/mission/clearmission", R"({"type": "event", "id": 201})");
  Ask("/guide/receivereward", R"({"guide_no": 1, "panel_no": 2})");
  EXPECT_EQ(player.purse.Of("gold"), 500);
}

TEST_F(FirstSteps, TheMenuMarksAModeWhenItIsForHim) {
  constexpr std::size_t decisive = 19, tower = 20;  // digits of the tutorials
  Ask("/top/info");
  EXPECT_EQ(player.tutorialStatus[decisive], '0');
  // At rank 5 one mode is marked and the tower is not. The next visit has nothing new, so it
  // leaves the field out.
  player.exp = Player::ExpOfRank(5);
  const JsonNode home = Ask("/top/info");
  EXPECT_EQ(home["tutorial_status"].Value()[decisive], '2');
  EXPECT_EQ(home["tutorial_status"].Value()[tower], '0');
  EXPECT_FALSE(Ask("/top/info").Has("tutorial_status"));
}

// His first power-up is one, though the card was lent to him.
TEST_F(FirstSteps, WhatHeDoesInALessonCounts) {
  for (const char* deed : {"power_up", "evolve"}) {
    // One side has to be a std::string: two char pointers would be compared by address.
    const std::string lesson = deed == std::string("evolve") ? "36" : "35";
    // Reports progress 1, then 2 twice. The deed is counted once, not once for each report.
    for (const char* value : {"1", "2", "2"})
      Ask("/member/tutorialprogress", R"({"tutorial_no": )" + lesson + R"(, "value": )" + value + "}");
    Do([deed](Call& call) { EXPECT_EQ(CountOf(call, deed), 1); });
  }
}

// However often he looks at them.
TEST_F(FirstSteps, TagsAreEarnedByDeeds) {
  // The wins add up to 2, 2 and 3, and so do the tags. The middle round adds no win and must bring
  // no tag.
  for (const auto& [wins, tags] : {std::pair{2, 2}, {0, 2}, {1, 3}}) {
    Do([wins = wins](Call& call) { CountMission(call, "online_win", wins); });
    Ask("/tag/list");
    EXPECT_EQ(player.purse.Of("tag", "sword"), tags);
  }
}

}  // namespace
}  // namespace standin
