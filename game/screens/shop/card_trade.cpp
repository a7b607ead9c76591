// The shop that takes cards for cards: its goods, the choice of what is given, and the trade.
#include "game/models/shop/card_trade.h"

#include <algorithm>

#include "engine/run/container.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/shop.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/shop/goods_screen.h"
#include "game/screens/shop/shop.h"
#include "game/services/app/application.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/services/data/catalogue.h"
#include "game/services/data/paying.h"
#include "game/services/data/read_caches.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/shop_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/max_box_slot.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/cards/selection_bars.h"
#include "game/ui/chrome/box_header.h"
#include "game/ui/chrome/navigation_items.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/item_filters.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using TradeGoods = std::shared_ptr<ShopItemCardTradeModel>;

const CardMasterRegistry& CardMaster() {
  return Application::Services().Resolve<MasterRegistries>()->Cards;
}

MetaCards ReferenceCardsOf(const std::vector<std::string>& ids) {
  return Application::Services().Resolve<ReferenceMetaCardUseCase>()->CreateReferenceMetaCards(ids, false);
}

// --- The trade

// A full box of reinforcements stops every trade.
bool HasRoomForTrade(const MetaCardModel& card) {
  // A full normal box stops only trades for a normal card. For example, with that box full and
  // room for reinforcements, a card of another type can still be had.
  const bool isNormal = CardTypeInfoList::Instance().IsNormalCardType(card.CardType);
  return !(isNormal && UserManager::Instance().User().IsOverMaxNormalBoxSlot()) &&
         !UserManager::Instance().User().IsOverMaxReinforceBoxSlot();
}

// Cards of the box are named one by one by UqId, but copies in the bank by card id and number. A
// box card u1 with bank copies of A, A and B gives UqIds {u1} and Bank {(A, 2), (B, 1)}.
Endpoints::MaterialCards ToMaterials(const MetaCards& cards) {
  Endpoints::MaterialCards materials;
  for (const MetaCard& card : cards) {
    if (!card->HasCardBankUqId()) {
      materials.UqIds.push_back(card->UqId);
      continue;
    }
    const auto known = std::ranges::find(materials.Bank, card->Id, &std::pair<std::string, int>::first);
    // Both branches are cast to void because the two calls return different types.
    known == materials.Bank.end() ? void(materials.Bank.emplace_back(card->Id, 1)) : void(++known->second);
  }
  return materials;
}

// True when he has the card.
Task<bool> Trade(TradeGoods goods, MetaCards cards) {
  // The parameters are taken by value, since the selection on the screen may change while the
  // trade waits for answers. goods->Card must not be null.
  bool isAgreed = false;
  // Checked again after each expansion, as one may not make enough room, or the other box may be
  // full too.
  while (!HasRoomForTrade(*goods->Card)) {
    const CompletionSource<bool> ended;
    MaxBoxSlotAlertController::Confirm([ended](bool isExpanded) { ended.SetResult(isExpanded); });
    isAgreed = co_await ended.GetTask();
    if (!isAgreed) co_return false;
  }
  // Whoever has just expanded a box for this trade has already agreed to it and is not asked a
  // second time.
  if (!isAgreed) {
    if (const int answer = co_await AlertsFactory::CreateCardTradeConfirm(goods->Name).WaitUntilSelected();
        answer != AlertIndex::POSITIVE)
      co_return false;
  }
  // Everything below changes local data, so it must wait for the server. If the request throws, no
  // card is removed and the cached list is kept.
  co_await UnderLock(SendPaying(Endpoints::CardTradeShopTradeCardAPI(goods->GoodsId, ToMaterials(cards))));
  AudioManager::PlayAudioEvent(SE::SOLD);
  std::erase_if(cards, [](const MetaCard& card) { return card->HasCardBankUqId(); });  // the answer has counted those
  UserManager::Instance().RemoveCards(cards);
  // The shop reads its list through this cache entry. Without the reset it would go on showing the
  // goods as they were before the trade.
  APICacheTable::Unset(APICacheKeys::CARD_TRADE_SHOP_CARDLIST);
  co_await SettlePossessions();  // it may be the answer to an earlier attempt
  co_await AlertsFactory::CreateCardTradeComplete(goods->Name).WaitUntilSelected();
  co_return true;
}

// --- Choosing the materials

// The cards picked so far, and the buttons that give them and put them back.
class ShopSelectStatusView : public AppDisplayObjectContainer {
 public:
  // In units of the design, before scaling. AddStatus multiplies it by the scale to set the view
  // on top of the tab bar.
  static constexpr float PSD_HEIGHT = 150;

  ShopSelectStatusView(int count, std::function<void()> decide, std::function<void()> clear)
      : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::SHOP, "SelectionItem")), count_(count) {
    // The clip has a frame for each number of cards, so the count doubles as the frame number.
    AssetAsMovieClip()->gotoAndStop(count);
    slots_ = AddDestroyableItem(ChromeParts::Place(
        *Asset(), std::make_shared<CardBoxSlotView>(CardBoxSlotView::Style::SELECTIONS_5, 0, count), 170, 22));
    decision_ = AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "decision_btn"), std::move(decide)));
    AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), "clear_btn"), std::move(clear)));
    // Stays off until SetCards is given the full number of cards.
    decision_->SetEnabled(false);
  }

  // The slots are emptied and filled anew, so the caller passes the whole selection and not a
  // change to it.
  void SetCards(const MetaCards& cards) {
    slots_->ClearAll();
    for (const MetaCard& card : cards) slots_->AddCard(card->UqId, card);
    // Exactly the needed number is asked for: with a count of 3, two cards leave the button off
    // and the third turns it on.
    decision_->SetEnabled(std::ssize(cards) == count_);
  }

 private:
  const int count_;  // the slots have room for five
  std::shared_ptr<CardBoxSlotView> slots_;
  std::shared_ptr<UIButtonSwf> decision_;
};

// Lists of cards without tabs and menus.
class PlainCardListViewController : public AbstractSectionCardListViewController {
 protected:
  using AbstractSectionCardListViewController::AbstractSectionCardListViewController;

  // The answers below describe one tab with no header, sorting or filtering. Classes built on this
  // must therefore put their cards in order before they add the list.
  int NumOfTabs() const override { return 1; }
  State CreateState(int) const override { return std::make_shared<CardBoxState>(); }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::Empty(); }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateReference({}); }
  bool HeaderHidden(int) const override { return true; }
  bool SortEnabled(int, int) const override { return false; }
  bool FilterEnabled(int, int) const override { return false; }
};

// A tap picks a card or puts it back, and each change goes through ShowSelection to the slots, the
// button and the thumbnails. Decide hands the selection to Trade and leaves the screen when the
// trade is done.
class CardTradeShopSelectMaterialViewController : public PlainCardListViewController {
 public:
  CardTradeShopSelectMaterialViewController(DisplayObjectContainer& container, TradeGoods goods,
                                            std::vector<std::string> materialCardIds)
      : PlainCardListViewController(container, Content::SHOP_CARD_TRADE_SELECT, "素材駒 選択"),
        goods_(std::move(goods)),
        materialCardIds_(std::move(materialCardIds)) {}

  // The bar is ended with each disappearance, and Enter builds it again. The selection is kept in
  // selected_, so it outlasts the view.
  void Disappear(bool animated) override {
    EndView(status_);
    PlainCardListViewController::Disappear(animated);
  }

 private:
  // The order matters: CollectCards reads the deck store, and the list takes its height from the
  // status bar, which must be in place before AddCardBoxView.
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::SHOP, LinkageSWF::CARD_BOX, LinkageSWF::DECK);
    store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    CollectCards();
    AddStatus();
    AddCardBoxView();
  }

  bool IsMaterial(const std::string& cardId) const { return std::ranges::count(materialCardIds_, cardId) > 0; }

  void CollectCards() {
    // Section 0 is the box and section 1 the bank, matching NumOfSections and SectionTitle.
    cards_ = {{}, {}};
    for (const MetaCard& card : store_->GetAllPosessionCards())
      if (IsMaterial(card->Id)) cards_[0].push_back(card);
    // A list of its own, so that the erasing below leaves the bank untouched.
    std::vector<CardBankCardModel> banked = UserManager::Instance().CardBank.Cards();
    std::erase_if(banked, [this](const CardBankCardModel& entry) { return !IsMaterial(entry.CardId); });
    cards_[1] = Application::Services().Resolve<CardBankCardConverter>()->ToMetaCards(banked);
    // Sorted within each section, so cards of the box and of the bank are not mixed. The list
    // itself does no sorting.
    for (MetaCards& section : cards_) section = CardSorter::Sort(section, CardSort::ELEMENT);
    // What has left the box meanwhile cannot be given any more.
    std::erase_if(selected_, [this](const MetaCard& card) {
      // Compared by UqId and not by pointer, for the cards have just been collected anew. A picked
      // card stays if either section still has it.
      return std::ranges::none_of(cards_, [&](const MetaCards& section) {
        return std::ranges::count(section, card->UqId, &MetaCardModel::UqId) > 0;
      });
    });
  }

  void AddStatus() {
    using namespace LayoutUtils;
    // Enter can run again, and a bar left from before would otherwise stay beneath the new one.
    EndView(status_);
    status_ = View().AddChild(std::make_shared<ShopSelectStatusView>(
        goods_->NeedCount, [this] { Run(Decide(), OnFailure::STAY); },
        [this] {
          selected_.clear();
          ShowSelection();
        }));
    status_->ToContentScale();
    // Centred by the scaled design width, and below set above the tab bar and the safe area. At a
    // scale of 0.5 the bar takes 75 of the stage's height.
    status_->x = (STAGE_W - PSD_W * status_->scaleX) / 2;
    status_->y = STAGE_H - TAB_BAR_H - SAFE_AREA_BOTTOM_HEIGHT - status_->scaleX * ShopSelectStatusView::PSD_HEIGHT;
    // A new bar starts empty, while cards may still be picked from before.
    status_->SetCards(selected_);
  }

  Task<> Decide() {
    // A refusal leaves the screen and the picked cards as they are, so the player can change the
    // choice and try again.
    if (const bool isTraded = co_await Trade(goods_, selected_); isTraded) Pop();
  }

  // --- The list

  std::vector<MetaCards> GetAllCards(int) const override { return cards_; }
  int NumOfSections(int) const override { return 2; }
  float SectionTitleHeight(int, int) const override { return 150; }
  Clip SectionTitle(int, int section) override {
    return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX,
                                       section == 0 ? "SectionTitlePosessionCard" : "SectionTitleCardBank");
  }
  const game::DeckStore* DeckStore() const override { return store_.get(); }
  Rectangle GetCardBoxContentRect() const override {
    Rectangle rect = LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR;
    // The list reaches 10 units under the upper edge of the bar. With rect.y at 100 and the bar at
    // 800, the height is 710 and the list ends at 810.
    if (status_) rect.height = status_->y + 10 - rect.y;
    return rect;
  }

  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    PlainCardListViewController::UpdateThumbnail(thumbnail);
    // A thumbnail may have no card, and the lines below would dereference it.
    if (!thumbnail.Card) return;
    const bool isSelected = IsSelected(*thumbnail.Card);
    thumbnail.SetChecked(isSelected);
    thumbnail.LevelHidden(thumbnail.Card->HasCardBankUqId());
    // A picked card counts as OK even when the selection is full; otherwise it would look blocked
    // with MAX_SELECTED, although a tap can put it back.
    thumbnail.SetDisableReason(isSelected ? CardDisableReason::OK : ReasonAgainst(thumbnail.Card));
  }

  bool IsSelected(const MetaCardModel& card) const {
    return std::ranges::count(selected_, card.UqId, &MetaCardModel::UqId) > 0;
  }

  // The first reason that applies wins. A full selection blocks every further card, copies in the
  // bank included. Those copies then skip the checks for protection and for staying, which concern
  // cards of the box. The cards already picked are passed on, so the result can change with each
  // pick.
  CardDisableReason ReasonAgainst(const MetaCard& card) const {
    if (std::ssize(selected_) >= goods_->NeedCount) return CardDisableReason::MAX_SELECTED;
    if (card->HasCardBankUqId()) return CardDisableReason::OK;
    if (card->IsProtect) return CardDisableReason::PROTECTED;
    return CardParting::ReasonToStay(card, selected_, *store_);
  }

  // Called only with a reason other than OK. Whatever has no case of its own gets the alert for
  // favourite cards.
  void TellReason(CardDisableReason reason, const MetaCardModel& card) const {
    using namespace AlertsFactory;
    switch (reason) {
      case CardDisableReason::PROTECTED:
        return void(CreateCantCardTradeForProtect());
      case CardDisableReason::MAX_SELECTED:
        return void(CreateCantCardTradeForTooMany(goods_->NeedCount));
      case CardDisableReason::LEADER:
        return void(CreateCantCardTradeForUsingLeaderCard(store_->FirstDeckNameContainingLeader(card).value_or("")));
      case CardDisableReason::DECK:
        return void(CreateCantCardTradeForCreateDeck());
      default:
        CreateCantCardTradeForFavoriteCard();
    }
  }

  // The order of the checks counts. A long touch shows details for blocked cards too, and a picked
  // card is put back before any reason is asked, since a full selection would otherwise hold it
  // fast.
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return ShowDetail(card);
    if (IsSelected(*card)) return Remove(*card);
    const CardDisableReason reason = ReasonAgainst(card);
    reason == CardDisableReason::OK ? Run(Add(card), OnFailure::STAY) : TellReason(reason, *card);
  }

  // Copies in the bank are looked up by card id and have no possession of their own to show.
  void ShowDetail(const MetaCard& card) {
    if (card->HasCardBankUqId())
      return CardDetailFactory::PresentCardBank(card->Id, CardBankCardDetailContext::WithoutMenu(), nullptr);
    CardDetailFactory::PresentPosession(card, PossessionCardDetailContext::WithoutMenu(),
                                        WhileAlive([this](const PosessionCardDetailCloseParams& result) {
                                          // A card that was protected in the detail view may no
                                          // longer be given, so it leaves the selection. If it was
                                          // not picked, Remove erases nothing and still refreshes.
                                          // A result without a card just redraws the thumbnails.
                                          result.Card&& result.Card->IsProtect ? Remove(*result.Card)
                                                                               : UpdateVisibleThumbnails();
                                        }));
  }

  // What he may not have thought of is asked first.
  Task<> Add(MetaCard card) {
    // All doubts go into one question. A card that is in a deck and has an HPPlus of 3 gives two
    // lines but a single alert.
    std::string doubts;
    if (const auto deck = store_->FirstDeckNameContainingCard(*card)) doubts += *deck + "で使用中です。\n";
    if (UserManager::Instance().User().Helper->IsExist(*card)) doubts += "助っ人駒に指定中です。\n";
    if (card->HPPlus > 0 || card->AttackPlus > 0) doubts += "この駒にはプラス値が付与されています。\n";
    if (!doubts.empty()) {
      if (const int answer = co_await AlertsFactory::CreateMaterialCardStateCheck(doubts).WaitUntilSelected();
          answer != AlertIndex::POSITIVE)
        co_return;
    }
    // Asked again because the selection may have changed while the alert was open. Without this, a
    // card could be added twice or the number exceed NeedCount.
    if (IsSelected(*card) || ReasonAgainst(card) != CardDisableReason::OK) co_return;
    selected_.push_back(card);
    ShowSelection();
  }

  // The caller must hold the card by its own pointer: erasing drops the one in selected_, and the
  // comparison still reads the reference.
  void Remove(const MetaCardModel& card) {
    std::erase_if(selected_, [&card](const MetaCard& other) { return other->UqId == card.UqId; });
    ShowSelection();
  }

  // Must follow each change of selected_. It needs status_, which exists from AddStatus until the
  // screen disappears.
  void ShowSelection() {
    status_->SetCards(selected_);
    UpdateVisibleThumbnails();
  }

  TradeGoods goods_;
  std::vector<std::string> materialCardIds_;
  // Filled by Enter. ReasonAgainst and TellReason dereference it without a check.
  std::shared_ptr<game::DeckStore> store_;
  std::vector<MetaCards> cards_;  // of the box, and copies in the bank
  // In the order of picking, with no UqId twice and at most NeedCount cards. Add keeps both rules.
  MetaCards selected_;
  std::shared_ptr<ShopSelectStatusView> status_;
};

// All cards that would do. Those that the player has never had are question marks.
class CardTradeShopMaterialListViewController : public PlainCardListViewController {
 public:
  CardTradeShopMaterialListViewController(DisplayObjectContainer& container, CardTradeShopMaterialListModel materials)
      : PlainCardListViewController(container, Content::SHOP_CARD_TRADE_MATERIAL, "素材駒 一覧"),
        materials_(std::move(materials)) {}

 private:
  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    cards_ = ReferenceCardsOf(materials_.MaterialCardIds);
    // Only the known cards are sorted. The question marks are appended afterwards, so they stand
    // at the end of the list.
    std::ranges::stable_sort(cards_, {}, [](const MetaCard& card) { return card->ReferenceNo; });
    for (int i = 0; i < materials_.UnknownCardCount; ++i) cards_.push_back(MetaCardModel::UnreleasedCard());
    AddCardBoxView();
  }

  std::vector<MetaCards> GetAllCards(int) const override { return {cards_}; }
  const game::DeckStore* DeckStore() const override { return nullptr; }

  // Compares addresses, so it relies on UnreleasedCard() giving the same object each time. A clone
  // of that card would count as known.
  static bool IsKnown(const MetaCardModel& card) { return &card != MetaCardModel::UnreleasedCard().get(); }
  void OnAppearCard(CardThumbnailSwf& thumbnail) override {
    thumbnail.AddCustomAsset(
        IsKnown(*thumbnail.Card) ? nullptr : LinkageSWF::CreateMovieClip(LinkageSWF::MAIN_PIECE, "PieceQuestion"));
  }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    // A tap on a question mark does nothing. Known cards are passed as a clone, so the detail view
    // does not share the object in the list.
    if (IsKnown(*thumbnail.Card)) CardDetailFactory::PresentOther(thumbnail.Card->Clone(), std::nullopt, nullptr);
  }

  CardTradeShopMaterialListModel materials_;
  MetaCards cards_;
};

// --- The shop

Task<CardTradeShopCardListModel> GetCards() {
  // The clock is read when the answer is parsed, not when the request is sent.
  return APIRequest("/cardtradeshop/cardlist", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
      .SendAsync([](const JsonNode& data) { return CardTradeShopCardListModel(data, APIClock::Now()); });
}

// Lists the goods of two sale periods under two tabs. A tap on a row opens the choice of
// materials, and its detail opens the list of cards that would do; both are screens pushed from
// here.
class CardTradeShopCardViewController : public AbstractShopViewController {
 public:
  explicit CardTradeShopCardViewController(DisplayObjectContainer& container)
      : AbstractShopViewController(container, Content::SHOP_CARD_TRADE_CARD, "駒交換") {}

  // A notification leads on to the choice of what is given.
  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    // Any other destination counts as a plain visit, even if the options hold a card trade.
    const auto notification = destination == Content::SHOP_CARD_TRADE_SELECT ? options.ShopItemCardTrade : nullptr;
    // The base gets no destination, because the way on is handled below. The shop itself appears
    // first, so leaving the choice of materials leads back to it.
    AbstractShopViewController::Appear(animated, Content::UNKNOWN, {});
    if (!notification) return;
    // The notification brings its own material ids, so this way does not wait for the goods or the
    // deck store of the shop.
    Push(std::make_shared<CardTradeShopSelectMaterialViewController>(
        Container(), std::make_shared<ShopItemCardTradeModel>(notification->ItemCardTrade),
        notification->Materials.MaterialCardIds));
  }

 private:
  // Indexed by the tab number. TabsOfShop gives the number of entries by hand, so the two must be
  // changed together.
  static constexpr ShopSalePeriods PERIODS[] = {ShopSalePeriods::TERM, ShopSalePeriods::PERMANENT};

  ShopType TargetShopType() const override { return ShopType::CARD_TRADE; }
  const char* EmptyLabel() const override { return "GroupNoCardLabel"; }
  ShopSalePeriods Period() const { return PERIODS[tab_]; }

  // list_ and store_ are used unchecked by the filters and the list, so both must be there before
  // the screen is built up. The goods may come from the cache, whose entry Trade clears.
  Task<> Retrieve() override {
    const std::function<Task<CardTradeShopCardListModel>()> retriever = GetCards;
    list_ = co_await AsyncAPICache::RetrieveAsync<CardTradeShopCardListModel>(APICacheKeys::CARD_TRADE_SHOP_CARDLIST,
                                                                              retriever);
    store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    RestoreSort();
  }

  std::vector<std::shared_ptr<NavigationBarRightItem>> CreateRightItems() override { return {}; }

  // Uses the same tab symbol as the shop for reverse coins, which has the same two periods in the
  // same order.
  Tabs TabsOfShop() const override { return {"ReverseCoinShopTab", 2}; }
  bool IsTabNew(int tab) const override {
    return ShopStatusCache::CardTradeCard(PERIODS[tab]).IsNew(list_->GetCardList(PERIODS[tab]).LatestTime);
  }
  void OnSelectTab() override {
    // Once set it stays set, also after going back to the first tab.
    isPermanentRead_ |= Period() == ShopSalePeriods::PERMANENT;
    RestoreSort();
    // The filter for affordable goods is made from the list of one period, so each tab needs
    // filters of its own.
    filters_ = CreateFilters();
  }
  bool IsItemNew(const AbstractShopItemModel& item) const override {
    return ShopStatusCache::CardTradeCard(Period()).IsNew(item.CurrentFromTime());
  }
  void SaveReadTime() override {
    // Without a list the player has seen no goods, and saving a time would hide the new ones.
    if (!list_) return;
    // The goods for a limited time count as read with every visit that loaded the list, the
    // permanent ones only if their tab was chosen.
    ShopStatusCache::CardTradeCard(ShopSalePeriods::TERM).Save(APIClock::Now());
    if (isPermanentRead_) ShopStatusCache::CardTradeCard(ShopSalePeriods::PERMANENT).Save(APIClock::Now());
  }

  // --- The list

  void RestoreSort() {
    sort_.SetCardSort(UserPrefs::GetShopCardCardSort(CardSortInfoFactory::TRADE_SHOP, ShopType::CARD_TRADE, Period()));
    if (header_) header_->UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
  }

  // Also those that the player can afford.
  CardFilterList CreateFilters() const {
    // Copies in the bank count towards what the player can afford, as they can be given too.
    const CanTradeService trade(store_->GetAllPosessionCards(),
                                UserManager::Instance().CardBank.ToCardAllDTOs(CardMaster()));
    const CardFilterList filters = CardFilterFactory::CreateShopCard({});
    filters->AddFilterInfo(CardFilterInfoBuyable(list_->GetCardList(Period()).GetBuyableList(APIClock::Now()), trade));
    // What was checked is carried over by position. This works because each list is built from the
    // same filters in the same order. The first time there is no earlier list.
    if (filters_) filters->RestoreByCheckedList(filters_->GetCheckedIndexList());
    return filters;
  }

  void AddButtons(BoxHeader& header) override {
    // Made here and not with the member, because it needs the goods and the deck store from
    // Retrieve.
    filters_ = CreateFilters();
    header.AddFilterButton([this] {
      header_->CloseKeyboard();
      menus_.OpenFilter(filters_, WhileAlive([this] {
                          header_->UpdateFilterButton(filters_->IsExistCheckedFilter());
                          UpdateDisplay(true);
                        }));
    });
    header.AddSortButton([this] {
      header_->CloseKeyboard();
      menus_.OpenSort(sort_, WhileAlive([this](CardSort key) {
                        // Saved first, because RestoreSort reads the order back from the
                        // preferences and sets the button from it. The other way round, the old
                        // order would stay.
                        UserPrefs::SaveShopCardCardSort(key, ShopType::CARD_TRADE, Period());
                        RestoreSort();
                        UpdateDisplay(true);
                      }));
    });
    AddNameSearch(header);
    header.AddCardsPossession();
    header.UpdateSortButton(CardSorter::GetSortLabel(sort_.GetCardSort()));
    header.UpdateFilterButton(filters_->IsExistCheckedFilter());
  }

  Groups GetDisplayShopItemGroupList() override {
    Groups groups;
    // Each of the goods becomes a group of one, as the shared filter works on groups. Goods
    // without a card are left out, since the trade and the detail view dereference it.
    for (const TradeGoods& goods : list_->GetCardList(Period()).GetBuyableList(APIClock::Now()))
      if (goods->Card) groups.push_back({.ItemList = {goods}});
    return FilterShopCards(*filters_, std::move(groups), searchText_, sort_.GetCardSort());
  }

  // The cast gives null for any other kind of item. It holds here because the groups are built
  // from card trade goods above.
  static TradeGoods GoodsOf(const ShopItemGroupModel& group) {
    return std::dynamic_pointer_cast<ShopItemCardTradeModel>(group.ItemList.front());
  }

  void SelectShopItemCell(const ShopItemGroupModel& group) override {
    const TradeGoods goods = GoodsOf(group);
    // Worked out at the tap from the box and the bank, so the choice gets ids of cards for this
    // player and not a list from the server.
    const CardTradePosessionMaterialsService owned(store_->GetAllPosessionCards(), UserManager::Instance().CardBank,
                                                   CardMaster());
    Push(std::make_shared<CardTradeShopSelectMaterialViewController>(Container(), goods,
                                                                     owned.CardIds(goods->MaterialRootIds)));
  }

  // Unlike a tap on the row, this looks through the whole catalogue, so it also covers cards that
  // the player does not have.
  void SelectContentDetail(const ShopItemGroupModel& group) override {
    const CardTradePosessionMaterialsService owned(store_->GetAllPosessionCards(), UserManager::Instance().CardBank,
                                                   CardMaster());
    const MetaCards all = CurrentCatalogue().GenerateAllCards();
    Push(std::make_shared<CardTradeShopMaterialListViewController>(
        Container(), CardTradeAllMaterialsService(owned, all).MaterialList(GoodsOf(group)->MaterialRootIds)));
  }

  void OnSelectThumbnail(const ShopItemGroupModel& group, std::size_t thumbnail) override {
    const TradeGoods goods = GoodsOf(group);
    // Thumbnail 0 is the card itself and the extras follow: thumbnail 2 is ExtraBonusCard[1]. A
    // number past the last extra throws.
    const MetaCard& card = thumbnail == 0 ? goods->Card : goods->ExtraBonusCard.at(thumbnail - 1);
    CardDetailFactory::PresentOther(card->Clone(), std::nullopt, nullptr);
  }

  std::shared_ptr<CardTradeShopCardListModel> list_;
  std::shared_ptr<DeckStore> store_;
  // Null until AddButtons or a change of tab makes it, which is why CreateFilters tests it before
  // restoring.
  CardFilterList filters_;
  CardSortInfo sort_{std::nullopt, {CardSortInfoFactory::TRADE_SHOP.begin(), CardSortInfoFactory::TRADE_SHOP.end()}};
  bool isPermanentRead_ = false;
  CardListMenus menus_;
};

}  // namespace

// Only the shop is registered. The two screens for materials need goods to be made, so they are
// pushed directly and cannot be opened by name.
void RegisterCardTrade() {
  Screens::Register(Content::SHOP_CARD_TRADE_CARD, Screens::Maker<CardTradeShopCardViewController>);
}

}  // namespace game
