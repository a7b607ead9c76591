// What counts as a deed, for missions, tags and stamps: each way to do it, once, and nothing else.
#include <functional>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "standin/evolutions.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/quests.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Each way below prepares what it needs with Change, which acts on the record directly, and then
// does the deed by a request, as a client would. Only the deed itself may show in Counted
// afterwards, so preparation must not go through a route that counts. ReceiveCard is the
// exception: it calls Give itself, without a request.
struct Deeds : Requests {
  static constexpr std::int64_t ANN = 1;

  Deeds() : Requests({"experienced", "many_star_pieces"}) {}

  // Takes the body as JSON text. It hides the Ask of the base, so a way that has built its body as
  // a JsonNode must call Requests::Ask by its full name.
  JsonNode Ask(const char* path, const char* data) { return Requests::Ask(ANN, path, JsonNode::Parse(data)); }
  void Change(const std::function<void(Call& call, Player& me)>& act) {
    Do(ANN, [&](Call& call) { act(call, call.Me()); });
  }

  // "draw 11 sell 2", of all that has ever been counted.
  std::string Counted() {
    // Joins the deeds in the order in which their document holds them, so the expected texts below
    // depend on that order as well. If nothing was counted, the result is empty.
    std::string counted;
    Change([&](Call& call, Player&) {
      for (const JsonMember& deed : call.Document("deeds").Members())
        counted +=
            (counted.empty() ? "" : " ") + std::string(deed.Key()) + " " + std::string(deed.value["ever"].Value());
    });
    return counted;
  }

  std::string AddCard(const char* id, int level = 1) {
    std::string uqId;
    Change([&](Call& call, Player& me) { uqId = me.AddCard(catalog, id, level, call.now).uqId; });
    return uqId;
  }

  // --- Ways to do something

  void SellFromBox() {
    // Two calls make two cards of the same kind, each with an id of its own. Both go in one
    // request, which must count as two sales.
    const JsonNode cards = JsonNode::Array({AddCard("c79"), AddCard("c79")});
    Requests::Ask(ANN, "/cardbox/sale", JsonNode::Object({{"card_uqid", cards}}));
  }
  void SellFromBank() {
    // Five lie in the bank and three are sold, so a count of 5 or of 1 would show that the stock
    // or the request was counted in place of the cards.
    Change([](Call&, Player& me) { me.bank.push_back({"c99", 5}); });
    Ask("/cardbank/sale", R"({"card": [{"card_id": "c99", "sale_count": 3}]})");
  }
  void SellGift() {
    std::string id;
    Ask("/giftbox/list", R"({"range_from": 1, "count": 1})");
    Change([&](Call& call, Player&) {
      AddGift(call, JsonNode::Parse(R"({"reward_type": "card", "card_id": "c79", "amount": 2})"), "");
      // Read directly after AddGift, the count of the document serves as the id of the gift just
      // added. That gift holds two cards, so selling it counts 2.
      id = call.Document("gifts")["count"].Value();
    });
    Ask("/giftbox/salecard", (R"({"gift_id": [")" + id + R"("]})").c_str());
  }
  void SellItem() {
    // Gains the one feather that is sold. The table expects no deed from it: only cards count as
    // sold.
    Change([](Call&, Player& me) { me.purse.Gain("evoitem", 1, "feather"); });
    Ask("/evoitembox/sale", R"({"evoitem": [{"evoitem_id": "feather", "sale_count": 1}]})");
  }
  void DrawIntoFullBox() {
    // Without a slot the card cannot go into the box and becomes a gift. It was drawn all the same
    // and must count once, not again as a gift.
    Change([](Call&, Player& me) { me.boxSlots = 0; });
    Ask("/gacha/gold", R"({"gacha_id": "gold", "times": 1})");
  }
  void KeepSecondChoice() {
    Ask("/gacha/cpchoice", R"({"gacha_id": "choice"})");
    // The second offer replaces the first. Only the token of the second is kept, so 11 cards
    // count, not 22.
    const JsonNode offered = Ask("/gacha/cpchoice", R"({"gacha_id": "choice"})");
    for (int i = 0; i < 2; ++i)  // the first answer was lost
      Requests::Ask(ANN, "/gacha/cpchoicefixed", JsonNode::Object({{"card_token", offered["card_token"]}}));
  }
  void ReceiveCard() {
    Change([](Call& call, Player&) { Give(call, JsonNode::Parse(R"({"reward_type": "card", "card_id": "c79"})")); });
  }

  void PowerUp() {
    // One card to strengthen and one to feed it with, both at level 1.
    const std::string base = AddCard("c01"), food = AddCard("m01");
    const CardDTO &row = catalog.Card("c01"), &material = catalog.Card("m01");
    // The request carries the outcome as well as the cards, so exp and gold must be worked out
    // here from the catalog. A material with a BaseExp of 100 would give 100 * 1.25 * 1.5 = 187.5.
    // The rates and the plus values are 0 for this pair.
    Requests::Ask(ANN, "/cardbox/powerup",
                  JsonNode::Object({{"base_card_uqid", base},
                                    {"material_card_uqid", JsonNode::Array({food})},
                                    {"exp", material.BaseExp * 1.25 * 1.5},
                                    {"gold", 100 * row.CoefficientNeedPowerUpGold},
                                    {"skill1_level_up_rate", 0},
                                    {"skill2_level_up_rate", 0},
                                    {"add_hp_plus", 0},
                                    {"add_attack_plus", 0}}));
  }
  void Evolve() {
    // The base card has level 50, unlike the level 1 that AddCard gives by default.
    const std::string base = AddCard("c01", 50);
    const EvolutionTable table(catalog);
    JsonNode materials = JsonNode::Array();
    // Supplies whatever the table asks for, so the test follows the catalog if the needs change.
    // The false here must agree with general_evolution in the request.
    for (const EvolutionNeed& need : *table.Needs("c91", false)) {
      // Items go into the purse and are not listed in the request. Cards are made one by one, and
      // their ids are collected; the condition of the loop below skips it for items.
      if (need.isItem) Change([&](Call&, Player& me) { me.purse.Gain("evoitem", need.count, need.id); });
      for (int i = 0; i < need.count && !need.isItem; ++i) materials.Add(AddCard(need.id.c_str()));
    }
    Requests::Ask(ANN, "/cardbox/evolution",
                  JsonNode::Object({{"base_card_uqid", base},
                                    {"evolution_card_id", "c91"},
                                    {"general_evolution", false},
                                    {"material_card_uqid", materials}}));
  }
  void FinishLesson(const char* no) {
    // Sets the lesson back to '0', as the experienced player may have it behind her. Lessons are
    // numbered from 1 and the status from 0, so lesson "35" is the character at 34.
    Change([&](Call&, Player& me) { me.tutorialStatus[ReadNumber<std::size_t>(no) - 1] = '0'; });
    // The last step is sent twice, as after a lost answer. The lesson's deed must still count
    // once.
    for (const char* value : {"1", "2", "2"})
      Requests::Ask(ANN, "/member/tutorialprogress", JsonNode::Object({{"tutorial_no", no}, {"value", value}}));
  }

  void Fight(const char* stage, const char* result) {
    // The number of the battle comes from this answer and goes into each later request.
    const JsonNode start = Requests::Ask(ANN, "/battle/start", JsonNode::Object({{"stage_id", stage}, {"deck_no", 1}}));
    JsonNode end = JsonNode::Object({{"battle_no", start["battle_no"]}, {"result", result}, {"diff_enemy_hp", 0}});
    // Compares texts, not pointers, hence the std::string. A lost battle reports no wave and goes
    // straight to its end.
    const std::size_t waves = result == std::string("clear") ? Quests::Stage(catalog, stage).waves.size() : 0;
    for (std::size_t wave = 1; wave <= waves; ++wave)
      Requests::Ask(ANN, "/battle/progress", end.Clone().Set("battle_id", wave));
    for (int i = 0; i < 2; ++i) Requests::Ask(ANN, "/battle/regist", end);  // the first answer was lost
  }
  void FightOnline(const char* result, const char* type = "FL", const char* deckKind = "normal") {
    // Season and date are asked for first, because each start carries them here, whatever the type
    // of the battle.
    const JsonNode season = Ask("/classmatch/info", "{}");
    const JsonNode start = Requests::Ask(ANN, "/pvpbattle/start",
                                         JsonNode::Object({{"pvp_type", type},
                                                           {"opponent_user_id", "2000000001"},
                                                           {"opponent_is_npc", true},
                                                           {"owner_deck_kind", deckKind},
                                                           {"owner_deck_no", 1},
                                                           {"class_match_season", season["season"]},
                                                           {"class_match_date", season["date"]}}));
    // Two challenges are reported whether she wins or loses, so each online row expects "challenge
    // 2".
    const JsonNode end = JsonNode::Object({{"pvp_battle_no", start["pvp_battle_no"]},
                                           {"result", result},
                                           {"clear_challenge_list", JsonNode::Array({1, 3})}});
    // Sent twice with the same number: the second must be accepted, and neither the battle nor its
    // challenges may count again.
    for (int i = 0; i < 2; ++i) Requests::Ask(ANN, "/pvpbattle/regist", end);
  }
};

TEST_F(Deeds, CountInWhicheverWayTheyAreDoneAndOnce) {
  // The number is of cards where cards are sold or drawn: ten draws with one on top are 11, a deck
  // is 16. An empty text means that the act is no deed at all, as with an item sold, a card given
  // or the stage d5a-1, although it is cleared.
  const struct {
    const char* way;
    std::function<void()> act;
    const char* counts;
  } cases[] = {
      {"sells two from the box", [this] { SellFromBox(); }, "sell 2"},
      {"sells three from the bank", [this] { SellFromBank(); }, "sell 3"},
      {"sells a gift of two", [this] { SellGift(); }, "sell 2"},
      {"sells an item", [this] { SellItem(); }, ""},
      {"draws 10+1", [this] { Ask("/gacha/vc", R"({"gacha_id": "stars", "times": 10, "vc_count": 45})"); }, "draw 11"},
      {"draws one, which becomes a gift", [this] { DrawIntoFullBox(); }, "draw 1"},
      {"draws 10+1, again, and keeps them", [this] { KeepSecondChoice(); }, "draw 11"},
      {"draws a deck", [this] { Ask("/gacha/deck", R"({"gacha_id": "deck_god"})"); }, "draw 16"},
      {"is given a card", [this] { ReceiveCard(); }, ""},
      {"strengthens a card", [this] { PowerUp(); }, "power_up 1"},
      {"strengthens the lesson's", [this] { FinishLesson("35"); }, "power_up 1"},
      {"evolves a card", [this] { Evolve(); }, "evolve 1"},
      {"evolves the lesson's", [this] { FinishLesson("36"); }, "evolve 1"},
      {"wins a quest", [this] { Fight("q1-1", "clear"); }, "battle 1 win 1"},
      {"loses a quest", [this] { Fight("q1-1", "lose"); }, "battle 1"},
      {"wins a decisive battle", [this] { Fight("d1a-1", "clear"); }, "battle 1 win 1 event_win 1"},
      {"looks at an opening", [this] { Fight("d5a-1", "clear"); }, ""},
      {"wins online", [this] { FightOnline("win"); }, "battle 1 online_battle 1 win 1 online_win 1 challenge 2"},
      {"loses online", [this] { FightOnline("lose"); }, "battle 1 online_battle 1 challenge 2"},
      {"loses in the season match", [this] { FightOnline("lose", "CM", "class_match"); },
       "battle 1 online_battle 1 season_battle 1 challenge 2"},
  };
  for (const auto& [way, act, counts] : cases) {
    // Each row starts with a new player. Otherwise Counted, which covers all that was ever done,
    // would carry the deeds of the rows before.
    store.EraseAllOf(NumberText(ANN));
    Enter(ANN);
    Change([](Call&, Player& me) { me.purse.Gain("vc", 1000); });
    // A refusal is noted as a failure of this row, and the rows after it still run.
    EXPECT_NO_THROW(act()) << way;
    EXPECT_EQ(Counted(), counts) << way;
  }
}

// What was reached in a term can be received for another week; what is done in that week comes too late.
TEST_F(Deeds, BringTheirRewardAfterTheEndOfTheirTerm) {
  // Names the missions that are over but can still be received, with list, id and status. Missions
  // still running have another term and are left out.
  const auto waiting = [this] {
    std::string found;
    for (const char* list : {"event", "all"})
      for (const JsonNode& mission : Ask("/mission/list", "{}")[list]["mission"].Items())
        if (mission["term"].Value() == "reward")
          found += Format("{0}: {1} {2} ", {list, mission["id"].Value(), mission["status"].Value()});
    return found;
  };
  const auto receive = [this] { Ask("/mission/receivereward", R"({"type": "event", "id": 1000203})"); };
  Enter(ANN);
  const double begin = now;
  EXPECT_EQ(waiting(), "");
  // Three battles in the first week are enough for mission 1000203.
  Change([](Call& call, Player&) { CountMission(call, "online_battle", 3); });
  now = begin + 7 * DAY;  // the next week asks for three, too
  EXPECT_EQ(waiting(), "event: 1000203 achieve ");
  // Two of the three that the second week asks for. The third follows only on day 14, when that
  // week is over, so nothing new may appear then.
  Change([](Call& call, Player&) { CountMission(call, "online_battle", 2); });
  // The last day but one of the week in which the reward can still be received. Waiting this long
  // must not change what is listed.
  now = begin + 13 * DAY;
  EXPECT_EQ(waiting(), "event: 1000203 achieve ");
  // Read before receiving, so that the check sees the 100 coins of this reward alone. The second
  // attempt must be refused.
  const std::int64_t before = Record(ANN).purse.Of("battle_coin");
  receive();
  EXPECT_EQ(Record(ANN).purse.Of("battle_coin"), before + 100);
  EXPECT_THROW(receive(), Refusal);
  now = begin + 14 * DAY;
  Change([](Call& call, Player&) { CountMission(call, "online_battle", 1); });
  EXPECT_EQ(waiting(), "");
  now = begin + 28 * DAY;  // what all have done together
  EXPECT_EQ(waiting(), "all: 1000401 achieve all: 1000402 achieve all: 1000403 achieve all: 1000404 achieve ");
}

// Opening a tab of the board pays what was reached there. What nobody has opened in time comes once, as gifts.
TEST_F(Deeds, OnABoardThatIsTakenDownAreNotLost) {
  // Comes to the home first and then lists the gifts, in their order. The title picks out those of
  // the board, so other gifts do not disturb the comparison.
  const auto gifts = [this] {
    Ask("/top/info", "{}");
    std::string found;
    for (const JsonNode& gift : Ask("/giftbox/list", R"({"range_from": 1, "count": 100})")["gift_box"].Items())
      if (gift["title"].Value() == "「星めぐりのミッション」で達成した報酬です。")
        found += Format("{0} {1} ", {gift["reward_type"].Value(), gift["amount"].Value()});
    return found;
  };
  Enter(ANN);
  const double begin = now;
  Change([](Call& call, Player&) {
    for (const char* deed : {"login", "page news", "sell", "draw"}) CountMission(call, deed);
  });
  // Pays at once what was reached on the first tab, so those rewards must not come again as gifts.
  // The other tabs stay closed.
  Ask("/panelmission/opentab", R"({"tab_id": "first"})");
  // The board is still up on day 27, so ten victories bring no gift yet: she could still open the
  // tab.
  now = begin + 27 * DAY;
  Change([](Call& call, Player&) { CountMission(call, "win", 10); });
  EXPECT_EQ(gifts(), "");
  now = begin + 28 * DAY;
  // Done when the board is down. It comes too late and must not add to the list below, which also
  // has to be the same at the second look.
  Change([](Call& call, Player&) { CountMission(call, "power_up"); });
  for (int i = 0; i < 2; ++i) EXPECT_EQ(gifts(), "vc 1 gold 500 vc 3 vc 5 ");
}

TEST_F(Deeds, OfACellOnASheetAreWhatItSays) {
  Enter(ANN);
  // Forty rounds at 50 cost at most 2,000, so the purse cannot run out.
  Change([](Call&, Player& me) { me.purse.Gain("vc", 10'000); });
  std::int64_t price = 50;
  for (int i = 0; i < 40; ++i) {
    // Cuts the box back before each round, since every round brings eleven cards.
    Change([](Call&, Player& me) { me.cards.resize(16); });
    const std::int64_t before = Record(ANN).purse.Of("vc");
    const JsonNode drawn = Ask("/gacha/gwbingo", R"({"gacha_id": "one_more", "times": 10})"), &sheet = drawn["bingo"];
    // A bingo pays 10 back within the same request. A round at 50 then lowers the purse by 40, and
    // a free one raises it by 10.
    const std::int64_t bonus = sheet["is_bingo"].Value() == "true" ? 10 : 0;
    EXPECT_EQ(before - Record(ANN).purse.Of("vc"), price - bonus);
    // A cell marked "1" wins a free draw. The answer must say so, and the next round must cost
    // nothing.
    const bool isFree = sheet["sheet_layout"][ReadNumber<std::size_t>(sheet["got_location"].Value())].Value() == "1";
    EXPECT_EQ(drawn["one_more_time"].Value(), isFree ? "true" : "false");
    price = isFree ? 0 : 50;
  }
}

// Its gacha is not held for ever, and he may come back much later.
TEST_F(Deeds, AFreeDrawWaitsForHim) {
  const auto draw = [this] { return Ask("/gacha/gwbingo", R"({"gacha_id": "one_more", "times": 10})"); };
  // Offered means listed at a price of 0; the same gacha at its usual price does not count.
  const auto isOffered = [this] {
    return std::ranges::any_of(Ask("/gacha/list", "{}")["gacha"].Items(), [](const JsonNode& gacha) {
      return gacha["gacha_id"].Value() == "one_more" && gacha["price"].Value() == "0";
    });
  };
  for (const int days : {20, 40, 100}) {
    store.EraseAllOf(NumberText(ANN));
    Enter(ANN);
    const double begin = now;
    // Draws until a free one is won, which is left to chance. The large sum keeps the purse from
    // ending the search early.
    Change([](Call&, Player& me) { me.purse.Gain("vc", 100'000); });
    while (draw()["one_more_time"].Value() != "true") Change([](Call&, Player& me) { me.cards.resize(16); });
    now += days * DAY;
    // Empties the purse, so that a draw can succeed only if it is free.
    Change([](Call&, Player& me) { me.purse.Pay("vc", me.purse.Of("vc"), "", APIStatus::ERRORS_GACHA_SHORTAGEVC); });
    EXPECT_TRUE(isOffered()) << days;
    // An empty node counts as false, so the loop draws at least once. It goes on while each draw
    // wins another.
    for (JsonNode drawn; !drawn || drawn["one_more_time"].Value() == "true";)  // it may win him another one
      EXPECT_EQ((drawn = draw())["card"].Count(), 11u) << days;
    EXPECT_FALSE(isOffered()) << days;
    EXPECT_THROW(draw(), Refusal) << days;
    // Sets the clock back, so that the days of one round do not add to those of the next.
    now = begin;
  }
}

}  // namespace
}  // namespace standin
