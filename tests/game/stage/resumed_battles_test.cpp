// A battle that is interrupted and resumed looks and goes on as if it had never stopped.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "game/battle/record/battle_records.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/sequence/chara_detail.h"
#include "game/stage/sequence/recovery_view.h"
#include "tests/game/stage/random_battles.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/game/stage/visible_stage.h"
#include "tests/support/battle_snapshot.h"

namespace game {
namespace {

using gallery::SampleBattle;

constexpr float UNTIL_STILL = 6;  // seconds

// The counter of a side that has never had mana is hidden. One that has used it all up stands at 0, until a resumption:
// nobody knows of that mana then.
void LeaveOutSpentMana(std::map<std::string, int>& things) {
  for (const std::string hud : {"PlayerUI", "EnemyUI"}) {
    const std::string counter = "/Battle/BattleUICanvas/" + hud + "/Body/ManaCounter/";
    const auto isNone = [&](const char* color) {
      return things.contains(counter + "Plate/" + color + "/Number \"0\"");
    };
    if (isNone("Black") && isNone("White"))
      std::erase_if(things, [&](const auto& thing) { return thing.first.starts_with(counter); });
  }
}

void ExpectSameThings(std::map<std::string, int> before, std::map<std::string, int> after) {
  LeaveOutSpentMana(before);
  LeaveOutSpentMana(after);
  const auto expectAll = [](const auto& things, const auto& others, const char* what) {
    for (const auto& [thing, count] : things) {
      const auto found = others.find(thing);
      if (found == others.end() || found->second < count) ADD_FAILURE() << what << thing;
    }
  };
  expectAll(before, after, "gone: ");
  expectAll(after, before, "new: ");
}

void ExpectEachPieceTellsOfItsCard(const GameBoardModel& board) {
  GamePiece::SetIsInteraction(true);
  for (const GameBoardCellModel* cell : board.FilledCells()) {
    EXPECT_NO_THROW(GameBoardView::CellAt(cell->Location())->Piece()->OnLongPress()) << cell->CardID();
    CharaDetailPresentation::Hide();
  }
  GamePiece::SetIsInteraction(false);
}

// Two of sample decks, and three of the rarest skills: a guard that waits in the opponent's hand, an aura that is
// avoided, and a skill without an icon. RESUMED_SEED chooses others, RESUMED_BATTLES in a row.
std::vector<int> SeedsToPlay() {
  const int first = NumberFromEnvironment("RESUMED_SEED", 0), count = NumberFromEnvironment("RESUMED_BATTLES", 5);
  if (first == 0) return {1, 2, 33'025, 33'110, 32'003};
  std::vector<int> seeds;
  for (int seed = first; seed < first + count; ++seed) seeds.push_back(seed);
  return seeds;
}

// Each is interrupted after every third turn, unless that was a pass: only placements are stored.
TEST(SlowResumedBattles, LookAndEndAsIfTheyHadNeverStopped) {
  ClearCrashReports();
  StageHarness harness;
  harness.FrameSeconds = 0.25f;
  int actions = 0;  // after resumptions
  for (const int seed : SeedsToPlay()) {
    SCOPED_TRACE(testing::Message() << "seed " << seed);
    const RandomBattle random = RandomBattle::Of(seed);
    std::vector<std::unique_ptr<SampleBattle>> battles;  // all but the last one were interrupted
    battles.push_back(random.Start());
    ASSERT_TRUE(harness.Build(battles.back()->Game));
    while (!battles.back()->IsOver) {
      StageMemory memory = BattleRecovery::MemoryOfStage();
      bool hasPlaced = false;
      ASSERT_TRUE(harness.Play(battles.back()->PlayTurn([&](const BattleCard* card) {
        actions += battles.size() > 1;
        hasPlaced = card != nullptr;
        if (!hasPlaced) memory = BattleRecovery::MemoryOfStage();  // a placement is stored before it is shown
      })));
      if (battles.size() > 1) ExpectEachPieceTellsOfItsCard(battles.back()->Game.Board());
      const int turn = battles.back()->Game.TurnCount;
      if (battles.back()->IsOver || !hasPlaced || (turn + seed) % 3 != 0) continue;
      SCOPED_TRACE(testing::Message() << "before turn " << turn);
      harness.Wait(UNTIL_STILL);
      const auto before = VisibleThings();
      harness.Close();
      battles.push_back(std::make_unique<SampleBattle>(*battles.back()));
      ASSERT_TRUE(harness.Resume(battles.back()->Game, memory));
      harness.Wait(UNTIL_STILL);
      ExpectSameThings(before, VisibleThings());
    }
    harness.Close();
    SampleBattle steady(random.master, random.setup);
    ASSERT_TRUE(harness.Play(steady.Play([](const BattleCard*) {})));
    EXPECT_EQ(FirstDifference(battles.back()->Records->ToJson(), steady.Records->ToJson()), "");
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
    ClearCrashReports();
  }
  RecordProperty("actions", actions);
}

}  // namespace
}  // namespace game
