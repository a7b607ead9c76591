// What a gacha costs and offers, and what its draws and games tell.
#include "engine/base/text.h"
#include "game/models/gacha/gacha_result.h"
#include "game/models/gacha/pick_up.h"
#include "game/models/profile/login_user.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// Fixture for the gacha tests. Its three helpers turn JSON text into a model in one step, so each
// test states just the members it depends on and leaves out the rest. GoogleTest builds a new
// fixture for each test, so settings and reader start out unchanged.
struct GachaTest : Collection {
  // The fixed clock handed to reader. Times in the cases are chosen around it: an open_from_time
  // of 2000 still lies ahead, and a from_time of 5000 does too.
  static constexpr double NOW = 1000;

  GachaModel Read(std::string_view members) const { return GachaModel(Json(members), reader); }
  // Each answer gets a newly made gacha with the id "p". UpdateGacha writes to that gacha through
  // the shared pointer, so sharing one between results would let a draw alter another's
  // expectations.
  ImmutableGachaResultModel Result(std::string_view answer) const {
    return {std::make_shared<GachaModel>(Read(R"({"gacha_id":"p"})")), Json(answer), reader};
  }
  // isOneMore decides whether sheet_layout matters: the same members can give a reach without it
  // and none with it, as LinesOfTheSheet shows.
  ImmutableGachaBingoModel Sheet(std::string_view members, bool isOneMore = false) const {
    return {Json(members), reader.Rewards, isOneMore};
  }

  // Must stay above reader. Members are initialised in the order of their declaration, and reader
  // is built from settings.
  GachaSetting settings{Json(R"({"start_gacha_id":"start","gwbingo_gacha_id":"more",
      "miracle_gacha_id":{"god":"a","evil":"b","dragon":"c"}})")};
  GachaReader reader{{MetaCardModel::Generator(), NOW}, settings};
};

// The rows show which price wins. Ten draws cost 10 * 5 = 50 unless sale_price replaces that with
// 45 or a free draw makes it 0. A usable ticket makes the price 1, even where day_sale_price says
// 2. The start gacha gives its single draw for 0 although day_sale_price is 3, while its ten draws
// still cost 50.
TEST_F(GachaTest, PriceFollowsWhatPays) {
  const struct {
    const char* gacha;
    int one, ten;
    bool ticketForOne, ticketForTen;
  } cases[] = {
      {R"({"price":5})", 5, 50, false, false},
      {R"({"price":5,"day_sale_price":1,"sale_price":45})", 1, 45, false, false},
      {R"({"price":5,"time_to_free":0,"sale_price":45})", 5, 0, false, false},
      {R"({"price":5,"login_eleven_free_count":1})", 5, 0, false, false},
      {R"({"price":5,"day_sale_price":2,"gacha_ticket":{"use_gacha_ticket":1}})", 1, 50, true, false},
      {R"({"price":5,"gacha_ticket":{"use_gacha_ticket":2}})", 5, 1, false, true},
      // These two pay only while the ticket can be used.
      {R"({"price":5,"gacha_ticket":{"use_gacha_ticket":3,"gacha_ticket":1,"open_to_time":-1}})", 1, 50, true, false},
      {R"({"price":5,"gacha_ticket":{"use_gacha_ticket":4,"gacha_ticket":1,"open_from_time":2000,"open_to_time":-1}})",
       5, 50, false, false},
      {R"({"gacha_id":"start","price":5,"day_sale_price":3})", 0, 50, false, false},
  };
  // The names bind by position. one and ten are both int, so changing the order of the struct's
  // fields would swap them without an error.
  for (const auto& [members, one, ten, ticketForOne, ticketForTen] : cases) {
    const GachaModel gacha = Read(members);
    EXPECT_EQ(gacha.GetRequiredPrice(1), one) << members;
    EXPECT_EQ(gacha.GetRequiredPrice(10), ten) << members;
    // A price of 1 can mean one ticket or a day_sale_price of 1, as in the second row. Only this
    // flag tells the two apart.
    EXPECT_EQ(gacha.GetUseGachaTicket(1), ticketForOne) << members;
    EXPECT_EQ(gacha.GetUseGachaTicket(10), ticketForTen) << members;
  }
}

TEST_F(GachaTest, DailyLimitLeavesWhatIsLeft) {
  // Without limit_per_day there is no limit, so ten draws are available.
  EXPECT_TRUE(Read(R"({})").AvailableGacha(10));
  const GachaModel gacha = Read(R"({"limit_per_day":3,"today_times":1})");
  EXPECT_EQ(gacha.GachaTodayRemainTimes(), 2);
  EXPECT_TRUE(gacha.AvailableGacha(1));
  // The whole draw must fit: 3 a day less 1 made leaves 2, enough for one draw but not for ten.
  EXPECT_FALSE(gacha.AvailableGacha(10));
}

TEST_F(GachaTest, FullBoxIsToldBeforeAnEmptyPurse) {
  LoginUserModel user;
  user.VC = 4;
  user.Gold = 100;
  using enum GachaDisableReason;
  // The limit is inclusive: a VC of 4 pays a price of 4, and 5 is the first price that is short.
  EXPECT_EQ(GachaValidator::ValidatePremium(user, 4, false), OK);
  EXPECT_EQ(GachaValidator::ValidatePremium(user, 5, false), SHORT_STARPIECE);
  // With the last argument true, the shortage of 4 against 5 is not reported.
  EXPECT_EQ(GachaValidator::ValidatePremium(user, 5, true), OK);
  EXPECT_EQ(GachaValidator::ValidateGold(user, 101), SHORT_GOLD);
  EXPECT_EQ(GachaValidator::ValidateEventCoin(user, 2, 1), SHORT_EVENTCOIN);
  // Two cards against one slot make the box too full. The two calls below were asked before with
  // the same figures and gave SHORT_GOLD and OK, so the change to MAX_BOX_SLOT shows that the box
  // is judged first.
  user.MaxBoxSlot = 1;
  user.CurrentReinforceCard = 2;
  EXPECT_EQ(GachaValidator::ValidateGold(user, 101), MAX_BOX_SLOT);
  EXPECT_EQ(GachaValidator::ValidatePremium(user, 5, true), MAX_BOX_SLOT);
}

TEST_F(GachaTest, LockedUntilItsTime) {
  // The time returned is the one at which the gacha opens, not the wait until then: 5000, not 5000
  // - 1000.
  EXPECT_EQ(Read(R"({"from_time":5000})").UnlockTime(NOW), 5000);
  EXPECT_EQ(Read(R"({"from_time":-1})").UnlockTime(NOW), std::nullopt);
  // The opening time of a ticket counts only while a ticket is held. With 2 tickets the answer is
  // 2000, with 0 there is no unlock time at all.
  EXPECT_EQ(Read(R"({"gacha_ticket":{"gacha_ticket":2,"open_from_time":2000}})").UnlockTime(NOW), 2000);
  EXPECT_EQ(Read(R"({"gacha_ticket":{"gacha_ticket":0,"open_from_time":2000}})").UnlockTime(NOW), std::nullopt);
}

TEST_F(GachaTest, CertaintyAfterSoManyDraws) {
  const auto text = [this](int type, int times) {
    return Read(R"({"circular_confirm_n":5,"circular_times":)" + NumberText(times) + R"(,"circular_confirm_type":)" +
                NumberText(type) + "}")
        .Circular.CircularConfirmText();
  };
  // Type 1 counts up and shows the draws made, 3 of 5. Type 7 counts down, so 2 draws made leave 5
  // - 2 = 3.
  EXPECT_EQ(text(1, 3), "S駒確定まで: 10+1回 3/5");
  EXPECT_EQ(text(7, 2), "選択ピックアップ確定まで: 10+1回 あと3回");
  // With 4 of 5 made just one is left, and the countdown gives way to the wording for the next
  // draw.
  EXPECT_EQ(text(7, 4), "次回、10+1回で選択ピックアップ確定!");
  EXPECT_EQ(text(0, 3), "");
  // A type without a text of its own gives an empty string, just as type 0 does.
  EXPECT_EQ(text(99, 3), "");
}

TEST_F(GachaTest, GachasOfOneGroupShareAPlate) {
  const auto ids = [&](const char* list) {
    GachaListModel gachas(Json(list), reader);
    // Called twice on purpose: grouping a list that is already grouped must leave it as it was,
    // not add ids again or drop the plate.
    for (int again = 0; again < 2; ++again) gachas.SetMiracleGacha(settings.MiracleGachaIds);
    std::string told;
    for (const Gacha& gacha : gachas.Gachas) told += gacha->Id + ":" + Join(gacha->MiracleIds, "+") + " ";
    return told;
  };
  // The plate stands under "a", the god id, and lists its members in the order god, evil, dragon,
  // although the list holds c before a. "x" belongs to no group and keeps an empty id list.
  EXPECT_EQ(ids(R"({"gacha":[{"gacha_id":"x"},{"gacha_id":"c"},{"gacha_id":"a"},{"gacha_id":"b"}]})"), "x: a:a+b+c ");
  EXPECT_EQ(ids(R"({"gacha":[{"gacha_id":"a"},{"gacha_id":"c"}]})"), "a:a+c ");
  // Without "a" there is no gacha to carry the plate, so b and c stay separate with no ids joined.
  EXPECT_EQ(ids(R"({"gacha":[{"gacha_id":"b"},{"gacha_id":"c"}]})"), "b: c: ");

  GachaListModel without(Json(R"({"gacha":[{"gacha_id":"a"},{"gacha_id":"c"}]})"), reader);
  without.SetMiracleGacha(settings.MiracleGachaIds);
  // Faces are places in the order god, evil, dragon: a is 0 and c is 2, which leaves out 1.
  EXPECT_EQ(without.Gachas.front()->MiracleFaces, (std::vector{0, 2}));  // the demons' gacha is not held
}

TEST_F(GachaTest, MaintenanceSparesTheFirstDraw) {
  const char* closed = R"({"gacha_status":"maintenance","gacha":[{"gacha_id":"p"}]})";
  EXPECT_TRUE(GachaListModel(Json(closed), reader).MaintenanceDisplayRequired());
  const char* withStart = R"({"gacha_status":"maintenance","gacha":[{"gacha_id":"p"},{"gacha_id":"start"}]})";
  // The id "start" is the start_gacha_id of the settings. Its presence in the list is enough to
  // keep the maintenance display away, even with the status unchanged.
  EXPECT_FALSE(GachaListModel(Json(withStart), reader).MaintenanceDisplayRequired());
}

TEST_F(GachaTest, ChosenFavouriteIsAlwaysSeen) {
  const auto top = [](const PSCharaListModel& list) {
    std::string sorts;
    // The sorts are strung together without a separator, which stays readable only while each of
    // them is a single digit.
    for (const PSCharaModel* one : list.Top()) sorts += NumberText(one->PSSort);
    return sorts;
  };
  PSCharaListModel list(
      Json(R"({"ps_chara_selected":6,"list":[{"card_id":"c01","ps_sort":1},{"card_id":"c02","ps_sort":2},
      {"card_id":"nobody","ps_sort":3},{"card_id":"c03","ps_sort":4},{"card_id":"c04","ps_sort":5},
      {"card_id":"c05","ps_sort":6}]})"),
      "list");
  // Four places are shown. "nobody" is dropped, leaving 1, 2, 4, 5 and 6; the selected 6 would be
  // fifth, so it takes the last place from 5.
  EXPECT_EQ(top(list), "1246");
  list.Select(2);
  // 2 is already among the first four, so nothing has to give way and 5 returns.
  EXPECT_EQ(top(list), "1245");
  EXPECT_EQ(list.Selected()->PSSort, 2);
  list.Select(9);
  EXPECT_EQ(top(list), "1245");
  // No entry has the sort 9, so the selection becomes empty instead of staying on 2.
  EXPECT_EQ(list.Selected(), nullptr);
}

// --- What a draw gives

TEST_F(GachaTest, PrizesThatAreNoCards) {
  const ImmutableGachaResultModel result = Result(R"({"card":[
      {"card_id":"c01","level":1,"skill1_level":1,"skill2_level":1,"card_uqid":"u1","is_first_get":true},
      {"card_type":"box","title":"色紙","winning_url":"page"},
      {"card_id":"c02","level":1,"skill1_level":1,"skill2_level":1,"card_uqid":"u2","output_type":"deck"},
      {"card_id":"c03","level":1,"skill1_level":1,"skill2_level":1,"is_gift_box":true}]})");
  // Four entries give three items, because the one with output_type "deck" is left out. This also
  // makes c03 the item at index 2. ASSERT stops the test here, before a wrong count could lead to
  // an index outside the list.
  ASSERT_EQ(result.Count(), 3);
  EXPECT_TRUE(result.Items[0]->IsFirstGet);
  EXPECT_EQ(result.Items[1]->Card, nullptr);
  EXPECT_EQ(result.Items[1]->URL, "page");
  EXPECT_EQ(result.BestRartiyType, RarityType::S);  // as the thing counts
  EXPECT_EQ(result.Items[2]->DisableReason, CardDisableReason::GIFTBOX);
  EXPECT_EQ(result.DistRewards.Cards.size(), 3u);  // the deck's card is the player's, too
  // The answer above sends no hash; the result holds this fixed text in that case.
  EXPECT_EQ(result.GachaListHash, "updatedHash");
}

TEST_F(GachaTest, DrawTellsTheNextOne) {
  const ImmutableGachaResultModel result = Result(
      R"({"exec_times":4,"bag_up":{"bag_up_before":1,"bag_up_after":1.5,"bag_up_type":2},"next_banner_url":["b"]})");
  // result is const, yet the gacha it points to is changed by this call. The expectations below
  // read that gacha, so they depend on it.
  result.UpdateGacha();
  EXPECT_EQ(result.Gacha->ExecTimes, 4);
  // The new value is taken from bag_up_after, 1.5, and not from bag_up_before, 1.
  EXPECT_EQ(result.Gacha->BagUp->Up, 1.5f);
  EXPECT_EQ(result.Gacha->Banners.size(), 1u);
}

TEST_F(GachaTest, StoneByWeight) {
  const auto drawn = [](std::initializer_list<float> weights, float share) {
    ImmutableGachaMixingItemModel::Weights names;
    // The key is the size before the weight is added, so the first weight is named "0" and the
    // second "1".
    for (const float weight : weights) names.emplace_back(NumberText(static_cast<int>(names.size())), weight);
    return ImmutableGachaMixingItemModel::GetRandomKey(names, share);
  };
  // Weights are added up until they reach the share: 0.3 is below 0.45, 0.3 + 0.3 = 0.6 is not, so
  // the second key is drawn.
  EXPECT_EQ(drawn({0.3f, 0.3f}, 0.45f), "1");
  // The weights are not scaled to a sum of 1. A share of 0.75 lies beyond their total of 0.6 and
  // draws nothing; scaled, it would have drawn "1".
  EXPECT_EQ(drawn({0.3f, 0.3f}, 0.75f), "");
  EXPECT_EQ(drawn({0.5f, 0.7f}, 1), "1");
  EXPECT_EQ(drawn({}, 0), "");
}

// --- Bingo

TEST_F(GachaTest, LinesOfTheSheet) {
  using Type = ImmutableGachaBingoModel::Type;
  const ImmutableGachaBingoModel reach = Sheet(R"({"got_layout":[1,1,0,0,0,0,0,0,0],"got_location":4})");
  EXPECT_EQ(reach.BingoType, Type::REACH);
  // Cells are numbered 0 to 8, row by row. Cell 4 comes from got_location and counts as held
  // although its place in got_layout is 0. Cells 0, 1 and 4 therefore leave three lines lacking
  // one cell each: 2, 7 and 8.
  EXPECT_EQ(reach.GetReachLines(), (std::vector<ImmutableGachaBingoModel::Line>{{0, 1, 2}, {1, 4, 7}, {0, 4, 8}}));
  const ImmutableGachaBingoModel two = Sheet(R"({"got_layout":[0,1,1,1,0,0,1,0,0],"got_location":0,"is_bingo":true})");
  EXPECT_EQ(two.BingoType, Type::BINGO);
  // The row 0, 1, 2 and the column 0, 3, 6 are both full. Cell 0 lies in both but is listed once.
  EXPECT_EQ(two.GetBingoLayout(), (std::vector{0, 1, 2, 3, 6}));
  // A blank of the other sheet is no reach.
  const char* blank = R"({"got_layout":[1,0,0,0,0,0,0,0,0],"got_location":1,"sheet_layout":[1,0,1,0,0,0,0,0,0]})";
  // Cells 0 and 1 are held and only 2 is missing from the row. sheet_layout marks 2, so with
  // isOneMore that row does not count.
  EXPECT_EQ(Sheet(blank, true).BingoType, Type::NONE);
  EXPECT_EQ(Sheet(blank).BingoType, Type::REACH);
}

TEST_F(GachaTest, IncompleteSheetsShowNothing) {
  EXPECT_FALSE(Sheet("{}", true).Exists());
  // Two cells are too few for a sheet and location 9 is outside 0 to 8; the result is an empty
  // list of lines.
  EXPECT_TRUE(Sheet(R"({"got_layout":[0,0],"got_location":9})").GetReachLines().empty());
  // The reward is sent as a single object, not as a list, and is read as one reward.
  EXPECT_EQ(Sheet(R"({"bingo_reward":{"reward_type":"GOLD","amount":5}})").BingoRewards.size(), 1u);
}

// --- The small games

TEST(GachaGameTest, StatusIsReadFromTheGacha) {
  const auto read = [](const char* gacha) { return GachaGameStatusModel::ReadIfSent(JsonNode::Parse(gacha)); };
  EXPECT_FALSE(read(R"({"gacha_id":"p"})"));
  const auto status =
      read(R"({"costimergacha_status":"Timer","costimergacha_is_progress":2,"costimergacha_token":"t"})");
  // ASSERT, because the lines below dereference status.
  ASSERT_TRUE(status);
  // The game is told by the front part of the member names, here "costimergacha", not by the
  // status text.
  EXPECT_EQ(status->Game, GachaGame::TIMER);
  EXPECT_FALSE(status->IsGacha);
  EXPECT_FALSE(status->IsProgress);  // only 1 is true
  EXPECT_TRUE(read(R"({"summermashgacha_status":"GACHA","summermashgacha_remain_cnt":3})")->IsGacha);
}

// Goals are in milliseconds. Hundredths are cut towards the goal from either side: 7.011 shows as
// 07:01 and 6.989 as 06:99, while 6.991 and 7.009 are less than a hundredth away and show the goal
// itself. The watch stops at 30 seconds, and a goal of 0 counts as 7 seconds, so 31 gives 30 - 7 =
// +23.00.
TEST(GachaGameTest, WatchIsRoundedTowardsItsGoal) {
  const struct {
    int goal;
    const char* seconds;
    const char *shown, *difference;
  } cases[] = {{7000, "6.991", "07:00", "0.00秒"},  {7000, "7.009", "07:00", "0.00秒"},
               {7000, "7.011", "07:01", "+0.01秒"}, {7000, "6.989", "06:99", "-0.01秒"},
               {0, "31", "30:00", "+23.00秒"},      {7500, "0", "00:00", "-7.50秒"}};
  for (const auto& [goal, seconds, shown, difference] : cases) {
    TimerGachaTime time(goal);
    // The seconds are kept as text and read as Decimal, so the thousandths that decide the
    // rounding do not pass through a binary fraction.
    time.AddSeconds(ReadNumber<Decimal>(seconds));
    EXPECT_EQ(time.DisplayTime(), shown) << seconds;
    EXPECT_EQ(time.DisplayDiffTime(), difference) << seconds;
  }
  EXPECT_EQ(TimerGachaTime(7500).DisplayBaseTime(), "7.5");
  // A negative goal falls back to 7 seconds, as the goal of 0 does above.
  EXPECT_EQ(TimerGachaTime(-5).DisplayBaseTime(), "7");
}

}  // namespace
}  // namespace game
