// The battles that lead a beginner, played with the game's own cards, decks and scripts.
#include <gtest/gtest.h>

#include <set>

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "game/battle/board/battle.h"
#include "game/battle/guide/battle_scenario.h"
#include "game/battle/guide/recommend_card.h"
#include "game/battle/guide/standard_moves.h"
#include "game/battle/guide/tutorial_panels.h"
#include "game/battle/setup/gimmic.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"
#include "tools/folders.h"

namespace game {
namespace {

// The master is read on the first call and then kept, so the tests share one constant instance and
// pay for loading the content once.
const ContentMaster& Master() {
  static const ContentMaster master(SourcePath("content/master"));
  return master;
}

JsonNode Resource(const std::string& name) {
  return JsonNode::Parse(engine::ReadFile(SourcePath("content/data/resources/jsons/" + name + ".json")));
}

// Wraps the cards as the single wave of an enemy, because the generator builds decks from waves,
// and takes the one list that comes back. The first card becomes the leader, so the array must not
// be empty. The hand is filled here too, so callers get a deck that is ready to play.
std::shared_ptr<BattleDeck> DeckOf(const JsonNode& cards) {
  const JsonNode wave = JsonNode::Object({{"deck_card", cards}});
  BattleCardList list = Master().Generator().CreateEnemyDecks(JsonNode::Array({wave})).front();
  // Copied out before the list is moved into the deck; afterwards the list can no longer be asked
  // for it.
  const std::string leader = list.front()->UqId;
  auto deck = std::make_shared<BattleDeck>(1, leader, std::move(list));
  deck->InitializeBackStage();
  return deck;
}

// The cards that a new player begins with, with any companion.
std::shared_ptr<BattleDeck> BeginnersDeck(std::string_view companion) {
  const JsonNode steps = JsonNode::Parse(engine::ReadFile(SourcePath("content/world/first_steps.json")));
  // The companion goes first because DeckOf makes the first card the leader.
  JsonNode cards = JsonNode::Array(
      {JsonNode::Object({{"card_id", companion}, {"level", 1}, {"skill1_level", 1}, {"skill2_level", 1}})});
  for (const JsonNode& id : steps["deck"].Items())
    cards.Add(JsonNode::Object({{"card_id", id.Value()}, {"level", 1}, {"skill1_level", 1}, {"skill2_level", 1}}));
  return DeckOf(cards);
}

std::shared_ptr<BattleDeck> Trainers() {
  JsonNode cards = JsonNode::Array();
  for (int i = 0; i < 16; ++i)
    cards.Add(JsonNode::Object({{"card_id", "c82"}, {"level", 1}, {"skill1_level", 1}, {"skill2_level", 1}}));
  return DeckOf(cards);
}

// The move of the script; a cell alone is for the card in that place of the hand. True while nobody has won.
bool PlayTurn(TestBattle& battle, GameMode mode, int place = 0) {
  // The draw comes before the script is asked, since the script may name a card that has only now
  // reached the hand.
  battle.Draw();
  const PlaceCommand move = BattleScenario::GetScenario(Resource("senario"), mode, battle.Game);
  const Region side = battle.Game.CurrentRegion();
  // A copy, so the iterator found in it stays valid while PutPiece changes the hand itself.
  const BattleCardList hand = battle.Game.GetDeckByRegion(side).BackStage.AllEntries();
  const auto named = std::ranges::find(hand, move.UqId, &BattleCard::UqId);
  // An empty UqId means that the script gives a cell alone. The iterator is then never
  // dereferenced, and the card at the given place is used, where at() throws if the hand is too
  // short.
  if (!move.UqId.empty() && named == hand.end()) throw std::invalid_argument("the hand lacks the script's card");
  battle.Game.PutPiece(side, move.UqId.empty() ? hand.at(place) : *named, {move.Col, move.Row}, TraverseContext::NORMAL,
                       0);
  return !battle.Game.UpdateBattleResult(true);
}

// The opponent has the first turn, so the first PlayTurn is his blow, which the player must feel
// and survive. The second is the player's answer and has to end the battle: PlayTurn returns false
// and the opponent stands at exactly 0.
TEST(GuidedBattles, TheFirstBattleIsWonWithTheHerosStrokeAndNotBefore) {
  TestBattle battle(
      TestBattle::Decks{DeckOf(Resource("firstplay_deck_player")), DeckOf(Resource("firstplay_deck_enemy"))});
  battle.Game.SetPlayerInitiative(false);
  battle.Game.SetDeckRegion();
  BattleScenario::SetupFirstPlay(battle.Game);
  Gimmic::SetupGimmicModels(battle.Game);

  EXPECT_TRUE(PlayTurn(battle, GameMode::FIRST_PLAY));
  EXPECT_GT(battle.Player().CurrentHP, 0);
  EXPECT_LT(battle.Player().CurrentHP, 6610);
  EXPECT_FALSE(PlayTurn(battle, GameMode::FIRST_PLAY));
  EXPECT_EQ(battle.Opponent().CurrentHP, 0);
}

TEST(GuidedBattles, TheLessonsWavesGoAsItsWordsSayWithEveryCompanion) {
  const JsonNode steps = JsonNode::Parse(engine::ReadFile(SourcePath("content/world/first_steps.json")));
  for (const JsonNode& companion : steps["companions"].Items()) {
    SCOPED_TRACE(companion.Value());
    for (const int wave : {1, 2}) {
      TestBattle battle(TestBattle::Decks{BeginnersDeck(companion.Value()), Trainers()});
      battle.Game.Battle->WaveID = wave;
      BattleScenario::SetUpHowToBattleSituation_PlayersDeck(battle.Player(), wave);
      BattleScenario::SetUpHowToBattleSituation_EnemysDeck(battle.Opponent(), wave);
      // Setting up the situation may move cards between hand and rest, but it must neither lose
      // nor add one.
      EXPECT_EQ(battle.Player().BackStage.AllEntries().size() + battle.Player().RestCards.size(), 16u);

      const int first = wave == 1 ? 1 : 2;  // the place in the hand that it speaks of
      // The player has the first and third of these turns, the opponent the second and fourth. In
      // wave 1 the places are 1, 0, 2, 0, in wave 2 they are 2, 0, 2, 0. None of the four turns
      // may decide the battle. A place counts only where the script names no card.
      for (const int place : {first, 0, 2, 0}) ASSERT_TRUE(PlayTurn(battle, GameMode::HOW_TO_BATTLE, place));
      battle.Draw();
      const std::vector<BattleCardPtr>& hand = battle.Player().BackStage.AllEntries();
      // After four turns the player is to move again, and the card that the lesson needs must lie
      // at this place: g407 at place 1 in wave 1, d001 at place 2 in wave 2.
      EXPECT_EQ(hand.at(wave == 1 ? 1 : 2)->Id, wave == 1 ? "g407" : "d001");
      // Wave 1 ends with the fifth turn, in which g407 is played from place 1. Wave 2 is not
      // played to its end here.
      if (wave == 1) {
        EXPECT_FALSE(PlayTurn(battle, GameMode::HOW_TO_BATTLE, 1));
      }
      EXPECT_GT(battle.Player().CurrentHP, 0);
    }
  }
}

TEST(GuidedBattles, AllMovesOfTheOpeningsAreLegal) {
  // Counts through the enum's values from 1, so an opening placed behind White_X would not be
  // tested.
  for (int type = 1; type <= static_cast<int>(StandardMovesType::White_X); ++type) {
    const StandardMovesScenario opening(static_cast<StandardMovesType>(type), "d5a-1");
    TestBattle battle;
    // The turn with 0 left still belongs to the opening; the loop ends at the first negative
    // count.
    for (int turn = 1; opening.TurnsLeft(turn) >= 0; ++turn) {
      SCOPED_TRACE("opening " + engine::NumberText(type) + ", turn " + engine::NumberText(turn));
      const auto theirs = opening.OpponentsMove(turn);
      // A turn without a move for the opponent is the learner's, and then the opening must require
      // a cell. If it has neither, the assertion below stops the test before the empty optional is
      // read.
      const std::optional<Location> cell = theirs ? theirs->PutPieceLocation : opening.RequiredCell(turn);
      ASSERT_TRUE(cell);
      const std::vector<Location> legal = battle.Board().PuttableCells(battle.Game.CurrentRegion());
      ASSERT_NE(std::ranges::find(legal, *cell), legal.end());
      // A plain card stands in for the opening's own, because the test is about cells. The card
      // that the opening names is merely looked up in the master, which must know it.
      battle.Put("plain", cell);
      if (theirs) {
        EXPECT_NO_THROW(Master().Card(theirs->CardId));
      }
    }
  }
}

// The number at the end of the stage decides what a wrong move costs: nothing in part 1, an alert
// in part 2, the game in part 3. A fourth part is refused with an exception, while an empty name
// for an opening gives Unknown without one.
TEST(GuidedBattles, OnlyTheTestOfAnOpeningIsLostByAWrongMove) {
  const auto part = [](const char* stage) { return StandardMovesScenario(StandardMovesType::Black_C, stage); };
  EXPECT_EQ(part("d5a-1").Punishment(), PunishmentType::NONE);
  EXPECT_EQ(part("d5a-2").Punishment(), PunishmentType::ALERT);
  EXPECT_EQ(part("d5a-3").Punishment(), PunishmentType::GAMEOVER);
  EXPECT_THROW(part("d5a-4"), std::invalid_argument);
  EXPECT_EQ(ToStandardMovesType("white_x"), StandardMovesType::White_X);
  EXPECT_EQ(ToStandardMovesType(""), StandardMovesType::Unknown);
}

TEST(GuidedBattles, RecommendedCardsComeIntoTheHandInTheirTurns) {
  RecommendCard recommended;
  // A row starts with a flag for the balloon, followed by the cards that would do. The rows serve
  // the player's own turns, so they answer to turns 1, 3 and 5.
  recommended.Initialize(JsonNode::Parse(R"([["1", "g407", "g007"], ["1", "d001"], ["0", "g607"]])"));
  const std::shared_ptr<BattleDeck> deck = BeginnersDeck("g714");
  const BattleCardList sorted = recommended.Sort(deck->AllCards);
  ASSERT_EQ(sorted.size(), 16u);
  // The set holds pointers, so 16 of them prove that sorting neither dropped a card nor used one
  // twice.
  EXPECT_EQ(std::set(sorted.begin(), sorted.end()).size(), 16u);
  EXPECT_EQ(sorted[0]->Id, "g714");
  EXPECT_EQ(sorted[1]->Id, "g007");  // the first of the two in the deck
  // Places 0 to 3 make up the first hand, so d001 at place 4 is the next card drawn and g607 at
  // place 5 the one after it.
  EXPECT_EQ(sorted[4]->Id, "d001");
  EXPECT_EQ(sorted[5]->Id, "g607");

  // Built straight from the sorted list to keep its order. The hand must be filled before a
  // balloon is looked for, as the search covers drawn cards only.
  BattleDeck ready(1, sorted[0]->UqId, sorted);
  ready.InitializeBackStage();
  ASSERT_TRUE(recommended.FindForBalloon(ready, 1));
  EXPECT_EQ(recommended.FindForBalloon(ready, 1)->Id, "g407");  // it lies behind the other
  EXPECT_FALSE(recommended.FindForBalloon(ready, 3));           // it has not been drawn
  EXPECT_FALSE(recommended.FindForBalloon(ready, 5));           // the last has no balloon
}

TEST(GuidedBattles, EachPanelOfAWaveIsShownOnceAtItsStep) {
  TutorialPanelScenario panels;
  // The array is indexed by wave, counted from 1: wave 1 has nothing and wave 2 has three panels.
  // The unknown pattern must not make Initialize fail.
  panels.Initialize(JsonNode::Parse(R"([{}, {"lose_hint_text": "corners", "tutorial_panel": [
      {"pattern": "before", "title": "a", "text": "b", "char_index": 2},
      {"pattern": "afterTrap", "title": "c", "tutorial_id": "d"}, {"pattern": "unheard of"}]}])"));
  EXPECT_FALSE(panels.FindTutorialPanel(1, Step::S2K, 2));
  // Wave and step are right here, but the panel asks for 2 as its last value, not 1.
  EXPECT_FALSE(panels.FindTutorialPanel(2, Step::S2K, 1));
  const std::optional<TutorialVO> first = panels.FindTutorialPanel(2, Step::S2K, 2);
  ASSERT_TRUE(first);
  // Finding a panel does not use it up; the caller has to remove it, or it would be found again.
  panels.Remove(2, *first);
  EXPECT_FALSE(panels.FindTutorialPanel(2, Step::S2K, 2));
  EXPECT_EQ(panels.FindTutorialPanel(2, Step::S5D, 0).value().TutorialId, "d");
  // The hint for a defeat is no entry of the panel list; its text becomes the body of a panel made
  // for that occasion.
  EXPECT_EQ(panels.FindTutorialPanel(2, TutorialExecTiming::LOSE).value().Body, "corners");
  // A wave beyond the end of the array has no panel and raises no error.
  EXPECT_FALSE(panels.FindTutorialPanel(3, Step::S5D, 0));
}

}  // namespace
}  // namespace game
