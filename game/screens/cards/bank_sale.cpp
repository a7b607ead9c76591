// The sale straight from the bank: the list in which cards and counts are picked, and the last look at them.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/models/growth/power_up.h"
#include "game/screens/cards/bank_lists.h"
#include "game/screens/cards/cards.h"
#include "game/screens/cards/catalogue.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/card_requests.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/card_sale.h"
#include "game/ui/cards/sale_confirm.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using BankSaleList = std::shared_ptr<CardBankSaleCardListModel>;
constexpr const char* BANK_SALE_TITLE = "駒を売却する";

// The count goes with the pick: a card picked three times over shows 3, an unpicked one gets
// nullopt. The line is looked up only for a picked card, so a card without a pick needs no line
// here.
void MarkBankSale(CardThumbnailSwf& thumbnail, const CardBankSaleCardListModel& list) {
  const std::string& cardId = thumbnail.Card->Id;
  const bool isPicked = list.IsSelected(cardId);
  thumbnail.SetChecked(isPicked);
  thumbnail.UpdateSelectCount(isPicked ? std::optional(list.SaleCardAt(cardId)->SaleCount) : std::nullopt);
}

void ShowBankSaleTotals(SaleStatusBar& bar, const CardBankSaleCardListModel& list) {
  // Bound by position: the fields of the stats have to stay in the order gold, coins, count.
  const auto [gold, coins, count] = list.SaleStats();
  bar.Update(gold, coins, count);
}

// A single copy is picked or dropped at once; of several the player says how many.
void OnBankSaleTap(CardThumbnailSwf& thumbnail, const BankSaleList& list, std::function<void()> changed) {
  static constexpr const char* TITLE = "売却数指定";
  // The line is used without a check for null, so the thumbnail must show a card of this very
  // list.
  const CardBankSaleCardListModel::Line line = list->SaleCardAt(thumbnail.Card->Id);
  if (thumbnail.IsLongTouch())
    return CardDetailFactory::PresentCardBank(line->CardId(), CardBankCardDetailContext::WithoutMenu(), nullptr);
  // It holds the list and the line as shared pointers, so both are still there when the player
  // answers the dialog later. A count below 1 means unpick.
  const auto pick = [list, line, changed = std::move(changed)](int count) {
    count < 1 ? list->UnSelect(line->CardId()) : list->Select(line->CardId(), count);
    changed();
  };
  // With a single copy the tap is a toggle: a picked card gives 0 and is dropped, an unpicked one
  // gives 1.
  if (!list->IsMultiSelectable(line->CardId())) return pick(list->IsSelected(line->CardId()) ? 0 : 1);
  AlertsFactory::CreateSaleCardCount(TITLE, line->Card->Name_JP, line->CardCount,
                                     [line, pick](const InputAlert& alert, int index) {
                                       if (index != AlertIndex::POSITIVE) return;
                                       // With five copies held, 5 is accepted, 6 brings the alert
                                       // and leaves the earlier pick as it was, and 0 passes the
                                       // test and drops the card.
                                       if (alert.Count() <= line->CardCount) return pick(alert.Count());
                                       Alert::Create(TITLE, "所有数以下の値を入力してください。");
                                     });
}

// It shares its lines, and so their counts, with the list below; which of them are picked it hands back when it goes.
class CardBankSaleCardConfirmViewController : public SaleConfirmViewController {
 public:
  CardBankSaleCardConfirmViewController(DisplayObjectContainer& container, BankSaleList original)
      : SaleConfirmViewController(container, Content::CARD_BANK_SALE, BANK_SALE_TITLE),
        original_(std::move(original)),
        confirmed_(std::make_shared<CardBankSaleCardListModel>(original_->SelectedSaleCards())) {
    // The new list holds only lines that were picked below, but a list starts with none picked, so
    // they are all picked here once more.
    confirmed_->Select(original_->SelectedSaleCards());
  }

  void Disappear(bool animated) override {
    SaleConfirmViewController::Disappear(animated);
    // Done on disappearing, so the picks go back by whichever way the screen is left, after a sale
    // as well.
    original_->Select(confirmed_->SelectedSaleCards());
  }

 private:
  // Rows stand for lines, not for picks: a card unpicked here keeps its row and can be picked
  // again.
  int RowCount() const override { return confirmed_->Count(); }
  void ShowTotals(SaleStatusBar& bar) const override { ShowBankSaleTotals(bar, *confirmed_); }
  void ShowCard(std::size_t row, CardThumbnailSwf& thumbnail) const override {
    thumbnail.Update(confirmed_->AllSaleCards().at(row)->Card, CardSort::CARD_BANK_COUNT);
    MarkBankSale(thumbnail, *confirmed_);
  }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    OnBankSaleTap(thumbnail, confirmed_, WhileAlive([this] { ReloadViews(); }));
  }

  void ConfirmSale() override {
    // The screen opens with at least one pick, but all of them can be dropped here, so the test
    // made before the push is repeated.
    if (confirmed_->SelectionEmpty()) {
      AlertsFactory::CreateCantSaleForEmpty();
      return;
    }
    // Looks only at what is still picked; an unpicked row does not bring up the warning.
    const bool isRare =
        SaleValidator::ContainARankNormalCards(CardsOf(CardBankSaleCardListModel(confirmed_->SelectedSaleCards())));
    const std::string warning = isRare ? "A以上の通常駒が含まれています。\n" : "";
    Alert::Create("売却確認", warning + "売却してもよろしいですか？", "売却", "やめる",
                  CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
                    if (isAgreed) StartSale();
                  })));
  }

  void StartSale() {
    // Handed both to Sale and to Send, so it may be called more than once. The test of IsAppeared
    // keeps a later call from popping a screen that is no longer on show.
    const auto leave = WhileAlive([this](auto&&...) {
      if (IsAppeared()) Pop();
    });
    const auto sold = WhileAlive([this](const std::vector<CardBankCardModel>& entries) {
      // Both lists must learn of the sale, because Disappear writes the picks of this one back
      // into the other.
      confirmed_->SaleComplete(entries);
      original_->SaleComplete(entries);
      ReloadViews();
    });
    CardParting::Send(Sale(confirmed_, sold, leave), leave);
  }

  // Static, and with its parameters by value: they live in the coroutine's frame across the
  // request, and the screen is reached only through the callbacks. References could dangle once
  // the caller has returned.
  static Task<> Sale(BankSaleList list, std::function<void(const std::vector<CardBankCardModel>&)> sold,
                     std::function<void()> closed) {
    std::vector<CardBankSale> sales;
    for (const auto& line : list->SelectedSaleCards()) sales.push_back(line->Sale());
    // Read before sold() runs, since SaleComplete changes the list and the stats would no longer
    // be those of this sale.
    const int count = list->SaleStats().Count;
    const InputLock lock;
    // If the request throws, neither callback is reached and both lists keep their lines and
    // picks.
    const CardBankResultModel result = co_await CardBankAPIRepository::Sale(sales);
    sold(result.DistReward.CardBankCards);
    CardSaleDelegate::TellProceeds(count, result.DistReward, std::move(closed));
  }

  const BankSaleList original_, confirmed_;
};

// list_ is the one source for thumbnails, totals and tabs. It is made anew in AddViews, changed by
// taps and the bulk buttons, and lent to the confirmation, which writes its picks back into it.
class CardBankSaleCardViewController : public BankListViewController<AbstractSectionCardListViewController> {
 public:
  explicit CardBankSaleCardViewController(DisplayObjectContainer& container)
      : BankListViewController(container, Content::CARD_BANK_SALE, BANK_SALE_TITLE) {}

  void Disappear(bool animated) override {
    EndView(status_);
    BankListViewController::Disappear(animated);
  }

  void Destroy() override {
    EndView(status_);
    BankListViewController::Destroy();
  }

 private:
  void AddViews() override {
    // The order matters: the overrides that the card list relies on dereference list_ and status_,
    // so both must be there before AddCardBoxView.
    SetSaleCards();
    status_ = View().AddChild(
        std::make_shared<SaleStatusView>([this] { PushConfirmation(); }, [this] { CheckAll(); }, [this] { Pick({}); }));
    status_->LayoutToBottom(LayoutUtils::TAB_BAR_H);
    AddCardBoxView();
    UpdateDisplay();
  }

  // From the bank as it is now. Earlier picks stay where it still has so many.
  void SetSaleCards() {
    // The fresh list takes its place and the former one is kept just long enough to carry over its
    // picks. On the first visit there is none, and the method ends early.
    const BankSaleList before = std::exchange(list_, std::make_shared<CardBankSaleCardListModel>(BankLines()));
    held_ = BoxCounts(CardsOf(*list_));
    kinds_ = BoxCounts(CurrentCatalogue().GenerateAllCards());
    if (!before) return;
    // Say three copies were picked. If the bank still has four, the pick of three stays; if it has
    // two, the pick is dropped altogether and not cut to two; if the card is gone, there is no
    // line to pick.
    for (const auto& picked : before->SelectedSaleCards())
      if (const auto line = list_->SaleCardAt(picked->CardId()); line && picked->SaleCount <= line->CardCount)
        list_->Select(line->CardId(), picked->SaleCount);
  }

  int NumOfTabs() const override { return 2; }
  // The tab is ignored: both get the same cards, and CreateState tells normal and reinforcing ones
  // apart.
  std::vector<MetaCards> GetAllCards(int) const override { return {CardsOf(*list_)}; }
  State CreateState(int tab) const override {
    return std::make_shared<CardBoxState>(tab == 0 ? CardBoxNormalState() : CardBoxReinforceState());
  }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::GetCardBankSale(); }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateReference({}); }
  const game::DeckStore* DeckStore() const override { return nullptr; }
  Rectangle GetCardBoxContentRect() const override { return RectAboveSaleBar(*status_); }
  Clip CreateEmptyMessage() override { return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BANK, "CardBankEmpty"); }

  int CurrentNormalCardCount() const override { return held_.Normal; }
  int CurrentReinforceCardCount() const override { return held_.Reinforce; }
  int MaxNormalCardCount() const override { return kinds_.Normal; }
  int MaxReinforceCardCount() const override { return kinds_.Reinforce; }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override { MarkBankSale(thumbnail, *list_); }
  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    OnBankSaleTap(thumbnail, list_, WhileAlive([this] { UpdateDisplay(); }));
  }

  void CheckAll() {
    Alert::Create("一括選択", "選択できる駒を一括選択しますか？", "一括選択", "やめる",
                  CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
                    if (isAgreed) Pick(CardIdsOf(AllCards()));
                  })));
  }

  // The bar's last button passes an empty list to clear the picks, so this relies on
  // Select(cardIds) replacing the selection and not adding to it.
  void Pick(const std::vector<std::string>& cardIds) {
    list_->Select(cardIds);
    UpdateDisplay();
  }

  void UpdateDisplay() {
    // The bar is there only while the views are, so it is tested before each update.
    if (status_) ShowBankSaleTotals(*status_, *list_);
    UpdateVisibleThumbnails();
  }

  void PushConfirmation() {
    if (list_->SelectionEmpty()) {
      AlertsFactory::CreateCantSaleForEmpty();
    } else {
      // The list itself is passed, not a copy; the picks written back into it are what
      // SetSaleCards carries over when the views are next built.
      Push(std::make_shared<CardBankSaleCardConfirmViewController>(Container(), list_));
    }
  }

  BankSaleList list_;
  BoxCounts held_, kinds_;  // of cards: in the bank, and in the catalogue
  std::shared_ptr<SaleStatusView> status_;
};

}  // namespace

void RegisterBankSaleScreens() {
  Screens::Register(Content::CARD_BANK_SALE, Screens::Maker<CardBankSaleCardViewController>);
}

}  // namespace game
