// How the screens of this feature open one another.
#pragma once

#include "game/models/decks/deck_recipe.h"
#include "game/models/decks/stock_deck.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/frame/deck_screens.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

// What the list of decks hands on. The screens work on the kind that the store targets when they are made.
struct DeckScreenContext {
  std::shared_ptr<DeckStore> store;
  std::shared_ptr<const AbstractBattleAreaModel> battleArea;  // for which the deck is meant; may be null
  float contentBottomMargin;                                  // that the tab bar takes
};

// --- Editors. Each works on a copy of the deck, and sets that as the player's deck.

// With this callback a picker sets nothing: it picks the cards that a recommendation is to keep, by the strict rules.
using KeptCardsPicked = std::function<void(const CardDeckModel&)>;

ScreenPtr MakeMultipleCardPicker(DisplayObjectContainer& container, const DeckScreenContext& context,
                                 const CardDeckModel& deck, KeptCardsPicked picked = nullptr);
ScreenPtr MakeSingleCardPicker(DisplayObjectContainer& container, const DeckScreenContext& context,
                               const CardDeckModel& deck, const std::string& cardUqId,
                               KeptCardsPicked picked = nullptr);
ScreenPtr MakeLeaderChange(DisplayObjectContainer& container, const DeckScreenContext& context, int deckNo);
ScreenPtr MakeDeckRecommendSetting(DisplayObjectContainer& container, const DeckRecommendScreen& screen);

// --- Deck codes

// `source` is the deck that the recipe would replace, under the name that it would then have.
ScreenPtr MakeRecipePreview(DisplayObjectContainer& container, const DeckScreenContext& context,
                            const CardDeckModel& source, const DeckRecipeModel& recipe, bool isFromWarehouse);
ScreenPtr MakeRecipePreviewFromStock(DisplayObjectContainer& container, std::string code);

// --- The warehouse loads nothing itself: it closes, and says what the player has chosen, if anything.

using StockDeckChosen = std::function<void(const std::optional<StockDeckLoadRequest>&)>;

void PresentStockDecks(const StockDeckLoadContext& context, StockDeckChosen chosen);
ScreenPtr MakeStockDeckDetail(DisplayObjectContainer& container, const StockDeckLoadContext& context,
                              const StockDeck& entry, const StockDeckChosen& dismiss);

ScreenPtr MakeEventDeckModal(DisplayObjectContainer& container, const EventDeckScreen& screen);
ScreenPtr MakeDeckDatabase(DisplayObjectContainer& container);

}  // namespace game
