// What the stand-in gives for missions, and what its gift box keeps.
#include <gtest/gtest.h>

#include <atomic>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/services/server/endpoints.h"
#include "tests/standin/client.h"
#include "tests/temporary_directory.h"
#include "tools/folders.h"

namespace standin {
namespace {

struct RewardsTest : testing::Test {
  RewardsTest() : world({folder / "world", SourcePath("content"), [this] { return now.load(); }}) {
    MakeDirectory(folder / "phone");
    client.emplace(world, folder / "phone");
    EXPECT_EQ(client->LogIn(), "ok");
  }

  JsonNode Ask(const APIRequest& request) {
    EXPECT_EQ(client->Ask(request), "ok") << request.Path();
    return client->data;
  }
  // Only one gift is asked for, because the number comes from total_count and not from the length
  // of the list.
  int GiftCount() {
    return ReadNumber<int>(
        Ask(APIRequest("/giftbox/list").With("range_from", 1).With("count", 1))["total_count"].Value());
  }
  static APIRequest ReceiveAll(std::string_view key, std::string_view kind) {
    APIRequest request("/giftbox/receiveall");
    return key.empty() ? request.With("count", 50) : request.With(key, kind).With("count", 50);
  }

  std::atomic<double> now = 1750000000000.0;  // the world asks on its own threads
  LogCapture log;
  TemporaryDirectory folder;
  // Declared after now and folder, from which it is built: members are destroyed in reverse order,
  // so the world is gone before the clock that its threads read.
  World world;
  // Optional because its directory is made in the constructor's body, after the members are built.
  std::optional<Client> client;
};

TEST_F(RewardsTest, AGiftLeavesTheBoxOnlyWhenItIsReceivedOrItsTimeIsOver) {
  world.Order("use many_gifts");
  EXPECT_EQ(GiftCount(), 120);
  const JsonNode tickets = Ask(ReceiveAll("only", "gacha_ticket"));
  EXPECT_EQ(tickets["gacha_ticket"].Count(), 1u);  // ten of one kind
  EXPECT_EQ(GiftCount(), 110);
  Ask(ReceiveAll("exclude", "card"));  // the first to run out come first: more slots, and gold
  // One request receives up to fifty, so 60 of the 110 stay.
  EXPECT_EQ(GiftCount(), 60);
  const JsonNode sale = Ask(APIRequest("/giftbox/cardlist").With("count", 50));
  EXPECT_EQ(sale["gift_box"].Count(), 40u);
  const std::string id(sale["gift_box"][std::size_t{0}]["gift_id"].Value());
  EXPECT_EQ(Ask(APIRequest("/giftbox/salecard").WithTexts("gift_id", {id}))["card_count"].Value(), "1");
  EXPECT_EQ(client->Ask(APIRequest("/giftbox/salecard").WithTexts("gift_id", {id})), "ERRORS_RECEIVEGIFT_NOSUCHGIFTID");
  const auto giftsAfter = [this](int days) {
    now = now + days * 86'400'000.0;
    world.Order("expire sessions");
    EXPECT_EQ(client->LogIn(), "ok");
    return GiftCount();
  };
  // The sale left 59 of the 60, and the mission's gift makes up for it.
  for (const int days : {4, 4}) EXPECT_EQ(giftsAfter(days), 60);  // with what the first day's mission has brought
  EXPECT_EQ(giftsAfter(3), 49);                                   // the eleven that had a time limit are gone
  EXPECT_EQ(giftsAfter(-3), 60);                                  // but it was the clock that had been ahead
}

TEST_F(RewardsTest, MissionsCountWhatThePlayerDoes) {
  const auto mission = [this](std::size_t place) {
    const JsonNode found = Ask(Endpoints::MissionListAPI())["daily"]["mission"][place];
    return Format("{0} {1}", {found["status"].Value(), found["cnt"].Value()});
  };
  EXPECT_EQ(mission(0), "progress 0");
  Ask(Endpoints::LoginBonusAPI());
  EXPECT_EQ(mission(0), "achieve 1");
  const JsonNode received = Ask(Endpoints::MissionReceiveRewardAPI(MissionType::DAILY, 101));
  EXPECT_TRUE(received.Has("gold_after"));
  EXPECT_EQ(received["mission"][std::size_t{0}]["cnt"].Value(), "1");  // the one for clearing the others
  EXPECT_EQ(client->Ask(Endpoints::MissionReceiveRewardAPI(MissionType::DAILY, 101)), "ERRORS_MISSION_INVALIDSTATUS");
  EXPECT_EQ(mission(0), "complete 1");
  now = now + 86'400'000.0;
  world.Order("expire sessions");
  ASSERT_EQ(client->LogIn(), "ok");
  EXPECT_EQ(mission(0), "progress 0");  // a new day
}

TEST_F(RewardsTest, WhoWasAwayForAMonthIsGivenABonusOfHisOwn) {
  world.Order("use comeback_bonus");
  const auto afterDays = [this](int days) -> std::string {
    now = now + days * 86'400'000.0;
    world.Order("expire sessions");
    EXPECT_EQ(client->LogIn(), "ok");
    const JsonNode bonus = Ask(Endpoints::LoginBonusAPI())["comeback_login_bonus"];
    if (bonus == nullptr) return "none";
    if (!bonus.Has("dist_reward")) return "taken";
    return std::string(bonus["dist_reward"].Value()) + (bonus.Has("message") ? " with a welcome" : "");
  };
  std::string given;
  // Each number counts from the visit before it: 29 days away are too few and 30 enough. By 27
  // days after that return, 0 + 1 + 5 + 21, the bonus is over.
  for (const int days : {0, 29, 30, 0, 1, 5, 21, 29, 200}) given += afterDays(days) + " ";
  EXPECT_EQ(given, "none none 0 with a welcome taken 1 2 none none 0 with a welcome ");
}

}  // namespace
}  // namespace standin
