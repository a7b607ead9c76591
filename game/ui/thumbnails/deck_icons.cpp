/*
 * Builds the picture for a deck: the card thumbnail of its leader, or the icon of its kind when
 * there is no leader to show.
 */
#include "game/ui/thumbnails/deck_icons.h"

#include "game/models/decks/deck.h"
#include "game/ui/widgets/icons/select_menu_icons.h"

namespace game {

std::shared_ptr<CardThumbnailSwf> IconFactory::LeaderCard(const CardDeckModel* deck, float size) {
  const MetaCard leader = deck ? deck->GetLeaderCard() : nullptr;
  if (!leader) return nullptr;
  auto thumbnail = CardThumbnailSwf::Create(nullptr, false, false);
  thumbnail->SetStatusHidden(true);
  thumbnail->SetWidth(size);
  // Copies the scale that the width has set, so that the card keeps its proportions.
  thumbnail->scaleY = thumbnail->scaleX;
  thumbnail->Update(leader, CardSort::GETTIME);
  return thumbnail;
}

std::shared_ptr<DisplayObject> SelectMenuIconFactory::DeckAt(const CardDeckModel* deck) {
  if (auto leader = IconFactory::LeaderCard(deck, 72)) return leader;
  // Also reached with a null deck, which counts as NORMAL.
  return DeckKindAt(deck ? deck->Kind() : DeckKind::NORMAL);
}

}  // namespace game
