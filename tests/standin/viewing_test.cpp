// The games that can be watched.
#include <set>

#include "engine/base/number_text.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Steps the clock through twelve terms and checks that the games on offer change with it. Watch
// sends back the pickup_term of the list it is given with one battle number of that list, so a
// list from another term asks for a game of that term.
struct Viewing : OnePlayer {
  JsonNode Watch(const JsonNode& list, std::size_t place) {
    return Ask("/viewing/watch", JsonNode::Object({{"pickup_term", list["pickup_term"]},
                                                   {"pvp_battle_no", list["pickup_list"][place]["pvp_battle_no"]}})
                                     .Write());
  }
};

TEST_F(Viewing, EveryTenMinutesThereAreOtherGamesWithOtherWinners) {
  constexpr double TERM = 600'000;
  // Rounded down to the start of a term, or the steps would not begin where a term does: 1,500,000
  // becomes 1,200,000.
  now = std::floor(now / TERM) * TERM;
  std::vector<std::set<std::string>> winners(5);
  std::set<std::string> games;
  for (int term = 0; term < 12; ++term, now += TERM) {
    const JsonNode list = Ask("/viewing/info");
    ASSERT_EQ(list["pickup_list"].Count(), winners.size());
    for (std::size_t place = 0; place < winners.size(); ++place) {
      const JsonNode game = Watch(list, place);
      winners[place].emplace(game["winner"].Value());
      games.insert(game["record"].Write());
      EXPECT_EQ(game["first_turn"].Value(), list["pickup_list"][place]["first_turn"].Value());
    }
    now += TERM;  // whoever has begun to choose sees the game that he has chosen
    EXPECT_NO_THROW(Watch(list, 0));
    now -= 2 * TERM;  // and nobody sees one before its time
    EXPECT_THROW(Watch(list, 0), Refusal);
    // One forward, two back and one forward: the clock is again where the loop expects it.
    now += TERM;
  }
  // 12 terms of 5 places make 60 records; a repeated game would leave the set smaller.
  EXPECT_EQ(games.size(), 12 * winners.size());
  for (const std::set<std::string>& each : winners) EXPECT_EQ(each.size(), 2u);
}

}  // namespace
}  // namespace standin
