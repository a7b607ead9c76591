// Pools, and the effects that the board borrows from them.
#include "game/battle/board/cell.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/elemental_zone.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/pools/board_effects.h"
#include "tests/game/stage/board_fixture.h"

namespace game {
namespace {

struct ObjectPoolTest : testing::Test {
  FrameLoop loop;

  static ObjectPoolBase::Recipe Of(int size, bool grows) {
    return {.label = "test", .size = size, .grows = grows, .create = [](int index) {
              // The index becomes the name, which lets the tests read off which object was lent.
              SceneObject& made = SceneObject::Create(std::to_string(index));
              return ObjectPoolBase::Item{&made, &made};
            }};
  }
};

TEST_F(ObjectPoolTest, LendsWhatHasBeenFreeLongestAndGrowsOnlyIfItMay) {
  SceneObjectPool pool(Of(3, false));
  SceneObject *a = pool.New(), *b = pool.New();
  pool.Return(b);
  pool.Return(a);
  pool.Return(a);
  pool.Return(&SceneObject::Create("a stranger"));
  // Object 2 was not lent at all, then 1 and 0 came back in that order, which gives 210. The
  // second return of a and the return of a stranger must add nothing, or the string would be
  // longer.
  std::string order;
  while (const SceneObject* next = pool.New()) order += next->name;
  EXPECT_EQ(order, "210");

  SceneObjectPool growing(Of(1, true));
  // The only object is out, so the next call has to make number 1. Once destroyed, even a pool
  // that may grow lends nothing.
  growing.New();
  EXPECT_EQ(growing.New()->name, "1");
  growing.Destroy();
  EXPECT_EQ(growing.New(), nullptr);
}

TEST_F(ObjectPoolTest, MakesAgainWhatDiedWithItsParent) {
  SceneObjectPool pool(Of(1, false));
  SceneObject& cell = SceneObject::Create("cell");
  pool.New()->SetParent(&cell);
  // The lent object dies along with the cell it hangs on. The pool replaces it once and still
  // keeps to its size of 1.
  cell.DestroyNow();
  EXPECT_NE(pool.New(), nullptr);
  EXPECT_EQ(pool.New(), nullptr);
}

TEST_F(ObjectPoolTest, ATimerTakesNothingFromTheNextBorrowerAndBearsTheEndOfItsPool) {
  auto pool = std::make_unique<SceneObjectPool>(Of(1, false));
  SceneObject* effect = pool->New();
  // The effect is returned by hand before this timer runs out, then borrowed again with a timer of
  // 2 seconds. After 1.5 seconds the old timer is past and must not have taken it; after 2.5 the
  // new one has.
  ReturnToPool::After(1, *effect, *pool);
  pool->Return(effect);
  ReturnToPool::After(2, *pool->New(), *pool);
  for (int frame = 0; frame < 15; ++frame) loop.Frame(0.1f);
  EXPECT_EQ(pool->InUse(), 1);
  for (int frame = 0; frame < 10; ++frame) loop.Frame(0.1f);
  EXPECT_EQ(pool->InUse(), 0);

  const ObjectRef last = pool->New();
  ReturnToPool::After(0.1f, *last, *pool);
  // The pool and its objects go while a timer is still running, and the timer must not touch them
  // when it runs out.
  pool = nullptr;
  for (int frame = 0; frame < 3; ++frame) loop.Frame(0.1f);
  EXPECT_FALSE(last);
}

struct BoardEffectsTest : BoardTest {
  BoardEffectsTest() {
    Run(BattleObjectPool::InitializeSceneObjectPool(SkillAssetType::BOARD_EFFECT, "B_HL1"));
    Run(BattleObjectPool::InitializeSkillUIObjectPool(UI_Effects::UI_ICE));
  }

  void Show(const std::string& uqId, const std::string& fxId = "B_HL1") {
    const auto definition = std::make_shared<ImmutableSkillModel>();
    definition->UqId = uqId;
    Run(effects.ShowBoardFX(fxId, Cell(2, 2), std::make_shared<Skill>(definition, SkillElements())));
  }

  BoardEffects& effects = BoardEffects::Instance();
  // Set before the constructor's body fills the pools. Filling lends nothing, so the number still
  // serves as the base for the counts below.
  const int borrowed = BattleObjectPool::ObjectsInUse();
};

TEST_F(BoardEffectsTest, ChildrenShareOneEffectWhichIceHidesAndGivesBack) {
  // The part from _comp on doesn't count towards the key, so both children share the effect kept
  // under a. The third asks for an effect without a pool and gets none, which leaves one borrowed
  // object.
  Show("a_comp0");
  Show("a_comp1");
  Show("b", "B_WITHOUT_POOL");
  SceneObject* effect = effects.GetBoardParticle("a");
  ASSERT_NE(effect, nullptr);
  EXPECT_FALSE(effects.Has("b"));
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed + 1);

  effects.SetIceParticle(Cell(2, 2), Region::BLACK);
  // Setting the ice twice borrows it once. An effect shown under the ice stays hidden as well, so
  // there are two objects: the effect and the ice.
  effects.SetIceParticle(Cell(2, 2), Region::BLACK);
  Show("a");
  EXPECT_FALSE(effect->ActiveSelf());
  EXPECT_FALSE(effects.Has("a"));
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed + 2);

  effects.RemoveIceParticle(Cell(2, 2));
  EXPECT_EQ(effects.GetBoardParticle("a"), effect);
  EXPECT_TRUE(effect->ActiveSelf());
  effects.SetIceParticle(Cell(2, 2), Region::BLACK);
  // Removing the effect from an iced cell has to give back both the hidden effect and the ice.
  effects.RemoveBoardEffect(Location{2, 2});
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed);
}

TEST_F(BoardEffectsTest, ACellThatGoesBackReturnsAllThatItHasBorrowed) {
  for (UI_Effects effect : {UI_Effects::UI_FW, UI_Effects::UI_ELEM})
    Run(BattleObjectPool::InitializeSkillUIObjectPool(effect));
  Run(Cell(0, 0).FireWallEffect(HeatRate::LOW, HeatRate::HIGH));
  Run(Cell(0, 0).FireWallEffectSelf(HeatRate::MEDIUM));
  Run(Cell(0, 0).ShowElement(ElementalZoneType::Ao));
  board->BlinkCells({&Cell(0, 0)}, {}, {&Cell(0, 0)});
  EXPECT_EQ(Cell(0, 0).CurrentHighlight(), CellHighlight::BLINK_RED);
  // The three calls above borrow four effects together; the blinking borrows none.
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed + 4);
  board->RemoveCell(Cell(0, 0));
  // One less than at the start, because the cell itself was on loan and goes back along with its
  // four effects.
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed - 1);
}

TEST_F(BoardEffectsTest, AHalfBuiltSetIsDestroyedToo) {
  BattleObjectPool::Destroy();
  const Routine2Ptr building = BattleObjectPool::Initialize(3, GameMode::QUEST);
  // A single step leaves the set half built: the pieces exist, but the set doesn't count as ready.
  // Destroying it must clear those pieces too.
  building->MoveNext();
  ASSERT_FALSE(BattleObjectPool::IsInitialized());
  EXPECT_EQ(BattleObjectPool::PiecePool().Count(), 52);
  BattleObjectPool::Destroy();
  EXPECT_EQ(BattleObjectPool::PiecePool().New(), nullptr);
  EXPECT_EQ(BoardEffects::GetIceFX(BoardEffects::IceFxType::INTRO, board->Object()), nullptr);
}

TEST(BoardEffectIds, TrapsAndFireWallsAreKnownByTheirNames) {
  // A trap is B_T alone or followed by groups of capitals, each behind an underscore. An
  // underscore with nothing after it, a digit or small letters are refused.
  for (const char* trap : {"B_T", "B_T_ABC", "B_T_AB_CD"}) EXPECT_TRUE(BoardEffects::IsTrapFxId(trap)) << trap;
  for (const char* other : {"", "B_T_", "B_T1", "B_TB1", "B_T_ab"})
    EXPECT_FALSE(BoardEffects::IsTrapFxId(other)) << other;
  // Only the id of a fire wall takes on a colour; others come back unchanged.
  EXPECT_EQ(BoardEffects::ModifyFxId("B_HLFW2", false), "B_HLFW2_Blue");
  EXPECT_EQ(BoardEffects::ModifyFxId("B_HL1", true), "B_HL1");
}

}  // namespace
}  // namespace game
