#include "standin/older_worlds.h"

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "tests/standin/requests.h"
#include "tests/temporary_directory.h"

namespace standin {
namespace {

struct OlderWorlds : Requests {
  static constexpr std::int64_t ANN = 1;

  OlderWorlds() : Requests({"experienced", "comeback_bonus"}) {}

  static std::string Day(double moment) { return NumberText(Beginning(DateHere(moment))); }
};

TEST(NewerWorlds, AreLeftAlone) {
  const TemporaryDirectory folder;
  Store store(folder / "world.sqlite");
  BringUpToDate(store);
  EXPECT_NO_THROW(BringUpToDate(store));
  store.Put("world", "steps", "1000");
  EXPECT_THROW(BringUpToDate(store), NewerWorld);
  EXPECT_EQ(store.Get("world", "steps"), "1000");
}

// Thirteen of its fourteen rewards were his, or he was still away.
TEST_F(OlderWorlds, GoOnWithTheBonusForAReturn) {
  Enter(ANN);
  const JsonNode thirteen = JsonNode::Object({{"progress", 12}, {"day", Day(now - DAY)}, {"times", 13}});
  const JsonNode begun = JsonNode::Object(
      {{"last day", Day(now - DAY)}, {"returned", Day(now - 13 * DAY)}, {"comeback_login_bonus", thirteen}});
  const JsonNode away = JsonNode::Object({{"last day", Day(now - 35 * DAY)}});
  for (const auto& [record, reward] : {std::pair(begun, "13"), {away, "0"}}) {
    store.Put("document login bonuses", NumberText(ANN), record.Write());
    store.Erase("world", "steps");
    BringUpToDate(store);
    EXPECT_EQ(Ask(ANN, "/member/loginbonus")["comeback_login_bonus"]["dist_reward"].Value(), reward) << record.Write();
  }
}

// Its program does not know yet that the move has taken place.
TEST_F(OlderWorlds, GoOnWithAMoveToAnotherDevice) {
  Enter(ANN);
  store.Put("activation", "token", NumberText(ANN), now + DAY);
  const JsonNode token = JsonNode::Object({{"activate_token", "token"}});
  EXPECT_EQ(Ask(ANN, "/auth/activatedevice", token)["user_id"].Value(), NumberText(ANN));
}

}  // namespace
}  // namespace standin
