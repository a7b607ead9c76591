// The panels of what lasts over several online battles: the mastery of deck types, a challenge of the glory mode, and a
// series of three games. Each Show fills its panel at once, and ends when all has been counted and stamped.
#pragma once

#include <vector>

#include "game/stage/results/result_panels.h"
#include "game/stage/results/versus_result.h"

namespace game {

class SeriesPanel : public ResultPanel {
 protected:
  Routine2Ptr ChangeNumber(int slot, std::string text);
  Routine2Ptr Stamp(int slot);                                                             // it is not seen until then
  Routine2Ptr CountTo(int slot, int changeSlot, std::int64_t before, std::int64_t after);  // with how much it changes
};

class AkashiView : public SeriesPanel {
 public:
  Routine2Ptr Show(const DeckMasteries& counters);

 private:
  Routine2Ptr ShowBanner(int counter);
};

class GloryModeResultView : public SeriesPanel {
 public:
  Routine2Ptr Show(const GloryProgress& progress);
};

class GloryModePointView : public SeriesPanel {
 public:
  Routine2Ptr Show(const GloryProgress& progress);
};

class RoyalBattleResultRateView : public SeriesPanel {
 public:
  Routine2Ptr Show(int before, int after);
};

class BO3ResultView : public SeriesPanel {
 public:
  using Series = SeriesStanding;
  Routine2Ptr Show(const Series& series);
};

}  // namespace game
