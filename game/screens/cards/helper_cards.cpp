// The three cards that the player lends to others, one of each tribe, and the choice of another.
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/cards.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/power_up.h"
#include "game/screens/cards/cards.h"
#include "game/screens/cards/own_card_list.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/alert.h"
#include "game/ui/cards/card_tribe_cells.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/decks/deck_status_views.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/menus/sort_info.h"
#include "game/ui/widgets/lists/list_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Reads the user's helper anew on each call, so after ChangeHelper the next call gives the new
// card. The result can be null, and callers check for that.
MetaCard HelperOf(Tribe tribe) {
  return UserManager::Instance().User().Helper->Item(tribe);
}

// The choice of one helper. A tap changes only selectedCard_ and the views; the user's helper
// stays as it is until Complete has sent the choice. Leaving the screen by another way therefore
// needs nothing undone.
class HelperCardEditViewController : public OwnCardListViewController {
 public:
  HelperCardEditViewController(DisplayObjectContainer& container, std::shared_ptr<DeckStore> store, Tribe tribe)
      : OwnCardListViewController(container, Content::CARD_BOX_HELPER_EDIT,
                                  "助っ人駒指定[" + std::string(CommonDefinition::GetName(tribe)) + "]",
                                  std::move(store)),
        tribe_(tribe),
        selectedCard_(HelperOf(tribe)) {}

 private:
  Task<> Load() override {
    // Replaces the base's Prepare: the list that opened this screen passed in a store it had
    // loaded, so taking over a newer one is enough here.
    AdoptNewerStore(deckStore_);
    return LoadSwfBundles(LinkageSWF::CARD_BOX, LinkageSWF::DECK);
  }

  void AddViews() override {
    // The bar must be placed before the base adds the box, because GetCardBoxBottomMargin reads
    // status_->y. UpdateStatus comes last, as it touches both the thumbnails and the bar.
    status_ = std::make_shared<SwitchCardStatusView>([this] { Run(Complete(), OnFailure::STAY); });
    status_->HideDeckStatus(true);
    AddToBottomCenter(status_, status_->Height(), 10);
    OwnCardListViewController::AddViews();
    UpdateStatus();
  }
  void RemoveViews() override { EndView(status_); }

  CardBoxState CreateCardBoxState(CardBoxStateType type) const override {
    return type == CardBoxStateType::REINFORCE ? HelperEditCardBoxReinforceState(tribe_)
                                               : HelperEditCardBoxNormalState(tribe_);
  }
  CardFilterList CreateCurrentFilterInfoList() const override {
    return CardFilterFactory::CreateHelperEdit(*deckStore_, CurrentCardBoxState().CheckedFilterIndexList,
                                               CurrentCardBoxStateType());
  }
  std::shared_ptr<ICardSortInfo> CreateCurrentCardSortInfo() const override {
    return CardSortInfoFactory::GetHelperCardBox(CurrentCardBoxStateType());
  }
  // The space from the bar's y to the bottom of the stage, less 93 units at the current scale. On
  // a stage 1000 high, with the bar at 800 and a scale of 1, that is 1000 - 800 - 93 = 107.
  float GetCardBoxBottomMargin() const override { return LayoutUtils::STAGE_H - status_->y - 93 * GetResizedScale(); }

  // Compares the unique ids and not the pointers, since a newer store may hold another object for
  // the same card. If either card is null the answer is false.
  bool IsSelected(const MetaCard& card) const { return card && selectedCard_ && card->UqId == selectedCard_->UqId; }

  void UpdateThumbnail(CardThumbnailSwf& thumbnail) override {
    OwnCardListViewController::UpdateThumbnail(thumbnail);
    thumbnail.SetChecked(IsSelected(thumbnail.Card));
  }

  void OnSelectCard(CardThumbnailSwf& thumbnail) override {
    // A long touch opens the detail and leaves the choice alone. A short tap replaces the choice,
    // and UpdateStatus then also unticks the card chosen before.
    if (thumbnail.IsLongTouch())
      return PresentCardDetail(thumbnail.Card, PossessionCardDetailContext::WithMenu(deckStore_));
    selectedCard_ = thumbnail.Card;
    UpdateStatus();
  }

  void OnBoxChanged() override {
    // Without a card of this tribe there is nothing left to choose, so the screen closes.
    if (!deckStore_->CardBox().TribeExists(tribe_)) return Pop();
    // If the chosen card has left the box, the choice falls back to the present helper, which may
    // be null. UpdateStatus and Complete both allow for that.
    if (selectedCard_ && !deckStore_->CardBox().CardExists(selectedCard_->UqId)) selectedCard_ = HelperOf(tribe_);
    UpdateStatus();
  }

  void UpdateStatus() {
    UpdateVisibleThumbnails();
    status_->SetOriginalCard(HelperOf(tribe_));
    status_->Update(false, selectedCard_);
  }

  Task<> Complete() {
    // Sends only a real change. With no helper so far IsSelected is false, so a first choice does
    // go out.
    if (selectedCard_ && !IsSelected(HelperOf(tribe_))) {
      co_await UnderLock(SendPaying(Endpoints::CardBoxSetHelperAPI(tribe_, selectedCard_->UqId)));
      // Reached only after the request has succeeded. If it throws, neither this nor Pop runs, so
      // the user keeps his helper and the screen stays open with the choice intact.
      UserManager::Instance().ChangeHelper(selectedCard_);
    }
    Pop();
  }

  const Tribe tribe_;
  MetaCard selectedCard_;
  std::shared_ptr<SwitchCardStatusView> status_;
};

// One cell for each of the three tribes. A cell can show its helper's detail or open the choice of
// another, and both work on the same store_, which Enter provides before the list is added.
class HelperCardListViewController : public RebuiltViewController {
 public:
  explicit HelperCardListViewController(DisplayObjectContainer& container)
      : RebuiltViewController(container, Content::CARD_BOX_HELPER_LIST, "助っ人駒指定") {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    GetNavigationBar()->SetHiddenRightItemContainer(true);
  }

 private:
  void RemoveViews() override { EndView(list_); }

  static constexpr std::array TRIBE_ORDER{Tribe::GOD, Tribe::DEMON, Tribe::DRAGON};
  // A cell's index is its place in TRIBE_ORDER: cell 0 is GOD and cell 2 is DRAGON. An index
  // outside the array throws, a negative one too, as the cast makes it huge.
  static Tribe TribeOf(const AbstractCell& cell) { return TRIBE_ORDER.at(static_cast<std::size_t>(cell.Index)); }

  Task<> Enter() override {
    co_await LoadSwfBundles(LinkageSWF::CARD_TRIBE_CELL, LinkageSWF::DECK);
    AdoptNewerStore(store_);
    // A newer store is taken over first, so the request is made only if there is still none or the
    // one at hand is dirty.
    if (!store_ || store_->IsDirty()) {
      store_ = co_await UserManager::Instance().RefreshDeckStoreAsync(DeckStoreRequestContext::CardBox());
    }
    AddList();
  }

  void AddList() {
    const auto create = [this] {
      return std::make_shared<HelperCardCell>([this](AbstractCell& cell, bool) { ShowHelper(TribeOf(cell)); },
                                              [this](AbstractCell& cell) { ChangeHelper(TribeOf(cell)); });
    };
    // The helper is looked up on each update and not captured, so reloading the visible cells is
    // enough to show a change.
    const auto update = [](HelperCardCell& cell) { cell.Update(TribeOf(cell), HelperOf(TribeOf(cell))); };
    list_ = View().AddChild(std::make_shared<ListView<HelperCardCell>>(nullptr, create, update));
    list_->UpdateTableRect(LayoutUtils::RECT_EXCLUDE_TAB_NAV_BAR, 0, 30, 30, 0);
    list_->AddScrollViewChild(LinkageSWF::CreateMovieClip(LinkageSWF::DECK, "HelperSelectText"), 40, 40);
    list_->UpdateCellCount(TRIBE_ORDER.size());
  }

  void ShowHelper(Tribe tribe) {
    const MetaCard helper = HelperOf(tribe);
    // The helper's id is looked up in the box for the player's own copy. With no helper, or with
    // one that is no longer in the box, the tap does nothing.
    const MetaCard own = helper ? store_->CardBox().Item(helper->UqId) : nullptr;  // which knows its protection
    if (!own) return;
    PresentOwnCardDetail(*this, own, PossessionCardDetailContext::WithMenu(store_), [this](const auto&) {
      AdoptNewerStore(store_);
      // The detail can report back after RemoveViews has ended the list, hence the check.
      if (list_) list_->ReloadVisibleCells();
    });
  }

  void ChangeHelper(Tribe tribe) {
    if (store_->CardBox().TribeExists(tribe)) {
      // The new screen shares store_ instead of loading its own. TribeExists has been asked first,
      // so it opens with at least one card to choose from.
      Push(std::make_shared<HelperCardEditViewController>(Container(), store_, tribe));
    } else {
      Alert::Create(std::nullopt, std::string(CommonDefinition::GetName(tribe)) +
                                      "属性の駒を所持していないため、指定することができません。");
    }
  }

  std::shared_ptr<DeckStore> store_;
  std::shared_ptr<ListView<HelperCardCell>> list_;
};

}  // namespace

void RegisterHelperCardScreens() {
  // The screen of choice is not registered: it needs a store and a tribe, so ChangeHelper builds
  // and pushes it itself.
  Screens::Register(Content::CARD_BOX_HELPER_LIST, Screens::Maker<HelperCardListViewController>);
}

}  // namespace game
