// What a new player's first two battles prescribe: who places which card where, the position in which the first one
// begins, and the hands of the lesson on how to battle.
#pragma once

#include "engine/base/json.h"
#include "game/battle/board/place_command.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/game_mode.h"

namespace game::BattleScenario {

// The script's move for this turn, in a `script` of the form of "Jsons/senario". A negative cell leaves the choice to
// the player, and so does an empty piece id. Throws for a wave, turn or card that the script does not know.
PlaceCommand GetScenario(const JsonNode& script, GameMode mode, const GameMaster& game);

// The first battle begins in its eleventh turn, when both sides have just placed a card. To be called between the start
// of the game and the gimmicks.
void SetupFirstPlay(GameMaster& game);

// The lesson's decks as they are registered, with their first hands dealt. Throws when a card that the lesson speaks of
// is missing.
void SetUpHowToBattleSituation_PlayersDeck(BattleDeck& deck, int waveId);
void SetUpHowToBattleSituation_EnemysDeck(BattleDeck& deck, int waveId);

// At once: the other side has no piece left, which ends the game when the battle looks for its end.
void ForceEndBattle(GameMaster& game, bool isWon);

}  // namespace game::BattleScenario
