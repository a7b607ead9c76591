// The rows of the exchange shops. They need the artwork SHOP.
#pragma once

#include "game/models/shop/event_goods.h"
#include "game/ui/chrome/banner_images.h"
#include "game/ui/widgets/lists/cells.h"

namespace game {

class BitmapFontDisplay;
class NewIcon;
class NotificationIconView;
class RarityStarViewSwf;
class ShopThumbnailSwf;

std::shared_ptr<MovieClip> CreateShopClip(std::string_view symbol);

struct GoodsCellActions {
  std::function<void(int row)> buy{}, detail{};  // of a group or a set, detail shows all of it
  std::function<void(int row, int thumbnail)> thumbnail{};
};

struct GoodsCellState {
  bool showsRemainCount = true, isBuyable = true, isNew = false;
};

// What all rows tell of a price and a period, on the parts of their clip.
class GoodsTermsView {
 public:
  GoodsTermsView(MovieClip& asset, ShopType shop, const std::string& eventCoinId, Vector2 pricePlace);

  void Update(const AbstractShopItemModel& item);

 private:
  MovieClip& asset_;
  Vector2 place_;
  std::shared_ptr<BitmapFontDisplay> price_, salePrice_;
};

// One piece of goods, a set with its contents, or a card that is had for other cards.
class ShopItemCell : public AbstractCell {
 public:
  enum class Form { ITEM, SET, CARD_TRADE };

  ShopItemCell(ShopType shop, const std::string& eventCoinId, GoodsCellActions actions, Form form = Form::ITEM);

  void Update(const ShopItem& item, const GoodsCellState& state);
  void Destroy() override;

 private:
  void ShowName(const AbstractShopItemModel& item);
  void ShowContents(const std::vector<ShopItem>& contents, int count);
  void ShowExtraCards(const MetaCards& cards);
  void ShowBelow(const AbstractShopItemModel& item, bool showsRemainCount);
  std::function<void(int)> OnThumbnail();

  const Form form_;
  GoodsCellActions actions_;
  std::unique_ptr<GoodsTermsView> terms_;
  std::shared_ptr<UIButtonSwf> button_;
  std::shared_ptr<RarityStarViewSwf> rarity_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<NotificationIconView> notification_;
  // Of the goods that it shows:
  std::vector<std::shared_ptr<AppDisplayObjectContainer>> thumbnails_;
  std::vector<std::shared_ptr<DisplayObject>> parts_;
};

// A row of a shop's list: a group, or its only entry.
class ShopItemGroupCell : public AbstractCell {
 public:
  ShopItemGroupCell() : ShopItemGroupCell(ShopType::REVERSE_COIN, "", {}) {}
  ShopItemGroupCell(ShopType shop, std::string eventCoinId, GoodsCellActions actions);

  static float Height(const ShopItemGroupModel& group, bool showsRemainCount);  // in units of the design
  Rectangle GetRect() const override { return {0, 0, 964, 304}; }
  void Update(const ShopItemGroupModel& group, const GoodsCellState& state);
  void Destroy() override;

 private:
  void ShowGroup(const ShopItemGroupModel& group, const GoodsCellState& state);

  ShopType shop_;
  std::string eventCoinId_;
  GoodsCellActions actions_;
  std::map<ShopItemCell::Form, std::shared_ptr<ShopItemCell>> cells_;  // made when first needed
  std::shared_ptr<MovieClip> group_;
  std::shared_ptr<BitmapFontDisplay> remain_, entries_;
  std::shared_ptr<UIButtonSwf> detailButton_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<NotificationIconView> notification_;
  std::vector<std::shared_ptr<ShopThumbnailSwf>> thumbnails_;
};

// One of the goods of a set.
class ShopItemSetContentsCell : public AbstractCell {
 public:
  explicit ShopItemSetContentsCell(std::function<void(int row)> tapped = nullptr);
  Rectangle GetRect() const override { return {0, 0, 964, 228}; }
  void Update(const AbstractShopItemModel& item);
  void Destroy() override;

 private:
  std::function<void(int)> tapped_;
  std::shared_ptr<ShopThumbnailSwf> thumbnail_;
  std::shared_ptr<DisplayObject> icon_;
};

// Battles of an event, for some minutes.
class ShopEventCell : public AbstractCell {
 public:
  explicit ShopEventCell(std::function<void(int row)> buy = nullptr);
  static float Height(const ShopItemEventModel& event) { return event.RemainCount < 0 ? 410.0f : 474.0f; }
  Rectangle GetRect() const override { return {0, 0, 964, 410}; }
  void Update(const ShopItemEventModel& event, bool isNew);

 private:
  std::unique_ptr<GoodsTermsView> terms_;
  std::shared_ptr<EventBanner> banner_;
  std::shared_ptr<BitmapFontDisplay> duration_, remain_;
  std::shared_ptr<MovieClip> remainLabel_;
  std::shared_ptr<NewIcon> new_;
  std::shared_ptr<NotificationIconView> notification_;
};

}  // namespace game
