/*
 * Draws the rows of the shops' lists: single goods, sets, card trades, groups, events, and what a
 * set contains. ShopItemGroupCell is the row of goods; it shows either its own group view or an
 * inner ShopItemCell for the form that fits, making each when first needed. Rows are reused, so
 * Update clears what depends on the last goods before it adds new parts, and taps report the row's
 * Index and not the goods. Height is worked out apart from the drawing and has to agree with what
 * ShopItemCell places below its plate. GoodsTermsView writes price and period for ShopItemCell and
 * ShopEventCell.
 */
#include "game/screens/shop/goods_cells.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/models/shop/card_trade.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/goods_thumbnails.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/icons/title_icons.h"
#include "game/ui/widgets/texts/cell_texts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using ChromeParts::ButtonOn;
using ChromeParts::Place;
using Align = BitmapFontDisplay::Align;

namespace {

// LABEL_DROP is negative, so a label begins 4 above the plate's lower edge: at 280 under an item
// and at 380 under a set or group.
constexpr float ROW_GAP = 11, BELOW_HEIGHT = 65, LABEL_DROP = -4;  // of what stands below a row's plate
constexpr float ITEM_HEIGHT = 284, GROUP_HEIGHT = 384;
constexpr std::size_t THUMBNAILS_OF_GROUP = 3, THUMBNAILS_OF_SET = 6, EXTRA_CARDS = 4;

// How a shop writes its prices, and the sign of what it takes.
NumberStyle PriceStyleOf(ShopType shop) {
  switch (shop) {
    case ShopType::REVERSE_COIN:
      return NumberStyle::EMERALD100;
    case ShopType::BATTLE_COIN:
      return NumberStyle::BATTLE_COIN100;
    case ShopType::EVENT_COIN:
      return NumberStyle::WHITEPURPLE100;
    case ShopType::ROYAL_MEDAL_1:
      return NumberStyle::RoyalMedal1_100;
    case ShopType::ROYAL_MEDAL_2:
      return NumberStyle::RoyalMedal2_100;
    case ShopType::ROYAL_MEDAL_3:
      return NumberStyle::RoyalMedal3_100;
    // Shops without a case, such as those of the skin coin, get this style.
    default:
      return NumberStyle::CREAM100;
  }
}

// Returns null for a shop without a sign, and GoodsTermsView then leaves the place empty.
std::shared_ptr<MovieClip> CoinOf(ShopType shop, const std::string& eventCoinId) {
  using namespace IconFactory;
  if (shop == ShopType::REVERSE_COIN) return ReverseCoin_S(58);
  if (shop == ShopType::BATTLE_COIN) return Sized(BattleCoin_Circle(), 62);
  if (shop == ShopType::EVENT_COIN) return EventCoin(eventCoinId, 70, {0, -5});
  if (ShopDefinition::IsRoyalMedalShop(shop)) return RoyalMedal_Circle(shop, 64);
  return shop == ShopType::SKIN_COIN || shop == ShopType::SKIN_COIN_CHARA ? SkinCoin(78) : nullptr;
}

int GroundOf(const AbstractShopItemModel& item) {
  constexpr int PLAIN = 1, OTHERS = 5, GENERAL = 6;
  if (const auto* evolution = dynamic_cast<const EvoItemModel*>(&item)) {
    if (evolution->Type == EvolutionItemType::GENERAL) return GENERAL;
    return evolution->Type == EvolutionItemType::OTHER ? OTHERS : PLAIN;
  }
  const auto* goods = dynamic_cast<const IShopItemCard*>(&item);
  // Frames count from 1, hence the tribe plus one, with 5 as the last: tribe 2 gives 3, tribe 4
  // and above give 5. Goods without a card stay on the plain ground.
  return goods && goods->Card ? std::min(static_cast<int>(goods->Card->Tribe) + 1, OTHERS) : PLAIN;
}

// An amount at the end of the name is never cut.
void FitName(const std::shared_ptr<DisplayObject>& asset, const std::string& name, float width) {
  const auto [words, amount] = TextUtils::Split(name);
  const auto field = AppDisplayObjectContainer::AsTextField(asset, "name_txt");
  TextUtils::SetTextAndWidthWithAutoSize(*field, words, width, {30, 36, amount, "…"});
}

void ShowPeriod(const std::shared_ptr<DisplayObject>& asset, double toTime) {
  AppDisplayObjectContainer::AsTextField(asset, "toTime_txt")->SetText(ChromeParts::EndText(toTime, "交換可能期間"));
  // The time left is that of the last Update; it does not run on by itself.
  AppDisplayObjectContainer::AsTextField(asset, "rest_txt")->SetText(ChromeParts::RestText(APIClock::Now(), toTime));
}

std::shared_ptr<ShopThumbnailSwf> ThumbnailOf(const AbstractShopItemModel& item, DisplayObjectContainer& place,
                                              float left, float scale, std::function<void(int)> tapped, int index) {
  auto thumbnail = Place(place, std::make_shared<ShopThumbnailSwf>(std::move(tapped)), left);
  // The number that tapped gets back, which tells apart the thumbnails of one row.
  thumbnail->SetIndex(index);
  thumbnail->Update(item);
  AppDisplayObjectContainer::Scale(*thumbnail, scale);
  return thumbnail;
}

// The sign of a kind of goods before their name, which makes room for it.
std::shared_ptr<DisplayObject> PlaceNameIcon(const std::shared_ptr<DisplayObject>& asset,
                                             const AbstractShopItemModel& item) {
  const auto icon = IconFactory::Sized(IconFactory::ShopNameIcon(item), 45);
  // Set in both cases, because a reused cell may have had an icon before.
  AppDisplayObjectContainer::AsTextField(asset, "name_txt")->x = icon ? 300 : 250;
  return icon ? Place(*AppDisplayObjectContainer::AsMovieClip(asset, "icon_mc"), icon) : nullptr;
}

std::shared_ptr<NewIcon> AddNewIcon(DisplayObjectContainer& asset) {
  const auto icon = Place(asset, std::make_shared<NewIcon>(NewIconType::CARD), 846, -10);
  icon->visible = false;
  return icon;
}

std::shared_ptr<NotificationIconView> AddNotificationIcon(DisplayObjectContainer& asset) {
  return Place(asset, std::make_shared<NotificationIconView>(), 0, -15);
}

// right is the edge where the number ends; it grows to the left.
std::shared_ptr<BitmapFontDisplay> CountOn(MovieClip& label, float right) {
  return Place(label, ChromeParts::Number(NumberStyle::YELLOW100, 40, Align::RIGHT), right, 10);
}

}  // namespace

std::shared_ptr<MovieClip> CreateShopClip(std::string_view symbol) {
  return LinkageSWF::CreateMovieClip(LinkageSWF::SHOP, symbol);
}

// --- Price and period

GoodsTermsView::GoodsTermsView(MovieClip& asset, ShopType shop, const std::string& eventCoinId, Vector2 pricePlace)
    : asset_(asset),
      place_(pricePlace),
      price_(asset.AddChild(ChromeParts::Number(PriceStyleOf(shop), 60, Align::RIGHT))),
      salePrice_(asset.AddChild(ChromeParts::Number(NumberStyle::PINK100, 60, Align::RIGHT))) {
  // The sale price stands where the regular one otherwise does, and stays there; it is price_ that
  // moves.
  salePrice_->x = pricePlace.x;
  salePrice_->y = pricePlace.y;
  if (const auto coin = CoinOf(shop, eventCoinId))
    AppDisplayObjectContainer::AsMovieClip(asset.shared_from_this(), "coin_mc")->AddChild(coin);
}

// During a sale the regular price is small and struck out.
void GoodsTermsView::Update(const AbstractShopItemModel& item) {
  const bool isSale = item.IsSaleState();
  const auto self = asset_.shared_from_this();
  ShowPeriod(self, item.CurrentToTime());
  // The period has been written by now; price, sale sign and stroke are left untouched.
  if (item.GetItemType() == ShopItemType::CARD_TRADE) return;  // its price are cards
  // With the place at 676, 118 a sale puts the regular price at 336, 100 in size 40, growing to
  // the right, and the sale price keeps its right edge at 676. All is set in both cases, since the
  // row may have shown a sale before.
  price_->align = isSale ? Align::LEFT : Align::RIGHT;
  price_->SetSize(isSale ? 40 : 60);
  price_->SetString(NumberText(item.Price));
  price_->x = isSale ? place_.x - 340 : place_.x;
  price_->y = isSale ? place_.y - 18 : place_.y;
  salePrice_->SetString(isSale ? NumberText(item.CurrentPrice()) : "");
  const auto through = AppDisplayObjectContainer::AsMovieClip(self, "through_mc");
  AppDisplayObjectContainer::AsMovieClip(self, "sale_mc")->visible = through->visible = isSale;
  // Measured after size and text are set. The 16 extra are 8 on either side, as the stroke begins
  // 8 before the price.
  if (isSale) through->SetWidth(price_->width() + 16);
  through->x = price_->x - 8;
  through->y = price_->y + 18;
}

// --- One piece of goods

ShopItemCell::ShopItemCell(ShopType shop, const std::string& eventCoinId, GoodsCellActions actions, Form form)
    : form_(form), actions_(std::move(actions)) {
  // The form fixes the clip for the life of the cell, so Update must be given goods of that form.
  AddAsset(CreateShopClip(form == Form::ITEM  ? "PurchaseItemCell"
                          : form == Form::SET ? "PurchaseSetItemCell"
                                              : "PurchaseCardTradeCell"));
  const auto asset = AssetAsMovieClip();
  terms_ = std::make_unique<GoodsTermsView>(*asset, shop, eventCoinId, Vector2{676, 118});
  rarity_ = AddDestroyableItem(Place(*asset, std::make_shared<RarityStarViewSwf>(RarityStarStyle::PLAIN), 0, 38));
  // Index is read at the tap, so the button reports the row that the cell holds then.
  button_ = AddDestroyableItem(ButtonOn(*AsMovieClip(asset, "purchase_btn"), [this] {
    if (actions_.buy) actions_.buy(Index);
  }));
  if (form != Form::ITEM) {
    AddDestroyableItem(ButtonOn(*AsMovieClip(asset, "contents_btn"), [this] {
      if (actions_.detail) actions_.detail(Index);
    }));
  }
  new_ = AddDestroyableItem(AddNewIcon(*asset));
  notification_ = AddDestroyableItem(AddNotificationIcon(*asset));
}

void ShopItemCell::Update(const ShopItem& item, const GoodsCellState& state) {
  // Both lists are emptied and filled anew below. Thumbnails need EndView, while the parts are
  // merely taken off.
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  for (const auto& part : std::exchange(parts_, {})) part->RemoveFromParent();

  AsMovieClip(Asset(), "base_mc")->gotoAndStop(GroundOf(*item));
  ShowName(*item);
  terms_->Update(*item);
  const auto place = AsMovieClip(Asset(), "thumb_mc");
  // A set's own picture takes no taps: its contents are numbered from 0 too, and the two could not
  // be told apart.
  thumbnails_.push_back(ThumbnailOf(*item, *place, 0, 1, form_ == Form::SET ? nullptr : OnThumbnail(), 0));
  if (const auto* set = dynamic_cast<const ShopItemSetModel*>(item.get()))
    ShowContents(set->ContentsList, set->ContentsCount);
  if (const auto* trade = dynamic_cast<const ShopItemCardTradeModel*>(item.get()))
    ShowExtraCards(trade->ExtraBonusCard);
  ShowBelow(*item, state.showsRemainCount);
  notification_->Update(item->NotificationEnabled);
  new_->visible = state.isNew;
  // The colour follows the remaining count, the tap follows isBuyable; a row with 0 left can look
  // disabled and still answer when the state allows it.
  button_->UpdateNormalColor(item->RemainCount == 0 ? button_->DisabledColor : UIButtonColor::DEFAULT_COLOR);
  button_->SetEnabled(state.isBuyable);
}

void ShopItemCell::ShowName(const AbstractShopItemModel& item) {
  const auto* evolution = dynamic_cast<const EvoItemModel*>(&item);
  rarity_->visible = evolution != nullptr;
  if (evolution) rarity_->Update(evolution->Rarity);
  // Right edge at 914: stars 120 wide begin at 794. The width is known after Update, so this comes
  // last.
  rarity_->x = 914 - rarity_->width();
  if (form_ == Form::SET) return FitName(Asset(), item.Name, 860);
  // Kept among the parts so that the next Update takes it off.
  if (const auto icon = PlaceNameIcon(Asset(), item)) parts_.push_back(icon);
  // Stars share the line with the name, which gets 120 less.
  FitName(Asset(), item.Name, evolution ? 500 : 620);
}

std::function<void(int)> ShopItemCell::OnThumbnail() {
  return [this](int thumbnail) {
    if (actions_.thumbnail) actions_.thumbnail(Index, thumbnail);
  };
}

void ShopItemCell::ShowContents(const std::vector<ShopItem>& contents, int count) {
  const auto place = AsMovieClip(Asset(), "contents_mc");
  // Six at most, at 14, 114 and so on to 514, in half size. Their numbers index ContentsList.
  for (std::size_t i = 0; i < std::min(contents.size(), THUMBNAILS_OF_SET); ++i)
    thumbnails_.push_back(
        ThumbnailOf(*contents[i], *place, 14 + 100 * static_cast<float>(i), 0.5f, OnThumbnail(), static_cast<int>(i)));
  // count is the model's own total: 6 leaves the sign hidden, 7 shows it.
  AsMovieClip(place, "others_mc")->visible = count > static_cast<int>(THUMBNAILS_OF_SET);
}

// What comes with the card. They follow the card itself among the thumbnails.
void ShopItemCell::ShowExtraCards(const MetaCards& cards) {
  const auto place = AsMovieClip(Asset(), "extra_mc");
  place->visible = !cards.empty();
  for (std::size_t i = 0; i < std::min(cards.size(), EXTRA_CARDS); ++i) {
    // 0 is the card itself, so the extras are 1 to 4, at 12, 116, 220 and 324.
    const int index = static_cast<int>(i) + 1;
    const auto thumbnail =
        Place(*place,
              CardThumbnailSwf::Create([show = OnThumbnail(), index](CardThumbnailSwf&) { show(index); }, false, false),
              12 + 104 * static_cast<float>(i), 34);
    thumbnail->Update(cards[i], CardSort::GETTIME);
    Scale(*thumbnail, 0.5f);
    thumbnails_.push_back(thumbnail);
  }
}

// Who may have it at the left, how often at the right.
void ShopItemCell::ShowBelow(const AbstractShopItemModel& item, bool showsRemainCount) {
  const float top = (form_ == Form::SET ? GROUP_HEIGHT : ITEM_HEIGHT) + LABEL_DROP;
  const auto add = [&](std::string_view symbol, float left) {
    const auto label = Place(*Asset(), CreateShopClip(symbol), left, top);
    parts_.push_back(label);
    return label;
  };
  if (item.ExistClassRestricted()) {
    const auto icon =
        Place(*add("ClassLimitBalloon", 20), std::make_shared<SeasonMatchIconViewSwf>(ClassMatchIconSize::S), 12, 6);
    icon->UpdateIcon(item.NeedClassId, ClassRankId::UNKNOWN);
    Scale(*icon, 0.8f);
  }
  if (item.ExistDeckMasterRestricted()) {
    const auto icon = Place(*add("NeedDeckMasterLimitBalloon", 20), IconFactory::CreateDeckMaster(46), 14, 6);
    icon->gotoAndStop(static_cast<int>(item.NeedDeckMaster));
  }
  // A negative count is not shown at all; 0 is.
  if (item.RemainCount >= 0 && showsRemainCount)
    CountOn(*add("TradableCountLabel", 644), 214)->SetString(NumberText(item.RemainCount));
}

// Thumbnails change with each Update and are not among the destroyable items, so they are ended
// here.
void ShopItemCell::Destroy() {
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  AbstractCell::Destroy();
}

// --- A row of a list

ShopItemGroupCell::ShopItemGroupCell(ShopType shop, std::string eventCoinId, GoodsCellActions actions)
    : shop_(shop), eventCoinId_(std::move(eventCoinId)), actions_(std::move(actions)) {
  AddAsset();
}

// Has to use the conditions of ShowBelow, or a label would run into the next row. Goods with a
// count shown take 284 + 11 + 65 = 360; a set without anything below takes 384 + 11 = 395.
float ShopItemGroupCell::Height(const ShopItemGroupModel& group, bool showsRemainCount) {
  const auto& first = group.GetFirstItem();
  const bool isHigh = group.HasGroup() || first.GetItemType() == ShopItemType::SET;
  const bool hasBelow =
      (showsRemainCount && first.RemainCount >= 0) || first.ExistClassRestricted() || first.ExistDeckMasterRestricted();
  return (isHigh ? GROUP_HEIGHT : ITEM_HEIGHT) + ROW_GAP + (hasBelow ? BELOW_HEIGHT : 0);
}

void ShopItemGroupCell::Update(const ShopItemGroupModel& group, const GoodsCellState& state) {
  using enum ShopItemCell::Form;
  // The group must hold at least one item.
  const ShopItem& first = group.ItemList.front();
  const ShopItemType kind = first->GetItemType();
  const ShopItemCell::Form form = kind == ShopItemType::SET          ? SET
                                  : kind == ShopItemType::CARD_TRADE ? CARD_TRADE
                                                                     : ITEM;
  if (group_) group_->visible = group.HasGroup();
  // Runs before the lookup below, which can add an empty slot to the map; the line after it fills
  // the slot, so this loop meets no null.
  for (const auto& [other, cell] : cells_) cell->visible = !group.HasGroup() && other == form;
  if (group.HasGroup()) return ShowGroup(group, state);
  std::shared_ptr<ShopItemCell>& cell = cells_[form];
  if (!cell) cell = Asset()->AddChild(std::make_shared<ShopItemCell>(shop_, eventCoinId_, actions_, form));
  // The inner cell is unknown to the list and its taps report its own Index, so the row is passed
  // on at each Update.
  cell->Index = Index;
  cell->Update(first, state);
}

void ShopItemGroupCell::ShowGroup(const ShopItemGroupModel& group, const GoodsCellState& state) {
  // Built at the first group and then kept, hidden while the row shows single goods.
  if (!group_) {
    group_ = Asset()->AddChild(CreateShopClip("ShopGroupItemCell"));
    AsMovieClip(group_, "base_mc")->gotoAndStop(1);
    const auto label = Place(*group_, CreateShopClip("GroupTradeableCountLabel"), 474, GROUP_HEIGHT + LABEL_DROP);
    entries_ = AddDestroyableItem(CountOn(*label, 106));
    remain_ = AddDestroyableItem(CountOn(*label, 388));
    // Opening a group goes through buy as well; the receiver has to tell it from a purchase.
    detailButton_ = AddDestroyableItem(ButtonOn(*AsMovieClip(group_, "detail_btn"), [this] { actions_.buy(Index); }));
    new_ = AddDestroyableItem(AddNewIcon(*group_));
    notification_ = AddDestroyableItem(AddNotificationIcon(*group_));
  }
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  // Period and remaining count of the first item stand for the whole group.
  const AbstractShopItemModel& first = group.GetFirstItem();
  FitName(group_, group.GroupName, 860);
  ShowPeriod(group_, first.CurrentToTime());
  const auto tapped = [this](int thumbnail) {
    if (actions_.thumbnail) actions_.thumbnail(Index, thumbnail);
  };
  // Three at most, at 0, 210 and 420; entries_ still tells the full number.
  for (std::size_t i = 0; i < std::min(group.ItemList.size(), THUMBNAILS_OF_GROUP); ++i)
    thumbnails_.push_back(ThumbnailOf(*group.ItemList[i], *AsMovieClip(group_, "thumbs_mc"),
                                      210 * static_cast<float>(i), 1, tapped, static_cast<int>(i)));
  remain_->visible = first.RemainCount >= 0;
  remain_->SetString(NumberText(std::max(first.RemainCount, 0)));
  entries_->SetString(NumberText(group.ItemList.size()));
  detailButton_->SetEnabled(state.isBuyable);
  notification_->Update(group.HasNotificationCard());
  new_->visible = state.isNew;
}

void ShopItemGroupCell::Destroy() {
  for (auto& thumbnail : std::exchange(thumbnails_, {})) EndView(thumbnail);
  for (auto& [form, cell] : cells_) EndView(cell);
  AbstractCell::Destroy();
}

// --- The contents of a set

ShopItemSetContentsCell::ShopItemSetContentsCell(std::function<void(int)> tapped) : tapped_(std::move(tapped)) {
  AddAsset(CreateShopClip("PurchaseSetItemContentsCell"));
}

void ShopItemSetContentsCell::Update(const AbstractShopItemModel& item) {
  EndView(thumbnail_);
  if (icon_) icon_->RemoveFromParent();
  AsMovieClip(Asset(), "base_mc")->gotoAndStop(GroundOf(item));
  // Null for goods without a sign, so the next Update finds nothing to take off.
  icon_ = PlaceNameIcon(Asset(), item);
  FitName(Asset(), item.Name, 620);
  // The row has a single thumbnail, so its number is dropped and the row reported.
  const auto tapped = [this](int) {
    if (tapped_) tapped_(Index);
  };
  thumbnail_ = ThumbnailOf(item, *AsMovieClip(Asset(), "thumb_mc"), 0, 1, tapped, 0);
}

void ShopItemSetContentsCell::Destroy() {
  EndView(thumbnail_);
  AbstractCell::Destroy();
}

// --- Events

ShopEventCell::ShopEventCell(std::function<void(int)> buy) {
  AddAsset(CreateShopClip("ReverseCoinPurchaseEventCell"));
  const auto asset = AssetAsMovieClip();
  banner_ = AddDestroyableItem(Place(*AsMovieClip(asset, "banner_mc"), std::make_shared<EventBanner>()));
  // Events are offered for reverse coins alone, hence no coin id.
  terms_ = std::make_unique<GoodsTermsView>(*asset, ShopType::REVERSE_COIN, "", Vector2{676, 232});
  duration_ = AddDestroyableItem(Place(*asset, ChromeParts::Number(NumberStyle::PINK100, 52, Align::RIGHT), 190, 232));
  // Kept as a member so that Update can hide it together with the number, its child.
  remainLabel_ = Place(*asset, CreateShopClip("TradableCountLabel"), 644, 386);
  remain_ = AddDestroyableItem(CountOn(*remainLabel_, 214));
  AddDestroyableItem(ButtonOn(*AsMovieClip(asset, "purchase_btn"), [this, buy = std::move(buy)] {
    if (buy) buy(Index);
  }));
  new_ = AddDestroyableItem(AddNewIcon(*asset));
  notification_ = AddDestroyableItem(AddNotificationIcon(*asset));
}

// The parts are made once in the constructor and refilled here, so nothing has to be cleared
// first.
void ShopEventCell::Update(const ShopItemEventModel& event, bool isNew) {
  banner_->Update(event.BattleId, 936, 178);
  terms_->Update(event);
  duration_->SetString(NumberText(event.Duration));
  remainLabel_->visible = event.RemainCount >= 0;
  remain_->SetString(NumberText(std::max(event.RemainCount, 0)));
  AsMovieClip(Asset(), "check_mc")->visible = event.IsCleared;
  new_->visible = isNew;
  notification_->Update(event.NotificationEnabled);
}

}  // namespace game
