// Who moves first, and how many cards a deck holds.
#pragma once

#include <optional>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/battle/setup/battle_constant.h"
#include "game/definitions/battles/game_mode.h"

namespace game {

class BattleEnvironment;

class StandardBattleConstant final : public IBattleConstant {
 public:
  explicit StandardBattleConstant(const BattleEnvironment& environment) : environment_(environment) {}  // outlives this
  int DECK_CAPACITY(bool isPlayersDeck) const override;  // a helper adds one

 private:
  const BattleEnvironment& environment_;
};

class IGameInitiative {
 public:
  virtual ~IGameInitiative() = default;
  virtual bool DecideAttackFirst() = 0;  // true: the player
};

// The world of the first wave decides in quests, the coin online. Throws for a stage without a world, and for a mode
// that has an initiative of its own.
class StandardGameInitiative final : public IGameInitiative {
 public:
  StandardGameInitiative(GameMode mode, const BattleEnvironment& environment)  // which outlives this
      : mode_(mode), environment_(environment) {}
  bool DecideAttackFirst() override;

 private:
  GameMode mode_;
  const BattleEnvironment& environment_;
};

// Against the opponent that a server plays: the coin, thrown once. A restored battle keeps it.
class AdvancedGameAIInitiative final : public IGameInitiative {
 public:
  AdvancedGameAIInitiative() = default;
  explicit AdvancedGameAIInitiative(bool lastResult) : lastResult_(lastResult) {}
  bool DecideAttackFirst() override;

  void Describe(Members& m);

 private:
  std::optional<bool> lastResult_;
};

}  // namespace game
