// Cards that skills bring onto the board: summoned, turned into, or back from the cemetery.
#pragma once

#include <memory>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game {

class GameBoardCellView;
class GamePiece;
class PresentationVisitor;
struct MetamorphosisCache;
struct SummonCache;
struct SummonPresentationCount;

namespace SummonPresentation {
Routine2Ptr LoadAssets(const std::vector<SummonCache>& summons);
Routine2Ptr Presentation(const GenerativeInfo& info, ModelVisitor& mVisitor, bool isMultiple,
                         std::shared_ptr<SummonPresentationCount> count);
// Dresses the piece, and a figure that is taken at the call. Without a cell they wait with those of the wave.
Routine2Ptr CreateSummoned(GamePiece& piece, const BattleCardPtr& card, GameBoardCellView* cell, int waveId,
                           bool isPreventedCombo);
Routine2Ptr ClockBombSummonEffect(ModelVisitor& mVisitor, const SkillPtr& summoner, bool isClockBombTraverse);
}  // namespace SummonPresentation

namespace MetamorphosisPresentation {
Routine2Ptr LoadAssets(const std::vector<MetamorphosisCache>& metamorphoses);
Routine2Ptr Presentation(ModelVisitor& mVisitor);
Routine2Ptr CreateGenerative(const BattleCardPtr& card, GamePiece& piece, GameBoardCellView* cell, int waveId);
}  // namespace MetamorphosisPresentation

namespace RevivalPresentation {
Routine2Ptr Presentation(std::vector<RevivalInfo> revivals, ModelVisitor& mVisitor, PresentationVisitor& pVisitor);
Routine2Ptr WaitRevivalTask(PresentationVisitor& pVisitor);
}  // namespace RevivalPresentation

}  // namespace game
