/*
 * Fetches the card box, the card bank and the decks, and turns the answers into models. The answer
 * to List is filled up by APICardCache before models are made of it. Retrieve joins a box with a
 * fresh list of decks into a new DeckStore, and reuses the cards of the last store as long as they
 * cover the decks. Sale, Deposit and Withdraw go through SendPaying by way of ChangeBank.
 */
#include "game/services/data/card_requests.h"

#include "game/base/crash_report.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

Task<CardBankResultModel> ChangeBank(const APIRequest& request) {
  return SendPaying(request, [](const JsonNode& data) { return CardBankResultModel{{data, CurrentRewardReader()}}; });
}

// Each store has cards of its own, for a screen may still show the last one, with the values of another kind of deck.
// Skills never change.
CardBoxModel PlainCopyOfBox(DeckStore& store) {
  // The copies have to be made between RestorePlainValues and ChangeContext: the first gives the
  // cards their plain values, the second puts the old store back to the kind of deck it was set
  // to.
  store.RestorePlainValues();
  MetaCards copies;
  copies.reserve(store.CardBox().Cards().size());
  for (const MetaCard& card : store.CardBox().Cards()) copies.push_back(std::make_shared<MetaCardModel>(*card));
  store.ChangeContext(store.TargetDeckKind(), true);
  return CardBoxModel(copies);
}

}  // namespace

namespace CardBoxAPIRepository {

Task<CardBoxModel> List() {
  // Held by shared pointer, so that the answer is filled up from what this very request has named,
  // even if another List starts meanwhile.
  auto announced = std::make_shared<APICardCache::Announcement>(APICardCache::CreateRequestParams(APIClock::Now()));
  return Endpoints::CardBoxListAPI(announced->Params).SendAsync([announced](const JsonNode& data) {
    const JsonNode cards =
        APICardCache::CreateResponseCards(*announced, data["card_box"]["card"], APIClock::LastServerTime());
    return CardBoxModel(MetaCardModel::ListFromMaster(cards));
  });
}

Task<CardBoxReference> Reference() {
  return APIRequest("/cardbox/reference").SendAsync<CardBoxReference>();
}

Task<CardBoxSummary> Summary() {
  return APIRequest("/cardbox/summary").SendAsync<CardBoxSummary>();
}

Task<CardBoxInfoModel> Info(double now) {
  return APIRequest("/cardbox/info", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
      .SendAsync([now](const JsonNode& data) { return CardBoxInfoModel(now, data); });
}

}  // namespace CardBoxAPIRepository

// Taken by value, for the coroutine reads it again after the wait, when the caller's string may be
// gone.
Task<bool> CardBoxPossessionService::Possessed(std::string cardId) {
  const CardBoxPossession& known = UserManager::Instance().CardBoxPossession;
  if (!known.Possessed(cardId) && !known.ReferenceExists()) {
    CardBoxReference reference = co_await CardBoxAPIRepository::Reference();
    UserManager::Instance().CardBoxPossession.SetLoadedReference(std::move(reference));
  }
  // Asked again, so that a reference that has just come in counts.
  co_return UserManager::Instance().CardBoxPossession.Possessed(cardId);
}

namespace CardBankAPIRepository {

Task<CardBankModel> GetList() {
  return APIRequest("/cardbank/list").SendAsync<CardBankModel>();
}

Task<CardBankSaleResultModel> Sale(const std::vector<CardBankSale>& sales) {
  // A sale of two of the card "c1" goes out as an entry with card_id "c1" and sale_count 2.
  JsonNode cards = JsonNode::Array();
  for (const CardBankSale& sale : sales)
    cards.Add(JsonNode::Object({{"card_id", sale.CardId}, {"sale_count", sale.Count}}));
  return ChangeBank(APIRequest("/cardbank/sale", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION).With("card", cards));
}

Task<CardBankDepositResultModel> Deposit(const MetaCards& cards) {
  return ChangeBank(APIRequest("/cardbank/deposit", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION)
                        .WithTexts("card_uqid", UqIdsOf(cards)));
}

// Nothing in it tells the server that it has had it before, so it is sent once.
Task<CardBankWithdrawResultModel> Withdraw(const std::string& cardId, int count) {
  return ChangeBank(
      APIRequest("/cardbank/withdraw").WithUnlessEmpty("card_id", cardId).With("count", count).WithRetries(0));
}

}  // namespace CardBankAPIRepository

Task<std::shared_ptr<DeckStore>> DeckRetrieveService::Retrieve(DeckStoreRequestContext context, int royalGroupNo) {
  std::optional<CardBoxModel> fetched;
  const UserManager& users = UserManager::Instance();
  // Runs at most twice. The first pass makes do with the last store's cards if there is a store
  // and nothing is in doubt. The second has needsBox set and so fetches the box, after which it
  // returns or throws.
  for (bool needsBox = !users.LastDeckStore() || users.ArePossessionsInDoubt();; needsBox = true) {
    if (needsBox) {
      fetched = co_await CardBoxAPIRepository::List();
    }
    const JsonNode data = co_await Endpoints::DeckListAPI(context.WithTrialDeck).SendAsync();
    try {
      if (fetched) co_return std::make_shared<DeckStore>(context.StoreContext, royalGroupNo, std::move(*fetched), data);
      // Read again after the wait. If there is no store by now, the loop goes round and fetches
      // the box.
      const std::shared_ptr<DeckStore> last = UserManager::Instance().LastDeckStore();
      if (last) co_return std::make_shared<DeckStore>(context.StoreContext, royalGroupNo, PlainCopyOfBox(*last), data);
    } catch (const std::exception& error) {
      // A slot is never skipped: the next save of its deck would drop the card.
      const bool mayBeStale = !needsBox && dynamic_cast<const MissingDeckCardError*>(&error);
      // The loop's step sets needsBox, so a card that is missing even from a fresh box ends in the
      // exception below.
      if (mayBeStale) continue;
      CrashReportHelper::LogException(error);
      throw APIErrorException(APIStatus::JSON_PARSING_PHASE_EXCEPTION);
    }
  }
}

Task<CardDeck> BattleRepository::GetDeck(DeckKind kind, int deckNo) {
  return Endpoints::BattleDeckAPI(deckNo, kind).SendAsync([kind](const JsonNode& data) {
    return std::make_shared<CardDeckModel>(std::make_shared<DeckKindInfoModel>(kind), data, nullptr);
  });
}

}  // namespace game
