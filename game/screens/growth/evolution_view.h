// What the screens of an evolution show. It needs the artwork CARD_EVOLVE and CARD_TRIBE_CELL.
#pragma once

#include "game/models/growth/evolution.h"
#include "game/ui/cards/card_tribe_cells.h"

namespace game {

class BlinkView;
class EvolutionItemTooltip;
class EvolutionNeedItemThumbnailSwf;
class TabView;

// A card with a label that says by what kind of evolution it is reached; the one that evolves has none.
class EvolutionCardStatusCellSwf : public AbstractCardTribeCell {
 public:
  // Without the second callback it has no button.
  explicit EvolutionCardStatusCellSwf(CardCallback cardCallback = nullptr, PositiveCallback selectCallback = nullptr);
  void Update(EvolutionType type, const MetaCard& card);

 private:
  std::shared_ptr<CardTribeCellHeader> header_;
};

// One card that another can become, and what that takes.
class EvolutionView : public AppDisplayObjectContainer {
 public:
  struct Callbacks {
    std::function<void(bool isLongTouch)> baseCard;
    std::function<void()> evolutionCard;
    std::function<void(EvolutionNeedItemModel&, bool isLongTouch)> needCard;  // a requirement's card
    std::function<void(EvolutionNeedItemModel&)> buy, notification;
    std::function<void(int tab)> tab;  // 0: the usual materials, 1: substitutes
    std::function<void()> evolve;
  };

  EvolutionView(const MetaCard& baseCard, const EvolutionCardModel& evolutionCard, const Rectangle& contentRect,
                Callbacks callbacks);

  void ChangeTab(int tab, const EvolutionCardModel::NeedItems& needItems, EvolveDisableReason reason);
  void UpdateNeedItems(EvolveDisableReason reason);  // the counts have changed
  void ReloadBeforeCard();
  float GetAssetY() const { return Asset()->y; }
  struct Areas {
    Rectangle baseCard, evolutionCard, evolve;
  };
  Areas StageAreas() const;
  void Destroy() override;

 private:
  struct Need {
    std::shared_ptr<EvolutionNeedItemModel> item;
    std::shared_ptr<EvolutionNeedItemThumbnailSwf> thumbnail;
    std::shared_ptr<UIButtonSwf> thumbnailButton, actionButton;
  };

  std::shared_ptr<EvolutionCardStatusCellSwf> AddCard(EvolutionType type, const MetaCard& card, float top,
                                                      AbstractCardTribeCell::CardCallback tapped);
  void AddNeed(const std::shared_ptr<EvolutionNeedItemModel>& item);
  void RemoveNeeds();
  void UpdateButton(const Need& need) const;
  void CheckEvolution(EvolveDisableReason reason);
  void ShowName(const EvolutionNeedItemModel& item, const EvolutionNeedItemThumbnailSwf& thumbnail);
  void HideName();

  const Callbacks callbacks_;
  std::shared_ptr<EvolutionCardStatusCellSwf> baseCard_, evolutionCard_;
  std::shared_ptr<TabView> tabs_;
  std::shared_ptr<MovieClip> row_, reason_;
  std::vector<Need> needs_;
  std::shared_ptr<UIButtonSwf> evolve_, hideName_;
  std::shared_ptr<BlinkView> blink_;
  std::shared_ptr<EvolutionItemTooltip> name_;
};

// The bar below the list in which the cards for one requirement are picked.
class EvolutionNeedItemStatusView : public AppDisplayObjectContainer {
 public:
  static constexpr float PSD_HEIGHT = 130;
  EvolutionNeedItemStatusView(std::function<void()> completeCallback, std::function<void()> clearCallback);
  void Update(int needCount, int selectedCount);

 private:
  std::shared_ptr<BitmapFontDisplay> count_;
};

}  // namespace game
