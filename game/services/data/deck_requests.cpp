/*
 * Changes decks on the server and, once it has agreed, in the DeckStore on the device; the same is
 * done for the warehouse of stored decks. Such changes run through SendDeckChange, which applies
 * them when the answer is in and marks a store as dirty when it may no longer agree with the
 * server. Stock changes whose answer brings a new status go through SendStockChange on top of it.
 * Lists, recipes and database queries are plain requests that leave the stores alone.
 */
#include "game/services/data/deck_requests.h"

#include "game/definitions/decks/deck_definition.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/endpoints.h"
#include "game/services/server/server_client.h"

namespace game {
namespace {

// `store` may be null.
Task<> SendDeckChange(const APIRequest& request, std::shared_ptr<DeckStore> store, APISuccess apply) {
  // Both callbacks hold a copy of this source, and the task handed back ends through whichever of
  // them runs.
  const CompletionSource<> source;
  const auto succeed = [source, store, apply = std::move(apply)](const JsonNode& data) {
    apply(data);
    // While the request was under way the UserManager may have got a newer store. The change went
    // into the one that asked, so the newer one may lack it.
    const std::shared_ptr<DeckStore>& newest = UserManager::Instance().LastDeckStore();
    if (store && newest && newest != store) newest->SetIsDirty();  // a screen still shows an older one
    source.SetResult();
  };
  // The call of `fail` comes last, so whoever waits for the task finds store and possessions
  // already marked.
  request.Send(succeed, [store, fail = APIRequest::FailureOf(source.GetTask().Operation())](const APIError& error) {
    if (store && DeckRequests::LeavesDoubt(error)) store->SetIsDirty();
    // He plays on two devices, and has parted with it on the other one.
    if (error.Status == APIStatus::ERRORS_CARDBOX_NOSUCHCARD) UserManager::Instance().DoubtPossessions();
    fail(error);
  });
  return source.GetTask();
}

APIRequest DeckGroupRequest(std::string_view path, const CardDeckListModel& group) {
  return APIRequest(path).With("deck_kind", Endpoints::WordOf(group.Kind())).With("group_no", group.GroupNo());
}

// The deck goes out whole, whatever has changed in it. A deck without a leader sends an empty id,
// and ColosseumId is filled in just when the kind's info has a colosseum.
Endpoints::DeckToSet DeckToSetOf(const CardDeckModel& deck, std::optional<int> groupNo) {
  Endpoints::DeckToSet sent{.Kind = deck.Kind(),
                            .No = deck.No,
                            .Name = deck.DeckName(),
                            .LeaderUqId = deck.LeaderCardUqId().value_or(""),
                            .GroupNo = groupNo};
  for (const DeckCardModel& entry : deck.DeckCards())
    sent.Cards.push_back({entry.Card->UqId, Endpoints::WordOf(entry.Ownership)});
  if (const auto& colosseum = deck.KindInfo()->Colosseum) sent.ColosseumId = colosseum->ColosseumId;
  return sent;
}

// CompletionCardDeck has to be set before this is called, for the ComplementCardIds and the totals
// are taken from it.
Endpoints::DeckRecommendLog RecommendLogOf(const AIDeckRecommendModel& recommendation) {
  const CardDeckModel& built = *recommendation.CompletionCardDeck;
  Endpoints::DeckRecommendLog log{.Kind = recommendation.RequestDeckKind,
                                  .RequestId = recommendation.RequestId,
                                  .RequestDeckType = recommendation.RequestDeckType,
                                  .RequestDeckCost = recommendation.RequestDeckCost,
                                  .RequestCardIds = recommendation.RequestCardIds,
                                  .ResponseCardIds = recommendation.ResponseCardIds,
                                  .ComplementCardIds = built.DeckCardIds(),
                                  .StageId = recommendation.BattleStageId,
                                  .ResponseTotalHp = recommendation.ResponseTotalHP,
                                  .ResponseTotalAttack = recommendation.ResponseTotalAttack};
  // Two cards with 1000 and 800 HP and with 500 and 700 ATK add 1800 to the one total and 1200 to
  // the other.
  for (const MetaCard& card : built.Cards()) log.ComplementTotalHp += card->HP, log.ComplementTotalAttack += card->ATK;
  return log;
}

// The hub of the card box has to learn that the database is closed.
template <class Record, class Make>
Task<Record> AskDeckDatabase(APIRequest request, Make make) {
  Task<Record> asking = request.SendAsync(make);
  try {
    // Awaited here instead of handing the task on, or the failure would pass by the catch below.
    co_return co_await asking;
  } catch (const APIErrorException& failure) {
    // Without its cached info the card box has to be asked about anew. The failure still goes on
    // to the caller.
    if (failure.APIError.Status == APIStatus::ERRORS_DECKDATABASE_MAINTENANCE)
      APICacheTable::Unset(APICacheKeys::CARD_BOX_INFO);
    throw;
  }
}

// --- The warehouse

APIRequest StockRequest(StockType type, const std::string& operation) {
  return APIRequest((type == StockType::RECIPE ? "stockdeckrecipe/" : "stockdeck/") + operation);
}

APIRequest StockRequest(const StockDeckModel& entry, const std::string& operation) {
  return StockRequest(entry.Type, operation).With(StockDeckDefinition::IdKey(entry.Type), entry.Id);
}

// Its answer tells the new status. `addedSets` may be negative.
Task<> SendStockChange(const APIRequest& request, StockType type, int addedSets,
                       std::function<void()> apply = nullptr) {
  // Taken when the request is made and used when the answer comes, so that the doubt, the status
  // and the count concern one and the same store. It may be null, and then the change reaches the
  // entry alone.
  const std::shared_ptr<DeckStore> store = UserManager::Instance().LastDeckStore();
  return SendDeckChange(request, store, [=](const JsonNode& data) {
    // Read before anything is changed, so that a throw here leaves the entry and the store as they
    // were.
    const StockDeckStatusModel status(type, data[type == StockType::RECIPE ? "stock_deck_recipe" : "stock_deck"]);
    if (apply) apply();
    if (!store) return;
    (type == StockType::RECIPE ? store->StockDeckRecipeStatus : store->StockDeckStatus) = status;
    // Only the sign matters: 1 calls Increment, -1 calls Decrement, 0 leaves the count, and 3
    // would still call Increment just once.
    if (addedSets > 0) store->StockSetCount.Increment();
    if (addedSets < 0) store->StockSetCount.Decrement();
  });
}

Task<> SendStockSave(APIRequest request, StockType type, bool isDeckSet, const StockDeckInput& input) {
  request.With(isDeckSet ? "group_name" : "name", input.Name).With("comment", input.Comment);
  // Sent once, since a repeat after a lost answer could store the same deck a second time.
  return SendStockChange(request.With("favorite", input.IsFavorite).WithRetries(0), type, isDeckSet ? 1 : 0);
}

}  // namespace

namespace DeckRequests {

// A removal whose answer was lost is refused at its second try, for the entry is gone by then.
bool LeavesDoubt(const APIError& error) {
  // A refusal is told by the name of its status, so new ones must keep the prefix.
  // ERRORS_DECKDATABASE_MAINTENANCE counts as one. JSON_PARSING_PHASE_EXCEPTION does not, for the
  // server may have made the change before its answer proved unreadable.
  const bool isRefusal = EnumName(error.Status).starts_with("ERRORS_");
  return !isRefusal || error.Status == APIStatus::ERRORS_STOCKDECK_NOSUCHDECKID ||
         APIStatusHelper::IsSetDeckCancelableError(error.Status);
}

std::optional<int> GroupNoOf(const DeckStore& store, DeckKind kind) {
  return DeckDefinition::HasGroup(kind) ? store.TargetRoyalDeckGroupNo() : std::nullopt;
}

Task<> SetDeck(Store store, const CardDeckModel& deck, const AIDeckRecommendModel* recommendation) {
  // Read before sending, so the request names the group that is the target now. A deck in a group
  // goes without the recommendation log.
  const std::optional<int> groupNo = GroupNoOf(*store, deck.Kind());
  std::optional<Endpoints::DeckRecommendLog> log;
  if (recommendation && !groupNo) log = RecommendLogOf(*recommendation);
  // A copy, so that what the player edits after saving does not slip into the store with the
  // answer.
  const auto stored = std::make_shared<CardDeckModel>(deck.Clone(false));
  if (const auto leader = stored->LeaderCardUqId()) stored->ChangeLeaderCard(*leader);  // first, as the server has it
  return SendDeckChange(
      Endpoints::SetDeckAPI(DeckToSetOf(deck, groupNo), log ? &*log : nullptr), store,
      [store, stored](const JsonNode& data) {
        // Comes before the tutorial status: if that part of the answer cannot be read, the deck is
        // already in the store, as it is on the server.
        store->ChangeDeck(stored);
        UserManager::Instance().ChangeTutorialStatus(ImmutableTutorialProgressModel(data).TutorialStatus);
      });
}

Task<> RemoveDeck(Store store, const CardDeckModel& deck) {
  return SendDeckChange(Endpoints::RemoveDeckAPI(deck.No, deck.Kind(), GroupNoOf(*store, deck.Kind())), store,
                        [list = store->GetDeckListModel(deck.Kind()), store, no = deck.No](const JsonNode&) {
                          // What RemoveDeck returns is handed to ChangeDeck, so the store learns
                          // of a removal in the same way as of a new deck.
                          store->ChangeDeck(list->RemoveDeck(no));
                        });
}

Task<> ChangeDeckName(Store store, const CardDeckModel& deck, const std::string& name) {
  return SendDeckChange(Endpoints::ChangeDeckNameAPI(deck.Kind(), deck.No, name, GroupNoOf(*store, deck.Kind())), store,
                        [list = store->GetDeckListModel(deck.Kind()), no = deck.No, name](const JsonNode&) {
                          list->ChangeDeckName(no, name);
                        });
}

Task<> LoadStockDeck(Store store, const CardDeckModel& target, const StockDeckLoadRequest& request) {
  return SendDeckChange(Endpoints::StockDeckLoadAPI(target.Kind(), target.No, request.StockDeck->Id,
                                                    request.DeckSetDeckNo, GroupNoOf(*store, target.Kind())),
                        store, [store, info = target.KindInfo(), no = target.No](const JsonNode& data) {
                          const auto loaded = std::make_shared<CardDeckModel>(info, data, &store->CardBox());
                          // Tested before the store changes: if slot 3 was asked for and the
                          // answer holds deck 5, the store stays as it is.
                          if (loaded->No != no)
                            throw std::invalid_argument("Another deck was loaded than was asked for.");
                          store->ChangeDeck(loaded);
                        });
}

Task<> RemoveDeckGroup(Store store) {
  // Held from here on, so the answer changes the same list that the request named, even if the
  // store has another target by then.
  const CardDeckList group = store->TargetDeckList();
  return SendDeckChange(DeckGroupRequest("/deck/removegroup", *group), store,
                        [group](const JsonNode&) { group->RemoveDeckGroup(); });
}

Task<> ChangeGroupName(Store store, const std::string& name) {
  const CardDeckList group = store->TargetDeckList();
  return SendDeckChange(DeckGroupRequest("/deck/changegroupname", *group).With("group_name", name), store,
                        [group, name](const JsonNode&) { group->ChangeGroupName(name); });
}

Task<> LoadStockDeckSet(Store store, const StockDeckModel& entry) {
  const CardDeckList group = store->TargetDeckList();
  // Throws when the target has no group number, before anything is sent.
  const int groupNo = group->GroupNo().value();
  const APIRequest request = DeckGroupRequest("/stockdeck/loadgroup", *group).With("deck_id", entry.Id);
  return SendDeckChange(request, store, [store, group, groupNo](const JsonNode& data) {
    // The whole group is read first and then put in with one call, so that a throw while reading
    // leaves the old group whole.
    const StockDeckLoadGroupModel loaded(group->Info(), store->CardBox(), groupNo, data);
    store->ChangeGroup(loaded.GroupNo, loaded.GroupName, loaded.Decks);
  });
}

Task<std::string> CreateDeckRecipe(const CardDeckModel& deck) {
  return Endpoints::CreateDeckRecipeAPI(deck.DeckCardIds(), deck.Kind()).SendAsync([](const JsonNode& data) {
    // An answer without a code must not reach the caller as an empty text.
    if (data["deck_recipe"].Value().empty()) throw std::invalid_argument("The answer holds no deck code.");
    return std::string(data["deck_recipe"].Value());
  });
}

Task<DeckRecipeModel> LoadDeckRecipe(const std::string& code) {
  return Endpoints::LoadDeckRecipeAPI(code).SendAsync(
      [code](const JsonNode& data) { return DeckRecipeModel(code, data); });
}

Task<std::vector<DatabaseDeckModel>> DatabaseDecks() {
  using Decks = std::vector<DatabaseDeckModel>;
  return AskDeckDatabase<Decks>(Endpoints::DeckDetabaseListAPI(), [](const JsonNode& data) {
    return Decks(data["deck_database"].Items().begin(), data["deck_database"].Items().end());
  });
}

Task<DeckDatabaseRankingModel> DatabaseRanking(const std::string& archetypeId) {
  return AskDeckDatabase<DeckDatabaseRankingModel>(Endpoints::DeckDatabaseRankingAPI(archetypeId),
                                                   [](const JsonNode& data) { return DeckDatabaseRankingModel(data); });
}

// Only puts the question together; sending it is up to the caller. It names a service from the
// settings and is not an APIRequest.
AIRequest DeckRecommendAIAPI(const AIDeckRecommendModel& recommendation, const MetaCards& requestCards) {
  return {.Service = ServerClient::Settings().DeckRecommendation,
          .Path = "/deck/recommend",
          .Question = recommendation.CreateRequest(requestCards),
          .TimeoutSeconds = 30};
}

void SendRecommendResultLog(const AIDeckRecommendModel& recommendation) {
  // Nothing is awaited and nothing returned, so the caller does not learn how the sending went.
  const Endpoints::DeckRecommendLog log = RecommendLogOf(recommendation);
  Endpoints::DeckRecommendResultAPI(&log).SendLog();
}

void SendRecommendCancelLog(const AIDeckRecommendModel& recommendation) {
  const Endpoints::DeckRecommendLog log = RecommendLogOf(recommendation);
  Endpoints::DeckRecommendCancelAPI(&log).SendLog();
}

}  // namespace DeckRequests

namespace StockDeckRepository {

Task<StockDeckListModel> GetList(StockType type) {
  return StockRequest(type, "list").SendAsync([type](const JsonNode& data) {
    return StockDeckListModel(type, data[type == StockType::RECIPE ? "stock_deck_recipe_list" : "stock_deck_list"]);
  });
}

Task<> GetDetail(const StockDeck& entry) {
  // Once the entry has its deck, further calls end here without a request.
  if (entry->CardDeckExists()) co_return;
  // The store is null because asking for details changes nothing on the server, so a failure need
  // not mark a store as dirty.
  Task<> asking = SendDeckChange(StockRequest(*entry, "detail"), nullptr,
                                 [entry](const JsonNode& data) { entry->ParseDetail(data); });
  co_await asking;
}

Task<> Save(DeckKind kind, std::optional<int> groupNo, int deckNo, const StockDeckInput& input) {
  APIRequest request = StockRequest(StockType::DECK, "save");
  // Names the slot and not its cards, so the server can store just the deck that it has there.
  // Changes on the screen have to go out with SetDeck first.
  request.With("deck_kind", Endpoints::WordOf(kind)).With("group_no", groupNo).With("deck_no", deckNo);
  return SendStockSave(request, StockType::DECK, false, input);
}

Task<> SaveDeckSet(DeckKind kind, int groupNo, const StockDeckInput& input) {
  APIRequest request = StockRequest(StockType::DECK, "savegroup");
  request.With("deck_kind", Endpoints::WordOf(kind)).With("group_no", groupNo);
  return SendStockSave(request, StockType::DECK, true, input);
}

Task<> SaveRecipe(const std::string& code, const StockDeckInput& input) {
  return SendStockSave(StockRequest(StockType::RECIPE, "save").With("deck_recipe", code), StockType::RECIPE, false,
                       input);
}

Task<> Remove(const StockDeck& entry) {
  // The list that holds the entry is not touched here; taking it out is left to the caller.
  return SendStockChange(StockRequest(*entry, "remove"), entry->Type, entry->IsDeckSet ? -1 : 0);
}

Task<> ChangeFavorite(const StockDeck& entry, bool isFavorite) {
  // The entry changes when the answer has come, so a failure leaves the old mark standing.
  return SendStockChange(StockRequest(*entry, "favorite").With("favorite", isFavorite), entry->Type, 0,
                         [entry, isFavorite] { entry->Favorite = isFavorite; });
}

Task<> ChangeComment(const StockDeck& entry, const std::string& comment) {
  return SendDeckChange(StockRequest(*entry, "changecomment").With("comment", comment), nullptr,
                        [entry, comment](const JsonNode&) { entry->Comment = comment; });
}

// The status names the entry that the next save would push out.
Task<> ChangeName(const StockDeck& entry, const std::string& name) {
  const std::shared_ptr<DeckStore> store = UserManager::Instance().LastDeckStore();
  // A set is renamed by another path and key than a single deck or a recipe.
  const APIRequest request = entry->IsDeckSet ? StockRequest(*entry, "changegroupname").With("group_name", name)
                                              : StockRequest(*entry, "changename").With("name", name);
  return SendDeckChange(request, store, [store, entry, name](const JsonNode&) {
    entry->ChangeName(name);
    if (!store) return;
    StockDeckStatusModel& status =
        entry->Type == StockType::RECIPE ? store->StockDeckRecipeStatus : store->StockDeckStatus;
    // If the oldest entry has the id 7 and is renamed, its name in the status follows; renaming
    // entry 8 changes that entry alone. An OldestDeckName that is unset stays so.
    if (status.OldestDeckName && status.OldestDeckId == entry->Id) status.OldestDeckName = name;
  });
}

Task<> ChangeDeckName(const StockDeck& set, const CardDeck& deck, const std::string& name) {
  // The path is that of a single deck, and stock_deck_no picks out the deck within the set.
  return SendDeckChange(StockRequest(*set, "changename").With("stock_deck_no", deck->No).With("name", name), nullptr,
                        [deck, name](const JsonNode&) { deck->SetDeckName(name); });
}

}  // namespace StockDeckRepository
}  // namespace game
