// A battle that is interrupted and resumed looks and goes on as if it had never stopped.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "game/battle/record/battle_records.h"
#include "game/stage/shows/status_presentation.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/game/stage/visible_stage.h"
#include "tests/support/battle_snapshot.h"

namespace game {
namespace {

using gallery::SampleBattle;

constexpr float UNTIL_STILL = 6;  // seconds

void ExpectSameThings(const std::map<std::string, int>& before, const std::map<std::string, int>& after) {
  const auto expectAll = [](const auto& things, const auto& others, const char* what) {
    for (const auto& [thing, count] : things) {
      if (thing.find("/SoulCounter/Plate/Icon/") != thing.npos) continue;  // comes with the next draw
      const auto found = others.find(thing);
      if (found == others.end() || found->second < count) ADD_FAILURE() << what << thing;
    }
  };
  expectAll(before, after, "gone: ");
  expectAll(after, before, "new: ");
}

// RESUMED_BATTLES says how many, RESUMED_SEED the first. Each is interrupted in every third turn.
TEST(SlowResumedBattles, LookAndEndAsIfTheyHadNeverStopped) {
  ClearCrashReports();
  StageHarness harness;
  harness.FrameSeconds = 0.25f;
  const int first = NumberFromEnvironment("RESUMED_SEED", 1), count = NumberFromEnvironment("RESUMED_BATTLES", 5);
  const std::string decks[] = {"fighters", "tricksters", "keepers", "seasons", "stars"};
  for (int seed = first; seed < first + count; ++seed) {
    SCOPED_TRACE(testing::Message() << "seed " << seed);
    const SampleBattle::Setup setup{seed, decks[seed % 5], decks[(seed + 1 + seed / 5 % 4) % 5]};
    std::vector<std::unique_ptr<SampleBattle>> battles;  // all but the last one were interrupted
    battles.push_back(std::make_unique<SampleBattle>(SampleMaster(), setup));
    ASSERT_TRUE(harness.Build(battles.back()->Game));
    while (!battles.back()->IsOver) {
      ASSERT_TRUE(harness.Play(battles.back()->PlayTurn([](const BattleCard*) {})));
      const int turn = battles.back()->Game.TurnCount;
      if (battles.back()->IsOver || (turn + seed) % 3 != 0) continue;
      SCOPED_TRACE(testing::Message() << "before turn " << turn);
      harness.Wait(UNTIL_STILL);
      const auto before = VisibleThings();
      const std::vector<std::string> auras = AuraPresentation::IntroducedAuraIds();
      harness.Close();
      battles.push_back(std::make_unique<SampleBattle>(*battles.back()));
      ASSERT_TRUE(harness.Resume(battles.back()->Game, auras));
      harness.Wait(UNTIL_STILL);
      ExpectSameThings(before, VisibleThings());
    }
    harness.Close();
    SampleBattle steady(SampleMaster(), setup);
    ASSERT_TRUE(harness.Play(steady.Play([](const BattleCard*) {})));
    EXPECT_EQ(FirstDifference(battles.back()->Records->ToJson(), steady.Records->ToJson()), "");
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
    ClearCrashReports();
  }
}

}  // namespace
}  // namespace game
