// The fixed numbers of one kind of battle.
#pragma once

namespace game {

struct IBattleConstant {
  virtual ~IBattleConstant() = default;
  virtual int DECK_CAPACITY(bool isPlayersDeck) const = 0;
};

}  // namespace game
