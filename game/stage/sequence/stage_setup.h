// Sets a battle's stage up and takes it down. The battle scene calls the steps one by one, with its own between them;
// whoever only wants to see a battle calls Open, BuildAll and Close.
//
// Every step reads the running battle, CurrentScene().Game, when it is played.
#pragma once

#include <string>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/game_mode.h"

namespace game {

class GameBoardView;
struct StageMemory;
enum class DeckKind : int;
enum class Env : int;

// What the HUDs and the scenery say about a battle.
struct StageLook {
  std::string StageAssetId;  // empty: the built-in stage
  std::string StageName;     // in versus play the opponent's name
  BattleCardPtr Boss;        // null: the opponent's leader
  Env MapType{};
  DeckKind OpponentDeckKind{};
  bool IsIkusa = false, IsOfficial = false, IsAmbassador = false;
};

namespace StageSetup {

// --- once for each visit of the battle scene
void Open(GameMode mode);  // cameras, canvases and the vector stage, in the active scene
Routine2Ptr LoadScene();   // particles, built-in resources, the timing table
void Close();              // also what is half built; routines of its battles must not be played afterwards

// --- for each battle of that visit, in this order
void GameStart(GameMaster& game);  // from now on its actions are shown; it outlives the next call, or Close
bool IsFirstRound();               // nothing of an earlier battle stands
Routine2Ptr InitializePools();
Routine2Ptr CreateBasicViewAndController(std::string stageAssetId);  // the board; in the first round the world, too
Routine2Ptr ScrollStage(GameBoardView& previous,
                        bool isLastWave);  // later rounds: from the board before to the new one
Routine2Ptr LoadVoice();
// For all decks of the visit. `loaded` hears the share that is done.
Routine2Ptr WarmupAssets_FirstRound(BattleCardList cards, std::function<void(float share)> loaded = nullptr);
Routine2Ptr CreateUI(StageLook look);
Routine2Ptr LoadGeneratives();  // what can be summoned or turned into
Routine2Ptr AtlasInitializeTask();
Routine2Ptr WarmupAssets_FirstPlayersTurn();
void ShowWorld();
Routine2Ptr ShowOpeningPosition(bool withGimmicViews);  // gimmicks, fire walls and extra HP

// All of the above for a first round, and for a battle that goes on from where it was interrupted.
Routine2Ptr BuildAll(GameMaster& game, StageLook look);
Routine2Ptr BuildResumed(GameMaster& game, StageLook look, StageMemory memory);

void ResetUI();    // hands, icons and bars as before a battle
void EndBattle();  // what shows or reads this battle stops; its board stays for the scroll to the next

}  // namespace StageSetup

// What every turn shows around its actions, whoever decides them.
namespace StageTurns {

// Prepares the coming cards and announces the side to move; `draw` is played when its time has come.
Routine2Ptr Staging(Steps draw);
void LeaveHand(const BattleCard& card, bool isPlayers);  // as its placement begins to be shown
// After each action: the bars and all that stands on the stage are as the battle has them. HP that differ by 2 or more
// are reported.
Routine2Ptr Settle();

}  // namespace StageTurns
}  // namespace game
