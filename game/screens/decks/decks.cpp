/*
 * Ties content names and screen descriptions to the makers of the deck screens, so that the frame
 * can open each one without knowing its class; nothing is built until a maker is called.
 */
#include "game/screens/decks/decks.h"

#include "game/definitions/app/screens/decks.h"
#include "game/screens/decks/deck_list.h"
#include "game/ui/frame/screen_table.h"

namespace game {

void RegisterDeckScreens() {
  Screens::Register(Content::DECK_FORMATION, [](DisplayObjectContainer& container) {
    return std::make_shared<DeckListViewController>(container, DeckKind::NORMAL);
  });
  Screens::Register(Content::DECK_DATABASE_TOP, MakeDeckDatabase);
  Screens::Register<EventDeckScreen>(MakeEventDeckModal);
  Screens::Register<DeckRecommendScreen>(MakeDeckRecommendSetting);
  Flows::Register<StockDeckFlow>([](const auto&) { PresentStockDecks(StockDeckLoadContext::None(), nullptr); });
}

}  // namespace game
