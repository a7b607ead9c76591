// That the server takes what its answers name, and tells what it has given.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/features/class_match.h"
#include "standin/features/features.h"
#include "standin/tags.h"
#include "tools/folders.h"

namespace standin {
namespace {

int IntOf(const JsonNode& node, std::string_view key) {
  return ReadNumber<int>(node[key].Value());
}

// Two experienced players and their requests.
struct Fairness : testing::Test {
  static constexpr std::int64_t ANN = 1, BOB = 2;

  Fairness() {
    Call call(JsonNode(), now, store, catalog, "");
    for (const std::int64_t id : {ANN, BOB}) call.SetCaller(call.Add(Player::New(id, catalog, now, "experienced/")));
    call.Save();
  }

  JsonNode Ask(const char* path, const JsonNode& data = JsonNode::Object(), std::int64_t who = ANN) {
    Call call(data, now, store, catalog, "");
    call.SetCaller(*call.Find(who));
    const JsonNode answer = AllRoutes(catalog).at(path).answer(call);
    call.Save();
    return answer;
  }
  Player Record(std::int64_t id) { return *Call(JsonNode(), now, store, catalog, "").Find(id); }

  static JsonNode Against(std::int64_t opponent, const char* type, const char* key = "roomid", const char* id = "1") {
    return JsonNode::Object({{"pvp_type", type},
                             {"opponent_user_id", NumberText(opponent)},
                             {"opponent_is_npc", "false"},
                             {"matching_time_sec", "5"},
                             {"bonus", JsonNode::Array({"1"})},
                             {key, id}});
  }

  double now = 1750000000000.0;
  Catalog catalog{SourcePath("content"), "http://localhost"};
  Store store{":memory:"};
};

TEST_F(Fairness, ARankedBattleTakesItsStaminaFromBothHalfUnderABonus) {
  const struct {
    const char *type, *key, *id;
    int price, priceUnderBonus;
  } cases[] = {{"FL", "roomid", "1", 0, 0},
               {"CM", "class_match_season", "202506", 5, 2},
               {"GM", "class_match_season", "202506", 5, 2},
               {"CP", "cup_id", "cup_winter", 10, 5},
               {"CS", "colosseum_id", "tag01", 10, 5},
               {"L2", "skarvel_season", "1", 5, 5}};
  for (const bool hasBonus : {false, true}) {
    now += 6 * 3'600'000.0;  // they have rested
    if (hasBonus) catalog.Use("in_full");
    for (const auto& [type, key, id, price, priceUnderBonus] : cases) {
      const int before[] = {Record(ANN).stamina, Record(BOB).stamina}, paid = hasBonus ? priceUnderBonus : price;
      Ask("/pvpbattle/start", Against(BOB, type, key, id));
      EXPECT_EQ(Record(ANN).stamina, before[0] - paid) << type;
      EXPECT_EQ(Record(BOB).stamina, before[1] - paid) << type;
    }
  }
  const auto startTooOften = [&] {
    for (int i = 0; i < 10; ++i) Ask("/pvpbattle/start", Against(BOB, "CP", "cup_id", "cup_winter"));
  };
  EXPECT_THROW(startTooOften(), Refusal);
}

TEST_F(Fairness, TheSeasonMatchTellsThePointsThatItHasGiven) {
  bool isInPromotion = false;
  for (int i = 0; i < 40 && !isInPromotion; ++i) {
    Call call(JsonNode(), now, store, catalog, "");
    call.SetCaller(*call.Find(ANN));
    JsonNode answer = JsonNode::Object();
    RecordRankedBattle(call, "CM", i % 5 != 4, answer);
    const JsonNode& result = answer["class_match"];
    int told = 0;
    for (const JsonNode& part : result["point_detail"].Items()) told += IntOf(part, "point");
    EXPECT_EQ(IntOf(result["before"], "class_point") + told, IntOf(result["after"], "class_point"));
    isInPromotion = result["after"].Has("promotion_battle");
  }
  EXPECT_TRUE(isInPromotion);
}

TEST_F(Fairness, WhoLosesAHiddenBattleHasClearedItsStage) {
  catalog.Use("trials/won");
  const auto play = [&](const char* result) {
    std::string stage;
    const JsonNode quests = Ask("/battle/quest");
    for (const JsonNode& area : quests["area"].Items()) {
      for (const JsonNode& each : area["stage"].Items())
        if (each["flag"].Value() == "NEW") stage = each["stage_id"].Value();
    }
    const JsonNode battle = Ask("/battle/start", JsonNode::Object({{"stage_id", stage}, {"deck_no", "1"}}));
    const auto with = [&](const char* how) {
      return JsonNode::Object({{"battle_no", battle["battle_no"]}, {"result", how}, {"diff_enemy_hp", "0"}});
    };
    bool hasHidden = false;
    for (const char* wave : {"1", "2"}) {
      if (hasHidden) break;
      hasHidden = Ask("/battle/progress", with("clear").Set("battle_id", wave)).Has("extra_battle");
    }
    return std::pair(hasHidden, Ask("/battle/regist", with(hasHidden ? "lose" : result)));
  };
  EXPECT_FALSE(play("clear").first);
  const auto [hasHidden, answer] = play("clear");
  EXPECT_TRUE(hasHidden);
  EXPECT_TRUE(answer.Has("gold_after") && answer.Has("first_clear_reward"));
}

TEST_F(Fairness, CardsThatMayBeDrawnAgainCostWhatTheListSays) {
  catalog.Use("many_star_pieces");
  Call call(JsonNode(), now, store, catalog, "");
  call.Add(Player::New(3, catalog, now));
  call.Save();
  const JsonNode list = Ask("/gacha/list", JsonNode::Object(), 3);
  const auto gacha = std::ranges::find_if(list["gacha"].Items(),
                                          [](const JsonNode& each) { return each["gacha_id"].Value() == "choice"; });
  const std::int64_t before = Record(3).purse.Of("vc");
  Ask("/gacha/cpchoice", JsonNode::Object({{"gacha_id", "choice"}}), 3);
  EXPECT_EQ(Record(3).purse.Of("vc"), before - 10 * IntOf(*gacha, "price"));
}

TEST_F(Fairness, ANewTagIsCountedUntilItsOwnerLooksAtHisTags) {
  const auto badge = [this] { return IntOf(Ask("/top/info")["tag_info"], "badge"); };
  EXPECT_EQ(badge(), 0);
  now += 1000;
  Call call(JsonNode(), now, store, catalog, "");
  call.SetCaller(*call.Find(ANN));
  NoteNewTag(call, "sword", 1);
  call.Save();
  EXPECT_EQ(badge(), 1);
  Ask("/tag/list");
  EXPECT_EQ(badge(), 0);
}

}  // namespace
}  // namespace standin
