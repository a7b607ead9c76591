// The two modals in which partners choose cards: those that one lends, and those that one asks for.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/models/decks/deck_store.h"
#include "game/screens/colosseum/requests.h"
#include "game/screens/colosseum/screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/catalogue.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/tournament_alerts.h"
#include "game/ui/cards/card_detail.h"
#include "game/ui/cards/section_card_list.h"
#include "game/ui/cards/selection_bars.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/selection/battle_clip.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Shows a list of cards with the current picks in a bar, and sends the whole selection in one
// request. The base class sets the order: load, build the bar, fill it, then add the list; the two
// pickers supply the cards, the rules for picking and the request. A tap changes the picker's
// selection, then OnSelectionChanged redraws list and bar. Sending, or a failure once its alert is
// read, closes the modal with true; the close button closes it with false and sends nothing.
const ScreenLook LOOK{.PreferredNavigationBarStyle = NavigationBarStyle::PURPLE,
                      .PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::COLOSSEUM};

// What he has picked stands in a bar at the foot. A button there sends it and ends the modal.
class RentalPickerViewController : public AbstractSectionCardListViewController {
 public:
  RentalPickerViewController(DisplayObjectContainer& container, std::string title, RentalPickerClosed dismiss)
      : AbstractSectionCardListViewController(container, game::Content::UNKNOWN, std::move(title), 0, LOOK),
        dismiss_(std::move(dismiss)) {}

  void Disappear(bool animated) override {
    EndView(bar_);
    AbstractSectionCardListViewController::Disappear(animated);
  }

 protected:
  struct Bar {
    std::shared_ptr<AppDisplayObjectContainer> view;
    // Unscaled; ShowCards multiplies it by the bar's scale.
    float height;  // on the design sheet
  };

  // Finished before CreateBar is called, so the bar and the list may rely on what it has loaded.
  virtual Task<> Load() = 0;
  virtual Bar CreateBar() = 0;
  virtual void ShowSelection() = 0;  // in the bar
  virtual bool IsSelected(const MetaCardModel& card) const = 0;
  // The sort order that puts picked cards at the top.
  virtual CardSort SelectedFirst() const = 0;
  // Built at the moment of sending, from the selection as it then stands.
  virtual APIRequest Request() const = 0;

  void OnSelectionChanged() {
    // Under the sort that puts picks first, a changed pick moves cards, so the list is sorted
    // again. Under any other the order stands, and only the marks on the visible thumbnails need
    // renewing.
    CurrentCardSort() == SelectedFirst() ? Resort(false) : UpdateVisibleThumbnails();
    ShowSelection();
  }

  void Complete() { Run(Guarded(Send()), OnFailure::STAY); }

 private:
  OnFailure WhenEnterFails() const override { return OnFailure::STAY; }

  Task<> Enter() override { return Guarded(ShowCards()); }

  Task<> ShowCards() {
    const InputLock lock;
    co_await Load();
    const Bar bar = CreateBar();
    bar_ = View().AddChild(bar.view);
    const float scale = bar_->ToContentScale();
    // Centres the scaled design sheet: half of the stage width it leaves over goes to the left.
    bar_->x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scale) / 2;
    // The bar stands on top of the close footer and the safe area. A bar 100 high at scale 0.5
    // begins 50 above them.
    bar_->y =
        LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT - LayoutUtils::FOOTER_CLOSE_H - bar.height * scale;
    ShowSelection();
    // Last, because the list's area is worked out from `bar_->y`, which must be set by then.
    AddCardBoxView();
  }

  Task<> Send() {
    // Keeps a second tap from sending the request again while the first is under way.
    const InputLock lock;
    co_await Request().SendAsync();
    dismiss_(true);
  }

  // Nobody knows whether a request that failed has taken effect.
  Task<> Guarded(Task<> work) {
    // The failure comes back as a value, so the alert can be awaited outside a catch block, where
    // co_await is not allowed.
    const std::optional<APIError> error = co_await ErrorOf(std::move(work));
    if (!error) co_return;
    co_await ShowAPIErrorAsync(*error);
    // True, so that the caller treats the rental as changed. This also holds when loading the
    // cards has failed, as Enter is guarded the same way.
    dismiss_(true);
  }

  int NumOfTabs() const override { return 1; }
  State CreateState(int) const override { return std::make_shared<CardBoxState>(); }
  const game::DeckStore* DeckStore() const override { return nullptr; }
  Rectangle GetCardBoxContentRect() const override {
    // The room kept free at the bottom reaches from the bar's top to the stage's end: with a stage
    // of 1000 and the bar at 800 it is 200.
    return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, LayoutUtils::STAGE_H - bar_->y, true, false);
  }
  MetaCards SortHook(int, int, CardSort sort, MetaCards list) const override {
    // The partition is stable, so picked cards and the rest each keep the order they came in. From
    // A B C D with B and D picked comes B D A C.
    if (sort == SelectedFirst())
      std::ranges::stable_partition(list, [this](const MetaCard& card) { return IsSelected(*card); });
    return list;
  }
  // Thumbnails get their marks as they come into view; OnSelectionChanged need only renew those
  // already visible.
  void OnAppearCard(CardThumbnailSwf& thumbnail) override { UpdateThumbnail(thumbnail); }

  const RentalPickerClosed dismiss_;
  std::shared_ptr<AppDisplayObjectContainer> bar_;
};

// --- Lending: what the partner asks for comes first

class TagColosseumRentalLendViewController final : public RentalPickerViewController {
 public:
  TagColosseumRentalLendViewController(DisplayObjectContainer& container, const RentalPickerClosed& dismiss,
                                       std::string colosseumId, int limit, std::vector<std::string> requestIds,
                                       std::vector<RentalLendCardModel> lendCards)
      : RentalPickerViewController(container, "タッグ仲間に貸す駒選択", dismiss),
        lending_(std::move(colosseumId), limit, std::move(requestIds), std::move(lendCards)) {}

 private:
  static constexpr const char* TITLE = "タッグ仲間に貸す駒";

  Task<> Load() override {
    // The card box is fetched anew before choosing, since the rules for lending depend on what the
    // player owns now.
    const std::shared_ptr<game::DeckStore> store =
        co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    CardBoxModel cards = store->CardBox();
    cards.SortByCostOrder();
    // Until now `lending_` has had only the ids, the limit and the earlier loans; the sections and
    // checks need the cards themselves.
    lending_.Inject(CurrentCatalogue(), std::move(cards));
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::FAVORITE_SELECTION);
  }

  Bar CreateBar() override {
    const auto clear = [this] {
      lending_.ClearAll();
      OnSelectionChanged();
    };
    // Starts empty; ShowCards calls ShowSelection right after placing the bar, which also brings
    // in cards lent before.
    slots_ = std::make_shared<CardBox6SelectionsStatusView>(
        MetaCards(), [this] { Complete(); }, clear, lending_.LendCountLimit);
    return {slots_, CardBox6SelectionsStatusView::PSD_HEIGHT};
  }
  void ShowSelection() override { slots_->SetCards(lending_.EditingLendCards()); }
  bool IsSelected(const MetaCardModel& card) const override { return lending_.IsEditingLendCardContains(card); }
  CardSort SelectedFirst() const override { return CardSort::LEND_CARD; }

  APIRequest Request() const override {
    std::vector<Endpoints::LentCard> cards;
    // The whole selection is sent, not the changes. A loan concerns one particular owned card, so
    // `UqId` goes along with the card's id.
    for (const MetaCard& card : lending_.EditingLendCards()) cards.push_back({card->Id, card->UqId});
    return Endpoints::RentalLendAPI(lending_.ColosseumId, cards);
  }

  // --- The two sections

  int NumOfSections(int) const override { return 2; }
  // Section 0 holds what the partner asks for and keeps its order; sorting and filtering apply to
  // the player's own cards in section 1.
  bool SortEnabled(int, int section) const override { return section == 1; }
  bool FilterEnabled(int, int section) const override { return section == 1; }
  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::GetRentalLend(); }
  CardFilterList CreateFilterInfoList(int) const override { return CardFilterFactory::CreateRentalLend({}); }
  std::vector<MetaCards> GetAllCards(int) const override { return lending_.GetCardsInSections(); }
  // Without cards a section gets no height, so its title takes no room, as when the partner has
  // asked for nothing.
  float SectionTitleHeight(int, int section) const override { return AllCards(section).empty() ? 0 : 150; }
  Clip SectionTitle(int, int section) override {
    return BattleClip(section == 0 ? "SectionTitleRequestCard" : "SectionTitlePosessionCard", LinkageSWF::CARD_BOX);
  }
  std::shared_ptr<DisplayObject> CreateTableHeader() override {
    return BattleClip("RentalCardMessage", LinkageSWF::CARD_BOX);
  }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    const MetaCardModel& card = *thumbnail.Card;
    const std::vector<CardWarningReason> warnings = lending_.WarningReasons(card);
    thumbnail.SetChecked(IsSelected(card));
    thumbnail.SetDisableReason(lending_.DisableReason(card));
    thumbnail.SetWarningReasons(warnings);
    thumbnail.ToDarken(lending_.DisableReason(card) != CardDisableReason::OK);
    // The order matters. Both kinds of reason are shown first, then the disable reason is hidden
    // if there are warnings, so a warning takes its place. The thumbnail stays darkened all the
    // same.
    thumbnail.SetReasonsHidden(false);
    if (!warnings.empty()) thumbnail.SetDisableReasonHidden(true);
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    // A long touch opens the details and must return before the checks, or it would change the
    // selection too.
    if (thumbnail.IsLongTouch()) return ShowDetail(card);
    const bool isChecked = IsSelected(*card);
    const auto refuse = [](const char* why) { Alert::Create(TITLE, why); };
    // An empty `UqId` marks a card the player does not own. The partner's requests can include
    // such cards, so they are seen here but cannot be lent.
    if (card->UqId.empty()) return refuse("所持していない駒を貸すことはできません。");
    // The limit stops adding, not removing. With six of six picked, a seventh card brings the
    // alert, while a tap on one of the six goes on to the checks below.
    if (!isChecked && lending_.IsLendLimit()) {
      AlertsFactory::CreateCantSelectForTooMany(*Title, lending_.LendCountLimit);
    } else if (lending_.InUse(*card)) {
      refuse("タッグ仲間がすでに使用中の駒は変更できません。");
    } else if (!isChecked && lending_.IsDuplicatedEditingLendCard(*card)) {
      refuse("同じ駒がタッグ仲間に貸す駒に指定されています。同じ駒を選択することはできません。");
    } else if (isChecked && lending_.IsConsumedLendCard(*card)) {
      AskToDrop(card);
    } else if (!CardReference::IsReinforceCardType(card.get())) {
      // Reached when no rule objects. Cards of a reinforce type get no answer at all, neither a
      // check nor an alert.
      Check(card, !isChecked);
    }
  }

  void ShowDetail(const MetaCard& card) {
    // A card that is not owned has no possession to show, so its general entry is opened by id.
    if (!lending_.IsPosessionCard(*card)) return CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    // The visible marks are renewed through the callback, since the card's state may have changed
    // in the detail view.
    CardDetailFactory::PresentPosession(card, PossessionCardDetailContext::WithoutMenu(),
                                        WhileAlive([this](auto&&...) { UpdateVisibleThumbnails(); }));
  }

  void AskToDrop(const MetaCard& card) {
    // Unlike other picks, this one cannot be taken back once sent, because the player no longer
    // owns the card; hence the question. The card is captured by value, as the thumbnail may show
    // another by the time he answers.
    Alert::Create(
        TITLE,
        "この駒は前回貸す駒に設定してから未所持状態になっています。チェックを外して「決定」を押すともう選ぶこと"
        "ができなくなります。貸す駒から外しますか？",
        "外す", "やめる", WhileAlive([this, card](const CanvasAlert& alert, int) {
          if (alert.IsSelectPositive()) Check(card, false);
        }));
  }

  void Check(const MetaCard& card, bool isChecked) {
    // The use case changes first; the bar and the marks are then read from it.
    lending_.CheckLendCard(card, isChecked);
    OnSelectionChanged();
  }

  RentalLendUseCase lending_;
  std::shared_ptr<CardBox6SelectionsStatusView> slots_;
};

// --- Asking: any card that there is

class TagColosseumRentalRequestViewController final : public RentalPickerViewController {
 public:
  TagColosseumRentalRequestViewController(DisplayObjectContainer& container, const RentalPickerClosed& dismiss,
                                          std::string colosseumId, int limit, std::vector<std::string> cardIds)
      : RentalPickerViewController(container, "全キャラからリクエスト駒を選択", dismiss),
        colosseumId_(std::move(colosseumId)),
        limit_(limit),
        selected_(std::move(cardIds)) {}

 private:
  Task<> Load() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_BOX);
    // Cards come from the whole catalogue and not from the player's box, as he may ask for what he
    // does not own.
    cards_ = CurrentCatalogue().GenerateAllCards();
  }

  Bar CreateBar() override {
    const auto clear = [this] {
      selected_.clear();
      OnSelectionChanged();
    };
    slots_ = std::make_shared<CardBoxSelectionStatusView>(limit_, clear, [this] { Complete(); });
    return {slots_, CardBoxSelectionStatusView::PSD_HEIGHT};
  }
  void ShowSelection() override {
    MetaCards cards;
    for (const std::string& id : selected_) {
      // An id for which the catalogue has no card cannot be drawn, so the bar passes over it.
      if (const MetaCard card = CurrentCatalogue().GetCardAt(id)) cards.push_back(card);
    }
    slots_->SetCards(cards);
  }
  bool IsSelected(const MetaCardModel& card) const override { return std::ranges::count(selected_, card.Id) > 0; }
  CardSort SelectedFirst() const override { return CardSort::REQUEST_CARD; }
  APIRequest Request() const override { return Endpoints::RentalRequestAPI(colosseumId_, selected_); }

  std::shared_ptr<ICardSortInfo> CreateSortInfo(int) const override { return CardSortInfoFactory::GetRentalRequest(); }
  CardFilterList CreateFilterInfoList(int) const override {
    return CardFilterFactory::CreateRentalRequest(UserManager::Instance().CardBoxPossession.Summary(), {});
  }
  std::vector<MetaCards> GetAllCards(int) const override { return {cards_}; }

  // Not a test for equality: the ids from an earlier request are taken over as they are and could
  // exceed the limit. Four ids under a limit of three still count as full.
  bool IsFull() const { return std::ssize(selected_) >= limit_; }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    using enum CardDisableReason;
    // A full selection comes first, so every thumbnail then shows that reason, even picked ones; a
    // tap on those still removes them.
    thumbnail.SetDisableReason(IsFull()                                                   ? MAX_SELECTED
                               : CardReference::IsReinforceCardType(thumbnail.Card.get()) ? REINFORCE_CARDTYPE
                                                                                          : OK);
    thumbnail.SetChecked(IsSelected(*thumbnail.Card));
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    const MetaCard card = thumbnail.Card;
    if (thumbnail.IsLongTouch()) return CardDetailFactory::PresentReference(card->Id, std::nullopt, nullptr);
    // Erasing doubles as the test. If the id was picked it is now gone, and only the redraw
    // remains; if nothing was erased, the tap means to add it, and the limit and the type are
    // checked.
    if (std::erase(selected_, card->Id) == 0) {
      if (IsFull()) {
        AlertsFactory::CreateCantSelectForTooMany(*Title, limit_);
        return;
      }
      // Tested only when adding, so a card of this type that is already in the selection can still
      // be removed.
      if (CardReference::IsReinforceCardType(card.get())) return;
      selected_.push_back(card->Id);
    }
    OnSelectionChanged();
  }

  const std::string colosseumId_;
  const int limit_;
  // Starts with the ids of the earlier request and grows in the order of the taps, which is also
  // the order sent.
  std::vector<std::string> selected_;
  MetaCards cards_;
  std::shared_ptr<CardBoxSelectionStatusView> slots_;
};

// A picker's constructor must take the container, the dismiss function and then these arguments,
// in this order.
template <class Picker, class... Arguments>
void Present(RentalPickerClosed closed, const Arguments&... arguments) {
  const auto modal = std::make_shared<ModalNavigationController>(*CameraHelper::ModalLayer(), true);
  // The picker and the close button share this function. The pointer is weak because the modal
  // owns both of them, and the check on it lets only the first call reach the caller.
  const auto dismiss = [weak = std::weak_ptr(modal), closed = std::move(closed)](bool isChanged) {
    const auto open = weak.lock();
    if (!open || open->IsDestroyed()) return;
    open->Disappear(true);
    open->Destroy();
    // Comes after the modal is destroyed, so the caller may open another screen at once.
    closed(isChanged);
  };
  AppViewController::Present(modal);
  modal->PushViewController(std::make_shared<Picker>(modal->ContentView(), dismiss, arguments...));
  modal->AddCloseButton([dismiss] { dismiss(false); });
}

}  // namespace

void PresentRentalLend(const std::string& colosseumId, const RentalInfoModel& info, RentalPickerClosed closed) {
  constexpr int SLOTS = 6;
  // The bar has six places, so a higher limit from the server is cut: 8 becomes 6, while 4 stays
  // 4. Without a partner there are no requests to show; without the player's own card info nothing
  // is picked beforehand.
  Present<TagColosseumRentalLendViewController>(
      std::move(closed), colosseumId, std::min(info.RentalLendCountLimit, SLOTS),
      info.Partner ? info.Partner->CardInfo.RequestCardIds : std::vector<std::string>(),
      info.OwnerCardInfo ? info.OwnerCardInfo->LendCards : std::vector<RentalLendCardModel>());
}

void PresentRentalRequest(const std::string& colosseumId, const RentalInfoModel& info, RentalPickerClosed closed) {
  // Capped in the same way by what the bar can show. What the player asked for last time is
  // already picked when the list opens.
  Present<TagColosseumRentalRequestViewController>(
      std::move(closed), colosseumId, std::min(info.RentalRequestCountLimit, CardBoxSelectionStatusView::MAX_COUNT),
      info.OwnerCardInfo ? info.OwnerCardInfo->RequestCardIds : std::vector<std::string>());
}

}  // namespace game
