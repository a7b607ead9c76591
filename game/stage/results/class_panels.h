// What a battle has done for the player's class in the season match. Each Show fills its panel at once, and ends when
// all has been counted and shown.
#pragma once

#include "game/stage/results/series_panels.h"

namespace game {

// The player's plate and class, and the show of a rise. Panels begin with these slots.
class ClassPanel : public SeriesPanel {
 protected:
  enum Slot { PLATE, CLASS, AURA, RISE, RISE_WORD, NEW_PLATE };
  void ShowStanding(const ClassStanding& standing);
  Routine2Ptr ShowRise(const ClassStanding& after);
  Routine2Ptr ChangeClass(const ClassStanding& after);
  void ShowPlate(int slot, const ClassStanding& standing) const;

 private:
  void Flare(float share) const;
};

// The points on the way to the next class.
class ClassInfoView : public ClassPanel {
 public:
  Routine2Ptr Show(const ClassProgress& progress);

 private:
  Routine2Ptr Run(const ClassProgress& progress, const ClassStanding& standing, int from, int to);
  static Steps Count(Handle<ClassInfoView> self, ClassStanding standing, int start, int from, int to);
  void ShowPoints(const ClassStanding& standing, int start, int point);
  Routine2Ptr ShowFall(const ClassStanding& after);

  Vector3 plateAt_;
};

// The games of a promotion.
class PromotionalMatchInfoView : public ClassPanel {
 public:
  Routine2Ptr Show(const ClassProgress& progress);

 private:
  Routine2Ptr ShowClear();
  Routine2Ptr ShowFailure();
};

// Says that a promotion begins, and leaves by itself.
class PromotionalMatchStartLogoView : public ResultPanel {
 public:
  Routine2Ptr Show();
};

}  // namespace game
