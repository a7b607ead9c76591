// What the lists of the player's own cards do alike, whichever feature they belong to.
#pragma once

#include "game/ui/cards/card_detail.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

class DeckStore;

// Opens the detail, and leads on when the player wants to go somewhere with the card; else `returned` is called.
void PresentOwnCardDetail(AppViewController& from, const MetaCard& card, const PossessionCardDetailContext& context,
                          CardDetailFactory::PosessionClosed returned);
// Puts the UserManager's store in the place of an older one, as after a request that failed. True when it has.
bool AdoptNewerStore(std::shared_ptr<DeckStore>& store);

}  // namespace game
