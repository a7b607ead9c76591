// The families of effects: their looks, their icons, the counters beside the HUDs, the hints and the roulette.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/draw/input.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/definitions/cards/card.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/shows/combo_hints.h"
#include "game/stage/shows/confusion.h"
#include "game/stage/shows/desire.h"
#include "game/stage/shows/hand_effects.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/skill_looks.h"
#include "game/stage/shows/status_presentation.h"
#include "game/stage/shows/token_counter.h"
#include "game/ui/widgets/texts/count_animation.h"
#include "tests/game/battle/steps/rare_skills.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/support/sample_master.h"
#include "tools/gallery/sample_battle.h"

namespace game {
namespace {

using gallery::SampleBattle;

// The master is loaded on the first call and kept until the program ends, so the reference stays
// valid for each battle in each test that is given it.
const ContentMaster& RareCards() {
  static const ContentMaster master(SourcePath("tests/game/stage/master"));
  return master;
}

// A crash report fails a test even when all its expectations hold, because the destructor turns
// the reports into failures. The harness is a member and so is built before the constructor's body
// runs: reports from its start are cleared and don't count against the test.
struct ShowsTest : testing::Test {
  ShowsTest() { ClearCrashReports(); }
  ~ShowsTest() override {
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  // Replaces the battle, which destroys the one before it. A test that calls this twice must close
  // the harness in between, or the open stage would be left with a game that is gone. A build that
  // fails is noted, but the test goes on.
  GameMaster& Stage(SampleBattle::Setup setup, const ContentMaster& master = SampleMaster()) {
    battle = std::make_unique<SampleBattle>(master, setup);
    EXPECT_TRUE(harness.Build(battle->Game));
    return battle->Game;
  }

  // A turn of the side that is to move, on its first legal cell.
  void Draw() { ASSERT_TRUE(harness.Play(battle->Game.Draw(battle->Game.CurrentRegion(), TraverseContext::NORMAL))); }
  // Takes the first card of the back stage and the first puttable cell. Both lists must have an
  // entry, since front() of an empty one is undefined, so a Draw() comes before it. A failed
  // ASSERT leaves only this helper, not the test that called it.
  void Put() {
    GameMaster& game = battle->Game;
    const Region side = game.CurrentRegion();
    ASSERT_TRUE(harness.Play(game.PutPiece(side, game.GetBackStage(side).AllEntries().front(),
                                           game.Board().PuttableCells(side).front(), TraverseContext::NORMAL, 0)));
  }

  // PICTURES=FOLDER keeps what is seen.
  static void Look(const std::string& name) {
    // Without the variable nothing is drawn or saved, so a test must not count on Look() to draw a
    // frame for it.
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    GameScreen().Draw();
    GameScreen().Capture()->SavePng(std::string(folder) + "/" + name + ".png");
  }

  // Empty while the counter is hidden.
  static std::string TextsOf(std::string_view counterName, bool isPlayer, int count) {
    // Counters are matched by the start of their names, and a space follows each text: slots
    // showing 2 and 0 give "2 0 ". The count must not exceed the slots that the counter has.
    std::string texts;
    for (TokenCounter* counter : UIView::GetUI(isPlayer)->Object().GetComponentsInChildren<TokenCounter>()) {
      if (!counter->Object().name.starts_with(counterName) || !counter->IsVisible()) continue;
      for (int i = 0; i < count; ++i) texts += counter->Slot<CanvasText>(i).text + " ";
    }
    return texts;
  }

  std::unique_ptr<SampleBattle> battle;  // it outlives the stage
  // Keep this below the battle. Members are destroyed in reverse order, so the harness closes its
  // stage while the game that the stage shows still exists.
  StageHarness harness;
};

// Gathers skill ids from a fixed list and from the primary skills of six sample decks, then asks
// the mapper for the effects of each and looks these up in the particle bundle. A wrong name fails
// here with its skill, without a battle that happens to use it.
TEST_F(ShowsTest, EverySkillAndCellHasLooksThatAreDescribed) {
  ASSERT_TRUE(harness.Play(SkillAssetMapper::Initialize()));
  std::vector<std::string> ids = Split(
      "RH_S RE_S DB_GAIN DB_CONSUME HL_A1 DMG_S1 TB_A1 SSN_S_HL SSN_S_FB SSN_S_ATK SSN_S_THDR "
      "GOD_CELL DEMON_CELL DRAGON_CELL CHARA_BUFF_CELL HL_CELL SAVOID_CELL FW_S_CELL FW_M_CELL FW_L_CELL POINT_CELL",
      " ");
  for (const char* deck : {"player", "fighters", "tricksters", "keepers", "seasons", "stars"}) {
    const SampleBattle sample(SampleMaster(), {1, deck});
    for (const BattleCardPtr& card : sample.Game.PlayersDeck->AllCards) ids.push_back(card->Skill_Primary->Id);
  }
  // The bundle is asked for by GetLoadFinishedAssetBundle, so the steps that load it have to be
  // played to their end first.
  const auto held = AssetBundleManager::HoldAll({"battleparticle/battleparticle"});
  ASSERT_TRUE(harness.Play(held));
  const auto bundle = AssetBundleManager::GetLoadFinishedAssetBundle("battleparticle/battleparticle");
  for (const std::string& id : ids) {
    for (const SkillAssetType type : {SkillAssetType::INVOKE_EFFECT, SkillAssetType::BOARD_EFFECT}) {
      // One asset id can name several effects joined by "#": "A#B" is checked as A and as B. The
      // word "null" means no effect and is passed over.
      for (const std::string& effect : Split(SkillAssetMapper::GetSkillAssetId(id, type), "#")) {
        if (effect == "null") continue;
        // B_FW is looked up as B_FW_Red; the other effects must be in the bundle under the very
        // name that the mapper gives.
        EXPECT_TRUE(bundle->Contains(effect == "B_FW" ? "B_FW_Red" : effect)) << effect << " of " << id;
      }
    }
  }
}

TEST_F(ShowsTest, StatusIconsStandOnTheSideThatTheSkillConcerns) {
  enum Side { NONE, OWN, OTHER };
  const std::tuple<const char*, Side, bool> cases[] = {
      // and whether the other player sees it
      {"c03", OTHER, true},  // a poison that stays
      {"c05", OWN, true},    // a protection
      {"c06", OTHER, true},  // a curse
      {"c09", NONE, false},  // damage that is dealt once
      {"c18", OWN, false},   // a trap
      {"c28", OTHER, true},  // a confusion
  };
  for (const auto& [card, side, isPublic] : cases) {
    SCOPED_TRACE(card);
    const SampleBattle sample(SampleMaster(), {1, std::string(card) + ",c01"});
    // The card under test comes first in the deck and is read back as its leader, so the skill is
    // that of the card and not of c01.
    const SkillPtr skill = SkillFactory::Create(sample.Game.PlayersDeck->Leader->Skill_Primary);
    const Region own = sample.Game.PlayersRegion(), other = sample.Game.OpponentsRegion();
    // The same skill is asked about twice, with the region of its owner and with that of the other
    // player. The trap c18 shows the difference: its owner gets an icon, the other player none.
    EXPECT_EQ(StatusIconPresentation::IsRequiredStatusIcon(skill.get(), own, false), side != NONE);
    EXPECT_EQ(StatusIconPresentation::IsRequiredStatusIcon(skill.get(), other, false), isPublic);
    // A skill without an icon has no side to stand on, so its target region is left unchecked.
    if (side == NONE) continue;
    EXPECT_EQ(StatusIconPresentation::DetermineTargetRegion(*skill, own), side == OWN ? own : other);
  }
}

TEST_F(ShowsTest, CountersFollowWhatEachSideGathers) {
  // Longer frames make a battle cheap to play: a second takes 4 frames instead of 30, and the 1800
  // seconds that Play() allows by default end after 7200 frames.
  harness.FrameSeconds = 0.25f;
  const GameMaster& game = Stage({1, "c57,c52,c53,c58", "c63,c52,c64"});
  const RegistryFacade& registries = game.Model().Registries;
  // A counter may be hidden while all its numbers are zero: for {0, 0} both "" and "0 0 " pass,
  // but {2, 0} must read "2 0 ". The list must not be empty, as std::max needs an element.
  const auto expect = [](const std::string& shown, std::initializer_list<int> numbers) {
    std::string wanted;
    for (const int number : numbers) wanted += std::to_string(number) + " ";
    if (!shown.empty() || std::max(numbers) > 0) {
      EXPECT_EQ(shown, wanted);
    }
  };
  ASSERT_TRUE(harness.Play(battle->Play([](const BattleCard*) {})));
  harness.Wait(2);
  // Reads the registries anew at each call and compares them with the texts on both sides, so it
  // serves for the played stage and for the restored one.
  const auto expectAll = [&] {
    for (const bool isPlayer : {true, false}) {
      const Region side = isPlayer ? game.PlayersRegion() : game.OpponentsRegion();
      const auto senki = [&](Senki kind) { return registries.SenkiRegistry.GetSenki(side, kind); };
      const auto element = [&](ElementalZoneType kind) {
        return Count(registries.ElementalZoneService.AcuiredElement(side), kind);
      };
      expect(TextsOf("Mana", isPlayer, 2), {registries.ManaRegistry.Count(side, ManaColor::White),
                                            registries.ManaRegistry.Count(side, ManaColor::Black)});
      expect(TextsOf("Senki", isPlayer, 4),
             {senki(Senki::Flower), senki(Senki::Bird), senki(Senki::Wind), senki(Senki::Moon)});
      expect(TextsOf("Element", isPlayer, 3),
             {element(ElementalZoneType::Ao), element(ElementalZoneType::Aka), element(ElementalZoneType::Midori)});
    }
    // A hidden counter passes the comparison when its numbers are zero. These two lines make sure
    // that the battle did gather something and that the test doesn't pass on empty counters alone.
    EXPECT_NE(TextsOf("Senki", true, 4), "");
    EXPECT_NE(TextsOf("Element", false, 3), "");
  };
  expectAll();

  SCOPED_TRACE("restored");
  SideCounters::ClearView();
  ASSERT_TRUE(harness.Play(SideCounters::Initialize(SkillUIKnowledge::Of(*game.PlayersDeck, *game.OpponentsDeck))));
  // The counters must be empty at this point. Otherwise the last check could pass on texts left
  // from the battle instead of those that the recovery sets.
  EXPECT_EQ(TextsOf("Senki", true, 4), "");
  // Only the player's region is handed over, yet expectAll() then looks at both sides, so this one
  // call has to bring back the opponent's counters too.
  ASSERT_TRUE(harness.Play(SideCounters::RecoveryPresentation(game.PlayersRegion(), registries)));
  expectAll();
}

// A bar that differs from its deck after an action is reported.
TEST_F(ShowsTest, NumbersOfRareSkillsAddUpToWhatTheRulesDeal) {
  harness.FrameSeconds = 0.25f;
  const std::tuple<const ContentMaster&, const char*, const char*> battles[] = {
      {RareCards(), "DMG_S1,PS_S1,HL_S1,PS_S2,CNVHL_S1", "CTR_S1,CTR_T1,HL_T1,UND_S1,HL_S2,CTR_T2"},
      {RareCards(), "EH_S1,TB_S1,CNVTB_S1,TB_S2,FB_S1", "EH_S2,PS_S3,CNVPS_S1,CNVFW_S1,HL_S3"},
      {RareCards(), "HL_S4,DMG_S2,HL_S4", "DMG_S2,HL_S4"},
      {RareSkillBattle::Master(), "REHL_S1,PS_A1,TB_A1,WAV_A1,TBBOC_S1", "RHDMG_S1,HL_A1,FB_A1,CTR_S2,CTR_S4,HL_S5"},
  };
  for (const auto& [master, player, opponent] : battles) {
    Stage({1, player, opponent}, master);
    // No numbers are compared here, only that the battle ends in time. A bar that is off arrives
    // as a crash report, which the fixture turns into a failure when the test is over.
    EXPECT_TRUE(harness.Play(battle->Play([](const BattleCard*) {}))) << player;
    // The next Stage() destroys this battle, so the stage must be closed before the loop goes on.
    harness.Close();
  }
}

TEST_F(ShowsTest, DesiresUnfoldWhileAFingerRestsOnTheirButton) {
  harness.FrameSeconds = 0.25f;
  Stage({1, "HL_S3,HL_S3", "HL_S3,HL_S3"}, RareCards());
  for (int turn = 0; turn < 5; ++turn) Draw(), Put();
  // The desire panel is found by its place, as the last child of the HUD's Body. A part added
  // behind it would make this lookup find the wrong object or none.
  const auto partOf = [](bool isPlayer, const char* name) -> SceneObject& {
    return *UIView::GetUI(isPlayer)->Object().Find("Body")->Children().back()->Find(name);
  };
  // The point is worked out when the event is fed, so the node is hit where it stands now. The
  // second of waiting gives the stage 4 frames to react before anything is checked.
  const auto touch = [&](WindowEvent::Kind kind, SceneObject& node) {
    const Vector2 at = ScreenPointOf(node);
    GameInput().Feed({kind, 0, at.x, at.y, ""});
    harness.Wait(1);
  };
  SceneObject &own = partOf(true, "Entries"), &other = partOf(false, "Entries");
  ASSERT_FALSE(own.Children().empty());
  EXPECT_FALSE(own.ActiveSelf());

  harness.Wait(1);
  GameScreen().Draw();
  touch(WindowEvent::Kind::TOUCH_BEGAN, partOf(true, "Button"));
  // One finger on the player's own button opens the lists of both sides.
  EXPECT_TRUE(own.ActiveSelf() && other.ActiveSelf());
  Look("desires");
  EXPECT_TRUE(std::ranges::any_of(own.Children(), [](SceneObject* entry) {
    return entry->Children().back()->name.starts_with("DSR_UI_BRD_Poison");
  }));
  // The finger slides from the button to an entry without being lifted: the lists stay in use and
  // the details of that entry appear. Lifting it then closes the details and both lists.
  touch(WindowEvent::Kind::TOUCH_MOVED, *own.Children().front());
  EXPECT_TRUE(CharaDetailView::IsShow());
  touch(WindowEvent::Kind::TOUCH_ENDED, *own.Children().front());
  EXPECT_FALSE(own.ActiveSelf() || other.ActiveSelf() || CharaDetailView::IsShow());

  SCOPED_TRACE("the finger slides onto the hand");
  touch(WindowEvent::Kind::TOUCH_BEGAN, partOf(true, "Button"));
  ASSERT_TRUE(own.ActiveSelf());
  // Over a piece of the hand the lists close although no TOUCH_ENDED was sent, so it is the move
  // itself that has to fold them.
  touch(WindowEvent::Kind::TOUCH_MOVED, UIView::GetUI(true)->GetPieces().front()->Object());
  EXPECT_FALSE(own.ActiveSelf() || other.ActiveSelf());
}

TEST_F(ShowsTest, PreviewsFillTheDesireListsUpToSixteenAndGiveTheirClocksBack) {
  harness.FrameSeconds = 0.25f;
  const GameMaster& game = Stage({1, "HL_S3,HL_S3", "HL_S3,HL_S3"}, RareCards());
  const SceneObject& entries = *UIView::GetUI(true)->Object().Find("Body")->Children().back()->Find("Entries");
  // Clocks already lent by the stage are counted first, so that the later checks measure only what
  // the previews take and give back.
  const int clocks = CountView::LentCount();
  // Seventeen are added to a list that holds sixteen, so the last one meets the limit. The second
  // argument runs from 100 down to 84.
  for (int i = 0; i < 17; ++i) DesirePresentation::AddPiece_ForTest(*game.PlayersDeck->Leader, 100 - i);
  harness.Wait(1);
  EXPECT_EQ(entries.Children().size(), 16u);
  EXPECT_EQ(CountView::LentCount(), clocks + 2) << "one on each side is fulfilled";

  DesirePresentation::RemovePiece_ForTest();
  harness.Wait(1);
  EXPECT_EQ(entries.Children().size(), 15u);
  // Taking one preview away leaves 15 entries, and the number of lent clocks is back at the one
  // measured before. A clock kept here would be lost to whoever borrows next.
  EXPECT_EQ(CountView::LentCount(), clocks);
  EXPECT_TRUE(DesirePresentation::IsHadAnyPiece(false));
  DesirePresentation::RemoveAllPiece_ForTest();
  EXPECT_FALSE(DesirePresentation::IsHadAnyPiece(true) || DesirePresentation::IsHadAnyPiece(false));
}

TEST_F(ShowsTest, ChargesFlashTheirValuesOnTheHand) {
  harness.FrameSeconds = 0.25f;
  const GameMaster& game = Stage({1, "HL_S1,BF_S2,DMG_S3,HL_S1", "HL_S1,HL_S1"}, RareCards());
  // Gives "" while the label is inactive, otherwise its text, with " max" added when the
  // animator's flag is set. The cast holds only as long as the pieces of the hand are PieceViews.
  const auto shown = [&](std::size_t card) -> std::string {
    IBackStagePiece* piece = UIView::GetUI(true)->GetBackStagePieceByUqID(game.PlayersDeck->AllCards[card]->UqId);
    const SceneObject& label = static_cast<PieceView*>(piece)->ChargeValue().Object();
    if (!label.ActiveSelf()) return "";
    return label.GetComponent<CanvasText>()->text + (piece->GetAnimator().GetBool("isChargeMax") ? " max" : "");
  };
  const auto flash = [&](const std::string& buff, const std::string& damage, bool isMax) {
    // The wait lets an earlier flash run out. Without it the second call could read the text that
    // the first one left.
    harness.Wait(2);
    EXPECT_EQ(shown(1), "");
    ChargePresentation::ShowValue(game.PlayersDeck->AllCards[1]->UqId, false);
    ChargePresentation::ShowValue(game.PlayersDeck->AllCards[2]->UqId, false);
    // Half a second is 2 frames here: late enough for the labels to have come up, and early enough
    // that they haven't gone again.
    harness.Wait(0.5f);
    Look("charge" + damage);
    EXPECT_TRUE(Contains(shown(1), buff) && shown(1).ends_with("max") == isMax) << shown(1);
    EXPECT_TRUE(Contains(shown(2), damage) && !shown(2).ends_with("max")) << shown(2);
  };
  Draw();
  flash("1.1", "100", false);
  Put(), Draw(), Put(), Draw();
  // Two pieces and two draws after the first look, the buff has risen from 1.1 to 1.3 and reached
  // its maximum, and the damage from 100 to 150 without reaching one.
  flash("1.3", "150", true);
}

TEST_F(ShowsTest, AHazeLiesOverTheUndeadSideUntilTheSkillEnds) {
  harness.FrameSeconds = 0.25f;
  GameMaster& game = Stage({1, "UND_S1,UND_S1", "UND_S1,UND_S1"}, RareCards());
  // Hazes are counted by the start of their names among the direct children of a side's HUD body,
  // so a renamed or more deeply nested haze would count as none.
  const auto hazes = [](bool isPlayer) {
    return std::ranges::count_if(Props::HudBody(isPlayer).Children(),
                                 [](SceneObject* part) { return part->name.starts_with("undead"); });
  };
  Draw(), Put(), Draw();
  EXPECT_EQ(std::pair(hazes(true), hazes(false)), std::pair(0L, 1L));
  Put(), Draw();
  harness.Wait(1);
  Look("undead");
  EXPECT_EQ(std::pair(hazes(true), hazes(false)), std::pair(1L, 1L));

  // Killing the skills changes only the model. The pass gives the stage an action to play, in
  // which the hazes can be taken away, and one more frame runs before they are counted.
  for (const SkillPtr& skill : game.TStateMachine().AllSkills) game.Model().SkillActivityRegistry.Kill(*skill);
  ASSERT_TRUE(harness.Play(game.Pass(TraverseContext::NORMAL)));
  harness.Frame();
  EXPECT_EQ(hazes(true) + hazes(false), 0);
}

TEST_F(ShowsTest, HintsColourTheCellsAndEndWithTheirTurn) {
  GameMaster& game = Stage({1, "c09,c10"});
  ASSERT_TRUE(harness.Play(game.Draw(game.CurrentRegion(), TraverseContext::NORMAL)));
  const BattleCardList hand = game.PlayersDeck->BackStage.AllEntries();
  const GameBoardCellView& cell = *GameBoardView::CellAt(game.Board().PuttableCells(game.PlayersRegion()).front());
  // Before Initialize() even a cell that the rules allow is refused, so the later true comes from
  // the hints and not from the board.
  EXPECT_FALSE(ComboablePresentation::CanPutPiece(cell));

  ComboablePresentation::Initialize(game, hand);
  ComboablePresentation::HighlightPuttableCells();
  EXPECT_EQ(cell.CurrentHighlight(), CellHighlight::FLAT);
  ComboablePresentation::UpdateCellColor(hand[1], true);
  // The colour is worked out by a worker, so the test waits for it and then runs a frame before it
  // reads the highlight. Reading at once could still find FLAT.
  ASSERT_TRUE(harness.Play(ComboablePresentation::WaitWorker()));
  harness.Frame();
  EXPECT_EQ(cell.CurrentHighlight(), CellHighlight::BLINK_ORANGE);
  EXPECT_TRUE(ComboablePresentation::CanPutPiece(cell));
  EXPECT_FALSE(ComboablePresentation::CanPutPiece(*GameBoardView::CellAt({0, 0})));

  // Dispose() follows at once, while this update may still be under way. A late result must not
  // colour the cell again, hence the wait of about 6 frames before the check.
  ComboablePresentation::UpdateCellColor(hand[0], true);
  ComboablePresentation::Dispose(true);
  harness.Wait(0.2f);
  EXPECT_EQ(cell.CurrentHighlight(), CellHighlight::UNKNOWN);
}

TEST_F(ShowsTest, TheRouletteNeedsNoArtAndRestsOnTheChosenCell) {
  const GameMaster& game = Stage({});  // no card of these decks confuses
  const BattleCardList& hand = game.PlayersDeck->BackStage.AllEntries();
  const std::vector<Location> cells = game.Board().PuttableCells(game.PlayersRegion());
  // The card is entered as confused by hand, which is what lets Update() start a roulette for it;
  // hand[1] is never entered.
  game.Model().Registries.ConfusionRegistry.Register(hand[0]->UqId);
  const auto marked = [] {
    return SelectedCellPresentation::Marker()->GetComponentInParent<GameBoardCellView>()->Location();
  };

  ConfusePresentation::Update(hand[0]->UqId);
  std::set<int> visited;
  // Thirty frames of 1/30 second give the marker one second to go round. The set drops repeats, so
  // equal sizes mean that it stood on as many different cells as there are puttable ones.
  for (int frame = 0; frame < 30; ++frame, harness.Frame()) visited.insert(marked().Index());
  EXPECT_EQ(visited.size(), cells.size());
  // The third cell is chosen, so the board must offer at least three.
  ASSERT_TRUE(harness.Play(ConfusePresentation::FixRoulette(cells[2])));
  harness.Wait(1);
  EXPECT_EQ(marked(), cells[2]);
  EXPECT_FALSE(ConfusePresentation::IsDoingRoulette());

  ConfusePresentation::Update(hand[0]->UqId);
  // Moving on to a card that isn't confused has to stop the roulette that the line before started.
  ConfusePresentation::Update(hand[1]->UqId);
  EXPECT_FALSE(ConfusePresentation::IsDoingRoulette());
}

}  // namespace
}  // namespace game
