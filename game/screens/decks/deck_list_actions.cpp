/*
 * Carries out what the player chooses on a deck page: opening pickers and settings, and clearing,
 * renaming, storing, loading and sharing decks. Actions that wait for the player or the server are
 * tasks passed to Act, which tells API errors and then has FollowDecks bring the page up to date.
 * They work on the group in group mode and otherwise on the deck of the current page, so store_
 * must be loaded before any of them runs.
 */
#include "game/definitions/app/screens/decks.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_types.h"
#include "game/screens/decks/deck_codes.h"
#include "game/screens/decks/deck_list.h"
#include "game/screens/decks/deck_steps.h"
#include "game/screens/decks/stock_flows.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/deck_requests.h"
#include "game/ui/alerts/deck_alerts.h"
#include "game/ui/decks/deck_menus.h"
#include "game/ui/decks/deck_view.h"

namespace game {

// STAY keeps the list open when an action fails with something other than an API error, which
// ShowOutcome does not catch.
void DeckListViewController::Act(Task<> action) {
  Run(ShowOutcome(std::move(action)), OnFailure::STAY);
}

Task<> DeckListViewController::ShowOutcome(Task<> action) {
  co_await DeckSteps::TellingErrors(std::move(action));
  // Runs after a told error too, since a failed request may have left the store dirty. An action
  // such as PreviewDeckRecipe may have pushed another screen by now, and then nothing is redrawn
  // here.
  if (IsAppeared()) FollowDecks();
}

// Where an answer was lost, only the server knows what has become of the decks.
void DeckListViewController::FollowDecks() {
  // A dirty store has to be loaded again, which entering does through RefreshDeckStore; with a
  // clean one, redrawing the page is enough.
  store_->IsDirty() ? EnterAnew(OnFailure::STAY) : ChangeDeck();
}

// --- Other screens

void DeckListViewController::SelectCard(const MetaCardModel& shown, bool isLongTouch) {
  const CardDeck deck = TargetCardDeck();
  // The touched card comes from the shown deck, which may be adjusted to an area, so its
  // counterpart is fetched from the stored deck.
  const MetaCard card = deck->CardByUqId(shown.UqId);
  const bool isEditable = DeckDefinition::EditableDeck(kind_);
  // A tap opens the picker on an editable deck and does nothing on others. A long touch opens the
  // card's detail, with a menu only where the deck is editable.
  if (!isLongTouch) {
    if (isEditable) Push(MakeSingleCardPicker(Container(), ChildContext(), *deck, card->UqId));
  } else if (isEditable) {
    // The raw deck pointer is read only during this call; PresentDetail does not keep it for the
    // closing callback.
    DeckSteps::PresentDetail(*this, {card, deck->KindInfo(), TargetBattleArea(), store_, deck.get()},
                             [this](const auto&) { FollowDecks(); });
  } else {
    CardDetailFactory::PresentOther(card, std::nullopt, nullptr);
  }
}

void DeckListViewController::PushCardBoxMultiple() {
  Push(MakeMultipleCardPicker(Container(), ChildContext(), *TargetCardDeck()));
}

void DeckListViewController::PushChangeLeader() {
  if (TargetCardDeck()->IsEmpty())
    AlertsFactory::CreateCantChangeLeader();
  else
    Push(MakeLeaderChange(Container(), ChildContext(), TargetCardDeck()->No));
}

void DeckListViewController::PushRecommendSetting() {
  // CanRecommend has already told the player why not when it returns false.
  if (!DeckSteps::CanRecommend(*store_, kind_)) return;
  // Works on a copy, because ClearAll below would otherwise empty the stored deck.
  const auto emptied = std::make_shared<CardDeckModel>(TargetCardDeck()->Clone(false));
  DeckRecommendScreen screen{.battleArea = TargetBattleArea(),
                             .store = store_,
                             .deck = emptied,
                             .contentBottomMargin = GetChildContentBottomMargin()};
  // Read before ClearAll, while the copy still has its cards. The screen shares the copy through
  // its pointer, so clearing it afterwards still reaches the screen.
  if (DeckDefinition::IsRoyalBattle(kind_)) screen.deckType = DeckTypeSpecification::GetDeckType(*emptied);
  emptied->ClearAll();
  Push(MakeDeckRecommendSetting(Container(), screen));
}

// --- The menu. Its commands mean the group where the page is one, and else the deck.

void DeckListViewController::PresentDeckMenu() {
  const auto chosen = WhileAlive([this](game::Content::Name command) { SelectMenuCommand(command); });
  if (IsGroupMode())
    return DeckMenuFactory::DeckGroup(*TargetDeckList(), !store_->StockSetCount.IsStockEmpty(), chosen);
  // Stored decks and stored recipes are counted apart; either is enough to offer loading.
  const bool hasStock =
      !store_->StockDeckStatus.IsStockDeckEmpty() || !store_->StockDeckRecipeStatus.IsStockDeckEmpty();
  DeckMenuFactory::Deck(*TargetCardDeck(), hasStock, chosen);
}

void DeckListViewController::SelectMenuCommand(game::Content::Name command) {
  switch (command) {
    case game::Content::DECK_CLEAR:
      return Act(Clear());
    case game::Content::DECK_SAVE:
      return Act(SaveToStock());
    case game::Content::DECK_RESTORE:
      // Not wrapped in Act, because it only opens the list; the load that follows a choice gets an
      // Act of its own.
      return PresentStock();
    case game::Content::DECK_CHANGE_NAME:
      return Act(Rename());
    case game::Content::DECK_RECIPE_CREATE:
      return Act(CreateDeckRecipe());
    case game::Content::DECK_ID_LOAD:
      return Act(LoadTypedDeckRecipe());
    default:
      return;
  }
}

Task<> DeckListViewController::Clear() {
  const std::string name = IsGroupMode() ? TargetDeckList()->GroupName() : TargetCardDeck()->DeckName();
  if (const bool isSure = co_await DeckSteps::Confirmed(AlertsFactory::CreateRemoveDeckConfirm(name)); !isSure)
    co_return;
  // Only the request runs under the lock, not the question before it. A refusal has ended the
  // action without sending anything.
  Task<> clearing = UnderLock(IsGroupMode() ? DeckRequests::RemoveDeckGroup(store_)
                                            : DeckRequests::RemoveDeck(store_, *TargetCardDeck()));
  co_await clearing;
}

Task<> DeckListViewController::Rename() {
  Task<std::optional<DeckSteps::Typed>> asking =
      DeckSteps::AskName(IsGroupMode(), IsGroupMode() ? TargetDeckList()->GroupName() : TargetCardDeck()->DeckName());
  const std::optional<DeckSteps::Typed> name = co_await asking;
  // No value means the player cancelled. Blank input still counts as an answer and is sent.
  if (!name) co_return;
  Task<> renaming = UnderLock(IsGroupMode() ? DeckRequests::ChangeGroupName(store_, name->text)
                                            : DeckRequests::ChangeDeckName(store_, *TargetCardDeck(), name->text));
  co_await renaming;
}

// --- The warehouse

Task<> DeckListViewController::SaveToStock() {
  const auto showList = WhileAlive([this] { PresentStock(); });
  return IsGroupMode() ? StockFlows::SaveDeckSet(store_, TargetDeckList(), showList)
                       : StockFlows::SaveDeck(store_, TargetCardDeck(), showList);
}

void DeckListViewController::PresentStock() {
  const auto chosen = [this](const std::optional<StockDeckLoadRequest>& request) { Act(LoadFromStock(request)); };
  PresentStockDecks(
      IsGroupMode() ? StockDeckLoadContext::DeckGroup(store_) : StockDeckLoadContext::Deck(store_, TargetCardDeck()),
      WhileAlive(chosen));
}

// The request is taken by value because PresentStock's callback only has a reference to it, which
// need not last until this coroutine resumes. The entry below refers into this copy.
Task<> DeckListViewController::LoadFromStock(std::optional<StockDeckLoadRequest> request) {
  // Stands before the test, so the store's context is set back to this kind even when the player
  // chose nothing.
  store_->ChangeContext(kind_);
  if (!request) co_return;
  const StockDeckModel& entry = *request->StockDeck;
  // A whole set and a plain deck are loaded at once under the lock. An entry with a recipe goes to
  // the preview instead and changes no deck here.
  Task<> loading = IsGroupMode()      ? UnderLock(DeckRequests::LoadStockDeckSet(store_, entry))
                   : entry.DeckRecipe ? PreviewDeckRecipe(*entry.DeckRecipe, entry.Name)
                                      : UnderLock(DeckRequests::LoadStockDeck(store_, *TargetCardDeck(), *request));
  co_await loading;
}

// --- Deck codes

Task<> DeckListViewController::CreateDeckRecipe() {
  // Lets the code's issue hide the page's controls and bring them back. The footer returns only
  // for an editable kind, and deckView_ may be gone by the time this is called.
  const auto showControls = [this](bool isVisible) {
    if (!deckView_) return;
    deckView_->SetFooterVisible(isVisible && DeckDefinition::EditableDeck(kind_));
    ArrowVisible(isVisible);
  };
  return DeckCodes::Issue({TargetCardDeck(), deckView_->GetShareRect(), false, WhileAlive(showControls)});
}

Task<> DeckListViewController::LoadTypedDeckRecipe() {
  const std::string code = co_await DeckSteps::AskDeckCode();
  // An empty code ends the action before anything is loaded.
  if (code.empty()) co_return;
  co_await PreviewDeckRecipe(code, std::nullopt);
}

Task<> DeckListViewController::PreviewDeckRecipe(std::string code, std::optional<std::string> stockName) {
  Task<DeckRecipeModel> loading = DeckCodes::Load(code);
  try {
    const DeckRecipeModel recipe = co_await loading;
    // The stock name is put on a copy, so the stored deck keeps its own name whatever becomes of
    // the preview.
    CardDeckModel source = TargetCardDeck()->Clone(false);
    if (stockName) source.SetDeckName(*stockName);
    Push(MakeRecipePreview(Container(), ChildContext(), source, recipe, stockName.has_value()));
  } catch (const APIErrorException& failure) {
    ShowAPIError(failure.APIError, true);
  }
}

}  // namespace game
