// The marks of special cells, what is seen when a piece lands on one, and cells that skills change.
#pragma once

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"

namespace game {

class CellModifyRegistroy;
class GameBoardCellView;
class HPBarView;
class PresentationVisitor;
class SpecialCell;

// An ordinary cell shows nothing.
namespace SpecialCellPresentation {
Routine2Ptr LoadAllResources();
SceneObject* CreateCellViewSpecial(const SpecialCell& special);  // its mark, for the caller to place; or null
void ShowCellModifyEffect(const SpecialCell& special, Region owner, SceneObject& cell);
Routine2Ptr ShowEffectTextDisplay(const SpecialCell& special);
Routine2Ptr Presentaion(const SpecialCell& special, RoutingVisitor& rVisitor, ModelVisitor& mVisitor,
                        PresentationVisitor& pVisitor, GameBoardCellView& cell, HPBarView& dest);
}  // namespace SpecialCellPresentation

namespace CellModifierPresentation {
Routine2Ptr Presentation(const CellModifyRegistroy& registory);
}

}  // namespace game
