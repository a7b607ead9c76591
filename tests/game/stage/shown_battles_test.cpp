// Showing a battle never changes it, always ends, and leaves the views as the model is.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/crash_report.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/hand_piece.h"
#include "game/stage/hud/hp_bar.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/sequence/collector_factory.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/standing.h"
#include "game/stage/sequence/step_table.h"
#include "tests/game/stage/random_battles.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/support/battle_snapshot.h"
#include "tools/folders.h"

namespace game {
namespace {

using gallery::SampleBattle;

// Taken once before the test builds its stage and again after the stage has closed; a difference
// is a bundle that was not released.
std::set<std::string> LoadedBundles() {
  std::set<std::string> loaded;
  for (const std::string& name : AssetBundleManager::GetAllAssetBundleNames()) {
    if (AssetBundleManager::GetLoadFinishedAssetBundle(name)) loaded.insert(name);
  }
  return loaded;
}

// Compares cell by cell between two actions. A view without a piece stands for Region UNKNOWN and
// an empty AssetId, so a piece left on an emptied cell fails, and so does one that is missing.
void ExpectBoardAsModel(const GameBoardModel& board) {
  for (const GameBoardCellModel& cell : board.AllCells()) {
    if (cell.IsHole()) continue;
    SCOPED_TRACE(testing::Message() << "cell " << cell.Col() << "," << cell.Row() << " " << cell.CardID());
    const GameBoardCellView& view = *GameBoardView::CellAt(cell.Location());
    const GamePiece* piece = view.Piece();
    EXPECT_EQ(piece ? piece->Region() : Region::UNKNOWN, cell.Region());
    EXPECT_EQ(piece && piece->HasChara() ? piece->AssetId : "", cell.HasCard() ? cell.Card()->AssetId : "");
    EXPECT_EQ(view.SpecialCellType().kind, cell.SpecialCellType().kind);
    EXPECT_TRUE(cell.HasCard() || !view.Count());
  }
}

void ExpectHudAsModel(const IBattleUI& hud, const BattleDeck& deck, const BattleDeck& other) {
  SCOPED_TRACE(hud.IsPlayers() ? "the player's HUD" : "the opponent's HUD");
  if (other.CurrentHP > 0) {
    EXPECT_NEAR(DisplayValue(hud.Hpbar().Current()), deck.CurrentHP, 1);
  }
  for (int slot = 0; slot < IBattleUI::SLOT_COUNT; ++slot) {
    const IBackStagePiece& piece = *hud.BackStagePieces()[slot];
    const BattleCardPtr card = deck.BackStage.GetCardBySlotIndex(slot);
    // A hidden piece counts as an empty slot, so one that lingers after its card has left fails
    // like a card that is not drawn.
    EXPECT_EQ(piece.IsShown() ? piece.CardUqId() : "", card ? card->UqId : "") << "slot " << slot;
  }
}

// Notes the skills that have fired at the steps which the stage is given to show.
class WatchedPresentation final : public ITurnStatePresentation {
 public:
  std::set<std::string> fired;       // skill ids
  std::set<std::string> firedCards;  // the uqids of those whose primary skill it was

  // Notes the skills and then hands the step on to the real presentation, whose routine is
  // returned as it is. Invoked_AllSkills is read again at each step; the sets swallow the repeats.
  Routine2Ptr Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor,
                           IPresentationVisitor& collector) override {
    for (const SkillList* skills : {&routing.Invoked(step), &routing.Invoked_AllSkills}) {
      for (const SkillPtr& skill : *skills) {
        if (!skill) continue;
        // The parent's id counts as well, so a skill that fires as a part of another also marks
        // the whole as shown.
        fired.insert({skill->Id(), skill->ParentSkillId()});
        if (skill->IsPrimary()) firedCards.insert(skill->UqId());
      }
    }
    return stage_.Presentation(step, routing, mVisitor, collector);
  }
  void SetInvokedClockBombBuff(const SkillList& skills) override { stage_.SetInvokedClockBombBuff(skills); }

 private:
  TurnStatePresentation stage_;
};

struct ShownBattleTest : testing::Test {
  ShownBattleTest() { ClearCrashReports(); }

  // Clearing after each look ties a report to the action that caused it, whose turn and card the
  // scoped traces name.
  void ExpectNothingReported() {
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
    ClearCrashReports();
  }

  // Expects the stage to be built for this battle already. Between actions the views are held
  // against the model. At the end the same master and setup are played once more without
  // presenters, and both the records and the final states must agree: that is how a presentation
  // which changes the battle is found.
  void PlayAndCompare(SampleBattle& shown, const RandomBattle& random) {
    const GameMaster& game = shown.Game;
    const auto steps = std::make_shared<WatchedPresentation>();
    shown.Game.SetPresenters(steps, std::make_shared<StandardPresentationVisitorFactory>());
    EXPECT_TRUE(harness.Play(shown.Play([&](const BattleCard* card) {
      ++actions;
      SCOPED_TRACE(testing::Message() << "before turn " << game.TurnCount << ", "
                                      << (card ? card->Id + " " + card->Skill_Primary->Id : "no card"));
      SCOPED_TRACE(BattleRecords::ToJson(*shown.Records->LastTurn(), false));
      shownSkills.merge(steps->fired);  // the action has been played to its end
      // A twin skill fires as the half that was chosen.
      if (card && card->Skill_Primary->AsTwin() && steps->firedCards.contains(card->UqId))
        shownSkills.insert(card->Skill_Primary->Id);
      ExpectBoardAsModel(game.Board());
      ExpectHudAsModel(*UIView::GetUI(true), *game.PlayersDeck, *game.OpponentsDeck);
      ExpectHudAsModel(*UIView::GetUI(false), *game.OpponentsDeck, *game.PlayersDeck);
      if (!game.CheckEndOfGame()) {
        for (const StageFault& fault : FaultsOfStage(game)) ADD_FAILURE() << fault.what;
      }
      ExpectNothingReported();
    })));
    SampleBattle unshown(random.master, random.setup);
    EXPECT_TRUE(harness.Play(unshown.Play([](const BattleCard*) {})));
    EXPECT_EQ(FirstDifference(shown.Records->ToJson(), unshown.Records->ToJson()), "");
    EXPECT_EQ(FirstDifference(SnapshotOf(game), SnapshotOf(unshown.Game)), "");
  }

  void CloseAndExpectNothingLeft() {
    // The stage is closed before the counting, as its pieces, counts and bundles are in use until
    // then. Bundles are compared with those loaded before the test, not with none.
    harness.Close();
    EXPECT_EQ(BattleObjectPool::ObjectsInUse(), 0);
    EXPECT_EQ(CountView::LentCount(), 0);
    EXPECT_EQ(LoadedBundles(), bundlesBefore);
    ExpectNothingReported();
  }

  void Show(const RandomBattle& random) {
    const SampleBattle::Setup& setup = random.setup;
    SCOPED_TRACE(testing::Message() << "seed " << setup.seed << ", " << setup.player << " against " << setup.opponent);
    // seed / 2 pairs neighbours, so 8 and 9 give 0 and run at 30 frames a second, while 10 to 15
    // run at 4; odd and even seeds both get the fine steps that way. Seeds divisible by 7 are
    // built as PVP: of 1 to 7, the last one.
    harness.FrameSeconds = setup.seed / 2 % 4 == 0 ? 1 / 30.0f : 1 / 4.0f;
    battle = random.Start();
    ASSERT_TRUE(harness.Build(battle->Game, setup.seed % 7 == 0 ? GameMode::PVP : GameMode::QUEST));
    PlayAndCompare(*battle, random);
    CloseAndExpectNothingLeft();
  }

  // The first card of each skill that has not been shown, as a deck of SampleBattle.
  std::string CardsOfUnshownSkills() const {
    std::string ids;
    // known is a copy that also takes in the skills chosen here, so of two cards with the same new
    // skill the first is listed. If the primary skill is new, the secondary one is not looked at
    // and stays unknown, which may bring in a later card for it. With nothing left the list is
    // empty, and that ends the test's second loop.
    std::set<std::string> known = shownSkills;
    for (const CardDTO& row : ReadMasterTables(SourcePath("tests/support/master")).Cards) {
      const BattleCardPtr card = SampleMaster().Card(row.Id);
      const auto isNew = [&](const SkillDefPtr& skill) { return !skill->IsNull() && known.insert(skill->Id).second; };
      if (isNew(card->Skill_Primary) || isNew(card->Skill_Secondary)) ids += row.Id + ",";
    }
    return ids;
  }

  int actions = 0;
  std::set<std::string> shownSkills;           // their ids
  std::unique_ptr<SampleBattle> battle, next;  // they outlive the stage
  StageHarness harness;
  const std::set<std::string> bundlesBefore = LoadedBundles();
};
using SlowShownBattles = ShownBattleTest;

// SHOWN_BATTLES says how many, SHOWN_SEED the first. One in four runs at 30 frames a second, the others at 4. The
// skills that have not fired in these then get battles of their own.
TEST_F(SlowShownBattles, AreTheBattlesThatNobodySeesAndShowEverySampleSkill) {
  // With the defaults, seeds 1 to 7 play first and up to twelve more, 8 to 19, follow. Each end is
  // fixed in the loop's head, before seed moves.
  int seed = NumberFromEnvironment("SHOWN_SEED", 1);
  for (const int end = seed + NumberFromEnvironment("SHOWN_BATTLES", 7); seed < end; ++seed)
    Show(RandomBattle::Of(seed));
  for (const int end = seed + 12; seed < end && !CardsOfUnshownSkills().empty(); ++seed) {
    Show({SampleMaster(), {seed, CardsOfUnshownSkills(), CardsOfUnshownSkills()}});
  }
  EXPECT_EQ(CardsOfUnshownSkills(), "");
  RecordProperty("actions", actions);
}

TEST_F(ShownBattleTest, TheFirstBattleDrawsBothDecksIntoTwoAtlases) {
  harness.FrameSeconds = 0.25f;
  battle = std::make_unique<SampleBattle>(SampleMaster(), SampleBattle::Setup{});
  ASSERT_TRUE(harness.Build(battle->Game, GameMode::FIRST_PLAY));
  EXPECT_TRUE(PieceAtlas::IsPrepared());
  EXPECT_EQ(PieceAtlas::GetAtlasByName(AtlasName::ATLAS_3), nullptr);
  for (const auto& deck : {battle->Game.PlayersDeck, battle->Game.OpponentsDeck}) {
    for (const BattleCardPtr& card : deck->AllCards) EXPECT_TRUE(PieceAtlas::GetAddress(card->UqId).HasCell());
  }
  EXPECT_NE(PieceAtlasGenerator::GetRenderTextureCamera(AtlasName::ATLAS_2), nullptr);
  harness.Close();
  ExpectNothingReported();
}

TEST_F(SlowShownBattles, AreAsTheModelWhereRareThingsMeet) {
  // The cases hang on the seeds: a change to how RandomBattle::Of draws or chooses makes the same
  // seed a different battle. 33'348 takes its cards from the fourth folder there and 14'362 from
  // the second; the smaller seeds use the named decks.
  const std::pair<int, const char*> cases[] = {
      {504, "a damage cell defeats the placing side before its shots"},
      {1611, "so, and an enclosed piece has a clock"},
      {643, "a drain defeats a side that a chakra has just healed"},
      {33'348, "a sacrifice takes what a cell has just healed, too"},
      {14'362, "a stellar stream is frozen while its side's HP passes a border"},
  };
  for (const auto& [seed, what] : cases) {
    SCOPED_TRACE(what);
    Show(RandomBattle::Of(seed));
  }
}

TEST_F(ShownBattleTest, CanBeLeftAtAnyMoment) {
  harness.FrameSeconds = 0.1f;
  for (const float seconds : {0.1f, 0.4f, 1.0f, 7.0f, 16.0f, 33.0f}) {
    SCOPED_TRACE(seconds);
    // The cast turns the moments into the seeds 0, 0, 1, 7, 16 and 33.
    battle = RandomBattle::Of(static_cast<int>(seconds)).Start();
    StageSetup::Open(GameMode::QUEST);
    const auto play = [&] { return Hosted(battle->Play([](const BattleCard*) {})); };
    // The play is cut off after the given seconds, perhaps while the stage is still being built,
    // so its result is not checked. Lazy puts off the start of the battle until BuildAll is done.
    harness.Play(Routine2::Serial({StageSetup::BuildAll(battle->Game, {}), Routine2::Lazy(play)}), seconds);
    // The stage goes before the battle that its views show.
    StageSetup::Close();
    battle = nullptr;
    CloseAndExpectNothingLeft();
  }
}

TEST_F(ShownBattleTest, ScrollsOnToASecondRound) {
  harness.FrameSeconds = 0.25f;
  const SampleBattle::Setup second{3};  // its effects were made ready for all rounds
  battle = std::make_unique<SampleBattle>(SampleMaster(), SampleBattle::Setup{});
  next = std::make_unique<SampleBattle>(SampleMaster(), second);
  ASSERT_TRUE(harness.Build(battle->Game));
  PlayAndCompare(*battle, {SampleMaster(), {}});

  using namespace StageSetup;
  // Fetched before the new round sets up its own views, because ScrollStage needs the old board to
  // scroll away from.
  GameBoardView& previous = *GameBoardView::Instance();
  EndBattle();
  GameStart(next->Game);
  // ScrollStage stands in a Lazy so that it is called after the new views have been created, not
  // while this list is put together.
  ASSERT_TRUE(harness.Play(
      Routine2::Serial({InitializePools(), CreateBasicViewAndController({}),
                        Routine2::Lazy([&] { return ScrollStage(previous, true); }), LoadVoice(), CreateUI({}),
                        LoadGeneratives(), AtlasInitializeTask(), WarmupAssets_FirstPlayersTurn(),
                        Routine2::Func(ShowWorld), ShowOpeningPosition(true)}),
      60));
  PlayAndCompare(*next, {SampleMaster(), second});
  CloseAndExpectNothingLeft();
}

}  // namespace
}  // namespace game
