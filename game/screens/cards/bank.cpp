// The card bank: its three buttons, the deposit and the withdrawal.
#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/models/cards/card_picks.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/cards/bank_lists.h"
#include "game/screens/cards/cards.h"
#include "game/screens/cards/catalogue.h"
#include "game/screens/cards/own_card_list.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_bank_operators.h"
#include "game/ui/cards/card_parting.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/buttons/canvas_button.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// Costs no request while the possessions are known for certain. BankListViewController::Enter
// awaits it before AddViews, so the first lines of a list are built from a settled bank.
Task<> SettleBank() {
  if (!UserManager::Instance().ArePossessionsInDoubt()) co_return;
  co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
}

// Builds new lines on each call, out of the bank as it is at that moment. Whoever keeps the result
// must call again after the bank has changed, as FollowBank and SetSaleCards do.
CardBankSaleCardListModel BankLines() {
  return CardBankSaleFactory::SaleCards(UserManager::Instance().CardBank.Cards(), CurrentCatalogue());
}

MetaCards CardsOf(const CardBankSaleCardListModel& lines) {
  MetaCards cards;
  for (const auto& line : lines.AllSaleCards()) cards.push_back(line->Card);
  return cards;
}

void ShowBoxCountsInBar(AppViewController& screen, bool isShown) {
  NavigationBar* bar = screen.GetNavigationBar();
  if (!bar) return;
  // The bank's top screen hides this container when it appears, so a list pushed from there has to
  // bring it back, or its counts would stay out of sight.
  bar->SetHiddenRightItemContainer(false);
  isShown ? bar->SetRightItems({std::make_shared<NavigationBarRightItemCard>()}) : bar->SetRightItems();
}

namespace {

// A hub that also serves as a way station: a link to one of its lists arrives here first and is
// passed on in Appear, so that the way back from the list leads through this screen.
class CardBankTopViewController : public AppViewController {
 public:
  explicit CardBankTopViewController(DisplayObjectContainer& container)
      : AppViewController(container, Content::CARD_BANK_TOP, "駒バンク") {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    AppViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetHiddenRightItemContainer(true);
    MainSceneHelper::MoveBackground(BackgroundLayer::Back2DStage);
    // Only destinations of its own buttons are followed. A link to CARD_BANK_WITHDRAW is found
    // once in the table and pushed; CARD_BANK_TOP, which the card box's top also passes on as a
    // destination, is found zero times, so the screen stays and does not push itself.
    if (std::ranges::count(BUTTONS, destination, &Entry::second) > 0) Push(destination);
  }

  void Destroy() override {
    // The background is moved back here and not in Disappear, so this class leaves it in place
    // while one of the lists lies on top.
    MainSceneHelper::MoveBackground(BackgroundLayer::BgLayer);
    AppViewController::Destroy();
  }

 private:
  using Entry = std::pair<std::string_view, game::Content::Name>;
  // Both the buttons in Enter and the check of links in Appear read this table. A new entry needs
  // an object of that name in the template and a registered screen.
  static constexpr Entry BUTTONS[] = {{"DepositButton", Content::CARD_BANK_DEPOSIT},
                                      {"WithdrawButton", Content::CARD_BANK_WITHDRAW},
                                      {"SaleButton", Content::CARD_BANK_SALE}};

  Task<> Enter() override {
    const ObjectRef view = co_await LoadTemplate("canvas/card_bank_top", "CardBankTopView");
    for (const Entry& entry : BUTTONS) {
      SceneObject& button = view->GetComponent<UIContainer>()->GetObject<CanvasRect>(entry.first)->Object();
      button.AddComponent<UIShiftDownButton>().Initialize(WhileAlive([this, entry](UIButton&) { Push(entry.second); }));
    }
    ShowCanvas(*view, CameraHelper::Canvas_Camera_9());
  }
};

// Deposits cards out of the player's own box. Everything turns on picks_: taps and the bulk pick
// change it, ShowPicks brings the bar and the thumbnails in line with it, and a deposit sends a
// copy of it.
class CardBankDepostCardBoxViewController : public OwnCardListViewController {
 public:
  explicit CardBankDepostCardBoxViewController(DisplayObjectContainer& container)
      : OwnCardListViewController(container, Content::CARD_BANK_DEPOSIT, "駒を預ける") {}

 private:
  Task<> Load() override { return Prepare({LinkageSWF::CARD_BOX, LinkageSWF::UI_COMMON}); }

  void AddViews() override {
    status_ = std::make_shared<SelectStatusView>(
        "cardbank", [this] { Pick({}); }, [this] { CheckAll(); }, [this] { ConfirmStartDeposit(); });
    // The bar has to stand before the base adds its views, because GetCardBoxBottomMargin reads
    // its position and scale without a check for null.
    AddToBottomCenter(status_, status_->GetHeight(), -10);
    OwnCardListViewController::AddViews();
    // The picks outlive the views, so they are matched with the box again here, and the new bar
    // gets its count at once.
    OnBoxChanged();
  }
  void RemoveViews() override { EndView(status_); }

  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetCardBankDepositCardBox(CurrentCardBoxStateType());
  }
  CardFilterList CreateCurrentFilterInfoList() const override {
    // The filters get a copy of the picks as they are now; later taps do not reach a list of
    // filters that has already been made.
    return CardFilterFactory::CreateCardBankDepositCardBox(*deckStore_, CurrentCardBoxState().CheckedFilterIndexList,
                                                           CurrentCardBoxStateType(),
                                                           std::make_shared<MetaCards>(picks_.Cards()));
  }
  // The list ends 8 scaled units below the bar's y. With a stage height of 1000 and the bar at y
  // 900, the margin is 92 at scale 1 and 96 at scale 0.5.
  float GetCardBoxBottomMargin() const override { return LayoutUtils::STAGE_H - status_->y - 8 * status_->scaleX; }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    OwnCardListViewController::UpdateThumbnail(thumbnail);
    // The reason depends on the other picks too, so one tap can change the state of cards that
    // were not touched. That is why ShowPicks updates all visible thumbnails and not just the
    // tapped one.
    thumbnail.SetDisableReason(
        CardBankDepositOperator::GetDepoistDisableReason(thumbnail.Card, picks_.Cards(), *deckStore_));
    thumbnail.SetChecked(picks_.Contains(*thumbnail.Card));
  }

  // A tap on a picked card drops it without a question; a tap on another one has to pass Check
  // first. A long touch leaves the picks alone.
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return PresentCardDetail(card, WithDepositMenu());
    if (!picks_.Contains(*card)) return Check(card);
    picks_.Remove(*card);
    ShowPicks();
  }

  // Two gates in a row: a card that cannot be deposited ends here with an alert, and the rest go
  // to the operator's confirmation, whose answer decides whether the card is added.
  void Check(const MetaCard& card) {
    if (CardBankDepositOperator::ShowDepositDisableAlertIfRequired(card, picks_.Cards(), *deckStore_)) return;
    CardBankDepositOperator::ConfirmDepositCheckCard(*card, *deckStore_, WhileAlive([this, card](bool isAgreed) {
      if (isAgreed) picks_.Add(card);
      ShowPicks();
    }));
  }

  void CheckAll() {
    AlertsFactory::CreateConfirmCheckAllCards(CardParting::OnAnswer(WhileAlive([this](bool isAgreed) {
      // Takes the filtered cards only and replaces the picks with them. Two cards picked earlier
      // under another filter are dropped, not added to the new ones.
      if (isAgreed) Pick(CardBankDepositOperator::GetDepositCheckableAllCardList(FilteredCards(), *deckStore_));
    })));
  }

  void Pick(const MetaCards& cards) {
    picks_.Replace(cards);
    ShowPicks();
  }

  // A card that has left the box must not stay picked, or it would still be counted in the bar and
  // sent with the next deposit.
  void OnBoxChanged() override {
    picks_.KeepTo(deckStore_->CardBox(), false);
    ShowPicks();
  }

  void ShowPicks() {
    if (status_) status_->UpdateCount(picks_.Count());
    UpdateVisibleThumbnails();
  }

  void ConfirmStartDeposit() {
    // The cards are copied when the question is put, so the deposit covers just what the player
    // was asked about, whatever happens to picks_ before he answers.
    const auto answered = [this, cards = picks_.Cards()](bool isAgreed) {
      if (!isAgreed) return;
      CardBankDepositOperator::StartDepositTask(cards, *deckStore_, WhileAlive([this](auto...) { FollowBox(); }));
    };
    CardBankDepositOperator::ConfirmDepositStartAlert(picks_.Cards(), *deckStore_, WhileAlive(answered));
  }

  CardPicks picks_;
  std::shared_ptr<SelectStatusView> status_;
};

// Its cards are copies out of the catalogue, each with its count.
class CardBankWithdrawCardBoxViewController : public BankListViewController<AbstractCardBoxViewController> {
 public:
  explicit CardBankWithdrawCardBoxViewController(DisplayObjectContainer& container)
      : BankListViewController(container, Content::CARD_BANK_WITHDRAW, "駒を引き出す",
                               Setup{.targetDeckKind = DeckKind::UNKNOWN}) {}

 private:
  void AddViews() override {
    kinds_ = BoxCounts(CurrentCatalogue().GenerateAllCards());
    // Has to be filled before AddCardBoxView, since GetCardBoxAllCardList hands out this copy and
    // does not ask the bank itself.
    bankCards_ = CardsOf(BankLines());
    AddTabView();
    AddCardBoxView();
  }

  MetaCards GetCardBoxAllCardList() const override { return bankCards_; }
  float GetPieceLoadMaxDelaySeconds() const override { return 1; }
  std::shared_ptr<MovieClip> DelegateSpecialEmptyMessage() override {
    return LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BANK, "CardBankEmpty");
  }
  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetCardBankWithdrawCardBox(CurrentCardBoxStateType());
  }
  CardFilterList CreateCurrentFilterInfoList() const override {
    return CardFilterFactory::CreateCardBankWithdrawCardBox(CurrentCardBoxState().CheckedFilterIndexList,
                                                            CurrentCardBoxStateType());
  }

  // Rarity, element and root card id give way to the count in the bank as the label, and the type
  // has a label of its own here. Any other sort key labels the thumbnails itself.
  CardSort GetCurrentCardThumbnailLabelCardSort() const override {
    const CardSort key = GetCurrentCardSort();
    if (key == CardSort::RARITY || key == CardSort::ELEMENT || key == CardSort::ROOT_CARD_ID)
      return CardSort::CARD_BANK_COUNT;
    return key == CardSort::TYPE ? CardSort::TYPE_IN_CARD_BANK : key;
  }

  // How many kinds of cards it holds, of all that there are.
  void UpdateCardBoxTab() override {
    // BankLines has one line for each card, however many copies there are: three copies of one
    // card and one of another count as two kinds.
    const BoxCounts held(CardsOf(BankLines()));
    UpdateTab(held.Normal, kinds_.Normal, held.Reinforce, kinds_.Reinforce);
  }

  // A tap withdraws at once through the operator, with the count read from the bank at that
  // moment; a long touch opens the detail, whose menu works on the bank as well. Either way
  // FollowBank has to run afterwards, unless the detail leads to another tab.
  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    const CardBankModel& bank = UserManager::Instance().CardBank;
    if (!thumbnail.IsLongTouch()) {
      return CardBankWithdrawOperator::StartWithdrawTask(card, bank.CountAt(card->Id),
                                                         WhileAlive([this](auto...) { FollowBank(); }));
    }
    CardDetailFactory::PresentCardBank(card->Id, CardBankCardDetailContext::WithMenu(bank),
                                       WhileAlive([this](const auto& result) { OnDetailClosed(result); }));
  }

  // The bank may have changed while the detail was open, so an ordinary close refreshes the list.
  // A close towards an event switches the tab instead, and value() then counts on the options
  // being there.
  void OnDetailClosed(const CardBankCardDetailCloseParams& result) {
    if (!result.ToEventNotification()) return FollowBank();
    MainSceneHelper::SelectTab(TabContent::CARD_BOX, Content::CARD_BOX_EVENT_NOTIFICATION_DETAIL,
                               result.NavigationOptions().value());
  }

  void FollowBank() {
    // The copy is renewed before the filter runs, or the list would be filtered from the old
    // cards. kinds_ stays, as a withdrawal does not change the catalogue.
    bankCards_ = CardsOf(BankLines());
    FilterCardBox(false);
  }

  MetaCards bankCards_;
  BoxCounts kinds_;
};

}  // namespace

// The target of the top screen's SaleButton is registered by RegisterBankSaleScreens, so both
// functions have to run before the bank can be used in full.
void RegisterBankScreens() {
  Screens::Register(Content::CARD_BANK_TOP, Screens::Maker<CardBankTopViewController>);
  Screens::Register(Content::CARD_BANK_DEPOSIT, Screens::Maker<CardBankDepostCardBoxViewController>);
  Screens::Register(Content::CARD_BANK_WITHDRAW, Screens::Maker<CardBankWithdrawCardBoxViewController>);
}

}  // namespace game
