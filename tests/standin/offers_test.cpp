// What a screen offers can be had, and nothing else: whatever a request says.
#include <filesystem>
#include <random>
#include <set>

#include "engine/base/files.h"
#include "game/definitions/app/first_play_status.h"
#include "standin/gifts.h"
#include "standin/payments.h"
#include "standin/terms.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Requests are sent through Ask as one player, and each test looks at whether they were kept or
// refused and at what they left in the player. IsRefused turns a Refusal into a yes or no, and
// IsKept does the same for a card token. GoogleTest builds the fixture anew for each test, so
// purse, cards and clock start afresh, but within a test every kept request changes what the next
// one meets.
struct Offers : OnePlayer {
  Offers() {
    // Plenty of each coin, so that a refusal in the tests below does not come from an empty purse.
    for (const char* kind : {"gold", "vc", "reverse_coin", "battle_coin", "skin_coin"})
      player.purse.Gain(kind, 1'000'000);
    // Event coins are held by event: the name here has to match the event_coin_id of the
    // /gacha/eventcoin row.
    player.purse.Gain("event_coin", 10'000, "star_festival");
    player.boxSlots = 2000;
  }

  // Only a Refusal counts as refused. Any other exception passes through and fails the test, which
  // the test with random values relies on. A request that is not refused has taken effect on the
  // player.
  bool IsRefused(const std::string& path, const JsonNode& data) {
    try {
      Ask(path, data.Write());
    } catch (const Refusal&) {
      return true;  // and nothing is kept of it
    }
    return false;
  }
  bool IsKept(const char* path, const JsonNode& token) {
    return !IsRefused(path, JsonNode::Object({{"card_token", token}}));
  }
};

// Each request is one that a screen sends, and is refused with any of the changes that none makes.
TEST_F(Offers, AreAllThatARequestCanName) {
  // A change holds only the keys that differ from the request: {"times": 0} keeps the gacha_id,
  // while a list is replaced whole. It may also add a key, as battle_cnt_limit and password do.
  // Many changes sit just past a limit: a user name of eight characters is kept and one of nine
  // refused.
  const struct {
    const char *path, *request;
    std::vector<const char*> changes;
  } ROWS[] = {
      {"/gacha/gold",
       R"({"gacha_id": "gold", "times": 10})",
       {R"({"gacha_id": "stars"})", R"({"gacha_id": "start"})", R"({"gacha_id": "summer"})", R"({"times": 0})",
        R"({"times": -10})", R"({"times": 1000000})"}},
      {"/gacha/vc",
       R"({"gacha_id": "stars", "times": 10, "vc_count": 45})",
       {R"({"gacha_id": "start", "vc_count": 0})", R"({"gacha_id": "one_more", "vc_count": 50})",
        R"({"gacha_id": "choice", "vc_count": 50})", R"({"gacha_id": "watch", "times": 1, "vc_count": 15})",
        R"({"gacha_id": "deck_god", "times": 1, "vc_count": 50})", R"({"gacha_id": "gold", "vc_count": 5000})",
        R"({"vc_count": 0})"}},
      {"/gacha/eventcoin",
       R"({"gacha_id": "festival", "times": 10, "event_coin_id": "star_festival"})",
       {R"({"gacha_id": "stars"})", R"({"event_coin_id": "other"})"}},
      {"/gacha/gwbingo", R"({"gacha_id": "one_more", "times": 10})", {R"({"gacha_id": "bingo"})", R"({"times": 1})"}},
      {"/gacha/cpchoice", R"({"gacha_id": "choice"})", {R"({"gacha_id": "stars"})", R"({"gacha_id": "start"})"}},
      {"/gacha/selectps",
       R"({"gacha_id": "pick_up", "ps_chara": 6})",
       {R"({"ps_chara": 0})", R"({"ps_chara": 7})", R"({"ps_chara": -1})"}},
      {"/gacha/selectps", R"({"gacha_id": "worlds", "ps_group": "god"})", {R"({"ps_group": "c98"})"}},
      {"/reversecoinshop/buyevoitem",
       R"({"evoitem": [{"goods_id": 31, "buy_count": 2}]})",
       {R"({"evoitem": [{"goods_id": 31, "buy_count": 100}]})", R"({"evoitem": [{"goods_id": 31, "buy_count": -1}]})"}},
      {"/skincoinshop/buygoods",
       R"({"goods": [{"goods_id": 3, "buy_count": 1}]})",
       {R"({"goods": [{"goods_id": 3, "buy_count": 2147483647}]})", R"({"goods": [{"goods_id": 3, "buy_count": 0}]})"}},
      {"/profilecard/setchara",
       R"({"profile_card_index": 0, "card_id": "c02", "x": -200, "y": 40.5, "size": 3})",
       {R"({"size": 1000})", R"({"size": -1})", R"({"x": 1e12})", R"({"profile_card_index": 3})"}},
      {"/member/changename",
       R"({"user_name": "八文字までの名前"})",
       {R"({"user_name": "九文字以上もの名前"})", R"({"user_name": "　 "})", R"({"user_name": "a\nb"})"}},
      {"/member/changecomment",
       R"({"user_comment": "よろしく！"})",
       {R"({"user_comment": "1234567890123456789012345678901"})"}},
      {"/purchase/limit", R"({"age_range": 16})", {R"({"age_range": 17})"}},
      {"/viewing/watch", R"({"pvp_battle_no": "1001", "vote": "owner"})", {R"({"vote": "nobody"})"}},
      {"/custombattle/create",
       R"({"custom_battle_name": "冬の陣", "bet_battle_coin": 1, "battle_duration_min": 60, "entry_duration_min": 15,
           "board_id_list": ["1", "2"], "deck_kind": "normal", "deck_cost": 200, "concept_id": "free",
           "hash_tag": "#冬の陣", "allow_join_after_start": true, "exists_ranking_diff_point": true,
           "need_deck_type_beatdown": false, "need_deck_type_combination": false, "need_deck_type_control": false,
           "need_deck_type_deck": false, "invite_user_id": []})",
       {R"({"bet_battle_coin": 90})", R"({"bet_battle_coin": -1})", R"({"battle_duration_min": 1})",
        R"({"entry_duration_min": 0})", R"({"board_id_list": []})", R"({"board_id_list": ["1", "1"]})",
        R"({"board_id_list": ["1", "2", "3", "4"]})", R"({"battle_cnt_limit": 1})", R"({"deck_cost": 1})",
        R"({"custom_battle_name": "十一文字もある大会の名"})", R"({"password": "12345678901"})",
        R"({"ban_card_id": ["c01", "c01"]})", R"({"required_card_id": ["c01", "c01"]})"}}};
  // The rows share one player. Within a row the changed requests go first, so the unchanged one
  // also shows that the refusals before it have spoiled nothing.
  for (const auto& [path, request, changes] : ROWS) {
    for (const char* changed : changes) {
      // Parsed again for each change, or the keys of one change would remain in the next and could
      // be the true cause of its refusal.
      JsonNode data = JsonNode::Parse(request);
      const JsonNode change = JsonNode::Parse(changed);
      for (const JsonMember& member : change.Members()) data.Set(member.Key(), member.value);
      EXPECT_TRUE(IsRefused(path, data)) << path << " " << changed;
    }
    EXPECT_FALSE(IsRefused(path, JsonNode::Parse(request))) << path;
  }
}

TEST_F(Offers, OfTheFirstGachaAreForNewcomersAndTheirTokenForItsRouteAlone) {
  // Must come before the request for the "start" gacha, which is refused once the player is past
  // this step, as the end of the test shows.
  player.firstPlayStatus = static_cast<int>(game::FirstPlayStatus::START_GACHA);
  const JsonNode begun = Ask("/gacha/choice", R"({"gacha_id": "start"})")["card_token"];
  const JsonNode bought = Ask("/gacha/cpchoice", R"({"gacha_id": "choice"})")["card_token"];
  EXPECT_FALSE(IsKept("/gacha/cpchoicefixed", begun));
  // A paid token, an empty one and an invented one all fail on the newcomers' route.
  for (const JsonNode& token : {bought, JsonNode(""), JsonNode("t1")})
    EXPECT_FALSE(IsKept("/gacha/choicefixed", token));
  const std::size_t before = player.cards.size();
  // Sending the same token twice succeeds both times but adds a single card, so a client may
  // safely repeat the request.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(IsKept("/gacha/choicefixed", begun));  // the first answer may be lost
  EXPECT_EQ(player.cards.size(), before + 1);
  EXPECT_TRUE(IsRefused("/gacha/choice", JsonNode::Object({{"gacha_id", "start"}})));
  // Its refusal on the other route above has not used up the paid token.
  EXPECT_TRUE(IsKept("/gacha/cpchoicefixed", bought));
}

TEST_F(Offers, OfALessonComeOnce) {
  const auto count = [this] { return std::ranges::count(player.cards, "e563", &OwnedCard::cardId); };
  // Lesson 57 is the character at index 56, since lessons are numbered from one.
  player.tutorialStatus[56] = '1';
  // The lesson reaches 2 three times, going back to 1 and to 0 in between, yet the card is given
  // once.
  for (const char* value : {"2", "1", "2", "0", "1", "2"})
    Ask("/member/tutorialprogress", std::string(R"({"tutorial_no": 57, "value": )") + value + "}");
  EXPECT_EQ(count(), 1);
}

TEST_F(Offers, ForMoneyEndWithTheirSaleAndTheirNumber) {
  constexpr int STAR_PIECES = 1, PACK_FOR_A_WEEK = 2201, ANOTHER_OF_ITS_KIND = 2202;
  // WhyNotSold gives a reason, and none means that the product is sold. The answer leaves the
  // callback through a captured local, so Do has to run it before returning.
  const auto isSold = [this](int product) {
    bool isSold = false;
    Do([&](Call& call) { isSold = !WhyNotSold(call, product); });
    return isSold;
  };
  const auto buy = [this](int product) {
    Do([&](Call& call) { Payments(call).Charge(product, ChargeState::CHARGED); });
  };
  // Counted from the end of the present edition, the checks fall at 1 day, then at 7, 14 and 22
  // days with 60'000 more.
  now = Edition::Now(store, now, 14).end + DAY;
  EXPECT_TRUE(isSold(PACK_FOR_A_WEEK));
  now += 6 * DAY + 60'000;  // he has opened the page before
  EXPECT_TRUE(isSold(PACK_FOR_A_WEEK));
  buy(PACK_FOR_A_WEEK);
  // One purchase closes the other product of its kind too, until the check seven days later.
  for (const int product : {PACK_FOR_A_WEEK, ANOTHER_OF_ITS_KIND}) EXPECT_FALSE(isSold(product)) << product;
  now += 7 * DAY;
  EXPECT_TRUE(isSold(PACK_FOR_A_WEEK));
  now += 8 * DAY;
  EXPECT_FALSE(isSold(PACK_FOR_A_WEEK));
  // Nine purchases do not end the sale of this one, unlike the pack, which closes after one.
  for (int i = 0; i < 9; ++i) buy(STAR_PIECES);
  EXPECT_TRUE(isSold(STAR_PIECES));
}

TEST_F(Offers, OfAMonthsRankingAreForBlowsThatCanBeDealt) {
  const JsonNode battle = Ask("/battle/start", R"({"stage_id": "d3a-1", "deck_no": 1})")["battle_no"];
  // The report claims the largest 32-bit number as damage, in a battle that was really started, so
  // that its battle_no is a known one.
  const JsonNode report =
      JsonNode::Object({{"battle_no", battle}, {"result", "lose"}, {"diff_enemy_hp", 2'147'483'647}});
  Ask("/battle/regist", report.Write());
  const JsonNode ranking = Ask("/mission/ranking", R"({"group_id": 1, "type": "all"})")["ranking"];
  // The player must be in the ranking at all, or the limit on the points below would prove
  // nothing.
  EXPECT_EQ(ranking[0]["user_id"].Value(), "1");
  EXPECT_LT(ReadNumber<int>(ranking[0]["point"].Value()), 100'000);
}

// Every request of the battles against the computer, the shops and all that he owns, with whatever its keys can hold.
TEST_F(Offers, AreKeptOrRefusedWhateverIsAsked) {
  // The keys are read from the sources themselves: .Int("times") yields the pair "times" and
  // "Int". The set sorts them, so the order in which the directory lists its files does not alter
  // the random requests.
  std::set<std::pair<std::string, std::string>> keys;  // and how each is read
  for (const auto& file : std::filesystem::directory_iterator(SourcePath("standin/features"))) {
    const std::string source = ReadFile(file.path().string());
    // A new way of reading a key has to be added here, and to valueFor if a number does not suit
    // it, or its keys go untried.
    for (const char* kind : {"Int", "Id", "Real", "Flag", "Text", "Typed", "Texts", "Ids", "Parts"}) {
      const std::string call = std::string(".") + kind + "(\"";
      for (std::size_t at = source.find(call); at != std::string::npos; at = source.find(call, at + 1)) {
        const std::size_t from = at + call.size();
        keys.emplace(source.substr(from, source.find('"', from) - from), kind);
      }
    }
  }
  // A fixed seed makes a failure come back on the next run, as long as keys and routes stay the
  // same.
  std::mt19937 random(1);
  const auto any = [&](const std::vector<std::string>& values) { return values[random() % values.size()]; };
  // Zero, negatives and both ends of the 32-bit range are among the numbers, and the texts mix an
  // empty one with ones used as ids elsewhere.
  const std::vector<std::string> numbers = {"0", "1", "2", "-1", "101", "2147483647", "-2147483648"},
                                 texts = {"", "1", "c01", "none", "normal", "daily", "q1-1", "stars", "star_festival"};
  const auto valueFor = [&](const std::string& kind) {
    if (kind == "Flag") return JsonNode(random() % 2 == 0);
    if (kind == "Text" || kind == "Typed") return JsonNode(any(texts));
    if (kind == "Texts") return JsonNode::Array({any(texts)});
    // Int, Id and Real end here with a bare number, and so does Parts, whose value is replaced by
    // a list further down.
    return kind == "Ids" ? JsonNode::Array({any(numbers)}) : JsonNode(any(numbers));
  };
  for (const auto& [path, route] : AllRoutes(catalog)) {
    const auto isOf = [&](const char* root) { return path.starts_with(root); };
    if (!route.needsSession || isOf("/auth/") || isOf("/pvpbattle/")) continue;
    // All requests go to the same player, so later ones meet whatever the earlier ones have left.
    for (int times = 0; times < 5; ++times) {
      JsonNode part = JsonNode::Object();
      for (const auto& [key, kind] : keys) part.Set(key, valueFor(kind));
      // Lists of parts are one level deep: each holds a copy of the flat part, in which the Parts
      // keys are still plain numbers.
      JsonNode data = part.Clone();
      for (const auto& [key, kind] : keys)
        if (kind == "Parts") data.Set(key, JsonNode::Array({part.Clone()}));
      // Kept and refused are both fine, so the result is ignored. Only an exception other than
      // Refusal fails, and the message holds the request to repeat.
      EXPECT_NO_THROW(IsRefused(path, data)) << path << " " << data.Write();
    }
  }
}

// Of what the world gives, and of what he has paid for.
TEST_F(Offers, ThatHisPurseCannotHoldWaitAmongHisGifts) {
  // The purse already holds a million, so this gain would pass MOST if it were not cut off there.
  player.purse.Gain("gold", Purse::MOST);
  Do([](Call& call) { Give(call, JsonNode::Object({{"reward_type", "GOLD"}, {"amount", 500}})); });
  // Gifts are told apart by the start of their title, so others in the box do not disturb the
  // count.
  const auto waiting = [this] {
    const JsonNode gifts = Ask("/giftbox/list", R"({"range_from": 1, "count": 100})")["gift_box"];
    return std::ranges::count_if(gifts.Items(),
                                 [](const JsonNode& gift) { return gift["title"].Value().starts_with("これ以上"); });
  };
  EXPECT_EQ(waiting(), 1);
  // With the purse still full, receiving must leave the gift waiting and not lose it.
  Ask("/giftbox/receiveall", R"({"count": 100})");
  EXPECT_EQ(waiting(), 1);
  // Makes room for exactly the 500 of the gift: the purse falls to MOST - 500, and receiving
  // brings it back to MOST.
  player.purse.Pay("gold", 500, "", APIStatus::ERRORS_GACHA_SHORTGOLD);
  Ask("/giftbox/receiveall", R"({"count": 100})");
  EXPECT_EQ(waiting(), 0);
  EXPECT_EQ(player.purse.Of("gold"), Purse::MOST);
}

}  // namespace
}  // namespace standin
