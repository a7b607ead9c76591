/*
 * Sets up battles that run the same way each time, and plays turns in them. Each way to construct
 * a TestBattle ends in the one that takes two finished decks, which starts the battle, hands the
 * decks to the GameMaster and gives the player the first move. Draw, Put and Pass then act for the
 * side whose turn it is. Random turns take their choices from the caller's generator, so its state
 * decides the course of play.
 */
#include "tests/support/battle_fixture.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/number_text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"

namespace game {
namespace {

constexpr TraverseContext CONTEXT = TraverseContext::NORMAL;

// Fills the deck to 16 in the order given; ids beyond that are ignored. {"c09", "c03"} with prefix
// "p" gives c09 as p01, c03 as p02, and plain cards as p03 to p16.
BattleCardList Cards(const TestBattle::CardIds& ids, const std::string& prefix) {
  BattleCardList cards;
  while (cards.size() < 16) {
    const std::string uqId = prefix + NumberText(cards.size() + 1, 2);
    const bool isNamed = cards.size() < ids.size();
    cards.push_back(SampleMaster().Card(isNamed ? ids[cards.size()] : "c01", uqId));
    if (isNamed) continue;
    // Put looks for cards by Id, so a filler must not answer to "c01".
    cards.back()->Id = "plain";
    cards.back()->Override_Skill(NullSkillDef::Instance(), NullSkillDef::Instance());
  }
  return cards;
}

std::shared_ptr<BattleDeck> Deck(BattleCardList cards, std::optional<int> shuffle) {
  // Read first, since the next line moves the cards away.
  const std::string leader = cards.front()->UqId;
  auto deck = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  // The generator lives in the lambda and advances with each call, so the same number gives the
  // same order.
  if (shuffle) deck->Shuffle(nullptr, [random = LegacyRandom(*shuffle)]() mutable { return random.Next(); });
  deck->InitializeBackStage();
  return deck;
}

std::shared_ptr<Battle> StartedBattle() {
  auto battle = std::make_shared<Battle>();
  battle->Start("1", true);
  return battle;
}

std::shared_ptr<const IBattleConstant> Constant() {
  static const BattleEnvironment environment;
  return std::make_shared<StandardBattleConstant>(environment);
}

}  // namespace

TestBattle::TestBattle(const CardIds& player, const CardIds& opponent, const GameBoardModel& board)
    : TestBattle(Decks{Deck(Cards(player, "p"), {}), Deck(Cards(opponent, "e"), {})}, board) {}

// The opponent's deck takes the next number, 6 if the player's takes 5, so the two are not
// shuffled alike.
TestBattle::TestBattle(SampleDecks decks, const GameBoardModel& board)
    : TestBattle(Decks{Deck(SampleMaster().Deck(decks.Player), decks.Shuffle),
                       Deck(SampleMaster().Deck(decks.Opponent), decks.Shuffle + 1)},
                 board) {}

// Records is given Clock, and Game is given Records, so the members must stay declared in that
// order.
TestBattle::TestBattle(Decks decks, const GameBoardModel& board)
    : Records(std::make_shared<BattleRecords>("15.2.0", Clock)),
      Game(StartedBattle(), {Constant(), Records, nullptr, nullptr}) {
  Game.Initialize(std::move(decks.Player), std::move(decks.Opponent), board);
  Game.SetPlayerInitiative(true);
  Game.SetDeckRegion();
}

void TestBattle::Draw() {
  if (!Game.IsAlreadyDrawnThisTurn()) Game.Draw(Game.CurrentRegion(), CONTEXT);
}

// Takes the first card in hand with this id and throws if there is none, by then having drawn.
// Without a place, at(0) throws if no cell is legal.
void TestBattle::Put(std::string_view cardId, std::optional<Location> at) {
  Draw();
  const Region region = Game.CurrentRegion();
  const BattleCardList& hand = Game.GetDeckByRegion(region).BackStage.AllEntries();
  const auto card = std::ranges::find(hand, cardId, &ICard::Id);
  if (card == hand.end()) throw std::invalid_argument("the hand has no " + std::string(cardId));
  Game.PutPiece(region, BattleCardPtr(*card), at ? *at : Board().PuttableCells(region).at(0), CONTEXT, 0);
}

void TestBattle::Pass() {
  Game.Pass(CONTEXT);
}

bool PlayRandomTurn(GameMaster& battle, LegacyRandom& random, const std::function<void(const Routine2Ptr&)>& show) {
  const auto act = [&](const Routine2Ptr& routine) {
    if (show) show(routine);
  };
  if (battle.Battle->HasResult()) return false;
  const Region region = battle.CurrentRegion();
  const auto pick = [&](const auto& list) { return list[random.Next(static_cast<int>(list.size()))]; };
  // A side that cannot place or has an empty deck passes without drawing.
  if (battle.Board().HasPuttableCell(region) && !battle.GetDeckByRegion(region).IsEmpty()) {
    if (!battle.IsAlreadyDrawnThisTurn()) act(battle.Draw(region, CONTEXT));
    // The draw itself may decide the battle, so this comes before any placement. Cells and hand
    // are read after it, to include what it changed.
    if (battle.UpdateBattleResult(true)) return false;
    const std::vector<Location> cells = battle.Board().PuttableCells(region);
    const BattleCardList hand =
        battle.GetDeckByRegion(region).BackStage.Entries(battle.Model().SkillActivityRegistry, region);
    if (!cells.empty() && !hand.empty()) {
      act(battle.PutPiece(region, pick(hand), pick(cells), CONTEXT, 0));
      return !battle.UpdateBattleResult(true);
    }
  }
  act(battle.Pass(CONTEXT));
  return !battle.UpdateBattleResult(true);
}

}  // namespace game
