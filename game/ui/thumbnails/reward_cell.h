// A reward in a list: its thumbnail, and its name beside it.
#pragma once

#include "game/ui/thumbnails/reward_thumbnail.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class RewardCell : public AbstractCell {
 public:
  explicit RewardCell(bool showAmount);

  void Update(const ImmutableRewardModel& reward, float nameFontSize, float nameWidth);
  const std::optional<ImmutableRewardModel>& Reward() const { return thumbnail_->Reward(); }
  float CellHeight() const;
  void Destroy() override;

 private:
  std::shared_ptr<RewardThumbnailSwf> thumbnail_;
  std::shared_ptr<TextField> name_;
};

}  // namespace game
