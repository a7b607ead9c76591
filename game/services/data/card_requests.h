// What is asked of the server about cards and decks. Every task fails with an APIErrorException; none shows an alert or
// changes the UserManager, to which the caller hands the result.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/task.h"
#include "game/models/cards/card_bank.h"
#include "game/models/cards/card_possession.h"
#include "game/models/decks/deck_store.h"

namespace game {

namespace CardBoxAPIRepository {

Task<CardBoxModel> List();  // cards that have not changed since the last time come from the APICardCache
Task<CardBoxReference> Reference();
Task<CardBoxSummary> Summary();
Task<CardBoxInfoModel> Info(double now);

}  // namespace CardBoxAPIRepository

namespace CardBoxPossessionService {
// Whether the player has, or ever had, that card. The first "no" is checked with the server.
Task<bool> Possessed(std::string cardId);
}  // namespace CardBoxPossessionService

namespace CardBankAPIRepository {

Task<CardBankModel> GetList();
Task<CardBankSaleResultModel> Sale(const std::vector<CardBankSale>& sales);
Task<CardBankDepositResultModel> Deposit(const MetaCards& cards);
Task<CardBankWithdrawResultModel> Withdraw(const std::string& cardId, int count);

}  // namespace CardBankAPIRepository

namespace DeckRetrieveService {
// A store over the cards of the UserManager's last one. They are fetched when there is none, and when the decks name a
// card that it lacks. Screens ask the UserManager instead.
Task<std::shared_ptr<DeckStore>> Retrieve(DeckStoreRequestContext context, int royalGroupNo);
}  // namespace DeckRetrieveService

namespace BattleRepository {
Task<CardDeck> GetDeck(DeckKind kind, int deckNo);  // as it enters a battle against the computer
}

}  // namespace game
