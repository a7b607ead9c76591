// The icons that stand for a deck. Who shows one destroys it, if it is a view.
#pragma once

#include "game/ui/thumbnails/card_thumbnail.h"

namespace game {

class CardDeckModel;

namespace IconFactory {
std::shared_ptr<CardThumbnailSwf> LeaderCard(const CardDeckModel* deck, float size);  // null without a leader
}

namespace SelectMenuIconFactory {
std::shared_ptr<DisplayObject> DeckAt(const CardDeckModel* deck);  // its leader, or else its kind
}

}  // namespace game
