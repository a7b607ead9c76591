/*
 * Checks a record of checkpoints, a stopwatch with named marks and doubles stored in preferences.
 */
#include "game/base/diagnostics.h"

#include <gtest/gtest.h>

#include "engine/base/preferences.h"
#include "game/base/device/player_prefs_utils.h"
#include "tests/temporary_directory.h"

namespace game {
namespace {

TEST(DiagnosticUtils, AllCheckpointsMustBePassed) {
  DiagnosticUtils run;
  for (int i = 0; i < 15; ++i) run.SetPoint(i, true, i == 3);
  EXPECT_FALSE(run.HasError());
  run.SetPoint(3, true, true);
  EXPECT_FALSE(run.HasError());
  // Point 3 could be set again with a true last argument; point 4, set again with false, leaves
  // the code 16 short.
  run.SetPoint(4, true, false);
  EXPECT_EQ(run.DiagnosticCode(), DiagnosticUtils::CorrectNumber - 16);
}

TEST(CheckPerformanceUtil, TellsTimesSinceStartAndLastMark) {
  ManualClock clock(5000);
  CheckPerformanceUtil times(clock);
  clock.Advance(20);
  times.Mark("a");
  clock.Advance(5);
  // The clock stands 25 past its start at 5000 and 5 past mark "a".
  EXPECT_EQ(times.Mark("b"), "b\t25\t5");
  EXPECT_EQ(times.ToString(), "a\t20\t20\nb\t25\t5\n");
}

TEST(PlayerPrefsUtils, KeepsEveryBitOfANumber) {
  TemporaryDirectory directory;
  Preferences preferences(directory / "preferences.json");
  EXPECT_EQ(PlayerPrefsUtils::GetDouble(preferences, "time"), 0);
  preferences.SetString("time", "abc");
  EXPECT_EQ(PlayerPrefsUtils::GetDouble(preferences, "time"), 0);
  PlayerPrefsUtils::SetDouble(preferences, "time", 1734500000000.1);
  // A second Preferences object reads the file, so the number must have been written out, with all
  // 14 digits intact.
  EXPECT_EQ(PlayerPrefsUtils::GetDouble(Preferences(directory / "preferences.json"), "time"), 1734500000000.1);
}

}  // namespace
}  // namespace game
