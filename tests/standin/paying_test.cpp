#include "game/services/data/paying.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

struct PayingTest : testing::Test {
  PayingTest() { client.LogIn(); }
  ~PayingTest() override { ClearCrashReports(); }

  static APIRequest Sale(int count) {
    JsonNode cards = JsonNode::Array();
    cards.Add(JsonNode::Object({{"card_id", "c03"}, {"sale_count", count}}));
    return APIRequest("/cardbank/sale", APIFlags::TRANSACTION).With("card", cards);
  }
  std::string Sell(int count) {
    SendPaying(
        Sale(count), [this](const JsonNode&) { client.outcome = "ok"; }, client.Fail());
    return client.Outcome();
  }
  std::string Banked() {
    client.Ask(APIRequest("/cardbank/list"));
    for (const JsonNode& card : client.data["card_bank"].Items())
      if (card["card_id"].Value() == "c03") return std::string(card["count"].Value());
    return "none";
  }

  LogCapture log;
  TemporaryDirectory folder;
  World world{{folder / "world", SourcePath("content"), [] { return 1750000000000.0; }, {"experienced", "full_box"}}};
  Client client{world, folder / "phone"};
};

TEST_F(PayingTest, AnUnansweredRequestTakesEffectOnceHoweverOftenItIsAskedFor) {
  ASSERT_EQ(Banked(), "9");
  world.Order("lose /cardbank/sale 4");
  EXPECT_EQ(Sell(2), "WEB_EXCEPTION");
  EXPECT_TRUE(UserManager::Instance().ArePossessionsInDoubt());
  EXPECT_EQ(Banked(), "7");
  client.Await(UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox()));
  EXPECT_FALSE(UserManager::Instance().ArePossessionsInDoubt());
  EXPECT_TRUE(IsUnanswered(Sale(2)));
  EXPECT_EQ(Sell(2), "ok");
  EXPECT_FALSE(IsUnanswered(Sale(2)));
  EXPECT_TRUE(UserManager::Instance().ArePossessionsInDoubt());  // that answer is an old one
  EXPECT_EQ(Banked(), "7");
  EXPECT_EQ(Sell(2), "ok");  // now he wants it again
  EXPECT_EQ(Banked(), "5");
}

TEST_F(PayingTest, ARefusalEndsTheRequestAndAnotherWishIsAnotherRequest) {
  EXPECT_EQ(Sell(10), "ERRORS_SALECARD_SHORTCOUNT");
  world.Order("lose /cardbank/sale 4");
  EXPECT_EQ(Sell(1), "WEB_EXCEPTION");
  EXPECT_EQ(Sell(3), "ok");
  EXPECT_EQ(Banked(), "5");
  EXPECT_EQ(Sell(1), "ok");  // the answer that was lost
  EXPECT_EQ(Banked(), "5");
}

}  // namespace
}  // namespace standin
