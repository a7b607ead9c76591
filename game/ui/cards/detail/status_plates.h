// The figures on the plate of the card detail. In max display each shows what the card has at its highest level.
#pragma once

#include "game/ui/thumbnails/card_widgets.h"

namespace game {

class CardDetailViewLevel : public AppDisplayObjectContainer {
 public:
  explicit CardDetailViewLevel(std::shared_ptr<MovieClip> clip);
  void UpdateCard(const MetaCardModel& card, bool isMaxDisplay);

 private:
  std::shared_ptr<MovieClip> maxLevelIcon_;
  std::shared_ptr<BitmapFontDisplay> maxLevel_, currentLevel_;
};

class CardDetailViewLevelProgress : public AppDisplayObjectContainer {
 public:
  explicit CardDetailViewLevelProgress(std::shared_ptr<MovieClip> clip);
  void UpdateCard(const MetaCardModel& card, bool isMaxDisplay);
  void Progress(const MetaCardModel& card, const MetaCardModel& beforeCard);  // a gain within the level is red

 private:
  std::shared_ptr<MovieClip> nextLabel_, maxLabel_;
  std::shared_ptr<BitmapFontDisplay> value_;
  std::shared_ptr<NextLevelProgressBar> bar_;
};

// HP or attack with its plus value. It ends at its origin.
class CardDetailViewAmount : public AppDisplayObjectContainer {
 public:
  CardDetailViewAmount();
  void Update(int amount, int plus, bool isCorrected, bool isMaxMode);

 private:
  std::shared_ptr<BitmapFontDisplay> value_, plus_;
};

// By how much each figure has just risen, laid over the plate.
class CardDetailViewPowerUpDisplay : public AppDisplayObjectContainer {
 public:
  CardDetailViewPowerUpDisplay() { AddAsset(); }
  void Progress(const MetaCardModel& card, const MetaCardModel& beforeCard);
  void Reset() { Asset()->RemoveAllChildren(); }
};

void ShowNumber(BitmapFontDisplay& number, NumberStyle style, std::string_view text);  // at the size that it has

}  // namespace game
