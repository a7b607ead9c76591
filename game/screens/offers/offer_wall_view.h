// The board of one offer: the card of which it speaks, a text, and a hint that may lead somewhere. It needs
// LinkageSWF::OFFER.
#pragma once

#include <functional>
#include <string>

#include "game/definitions/cards/meta_card.h"
#include "game/models/missions/offer_wall.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class OfferWallView : public AppDisplayObjectContainer {
 public:
  using Closed = std::function<void(const std::string& link)>;  // empty: with the closing button

  // Without a card, which may be null, the board has only its words.
  OfferWallView(const OfferWallModel& wall, const MetaCard& card, double now, Closed closed,
                std::function<void(const std::string& cardId)> cardTapped);

  void Show();
  void Layout() override;
};

}  // namespace game
