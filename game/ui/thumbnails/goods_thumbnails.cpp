/*
 * Turns shop goods, staked rewards, gacha results and evolution needs into thumbnails. Two helpers
 * choose the inner view by the kind of the model, and the classes place that view in a container
 * of their own. Views with exchangeable content end the old inner view before they build the next,
 * and end the last one in Destroy. Fixed parts are made in the constructors and belong to the list
 * of destroyable items instead.
 */
#include "game/ui/thumbnails/goods_thumbnails.h"

#include "engine/base/number_text.h"
#include "game/base/waiting/timers.h"
#include "game/models/growth/evolution.h"
#include "game/models/shop/shop_items.h"
#include "game/services/assets/asset_bundle_loader.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/thumbnails/card_widgets.h"
#include "game/ui/thumbnails/placing.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/icons/badges.h"
#include "game/ui/widgets/icons/icon_factory.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using InnerThumbnail = std::shared_ptr<ThumbnailSwf>;

// Hands the same thumbnail back, so that a kind can be built and labelled in one expression.
InnerThumbnail WithAmount(InnerThumbnail thumbnail, std::int64_t amount, bool useCross) {
  thumbnail->UpdateAmount(amount, useCross);
  return thumbnail;
}

// For goods that are mostly had one by one.
InnerThumbnail WithAmountIfAny(InnerThumbnail thumbnail, std::int64_t amount) {
  // An amount of 0 or less leaves the label as it was: 3 is written with a cross, 0 is not written
  // at all.
  return amount > 0 ? WithAmount(std::move(thumbnail), amount, true) : thumbnail;
}

std::shared_ptr<MaterialThumbnailSwf> MaterialThumbnailOf(const AssetName& picture) {
  auto thumbnail = std::make_shared<MaterialThumbnailSwf>();
  thumbnail->Update(picture);
  return thumbnail;
}

// Whatever is not one of the first three types comes out as SKIN_COIN, so ask for coin goods only.
// ThumbnailOfGoods does so after its cast to ShopItemCoinModel.
RewardType RewardTypeOfCoins(ShopItemType type) {
  if (type == ShopItemType::GOLD) return RewardType::GOLD;
  if (type == ShopItemType::REVERSE_COIN) return RewardType::REVERSE_COIN;
  return type == ShopItemType::BATTLE_COIN ? RewardType::BATTLE_COIN : RewardType::SKIN_COIN;
}

// Tries the model types one after another and returns at the first that fits. The tap action
// reaches cards, skins, characters, tags and boxes; evolution items, coins, tickets and sets drop
// it. Goods that match no cast give the symbol of a set or, for any other type, null.
InnerThumbnail ThumbnailOfGoods(const AbstractShopItemModel& item, const ThumbnailSwf::Action& tapped) {
  if (const auto* goods = dynamic_cast<const IShopItemCard*>(&item)) {
    // Stays empty without a tap action, so that the card is told of none. Otherwise it drops the
    // card argument, which the action does not take.
    CardThumbnailSwf::SelectedCallback selected;
    if (tapped) selected = [tapped](CardThumbnailSwf&) { tapped(); };
    const auto card = CardThumbnailSwf::Create(std::move(selected), false, false);
    card->Update(goods->Card, CardSort::GETTIME);
    // The status gives way to the amount: with an amount of 3 the card shows the count and no
    // status, with 0 the status and no count.
    card->SetStatusHidden(goods->Amount > 0);
    return WithAmountIfAny(card, goods->Amount);
  }
  if (const auto* goods = dynamic_cast<const EvoItemModel*>(&item)) {
    const auto thumbnail = std::make_shared<EvolutionItemThumbnailSwf>(false);
    thumbnail->Update(*goods, false);
    return WithAmountIfAny(thumbnail, goods->Amount);
  }
  if (const auto* goods = dynamic_cast<const ShopItemCoinModel*>(&item))
    return WithAmount(SymbolThumbnailSwf::Of(RewardTypeOfCoins(item.GetItemType())), goods->Amount, false);
  if (const auto* goods = dynamic_cast<const ShopItemGachaTicketModel*>(&item))
    return WithAmount(MaterialThumbnailOf(AssetNameTable::GachaTicket(goods->Ticket.GachaTicketDesign)), goods->Amount,
                      true);
  if (const auto* goods = dynamic_cast<const ShopItemProfileCardSkin*>(&item)) {
    const auto thumbnail = std::make_shared<ProfileCardSkinItemThumbnailSwf>(tapped);
    const ProfileCardSkinAssetDTO picture = goods->Asset.ToThumb();
    thumbnail->Update({picture.Bundle, picture.Asset}, goods->Rarity);
    // The number is a grade and not a count, hence no cross.
    return WithAmount(thumbnail, goods->Grade, false);
  }
  if (const auto* goods = dynamic_cast<const ShopItemProfileCardChara*>(&item)) {
    const auto thumbnail = std::make_shared<ProfileCardSkinItemThumbnailSwf>(tapped);
    thumbnail->UpdateChara(goods->CardId, goods->Rarity);
    return thumbnail;
  }
  if (const auto* goods = dynamic_cast<const ShopItemPlayerTagModel*>(&item)) {
    const auto thumbnail = std::make_shared<TagRewardThumbnailSwf>(tapped);
    thumbnail->Update(goods->Tag);
    return WithAmountIfAny(thumbnail, goods->Amount);
  }
  if (const auto* goods = dynamic_cast<const ShopItemProfileCardBoxModel*>(&item)) {
    const auto thumbnail = std::make_shared<ProfileCardBoxThumbnailSwf>(tapped);
    thumbnail->Update(goods->ProfileCardBox.BoxDesign);
    return WithAmount(thumbnail, goods->ProfileCardBox.Amount, true);
  }
  return item.GetItemType() == ShopItemType::SET ? SymbolThumbnailSwf::Set() : nullptr;
}

// Around the origin.
std::shared_ptr<AppDisplayObjectContainer> StakedPicture(const ImmutableRewardModel& reward) {
  // Scales a picture and moves it back by 85 scaled units on both axes, which centres one of 170
  // units on the origin. A scale of 0.8 gives an offset of -68.
  const auto placed = [](InnerThumbnail thumbnail, float scale) {
    AppDisplayObjectContainer::Scale(*thumbnail, scale);
    thumbnail->x = thumbnail->y = -85 * scale;
    return thumbnail;
  };
  if (const auto* item = reward.ToItem<CardReward>()) {
    const auto card = CardThumbnailSwf::Create(nullptr, false, false);
    card->Update(item->Card, CardSort::GETTIME);
    card->SetStatusLabelHidden(true);
    return placed(card, 0.8f);
  }
  // Coin symbols are used as they are, without the shift of placed().
  if (reward.Type == RewardType::BATTLE_COIN || reward.Type == RewardType::SKIN_COIN)
    return std::make_shared<AppDisplayObjectContainer>(
        ItemSymbol(reward.Type == RewardType::SKIN_COIN ? "SkinCoin" : "BattleCoin"));
  const auto* ticket = reward.ToItem<GachaTicketReward>();
  const auto* box = reward.ToItem<ProfileCardBoxReward>();
  // Other rewards have no picture here. The caller has to check for null.
  if (!ticket && !box) return nullptr;
  // One of the two is set at this point, so without a ticket the box can be read.
  const auto picture = MaterialThumbnailOf(ticket ? AssetNameTable::GachaTicket(ticket->GachaTicketDesign)
                                                  : AssetNameTable::ProfileCardBox(box->BoxDesign));
  picture->HideBase();
  return placed(picture, ticket ? 1.05f : 1.15f);
}

}  // namespace

// --- Shops

ShopThumbnailSwf::ShopThumbnailSwf(std::function<void(int)> thumbnailCallback)
    : AppDisplayObjectContainer(nullptr), callback_(std::move(thumbnailCallback)) {}

// Ends the old thumbnail before the new one is added, so that repeated updates don't pile up. The
// tap reads index_ when it happens, not now, so SetIndex may be called before or after this.
void ShopThumbnailSwf::Update(const AbstractShopItemModel& item) {
  EndView(thumb_);
  ThumbnailSwf::Action tapped;
  if (callback_) tapped = [this] { callback_(index_); };
  thumb_ = AddAt(*Asset(), ThumbnailOfGoods(item, tapped), 0, 0);
}

// The inner thumbnail is not registered as a destroyable item, so it has to be ended here.
void ShopThumbnailSwf::Destroy() {
  EndView(thumb_);
  AppDisplayObjectContainer::Destroy();
}

// --- Evolutions

EvolutionNeedItemThumbnailSwf::EvolutionNeedItemThumbnailSwf() : ThumbnailSwf(nullptr) {
  // Makes one of two counters that lie on the same spot, centred at 76.5. The number style is
  // fixed when a counter is made, so UpdateCount switches between a gold and a red one instead of
  // restyling.
  const auto addCount = [this](NumberStyle style) {
    const auto count =
        std::make_shared<BitmapFontDisplay>(LinkageSWF::CARD_EVOLVE, style, BitmapFontDisplay::Align::CENTER, 1);
    count->SetSize(42);
    return AddDestroyableItem(AddAt(*Asset(), count, BaseWidth / 2, 169));
  };
  AddAt(*Asset(), SymbolOrBlank(LinkageSWF::CARD_EVOLVE, "RequiredCountPlate"), 0, 164);
  enough_ = addCount(NumberStyle::GOLD_PLATE_BLACK54);
  tooFew_ = addCount(NumberStyle::GOLD_PLATE_RED54);
  hand_ = AddAt(*this, Untouchable(SymbolOrBlank(LinkageSWF::EMBED_ASSETS, "Hand")), 80, 88);
  hand_->visible = false;
  Scale(*hand_, 0.55f);
  Lock(true);
  // The colour has an alpha of 0: the area takes up 148 by 190 units but draws nothing.
  buttonArea_ = AddChild(LinkageSWF::CreateRect(148, 190, Color{1, 1, 1, 0}));
  // Runs on each frame from now on. Blink returns early until there is a thumbnail and the hand is
  // visible.
  addEventListener(Event::ENTER_FRAME, [this] { Blink(); });
}

// Rebuilds the picture, either of an evolution item or of a card. The model must not be null. It
// is kept, so that UpdateCount can be called alone when only the numbers or the choice have
// changed.
void EvolutionNeedItemThumbnailSwf::Update(std::shared_ptr<const EvolutionNeedItemModel> needItem) {
  needItem_ = std::move(needItem);
  EndView(thumb_);
  if (needItem_->EvoItem) {
    const auto item = std::make_shared<EvolutionItemThumbnailSwf>(true);
    item->Update(*needItem_->EvoItem, false);
    thumb_ = item;
  } else {
    const auto card = CardThumbnailSwf::Create(nullptr, true, false);
    const MetaCard shown = needItem_->GetDisplayCard();
    // The display card may be null, which is why it is tested before its id. A card without a bank
    // id, or no card, is shown with RARITY.
    card->Update(shown, shown && shown->HasCardBankUqId() ? CardSort::UNKNOWN : CardSort::RARITY);
    thumb_ = card;
  }
  // Index 0 puts the picture beneath the plate and the counters, which the constructor has added
  // before.
  Scale(*Asset()->AddChildAt(thumb_, 0), SCALE);
  UpdateCount();
}

// Brings counter, tint and hand in line with the model without touching the picture. Before the
// first Update there is no thumbnail, and it does nothing.
void EvolutionNeedItemThumbnailSwf::UpdateCount() {
  if (!thumb_) return;
  constexpr Color LACKING{90 / 255.0f, 90 / 255.0f, 90 / 255.0f, 1};
  const bool isShort = needItem_->IsShort();
  enough_->visible = !isShort;
  tooFew_->visible = isShort;
  (isShort ? tooFew_ : enough_)->SetString(NumberText(needItem_->Count, 2) + "/" + NumberText(needItem_->NeedCount, 2));
  thumb_->colorTransform = isShort ? LACKING : ThumbnailColor::NORMAL_COLOR;
  // Blink may have stopped halfway through a fade. Once the hand is hidden it no longer sets the
  // alpha, and the picture would stay pale.
  thumb_->alpha = 1;
  // This is also the switch for Blink, which runs while the hand is visible.
  hand_->visible = !isShort && !needItem_->IsReadyCompleted();
}

// Fades the thumbnail and moves the hand in step with it: at an alpha of 1 the hand is at y 103,
// at 0.5 at 95.5. The alpha is capped at 1.
void EvolutionNeedItemThumbnailSwf::Blink() {
  if (!thumb_ || !hand_->visible) return;
  thumb_->alpha = std::min(BlinkView::GetBlinkValue(3, 0.1f, 1), 1.0f);
  hand_->y = thumb_->alpha * 15 + 88;
}

void EvolutionNeedItemThumbnailSwf::Destroy() {
  EndView(thumb_);
  ThumbnailSwf::Destroy();
}

// --- Stakes and draws

ClassMatchStockEventThumbnailSwf::ClassMatchStockEventThumbnailSwf()
    : ThumbnailSwf(ItemSymbol("ClassMatchStockEventThumnail")) {
  Scale(*PartOf(*Asset(), "front_mc")->AddChild(SymbolOrBlank(LinkageSWF::MAIN_ASSETS, "StarPiece")), 0.95f);
}

// A reward without a picture leaves reward_ null and the back empty, and the previous picture is
// gone in either case.
void ClassMatchStockEventThumbnailSwf::Update(const ImmutableRewardModel& reward) {
  EndView(reward_);
  reward_ = StakedPicture(reward);
  if (reward_) PartOf(*Asset(), "back_mc")->AddChild(reward_);
}

void ClassMatchStockEventThumbnailSwf::Destroy() {
  EndView(reward_);
  ThumbnailSwf::Destroy();
}

// The new icon hangs on item_, so ShowItem hides and shows it together with the item, while the
// back is switched on its own.
GachaResultItemThumbnailSwf::GachaResultItemThumbnailSwf(RarityType grade, bool isFirstGet,
                                                         std::function<void(GachaResultItemThumbnailSwf&)> callback)
    : ThumbnailSwf(nullptr) {
  back_ = AddDestroyableItem(Asset()->AddChild(std::make_shared<PieceBack>(grade)));
  item_ = Asset()->AddChild(SymbolOrBlank(LinkageSWF::GACHA, "GachaResultItem"));
  item_->Stop();
  if (isFirstGet) AddDestroyableItem(AddAt(*item_, std::make_shared<NewIcon>(NewIconType::CARD), 115, 4));
  // Set even if the caller gave no callback. The test is made at the tap, and the button is used
  // right below.
  SetCallback([this, callback = std::move(callback)] {
    if (callback) callback(*this);
  });
  BaseButton()->EnabledLongTouch = true;
}

// --- Characters for profile cards

SkinCoinTextView::SkinCoinTextView() : AppDisplayObjectContainer(ItemSymbol("ThumbnailUnderTextBase")) {
  // The price is aligned to the right, 30 units inside the plate, so longer numbers grow to the
  // left towards the coin.
  const float right = GetWidth() - 30;
  AddAt(*Asset(), IconFactory::SkinCoin(45), 25, 2);
  price_ =
      AddDestroyableItem(AddNumber(*Asset(), NumberStyle::CREAM100, BitmapFontDisplay::Align::RIGHT, 42, right, 9));
}

void SkinCoinTextView::Update(std::int64_t price) {
  price_->SetString(NumberText(price));
}

ProfileCardSkinItemCharaThumbnailSwf::ProfileCardSkinItemCharaThumbnailSwf(
    std::function<void(ProfileCardSkinItemCharaThumbnailSwf&)> selectAction)
    : ProfileCardSkinItemThumbnailSwf(nullptr) {
  // Without an action no callback is set here, so IsLongTouch checks that there is a button.
  if (!selectAction) return;
  SetCallback([this, action = std::move(selectAction)] { action(*this); });
  BaseButton()->EnabledLongTouch = true;
}

// Shows the character at once if there is no delay or its picture is already loaded. Otherwise the
// empty frame of its rarity stands in, and the picture follows later: 0.5 seconds become a timeout
// of 500 milliseconds. The pending timeout is cleared first, or an earlier character could replace
// this one.
void ProfileCardSkinItemCharaThumbnailSwf::Update(const std::string& cardAssetId, int rarity, float delaySeconds) {
  Timer::ClearTimeout(delay_);
  if (delaySeconds <= 0 || AssetBundleLoader::LoadedMaterial(AssetNameTable::Card(cardAssetId)))
    return UpdateChara(cardAssetId, rarity);
  // The empty name also takes away the picture of the previous character.
  Show({}, rarity);
  delay_ = Timer::SetTimeout(delaySeconds * 1000, [=, self = Handle<ProfileCardSkinItemThumbnailSwf>(this)] {
    if (self) self->UpdateChara(cardAssetId, rarity);
  });
}

bool ProfileCardSkinItemCharaThumbnailSwf::IsLongTouch() const {
  return BaseButton() && BaseButton()->IsLongTouch();
}

bool ProfileCardSkinItemCharaThumbnailSwf::IsNew() const {
  return new_ && new_->visible;
}

// The icon is made when it is first needed and from then on just shown or hidden. Passing false
// before that creates nothing.
void ProfileCardSkinItemCharaThumbnailSwf::SetIsNew(bool isNew) {
  if (isNew && !new_)
    new_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<NewIcon>(NewIconType::CARD), 100, -10));
  if (new_) new_->visible = isNew;
}

// The first call builds the price plate, later ones change its number.
void ProfileCardSkinItemCharaThumbnailSwf::Price(int price) {
  if (!price_) {
    price_ = AddDestroyableItem(AddAt(*Asset(), std::make_shared<SkinCoinTextView>(), -15, 150));
    Scale(*price_, 0.9f);
  }
  price_->Update(price);
}

// A timeout still waiting must not start a picture on a destroyed view.
void ProfileCardSkinItemCharaThumbnailSwf::Destroy() {
  Timer::ClearTimeout(delay_);
  ThumbnailSwf::Destroy();
}

}  // namespace game
