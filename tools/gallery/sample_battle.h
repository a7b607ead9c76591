// A battle between sample decks in which both sides place at random: the same one for the same seed, shown or not.
#pragma once

#include <functional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/run/routine.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/definitions/cards/content_master.h"

namespace gallery {

class SampleBattle {
 public:
  struct Setup {
    int seed = 1;  // with an even one the opponent begins
    // The name of a deck, or card ids with commas between them, which are repeated in this order.
    std::string player = "player", opponent = "enemy";
    game::GameBoardModel board{engine::JsonNode()};
  };
  SampleBattle(const game::ContentMaster& master, const Setup& setup);
  // One that goes on from where the other stands, as a program does that has been started anew. The other one
  // keeps the clock.
  explicit SampleBattle(const SampleBattle& interrupted);

  // To the end of the battle. Each action is shown if a stage stands for it; `acted` then hears of the placed card, or
  // of null after a draw and a pass.
  engine::Steps Play(std::function<void(const game::BattleCard*)> acted);
  engine::Steps PlayTurn(std::function<void(const game::BattleCard*)> acted);  // the next one alone
  bool IsOver = false;

  engine::ManualClock Clock;
  std::shared_ptr<game::BattleRecords> Records;
  game::GameMaster Game;

 private:
  game::LegacyRandom random_;
};

}  // namespace gallery
