// What is done with the warehouse's entries, with the questions that belong to it. A request that fails ends its flow
// with an APIErrorException; a question that is declined ends it quietly.
#pragma once

#include <functional>

#include "game/models/decks/stock_deck.h"
#include "game/ui/frame/app_view_controller.h"

namespace game::StockFlows {

// Of the screens within the warehouse.
ScreenLook Look();
Rectangle ContentRect();

// --- Saving. `showList` is offered when the warehouse is full of favourites.

Task<> SaveDeck(std::shared_ptr<DeckStore> store, CardDeck deck, std::function<void()> showList);
Task<> SaveDeckSet(std::shared_ptr<DeckStore> store, CardDeckList group, std::function<void()> showList);
Task<bool> SaveRecipe(std::shared_ptr<DeckStore> store, std::string code, std::function<void()> showList);

// --- Changing an entry; true when it was changed

Task<bool> Rename(StockDeck entry);
Task<bool> RenameDeckOfSet(StockDeck set, CardDeck deck);
Task<bool> ChangeComment(StockDeck entry);
Task<bool> SwitchFavorite(StockDeck entry);
Task<bool> Remove(StockDeck entry);

// --- Whether it is to be loaded

// USELESS: the player owns none of its cards, and has removed it. For a deck of a set he has only been told so.
enum class LoadAnswer { LOAD, DECLINED, USELESS };
Task<LoadAnswer> ConfirmLoad(StockDeckLoadContext context, StockDeck entry);
Task<LoadAnswer> ConfirmLoadOfDeck(StockDeckLoadContext context, StockDeck set, CardDeck deck);

}  // namespace game::StockFlows
