/*
 * Holds picked cards in order beside a set of their unique ids, which changes together with them.
 */
#include "game/models/cards/card_picks.h"

#include "game/models/cards/card_box.h"

namespace game {

void CardPicks::Add(const MetaCard& card) {
  if (uqIds_.insert(card->UqId).second) cards_.push_back(card);
}

void CardPicks::Remove(const MetaCardModel& card) {
  // The id is copied because `card` may be one of the picks, destroyed while erase_if still
  // compares.
  const std::string uqId = card.UqId;
  if (uqIds_.erase(uqId)) std::erase_if(cards_, [&](const MetaCard& picked) { return picked->UqId == uqId; });
}

void CardPicks::Replace(const MetaCards& cards) {
  // Built aside, so `cards` may be this object's own list.
  CardPicks picks;
  for (const MetaCard& card : cards) picks.Add(card);
  *this = std::move(picks);
}

void CardPicks::KeepTo(const CardBoxModel& box, bool dropsProtected) {
  MetaCards kept;
  for (const MetaCard& card : cards_)
    if (const MetaCard own = box.Item(card->UqId); own && !(dropsProtected && own->IsProtect)) kept.push_back(own);
  Replace(kept);
}

}  // namespace game
