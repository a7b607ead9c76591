// One entry of the warehouse with its cards: a deck, a deck code, a set of decks, or one deck of a set.
#include "game/definitions/app/screens/decks.h"
#include "game/screens/decks/deck_codes.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/stock_flows.h"
#include "game/screens/decks/stock_views.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/frame/rebuilt_screen.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

// Enter fetches the entry's detail first, then builds one of two views: the set view for an entire
// set, or the deck view for a lone deck, a deck code or one deck of a set. Footer buttons and
// menus start flows from StockFlows, and a flow that reports a change leads to UpdateStockDeck,
// which writes the entry's current values into the view. The screen ends by Pop when there is
// nothing left to show or load, and by `dismiss_` when a deck is to be loaded or the detail could
// not be had.
class StockDeckDetailViewController : public RebuiltViewController {
 public:
  // With `deckOfSet` it shows that deck of the entry alone.
  StockDeckDetailViewController(DisplayObjectContainer& container, StockDeckLoadContext context, StockDeck entry,
                                StockDeckChosen dismiss, CardDeck deckOfSet = nullptr)
      : RebuiltViewController(container, game::Content::STOCK_DECK_DETAIL, "デッキ倉庫", StockFlows::Look()),
        context_(std::move(context)),
        entry_(std::move(entry)),
        dismiss_(std::move(dismiss)),
        deckOfSet_(std::move(deckOfSet)) {}

  void Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) override {
    RebuiltViewController::Appear(animated, destination, options);
    LoopAnimationSynchronizer::Start();
  }

 private:
  using Footer = StockDeckDetailFooterView;

  // A set opened through PushDeckOfSet still has IsDeckSet true, so `deckOfSet_` has to be checked
  // too. ShownDeck is for the case where this is false.
  bool ShowsSet() const { return entry_->IsDeckSet && !deckOfSet_; }
  const CardDeckModel& ShownDeck() const { return deckOfSet_ ? *deckOfSet_ : *entry_->Deck().CardDeck; }

  Task<> Enter() override {
    // The cards are read from the entry after this, so no view is built before the detail has
    // arrived. On an error the warehouse is dismissed with no choice.
    if (const std::optional<APIError> error =
            co_await DeckSteps::TellingErrors(UnderLock(StockDeckRepository::GetDetail(entry_)));
        error)
      co_return dismiss_(std::nullopt);
    ShowsSet() ? AddSetView() : AddDeckView();
    UpdateStockDeck();
  }

  // --- The views

  Footer::Actions FooterActions() {
    Footer::Actions actions;
    // Favourite and trash act on the entry as a whole, so a single deck of a set is shown without
    // them.
    if (!deckOfSet_) {
      actions.favorite = [this] { Run(Change(StockFlows::SwitchFavorite(entry_)), OnFailure::STAY); };
      actions.trash = [this] { Run(Remove(), OnFailure::STAY); };
    }
    // Loading goes before copying: a deck code that can be loaded here gets the load button, and
    // the copy button appears when there is no context to load into. One deck of a set is asked
    // about as a single deck, because ShowsSet is false for it. If neither case holds, `type` and
    // `multi` keep their defaults.
    if (context_.LoadableContext(ShowsSet())) {
      actions.type = Footer::ButtonType::LOAD;
      actions.multi = [this] { Run(Load(), OnFailure::STAY); };
    } else if (entry_->Type == StockType::RECIPE && entry_->DeckRecipe) {
      actions.type = Footer::ButtonType::DECKID_COPY;
      actions.multi = [this] { DeckCodes::Copy(*entry_->DeckRecipe); };
    }
    return actions;
  }

  void AddSetView() {
    const DeckGroupsView::Actions actions{[this](int deckNo) { PushDeckOfSet(deckNo); }, [this] { Rename(); },
                                          [this] { DeckMenuFactory::StockDeckSet(RenameCommand()); }};
    setView_ = View().AddChild(std::make_shared<StockDeckDeckSetView>(*entry_, FooterActions(), actions));
    FillWithDecks(*setView_, DeckView::StandardDisplayRect(StockFlows::ContentRect(), 20, 20));
  }

  void AddDeckView() {
    // The card is looked up again by its unique id in the deck on show, so the details open on
    // that deck's own card.
    const auto showCard = [this](const MetaCard& card, bool) {
      DeckSteps::PresentReadOnly({ShownDeck().CardByUqId(card->UqId), ShownDeck().KindInfo()});
    };
    deckView_ = View().AddChild(std::make_shared<StockDeckView>(
        FooterActions(), [this] { Rename(); }, [this] { DeckMenuFactory::StockDeck(ShownDeck(), RenameCommand()); },
        showCard));
    LayoutUtils::ContainInRect(*deckView_, DeckView::StandardDisplayRect(StockFlows::ContentRect(), 20, 20));
  }

  void UpdateStockDeck() {
    if (setView_) setView_->SetNameAndFavorite(entry_->Name, entry_->Favorite);
    if (deckView_) deckView_->SetStockDeck(ShownDeck(), entry_->Favorite);
  }

  void RemoveViews() override {
    EndView(setView_);
    EndView(deckView_);
  }

  // --- Actions

  void PushDeckOfSet(int deckNo) {
    const CardDecks decks = entry_->CardDecksOfAll();
    // `deckNo` must be the No of a deck in this entry, as the result of the search is dereferenced
    // at once. It is matched by number and not by position: in a set with decks 1 and 3, 3 finds
    // the second.
    const CardDeck deck = *std::ranges::find(decks, deckNo, &CardDeckModel::No);
    Push(std::make_shared<StockDeckDetailViewController>(Container(), context_, entry_, dismiss_, deck));
  }

  // The menus have no other.
  DeckMenuFactory::Chosen RenameCommand() {
    return WhileAlive([this](game::Content::Name) { Rename(); });
  }

  void Rename() {
    // For a deck of a set this changes that deck's name and leaves the name of the set alone.
    Run(Change(deckOfSet_ ? StockFlows::RenameDeckOfSet(entry_, deckOfSet_) : StockFlows::Rename(entry_)),
        OnFailure::STAY);
  }

  // A declined question gives false and leaves the view untouched; a failed request throws past
  // the update.
  Task<> Change(Task<bool> change) {
    if (const bool isChanged = co_await change; isChanged) UpdateStockDeck();
  }

  Task<> Remove() {
    if (const bool isRemoved = co_await StockFlows::Remove(entry_); isRemoved) Pop();
  }

  Task<> Load() {
    Task<StockFlows::LoadAnswer> asking = deckOfSet_ ? StockFlows::ConfirmLoadOfDeck(context_, entry_, deckOfSet_)
                                                     : StockFlows::ConfirmLoad(context_, entry_);
    const StockFlows::LoadAnswer answer = co_await asking;
    // USELESS leaves the screen in both cases. A whole entry has by then been removed, while a
    // deck of a set is still there and the player goes back from it.
    if (answer == StockFlows::LoadAnswer::USELESS) Pop();
    if (answer == StockFlows::LoadAnswer::LOAD)
      dismiss_(StockDeckLoadRequest{entry_, deckOfSet_ ? std::optional(deckOfSet_->No) : std::nullopt});
  }

  StockDeckLoadContext context_;
  StockDeck entry_;
  StockDeckChosen dismiss_;
  CardDeck deckOfSet_;
  std::shared_ptr<StockDeckDeckSetView> setView_;  // one of the two
  std::shared_ptr<StockDeckView> deckView_;
};

}  // namespace

ScreenPtr MakeStockDeckDetail(DisplayObjectContainer& container, const StockDeckLoadContext& context,
                              const StockDeck& entry, const StockDeckChosen& dismiss) {
  return std::make_shared<StockDeckDetailViewController>(container, context, entry, dismiss);
}

}  // namespace game
