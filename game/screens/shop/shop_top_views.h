// What the two tabs of the shop's top scroll. They need the artwork SHOP.
#pragma once

#include "game/definitions/app/screens.h"
#include "game/models/shop/event_goods.h"
#include "game/models/shop/paid_products.h"
#include "game/services/data/read_caches.h"
#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

class NewIcon;
class PackBanner;

// Plates one below the other.
class ShopTopScrollView : public AppDisplayObjectContainer {
 public:
  explicit ShopTopScrollView(const Rectangle& contentRect);

  float ScrollY() const { return scroll_->ScrollY(); }
  void SetScrollY(float y) { scroll_->SetScrollY(y); }

 protected:
  DisplayObjectContainer& Plates() const { return *plates_; }
  void AddPlate(const std::shared_ptr<DisplayObject>& plate, float height);  // in units of the design
  void FinishPlates();

 private:
  std::shared_ptr<ScrollView> scroll_;
  std::shared_ptr<DisplayObjectContainer> plates_;
  float height_ = 0, scale_;
};

// What money buys: packs, and the way to the sets.
class ShopTopPackView : public ShopTopScrollView {
 public:
  using Packs = ImmutablePurchaseSaleListModel::Sales;

  // Packs with one label are choices of one offer, which the first of them stands for.
  ShopTopPackView(const Rectangle& contentRect, const Packs& packs, bool hasStructureSets, bool isStructureSetNew,
                  std::function<void(const ImmutablePurchaseSaleModel&)> openPack,
                  std::function<void()> openStructureSets);
};

// The exchange shops.
class ShopTopPurchaseView : public ShopTopScrollView {
 public:
  ShopTopPurchaseView(const Rectangle& contentRect, const EventCoinListModel::Coins& coins,
                      std::function<void(const std::string& eventCoinId)> openEventCoinShop,
                      std::function<void(Content::Name)> openShop);

  void UpdateCoinCounts(std::int64_t reverseCoins, std::int64_t battleCoins);
  void UpdateNewIcons(const ShopStatusCache::PurchaseTab& latest);

 private:
  void AddCoin(const EventCoinModel& coin, std::function<void()> open);

  std::map<Content::Name, std::shared_ptr<NewIcon>> new_;
  std::vector<std::shared_ptr<NewIcon>> coinsNew_;
  std::shared_ptr<BitmapFontDisplay> reverseCoins_, battleCoins_;
};

// A set of the structure decks.
class StructurePackCell : public AbstractCell {
 public:
  explicit StructurePackCell(PositiveCallback selected = nullptr);
  Rectangle GetRect() const override { return {0, 0, 964, 394}; }
  void Update(double now, bool isNew, const ImmutablePurchaseSaleModel& sale);
  void UpdateNew(bool isNew);

 private:
  std::shared_ptr<PackBanner> banner_;
  std::shared_ptr<BitmapFontDisplay> remain_;
  std::shared_ptr<NewIcon> new_;
};

}  // namespace game
