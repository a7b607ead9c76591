/*
 * Opens the detail of one of the player's cards and sorts out what follows when it closes: back to
 * the calling list, onward to other content, or both. It also swaps a deck store that a screen
 * holds for the one UserManager names as the last.
 */
#include "game/ui/cards/own_cards.h"

#include "game/definitions/app/screens.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"

namespace game {

void PresentOwnCardDetail(AppViewController& from, const MetaCard& card, const PossessionCardDetailContext& context,
                          CardDetailFactory::PosessionClosed returned) {
  const auto closed = [&from, returned = std::move(returned)](const PosessionCardDetailCloseParams& result) {
    if (from.IsAppeared()) returned(result);  // also when he moves on: the way may be closed
    if (result.ToContent != Content::UNKNOWN && from.NavigationController())
      CardBoxNavigator::FromCardDetail(*from.NavigationController(), result);
  };
  // `closed` holds `from` by reference, so it is handed over through WhileAlive.
  CardDetailFactory::PresentPosession(card, context, from.WhileAlive(closed));
}

bool AdoptNewerStore(std::shared_ptr<DeckStore>& store) {
  const std::shared_ptr<DeckStore>& newest = UserManager::Instance().LastDeckStore();
  // Null on either side changes nothing: a screen without a store is not given one here.
  if (!store || !newest || store == newest) return false;
  store = newest;
  store->ChangeContext(DeckKind::NORMAL);
  return true;
}

}  // namespace game
