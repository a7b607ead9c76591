// How the server judges a series of two players.
#include "standin/series.h"

#include <gtest/gtest.h>

namespace standin {
namespace {

using enum Series::Side;

// The players are seen together once, at 1000, and the tests of absence count from that moment.
Series Begun(int mostGames = 3) {
  Series series;
  series.no = "7";
  series.mostGames = mostGames;
  series.players[OWNER].id = 1;
  series.players[GUEST].id = 2;
  series.Visit({true, true}, 1000);
  return series;
}

// Takes the round from the series itself, so calls can simply follow one another. The number also
// serves for both decks and as the name of the game: the second call begins round 2 with {2, 2}
// and "2". The decks have to be new ones, as CountsNoGameTwice shows.
void Play(Series& series, Series::Side winner) {
  const int round = series.Round();
  series.Begin(round, {round, round}, std::to_string(round));
  series.Finish(std::to_string(round), winner);
}

// A call that goes through gives SUCCESS, so a comparison with an error fails when nothing is
// refused as well as when the reason is another one.
template <class Action>
APIStatus RefusalOf(Action act) {
  try {
    act();
  } catch (const Refusal& refusal) {
    return refusal.status;
  }
  return APIStatus::SUCCESS;
}

TEST(Series, EndsAsSoonAsOnePlayerCannotBeReached) {
  // A game that NOBODY wins is the last one in these cases: after a victory of the owner it leaves
  // him the series, and as the first game it leaves no winner, with 45 for three games and 9 for
  // one. At 1:1 the series stays open for the third.
  const struct {
    int mostGames;
    std::vector<Series::Side> winners;
    Series::Side winner;
    int resultOfOwner;  // 0 while it is open
  } cases[] = {{3, {OWNER}, NOBODY, 0},        {3, {OWNER, OWNER}, OWNER, 1},
               {3, {OWNER, GUEST}, NOBODY, 0}, {3, {OWNER, GUEST, GUEST}, GUEST, 3},
               {3, {OWNER, NOBODY}, OWNER, 1}, {3, {NOBODY}, NOBODY, 45},
               {1, {GUEST}, GUEST, 2},         {1, {NOBODY}, NOBODY, 9}};
  for (const auto& [mostGames, winners, winner, resultOfOwner] : cases) {
    Series series = Begun(mostGames);
    for (const Series::Side each : winners) Play(series, each);
    EXPECT_EQ(series.winner, winner);
    EXPECT_EQ(series.ResultNoFor(OWNER), resultOfOwner);
  }
}

TEST(Series, CountsNoGameTwice) {
  Series series = Begun();
  series.Begin(1, {1, 1}, "a");
  series.Finish("a", OWNER);
  series.Finish("a", GUEST);  // the other player's word comes later
  EXPECT_EQ(series.winners, std::vector{OWNER});
  EXPECT_EQ(RefusalOf([&] { series.Begin(1, {2, 2}, "b"); }), APIStatus::ERRORS_PVPGAME_INVALIDBATTLEROUND);
  // One deck of the pair is new, but the other was played in round 1, and that is enough for a
  // refusal.
  EXPECT_EQ(RefusalOf([&] { series.Begin(2, {2, 1}, "b"); }), APIStatus::ERRORS_DECK_NOSUCHDECK);
}

TEST(Series, CanBeGivenUpBetweenGames) {
  Series series = Begun();
  EXPECT_EQ(RefusalOf([&] { series.Surrender(OWNER); }), APIStatus::ERRORS_PVPGAME_CANNOTSURRENDERBATTLE1);
  Play(series, OWNER);
  // The copy is taken after one game, so that both ways go on from the same state: here the guest
  // gives up, below the next game begins.
  Series second = series;
  second.Surrender(GUEST);
  EXPECT_EQ(RefusalOf([&] { second.Surrender(OWNER); }), APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER);
  series.Begin(2, {2, 2}, "b");
  EXPECT_EQ(RefusalOf([&] { series.Surrender(OWNER); }), APIStatus::ERRORS_PVPGAME_ALREADYBATTLESTART);
  series.Finish("b", GUEST);
  series.Surrender(OWNER);
  series.Surrender(OWNER);  // his answer was lost
  EXPECT_EQ(series.winner, GUEST);
  EXPECT_EQ(RefusalOf([&] { series.Surrender(GUEST); }), APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER);
}

TEST(Series, IsLostByWhoStaysAway) {
  Series series = Begun();
  const std::string token = series.ProgressToken();
  EXPECT_EQ(RefusalOf([&] { series.ReportGone(OWNER, token); }), APIStatus::PARAMETER_INVALID) << "he is there";
  series.Visit({true, false}, 2000);
  EXPECT_EQ(RefusalOf([&] { series.ReportGone(OWNER, "7-2"); }), APIStatus::ERRORS_PVPGAME_INVALIDPROGRESSTOKEN);
  series.ReportGone(OWNER, token);
  EXPECT_EQ(series.winner, OWNER);
  EXPECT_EQ(RefusalOf([&] { series.Hear(OWNER, "", ""); }), APIStatus::PARAMETER_INVALID) << "he has reported it";
  EXPECT_EQ(RefusalOf([&] { series.Hear(OWNER, "opponent_disconnected", ""); }),
            APIStatus::ERRORS_PVPGAME_INVALIDPROGRESSTOKEN);
  series.Hear(OWNER, "opponent_disconnected", token);
  series.Hear(GUEST, "", "");
  EXPECT_EQ(RefusalOf([&] { series.Hear(GUEST, "disconnected", token); }), APIStatus::PARAMETER_INVALID);
  series.Hear(GUEST, "disconnected", "");

  // Begun has seen them at 1000. If the clock then says 500, the empty room counts from 500: at
  // 501 + EMPTY_ROOM_LIFE it is closed, which it could not be yet if 1000 still counted.
  for (const double now : {1000, 500}) {  // the second time the clock was ahead when they were seen last
    Series left = Begun();
    left.Visit({false, false}, now);
    left.Visit({false, false}, now + Series::EMPTY_ROOM_LIFE);
    EXPECT_TRUE(left.IsOpen());
    left.Visit({false, false}, now + 1 + Series::EMPTY_ROOM_LIFE);
    EXPECT_EQ(left.ResultNoFor(OWNER), left.ResultNoFor(GUEST));
    EXPECT_FALSE(left.IsOpen());
  }
}

TEST(Series, IsNotHeldOpenByWhoSitsThereAlone) {
  Series series = Begun();
  series.Begin(1, {1, 1}, "a");
  // First both come by, then the owner alone. The beginning is read once for each pass, so the
  // visits count from a fixed moment even when one of them moves lastMeeting.
  for (const bool isOtherThere : {true, false}) {
    const double begin = series.lastMeeting;
    for (double passed = 0; passed < LONGEST_BATTLE; passed += 60'000)
      series.Visit({true, isOtherThere}, begin + passed);
    EXPECT_TRUE(series.IsOpen());
  }
  series.Visit({true, false}, series.lastMeeting + LONGEST_BATTLE + 1);
  EXPECT_EQ(series.ResultNoFor(OWNER), series.ResultNoFor(GUEST));
}

}  // namespace
}  // namespace standin
