/*
 * Checks the order in which a Purse spends star pieces, and then, through requests of one player,
 * that bought cards arrive in a full box and that the monthly sum of spending starts again.
 */
#include "standin/purse.h"

#include <gtest/gtest.h>

#include "engine/base/message_pack.h"
#include "standin/payments.h"
#include "standin/refusal.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

TEST(PurseTest, SpendsWhatWasGivenBeforeWhatWasBought) {
  Purse purse;
  purse.Gain("vc", 5);
  // The ten bought pieces are entered twice: in "vc", which holds all 15, and under BOUGHT, which
  // tells how many of those were bought.
  purse.Gain("vc", 10);
  purse.Gain(Purse::BOUGHT, 10);
  purse.Pay("vc", 4, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
  EXPECT_EQ(purse.Of(Purse::BOUGHT), 10);
  // The first payment left 1 given piece and 10 bought ones. This one takes the 1 and then 2 of
  // the bought, leaving 8 in both.
  purse.Pay("vc", 3, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC);
  EXPECT_EQ(purse.Of("vc"), 8);
  EXPECT_EQ(purse.Of(Purse::BOUGHT), 8);
  EXPECT_THROW(purse.Pay("vc", 9, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC), Refusal);
  EXPECT_THROW(purse.Pay("vc", -1, "", APIStatus::ERRORS_CONSUMEVC_SHORTAGEVC), Refusal);
  EXPECT_EQ(purse.Of("vc"), 8);
}

using Buyer = OnePlayer;

TEST_F(Buyer, FindsWhatHeHasBoughtInHisBoxThoughItIsFull) {
  constexpr int SET_OF_FOUR_CARDS = 3101;
  player.boxSlots = 0;
  player.purse.Gain("reverse_coin", 500);
  const std::size_t before = player.cards.size();
  Ask("/reversecoinshop/buycard", R"({"card": [{"goods_id": 101, "buy_count": 1}]})");
  EXPECT_EQ(player.cards.size(), before + 1);
  Do([](Call& call) { Payments(call).Charge(SET_OF_FOUR_CARDS, ChargeState::CHARGED); });
  Ask("/purchase/sync", R"({"product_id": 3101})");
  EXPECT_EQ(player.cards.size(), before + 5);
}

TEST_F(Buyer, BeginsEachMonthOfEachYearWithoutWhatHeHasSpent) {
  const auto spent = [this] { return Ask("/purchase/limit")["monthly_amount"].Value() != "0"; };
  Ask("/purchase//setconsumedyen", R"({"monthly_amount": 4900})");
  EXPECT_TRUE(spent());
  // 31 days always lead into another month. With 334 more it is 365, about the same date a year
  // later, where a sum kept by month alone would turn up again.
  for (const int days : {31, 334}) {
    now += days * 86'400'000.0;
    EXPECT_FALSE(spent()) << days;
  }
}

}  // namespace
}  // namespace standin
