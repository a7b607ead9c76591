// The sale straight from the gift box: the list in which cards are picked, and the last look at them.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/missions.h"
#include "game/models/missions/gift_box.h"
#include "game/screens/gifts/gifts.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/cards/card_sale.h"
#include "game/ui/cards/sale_confirm.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

using SaleList = std::shared_ptr<GiftBoxSaleCardListModel>;
constexpr const char* TITLE = "売却";

// Both screens take their totals from here, each with its own model, so the sums are worked out in
// the same way.
void ShowSaleTotals(SaleStatusBar& bar, const GiftBoxSaleCardListModel& list) {
  const GiftBoxSaleCardListModel::Stats stats = list.SaleStats();
  bar.Update(stats.Gold, stats.ReverseCoins, stats.Cards);
}

void MarkGift(CardThumbnailSwf& thumbnail, const GiftBoxSaleCardListModel& list) {
  thumbnail.SetChecked(list.Selected(*thumbnail.Card));
  thumbnail.SetCount(list.CountOf(*thumbnail.Card));
}

// A long touch opens the card's details and leaves the pick alone. Otherwise the pick is toggled
// first and `changed` called after it, so the redraw sees the new state.
void OnTapGift(const CardThumbnailSwf& thumbnail, const SaleList& list, const std::function<void()>& changed) {
  if (thumbnail.IsLongTouch()) return CardDetailFactory::PresentOther(thumbnail.Card, std::nullopt, nullptr);
  list->Toggle(*thumbnail.Card);
  changed();
}

struct Proceeds {
  // An answer without card_count counts as 0 cards.
  explicit Proceeds(const JsonNode& data)
      : cardCount(AppModel::ParseJSONValue(data, "card_count", 0)), rewards(data, CurrentRewardReader()) {}

  int cardCount;
  ImmutableDistRewardsModel rewards;
};

// It hands back which cards are still picked when it goes.
class GiftBoxSaleCardConfirmViewController : public SaleConfirmViewController {
 public:
  GiftBoxSaleCardConfirmViewController(DisplayObjectContainer& container, SaleList original)
      : SaleConfirmViewController(container, Content::GIFTBOX, TITLE),
        original_(std::move(original)),
        confirmed_(std::make_shared<GiftBoxSaleCardListModel>(original_->SelectedSaleCards())) {
    // All cards start out picked. One that is tapped off loses its mark but keeps its row, as the
    // rows come from AllSaleCards, so it can be picked again.
    confirmed_->Select(confirmed_->AllCards());
  }

  void Disappear(bool animated) override {
    SaleConfirmViewController::Disappear(animated);
    // The list screen shares `original_`, so a card tapped off here is no longer picked there
    // either.
    original_->Select(confirmed_->SelectedCards());
  }

 private:
  int RowCount() const override { return static_cast<int>(confirmed_->AllSaleCards().size()); }
  void ShowTotals(SaleStatusBar& bar) const override { ShowSaleTotals(bar, *confirmed_); }
  void ShowCard(std::size_t row, CardThumbnailSwf& thumbnail) const override {
    thumbnail.Update(confirmed_->AllSaleCards().at(row).Card, CardSort::UNKNOWN);
    MarkGift(thumbnail, *confirmed_);
  }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    OnTapGift(thumbnail, confirmed_, [this] { ReloadViews(); });
  }

  void ConfirmSale() override {
    if (confirmed_->SelectionEmpty()) {
      AlertsFactory::CreateCantSaleForEmpty();
      return;
    }
    // Either empty or ending in a line break, so it can stand before the question as it is.
    const std::string warning =
        SaleValidator::ContainARankNormalCards(confirmed_->SelectedCards()) ? "A以上の通常駒が含まれています。\n" : "";
    Alert::Create("売却確認",
                  warning + "売却してもよろしいですか？\n※ギフトBOXから直接売却した駒は図鑑登録されません。", "売却",
                  "やめる", CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
                    if (isAgreed) StartSale();
                  })));
  }

  void StartSale() {
    // Takes any arguments because it serves both as the end of the sale and as the second argument
    // of CardParting::Send. It pops only while this screen is showing, so that it does not take
    // away another one.
    const auto leave = WhileAlive([this](auto&&...) {
      if (IsAppeared()) Pop();
    });
    // Each model keeps its own list of cards, so both must learn of the sale. Sale may outlast the
    // screen, and WhileAlive then skips this step.
    const auto sold = WhileAlive([this](const std::vector<GiftBoxSaleCardModel>& cards) {
      original_->SaleComplete(cards);
      confirmed_->SaleComplete(cards);
      ReloadViews();
    });
    CardParting::Send(Sale(confirmed_->SelectedSaleCards(), sold, leave), leave);
  }

  // It goes on to its end whatever becomes of the screen.
  static Task<> Sale(std::vector<GiftBoxSaleCardModel> cards,
                     std::function<void(const std::vector<GiftBoxSaleCardModel>&)> sold, std::function<void()> closed) {
    std::vector<std::string> giftIds;
    // The server is told the gifts and not the cards, since these cards are still in the gift box.
    for (const GiftBoxSaleCardModel& card : cards) giftIds.push_back(NumberText(card.GiftId));
    const InputLock lock;
    APIRequest request("/giftbox/salecard", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION);
    // If this throws, none of the steps below runs: the cache stays and neither model is told of a
    // sale.
    const Proceeds proceeds = co_await SendPaying<Proceeds>(request.WithTexts("gift_id", giftIds));
    TopInfoAPICache().Clear();  // the home counts the gifts
    // The lists are brought up to date before the proceeds are told, so the screen behind the
    // message no longer counts the old pick. `closed` is passed on for the end of that message.
    sold(cards);
    CardSaleDelegate::TellProceeds(proceeds.cardCount, proceeds.rewards, std::move(closed));
  }

  // The order matters: members are initialised as declared, and `confirmed_` is built from
  // `original_`, which has taken over the moved argument by then.
  const SaleList original_, confirmed_;
};

// Enter loads the cards into `cards_`, taps and the bar's buttons change the pick there, and
// ShowPicks carries it to the totals and the thumbnails. The confirmation gets the same model, not
// a copy.
class GiftBoxSaleCardViewController : public AbstractSectionCardListViewController {
 public:
  explicit GiftBoxSaleCardViewController(DisplayObjectContainer& container)
      : AbstractSectionCardListViewController(container, Content::GIFTBOX, TITLE) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AbstractSectionCardListViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetHiddenRightItemContainer(false);
    GetNavigationBar()->SetRightItems({std::make_shared<NavigationBarRightItemGold>()});
  }

  void Disappear(bool animated) override {
    EndView(status_);
    GetNavigationBar()->SetRightItems();
    AbstractSectionCardListViewController::Disappear(animated);
  }

  void Destroy() override {
    // Disappear ends the bar too; here it is done for a screen that is destroyed with the bar
    // still up.
    EndView(status_);
    AbstractSectionCardListViewController::Destroy();
  }

 private:
  Task<> Enter() override {
    // One request and no paging: a visit asks for at most 50 gifts to sell from.
    constexpr int MOST = 50;
    const JsonNode data = co_await APIRequest("/giftbox/cardlist").With("count", MOST).SendAsync();
    cards_->Replace(GiftBoxSaleCardModel::ReadList(data["gift_box"], CurrentRewardReader()));
    // The bar is made and laid out before the card box, because GetCardBoxContentRect dereferences
    // `status_` to find the room above it. The last of its three callbacks picks an empty list,
    // which clears the pick.
    status_ = View().AddChild(
        std::make_shared<SaleStatusView>([this] { PushConfirmation(); }, [this] { CheckAll(); }, [this] { Pick({}); }));
    status_->LayoutToBottom(LayoutUtils::TAB_BAR_H);
    AddCardBoxView();
    ShowPicks();
  }

  int NumOfTabs() const override { return 1; }
  std::vector<MetaCards> GetAllCards(int) const override { return {cards_->AllCards()}; }
  State CreateState(int) const override { return std::make_shared<CardBoxState>(); }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::Empty(); }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateReference({}); }
  const game::DeckStore* DeckStore() const override { return nullptr; }
  Rectangle GetCardBoxContentRect() const override { return RectAboveSaleBar(*status_); }
  // ShowPicks reaches only the visible thumbnails, so one that scrolls in later gets its mark and
  // count here.
  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }
  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override { MarkGift(thumbnail, *cards_); }
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    OnTapGift(thumbnail, cards_, [this] { ShowPicks(); });
  }

  // Those that the filters show.
  void CheckAll() {
    Alert::Create("一括選択", "選択できる駒を一括選択しますか？", "一括選択", "やめる",
                  CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
                    // AllCards is asked after the player agrees. It is the screen's own list; the
                    // one in `cards_` knows nothing of the filters.
                    if (isAgreed) Pick(AllCards());
                  })));
  }

  // The given cards become the pick, and an empty list leaves nothing picked.
  void Pick(const MetaCards& cards) {
    cards_->Select(cards);
    ShowPicks();
  }

  void ShowPicks() {
    ShowSaleTotals(*status_, *cards_);
    UpdateVisibleThumbnails();
  }

  void PushConfirmation() {
    if (cards_->SelectionEmpty()) {
      AlertsFactory::CreateCantSaleForEmpty();
    } else {
      // Pushed only with something picked, since the confirmation builds its rows from the picked
      // cards and would otherwise be empty.
      Push(std::make_shared<GiftBoxSaleCardConfirmViewController>(Container(), cards_));
    }
  }

  // The pointer is const, so loading replaces the contents and not the model, and a confirmation
  // that holds it keeps seeing the same one.
  const SaleList cards_ = std::make_shared<GiftBoxSaleCardListModel>();
  std::shared_ptr<SaleStatusView> status_;
};

}  // namespace

ScreenPtr MakeGiftSale(DisplayObjectContainer& container) {
  return std::make_shared<GiftBoxSaleCardViewController>(container);
}

}  // namespace game
