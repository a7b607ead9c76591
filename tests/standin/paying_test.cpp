/*
 * Checks that a paying request takes effect once although its answers are lost, damaged or late,
 * and that news is told once and not lost. The world carries out each request, and is ordered
 * beforehand to spoil certain answers. Sending an equal request again is a retry as long as the
 * client does not know how the first one ended. Once it has seen a list that shows the outcome,
 * the same request is a new wish, so the order of sending, looking and restarting decides what
 * each test proves.
 */
#include "game/services/data/paying.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/models/decks/deck_store.h"
#include "game/models/selection/top_info.h"
#include "game/services/data/selection_requests.h"
#include "game/services/data/user_manager.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

struct PayingTest : testing::Test {
  PayingTest() { Restart(); }
  ~PayingTest() override { ClearCrashReports(); }

  void Restart() {
    // The first client is gone before the next one opens the same "phone" folder. What the new one
    // knows of earlier requests can come only from there or from the world.
    client.reset();
    client.emplace(world, folder / "phone");
    client->LogIn();
  }
  // Gives "ok" or the name of the failure, and keeps the data of a good answer for the test to
  // read.
  std::string Send(const APIRequest& request) {
    SendPaying(
        request, [this](const JsonNode& data) { client->data = data, client->outcome = "ok"; }, client->Fail());
    return client->Outcome();
  }

  // Builds a new request each time. A retry is therefore recognized by its content and not by the
  // object.
  static APIRequest Sale(int count) {
    JsonNode cards = JsonNode::Array();
    cards.Add(JsonNode::Object({{"card_id", "c03"}, {"sale_count", count}}));
    return APIRequest("/cardbank/sale", APIFlags::TRANSACTION).With("card", cards);
  }
  // Looking is not neutral: once the client has seen this list, a sale that was in doubt is
  // decided, and an equal one sells again.
  std::string Banked() {
    client->Ask(APIRequest("/cardbank/list"));
    for (const JsonNode& card : client->data["card_bank"].Items())
      if (card["card_id"].Value() == "c03") return std::string(card["count"].Value());
    return "none";
  }

  static APIRequest Battle(int totalHp) {
    return APIRequest("/battle/start", APIFlags::TRANSACTION)
        .With("stage_id", "q1-1")
        .With("deck_no", 1)
        .With("total_hp", totalHp);
  }
  std::string Of(const char* possession) {
    client->Ask(Endpoints::GetUserDataAPI());
    return std::string(client->data[possession].Value());
  }

  double now = 1750000000000;
  LogCapture log;
  TemporaryDirectory folder;
  // The world reads the clock through the fixture, so a change of the member above moves its time.
  // It is declared before the client, which is therefore destroyed first.
  World world{{folder / "world", SourcePath("content"), [this] { return now; }, {"experienced", "full_box"}}};
  std::optional<Client> client;
};

TEST_F(PayingTest, AnUnansweredRequestTakesEffectOnceHoweverOftenItIsAskedFor) {
  // Eight lost answers outlast two sendings; the 4 of other tests outlast one.
  world.Order("lose /cardbank/sale 8");
  EXPECT_EQ(Send(Sale(2)), "WEB_EXCEPTION");
  EXPECT_TRUE(UserManager::Instance().ArePossessionsInDoubt());
  EXPECT_EQ(Send(Sale(2)), "WEB_EXCEPTION");
  EXPECT_TRUE(IsUnanswered(Sale(2)));
  EXPECT_EQ(Send(Sale(2)), "ok");
  EXPECT_FALSE(IsUnanswered(Sale(2)));
  EXPECT_TRUE(UserManager::Instance().ArePossessionsInDoubt());  // that answer is an old one
  client->Await(UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox()));
  EXPECT_FALSE(UserManager::Instance().ArePossessionsInDoubt());
  // Nine cards less the two of one sale, though it was sent three times.
  EXPECT_EQ(Banked(), "7");
}

TEST_F(PayingTest, OnlyAStatusSaysHowARequestEnded) {
  for (const char* answer : {R"("")", "{}", R"({"time": "1"})"})
    EXPECT_FALSE(IsAnswered(APIError::Parse(JsonNode::Parse(answer)))) << answer;
  // This status stands for an answer that never came, so it settles nothing.
  EXPECT_FALSE(IsAnswered(APIError(APIStatus::WEB_EXCEPTION)));
  EXPECT_TRUE(IsAnswered(APIError::Parse(JsonNode::Parse(R"({"status": "errors.card.nocard"})"))));
}

TEST_F(PayingTest, WhoHasSeenHowThingsStandWantsItOnceMore) {
  world.Order("lose /cardbank/sale 4");
  Send(Sale(2));
  // He has seen that the sale took place. The next equal request is a second sale, and 7 becomes
  // 5.
  EXPECT_EQ(Banked(), "7");
  EXPECT_EQ(Send(Sale(2)), "ok");
  EXPECT_EQ(Banked(), "5");

  // Another wish is another request.
  world.Order("lose /cardbank/sale 4");
  // The sale of one is lost but has been made, which leaves 4. The sale of three leaves 1, and the
  // repeated sale of one gets its old answer and takes nothing.
  Send(Sale(1));
  EXPECT_EQ(Send(Sale(3)), "ok");
  EXPECT_EQ(Send(Sale(1)), "ok");
  EXPECT_EQ(Banked(), "1");
}

TEST_F(PayingTest, AListThatWasAskedForBeforeShowsNothing) {
  world.Order("late /cardbank/list 60");
  bool isTold = false;
  APIRequest("/cardbank/list").Send([&](const JsonNode&) { isTold = true; });
  // The list must have reached the world before the sale is sent; otherwise it would show the
  // cards after the sale.
  client->RunUntil([&] { return world.LateAnswers() > 0; });
  world.Order("lose /cardbank/sale 4");
  Send(Sale(2));
  now += 60000;
  client->RunUntil([&] { return isTold; });
  // The late list has arrived by now, but it was asked for before the sale and proves nothing
  // about it. So this is still a retry, and 7 are left, not 5.
  EXPECT_EQ(Send(Sale(2)), "ok");
  EXPECT_EQ(Banked(), "7");
}

// No list shows a battle that has begun, and a retry neither.
TEST_F(PayingTest, WhatNoListShowsOutlivesTheProgramUntilTheNextBattle) {
  const auto tryAgain = [] { return Endpoints::VCItemAPI(VCItemId::CONTINUEGAME); };
  const std::string stamina = Of("curr_stamina"), stars = Of("vc");
  world.Order("lose /battle/start 4");
  EXPECT_EQ(Send(Battle(1)), "WEB_EXCEPTION");
  // Looking at the user data does not decide whether the battle has begun, so the request after
  // the restart is still a retry and costs no more stamina.
  const std::string left = Of("curr_stamina");
  EXPECT_NE(left, stamina);
  Restart();
  EXPECT_EQ(Send(Battle(1)), "ok");
  EXPECT_EQ(Of("curr_stamina"), left);

  world.Order("damage /vc/continuegame garbled");
  EXPECT_EQ(Send(tryAgain()), "JSON_INVALID");
  const std::string paid = Of("vc");
  EXPECT_NE(paid, stars);
  Restart();
  EXPECT_EQ(Send(tryAgain()), "ok");
  EXPECT_EQ(Of("vc"), paid);

  // Those of a battle before are none of this one.
  world.Order("lose /vc/continuegame 4");
  Send(tryAgain());
  const std::string paidTwice = Of("vc");
  // Another total makes this another battle. With it the unanswered payment of the battle before
  // is dropped, so the next one is a new payment and the count changes again.
  EXPECT_EQ(Send(Battle(2)), "ok");
  EXPECT_EQ(Send(tryAgain()), "ok");
  EXPECT_NE(Of("vc"), paidTwice);
}

TEST_F(PayingTest, NewsWhoseAnswerWasLostComeWithThePresentAfterARestartToo) {
  const auto ask = [&] { return client->Await(AskForNews<JsonNode>(Endpoints::TopInfoAPI())); };
  world.Order("use title_notice");
  world.Order("lose /top/info 4");
  EXPECT_THROW(ask(), APIErrorException);
  Restart();
  // The result was in the lost answer. It has to survive the restart, come with the next answer,
  // and then be gone.
  EXPECT_TRUE(ask().Has("royal_battle_result"));
  EXPECT_FALSE(ask().Has("royal_battle_result"));
}

TEST_F(PayingTest, NewsThatCannotBeReadDoNotHideThePresent) {
  const auto ask = [&] { return client->Await(AskForNews<ReadNow<MutableTopInfoModel>>(Endpoints::TopInfoAPI())); };
  world.Order("use festival");
  world.Order("damage /top/info shape 3");
  // After two answers that cannot be used, the third must give the present state, whatever is left
  // of the earlier news.
  EXPECT_THROW(ask(), APIErrorException);
  EXPECT_THROW(ask(), APIErrorException);
  EXPECT_TRUE(ask().EventPortal);
}

TEST_F(PayingTest, NewsWaitForWhoeverTellsThem) {
  world.Order("use title_notice");
  // Whoever asks beside the news gets an answer without using them up, so they still wait for the
  // first who tells them.
  for (int i = 0; i < 2; ++i) client->Await(AskBesideNews(Endpoints::TopInfoAPI()));
  const auto ask = [&] { return client->Await(AskForNews<JsonNode>(Endpoints::TopInfoAPI())); };
  EXPECT_TRUE(ask().Has("royal_battle_result"));
  EXPECT_FALSE(ask().Has("royal_battle_result"));
}

// Lists are joined with the earlier items first, a result that the present answer lacks is carried
// over, and of plain values the present one holds: points 1 and 2 give 2. Numbers stand in quotes
// in the expected texts because Write gives them so.
TEST(News, OfTwoAnswersAreToldOnceEach) {
  const struct {
    const char *earlier, *present, *all;
  } CASES[] = {
      {R"({"message": [1], "point": 1})", R"({"message": [], "point": 2})", R"({"message":["1"],"point":"2"})"},
      {R"({"message": [1]})", R"({"message": [2]})", R"({"message":["1","2"]})"},
      {R"({"message": []})", R"({"message": [2]})", R"({"message":["2"]})"},
      {R"({"cup_result": {"point": 1}})", R"({"point": 2})", R"({"point":"2","cup_result":{"point":"1"}})"},
      {R"({"custom_battle_result": {"list": [1]}})", R"({"custom_battle_result": {"list": []}})",
       R"({"custom_battle_result":{"list":["1"]}})"},
      {R"({"tutorial_status": 10})", R"({"tutorial_status": 11})", R"({"tutorial_status":"11"})"},
  };
  for (const auto& [earlier, present, all] : CASES)
    EXPECT_EQ(WithNewsOf(JsonNode::Parse(earlier), JsonNode::Parse(present)).Write(), all) << earlier;
}

}  // namespace
}  // namespace standin
