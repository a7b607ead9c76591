// What the gift box is built from. All needs LinkageSWF::GIFTBOX.
#pragma once

#include "game/models/shared/gift.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapFontDisplay;
class NewIcon;
class RewardThumbnailSwf;

// A gift that waits, or one that was received.
class GiftBoxCell : public AbstractCell {
 public:
  struct Callbacks {
    std::function<void(AbstractCell&)> show, receive;
    std::function<void(AbstractCell&)> reward;  // for those that have a page about them
  };
  explicit GiftBoxCell(const Callbacks& callbacks = {});

  void Update(double now, const ImmutableGiftModel& gift);
  void Destroy() override;

 private:
  std::shared_ptr<MovieClip> receive_;
  std::shared_ptr<UIButtonSwf> receiveButton_;
  std::shared_ptr<RewardThumbnailSwf> reward_;
  std::shared_ptr<TextField> title_, duration_, restTime_;
  std::shared_ptr<NewIcon> new_;
};

// How many gifts wait.
class GiftBoxStatusBar : public AppDisplayObjectContainer {
 public:
  static constexpr float TOP_MARGIN = 18, HEIGHT = 80;

  explicit GiftBoxStatusBar(std::shared_ptr<MovieClip> asset);
  void SetNumber(int count);

 private:
  std::shared_ptr<BitmapFontDisplay> number_;
};

}  // namespace game
