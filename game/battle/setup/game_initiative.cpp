/*
 * Works out how many cards a deck holds and who attacks first, by the mode and first wave's world
 * or by a coin toss.
 */
#include "game/battle/setup/game_initiative.h"

#include <stdexcept>

#include "engine/base/describe.h"
#include "game/base/numbers/chance.h"
#include "game/battle/setup/battle_environment.h"
#include "game/definitions/app/common_definition.h"

namespace game {
namespace {

bool Coin() {
  return MathUtils::RandomNumber(0, 1) == 1;
}

}  // namespace

int StandardBattleConstant::DECK_CAPACITY(bool isPlayersDeck) const {
  // Online the extra player is the opponent and not a helper, so only a battle against the
  // computer adds a card.
  const bool hasHelper = isPlayersDeck && !environment_.IsPvP() && environment_.HasExtraPlayer();
  return CommonDefinition::DECK_CAPACITY + (hasHelper ? 1 : 0);
}

bool StandardGameInitiative::DecideAttackFirst() {
  const Env world = environment_.GetMapType(1);
  // Checked before the mode, so even the coin toss of PVP needs a known world for wave 1.
  if (world == Env::UNKNOWN) throw std::runtime_error("invalid value:UNKNOWN");
  switch (mode_) {
    case GameMode::QUEST:
      // HELL, TITAN and EVENT all give false.
      return world == Env::HEAVEN;
    case GameMode::PVP:
      return Coin();
    case GameMode::HOW_TO_BATTLE:
      return true;
    case GameMode::FIRST_PLAY:
      return false;
    default:
      throw std::logic_error("invalid PvE type:" + std::string(EnumName(mode_)));
  }
}

bool AdvancedGameAIInitiative::DecideAttackFirst() {
  // Tosses only while no result is held; later calls repeat the first answer.
  if (!lastResult_) lastResult_ = Coin();
  return *lastResult_;
}

void AdvancedGameAIInitiative::Describe(Members& m) {
  m("_lastResult", lastResult_);
}

}  // namespace game
