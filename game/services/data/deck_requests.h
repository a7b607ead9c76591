// What changes decks and the warehouse on the server. Every task fails with an APIErrorException and shows nothing.
//
// Each brings the store up to date once the server has agreed, whether or not anybody still waits for it. When it
// fails, the server may have agreed all the same, its answer being lost: the store is then dirty.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/models/decks/deck_database.h"
#include "game/models/decks/deck_recipe.h"
#include "game/models/decks/deck_recommend.h"
#include "game/models/decks/stock_deck.h"
#include "game/services/server/ai_request.h"

namespace game {

// A deck of a kind with groups lies in the store's target group.
namespace DeckRequests {

using Store = const std::shared_ptr<DeckStore>&;

bool LeavesDoubt(const APIError& error);  // whether what we hold is still what the server has
std::optional<int> GroupNoOf(const DeckStore& store, DeckKind kind);

Task<> SetDeck(Store store, const CardDeckModel& deck, const AIDeckRecommendModel* recommendation = nullptr);
Task<> RemoveDeck(Store store, const CardDeckModel& deck);
Task<> ChangeDeckName(Store store, const CardDeckModel& deck, const std::string& name);
Task<> LoadStockDeck(Store store, const CardDeckModel& target, const StockDeckLoadRequest& request);

// Of the target group.
Task<> RemoveDeckGroup(Store store);
Task<> ChangeGroupName(Store store, const std::string& name);
Task<> LoadStockDeckSet(Store store, const StockDeckModel& entry);

// --- These change nothing

Task<std::string> CreateDeckRecipe(const CardDeckModel& deck);
Task<DeckRecipeModel> LoadDeckRecipe(const std::string& code);
Task<std::vector<DatabaseDeckModel>> DatabaseDecks();
Task<DeckDatabaseRankingModel> DatabaseRanking(const std::string& archetypeId);

AIRequest DeckRecommendAIAPI(const AIDeckRecommendModel& recommendation, const MetaCards& requestCards);
void SendRecommendResultLog(const AIDeckRecommendModel& recommendation);
void SendRecommendCancelLog(const AIDeckRecommendModel& recommendation);

}  // namespace DeckRequests

// What the player enters when he saves.
struct StockDeckInput {
  std::string Name, Comment;
  bool IsFavorite = false;
};

// The entries are changed in place. How full the warehouse is goes to the UserManager's last store.
namespace StockDeckRepository {

Task<StockDeckListModel> GetList(StockType type);
Task<> GetDetail(const StockDeck& entry);  // nothing is asked when it is known

// These are sent once: a second try after a lost answer would save twice, and push another entry out.
Task<> Save(DeckKind kind, std::optional<int> groupNo, int deckNo, const StockDeckInput& input);
Task<> SaveDeckSet(DeckKind kind, int groupNo, const StockDeckInput& input);
Task<> SaveRecipe(const std::string& code, const StockDeckInput& input);

Task<> Remove(const StockDeck& entry);
Task<> ChangeFavorite(const StockDeck& entry, bool isFavorite);
Task<> ChangeComment(const StockDeck& entry, const std::string& comment);
Task<> ChangeName(const StockDeck& entry, const std::string& name);
Task<> ChangeDeckName(const StockDeck& set, const CardDeck& deck, const std::string& name);  // of one of its decks

}  // namespace StockDeckRepository
}  // namespace game
