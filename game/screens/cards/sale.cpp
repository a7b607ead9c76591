// The sale from the box: the list in which cards are picked, and the last look at them.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/models/cards/card_picks.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/cards/cards.h"
#include "game/screens/cards/own_card_list.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/card_sale.h"
#include "game/ui/cards/sale_confirm.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// One selection for both screens.
class SalePicks : public CardPicks {
 public:
  // The validator is given the whole selection, so the reason that bars one card can depend on the
  // others. After a change of the picks the visible thumbnails therefore have to be marked again.
  void Mark(CardThumbnailSwf& thumbnail, const DeckStore& store) const {
    thumbnail.SetDisableReason(SaleValidator::GetDisableReason(thumbnail.Card, Cards(), store));
    thumbnail.SetChecked(Contains(*thumbnail.Card));
  }

  void ShowTotals(SaleStatusBar& bar) const {
    std::int64_t gold = 0, coins = 0;
    // The comma keeps both sums in one loop body. Two cards, one at 100 gold and 1 coin, the other
    // at 250 gold and 0 coins, show 350, 1 and a count of 2.
    for (const MetaCard& card : Cards()) gold += card->SalePrice, coins += card->SaleReverseCoin;
    bar.Update(gold, coins, Count());
  }

  // A card that is not picked yet has to pass the rules. `changed` is not called once the screen is gone.
  void Toggle(const MetaCard& card, const DeckStore& store, bool useConfirm, const AppViewController& screen,
              std::function<void()> changed) {
    // Dropping a card needs no check, so `changed` runs before Toggle returns. For a card that is
    // added it runs only after a positive answer.
    if (Contains(*card)) {
      Remove(*card);
      return changed();
    }
    // The answer may come after Toggle has returned, so the card and `changed` are held by value.
    // The bare `this` holds because the screen behind WhileAlive owns a share of these picks.
    const auto answered = [this, card, changed = std::move(changed)](bool isAllowed) {
      if (!isAllowed) return;
      Add(card);
      changed();
    };
    SaleValidator::ShowDisableSaleCheckAlertIfRequired(card, Cards(), store, useConfirm, screen.WhileAlive(answered));
  }
};

// Works on two lists: `rows_` is filled from the picks at the opening, while `picks_` goes on
// changing with each tap. A card unpicked here thus keeps its row and can be picked again.
class SaleCardBoxConfirmViewController : public SaleConfirmViewController {
 public:
  SaleCardBoxConfirmViewController(DisplayObjectContainer& container, std::shared_ptr<SalePicks> picks,
                                   std::shared_ptr<DeckStore> store)
      : SaleConfirmViewController(container, Content::CARD_BOX_SALE, "売却"),
        picks_(std::move(picks)),
        store_(std::move(store)) {
    rows_.Replace(CardSorter::Sort(picks_->Cards(), CardSort::RARITY));
  }

 private:
  int RowCount() const override { return rows_.Count(); }
  void ShowTotals(SaleStatusBar& bar) const override { picks_->ShowTotals(bar); }
  void ShowCard(std::size_t row, CardThumbnailSwf& thumbnail) const override {
    thumbnail.Update(rows_.Cards().at(row), CardSort::LEVEL);
    picks_->Mark(thumbnail, *store_);
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (!thumbnail.IsLongTouch()) return picks_->Toggle(card, *store_, true, *this, [this] { ReloadViews(); });
    PresentOwnCardDetail(*this, card, PossessionCardDetailContext::WithMenu(store_),
                         [this](const auto&) { FollowBox(); });
  }

  void ConfirmSale() override {
    const auto follow = WhileAlive([this](const auto&) { FollowBox(); });
    // The sale is answered later, when another screen may lie on top; the test keeps that one from
    // being popped.
    const auto leave = WhileAlive([this] {
      if (IsAppeared()) Pop();
    });
    CardSaleDelegate::ComfirmSaleCards(picks_->Cards(), *store_, {follow, leave, follow});
  }

  // The newer store has to be taken over first: both lists are then held against the same box, and
  // the reload draws what remains of them.
  void FollowBox() {
    AdoptNewerStore(store_);
    picks_->KeepTo(store_->CardBox(), true);
    rows_.KeepTo(store_->CardBox(), false);
    ReloadViews();
  }

  const std::shared_ptr<SalePicks> picks_;
  CardPicks rows_;  // those that were picked when it opened
  std::shared_ptr<DeckStore> store_;
};

class SaleCardBoxViewController : public OwnCardListViewController {
 public:
  explicit SaleCardBoxViewController(DisplayObjectContainer& container)
      : OwnCardListViewController(container, Content::CARD_BOX_SALE, "売却") {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    OwnCardListViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetHiddenRightItemContainer(false);  // he sees his gold
  }

 private:
  Task<> Load() override {
    AdoptNewerStore(deckStore_);
    // A store that is at hand and not dirty spares the full load, and only the clips are fetched.
    if (!deckStore_ || deckStore_->IsDirty()) return OwnCardListViewController::Load();
    return LoadSwfBundles(LinkageSWF::CARD_BOX);
  }

  void AddViews() override {
    // The status bar comes before the base builds the list, because GetCardBoxBottomMargin reads
    // it. OnBoxChanged needs the box view as well and so follows the base. The card brought along
    // comes last, when its pick can be shown at once.
    status_ = View().AddChild(
        std::make_shared<SaleStatusView>([this] { PushConfirmation(); }, [this] { CheckAll(); }, [this] { Pick({}); }));
    status_->LayoutToBottom(LayoutUtils::TAB_BAR_H);
    OwnCardListViewController::AddViews();
    OnBoxChanged();
    CheckNavigationOptions();
  }
  void RemoveViews() override { EndView(status_); }

  // He has come with a card.
  void CheckNavigationOptions() {
    // An id that the box does not hold gives an empty card and ends here. Otherwise the options
    // are cleared before the toggle, so that the next AddViews does not act on the same card
    // again.
    const MetaCard card = deckStore_->CardBox().Item(CurrentNavigationOptions.CardUqId);
    if (!card) return;
    CurrentNavigationOptions = {};
    // Toggle would take out a card that is already picked, hence the test.
    if (!picks_->Contains(*card)) picks_->Toggle(card, *deckStore_, false, *this, [this] { ShowPicks(); });
  }

  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetSaleCardBox(CurrentCardBoxStateType());
  }
  CardFilterList CreateCurrentFilterInfoList() const override {
    // The filter gets a pointer to the live card list that shares ownership of the whole
    // SalePicks, so it sees later picks and keeps them alive.
    return CardFilterFactory::CreateSaleCardBox(*deckStore_, CurrentCardBoxState().CheckedFilterIndexList,
                                                CurrentCardBoxStateType(), SharedCards(picks_, &picks_->Cards()));
  }
  float GetCardBoxBottomMargin() const override { return status_->ListBottomMargin(); }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    OwnCardListViewController::UpdateThumbnail(thumbnail);
    picks_->Mark(thumbnail, *deckStore_);
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return PresentCardDetail(card, PossessionCardDetailContext::WithMenu(deckStore_));
    picks_->Toggle(card, *deckStore_, true, *this, [this] { ShowPicks(); });
  }

  void OnBoxChanged() override {
    picks_->KeepTo(deckStore_->CardBox(), true);
    ShowPicks();
  }

  void CheckAll() {
    AlertsFactory::CreateConfirmCheckAllCards(CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
      // Takes the filtered cards as they are at the time of the answer. They replace the
      // selection, so earlier picks outside the filter are dropped.
      if (isAgreed) Pick(SaleValidator::GetSaleCheckableAllCardList(FilteredCards(), *deckStore_));
    })));
  }

  void Pick(const MetaCards& cards) {
    picks_->Replace(cards);
    ShowPicks();
  }

  void ShowPicks() {
    // An answer can arrive while the views are down. The picks are kept then, and the next
    // AddViews shows them through OnBoxChanged.
    if (!status_) return;
    picks_->ShowTotals(*status_);
    UpdateVisibleThumbnails();
    const bool isFull = picks_->Count() >= SaleValidator::MAX_SALE_COUNT;
    BoxView()->UpdateMessage(isFull ? std::optional("ErrorsMaxSelected_999") : std::nullopt);
  }

  void PushConfirmation() {
    if (picks_->Count() == 0) {
      AlertsFactory::CreateCantSaleForEmpty();
    } else {
      Push(std::make_shared<SaleCardBoxConfirmViewController>(Container(), picks_, deckStore_));
    }
  }

  const std::shared_ptr<SalePicks> picks_ = std::make_shared<SalePicks>();
  std::shared_ptr<SaleStatusView> status_;
};

}  // namespace

void RegisterSaleScreens() {
  Screens::Register(Content::CARD_BOX_SALE, Screens::Maker<SaleCardBoxViewController>);
}

}  // namespace game
