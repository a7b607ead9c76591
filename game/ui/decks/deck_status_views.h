// The bars at the foot of a picker, which show what has been picked and what that makes of the deck. Place one with
// LayoutUtils::CenterBottom. Their artwork is LinkageSWF::DECK.
#pragma once

#include "game/ui/decks/deck_parts.h"

namespace game {

class CardBoxSlotView;
class CardThumbnailExtend;

struct DeckTotals {
  int hp = 0, cost = 0, attack = 0, maxCost = 0;

  static DeckTotals Of(const CardDeckModel& deck, int maxCost);
};

// On a clip with the places "hp_mc", "atk_mc" and "cost_mc".
class HpCostAtkTotalLabelsView : public AppDisplayObjectContainer {
 public:
  explicit HpCostAtkTotalLabelsView(std::shared_ptr<MovieClip> asset);
  void Update(const DeckTotals& totals);

 private:
  std::shared_ptr<BitmapFontDisplay> hp_, attack_;
  std::shared_ptr<CostLabel> cost_;
};

class DeckStatusBar : public AppDisplayObjectContainer {
 public:
  float Height() const { return 290 * scaleX; }

 protected:
  explicit DeckStatusBar(std::string_view symbol);
  std::shared_ptr<HpCostAtkTotalLabelsView> totals_;
};

// Sixteen slots. With a smaller maximum the first ones are taken.
class DeckSelectMultiCardsStatusView : public DeckStatusBar {
 public:
  static constexpr int MAX_COUNT = 16;
  DeckSelectMultiCardsStatusView(int maxCount, DeckAction complete, DeckAction clear);

  void Update(const MetaCards& cards, const DeckTotals& totals);  // those that it shows already keep their order

 private:
  int maxCount_;
  std::shared_ptr<CardBoxSlotView> slots_;
};

// A card, and the one that takes its place. Its one button completes, or removes the card: the owner knows which.
class SwitchCardStatusView : public DeckStatusBar {
 public:
  explicit SwitchCardStatusView(const DeckAction& complete);

  void SetOriginalCard(const MetaCard& card);  // either card may be null
  void Update(bool isClearButtonEnabled, const MetaCard& newCard, const DeckTotals& totals = {});
  void HideDeckStatus(bool isHidden) { totals_->visible = !isHidden; }
  void Destroy() override;

 private:
  void Show(std::shared_ptr<CardThumbnailExtend>& thumbnail, std::string_view place, const MetaCard& card);

  MetaCard originalCard_;
  std::shared_ptr<CardThumbnailExtend> originalThumbnail_, newThumbnail_;
  std::shared_ptr<UIButtonSwf> completeButton_, clearButton_;
};

}  // namespace game
