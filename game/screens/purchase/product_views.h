// What the screens show on which the player spends money. They need the artwork PURCHASE.
#pragma once

#include "game/models/shop/paid_products.h"
#include "game/models/shop/purchase_limits.h"
#include "game/ui/chrome/plates.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class PackBanner;
class ThumbnailSwf;

std::shared_ptr<MovieClip> CreatePurchaseClip(std::string_view symbol);

// One product. A tap is told also when it cannot be bought, for the player wants to know why.
class StarPieceCell : public AbstractCell {
 public:
  explicit StarPieceCell(PositiveCallback selected = nullptr);
  static float Height(bool isSale) { return isSale ? 336.0f : 272.0f; }  // in units of the design

  void Update(const ImmutablePurchaseProductModel& product, bool isEnabled, bool isPending);
  Rectangle GetRect() const override { return {0, 0, 964, Height(false)}; }
  void Destroy() override;

 private:
  std::shared_ptr<BitmapFontDisplay> price_;
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<ThumbnailSwf> thumbnail_;
};

// Below the products: two pages of the law, the way out, and what a minor may still spend.
class PurchaseViewFooter : public AbstractFooterView {
 public:
  PurchaseViewFooter(std::function<void(int page)> showLaw, std::function<void()> close);
  void Update(const ImmutablePurchaseAgeRangeModel& ageRange);
  float ActualHeight() const { return BaseHeight() * Asset()->scaleX; }
};

// Above the products of a pack.
class PurchaseSpecialPackPlateView : public AppDisplayObjectContainer {
 public:
  PurchaseSpecialPackPlateView(const ImmutablePurchaseSaleModel& sale, std::function<void()> showDetail);
};

}  // namespace game
