/*
 * Runs the common life of a list of the player's cards. Enter first awaits Load and then calls
 * AddViews; Disappear and Destroy both call RemoveViews before the base goes on, so an override
 * must bear being called twice. A card's detail reports back to FollowBox, which brings the list
 * in line with the box and then lets the derived screen react through OnBoxChanged.
 */
#include "game/screens/cards/own_card_list.h"

#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"
#include "game/ui/chrome/navigation_bar.h"

namespace game {

OwnCardListViewController::OwnCardListViewController(DisplayObjectContainer& container, game::Content::Name content,
                                                     std::string title, std::shared_ptr<DeckStore> store)
    : AbstractCardBoxViewController(container, content, std::move(title), {.deckStore = std::move(store)}) {}

void OwnCardListViewController::Appear(bool animated, game::Content::Name destination,
                                       const NavigationOptions& options) {
  AbstractCardBoxViewController::Appear(animated, destination, options);
  GetNavigationBar()->SetHiddenRightItemContainer(true);
}

void OwnCardListViewController::Disappear(bool animated) {
  RemoveViews();
  AbstractCardBoxViewController::Disappear(animated);
}

void OwnCardListViewController::Destroy() {
  RemoveViews();
  AbstractCardBoxViewController::Destroy();
}

Task<> OwnCardListViewController::Enter() {
  co_await Load();
  AddViews();
}

Task<> OwnCardListViewController::Load() {
  return Prepare({LinkageSWF::CARD_BOX});
}

void OwnCardListViewController::AddViews() {
  AddTabView();
  AddCardBoxView();
}

void OwnCardListViewController::PresentCardDetail(const MetaCard& card, const PossessionCardDetailContext& context) {
  PresentOwnCardDetail(*this, card, context, [this](const auto&) { FollowBox(); });
}

PossessionCardDetailContext OwnCardListViewController::WithDepositMenu() const {
  return PossessionCardDetailContext::WithBankDepositMenu(deckStore_, UserManager::Instance().CardBank);
}

void OwnCardListViewController::FollowBox() {
  // Without a box view there is no list to bring up to date.
  if (!BoxView()) return;
  if (AdoptNewerStore(deckStore_)) {
    // A newer store may hold other card objects, so the list is filtered anew from it. Otherwise
    // the cards that have left the box are taken out in place, which keeps the order of the rest.
    FilterCardBox(false);
  } else {
    std::erase_if(cards_, [this](const MetaCard& card) { return !deckStore_->CardBox().CardExists(card->UqId); });
    BoxView()->ReloadVisibleThumbnails();
  }
  // Last, so that an override sees the list already up to date.
  OnBoxChanged();
}

}  // namespace game
