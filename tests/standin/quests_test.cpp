/*
 * Plays quests, towers, decisive battles and rankings on the program's own content with a store in
 * memory, and checks what is open, what is refused and what begins anew with a month. The first
 * test clears all quest stages within a single call. The Events tests make a new Call for each
 * request, with a time of its own, so the player's progress passes through the store from one
 * request to the next. Some go through the routes by path, others hand such a call straight to
 * Quests.
 */
#include "standin/quests.h"

#include <gtest/gtest.h>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/deck_judge.h"
#include "standin/features/features.h"
#include "tools/folders.h"

namespace standin {
namespace {

TEST(Quests, EachClearOpensTheNextStageAndNoOther) {
  const Catalog catalog(SourcePath("content"), "http://localhost");
  Store store(":memory:");
  Call call(JsonNode(), 0, store, catalog, "");
  call.SetCaller(call.Add(Player::New(1, catalog, 0, "experienced/")));
  const Route list = AllRoutes(catalog).at("/battle/quest");

  std::vector<std::string> ids;
  const StageRow quests = Quests::Row(catalog);
  for (const QuestArea& area : quests.areas) {
    for (const QuestStage& stage : area.stages) ids.push_back(stage.id);
  }
  // Without enough stages the loop below would pass having checked little or nothing.
  ASSERT_GT(ids.size(), 10u);
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const JsonNode answer = list.answer(call);
    std::vector<std::string> offered;
    for (const JsonNode& area : answer["area"].Items()) {
      for (const JsonNode& stage : area["stage"].Items()) {
        if (stage["flag"].Value() == "NEW") offered.emplace_back(stage["stage_id"].Value());
      }
    }
    // Exactly one stage may be new at any moment, namely the first not yet cleared. The one after
    // it stays refused until then.
    EXPECT_EQ(offered, std::vector{ids[i]});
    if (i + 1 < ids.size()) {
      EXPECT_THROW(Quests::OpenStage(call, ids[i + 1]), Refusal);
    }
    const QuestStage stage = Quests::OpenStage(call, ids[i]);
    EXPECT_TRUE(Quests::MarkCleared(call, stage));
    // Only the first clear reports true; a repeat must not look like another first clear.
    EXPECT_FALSE(Quests::MarkCleared(call, stage));
  }
  EXPECT_THROW(Quests::Stage(catalog, "q1-99"), Refusal);
}

// A new player and his requests.
class Events : public testing::Test {
 protected:
  // Gives milliseconds for a local time in 1971. The months of the game turn at local midnight, so
  // the tests hold in whatever time zone they run.
  static double On(int month, int day, int hour = 0, int minute = 0) {
    return DateTime(1971, month, day, hour, minute, 0, DateTime::Kind::Local).ToUtc().UnixTime();
  }

  // Saves the previous call before replacing it, or the next one wouldn't find its progress. Only
  // the first call creates the player; later ones load him. The reference points into call_, so
  // the next At makes it useless. Times needn't rise from call to call.
  Call& At(double now, JsonNode data = {}) {
    if (call_) call_->Save();
    const bool isNew = !call_;
    call_.emplace(std::move(data), now, store_, catalog_, "");
    call_->SetCaller(isNew ? call_->Add(Player::New(1, catalog_, 0, "experienced/")) : *call_->Find(1));
    return *call_;
  }

  JsonNode AskTower(const char* path, const char* floor, const char* season = "197101", double now = On(1, 1)) {
    return AllRoutes(catalog_).at(path).answer(
        At(now, JsonNode::Object({{"stage_id", floor}, {"tower_season", season}})));
  }

  // The floor flagged "YOU" is the one the player stands before. Empty if there is none.
  static std::string NextFloor(const JsonNode& tower) {
    for (const JsonNode& floor : tower["stage"].Items()) {
      if (floor["flag"].Value() == "YOU") return std::string(floor["stage_id"].Value());
    }
    return "";
  }

  const Catalog catalog_{SourcePath("content"), "http://localhost"};
  Store store_{":memory:"};
  std::optional<Call> call_;
};

TEST_F(Events, OnlyTheLowFloorsAreSkippedAndTheTowerBeginsAnewEachMonth) {
  EXPECT_THROW(AskTower("/tower/skip", "t1a-5"), Refusal);
  EXPECT_EQ(NextFloor(AskTower("/battle/towerdetail", "")), "t1a-1");
  AskTower("/tower/skip", "t1a-3");
  EXPECT_THROW(AskTower("/tower/skip", "t1a-3"), Refusal);
  const JsonNode tower = AskTower("/battle/towerdetail", "");
  EXPECT_EQ(NextFloor(tower), "t1a-4");
  // Skipping moves him up to floor 4, but skipped floors don't count as cleared.
  EXPECT_EQ(tower["cleared_max_floor"].Value(), "0");

  const double february = On(2, 1);
  // One millisecond before February the January tower is still there with its progress. At
  // midnight its season is refused, and the new one begins at floor 1.
  EXPECT_EQ(NextFloor(AskTower("/battle/towerdetail", "", "197101", february - 1)), "t1a-4");
  EXPECT_THROW(AskTower("/battle/towerdetail", "", "197101", february), Refusal);
  EXPECT_EQ(NextFloor(AskTower("/battle/towerdetail", "", "197102", february)), "t1a-1");
}

TEST_F(Events, ATowerOffersWhatCanBeSkippedAndShowsTheCostsThatAreCounted) {
  const std::vector<StageRow> events = Quests::Events(catalog_);
  const std::vector<QuestStage> floors = std::ranges::find_if(events, &StageRow::IsTower)->areas.at(0).stages;
  const JsonNode question = JsonNode::Object({{"with_trial_deck", "false"}});
  int skipped = 0;
  for (std::size_t next = 0; next < floors.size(); ++next) {
    const JsonNode tower = AskTower("/battle/towerdetail", "");
    for (const JsonNode& floor : tower["stage"].Items()) {
      const std::string id(floor["stage_id"].Value());
      if (!floor.Has("skip_enable")) continue;
      EXPECT_NO_THROW(AskTower("/tower/skipcheck", id.c_str())) << id << " from " << floors[next].id;
      ++skipped;
    }
    const JsonNode decks = AllRoutes(catalog_).at("/deck/list").answer(At(On(1, 1), question))["tower_deck"];
    for (const CardDTO& card : catalog_.Master().Cards)
      EXPECT_EQ(CostUnder(decks, card), CostUnder(floors[next].members, card)) << card.Id << " on " << floors[next].id;
    // Only this moves the player up a floor, so each round sees the tower from the next one. The
    // mark is made in the latest call and saved when the next At replaces it.
    Quests::MarkCleared(*call_, floors[next]);
  }
  // Shows that some floors were really offered for skipping, since the check inside the loop would
  // otherwise never have run.
  EXPECT_GT(skipped, 0);
}

TEST_F(Events, ADecisiveBattleIsWonAnewEachMonthAndALessonOnce) {
  const QuestStage battle = Quests::Stage(catalog_, "d1a-1"), lesson = Quests::Stage(catalog_, "d5a-1");
  for (const QuestStage& stage : {battle, lesson}) EXPECT_TRUE(Quests::MarkCleared(At(On(1, 31)), stage));
  EXPECT_FALSE(Quests::MarkCleared(At(On(1, 31)), battle));
  EXPECT_TRUE(Quests::MarkCleared(At(On(2, 1)), battle));
  EXPECT_FALSE(Quests::MarkCleared(At(On(2, 1)), lesson));
}

TEST_F(Events, ABattleCountsInTheMonthInWhichItBegan) {
  const Routes routes = AllRoutes(catalog_);
  // The battle lasts from five minutes before midnight to five after, so its start and its result
  // fall into different months.
  const double start = On(1, 31, 23, 55), end = On(2, 1, 0, 5);
  const auto ask = [&](const char* path, double now, const char* data) {
    return routes.at(path).answer(At(now, JsonNode::Parse(data)));
  };
  ask("/battle/start", start, R"({"stage_id": "d1a-1", "deck_no": "1"})");
  const char* won = R"({"battle_no": "1000001", "battle_id": "1", "result": "clear", "diff_enemy_hp": "0"})";
  ask("/battle/progress", end, won);
  EXPECT_TRUE(ask("/battle/regist", end, won).Has("first_clear_reward"));
  const QuestStage stage = Quests::Stage(catalog_, "d1a-1");
  // Going back to January finds the stage cleared, and February doesn't: the clear is entered
  // under the month of the start, although it was reported in the next.
  EXPECT_TRUE(Quests::IsCleared(At(start), stage));
  EXPECT_FALSE(Quests::IsCleared(At(end), stage));
}

// On the first day, in the middle and at the end of a month, and in the next.
TEST_F(Events, EachMonthTheOthersClimbAndStriveAnewAndSoDoesThePlayer) {
  const auto ask = [this](const char* path, double now, const char* season) {
    const JsonNode question = JsonNode::Object({{"tower_season", season}, {"group_id", "1"}, {"type", "all"}});
    return AllRoutes(catalog_).at(path).answer(At(now, question));
  };
  for (const auto& [path, score] : {std::pair{"/tower/ranking", "cleared_floor"}, {"/mission/ranking", "point"}}) {
    // Adds up the scores of everyone in the ranking, so that the test sees them climb as a whole
    // and needn't follow single rows.
    const auto sum = [&, path = path, score = score](double now, const char* season) {
      std::int64_t all = 0;
      for (const JsonNode& row : ask(path, now, season)["ranking"].Items())
        all += ReadNumber<std::int64_t>(row[score].Value());
      return all;
    };
    const std::int64_t first = sum(On(1, 1, 6), "197101"), middle = sum(On(1, 15), "197101");
    EXPECT_LT(first, middle) << path;
    EXPECT_LT(middle, sum(On(2, 1) - 1, "197101")) << path;
    // Six hours into February is compared with six hours into January: the same distance from the
    // start must give the same sum.
    EXPECT_EQ(sum(On(2, 1, 6), "197102"), first) << path;
  }
  RecordMissionDamage(At(On(1, 31)), 1, 50'000);
  EXPECT_EQ(ask("/mission/ranking", On(1, 31), "197101")["my_ranking"].Value(), "1");
  // The damage of January gave him first place there, but no place at all in the new season.
  EXPECT_FALSE(ask("/mission/ranking", On(2, 1), "197102").Has("my_ranking"));
}

TEST_F(Events, KeepTheirHoursAndTheirDeckRules) {
  EXPECT_THROW(Quests::OpenStage(At(On(1, 1, 11, 54)), "d2a-1"), Refusal);
  EXPECT_EQ(Quests::OpenStage(At(On(1, 1, 12, 30)), "d2a-1").stamina, 2);
  EXPECT_EQ(Quests::OpenStage(At(On(1, 1, 13, 5)), "d2a-1").stamina, 2) << "he read the price before he chose his deck";
  // The price has risen from 2 to 5 by now, while at 13:05 the old one still held. At 11:54 and
  // 14:06 the stage can't be opened at all.
  EXPECT_EQ(Quests::OpenStage(At(On(1, 1, 13, 30)), "d2a-1").stamina, 5);
  EXPECT_THROW(Quests::OpenStage(At(On(1, 1, 14, 6)), "d2a-1"), Refusal);

  Call& call = At(On(1, 1));
  const OwnedDeck& deck = call.Me().Deck("normal", 1);
  EXPECT_NO_THROW(Quests::CheckEntry(call, Quests::OpenStage(call, "d1a-1"), deck));
  EXPECT_THROW(Quests::CheckEntry(call, Quests::OpenStage(call, "d4a-1"), deck), Refusal);
}

}  // namespace
}  // namespace standin
