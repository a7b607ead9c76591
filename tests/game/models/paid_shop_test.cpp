/*
 * Feeds small JSON answers to the shop models and checks what they offer, refuse or tell the
 * player. The first tests build product lists and apply purchases to them, then ask a pack which
 * of its products can still be bought. The next ones put prices against the limits of age, month
 * and stock, and turn recovered payments into sync requests. The last ones follow event coins,
 * event goods and the shops' latest times. Time is handed in with the calls, so a test moves the
 * clock by passing another number.
 */
#include <gtest/gtest.h>

#include "game/models/shop/payments.h"
#include "game/models/shop/purchase_limits.h"
#include "game/models/shop/shop_status.h"

namespace game {
namespace {

// Fixtures place their times around this value: a to_time of 1000 still runs at NOW, a from_time
// of 1001 has not begun.
constexpr double NOW = 1000;

// Six products, of which four can be listed. The text "null" reads as a price of 0, while "12.5"
// and a missing price drop the product.
JsonNode Products() {
  return JsonNode::Parse(R"--([{"id": 1, "unique_key": "a", "price": "480", "name": "40個(ケストロヴァ)"},
                             {"id": 2, "unique_key": "b", "price": "120"}, {"id": 3, "unique_key": "c", "price": "120"},
                             {"id": 4, "unique_key": "d", "price": "null"}, {"id": 5, "unique_key": "e", "price": "12.5"},
                             {"id": 6, "unique_key": "f"}])--");
}

// Takes the sale objects as raw JSON text, separated by commas, and wraps them in the two nested
// "sale" entries that the model reads.
ImmutablePurchaseSaleListModel Sales(const std::string& sales) {
  return ImmutablePurchaseSaleListModel(JsonNode::Parse(R"({"sale": {"sale": [)" + sales + "]}}"));
}

using ProductIds = std::vector<int>;

TEST(PaidProducts, StandFromTheCheapestOnAndNoneHasAPriceThatCannotBeRead) {
  const MutablePurchaseProductListModel list(Products(), nullptr, NOW);
  // By price this is 0, 120, 120, 480. Products 2 and 3 cost the same and keep the order of the
  // answer; 5 and 6 are gone.
  EXPECT_EQ(list.ProductIds(), (ProductIds{4, 2, 3, 1}));
  EXPECT_EQ(list.All().front().Price, 0);
  // The part in brackets is cut off the name.
  EXPECT_EQ(list.All().back().Name, "40個");
}

TEST(PaidProducts, SalesComeFirstInTheirOwnOrderAndThoseThatDoNotRunTakeTheirProductAway) {
  // Of these four sales two run at NOW: c, whose end is exactly NOW, and a. b has nothing
  // remaining and d begins one unit later, so products 2 and 4 disappear instead of being offered
  // without a sale.
  const auto sales =
      Sales(R"({"tembril_unique_key": "c", "remain_times": 2, "to_time": 1000, "vc_amount": 50, "desc": "-"},
                              {"tembril_unique_key": "a", "remain_times": 1},
                              {"tembril_unique_key": "b", "remain_times": 0},
                              {"tembril_unique_key": "d", "remain_times": 1, "from_time": 1001})");
  MutablePurchaseProductListModel list(Products(), &sales, NOW);
  // c stands before a because its sale was sent first, although the ids and the keys would sort
  // the other way round.
  EXPECT_EQ(list.ProductIds(), (ProductIds{3, 1}));
  // The "-" of the sale is followed by the price of one piece, rounded up: 120 / 50 = 2.4 becomes
  // 3.
  EXPECT_EQ(list.All().front().Description, "-1個あたり3円");

  // c had 2 remaining, so one purchase leaves it in the list.
  list.SyncPurchase(3, nullptr, NOW);
  EXPECT_EQ(list.ProductIds(), (ProductIds{3, 1}));
  list.SyncPurchase(1, nullptr, NOW);  // its last one
  EXPECT_EQ(list.ProductIds(), (ProductIds{3}));
  // No product has the id 0, so nothing is bought and just the clock moves on. At 1001 the sale of
  // c is over, and its product does not come back without it.
  list.SyncPurchase(0, nullptr, NOW + 1);
  EXPECT_EQ(list.ProductIds(), ProductIds{});
}

// A pack with several products closes the others as soon as one of them is being bought, and a
// pack with a single product does not close after its purchase.
TEST(PaidProducts, OfAPackWithSeveralProductsOneCanBeBought) {
  using enum PurchaseState;
  using States = std::map<int, PurchaseState>;
  const MutablePurchaseProductListModel three(
      JsonNode::Parse(R"([{"id": 1, "price": "1"}, {"id": 2, "price": "2"}, {"id": 3, "price": "3"}])"), nullptr, NOW);
  const MutablePurchaseProductListModel one(JsonNode::Parse(R"([{"id": 1, "price": "1"}])"), nullptr, NOW);
  // Builds the transactions with one entry, for product 1. The key of the map and the product_id
  // in the model must name the same product.
  const auto in = [](const char* state) {
    const PurchaseProductTransactionStateModel model(
        JsonNode::Object({{"product_id", 1}, {"transaction_state", state}}));
    return PurchaseTransactionStates{{1, model}};
  };
  const SpecialPackSpecification pack(
      std::make_shared<ImmutablePurchaseSaleModel>(JsonNode::Object({{"type", "pack"}})));
  EXPECT_EQ(pack.GetPurchaseStatesMap(three, {}), (States{{1, AVAILABLE}, {2, AVAILABLE}, {3, AVAILABLE}}));
  // A purchase under way makes its own product PENDING and the other two LIMITED.
  EXPECT_EQ(pack.GetPurchaseStatesMap(three, in("CREATED")), (States{{1, PENDING}, {2, LIMITED}, {3, LIMITED}}));
  // A finished purchase closes the whole pack, the product that was bought included.
  EXPECT_EQ(pack.GetPurchaseStatesMap(three, in("SUCCESS")),
            (States{{1, NOT_AVAILABLE}, {2, NOT_AVAILABLE}, {3, NOT_AVAILABLE}}));
  EXPECT_EQ(pack.GetPurchaseStatesMap(one, in("CREATED")), (States{{1, PENDING}}));
  // With one product there is no choice to protect, so SUCCESS leaves it AVAILABLE for another
  // purchase.
  EXPECT_EQ(pack.GetPurchaseStatesMap(one, in("SUCCESS")), (States{{1, AVAILABLE}}));
}

TEST(PurchaseLimits, DependOnTheAgeAndOnWhatTheMonthHasCost) {
  using enum PurchaseAgeZone;
  using enum PurchaseDisableReason;
  // In RANGE_1 a purchase may reach the limit but not pass it: 4000 + 1000 is OK, 4000 + 1001 is
  // not. RANGE_3 has no limit, so its 0 is ignored, while the 0 of RANGE_2 forbids even a price of
  // 1. Without a registered age, reaching the limit is already refused: 2000 + 3000 passes, 2000 +
  // 8000 = 10000 does not. An UNKNOWN zone answers INVALID_AGE_ZONE below the limit. The last row
  // adds up to 4294966647, more than a 32-bit int holds, and must not wrap round to a small sum.
  const struct {
    PurchaseAgeZone zone;
    int limit, spent, price;
    PurchaseDisableReason reason;
  } cases[] = {
      {RANGE_1, 5000, 4000, 1000, PurchaseDisableReason::OK},
      {RANGE_1, 5000, 4000, 1001, OVER_MONTHLY_LIMIT},
      {RANGE_2, 0, 0, 1, OVER_MONTHLY_LIMIT},
      {RANGE_3, 0, 900000, 9000, PurchaseDisableReason::OK},
      {NOT_REGISTERED, 0, 0, 0, NOT_REGISTERED_AGE_ZONE},
      {NOT_REGISTERED, 10000, 2000, 3000, PurchaseDisableReason::OK},
      {NOT_REGISTERED, 10000, 2000, 8000, NOT_REGISTERED_AGE_ZONE},
      {PurchaseAgeZone::UNKNOWN, 10000, 0, 1, INVALID_AGE_ZONE},
      {PurchaseAgeZone::UNKNOWN, 10000, 0, 10000, NOT_REGISTERED_AGE_ZONE},
      {RANGE_1, 2147483647, 2147483000, 2147483647, OVER_MONTHLY_LIMIT},
  };
  for (const auto& one : cases) {
    // The number behind the enum value is what the answer carries as age_range. No zone of the
    // platform is given here.
    const ImmutablePurchaseAgeRangeModel range(JsonNode::Object({{"age_range", static_cast<int>(one.zone)},
                                                                 {"monthly_amount", one.spent},
                                                                 {"monthly_amount_limit", one.limit}}),
                                               std::nullopt);
    // The zone and the price are printed on failure, because the rows share this one check.
    EXPECT_EQ(range.DisableReason(one.price), one.reason) << EnumName(one.zone) << " " << one.price;
  }
}

TEST(PurchaseLimits, AgeComesBeforeTheStarPiecesHeld) {
  const auto holding = [](int paid) { return TembrilPlatformProductBalanceModel(JsonNode::Object({{"paid", paid}})); };
  // Asks for a fixed price of 100, so that the age range and the paid pieces held are what
  // differs.
  const auto reason = [&](const char* range, int paid) {
    return PurchaseValidationService{ImmutablePurchaseAgeRangeModel(JsonNode::Parse(range), std::nullopt),
                                     holding(paid)}
        .DisableReason(100);
  };
  // What is held before the purchase decides: 1199 passes and 1200 is too much, whatever the
  // purchase would add.
  EXPECT_EQ(reason(R"({"age_range": 18})", 1199), PurchaseDisableReason::OK);
  EXPECT_EQ(reason(R"({"age_range": 18})", 1200), PurchaseDisableReason::OVER_PAID_VC_LIMIT);
  // Both reasons apply here. No monthly limit is sent, which counts as 0, so a price of 100
  // already exceeds it, and this reason is told instead of the one for the pieces held.
  EXPECT_EQ(reason(R"({"age_range": 0})", 1200), PurchaseDisableReason::OVER_MONTHLY_LIMIT);
}

TEST(PurchaseLimits, TellTheAgesThatThePlatformNames) {
  // The limit of 5000 is sent for each zone, so a text that leaves it out does so because of the
  // zone.
  const auto range = [](int zone, std::optional<ImmutableTembrilGetAgeZoneModel> platform = {}) {
    return ImmutablePurchaseAgeRangeModel(JsonNode::Object({{"age_range", zone}, {"monthly_amount_limit", 5000}}),
                                          platform);
  };
  EXPECT_EQ(range(0).GetAgeZoneDescription(), "15歳以下のお客様の有料コンテンツの購入は月額5000円までとなっています。");
  EXPECT_EQ(range(16).GetAgeZoneTitle(), "16歳以上17歳以下のお客様");
  // An age_le of 0 means that there is no upper age. The 20 of the platform then replaces the 18
  // of the zone in the text.
  const ImmutableTembrilGetAgeZoneModel twenty(JsonNode::Parse(R"({"age_ge": 20, "age_le": 0})"));
  EXPECT_EQ(range(18, twenty).GetAgeZoneDescription(), "20歳以上のお客様は、月額制限はありません。");
  // 999 stands for an age that was not set. 17 is an age within the zone of 16 but not the number
  // of a zone, so it is told as invalid.
  EXPECT_EQ(range(999).GetAgeZoneTitle(), "年齢設定 未設定");
  EXPECT_EQ(range(17).GetAgeZoneTitle(), "年齢設定 不正");
}

TEST(Payments, ARecoveredProductWithoutABalanceIsReportedUnderItsOwnId) {
  const ImmutableTembrilRecoveryModel recovery(JsonNode::Parse(R"({
      "success": [{"product_id": 7, "response": {"product_unique_key": "x", "balances": []}},
                  {"product_id": 8, "response": {"product_unique_key": "y", "balances": [{"paid": 1}, {"name": "n", "paid": 30}]}}],
      "error": [{"product_id": "9", "recovery_error_code": "E"}]})"));
  // Product 7 has no balance and still gets a request, with an empty name and zero amounts. For
  // product 8 the balance named "n" counts with its 30, and the 1 of the other is not added. The
  // entry under "error" gives no request.
  EXPECT_EQ(recovery.SyncRequests(),
            (std::vector{PurchaseSyncRequest("x", 7, "", 0, 0), PurchaseSyncRequest("y", 8, "n", 0, 30)}));
}

TEST(Payments, ARequestOutlivesItsStorage) {
  const PurchaseSyncRequest request("key", 101, "星のかけら", 120, 30);
  // Written and parsed again, the request must equal the first one in each compared value,
  // including the text that is not ASCII.
  EXPECT_EQ(PurchaseSyncRequest(JsonNode::Parse(request.ToJSON().Write(JsonScalars::Typed))), request);
  // An empty object does not throw; the caller has to ask IsValid before using what was read.
  EXPECT_FALSE(PurchaseSyncRequest(JsonNode::Parse("{}")).IsValid());
}

TEST(EventCoins, TheirGoodsAreSoldUntilTheCoinEnds) {
  // The first of the goods has no times of its own and takes those of its coin. The group starts
  // later than the coin and names an end long after it. "never" lacks an end and is not offered,
  // while the -1 of "always" means that it has none.
  const JsonNode coins = JsonNode::Parse(R"([{"event_coin_id": "a", "from_time": 1000, "to_time": 2000, "goods": [
      {"goods_id": 1, "goods_type": "gold", "amount": 5},
      {"from_time": 1500, "to_time": 9999, "group_id": 4, "goods": [{"goods_id": 2, "goods_type": "gold", "amount": 5}]}]},
      {"event_coin_id": "never", "from_time": 0}, {"event_coin_id": "always", "from_time": 0, "to_time": -1}])");
  const EventCoinListModel list(coins, NOW);
  // "a" and "always" are current. One unit after its end "a" is gone, and looking it up gives
  // null.
  ASSERT_EQ(list.GetCurrentEventCoins(1000).size(), 2u);
  EXPECT_EQ(list.GetCurrentEventCoins(2001).size(), 1u);
  EXPECT_EQ(list.GetCurrentEventCoin("a", 2001), nullptr);
  // At its very end the coin itself can still be found, but its goods can no longer be bought, as
  // the last count below shows.
  const auto coin = list.GetCurrentEventCoin("a", 2000);
  ASSERT_TRUE(coin);
  EXPECT_EQ(coin->GetPurchasableItemList(1400).size(), 1u);
  // The group joins exactly at its from_time of 1500.
  EXPECT_EQ(coin->GetPurchasableItemList(1500).size(), 2u);
  // The group's own end of 9999 does not help it past the end of the coin at 2000.
  EXPECT_EQ(coin->GetPurchasableItemList(2000).size(), 0u);
  EXPECT_FALSE(coins[0]["goods"][0].Has("to_time"));  // the answer itself is not changed
}

TEST(EventGoods, OpenTheirBattlesForAWhileAndStayUntilTheyAreAskedForAgain) {
  ShopItemEventListModel list(
      JsonNode::Parse(
          R"({"event": [{"goods_id": 1, "remain_count": 1, "duration": 30, "main_reward": ["god", "giant"]}]})"),
      NOW);
  // The pointer is kept, because the same event is looked at again after later updates have
  // changed it or dropped it from the list.
  const auto event = list.UpdateBuyableList(NOW, nullptr).at(0);
  // "giant" has no filter of its own here and becomes OTHER.
  EXPECT_EQ(event->MainRewardTribes, (std::vector{TribeFilter::GOD, TribeFilter::OTHER}));
  // Passing the event marks it as bought. Its remaining count of 1 is used up, yet it stays in
  // this result.
  EXPECT_EQ(list.UpdateBuyableList(NOW, event.get()).size(), 1u);
  // The duration of 30 is in minutes and the clock in milliseconds, so the battles stay open for
  // 30 * 60000 = 1800000.
  EXPECT_TRUE(event->IsPurchasedAndValid(NOW + 30 * 60000 - 1));
  EXPECT_TRUE(event->IsNotPurchasedAndOutOfSchedule(NOW + 30 * 60000 + 1));
  // The next update without a purchase drops the event, since nothing of it remains.
  EXPECT_TRUE(list.UpdateBuyableList(NOW, nullptr).empty());
}

TEST(ShopStatus, ShopsThatTheAnswerLacksHaveNothingNew) {
  const ShopStatusModel status(JsonNode::Parse(R"({"royal_medal_shop": {"royal_medal_1_latest_time": 5,
                                                                       "royal_medal_3_latest_time": 7}})"),
                               NOW);
  EXPECT_TRUE(status.Status.IsOK);
  EXPECT_EQ(status.ReverseCoinStatus.EventLatestTime, 0);
  ASSERT_TRUE(status.RoyalMedalStatus);
  // The second shop was not sent and keeps its place with a 0, so the third does not move up.
  EXPECT_EQ(status.RoyalMedalStatus->CardLatestTimes, (std::array{5.0, 0.0, 7.0}));
  // Without its entry the medal status is missing as a whole, unlike the reverse coin status,
  // which is there with zeros.
  EXPECT_FALSE(ShopStatusModel(JsonNode::Object(), NOW).RoyalMedalStatus);
}

}  // namespace
}  // namespace game
