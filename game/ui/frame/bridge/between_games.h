// The screen between the games of a series, on which the player chooses his next deck. It stands in the battle scene.
#pragma once

#include <functional>
#include <memory>

#include "game/models/modes/royal_battle_series.h"
#include "game/services/online/royal_battle_half_time.h"

namespace engine {
class DisplayObjectContainer;
}

namespace game {

struct BetweenGamesFlow {
  // What the battle can do with the open screen: nothing before it has opened, and after its end.
  struct Handle {
    std::function<void()> disable;  // no tap counts any more, and no alert of its own stands in the way
    std::function<void()> destroy;
  };

  DisplayObjectContainer& container;
  PvPReadyType readyType;
  int deckGroupNo;
  ImmutableRoyalBattleGameModel situation;
  std::function<void()> opened;                         // the player can choose
  std::function<void(const SeriesDeckChoice&)> chosen;  // once; the screen stays, and says that he is waiting
  std::shared_ptr<Handle> handle;                       // to be filled
};

}  // namespace game
