// The small number beside an HP bar that says how much of which kind has reached it in this turn.
#pragma once

#include <memory>

#include "game/stage/board/expressions.h"

namespace game {

class SubTotalDMGDisplay : public DisplayObjectContainer, public CalculatableDisplay {
 public:
  SubTotalDMGDisplay(HP_ModifierType type, const DamagePresentationVO& value);

  Vector2 InitialLocation;
  void SetLocation(PlayerType side);
  Routine2Ptr Show();  // it floats in, fades, and leaves the stage
  void AppendNum(const DamagePresentationVO& value);

 private:
  void UpdateValue(DValue finalValue) override { DmgVO.Value_final = finalValue; }
  std::shared_ptr<CalculatableDisplay> AsCalculatable() override;
  Routine2Ptr Enhance();
  int TakeRow(PlayerType side);

  int shows_ = 0;       // only the latest moves it
  float toTheBar_ = 0;  // past the rows between, in pixels
};

namespace SubTotalDMGDisplayFactory {

// The one of that kind, side and turn, with the value added; on the stage, but hidden until it is shown.
std::shared_ptr<SubTotalDMGDisplay> Create(HP_ModifierType type, const DamagePresentationVO& value, PlayerType side,
                                           int turnCount, bool onOverlayCamera);
void Reset();

}  // namespace SubTotalDMGDisplayFactory
}  // namespace game
