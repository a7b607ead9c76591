// A mission in the list: what is to be done, how far it is, and what it brings. It needs LinkageSWF::MISSION.
#pragma once

#include "game/models/shared/mission.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapFontDisplay;
class NewIcon;
class NotificationIconView;
class RewardThumbnailSwf;

// A part of LinkageSWF::MISSION.
std::shared_ptr<MovieClip> MissionClip(std::string_view symbol);

class MissionCell : public AbstractCell {
 public:
  static constexpr float WIDTH = 966, HEIGHT = 288, HEIGHT_WITH_TERM = 332;

  // `reward` is called for rewards that have a page about them.
  MissionCell(PositiveCallback select, std::function<void(MissionCell&)> reward,
              std::function<void(MissionCell&)> change);

  void Update(double now, bool isChangeable, const ImmutableMissionModel& mission);
  void Destroy() override;

 private:
  enum class Action { NONE = 1, GO = 2, RECEIVE = 3 };  // the frames of its button

  void UpdateProgress(const ImmutableMissionModel& mission);
  void UpdateTerm(double now, const ImmutableMissionModel& mission);
  static Action ActionOf(const ImmutableMissionModel& mission);

  std::shared_ptr<MovieClip> footer_, bar_, cleared_, complete_;
  float barWidth_;
  std::shared_ptr<UIButtonSwf> changeButton_, missionButton_;
  std::shared_ptr<RewardThumbnailSwf> reward_;
  std::shared_ptr<TextField> description_, restTime_, duration_;
  std::shared_ptr<BitmapFontDisplay> progress_;
  std::shared_ptr<NotificationIconView> notification_;
  std::shared_ptr<NewIcon> new_;
};

}  // namespace game
