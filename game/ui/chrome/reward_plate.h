// One reward with all that is to be said of it: its picture, its kind, its name and what it is.
#pragma once

#include "game/ui/widgets/views/view.h"

namespace game {

class RewardThumbnailSwf;
struct ImmutableRewardModel;

class RewardPlateView : public AppDisplayObjectContainer {
 public:
  static constexpr float WIDTH = 923, HEIGHT = 240;

  RewardPlateView();
  void Update(const ImmutableRewardModel& reward);

 private:
  std::shared_ptr<RewardThumbnailSwf> thumbnail_;
  std::shared_ptr<MovieClip> icon_;  // of the reward's kind; null: it has none
  std::shared_ptr<TextField> name_, description_;
};

}  // namespace game
