/*
 * Checks waits that give up, state that lasts until the stage is cleared, and the timing table of
 * the steps. Routines run on a bare frame loop that the tests advance by hand. The fixture stops
 * them and clears the state afterwards, as neither belongs to the fixture itself.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/json.h"
#include "engine/run/frame_loop.h"
#include "game/stage/sequence/animation_scheduler.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

struct SequenceTest : testing::Test {
  SequenceTest() { ClearCrashReports(); }
  ~SequenceTest() override {
    StopStageRoutines();
    StageStates().Clear();
  }
  void Seconds(int count) {
    while (count-- > 0) loop.Frame(1);
  }
  FrameLoop loop;
};

TEST_F(SequenceTest, AWaitGivesUpButNotWhileThePlayerTakesHisTime) {
  bool hasEnded = false;
  StartStageRoutine(WaitForPlayer(Routine2::Wait(100)));
  StartStageRoutine(
      Routine2::Serial({WaitWhile("never", [] { return true; }), Routine2::Func([&] { hasEnded = true; })}));
  // At 99 seconds the player's wait still holds back the other one's limit. It ends at 100, and
  // within the next 39 the endless wait gives up with one report.
  Seconds(99);
  EXPECT_FALSE(hasEnded);
  Seconds(40);
  EXPECT_TRUE(hasEnded);
  EXPECT_EQ(CrashReports().size(), 1u);
}

TEST_F(SequenceTest, StateEndsWithTheStage) {
  StageState<std::vector<int>>().push_back(1);
  EXPECT_EQ(StageState<std::vector<int>>().size(), 1u);
  StageStates().Clear();
  EXPECT_TRUE(StageState<std::vector<int>>().empty());
}

TEST_F(SequenceTest, TheTimingTableSurvivesWritingAndRefusesTwoRowsForAStep) {
  using namespace BattleAnimationScheduler;
  Load(JsonNode::Parse(R"([{"at":"4B","long":1.5,"short":0.5},{"at":"no step","long":1}])"));
  const std::string written = Serialize();
  EXPECT_EQ(JsonNode::Parse(written).Count(), 1);
  // The refused table must leave the one loaded before it whole, which the next line checks.
  EXPECT_THROW(Load(JsonNode::Parse(R"([{"at":"3D","long":1},{"at":"3D","long":2}])")), std::invalid_argument);
  EXPECT_EQ(Serialize(), written);
  Load(JsonNode::Parse(written));
  EXPECT_EQ(Serialize(), written);
}

}  // namespace
}  // namespace game
