// The ladder of a colosseum's rewards. It comes to rest at the next one, around which a frame tells how far the player
// is. It needs LinkageSWF::COLOSSEUM.
#pragma once

#include <functional>

#include "game/models/modes/colosseum.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class BitmapFontDisplay;
class ScrollView;

class ColosseumRewardCell : public AppDisplayObjectContainer {
 public:
  static constexpr float WIDTH = 966, HEIGHT = 204;

  ColosseumRewardCell(const ColosseumAreaModel& colosseum, int index, std::function<void()> thumbnailSelected);
  void SetContinuousWinCountView(int winCount);
  void CompleteReward();
  TweenHandle StartCompleteRewardAnimation(float delay);  // it ends with the stamp
  void StartFocusInAnimation(const ColosseumAreaModel& colosseum);

 private:
  struct Half {
    std::shared_ptr<MovieClip> top, bottom;
  };
  void SlideIn(const Half& half, float way);

  std::shared_ptr<MovieClip> base_, completed_, frameTop_, frameBottom_;
};

class ColosseumView : public AppDisplayObjectContainer {
 public:
  using RewardSelected = std::function<void(const ImmutableRewardModel&)>;

  // Without tabs above it, it has a title.
  ColosseumView(const Rectangle& rect, std::shared_ptr<const ColosseumAreaModel> colosseum, bool hasTabs,
                const RewardSelected& thumbnailSelected);
  // The battle just fought may have earned a reward, which gets its stamp first.
  void StartAnimation(bool didGetReward);

 private:
  TweenHandle ScrollToCell(int index, float time);
  void ScrollToNextReward(float time);
  void MakeRoomForFrame(int index);

  std::shared_ptr<const ColosseumAreaModel> colosseum_;
  std::shared_ptr<ScrollView> scroll_;
  std::vector<std::shared_ptr<ColosseumRewardCell>> cells_;
};

}  // namespace game
