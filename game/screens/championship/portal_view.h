// The championship's portal: the season, how the player stands in it, the best, and banners. It needs
// LinkageSWF::SKARVEL.
#pragma once

#include "game/screens/championship/personal_record.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class EventBanner;
class NewIcon;
class ScrollView;

class SkarvelPortalHeaderView : public AppDisplayObjectContainer {
 public:
  SkarvelPortalHeaderView(const SkarvelSeasonModel& season, const BattleScheduleModel& term, double now,
                          std::function<void()> record, std::function<void()> ranking);
  float BaseHeight() const { return height_ * scaleY; }  // on the stage, without what hangs over the views below

 private:
  float height_;
};

// A banner with a frame. The new ones blink.
class EventPlaneCell : public AbstractCell {
 public:
  EventPlaneCell(const SkarvelPortalBannerModel& banner, bool isNew, PositiveCallback selected);
  void UpdateNewIcon(bool isNew);

 private:
  std::shared_ptr<NewIcon> new_;
};

struct SkarvelPortalActions {
  std::function<void(const MetaCard& leader)> card;
  std::function<void(int index)> banner;
};

class SkarvelPortalScrollView : public AppDisplayObjectContainer {
 public:
  SkarvelPortalScrollView(const SkarvelPortalModel& portal, const Rectangle& rect, const SkarvelPortalActions& actions);
  float ScrollY() const;
  void SetScrollY(float y);
  void UpdateNewIcon(int index, bool isNew);

 private:
  float AddTopRankings(DisplayObjectContainer& content, const SkarvelPortalModel& portal,
                       const SkarvelPortalActions& actions);

  std::vector<std::shared_ptr<EventPlaneCell>> cells_;
  std::shared_ptr<ScrollView> scroll_;
};

}  // namespace game
