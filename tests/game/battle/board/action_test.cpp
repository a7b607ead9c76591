// What the rules promise to whoever shows an action after it has been computed.
#include "game/battle/board/action.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/base/crash_report.h"
#include "game/base/numbers/legacy_random.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/board/turn_state.h"
#include "game/battle/record/battle_records.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"
#include "tests/support/battle_snapshot.h"

namespace game {
namespace {

// Strings the routines together in the order in which the steps are added, so that playing the
// result plays one step after the other.
class SerialCollector : public IPresentationVisitor {
 public:
  void AddPresentation(Step, Routine2Ptr routine, int, RoutingVisitor&, int, int) override { all_->Add(routine); }
  Routine2Ptr Presentation() override { return all_; }

 private:
  Routine2Ptr all_ = Routine2::Serial();
};

// Shows each step by reading, when it is played, all that the step was computed with.
class Onlooker : public IPresentationVisitorFactory, public ITurnStatePresentation {
 public:
  using Collector = std::shared_ptr<IPresentationVisitor>;
  Collector CreateForDraw(TraverseContext, int, bool, const FlipLineList&) override { return Make(); }
  Collector CreateForPutPiece(TraverseContext, int, bool, const FlipLineList&) override { return Make(); }
  Collector Create_For_Pass(TraverseContext, int, bool) override { return Make(); }
  // Returns a collector whatever ShowsActions says, so a BombWalks of 0 means that this was not
  // called, not that it returned null.
  Collector Create_For_ClockBombTraverse(int, bool, bool, const SkillActivityRegistry&) override {
    ++BombWalks;
    return std::make_shared<SerialCollector>();
  }
  void SetInvokedClockBombBuff(const SkillList&) override {}

  Routine2Ptr Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor, IPresentationVisitor&) override {
    // Thrown before LastAction is set, so a failing onlooker leaves no action to watch.
    if (Fails) throw std::runtime_error("no picture");
    // Held weakly: a shared pointer here would keep the action alive and hide whether its routine
    // does.
    LastAction = routing.Action->weak_from_this();
    // Asks ahead what other steps would do, as a display may. The comparison with a battle that
    // nobody watches shows that asking changes nothing. Inside a clock bomb's walk, which has a
    // parent machine, it is left out.
    for (Step asked : {Step::S2D, Step::S2F, Step::S2T}) {
      if (!routing.StateMachine_Parent) TurnState::Of(asked).WouldExec(routing, mVisitor);
    }
    // Puts the steps gathered from the clock bombs in the place of this step of the outer action.
    if (step == Step::S2L && routing.ClockBombCollector) return routing.ClockBombCollector->Presentation();
    // The visitors are captured by reference and are valid only while the action lives. The turn
    // is copied when the step is computed, so the first check notices if the model has moved on
    // before the step is played.
    return Routine2::Func([this, &routing, &mVisitor, turn = mVisitor.TurnCount] {
      EXPECT_EQ(mVisitor.TurnCount, turn);
      EXPECT_EQ(&routing.MVisitor, &mVisitor);
      EXPECT_NE(mVisitor.RVisitor, nullptr);
      if (mVisitor.IsPuttingTraverse()) {
        // The smallest placement has 3 cells: the placed piece, one enclosed piece and the piece
        // that closes the line.
        EXPECT_GE(mVisitor.FLines->AllCells().size(), 3u);
      }
      if (routing.StateMachine_Parent) BombsSeen += routing.StateMachine.AllSkills.size();
    });
  }

  bool Fails = false, ShowsActions = true;
  int BombWalks = 0;
  std::size_t BombsSeen = 0;
  std::weak_ptr<BattleAction> LastAction;

 private:
  // Null tells the battle that this action is not to be shown.
  Collector Make() const { return ShowsActions ? std::make_shared<SerialCollector>() : nullptr; }
};

// Plays one battle to its end and returns its final state. The seed settles both the decks and the
// choices of each turn, so two calls with one seed differ only in who is watching. A null onlooker
// plays without presentation.
std::string PlayedOut(int seed, const std::shared_ptr<Onlooker>& onlooker) {
  TestBattle battle(TestBattle::SampleDecks{seed, "fighters", "tricksters"});
  battle.Game.SetPresenters(onlooker, onlooker);
  LegacyRandom random(seed);
  const auto play = [&](const Routine2Ptr& routine) {
    // Otherwise LastAction may not have been set, and its expiry would say nothing.
    const bool isShown = onlooker && onlooker->ShowsActions && !onlooker->Fails;
    if (isShown) {
      EXPECT_FALSE(onlooker->LastAction.expired());
    }
    while (routine->MoveNext()) {
    }
    if (isShown) {
      // The caller still holds the routine here, so the action must be released when the routine
      // ends and not only when it is destroyed.
      EXPECT_TRUE(onlooker->LastAction.expired());
    }
  };
  while (PlayRandomTurn(battle.Game, random, play)) {
  }
  return SnapshotOf(battle.Game);
}

TEST(BattleAction, LastsUntilItsRoutineHasEnded) {
  const auto onlooker = std::make_shared<Onlooker>();
  for (int seed = 1; seed <= 8; ++seed) EXPECT_EQ(PlayedOut(seed, onlooker), PlayedOut(seed, nullptr));
  // Adds up over the eight battles. At 0 no clock bomb would have been read, and the reads inside
  // a bomb's walk would be untested.
  EXPECT_GT(onlooker->BombsSeen, 0u);
}

TEST(BattleAction, HappensEvenIfItCannotBeShown) {
  const auto onlooker = std::make_shared<Onlooker>();
  onlooker->Fails = true;
  // Reports are kept outside the battle, so those of earlier tests would make the check below pass
  // by themselves. They are cleared again at the end because other tests expect none.
  ClearCrashReports();
  EXPECT_EQ(PlayedOut(1, onlooker), PlayedOut(1, nullptr));
  // The exception must end up here: had it left the turn, PlayedOut would not have returned.
  EXPECT_FALSE(CrashReports().empty());
  ClearCrashReports();
}

TEST(BattleAction, ThatIsNotShownShowsNoClockBombs) {
  const auto onlooker = std::make_shared<Onlooker>();
  onlooker->ShowsActions = false;
  for (int seed = 1; seed <= 8; ++seed) PlayedOut(seed, onlooker);
  EXPECT_EQ(onlooker->BombWalks, 0);
}

TEST(Placement, TakesTheCardThatAReferenceIntoTheHandNamed) {
  TestBattle battle;
  battle.Draw();
  const BackStage& hand = battle.Player().BackStage;
  // The card is named by an element of the hand's own list, from which the placement removes it.
  // Read again after the removal, the reference could name its neighbour instead of p02.
  battle.Game.PutPiece(Region::BLACK, hand.AllEntries()[1], {2, 1}, TraverseContext::NORMAL, 0);
  EXPECT_EQ(hand.LastSubmit()->UqId, "p02");
  EXPECT_EQ(battle.Game.BattleKPI.GetStats("p02")->PlacedCell, (Location{2, 1}));
}

// What a placement on A1 costs the opponent when it encloses so many pieces, in lines of up to four.
int DamageOfEnclosing(int pieces, SpecialCell::Kind kind = SpecialCell::Kind::NORMAL, Region owner = Region::BOTH) {
  TestBattle battle;
  for (GameBoardCellModel& cell : battle.Board().AllCells()) cell.SetRegion(Region::UNKNOWN);
  constexpr std::pair<int, int> Lines[] = {{1, 0}, {0, 1}, {1, 1}};
  for (const auto& [dx, dy] : Lines) {
    // For 6 pieces the first line takes 4 with the closing piece at 5, the second takes 2 with the
    // closing piece at 3, and the third has length 0 and gets no closing piece. Three lines hold
    // 12 pieces at most.
    const int length = std::min(pieces, 4);
    for (int i = 1; i <= length; ++i) battle.Board().GetCellByLocation({i * dx, i * dy}).SetRegion(Region::WHITE);
    if (length) battle.Board().GetCellByLocation({(length + 1) * dx, (length + 1) * dy}).SetRegion(Region::BLACK);
    pieces -= length;
  }
  battle.Board().GetCellByLocation({0, 0}).ChangeSpecialCellType(SpecialCell::Of(kind), owner);
  const int before = battle.Opponent().CurrentHP;
  battle.Put("plain", Location{0, 0});
  return before - battle.Opponent().CurrentHP;
}

TEST(Placement, DealsAFifthMoreForEachFurtherPieceThatItEncloses) {
  // Each is 300 * 1.2^(n - 1), rounded only at the end. For 7 pieces 895.795 becomes 896, whereas
  // a fifth more than the rounded 746 would give 895.
  constexpr int OfAttack300[] = {300, 360, 432, 518, 622, 746, 896, 1075, 1290, 1548, 1858, 2229};
  for (int pieces = 1; pieces <= 12; ++pieces) EXPECT_EQ(DamageOfEnclosing(pieces), OfAttack300[pieces - 1]) << pieces;
}

TEST(Placement, IsStrongerOnCellsThatAreForItsSideAndTribe) {
  using Kind = SpecialCell::Kind;
  // A BUFF cell multiplies 300 by 1.3 if it belongs to the placing side or to both.
  EXPECT_EQ(DamageOfEnclosing(1, Kind::BUFF, Region::BLACK), 390);
  EXPECT_EQ(DamageOfEnclosing(1, Kind::BUFF, Region::BOTH), 390);
  EXPECT_EQ(DamageOfEnclosing(1, Kind::BUFF, Region::WHITE), 300);
  // The plain card is of the tribe that a GOD cell favours by 1.5, and gets nothing from a DEMON
  // cell.
  EXPECT_EQ(DamageOfEnclosing(1, Kind::GOD), 450);
  EXPECT_EQ(DamageOfEnclosing(1, Kind::DEMON), 300);
}

TEST(Placement, OnADamageCellCostsItsOwnSideAShareOfWhatItHasOrHad) {
  using Kind = SpecialCell::Kind;
  // With 5000 HP left, a share of the present HP can be told from a share of the full 8000: 500 is
  // a tenth of 5000, while 800 and 1200 are 10 and 15 percent of 8000.
  constexpr std::pair<Kind, int> OfEightThousand[] = {{Kind::DMG_A, 500}, {Kind::DMG_B, 800}, {Kind::DMG_C, 1200}};
  for (const auto& [kind, cost] : OfEightThousand) {
    TestBattle battle;
    battle.Player().CurrentHP = 5000;
    battle.Board().GetCellByLocation({2, 1}).ChangeSpecialCellType(SpecialCell::Of(kind), Region::BOTH);
    battle.Put("plain", Location{2, 1});
    EXPECT_EQ(5000 - battle.Player().CurrentHP, cost) << static_cast<int>(kind);
  }
}

TEST(Draw, LeavesTheChoiceOfATwinAsItWasAfterTryingBothHalves) {
  for (const std::string chosen : {"", "DMG_S1"}) {
    TestBattle battle({"c34"});
    battle.Game.OnPreparePvEBattle({});
    TwinSkillSelectionRegistry& twins = battle.Game.Model().Registries.TwinSkillSelectionRegistry;
    twins.RegisterSelectedTwinChild("p01", chosen);
    // Trying both halves goes through the same registry that holds the player's choice, so the
    // draw has to put back what was there.
    battle.Game.Draw(Region::BLACK, TraverseContext::AI_LEARNING);
    EXPECT_NE(BattleRecords::ToJson(*battle.Records->LastTurn(), false).find("\"seb\""), std::string::npos);
    EXPECT_EQ(twins.GetCurrentTwinChild("p01"), chosen);
  }
}

}  // namespace
}  // namespace game
