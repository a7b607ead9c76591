// Keeps the summary, the bank, the store of decks, the helpers and the favourites in step.
#include "engine/run/container.h"
#include "engine/run/loop_state.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/decks/deck_store.h"
#include "game/models/growth/growth_results.h"
#include "game/services/app/application.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/deck_choices.h"
#include "game/services/data/offer_manager.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_cache.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"

namespace game {
namespace {

using Store = std::shared_ptr<DeckStore>;

// The last store, and those before it that a screen still holds: they hear which cards have gone or are marked.
struct DeckStores {
  // Weak, so that this list keeps no store alive: a store leaves it at the first Held() after its
  // last holder has let go.
  std::vector<std::weak_ptr<DeckStore>> known;

  // Hands out shared pointers, which keep the stores alive while a caller loops over them, in the
  // order in which they were set.
  std::vector<Store> Held() {
    std::erase_if(known, [](const auto& store) { return store.expired(); });
    std::vector<Store> held;
    for (const auto& store : known) held.push_back(store.lock());
    return held;
  }
};

// One entry for each held store that has the card, none if no store knows the id. Callers write
// through these pointers to mark the card in the stores themselves.
MetaCards OwnCopiesOf(const std::string& uqId) {
  MetaCards copies;
  for (const Store& store : LoopState<DeckStores>().Held())
    if (MetaCard own = store->CardBox().Item(uqId)) copies.push_back(std::move(own));
  return copies;
}

// Turns the task into callbacks. Only an APIErrorException becomes a call of `failure`; other
// exceptions leave through the task. Either callback may be empty.
Task<> Deliver(Task<Store> refresh, std::function<void(Store)> success, UserManager::Failure failure) {
  Store store;
  try {
    store = co_await refresh;
  } catch (const APIErrorException& error) {
    if (failure) failure(error.APIError);
    co_return;
  }
  // Outside the try, so that an API error thrown by the callback itself is not reported as a
  // failed refresh.
  if (success) success(store);
}

}  // namespace

// Possessions come first when they are in doubt, then the decks. The manager may be destroyed
// during a wait, so after each one `self` is checked before a member is touched;
// RetrievePossessions does this for its own waits.
Task<Store> UserManager::RefreshDeckStoreAsync(DeckStoreRequestContext context) {
  const auto self = weak_from_this();
  if (arePossessionsInDoubt_) {
    co_await RetrievePossessions();
  }
  // The group targeted in the last store wins over the one LastUseDeckService restores. It is
  // copied before the wait, during which lastDeckStore_ may change.
  const std::optional<int> targeted = lastDeckStore_ ? lastDeckStore_->TargetRoyalDeckGroupNo() : std::nullopt;
  const Store store = co_await DeckRetrieveService::Retrieve(
      context, targeted.value_or(LastUseDeckService::RestoreRoyalBattleDeckGroupNo()));
  if (self.expired()) throw Cancelled();

  // Must come before SetDeckStore, which puts the new store in the place of the one the trial
  // decks are taken from.
  if (lastDeckStore_ && !store->TrialDeckList) store->TrialDeckList = lastDeckStore_->TrialDeckList;
  SetDeckStore(store);
  // Cleared only after both retrievals: if one of them throws, the doubt stays and the next
  // refresh asks again.
  arePossessionsInDoubt_ = false;
  store->SetMonthlyDeckLimitCardPairRule(DeckLimitCardService::Default());
  if (store->DeckKindExists(DeckKind::GLORY_MODE)) {
    store->UpdateGloryModeBanCards(
        Application::Services().Resolve<MasterRegistries>()->Cards.GetReferenceCardDTOs(APIClock::Now()));
  }
  // Raised last, so that listeners get a store with its pair rule and banned cards already set. In
  // the callback form they hear of it before `success` does.
  const DeckStoreUpdateEventArgs event{{}, store};
  UpdateDeckStoreEvent.Raise(event);
  co_return store;
}

void UserManager::RefreshDeckStore(const DeckStoreRequestContext& context, std::function<void(Store)> success,
                                   Failure failure) {
  Run(Deliver(RefreshDeckStoreAsync(context), std::move(success), std::move(failure)));
}

// Asks for nothing itself. The flag makes the next RefreshDeckStoreAsync fetch user, summary and
// bank before the decks.
void UserManager::DoubtPossessions() {
  arePossessionsInDoubt_ = true;
  if (lastDeckStore_) lastDeckStore_->SetIsDirty();
  APICacheTable::Unset(APICacheKeys::TOP_INFO);  // as when he hears of it
  OnPossessionChanged();
}

// The three answers must belong to one state of the record. If changes_ is 7 when the first is
// asked for and 8 when the last arrives, all three are thrown away and asked for again.
Task<> UserManager::RetrievePossessions() {
  const auto self = weak_from_this();
  while (true) {
    const int known = changes_;
    LoginUserModel user = co_await Endpoints::GetUserDataAPI(false).SendAsync<LoginUserModel>();
    CardBoxSummary summary = co_await CardBoxAPIRepository::Summary();
    CardBankModel bank = co_await CardBankAPIRepository::GetList();
    if (self.expired()) throw Cancelled();
    if (changes_ != known) continue;  // what came first may be older than that
    // Nothing is stored until all three are here, so a request that throws leaves the old summary,
    // bank and user as they were.
    CardBoxPossession = game::CardBoxPossession(std::move(summary));
    CardBank = std::move(bank);
    SetUser(std::move(user));
    co_return;
  }
}

// A new store also tells the older ones what has gone: if one holds a, b and c and the new one a
// and c, b is removed from the older. With null the last store is only marked and let go; while a
// screen holds it, it still hears of removals.
void UserManager::SetDeckStore(Store store) {
  if (lastDeckStore_) lastDeckStore_->SetIsDirty();  // it hears of no new cards and decks
  if (store) {
    for (const Store& older : LoopState<DeckStores>().Held()) {
      std::vector<std::string> gone = UqIdsOf(older->CardBox().Cards());
      std::erase_if(gone, [&](const std::string& uqId) { return store->CardBox().CardExists(uqId); });
      older->RemoveCardByUqIds(gone);
    }
    // Added after the loop, which compares the older stores with this one.
    LoopState<DeckStores>().known.push_back(store);
  }
  lastDeckStore_ = std::move(store);
}

// Null cards and those without a UqId are dropped from a copy. If none is left, no cache is
// touched either. Only the last store gets the cards, the older ones having been marked dirty when
// they were replaced.
void UserManager::AddNewCards(const MetaCards& cards) {
  MetaCards owned = cards;
  std::erase_if(owned, [](const MetaCard& card) { return !card || card->UqId.empty(); });
  if (owned.empty()) return;
  if (lastDeckStore_) lastDeckStore_->AddNewCards(owned);
  AddToSummary(owned);
}

// Takes no null cards. It does not reach the store, so UpdateEvolutionResult can call it for a
// card that ReplaceCard has already put there.
void UserManager::AddToSummary(const MetaCards& cards) {
  for (const MetaCard& card : cards) {
    CardBoxPossession.Add(*card);
    if (card->IsFirstGet && !card->UqId.empty()) OfferManager::AddFirstGetCardId(card->Id);
  }
  OnPossessionChanged();
}

void UserManager::RemoveCards(const MetaCards& cards) {
  // Read before any removal, because the list may have lost its cards by the time the stores and
  // helpers need the ids.
  const std::vector<std::string> uqIds = UqIdsOf(cards);
  RemoveFromSummary(cards);  // first, for `cards` may be the store's own list
  for (const Store& store : LoopState<DeckStores>().Held()) store->RemoveCardByUqIds(uqIds);
  RemoveFromHelpers(uqIds);
}

void UserManager::RemoveFromSummary(const MetaCards& cards) {
  for (const MetaCard& card : cards) {
    CardBoxPossession.RemoveWithUqId(card->UqId);
    // Asked after the removal, and by Id rather than UqId: of two copies of a card, losing the
    // first keeps the first-get mark and losing the second takes it away.
    if (!CardBoxPossession.InPossession(card->Id)) OfferManager::RemoveIsFirstGetCardId(card->Id);
  }
  OnPossessionChanged();
}

// The cached shop list and evolution answer depend on the cards owned, so both must be asked for
// again after a gain or a loss.
void UserManager::OnPossessionChanged() {
  APICacheTable::Unset(APICacheKeys::CARD_TRADE_SHOP_CARDLIST);
  APICacheTable::Unset(APICacheKeys::CAN_EVOLUTION);
  DropSavedPossessions();
}

void UserManager::MergeCardBank(const std::vector<CardBankCardModel>& entries) {
  if (entries.empty()) return;
  CardBank.Merge(entries);
  DropSavedPossessions();
}

// If the program ended before its next SaveCache, the next login would believe these files.
void UserManager::DropSavedPossessions() const {
  if (user_.UserId != 0) UserDataInitializeCache::ClearAll(user_.UserId);
}

void UserManager::RemoveFromHelpers(const std::vector<std::string>& uqIds) {
  bool isChanged = false;
  // `|=` calls the removal for each id even after one has succeeded, where `||` would stop at the
  // first. However many helpers go, one update is raised.
  for (const std::string& uqId : uqIds) isChanged |= user_.Helper->RemoveHelperCardIfExist(uqId);
  if (isChanged) RaiseUpdate();
}

// The last store gets the object itself, the user's record the clone with the values as they were
// passed in.
void UserManager::ReplaceCard(const MetaCard& card) {
  const MetaCard plain = card->Clone();  // the store gives its cards the values of its kind of deck
  if (lastDeckStore_) lastDeckStore_->ReplaceCard(card);
  UpdateUserCard(plain);
}

void UserManager::UpdateUserCard(const MetaCard& card) {
  if (user_.UpdateCardIfRequired(card)) RaiseUpdate();
}

void UserManager::UpdateCardProtected(const MetaCard& card) {
  for (const MetaCard& own : OwnCopiesOf(card->UqId)) own->IsProtect = card->IsProtect;
  // Nothing else of it, for it may have the corrected values of a kind of decks.
  MetaCards copies = user_.Favorite.ToList();
  // Only the helper of the card's own tribe can be this card. The entry may be null, which the
  // loop skips.
  copies.push_back(user_.Helper->Item(card->Tribe));
  bool isChanged = false;
  for (const MetaCard& copy : copies) {
    if (!copy || copy->UqId != card->UqId) continue;
    copy->IsProtect = card->IsProtect;
    isChanged = true;
  }
  // Raised for favourites and helper only; a card that is marked in the stores alone causes no
  // update.
  if (isChanged) RaiseUpdate();
}

void UserManager::ReadCard(const MetaCardModel& card) {
  for (const MetaCard& own : OwnCopiesOf(card.UqId)) own->IsNew = card.IsNew;
}

void UserManager::ChangeHelper(const MetaCard& card) {
  if (!card) return;
  user_.Helper->SetHelperCard(card);
  RaiseUpdate();
}

void UserManager::ChangeFavorites(const MetaCards& cards) {
  user_.SetFavorites(cards);
  RaiseUpdate();
}

// ReplaceCard and RemoveCards may each raise an update on the way. The last one is raised when the
// stores, the summary and the helpers all agree.
void UserManager::UpdatePowerUpResult(const PowerUpResultModel& result, const MetaCards& materials) {
  ReplaceCard(result.CardAfter);
  RemoveCards(materials);
  RaiseUpdate();
}

void UserManager::UpdateEvolutionResult(const EvolutionResultModel& result, const MetaCards& materials) {
  ReplaceCard(result.EvolutionCard);
  // ReplaceCard does not touch the summary, so the evolved card is added here. AddNewCards would
  // also hand it to the store again.
  AddToSummary({result.EvolutionCard});
  RemoveCards(materials);
  RaiseUpdate();
}

// A call with isAdd false takes back what the same call with true gave: with needGold 500, gold
// goes up by 500 and later down by 500. The two card counts are changed by hand, since AddNewCards
// and RemoveCards leave them alone.
void UserManager::InjectTutorialPowerUpData(std::int64_t needGold, const MetaCard& target, const MetaCard& material,
                                            bool isAdd) {
  const int change = isAdd ? 1 : -1;
  user_.Gold += change * needGold;
  user_.CurrentNormalCard += change;
  user_.CurrentReinforceCard += change;
  if (isAdd)
    AddNewCards({target, material});
  else
    RemoveCards({target, material});
  RaiseUpdate();
}

// As for the power-up, but with one card, counted as a normal one, and no gold.
void UserManager::InjectTutorialEvolutionData(const MetaCard& card, bool isAdd) {
  if (isAdd)
    AddNewCards({card});
  else
    RemoveCards({card});
  user_.CurrentNormalCard += isAdd ? 1 : -1;
  RaiseUpdate();
}

}  // namespace game
