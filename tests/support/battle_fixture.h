// A small battle for tests, in which nothing is left to chance. The player is BLACK and moves first.
//
//   TestBattle battle({"c09", "c03"}, {"c05"});  // the first cards of both decks; the rest have no skills
//   battle.Put("c09", {2, 1});                   // draws first, if this turn has not
//   EXPECT_EQ(battle.Opponent().CurrentHP, 7300);
//   battle.Pass();                               // the opponent
//
// Cards are those of tests/support/master; all have 500 HP and 300 ATK. The player's are p01 to p16, the opponent's e01
// to e16.
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "tests/support/printing.h"
#include "tests/support/sample_master.h"

namespace game {

class LegacyRandom;

// Any legal placement, or a pass without one. False: the battle has ended. `show` gets each action's routine.
bool PlayRandomTurn(GameMaster& battle, LegacyRandom& random, const std::function<void(const Routine2Ptr&)>& show = {});

class TestBattle {
 public:
  using CardIds = std::vector<std::string_view>;

  explicit TestBattle(const CardIds& player = {}, const CardIds& opponent = {}, const GameBoardModel& board = Flat());

  // Two sample decks with all their skills, shuffled by the number.
  struct SampleDecks {
    int Shuffle;
    std::string_view Player = "player";
    std::string_view Opponent = "enemy";
  };
  explicit TestBattle(SampleDecks decks, const GameBoardModel& board = Flat());

  struct Decks {
    std::shared_ptr<BattleDeck> Player;
    std::shared_ptr<BattleDeck> Opponent;
  };
  explicit TestBattle(Decks decks, const GameBoardModel& board = Flat());

  static GameBoardModel Flat() { return GameBoardModel(JsonNode()); }  // the standard board

  // The record begins once a test calls OnPreparePvPBattle or OnPreparePvEBattle.
  ManualClock Clock;
  std::shared_ptr<BattleRecords> Records;
  GameMaster Game;

  BattleDeck& Player() { return *Game.PlayersDeck; }
  BattleDeck& Opponent() { return *Game.OpponentsDeck; }
  GameBoardModel& Board() { return Game.Board(); }

  // --- of the side whose turn it is
  void Draw();                                                         // nothing if this turn has drawn already
  void Put(std::string_view cardId, std::optional<Location> at = {});  // else on its first legal cell
  void Pass();

  bool PlayRandomTurn(LegacyRandom& random) { return game::PlayRandomTurn(Game, random); }
};

}  // namespace game
