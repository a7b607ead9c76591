// The lists of both sides' desires, which unfold while a finger rests on their button.
#pragma once

#include <memory>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/stage/shows/side_counters.h"

namespace game {

class SkillDisplay;
enum class GameMode : int;

// A side whose deck has no desire has no list, and nothing happens for it.
namespace DesirePresentation {
Routine2Ptr Initialize(SkillUIKnowledge::Sides needUI, GameMode mode);
Routine2Ptr UpdatePieceList(Region targetRegion, const ModelVisitor& mVisitor, const TurnStateMachine& stateMachine);
Routine2Ptr RecoveryPresentation(const GameMaster& game);
Routine2Ptr LockUI();
Routine2Ptr UnlockUI();
void ClearView();
void LayoutThenAddToDisplayList(const std::shared_ptr<SkillDisplay>& display, bool isPlayers);  // at its button
bool IsHadAnyPiece(bool isPlayers);

// Previews for whoever works on the look of the lists: they act on both, and no battle knows of them.
void AddPiece_ForTest(const BattleCard& card, int percent);  // from 100 on it is fulfilled
void RemovePiece_ForTest();                                  // the first
void RemoveAllPiece_ForTest();
}  // namespace DesirePresentation

}  // namespace game
