// That the server takes what its answers name, and tells what it has given.
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "engine/base/number_text.h"
#include "standin/computer_player.h"
#include "standin/dates.h"
#include "standin/deck_judge.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/gacha_odds.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/tags.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Two experienced players and their requests.
struct Fairness : Requests {
  // The base fixture takes the player's id first and in full; these names keep the ids readable in
  // the tests, and Ann is the one who asks unless a test says otherwise.
  static constexpr std::int64_t ANN = 1, BOB = 2;

  // Both players must be entered before a test body runs, because the tests read their records and
  // name Bob as an opponent without creating him.
  Fairness() {
    for (const std::int64_t id : {ANN, BOB}) Enter(id);
  }

  // Hides the base method of the same name and moves the player to the end, where he can default
  // to Ann. The base is therefore called with its full name; without it this would call itself.
  JsonNode Ask(const char* path, const JsonNode& data = JsonNode::Object(), std::int64_t who = ANN) {
    return Requests::Ask(who, path, data);
  }

  // Turns a thrown Refusal into the name of its status, so that a table can hold the expected
  // outcome as text and "" for success. Another kind of exception is not caught here and fails the
  // test.
  template <class Act>
  static std::string RefusalOf(Act act) {  // empty: none
    try {
      act();
      return "";
    } catch (const Refusal& refusal) {
      return std::string(EnumName(refusal.status));
    }
  }

  // Builds the part of a battle request that the tests share. The last field has a variable key
  // because each type names its place differently, such as roomid for "FL" and cup_id for "CP".
  // The node is returned by value, so callers can chain Set on it and replace a field given here.
  static JsonNode Against(std::int64_t opponent, const char* type, const char* key = "roomid", const char* id = "1") {
    return JsonNode::Object({{"pvp_type", type},
                             {"opponent_user_id", NumberText(opponent)},
                             {"opponent_is_npc", "false"},
                             {"matching_time_sec", "5"},
                             {"bonus", JsonNode::Array({"1"})},
                             {key, id}});
  }
};

TEST_F(Fairness, ASkillRisesAsOftenAsItsRateSays) {
  // With 100 tries the expected count is 55. Independent draws would scatter by about 5 around it
  // (the root of 100 * 0.55 * 0.45), so the tolerance of 2 below asks for a more even spread than
  // plain chance gives.
  constexpr int TIMES = 100;
  int risen = 0;
  for (int i = 0; i < TIMES; ++i) {
    std::string base, fairy;  // a newcomer's 25 %, and 30 % that the fairy adds
    // A new pair is made in each round. If the base card were kept, a rise in one round would
    // carry over, and comparing the level with 2 would no longer tell whether this round raised
    // it.
    Do(ANN, [&](Call& call) {
      base = call.Me().AddCard(catalog, "c01", 1, now).uqId;
      fairy = call.Me().AddCard(catalog, "m08", 1, now).uqId;
    });
    // The request states the results that the player expects, so they must agree with the cards: a
    // rate of 0.25 + 0.30 = 0.55, and the experience of the material times 1.25 and 1.5, rounded.
    // The comparison with 2 yields 0 or 1, which is what gets added.
    risen += NumberOf(Ask("/cardbox/powerup",
                          JsonNode::Object({{"base_card_uqid", base},
                                            {"material_card_uqid", JsonNode::Array({fairy})},
                                            {"exp", std::llround(catalog.Card("m08").BaseExp * 1.25 * 1.5)},
                                            {"gold", 100},
                                            {"skill1_level_up_rate", 0.55},
                                            {"skill2_level_up_rate", 0},
                                            {"add_hp_plus", 0},
                                            {"add_attack_plus", 0}})),
                      "skill1_level_after") == 2;
  }
  EXPECT_NEAR(risen, 0.55 * TIMES, 2);
}

TEST_F(Fairness, ARankedBattleTakesItsStaminaFromBothHalfUnderABonus) {
  // Under the bonus the odd price of 5 is halved downwards to 2, and 10 becomes 5. "L2" keeps its
  // full price, and "FL" costs nothing either way.
  const struct {
    const char *type, *key, *id;
    int price, priceUnderBonus;
  } cases[] = {{"FL", "roomid", "1", 0, 0},
               {"CM", "roomid", "1", 5, 2},
               {"GM", "roomid", "1", 5, 2},
               {"CP", "cup_id", "cup_winter", 10, 5},
               {"CS", "colosseum_id", "tag01", 10, 5},
               {"L2", "roomid", "1", 5, 5}};
  for (const bool hasBonus : {false, true}) {
    // Times are in milliseconds, so this is three hours. One round without the bonus takes 0 + 5 +
    // 5 + 10 + 10 + 5 = 35 stamina from each player, which has to be there before the next round
    // starts.
    now += 3 * 3'600'000.0;  // they have rested
    // The catalogue stays switched for the rest of the test, so the round without a bonus has to
    // come first.
    if (hasBonus) catalog.Use("in_full");
    for (const auto& [type, key, id, price, priceUnderBonus] : cases) {
      // Stamina is read anew for each case because the cases before it have already lowered it;
      // the difference, not the level, is what is checked.
      const int before[] = {Record(ANN).stamina, Record(BOB).stamina}, paid = hasBonus ? priceUnderBonus : price;
      // TakeStamina is called directly, without a battle, but the request is still handed to the
      // call so that the cup or colosseum of the case is named in it. The capture gives the
      // structured binding a plain variable of its own.
      Do(
          ANN, [type = type](Call& call) { TakeStamina(call, type, BOB); }, Against(BOB, type, key, id));
      EXPECT_EQ(Record(ANN).stamina, before[0] - paid) << type;
      EXPECT_EQ(Record(BOB).stamina, before[1] - paid) << type;
    }
  }
}

// Each case changes a deck of small gods and demons that keeps every rule.
TEST_F(Fairness, ADeckThatBreaksItsRuleDoesNotFight) {
  // Many rows come in pairs on both sides of a limit. The unchanged deck passes at a cost of 47
  // and fails at 46, and passes at 46 again once c83 is made cheaper by 1. In the same way c27 may
  // stand first under leader_only_card_id but not second, and one aura card passes where two do
  // not.
  const struct {
    const char* rule;
    std::vector<std::string> leaders;  // in the place of its first cards
    const char* refusal;
  } cases[] = {
      {"{}", {}, ""},
      {R"({"deck_cost":47})", {}, ""},
      {R"({"deck_cost":46})", {}, "ERRORS_PVPBATTLE_DECKCOSTOVER"},
      {R"({"deck_cost":46,"deck_cost_cut":[{"card_id":"c83","cost_cut":1}]})", {}, ""},
      {"{}", {"c27", "c27"}, "ERRORS_PVPBATTLE_CARDSETLIMITOVER"},
      {R"({"deck_limit_count":{"c":3}})", {}, "ERRORS_PVPBATTLE_CARDSETLIMITOVER"},
      {R"({"ban_card_id":["c82"]})", {}, "ERRORS_PVPBATTLESTART_INCLUDEBANCARD"},
      {R"({"leader_only_card_id":["c27"]})", {"c27"}, ""},
      {R"({"leader_only_card_id":["c27"]})", {"c29", "c27"}, "ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION"},
      {R"({"required_card_id":["c27","c83"]})", {}, ""},
      {R"({"required_card_id":["c27"]})", {}, "ERRORS_PVPBATTLESTART_NOTINCLUDEREQUIREDCARD"},
      {R"({"deck_limit_card":{"card_id_pair":[["c82","c83"]]}})", {}, "ERRORS_PVPBATTLESTART_INCLUDEDECKLIMITCARD"},
      {R"({"aura_limit_count":1})", {"c49"}, ""},
      {R"({"aura_limit_count":1})", {"c49", "c57"}, "ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION"},
      {R"({"card_rarity_rule":[{"rarity":["RATE_9"],"cost_min":0,"cost_max":999,"deck_limit_count":1}]})", {"c27"}, ""},
      {R"({"card_rarity_rule":[{"rarity":["RATE_9"],"cost_min":0,"cost_max":999,"deck_limit_count":1}]})",
       {"c27", "c29"},
       "ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION"},
      {R"({"need_deck_type_combination":true})", {}, ""},
      {R"({"need_deck_type_control":true})", {}, "ERRORS_PVPBATTLESTART_AGAINSTDECKTYPE"},
      {R"({"ikusa_rule":true})", {"c27", "c38"}, ""},
      {R"({"ikusa_rule":true})", {"c27"}, "ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION"},
      {R"({"ikusa_rule":true})",
       {"c29", "c38"},
       "ERRORS_PVPBATTLESTART_AGAINSTDECKREGULATION"},  // neither of the season
  };
  // The rule is printed with a failure, since rows differ in little else.
  for (const auto& [rule, leaders, refusal] : cases) {
    // These are 16 cards, the full size of a deck: 4 + 4 + 3 + 3 + 2.
    std::vector<std::string> deck = {"c79", "c79", "c79", "c79", "c80", "c80", "c80", "c80",
                                     "c76", "c76", "c76", "c82", "c82", "c82", "c83", "c83"};
    // The leaders overwrite cards instead of being added, so the deck keeps its 16 cards and the
    // rule is judged, not the size. With {"c29", "c27"} the first two c79 give way and c27 stands
    // second.
    std::ranges::copy(leaders, deck.begin());
    EXPECT_EQ(RefusalOf([&] { JudgeDeck(catalog, deck, JsonNode::Parse(rule)); }), refusal) << rule;
    // With 15 cards each row must give the same refusal, even those whose rule was already broken
    // above. That holds only if completeness is judged before the rules.
    deck.pop_back();
    EXPECT_EQ(RefusalOf([&] { JudgeDeck(catalog, deck, JsonNode::Parse(rule)); }), "ERRORS_PVPBATTLE_DECKINCOMPLETE");
  }
}

TEST_F(Fairness, ABattleIsFoughtInItsTermWithItsKindOfDeck) {
  // The season is asked of the server because it depends on the date. It is copied into a string
  // of its own, since the answer it is read from ends with this statement.
  const std::string season(Ask("/skarvel/info")["skarvel"][std::size_t{0}]["skarvel_season"].Value());
  const struct {
    const char *type, *key;
    std::string id;
    const char* deck;
    // Days after the start of the test on which the battle is tried. The same cup battle passes on
    // day 0 and is out of schedule on day 6.
    int days;
    std::string refusal;
  } cases[] = {
      {"FL", "roomid", "1", "cup", 0, ""},
      {"FL", "roomid", "1", "none", 0, "ERRORS_PVPBATTLE_INVALIDDECKKIND"},
      {"CP", "cup_id", "cup_winter", "cup", 0, ""},
      {"CP", "cup_id", "cup_winter", "normal", 0, "ERRORS_PVPBATTLE_INVALIDDECKKIND"},
      {"CS", "colosseum_id", "tag01", "colosseum_a", 0, "ERRORS_TAGCOLOSSEUM_NOTESTABLISHED"},  // it is for pairs
      {"CS", "colosseum_id", "of_old", "colosseum_a", 0, "ERRORS_PVPBATTLE_INVALIDCOLOSSEUMID"},
      {"L1", "skarvel_season", season, "class_match", 0, "ERRORS_PVPBATTLE_SKARVELOUTOFSCHEDULE"},
      {"L1", "skarvel_season", "20201", "class_match", 0, "ERRORS_PVPBATTLE_INVALIDSKARVELSEASON"},
      {"CP", "cup_id", "cup_winter", "cup", 6, "ERRORS_PVPBATTLE_CUPOUTOFSCHEDULE"},
      {"L1", "skarvel_season", season, "class_match", 23, "ERRORS_PVPBATTLE_SKARVELOUTOFSCHEDULE"},  // not qualified
  };
  // Each row counts its days from this moment, not from the row before, so rows can be added or
  // moved without shifting the others.
  const double begin = now;
  for (const auto& [type, key, id, deck, days, refusal] : cases) {
    now = begin + days * 86'400'000.0;
    // Both sides get the same kind of deck, so the kind named in the row is the one judged
    // whichever side is looked at first.
    const JsonNode battle = Against(BOB, type, key, id.c_str())
                                .Set("owner_deck_kind", deck)
                                .Set("owner_deck_no", "1")
                                .Set("opponent_deck_kind", deck)
                                .Set("opponent_deck_no", "1");
    // Only the refusal is compared; where "" is expected, a battle is really started and left
    // unfinished.
    EXPECT_EQ(RefusalOf([&] { Ask("/pvpbattle/start", battle); }), refusal) << type << " " << id << " " << deck;
  }
}

TEST_F(Fairness, AModeHasNoMoreBattlesThanItSays) {
  // Without this catalogue Ann is not qualified, and "L1" on day 23 would be refused before a
  // count mattered, as the test above shows.
  catalog.Use("qualified");
  const std::string season(Ask("/skarvel/info")["skarvel"][std::size_t{0}]["skarvel_season"].Value());
  // The limits are read from the same catalogue documents that describe the modes, so changing a
  // number there does not break this test.
  const JsonNode &rounds = catalog.Json("championship.json")["round"],
                 &cup = catalog.Json("versus.json")["menu"]["cup"]["event"][std::size_t{0}];
  const struct {
    const char* type;
    // The three championship rounds are tried 28 days apart, on days 23, 51 and 79, each in its
    // own term. "L3" takes its limit from game_cnt_limit where the others use battle_cnt_limit.
    int days, battles;
  } cases[] = {{"CP", 0, NumberOf(cup, "battle_cnt_limit")},
               {"L1", 23, NumberOf(rounds["1"], "battle_cnt_limit")},
               {"L2", 51, NumberOf(rounds["2"], "battle_cnt_limit")},
               {"L3", 79, NumberOf(rounds["3"], "game_cnt_limit")}};
  // One request names both a season and a cup, so it can serve the four types alike.
  const JsonNode battle = JsonNode::Object({{"skarvel_season", season}, {"cup_id", "cup_winter"}});
  const double begin = now;
  for (const auto& [type, days, battles] : cases) {
    now = begin + days * 86'400'000.0;
    // Asks whether a battle may be entered, without fighting it. What has been fought is recorded
    // separately in the loop below, which keeps the count under the test's control.
    const auto enter = [&, type = type] {
      return RefusalOf([&] {
        Do(
            ANN, [type](Call& call) { RequireOpen(call, type); }, battle);
      });
    };
    // With a limit of 3, for example, the entries at 0, 1 and 2 must pass, and the one tried after
    // the third recorded battle must be refused. Both edges are checked, so a limit off by one in
    // either direction fails.
    for (int fought = 0; fought < battles; ++fought) {
      EXPECT_EQ(enter(), "") << type << " " << fought;
      // Both recorders run for each type, as the test does not choose between them.
      Do(ANN, [type = type](Call& call) {
        JsonNode answer = JsonNode::Object();
        RecordCupBattle(call, type, true, answer);
        RecordChampionshipBattle(call, type, 1, true, answer);
        // The type is a char pointer, so one side must be a std::string; otherwise addresses would
        // be compared, not text. For "L3" the series is counted after each battle because its
        // limit is on games.
        if (type == std::string("L3")) CountChampionshipSeries(call, ANN, true);
      });
    }
    EXPECT_EQ(enter(), "ERRORS_PVPBATTLE_REACHLIMITBATTLECNT") << type;
  }
}

// What happens in a tournament of Ann's: who may join it, which deck may fight, and what it brings her. The answers
// that only repeat her form are left out.
struct Tournaments : Fairness {
  // A third player who stays outside until the battles have begun, so that joining late can be
  // tried apart from Bob's joining in time.
  static constexpr std::int64_t LATECOMER = 3;

  // Her deck keeps the rules of its kind, and none that a promoter can add: three of its cards are of the highest
  // rarity.
  Tournaments() {
    // The base constructor has already entered Ann, so her decks can be changed here. The third
    // player must be entered too before he can ask for anything.
    Enter(LATECOMER);
    Do(ANN, [](Call& call) {
      Player& me = call.Me();
      // Gives the owned copy's unique id, which is what decks hold, for a card id. The search
      // result is used without a check, so Ann must own the cards named below.
      const auto owned = [&](const char* id) { return std::ranges::find(me.cards, id, &OwnedCard::cardId)->uqId; };
      // Both kinds are changed because the courses below fight with a deck of either kind,
      // depending on the row.
      for (const char* kind : {"normal", "class_match"})
        std::ranges::replace(me.Deck(kind, 1).cardUqIds, owned("c44"), owned("c13"));
    });
  }

  // Creates a tournament as Ann from a complete form in which the given options replace or extend
  // the defaults, and returns its id. A refusal of the form passes through to the caller, and some
  // tests rely on that.
  std::string Open(const char* options) {
    JsonNode form = JsonNode::Parse(R"({"custom_battle_name":"冬の陣","entry_duration_min":15,"battle_duration_min":60,
        "bet_battle_coin":0,"board_id_list":["1"],"invite_user_id":[],"deck_kind":"normal","concept_id":"free",
        "allow_join_after_start":false,"exists_ranking_diff_point":false,"need_deck_type_combination":false,
        "need_deck_type_control":false,"need_deck_type_beatdown":false,"need_deck_type_deck":false})");
    // Kept in a variable because the loop walks over its members; a temporary would be gone while
    // they are still being read.
    const JsonNode chosen = JsonNode::Parse(options);
    for (const JsonMember& option : chosen.Members()) form.Set(option.Key(), option.value);
    Ask("/custombattle/create", form);
    // The id is taken from what Ann is then told about her tournament, so there should be just one
    // of hers at a time. Tests that open several cancel the last one or let time pass.
    return std::string(Ask("/custombattle/info")["custom_battle_id"].Value());
  }
  // Counts the coins in the purse together with those still lying in the gift box, so it makes no
  // difference whether a returned stake or a prize has been received yet. It looks at the first
  // 100 gifts.
  std::int64_t Coins() {
    std::int64_t all = Record(ANN).purse.Of("battle_coin");
    const JsonNode box = Ask("/giftbox/list", JsonNode::Object({{"range_from", 1}, {"count", 100}}));
    for (const JsonNode& gift : box["gift_box"].Items())
      if (gift["reward_type"].Value() == "BATTLE_COIN") all += NumberOf(gift, "amount");
    return all;
  }

  // Plays one tournament from its opening to its end and writes each outcome as a line of text. An
  // option makes a difference if it changes any line. Times and coins are noted as differences, so
  // that courses played one after another can be compared.
  std::string CourseOf(const char* options, const char* deckKind) {
    std::string course;
    const auto note = [&](const char* what, const std::string& outcome) {
      course += std::string(what) + " " + outcome + "\n";
    };
    // The coins are given before they are counted, and the tournament is opened after that. A
    // stake is thus part of the result, and this gift is not.
    Do(ANN, [](Call& call) { call.Me().purse.Gain("battle_coin", 9); });
    const std::int64_t coins = Coins();
    const JsonNode named = JsonNode::Object({{"custom_battle_id", Open(options)}});
    const JsonNode schedule = Ask("/custombattle/info")["schedule"];
    // Term 0 is for entries and term 1 for battles. The times are in milliseconds, so the
    // difference is divided by 60'000 to give minutes; the default form gives "15 60".
    const auto lasts = [&](std::size_t term) {
      return NumberText(std::round((ReadNumber<double>(schedule[term]["to_time"].Value()) -
                                    ReadNumber<double>(schedule[term]["from_time"].Value())) /
                                   60'000));
    };
    note("entries and battles last", lasts(0) + " " + lasts(1));
    // Bob sends no password, so a tournament that has one shows itself here.
    note("a guest:", RefusalOf([&] { Ask("/custombattle/join", named, BOB); }));
    // Twenty minutes into the battles is late for joining but still inside a battle term of 30
    // minutes, the shortest that the rows use.
    now = ReadNumber<double>(schedule[1]["from_time"].Value()) + 20 * 60'000;
    // The copy keeps join_after_start out of the request that the battles below use as well.
    note("a latecomer:",
         RefusalOf([&] { Ask("/custombattle/join", named.Clone().Set("join_after_start", true), LATECOMER); }));
    // Six is one more than the battle_cnt_limit of 5 in one of the rows, so that limit is seen at
    // the last battle.
    for (int battle = 0; battle < 6; ++battle) {
      // The lambda runs before its result is noted, so the line with the points comes before the
      // line of its battle. If a step is refused, no points are noted and the refusal stands
      // alone.
      note("a battle:", RefusalOf([&] {
             const JsonNode other = Ask("/pvpbattle/custombattle", named.Clone().Set("deck_no", 1));
             // The opponent is the one that the server has just named. The flag for a computer
             // opponent replaces the "false" that the shared request sets.
             const JsonNode start = Against(ReadNumber<std::int64_t>(other["user_id"].Value()), "CB")
                                        .Set("opponent_is_npc", true)
                                        .Set("owner_deck_kind", deckKind)
                                        .Set("owner_deck_no", 1)
                                        .Set("custom_battle_id", named["custom_battle_id"]);
             const JsonNode no = Ask("/pvpbattle/start", start)["pvp_battle_no"];
             const JsonNode result =
                 Ask("/pvpbattle/regist",
                     JsonNode::Object(
                         {{"pvp_battle_no", no}, {"result", "win"}, {"clear_challenge_list", JsonNode::Array()}}));
             note("points", std::string(result["custom_battle"]["point_after"].Value()));
           }));
    }
    // Two hours later even the 60-minute term is over. The tournament is asked for once more
    // before the coins are counted, so that what falls due at its end can arrive first.
    now += 2 * 3'600'000.0;
    Ask("/custombattle/info");
    note("coins", NumberText(Coins() - coins));
    // Leaves this tournament far behind, so that the next course can open its own.
    now += 8 * 86'400'000.0;
    return course;
  }
};

TEST_F(Tournaments, EachOptionOfTheirPromoterMakesADifference) {
  // The kind of deck defaults to "normal" and can be left out of a row. The last row names
  // "class_match" for both courses, because there only the masters' rule may differ.
  const struct {
    const char *one, *other, *deckKind = "normal";
  } cases[] = {
      {"{}", R"({"entry_duration_min":30})"},
      {"{}", R"({"battle_duration_min":30})"},
      {"{}", R"({"password":"さくら"})"},
      {"{}", R"({"allow_join_after_start":true})"},
      {"{}", R"({"bet_battle_coin":1})"},
      {"{}", R"({"battle_cnt_limit":5})"},
      {"{}", R"({"exists_ranking_diff_point":true})"},
      {"{}", R"({"deck_kind":"cup"})"},
      {"{}", R"({"deck_cost":90})"},
      {"{}", R"({"need_deck_type_beatdown":true})"},
      {"{}", R"({"ban_card_id":["c01"]})"},
      {"{}", R"({"required_card_id":["c11"]})"},
      {"{}", R"({"concept_id":"ikusa"})"},
      {R"({"deck_kind":"class_match"})", R"({"deck_kind":"class_match","applied_class_match_masters_rule":true})",
       "class_match"},
  };
  // The arguments may be evaluated in either order. That does no harm, because each course
  // measures from its own start.
  for (const auto& [one, other, deckKind] : cases)
    EXPECT_NE(CourseOf(one, deckKind), CourseOf(other, deckKind)) << other;
}

// Everybody reads of it.
TEST_F(Tournaments, WhatTheirFormDoesNotOfferTroublesNobody) {
  // Bob does the counting, since a bad form of Ann's must not disturb what others are shown.
  const auto listed = [this] {
    return Ask("/custombattle/recommend", JsonNode::Object(), BOB)["custom_battle"].Count();
  };
  const std::size_t before = listed();
  // The \n stands in a raw string, so it is JSON's escape that makes it a line break, and the name
  // has nothing visible in it. The next name has eleven characters.
  for (const char* options :
       {R"({"deck_kind":"none"})", R"({"custom_battle_name":"\n"})", R"({"custom_battle_name":"12345678901"})",
        R"({"concept_id":"none"})", R"({"ban_card_id":["none"]})", R"({"required_card_id":["none"]})",
        R"({"battle_duration_min":100000})", R"({"battle_duration_min":-60})", R"({"entry_duration_min":100000})"}) {
    EXPECT_NE(RefusalOf([&] { Open(options); }), "") << options;
    // The inner check compares the count, and the outer one catches the case in which the list
    // itself is refused.
    EXPECT_EQ(RefusalOf([&] { EXPECT_EQ(listed(), before); }), "") << options;
  }
}

TEST_F(Tournaments, NoRuleMakesRoomForADearerDeckThanAnother) {
  // The cost expected is the lower of what was asked and what the kind allows. A cup deck asked
  // for 200 gets 190, while 90 under the masters' rule stays 90. A normal deck asked for 200 is
  // shown no limit at all.
  const struct {
    const char *options, *cost;
  } cases[] = {{R"({"deck_kind":"cup","deck_cost":200})", "190"},
               {R"({"deck_kind":"class_match","applied_class_match_masters_rule":true,"deck_cost":180})", "170"},
               {R"({"deck_kind":"class_match","applied_class_match_masters_rule":true,"deck_cost":90})", "90"},
               {R"({"deck_cost":200})", ""}};
  for (const auto& [options, cost] : cases) {
    const std::string id = Open(options);
    EXPECT_EQ(Ask("/custombattle/info")["deck_cost"].Value(), cost) << options;
    // Without this the next tournament would be opened beside the old one, and the information,
    // which is asked for without an id, could tell of the wrong one.
    Ask("/custombattle/cancel", JsonNode::Object({{"custom_battle_id", id}}));
  }
}

TEST_F(Tournaments, ASearchFindsWhatItsConditionsSay) {
  // The names are expected in the order of the answer, each followed by a space, so a changed
  // order fails as well as a missing name.
  const struct {
    const char *condition, *found;
  } cases[] = {
      {"{}",
       "アカリの毎日杯 神デッキ限定戦 ソウマの一局入魂 のんびり交流会 角取り名人決定戦 シオンの腕試し 合言葉は桜 "},
      {R"({"battle_duration_min":45})", "神デッキ限定戦 合言葉は桜 "},
      {R"({"need_deck_type_combination":true,"need_deck_type_control":true})", "神デッキ限定戦 "},
      {R"({"entry_remain_min":20})", "アカリの毎日杯 "},
      {R"({"is_bonus":true})", "シオンの腕試し "},
      {R"({"exists_card_limitation":true})", ""},
      {R"({"deck_kind":"cup","exists_card_limitation":true})", "冬の陣 "},
      {R"({"bet_battle_coin":true})", "神デッキ限定戦 "},
  };
  // Ann's own tournament has a deck kind unlike the default search, so it must stay out of the
  // rows for "normal" and be found in the row that asks for "cup".
  Open(R"({"deck_kind":"cup"})");
  for (const auto& [condition, found] : cases) {
    // A complete search form, over which each row lays its own conditions. With the default of 10
    // minutes left for entry many are found; raising it to 20 leaves one.
    JsonNode search = JsonNode::Parse(R"({"deck_kind":"normal","deck_cost_min":80,"deck_cost_max":200,"is_bonus":false,
        "entry_remain_min":10,"current_user_num_min":0,"current_user_num_max":1000,"name":""})");
    const JsonNode asked = JsonNode::Parse(condition);
    for (const JsonMember& member : asked.Members()) search.Set(member.Key(), member.value);
    std::string names;
    const JsonNode battles = Ask("/custombattle/searchdetail", search, BOB)["custom_battle"];
    for (const JsonNode& battle : battles.Items()) names += std::string(battle["custom_battle_name"].Value()) + " ";
    EXPECT_EQ(names, found) << condition;
  }
}

TEST_F(Tournaments, WhoeverHasStakedACoinInVainFindsItWheneverHeComes) {
  Do(ANN, [](Call& call) { call.Me().purse.Gain("battle_coin", 9); });
  const std::int64_t coins = Coins();
  // The password keeps others out, so the stake is made in vain.
  Open(R"({"bet_battle_coin":1,"password":"さくら"})");
  EXPECT_EQ(Coins(), coins - 1);
  now += 20 * 86'400'000.0;
  // The store is cleaned three times in a row before Ann returns, since what she is owed must
  // outlast repeated cleaning and not just the first.
  for (int start = 0; start < 3; ++start) store.ForgetOutdated(now);
  // She comes back here, and only after this are her coins expected to be whole again, in the
  // purse or among the gifts.
  Ask("/custombattle/info");
  EXPECT_EQ(Coins(), coins);
}

// Whoever searches alone meets somebody with a deck that the same judge accepts.
TEST_F(Tournaments, TheComputerKeepsTheRulesOfEachMode) {
  const struct {
    // What the request carries, and the options of a tournament to open first; a null pointer
    // means that the mode needs none.
    const char *type, *data, *tournament;
  } cases[] = {
      {"QU", R"({"deck_kind":"normal"})", nullptr},
      {"QU", R"({"deck_kind":"cup"})", nullptr},
      {"CM", "{}", nullptr},
      {"GM", "{}", nullptr},
      {"CP", R"({"cup_id":"cup_winter"})", nullptr},
      {"CS", R"({"colosseum_id":"cs-dragon-1"})", nullptr},
      {"CS", R"({"colosseum_id":"tag01"})", nullptr},
      {"L1", "{}", nullptr},
      {"L2", "{}", nullptr},
      {"CB", "{}", R"({"deck_cost":80})"},
      {"CB", "{}", R"({"need_deck_type_beatdown":true,"deck_cost":90})"},
      {"CB", "{}", R"({"need_deck_type_deck":true})"},
      {"CB", "{}", R"({"ban_card_id":["c01","c13","c44","c57","c27","c95"]})"},
      {"CB", "{}", R"({"required_card_id":["c66"],"deck_cost":100})"},
      {"CB", "{}", R"({"concept_id":"ikusa"})"},
      {"CB", "{}", R"({"deck_kind":"cup"})"},
      {"CB", "{}", R"({"deck_kind":"class_match","applied_class_match_masters_rule":true})"},
  };
  // The deck in the challenge is Ann's own and stays the same for all rows; only the rule is
  // replaced in each.
  Challenge challenge;
  Player ann = Record(ANN);
  for (const std::string& uqId : ann.Deck("normal", 1).cardUqIds)
    challenge.deck.push_back({ann.Card(uqId).cardId, ann.Card(uqId).level});
  for (const auto& [type, data, tournament] : cases) {
    JsonNode request = JsonNode::Parse(data);
    if (tournament) request.Set("custom_battle_id", Open(tournament));
    // The rule is derived on the server's side from the request, so the tournament's id must
    // already be in it.
    Do(
        ANN, [&](Call& call) { challenge.rule = DeckRule(call, type, call.Text("deck_kind", "")); }, request);
    // Tries five of the first twenty turns, with a start taken from the type's first letter. 'Q'
    // is 81, which leaves 1 and gives 1, 5, 9, 13, 17; 'C' and 'G' leave 3, and 'L' leaves 0.
    for (std::int64_t turn = type[0] % 4; turn < 20; turn += 4) {
      std::vector<std::string> cardIds;
      for (const OwnedCard& card : ComputerPlayer::DeckFor(catalog, ComputerPlayer::IdAt(catalog, turn), challenge))
        cardIds.push_back(card.cardId);
      // The deck is judged by the very rule it was made for, so a failure means that the maker and
      // the judge disagree.
      EXPECT_EQ(RefusalOf([&] { JudgeDeck(catalog, cardIds, challenge.rule); }), "")
          << type << data << (tournament ? tournament : "") << turn;
    }
    if (tournament) Ask("/custombattle/cancel", request);
  }
}

// The game sends him no request: he sends his own.
TEST_F(Fairness, WhomTheComputerPlaysAsksOnceToBeAFriend) {
  const char* const computer = "2000000001";
  // The same opponent is beaten twice. The first result must say that he is no friend yet, the
  // second that the matter is settled.
  for (const char* isSettled : {"false", "true"}) {
    const JsonNode battle = Against(0, "FL")
                                .Set("opponent_user_id", computer)
                                .Set("opponent_is_npc", "true")
                                .Set("owner_deck_kind", "normal")
                                .Set("owner_deck_no", "1");
    const JsonNode end =
        JsonNode::Object({{"pvp_battle_no", Ask("/pvpbattle/start", battle)["pvp_battle_no"]}, {"result", "win"}});
    EXPECT_EQ(Ask("/pvpbattle/regist", end)["is_friend"].Value(), isSettled);
  }
  const JsonNode requests = Ask("/friend/requestlist")["request"];
  // Counts the requests of this computer player alone, as others may be in the list. Exactly one
  // after two battles shows that the second did not send another.
  EXPECT_EQ(std::ranges::count_if(requests.Items(),
                                  [&](const JsonNode& request) { return request["user_id"].Value() == computer; }),
            1);
}

TEST_F(Fairness, TheSeasonMatchTellsThePointsThatItHasGiven) {
  bool isInPromotion = false;
  // Four wins are followed by a loss, so the sums are checked for points lost as well as won.
  // Forty battles are a bound that keeps the loop finite if the promotion never comes.
  for (int i = 0; i < 40 && !isInPromotion; ++i) {
    JsonNode answer = JsonNode::Object();
    Do(ANN, [&](Call& call) { RecordRankedBattle(call, "CM", 1, i % 5 != 4, answer); });
    const JsonNode& result = answer["class_match"];
    int told = 0;
    for (const JsonNode& part : result["point_detail"].Items()) told += NumberOf(part, "point");
    // The parts that the player is told must add up exactly to the change between the two totals.
    EXPECT_EQ(NumberOf(result["before"], "class_point") + told, NumberOf(result["after"], "class_point"));
    isInPromotion = result["after"].Has("promotion_battle");
  }
  // Distinguishes a loop that ended with a promotion from one that merely ran out of battles.
  EXPECT_TRUE(isInPromotion);
}

TEST_F(Fairness, ASeasonsVictoryCountsForTheDeckThatHasFought) {
  // Puts a different kind of deck in the second place, so that the credit shows which deck was
  // taken. With alike decks a victory counted for the first would go unnoticed.
  Do(ANN, [](Call& call) { call.Me().Deck("class_match", 2).cardUqIds = call.Me().Deck("normal", 2).cardUqIds; });
  const JsonNode season = Ask("/classmatch/info");
  JsonNode battle = Against(BOB, "CM");
  // The season and date are sent back just as the server has told them.
  battle.Set("class_match_season", season["season"]).Set("class_match_date", season["date"]);
  // The sides are strings, so that the field names can be joined from them. Ann fights with her
  // second deck, Bob with his first.
  for (const std::string side : {"owner", "opponent"})
    battle.Set(side + "_deck_kind", "class_match").Set(side + "_deck_no", side == "owner" ? "2" : "1");
  const JsonNode no = Ask("/pvpbattle/start", battle)["pvp_battle_no"];
  Ask("/pvpbattle/regist", JsonNode::Object({{"pvp_battle_no", no}, {"result", "win"}}));
  const JsonNode masteries = Ask("/classmatch/info");
  EXPECT_EQ(NumberOf(masteries, "control"), 1);  // of demons; the first deck is of gods
  EXPECT_EQ(NumberOf(masteries, "combo"), 0);
}

TEST_F(Fairness, WhoLosesAHiddenBattleHasClearedItsStage) {
  catalog.Use("trials/won");
  // Plays the stage that is marked as new and returns whether a hidden battle appeared, with the
  // final answer. When one did appear, the given result is replaced by "lose".
  const auto play = [&](const char* result) {
    std::string stage;
    const JsonNode quests = Ask("/battle/quest");
    for (const JsonNode& area : quests["area"].Items()) {
      // The search goes on after a match, so the last stage marked as new is the one played.
      for (const JsonNode& each : area["stage"].Items())
        if (each["flag"].Value() == "NEW") stage = each["stage_id"].Value();
    }
    const JsonNode battle = Ask("/battle/start", JsonNode::Object({{"stage_id", stage}, {"deck_no", "1"}}));
    const auto with = [&](const char* how) {
      return JsonNode::Object({{"battle_no", battle["battle_no"]}, {"result", how}, {"diff_enemy_hp", "0"}});
    };
    bool hasHidden = false;
    // Reports the waves in order and stops as soon as a hidden battle is announced, because that
    // battle then takes the place of the next wave.
    for (const char* wave : {"1", "2"}) {
      if (hasHidden) break;
      hasHidden = Ask("/battle/progress", with("clear").Set("battle_id", wave)).Has("extra_battle");
    }
    return std::pair(hasHidden, Ask("/battle/regist", with(hasHidden ? "lose" : result)));
  };
  // The two plays must come in this order: the first is expected to meet no hidden battle and the
  // second to meet one.
  EXPECT_FALSE(play("clear").first);
  const auto [hasHidden, answer] = play("clear");
  EXPECT_TRUE(hasHidden);
  // The hidden battle was lost, yet the answer must carry the gold and the reward for a first
  // clear.
  EXPECT_TRUE(answer.Has("gold_after") && answer.Has("first_clear_reward"));
}

TEST_F(Fairness, CardsThatMayBeDrawnAgainCostWhatTheListSays) {
  catalog.Use("many_star_pieces");
  // The third player is made by hand, not entered like the others, so the call must be saved
  // before the requests below can find him.
  Call call(JsonNode(), now, store, catalog, "");
  call.Add(Player::New(3, catalog, now));
  call.Save();
  const JsonNode list = Ask("/gacha/list", JsonNode::Object(), 3);
  // The list is kept in a variable because the iterator points into it. The result is used without
  // a check, so the catalogue must offer "choice".
  const auto gacha = std::ranges::find_if(list["gacha"].Items(),
                                          [](const JsonNode& each) { return each["gacha_id"].Value() == "choice"; });
  const std::int64_t before = Record(3).purse.Of("vc");
  Ask("/gacha/cpchoice", JsonNode::Object({{"gacha_id", "choice"}}), 3);
  // The list gives the price of one card, and ten are drawn.
  EXPECT_EQ(Record(3).purse.Of("vc"), before - 10 * NumberOf(*gacha, "price"));
}

TEST_F(Fairness, AGachaGivesWhatItHasPromised) {
  // Ann is given exactly what all draws cost: 8 * 5 * 45 = 1800.
  constexpr int ROUNDS = 8, DRAWS = 5, PRICE = 45;
  Do(ANN, [](Call& call) { call.Me().purse.Gain("vc", ROUNDS * DRAWS * PRICE); });
  const JsonNode order =
      JsonNode::Object({{"gacha_id", "stars"}, {"times", "10"}, {"vc_count", std::to_string(PRICE)}});
  for (int draw = 1; draw <= ROUNDS * DRAWS; ++draw) {
    const JsonNode drawn = Ask("/gacha/vc", order);
    // Ten paid cards and one more. This must stop the test on failure, because the eleventh is
    // read below.
    ASSERT_EQ(drawn["card"].Count(), 11u);
    // Looks only at draws 5, 10 and so on up to 40, where the last card must be at least as rare
    // as c27.
    if (draw % DRAWS > 0) continue;
    const JsonNode& last = drawn["card"][10];
    EXPECT_GE(catalog.Card(last["card_id"].Value()).Rarity, catalog.Card("c27").Rarity);  // an S card
  }

  GachaOdds odds(catalog, FindGacha(catalog, "stars"), {});
  // Raising one kind must take its share from the others: it reaches 10 percent while the five
  // kinds still add up to 100. A kind that is missing would count as 0 and spoil the sum.
  odds.Raise("s", 2);
  std::map<std::string, double> percents;
  for (const auto& prize : odds.prizes) percents[prize.kind] = prize.percent;
  EXPECT_NEAR(percents["s"], 10, 1e-9);
  EXPECT_NEAR(percents["s_plus"] + percents["s"] + percents["a_plus"] + percents["a"] + percents["b"], 100, 1e-9);
}

TEST_F(Fairness, ACardsPageTellsOfTheGoodsThatAreThenOnSale) {
  const std::pair<const char*, const char*> SHOPS[] = {{"/reversecoinshop/cardlist", "term"},
                                                       {"/battlecoinshop/cardlist", "battlecoin"},
                                                       {"/cardtradeshop/cardlist", "trade"}};
  // Searches a shop's answer at any depth, through arrays and objects, so it works for shops that
  // arrange their goods differently. It is a std::function because the lambda has to call itself.
  const std::function<bool(const JsonNode&, const std::string&)> sells = [&](const JsonNode& node,
                                                                             const std::string& id) {
    return node["card_id"].Value() == id || node["main_card"]["card_id"].Value() == id ||
           std::ranges::any_of(node.Items(), [&](const JsonNode& item) { return sells(item, id); }) ||
           std::ranges::any_of(node.Members(), [&](const JsonMember& member) {
             // Plain values are not descended into, and a card named only as an extra bonus does
             // not count as being sold.
             return member.value.IsContainer() && member.Key() != "extra_bonus_card" && sells(member.value, id);
           });
  };
  int offers = 0;
  // Four weeks are looked at, so that goods which change with time are seen both on sale and not.
  for (int week = 0; week < 4; ++week, now += 7 * 86'400'000.0) {
    const JsonNode list = Ask("/notification/list");
    for (const JsonNode& card : list["notification_card"].Items()) {
      const std::string id(card["card_id"].Value());
      const JsonNode page = Ask("/notification/detail", JsonNode::Object({{"card_id", id}}));
      for (const auto& [shop, type] : SHOPS) {
        const bool isTold = std::ranges::any_of(page["current_event"].Items(), [&, type = type](const JsonNode& way) {
          return way["event_type"].Value() == type && way.Has("goods_id");
        });
        // The equality works both ways: a card on sale must be told of, and one told of must be on
        // sale.
        EXPECT_EQ(isTold, sells(Ask(shop), id)) << id << " " << shop << " week " << week;
        offers += isTold;
      }
    }
  }
  // Without this the test would also pass if no card were ever sold or told of, since false equals
  // false throughout.
  EXPECT_GT(offers, 0);
}

TEST_F(Fairness, WhoHasAskedForACardHearsOnceWhenItCanBeHad) {
  const auto isTold = [this] {
    const JsonNode info = Ask("/top/info");
    return std::ranges::any_of(info["message"].Items(),
                               [](const JsonNode& message) { return message["title"].Value() == "イベント駒通知"; });
  };
  Ask("/notification/setnotification", JsonNode::Object({{"card_id", "c27"}, {"notification", true}}));
  std::vector<int> days;  // on which he hears of it
  // Ann looks in on 50 days running. A reminder repeated on each day of a week's sale would be
  // listed up to seven times, not once.
  for (int day = 0; day < 50; ++day, now += 86'400'000.0)
    if (isTold()) days.push_back(day);
  EXPECT_EQ(days.size(), 1u);  // it is sold in one of eight weeks
}

TEST_F(Fairness, AnEventIsSoldOnlyWhileItIsNotOpenForAll) {
  const auto buy = [this] {
    return RefusalOf([this] { Ask("/reversecoinshop/buyevent", JsonNode::Object({{"event_goods_id", 401}})); });
  };
  // Returns the first event as a copy, because the answer it comes from ends with the call.
  const auto offer = [this] { return Ask("/reversecoinshop/eventlist")["event"][std::size_t{0}]; };
  // Coins are given at the start so that no refusal below can come from an empty purse.
  Do(ANN, [](Call& call) { call.Me().purse.Gain("reverse_coin", 100); });
  // Counted from the beginning of the day, this is half past twelve. Three hours are added later,
  // which leaves the open hours.
  now = Beginning(DateHere(now)) + 12.5 * 3'600'000;  // in its hours
  EXPECT_EQ(offer()["remain_count"].Value(), "0");
  EXPECT_FALSE(offer().Has("close_time")) << "he has not opened it";
  EXPECT_EQ(buy(), "ERRORS_BUYEVENT_ALREADYOPEN");
  now += 3 * 3'600'000.0;
  EXPECT_FALSE(offer().Has("remain_count"));
  EXPECT_EQ(buy(), "");
  EXPECT_TRUE(offer().Has("close_time"));
  // Having bought the event, Ann gets the same refusal as in the hours when it is open for all.
  EXPECT_EQ(buy(), "ERRORS_BUYEVENT_ALREADYOPEN");
}

TEST_F(Fairness, WhatComesInSeveralGiftsIsNamedOnce) {
  const JsonNode all = JsonNode::Object({{"count", 50}});
  // Empties the box first, so that the message checked below speaks of nothing but the two new
  // gifts.
  Ask("/giftbox/receiveall", all);
  Do(ANN, [](Call& call) {
    // The type is written in two ways on purpose: both must be summed as one kind, so 300 + 300 is
    // told as 600 and neither 300 appears.
    for (const char* type : {"gold", "GOLD"})
      AddGift(call, JsonNode::Object({{"reward_type", type}, {"amount", 300}}), "");
  });
  const std::string message(Ask("/giftbox/receiveall", all)["message"].Value());
  EXPECT_NE(message.find("600"), message.npos) << message;
  EXPECT_EQ(message.find("300"), message.npos) << message;
}

TEST_F(Fairness, NoTicketIsNewToWhoHasNone) {
  const auto latest = [this] { return std::string(Ask("/gacha/ticketlist")["closed"]["latest_time"].Value()); };
  EXPECT_NE(latest(), "0");
  // Ann must hold exactly one such ticket for this to leave her with none.
  Do(ANN, [](Call& call) { call.Me().purse.Pay("gacha_ticket", 1, "spring", APIStatus::PARAMETER_INVALID); });
  EXPECT_EQ(latest(), "0");
}

TEST_F(Fairness, WhoHasRisenOrMasteredHisDeckMayBuyWhatThatOpens) {
  constexpr int OF_GODS = 510, OF_DEMONS = 505;
  const auto buy = [this](int goods) {
    const JsonNode wish = JsonNode::Object({{"goods_id", goods}, {"buy_count", 1}});
    return RefusalOf([&] { Ask("/battlecoinshop/buycard", JsonNode::Object({{"card", JsonNode::Array({wish})}})); });
  };
  // The class can only be asked inside a call, so the answer is carried out through a captured
  // variable.
  const auto isSilver = [this] {
    bool isReached = false;
    Do(ANN, [&](Call& call) { isReached = HasReachedClass(call, "SI_3"); });
    return isReached;
  };
  // Enough coins for the purchases, so that a refusal is about mastery and not about the price.
  Do(ANN, [](Call& call) { call.Me().purse.Gain("battle_coin", 1000); });
  EXPECT_EQ(buy(OF_GODS), "ERRORS_BUYCARD_NOTGETDECKMASTER");
  EXPECT_FALSE(isSilver());
  // The number of wins needed is read from the catalogue, so the loop ends just when mastery is
  // due.
  for (int win = 0; win < NumberOf(catalog.Json("class_match.json"), "mastery"); ++win) {
    Do(ANN, [](Call& call) {
      JsonNode answer = JsonNode::Object();
      RecordRankedBattle(call, "CM", 1, true, answer);
    });
  }
  EXPECT_EQ(buy(OF_GODS), "");
  // The goods for the other kind of deck must stay closed, which shows that the wins were not
  // counted for both.
  EXPECT_EQ(buy(OF_DEMONS), "ERRORS_BUYCARD_NOTGETDECKMASTER");
  EXPECT_TRUE(isSilver());
}

// As the guide at the home has promised.
TEST_F(Fairness, TheFirstLinkToAnotherServiceIsThankedForOnce) {
  int gifts = 0;
  // Notes the total count of gifts after linking, not the increase; the expected 1 therefore also
  // requires that there were none before.
  const auto link = [&](const char* path, const char* key) {
    Ask(path, JsonNode::Object({{key, "token"}}));
    Do(ANN, [&](Call& call) { gifts = NumberOf(call.Document("gifts"), "count"); });
  };
  // Marks this step of the guide as not yet done, as an experienced player may have it behind her.
  Do(ANN, [](Call& call) { call.Me().tutorialStatus.at(5) = '0'; });
  link("/auth/linelink", "line_access_token");
  EXPECT_EQ(gifts, 1);
  // The other service is used for the second link, so the thanks must be given once for both
  // together and not once for each.
  link("/auth/twitterlink", "twitter_token");
  EXPECT_EQ(gifts, 1);
}

TEST_F(Fairness, TheFirstTicketOfAKindIsNewToItsOwner) {
  // Pays away all tickets of both kinds, however many there are, so that the next one given of
  // each is a first.
  Do(ANN, [](Call& call) {
    for (const char* kind : {"standard", "spring"})
      call.Me().purse.Pay("gacha_ticket", call.Me().purse.Of("gacha_ticket", kind), kind, APIStatus::PARAMETER_INVALID);
  });
  const double joined = Record(ANN).joinTime;
  const struct {
    const char *given, *list;
    bool isNew;
  } cases[] = {{"standard", "opened", true}, {"standard", "opened", false}, {"spring", "closed", true}};
  for (const auto& [given, list, isNew] : cases) {
    // Each gift gets a time of its own. After the second standard ticket the latest time is still
    // that of the first, later than the joining but not equal to now.
    now += 1000;
    const JsonNode ticket =
        JsonNode::Object({{"reward_type", "gacha_ticket"}, {"gacha_ticket_id", given}, {"amount", 1}});
    Do(ANN, [&](Call& call) { Give(call, ticket); });
    const std::string key = std::string(list) + "_gacha_ticket_first_get_latest_time";
    const double latest = ReadNumber<double>(Ask("/gacha/list")[key].Value());
    EXPECT_GT(latest, joined);
    EXPECT_EQ(latest == now, isNew) << given;
  }
}

TEST_F(Fairness, ANewTagIsCountedUntilItsOwnerLooksAtHisTags) {
  const auto badge = [this] { return NumberOf(Ask("/top/info")["tag_info"], "badge"); };
  EXPECT_EQ(badge(), 0);
  // Moves on a second, so that a new tag is later than anything noted before.
  now += 1000;
  const auto gain = [this](const char* tag) { Do(ANN, [tag](Call& call) { NoteNewTag(call, tag, 1); }); };
  // Ann already has this tag, so a further one adds nothing to the count.
  gain("sword");
  EXPECT_EQ(badge(), 0) << "it is one more of the same";
  gain("wings");
  EXPECT_EQ(badge(), 1);
  // Looking at the list is what resets the count; asking for the badge above did not.
  Ask("/tag/list");
  EXPECT_EQ(badge(), 0);
}

}  // namespace
}  // namespace standin
