// Any reward as the thumbnail of its kind, on the vector screens.
#pragma once

#include <optional>

#include "game/models/cards/card_sort.h"
#include "game/ui/thumbnails/thumbnail.h"

namespace game {

class RewardThumbnailSwf : public AppDisplayObjectContainer {
 public:
  using Action = std::function<void()>;
  static constexpr float BASE_SIZE = 170;

  // An amount takes the place of a card's status. The callback is for the rewards that have a page about them.
  RewardThumbnailSwf(bool displayAmount, bool displayCardStatus, bool displayHole,
                     Action thumbnailSelectCallback = nullptr);

  game::CardSort CardSort = game::CardSort::GETTIME;  // from the next Update on

  void Update(const ImmutableRewardModel& reward);
  const std::optional<ImmutableRewardModel>& Reward() const { return reward_; }
  const std::shared_ptr<game::ThumbnailSwf>& ThumbnailSwf() const { return inner_; }  // null: the reward has no picture
  float BaseSize() const { return BASE_SIZE * scaleX; }

  bool IsComplete() const { return complete_ && complete_->visible; }
  void SetIsComplete(bool isComplete);  // a mark on the darkened picture
  bool IsDarken() const;
  void SetIsDarken(bool isDarken);
  bool ButtonEnabled() const { return Asset()->mouseEnabled; }
  void SetButtonEnabled(bool enabled) { Lock(!enabled); }
  void SetCallback(Action callback);  // for a tap on what is shown now, of whatever kind
  void Destroy() override;

 private:
  std::shared_ptr<game::ThumbnailSwf> CreateInner(const ImmutableRewardModel& reward) const;
  std::shared_ptr<game::ThumbnailSwf> CreateCard(const MetaCard& card) const;

  bool displayAmount_, displayCardStatus_, displayHole_;
  Action selectCallback_;
  std::optional<ImmutableRewardModel> reward_;
  std::shared_ptr<game::ThumbnailSwf> inner_;
  std::shared_ptr<MovieClip> complete_;
};

}  // namespace game
