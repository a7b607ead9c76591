/*
 * Plays a battle by itself, with random moves for both sides, from its setup to its end. The
 * constructor builds two decks and prepares the game; Play then yields one PlayTurn after another
 * until a turn sets IsOver. Shuffles, first move and choices all come from the setup's seed, so
 * the order in which random numbers are drawn is part of the result. A battle that is also on the
 * stage gets extra steps for showing it, while the moves are chosen in the same way.
 */
#include "tools/gallery/sample_battle.h"

#include <sstream>

#include "engine/base/number_text.h"
#include "engine/base/snapshot.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_setup.h"

namespace gallery {

using namespace game;

namespace {

std::shared_ptr<BattleDeck> DeckOf(const ContentMaster& master, const std::string& name, const std::string& prefix,
                                   int seed) {
  const bool isList = name.find(',') != std::string::npos;
  BattleCardList cards = isList ? BattleCardList() : master.Deck(name);
  // A name with a comma is a list of card ids, repeated until there are 16: three ids end with the
  // first one again. A single card is written with a comma after it. The prefix and running number
  // keep every copy's id distinct.
  while (isList && cards.size() < 16) {
    std::istringstream ids(name);
    for (std::string id; cards.size() < 16 && std::getline(ids, id, ',');) {
      cards.push_back(master.Card(id, prefix + NumberText(cards.size() + 1, 2)));
    }
  }
  // Read before the cards are moved away in the next line. The deck must not be empty, as its
  // first card is the leader.
  const std::string leader = cards.front()->UqId;
  auto deck = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  // A list keeps the order it was written in. InitializeBackStage comes after the shuffle so that
  // it works on the final order.
  if (!isList) deck->Shuffle(nullptr, [random = LegacyRandom(seed)]() mutable { return random.Next(); });
  deck->InitializeBackStage();
  return deck;
}

// One environment, made on the first call and kept until the program ends, so it outlives every
// battle that uses it.
const BattleEnvironment& Environment() {
  static const BattleEnvironment environment;
  return environment;
}

}  // namespace

SampleBattle::SampleBattle(const ContentMaster& master, const Setup& setup)
    : Records(std::make_shared<BattleRecords>("1.0.0", Clock)),
      Game(std::make_shared<Battle>(),
           {std::make_shared<StandardBattleConstant>(Environment()), Records, nullptr, nullptr}),
      random_(setup.seed) {
  Game.Battle->Start("1", true);
  // The second deck gets the next seed, so two equal decks are still shuffled differently.
  Game.Initialize(DeckOf(master, setup.player, "p", setup.seed), DeckOf(master, setup.opponent, "e", setup.seed + 1),
                  setup.board);
  Game.SetPlayerInitiative(setup.seed % 2 != 0);
  Game.SetDeckRegion();
  Game.OnPreparePvEBattle({});
}

// Carries on an interrupted battle from a snapshot and not by copying members. Records and
// services are shared with the first one, and random_ goes on from the same state, so the choices
// continue where they stopped.
SampleBattle::SampleBattle(const SampleBattle& interrupted)
    : Records(interrupted.Records), Game(nullptr, interrupted.Game.services()), random_(interrupted.random_) {
  ReadSnapshot(WriteSnapshot(interrupted.Game, GameMaster::StoredTypes()), Game, GameMaster::StoredTypes());
}

Steps SampleBattle::Play(std::function<void(const BattleCard*)> acted) {
  while (!IsOver) {
    const Steps turn = PlayTurn(acted);
    co_yield turn;
  }
}

Steps SampleBattle::PlayTurn(std::function<void(const BattleCard*)> acted) {
  const bool isShown = CurrentScene().Game == &Game;
  const auto context = TraverseContext::NORMAL;
  // Runs the action, reports the card, then lets the stage settle if there is one. The callback
  // has to be set, and it gets null for a draw or a pass.
  const auto shown = [&](const Routine2Ptr& action, const BattleCardPtr& card) {
    return Routine2::Serial({action, Routine2::Func([&acted, card] { acted(card.get()); }),
                             isShown ? StageTurns::Settle() : Routine2::Empty()});
  };
  const auto pick = [&](const auto& list) { return list[random_.Next(static_cast<int>(list.size()))]; };
  const Region region = Game.CurrentRegion();
  const BattleDeck& deck = Game.GetDeckByRegion(region);
  if (Game.Board().HasPuttableCell(region) && !deck.IsEmpty()) {
    const Routine2Ptr draw = Routine2::Lazy([&] { return shown(Game.Draw(region, context), nullptr); });
    const Routine2Ptr staged = isShown ? StageTurns::Staging(draw) : draw;
    co_yield staged;
    // A draw can already decide the battle. The turn then ends here, and Play's loop stops on the
    // same flag.
    if ((IsOver = Game.UpdateBattleResult(true))) co_return;
  }
  // Cells and hand are read after the draw, so they include what it changed.
  const std::vector<game::Location> cells = Game.Board().PuttableCells(region);
  const BattleCardList hand = deck.BackStage.Entries(Game.Model().SkillActivityRegistry, region);
  if (cells.empty() || hand.empty()) {
    co_yield shown(Game.Pass(context), nullptr);
  } else {
    // Picked in a statement of its own, before the cell. As two arguments of one call, the picks
    // could run in either order, and the same seed could give another battle.
    const BattleCardPtr card = pick(hand);
    const Routine2Ptr placement = Game.PutPiece(region, card, pick(cells), context, 0);
    if (isShown) StageTurns::LeaveHand(*card, region == Game.PlayersRegion());
    co_yield shown(placement, card);
  }
  IsOver = Game.UpdateBattleResult(true);
}

}  // namespace gallery
