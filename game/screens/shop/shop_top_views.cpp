/*
 * Builds the scrolling contents of the shop's top and the cell for one structure set. The base
 * class keeps a column of plates in design units, scaled as a whole: constructors call AddPlate
 * from top to bottom and FinishPlates once at the end, which sizes the scroll area. Taps are
 * passed to callbacks given by the owner, so nothing here opens a screen. Icons and counts are
 * kept as members where the owner refreshes them later.
 */
#include "game/screens/shop/shop_top_views.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/screens/shop/goods_cells.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/shop/pack_banner.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/icon_factory.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;
using namespace Content;

namespace {

// In units of the design, like every height given to AddPlate; scale_ is applied to the column as
// a whole.
constexpr float PLATE_WIDTH = 1015, GAP = 24;

// The ways into the exchange shops, by the parts of their symbol.
struct Way {
  const char *shop, *button;
  Content::Name content;
};
// Each row names a clip of the ShopTopView plate, a button inside it and what the button opens.
// The content is also the key of new_. UpdateNewIcons dereferences new_ by such keys without a
// test, and operator[] would insert a null pointer for a missing one, so the rows it names must
// stay.
constexpr Way WAYS[] = {
    {"card_trade_mc", "card_btn", SHOP_CARD_TRADE_CARD},
    {"reverseCoin_mc", "card_btn", SHOP_REVERSE_COIN_CARD},
    {"reverseCoin_mc", "evoItem_btn", SHOP_REVERSE_COIN_EVOITEM},
    {"reverseCoin_mc", "event_btn", SHOP_REVERSE_COIN_EVENT},
    {"battleCoin_mc", "card_btn", SHOP_BATTLE_COIN_CARD},
    {"royal_medal_mc", "card_btn", SHOP_ROYAL_MEDAL_CARD},
};

// The plate must contain a clip called new_mc, which fixes where the icon sits. The icon is made
// even when hidden, so that later updates only switch its visibility.
std::shared_ptr<NewIcon> AddNewIcon(const std::shared_ptr<DisplayObject>& plate, bool isNew = false) {
  const auto icon =
      Place(*AppDisplayObjectContainer::AsMovieClip(plate, "new_mc"), std::make_shared<NewIcon>(NewIconType::CELL));
  icon->visible = isNew;
  return icon;
}

// Aligned right at x 970, so longer numbers grow to the left and stay within the 1015 of the
// plate.
std::shared_ptr<BitmapFontDisplay> CountAt(DisplayObjectContainer& plate, NumberStyle style, std::int64_t count) {
  return Place(plate, ChromeParts::Number(style, 48, BitmapFontDisplay::Align::RIGHT, NumberText(count)), 970, 26);
}

}  // namespace

// --- The column

ShopTopScrollView::ShopTopScrollView(const Rectangle& contentRect)
    : plates_(std::make_shared<DisplayObjectContainer>()), scale_(LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR) {
  // Has to come first, since the scroll view is placed on Asset().
  AddAsset();
  scroll_ = AddDestroyableItem(Place(
      *Asset(), std::make_shared<ScrollView>(contentRect.width, contentRect.height, 5 * scale_, 40 * scale_, 0.0f),
      contentRect.x, contentRect.y));
  scroll_->AddItem(plates_);
  Scale(*plates_, scale_);
  // Centres the column: with a width of 1125 and a scale of 1, (1125 - 1015) / 2 leaves 55 on
  // either side.
  plates_->x = (contentRect.width - PLATE_WIDTH * scale_) / 2;
  scroll_->SetMaskEnabled(true);
}

// height_ is where the next plate begins. After a banner of 245 it is 269, so a plate of 196 lands
// at y 269 and leaves height_ at 489.
void ShopTopScrollView::AddPlate(const std::shared_ptr<DisplayObject>& plate, float height) {
  plates_->AddChild(plate);
  plate->y = height_;
  height_ += height + GAP;
}

void ShopTopScrollView::FinishPlates() {
  // Here the design height becomes screen units. Plates added after this call would not count
  // towards the scroll area.
  scroll_->SetContentSize(scroll_->MaskRect().width, height_ * scale_, true);
}

// --- Packs

ShopTopPackView::ShopTopPackView(const Rectangle& contentRect, const Packs& packs, bool hasStructureSets,
                                 bool isStructureSetNew,
                                 std::function<void(const ImmutablePurchaseSaleModel&)> openPack,
                                 std::function<void()> openStructureSets)
    : ShopTopScrollView(contentRect) {
  constexpr Vector2 BANNER{1015, 245};
  std::vector<int> labels;
  for (const ImmutablePurchaseSaleModel& pack : packs) {
    // Packs labelled 1, 1, 2 give two banners, for the first and the third; the second is skipped,
    // and order is kept.
    if (std::ranges::count(labels, pack.Label) > 0) continue;
    labels.push_back(pack.Label);
    const auto banner = AddDestroyableItem(std::make_shared<PackBanner>(BANNER.x, BANNER.y, true));
    AddPlate(banner, BANNER.y);
    banner->Update(pack.AssetBundleName);
    // The button holds copies of the callback and the pack, because both parameters belong to the
    // caller and the tap comes later.
    AddDestroyableItem(ButtonOn(*banner, [openPack, pack] { openPack(pack); }));
  }
  if (hasStructureSets) {
    const auto plate = CreateShopClip("StructureSetView");
    AddPlate(plate, 196);
    const auto button = AsMovieClip(plate, "btn");
    const auto icon = AddDestroyableItem(AddNewIcon(button, isStructureSetNew));
    AddDestroyableItem(ButtonOn(*button, [icon, open = std::move(openStructureSets)] {
      // Hidden by hand, as this view is not rebuilt before the sets open.
      icon->visible = false;
      open();
    }));
  }
  if (packs.empty() && !hasStructureSets) {
    const auto label = CreateShopClip("NoPackLabel");
    AddPlate(label, 200);
    // The position is set after AddPlate, which writes y itself and would otherwise undo it.
    label->x = PLATE_WIDTH / 2;
    label->y = 200;
  }
  FinishPlates();
}

// --- Exchange shops

ShopTopPurchaseView::ShopTopPurchaseView(const Rectangle& contentRect, const EventCoinListModel::Coins& coins,
                                         std::function<void(const std::string& eventCoinId)> openEventCoinShop,
                                         std::function<void(Content::Name)> openShop)
    : ShopTopScrollView(contentRect) {
  // The id is copied into the callback, so the tap doesn't depend on the coin model still
  // existing.
  for (const auto& coin : coins) AddCoin(*coin, [openEventCoinShop, id = coin->EventCoinId] { openEventCoinShop(id); });
  const auto plate = CreateShopClip("ShopTopView");
  AddPlate(plate, 1000);
  for (const Way& way : WAYS) {
    const auto button = AsMovieClip(AsMovieClip(plate, way.shop), way.button);
    AddDestroyableItem(ButtonOn(*button, [openShop, content = way.content] { openShop(content); }));
    new_[way.content] = AddDestroyableItem(AddNewIcon(button));
  }
  // Both counts start at 0 and show real values only once the owner calls UpdateCoinCounts.
  reverseCoins_ = AddDestroyableItem(CountAt(*AsMovieClip(plate, "reverseCoin_mc"), NumberStyle::EMERALD100, 0));
  battleCoins_ = AddDestroyableItem(CountAt(*AsMovieClip(plate, "battleCoin_mc"), NumberStyle::BATTLE_COIN100, 0));
  FinishPlates();
}

// Adds to coinsNew_ once per call, so the icons stand in the order of the coins given to the
// constructor.
void ShopTopPurchaseView::AddCoin(const EventCoinModel& coin, std::function<void()> open) {
  const auto plate = CreateShopClip("EventCoinView");
  AddPlate(plate, 420);
  AsMovieClip(plate, "icon_mc")->AddChild(IconFactory::EventCoin(coin.EventCoinId, 72, {}));
  AsTextField(plate, "name_txt")->SetText(coin.EventName);
  AddDestroyableItem(CountAt(*plate, NumberStyle::WHITEPURPLE100, coin.EventCoin));

  const auto button = AsMovieClip(plate, "banner_btn");
  const auto picture = AddDestroyableItem(
      Place(*AsMovieClip(button, "banner_mc"), std::make_shared<BannerView>([](const std::string& id) {
        return AssetName{"eventcoin/" + id, "shop_banner"};
      })));
  picture->Update(coin.EventCoinId, 936, 216);
  AsTextField(button, "toTime_txt")->SetText(ChromeParts::EndText(coin.ToTime, "開催期間"));
  // Worked out once, at building; the text does not count down while the plate stays on show.
  AsTextField(button, "rest_txt")->SetText(ChromeParts::RestText(APIClock::Now(), coin.ToTime));
  AddDestroyableItem(ButtonOn(*button, std::move(open)));
  coinsNew_.push_back(AddDestroyableItem(AddNewIcon(button)));
}

void ShopTopPurchaseView::UpdateCoinCounts(std::int64_t reverseCoins, std::int64_t battleCoins) {
  reverseCoins_->SetString(NumberText(reverseCoins));
  battleCoins_->SetString(NumberText(battleCoins));
}

// Each question may note what it has seen, so they keep this order.
void ShopTopPurchaseView::UpdateNewIcons(const ShopStatusCache::PurchaseTab& latest) {
  using namespace ShopStatusCache;
  new_[SHOP_CARD_TRADE_CARD]->visible = IsNewCardTradeCard(latest.CardTrade);
  new_[SHOP_REVERSE_COIN_CARD]->visible = IsNewReverseCoinCard(latest.ReverseCoin);
  new_[SHOP_REVERSE_COIN_EVENT]->visible = ReverseCoinEvent().IsNew(latest.ReverseCoinEventLatestTime);
  new_[SHOP_BATTLE_COIN_CARD]->visible = BattleCoinCard().IsNew(latest.BattleCoinCardLatestTime);
  new_[SHOP_ROYAL_MEDAL_CARD]->visible = IsNewRoyalMedalCard(latest.RoyalMedalCardLatestTimes);
  const std::vector<bool> flags = EventCoinNewFlags(latest.EventCoins);
  // Stops at the shorter of the two: with three icons and two flags, the third icon is left as it
  // was.
  for (std::size_t i = 0; i < std::min(flags.size(), coinsNew_.size()); ++i) coinsNew_[i]->visible = flags[i];
}

// --- Sets

StructurePackCell::StructurePackCell(PositiveCallback selected) : AbstractCell(std::move(selected)) {
  // The constructor makes the parts once and leaves them blank; Update fills them and can be
  // repeated with another sale, so it must set everything that differs between sets.
  AddAsset(CreateShopClip("StructurePackCell"));
  const auto base = AsMovieClip(Asset(), "base_mc");
  banner_ =
      AddDestroyableItem(Place(*AsMovieClip(base, "banner_mc"), std::make_shared<PackBanner>(964.0f, 232.0f, true)));
  const auto label = Place(*Asset(), CreateShopClip("TradableCountLabel"), 644, 306);
  remain_ = AddDestroyableItem(
      Place(*label, ChromeParts::Number(NumberStyle::YELLOW100, 40, BitmapFontDisplay::Align::RIGHT), 214, 10));
  new_ = AddDestroyableItem(Place(*Asset(), std::make_shared<NewIcon>(NewIconType::CELL), 837, -6));
  AddDestroyableItem(ButtonOn(*base, [this] { SelectPositive(); }));
}

// The time comes from the caller, so that all rows count from the same moment.
void StructurePackCell::Update(double now, bool isNew, const ImmutablePurchaseSaleModel& sale) {
  banner_->Update(sale.AssetBundleName);
  AsTextField(Asset(), "toTime_txt")->SetText(ChromeParts::EndText(sale.ToTime, "開催期間"));
  AsTextField(Asset(), "rest_txt")->SetText(ChromeParts::RestText(now, sale.ToTime));
  remain_->SetString(NumberText(sale.SaleRemainTimes));
  UpdateNew(isNew);
}

// Separate from Update, so that a tap can clear the icon without filling the cell again.
void StructurePackCell::UpdateNew(bool isNew) {
  new_->visible = isNew;
}

}  // namespace game
