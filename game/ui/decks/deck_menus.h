// The small questions of the deck screens, each a menu on the modal layer. A menu is gone when its answer comes, and
// does not end with the screen that asked: wrap the callback in WhileAlive.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/models/decks/deck_store.h"

namespace game {

class AppViewController;
struct BattleDeckKindMenu;

namespace DeckMenus {

using Menu = std::weak_ptr<AppViewController>;  // for who has to close it without an answer
template <class... Answer>
using Chosen = std::function<void(Answer...)>;

void Close(const Menu& menu);

// --- Choices. Each tells what is checked when the player completes it, changed or not.

// A kind that is not usable says why, and cannot be chosen.
Menu PresentBattleDeckKindMenu(std::string title, std::vector<BattleDeckKindMenu> menus, DeckKind selected,
                               Chosen<DeckKind> chosen);
// All kinds of the store, each with its rule. `showRuleDetail` comes before `chosen`.
Menu PresentDeckGroupMenu(const std::shared_ptr<DeckStore>& store, DeckKind active, Chosen<DeckKind> showRuleDetail,
                          Chosen<DeckKind> chosen);
Menu PresentDeckSelectMenu(const CardDeckListModel& list, int activeIndex, Chosen<int> chosen);

// A cost of 0 and the type UNKNOWN: none is chosen.
Menu PresentDeckAssistMenu(int cost, DeckType type, MetaCards ownedCards, Chosen<int, DeckType> chosen);
Menu PresentRecommendCostMenu(std::vector<int> costs, int active, int maxCost, Chosen<int> chosen);
Menu PresentRecommendTypeMenu(std::vector<DeckType> types, DeckType active, const MetaCards& ownedCards,
                              Chosen<DeckType> chosen);

Menu PresentStockDeckSortMenu(StockDeckSort active, Chosen<StockDeckSort> chosen);

std::string DescribeDeckType(DeckType type, const MetaCards& ownedCards);  // and why these cards cannot make one

}  // namespace DeckMenus

// What can be done with a deck or a set of decks. The chosen command is told by its Content; closing tells nothing.
namespace DeckMenuFactory {

using Chosen = DeckMenus::Chosen<Content::Name>;

void Deck(const CardDeckModel& deck, bool stockDeckExists, Chosen chosen);
void StockDeck(const CardDeckModel& deck, Chosen chosen);
void DeckDatabase(const CardDeckModel& deck, Chosen chosen);
void StockDeckSet(Chosen chosen);
void DeckGroup(const CardDeckListModel& list, bool stockDeckExists, Chosen chosen);

}  // namespace DeckMenuFactory
}  // namespace game
